#pragma once
// Scenes in which developers try single parts of the game.

#include <string_view>
#include <vector>

std::vector<std::string_view> TestScenes();
// In place of all scenes. What they download comes from the given servers, or from small ones that start with the
// first.
void OpenTestScene(std::string_view name, bool hasServers = false);
