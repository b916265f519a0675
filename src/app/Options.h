#pragma once
// What the program can be told at its start.

#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/Math.h"
#include "foundation/Enums.h"
#include "localisation/TextTable.h"

struct Options {
  bool headless = false;
  std::optional<double> seconds;  // of game time, then the program ends
  bool realTime = false;          // a headless run keeps the pace of a clock
  std::string server;             // address of all servers, in place of the configured ones
  int routerPort = 0;             // 0 for the usual ones
  bool offline = false;           // as if there were no network
  std::string link;               // that the player opens the app with
  std::string picture;            // where the last drawn frame goes
  std::string data;               // the folder of settings and files
  std::optional<std::uint64_t> seed;
  bool tour = false;   // goes through the app by itself
  int selfPlay = 0;    // games that the program plays by itself
  bool table = false;  // begins with a game against the computer, in place of the lobby
  RuleType rule = RuleType::PARCHEESI;
  int players = 2;
  // In place of the game: opens what a developer wants to look at, and tells after how many seconds it is worth a
  // picture.
  std::function<double(const Options&)> preview;
  engine::Vec2 screen{1080, 1920};       // pixels
  Languages language = Languages::NONE;  // that of the settings
  bool help = false;
};

// One clear line about what is wrong.
struct OptionError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

Options ReadOptions(std::span<const std::string> arguments);
std::string OptionHelp();

struct OptionRow {
  const char *name, *argument, *help;
  void (*set)(Options& options, const std::string& value);
};

// One that only some builds have, in the file that serves it.
struct MoreOptions {
  explicit MoreOptions(const OptionRow& row);
};
