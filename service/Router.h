#pragma once
// The router: says which friends are there, what they have reached on their board, and what the user API has granted.
// Leagues have no service yet.

#include <map>
#include <memory>
#include <set>
#include <string>

#include "service/Lines.h"
#include "service/Players.h"

namespace service {

class Router : public Lines {
 public:
  Router() : Lines(kRouter) {}
  void Serve(std::shared_ptr<Players> players) { players_ = std::move(players); }
  void KickAll();  // for the rest of their runs

  int FriendAfter = 40;  // s after who has come, another friend comes; 0 for never

 protected:
  void OnCreate() override;
  void OnText(int line, const std::string& text) override;
  void OnLeft(int line) override;
  void OnFrame() override;

 private:
  void Tell(int line, std::string_view service, std::string_view operation, json::object payload = {});

  std::shared_ptr<Players> players_;
  std::map<std::string, int> lines_;  // by pid
  std::set<int> listening_;           // those that want to hear news
};

}  // namespace service
