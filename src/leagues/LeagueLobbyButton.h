#pragma once
// The way to the player's league. It tells as much as it has room for: alone in its row the place and what the time is
// for, beside another button the time, and in a crowded row the badge and the time.

#include "leagues/LobbyPlate.h"

class LeagueLobbyButton : public LobbyPlate {
 public:
  void RefreshButtonUI();
  void OnLeaguesButtonClicked();

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  enum class Look { NoInternet, Locked, Loading, Normal };

  Look GetLook() const;
  void SetInfoText();
  void SetTime(std::int64_t seconds, const char* token);
  void CheckAndShowRankUpdateAnimation();

  OPERATIONS(OnLeaguesButtonClicked)
};
