#pragma once
// The smallest stage to show a behaviour on: an own world that is stepped by hand.

#include <gtest/gtest.h>

#include <string>
#include <string_view>
#include <vector>

#include "engine/Entity.h"
#include "engine/Input.h"
#include "engine/Log.h"
#include "engine/Scenes.h"
#include "engine/Template.h"
#include "engine/Time.h"
#include "engine/World.h"

class Stage : public testing::Test {
 protected:
  explicit Stage(engine::WorldOptions options = Options());
  ~Stage() override;

  static engine::WorldOptions Options();
  static engine::WorldOptions BeforeMidnight(int seconds);  // UTC

  // Without one the app does not look for its servers.
  static void SetNetwork(bool isThere);

  // Frames of 1/60 s, or as many as the seconds take.
  void Frame(int count = 1);
  void Step(double seconds) { world->Step(seconds); }
  // A tree from the text of a template.
  engine::Ref<engine::Entity> Make(std::string_view xml, const engine::Ref<engine::Entity>& parent = {});

  // Fingers, in screen units; each call takes a frame.
  void Press(engine::Vec2 at, int finger = 0) { Touch(engine::InputEvent::Kind::Down, at, finger); }
  void Move(engine::Vec2 at, int finger = 0) { Touch(engine::InputEvent::Kind::Move, at, finger); }
  void Release(engine::Vec2 at, int finger = 0) { Touch(engine::InputEvent::Kind::Up, at, finger); }
  // In the middle of it, whatever lies there.
  void Tap(const engine::Ref<engine::Entity>& entity);
  // At an even speed, and lifts the finger at the end.
  void Drag(engine::Vec2 from, engine::Vec2 to, double seconds);
  void Push(engine::InputEvent event);  // anything else, with a frame

  // A test that does not expect an error fails on one; this takes those so far.
  std::vector<std::string> TakeErrors() { return std::exchange(errors, {}); }

  std::unique_ptr<engine::World> world;
  std::vector<std::string> errors;

 private:
  void Touch(engine::InputEvent::Kind kind, engine::Vec2 at, int finger);
  static void Heard(engine::Log::Level level, const std::string& text);
};
