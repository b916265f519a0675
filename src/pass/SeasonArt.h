#pragma once
#include "config/ThemeRecords.h"

// Art of the running season in a place; until its look has come that of the app. It is made once for each season.
void ShowSeasonArt(const engine::Ref<engine::Entity>& place, engine::Template VorlPassAssetConfig::* art,
                   const char* ownArt);
