#pragma once
// An emoji of the catalogue that moves: a skeleton, or an animated object of its bundle.

#include "config/AssetController.h"
#include "config/ItemRecords.h"
#include "engine/Sound.h"

class EmojiEngineAnim;
class SpineAnim;

struct EmojiFigure {
  engine::Ref<SpineAnim> skeleton;  // one of both, or none while its bundle is on its way
  engine::Ref<EmojiEngineAnim> animated;
  engine::Clip sound;

  // Begins and sounds at once; it goes on in rounds until it is destroyed.
  static EmojiFigure Play(const EmojiInfo& info, const AssetController::BundlePtr& bundle,
                          const engine::Ref<engine::Entity>& parent);
  explicit operator bool() const { return skeleton || animated; }
};
