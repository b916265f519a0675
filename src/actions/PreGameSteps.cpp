#include "actions/PreGameSteps.h"

#include "actions/ActionController.h"
#include "board/ComponentHolder.h"
#include "engine/Canvas.h"
#include "player/UserController.h"
#include "popups/ActionShowGenericPopup.h"
#include "popups/PopupSteps.h"
#include "session/GameController.h"
#include "session/JoinPrivateTablePopup.h"
#include "session/PreGameStartLayer2v2.h"
#include "session/PrivateCodeEntryPopup.h"
#include "video/AgoraSetup.h"

namespace {

bool IsPreGame() {
  const Game& game = TheGame();
  return (game.GameType == GameType::TYPE_2v2 || game.IsPrivate()) && !AgoraSetup::IsBeforeTable() &&
         (game.IsInactive() || game.IsWaitingForPlayers() || game.IsInCountDown());
}

ActionPtr LayerStep(const char* name, void (PreGameStartLayer2v2::*function)()) {
  return Queued(name, [=](ComponentHolder& game) { (game.PreGameStartLayer2v2.Get()->*function)(); });
}

}  // namespace

// ---- Layers over the board

ActionPtr ActionShow2v2PreGameStart::Create(bool show) {
  return Queued("ActionShow2v2PreGameStart", [show] {
    const bool isPreGame = show && IsPreGame();
    const bool needsPartner = TheGame().NeedsPartner(), isPrivate = TheGame().IsPrivate();
    Run(ActionShow2v2ShareAndInvite::Create(isPreGame && needsPartner));
    Run(ActionShowAndFillInviteLayerPrivateTable::Create(isPreGame && !needsPartner && isPrivate));
    Run(ActionShowWaitingLayer::Create(isPreGame && !needsPartner && !isPrivate));
  });
}

ActionPtr ActionShowWaitingLayer::Create(bool show) {
  return LayerStep("ActionShowWaitingLayer",
                   show ? &PreGameStartLayer2v2::ShowWaitingLayer : &PreGameStartLayer2v2::HideWaitingLayer);
}

ActionPtr ActionShow2v2ShareAndInvite::Create(bool show) {
  return LayerStep("ActionShow2v2ShareAndInvite", show ? &PreGameStartLayer2v2::ShowShareAndInviteLayer
                                                       : &PreGameStartLayer2v2::HideShareAndInviteLayer);
}

ActionPtr ActionShowAndFillInviteLayerPrivateTable::Create(bool show) {
  return LayerStep("ActionShowAndFillInviteLayerPrivateTable", show && !AgoraSetup::IsBeforeTable()
                                                                   ? &PreGameStartLayer2v2::ShowPrivateTable
                                                                   : &PreGameStartLayer2v2::HidePrivateTable);
}

// ---- Popups

ActionPtr ActionOpenCodeEntryPopup::Create() {
  return Queued("ActionOpenCodeEntryPopup", [] { PopupController::Instance().ShowPopup(POPUPS.PRIVATE_CODE_ENTRY); });
}

ActionPtr ActionOnPrivateTableError::Create(bool firePopup) {
  return Queued("ActionOnPrivateTableError", [firePopup] {
    if (auto entry =
            PopupController::Instance().GetPopupInstanceByName<PrivateCodeEntryPopup>(POPUPS.PRIVATE_CODE_ENTRY))
      entry->Reset();
    if (firePopup) Run(ActionShowGenericPopup::Create("ERROR_POPUP_TITLE", "PRIVATE_POP_TEXT4"));
  });
}

ActionPtr ActionJoinPrivateTable::Create(bool isHost, const std::string& privateKey, std::int64_t betAmount) {
  return Queued("ActionJoinPrivateTable", [=](ComponentHolder& game) {
    PopupController& popups = PopupController::Instance();
    const auto popup = popups.GetPopup(POPUPS.JOIN_PRIVATE_TABLE);
    if (!popup) return;
    popup->Get<JoinPrivateTablePopup>()->Initialize(isHost, privateKey, betAmount);
    popups.ShowPopup(popup, game.WorldCanvas->Get<engine::Canvas>());
  });
}
