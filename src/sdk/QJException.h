#pragma once
// What the operations of the SDK throw.

#include <stdexcept>
#include <string>

class QJException : public std::runtime_error {
 public:
  explicit QJException(const std::string& message) : std::runtime_error(message) {}
  QJException(const std::string& message, const std::exception& cause) : std::runtime_error(message + cause.what()) {}
};
