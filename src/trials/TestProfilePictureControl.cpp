#include "trials/TestProfilePictureControl.h"

#include "profile/ProfilePicComponent.h"

COMPONENT(TestProfilePictureControl)

void TestProfilePictureControl::OnStart() {
  defaultPic->SetProfilePicture("10220000417713");
  for (const Picture& picture : {profilewithFrame, onlineStatus, profilepicwithoutAnything, leagugebadgeWithFrame,
                                 badgeAndFrame, badgeWithoutFrame, PlayerLeft})
    picture->SetProfilePicture("10220000417721");
  for (const Picture& picture : {profilewithFrame, leagugebadgeWithFrame}) picture->SetFrame("6");
  for (const Picture& picture : {badgeAndFrame, PlayerLeft}) picture->SetFrame("5");
  for (const Picture& picture : {onlineStatus, badgeAndFrame})
    picture->SetOnlineStatus(ProfilePicComponent::Status::Online);
  PlayerLeft->PlayerLeftOn();
}
