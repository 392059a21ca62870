/*
 * Turns stored bytes into styled text in memory. ReadText goes from item to item, and the first
 * unit of each decides whether plain characters, a control character or a block is read. With
 * limits, as for documents, property values are checked, lengths become points, and a
 * PropertyPlacer moves paragraph properties to the start of their paragraph. Without them, as for
 * exchange data, known properties are taken over nearly as they stand. What doesn't fit is left
 * out or replaced and noted as a repair; a block that is cut short ends the reading.
 */
#include "text/xVergoTextCodec.h"

#include "Platform/Bytes.h"
#include "text/xVergoFormat.h"
#include "text/xVergoTextCursor.h"

#include <algorithm>

namespace {

// Bytes in one order. What lies outside reads as 0.
class Stored {
public:
    // This is only a view: the bytes have to outlive it and the parts that From and First give.
    Stored(std::span<const uint8_t> inBytes, bool inSwapped) : fBytes(inBytes), fSwapped(inSwapped) {}

    size_t Size() const { return fBytes.size(); }
    bool IsSwapped() const { return fSwapped; }
    std::span<const uint8_t> GetBytes() const { return fBytes; }
    // Offsets and sizes are cut down to what there is, so a wrong one gives a shorter or empty
    // part.
    Stored From(size_t inAt) const { return {fBytes.subspan(std::min(inAt, Size())), fSwapped}; }
    Stored First(size_t inSize) const { return {fBytes.first(std::min(inSize, Size())), fSwapped}; }

    uint8_t Byte(size_t inAt) const { return inAt < Size() ? fBytes[inAt] : 0; }
    uint16_t Word(size_t inAt) const {
        const uint8_t first = Byte(inAt), second = Byte(inAt + 1);
        // The bytes 12 34 are 0x1234, or 0x3412 when swapped.
        return uint16_t(fSwapped ? second << 8 | first : first << 8 | second);
    }
    uint32_t Long(size_t inAt) const {
        const uint32_t first = Word(inAt), second = Word(inAt + 2);
        // Swapped, the bytes 78 56 34 12 give the words 0x5678 and 0x1234, and together
        // 0x12345678.
        return fSwapped ? second << 16 | first : first << 16 | second;
    }

private:
    std::span<const uint8_t> fBytes;
    bool fSwapped;
};

constexpr int32_t kNoStyleSheet = 1; // of text that was detached: the first one, whether that is there or not

// Puts the properties of a document's text where they belong, and leaves out those that say nothing new.
class PropertyPlacer {
public:
    // Character properties stay where they stand. A paragraph property at the start stays as well,
    // and fStart moves behind it; a later one waits in fMisplaced. A character block counts as
    // content here: paragraph blocks that follow it end up in front of it.
    void Append(std::u16string& ioText, int32_t inID, int32_t inValue) {
        if (IsInForce(inID, inValue)) return;
        // Applied at once, even if the block waits, because the next value is compared with the
        // last one read.
        fRunning.Apply(inID, inValue);
        const bool atStart = ioText.size() == fStart;
        AppendProperty(atStart || IsCharacterProperty(inID) ? ioText : fMisplaced, inID, inValue);
        if (atStart && !IsCharacterProperty(inID)) fStart = ioText.size();
    }

    // Comes after the return or break was appended: the waiting blocks go in at the old start, and
    // the new paragraph begins at the end of the text. For "ab", an alignment, "cd" and a return,
    // the alignment lands in front of "ab".
    void EndParagraph(std::u16string& ioText) {
        ioText.insert(fStart, fMisplaced);
        fMisplaced.clear();
        fStart = ioText.size();
    }

private:
    bool IsInForce(int32_t inID, int32_t inValue) const {
        if (inID != PROP_TAB) return fRunning.properties.GetProperty(inID) == inValue;
        const xVergoTab tab = xVergoTab::FromValue(inValue);
        // Taking away a stop is nothing new where none stands. The mark of a row is kRemoved too,
        // but has to be looked for like a stop.
        return tab.kind == xVergoTab::kRemoved && !tab.IsRowMark() ? !fRunning.tabs.FindTabAtPosition(tab.position)
                                                                   : fRunning.tabs.Contains(tab);
    }

    xVergoFormat fRunning;
    size_t fStart = 0;         // of the paragraph, behind its blocks
    std::u16string fMisplaced; // blocks that belong there, too
};

class Decoder {
public:
    // Without limits, the text is exchange data.
    Decoder(int32_t inVersion, const xVergoTextLimits* inLimits, bool inShiftStyles = false)
        : fVersion(inVersion), fLimits(inLimits), fShiftStyles(inShiftStyles) {}

    std::u16string ReadText(const Stored& inBytes);

