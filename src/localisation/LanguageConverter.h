#pragma once
// Texts for fonts that are older than Unicode. Their glyphs lie where others have Latin letters, and stand in the order
// in which they are seen. A table for each of these encodings is in assets/Localizations/Encodings.

#include <string>
#include <string_view>

namespace LanguageConverter {

// The encoding is what the font tells: "krutidev" for Hindi, "somewherein" for Bangla, "" for one that knows Unicode. A
// text that can't be converted stays as it is.
std::string convert(const std::string& text, std::string_view encoding);

// Of a text with tags only the letters of that script, which get the font; the rest stays.
std::string SmartConvert(const std::string& text, std::string_view encoding, std::string_view font);

}  // namespace LanguageConverter
