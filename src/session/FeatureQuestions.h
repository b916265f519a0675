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
  Question<void()> endNotificationProcessing{"endNotificationProcessing"};  // of the one that has led to a game
};

inline FeatureQuestions& AskFeatures() { return engine::The<FeatureQuestions>(); }
