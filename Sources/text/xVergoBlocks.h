// Styled text as it lies in memory: UTF-16 units, a return (13) at the end of a paragraph, and blocks, which begin with
// a unit 0. A property block sets a property from there on and counts as no character; an object block holds a tab, a
// picture, a break or something computed, and counts as one.
//
// Nobody reads or makes blocks but these functions and xVergoTextCursor. Every block has whole units: a reference or
// picture of an odd size is padded when it comes in.
//
// Paragraph properties and tab stops stand at the start of their paragraph, before its character properties, and say
// what changes from the paragraph before.
#pragma once

#include "core/VTypes.h"

#include <unicode/utf16.h>

#include <algorithm>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

enum xVergoTag : uint16_t {
    kFirstObjectTag = 16000, // property blocks have the number of their property
    kTabObject = 16000,
    kPictureObject = 16001,
    kPageNumberObject = 24000,
    kExpressionObject = 24001,
    kSoftHyphenObject = 24002,
    kColumnBreakObject = 24003,
    kPageBreakObject = 24004,
    kDateObject = 24005,
    kHyperlinkObject = 24006,
    kHTMLObject = 24007,
    kRTFObject = 24008,
};

constexpr oldpack::UniChar kReturn = 13, kCellMark = 7, kSoftHyphen = 0xAD, kNoBreakSpace = 0xA0;

constexpr bool IsBreakTag(uint16_t inTag) { return inTag == kColumnBreakObject || inTag == kPageBreakObject; }
constexpr bool IsComputedTag(uint16_t inTag) {
    return inTag == kPageNumberObject || inTag == kExpressionObject || (inTag >= kDateObject && inTag <= kRTFObject);
}

// An object block as the text holds it.
struct xVergoObject {
    uint16_t tag = 0;
    std::u16string_view data;  // all behind the header
    std::u16string_view shown; // its end, which readers of text take for ordinary characters
};

// A computed object: what it is computed from, and two texts, of which the last in the block is shown.
struct xVergoComputedObject {
    uint16_t tag = 0;
    std::vector<uint8_t> reference = {};
    std::u16string value = {}, label = {}; // styled text, with blocks of its own
    bool showsLabel = false;

    void FillPageNumberPlaceholder(); // room for the longest one: the text doesn't have it
    static std::optional<xVergoComputedObject> Read(const xVergoObject& inObject); // none: another kind, or damaged
    void AppendTo(std::u16string& ioText) const;
};

// A picture in the text.
struct xVergoPictureObject {
    int32_t width = 0, height = 0; // as shown, in points
    int32_t naturalWidth = 0, naturalHeight = 0;
    uint8_t byteOrder = 1; // of the data
    bool keep = false;     // its size, whatever an expression shows next
    bool isGiven = false;  // its size, though it is by chance the natural one; not saved
    int16_t mode = 5;
    uint32_t id = 0; // names the data within the process, for those who keep the decoded picture; 0: nobody
    std::span<const uint8_t> data = {}; // a stored value, kind first, perhaps with a byte of padding

    // An expression's next picture takes over its size.
    bool IsSized() const { return keep || isGiven || width != naturalWidth || height != naturalHeight; }
    static uint32_t NewID(); // for new data
    // Damage may have made a stored size impossible: then the natural one holds, as far as that is possible.
    static int32_t GetSoundLength(int32_t inLength, int32_t inNatural) {
        constexpr int32_t longest = 32767;
        return inLength >= 0 && inLength <= longest ? inLength : std::clamp(inNatural, 0, longest);
    }
    static std::optional<xVergoPictureObject> Read(const xVergoObject& inObject);
    void AppendTo(std::u16string& ioText) const;
};

// The text as it is to those who compare: the same pictures count as such, also when they were read anew.
std::u16string WithoutPictureIDs(std::u16string_view inText);

// The first one in the value of an expression.
std::optional<xVergoPictureObject> FindPictureInObject(std::u16string_view inValue);

// Writing blocks.
void AppendProperty(std::u16string& ioText, int32_t inID, int32_t inValue);
void AppendObject(std::u16string& ioText, uint16_t inTag, std::u16string_view inHidden, std::u16string_view inShown);
void AppendTab(std::u16string& ioText);
void AppendSoftHyphen(std::u16string& ioText);
void AppendBreak(std::u16string& ioText, uint16_t inTag);
constexpr int32_t kPropertyBlockSize = 4, kObjectHeaderSize = 6; // in units, as every size and position in a text

int32_t CountNbChars(std::u16string_view inText); // characters and object blocks

// Spaces end words and lines, and are widened in justified lines. A line may end after any break character.
constexpr bool IsSpace(oldpack::UniChar inChar) { return inChar == ' ' || (inChar >= 0x2000 && inChar <= 0x200B); }
constexpr bool IsBreakCharacter(oldpack::UniChar inChar) {
    return IsSpace(inChar) || inChar == kSoftHyphen || inChar == '-' || inChar == 0x2013 || inChar == 0x2014 ||
           (inChar >= 0x1100 && inChar <= 0x11FF) || inChar == 0x1361 || (inChar >= 0x3000 && inChar <= 0xA4CF) ||
           (inChar >= 0xAC00 && inChar <= 0xD7FF) || (inChar >= 0xF900 && inChar <= 0xFAFF);
}
