#include "player/UserReplies.h"

void UserGetExtendedResponse::Deserialize(const engine::Json& data) {
  LeaderboardDataResponse::Deserialize(data);
  if (data.Has("clevertapCohortData")) cleverTapCohortData.emplace(data["clevertapCohortData"].Text());
  if (data["commonPopup"].IsObject()) commonPopup = data["commonPopup"].Write();
}
