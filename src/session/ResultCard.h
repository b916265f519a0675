#pragma once
// One player on the result popup.

#include <string>
#include <vector>

#include "engine/Component.h"

struct PlayerEndMeta;
struct WinMeta;
class ProfilePicComponent;
class ToolTipInCard;
namespace engine {
class Button;
class Label;
}  // namespace engine

class ResultCard : public engine::Component {
 public:
  void Reset();
  // The piggy amount is what the winner's bank gets. Without a rank he has left before the end.
  void SetResult(const PlayerEndMeta& player, std::int64_t piggyAmount, bool isLocalGame);
  void SetKillScore(const std::string& score);
  void HidePiggy();
  bool hasPid(const std::string& pid) const { return pid_ == pid; }
  void UpdatePlayerToolTip(bool active, const std::string& localeKey);

  // A video doubles what he has won, or brings back what he has lost.
  void SetAdsLayer(bool myCard, bool isEligible);
  void HideRecoverCoins();
  void RestoreAdsState();  // after they were hidden for a picture

  void OnDoubleupPressed();
  void OnRecoverCoinsPressed();
  void OnAddFriendPressed();

 protected:
  void OnDestroy() override;

 private:
  using Part = engine::Ref<engine::Entity>;

  void PutCrownOn();
  void SetName(const PlayerEndMeta& player, bool isMine, bool isLocalGame);
  void SetAddFriend(const PlayerEndMeta& player, bool isMine);
  void OnFriendReqAccepted(const std::string& pid);
  void LeaveForVideo(const char* kingdom, std::int64_t reward);

  engine::Ref<ProfilePicComponent> ProfilePic;
  engine::Ref<ToolTipInCard> PlayerToolTip, AddFriendToolTip;
  engine::Ref<engine::Label> Name, BigName, CoinAmount, KillScoreAmount, PiggyCoinAmount;
  Part CoinImg, Crown, KillScorelayer, PiggyCoinImage, DoubleupTooltip, RecoverTooltip, AddFriendRoot, AddFriendReqSent;
  Part Own;  // behind the local player's row; the winner needs none
  engine::Ref<engine::Button> AddFriendButton;

  std::int64_t totalAmount_ = 0;  // of coins won
  bool doubleUpVisible_ = false, recoverVisible_ = false;
  std::string pid_;

  OPERATIONS(OnDoubleupPressed, OnRecoverCoinsPressed, OnAddFriendPressed)
  FIELDS(ProfilePic, PlayerToolTip, AddFriendToolTip, Name, BigName, CoinAmount, KillScoreAmount, PiggyCoinAmount,
         CoinImg, Crown, KillScorelayer, PiggyCoinImage, DoubleupTooltip, RecoverTooltip, AddFriendRoot,
         AddFriendReqSent, AddFriendButton, Own)
};

// In finishing order; who left before the end comes last.
std::vector<PlayerEndMeta> InFinishingOrder(const WinMeta& results);
// The colour that he played with.
void WearColor(ProfilePicComponent& picture, int playerIndex);
