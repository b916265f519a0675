#pragma once

enum class RuleType : int;

// A popup that explains the rules of a game.
class IRulesView {
 public:
  virtual ~IRulesView() = default;
  virtual void ShowRules(RuleType rule) = 0;
};
