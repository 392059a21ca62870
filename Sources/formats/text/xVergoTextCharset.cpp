/*
 * Finds out which character set bytes are in and converts between bytes and UTF-16. Marks and zero
 * bytes are looked at first, then whether the bytes survive as UTF-8, and only what remains is
 * weighed between Mac Roman and Windows. That choice looks for typical Windows punctuation, then
 * scores how well each high byte fits its neighbours under either set. Decoding and encoding take
 * the resulting set as given and don't check it again.
 */
#include "formats/text/xVergoTextCharset.h"

#include "Platform/Bytes.h"
#include "Platform/text/Unicode.h"
#include "system/VIntlMgr.h"
#include "text/xVergoBlocks.h"

#include <algorithm>
#include <array>

using namespace oldpack;

constexpr std::string_view kUTF8Mark = "\xEF\xBB\xBF";

// ---- UTF-16 ----

static bool HasUTF16Mark(std::string_view inBytes) {
    return inBytes.starts_with("\xFE\xFF") || inBytes.starts_with("\xFF\xFE");
}

// How many characters of the first ones have a high byte of 0, and how many a low one, were they big-endian.
static std::pair<size_t, size_t> CountZeros(std::string_view inBytes) {
    size_t high = 0, low = 0;
    // At most the first 4096 bytes are looked at, in pairs, and a single byte at the end is passed
    // over. "A" stored as 41 00 adds one to low; stored as 00 41 it adds one to high.
    for (size_t i = 0; i + 1 < std::min<size_t>(inBytes.size(), 4096); i += 2) {
        high += inBytes[i] == 0;
        low += inBytes[i + 1] == 0;
    }
    return {high, low};
}

static std::u16string DecodeUTF16(std::string_view inBytes) {
    const auto [high, low] = CountZeros(inBytes);
    // A mark decides alone. Without one, more zeros in the second bytes mean that these are the
    // high ones; a tie is read as big-endian.
    const bool isLittle = HasUTF16Mark(inBytes) ? inBytes[0] == '\xFF' : low > high;
    if (HasUTF16Mark(inBytes)) inBytes.remove_prefix(2);
    // Division drops an odd last byte, so the loop doesn't read past the end.
    std::u16string text(inBytes.size() / 2, u'\0');
    for (size_t i = 0; i < text.size(); i++) {
        const uint16_t unit = platform::GetU16(inBytes.data() + i * 2);
        text[i] = char16_t(isLittle ? unit << 8 | unit >> 8 : unit);
    }
    return text;
}

// ---- Sets of single bytes ----

static std::u16string DecodeBytes(std::string_view inBytes, bool inMac) {
    VText text;
    text.FromBytes(inBytes.data(), 0, int32_t(inBytes.size()), inMac ? kMacChars : kAnsiChars);
    return text.CreateCFString();
}

// Tells by the neighbours of accented letters and signs in which set they make sense: capitals don't follow small
// letters, and signs don't stand within words.
class Plausibility {
public:
    explicit Plausibility(bool inMac) {
        // Bytes below the space keep the kind kNothing from the array's initial value.
        for (size_t byte = ' '; byte < fKinds.size(); byte++) {
            const char c = char(byte);
            const std::u16string text = DecodeBytes({&c, 1}, inMac);
            fKinds[byte] = text.size() == 1 ? GetKind(text[0]) : kNothing;
        }
    }

    int64_t Judge(std::string_view inBytes) const {
        int64_t sum = 0;
        for (size_t i = 0; i < inBytes.size(); i++) {
            // ASCII means the same in both sets and would add nothing to tell them apart.
            if (uint8_t(inBytes[i]) < 0x80) continue;
            // Start and end of the text count as signs, so a letter there isn't taken to be within
            // a word.
            const Kind before = i > 0 ? KindOf(inBytes[i - 1]) : kSign;
            const Kind after = i + 1 < inBytes.size() ? KindOf(inBytes[i + 1]) : kSign;
            sum += Judge(before, KindOf(inBytes[i]), after);
        }
        return sum;
    }

private:
    // The order matters: comparisons with kRareSmall mean "is a letter", so kinds of letters have
    // to stay behind kQuote.
    enum Kind : uint8_t { kNothing, kSign, kQuote, kRareSmall, kSmall, kCapital };

