#pragma once
// Requests over HTTP, awaited by routines: a routine that ends before the reply came never sees it.
//
//   HttpReply reply = co_await Http::PostJson(url, text);

#include <string>
#include <utility>
#include <vector>

#include "engine/Routine.h"

namespace engine {

struct HttpReply {
  int status = 0;     // 0 when there was no reply
  std::string text;   // empty when it went into a file
  std::string error;  // why there was no whole reply

  bool HasFailed() const { return !error.empty(); }
  bool IsContent() const { return status == 200 && !HasFailed(); }  // what was asked for, and all of it
};

struct HttpOptions {
  double patience = 30;                 // real seconds without a byte; ten times as many for it all
  std::size_t largestReply = 64 << 20;  // bytes
  bool isDirect = false;                // past proxies and caches
};

// Addresses begin with http:// or https://, and the certificates and names of the peers are checked (see Trust).
namespace Http {

using Fields = std::vector<std::pair<std::string, std::string>>;

std::string Encode(std::string_view text);  // for a field of a form or an address

Pending<HttpReply> PostForm(const std::string& url, const Fields& fields, HttpOptions options = {});
Pending<HttpReply> PostJson(const std::string& url, std::string json, HttpOptions options = {});
// Any other body, with its content type.
Pending<HttpReply> Post(const std::string& url, std::string body, const std::string& type, HttpOptions options = {});
// Into memory, or into a file of the data folder, which changes only when all has come with the status 200.
Pending<HttpReply> Download(const std::string& url, const std::string& file = "", HttpOptions options = {});

int Unanswered();  // all that are on their way

}  // namespace Http
}  // namespace engine
