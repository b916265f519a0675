#pragma once
// The toasts that tell of progress: one at a time, in the order in which they came, also over a change of scenes.
//
//   NotificationController::Instance().Queue(POPUPS.QUEST_NOTIF_TOASTER,
//                                            std::make_shared<QuestProgressNotificationInfo>(...));
//
// The view of that popup is a ProgressToast.

#include <deque>
#include <memory>

#include "foundation/AbstractController.h"

struct NotifcationUIInfo;

class NotificationController : public AbstractController<NotificationController> {
 public:
  void Queue(int popupName, std::shared_ptr<const NotifcationUIInfo> info);

 private:
  struct NotifInfo {
    int popupName;  // the popup itself is taken at its turn, as popups are loaded anew
    std::shared_ptr<const NotifcationUIInfo> info;
    std::string pid;  // whose progress it is
  };
  engine::Routine ShowNotifcations();
  engine::Routine Show(NotifInfo next);

  std::deque<NotifInfo> notifInfo;  // those that wait
  engine::RoutineHandle showing_;
};
extern template void AbstractController<NotificationController>::Make();
