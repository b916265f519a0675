#include "gifts/GiftSteps.h"

#include "actions/AbstractAction.h"
#include "board/Board.h"
#include "board/ComponentHolder.h"
#include "board/PlayerComponent.h"
#include "config/ExperimentController.h"
#include "engine/Button.h"
#include "engine/Toggle.h"
#include "foundation/DaruCache.h"
#include "foundation/SoundManager.h"
#include "session/GameController.h"

using engine::Ref;

namespace {

template <class F>
void ForSeats(const ComponentHolder& game, F function) {
  for (int index = 0; index < 4; ++index)
    if (const Ref<PlayerComponent> seat = game.GetBoard()->GetPlayerComponent(index)) function(*seat);
}

}  // namespace

// ---- Choosing

ActionPtr ActionShowGiftPopup::Create(int toIndex) {
  return AtOnce("ActionShowGiftPopup", [] {});
}

ActionPtr ActionResetGiftPopup::Create() {
  return AtOnce("ActionResetGiftPopup", [] {});
}

// ---- In flight and in the box

ActionPtr ActionAnimateGift::Create(const std::string& giftId, const std::string& fromPid, const std::string& toPid) {
  return AtOnce("ActionAnimateGift", [] {});
}

ActionPtr ActionShowGiftIcon::Create(const std::string& giftId, int toIndex) {
  return AtOnce("ActionShowGiftIcon", [] {});
}

ActionPtr ActionSetLastRecievedGift::Create() {
  return AtOnce("ActionSetLastRecievedGift", [] {
    for (const auto& [pid, player] : TheGame().PlayerInfoMap())
      if (!player->LastRecievedGift.empty()) Run(ActionShowGiftIcon::Create(player->LastRecievedGift, player->Index));
  });
}

ActionPtr ActionResetGifts::Create() {
  return AtOnce("ActionResetGifts", [] {});
}

// ---- The signs

ActionPtr ActionEnableGift::Create(bool enable) {
  return AtOnce("ActionEnableGift", [enable](ComponentHolder& game) {
    const ExperimentController& experiments = ExperimentController::Instance();
    if (experiments.GetVariantForExperiment(ExperimentController::ExperimentNames::DARU_GIFTS) < 2 ||
        !GameController::Instance().Game() || TheGame().IsOfflineGame)
      return;
    ForSeats(game, [enable](PlayerComponent& seat) {
      if (seat.GiftPopupHolder) seat.GiftPopupHolder->SetActive(enable);
      if (seat.GiftTapArea) seat.GiftTapArea->entity().SetActive(enable);
    });
    SoundManager::Instance().StopChannel(SOUNDPOOL::GIFT);
    Run(ActionDisableGifts::Create(DaruCache::GiftEnabled()));
  });
}

ActionPtr ActionDisableGifts::Create(bool enable) {
  return AtOnce("ActionDisableGifts", [enable](ComponentHolder& game) {
    const bool isOn = enable && !TheGame().IsVideoAudioEnabledGame;
    ForSeats(game, [isOn](PlayerComponent& seat) {
      const auto toggle = seat.GiftPopupHolder ? seat.GiftPopupHolder->Get<engine::Toggle>() : nullptr;
      if (toggle) toggle->SetInteractable(isOn);
    });
  });
}
