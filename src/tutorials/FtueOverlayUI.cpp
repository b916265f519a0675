#include "tutorials/FtueOverlayUI.h"

#include "board/Board.h"
#include "board/ComponentHolder.h"
#include "board/InGameHudComponent.h"
#include "foundation/Parts.h"
#include "session/GameController.h"
#include "tutorials/FTUEController.h"
#include "tutorials/FtueStage.h"

COMPONENT(FtueOverlayUI)

void FtueOverlayUI::ShowDiceMask() {
  if (GameController::Instance().RuleType() == RuleType::PARCHEESI) return;
  FTUEController::Instance().FTUEVisible = true;
  stage_->Show({FtueStage::Dark, FtueStage::Dice, FtueStage::RollText});
}

void FtueOverlayUI::ShowPawnMask() {
  if (GameController::Instance().RuleType() == RuleType::PARCHEESI) return;
  FTUEController::Instance().FTUEVisible = true;
  stage_->Show({FtueStage::Dark, FtueStage::Nest, FtueStage::Tap});
}

void FtueOverlayUI::ShowTurnOffHintsMask() {
  FTUEController::Instance().FTUEVisible = true;
  Show(stage_->TheBoard().GetPawnActiveFTUE(), false);
  entity().GetInParents<ComponentHolder>()->InGameHudComponent->ShowRemoveOverlay(true);
}

void FtueOverlayUI::HidePopup() {
  stage_->HideParts();
  Show(stage_->TheBoard().GetPawnActiveFTUE(), false);
  entity().GetInParents<ComponentHolder>()->InGameHudComponent->ShowRemoveOverlay(false);
  FTUEController::Instance().OnMaskClosed();
}

void FtueOverlayUI::OnFTUEOverLayClicked() {
  HidePopup();
  GameController::Instance().CompleteFTUEAfterAction();
}
