/*
 * Stores pictures in the binary form that Word documents use for drawings and appends them to one
 * stream. Add chooses a format that others can read, wraps the data as a blip, and puts a header
 * and a shape in front of it. WriteRecord builds the nested records, always from the inside out,
 * because a record begins with the size of its content.
 */
#include "formats/word/xVergoWordPictureWriter.h"

#include "Platform/Compression.h"
#include "graphics/VPicture.h"
#include "host/VEngine.h"
#include "text/xVergoProperties.h"

#include <algorithm>

using namespace oldpack;

// ---- Their data ----

struct WordBlip {          // how drawings name a kind of picture
    std::string_view word; // and RTF
    uint8_t kind;
    uint16_t record, instance;
    bool isMetafile;
};
constexpr WordBlip kBlips[] = {{"emfblip", 2, 0xF01A, 0x3D4, true},
                               {"wmetafile8", 3, 0xF01B, 0x216, true},
                               {"macpict", 4, 0xF01C, 0x542, true},
                               {"jpegblip", 5, 0xF01D, 0x46A, false},
                               {"pngblip", 6, 0xF01E, 0x6E0, false}};

struct WordImage {
    const WordBlip* blip = nullptr; // null: nobody else can draw it
    std::string data = {};
};

static const WordBlip* FindBlip(std::string_view inWord) {
    const auto* blip = std::ranges::find(kBlips, inWord, &WordBlip::word);
    return blip == std::end(kBlips) ? nullptr : blip;
}

// Empty data gives an image without a blip, as an unknown word does, and callers test only for
// that.
static WordImage MakeWordImage(std::string_view inWord, std::span<const uint8_t> inData) {
    if (inData.empty()) return {};
    return {FindBlip(inWord), {inData.begin(), inData.end()}};
}

// Tries the best form first. The engine's export is used only if its word is in kBlips; otherwise
// the picture goes on to the next ways. An EMF is taken as stored, and everything else is drawn as
// a PICT. If that holds a photo or pixels, these are taken out as JPEG or PNG, and the PICT itself
// is the last resort.
static WordImage MakeWordImage(const VImageData& inPicture) {
    if (const auto* hosts = dynamic_cast<const CRVL_VPictureData*>(&inPicture)) {
        VStr<63> word;
        const platform::Buffer data = gEngine->ExportHostPicture(hosts->GetPicture(), word);
        const WordImage image = MakeWordImage(word.ToUTF8(), {data.Data(), data.Size()});
        if (image.blip) return image;
    }
    if (inPicture.GetImageKind() == kEmfImage)
        return MakeWordImage("emfblip", static_cast<const VStoredImage&>(inPicture).GetData());
    const platform::PictureData drawing = inPicture.ToPict();
    const std::span<const uint8_t> photo = platform::PhotoIn(drawing);
    if (!photo.empty()) return MakeWordImage("jpegblip", photo);
    if (const auto pixels = platform::PixelsIn(drawing)) return {FindBlip("pngblip"), *pixels};
    return MakeWordImage("macpict", drawing);
}

// ---- Records ----

static void WriteRecord(xVergoWordBytes& ioData, uint32_t inVersion, uint32_t inInstance, uint32_t inKind,
                        std::string_view inContent) {
    // The version has the low 4 bits and the instance the 12 above, so instance 0x6E0 with version
    // 0 gives 0x6E00. The size below leaves out these eight bytes of header.
    ioData.Word(inVersion | inInstance << 4);
    ioData.Word(inKind);
    ioData.Long(uint32_t(inContent.size()));
    ioData.Data(inContent);
}

// Names the data, so that a picture that is there twice is known.
static std::string MakeBlipName(const std::string& inData) {
    xVergoWordBytes name;
    name.Long8(std::hash<std::string>()(inData));
    name.Long8(inData.size());
    return name.Take();
}

