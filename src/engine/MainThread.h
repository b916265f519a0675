#pragma once

namespace engine {

// Whether this is the thread that has made the world. Others may only call this, Post and Time::UtcMilliseconds.
bool IsOnMainThread();

}  // namespace engine
