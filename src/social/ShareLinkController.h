#pragma once
// Links that invite others into the game.

#include "foundation/AbstractController.h"

class ShareLinkController : public AbstractController<ShareLinkController> {};