// The image must have a blip. Metafiles are deflated and need both sizes, their bounds and their
// extent, where 72 points make 914400 units. JPEG and PNG are compressed already and follow a
// single byte as they are.
static std::string MakeBlip(const WordImage& inImage, int32_t inWidth, int32_t inHeight) {
    constexpr uint32_t noFilter = 0xFE, emu = 12700; // in a point
    xVergoWordBytes blip;
    blip.Data(MakeBlipName(inImage.data));
    if (inImage.blip->isMetafile) {
        const std::vector<uint8_t> compressed =
            platform::Deflate({reinterpret_cast<const uint8_t*>(inImage.data.data()), inImage.data.size()});
        blip.Long(uint32_t(inImage.data.size()));
        for (const int32_t side : {0, 0, inWidth, inHeight}) blip.Long(uint32_t(side));
        blip.Long(uint32_t(inWidth) * emu);
        blip.Long(uint32_t(inHeight) * emu);
        blip.Long(uint32_t(compressed.size()));
        blip.Byte(0); // deflated
        blip.Byte(noFilter);
        blip.Data({reinterpret_cast<const char*>(compressed.data()), compressed.size()});
    } else {
        blip.Byte(0xFF);
        blip.Data(inImage.data);
    }
    xVergoWordBytes record;
    WriteRecord(record, 0, inImage.blip->instance, inImage.blip->record, blip.GetData());
    return record.Take();
}

static std::string MakeShape() { // a frame for the one picture behind it
    constexpr uint32_t pictureFrame = 75, isPicture = 0x4104, hasAnchorAndKind = 0xA00;
    xVergoWordBytes shape, options, anchor, content;
    shape.Long(1025);
    shape.Long(hasAnchorAndKind);
    options.Word(isPicture);
    // The number of the picture, counted from 1. Each shape has just its own behind it.
    options.Long(1);
    anchor.Long(0x80000000);
    WriteRecord(content, 2, pictureFrame, 0xF00A, shape.GetData());
    WriteRecord(content, 3, 1, 0xF00B, options.GetData());
    WriteRecord(content, 0, 0, 0xF010, anchor.GetData());
    xVergoWordBytes record;
    // Version 15 marks a record that contains other records.
    WriteRecord(record, 15, 0, 0xF004, content.GetData());
    return record.Take();
}

// Returns false for a picture without a usable format, and then neither the stream nor outPlace is
// touched. Width and height are in points.
bool xVergoWordPictureWriter::Add(const VImageData& inPicture, int32_t inWidth, int32_t inHeight, uint32_t& outPlace) {
    const WordImage image = MakeWordImage(inPicture);
    if (!image.blip) return false;
    const std::string blip = MakeBlip(image, inWidth, inHeight);
    xVergoWordBytes entry;
    entry.Byte(image.blip->kind);
    entry.Byte(image.blip->kind);
    // The same name as inside the blip, made from the same data, so the two agree.
    entry.Data(MakeBlipName(image.data));
    entry.Word(0xFF);
    entry.Long(uint32_t(blip.size()));
    entry.Long(1); // one shape uses it
    entry.Long(0);
    entry.Long(0);
    entry.Data(blip);

    constexpr uint32_t headerSize = 68, shapeFollows = 100, whole = 1000;
    // The header has only 16 bits for a side: 100 points become 2000 twips, and larger sides end
    // at 32767.
    const auto twips = [](int32_t points) { return uint32_t(std::clamp(points * kTwips, 0, INT16_MAX)); };
    xVergoWordBytes picture;
    picture.FillTo(headerSize);
    picture.PutWord(0x04, headerSize);
    picture.PutWord(0x06, shapeFollows);
    picture.PutWord(0x1C, twips(inWidth));
    picture.PutWord(0x1E, twips(inHeight));
    picture.PutWord(0x20, whole);
    picture.PutWord(0x22, whole);
    picture.Data(MakeShape());
    WriteRecord(picture, 2, image.blip->kind, 0xF007, entry.GetData());
    // Comes last, since only now is the whole size known, header included.
    picture.PutLong(0, picture.GetSize());

    // Taken before the data is added, so it points to the header of this picture.
    outPlace = fStream.GetSize();
    fStream.Data(picture.GetData());
    return true;
}
