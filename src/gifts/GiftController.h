#pragma once
// The gifts that are at the table. A part of the board.

#include <string>
#include <vector>

#include "engine/Component.h"

class GamePlayer;
class Gift;
class ProfilePicComponent;

class GiftController : public engine::Component {
 public:
  void ClearGifts();
  void AddSpawnedGift(const engine::Ref<Gift>& gift);
  void DestroyGift(const engine::Ref<Gift>& gift);
  void DestroyGiftsForPlayer(const std::string& pid);
  void RemoveGiftsInIconForPlayer(const std::string& pid);    // from his box
  void ForceSwitchPreviousAnimation(const std::string& pid);  // what still plays there makes room for the next one
  void MuteGiftsForPlayer(const std::string& pid);

  // The one of his pictures that is seen, at his seat or at his video. None once he has left.
  engine::Ref<ProfilePicComponent> PictureOf(const std::string& pid) const;

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  using Gifts = std::vector<engine::Ref<Gift>>;
  Gifts Of(const std::string& pid) const;  // a copy; seats throw away what is in their boxes without a word
  void OnPlayerSeated(const GamePlayer& player);
  void OnPlayerLeft(const std::string& pid, int index);
  void OnGameShown(bool) { ClearGifts(); }

  Gifts spawnedGift_;  // each knows whose it is
};
