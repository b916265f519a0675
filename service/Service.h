#pragma once
// The game's servers in small, on one machine: the user API and downloads over HTTP, the router, the game server. With
// them a client can be played, tried and tested without the real ones.
//
// What it is: one player's world. It speaks the protocols as the client reads them, keeps what players do, and its
// tables play by the game's own rules.
//
// What it isn't: a server for the net. It listens on the loopback only, trusts every client, and knows only the
// features that the client has by now: a request without an answer is refused and reported on the standard error
// stream.

#include <atomic>
#include <condition_variable>
#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <random>
#include <string>

#include "engine/Time.h"
#include "service/Peers.h"
#include "service/Players.h"
#include "service/Router.h"
#include "service/Tables.h"

namespace service {

struct Row;

// What goes wrong with an answer.
struct Fault {
  enum Kind { NoAnswer, Late, CutOff, BadChecksum, Refusal, LateQuestion };  // the last is heard late
  Kind kind;
  int code = 10;  // of a refusal
};

class Service : public engine::Component {
 public:
  // All in the running world, whose folder of data and whose clock it uses. `areAllNew`: also the first player.
  static engine::Ref<Service> Start(bool areAllNew = false);

  std::string Url() const { return http_.Address("http"); }
  int RouterPort() const { return router_->Port(); }
  service::Players& Players() { return *players_; }
  service::Tables& Tables() { return *tables_; }
  service::Router& Router() { return *router_; }

  // A file to download, from now on. Others lie in the folder content beside these sources: a file as it is, a folder
  // as a bundle of all that is in it.
  void Provide(const std::string& path, std::string bytes);

  // ---- Faults. The next answers at this path, "/receipt/get", go wrong, each by one of these.
  void Spoil(const std::string& path, Fault fault);
  void SendLateAnswers();  // those that were kept back so far
  // Each question and each answer takes up to so many seconds, so that they overtake. A seed of chance always gives the
  // same order.
  void DelayAll(double most);
  int Kept() const { return kept_; }                        // how many answers wait for one of these two
  void DieAfter(std::optional<int> answers);                // over HTTP; none for a long life
  std::vector<std::string> Heard(const std::string& path);  // the latest forms that came there

  ~Service() override;

 protected:
  void OnCreate() override;
  void OnFrame() override;
  void OnDestroy() override { players_->Keep(); }

 private:
  struct Answer {
    int status = 200;
    std::string body;
  };

  void Serve(peers::Wire& wire);
  Answer AnswerForm(const std::string& path, const std::string& pid, const std::string& form);
  Answer AnswerJson(const Row& row, const std::string& body);
  Answer Download(const std::string& path);
  void KeepUntil(std::unique_lock<std::mutex>& lock, const std::function<bool()>& isSo);
  // A question or an answer that is on its way. They arrive one by one.
  struct Way {
    std::int64_t end;  // ms since the start
    int number;
    bool isOver = false;
  };
  void Travel(int number);
  bool LetOneArrive();
  bool SpendAnswer();  // false once none is left
  std::optional<Fault> TakeFault(const std::string& path);
  void Note(const std::string& path, const std::string& body);

  std::shared_ptr<service::Players> players_;
  engine::Ref<service::Tables> tables_;
  engine::Ref<service::Router> router_;

  std::mutex mutex_;
  std::condition_variable changed_;
  std::map<std::string, std::string> files_;
  std::map<std::string, std::deque<Fault>> faults_;
  std::map<std::string, std::deque<std::string>> heard_;
  std::optional<int> answersLeft_;
  std::atomic<int> lateRound_ = 0, kept_ = 0;
  int longestWay_ = 0, waySeed_ = 0;  // ms
  std::vector<Way*> ways_;
  bool isEnding_ = false;
  peers::Peer http_{[this](peers::Wire& wire) { Serve(wire); }};  // goes first: its threads use the rest
};

}  // namespace service
