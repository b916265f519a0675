#include "sdk/StatsController.h"
#include "support/Stage.h"

namespace {

class StatsControllerTest : public Stage {};

TEST_F(StatsControllerTest, RowsWaitForTheControllerUpToABound) {
  for (int i = 0; i < 150; ++i) StatsController::CountV2({.counter = "early", .count = i});
  StatsController& controller = StatsController::GetSharedController();
  controller.Count({.counter = "late"});
  ASSERT_EQ(controller.Rows().size(), 101u);
  EXPECT_EQ(controller.Rows()[99].count, 99);
  EXPECT_EQ(controller.Rows()[100].counter, "late");

  controller.DisableStatsCapturing();
  StatsController::CountV2({.counter = "never"});
  EXPECT_EQ(controller.Rows().size(), 101u);
}

TEST_F(StatsControllerTest, FieldsAreCutAndThenFreedOfSeparators) {
  StatsController& controller = StatsController::GetSharedController();
  const std::string ten = "123456,890";
  controller.Count({.counter = ten + ten + ten + ten + ten + ten, .kingdom = "a|b\"c\n"});
  EXPECT_EQ(controller.Rows()[0].counter.size(), 45u);
  EXPECT_EQ(controller.Rows()[0].kingdom, "abc");
}

}  // namespace
