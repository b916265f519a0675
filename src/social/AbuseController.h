#pragma once
// Players whom this one does not want to hear. Both lists live as long as the app runs.

#include <string>
#include <vector>

#include "foundation/AbstractController.h"

class AbuseController : public AbstractController<AbuseController> {
 public:
  // With a notice, also to the game server, which knows only blocked players.
  void MutePid(const std::string& pid);
  void UnmutePid(const std::string& pid);
  // Only the list; GameController does the rest.
  void BlockPid(const std::string& pid) { blockedPidsCache_.push_back(pid); }
  void UnblockPid(const std::string& pid);

  const std::vector<std::string>& MutePidsCache() const { return mutePidsCache_; }
  const std::vector<std::string>& BlockedPidsCache() const { return blockedPidsCache_; }
  bool IsMuted(const std::string& pid) const;
  bool IsBlocked(const std::string& pid) const;

 private:
  std::vector<std::string> mutePidsCache_, blockedPidsCache_;
};
extern template void AbstractController<AbuseController>::Make();
