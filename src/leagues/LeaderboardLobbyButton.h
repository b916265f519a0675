#pragma once
// The way to the boards, beside that to the league: the player's place with his country, else among his friends, and
// how long it still counts.

#include "leagues/LobbyPlate.h"

class LeaderboardLobbyButton : public LobbyPlate {
 public:
  void RefreshButtonUI();
  void OnLeaderboardButtonClicked();

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void SetInfoText();
  void SetTime(std::int64_t milliseconds, bool isPause);
  void CheckAndShowRankUpdateAnimation();

  OPERATIONS(OnLeaderboardButtonClicked)
};
