/*
 * Writes properties, tabs, breaks, pictures and computed values as blocks of units, and takes
 * pictures and computed values apart again. An object ends up in AppendObject, which puts the
 * header before its data; on the way back a cursor finds the object, and Read gets the data
 * without that header. The offsets in Read and the order in AppendTo describe the same layout and
 * have to change together. A computed value is styled text itself, which is why WithoutPictureIDs
 * calls itself for it.
 */
#include "text/xVergoBlocks.h"
#include "text/xVergoTextCursor.h"

#include <cstring>

// Numbers of 32 bits take two units, as the machine has them; bytes are packed, and padded to whole units.

static void AppendLong(std::u16string& ioText, uint32_t inValue) {
    char16_t units[2];
    std::memcpy(units, &inValue, sizeof inValue);
    ioText.append(units, 2);
}

// An odd number of bytes ends in a zero one, which resize has put there: 5 bytes take (5 + 1) / 2
// = 3 units. An empty span may have a null pointer, which memcpy must not get.
static void AppendBytes(std::u16string& ioText, std::span<const uint8_t> inBytes) {
    const size_t at = ioText.size();
    ioText.resize(at + (inBytes.size() + 1) / 2);
    if (!inBytes.empty()) std::memcpy(ioText.data() + at, inBytes.data(), inBytes.size());
}

// Copied, not cast: a unit is aligned to two bytes, a number may want four. Callers make sure
// first that two units are left at inAt.
static uint32_t LongAt(std::u16string_view inData, size_t inAt) {
    uint32_t value;
    std::memcpy(&value, inData.data() + inAt, sizeof value);
    return value;
}

static const uint8_t* BytesAt(std::u16string_view inData, size_t inAt) {
    return reinterpret_cast<const uint8_t*>(inData.data() + inAt);
}

std::optional<xVergoPictureObject> FindPictureInObject(std::u16string_view inValue) {
    for (xVergoTextCursor cursor(inValue); cursor.Next();)
        if (auto picture = cursor.IsObject() ? xVergoPictureObject::Read(cursor.GetObject()) : std::nullopt)
            return picture;
    return {};
}

void AppendProperty(std::u16string& ioText, int32_t inID, int32_t inValue) {
    ioText += u'\0';
    ioText += char16_t(inID);
    AppendLong(ioText, uint32_t(inValue));
}

void AppendObject(std::u16string& ioText, uint16_t inTag, std::u16string_view inHidden, std::u16string_view inShown) {
    ioText += u'\0';
    ioText += char16_t(inTag);
    // With the total in front, the end of a block can be found without knowing its tag; what is
    // shown is the total less the hidden part.
    AppendLong(ioText, uint32_t(inHidden.size() + inShown.size()));
    AppendLong(ioText, uint32_t(inHidden.size()));
    ioText += inHidden;
    ioText += inShown;
}

void AppendTab(std::u16string& ioText) { AppendObject(ioText, kTabObject, std::u16string(11, u'\0'), {}); }
void AppendSoftHyphen(std::u16string& ioText) { AppendObject(ioText, kSoftHyphenObject, {&kSoftHyphen, 1}, {}); }
void AppendBreak(std::u16string& ioText, uint16_t inTag) { AppendObject(ioText, inTag, {}, {&kReturn, 1}); }

int32_t CountNbChars(std::u16string_view inText) {
    size_t count = 0;
    // A property adds nothing and an object one, however much it shows: "ab", a property and a tab
    // are 2 + 4 + 17 = 23 units, but 3 characters. A surrogate pair counts as two.
    for (xVergoTextCursor cursor(inText); cursor.Next();)
        count += cursor.IsText() ? cursor.GetText().size() : cursor.IsObject();
    return int32_t(count);
}

// A computed object: the sizes of the reference in bytes and of value and label in units, which of them comes last, the
// reference, both texts.
constexpr size_t kComputedHeader = 7;

void xVergoComputedObject::FillPageNumberPlaceholder() {
    constexpr size_t longestNumber = 15;
    value.assign(longestNumber, u'x');
}

