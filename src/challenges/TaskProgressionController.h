#pragma once
// Hands what an answer tells of tasks on to the features that they belong to.

#include "challenges/TaskProgress.h"
#include "foundation/AbstractController.h"

class TaskProgressionController : public AbstractController<TaskProgressionController> {
 public:
  void ProcessTaskProgress(const TaskProgress& taskProgress);
  // Of deals and small games, which leave the season pass to the receipt.
  void ProcessTaskProgressDelta(TaskProgress taskProgress);
};
