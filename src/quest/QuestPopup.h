#pragma once
// The island of the quest: its prize, the seven days, and the card of the chosen one. Before the first day a lock lies
// over the card. Nothing in it is kept from one event to the next: it is filled as it is shown.

#include "config/ThemeRecords.h"
#include "popups/PopupBase.h"
#include "quest/QuestRecords.h"

class EventPrizeNode;
class MilestoneButton;
class MilestoneCard;
namespace engine {
class Image;
class Label;
}  // namespace engine

class QuestPopup : public PopupBase, public IPopupEnable, public IPopupDisable {
 public:
  // ---- Coming and going
  void SlideIn();  // and out again; nothing while it slides
  void SlideOut();
  void OnPopupEnable() override;
  void OnPopupDisable() override;
  void onBackClicked();

  // ---- What it shows
  void UpdateQuestUI(bool isAnimated = true);  // what is held now, for the chosen day
  void OnServerResponse(bool onMileRewardCollected);
  void ChangeMileButtonState(int day);

  // ---- The first unlock: the prize flies out of the lock to its stone, then the server is told.
  void OnEventUnlockPressed();
  void AutoEventunlock();  // by itself, for those who take part in that trial

 protected:
  void OnLateFrame() override;

 private:
  void Slide(bool isIn);
  void LayOut();
  void ShowCard(const DaruEvent& event, bool isAnimated);
  void SlideCards(const DaruEvent& event);
  void ShowLock(const DaruEvent& event);
  void Unlock();
  void OpenLock();
  void UpdateTimerState();
  float PlaceOf(int day) const;  // across

  bool isAnimating_ = false;         // it slides
  bool milestoneAnimating_ = false;  // its cards do
  bool isFlying_ = false;            // the prize, out of the lock
  bool pendingTalaAnim_ = false;     // the lock opens after the next slide
  int milestoneId_ = 1, previousMilestoneId_ = 1;
  QuestEventState previousEventState_ = QuestEventState::UNDEFINED;
  std::string eventId_;  // whose looks these are
  engine::Vec2 laidOutFor_;
  std::optional<EventAssetConfig> art_;

  engine::Ref<engine::Entity> content_, body_, foot_, stage_, lock_;
  engine::Ref<engine::Image> scene_, ground_, logo_, jumpingDice_;
  engine::Ref<engine::Label> caption_, timer_;
  engine::Ref<EventPrizeNode> prize_;
  std::vector<engine::Ref<MilestoneButton>> days_;
  engine::Ref<MilestoneCard> card_, otherCard_;

  OPERATIONS(onBackClicked, ChangeMileButtonState, OnEventUnlockPressed)
  FIELDS(content_, body_, foot_, stage_, lock_, scene_, ground_, logo_, jumpingDice_, caption_, timer_, prize_, days_,
         card_, otherCard_)
};
