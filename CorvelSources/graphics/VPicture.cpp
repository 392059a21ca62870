/*
 * Holds pictures in several forms and moves them between files, memory, streams and the host.
 * Stored kinds keep their bytes in fBytes, whereas the host's kind keeps only a handle and asks
 * the engine for everything else. PICT is the common form: ToPict converts to it, and VPictData
 * builds on that when it is given another kind. Reading replaces the old content, and blocks from
 * a stream are disposed of here, after their lock has ended. VPicture takes ownership of such data
 * and its size from it.
 */
#include "graphics/VPicture.h"

#include "core/VMemoryMgr.h"
#include "core/VStream.h"
#include "graphics/VImageParser.h"
#include "graphics/VQuickTime.h"
#include "host/VEngine.h"
#include "system/VFile.h"
#include "system/VFileStream.h"

namespace oldpack {

// Returns empty data for the kind, or null for a kind that has no class here, so the result must
// be checked.
std::unique_ptr<VImageData> VImageData::Create(int32_t inImageKind) {
    switch (inImageKind) {
    case kPictImage:
    case kMoviePictImage: return std::make_unique<VPictData>();
    case kEmfImage: return std::make_unique<VEmfData>();
    case kPixelImage: return std::make_unique<VPixelData>();
    case kHostImage: return std::make_unique<CRVL_VPictureData>();
    default: return nullptr;
    }
}

// ---- Stored bytes ----

// A kind before the value, when it is asked for; then the data behind their size.
static VResult WriteImage(const VImageData& inImage, std::span<const uint8_t> inData, VStream& ioStream,
                          intptr_t inParam) {
    if (inParam == VValue::kTag) {
        ioStream.PutLong(kImageValue);
        ioStream.PutLong(inImage.GetImageKind());
    }
    ioStream.PutLong(int32_t(inData.size()));
    return ioStream.PutData(inData.data(), uint32_t(inData.size()));
}

VResult VStoredImage::ReadFromStream(VStream& ioStream, intptr_t) {
    fBytes.reset();
    const VBlockID block = ioStream.GetBlock();
    // No block need not be an error; the stream's own result decides. The image has lost its old
    // bytes either way.
    if (!block) return ioStream.GetLastError();
    // The lock lives only within this statement, so the block is unlocked again before it is
    // disposed of.
    if (const VBlockLock data(block); data) SetDataFromBytes(data.Data(), data.Size());
    gMemory->DisposeHandle(block);
    return VE_OK;
}

VResult VStoredImage::WriteToStream(VStream& ioStream, intptr_t inParam) const {
    return WriteImage(*this, GetData(), ioStream, inParam);
}

// ---- PICT ----

int32_t VPictData::GetWidth() const {
    // Read from the picture's frame. Data without a valid frame gives 0, which DrawPicture takes
    // as nothing to draw.
    const auto frame = platform::PictureFrame(GetData());
    return frame ? frame->Width() : 0;
}

int32_t VPictData::GetHeight() const {
    const auto frame = platform::PictureFrame(GetData());
    return frame ? frame->Height() : 0;
}

void VPictData::ConvertFrom(const VImageData& inSource) {
    // Another PICT passes on its fBytes without a conversion. This comes before the reset, so
    // converting from itself does not lose the data.
    if (const auto* picture = dynamic_cast<const VPictData*>(&inSource)) {
        fBytes = picture->fBytes;
        return;
    }
    fBytes.reset();
    if (platform::PictureData picture = inSource.ToPict(); !picture.empty()) SetData(std::move(picture));
}

// The library's own parsers come after the system's importers.
static std::unique_ptr<VImageData> ParseFile(VFile& ioFile, std::unique_ptr<VImageData> (VImageParser::*inGetImage)()) {
    // Each kind listed here must be one that VImageParser::Create can make, as its result is used
    // without a check.
    static constexpr struct {
        VCode fileKind;
        VImageKind imageKind;
    } kKinds[] = {{"BMP "_code, kBmpImage},  {"DXF "_code, kDxfImage},  {"EMF "_code, kEmfImage},
                  {"EPSF"_code, kEpsfImage}, {"GIF "_code, kGifImage},  {"JPEG"_code, kJpegImage},
                  {"PCX "_code, kPcxImage},  {"PICT"_code, kPictImage}, {"QTIM"_code, kMoviePictImage},
                  {"TIFF"_code, kTiffImage}, {"WMF "_code, kWmfImage}};
    for (const auto& [fileKind, imageKind] : kKinds) {
        if (fileKind != ioFile.GetKind()) continue;
        VFileStream stream(&ioFile);
        // The parser is a temporary that lasts until the image has been made, and the stream
        // outlives it.
        return (VImageParser::Create(imageKind, stream).get()->*inGetImage)();
    }
    return nullptr;
}

void VPictData::ImportFile(VFile& inFile) {
    fBytes.reset();
    VResult result;
    auto picture = VQuickTime::ImportFileAsPicture(inFile, result);
    SetError(result);
    if (picture)
        SetData(std::move(*picture));
    else if (const auto image = ParseFile(inFile, &VImageParser::GetPictImage))
        ConvertFrom(*image);
}

// The header that a BMP file has before its data. It tells where the pixels begin: behind a record and its colours.
static std::vector<uint8_t> ToBmpFile(std::span<const uint8_t> inDib) {
    constexpr uint32_t kHeaderSize = 14, kOldRecordSize = 12, kRecordSize = 40, kMasks = 3;
    // The fields read below reach up to byte 35, so shorter data is refused at once.
    if (inDib.size() < kRecordSize) return {};
    // Reads a little-endian number from its highest byte down: 28 00 00 00 in hex gives 40.
    const auto number = [&](size_t place, size_t size) {
        uint32_t value = 0;
        while (size--) value = value << 8 | inDib[place + size];
        return value;
    };
    const uint32_t recordSize = number(0, 4);
    const bool isOld = recordSize == kOldRecordSize;
    const uint32_t depth = number(isOld ? 10 : 14, 2);
    // Up to 8 bits per pixel there is a colour table, with 256 entries at 8 bits. A newer record
    // may give its own count, which then replaces this one.
    uint64_t colors = depth <= 8 ? 1u << depth : 0;
    if (!isOld && number(32, 4)) colors = number(32, 4);
    // A 40-byte record may be followed by three masks of 4 bytes each; they come before the
    // colours.
    const uint64_t masks = recordSize == kRecordSize && number(16, 4) == kMasks ? 12 : 0;
    // With a 40-byte record and 256 colours this is 14 + 40 + 1024 = 1078. Old tables have 3 bytes
    // for a colour, newer ones 4.
    const uint64_t pixels = kHeaderSize + recordSize + masks + colors * (isOld ? 3 : 4);
    // The sum is made in 64 bits, so a huge colour count can't wrap round and pass this test.
    if (pixels > kHeaderSize + inDib.size()) return {};

    std::vector<uint8_t> file{'B', 'M'};
    // The file's size, a reserved zero and the place of the pixels, 4 bytes each with the lowest
    // first. With the two letters they make up the 14 bytes.
    for (const uint64_t value : {uint64_t(kHeaderSize + inDib.size()), uint64_t(0), pixels})
        for (int shift = 0; shift < 32; shift += 8) file.push_back(uint8_t(value >> shift));
    file.insert(file.end(), inDib.begin(), inDib.end());
    return file;
}

void VPictData::ImportData(const void* inData, uint32_t inSize, int32_t inImageKind) {
    fBytes.reset();
    std::span<const uint8_t> data(static_cast<const uint8_t*>(inData), inSize);
    // Declared outside the switch because data becomes a view of it and is read after the switch.
    std::vector<uint8_t> file;
    switch (inImageKind) {
    case kDibImage: data = file = ToBmpFile(data); break;
    case kPictImage:
    case kBmpImage:
    case kGifImage:
    case kJpegImage:
    case kTiffImage:
    case kPngImage:
    case kPhotoshopImage: break;
    default: return SetError(VE_BAD_IMAGE);
    }
    VResult result;
    if (auto picture = VQuickTime::ImportDataAsPicture(data, result)) SetData(std::move(*picture));
    SetError(result);
}

void VPictData::WriteHex(VStream& ioStream) const {
    if (HasData()) ioStream.PutHexDump(GetData().data(), GetDataSize());
}

VResult VPictData::ReadHex(VStream& ioStream, uint8_t inTerminator) {
    fBytes.reset();
    VBlockID block = 0;
    const VResult result = ioStream.ReadHexData(block, inTerminator);
    // Whatever was read is kept even if the result is an error, which the caller still gets.
    if (const VBlockLock data(block); data) SetDataFromBytes(data.Data(), data.Size());
    if (block) gMemory->DisposeHandle(block);
    return result;
}

// ---- Other kinds ----

void VEmfData::ConvertFrom(const VImageData& inSource) {
    // Only another metafile can be taken over; any other source leaves this one empty.
    const auto* metafile = dynamic_cast<const VEmfData*>(&inSource);
    fBytes = metafile ? metafile->fBytes : nullptr;
}

void VEmfData::ImportFile(VFile& inFile) {
    fBytes.reset();
    if (const auto image = ParseFile(inFile, &VImageParser::GetMetafileImage)) ConvertFrom(*image);
}

platform::PictureData VPixelData::ToPict() const {
    // Without pixels the result is an empty picture, which VPictData::ConvertFrom does not store.
    if (!fPixels) return {};
    const platform::Rect bounds = fPixels->Bounds();
    const auto recorder = platform::RecordPicture(bounds);
    recorder->GetPort().CopyImage(fPixels->Image(), bounds, bounds, {});
    return recorder->EndRecording();
}

// ---- The host's ----

CRVL_VPictureData::CRVL_VPictureData() : fPicture(gEngine->NewHostPicture()) {}

CRVL_VPictureData::~CRVL_VPictureData() {
    // A handle that is not owned is left for its owner to release.
    if (fOwns && fPicture) gEngine->ReleaseHostPicture(fPicture);
}

// The caller gets the old handle and must see to its release. A new picture takes its place, so
// this object stays usable.
QoPicture CRVL_VPictureData::DetachData() { return std::exchange(fPicture, gEngine->NewHostPicture()); }

// The data is copied into a new host picture, so each object has a handle of its own to release.
std::unique_ptr<VValue> CRVL_VPictureData::Clone() const {
    const platform::Buffer data = gEngine->GetHostPictureData(fPicture);
    auto copy = std::make_unique<CRVL_VPictureData>();
    gEngine->SetHostPictureData(copy->fPicture, data.Data(), uint32_t(data.Size()));
    return copy;
}

int32_t CRVL_VPictureData::GetWidth() const { return gEngine->GetHostPictureWidth(fPicture); }
int32_t CRVL_VPictureData::GetHeight() const { return gEngine->GetHostPictureHeight(fPicture); }

platform::PictureData CRVL_VPictureData::ToPict() const {
    const platform::Buffer data = gEngine->GetHostPictureData(fPicture);
    // Data that can't be imported gives an empty picture instead of an error.
    return platform::ImportImage({data.Data(), data.Size()}).value_or(platform::PictureData());
}

VResult CRVL_VPictureData::ReadFromStream(VStream& ioStream, intptr_t) {
    const VBlockID block = ioStream.GetBlock();
    // Unlike a stored image, the old picture stays when the stream gives no block.
    if (!block) return ioStream.GetLastError();
    {
        // The braces end the lock before the block is disposed of.
        const VBlockLock data(block);
        gEngine->SetHostPictureData(fPicture, data.Data(), data.Size());
    }
    gMemory->DisposeHandle(block);
    return VE_OK;
}

VResult CRVL_VPictureData::WriteToStream(VStream& ioStream, intptr_t inParam) const {
    const platform::Buffer data = gEngine->GetHostPictureData(fPicture);
    // Writes the same layout as the stored kinds, a size followed by the data, which
    // ReadFromStream takes back as a block.
    return WriteImage(*this, {data.Data(), data.Size()}, ioStream, inParam);
}

// ---- The shape ----

VPicture::VPicture(std::unique_ptr<VImageData> inData) : fData(std::move(inData)) {
    // The shape starts at the picture's own size; without data, none is set here.
    if (fData) SetSize(fData->GetWidth(), fData->GetHeight());
}

} // namespace oldpack
