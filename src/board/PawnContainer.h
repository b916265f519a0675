#pragma once
// The one touch area over the whole board: hands a touch to the nearest thing that it could mean.

#include "engine/Component.h"
#include "engine/Touch.h"

class ComponentHolder;
class DaruCell;
class HintTooltip;
class Pawn;

class PawnContainer : public engine::Component, public engine::Pressable {
 public:
  void OnPress(const engine::Touch& touch) override;

 private:
  struct Hits;

  Hits Find(const engine::Vec3& at) const;
  bool ClearHints() const;  // whether bubbles over a pawn were closed
  void Miss(bool hasClosedBubbles) const;
  bool Hit(const Hits& hits) const;  // whether something moves, or a pawn tells why it doesn't

  engine::Ref<ComponentHolder> PersistentComponent;

  FIELDS(PersistentComponent)
};
