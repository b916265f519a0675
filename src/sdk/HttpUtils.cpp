#include "sdk/HttpUtils.h"

#include "engine/Unicode.h"

engine::Pending<engine::HttpReply> HttpUtils::sendJsonPost(const std::string& url, const std::string& data) {
  std::string escaped;
  for (const char16_t unit : engine::Unicode::ToUtf16(data))
    escaped += unit < 128 ? std::string(1, static_cast<char>(unit)) : fmt::format("\\u{:04x}", int(unit));
  return engine::Http::PostJson(url, std::move(escaped));
}
