/*
 * Translates between the instructions of fields and the objects that show page numbers, dates and
 * links. An instruction is first split into its word and argument, and the argument is then
 * searched for names of numberings or for date and time pictures. The same functions make the
 * pictures for writing and for reading, so a change to one of them affects both directions. For
 * fields without a result, the visible text is cut out of the instruction itself, as a view that
 * lives no longer than the caller's string.
 */
#include "formats/xVergoFields.h"

#include "Platform/desktop/Settings.h"
#include "Platform/text/FontFaces.h"
#include "core/VScalars.h"
#include "formats/xVergoCharset.h"
#include "system/VSystem.h"

#include <algorithm>
#include <cstdlib>
#include <unicode/uchar.h>

using namespace oldpack;

// ---- Formats ----

std::u16string MakePageNumberInstruction(uint32_t inFormat) {
    // The low four bits are the style, and one beyond the table writes no switch. Style 3 with the
    // flag for the page count gives " NUMPAGES \* roman ".
    const uint32_t style = inFormat & 15;
    std::u16string instruction = inFormat & kPageCountFlag ? u" NUMPAGES " : u" PAGE ";
    if (style < std::size(kFieldNumberings)) (instruction += u"\\* ").append(kFieldNumberings[style]) += u' ';
    return instruction;
}

static std::u16string GetShortDatePicture(std::u16string_view inYear) {
    static constexpr std::string_view kOrders[] = {"MdY", "dMY", "YMd", "MYd", "dYM", "YdM"};
    // An order outside the table falls back to day, month, year; the cast makes negative ones
    // large, so the same test catches them.
    const auto order = size_t(gSystem->GetDateOrder());
    std::u16string picture;
    for (const char part : kOrders[order < std::size(kOrders) ? order : 1]) {
        if (!picture.empty()) picture += gSystem->GetDateSeparator();
        picture += part == 'Y' ? inYear : part == 'M' ? u"MM" : u"dd";
    }
    return picture;
}

static std::u16string GetLongDatePicture(const std::u16string& inFields) {
    std::u16string picture;
    bool isText = false;
    // Letters outside quotes are changed to those that fields use: "EEEE d MMMM y" becomes "dddd d
    // MMMM yyyy". What stands in quotes is copied along with them.
    for (const char16_t c : platform::DatePatternOf(inFields)) {
        if (c == '\'') isText = !isText;
        if (!isText && c == 'y')
            picture += u"yyyy";
        else
            picture += isText ? c : c == 'E' || c == 'c' ? u'd' : c == 'L' ? u'M' : c;
    }
    return picture;
}

std::u16string GetFieldDatePicture(int16_t inFormat) {
    switch (inFormat) {
    // Both formats have one picture, which GetFieldDateFormat reads back as 7.
    case 1:
    case 7: return GetShortDatePicture(u"yyyy");
    case 2: return GetLongDatePicture(u"yMMMMEEEd");
    case 3: return GetLongDatePicture(u"yMMMMEEEEd");
    case 4: return GetShortDatePicture(u"yy");
    case 5: return GetLongDatePicture(u"yMMMMd");
    case 6: return GetLongDatePicture(u"yMMMd");
    default: return {};
    }
}

std::u16string GetFieldTimePicture(int16_t inFormat) {
    constexpr int16_t hoursAndMinutes = 3, withSeconds = 3, last = 5;
    static constexpr std::u16string_view kPictures[last + 1] = {u"", u"HH:mm:ss", u"HH:mm", u"", u"", u"h:mm am/pm"};
    if (inFormat < 0 || inFormat > last) return {};
    if (inFormat < hoursAndMinutes || inFormat == last) return std::u16string(kPictures[inFormat]);

    // The words are those of a time that is written out.
    VStr<255> text;
    // The three numbers differ, so that each can be found and replaced by its letter. If the
    // system writes "1 h 2 min 3 s", the steps below lead to "H 'h' m 'min' s 's'", where the last
    // quote is added at the end.
    text.FromHourSeconds(1 * 3600 + 2 * 60 + 3, inFormat);
    std::u16string picture = text.CreateCFString();
    const auto replace = [&](std::u16string_view number, std::u16string_view part) {
        if (const size_t at = picture.find(number); at != picture.npos) picture.replace(at, number.size(), part);
    };
    replace(u"1 ", u"H '");
    replace(u" 2 ", u"' m '");
    if (inFormat == withSeconds) replace(u" 3 ", u"' s '");
    return picture + u'\'';
}

static std::u16string ToLower(std::u16string_view inText) {
    std::u16string text(inText);
    // Only the letters A to Z change, which is enough for the words and pictures compared here.
    for (char16_t& c : text)
        if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
    return text;
}

static bool Holds(std::u16string_view inText, std::u16string_view inPart) { // in any case
    return ToLower(inText).find(ToLower(inPart)) != std::u16string::npos;
}

static int32_t GetNumbering(std::u16string_view inArgument, int32_t inDefault) {
    if (Holds(inArgument, kFieldNumberings[0])) return 0;
    // Here case matters, since "roman" and "ROMAN" are two styles. Arabic has but one form and is
    // found in any case.
    for (size_t style = 1; style < std::size(kFieldNumberings); style++)
        if (inArgument.find(kFieldNumberings[style]) != inArgument.npos) return int32_t(style);
    return inDefault;
}

