#pragma once
// What the ways to the league and to the boards have in common. See assets/lobby/Plate.xml.

#include <array>

#include "engine/Entity.h"

namespace engine {
class Animator;
class Image;
class Label;
}  // namespace engine

class LobbyPlate : public engine::Component {
 protected:
  using Part = engine::Ref<engine::Entity>;

  void OnCreate() override;
  // Words and title stand beside the picture; where there is no room, the words alone below it.
  void LayOut();

  Part LoadingAnimationLayer, Tala, words, InfoLayer, MiniInfoRedBg, Clock, RankLayer, ButtonTitle;
  engine::Ref<engine::Image> BadgeLayer;
  engine::Ref<engine::Label> InfoText, Rank, RankChangeText;
  engine::Ref<engine::Animator> RankUpdateAnimation;

 private:
  std::array<engine::Entity*, 4> Parts() const;  // those that move
  std::array<engine::RectPlace, 4> usual_;

  FIELDS(LoadingAnimationLayer, Tala, words, InfoLayer, MiniInfoRedBg, Clock, RankLayer, ButtonTitle, BadgeLayer,
         InfoText, Rank, RankChangeText, RankUpdateAnimation)
};
