#pragma once
// What the device tells the app while it runs, by the name of an operation and one text: notifications, tokens, links,
// and how an update of the app gets on.

#include <map>
#include <optional>
#include <string>

namespace NativeMessages {

void Receive(const std::string& operation, const std::string& text);  // unknown ones are logged

// "a=1&b=2". None for an empty text; pieces that are no pair are left out; a name that comes twice throws.
std::optional<std::map<std::string, std::string>> ParseURIString(const std::string& uriString);

// Writes to the support, in the messaging app or the mail app of the device.
void OpenWhatsappChatWithContact(const std::string& preText);
void OpenGmailWithContact(const std::string& email, const std::string& subject, const std::string& body);

}  // namespace NativeMessages
