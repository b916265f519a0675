#include "sdk/HttpUtils.h"

#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Unicode.h"
#include "engine/World.h"
#include "foundation/QJLogger.h"
#include "sdk/QJException.h"

namespace {

// Letters outside ASCII are escaped.
std::string ToAsciiJson(const std::string& json) {
  std::string escaped;
  for (const char16_t unit : engine::Unicode::ToUtf16(json))
    escaped += unit < 128 ? std::string(1, static_cast<char>(unit)) : fmt::format("\\u{:04x}", int(unit));
  return escaped;
}

// Names stand in quotes and on one line.
std::string Quoted(std::string name) {
  std::erase_if(name, [](char c) { return c == '"' || c == '\r' || c == '\n'; });
  return '"' + name + '"';
}

std::string Form(const std::string& boundary, const std::string& json, const std::vector<FormFileData>& files) {
  std::string form;
  auto begin = [&](const std::string& name) {
    form += fmt::format("\r\n--{}\r\nContent-Disposition: form-data; name={}", boundary, Quoted(name));
  };
  for (const auto& one : engine::Json::Parse(json).Members()) {
    begin(std::string(one.key));
    form += "\r\n\r\n" + (one.value.IsList() || one.value.IsObject() ? one.value.Write() : one.value.Text());
  }
  for (const FormFileData& file : files) {
    const std::optional<std::string> content = engine::Files::Read(file.fileName);
    if (!content) throw QJException("there is no file " + file.fileName);
    begin(file.paramName);
    form += fmt::format("; filename={}\r\nContent-Type: {}\r\n\r\n{}", Quoted(file.fileName), file.mime, *content);
  }
  return form + fmt::format("\r\n--{}--\r\n", boundary);
}

}  // namespace

engine::Pending<engine::HttpReply> HttpUtils::sendPostRequest(const std::string& url, const std::string& json,
                                                              const std::vector<FormFileData>& files) {
  if (files.empty()) return engine::Http::PostJson(url, ToAsciiJson(json));
  const std::string boundary = fmt::format("---------------_{:x}", engine::Random::Bits());
  return engine::Http::Post(url, Form(boundary, json, files), "multipart/form-data; boundary=" + boundary);
}

std::string HttpUtils::TextOf(const engine::HttpReply& reply, const std::string& url) {
  if (!reply.HasFailed() && reply.status / 100 == 2) return reply.text;
  const std::string what = fmt::format("At HttpUtils : Post request to url {} Failed WebException :", url);
  if (reply.HasFailed())
    throw QJException(what + reply.error, ApiError{ApiError::kNoConnection, "connection Failure", 404});
  QJLogger::error("ZenkUtils", fmt::format("Error occured, status {} with {} bytes", reply.status, reply.text.size()));
  const std::optional<engine::Json> told = engine::Json::TryParse(reply.text);
  if (!told || !told->IsObject()) throw QJException(what + reply.text);
  ApiError error;
  engine::FromJson(error, *told);
  throw QJException(what + reply.text, error);
}
