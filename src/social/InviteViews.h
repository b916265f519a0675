#pragma once
// Small ways to an invitation, where there is a reason for one.

#include "popups/PopupBase.h"

class ItemPicture;
class QJLanguageSupport;

// Over a result: somebody has worn what the player gets for a friend.
class GameEndInviteButtonController : public PopupBase, public IPopupEnable {
 public:
  void OnPopupEnable() override;

 private:
  void SetDiceImageAndText();
  void OnClickInviteButton();

  engine::Ref<ItemPicture> dice_;
  engine::Ref<QJLanguageSupport> description_;

  OPERATIONS(OnClickInviteButton)
  FIELDS(dice_, description_)
};

// Too few friends are there: a guest may connect to find his, all others may invite some.
class ToggleVisibilityOfFacebookButton : public engine::Component {
 public:
  void Show(bool isShown);

 private:
  void OnClickInviteFriendsButton();

  engine::Ref<engine::Entity> facebookLayer, nonFacebookLayer;  // for who is connected, and who isn't

  OPERATIONS(OnClickInviteFriendsButton)
  FIELDS(facebookLayer, nonFacebookLayer)
};
