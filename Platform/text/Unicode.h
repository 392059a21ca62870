// Texts as the platform passes them: std::u16string inside, UTF-8 towards files and other programs.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace platform {

// Broken sequences become U+FFFD; nothing after them is lost.
std::u16string ToUTF16(std::string_view inUTF8);
std::string ToUTF8(std::u16string_view inText);

// Canonical forms: accents within their letters, or as characters of their own.
std::u16string Compose(std::u16string_view inText);
std::u16string Decompose(std::u16string_view inText);

// The next place where a caret can stand, before or after one: never within a letter and its marks, or an emoji.
size_t NextCaretPlace(std::u16string_view inText, size_t inPlace, bool inBackwards);

// From where on Backspace deletes. Vowels and points that were typed one by one go one by one; accents go with their
// letter, and emoji whole.
size_t PlaceOfBackspace(std::u16string_view inText, size_t inPlace);

// Bytes in a character set that is named as in web pages and mail ("iso-8859-2"), or numbered as a Windows code page.
// Nothing for a set that is not known; bytes that mean nothing in it become U+FFFD.
std::optional<std::u16string> FromCharset(std::string_view inBytes, const std::string& inName);
std::optional<std::u16string> FromCodePage(std::string_view inBytes, int32_t inCodePage);
std::optional<std::string> ToCharset(std::u16string_view inText,
                                     const std::string& inName); // nothing when it lacks one

// The character set of texts in resource files. False when a character is not in it; it becomes "?".
std::u16string FromMacRoman(std::string_view inBytes);
bool ToMacRoman(std::u16string_view inText, std::string& outBytes);

} // namespace platform
