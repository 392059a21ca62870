// Times and dates as text, read by the user's settings and written by the host's display formats.
#include "VStringConversion.h"

#include "core/VHostFormats.h"
#include "system/VSystem.h"

#include <algorithm>
#include <array>
#include <chrono>

namespace oldpack {

// While this is null, times and dates add no text, display formats change nothing, and years of
// two digits take the current century.
VHostFormats* gHostFormats = nullptr;

// Up to three numbers with separators between them; answers how many, and 0 when anything else is there.
static int32_t ReadFields(std::u16string_view inText, UniChar inSeparator, bool inSigned,
                          std::array<int32_t, 3>& outFields) {
    // The text must end right after a number. "1:2:3:4" leaves the loop with three fields and more
    // to come, and "12:" finds no digits after its separator, so both answer 0.
    for (int32_t count = 0; count < 3;) {
        const bool negative = inSigned && inText.starts_with(u'-');
        if (negative) inText.remove_prefix(1);
        size_t digits = 0;
        int32_t value = 0;
        for (; digits < inText.size() && inText[digits] >= '0' && inText[digits] <= '9'; digits++) {
            // Tested before each further digit, this keeps value at 999999999 or less, which fits
            // int32_t.
            if (value > 99999999) return 0;
            value = value * 10 + inText[digits] - '0';
        }
        if (!digits) return 0;
        outFields[size_t(count++)] = negative ? -value : value;
        if (digits == inText.size()) return count;
        if (inText[digits] != inSeparator) return 0;
        inText.remove_prefix(digits + 1);
    }
    return 0;
}

// Strips the user's morning or afternoon word from the end, then a leading minus, and reads the
// rest as hours, minutes and seconds. What cannot be read gives kNoHour.
int32_t VString::GetHour(int32_t) const {
    const StCharsAs chars(*this, kUniChars);
    std::u16string_view text = chars.View();
    const auto endsWith = [&](const VString& inHalf) {
        // An empty half-day word must not count, since EndsWith answers true for an empty text.
        if (inHalf.IsEmpty() || !EndsWith(inHalf)) return false;
        text.remove_suffix(size_t(inHalf.GetLength()));
        while (text.ends_with(u' ')) text.remove_suffix(1);
        return true;
    };
    const bool morning = gSystem && endsWith(gSystem->GetAMText());
    const bool afternoon = !morning && gSystem && endsWith(gSystem->GetPMText());
    // The sign is taken off here and applied to the total, so that "-1:30" is -5400 seconds and
    // not -3600 plus 1800.
    const bool negative = text.starts_with(u'-');
    if (negative) text.remove_prefix(1);

    std::array<int32_t, 3> fields{};
    const int32_t count = ReadFields(text, gSystem ? gSystem->GetTimeSeparator() : u':', false, fields);
    // A lone number is a time only with a half-day word beside it: "5" is refused. Fields that
    // were not given are still 0 and pass the limits.
    if (!count || (count == 1 && !morning && !afternoon) || fields[1] > 59 || fields[2] > 59) return kNoHour;
    // Computed in 64 bits because an hour field may have nine digits, which times 3600 overflows
    // int32_t.
    const int64_t seconds = (int64_t(fields[0]) + (afternoon ? 12 : 0)) * 3600 + fields[1] * 60 + fields[2];
    if (seconds > INT32_MAX) return kNoHour;
    return int32_t(negative ? -seconds : seconds);
}

// The century of a year of two digits.
static int32_t CenturyOf(int32_t inYear) {
    int32_t pivot = 0, century = 0;
    if (gHostFormats) gHostFormats->GetTwoDigitYearSettings(pivot, century);
    // With a pivot of 30 and a century of 19, year 29 becomes 2029 and year 30 becomes 1930. A
    // pivot of 0 means that no setting exists, and the clock decides.
    if (pivot) return inYear < pivot ? century + 1 : century;
    using namespace std::chrono;
    return int32_t(year_month_day(floor<days>(system_clock::now())).year()) / 100;
}

// Reads exactly three numbers and assigns them by the user's order; an empty record is the answer
// to anything else.
VDateRecord VString::GetDate(int32_t) const {
    // Where day, month and year stand, by the user's order.
    static constexpr uint8_t kPlaces[6][3] = {{1, 0, 2}, {0, 1, 2}, {2, 1, 0}, {2, 0, 1}, {0, 2, 1}, {1, 2, 0}};
    const StCharsAs chars(*this, kUniChars);
    std::array<int32_t, 3> fields{};
    const int32_t count = ReadFields(chars.View(), gSystem ? gSystem->GetDateSeparator() : u'/', true, fields);
    const int32_t order = gSystem ? gSystem->GetDateOrder() : 0;
    if (count != 3 || order < 0 || order > 5) return {};
    // Each row of kPlaces gives the field of the day, the month and the year. With order 0,
    // "3/14/2025" has its day in field 1, its month in field 0 and its year in field 2.
    const int32_t day = fields[kPlaces[order][0]], month = fields[kPlaces[order][1]];
    int32_t year = fields[kPlaces[order][2]];
    // The value decides and not the number of digits, so "0025" gets a century as well.
    if (year >= 0 && year < 100) year += CenturyOf(year) * 100;
    // Negative numbers are read but refused here. The upper limit is that of the int16_t members,
    // not of the calendar.
    if (day < 1 || month < 1 || year < 0 || std::max({day, month, year}) > INT16_MAX) return {};
    return {int16_t(day), int16_t(month), int16_t(year)};
}

// Null both without a host and when the host's formatters are not available, so callers have one
// test to make.
static const QoFormatters* Formatters() {
    if (!gHostFormats) return nullptr;
    const QoFormatters& formatters = gHostFormats->GetFormatters();
    return formatters.available ? &formatters : nullptr;
}

static void AppendTime(VString& ioText, int32_t inSeconds, int16_t inFormat) {
    const QoFormatters* formatters = Formatters();
    if (!formatters) return;
    // The formatter is offered 255 of the 256 zeroed units; the last one stays as terminator for
    // AppendUniCString.
    UniChar text[256] = {};
    formatters->time(inSeconds, text, 255, inFormat);
    ioText.AppendUniCString(text);
}

// The text is marked as not null at the end even when no formatter was there to add anything.
void VString::FromHourSeconds(int32_t inSeconds, int16_t inFormat) {
    ClearText(false);
    AppendTime(*this, inSeconds, inFormat);
    SetNull(false);
}

void VString::FromHourFormatted(const VValue& inHour, int16_t inFormat) { FromHourSeconds(inHour.GetHour(), inFormat); }
void VString::AppendHourFormatted(const VValue& inHour, int16_t inFormat) {
    AppendTime(*this, inHour.GetHour(), inFormat);
}

void VString::FromDateFormatted(const VDateRecord& inDate, int16_t inFormat) {
    ClearText(false);
    AppendDateFormatted(inDate, inFormat);
    SetNull(false);
}

void VString::FromDateValue(const VValue& inDate, int16_t inFormat) { FromDateFormatted(inDate.GetDate(), inFormat); }

void VString::AppendDateFormatted(const VDateRecord& inDate, int16_t inFormat) {
    const QoFormatters* formatters = Formatters();
    if (!formatters) return;
    UniChar text[256] = {};
    formatters->date({inDate.day, inDate.month, inDate.year}, text, 255, inFormat);
    AppendUniCString(text);
}

// Rewrites a text in place by a display format.
static void Reformat(VString& ioText, const VString& inFormat,
                     decltype(QoFormatters::text) QoFormatters::*inFormatter) {
    // Without a format or formatters the text stays as it is, rather than being emptied.
    const QoFormatters* formatters = Formatters();
    if (inFormat.IsEmpty() || !formatters) return;
    UniChar format[256];
    // A format longer than 255 units is cut to leave room for its terminator.
    inFormat.ToUniChars(format, 256);
    // The formatter works on a copy, which is written back at the end. A text of 10 units gives a
    // buffer of 266, of which 265 are offered; the added units are zero and end the result.
    std::u16string text = ioText.CreateCFString();
    text.resize(text.size() + 256); // room for what the format adds
    (formatters->*inFormatter)(text.data(), int32_t(text.size()) - 1, format);
    ioText.FromUniCString(text.c_str());
}

void VString::ApplyNumberFormat(const VString& inFormat) { Reformat(*this, inFormat, &QoFormatters::number); }
void VString::ApplyTextFormat(const VString& inFormat) { Reformat(*this, inFormat, &QoFormatters::text); }

} // namespace oldpack
