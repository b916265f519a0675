#pragma once
// What connections ask of the game session, the login and the lobby, and what they have them show. The app fills in the
// answers as it starts; until then, and in tests, these defaults hold.

#include <functional>
#include <string>

#include "engine/Service.h"
#include "foundation/Question.h"

class OfflineServer;

struct SessionQuestions : QuestionSheet {
  // The game server for a try, by its number; empty while none is known.
  Question<std::string(int count)> currentLiveServerAddress{"currentLiveServerAddress"};
  // The same, chosen anew for the join that is wanted.
  Question<std::string(int count)> liveServerAddress{"liveServerAddress"};
  Question<bool()> hasWssAddress{"hasWssAddress"};
  Question<bool()> disableSocket443{"disableSocket443"};  // the configuration allows port 80
  Question<OfflineServer*()> offlineServer{"offlineServer"};

  // The user API's addresses, without a "/" at the end
  Question<std::string()> stateServerAddress{"stateServerAddress"};
  Question<std::string()> stateServerAddressFallback{"stateServerAddressFallback"};

  Question<bool()> onlineLoginInProgress{"onlineLoginInProgress"};
  Question<bool()> offlineLoad{"offlineLoad"};  // the player was loaded without a network
  Question<bool()> isLoggedIn{"isLoggedIn"};
  Question<bool()> isGameInitialized{"isGameInitialized"};  // a game is there and its room has a state
  Question<bool()> isGameScene{"isGameScene"};
  Question<bool()> isParchisLobby{"isParchisLobby"};

  // Notices
  Question<void()> onNetworkTypeChange{"onNetworkTypeChange"};  // shows or hides the sign for no network
  Question<void()> incrementWsErrorForStats{"incrementWsErrorForStats"};

  // Popups, by the tokens of their texts. The second action also stands for closing the popup.
  struct Popup {
    std::string title, body, primary, secondary;
    std::function<void()> onPrimary, onSecondary;
  };
  Question<void(const Popup& popup)> showGenericPopup{"showGenericPopup"};
  Question<void()> hideAllActivePopups{"hideAllActivePopups"};
  Question<void()> hideLobbySpinner{"hideLobbySpinner"};
  Question<void()> offerOfflineGame{"offerOfflineGame"};
};

inline SessionQuestions& AskSession() { return engine::The<SessionQuestions>(); }
