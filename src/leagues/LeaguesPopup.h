#pragma once
// The player's division, and what stands in its place before his first game, between two seasons and while it loads.
// The parts stand in assets/leagues/Leagues.xml, for the popup of leagues alone and for that with the boards.

#include "leagues/LeagueCard.h"
#include "popups/PopupBase.h"

class LeagueAssignedPopup;
class LeagueCooldownPopup;
class Quennet;

class LeaguesLeaderBoardPopup : public engine::Component {
 public:
  void SetLeaguePlayerInfo(std::vector<LeaguePlayerInfo> players, bool isOpening);  // by rank
  void SetLeagueHeader();
  void ShowTimeLeft(std::int64_t seconds);

 private:
  void FillCell(int index, const engine::Ref<engine::Entity>& cell);
  void FillDockedCell(int index, const engine::Ref<engine::Entity>& cell);

  engine::Ref<Quennet> FLayer;
  engine::Ref<engine::Image> CurrentBadge, NextBadge;
  engine::Ref<engine::Entity> NextBadgeLayer, ComingSoonLayer;
  engine::Ref<engine::Label> CurrentLeagueName, NextLeagueName, CurrentPrize, NextPrize, SeasonTimeText;
  float around = 0;  // units that the popup needs above and below the list

  std::vector<LeagueCardInfo> cardInfoList_;

  FIELDS(FLayer, CurrentBadge, NextBadge, NextBadgeLayer, ComingSoonLayer, CurrentLeagueName, NextLeagueName,
         CurrentPrize, NextPrize, SeasonTimeText, around)
};

class LeaguesPopup : public PopupBase, public IPopupEnable {
 public:
  void OnPopupEnable() override;
  // Shows what there is now, and from then on what changes; or nothing, while another tab is open.
  void UpdateLeaguesPopupState(bool isActive);
  void OnHelpPressed();

 protected:
  void OnStart() override;

 private:
  void Refresh();
  void ShowOnly(const engine::Component* layer, const char* name, const char* counted);
  void Tick();

  engine::Ref<engine::Component> LoadingLayer;
  engine::Ref<LeaguesLeaderBoardPopup> LeaderBoardPopup;
  engine::Ref<LeagueCooldownPopup> cooldownPopup;
  engine::Ref<LeagueAssignedPopup> leagueAssignedPopup;
  bool isActive_ = false, isOpening_ = false;

  OPERATIONS(OnHelpPressed)
  FIELDS(LoadingLayer, LeaderBoardPopup, cooldownPopup, leagueAssignedPopup)
};
