#include "gifts/GiftController.h"

#include "actions/SeatPictures.h"
#include "board/Board.h"
#include "board/PlayerComponent.h"
#include "board/TableEvents.h"
#include "engine/Button.h"
#include "foundation/QJLogger.h"
#include "gifts/Gift.h"
#include "profile/ProfilePicComponent.h"
#include "session/GameController.h"

COMPONENT(GiftController)

using engine::Ref;

// ---- Whose gifts there are

void GiftController::OnCreate() {
  AtTable().onSetUp.Add(this, &GiftController::Init);
  AtTable().onGameShown.Add(this, &GiftController::OnGameShown);
  AtTable().onPlayerSeated.Add(this, &GiftController::OnPlayerSeated);
  AtTable().onPlayerLeft.Add(this, &GiftController::OnPlayerLeft);
}

void GiftController::OnDestroy() {
  AtTable().onSetUp.RemoveOwner(this);
  AtTable().onGameShown.RemoveOwner(this);
  AtTable().onPlayerSeated.RemoveOwner(this);
  AtTable().onPlayerLeft.RemoveOwner(this);
}

void GiftController::Init() {
  ClearGifts();
  spawnedGift_.clear();
  if (!GameController::Instance().Game()) return;
  for (const auto& [pid, player] : TheGame().PlayerInfoMap()) {
    spawnedGift_[pid];
    QJLogger::Log("spawned gift add pid " + pid);
  }
}

void GiftController::ClearGifts() {
  for (const auto& [pid, gifts] : spawnedGift_) DestroyGiftsForPlayer(pid);
}

// He may replace somebody who has left the running game.
void GiftController::OnPlayerSeated(const GamePlayer& player) { spawnedGift_[player.Pid]; }

void GiftController::OnPlayerLeft(const std::string& pid, int index) {
  DestroyGiftsForPlayer(pid);
  const Ref<PlayerComponent> seat = entity().Get<Board>()->GetPlayerComponent(index);
  if (seat && seat->GiftPopupHolder) seat->GiftPopupHolder->SetActive(false);
  if (seat && seat->GiftTapArea) seat->GiftTapArea->entity().SetActive(false);
}

// ---- One gift, and those of a player

GiftController::Gifts GiftController::Of(const std::string& pid) const {
  const auto found = spawnedGift_.find(pid);
  Gifts gifts = found == spawnedGift_.end() ? Gifts() : found->second;
  std::erase_if(gifts, [](const Ref<Gift>& gift) { return !gift; });
  return gifts;
}

void GiftController::AddSpawnedGift(const std::string& pid, const Ref<Gift>& gift) {
  const auto found = spawnedGift_.find(pid);
  if (found == spawnedGift_.end()) return;
  std::erase_if(found->second, [](const Ref<Gift>& one) { return !one; });
  found->second.push_back(gift);
}

void GiftController::DestroyGift(const std::string& pid, const Ref<Gift>& gift) {
  if (!gift) return;
  gift->StopSound();
  if (const auto found = spawnedGift_.find(pid); found != spawnedGift_.end()) std::erase(found->second, gift);
  engine::Destroy(&gift->entity());
}

void GiftController::DestroyGiftsForPlayer(const std::string& pid) {
  for (const Ref<Gift>& gift : Of(pid)) DestroyGift(pid, gift);
}

void GiftController::RemoveGiftsInIconForPlayer(const std::string& pid) {
  if (!spawnedGift_.contains(pid)) QJLogger::LogException("RemoveGiftsInIconForPlayer spawnedGift pid not found");
  for (const Ref<Gift>& gift : Of(pid))
    if (gift->State() == Gift::GiftState::TO_ICON) DestroyGift(pid, gift);
}

void GiftController::ForceSwitchPreviousAnimation(const std::string& pid) {
  for (const Ref<Gift>& gift : Of(pid)) {
    if (!gift || gift->State() != Gift::GiftState::ANIMATING) continue;  // the one before may have thrown it out
    gift->StopSound();
    gift->ForceSwitchToIcon();
  }
}

void GiftController::MuteGiftsForPlayer(const std::string& pid) {
  for (const Ref<Gift>& gift : Of(pid))
    if (gift->State() == Gift::GiftState::ANIMATING) gift->StopSound();
}

Ref<ProfilePicComponent> GiftController::PictureOf(const std::string& pid) const {
  const Game* game = GameController::Instance().Game();
  const GamePlayer* player = game ? game->GetPlayerById(pid) : nullptr;
  if (!player || player->IsPlayerLeave() || game->GetPlayerByIndex(player->Index) != player) return nullptr;
  const auto pictures = PicturesOf(*entity().Get<Board>(), player->Index);
  const auto seen = std::ranges::find_if(pictures, [](const auto& one) { return one->entity().IsActiveInScene(); });
  if (seen != pictures.end()) return *seen;
  return pictures.empty() ? nullptr : pictures.front();
}
