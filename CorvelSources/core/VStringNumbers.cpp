// Numbers as text, with the user's decimal separator and never the process's own locale. Reading skips whatever is no
// part of a number.
#include "Platform/Bytes.h"
#include "core/VString.h"
#include "core/VTools.h"
#include "system/VSystem.h"

#include <charconv>
#include <cmath>
#include <cstdio>
#include <string_view>
#include <utility>

namespace oldpack {

// Asked anew on each use, so a changed setting takes effect at once; a point serves until gSystem
// exists.
static UniChar DecimalSeparator() { return gSystem ? gSystem->GetDecimalSeparator() : u'.'; }
static bool IsDigit(UniChar inChar) { return inChar >= '0' && inChar <= '9'; }
static bool IsExponentMark(UniChar inChar) { return inChar == 'e' || inChar == 'E'; }

// As much of a text as is looked at for a number.
struct NumberText {
    // At most 79 units and a terminator are taken, so digits further on do not count.
    explicit NumberText(const VString& inText) { inText.ToUniChars(chars, 80); }
    UniChar chars[80];
};

static int32_t ReadExponent(const UniChar* inText) {
    int32_t exponent = 0;
    bool negative = false;
    for (; *inText; inText++) {
        if (*inText == '-') negative = true;
        // The test stops growth below a million, far beyond the range of a double and still well
        // inside int32_t. Other characters, such as a plus sign, are passed over.
        if (IsDigit(*inText) && exponent < 100000) exponent = exponent * 10 + *inText - '0';
    }
    return negative ? -exponent : exponent;
}

// The digits before the separator or the exponent, where ioText then stands. They wrap when there are too many.
template <typename T>
static T ReadInteger(const UniChar*& ioText, bool inHasExponent, bool& outNegative) {
    const UniChar separator = DecimalSeparator();
    T value = 0;
    for (; *ioText && *ioText != separator && !(inHasExponent && IsExponentMark(*ioText)); ioText++) {
        // A minus counts only while the value is still 0: "-5" is negative, but "5-3" reads as 53.
        if (*ioText == '-' && !value) outNegative = true;
        if (IsDigit(*ioText)) value = value * 10 + T(*ioText - '0');
    }
    return value;
}

int16_t VString::GetWord(int32_t) const { return int16_t(GetLong()); }

int32_t VString::GetLong(int32_t) const {
    const NumberText text(*this);
    const UniChar* at = text.chars;
    bool negative = false;
    uint32_t value = ReadInteger<uint32_t>(at, true, negative);
    while (*at && !IsExponentMark(*at)) at++; // a fraction never counts
    // "12e2" gives 1200. A value of 0 skips the step, because a huge exponent makes the power
    // infinite and 0 times infinity is no number.
    if (*at && value) value = uint32_t(TruncateReal<int32_t>(int32_t(value) * std::pow(10.0, ReadExponent(at + 1))));
    // Negating as unsigned lets "-2147483648" reach the smallest int32_t without signed overflow.
    return int32_t(negative ? 0 - value : value);
}

int64_t VString::GetLong8(int32_t) const {
    const NumberText text(*this);
    const UniChar* at = text.chars;
    bool negative = false;
    // An exponent mark is skipped here like any other letter: "12e2" gives 122, where GetLong
    // gives 1200.
    const uint64_t value = ReadInteger<uint64_t>(at, false, negative);
    return int64_t(negative ? 0 - value : value);
}

double VString::GetReal(int32_t) const { return ParseReal(DecimalSeparator()); }

// Rebuilds the number with a point and a plain exponent, then lets std::from_chars read it, which
// ignores the locale. With a point as separator, "$1,234.50" becomes "01234.50e0" and gives
// 1234.5.
double VString::ParseReal(UniChar inSeparator) const {
    const NumberText text(*this);
    // The leading 0 makes a text without digits read as 0 and gives ".5" a digit in front.
    std::string number = "0"; // what counts of the text, as everyone writes it
    bool negative = false, fraction = false;
    const UniChar* at = text.chars;
    for (; *at && !IsExponentMark(*at); at++) {
        if (*at == inSeparator) {
            // A second separator ends the number, and whatever exponent follows it is ignored.
            if (std::exchange(fraction, true)) break;
            number += '.';
        } else if (IsDigit(*at)) {
            number += char(*at);
        } else if (*at == '-' && !fraction) {
            negative = true;
        }
    }
    const int32_t exponent = IsExponentMark(*at) ? ReadExponent(at + 1) : 0;
    number += 'e' + std::to_string(exponent);
    double value = 0;
    const auto read = std::from_chars(number.data(), number.data() + number.size(), value);
    // from_chars leaves value untouched when out of range. With at most 79 digits only the
    // exponent can cause that, so its sign tells overflow from underflow.
    if (read.ec == std::errc::result_out_of_range) value = exponent > 0 ? HUGE_VAL : 0;
    return negative ? -value : value;
}

// Accepts the user's word for true, and "1" and "true" under any settings; whatever else is there
// is false. An empty word is left out so that an empty text cannot match it.
bool VString::GetBoolean(int32_t) const {
    VStr<15> word;
    if (gSystem) gSystem->GetBooleanWord(word, true);
    return (!word.IsEmpty() && !CompareText(word)) || !CompareToCString("1", kMacChars) ||
           !CompareToCString("true", kMacChars);
}

VCode VString::GetOSType() const {
    // A shorter text keeps the blanks at its end, so "ab" is read as "ab" and two blanks; a longer
    // one is cut after four bytes.
    char text[] = "    ";
    ToBytes(text, 4, kMacChars);
    return platform::GetU32(text);
}

void VString::FromBoolean(bool inValue, int32_t) {
    if (gSystem)
        gSystem->GetBooleanWord(*this, inValue);
    else
        FromMacCString(inValue ? "true" : "false");
    SetNull(false);
}

void VString::FromLong(int32_t inValue, int32_t) { FromLong8Formatted(inValue, 0); }
void VString::FromLong8(int64_t inValue, int32_t) { FromLong8Formatted(inValue, 0); }
void VString::FromLongFormatted(int32_t inValue, int32_t inCode) { FromLong8Formatted(inValue, inCode); }
void VString::AppendLongFormatted(int32_t inValue, int32_t inCode) { AppendLong8Formatted(inValue, inCode); }

void VString::FromLong8Formatted(int64_t inValue, int32_t inCode) {
    ClearText(false);
    AppendLong8Formatted(inValue, inCode);
    SetNull(false);
}

static int32_t HexDigits(int32_t inCode) {
    switch (inCode) {
    case 18: return 2;
    case 19: return 4;
    case 20: return 8;
    case 21: return 16;
    default: return 0; // as many as it takes, and none for 0
    }
}

void VString::AppendLong8Formatted(int64_t inValue, int32_t inCode) {
    // These codes are number formats of reals. All are below 16, so AppendRealWithSeparator does
    // not send them back here.
    if (inCode < 0 || (inCode >= 1 && inCode <= 3)) return AppendRealFormatted(double(inValue), inCode, -1);
    char text[24];
    if (inCode == 16) {
        // Code 16 writes the low 32 bits as four characters.
        platform::PutU32(text, uint32_t(inValue));
        AppendBytes(text, 4, kMacChars);
    } else if (inCode > 16) {
        const int32_t digits = HexDigits(inCode);
        const int32_t length = std::snprintf(text, sizeof text, "%.*X", digits, uint32_t(inValue));
        // The precision is only a minimum, so longer numbers lose their leading digits: with code
        // 18, 0x1234 is printed as "1234" and cut to "34". With code 19, 5 becomes "0005".
        const int32_t cut = digits ? length - digits : 0;
        AppendBytes(text + cut, length - cut, kMacChars);
    } else {
        AppendBytes(text, int32_t(std::to_chars(text, std::end(text), inValue).ptr - text), kMacChars);
    }
}

void VString::FromRealFormatted(double inValue, int32_t inCode, int32_t inPrecision) {
    ClearText(false);
    AppendRealFormatted(inValue, inCode, inPrecision);
    SetNull(false);
}

void VString::AppendRealFormatted(double inValue, int32_t inCode, int32_t inPrecision) {
    AppendRealWithSeparator(inValue, inCode, DecimalSeparator(), inPrecision);
}

void VString::AppendRealWithSeparator(double inValue, int32_t inCode, UniChar inSeparator, int32_t inPrecision) {
    // The codes from 16 up are for integers, so the fraction is dropped first.
    if (inCode >= 16) return AppendLongFormatted(TruncateReal<int32_t>(inValue), inCode);
    if (std::isnan(inValue)) return AppendCString("NaN", kMacChars);
    if (std::isinf(inValue)) {
        AppendUniChar(inValue < 0 ? u'-' : u'+');
        return AppendUniChar(u'\u221E');
    }
    constexpr int32_t kMostPlaces = 1074; // no real has more
    const int32_t places = inPrecision < 0 ? 14 : std::min(inPrecision, kMostPlaces);
    // Besides the decimal places this holds the 309 integer digits of the largest double, its sign
    // and its point, so to_chars does not run out of room.
    char text[kMostPlaces + 320];
    const auto write = [&](double value, std::chars_format format, int32_t precision) {
        return std::to_chars(text, std::end(text), value + 0.0, format, precision)
            .ptr; // adding 0 takes the sign off -0
    };
    // Code 0 cuts the fraction: 2.9 gives "2", and -0.5 gives "0". Code 1 has a fixed number of
    // places, code 2 has six whatever the precision, as in "1.234500E+03", and for the others
    // places counts significant digits.
    const char* end = inCode == 0   ? write(std::trunc(inValue), std::chars_format::fixed, 0)
                      : inCode == 1 ? write(inValue, std::chars_format::fixed, places)
                      : inCode == 2 ? write(inValue, std::chars_format::scientific, 6)
                                    : write(inValue, std::chars_format::general, places);
    // to_chars writes a point and a small e in every locale; the wanted separator and a capital E
    // are put in here.
    for (const char* at = text; at < end; at++)
        AppendUniChar(*at == '.' ? inSeparator : *at == 'e' ? u'E' : UniChar(*at));
}

} // namespace oldpack
