#pragma once
// The settings of an app as an Android phone keeps them: <map><int name="level" value="7"/>...</map>

#include <string>
#include <vector>

namespace engine {

struct Preference {
  std::string type;  // "string", "int", "boolean", "float", ...
  std::string name, value;
};

// In their order. Throws, with the place and the reason but none of the content, when the text is broken.
std::vector<Preference> ReadPreferences(const std::string& xml);

}  // namespace engine
