#pragma once
// The card that lies over a board while its picture is taken for others: who shares it, and his place.

#include "engine/Component.h"
#include "engine/Routine.h"

class ProfilePicComponent;
namespace engine {
class Label;
}

class LeaderboardScreenShotHandler : public engine::Component {
 public:
  void TakeAndShareScreenShot(const std::string& leaderboardType, const engine::Ref<engine::Entity>& button);

 private:
  void Initialize(const std::string& leaderboardType);
  engine::Routine TakeNdShareScreenShot(engine::Ref<engine::Entity> button);

  engine::Ref<ProfilePicComponent> profilePicComponent;
  engine::Ref<engine::Label> rankText, nameText, leaderboardTypeString;

  FIELDS(profilePicComponent, rankText, nameText, leaderboardTypeString)
};
