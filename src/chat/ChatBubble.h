#pragma once
// What a player says, over his seat: texts in a bubble, emojis in the place of his picture, one after the other.

#include <deque>
#include <string>

#include "engine/Component.h"
#include "engine/Template.h"

class ChatBubble : public engine::Component {
 public:
  void showMsg(const std::string& text);  // as it is
  void showEmoji(const std::string& emojiID);
  void ClearAllMsg() { messages.clear(); }
  void Reset();  // he has left, or another game begins
  bool IsShowing() const { return display_.IsRunning(); }

 private:
  struct Message {
    std::string text;
    bool isEmoji = false;
  };

  void Queue(const Message& message);
  engine::Routine ShowMessages();
  float ShowText(const std::string& text);  // gives the seconds that it takes
  float ShowEmoji(const std::string& id);

  engine::Ref<engine::Entity> SpawnRect, emojiPlace_;
  engine::Template textBubble_, emoji_;

  std::deque<Message> messages;
  engine::RoutineHandle display_;

  FIELDS(SpawnRect, emojiPlace_, textBubble_, emoji_)
};