uint16_t GetFieldDateFormat(std::u16string_view inArgument) {
    // Longer pictures stand before those they contain: "dd/MM/yy" is also found in "dd/MM/yyyy",
    // and "ddd d MMMM yyyy" in the one with "dddd". The user's own pictures are followed by fixed
    // ones for files from elsewhere.
    const std::pair<std::u16string, uint16_t> dates[] = {
        {GetFieldDatePicture(7), 7}, {GetFieldDatePicture(4), 4}, {u"dd/MM/yyyy", 7},          {u"dd/MM/yy", 4},
        {GetFieldDatePicture(3), 3}, {u"dddd d MMMM yyyy", 3},    {GetFieldDatePicture(2), 2}, {u"ddd d MMMM yyyy", 2},
        {GetFieldDatePicture(5), 5}, {u"d MMMM, yyyy", 5},        {GetFieldDatePicture(6), 6}, {u"d MMM, yyyy", 6}};
    // An empty picture would be found in any argument, so it must not take part.
    const auto* date = std::ranges::find_if(
        dates, [&](const auto& row) { return !row.first.empty() && Holds(inArgument, row.first); });
    uint16_t format = date == std::end(dates) ? 0 : date->second;
    // The time with seconds is tried first, since "HH:mm" is found in "HH:mm:ss" too.
    for (int16_t time = 1; time <= 5; time++) {
        const std::u16string picture = GetFieldTimePicture(time);
        if (picture.empty() || !Holds(inArgument, picture)) continue;
        // The date is in the low byte and the time in the high one: "dd/MM/yyyy HH:mm" gives 7 and
        // 2, thus 0x0207.
        format |= uint16_t(time << 8);
        break;
    }
    return format;
}

// ---- Instructions ----

static void SkipSpaces(std::u16string_view& ioText) {
    // When there are only spaces, the search gives npos, and the smaller size takes them all away.
    ioText.remove_prefix(std::min(ioText.find_first_not_of(u' '), ioText.size()));
}

// By the number that its font has for it, or Unicode. 0: there is none.
static char16_t ReadSymbol(std::u16string_view inText, std::u16string_view inFont) {
    SkipSpaces(inText);
    const std::string number = VText(inText).ToUTF8();
    // Base 0 accepts decimal numbers, hexadecimal ones after "0x" and octal ones after "0".
    // Without a number the result is 0, which the next line turns down.
    const auto code = uint32_t(std::strtoul(number.c_str(), nullptr, 0));
    if (code < ' ' || code > UINT16_MAX) return 0;
    // Codes of one byte are moved to where ReadSymbols expects those of symbol fonts.
    const auto character = char16_t(code > UINT8_MAX ? code : kFirstSymbolCode + code);
    if (platform::SymbolsOf(inFont)) return ReadSymbols({&character, 1}, inFont)[0];
    if (code > UINT8_MAX) return character;
    // For other fonts, a single byte is read by code page 1252, where 128 is the euro sign.
    static const xVergoCharset western(1252);
    std::u16string symbol;
    western.Append(std::string(1, char(code)), symbol);
    return symbol[0];
}

xVergoFieldInstruction ReadFieldInstruction(std::u16string_view inText) {
    xVergoFieldInstruction instruction;
    SkipSpaces(inText);
    const size_t end = std::min(inText.find_first_of(u" *@\\\""), inText.size());
    instruction.word = ToLower(inText.substr(0, end));
    // After an asterisk the argument keeps its spaces and runs to the next quote or the end: "PAGE
    // \* roman " gives " roman ". So those who use it search in it and don't compare it as a
    // whole.
    const size_t start = inText.find_first_of(u"\"*", end);
    if (start == inText.npos) return instruction;
    const std::u16string_view argument = inText.substr(start + 1);
    instruction.argument = argument.substr(0, argument.find(u'"'));
    // With "\l" before the quote, the argument names a place and no address, so the link stays
    // empty.
    const bool isWithin =
        inText.find(u"\\l") < start || instruction.argument.starts_with(u'#'); // a place in the document
    if (instruction.word == u"symbol") instruction.symbol = ReadSymbol(inText.substr(end), instruction.argument);
    if (instruction.word == u"hyperlink" && inText[start] == '"' && !isWithin) instruction.link = instruction.argument;
    return instruction;
}

// ---- What instructions show ----

static std::u16string_view TakeWord(std::u16string_view& ioText) { // or what stands in quotes
    SkipSpaces(ioText);
    const bool isQuoted = ioText.starts_with(u'"');
    const auto* end = std::find_if(ioText.begin() + isQuoted, ioText.end(),
                                   [=](char16_t c) { return isQuoted ? c == '"' : c <= ' '; });
    // A word in quotes includes both of them, and one whose closing quote is missing runs to the
    // end, since substr stops there. Others end at a space or any character below it, which marks
    // a field.
    const std::u16string_view word = ioText.substr(0, size_t(end - ioText.begin()) + isQuoted);
    ioText.remove_prefix(word.size());
    return word;
}

