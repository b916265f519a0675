#include "chat/QuickSuggestionController.h"

#include "board/PowerUpControllerNew.h"
#include "chat/QuickSuggestionPopup.h"
#include "popups/PopupController.h"

void QuickSuggestionController::showSuggestionToPlayer(int toUserIndex,
                                                       const std::vector<std::string>& suggestMessage) {
  PopupController& popups = PopupController::Instance();
  if (popups.IsActive(POPUPS.GIFT_POPUP) || popups.IsActive(POPUPS.EMOJI_POPUP_V2)) return;
  if (const auto wishes = engine::FindObject<PowerUpControllerNew>(); wishes && wishes->IsChoosing()) return;
  hideQuickChatPopup();
  popups.ShowPopup<QuickSuggestionPopup>(POPUPS.QUICK_MESSAGE_SUGGESTION_POPUP, [&](QuickSuggestionPopup& popup) {
    popup.InitChildren(toUserIndex, suggestMessage);
  });
}

void QuickSuggestionController::hideQuickChatPopup() {
  PopupController::Instance().HidePopup(POPUPS.QUICK_MESSAGE_SUGGESTION_POPUP);
}
