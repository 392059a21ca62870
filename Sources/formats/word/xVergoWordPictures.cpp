/*
 * Turns the places of pictures in a Word document into object blocks for its text and counts what
 * is lost on the way. The constructor reads the drawings beside the text once; MakeDrawn and
 * FindTextBox then go from a character to its anchor and on to the shape. MakeInline reads a
 * descriptor in the data instead, and takes what follows as a linked file, a drawing, a bitmap or
 * a metafile. Pictures found either way end in Store, which makes the block. Both ways share
 * fRoom, the room that is left for picture data.
 */
#include "formats/word/xVergoWordPictures.h"

#include "Platform/text/Unicode.h"
#include "formats/word/xVergoWordData.h"
#include "formats/xVergoFormatPictures.h"
#include "graphics/VPainter.h"
#include "text/xVergoTextPictures.h"

using namespace oldpack;

xVergoWordPictures::xVergoWordPictures(const xVergoWordFile& inFile, platform::FileRef inFolder)
    : fFile(inFile), fLinkedFiles(std::move(inFolder)),
      fRoom(kMostPictureData + inFile.GetMain().size() + inFile.GetData().size()), fDrawings(inFile.GetMain()) {
    if (!inFile.IsWord97()) return;
    // A list of all pictures, then the drawing of each part of the document behind a byte.
    std::string_view part = inFile.GetPart(kWordDrawings);
    constexpr size_t headerSize = 8;
    // The length at 4 leaves out the header: a length of 100 hands 108 bytes to ReadRecords. A
    // rest of fewer than 8 bytes is ignored.
    while (part.size() >= headerSize) {
        const size_t size = headerSize + GetWordNumber<uint32_t>(part, 4);
        fDrawings.ReadRecords(TakeWordBytes(part, size));
        TakeWordBytes(part, 1);
    }
}

// The size is taken over when both numbers are above zero; otherwise the info keeps its defaults.
// A picture of width 0 counts as a metafile and is stored all the same, so it can also count as
// not stored.
std::u16string xVergoWordPictures::Store(const std::shared_ptr<VImageData>& inPicture, int32_t inWidth,
                                         int32_t inHeight) {
    if (!inPicture || !inPicture->HasData()) {
        counts.objects++;
        return {};
    }
    if (inPicture->GetWidth() == 0) counts.metafiles++;
    xVergoPictureInfo info;
    if (inWidth > 0 && inHeight > 0) {
        info.width = inWidth;
        info.height = inHeight;
    }
    std::u16string block = StoreTextPicture(*inPicture, info);
    if (block.empty()) counts.notStored++;
    return block;
}

// ---- In the text ----

// The writer of documents wraps a PICT into records of a metafile that mean nothing to others.
static std::string_view FindWrappedPicture(std::string_view inMetafile) {
    // The length is given because the string holds zero bytes, and the first of them would end it.
    constexpr std::string_view wrapper(
        "\x14\0\0\0\x26\6\x0F\0\x1E\0\xFF\xFF\xFF\xFF\4\0\x14\0\0\0Word\x0E\0Microsoft Word"
        "\x0E\0\0\0\x26\6\x0F\0\x12\0Word\xFF\xFF\x08\0\0\0",
        60);
    // A start behind the end would make substr throw, so short data are compared as empty. The two
    // numbers read next stand right behind the wrapper: 0x12 + 60 = 0x4E.
    if (!inMetafile.substr(std::min<size_t>(0x12, inMetafile.size())).starts_with(wrapper)) return {};
    const auto place = GetWordNumber<uint32_t>(inMetafile, 0x4E), size = GetWordNumber<uint32_t>(inMetafile, 0x52);
    return place < inMetafile.size() ? inMetafile.substr(place, size) : std::string_view();
}

// The path ends at its first zero, or is taken whole where there is none.
std::shared_ptr<VImageData> xVergoWordPictures::ReadLinkedFile(std::u16string_view inPath) {
    std::string path = platform::ToUTF8(inPath.substr(0, inPath.find(u'\0')));
    std::ranges::replace(path, '\\', '/');
    return fLinkedFiles.Read(path);
}

