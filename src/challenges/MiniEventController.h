#pragma once
// The running mini event.

#include "foundation/AbstractController.h"

class MiniEventController : public AbstractController<MiniEventController> {};
