#pragma once
// Arithmetic that comes as text: "max(2,-62+7.6*ln(%bet%))".

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace engine::Formula {

// None for a text that is no formula, and for a result that is no number. Names may hold letters, digits, "_" and "%".
std::optional<double> Value(std::string_view formula, const std::map<std::string, double>& names = {});
// Whether it is one of the built-in functions and constants.
bool IsBuiltIn(std::string_view name);

}  // namespace engine::Formula
