// Fields as the reader of RTF takes them: page numbers, times and links become objects. Of others it keeps the result.
#include "core/VScalars.h"
#include "formats/rtf/xVergoRTFFieldFormats.h"
#include "formats/rtf/xVergoRTFReader.h"
#include "system/VSystem.h"
#include "text/xVergoObjects.h"

#include <algorithm>
#include <array>

using namespace oldpack;
using enum xVergoRTFMeaning;

// ---- Formats ----

static std::u16string GetShortDatePicture(std::u16string_view inYear) {
    static constexpr std::string_view kOrders[] = {"MdY", "dMY", "YMd", "MYd", "dYM", "YdM"};
    const auto order = size_t(gSystem->GetDateOrder());
    std::u16string picture;
    for (const char part : kOrders[order < std::size(kOrders) ? order : 1]) {
        if (!picture.empty()) picture += gSystem->GetDateSeparator();
        picture += part == 'Y' ? inYear : part == 'M' ? u"MM" : u"dd";
    }
    return picture;
}

std::u16string GetRTFDatePicture(int16_t inFormat) {
    switch (inFormat) {
    case 1:
    case 7: return GetShortDatePicture(u"yyyy");
    case 2: return u"ddd d MMMM yyyy";
    case 3: return u"dddd d MMMM yyyy";
    case 4: return GetShortDatePicture(u"yy");
    case 5: return u"d MMMM, yyyy";
    case 6: return u"d MMM, yyyy";
    default: return {};
    }
}

std::u16string GetRTFTimePicture(int16_t inFormat) {
    constexpr int16_t hoursAndMinutes = 3, withSeconds = 3, last = 5;
    static constexpr std::u16string_view kPictures[last + 1] = {u"", u"HH:mm:ss", u"HH:mm", u"", u"", u"h:mm am/pm"};
    if (inFormat < 0 || inFormat > last) return {};
    if (inFormat < hoursAndMinutes || inFormat == last) return std::u16string(kPictures[inFormat]);

    // The words are those of a time that is written out.
    VStr<255> text;
    text.FromHourSeconds(1 * 3600 + 2 * 60 + 3, inFormat);
    std::u16string picture = text.CreateCFString();
    const auto replace = [&](std::u16string_view number, std::u16string_view part) {
        if (const size_t at = picture.find(number); at != picture.npos) picture.replace(at, number.size(), part);
    };
    replace(u"1 ", u"H '");
    replace(u" 2 ", u"' M '");
    if (inFormat == withSeconds) replace(u" 3 ", u"' S '");
    return picture + u'\'';
}

static std::u16string ToLower(std::u16string_view inText) {
    std::u16string text(inText);
    for (char16_t& c : text)
        if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
    return text;
}

static bool Holds(std::u16string_view inText, std::u16string_view inPart) { // in any case
    return ToLower(inText).find(ToLower(inPart)) != std::u16string::npos;
}

static int32_t GetNumbering(std::u16string_view inArgument, int32_t inDefault) {
    if (Holds(inArgument, kRTFNumberings[0])) return 0;
    for (size_t style = 1; style < std::size(kRTFNumberings); style++)
        if (inArgument.find(kRTFNumberings[style]) != inArgument.npos) return int32_t(style);
    return inDefault;
}

static uint16_t GetDateAndTimeFormat(std::u16string_view inArgument) {
    const std::pair<std::u16string, uint16_t> dates[] = {
        {GetRTFDatePicture(7), 7}, {GetRTFDatePicture(4), 1}, {u"dd/MM/yyyy", 7},        {u"dd/MM/yy", 1},
        {GetRTFDatePicture(3), 3}, {GetRTFDatePicture(2), 2}, {GetRTFDatePicture(5), 5}, {GetRTFDatePicture(6), 6}};
    const auto* date = std::ranges::find_if(dates, [&](const auto& row) { return Holds(inArgument, row.first); });
    uint16_t format = date == std::end(dates) ? 0 : date->second;
    for (int16_t time = 1; time <= 5; time++) {
        const std::u16string picture = GetRTFTimePicture(time);
        if (picture.empty() || !Holds(inArgument, picture)) continue;
        format |= uint16_t(time << 8);
        break;
    }
    return format;
}

