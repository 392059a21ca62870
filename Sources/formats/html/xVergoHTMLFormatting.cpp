// What elements and their attributes say of the look of text.
#include "Platform/text/Unicode.h"
#include "formats/html/xVergoHTMLColours.h"
#include "formats/html/xVergoImportHTML.h"
#include "formats/xVergoReadableColour.h"
#include "text/xVergoFontTable.h"

#include <algorithm>
#include <cstdio>

using enum xVergoHTMLMeaning;

// A missing attribute is read as an empty text, so the two can't be told apart from the result.
std::optional<int32_t> xVergoImportHTML::GetNumber(std::string_view inAttribute) const {
    return ToHTMLNumber(fScanner.GetAttributeValue(inAttribute).value_or(u""));
}

// Browsers write it as rgb(0, 51, 102) when they save a page. Behind a name, a picture or "!important" may follow.
static std::optional<int32_t> FindShade(std::u16string_view inStyle) {
    // The last declaration that can be read wins. One that can't be read leaves an earlier colour
    // in place.
    std::optional<int32_t> shade;
    while (!inStyle.empty()) {
        // Each call takes a declaration off the front of the style, which is what ends this loop.
        const auto [name, value] = TakeHTMLDeclaration(inStyle);
        if (!EqualsHTMLName(name, "background") && !EqualsHTMLName(name, "background-color")) continue;
        uint8_t red = 0, green = 0, blue = 0;
        // The blanks in the pattern match any number of spaces, also none. All three numbers must
        // be there. Red goes into the lowest byte, the order that FindNamedColor gives: rgb(0, 51,
        // 102) becomes 0x663300. Otherwise the value is cut at its first space or "!", so "white
        // url(x.png)" is looked up as "white".
        if (std::sscanf(platform::ToUTF8(value).c_str(), "rgb(%hhu ,%hhu ,%hhu", &red, &green, &blue) == 3)
            shade = red | green << 8 | blue << 16;
        else if (const auto colour = FindNamedColor(value.substr(0, value.find_first_of(u" !"))))
            shade = colour;
    }
    return shade;
}

// ---- By element ----

void xVergoImportHTML::SetProperties(OpenElement& ioOpen) {
    // What the table says of the element is set first and its attributes come after it, so that an
    // attribute can replace a default.
    const xVergoHTMLElement& element = *ioOpen.element;
    ioOpen.shade = FindShade(fScanner.GetAttributeValue("style").value_or(u""));
    if (element.property >= 0) ioOpen.Set(element.property, element.value);
    if (element.size) ioOpen.Set(PROP_SIZE, GetHTMLFontSize(element.size));
    if (element.isFixed) ioOpen.Set(PROP_FONT, fSettings.fixedFont);
    switch (element.meaning) {
    case kFont: return ParseFontTag(ioOpen);
    // A link without a target empties this, so that of an earlier link isn't taken over.
    case kLink: fTarget = fScanner.GetAttributeValue("href").value_or(u""); return;
    case kSpan: return ParseBackground(ioOpen, PROP_BACK_COLOR);
    case kParagraph:
    case kHeading: ParseBackground(ioOpen, PROP_PARA_BACK_COLOR); [[fallthrough]];
    case kBlock: return ParseAlignment(ioOpen);
    case kQuote: return SetIndents(ioOpen, fSettings.indent, fSettings.indent);
    case kPreformatted: fIsPreformattedStart = true; return;
    case kWholePage: return SetBody(ioOpen);
    case kList: return ParseList(ioOpen);
    case kItem: ParseBackground(ioOpen, PROP_PARA_BACK_COLOR); return ParseListItem(ioOpen);
    // The value is 1 for "dd" and 0 for "dt", so a description moves in by one indent and its term
    // adds none.
    case kTerm: return SetIndents(ioOpen, element.value * fSettings.indent, 0);
    case kTable: return SetTable(ioOpen);
    case kCell:
        // Centred unless the attributes say otherwise, which is why this stands before
        // ParseAlignment. Outside a table that was recognised, rows and cells set no alignment and
        // take just their colour.
        if (fTable && element.name == "th") ioOpen.Set(PROP_ALIGNMENT, 1);
        [[fallthrough]];
    case kRow:
        if (fTable) ParseAlignment(ioOpen);
        return ParseColor(ioOpen, PROP_BACK_COLOR, "bgcolor");
    default: return;
    }
}

