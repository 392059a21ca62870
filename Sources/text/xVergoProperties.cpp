/*
 * Describes the formatting properties in one table and keeps sets of their values in arrays that
 * run parallel to it. An id is turned into a slot, which picks both the row of the table and the
 * value in a set. SetProperty cuts a value to the width its row gives, while Reset takes the
 * initial values from the rows as they are. The block copies and comparisons rely on the slots of
 * characters standing before those of paragraphs.
 */
#include "text/xVergoProperties.h"

#include "text/xVergoResources.h"

#include <algorithm>

using Kind = xVergoPropertyKind;

constexpr int32_t kNone = -1; // a colour
constexpr xVergoRange kAny = {INT32_MIN, INT32_MAX}, kAnyColor = {kNone, 0xFFFFFF};
constexpr xVergoRange kLineSpacings = {kLeastLineSpacing, kMostLineSpacing};

// clang-format off
static constexpr xVergoPropertyType kTypes[] = {
    {PROP_BOLD,               Kind::kFlag,         1},
    {PROP_ITALIC,             Kind::kFlag,         1},
    {PROP_SHADOW,             Kind::kFlag,         1},
    {PROP_STRIKE,             Kind::kFlag,         1},
    {PROP_UNDERLINE,          Kind::kPhrase,       3, 0,        {0, 4}, {0, 4}, kUnderlineNames},
    {PROP_VERTICAL,           Kind::kFlag,         2, 0,        {0, 2}},
    {PROP_CAPS,               Kind::kFlag,         2, 0,        {0, 2}},
    {PROP_FONT,               Kind::kFont,       -16, 1,        {1, INT32_MAX}},
    {PROP_SIZE,               Kind::kNumber,       8, 12,       {1, 255}},
    {PROP_TEXT_COLOR,         Kind::kColor,       24, 0,        kAnyColor},
    {PROP_BACK_COLOR,         Kind::kColor,       24, kNone,    kAnyColor},
    {PROP_STRIKE_COLOR,       Kind::kColor,       24, kNone,    kAnyColor},
    {PROP_UNDERLINE_COLOR,    Kind::kColor,       24, kNone,    kAnyColor},
    {PROP_SHADOW_COLOR,       Kind::kColor,       24, 0x999999, kAnyColor},
    {PROP_HIGHLIGHT,          Kind::kUntold,       3, 0,        {0, 4}, {0, 3}},
    {PROP_STYLE_SHEET,        Kind::kStyleSheet, -16, 1,        kAny},
    {PROP_USER_VALUE,         Kind::kUntold,     -32, 0,        kAny,   kAny,   0, 106},
    {PROP_SPELL_MARK,         Kind::kUntold,       2, 0,        {0, 2}, {0, 2}, 0, 107},

    {PROP_ALIGNMENT,          Kind::kPhrase,       2, 0,        {0, 3}, {0, 3}, kAlignmentNames},
    {PROP_LINE_SPACING,       Kind::kTenths,      -8, 10,       kLineSpacings},
    {PROP_BULLET,             Kind::kBullet,      16, 0,        {0, INT32_MAX}, {0, 255}},
    {PROP_LEFT_INDENT,        Kind::kLength,     -16, 0,        kAny},
    {PROP_FIRST_INDENT,       Kind::kLength,     -16, 0,        kAny},
    {PROP_RIGHT_INDENT,       Kind::kLength,     -16, 0,        kAny},
    {PROP_PARA_BACK_COLOR,    Kind::kColor,       24, kNone,    kAnyColor},
    {PROP_BORDER_COLOR,       Kind::kColor,       24, 0,        kAnyColor},
    {PROP_BORDER_STYLE,       Kind::kNamed,        4, 0,        {0, 12}, {0, 11}, kBorderStyleNames},
    {PROP_BORDER_LEFT,        Kind::kFlag,         1},
    {PROP_BORDER_RIGHT,       Kind::kFlag,         1},
    {PROP_BORDER_EACH_TOP,    Kind::kFlag,         1},
    {PROP_BORDER_EACH_BOTTOM, Kind::kFlag,         1},
    {PROP_BORDER_SPACING,     Kind::kLength,       8, 7,        {0, 255}},
    {PROP_BORDER_TOP,         Kind::kFlag,         1},
    {PROP_BORDER_BOTTOM,      Kind::kFlag,         1},
};
// clang-format on

