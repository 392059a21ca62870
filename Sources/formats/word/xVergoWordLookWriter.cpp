/*
 * Turns the marked properties of characters and paragraphs into byte strings of changes, each a
 * 16-bit sprm with its value behind it. WriteSimpleLooks handles in one loop whatever
 * kWordPropertyTable maps directly. The two Build functions then add what needs several sprms, a
 * conversion or a fixed order. Colours that the palette lacks are written in palette form first
 * and exactly after that, so a reader that knows both ends with the exact one.
 */
#include "formats/word/xVergoWordLookWriter.h"

#include "formats/word/xVergoWordBytes.h"
#include "formats/word/xVergoWordFormat.h"

#include <algorithm>

using Which = xVergoPropertiesStates;

// Takes marked properties from inFirst up to but not including inEnd. Lengths are clamped to 16
// signed bits, so at 20 twips a point anything above 1638 points is cut to 32767 twips. Other
// values go out as a single byte.
static void WriteSimpleLooks(xVergoWordBytes& ioData, const xVergoProperties& inProperties, const Which& inWhich,
                             int32_t inFirst, int32_t inEnd) {
    for (const auto& [sprm, id, form] : kWordPropertyTable) {
        if (id < inFirst || id >= inEnd || !inWhich[id]) continue;
        const int32_t value = inProperties.GetProperty(id);
        ioData.Word(sprm);
        if (form == xVergoWordProperty::kTwips)
            ioData.Word(uint32_t(std::clamp(value * kTwips, INT16_MIN, INT16_MAX)));
        else
            ioData.Byte(uint32_t(value));
    }
}

// ---- Colours ----

// Word 97 knows those of its palette. Later versions and other programs go by the exact one behind it.
static bool IsWordColour(int32_t inColour) {
    const uint8_t number = FindWordColour(inColour);
    return number != 0 && GetWordColour(number) == uint32_t(inColour);
}

static uint32_t ToExactColour(int32_t inColour) {
    constexpr uint32_t automatic = 0xFF000000;
    return inColour == -1 ? automatic : uint32_t(inColour);
}

static void WriteExactShading(xVergoWordBytes& ioData, xVergoWordSprm inSprm, int32_t inColour) {
    ioData.Word(inSprm);
    // The size of what follows: two colours of four bytes and a pattern of two.
    ioData.Byte(10);
    ioData.Long(ToExactColour(-1));
    ioData.Long(ToExactColour(inColour));
    ioData.Word(0); // without a pattern
}

// ---- Characters ----

std::string BuildChpGrpprl(const xVergoProperties& inProperties, const Which& inWhich) {
    xVergoWordBytes data;
    const auto get = [&](int32_t id) { return inProperties.GetProperty(id); };
    WriteSimpleLooks(data, inProperties, inWhich, 0, kCharacterProperties);
    // A value of 2 writes capitals off, then small capitals on; 1 does the reverse, and 0 turns
    // both off.
    if (inWhich[PROP_CAPS]) {
        const bool areSmall = get(PROP_CAPS) == 2;
        data.Word(areSmall ? kSprmCaps : kSprmSmallCaps); // first, since others take one that is off for both
        data.Byte(0);
        data.Word(areSmall ? kSprmSmallCaps : kSprmCaps);
        data.Byte(get(PROP_CAPS) != 0);
    }
    if (inWhich[PROP_UNDERLINE]) {
        data.Word(kSprmUnderline);
        data.Byte(uint32_t(get(PROP_UNDERLINE)));
    }
    for (const auto& [id, sprm] : {std::pair(PROP_BOLD, kSprmComplexBold), {PROP_ITALIC, kSprmComplexItalic}}) {
        if (!inWhich[id]) continue;
        data.Word(sprm);
        data.Byte(uint32_t(get(id)));
    }
    // Our fonts count from 1 and Word's from 0. Each kind of script has its own font in Word, so
    // the same one is set for all four.
    if (inWhich[PROP_FONT])
        for (const xVergoWordSprm script : {kSprmFont, kSprmFarEastFont, kSprmOtherFont, kSprmComplexFont}) {
            data.Word(script);
            data.Word(uint32_t(get(PROP_FONT) - 1));
        }
    // Word counts sizes in half points, so 12 is written as 24.
    if (inWhich[PROP_SIZE])
        for (const xVergoWordSprm script : {kSprmSize, kSprmComplexSize}) {
            data.Word(script);
            data.Word(uint32_t(2 * get(PROP_SIZE)));
        }
    if (inWhich[PROP_TEXT_COLOR]) {
        const int32_t colour = get(PROP_TEXT_COLOR);
        data.Word(kSprmColour);
        data.Byte(FindWordColour(colour));
        if (!IsWordColour(colour)) {
            data.Word(kSprmExactColour);
            data.Long(ToExactColour(colour));
        }
    }
    // A highlight can only have a palette colour. For others it is set to 0 and the exact colour
    // goes into the shading of the characters instead.
    if (inWhich[PROP_BACK_COLOR]) {
        const int32_t colour = get(PROP_BACK_COLOR);
        const bool isHighlight = IsWordColour(colour);
        data.Word(kSprmHighlight);
        data.Byte(isHighlight ? FindWordColour(colour) : 0);
        if (!isHighlight) WriteExactShading(data, kSprmExactCharacterShading, colour);
    }
    return data.Take();
}