void xVergoImportHTML::ParseAlignment(OpenElement& ioOpen) {
    // The position of a name is the value of the property, so the order is fixed: "center" is 1,
    // as in the table of elements. An unknown or missing name sets nothing.
    static constexpr std::string_view kNames[] = {"left", "center", "right", "justify"};
    const std::u16string name = fScanner.GetAttributeValue("align").value_or(u"");
    for (size_t i = 0; i < std::size(kNames); i++)
        if (EqualsHTMLName(name, kNames[i])) ioOpen.Set(PROP_ALIGNMENT, int32_t(i));
}

void xVergoImportHTML::ParseColor(OpenElement& ioOpen, int32_t inID, std::string_view inAttribute) {
    if (const auto colour = FindNamedColor(fScanner.GetAttributeValue(inAttribute).value_or(u"")))
        ioOpen.Set(inID, *colour);
}

// Pages have it as a style where there is no attribute for it.
void xVergoImportHTML::ParseBackground(OpenElement& ioOpen, int32_t inID) {
    // Stricter than FindShade: the whole value has to be a name or digits, and only "background"
    // counts, not "background-color".
    const std::u16string style = fScanner.GetAttributeValue("style").value_or(u"");
    std::optional<int32_t> shade, text;
    for (std::u16string_view rest = style; !rest.empty();) {
        const auto [name, value] = TakeHTMLDeclaration(rest);
        const auto colour = FindNamedColor(value);
        if (colour && EqualsHTMLName(name, "background")) shade = colour;
        if (colour && EqualsHTMLName(name, "color")) text = colour;
    }
    if (shade) {
        // This comes before the next line because both may concern the same property. For a span
        // the new colour then replaces the -1; for a paragraph the character background stays off
        // and the paragraph's own is set.
        ioOpen.Set(PROP_BACK_COLOR, -1); // a paragraph's covers that of its cell
        ioOpen.Set(inID, *shade);
    }
    // What the text would stand on if this style brings no background. It is looked up for spans
    // outside shaded cells; in other cases it is -1, and then a text colour counts only together
    // with a background in the same style.
    const int32_t behind = inID == PROP_BACK_COLOR && !IsCellShaded() ? GetShade(fProperties) : -1;
    if (text && (shade || (behind != -1 && !IsHidden(*text, behind)))) // it is chosen for that
        ioOpen.Set(PROP_TEXT_COLOR, *text);
}

void xVergoImportHTML::ParseFontTag(OpenElement& ioOpen) {
    ParseFontSize(ioOpen);
    ParseFontFace(ioOpen, "face");
    ParseColor(ioOpen, PROP_TEXT_COLOR, "color");
}

void xVergoImportHTML::ParseFontSize(OpenElement& ioOpen) {
    // A sign makes the size relative to that of the text around it. At 12 points, which is size 3,
    // "+1" gives size 4 and so 14 points. Without a sign the start is 0, and "5" is simply size 5,
    // 24 points. Sums below 1 or above 7 end at the nearest size.
    const std::u16string size = fScanner.GetAttributeValue("size").value_or(u"");
    const auto number = ToHTMLNumber(size);
    if (!number) return;
    const bool isRelative = size.find_first_of(u"+-") != size.npos;
    const int32_t current = isRelative ? GetHTMLSizeOf(fProperties.GetProperty(PROP_SIZE)) : 0;
    ioOpen.Set(PROP_SIZE, GetHTMLFontSize(current + *number));
}

