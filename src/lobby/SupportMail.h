#pragma once
// Mails to the support, begun for the player with what it needs to know.

#include <string>

namespace SupportMail {

// `lastLine` is the one below which he writes, `details` come above it.
void Open(const std::string& subject, const std::string& lastLine = "Please write below this line",
          const std::string& details = "");

}  // namespace SupportMail
