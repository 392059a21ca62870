/*
 * Reads the drawing records of a Word file and makes pictures from them on demand. ReadRecords
 * walks through nested containers and collects shapes by their number and picture entries in their
 * order. A shape names its picture by position, counted from 1, which MakePicture takes to find
 * the stored record and decode it. Callers pass one count of bytes along as the room left, and
 * decoding lowers it.
 */
#include "formats/word/xVergoImportEscher.h"

#include "Platform/Compression.h"
#include "formats/word/xVergoWordData.h"
#include "formats/xVergoFormatPictures.h"

using namespace oldpack;

enum DrawingRecord : uint16_t {
    kFirstContainer = 0xF000,
    kGroupContainer = 0xF003,
    kShapeContainer = 0xF004,
    kLastContainer = 0xF004,
    kPictureEntry = 0xF007,
    kShapeRecord = 0xF00A,
    kOptions = 0xF00B,
    kEmfRecord = 0xF01A,
    kWmfRecord = 0xF01B,
    kPictRecord = 0xF01C,
    kDibRecord = 0xF01F,
    kLastPictureRecord = 0xF02A,
};

// What stands before the data of each.
struct DrawingRecordHeader {
    uint16_t version = 0, kind = 0;
    uint32_t size = 0;
};
static DrawingRecordHeader TakeHeader(std::string_view& ioData) {
    DrawingRecordHeader header;
    header.version = TakeWordNumber<uint16_t>(ioData);
    header.kind = TakeWordNumber<uint16_t>(ioData);
    header.size = TakeWordNumber<uint32_t>(ioData);
    return header;
}
// Two numbers of two bytes and one of four, as TakeHeader takes them off the front of the view.
constexpr size_t kDrawingHeaderSize = 8;

// ---- Shapes ----

// All shapes lie in one group; those within it are groups for whoever draws.
void xVergoImportEscher::ReadRecords(std::string_view inRecords, int32_t inDepth, int32_t inGroups, uint32_t inGroup) {
    constexpr int32_t deepest = 50;
    // Limits the recursion, whatever nesting the data claims; deeper records are ignored.
    if (inDepth > deepest) return;
    while (inRecords.size() >= kDrawingHeaderSize) {
        const DrawingRecordHeader header = TakeHeader(inRecords);
        const std::string_view data = TakeWordBytes(inRecords, header.size);
        if (header.kind == kShapeContainer) {
            const uint32_t shape = ReadShape(data, inGroup);
            // In a group within the outer one, the first shape stands for the group, and shapes
            // after it in this container belong to it. As inGroup is a copy, containers further in
            // inherit it but the one outside doesn't see it. Groups nested deeper keep the group
            // they came with and so become part of it.
            if (inGroups > 1 && !inGroup) inGroup = shape;
        } else if (header.kind == kPictureEntry) {
            ReadBlip(data);
        } else if (header.kind >= kFirstContainer && header.kind <= kLastContainer) {
            ReadRecords(data, inDepth + 1, inGroups + (header.kind == kGroupContainer), inGroup);
        }
    }
}

uint32_t xVergoImportEscher::ReadShape(std::string_view inRecords, uint32_t inGroup) {
    enum : uint16_t { kText = 0x80, kPicture = 0x104, kPictureName = 0x105, kIDs = 0x3FFF, kIsLong = 0x8000 };
    constexpr size_t optionSize = 6;
    uint32_t id = 0;
    Shape shape;
    while (inRecords.size() >= kDrawingHeaderSize) {
        const DrawingRecordHeader header = TakeHeader(inRecords);
        std::string_view data = TakeWordBytes(inRecords, header.size);
        if (header.kind == kShapeRecord) id = GetWordNumber<uint32_t>(data, 0);
        if (header.kind != kOptions) continue;
        std::vector<std::pair<uint16_t, uint32_t>> longSizes;
        // The upper twelve bits hold the number of options: 0x0053 means 5, which take 30 bytes.
        // The test of the size ends the loop early if the data is cut short.
        for (uint32_t count = header.version >> 4; count > 0 && data.size() >= optionSize; count--) {
            const auto option = TakeWordNumber<uint16_t>(data);
            const auto value = TakeWordNumber<uint32_t>(data);
            if ((option & kIDs) == kPicture) shape.picture = value;
            if ((option & kIDs) == kText) shape.text = value;
            if (!(option & kIsLong)) continue;
            // For these options the value is the length of data behind the whole list. Lengths are
            // gathered first because that data begins only after the last option.
            longSizes.emplace_back(option & kIDs, value);
        }
        for (const auto& [option, size] : longSizes) { // which follow the others
            // Taken even for options of no interest, as the next one's data begins where this
            // ends.
            std::string_view value = TakeWordBytes(data, size);
            if (option == kPictureName) shape.name = TakeWordText(value, value.size() / 2);
        }
    }
    fShapes[id] = shape;
    // A group gets the picture of its first member that has one; later members don't replace it.
    if (inGroup && !fShapes[inGroup].picture) fShapes[inGroup].picture = shape.picture;
    return id;
}