// ---- Paragraphs ----

static uint32_t BuildBrc(const xVergoWordBorder& inBorder, int32_t inColour, uint32_t inSpacing) {
    // One byte each, from the lowest: width, type, colour, spacing. Width 8, type 1, colour 2 and
    // spacing 4 give 0x04020108.
    return inBorder.width | uint32_t(inBorder.type) << 8 | uint32_t(FindWordColour(inColour)) << 16 | inSpacing << 24;
}

// The sides share colour, style and spacing, so all of them are written together. One that is off
// still gets a 0, which undoes a border that the style may bring.
static void WriteWordBorders(xVergoWordBytes& ioData, const xVergoProperties& inProperties) {
    const auto get = [&](int32_t id) { return inProperties.GetProperty(id); };
    const bool top = get(PROP_BORDER_TOP) || get(PROP_BORDER_EACH_TOP);
    const bool bottom = get(PROP_BORDER_BOTTOM) || get(PROP_BORDER_EACH_BOTTOM);
    const struct {
        xVergoWordSprm sprm, exact;
        bool isOn;
    } sides[] = {
        {kSprmBetweenBorder, kSprmExactBetweenBorder, top || bottom}, // Word puts like paragraphs into one frame
        {kSprmTopBorder, kSprmExactTopBorder, top},
        {kSprmBottomBorder, kSprmExactBottomBorder, bottom},
        {kSprmLeftBorder, kSprmExactLeftBorder, get(PROP_BORDER_LEFT) != 0},
        {kSprmRightBorder, kSprmExactRightBorder, get(PROP_BORDER_RIGHT) != 0},
    };
    // A negative style becomes a huge size_t and so falls back to the first border, like one past
    // the end of the table.
    const auto style = size_t(get(PROP_BORDER_STYLE));
    const xVergoWordBorder& border = kWordBorders[style < std::size(kWordBorders) ? style : 0];
    const int32_t colour = get(PROP_BORDER_COLOR);
    constexpr int32_t widestSpacing = 31;
    const auto spacing = uint32_t(std::min(get(PROP_BORDER_SPACING), widestSpacing));
    for (const auto& [sprm, exact, isOn] : sides) {
        ioData.Word(sprm);
        ioData.Long(isOn ? BuildBrc(border, colour, spacing) : 0);
        if (!isOn || IsWordColour(colour)) continue;
        ioData.Word(exact);
        // Four bytes of colour, one of width, one of type and two of spacing.
        ioData.Byte(8);
        ioData.Long(ToExactColour(colour));
        ioData.Byte(border.width);
        ioData.Byte(border.type);
        ioData.Word(spacing);
    }
}

struct WordTab {
    int32_t position;   // in twips
    uint8_t descriptor; // kind and leader
};

// The kind takes the low three bits and the leader those from bit 3 on. Our kind 3 with '_' gives
// 2 | 3 << 3, which is 26. An unknown kind becomes 0.
static WordTab ToWordTab(const xVergoTab& inTab) {
    static constexpr uint8_t kKinds[] = {0, 0, 1, 2, 3, 4}; // by ours
    const uint8_t leader = inTab.leader == '-' ? 2 : inTab.leader == '_' ? 3 : inTab.leader ? 1 : 0;
    const uint8_t kind = inTab.kind < std::size(kKinds) ? kKinds[inTab.kind] : 0;
    return {inTab.position * kTwips, uint8_t(kind | leader << 3)};
}

