#pragma once
// One of the first three places of a board, as a block of a podium. See assets/leagues/PodiumCard.xml.

#include "engine/Component.h"
#include "leagues/LeagueRecords.h"

class Flag;
class ItemPicture;
class ProfilePicComponent;
struct LeaderboardReward;
namespace engine {
class Label;
}

class LeaderboardCardBig : public engine::Component {
 public:
  // Without a player the block stays, with what the place wins; null for nothing.
  void SetDetails(const LeaguePlayerInfo* player, const LeaderboardReward* reward, std::string_view eventType);
  void Rise(float delay);  // from the floor

  // Three of them.
  using Cards = std::vector<engine::Ref<LeaderboardCardBig>>;

 protected:
  void OnCreate() override;

 private:
  using Part = engine::Ref<engine::Entity>;

  engine::Ref<engine::Label> playerName, score, rewardCash_;
  engine::Ref<Flag> flagImage;
  engine::Ref<ItemPicture> rewardImage;
  engine::Ref<ProfilePicComponent> profilePic;
  std::vector<Part> frameBgs;  // shown with a prize
  Part cashLayer, points, coinImage, pawnKillImage, victoryChestImage;
  int place = 1;
  float height_ = 0;  // with a prize

  FIELDS(playerName, score, rewardCash_, flagImage, rewardImage, profilePic, frameBgs, cashLayer, points, coinImage,
         pawnKillImage, victoryChestImage, place)
};
