#pragma once
// The documents beside these sources, for those who want to look at a player without a server.

#include <map>
#include <string>
#include <string_view>

namespace service {

// As it would go out now, with moments filled in: "player" is the answer to the login of one who has every feature.
std::string FilledDocument(std::string_view name);
std::string LoginDocument(std::string_view name, int language);  // with the names that events and tasks have there
std::string FriendsDocument();  // what is known of the friends in them

// How events and seasons look, by the names of their bundles.
std::map<std::string, std::string> EventBundles();

}  // namespace service
