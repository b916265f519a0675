#pragma once
// The way to the player's league. It tells as much as it has room for: alone in its row the place and what the time is
// for, beside another button the time, and in a crowded row the badge and the time.

#include "engine/Entity.h"

class QJLanguageSupport;
namespace engine {
class Animator;
class Image;
class Label;
}  // namespace engine

class LeagueLobbyButton : public engine::Component {
 public:
  void RefreshButtonUI();
  void OnLeaguesButtonClicked();

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  using Part = engine::Ref<engine::Entity>;
  enum class Look { NoInternet, Locked, Loading, Normal };

  Look GetLook() const;
  void SetInfoText();
  void SetTime(std::int64_t seconds, const char* token);
  void CheckAndShowRankUpdateAnimation();

  Part LoadingAnimationLayer, Tala, words, InfoLayer, MiniInfoRedBg, Clock, RankLayer, ButtonTitle;
  engine::Ref<engine::Image> BadgeLayer;
  engine::Ref<engine::Label> InfoText, Rank, RankChangeText;
  engine::Ref<engine::Animator> RankUpdateAnimation;
  engine::RectPlace beside_;  // the badge, where the words are while there is room

  OPERATIONS(OnLeaguesButtonClicked)
  FIELDS(LoadingAnimationLayer, Tala, words, InfoLayer, MiniInfoRedBg, Clock, RankLayer, ButtonTitle, BadgeLayer,
         InfoText, Rank, RankChangeText, RankUpdateAnimation)
};
