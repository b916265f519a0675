#pragma once
// Who plays when nobody is logged in, where the app comes from, and chance.

#include <string>

namespace Utils {

// 0, 1, 2, ... over the run.
int Counter();

// Digits alone, always the same on one device.
std::string GenerateOfflinePid();
std::string GenerateOfflineRandomName();

// From the engine's one source of chance, which tests can fix.
std::string GetRandomString();          // up to 9 small letters
int GetRandomNumber(int min, int max);  // `max` excluded

// The store that the app was installed from, which goes out with every request.
inline const char* GetInstallOs() { return "gplay"; }
int GetDeviceType();  // 2 when that is the store of "ios", else 1

}  // namespace Utils
