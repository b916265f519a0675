#pragma once
// Changes something over time, frame by frame: a routine of its view, which goes on where tweens end because the board
// is laid out anew.

#include <functional>

#include "engine/Curve.h"
#include "engine/Routine.h"

engine::Routine Glide(float seconds, engine::Ease ease, std::function<void(float way)> show);  // from 0 to 1
