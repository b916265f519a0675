#pragma once
// Steps of promotions and referrals.

#include "actions/IAction.h"

struct PromoData;

// A popup that the server defines; not at a table.
namespace ActionShowPromoPopup {
ActionPtr Create(const PromoData& promo);
}
// The invitation comes by itself in the lobby once the server has said so (UserController::ShouldShowReferralPopup),
// but not often; else nothing.
namespace ActionResurfaceNewReferralPopup {
ActionPtr create();
}
