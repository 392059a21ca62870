/*
 * Converts text between UTF-16, UTF-8 and byte character sets, normalizes it, and finds where a
 * caret or Backspace moves to, with ICU doing the work. Text goes into ICU through View, which
 * borrows it, or as a bare pointer and length, and comes out through Take, which copies it.
 * FromCodePage only turns a number into names and leaves the rest to FromCharset. ICU's errors
 * become return values: the unchanged text, nothing, or a step of one unit.
 */
#include "Platform/text/Unicode.h"

#include <memory>
#include <unicode/normalizer2.h>
#include <unicode/ubrk.h>
#include <unicode/ucnv.h>
#include <unicode/unistr.h>
#include <unicode/uscript.h>
#include <unicode/utf16.h>

namespace platform {

// The result only points at the caller's characters, so it must not outlive them. The false tells
// ICU that no zero needs to follow the text, which a string_view can't promise.
static icu::UnicodeString View(std::u16string_view inText) {
    return icu::UnicodeString(false, inText.data(), int32_t(inText.size())); // no copy
}

static std::u16string Take(const icu::UnicodeString& inText) {
    return std::u16string(inText.getBuffer(), size_t(inText.length()));
}

std::u16string ToUTF16(std::string_view inUTF8) {
    return Take(icu::UnicodeString::fromUTF8(icu::StringPiece(inUTF8.data(), int32_t(inUTF8.size()))));
}

std::string ToUTF8(std::u16string_view inText) {
    std::string text;
    return View(inText).toUTF8String(text);
}

// The form is an instance that ICU owns and shares, so it isn't deleted here. When it can't be
// had, the error is set as well, and the text comes back as it was.
static std::u16string Normalize(std::u16string_view inText, const icu::Normalizer2* (*inGetForm)(UErrorCode&)) {
    UErrorCode error = U_ZERO_ERROR;
    const icu::Normalizer2* form = inGetForm(error);
    const icu::UnicodeString text = form ? form->normalize(View(inText), error) : icu::UnicodeString();
    return U_SUCCESS(error) ? Take(text) : std::u16string(inText);
}

std::u16string Compose(std::u16string_view inText) { return Normalize(inText, icu::Normalizer2::getNFCInstance); }
std::u16string Decompose(std::u16string_view inText) { return Normalize(inText, icu::Normalizer2::getNFDInstance); }

using Converter = std::unique_ptr<UConverter, decltype(&ucnv_close)>;

static Converter OpenConverter(const std::string& inName) { // null for a set that is not known
    UErrorCode error = U_ZERO_ERROR;
    // A failed ucnv_open gives null, and a unique_ptr that holds null doesn't call ucnv_close.
    return {inName.empty() ? nullptr : ucnv_open(inName.c_str(), &error), ucnv_close}; // "" is the machine's own set
}

std::optional<std::u16string> FromCharset(std::string_view inBytes, const std::string& inName) {
    const Converter converter = OpenConverter(inName);
    if (!converter) return std::nullopt;
    UErrorCode error = U_ZERO_ERROR;
    const icu::UnicodeString text(inBytes.data(), int32_t(inBytes.size()), converter.get(), error);
    if (U_FAILURE(error)) return std::nullopt;
    return Take(text);
}

std::optional<std::string> ToCharset(std::u16string_view inText, const std::string& inName) {
    const Converter converter = OpenConverter(inName);
    if (!converter) return std::nullopt;
    UErrorCode error = U_ZERO_ERROR;
    // By default ICU writes a substitute for a character that the set lacks and reports success.
    // With this callback the conversion fails instead, and the caller gets nothing.
    ucnv_setFromUCallBack(converter.get(), UCNV_FROM_U_CALLBACK_STOP, nullptr, nullptr, nullptr, &error);
    // Room for the worst case, which ICU reckons as ten characters more than there are: 5 units in
    // a set of at most 2 bytes a character get 30 bytes. What isn't used is cut off below.
    std::string bytes(size_t(UCNV_GET_MAX_BYTES_FOR_STRING(inText.size(), ucnv_getMaxCharSize(converter.get()))), 0);
    const int32_t size = ucnv_fromUChars(converter.get(), bytes.data(), int32_t(bytes.size()), inText.data(),
                                         int32_t(inText.size()), &error);
    if (U_FAILURE(error)) return std::nullopt;
    bytes.resize(size_t(size));
    return bytes;
}

std::optional<std::u16string> FromCodePage(std::string_view inBytes, int32_t inCodePage) {
    struct Row {
        int32_t codePage;
        const char* name;
    };
    // Numbers from which no name can be made by the rules below. They are looked up first.
    static constexpr Row kNames[] = {{932, "windows-31j"},
                                     {10000, "macintosh"},
                                     {10006, "x-mac-greek"},
                                     {10007, "x-mac-cyrillic"},
                                     {10029, "x-mac-centraleurroman"},
                                     {10081, "x-mac-turkish"},
                                     {20127, "us-ascii"},
                                     {20866, "koi8-r"},
                                     {21866, "koi8-u"},
                                     {65001, "utf-8"},
                                     // Macs in eastern Asia, which have nearly the same.
                                     {10001, "windows-31j"},
                                     {10002, "windows-950"},
                                     {10003, "windows-949"},
                                     {10008, "windows-936"}};
    for (const Row& row : kNames)
        if (row.codePage == inCodePage) return FromCharset(inBytes, row.name);
    // Both bounds are left out, so this takes 28591 to 28605: 28592 becomes iso-8859-2.
    if (inCodePage > 28590 && inCodePage < 28606)
        return FromCharset(inBytes, "iso-8859-" + std::to_string(inCodePage - 28590));
    const std::string number = std::to_string(inCodePage);
    // 1252 is asked for as windows-1252, and as ibm-1252 only if that gives nothing.
    auto text = FromCharset(inBytes, "windows-" + number);
    return text ? text : FromCharset(inBytes, "ibm-" + number);
}

size_t NextCaretPlace(std::u16string_view inText, size_t inPlace, bool inBackwards) {
    UErrorCode error = U_ZERO_ERROR;
    const std::unique_ptr<UBreakIterator, decltype(&ubrk_close)> places(
        ubrk_open(UBRK_CHARACTER, "", inText.data(), int32_t(inText.size()), &error), &ubrk_close);
    // Without an iterator the caret goes by single units. The maximum comes before the subtraction
    // because 0 - 1 would wrap around to a huge place.
    if (U_FAILURE(error)) return inBackwards ? std::max<size_t>(inPlace, 1) - 1 : std::min(inPlace + 1, inText.size());
    const int32_t next =
        inBackwards ? ubrk_preceding(places.get(), int32_t(inPlace)) : ubrk_following(places.get(), int32_t(inPlace));
    // ICU finds nothing beyond either end of the text, so there the caret stays at 0 or at the
    // size.
    return next == UBRK_DONE ? (inBackwards ? 0 : inText.size()) : size_t(next);
}

size_t PlaceOfBackspace(std::u16string_view inText, size_t inPlace) {
    const size_t first = NextCaretPlace(inText, inPlace, true);
    // Nothing stands before the caret, and in an empty text the next line would have no character
    // to read.
    if (first == inPlace) return first;
    UChar32 letter;
    U16_GET(inText, 0, first, inText.size(), letter);
    UErrorCode error = U_ZERO_ERROR;
    // The script of the cluster's first character decides for the whole cluster: e with a
    // combining acute goes at once.
    switch (uscript_getScript(letter, &error)) {
    case USCRIPT_COMMON: // emoji
    case USCRIPT_INHERITED:
    case USCRIPT_LATIN:
    case USCRIPT_GREEK:
    case USCRIPT_CYRILLIC:
    case USCRIPT_HAN:
    case USCRIPT_HIRAGANA:
    case USCRIPT_KATAKANA:
    case USCRIPT_HANGUL: return first;
    // Goes back over one character, which may be two surrogates, but not past the start of the
    // cluster. After a Devanagari letter and its vowel sign, place 2 becomes 1, and the letter
    // stays.
    default: U16_BACK_1(inText, first, inPlace); return inPlace;
    }
}

} // namespace platform
