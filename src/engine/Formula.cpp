#include "engine/Formula.h"

#include <muParser.h>

namespace engine::Formula {

std::optional<double> Value(std::string_view formula, const std::map<std::string, double>& names) {
  try {
    mu::Parser parser;
    parser.DefineNameChars("0123456789_%abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ");
    for (const auto& [name, value] : names) parser.DefineConst(name, value);
    parser.SetExpr(std::string(formula));
    double value = parser.Eval();
    return parser.GetNumResults() == 1 && std::isfinite(value) ? std::optional(value) : std::nullopt;
  } catch (const mu::ParserError&) {
    return std::nullopt;
  }
}

bool IsBuiltIn(std::string_view name) {
  static const mu::Parser parser;
  std::string key(name);
  return parser.GetFunDef().contains(key) || parser.GetConst().contains(key);
}

}  // namespace engine::Formula
