#include "text/xVergoProperties.h"

#include <algorithm>

// How a property is kept: its bits, or a colour that may be none.
struct PropertyField {
    int8_t bits; // negative: with a sign
    int32_t initial;
    bool mayBeNone = false;
};

constexpr int32_t kNone = -1;
// clang-format off
static constexpr PropertyField kFields[] = {
    {1, 0}, {1, 0}, {1, 0}, {1, 0},                                            // bold, italic, shadow, strike
    {3, 0}, {2, 0}, {2, 0},                                                    // underline, vertical, capitals
    {-16, 1}, {8, 12},                                                         // font, size
    {24, 0}, {24, kNone, true}, {24, kNone, true}, {24, kNone, true}, {24, 0x999999}, // colours
    {3, 0}, {-16, 1}, {-32, 0}, {2, 0},                                        // highlight, style sheet, user, spelling
    {2, 0}, {-8, 10}, {16, 0},                                                 // alignment, line spacing, bullet
    {-16, 0}, {-16, 0}, {-16, 0},                                              // indents
    {24, kNone, true}, {24, 0}, {4, 0},                                        // background, border colour and style
    {1, 0}, {1, 0}, {1, 0}, {1, 0}, {8, 7}, {1, 0}, {1, 0},                    // border sides and spacing
};
// clang-format on

static int32_t Cut(const PropertyField& inField, int32_t inValue) {
    if (inField.mayBeNone && inValue == kNone) return inValue;
    const int32_t unused = 32 - (inField.bits < 0 ? -inField.bits : inField.bits);
    const uint32_t shifted = uint32_t(inValue) << unused;
    return inField.bits < 0 ? int32_t(shifted) >> unused : int32_t(shifted >> unused);
}

void xVergoProperties::SetProperty(int32_t inID, int32_t inValue) {
    const int32_t slot = SlotOf(inID);
    if (slot >= 0) fValues[size_t(slot)] = Cut(kFields[slot], inValue);
}

void xVergoProperties::Reset() {
    static_assert(std::size(kFields) == kSlots);
    for (size_t i = 0; i < fValues.size(); i++) fValues[i] = kFields[i].initial;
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
    return widths[style < std::size(widths) ? style : 0];
}
