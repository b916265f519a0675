#pragma once
// The pictures of players in all their forms, side by side. See assets/scenes/ProfilePictureTest.xml.

#include "engine/Component.h"

class ProfilePicComponent;

class TestProfilePictureControl : public engine::Component {
 protected:
  void OnStart() override;  // once the pictures are ready themselves

 private:
  using Picture = engine::Ref<ProfilePicComponent>;
  Picture defaultPic, defaultPicWithBadge, profilewithFrame, onlineStatus, profilepicwithoutAnything,
      leagugebadgeWithFrame, badgeAndFrame, badgeWithoutFrame, PlayerLeft;

  FIELDS(defaultPic, defaultPicWithBadge, profilewithFrame, onlineStatus, profilepicwithoutAnything,
         leagugebadgeWithFrame, badgeAndFrame, badgeWithoutFrame, PlayerLeft)
};
