#pragma once
// The running quest, its tasks and milestones.

#include "foundation/AbstractController.h"

class QuestController : public AbstractController<QuestController> {};
