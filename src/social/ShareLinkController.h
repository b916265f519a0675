#pragma once
// Links that invite others into the game.

#include <string>

#include "engine/Event.h"
#include "foundation/AbstractController.h"

enum class ShareType { Default = 1, Achievement, LevelUp, Profile, Invite, LuckyKey };

class ShareLinkController : public AbstractController<ShareLinkController> {
 public:
  using Listener = engine::Callback<const std::string&, ShareType>;
  // Asks for a short one; `tell` gets an empty one when there is none, and nothing while the service isn't there. The
  // code is that of a private table or of keys. Runs while the link is on its way.
  engine::RoutineHandle GetSharableReferralLink(Listener tell, ShareType type, const std::string& code) {
    return Start(MakeLink(std::move(tell), type, code));
  }

 private:
  engine::Routine MakeLink(Listener tell, ShareType type, std::string code);
};