// ---- Instructions ----

struct Instruction {
    std::u16string word; // in small letters
    std::u16string_view argument;
    bool isQuoted = false;
};

// The argument is the first text in quotes, or what follows an asterisk.
static Instruction ReadInstruction(std::u16string_view inText) {
    Instruction instruction;
    inText.remove_prefix(std::min(inText.find_first_not_of(u' '), inText.size()));
    const size_t end = std::min(inText.find_first_of(u" *@\\\""), inText.size());
    instruction.word = ToLower(inText.substr(0, end));
    const size_t start = inText.find_first_of(u"\"*", end);
    if (start == inText.npos) return instruction;
    instruction.isQuoted = inText[start] == '"';
    instruction.argument = inText.substr(start + 1);
    instruction.argument = instruction.argument.substr(0, instruction.argument.find(u'"'));
    return instruction;
}

void xVergoRTFReader::ReadField(const xVergoRTFWord& inWord) {
    if (fState.destination == Destination::kFieldInstruction) { // which another field takes part in
        if (inWord.meaning == kField) SkipGroup();
        return;
    }
    switch (inWord.meaning) {
    case kField:
        fState.destination = Destination::kNowhere;
        fState.result = Result::kKept;
        break;
    case kFieldInstruction:
        fState.destination = Destination::kFieldInstruction;
        fInstruction.clear();
        break;
    default:
        if (fState.result == Result::kSkipped) return SkipGroup();
        fState.destination = Destination::kText;
        if (fState.result == Result::kLink) {
            EndLink();
            fState.link = int32_t(fLinks.size()) - 1;
        }
        fState.result = Result::kKept;
    }
}

void xVergoRTFReader::EndInstruction() {
    if (fState.isDeleted) return;
    const Instruction instruction = ReadInstruction(fInstruction);
    const std::u16string_view argument = instruction.argument;
    if (instruction.word == u"hyperlink") {
        const bool isWithin =
            fInstruction.find(u"\\l") < fInstruction.find(u'"'); // the name of a place in the document
        if (!instruction.isQuoted || argument.empty() || isWithin) return;
        fLinks.emplace_back(argument);
        fState.result = Result::kLink;
        return;
    }
    const bool isCount = instruction.word == u"numpages";
    if (isCount || instruction.word == u"page") {
        EndLink();
        const auto style = uint32_t(GetNumbering(argument, fState.numbering));
        InsertObject(MakePageNumber(isCount ? style | kPageCountFlag : style), fInstructionProperties);
    } else if (const uint16_t format = instruction.word == u"time" ? GetDateAndTimeFormat(argument) : 0) {
        VDate today;
        VHour now;
        today.FromToday();
        now.FromNow();
        EndLink();
        InsertObject(MakeDateTime(today, now, format), fInstructionProperties);
    } else {
        return;
    }
    fState.result = Result::kSkipped;
}

// ---- Objects ----

void xVergoRTFReader::InsertObject(xVergoComputedObject inObject, const xVergoProperties& inProperties) {
    std::u16string block;
    inObject.showsLabel = fSettings.showsReferences;
    inObject.AppendTo(block);
    const xVergoProperties properties = Properties();
    Properties().CopyCharacter(inProperties);
    Text().AppendObject(block);
    Properties().CopyCharacter(properties);
}

void xVergoRTFReader::EndLink() {
    if (fLinkText.empty()) return;
    xVergoHyperlink link;
    link.SetKind(xVergoHyperlink::kURL);
    link.SetTarget(VText(std::u16string_view(fLinks[size_t(fState.link)])));
    link.SetLabel(VText(std::u16string_view(fLinkText)));
    fLinkText.clear();
    InsertObject(MakeHyperlink(link), fLinkProperties);
}
