#pragma once
// The friends of the player: who they are, and who of them is online.

#include "foundation/AbstractController.h"

class FriendController : public AbstractController<FriendController> {};
