#pragma once
// The documents beside these sources, for those who want to look at a player without a server.

#include <string>
#include <string_view>

namespace service {

// As it would go out now, with moments filled in: "player" is the answer to the login of one who has every feature.
std::string FilledDocument(std::string_view name);
// A folder of what there is to download, as a bundle: "assets/unity_asset_bundles/Android/events/1/eventharbour". Empty
// for none.
std::string PackedContent(std::string_view folder);

}  // namespace service
