#pragma once
// Configurations of features that come inside the replies of the server, as JSON. Each is kept with its version, across
// runs, until another comes; so the lobby can show the features before the server has answered.

#include <map>
#include <string>

#include "engine/Json.h"
#include "foundation/AbstractController.h"

enum class JsonConfig { Events, Achievements, Store, Leaderboards, Piggy, Chests, NoAds, Bundles, VorlPass };

class JsonConfigurations : public AbstractController<JsonConfigurations> {
 public:
  // Missing while there is none. Features read theirs when they are made and each time that it is told.
  const engine::Json& Get(JsonConfig which) const;
  engine::Event<JsonConfig> OnLoaded;

  // Without a version or a text nothing changes; only the chests then get the app's own, if they have none.
  void Save(JsonConfig which, const std::string& version, const std::string& json);
  // From what was saved. The large ones come some frames later.
  void Load(JsonConfig which);

 private:
  struct Source;
  static const Source& SourceOf(JsonConfig which);

  engine::Routine LoadInBackground(JsonConfig which, std::string version);
  void Take(JsonConfig which, const engine::Json& config);
  void Forget(JsonConfig which, const std::string& version, const std::string& problem);

  std::map<JsonConfig, engine::Json> configs_;
  std::map<JsonConfig, engine::RoutineHandle> loading_;  // in the background
};
