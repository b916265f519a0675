#pragma once
// What the operations of the SDK throw.

#include <stdexcept>
#include <string>

class QJException : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
  QJException(const std::string& message, const std::exception& cause) : std::runtime_error(message + cause.what()) {}
};
