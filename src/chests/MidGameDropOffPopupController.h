#pragma once
// Who has left an online game is offered a chest for playing on, once.

#include "foundation/AbstractController.h"
#include "session/GameEventSystem.h"

class GenericImagePopup;
struct RewardChestResponse;
template <class T>
struct ResponsePayload;

class MidGameDropOffPopupController : public AbstractController<MidGameDropOffPopupController> {
 public:
  void ShowMidGameDropOffRewardPopup();  // nothing for anybody else
  void CollectMidGameDropOffReward(bool rewardsCollected);

 private:
  void Accept();
  void Decline();
  void Hide();
  void ChestOpenCallback(ResponsePayload<RewardChestResponse>& reply);
  void TriggerStatsForPLayNowButtonClick(const GameEventSystem::Data& data);

  engine::Ref<GenericImagePopup> popup_;
};
extern template void AbstractController<MidGameDropOffPopupController>::Make();
