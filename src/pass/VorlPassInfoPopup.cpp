#include "pass/VorlPassInfoPopup.h"

#include "engine/Image.h"
#include "engine/Label.h"
#include "foundation/FixedMap.h"
#include "foundation/Telemetry.h"
#include "localisation/QJLanguageSupport.h"
#include "pass/VorlPassController.h"

COMPONENT(VorlPassTaskInfo)
COMPONENT(VorlPassInfoPopup)

namespace {

void Count(const char* what) {
  const VorlPassData* data = VorlPassController::Data();
  Telemetry::CountV2({"popup", 1, "vorl_pass", what, "info", data ? data->eventId : ""});
}

}  // namespace

void VorlPassTaskInfo::Init(const VorlPassTaskData& taskData, const engine::Sprite& ticket) {
  static constexpr FixedMap<std::string_view, const char*, 6> pictures{{{{"WIN_A_ONLINE_GAME", "cup"},
                                                                         {"KILL_A_PAWN", "capture"},
                                                                         {"ROLL_TWO_DOUBLE_ONE_ROLL", "doubles"},
                                                                         {"USE_A_POWERUP", "powerup"},
                                                                         {"SEND_A_PAWN_HOME", "home"},
                                                                         {"USE_A_GIFT", "gift"}}}};
  const char* const* picture = pictures.Find(taskData.name);
  TaskImage->entity().SetActive(picture);
  if (picture) TaskImage->SetSprite(engine::Sprite::Find(fmt::format("pass/task-{}", *picture)));
  Write(*taskName, taskData.name + "_TOKEN");
  taskPoint->SetText(fmt::format("+{}", taskData.point));
  TicketImage->SetSprite(ticket);
}

void VorlPassInfoPopup::OnPopupEnable() {
  Count("show");
  const VorlPassData* data = VorlPassController::Data();
  std::vector<VorlPassTaskData> tasks = data ? data->tasks : std::vector<VorlPassTaskData>();
  std::ranges::stable_sort(tasks, std::greater(), &VorlPassTaskData::point);
  const bool isBought = VorlPassController::Instance().IsVorlPassBought();
  const engine::Sprite ticket = engine::Sprite::Find(isBought ? "pass/ticket-gold" : "lobby/season-pass");
  VorlPassTicketImageForLastInfo->SetSprite(ticket);
  for (int i = static_cast<int>(tasks.size()); i < VorlPassTaskInfoProxy->ChildCount(); ++i)
    VorlPassTaskInfoProxy->Child(i)->SetActive(false);
  for (std::size_t i = 0; i < tasks.size(); ++i) {
    auto row = VorlPassTaskInfoProxy->Child(static_cast<int>(i));
    if (!row) row = row_.Make(VorlPassTaskInfoProxy);
    row->SetActive(true);
    row->Get<VorlPassTaskInfo>()->Init(tasks[i], ticket);
  }
}

void VorlPassInfoPopup::OnPopupDisable() { Count("hide"); }
