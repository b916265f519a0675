#include "leagues/LeagueCard.h"

#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Template.h"
#include "foundation/Constants.h"
#include "foundation/Numbers.h"
#include "foundation/Texts.h"
#include "inventory/InventoryController.h"
#include "inventory/ItemPicture.h"
#include "leagues/LeaderboardController.h"
#include "leagues/NameInGold.h"
#include "leagues/NameInGoldController.h"
#include "pass/VorlPassController.h"
#include "player/UserController.h"
#include "profile/Flag.h"
#include "profile/ProfilePicComponent.h"

using engine::Entity;
using engine::Ref;

COMPONENT(LeagueCard)

namespace {

void ShowOnly(const std::vector<Ref<Entity>>& parts, LeagueZoneType which) {
  for (std::size_t i = 0; i < parts.size(); ++i) parts[i]->SetActive(i == static_cast<std::size_t>(which));
}

int AvatarOf(const LeaguePlayerInfo& player) { return std::atoi(player.Avatar.c_str()); }

std::string PointsText(std::int64_t points) {
  constexpr std::int64_t kMillion = 1'000'000;
  return Utils::GetLocaleNumber(std::max<std::int64_t>(points, 0),
                                {.compressToK = true, .maxDecimalPoints = points < kMillion ? 0 : 2});
}

}  // namespace

void LeagueCard::SetInfo(const LeagueCardInfo& cardInfo, const std::string& leaderboardType) {
  const bool isZone = cardInfo.cardType == LeagueCardType::ZoneCard;
  cardLayer_->SetActive(!isZone);
  zoneLayer_->SetActive(isZone);
  if (isZone) return ShowZonecard(cardInfo.zoneType);

  const LeaguePlayerInfo& player = cardInfo.LeaguePlayerInfo;
  const UserModel& user = TheUser();
  const bool isMe = player.Pid == user.Pid;
  for (const Ref<Entity>& part : yourCard_) part->SetActive(isMe);
  ShowOnly(zoneMarks_, isMe ? LeagueZoneType::None : cardInfo.zoneType);
  const bool isColoured =
      cardInfo.zoneType == LeagueZoneType::PromotedZone || cardInfo.zoneType == LeagueZoneType::DemotedZone;
  cardBg_->entity().SetActive(isColoured);
  if (isColoured) cardBg_->SetTint(zoneColours_.at(static_cast<std::size_t>(cardInfo.zoneType)));

  const std::string& name = isMe ? user.Name : Utils::IsBlank(player.Lname) ? player.Name : player.Lname;
  name_->Show(name, isMe ? VorlPassController::Instance().NameInGoldEnabled()
                         : NameInGoldController::Instance().HasNameInGold(player.Pid));

  rank_->SetText(Utils::GetLocaleNumber(player.Rank));
  coinsWon_->SetText(PointsText(player.Points));
  coinImg_->SetActive(player.IsCoinEvent);
  profilePic->SetProfilePicture(isMe ? user.snuid : player.Snuid, isMe ? user.sn_avatar_id : AvatarOf(player));
  flag->entity().SetActive(!leaderboardType.empty());
  if (!leaderboardType.empty()) SetForLeaderboard(player, isMe);
  ShowReward(player.Rank, leaderboardType);
}

void LeagueCard::ShowReward(std::int64_t rank, const std::string& leaderboardType) {
  const LeaderboardConfig* config = leaderboardType == LeaderboardType::COUNTRY
                                        ? LeaderboardController::Instance().GetConfig(leaderboardType)
                                        : nullptr;
  const LeaderboardReward* reward = config ? config->GetRewardObject(rank) : nullptr;
  const bool isThere = reward && !reward->Frame.empty();
  rewardImage->entity().SetActive(isThere);
  if (isThere) rewardImage->Show(InventoryCardType::FRAME, reward->Frame);
}

void LeagueCard::ShowZonecard(LeagueZoneType zone) {
  ShowOnly(zoneTexts_, zone);
  for (const Ref<engine::Image>& part : {ZoneHead, ZoneBody})
    part->SetTint(zoneColours_.at(static_cast<std::size_t>(zone)));
}

void LeagueCard::SetForLeaderboard(const LeaguePlayerInfo& player, bool isMe) {
  const std::string& frame = isMe ? InventoryController::Instance().CurrentInventoryAsset.frame : player.frame;
  profilePic->SetInventoryFrameId(Utils::IsBlank(frame) ? "default" : frame, true);
  const std::string& country = isMe ? TheUser().country : player.Flag;
  flag->entity().SetActive(!country.empty());
  flag->SetFlag(country);
}
