#pragma once
// Posts to the studio's backend.

#include <string>

#include "engine/Http.h"

namespace HttpUtils {

// JSON in which letters outside ASCII are escaped.
engine::Pending<engine::HttpReply> sendJsonPost(const std::string& url, const std::string& data);

}  // namespace HttpUtils
