#pragma once
// The players whom the servers know. Each has one document, in the form in which the login tells it; the user API and
// the tables share it. Documents lie in the folder players of the data folder.
//
// Moments stand in them as texts, "@now+7200", and the tables under the address kTables: both are filled in when an
// answer goes out, so every address is written in one place, and no event runs out but those whose time a feature
// keeps.

#include <atomic>
#include <boost/json.hpp>
#include <cstdint>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace service {

namespace json = boost::json;

constexpr std::int64_t kDay = 86'400'000;  // ms; the servers' days begin at midnight UTC

// Empty and 0 for what is missing or of another kind.
std::string Text(const json::object& from, std::string_view key);
std::int64_t Number(const json::object& from, std::string_view key);
inline std::int64_t Number(const json::value& from, std::string_view key) { return Number(from.as_object(), key); }
std::string Key(auto type) { return std::to_string(static_cast<int>(type)); }  // of what is kept by rule or game type

struct Player {
  json::object user;
  json::object besides;                         // what stands beside it in the answer to a login
  std::set<std::string, std::less<>> receipts;  // each lets him join a table once

  std::string Text(std::string_view key) const;
  std::int64_t Number(std::string_view key) const;  // 0 for none
  void Add(std::string_view key, std::int64_t count) { user[key] = Number(key) + count; }
  std::string Pid() const { return Text("pid"); }

  std::int64_t Coins() const { return Number("chips_free") + Number("chips_paid"); }
  void AddCoins(std::int64_t coins) { Add("chips_free", coins); }  // paid ones can be spent as well
  std::string NewReceipt();

  // Lists of friends hold "73150077_0_": the pid, the social network and his id there.
  std::vector<std::string> PidsIn(std::string_view list) const;
  void SetFriend(const std::string& pid, bool isOne);  // of this game
};

// Who is met at tables and in lists.
struct Person {
  std::string pid, name, country;
  std::int64_t avatar = 1;  // -1 for his picture in the social network
  std::string snuid;        // his id there
  std::int64_t coins = 0;
};

class Players {
 public:
  static constexpr std::string_view kTables = "ws://127.0.0.1:8090";

  // The first player of a data folder has every feature, unless all begin anew.
  explicit Players(bool areAllNew);

  // What the next logins tell in place of their documents: variants of experiments, and nothing that opens by itself.
  std::map<std::string, int> variants;
  bool isQuiet = false;
  bool hasQuest = false;         // also a quiet player; nothing is owed to him at first
  bool hasAchievements = false;  // also a quiet player; their stars are told by themselves
  bool hasTour = false;          // of the lobby, also a quiet player

  // Hardly anything is owed to the first player of a data folder, who is owed all that there is otherwise.
  bool isFirstSettled = false;

  // Everything below is for who holds this.
  std::unique_lock<std::recursive_mutex> Lock() { return std::unique_lock(mutex_); }

  Player* Find(std::string_view pid);  // to look at or change him; null for none
  Player* FindBySocialId(std::string_view snuid);
  Player* FindByCode(std::string_view kind, std::string_view code);  // "promo_code" or "lucky_code"
  Player& Make(std::string pid = "");                                // without one he gets a new one
  bool HasAnotherPaid(const std::string& transaction, const Player& than) const;
  const std::vector<Person>& Strangers() const { return strangers_; }
  const std::vector<Person>& Friends() const { return friends_; }
  template <class F>
  const Person* FindPerson(F isHe) const {  // among both; null for nobody
    for (const std::vector<Person>* people : {&friends_, &strangers_})
      if (const auto found = std::ranges::find_if(*people, isHe); found != people->end()) return &*found;
    return nullptr;
  }

  // What the router has still to tell a player: an entry of his own updates, "chips_update;2;id;500;1;".
  std::vector<std::pair<std::string, std::string>> news;  // with his pid
  std::set<std::string> reloading;  // whose apps load the game anew: what is said on their lines is lost

  // Who is there, by pid: lines to the router, and seats at tables.
  std::map<std::string, int> lines;
  struct Seat {
    std::string code;  // of a table for friends, until its game is over
    std::string game;  // this one on this device, until he has seen its result
  };
  std::map<std::string, Seat> seats;

  // Who has asked whom to be friends, and has no answer yet.
  std::set<std::pair<std::string, std::string>> friendRequests;

  // Private tables: what the user API tells of them, by their codes.
  std::map<std::string, json::object, std::less<>> privateTables;

  // A copy that can go out, with moments and addresses.
  json::value Filled(const json::value& value) const;

  // On the main thread, in every frame: keeps what has changed and takes the time.
  void Keep();
  std::atomic<std::int64_t> now;  // ms since 1970, as the tables have it
  std::string tablesAddress;

 private:
  void Load();

  std::recursive_mutex mutex_;
  std::map<std::string, Player, std::less<>> all_;  // by pid
  std::set<std::string, std::less<>> changed_;
  std::vector<Person> strangers_, friends_;
  bool areAllNew_;
};

// Both included. For who holds the players' lock.
int Chance(int from, int to);
void SeedChance(std::uint64_t seed);

// One of the documents beside these sources.
json::object ReadDocument(std::string_view name);

}  // namespace service
