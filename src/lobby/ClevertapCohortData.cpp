#include "lobby/ClevertapCohortData.h"

#include "foundation/KeyTables.h"
#include "foundation/Texts.h"

ClevertapCohortData::ClevertapCohortData(std::string_view data) {
  const std::vector<std::string> parts = Utils::Split(data, ':');
  if (parts.size() < 5) return;
  const std::optional<int> shown = WordIndex(Utils::Trim(parts[0]), {"False", "True"});
  if (!shown) return;
  LobbyButton = *shown;
  const std::optional<int> icon = WholeNumber(Utils::Trim(parts[1]));
  if (!icon) return;
  Icon = *icon;
  Criteria = parts[2];
  Text = parts[3];
  SubText = parts[4];
}
