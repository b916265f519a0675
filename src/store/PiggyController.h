#pragma once
// The piggy bank.

#include "foundation/AbstractController.h"

class PiggyController : public AbstractController<PiggyController> {};
