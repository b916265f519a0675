#include "engine/Preferences.h"

#include "engine/Xml.h"

namespace engine {

std::vector<Preference> ReadPreferences(const std::string& xml) {
  const XmlFile file("preferences", xml);
  std::vector<Preference> all;
  for (const pugi::xml_node map : file.document.children("map")) {
    for (const pugi::xml_node entry : map.children()) {
      const pugi::xml_attribute name = entry.attribute("name");
      if (!name) continue;
      const std::string type = entry.name();
      all.push_back({type, name.value(), type == "string" ? entry.text().get() : entry.attribute("value").value()});
    }
  }
  return all;
}

}  // namespace engine
