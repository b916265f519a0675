#pragma once
// What stands in the place of a table, of a league or a board, while there is none.

#include "engine/Picture.h"
#include "leagues/LeagueCard.h"

// Between two seasons.
class LeagueCooldownPopup : public engine::Component {
 public:
  // How the player stood at the end; null when he took no part. Boards have no zones.
  void SetCoolDownInfo(const LeaguePlayerInfo* last, LeagueZoneType zone, const engine::Sprite& badge,
                       const std::string& leaderboardType = "");
  void ShowTimeLeft(std::int64_t seconds);

 private:
  engine::Ref<engine::Entity> AssignedLayer;
  engine::Ref<engine::Image> Badge;
  engine::Ref<Flag> flag_;  // in its place, for the board of a country
  engine::Ref<engine::Label> CountryName;
  engine::Ref<LeagueCard> LastStandingInfoCard, LastStandingZoneCard;
  engine::Ref<engine::Label> TimerText;

  FIELDS(AssignedLayer, Badge, flag_, CountryName, LastStandingInfoCard, LastStandingZoneCard, TimerText)
};

// Before the first game, which leads to a place.
class LeagueAssignedPopup : public engine::Component {
 public:
  void SetInfo(const engine::Sprite& badge, const char* messageToken);
  void OnPlayPressed();

 private:
  engine::Ref<engine::Image> badge_;
  engine::Ref<engine::Label> PlayToAssignMessage;

  OPERATIONS(OnPlayPressed)
  FIELDS(badge_, PlayToAssignMessage)
};
