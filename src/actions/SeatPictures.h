#pragma once

#include <vector>

#include "engine/Object.h"

class Board;
class ProfilePicComponent;

// The player's pictures at the table: at his seat, and at his video, which takes its place while it is shown.
std::vector<engine::Ref<ProfilePicComponent>> PicturesOf(const Board& board, int playerIndex);