static void SkipSwitches(std::u16string_view& ioText) { // such as "\* MERGEFORMAT"
    for (SkipSpaces(ioText); ioText.starts_with(u"\\*"); SkipSpaces(ioText)) {
        ioText.remove_prefix(2);
        TakeWord(ioText);
    }
}

static std::u16string_view DropSpaces(std::u16string_view inText) { // around it
    SkipSpaces(inText);
    return inText.substr(0, inText.find_last_not_of(u' ') + 1);
}

// Characters over one another are words and what is added to them, which has codes that move it. Behind a reading aid,
// all are words, with their commas; else those with letters or digits, where there are any.
static std::u16string_view FindWords(std::u16string_view inParts) {
    if (inParts.starts_with(u"\\s")) {
        const size_t end = std::min({inParts.find(u"),"), inParts.find(u");"), inParts.size()});
        const std::u16string_view rest = inParts.substr(std::min(end + 2, inParts.size()));
        return rest.find(u'\\') == rest.npos ? DropSpaces(rest.substr(0, rest.rfind(u')'))) : std::u16string_view();
    }
    std::u16string_view words;
    size_t start = 0;
    for (size_t i = 0, depth = 0; i < inParts.size(); i++) {
        const char16_t c = inParts[i];
        const bool isLast = c == ')' && depth == 0;
        // The character behind a backslash is passed over, so that an escaped bracket or comma
        // neither nests nor separates.
        if (c == '\\') i++;
        if (c == '(') depth++;
        if (c == ')' && depth > 0) depth--;
        if (!isLast && (depth > 0 || (c != ',' && c != ';'))) continue;
        const std::u16string_view part = DropSpaces(inParts.substr(start, i - start));
        start = i + 1;
        const bool isPlain = part.find(u'\\') == part.npos;
        // In "○,1)" the circle is only kept in case nothing better follows, and "1" is returned.
        if (isPlain && std::ranges::any_of(part, [](char16_t letter) { return u_isalnum(letter); })) return part;
        if (isPlain && words.empty()) words = part;
        if (isLast) break;
    }
    return words;
}

std::u16string_view FindShownPart(std::u16string_view inInstruction) {
    const std::u16string word = ToLower(TakeWord(inInstruction));
    if (word == u"eq") {
        SkipSwitches(inInstruction);
        const bool isOver = inInstruction.starts_with(u"\\o") || inInstruction.starts_with(u"\\O");
        const size_t start = inInstruction.find(u'(');
        return isOver && start != inInstruction.npos ? FindWords(inInstruction.substr(start + 1))
                                                     : std::u16string_view();
    }
    if (word != u"macrobutton" && word != u"gotobutton") return {};
    TakeWord(inInstruction); // the macro, or the place
    SkipSwitches(inInstruction);
    // Switches at the end are cut off from behind, one by one, so "Click here \* MERGEFORMAT"
    // leaves "Click here". Text behind a switch ends this, as the switch then stands within what
    // is shown.
    for (size_t end; (end = inInstruction.rfind(u"\\*")) != inInstruction.npos;) {
        std::u16string_view behind = inInstruction.substr(end);
        SkipSwitches(behind);
        if (!behind.empty()) break;
        inInstruction = inInstruction.substr(0, end);
    }
    return DropSpaces(inInstruction);
}

std::u16string xVergoFormField::GetText(std::u16string_view inWord) const {
    const int32_t choice = chosen == kNotChosen ? standard : chosen;
    if (inWord == u"formcheckbox") return choice ? u"☑" : u"☐";
    // The choice comes from a file, so a negative one or one beyond the entries gives an empty
    // text.
    const bool isEntry = inWord == u"formdropdown" && choice >= 0 && size_t(choice) < entries.size();
    return isEntry ? entries[size_t(choice)] : std::u16string();
}

// ---- Objects ----

std::optional<xVergoComputedObject> MakeFieldObject(const xVergoFieldInstruction& inField, int32_t inNumbering) {
    const bool isCount = inField.word == u"numpages" || inField.word == u"nbpages"; // in French
    if (isCount || inField.word == u"page") {
        // The style given by the caller counts only where the argument names none.
        const auto style = uint32_t(GetNumbering(inField.argument, inNumbering));
        return MakePageNumber(isCount ? style | kPageCountFlag : style);
    }
    const uint16_t format = inField.word == u"time" ? GetFieldDateFormat(inField.argument) : 0;
    return format ? std::optional(MakeFieldDate(format)) : std::nullopt;
}

xVergoComputedObject MakeFieldDate(uint16_t inFormat) {
    VDate today;
    VHour now;
    today.FromToday();
    now.FromNow();
    return MakeDateTime(today, now, inFormat);
}

xVergoComputedObject MakeFieldLink(std::u16string_view inAddress, std::u16string_view inLabel) {
    xVergoHyperlink link;
    link.SetKind(xVergoHyperlink::kURL);
    link.SetTarget(VText(inAddress));
    link.SetLabel(VText(inLabel));
    return MakeHyperlink(link);
}
