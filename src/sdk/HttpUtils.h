#pragma once
// Posts to the studio's backend: JSON, or a form when files go along.

#include <string>
#include <vector>

#include "engine/Http.h"

// A file of the data folder that goes along with a post.
struct FormFileData {
  std::string paramName, fileName, mime;
};

namespace HttpUtils {

engine::Pending<engine::HttpReply> sendPostRequest(const std::string& url, const std::string& json,
                                                   const std::vector<FormFileData>& files = {});
// The text of a reply; throws a QJException when there is none, or when it tells a failure.
std::string TextOf(const engine::HttpReply& reply, const std::string& url);

}  // namespace HttpUtils
