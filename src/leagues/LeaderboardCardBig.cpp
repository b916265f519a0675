#include "leagues/LeaderboardCardBig.h"

#include "engine/Label.h"
#include "engine/Tween.h"
#include "foundation/Constants.h"
#include "foundation/Numbers.h"
#include "foundation/Texts.h"
#include "inventory/InventoryController.h"
#include "inventory/ItemPicture.h"
#include "leagues/LeaderboardConfig.h"
#include "player/UserController.h"
#include "profile/Flag.h"
#include "profile/ProfilePicComponent.h"

COMPONENT(LeaderboardCardBig)

void LeaderboardCardBig::OnCreate() { height_ = entity().Size().y; }

void LeaderboardCardBig::SetDetails(const LeaguePlayerInfo* player, const LeaderboardReward* reward,
                                    std::string_view eventType) {
  constexpr float kPrize = 130;
  const bool hasFrame = reward && !reward->Frame.empty(), hasCash = reward && reward->Cash > 0;
  for (const Part& part : frameBgs) part->SetActive(hasFrame || hasCash);
  entity().SetSize({entity().Size().x, hasFrame || hasCash ? height_ : height_ - kPrize});
  rewardImage->entity().SetActive(hasFrame);
  if (hasFrame) rewardImage->Show(InventoryCardType::FRAME, reward->Frame);
  cashLayer->SetActive(hasCash);
  if (hasCash) rewardCash_->SetText(Utils::GetLocaleNumber(reward->Cash, {.compressToK = true}));
  const bool isPawns = eventType == LeaderboardEventType::PAWNKILL,
             isChests = eventType == LeaderboardEventType::VICTORYCHEST;
  coinImage->SetActive(!isPawns && !isChests);
  pawnKillImage->SetActive(isPawns);
  victoryChestImage->SetActive(isChests);

  points->SetActive(player);
  profilePic->entity().SetActive(player);
  playerName->entity().SetActive(player);
  flagImage->entity().SetActive(player && !player->Flag.empty());
  if (!player) return;
  const UserModel& user = TheUser();
  const bool isMe = player->Pid == user.Pid;
  const std::string& frame = isMe ? InventoryController::Instance().GetFrameEquipped() : player->frame;
  playerName->SetText(isMe ? user.Name : player->Name);
  score->SetText(Utils::GetLocaleNumber(player->Points, {.compress = false}));
  flagImage->SetFlag(isMe ? user.country : player->Flag);
  profilePic->SetProfilePicture(isMe ? user.snuid : player->Snuid,
                                isMe ? user.sn_avatar_id : std::atoi(player->Avatar.c_str()));
  profilePic->SetInventoryFrameId(Utils::IsBlank(frame) ? "default" : frame, true);
  if (place == 1) profilePic->SetCrown();
}

void LeaderboardCardBig::Rise(float delay) {
  engine::Tweens::Complete(&entity());
  entity().SetAnchored({entity().Anchored().x, -height_ * 1.5f});
  engine::MoveAnchoredY(&entity(), 0, 0.25f).Ease(engine::Ease::OutBack).Delay(delay);
}
