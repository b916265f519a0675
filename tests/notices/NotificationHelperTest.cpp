#include <gmock/gmock.h>

#include "engine/Notifications.h"
#include "engine/Service.h"
#include "notices/NotificationHelper.h"
#include "sdk/DADURController.h"

namespace {

struct RecordedNotifications : engine::Notifications {
  void CreateChannel(const engine::NotificationChannel&) override {}
  void Schedule(const engine::ScheduledNotification& one) override { delays.push_back(one.delay); }
  void Cancel(int) override {}

  std::vector<std::int64_t> delays;
};

}  // namespace

TEST(NotificationHelperTest, WhoStaysAwayIsRemindedByDay) {
  constexpr std::int64_t kMinute = 60'000, kDay = 1440 * kMinute, kNewYear = 1'767'225'600'000;    // ms
  for (const auto& [now, delay] : {std::pair{570, 240}, {510, 270}, {1110, 1110}, {1260, 960}}) {  // minutes
    engine::World world({.utcStart = kNewYear + now * kMinute});
    auto& device = *new RecordedNotifications;
    world.AddSystem(std::unique_ptr<engine::System>(&device));
    DADURController::Instance().LoadLNDataFromCache();
    NotificationHelper::QueueRetentionLocalNotifs();
    EXPECT_THAT(device.delays, testing::ElementsAre(delay * kMinute, delay * kMinute + kDay)) << now;
  }
}
