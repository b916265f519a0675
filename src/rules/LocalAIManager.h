#pragma once
// The computer players of a room. What they are told waits here for the next frame, in one queue, so that nobody hears
// of the start before he knows his seat.

#include <deque>
#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "engine/Component.h"
#include "rules/LocalBot.h"

class LocalAIManager : public engine::Component {
 public:
  // On an object of its own, which survives scene loads.
  static engine::Ref<LocalAIManager> Create();

  int BotCount() const { return static_cast<int>(botList_.size()); }
  // Adds one that has not joined yet. Its number is free again when it is removed.
  LocalBot& AddBot(LocalRoom& room);
  void RemoveBot(const std::string& pid);
  LocalBot* GetBotByPid(const std::string& pid) const;  // null for none
  bool HasBot(const LocalBot* bot) const {              // also asked for one that is gone
    return std::any_of(botList_.begin(), botList_.end(), [bot](const auto& one) { return one.get() == bot; });
  }

  // What they are told: the text that clients get, or in its place what matters of a turn, which comes all the time and
  // goes to all of them.
  void ProcessMessage(std::vector<std::string> pids, std::string text);
  void ProcessTurn(const TurnNews& turn) { news_.push_back(turn); }

 protected:
  void OnFrame() override;

 private:
  struct Message {
    std::vector<std::string> pids;
    std::string text;
  };

  std::vector<std::unique_ptr<LocalBot>> botList_;
  std::deque<std::variant<TurnNews, Message>> news_;
};
