#pragma once
// Configurations of features that come inside the replies of the server, as JSON. Each is kept with its version, across
// runs, until another comes; so the lobby can show the features before the server has answered.

#include <map>
#include <memory>
#include <string>

#include "engine/Json.h"
#include "foundation/AbstractController.h"

enum class JsonConfig { Events, Achievements, Store, Leaderboards, Piggy, Chests, NoAds, Bundles, VorlPass };

class JsonConfigurations : public AbstractController<JsonConfigurations> {
 public:
  // Missing while there is none.
  const engine::Json& Get(JsonConfig which) const;
  // How its feature reads it: now, and each time that another has come. One at which the reader throws gives way to the
  // one before it, else to the app's own, and the server sends it again.
  using Reader = engine::Callback<const engine::Json&>;
  void Read(JsonConfig which, Reader reader);

  // It can be loaded from now on; its version counts as soon as it is on the disk. Without a version or a text nothing
  // changes; only the chests then get the app's own, if they have none.
  void Save(JsonConfig which, const std::string& version, const std::string& json);
  // From what was saved. The large ones come some frames later.
  void Load(JsonConfig which);

 private:
  struct Source;
  static const Source& SourceOf(JsonConfig which);

  struct Saved {
    std::string version, json;
  };
  using SavedPtr = std::shared_ptr<const Saved>;
  using Text = std::function<std::optional<std::string>()>;

  engine::Routine Write(JsonConfig which, SavedPtr one);
  engine::Routine LoadInBackground(JsonConfig which, Text text);
  void Take(JsonConfig which, const engine::Json& config);
  void Refuse(JsonConfig which, const engine::Json& before, const std::string& problem);

  std::map<JsonConfig, engine::Json> configs_;
  std::map<JsonConfig, Reader> readers_;
  std::map<JsonConfig, SavedPtr> saving_;                // not on the disk yet
  std::map<JsonConfig, engine::RoutineHandle> loading_;  // in the background
};
extern template void AbstractController<JsonConfigurations>::Make();
