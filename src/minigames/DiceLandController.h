#pragma once
// The player's way through dice land.

#include <optional>

#include "foundation/AbstractController.h"
#include "minigames/DiceLandRecords.h"

class DiceLandController : public AbstractController<DiceLandController> {
 public:
  bool IsEligible() const { return false; }
  const std::optional<DiceLandProgress>& Progress() const { return progress_; }  // none before his first step

 private:
  std::optional<DiceLandProgress> progress_;
};
