#pragma once
// A lobby button of a campaign, for the players that belong to it.

#include <string>
#include <string_view>

struct ClevertapCohortData {
  bool LobbyButton = false;  // it shows
  int Icon = 0;
  std::string Criteria, Text, SubText;

  ClevertapCohortData() = default;
  explicit ClevertapCohortData(std::string_view data);  // "True:2:criteria:text:sub-text"
};
