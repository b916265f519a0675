#include "board/BoardNotices.h"

#include "board/Pawn.h"
#include "engine/Label.h"
#include "engine/Template.h"
#include "localisation/QJLanguageSupport.h"

COMPONENT(NotificationTextInitializer)
COMPONENT(BoardToastNotification)
COMPONENT(HintTooltip)

void NotificationTextInitializer::GenerateText(const Parameters& parameters) {
  engine::Ref<engine::Label> label = entity().Get<engine::Label>();
  QJLanguageSupport::Of(*label).RefreshEvent(false);
  label->SetText(PutIn(label->Text(), TextArguments(parameters.begin(), parameters.end())));
}

void BoardToastNotification::SetNotification(const std::string& token,
                                             const NotificationTextInitializer::Parameters& parameters) {
  Cancel("hide");
  entity().SetActive(true);
  QJLanguageSupport::Of(*text_).UpdateTokenAndRefresh(token);
  text_->entity().GetOrAdd<NotificationTextInitializer>()->GenerateText(parameters);
  After("hide", 2.5, [this] { Hide(); });
}

void BoardToastNotification::Hide() { entity().SetActive(false); }

void HintTooltip::OnTap() {
  if (tooltipPawn_) tooltipPawn_->OnTooltipClicked(move1_, move2_, isComposite_);
}
