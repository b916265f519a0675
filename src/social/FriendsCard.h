#pragma once
// A friend in a long list. Cells are used again, so each showing sets all of it.

#include "engine/Component.h"
#include "social/Friends.h"

class ColorButton;
class NameInGold;
class ProfilePicComponent;
class QJLanguageSupport;
namespace engine {
class Image;
class Label;
class Toggle;
}  // namespace engine

class FriendsCard : public engine::Component {
 public:
  enum class Use { Play, Invite, Remove };  // in the lobby, at a table, and where the player parts from friends
  // One that is marked was invited or sits at the table, or is to be removed.
  void Initialize(const InvitableFriend& who, Use use, bool isMarked);
  void OnStatusUpdate(PlayerStatus status);
  void SetMarked(bool isMarked);
  const std::string& Pid() const { return pid_; }

  engine::Callback<const std::string&> OnPlay;          // played with, or invited
  engine::Callback<const std::string&, bool> OnToggle;  // whether he is to be removed

 private:
  void Play() { OnPlay(pid_); }
  void Toggle(bool isOn) { OnToggle(pid_, isOn); }

  std::string pid_;
  Use use_ = Use::Play;
  engine::Ref<ProfilePicComponent> picture_;
  engine::Ref<engine::Label> toggleName_, coins_;
  engine::Ref<NameInGold> name_;
  engine::Ref<engine::Entity> names_, purse_, online_, playing_, sent_;
  engine::Ref<engine::Image> rim_;
  engine::Ref<ColorButton> play_;
  engine::Ref<QJLanguageSupport> playText_;
  engine::Ref<engine::Toggle> toggle_;

  FIELDS(picture_, toggleName_, coins_, names_, name_, purse_, online_, playing_, sent_, rim_, play_, playText_,
         toggle_)
  OPERATIONS(Play, Toggle)
};
