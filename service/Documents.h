#pragma once
// The documents beside these sources, for those who want to look at a player without a server.

#include <boost/json/fwd.hpp>
#include <map>
#include <string>
#include <string_view>

#include "localisation/TextTable.h"

namespace service {

// As it would go out now, with moments filled in: "player" is the answer to the login of one who has every feature.
std::string FilledDocument(std::string_view name, Languages language = Languages::ENGLISH);
std::string FriendsDocument();  // what is known of the friends in them

// What the servers have to say to him, in his language.
void WriteMessage(boost::json::object& user, Languages language);

// How events and seasons look, by the names of their bundles.
std::map<std::string, std::string> EventBundles();

}  // namespace service
