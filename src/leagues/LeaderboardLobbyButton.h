#pragma once
// The way to the boards, beside that to the league: the player's place with his country, else among his friends, and
// how long it still counts.

#include "engine/Entity.h"

namespace engine {
class Animator;
class Image;
class Label;
}  // namespace engine

class LeaderboardLobbyButton : public engine::Component {
 public:
  void RefreshButtonUI();
  void OnLeaderboardButtonClicked();

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  using Part = engine::Ref<engine::Entity>;

  void SetInfoText();
  void SetTime(std::int64_t milliseconds, bool isPause);
  void CheckAndShowRankUpdateAnimation();

  Part LoadingAnimationLayer, Tala, words, InfoLayer, MiniInfoRedBg, Clock, RankLayer, ButtonTitle;
  engine::Ref<engine::Image> BadgeLayer;
  engine::Ref<engine::Label> InfoText, Rank, RankChangeText;
  engine::Ref<engine::Animator> RankUpdateAnimation;

  OPERATIONS(OnLeaderboardButtonClicked)
  FIELDS(LoadingAnimationLayer, Tala, words, InfoLayer, MiniInfoRedBg, Clock, RankLayer, ButtonTitle, BadgeLayer,
         InfoText, Rank, RankChangeText, RankUpdateAnimation)
};
