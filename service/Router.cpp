#include "service/Router.h"

#include "service/Report.h"

namespace service {
namespace {

std::string Packet(std::string_view service, std::string_view operation, json::object payload) {
  return json::serialize(json::object{{"HD", service}, {"UR", operation}, {"SQ", 0}, {"PY", std::move(payload)}});
}

constexpr std::string_view kInLobby = "1-;0;;0;25000;0;", kOffline = "0-;0;;0;25000;0;";

// The first is there; the last one comes a little later.
json::object FriendsStatus(const Players& players) {
  json::object list;
  for (const Person& one : players.Friends()) list[one.pid] = list.empty() ? kInLobby : kOffline;
  return {{"list", std::move(list)}};
}

json::object FriendsPoints() {
  json::object list;
  for (const json::value& one : ReadDocument("extended").at("friendLBData").at("friendLeaderboard").as_array())
    list[one.at("pid").as_string()] = one.at("points");
  return {{"list", std::move(list)}};
}

}  // namespace

void Router::OnCreate() {
  Every("heartbeat", 5, 5, [this] { SayToAll("HB"); });
}

void Router::OnFrame() {
  Lines::OnFrame();
  auto lock = players_->Lock();
  std::erase_if(players_->news, [this](const auto& one) {
    const auto& [pid, entry] = one;
    const auto line = lines_.find(pid);
    if (line == lines_.end() || !listening_.contains(line->second)) return false;  // until he is there
    Tell(line->second, "ST", "SU", {{"list", {{"self_updates", entry + ","}}}});
    return true;
  });
}

void Router::OnLeft(int line) {
  listening_.erase(line);
  std::erase_if(lines_, [line](const auto& one) { return one.second == line; });
}

void Router::Tell(int line, std::string_view service, std::string_view operation, json::object payload) {
  Say(line, Packet(service, operation, std::move(payload)));
}

void Router::KickAll() { SayToAll(Packet("RU", "RJ", {})); }

void Router::OnText(int line, const std::string& text) {
  if (text == "HB") return;
  if (text.find('\x04') != text.npos) return HangUp(line);
  json::error_code error;
  const json::value packet = json::parse(text, error);
  const json::object* said = packet.if_object();
  const std::string what =
      said && said->contains("HD") && said->contains("UR")
          ? fmt::format("{} {}", said->at("HD").as_string().c_str(), said->at("UR").as_string().c_str())
          : "";
  if (what == "RU JO") {
    if (const json::value* pid = said->if_contains("PID"); pid && pid->is_string())
      lines_[pid->as_string().c_str()] = line;
    Tell(line, "RU", "JOA", {{"SE", {"ST", "LB"}}});
  } else if (what == "ST SC") {
    Tell(line, "ST", "SCA");
    listening_.insert(line);
    Tell(line, "ST", "SU", FriendsStatus(*players_));
    if (FriendAfter > 0)
      After("friend", FriendAfter, [this, line] {
        Tell(line, "ST", "SU", {{"list", {{players_->Friends().back().pid, kInLobby}}}});
      });
  } else if (what == "LB SC") {
    Tell(line, "LB", "SCA");
    Tell(line, "LB", "SU", FriendsPoints());
  } else if (what != "ST SS") {
    Report(fmt::format("the router has no answer to \"{}\"", what));
  }
}

}  // namespace service