std::optional<xVergoComputedObject> xVergoComputedObject::Read(const xVergoObject& inObject) {
    const std::u16string_view data = inObject.data;
    if (!IsComputedTag(inObject.tag) || data.size() < kComputedHeader) return {};
    const uint32_t referenceSize = LongAt(data, 0), valueSize = LongAt(data, 2), labelSize = LongAt(data, 4);
    // In 64 bits, since damaged sizes could wrap around in 32 and fit by chance. A reference of 5
    // bytes, a value of 4 units and a label of 2 need 7 + 3 + 4 + 2 = 16 units.
    const uint64_t texts = kComputedHeader + (uint64_t(referenceSize) + 1) / 2;
    if (texts + valueSize + labelSize != data.size()) return {};

    xVergoComputedObject object;
    object.tag = inObject.tag;
    object.showsLabel = data[6] != 0;
    const uint8_t* reference = BytesAt(data, kComputedHeader);
    object.reference.assign(reference, reference + referenceSize);
    // With those sizes the value starts at 10 and the label at 14 when the label shows, otherwise
    // the label at 10 and the value at 12.
    const size_t value = object.showsLabel ? texts : texts + labelSize;
    const size_t label = object.showsLabel ? texts + valueSize : texts;
    object.value = data.substr(value, valueSize);
    object.label = data.substr(label, labelSize);
    return object;
}

void xVergoComputedObject::AppendTo(std::u16string& ioText) const {
    std::u16string hidden;
    AppendLong(hidden, uint32_t(reference.size()));
    AppendLong(hidden, uint32_t(value.size()));
    AppendLong(hidden, uint32_t(label.size()));
    hidden += char16_t(showsLabel);
    AppendBytes(hidden, reference);
    hidden += showsLabel ? value : label;
    // The number of a page is known to the layout alone. Of a picture that is missing there is but the size.
    const auto picture = FindPictureInObject(value);
    // Both texts are hidden then, but in the same order, so Read finds them at the same places
    // whether or not something shows.
    if (!showsLabel && (tag == kPageNumberObject || (picture && picture->data.empty())))
        AppendObject(ioText, tag, hidden + value, {});
    else
        AppendObject(ioText, tag, hidden, showsLabel ? label : value);
}

// A picture: four sizes, byte order and flag, mode, id, data.
constexpr size_t kPictureHeader = 12;

uint32_t xVergoPictureObject::NewID() {
    static uint32_t last = 0;
    return ++last;
}

std::optional<xVergoPictureObject> xVergoPictureObject::Read(const xVergoObject& inObject) {
    const std::u16string_view data = inObject.data;
    if (inObject.tag != kPictureObject || data.size() < kPictureHeader) return {};
    xVergoPictureObject picture;
    picture.width = int32_t(LongAt(data, 0));
    picture.height = int32_t(LongAt(data, 2));
    picture.naturalWidth = int32_t(LongAt(data, 4));
    picture.naturalHeight = int32_t(LongAt(data, 6));
    picture.byteOrder = BytesAt(data, 8)[0];
    picture.keep = BytesAt(data, 8)[1] & 1;
    picture.isGiven = BytesAt(data, 8)[1] & 2;
    picture.mode = int16_t(data[9]);
    picture.id = LongAt(data, 10);
    // A view into the text, not a copy: it holds no longer than the units it was read from. A
    // picture of an odd size comes back one byte longer, by its padding.
    picture.data = {BytesAt(data, kPictureHeader), (data.size() - kPictureHeader) * 2};
    return picture;
}

void xVergoPictureObject::AppendTo(std::u16string& ioText) const {
    std::u16string block;
    for (const int32_t size : {width, height, naturalWidth, naturalHeight}) AppendLong(block, uint32_t(size));
    const uint8_t bytes[] = {byteOrder, uint8_t(keep | isGiven << 1)};
    AppendBytes(block, bytes);
    block += char16_t(mode);
    AppendLong(block, id);
    AppendBytes(block, data);
    AppendObject(ioText, kPictureObject, block, {});
}

std::u16string WithoutPictureIDs(std::u16string_view inText) {
    std::u16string text;
    text.reserve(inText.size());
    for (xVergoTextCursor cursor(inText); cursor.Next();) {
        auto picture = cursor.IsObject() ? xVergoPictureObject::Read(cursor.GetObject()) : std::nullopt;
        auto computed = cursor.IsObject() ? xVergoComputedObject::Read(cursor.GetObject()) : std::nullopt;
        if (picture) {
            picture->id = 0;
            picture->AppendTo(text);
        } else if (computed) {
            computed->value = WithoutPictureIDs(computed->value);
            computed->AppendTo(text);
        } else
            text += inText.substr(size_t(cursor.GetPosition()), size_t(cursor.GetEnd() - cursor.GetPosition()));
    }
    return text;
}
