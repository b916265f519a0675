#pragma once
// What can be done about a board, the same on its cards and in its preview: buying it, using it, or getting the season
// pass that brings it. `packId` is that of its pack.

#include <string>

#include "engine/Event.h"

namespace engine {
class Label;
}
class ColorButton;

namespace BoardDeals {

void WriteName(const std::string& packId, engine::Label& label);  // "Meadow Board"
// Writes it on the button; false when there is nothing to do.
bool Offer(const std::string& packId, ColorButton& button);
// `place` is where the button stands, for telemetry. The server is asked after `onAsk`.
void Take(const std::string& packId, const std::string& place, const engine::Callback<>& onAsk = {});

}  // namespace BoardDeals