// What stands before the data of a picture in the text.
struct PictureDescriptor {
    enum Kind : int32_t { kLinkedFile = 94, kBitmap = 99, kShape = 100, kLinkedShape = 102 };
    int32_t kind = 0, width = 0, height = 0; // in points
    bool isEmptyFrame = false;
    std::string_view content = {};
};

// The position must not lie behind the end of the data, or substr throws; MakeInline checks that
// before.
static PictureDescriptor ReadPictureDescriptor(std::string_view inData, uint32_t inPosition) {
    constexpr int32_t whole = 1000;
    constexpr uint32_t isEmptyFrame = 0x10, isHatched = 0x40;
    const std::string_view picture = inData.substr(inPosition, GetWordNumber<uint32_t>(inData, inPosition));
    const auto get = [&](size_t place) { return int32_t(GetWordNumber<uint16_t>(picture, place)); };
    // Scales are in thousandths: a length of 2880 at 500 gives 1440, which kTwips then divides.
    // Two 16-bit numbers can multiply to more than 32 bits hold, hence the wider product.
    const auto scaled = [&](size_t length, size_t scale) {
        return int32_t(std::min<int64_t>(int64_t(get(length)) * get(scale) / whole / kTwips, INT16_MAX));
    };
    // A header length beyond the picture gives empty content instead of an exception.
    return {.kind = get(6),
            .width = scaled(0x1C, 0x20),
            .height = scaled(0x1E, 0x22),
            .isEmptyFrame = (uint32_t(get(0x2C)) & (isEmptyFrame | isHatched)) != 0,
            .content = picture.substr(std::min(size_t(get(4)), picture.size()))};
}

static std::unique_ptr<VImageData> MakeEmptyFrame(int32_t inWidth, int32_t inHeight) {
    VPictureRecorder recorder(0, 0, inWidth, inHeight);
    recorder.FrameRect(0, 0, inWidth, inHeight);
    return recorder.GetPictData();
}

std::u16string xVergoWordPictures::MakeInline(uint32_t inPosition) {
    if (inPosition >= fFile.GetData().size()) return {};
    const PictureDescriptor picture = ReadPictureDescriptor(fFile.GetData(), inPosition);
    const auto store = [&](const std::shared_ptr<VImageData>& image) {
        return Store(image, picture.width, picture.height);
    };
    // This comes before the content is looked at, so a frame that is to be shown empty doesn't
    // load its picture. Without a size there is nothing to draw, and the content is tried after
    // all.
    if (picture.isEmptyFrame && picture.width > 0 && picture.height > 0)
        return store(MakeEmptyFrame(picture.width, picture.height));
    std::string_view content = picture.content;
    const bool isLinked =
        picture.kind == PictureDescriptor::kLinkedFile || picture.kind == PictureDescriptor::kLinkedShape;
    if (isLinked) {
        // A byte with the length stands before the path. Taking both moves the content on to the
        // records of the drawing, which are the next choice when the file is not found.
        const std::string_view path = TakeWordBytes(content, TakeWordNumber<uint8_t>(content));
        if (auto linked = ReadLinkedFile(platform::ToUTF16(path))) return store(linked);
    }
    if (isLinked || picture.kind == PictureDescriptor::kShape) {
        xVergoImportEscher drawing;
        drawing.ReadRecords(content);
        // Pictures count from 1, and the first that can be made is the one that is shown.
        for (size_t i = 1; i <= drawing.CountPictures(); i++)
            if (auto image = drawing.MakePicture(i, fRoom)) return store(std::move(image));
        (isLinked ? counts.linked : counts.objects)++;
        return {};
    }
    // What no longer fits counts as an object that can't be shown. Otherwise its room is used up
    // even if no picture comes of it, so that the same data named many times come to an end.
    if (content.size() > fRoom) return store(nullptr);
    fRoom -= content.size();
    if (picture.kind == PictureDescriptor::kBitmap) return store(MakeFormatPicture(content, kDibImage));
    // The wrapped picture goes first; the metafile around it is used where there is none.
    if (const std::string_view pict = FindWrappedPicture(content); !pict.empty())
        return store(MakeFormatPicture(pict, kPictImage));
    return store(MakeFormatPicture(content, kWmfImage));
}

