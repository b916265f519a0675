#include "config/ExperimentController.h"

#include "foundation/DaruCache.h"
#include "foundation/DaruCacheReaderWriter.h"

template void AbstractController<ExperimentController>::Make();

namespace {

std::string NewLobbyKey() { return "qj:t:new_lobby_variant" + DaruCache::Pid(); }

}  // namespace

int ExperimentController::GetVariantForExperiment(std::string_view experimentName) const {
  const auto found = experiments_.find(experimentName);
  return found == experiments_.end() ? 0 : found->second;
}

void ExperimentController::InitializeWithUserExperiments(std::map<std::string, int, std::less<>> experiments) {
  experiments_ = std::move(experiments);
}

int ExperimentController::NewLobbyVarient() {
  if (newLobbyVarient_ == -1) newLobbyVarient_ = DaruCacheReaderWriter::GetIntFromCache(NewLobbyKey(), -1);
  if (newLobbyVarient_ == -1) newLobbyVarient_ = GetVariantForExperiment(ExperimentNames::DARU_NEW_LOBBY);
  return newLobbyVarient_;
}

void ExperimentController::SetNewLobbyVarient(int variant) {
  DaruCacheReaderWriter::SaveIntToCache(NewLobbyKey(), variant);
}