// The stops that the style has and this paragraph has not, then its own.
static void WriteWordTabs(xVergoWordBytes& ioData, const xVergoFormat& inFormat, const xVergoTabs& inOldTabs) {
    constexpr size_t mostStops = 64, mostBytes = 254;
    std::vector<WordTab> added;
    for (const xVergoTab& tab : inFormat.tabs.GetTabs()) {
        added.push_back(ToWordTab(tab));
        // A bar gets an ordinary stop just behind it, since in Word a bar only draws a line and
        // does not stop the text.
        if (tab.kind == xVergoTab::kBar) added.push_back({added.back().position + kBehindWordBar, 0});
    }
    // The stops added for bars may lie behind the next tab, so sorting is needed. It also comes
    // before the cut, which thus drops the rightmost stops.
    std::ranges::stable_sort(added, {}, &WordTab::position);
    if (added.size() > mostStops) added.resize(mostStops);
    std::vector<int32_t> removed;
    // Not a real tab: the number from GetTabsOfCell travels as a removed place, offset by
    // kWordRowMark. Standing first, it outlasts the cut below.
    if (const int32_t ofCell = inFormat.tabs.GetTabsOfCell()) removed.push_back(kWordRowMark + ofCell);
    for (const xVergoTab& tab : inOldTabs.GetTabs())
        if (!inFormat.tabs.FindTabAtPosition(tab.position)) removed.push_back(tab.position * kTwips);
    // The size is a single byte, and each removed stop takes two bytes, each added one three. With
    // 64 added, (254 - 2 - 192) / 2 leaves room for 30 removed. The limit on added stops keeps
    // this subtraction from going below zero.
    removed.resize(std::min(removed.size(), (mostBytes - 2 - 3 * added.size()) / 2));

    const auto putPlace = [&](int32_t twips) { ioData.Word(uint32_t(std::clamp(twips, INT16_MIN, INT16_MAX))); };
    ioData.Word(kSprmStyleTabs);
    ioData.Byte(uint32_t(2 + 2 * removed.size() + 3 * added.size()));
    ioData.Byte(uint32_t(removed.size()));
    for (const int32_t position : removed) putPlace(position);
    ioData.Byte(uint32_t(added.size()));
    for (const WordTab& tab : added) putPlace(tab.position);
    for (const WordTab& tab : added) ioData.Byte(tab.descriptor);
}

std::string BuildPapGrpprl(const xVergoFormat& inFormat, const Which& inWhich, const xVergoTabs& inOldTabs) {
    xVergoWordBytes data;
    const xVergoProperties& properties = inFormat.properties;
    WriteSimpleLooks(data, properties, inWhich, kFirstParagraphProperty, kEndOfParagraphProperties);
    // Old tabs alone are reason enough, since they must be removed even if the paragraph has none.
    if (inFormat.tabs.GetCount() > 0 || inOldTabs.GetCount() > 0) WriteWordTabs(data, inFormat, inOldTabs);
    if (inWhich[PROP_LINE_SPACING]) {
        data.Word(kSprmLineSpacing);
        data.Word(uint32_t(properties.GetProperty(PROP_LINE_SPACING) * kWordTenthOfLine));
        data.Word(1); // counted in lines
    }
    bool changesBorders = false;
    // Relies on the order of the ids: any marked one from PROP_BORDER_COLOR to the end of the
    // paragraph properties has all borders written.
    for (int32_t id = PROP_BORDER_COLOR; id < kEndOfParagraphProperties; id++) changesBorders |= inWhich[id];
    if (changesBorders) WriteWordBorders(data, properties);
    if (inWhich[PROP_PARA_BACK_COLOR]) {
        constexpr uint32_t solid = 0x0500;
        const int32_t colour = properties.GetProperty(PROP_PARA_BACK_COLOR);
        const uint8_t number = FindWordColour(colour);
        data.Word(kSprmShading);
        data.Word(number ? solid + number : 0);
        if (!IsWordColour(colour)) WriteExactShading(data, kSprmExactShading, colour);
    }
    return data.Take();
}
