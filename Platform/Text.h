// Texts as the platform passes them: std::u16string inside, UTF-8 towards files and other programs.
#pragma once

#include <string>
#include <string_view>

namespace platform {

// Broken sequences become U+FFFD; nothing after them is lost.
std::u16string ToUTF16(std::string_view inUTF8);
std::string ToUTF8(std::u16string_view inText);

// Canonical composed form.
std::u16string Compose(std::u16string_view inText);

// The character set of texts in resource files. False when a character is not in it; it becomes "?".
std::u16string FromMacRoman(std::string_view inBytes);
bool ToMacRoman(std::u16string_view inText, std::string& outBytes);

} // namespace platform
