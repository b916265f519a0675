#pragma once
// What may be in a chest, and how it can be opened: it stands on its slot in the lobby, and points at it.

#include <array>

#include "chests/Chest.h"
#include "lobby/PopupBase.h"

namespace engine {
class Button;
class Image;
class Label;
}  // namespace engine

class ChestPopup : public PopupBase, public IPopupEnable, public IPopupDisable {
 public:
  void InitializePopup(const std::string& slotIndex, float popupOffset);
  void InitializePopup(const Chest& chest);  // only what may be in it

  void OnPopupEnable() override;
  void OnPopupDisable() override;
  void OnClickStartUnlockButton();
  void OnClickOpenNowButton();
  void OnClickReduceTimeButton();
  void ShowChestHelpPopup();

 protected:
  void OnCreate() override;

 private:
  bool IsMine() const { return !slotIndex_.empty(); }
  void Refresh();
  void ShowContents();
  void ShowFoot();
  void ShowTime(std::int64_t milliseconds);
  void OnAdsWatched(const std::string& slotIndex);
  void ShowTimeReductionAnimation(std::int64_t before);
  void ShowTooltipText(const char* token);

  std::string slotIndex_;
  Chest chest_;

  engine::Ref<engine::Label> header_, timeLeft_, price_, adsToday_, reduction_, startTime_, tooltip_;
  engine::Ref<engine::Image> picture_;
  std::vector<engine::Ref<engine::Label>> ranges_, guarantees_;  // fragments, cash, coins; common, rare, epic
  std::vector<engine::Ref<engine::Entity>> pointers_;            // one for each slot
  engine::Ref<engine::Entity> guaranteed_, timeLayer_, adsLayer_, anotherLayer_, buttons_, start_, openNow_, watch_,
      tooltipLayer_;

  OPERATIONS(OnClickStartUnlockButton, OnClickOpenNowButton, OnClickReduceTimeButton, ShowChestHelpPopup)
  FIELDS(header_, timeLeft_, price_, adsToday_, reduction_, startTime_, tooltip_, picture_, ranges_, guarantees_,
         pointers_, guaranteed_, timeLayer_, adsLayer_, anotherLayer_, buttons_, start_, openNow_, watch_,
         tooltipLayer_)
};