    static Kind GetKind(UniChar inChar) {
        UniChar lower = inChar, upper = inChar;
        gIntl->ToLowerCase(&lower, 1);
        gIntl->ToUpperCase(&upper, 1);
        // ß is named because it may have no single capital to change into. Small letters from
        // U+0100 to U+024F count as rare and earn one point less.
        if (upper != inChar || inChar == u'ß') return inChar > 0xFF && inChar < 0x250 ? kRareSmall : kSmall;
        if (lower != inChar) return kCapital;
        const bool isControl = inChar < ' ' || (inChar >= 0x7F && inChar < 0xA0);
        return isControl ? kNothing : inChar == u'’' || inChar == u'\'' ? kQuote : kSign;
    }

    // Take byte E9 at the end of "café" in Western Windows text. Read as Windows it is é behind a
    // small letter and gets 3; read as Mac Roman it is È behind a small letter and gets -2, so
    // Windows leads by 5.
    static int32_t Judge(Kind inBefore, Kind inKind, Kind inAfter) {
        const bool inWord = inBefore >= kRareSmall && inAfter >= kRareSmall;
        switch (inKind) {
        case kNothing: return -4;
        case kSign: return inWord ? -2 : 1;
        case kQuote: return inWord ? 3 : 1;
        case kRareSmall:
        case kSmall: return inAfter == kCapital ? -2 : inWord || inBefore >= kRareSmall ? 2 + (inKind == kSmall) : 0;
        default: return inBefore == kSmall ? -2 : 1;
        }
    }

    Kind KindOf(char inByte) const { return fKinds[uint8_t(inByte)]; }

    std::array<Kind, 256> fKinds{};
};

// The quotes, dashes and dots of Windows are letters on the Mac, which stand elsewhere: no word begins with "ë" or "ì",
// or ends with "î". Apostrophes and dashes alone might be "í", "ñ" and "ó", but for those of "boys’" and "un po’".
static bool HasQuotesOfWindows(std::string_view inBytes) {
    constexpr std::string_view signs = "\x85\xA0\xA3\xA9\xB0"; // dots, a space, £, © and °, which may stand beside them
    const auto isLetter = [&](size_t at) {
        return at < inBytes.size() && (inBytes[at] | 0x20) >= 'a' && (inBytes[at] | 0x20) <= 'z';
    };
    bool hasLowQuote = false, hasQuote = false, hasApostrophe = false, mayHaveLetter = false;
    for (size_t i = 0; i < inBytes.size(); i++) {
        const auto byte = uint8_t(inBytes[i]);
        if (byte < 0x80) continue;
        // At the first byte, i - 1 wraps round to the largest size_t, which isLetter turns down by
        // its test against the size. The same holds for i - 2 and i - 3 below.
        const bool isBehind = isLetter(i - 1), isBefore = isLetter(i + 1);
        switch (byte) {
        case 0x84:
        case 0x91:
        case 0x93:
            if (isBehind && !(byte == 0x93 && hasLowQuote)) return false; // German has that behind a word
            (byte == 0x84 ? hasLowQuote : hasQuote) = true;
            break;
        case 0x94:
            if (isBehind && isBefore) return false;
            // Directly before a letter this byte neither counts as a closing quote nor speaks
            // against Windows.
            hasQuote = hasQuote || !isBefore;
            break;
        case 0x92: {
            // Three letters ending in "s" are asked for, so a shorter word before the apostrophe
            // proves nothing.
            const bool isGenitive = isBehind && inBytes[i - 1] == 's' && isLetter(i - 2) && isLetter(i - 3);
            hasApostrophe = hasApostrophe || (!isBefore && (isGenitive || inBytes.substr(0, i).ends_with(" po")));
            break;
        }
        case 0x96:
        case 0x97: mayHaveLetter = mayHaveLetter || isBehind; break;
        default:
            // One high byte outside the expected ones ends the search, and the scores of
            // Plausibility decide instead.
            if (signs.find(inBytes[i]) == signs.npos) return false;
        }
    }
    // A quote is enough by itself. An apostrophe needs support: Windows line ends somewhere and no
    // dash directly behind a letter.
    return hasQuote || (hasApostrophe && !mayHaveLetter && inBytes.find("\r\n") != inBytes.npos);
}

static bool IsMacRoman(std::string_view inBytes) {
    if (HasQuotesOfWindows(inBytes)) return false;
    const int64_t mac = Plausibility(true).Judge(inBytes), windows = Plausibility(false).Judge(inBytes);
    const bool hasMacLines = inBytes.find('\r') != inBytes.npos && inBytes.find('\n') == inBytes.npos;
    // Equal scores, as with text whose high bytes suit both sets, go to the Mac only if lines end
    // in CR and no LF occurs.
    return mac > windows || (mac == windows && hasMacLines);
}

