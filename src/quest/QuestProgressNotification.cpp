#include "quest/QuestProgressNotification.h"

#include "config/AssetController.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "foundation/Telemetry.h"
#include "localisation/LanguageManager.h"
#include "quest/MilestoneTask.h"
#include "quest/QuestController.h"

COMPONENT(QuestProgressNotification)

namespace {

std::string Short(int number) { return number < 1000 ? fmt::format("{}", number) : fmt::format("{}K", number / 1000); }

}  // namespace

bool QuestProgressNotification::Initialize(const NotifcationUIInfo& info) {
  const auto& news = dynamic_cast<const QuestProgressNotificationInfo&>(info);
  const DaruEvent* event = QuestController::Instance().GetEventData();
  const EventMilestone* day = event ? event->GetMilestoneData(news.mileNum_) : nullptr;
  const EventTask* task = day ? day->GetTask(news.taskId_) : nullptr;
  if (!task) return false;
  taskNo_ = news.taskId_;
  const int target = task->GetMaxQtyToConsider(), done = std::min(news.progress_, target);
  title_->SetText(LanguageManager::Instance().GetText(event->Config().name));
  description_->SetText(QuestTaskText(*task));
  progress_->SetText(Short(done) + "/" + Short(target));
  ShowProgress(*fill_, *way_, done, target);

  for (const auto& old : art_->Children()) engine::Destroy(old);
  if (const auto art = AssetController::Instance().GetEventAssets(event->Id)) art->LobbyButton.Make(art_);
  return true;
}

void QuestProgressNotification::OnSlidIn() { Telemetry::Count({"events", 1, "task_notif_shown", "", "", taskNo_}); }