// ---- Pictures ----

// The picture follows the entry's own numbers and name, or lies apart.
void xVergoImportEscher::ReadBlip(std::string_view inEntry) {
    constexpr size_t entrySize = 36, apart = 28, nameLength = 33;
    const size_t nameSize = GetWordNumber<uint8_t>(inEntry, nameLength);
    // With a name of 4 bytes the picture begins at 40. The minimum keeps substr from throwing when
    // the entry is shorter than it says.
    std::string_view picture = inEntry.substr(std::min(entrySize + nameSize, inEntry.size()));
    const auto position = GetWordNumber<uint32_t>(inEntry, apart);
    if (picture.size() < kDrawingHeaderSize && position < fStream.size()) picture = fStream.substr(position);
    // Added even when empty, because shapes refer to entries by position and a gap would shift all
    // that follow.
    fPictures.push_back(picture);
}

static std::unique_ptr<VImageData> TakePicture(std::string_view inData, VImageKind inKind, size_t& ioRoom) {
    // A picture that is too large is refused without using up room, so smaller ones may still
    // follow.
    if (inData.size() > ioRoom) return nullptr;
    ioRoom -= inData.size();
    return MakeFormatPicture(inData, inKind);
}

static std::unique_ptr<VImageData> DecodeBlip(std::string_view inStored, size_t inSize, bool inIsCompressed,
                                              VImageKind inKind, size_t& ioRoom) {
    if (!inIsCompressed) return TakePicture(inStored, inKind, ioRoom);
    const size_t most = std::min(inSize, ioRoom);
    const auto data = platform::Inflate({reinterpret_cast<const uint8_t*>(inStored.data()), inStored.size()}, most);
    // Failed data is charged with the full limit, as unpacking may have done that much work. With
    // a stated size of 1000 and room for 300, the limit is 300 and a failure leaves 0.
    ioRoom -= data ? data->size() : most;
    if (!data) return nullptr;
    return MakeFormatPicture({reinterpret_cast<const char*>(data->data()), data->size()}, inKind);
}

// Behind a metafile there may be the same as a PICT, which is better.
static std::unique_ptr<VImageData> ReadMetafile(std::string_view inData, VImageKind inKind, size_t& ioRoom) {
    constexpr size_t boundsAndSize = 24;
    const size_t size = TakeWordNumber<uint32_t>(inData);
    TakeWordBytes(inData, boundsAndSize);
    const auto storedSize = TakeWordNumber<uint32_t>(inData);
    const bool isCompressed = TakeWordNumber<uint8_t>(inData) == 0;
    TakeWordNumber<uint8_t>(inData);
    const std::string_view stored = TakeWordBytes(inData, storedSize);
    // What is left behind the stored metafile is tried first, with half as much room again as the
    // metafile's size: 1000 gives 1500. If it can't be decoded or has no width, the metafile
    // itself is used, with whatever room the attempt left.
    if (!inData.empty() && inKind != kPictImage)
        if (auto picture = DecodeBlip(inData, size + size / 2, isCompressed, kPictImage, ioRoom);
            picture && picture->GetWidth())
            return picture;
    return DecodeBlip(stored, size, isCompressed, inKind, ioRoom);
}

std::unique_ptr<VImageData> xVergoImportEscher::MakePicture(size_t inIndex, size_t& ioRoom) const {
    // Positions count from 1, so 0 gives no picture.
    if (inIndex < 1 || inIndex > fPictures.size()) return nullptr;
    std::string_view record = fPictures[inIndex - 1];
    const DrawingRecordHeader header = TakeHeader(record);
    if (header.kind < kEmfRecord || header.kind > kLastPictureRecord) return nullptr;
    std::string_view data = TakeWordBytes(record, header.size);
    constexpr size_t idSize = 16;
    const bool hasTwoIDs = header.version >> 4 & 1; // in the instance's lowest bit
    // The IDs must be skipped exactly, or the fields after them are read from the wrong place. A
    // version field of 0x46B0 has the bit set and skips 32 bytes, 0x46A0 only 16.
    TakeWordBytes(data, hasTwoIDs ? idSize * 2 : idSize);
    switch (header.kind) {
    case kEmfRecord: return ReadMetafile(data, kEmfImage, ioRoom);
    case kWmfRecord: return ReadMetafile(data, kWmfImage, ioRoom);
    case kPictRecord: return ReadMetafile(data, kPictImage, ioRoom);
    default: break;
    }
    // One more byte stands before the data of bitmaps, which are stored as they are and need no
    // unpacking here.
    TakeWordNumber<uint8_t>(data);
    return TakePicture(data, header.kind == kDibRecord ? kDibImage : kHostImage, ioRoom);
}
