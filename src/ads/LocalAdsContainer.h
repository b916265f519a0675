#pragma once
// Against the computer, in games with one die, a film buys the player's next roll: a six, or the number that he wants.

#include "actions/IAction.h"
#include "engine/Component.h"
#include "foundation/TextOrNumber.h"

class ColorButton;
namespace engine {
class Image;
class Label;
}  // namespace engine

// The button beside his seat. It can always be tapped, and tells why there is no film.
class LocalAdsContainer : public engine::Component {
 public:
  void Initialize();  // for a new game
  void TriggerAd();   // begins the film

  static bool GivesSix();
  static const char* WhyNoRoll();  // a token; null while he may roll
  // A row of telemetry about such a film
  static void Count(const char* counter, int count, const char* kingdom, const TextOrNumber& phylum,
                    const TextOrNumber& classs = "");

 protected:
  void OnStart() override;
  void OnDestroy() override;

 private:
  void OnAdsButtonClicked();
  void OnAdsAvailabilityChange(bool available);
  void OnAdsClosed(bool error, bool hasPaid);
  void OnAdsReward();
  void GiveRoll();
  const char* WhyNoFilm() const;
  void ShowToaster(const char* token);

  int count_ = 0;  // films left in this game
  bool adsAvailable_ = false, adsInProgress_ = false;
  engine::Ref<ColorButton> adsButton_;
  engine::Ref<engine::Image> badge_;
  engine::Ref<engine::Label> notifText_, toasterText_;
  engine::Ref<engine::Entity> bubbleLayer_;

  OPERATIONS(OnAdsButtonClicked)
  FIELDS(adsButton_, badge_, notifText_, toasterText_, bubbleLayer_)
};

// Asks before the first film.
namespace ActionShowLocalAdsIntro {
ActionPtr Create(int adsLeft);
}
namespace ActionTriggerLocalAd {
ActionPtr Create();
}
namespace ActionTriggerDiceRoll {
ActionPtr Create();
}