    bool IsCut() const { return fCut; } // the last block is longer than the text
    bool IsRepaired() const { return fRepaired || fCut; }
    bool MissesSecondStyle() const { return fMissesSecondStyle; }
    bool MissesAnyStyle() const { return fMissesStyle; }

private:
    size_t ReadItem(const Stored& inBytes, std::u16string& ioText);
    size_t ReadUnits(const Stored& inBytes, std::u16string& ioText);
    size_t ReadControl(char16_t inChar, std::u16string& ioText);
    size_t ReadBlock(const Stored& inBytes, std::u16string& ioText);
    bool ReadProperty(int32_t inID, int32_t inValue, std::u16string& ioText);
    bool ReadObject(uint16_t inTag, const Stored& inData, std::u16string& ioText);
    bool ReadPicture(const Stored& inData, std::u16string& ioText);
    bool ReadComputed(uint16_t inTag, const Stored& inData, std::u16string& ioText);

    bool IsValid(int32_t inID, int32_t inValue) const;
    // The remainder is dropped: 250 twentieths become 12 points.
    int32_t ToPoints(int32_t inLength) const { return fLimits ? inLength / 20 : inLength; }
    // The texts inside a computed object are strings of their own, while the placer counts in the
    // outer text. Inside, blocks are therefore appended where they stand.
    bool IsInDocument() const { return fLimits && !fInObject; }

