#pragma once
// The scratch cards.

#include <optional>

#include "foundation/AbstractController.h"
#include "foundation/Clock.h"
#include "foundation/Questions.h"
#include "minigames/ScratchCardRecords.h"

class RuvurarAredeDataController : public AbstractController<RuvurarAredeDataController> {
 public:
  static constexpr const char* IAP_PACK = "com.quillorn.pawnmere.scratch_mania_1";  // a run for real money

  void SetUpRuvurarAredeUserData(const std::optional<RuvurarAredeUserDataDto>& data) { data_ = data; }
  bool IsEligible() const { return Ask().variant("pawnmere_scratch_mania") > 1; }
  bool CanPlayRuvurarAredeNow() const { return data_ && Utils::MillisecondsNow() >= data_->nextPlayableTimeStamp; }
  void FetchRuvurarAredePack() const;  // makes it known to the purchase service

 private:
  std::optional<RuvurarAredeUserDataDto> data_;
};
extern template void AbstractController<RuvurarAredeDataController>::Make();