const xVergoPropertyType* FindPropertyType(int32_t inID) {
    // A row out of place stops the build: the first check counts the rows, the second wants each
    // at the slot of its own id. PROP_ALIGNMENT, id 32, belongs at 32 - 32 + 18 = 18.
    static_assert(std::size(kTypes) == xVergoProperties::kSlots);
    static_assert(std::ranges::all_of(
        kTypes, [](const xVergoPropertyType& type) { return &type == &kTypes[xVergoProperties::SlotOf(type.id)]; }));
    const int32_t slot = xVergoProperties::SlotOf(inID);
    return slot < 0 ? nullptr : &kTypes[slot];
}

// Keeps the low bits and drops the rest; it doesn't clamp to the ranges of the table. In the 8
// bits of PROP_SIZE, 300 becomes 44. Negative bits make the shift down a signed one, which
// restores the sign: in 16 bits, 40000 becomes -25536.
static int32_t Cut(const xVergoPropertyType& inType, int32_t inValue) {
    // Has to come before the shifts: in 24 bits they would turn -1 into 0xFFFFFF, and none would
    // be white.
    if (inValue == kNone && inType.initial == kNone) return inValue; // other colours are white then
    const int32_t unused = 32 - (inType.bits < 0 ? -inType.bits : inType.bits);
    const uint32_t shifted = uint32_t(inValue) << unused;
    return inType.bits < 0 ? int32_t(shifted) >> unused : int32_t(shifted >> unused);
}

void xVergoProperties::SetProperty(int32_t inID, int32_t inValue) {
    const int32_t slot = SlotOf(inID);
    if (slot >= 0) fValues[size_t(slot)] = Cut(kTypes[slot], inValue);
}

void xVergoProperties::Reset() {
    for (size_t i = 0; i < fValues.size(); i++) fValues[i] = kTypes[i].initial;
}

bool xVergoProperties::HasCharactersOf(const xVergoProperties& inOther) const {
    return std::equal(fValues.begin(), fValues.begin() + kCharacterProperties, inOther.fValues.begin());
}

void xVergoProperties::CopyCharacter(const xVergoProperties& inFrom) {
    std::copy_n(inFrom.fValues.begin(), kCharacterProperties, fValues.begin());
}

void xVergoProperties::CopyParagraph(const xVergoProperties& inFrom) {
    std::copy(inFrom.fValues.begin() + kCharacterProperties, inFrom.fValues.end(),
              fValues.begin() + kCharacterProperties);
}

// Ids 18 to 31 have no slot and read as 0 in both sets, so a state marked there makes no
// difference. The state of PROP_TAB lies beyond the loop and isn't looked at.
bool xVergoProperties::EqualsWhereDefined(const xVergoProperties& inOther,
                                          const xVergoPropertiesStates& inStates) const {
    for (int32_t id = 0; id < kEndOfParagraphProperties; id++)
        if (inStates[id] && GetProperty(id) != inOther.GetProperty(id)) return false;
    return true;
}

void xVergoProperties::ExchangeIndents() {
    const int32_t left = GetProperty(PROP_LEFT_INDENT);
    SetProperty(PROP_LEFT_INDENT, GetProperty(PROP_RIGHT_INDENT));
    SetProperty(PROP_RIGHT_INDENT, left);
}

// With a left indent of 20, a first indent of -10 and a left border of style 0 at spacing 7, the
// first line begins at 20 - 10 + 7 + 1 = 18, the others at 28. Mirrored, only the border asked
// about changes; the indents are the same properties.
int32_t xVergoProperties::GetTextLeft(bool inFirstLine, bool inMirrored) const {
    int32_t left = GetProperty(PROP_LEFT_INDENT);
    if (inFirstLine) left += GetProperty(PROP_FIRST_INDENT);
    if (GetProperty(inMirrored ? PROP_BORDER_RIGHT : PROP_BORDER_LEFT))
        left += GetProperty(PROP_BORDER_SPACING) + GetBorderWidth();
    return left;
}

int32_t xVergoProperties::GetBorderWidth() const {
    static constexpr uint8_t widths[] = {1, 2, 3, 1, 2, 3, 3, 4, 6, 4, 1, 1};
    const auto style = size_t(GetProperty(PROP_BORDER_STYLE));
    // Four bits can hold styles up to 15, but the table ends at 11; those above it get the width
    // of style 0.
    return widths[style < std::size(widths) ? style : 0];
}
