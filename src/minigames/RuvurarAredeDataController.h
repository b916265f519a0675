#pragma once
// The scratch cards.

#include <optional>

#include "foundation/AbstractController.h"
#include "foundation/Clock.h"
#include "foundation/Questions.h"
#include "minigames/ScratchCardRecords.h"

class RuvurarAredeDataController : public AbstractController<RuvurarAredeDataController> {
 public:
  void SetUpRuvurarAredeUserData(const std::optional<RuvurarAredeUserDataDto>& data) { data_ = data; }
  bool IsEligible() const { return Ask().variant("pawnmere_scratch_mania") > 1; }
  bool CanPlayRuvurarAredeNow() const { return data_ && Utils::MillisecondsNow() >= data_->nextPlayableTimeStamp; }

 private:
  std::optional<RuvurarAredeUserDataDto> data_;
};
