#pragma once
// The lines of the chat. They keep who has said them by his id, as a reconnection makes a new model of him.

#include <string>

#include "engine/Component.h"

enum class ChatSource;
class GamePlayer;
class ProfilePicComponent;
class SpeechBox;
namespace engine {
class Button;
class Label;
}  // namespace engine

struct ChatLine {
  ChatSource source;
  std::string text;
  std::string pid, name, snuid, picture;  // of another player
  int avatar = 0, index = -1;
};

// The own ones and those of the table.
class ChatBoxSystem : public engine::Component {
 public:
  void Init(const ChatLine& line);

 private:
  engine::Ref<SpeechBox> box_;
  float margin_ = 0;  // above and below the box

  FIELDS(box_, margin_)
};

// Another player's, with a menu.
class ChatBoxOpp : public engine::Component {
 public:
  void Init(const ChatLine& line);
  void Refresh();  // he may have left, or be silenced

  const std::string& Pid() const { return pid_; }
  bool IsSilenced() const;
  const engine::Ref<engine::Button>& DotButton() const { return Dot; }

 private:
  void DotActive();

  engine::Ref<ProfilePicComponent> Proficepic;
  engine::Ref<engine::Label> Name;
  engine::Ref<SpeechBox> box_;
  engine::Ref<engine::Button> Dot;
  engine::Ref<engine::Entity> Blocked;
  float margin_ = 0;

  std::string pid_;
  int index_ = -1;

  OPERATIONS(DotActive)
  FIELDS(Proficepic, Name, box_, Dot, Blocked, margin_)
};

// What can be done about the player of a line. There is one for all lines; it keeps who is meant, as his line may go.
class ChatLineMenu : public engine::Component {
 public:
  void Open(const ChatBoxOpp& line);
  void Close();
  bool IsOpen() const;

  void ViewPlayerProfile();
  void BlockPopupActive();
  void MutePopupActive();
  void onReportPlayerButtonClicked();

 private:
  void Confirm(const char* title, const char* body, const char* button, void (*then)(const std::string& pid));

  engine::Ref<engine::Entity> menu_, blockRow_, muteRow_;
  engine::Ref<engine::Label> blockText_, muteText_;
  std::string pid_;

  OPERATIONS(Close, ViewPlayerProfile, BlockPopupActive, MutePopupActive, onReportPlayerButtonClicked)
  FIELDS(menu_, blockRow_, muteRow_, blockText_, muteText_)
};
