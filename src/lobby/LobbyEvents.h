#pragma once
// The buttons that need live content with pictures of its own: quest, mini event, season pass and dice land. Each is
// added once these are there.

#include <string>

#include "engine/Component.h"

class EventLobbyButton;
class LeaderboardLobbyButton;
class LeagueLobbyButton;
class LobbyFooter;
class LobbyPopups;
class MiniEventLobbyButton;
class VorlPassLobbyButton;
struct ThemeBundle;
namespace engine {
class Image;
}

class LobbyEvents : public engine::Component {
 public:
  // ---- Adding them, again whenever there may be something new. Nothing happens while one is being added.
  void AddLobbyEventBtn();
  void AddLobbyMiniEventBtn();
  void AddDiceLandButton();
  void AddLobbyVorlPassBtn();

  // What a quest that is over still owes, once in a visit.
  void OfferQuestEndRewards();

  // ---- Counts; a negative one stays as it is
  void UpdateEventLobbyButton(int greenCount, int redCount);
  void UpdateMiniEventsLobbyRedDot(int greenCount, int redCount);

  void OfferMiniEventRewards(LobbyPopups& popups);  // of an earlier one, once in each visit

  // ---- Keys and points fly to their buttons.
  void CheckAndShowMiniEventsPointAnimation();
  void ResetMiniEventAnimation() { isKeyFlightQueued_ = false; }  // its keys may fly again
  void updateVorlPassLobbyBtn();                                  // as far as the player is now
  engine::Vec3 GetPlaceAboveChests() const;
  const engine::Ref<engine::Entity>& GetTicket() const { return VorlPassTrailAnim; }  // to be copied

  // ---- Taps
  void OnQuestClicked();
  void OnMiniEventClicked();
  void OnLeaguesButtonClicked();  // by a link

  void RefreshLeagueButtonUI();  // for those who take part in leagues

 protected:
  void OnCreate() override;

 private:
  void OnLooksCame(const std::string& type);  // of a bundle
  void OnSeasonPoints();
  engine::Routine AddQuest();
  void OfferQuest();
  engine::Routine AddMiniEvent();
  engine::Routine AddDiceLand();
  engine::Routine AddSeasonPass();
  void ShowSeasonPass(int points);
  void FlySeasonPoints();

  engine::Ref<engine::Entity> LogoAnimator, ChestSlotsLayer, VorlPassTrailAnim, StarterPackButton;
  engine::Ref<engine::Image> TrailAnim;  // a key of the mini event
  engine::Ref<EventLobbyButton> EventLobbyBtn_;
  engine::Ref<MiniEventLobbyButton> MiniEventLobbyBtn_;
  engine::Ref<VorlPassLobbyButton> vorlPassLobby;
  engine::Ref<LeagueLobbyButton> leagueButton_;
  engine::Ref<LeaderboardLobbyButton> LeaderboardButton;
  engine::Ref<LobbyFooter> Footer;
  engine::RoutineHandle quest_, miniEvent_, diceLand_, seasonPass_;
  bool isKeyFlightQueued_ = false, areRewardsOffered_ = false, hasOfferedEnd_ = false;

  FIELDS(LogoAnimator, ChestSlotsLayer, VorlPassTrailAnim, StarterPackButton, TrailAnim, EventLobbyBtn_,
         MiniEventLobbyBtn_, vorlPassLobby, leagueButton_, LeaderboardButton, Footer)
  OPERATIONS(OnQuestClicked, OnMiniEventClicked)
};