// The first of the families that are named.
void xVergoImportHTML::ParseFontFace(OpenElement& ioOpen, std::string_view inAttribute) {
    // Limits for what a page can bring in: with this many fonts, or with a longer name, the text
    // keeps the font it has.
    constexpr int32_t mostFonts = 1000;
    constexpr size_t longestName = 255;
    const std::u16string families = fScanner.GetAttributeValue(inAttribute).value_or(u"");
    std::u16string_view name = std::u16string_view(families).substr(0, families.find(u','));
    constexpr std::u16string_view around = u" \t\r\n\"'";
    // Quotes and spaces go from both ends, so "'Some Face', serif" gives Some Face. If nothing
    // else is there, the minimum keeps the removal within the text, and the name ends up empty.
    name.remove_prefix(std::min(name.find_first_not_of(around), name.size()));
    name = name.substr(0, name.find_last_not_of(around) + 1);
    if (name.empty() || name.size() > longestName || fFonts.CountFonts() >= mostFonts) return;
    ioOpen.Set(PROP_FONT, fFonts.GetFontNumber(oldpack::VText(name)));
}

// Light text on a dark page stays readable on white paper.
void xVergoImportHTML::SetBody(OpenElement& ioOpen) {
    constexpr int32_t white = 0xFFFFFF;
    ParseFontFace(ioOpen, "basefont");
    const auto text = FindNamedColor(fScanner.GetAttributeValue("text").value_or(u""));
    const auto page = FindNamedColor(fScanner.GetAttributeValue("bgcolor").value_or(u""));
    // A background is used only along with a text colour, so a page that names just the background
    // changes nothing here.
    if (!text) return;
    ioOpen.Set(PROP_TEXT_COLOR, *text);
    if (page && *page != white) ioOpen.Set(PROP_BACK_COLOR, *page);
}

void xVergoImportHTML::SetTable(OpenElement& ioOpen) {
    // The characters start afresh from the base, so bold or a large font around a table doesn't
    // reach into its cells.
    for (const int32_t id : {PROP_BOLD, PROP_ITALIC, PROP_UNDERLINE, PROP_STRIKE, PROP_VERTICAL, PROP_SIZE, PROP_FONT})
        ioOpen.Set(id, fBase.GetProperty(id));
    ioOpen.Set(PROP_ALIGNMENT, 0); // it may stand in the middle, its cells don't
    ParseColor(ioOpen, PROP_BACK_COLOR, "bgcolor");
    // A table is laid out as one only at the start of a line: there is no text yet or a break is
    // due, and no bullet or number waits to be written. Otherwise fTable stays as it was.
    const bool beginsLine = (!fLineHasText || fBreak != Break::kNone) && !fBullet && fNumber.empty();
    if (!beginsLine) return;
    const int32_t left = fProperties.GetProperty(PROP_LEFT_INDENT), right = fProperties.GetProperty(PROP_RIGHT_INDENT);
    // The width it may fill is what the present indents leave.
    fTable = xVergoHTMLTable::Find(fScanner, left, fSettings.textWidth - left - right);
}

// However deep they are, some room is left for the text.
void xVergoImportHTML::SetIndents(OpenElement& ioOpen, int32_t inLeft, int32_t inRight) {
    const auto add = [&](int32_t id, int32_t indent) {
        // Each side stops at a third of the width, so at least a third remains between them. With
        // a width of 450 and steps of 40 the left indent goes 40, 80, 120 and then stays at 150.
        // An indent of 0 sets nothing.
        if (indent) ioOpen.Set(id, std::min(fProperties.GetProperty(id) + indent, fSettings.textWidth / 3));
    };
    add(PROP_LEFT_INDENT, inLeft);
    add(PROP_RIGHT_INDENT, inRight);
}

void xVergoImportHTML::ParseList(OpenElement& ioList) {
    // The default from the table of elements, which has to be there before the attributes replace
    // it.
    ioList.listType = ioList.element->value;
    ParseListAttributes(ioList);
    SetIndents(ioList, fSettings.indent, 0);
}

