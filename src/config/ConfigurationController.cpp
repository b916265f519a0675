#include "config/ConfigurationController.h"

#include "engine/Assets.h"
#include "engine/Json.h"

namespace {

// A configuration that ships with the app and never changes.
template <class T>
void LoadPacked(std::string_view name, T& configuration) {
  auto text = engine::Assets::Read(fmt::format("configurations/{}.json", name));
  if (!text) return QJLogger::LogException(fmt::format("ConfigurationController: {} is missing", name));
  engine::FromJson(configuration, *text);
}

}  // namespace

void ConfigurationController::PreloadConfigurations() {
  if (std::exchange(configPreloaded_, true)) return;
  LoadPacked("GameRulesConfiguration", gameRulesConfiguration_);
  LoadPacked("GameTypeConfiguration", gameTypeConfiguration_);
  LoadPacked("PowerupsConfiguration", powerupsConfiguration_);
}
