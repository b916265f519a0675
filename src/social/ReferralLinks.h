#pragma once
// The links by which the player brings others: one for each place where he shares, and one that gives a friend a lucky
// key. A service makes them, which takes a moment.

#include <functional>
#include <map>
#include <string>

#include "social/ShareLinkController.h"

class ReferralLinks {
 public:
  void Fetch(engine::Component& asker);  // those that he has not; they are kept on the device, but for that of the key
  void Stop();                           // what is on its way
  std::string OfLuckyKey() const;

 private:
  void Ask(engine::Component& asker, ShareType type, const std::string& code,
           std::function<void(const std::string&)> keep);

  std::map<ShareType, engine::RoutineHandle> asked_;
  std::map<std::string, std::string> luckyKeys_;  // by the player's lucky code
};
