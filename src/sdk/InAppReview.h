#pragma once

#include "engine/Reviews.h"
#include "engine/Service.h"
#include "foundation/QJLogger.h"
#include "foundation/Telemetry.h"

namespace InAppReview {

inline void ShowTheReview() {
  Telemetry::Count({"chatbot", 1, "InApp_RateUs", "API_call_check", "API_called_successfully", "", "yes"});
  QJLogger::info("InAppReview", "Review Requested");
  engine::The<engine::Reviews>().Ask();
}

}  // namespace InAppReview
