#pragma once
// What the operations of the SDK throw.

#include <optional>
#include <stdexcept>
#include <string>

#include "engine/Fields.h"

// What the backend says about a failure.
struct ApiError {
  static constexpr int kNoConnection = 6;

  int errorCode = 0;
  std::string errorMessage;
  int httpCode = 0;

  FIELDS(errorCode, errorMessage, httpCode)
};

class QJException : public std::runtime_error {
 public:
  explicit QJException(const std::string& message, std::optional<ApiError> apiError = {})
      : std::runtime_error(message), apiError(std::move(apiError)) {}
  QJException(const std::string& message, const std::exception& cause) : std::runtime_error(message + cause.what()) {}

  std::optional<ApiError> apiError;
};
