#pragma once
// An XML file that the engine reads. Only its own .cpp files include this.

#include <pugixml.hpp>
#include <string>
#include <string_view>

namespace engine {

struct XmlFile {
  std::string name, text;
  pugi::xml_document document;

  XmlFile(std::string_view name, std::string text);  // throws with file, line and reason
  [[noreturn]] void Refuse(std::ptrdiff_t offset, std::string_view why) const;
  [[noreturn]] void Refuse(pugi::xml_node node, std::string_view why) const { Refuse(node.offset_debug(), why); }
};

}  // namespace engine
