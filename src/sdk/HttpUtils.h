#pragma once
// Posts to the studio's servers, with one policy for all that can go wrong: who waits for the reply gets its text, or a
// QJException that tells why there is none.

#include <string>
#include <vector>

#include "engine/Http.h"
#include "foundation/AbstractController.h"

// A file of the data folder that goes out with a post, under its path.
struct FormFileData {
  std::string paramName, fileName, mime;
};

class HttpUtils : public AbstractController<HttpUtils> {
 public:
  using Reply = engine::Pending<std::string>;
  using Files = std::vector<FormFileData>;

  // With files the members of the JSON object become the fields of a form.
  static Reply sendPostRequest(const std::string& url, const std::string& json, const Files& files = {});
  static Reply sendFormPost(const std::string& url, const engine::Http::Fields& fields);

 private:
  using RawReply = engine::Pending<engine::HttpReply>;

  static Reply Judge(const std::string& url, const RawReply& coming);
  engine::Routine JudgeLater(std::string url, RawReply coming, Reply result);
  engine::Routine sendFilePost(std::string url, std::string json, Files files, RawReply result);
};
extern template void AbstractController<HttpUtils>::Make();
