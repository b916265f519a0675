#pragma once
// Links that invite others into the game.

#include <string>

#include "engine/Event.h"
#include "foundation/AbstractController.h"

enum class ShareType { Default = 1, Achievement, LevelUp, Profile, Invite, LuckyKey };

class ShareLinkController : public AbstractController<ShareLinkController> {
 public:
  // Asks for a short one; `tell` gets an empty one when there is none. The code is that of a private table or of keys.
  void GetSharableReferralLink(engine::Callback<const std::string&, ShareType> tell, ShareType type,
                               const std::string& code) {
    After("link", 0, [=] { tell("", type); });
  }
};
