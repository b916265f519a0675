#pragma once
// What connections ask of the game session, the login and the lobby, and what they have them show. The app fills in the
// answers as it starts; until then, and in tests, these defaults hold.

#include <functional>
#include <string>

#include "engine/Service.h"

class OfflineServer;

struct SessionQuestions : engine::System {
  // The game server for a try, by its number; empty while none is known.
  std::function<std::string(int count)> currentLiveServerAddress = [](int) { return std::string(); };
  // The same, chosen anew for the join that is wanted.
  std::function<std::string(int count)> liveServerAddress = [](int) { return std::string(); };
  std::function<bool()> hasWssAddress = [] { return false; };
  std::function<bool()> disableSocket443 = [] { return false; };  // the configuration allows port 80
  std::function<OfflineServer*()> offlineServer = [] { return nullptr; };

  // The user API's addresses, without a "/" at the end
  std::function<std::string()> stateServerAddress = [] { return std::string(); };
  std::function<std::string()> stateServerAddressFallback = [] { return std::string(); };

  std::function<bool()> onlineLoginInProgress = [] { return false; };
  std::function<bool()> offlineLoad = [] { return false; };  // the player was loaded without a network
  std::function<bool()> isLoggedIn = [] { return false; };
  std::function<bool()> isGameInitialized = [] { return false; };  // a game is there and its room has a state
  std::function<bool()> isGameScene = [] { return false; };
  std::function<bool()> isParchisLobby = [] { return false; };

  // Notices
  std::function<void()> onNetworkTypeChange = [] {};  // shows or hides the sign for no network
  std::function<void()> incrementWsErrorForStats = [] {};

  // Popups, by the tokens of their texts. The second action also stands for closing the popup.
  struct Popup {
    std::string title, body, primary, secondary;
    std::function<void()> onPrimary, onSecondary;
  };
  std::function<void(const Popup& popup)> showGenericPopup = [](const Popup&) {};
  std::function<void()> hideAllActivePopups = [] {};
  std::function<void()> hideLobbySpinner = [] {};
  std::function<void()> offerOfflineGame = [] {};
};

inline SessionQuestions& AskSession() { return engine::The<SessionQuestions>(); }