// ---- Beside the text ----

std::optional<xVergoWordPictures::Anchor> xVergoWordPictures::FindAnchor(int32_t inCharacter, bool inIsHeader) const {
    // The part holds one position more than it has entries, then the entries. With 64 bytes, (64 -
    // 4) / 30 gives 2 entries: 3 positions take 12 bytes, and the second entry begins at 12 + 26 =
    // 38.
    constexpr size_t entrySize = 26, positionSize = 4;
    const std::string_view part = fFile.IsWord97() ? fFile.GetPart(inIsHeader ? kWordHeaderAnchors : kWordAnchors) : "";
    const size_t count = part.size() > positionSize ? (part.size() - positionSize) / (entrySize + positionSize) : 0;
    const auto placeOf = [&](size_t i) { return GetWordNumber<int32_t>(part, i * positionSize); };
    // Finds the first position that is not before the character, which needs positions in
    // ascending order. Then it has to match exactly.
    size_t first = 0;
    for (size_t last = count; first < last;) {
        const size_t middle = (first + last) / 2;
        if (placeOf(middle) < inCharacter)
            first = middle + 1;
        else
            last = middle;
    }
    if (first == count || placeOf(first) != inCharacter) return {};
    const std::string_view entry = part.substr((count + 1) * positionSize + first * entrySize, entrySize);
    const auto get = [&](size_t place) { return int64_t(GetWordNumber<int32_t>(entry, place)) / kTwips; };
    // Sides in the wrong order give 0, which Store takes as no size.
    const auto size = [](int64_t length) { return int32_t(std::clamp<int64_t>(length, 0, INT16_MAX)); };
    return Anchor{GetWordNumber<uint32_t>(entry, 0), size(get(12) - get(4)), size(get(16) - get(8))};
}

std::u16string xVergoWordPictures::MakeDrawn(int32_t inCharacter, bool inIsHeader) {
    const auto anchor = FindAnchor(inCharacter, inIsHeader);
    const xVergoImportEscher::Shape* shape = anchor ? fDrawings.FindShape(anchor->shape) : nullptr;
    // A shape that has a name but no picture of its own stands for a linked file.
    if (shape && !shape->picture && !shape->name.empty()) {
        if (auto linked = ReadLinkedFile(shape->name)) return Store(linked, anchor->width, anchor->height);
        counts.linked++;
        return {};
    }
    if (!shape || !shape->picture) {
        counts.objects++;
        return {};
    }
    return Store(fDrawings.MakePicture(shape->picture, fRoom), anchor->width, anchor->height);
}

// Changes no counts, so it may be asked before MakeDrawn without counting a shape twice.
std::optional<xVergoWordFile::Range> xVergoWordPictures::FindTextBox(int32_t inCharacter, bool inIsHeader) const {
    const auto anchor = FindAnchor(inCharacter, inIsHeader);
    const xVergoImportEscher::Shape* shape = anchor ? fDrawings.FindShape(anchor->shape) : nullptr;
    // The upper half is the number of the box, from 1: 0x20000 is box 2, which lies between
    // positions 1 and 2. A 0 means that there is no box.
    const size_t number = shape ? shape->text >> 16 : 0;
    if (number == 0) return {};
    const std::string_view places = fFile.GetPart(inIsHeader ? kWordHeaderTextBoxes : kWordTextBoxes);
    const auto story = fFile.GetStory(inIsHeader ? xVergoWordFile::kHeaderBoxes : xVergoWordFile::kTextBoxes);
    // Positions count from the start of the story and are kept inside it: in a story from 500 to
    // 600, a position of 150 gives 600.
    const auto place = [&](size_t i) {
        return story.start + std::clamp(GetWordNumber<int32_t>(places, i * 4), 0, story.end - story.start);
    };
    return xVergoWordFile::Range{place(number - 1), place(number)};
}