// ---- All of them ----

bool IsText(std::string_view inBytes) {
    const auto [high, low] = CountZeros(inBytes);
    // Zeros on just one side of the pairs are typical of UTF-16, so the count of control
    // characters, which would include these zeros, is skipped.
    if (HasUTF16Mark(inBytes) || (high > 0) != (low > 0)) return true;
    constexpr std::string_view usual = "\t\n\v\f\r\x1A\x1B";
    const std::string_view start = inBytes.substr(0, 4096);
    const auto isControl = [&](char byte) { return uint8_t(byte) < ' ' && usual.find(byte) == usual.npos; };
    // Of 4096 bytes 128 may be unusual controls; below 32 bytes none may. Empty input passes as
    // text.
    return size_t(std::ranges::count_if(start, isControl)) <= start.size() / 32;
}

xVergoTextCharset RecognizeTextCharset(std::string_view inBytes) {
    if (HasUTF16Mark(inBytes)) return xVergoTextCharset::kUTF16;
    const auto [high, low] = CountZeros(inBytes);
    // At 640 bytes more than 11 zeros are needed, while below 64 bytes a single one is enough.
    const bool hasMany = high + low > inBytes.size() / 64 + 1 || (high + low > 0 && inBytes.size() < 64);
    if (hasMany && inBytes.size() % 2 == 0) return xVergoTextCharset::kUTF16;
    // Only bytes that come back unchanged count as UTF-8. Plain ASCII does, so it doesn't reach
    // the guess between Mac and Windows.
    if (platform::ToUTF8(platform::ToUTF16(inBytes)) == inBytes) return xVergoTextCharset::kUTF8;
    return IsMacRoman(inBytes) ? xVergoTextCharset::kMacRoman : xVergoTextCharset::kWindows;
}

xVergoTextCharset GetTextCharset(VCode inKind, std::string_view inBytes) {
    switch (inKind) {
    case "ASCM"_code:
    case "ASCN"_code: return xVergoTextCharset::kMacRoman;
    case "ASCW"_code: return xVergoTextCharset::kWindows;
    case "ASCU"_code: return xVergoTextCharset::kUTF16;
    default: return RecognizeTextCharset(inBytes);
    }
}

std::u16string DecodeText(std::string_view inBytes, xVergoTextCharset inCharset) {
    switch (inCharset) {
    case xVergoTextCharset::kUTF16: return DecodeUTF16(inBytes);
    case xVergoTextCharset::kUTF8:
        return platform::ToUTF16(inBytes.substr(inBytes.starts_with(kUTF8Mark) ? kUTF8Mark.size() : 0));
    default: return DecodeBytes(inBytes, inCharset == xVergoTextCharset::kMacRoman);
    }
}

std::string EncodeText(std::u16string_view inText, xVergoTextCharset inCharset) {
    if (inCharset == xVergoTextCharset::kUTF8) return platform::ToUTF8(inText);
    // Two bytes for each unit fill UTF-16 exactly; for the other sets this is room to write into,
    // cut down at the end to what ToBytes answers.
    std::string bytes(inText.size() * 2, '\0');
    if (inCharset == xVergoTextCharset::kUTF16) {
        for (size_t i = 0; i < inText.size(); i++) platform::PutU16(bytes.data() + i * 2, inText[i]);
        return bytes;
    }
    std::u16string text(inText);
    std::ranges::replace(text, u'\u202F', kNoBreakSpace); // in French numbers
    const bool isMac = inCharset == xVergoTextCharset::kMacRoman;
    const int32_t kind = isMac ? kMacChars : kAnsiChars;
    if (isMac) std::erase(text, kSoftHyphen); // it has none
    std::erase_if(text, [=](char16_t c) {     // likewise joiners and marks of direction, where there are none
        char byte = 0;
        // Each such character is encoded alone, and a question mark shows that the set lacks it.
        // Left in, it would become a visible question mark, and xVergoExportTEXT would report
        // content as left out.
        return c >= 0x200C && c <= 0x200F && VText({&c, 1}).ToBytes(&byte, 1, kind) && byte == '?';
    });
    const VText value{std::u16string_view(text)};
    bytes.resize(size_t(value.ToBytes(bytes.data(), int32_t(bytes.size()), kind)));
    return bytes;
}
