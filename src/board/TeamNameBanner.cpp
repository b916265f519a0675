#include "board/TeamNameBanner.h"

#include "board/Side.h"
#include "foundation/Telemetry.h"
#include "session/GameController.h"

COMPONENT(TeamNameBanner)

void TeamNameBanner::SetBannerColor(const engine::Color& color) {
  bannerColor_ = color;
  PurpleBanner->SetActive(SideOf(color) == Side::BLUE);
  OrangeBanner->SetActive(SideOf(color) == Side::RED);
  if (!teamName_.empty()) SetTeamName(teamName_);
}

void TeamNameBanner::SetTeamName(const std::string& name) {
  teamName_ = name;
  const bool isA = name == "a" || name == "A", isB = name == "b" || name == "B";
  const bool isPurple = SideOf(bannerColor_) == Side::BLUE, isOrange = SideOf(bannerColor_) == Side::RED;
  PurpleA->SetActive(isA && isPurple);
  OrangeA->SetActive(isA && isOrange);
  PurpleB->SetActive(isB && isPurple);
  OrangeB->SetActive(isB && isOrange);
  if (!isA && !isB)
    Telemetry::Count(
        {.counter = "debug", .count = 1, .kingdom = "teamName_error", .phylum = name, .genus = TheGame().InstanceId});
}
