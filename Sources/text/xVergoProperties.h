// The formatting of text as numbered properties. A property set holds a value for each; a set of states marks some of
// them: those that are uniform over a selection, given by a style sheet, sought, or to be applied.
//
// Colours are 0x00BBGGRR, some of them may be none (-1). Lengths are whole points, and twentieths of a point in
// whatever is stored.
#pragma once

#include "core/VObject.h"

#include <array>

enum xVergoProperty : int32_t {
    PROP_BOLD = 0,
    PROP_ITALIC,
    PROP_SHADOW,
    PROP_STRIKE,
    PROP_UNDERLINE,  // 0 none, 1 single, 2 words only, 3 double, 4 dotted
    PROP_VERTICAL,   // 1 superscript, 2 subscript
    PROP_CAPS,       // 1 all capitals, 2 small capitals
    PROP_FONT,       // a number of the document's font table
    PROP_SIZE,       // 1 to 255 points
    PROP_TEXT_COLOR, // -1 is white
    PROP_BACK_COLOR,
    PROP_STRIKE_COLOR,
    PROP_UNDERLINE_COLOR,
    PROP_SHADOW_COLOR, // -1 is white
    PROP_HIGHLIGHT,    // 1 link, 2 followed link, 3 reference; read, also 4: a link that looks like text
    PROP_STYLE_SHEET,  // as programs know it, its place in the list from 1
    PROP_USER_VALUE,   // any number, carried along
    PROP_SPELL_MARK,   // 1 red, 2 green

    PROP_ALIGNMENT = 32, // 0 left, 1 centred, 2 right, 3 justified
    PROP_LINE_SPACING,   // 1 to 10 lines; kept in tenths
    PROP_BULLET,         // a character of the font "Zapf Dingbats", 0 for none
    PROP_LEFT_INDENT,    // a length
    PROP_FIRST_INDENT,   // a length, from the left indent
    PROP_RIGHT_INDENT,   // a length
    PROP_PARA_BACK_COLOR,
    PROP_BORDER_COLOR, // -1 is white
    PROP_BORDER_STYLE, // 0 to 2 solid and 3 to 5 dotted, of 1 to 3 points; 6 to 9 double; 10 and 11 thin
    PROP_BORDER_LEFT,
    PROP_BORDER_RIGHT,
    PROP_BORDER_EACH_TOP,    // above every paragraph of a group
    PROP_BORDER_EACH_BOTTOM, // below every paragraph of a group
    PROP_BORDER_SPACING,     // a length
    PROP_BORDER_TOP,         // above a group: the menus set it for its first paragraph
    PROP_BORDER_BOTTOM,      // below a group, for its last paragraph

    PROP_TAB = 64, // a tab stop, never in a property set; programs read how many there are
};

// Paragraphs that are read from right to left and fill their lines from there are mirrored: indents, bullet and tab
// stops count from the right.
constexpr bool IsMirrored(bool inRightToLeft, int32_t inAlignment) { return inRightToLeft && inAlignment >= 2; }

constexpr int32_t kTwips = 20; // in a point
constexpr int32_t kLeastLineSpacing = 10, kMostLineSpacing = 100;

constexpr int32_t kCharacterProperties = 18; // 0 to 17
constexpr int32_t kFirstParagraphProperty = 32, kEndOfParagraphProperties = 48;

constexpr bool IsCharacterProperty(int32_t inID) { return inID >= 0 && inID < kCharacterProperties; }
constexpr bool IsParagraphProperty(int32_t inID) {
    return inID >= kFirstParagraphProperty && inID < kEndOfParagraphProperties;
}

struct xVergoRange {
    int32_t min = 0, max = 0;
};

// What a value is, from which follows how it is described.
enum class xVergoPropertyKind : uint8_t {
    kUntold, // nowhere
    kFlag,   // off where it is 0
    kNumber,
    kTenths, // which programs know as numbers with a fraction
    kLength,
    kColor,
    kFont,
    kStyleSheet,
    kBullet,
    kNamed,  // each value has a name
    kPhrase, // and one that says all, without that of the property
};

// All that is to be known of a property, but for its name.
struct xVergoPropertyType {
    int32_t id;
    xVergoPropertyKind kind;
    int8_t bits; // in which it is kept; negative: with a sign
    int32_t initial = 0;
    xVergoRange stored = {0, 1}; // what may stand in documents; lengths in points
    xVergoRange chosen = stored; // what people and programs may set, unless that depends on the document
    int16_t names = 0;           // of the values, a list of texts
    int32_t since = 0;           // the first version of documents that have it
};
const xVergoPropertyType* FindPropertyType(int32_t inID); // null for a number that stands for nothing

class xVergoPropertiesStates : public oldpack::VObject {
public:
    static constexpr int32_t kCount = 65;

    explicit xVergoPropertiesStates(bool inDefined = false) { fStates.fill(inDefined); }
    bool operator==(const xVergoPropertiesStates& inOther) const { return fStates == inOther.fStates; }

    bool& operator[](int32_t inID) { return fStates[size_t(inID)]; }
    bool operator[](int32_t inID) const { return fStates[size_t(inID)]; }
    void SetAll() { fStates.fill(true); }
    void ClearAll() { fStates.fill(false); }

    bool Write(oldpack::VStream& ioStream) const;
    bool Read(oldpack::VStream& ioStream);

private:
    std::array<bool, kCount> fStates;
};

class xVergoProperties : public oldpack::VObject {
public:
    xVergoProperties() { Reset(); }
    bool operator==(const xVergoProperties& inOther) const { return fValues == inOther.fValues; }

    // Numbers that stand for nothing are 0 and stay so. A value is cut to what its property can hold.
    int32_t GetProperty(int32_t inID) const {
        const int32_t slot = SlotOf(inID);
        return slot < 0 ? 0 : fValues[size_t(slot)];
    }
    void SetProperty(int32_t inID, int32_t inValue);
    void Reset();

    bool HasCharactersOf(const xVergoProperties& inOther) const; // the same properties of characters
    void CopyCharacter(const xVergoProperties& inFrom);
    void CopyParagraph(const xVergoProperties& inFrom);
    void ExchangeIndents(); // left and right
    bool EqualsWhereDefined(const xVergoProperties& inOther, const xVergoPropertiesStates& inStates) const;

    // Where the text of a paragraph begins: after indents and a border. Mirrored, all of that is at the right.
    int32_t GetTextLeft(bool inFirstLine, bool inMirrored = false) const;
    int32_t GetBorderWidth() const; // of the border style

    static bool IsLength(int32_t inID) {
        const xVergoPropertyType* type = FindPropertyType(inID);
        return type && type->kind == xVergoPropertyKind::kLength;
    }

    // The stored form. One that can't be read leaves the defaults.
    bool Write(oldpack::VStream& ioStream) const;
    bool Read(oldpack::VStream& ioStream);

private:
    static constexpr int32_t kSlots = kCharacterProperties + kEndOfParagraphProperties - kFirstParagraphProperty;
    static constexpr int32_t SlotOf(int32_t inID) { // -1 for a number that stands for nothing
        if (IsCharacterProperty(inID)) return inID;
        return IsParagraphProperty(inID) ? inID - kFirstParagraphProperty + kCharacterProperties : -1;
    }
    friend const xVergoPropertyType* FindPropertyType(int32_t inID);

    std::array<int32_t, kSlots> fValues;
};
