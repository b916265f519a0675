#pragma once
// Texts by section and key, as the files of the SDK hold them.

#include <map>
#include <string>
#include <string_view>

using Sections = std::map<std::string, std::map<std::string, std::string, std::less<>>, std::less<>>;

Sections ReadSections(std::string_view json);  // throws when it is broken
std::string WriteSections(const Sections& sections);
