#include "video/VideoImagePreviewContainer.h"

#include "actions/PreGameSteps.h"
#include "board/BurgerMenu.h"
#include "board/ComponentHolder.h"
#include "board/InGameHudComponent.h"
#include "engine/Template.h"
#include "player/UserController.h"
#include "popups/PopupController.h"
#include "social/PermissionDemo.h"
#include "video/AVTalk.h"
#include "video/AgoraPlayerComponent.h"
#include "video/AgoraSetup.h"

COMPONENT(VideoImagePreviewContainer)

void VideoImagePreviewContainer::Initialize(bool isHost, const std::string&, std::int64_t) {
  isHost_ = isHost;
  agoraPlayerComponent_->Init(TheUser().Pid, 0);
}

void VideoImagePreviewContainer::OnPopupEnable() {
  const bool hasMicrophone = PermissionDemo::HasMicrophone(), hasCamera = PermissionDemo::HasCamera();
  agoraPlayerComponent_->SetAudioVideoInteractable(hasMicrophone, hasCamera);
  if (const auto table = AgoraSetup::Instance()) table->ShowMine();
  agoraPlayerComponent_->Start(agoraPlayerComponent_->ActivateLoadingScreen());
}

void VideoImagePreviewContainer::OnPopupDisable() {
  if (AVTalk* talk = isHost_ ? nullptr : AVTalk::Get()) talk->StopPreview();
  agoraPlayerComponent_->ResetVideoContainer();
}

bool VideoImagePreviewContainer::OnBack() {
  if (const auto game = engine::FindObject<ComponentHolder>())
    game->InGameHudComponent->BurgerMenu->OnKeyBackClickedInternal();
  return true;
}

void VideoImagePreviewContainer::StartGame() {
  if (const auto table = AgoraSetup::Instance()) table->EndPreview();
  PopupController::Instance().HidePopup(Popup());
  Run(ActionShow2v2PreGameStart::Create(true));
}
