#pragma once
// The button that invites friends. From time to time a tooltip tells what the next ones bring.

#include "engine/Component.h"

class FeatureNotifComponent;
class FeatureShelf;
class QJLanguageSupport;
struct UserReferralData;
namespace engine {
class Image;
}

class InviteLobbyButton : public engine::Component {
 public:
  void CheckAndShow();
  void UpdateGreenNotif();  // friends whose reward waits
  void OnInviteFriendsClicked();

 private:
  void ActivateRedDotAndTooltip(const UserReferralData& referrals);
  engine::Routine ShowReward(std::string bundleName);  // once its picture has come

  engine::Ref<FeatureNotifComponent> badge_;
  engine::Ref<engine::Entity> tooltip_;
  engine::Ref<engine::Image> tooltipImage_;
  engine::Ref<QJLanguageSupport> tooltipText_;
  engine::Ref<FeatureShelf> shelf_;

  FIELDS(badge_, tooltip_, tooltipImage_, tooltipText_, shelf_)
  OPERATIONS(OnInviteFriendsClicked)
};
