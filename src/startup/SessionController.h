#pragma once
// Who is logged in, and which record of the player is being read. A reload ends it.

#include <string>

#include "foundation/AbstractController.h"

class SessionController : public AbstractController<SessionController> {
 public:
  struct Session {
    std::string Pid;
    int Snid = 0;       // the social network, 0 for none
    std::string Snuid;  // his id there
  };

  void Reinitialize() { activeSession_ = {}; }
  void UpdateInfo(const std::string& pid, int snid, const std::string& snuid) { activeSession_ = {pid, snid, snuid}; }
  const Session& ActiveSession() const { return activeSession_; }
  bool IsLoggedIn() const;  // by a social network

  // An online login runs while the record of the last run is already in use. Its end also ends OfflineLoad.
  bool OnlineLoginInProgress() const { return onlineLoginInProgress_; }
  void SetOnlineLoginInProgress(bool value);
  // The player was loaded without the server.
  bool OfflineLoad() const { return offlineLoad_; }
  void SetOfflineLoad(bool value) { offlineLoad_ = value; }
  // The record in use was made on this device, so features have nothing to read in it.
  bool ShowNotParseOfflineUserDoc() const { return onlineLoginInProgress_ || offlineLoad_; }

 protected:
  void OnStart() override;

 private:
  Session activeSession_;
  bool onlineLoginInProgress_ = false, offlineLoad_ = false;
};
extern template void AbstractController<SessionController>::Make();
