#include "foundation/Identity.h"

#include "engine/Device.h"
#include "engine/Digest.h"
#include "engine/Service.h"
#include "foundation/Clock.h"

namespace Utils {

int Counter() {
  struct Count : engine::System {
    int next = 0;
  };
  return engine::The<Count>().next++;
}

std::string GenerateOfflinePid() {
  std::string pid;
  for (unsigned char byte : engine::Sha256(engine::The<engine::Device>().Info().uniqueIdentifier))
    pid += fmt::format("{}", byte);
  return pid;
}

std::string GenerateOfflineRandomName() { return fmt::format("offline_{}", SecondsNow()); }

std::string GetRandomString() {
  std::string text(engine::Random::Range(0, 10), ' ');
  for (char& letter : text) letter = static_cast<char>('a' + engine::Random::Range(0, 26));
  return text;
}

int GetRandomNumber(int min, int max) { return engine::Random::Range(min, max); }

int GetDeviceType() { return std::string_view(GetInstallOs()) == "ios" ? 2 : 1; }

}  // namespace Utils
