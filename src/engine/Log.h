#pragma once
// The engine's own reports: a line on the standard error stream, and to whoever listens.

#include <exception>
#include <string>
#include <string_view>

#include "engine/Event.h"

namespace engine::Log {

enum class Level : std::uint8_t { Trace, Info, Warning, Error };

void Write(Level level, std::string_view text);
inline void Info(std::string_view text) { Write(Level::Info, text); }
inline void Warn(std::string_view text) { Write(Level::Warning, text); }
inline void Error(std::string_view text) { Write(Level::Error, text); }
// Only the first time that this text comes.
void WarnOnce(std::string_view text);
// What was thrown at one of the engine's borders; the rest goes on.
void Exception(std::string_view where, std::exception_ptr error = std::current_exception());

// Tests and the crash reporter listen here.
Event<Level, const std::string&>& OnWrite();
// Lines below this level are not printed; listeners get them all.
void SetPrinted(Level level);

}  // namespace engine::Log
