/*
 * Turns styled text into a flat run of bytes, in one form for exchange and another for documents.
 * A cursor splits the text into characters, objects and properties, and each is appended to one
 * growing vector. Objects begin with a common header, and the texts inside computed objects go
 * through further encoders of the same kind, so encoding recurses. The document form scales
 * lengths, leaves out spell marks, has smaller tab records and keeps less of an expression.
 */
#include "text/xVergoTextCodec.h"

#include "Platform/Bytes.h"
#include "text/xVergoFormat.h"
#include "text/xVergoTextCursor.h"

using Bytes = std::vector<uint8_t>;

namespace {

class Encoder {
public:
    explicit Encoder(bool inForDocument) : fForDocument(inForDocument) {}

    // Moves the bytes out at the end, so an encoder serves for one text; callers make a temporary
    // for each.
    Bytes Encode(std::u16string_view inText) {
        fBytes.reserve(inText.size() * 2);
        WriteText(inText);
        return std::move(fBytes);
    }

private:
    void WriteText(std::u16string_view inText);
    void WriteUnits(std::u16string_view inUnits);
    void WriteObject(const xVergoObject& inObject);
    void WritePicture(const xVergoPictureObject& inPicture);
    void WriteComputed(const xVergoComputedObject& inObject);

    void PutByte(uint8_t inValue) { fBytes.push_back(inValue); }
    void PutWord(uint16_t inValue) { platform::PutU16(Grow(2), inValue); }
    void PutLong(uint32_t inValue) { platform::PutU32(Grow(4), inValue); }
    void PutLength(int32_t inValue) { PutLong(uint32_t(inValue * (fForDocument ? kTwips : 1))); }
    void PutBytes(std::span<const uint8_t> inBytes) { fBytes.insert(fBytes.end(), inBytes.begin(), inBytes.end()); }
    // Takes 12 bytes, which neither count includes. The hidden part of the body comes first, so
    // what is shown must be written last.
    void PutHeader(uint16_t inTag, size_t inSize, size_t inHidden) {
        PutLong(inTag);
        PutLong(uint32_t(inSize));
        PutLong(uint32_t(inHidden));
    }
    // The new bytes are zero, which the body of a tab relies on. The pointer holds only until the
    // next append, since the vector may move.
    uint8_t* Grow(size_t inCount) {
        fBytes.resize(fBytes.size() + inCount);
        return fBytes.data() + fBytes.size() - inCount;
    }

    Bytes fBytes;
    bool fForDocument;
};

void Encoder::WriteText(std::u16string_view inText) {
    for (xVergoTextCursor cursor(inText); cursor.Next();) {
        if (cursor.IsText()) {
            WriteUnits(cursor.GetText());
        } else if (cursor.IsObject()) {
            WriteObject(cursor.GetObject());
        } else if (!fForDocument || cursor.GetTag() != PROP_SPELL_MARK) {
            PutLong(cursor.GetTag());
            if (xVergoProperties::IsLength(cursor.GetTag()))
                PutLength(cursor.GetValue());
            else
                PutLong(uint32_t(cursor.GetValue()));
        }
    }
}

void Encoder::WriteUnits(std::u16string_view inUnits) {
    uint8_t* bytes = Grow(inUnits.size() * 2);
    for (size_t i = 0; i < inUnits.size(); i++) platform::PutU16(bytes + i * 2, inUnits[i]);
}

// An object that no branch recognises adds no bytes.
void Encoder::WriteObject(const xVergoObject& inObject) {
    if (inObject.tag == kTabObject) {
        const size_t size = fForDocument ? 18 : 22;
        PutHeader(kTabObject, size, size);
        Grow(size);
    } else if (inObject.tag == kSoftHyphenObject) {
        PutHeader(kSoftHyphenObject, 2, 2);
        PutWord(kSoftHyphen);
    } else if (IsBreakTag(inObject.tag)) {
        PutHeader(inObject.tag, 2, 0);
        PutWord(kReturn);
    } else if (const auto picture = xVergoPictureObject::Read(inObject)) {
        WritePicture(*picture);
    } else if (const auto computed = xVergoComputedObject::Read(inObject)) {
        WriteComputed(*computed);
    }
}

void Encoder::WritePicture(const xVergoPictureObject& inPicture) {
    // Must match what is put before the data: four lengths (16), two bytes (2), a word (2) and a
    // long (4).
    constexpr size_t headerSize = 24;
    const size_t size = headerSize + inPicture.data.size();
    PutHeader(kPictureObject, size, size);
    for (const int32_t length : {inPicture.width, inPicture.height, inPicture.naturalWidth, inPicture.naturalHeight})
        PutLength(length);
    PutByte(inPicture.byteOrder);
    PutByte(inPicture.keep);
    PutWord(uint16_t(inPicture.mode));
    PutLong(0);
    PutBytes(inPicture.data);
}

// Of an expression's value, documents keep at most the size in which a picture is shown.
static std::u16string GetPictureFrame(std::u16string_view inValue) {
    auto picture = FindPictureInObject(inValue);
    if (!picture || !picture->IsSized()) return {};
    picture->naturalWidth = picture->naturalHeight = 0;
    picture->data = {};
    std::u16string frame;
    picture->AppendTo(frame);
    return frame;
}

void Encoder::WriteComputed(const xVergoComputedObject& inObject) {
    const bool isExpression = fForDocument && inObject.tag == kExpressionObject;
    // Encoded ahead of the header, because the header needs their sizes in bytes.
    const Bytes value = Encoder(fForDocument).Encode(isExpression ? GetPictureFrame(inObject.value) : inObject.value);
    const Bytes label = isExpression ? Bytes() : Encoder(fForDocument).Encode(inObject.label);
    const Bytes& shown = inObject.showsLabel ? label : value;
    constexpr size_t headerSize = 14;
    const size_t size = headerSize + inObject.reference.size() + value.size() + label.size();
    // The number of a page is shown by whoever lays it out.
    const bool showsNothing = inObject.tag == kPageNumberObject && !inObject.showsLabel;
    // In exchange form, a reference of 3 bytes, a value of 4 and a label of 2 give a size of 14 +
    // 3 + 4 + 2 = 23; with the value shown, 23 - 4 = 19 are hidden. An expression in a document
    // has an empty label, so its value ends the body and counts as shown whatever showsLabel says.
    PutHeader(inObject.tag, size, showsNothing ? size : size - (isExpression ? value : shown).size());
    for (const size_t part : {inObject.reference.size(), value.size(), label.size()}) PutLong(uint32_t(part));
    PutByte(inObject.showsLabel);
    PutByte(0);
    PutBytes(inObject.reference);
    // The sizes above keep a fixed order, but here the part that isn't shown goes first; a reader
    // needs the showsLabel byte to tell which is which.
    PutBytes(inObject.showsLabel ? value : label);
    PutBytes(shown);
}

} // namespace

Bytes EncodeExchangeText(std::u16string_view inText) { return Encoder(false).Encode(inText); }
Bytes EncodeDocumentText(std::u16string_view inText) { return Encoder(true).Encode(inText); }
