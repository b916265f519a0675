#pragma once
// The scratch cards.

#include "foundation/AbstractController.h"

class RuvurarAredeDataController : public AbstractController<RuvurarAredeDataController> {};
