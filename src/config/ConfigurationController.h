#pragma once
// Holds the configurations of the app.

#include "config/PlayerLevelsConfig.h"
#include "foundation/AbstractController.h"
#include "rules/GameConfigurations.h"

class ConfigurationController : public AbstractController<ConfigurationController> {
 public:
  void PreloadConfigurations();  // once; the login comes after it

  const ::GameRulesConfiguration& GameRulesConfiguration() const { return gameRulesConfiguration_; }
  const ::GameTypeConfiguration& GameTypeConfiguration() const { return gameTypeConfiguration_; }
  const ::PowerupsConfiguration& PowerupsConfiguration() const { return powerupsConfiguration_; }
  const PlayerLevelsConfig& LevelConfiguration() const { return levelConfiguration_; }

 private:
  void LoadLevelConfiguration();

  ::GameRulesConfiguration gameRulesConfiguration_;
  ::GameTypeConfiguration gameTypeConfiguration_;
  ::PowerupsConfiguration powerupsConfiguration_;
  PlayerLevelsConfig levelConfiguration_;
  bool configPreloaded_ = false;
};