void xVergoImportHTML::ParseListAttributes(OpenElement& ioList) const {
    // Compared with case, because "a" and "A" are different types.
    static constexpr struct {
        std::u16string_view name;
        xVergoHTMLListType type;
    } kTypes[] = {{u"1", kNumbers}, {u"a", kLetters}, {u"A", kCapitals}, {u"i", kRoman}, {u"I", kRomanCapitals}};
    // In the order of the enum from kDiscs on, since the index is added to it: "circle" is 1 + 2,
    // kCircles.
    static constexpr std::string_view kBullets[] = {"disc", "square", "circle"};
    const std::u16string name = fScanner.GetAttributeValue("type").value_or(u"");
    for (const auto& type : kTypes)
        if (type.name == name) ioList.listType = type.type;
    for (size_t i = 0; i < std::size(kBullets); i++)
        if (EqualsHTMLName(name, kBullets[i])) ioList.listType = int32_t(kDiscs + i);
    // If both are given, "value" wins, being read last.
    for (const std::string_view attribute : {"start", "value"})
        if (const auto number = GetNumber(attribute)) ioList.nextNumber = *number;
}

// ---- Rules ----

// An empty line with a border below, and one without.
void xVergoImportHTML::ParseRule() {
    fIsCellStart = false;
    // Breaks that are due are written before the format changes below, so they don't take on the
    // look of the rule.
    RequestParagraphBreak(Break::kLine);
    WriteBreaks();
    xVergoProperties properties = fBase;
    for (const int32_t id : {PROP_LEFT_INDENT, PROP_RIGHT_INDENT})
        properties.SetProperty(id, fProperties.GetProperty(id));
    properties.SetProperty(PROP_SIZE, 3);
    // Copied before width and border are set, so the second line has the indents of the text and
    // no border.
    const xVergoProperties plain = properties;

    if (const auto number = GetNumber("width")) {
        const int32_t left = properties.GetProperty(PROP_LEFT_INDENT),
                      right = properties.GetProperty(PROP_RIGHT_INDENT);
        const int32_t room = fSettings.textWidth - left - right;
        const bool isPart = fScanner.GetAttributeValue("width")->find(u'%') != std::u16string::npos;
        // The product is made in 64 bits, as a large percentage could overflow 32. The length is
        // then held between 1 and the room, which must itself be at least 1 for the clamp. In a
        // room of 400, "50%" gives 200 and leaves a rest of 200.
        const int32_t rest = room - std::clamp(isPart ? int32_t(int64_t(*number) * room / 100) : *number, 1, room);
        const std::u16string place = fScanner.GetAttributeValue("align").value_or(u"");
        const int32_t before = EqualsHTMLName(place, "right") ? rest : EqualsHTMLName(place, "center") ? rest / 2 : 0;
        properties.SetProperty(PROP_LEFT_INDENT, left + before);
        // The right side gets what the left didn't, so an odd rest loses nothing: 201 in the
        // middle is split into 100 and 101.
        properties.SetProperty(PROP_RIGHT_INDENT, right + rest - before);
    }
    constexpr int32_t gray = 0x999999, grooved = 6;
    const auto size = GetNumber("size");
    properties.SetProperty(PROP_BORDER_COLOR,
                           FindNamedColor(fScanner.GetAttributeValue("color").value_or(u"")).value_or(gray));
    // Sizes 1, 2 and from 3 on give the styles 0, 1 and 2; without a size it is the grooved one.
    properties.SetProperty(PROP_BORDER_STYLE, size ? std::clamp(*size - 1, 0, 2) : grooved);
    properties.SetProperty(PROP_BORDER_BOTTOM, 1);
    for (const xVergoProperties& line : {properties, plain}) {
        fText.format = {line, {}};
        fText.EndParagraph();
    }
    fHasLines = true;
}
