#pragma once

namespace engine {

// Whether this is the thread that created the world. Other threads may only call this, Post, Time::UtcMilliseconds and
// functions whose comments allow it.
bool IsOnMainThread();

}  // namespace engine
