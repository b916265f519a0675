#pragma once
// The four colours of a table. Code compares the pure ones (Constants::kRed and so on); pictures wear a palette.

#include <array>
#include <optional>

#include "foundation/Constants.h"

enum class Side { RED, GREEN, BLUE, YELLOW };  // the order of lists with one entry for each

// Colours that went through a tween or a file differ in the last digits.
inline bool IsSameColor(const engine::Color& a, const engine::Color& b) {
  const engine::Color d = a - b;
  return d.r * d.r + d.g * d.g + d.b * d.b + d.a * d.a < 1e-10f;
}

using SideColors = std::array<engine::Color, 4>;
inline constexpr SideColors kPureColors = {Constants::kRed, Constants::kGreen, Constants::kBlue, Constants::kYellow};
inline constexpr SideColors kPaletteColors = {PlayerColor::RED, PlayerColor::GREEN, PlayerColor::BLUE,
                                              PlayerColor::YELLOW};

// None for any other colour.
inline std::optional<Side> SideOf(const engine::Color& color, const SideColors& colors = kPureColors) {
  for (int side = 0; side < 4; ++side)
    if (IsSameColor(color, colors[side])) return Side(side);
  return std::nullopt;
}

// The entry for a side, as of a list of sprites or templates.
template <class List>
decltype(auto) ForSide(List&& list, Side side) {
  return list[static_cast<std::size_t>(side)];
}
