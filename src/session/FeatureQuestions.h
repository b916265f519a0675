#pragma once
// What the game session asks of the features around it, and tells them. The app fills in what there is; until then
// nobody owns anything, and notices go nowhere.

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Service.h"
#include "foundation/Enums.h"
#include "foundation/Question.h"
#include "protocol/WinMeta.h"

struct FeatureQuestions : QuestionSheet {
  // ---- Events
  Question<void(const std::string& pid, const std::string& taskId, int progress)> onAchievementProgress{
      "onAchievementProgress"};
  Question<void()> showAchievementProgression{"showAchievementProgression"};

  // ---- At the table
  Question<bool()> isAchievementShown{"isAchievementShown"};  // the dialogue about a finished one
};

inline FeatureQuestions& AskFeatures() { return engine::The<FeatureQuestions>(); }