    const int32_t fVersion;
    const xVergoTextLimits* const fLimits;
    const bool fShiftStyles;
    bool fInObject = false;
    bool fCut = false, fRepaired = false, fMissesStyle = false, fMissesSecondStyle = false;
    PropertyPlacer fPlacer;
};

std::u16string Decoder::ReadText(const Stored& inBytes) {
    std::u16string text;
    text.reserve(inBytes.Size() / 2);
    for (size_t at = 0; at < inBytes.Size();) {
        const size_t size = ReadItem(inBytes.From(at), text);
        // What was read up to here is kept. This also holds for a text inside an object, so a cut
        // there counts for the whole.
        fCut |= size == 0;
        if (size == 0) break;
        at += size;
    }
    // The last paragraph has no return that would place its blocks.
    if (IsInDocument()) fPlacer.EndParagraph(text);
    return text;
}

// These answer how many bytes they have read; none when there are too few.
size_t Decoder::ReadItem(const Stored& inBytes, std::u16string& ioText) {
    if (inBytes.Size() < 2) return 0;
    const char16_t unit = inBytes.Word(0);
    if (unit == 0) return ReadBlock(inBytes, ioText);
    return unit < ' ' ? ReadControl(unit, ioText) : ReadUnits(inBytes, ioText);
}

// Up to the next control character or block. A few dozen at a time take the machine a few instructions.
size_t Decoder::ReadUnits(const Stored& inBytes, std::u16string& ioText) {
    constexpr size_t kStep = 64;
    char16_t units[kStep] = {};
    for (size_t size = 0;;) {
        // Whole units only. An odd byte at the end is left to ReadItem, which finds it too short
        // and ends the text.
        const size_t count = std::min(kStep, (inBytes.Size() - size) / 2);
        std::memcpy(units, inBytes.GetBytes().data() + size, count * 2);
        // The copied bytes are units of a little-endian machine, so it is the big-endian data that
        // has to be turned.
        if (!inBytes.IsSwapped())
            for (char16_t& unit : units) unit = char16_t(unit << 8 | unit >> 8);
        bool controls = false;
        for (const char16_t unit : units) controls |= unit < ' ';
        const size_t plain =
            controls ? size_t(std::ranges::find_if(units, [](char16_t unit) { return unit < ' '; }) - units) : kStep;
        // Behind count the buffer still holds zeros or units of the round before. Neither may get
        // into the text, wherever the first control character was found.
        ioText.append(units, std::min(plain, count));
        size += std::min(plain, count) * 2;
        if (plain < kStep || count < kStep) return size;
    }
}

size_t Decoder::ReadControl(char16_t inChar, std::u16string& ioText) {
    // A cell mark is allowed in exchange data only. Other control characters become a question
    // mark, one for one, so that the text keeps its length.
    const bool known = inChar == kReturn || (inChar == kCellMark && !fLimits);
    fRepaired |= !known;
    ioText += known ? inChar : u'?';
    if (inChar == kReturn && IsInDocument()) fPlacer.EndParagraph(ioText);
    return 2;
}

// A stored block begins as one in memory does, but its sizes count bytes: 0, the tag, then a property's value, or the
// size of what follows and how much of that is hidden.
size_t Decoder::ReadBlock(const Stored& inBytes, std::u16string& ioText) {
    constexpr size_t propertySize = 8, headerSize = 12;
    const uint16_t tag = inBytes.Word(2);
    if (tag < kFirstObjectTag) {
        if (inBytes.Size() < propertySize) return 0;
        // A tab is stored as a word and two bytes, each in its own order. Position 72, a full stop
        // and kLeft are 48 00 2E 01 in little-endian data; read as one number they would give
        // 0x012E0048 in place of 0x00482E01.
        const int32_t value = tag == PROP_TAB
                                  ? xVergoTab{int16_t(inBytes.Word(4)), inBytes.Byte(6), inBytes.Byte(7)}.ToValue()
                                  : int32_t(inBytes.Long(4));
        fRepaired |= !ReadProperty(tag, value, ioText);
        return propertySize;
    }
    const uint32_t size = inBytes.Long(4), hidden = inBytes.Long(8);
    // The header is checked first, or the subtraction would wrap around and let any size pass.
    if (inBytes.Size() < headerSize || size > inBytes.Size() - headerSize) return 0;
    // The size of the block is known to fit by now, so an object that can't be read is skipped and
    // the text behind it goes on.
    if (hidden > size || !ReadObject(tag, inBytes.From(headerSize).First(size), ioText))
        fRepaired = true;
    else if (IsBreakTag(tag) && IsInDocument())
        fPlacer.EndParagraph(ioText);
    return headerSize + size;
}

bool Decoder::IsValid(int32_t inID, int32_t inValue) const {
    const xVergoPropertyType* type = FindPropertyType(inID);
    // Tab stops have no property type and no range to check; any other number without a type is
    // unknown.
    if (!type) return inID == PROP_TAB;
    if (!fLimits) return true;
    // The range is given in points and the stored length is not, so the range is scaled up. 64
    // bits keep the product from overflowing.
    const int64_t unit = type->kind == xVergoPropertyKind::kLength ? kTwips : 1;
    if (inValue < type->stored.min * unit || inValue > type->stored.max * unit || fVersion < type->since)
        return false;
    if (inID == PROP_FONT) return inValue <= fLimits->fontCount;
    // 0 passes, as does anything from the space on; control characters don't.
    if (inID == PROP_BULLET) return inValue == 0 || inValue >= ' ';
    return true;
}

// Control characters, which host programs could choose, lead nowhere.
xVergoTab WithDrawnLeader(xVergoTab inTab) {
    if (inTab.leader < ' ' && !inTab.IsRowMark()) inTab.leader = 0;
    return inTab;
}

bool Decoder::ReadProperty(int32_t inID, int32_t inValue, std::u16string& ioText) {
    if (!IsValid(inID, inValue)) return false;
    int32_t value = xVergoProperties::IsLength(inID) ? ToPoints(inValue) : inValue;
    if (inID == PROP_HIGHLIGHT && value == 2) value = 1; // no link was followed yet
    if (inID == PROP_TAB) value = WithDrawnLeader(xVergoTab::FromValue(value)).ToValue();
    if (inID == PROP_STYLE_SHEET && fLimits && value != kNoStyleSheet) {
        // Raised before it is looked up: a 2 in the text then means style sheet 3. kNoStyleSheet
        // never gets here, so it stays 1 and needs no entry in the list.
        if (fShiftStyles) value++;
        const bool isKnown = std::ranges::find(fLimits->styleSheets, value) != fLimits->styleSheets.end();
        fMissesStyle |= !isKnown;
        // Kept apart from other missing ones, because this alone makes DecodeDocumentText read the
        // text a second time.
        fMissesSecondStyle |= value == 2 && !isKnown;
        if (!isKnown) return false;
    }
    if (IsInDocument())
        fPlacer.Append(ioText, inID, value);
    else
        AppendProperty(ioText, inID, value);
    return true;
}

bool Decoder::ReadObject(uint16_t inTag, const Stored& inData, std::u16string& ioText) {
    // Tabs, soft hyphens and breaks are made anew from their tag; data stored with them is
    // ignored.
    if (inTag == kTabObject) return AppendTab(ioText), true;
    if (inTag == kSoftHyphenObject) return AppendSoftHyphen(ioText), true;
    if (IsBreakTag(inTag)) return AppendBreak(ioText, inTag), true;
    if (inTag == kPictureObject) return ReadPicture(inData, ioText);
    // An unknown tag answers false, and the caller leaves the block out.
    return IsComputedTag(inTag) && ReadComputed(inTag, inData, ioText);
}

// Four sizes, byte order, flag, mode, 4 bytes that mean nothing here, the picture. Old documents have no mode.
bool Decoder::ReadPicture(const Stored& inData, std::u16string& ioText) {
    const bool isOld = fVersion < 105;
    // The two bytes less are the mode. In old documents the flag isn't read either, and both keep
    // their defaults.
    const size_t headerSize = isOld ? 22 : 24;
    if (inData.Size() < headerSize) return false;
    xVergoPictureObject picture;
    picture.naturalWidth = ToPoints(int32_t(inData.Long(8)));
    picture.naturalHeight = ToPoints(int32_t(inData.Long(12)));
    // Compares in points, after the conversion, and needs the natural size, which is why that is
    // read first.
    const auto repair = [this](int32_t length, int32_t natural) {
        const int32_t sound = xVergoPictureObject::GetSoundLength(length, natural);
        fRepaired |= sound != length;
        return sound;
    };
    picture.width = repair(ToPoints(int32_t(inData.Long(0))), picture.naturalWidth);
    picture.height = repair(ToPoints(int32_t(inData.Long(4))), picture.naturalHeight);
    picture.byteOrder = inData.Byte(16);
    if (!isOld) {
        picture.keep = inData.Byte(17);
        picture.mode = int16_t(inData.Word(18));
    }
    // The id isn't taken from the bytes: each reading gives a picture another one.
    picture.id = xVergoPictureObject::NewID();
    picture.data = inData.From(headerSize).GetBytes();
    picture.AppendTo(ioText);
    return true;
}

// The sizes of reference, value and label, which of them comes last and is shown, a byte, the reference, both texts.
bool Decoder::ReadComputed(uint16_t inTag, const Stored& inData, std::u16string& ioText) {
    constexpr size_t headerSize = 14;
    const uint32_t referenceSize = inData.Long(0), valueSize = inData.Long(4), labelSize = inData.Long(8);
    // A computed object within another is refused, so ReadText calls itself only one level deep.
    // The sum is made in 64 bits, as three sizes of 32 bits could wrap around to one that seems to
    // fit.
    if (fInObject || uint64_t(headerSize) + referenceSize + valueSize + labelSize != inData.Size()) return false;
    const Stored reference = inData.From(headerSize).First(referenceSize);
    const Stored texts = inData.From(headerSize + referenceSize);

    xVergoComputedObject object;
    object.tag = inTag;
    object.showsLabel = inData.Byte(12) != 0;
    object.reference.assign(reference.GetBytes().begin(), reference.GetBytes().end());
    fInObject = true;
    // The shown text is the last one. With a reference of 4 bytes, a value of 10 and a label of 6,
    // a shown value has the label at 18 and itself at 24; a shown label has the value at 18 and
    // itself at 28.
    object.value = ReadText(texts.From(object.showsLabel ? 0 : labelSize).First(valueSize));
    object.label = ReadText(texts.From(object.showsLabel ? valueSize : 0).First(labelSize));
    fInObject = false;

    // These references are numbers. Others tell their order, or belong to the host.
    const size_t numberSize = inTag == kPageNumberObject ? 4 : inTag == kDateObject ? 2 : 0;
    if (numberSize) {
        if (referenceSize != numberSize) return false;
        // Numbers are kept with the highest byte first, whatever order they came in, so that byte
        // 3 below is the lowest one.
        if (inData.IsSwapped()) std::ranges::reverse(object.reference);
    }
    if (inTag == kPageNumberObject) {
        // Only the low four bits are mended: 0x37 becomes 0x30, while 0x34 stays.
        if ((object.reference[3] & 15) > 4) object.reference[3] &= 0xF0;
        // Comes after the mending, so that it finds the final reference.
        object.FillPageNumberPlaceholder();
    }
    object.AppendTo(ioText);
    return true;
}

} // namespace

