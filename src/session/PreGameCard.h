#pragma once
// A player on the layers before a game: his picture, name, flag and bet.

#include <string>

#include "engine/Component.h"

class Flag;
class GamePlayer;
class ProfilePicComponent;
namespace engine {
class Label;
}

class PreGameCard : public engine::Component {
 public:
 protected:
  void ShowPlayer(const GamePlayer& player, bool withBet);

  engine::Ref<engine::Entity> Player;  // all that is known of him
  engine::Ref<ProfilePicComponent> ProfilePicObj;

 private:
  engine::Ref<engine::Label> Name, CoinAmount;
  engine::Ref<engine::Entity> Coinlayer;
  engine::Ref<::Flag> Flag;

  FIELDS(Player, ProfilePicObj, Name, CoinAmount, Coinlayer, Flag)
};

bool IsMe(const GamePlayer& player);
