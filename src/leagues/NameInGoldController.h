#pragma once
// Whose names are written in gold.

#include "foundation/AbstractController.h"

class NameInGoldController : public AbstractController<NameInGoldController> {};