std::optional<std::u16string> DecodeExchangeText(std::span<const uint8_t> inBytes, xVergoByteOrder inOrder) {
    Decoder decoder(kTextVersion, nullptr);
    std::u16string text = decoder.ReadText({inBytes, inOrder == xVergoByteOrder::kLittle});
    // Only a cut text is refused. Smaller repairs pass without a word to the caller.
    if (decoder.IsCut()) return {};
    return text;
}

xVergoDecodedText DecodeDocumentText(std::span<const uint8_t> inBytes, xVergoByteOrder inOrder, int32_t inVersion,
                                     const xVergoTextLimits& inLimits) {
    const Stored bytes(inBytes, inOrder == xVergoByteOrder::kLittle);
    Decoder decoder(inVersion, &inLimits);
    std::u16string text = decoder.ReadText(bytes);
    // The first reading stands unless the text asks for a style sheet 2 that isn't there.
    if (!decoder.MissesSecondStyle()) return {std::move(text), decoder.IsRepaired()};
    // Some documents have no style sheet 2; their text counts those behind it one too low.
    Decoder shifting(inVersion, &inLimits, true);
    // Read again from the bytes, because the first reading has left out the blocks with unknown
    // numbers. With the sheets 1, 3 and 4, a text that names 2 and 3 now gets 3 and 4.
    std::u16string shifted = shifting.ReadText(bytes);
    // If a raised number is unknown too, the count wasn't shifted: the first reading is given
    // back, without the style sheets that it missed.
    if (shifting.MissesAnyStyle()) return {std::move(text), true};
    return {std::move(shifted), shifting.IsRepaired()};
}
