#pragma once
// Popups and tables without playing up to them, for whoever looks at them.

#include <string_view>

#include "foundation/Enums.h"

class PopupName;

const PopupName* FindPopup(std::string_view name);  // in any case of letters; null for an unknown one

// Against computer players.
void StartTable(RuleType rule, int players);

// A player who has something to show: a name, money, a level, games.
void SeatExamplePlayer();
// Goes to where the popup belongs, the lobby or a table, and opens it there. A popup that whoever shows it fills gets
// examples. False when it has no template.
bool OpenExample(const PopupName& popup);
