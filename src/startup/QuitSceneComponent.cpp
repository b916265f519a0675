#include "startup/QuitSceneComponent.h"

#include "engine/Template.h"
#include "engine/World.h"
#include "foundation/Feedback.h"
#include "foundation/QJLogger.h"

COMPONENT(QuitSceneComponent)

engine::Routine QuitSceneComponent::Quit() {
  Utils::ShowSpinner(spinnerHolder_);
  co_await engine::Seconds(0.25);
  QJLogger::Log("Closing App from Quit scene");
  engine::World::Current().Quit();
}
