#pragma once
// Lucky keys between friends: those that the player sends, and those that he uses.

#include <string>
#include <vector>

#include "foundation/AbstractController.h"
#include "player/UserModel.h"

struct ProcessViralResponse;
template <class T>
struct ResponsePayload;

// A key in the player's inbox, "pid:73150077|4_b81f02|1766400000|1". Its sender is known by his player id, or by that
// of the social network.
struct InboxViralData {
  std::string Snuid, Pid, Vid;

  explicit InboxViralData(std::string_view text);  // without an id for what is no key
  static std::vector<std::string> OnlyKeys(std::vector<std::string> inbox);
};

class ViralController : public AbstractController<ViralController> {
 public:
  // To friends, by InvitableFriend::GetUserId. False when nothing goes out; `done` tells whether the server has taken
  // them.
  bool SendViral(std::vector<std::string> recipients, engine::Callback<bool> done = {});
  engine::Event<> OnViralKeySent;
  void NoteKeySent();          // also one by a link
  static bool HasSentToday();  // else badges remind him

  bool CanShowFtue() const;  // there is a key to use

  // ---- The chest: a key is used for one of its locks, 1 to 3, and claimed a little later
  void ProcessLuckyCardViral(const std::string& vid, int lock, const std::string& senderPid);
  bool ProcessViral();  // false when there is nothing to claim, or no way to
  bool IsClaiming() const { return isClaiming_; }

 private:
  using SentKeys = std::map<int, UserModel::SeenCard>;  // by their locks

  void OnClaimed(ResponsePayload<ProcessViralResponse>& reply, const SentKeys& sent);
  void TakeClaim(UserModel& user, const ProcessViralResponse& claim, const SentKeys& sent);
  void ApplyRecieverBonus(int viralId);

  bool isClaiming_ = false;  // one after another, as the answer tells of all locks
};
extern template void AbstractController<ViralController>::Make();
