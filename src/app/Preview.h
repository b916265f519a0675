#pragma once
// Popups and tables without playing up to them, for whoever looks at them.

#include <string_view>
#include <vector>

// How a popup looks that whoever shows it fills; the others are just shown. A feature keeps those of its popups in a
// file here, like GameExamples.cpp:
//
//   const Example kPrice("AssetPreviewPopUp", [] { Run(ActionShowAssetPreview::Create("DiceComet")); });
//
// One popup may have several, with names of their own, "StoreRewardPopup-two"; "-table" at the end leads to a table.
// What comes step by step tells after how many seconds it is worth a picture.
struct Example {
  Example(std::string_view name, void (*show)(), double seconds = 1);
};

// All popups, and examples with names of their own; those of the lobby come first.
std::vector<std::string_view> PreviewNames();
// The same name in its own letters, whatever the case; empty for an unknown one.
std::string_view FindPreview(std::string_view name);

double PreviewTime(std::string_view name);  // from its opening to the picture, in seconds

// Makes him of service/DOCUMENT.json the player, "new-player".
void SeatPlayer(std::string_view document);

// Goes to where the popup belongs, the lobby or a table, and opens it there for the player of service/player.json, who
// has something of everything. False for one without a template.
bool OpenPreview(std::string_view name);
