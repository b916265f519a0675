#pragma once
// Answers to what the user controller asks for itself.

#include <cstdint>
#include <optional>
#include <string>

#include "leagues/LeaderboardRecords.h"
#include "lobby/ClevertapCohortData.h"
#include "social/ReferralRecords.h"

// What follows the login's document.
struct UserGetExtendedResponse : LeaderboardDataResponse {
  std::optional<ClevertapCohortData> cleverTapCohortData;
  std::string commonPopup;  // a message for him, as PopupCommonData

  void Deserialize(const engine::Json& data);
};

// A private table, by its code.
struct PrivateTableInfoResponse {
  std::int64_t betAmount = 0;
  std::string roomId, inviteLiveServerAddress, inviteSslServerAddress;
  int ruleType = 0;
  bool Error = false;  // there is none
  PromoData popupData;
  bool isVideoAudioEnabled = false;
  std::string agoraToken;

  void Deserialize(const engine::Json&) { Error = roomId.empty(); }

  FIELDS(betAmount, roomId, inviteLiveServerAddress, inviteSslServerAddress, ruleType, Error, popupData,
         isVideoAudioEnabled, agoraToken)
};

struct ChangeProfileResponse {
  std::string country, name, rcpt;

  FIELDS(country, name, rcpt)
};

// Only whether it went well matters.
struct AccountDeleteResponse {
  FIELDS()
};
struct DefaultResponse {
  FIELDS()
};
