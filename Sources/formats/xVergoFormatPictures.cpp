/*
 * Makes pictures that can be drawn out of bytes, and finds those in files that a document links
 * to. A link goes from Read through Load to ReadFile, and the result stays in a map, even an empty
 * one, so that a path is loaded once. All pictures of one reader share the same room, which
 * shrinks with each use.
 */
#include "formats/xVergoFormatPictures.h"

#include "Platform/text/Unicode.h"
#include "formats/xVergoFormatData.h"
#include "host/VEngine.h"

#include <filesystem>

using namespace oldpack;

std::unique_ptr<VImageData> MakeFormatPicture(std::string_view inData, VImageKind inKind) {
    const auto size = uint32_t(inData.size());
    if (size == 0) return nullptr;
    if (inKind == kPictImage) return std::make_unique<VPictData>(inData.data(), size);
    if (inKind == kEmfImage) return std::make_unique<VEmfData>(inData.data(), size);
    if (inKind == kDibImage) {
        auto picture = std::make_unique<VPictData>();
        picture->ImportData(inData.data(), size, kDibImage);
        if (picture->HasData()) return picture;
    }
    // Bytes of a bitmap that gave no picture above come here, too.
    const QoPicture picture = gEngine->NewHostPicture(inData.data(), size);
    return picture ? std::make_unique<CRVL_VPictureData>(picture) : nullptr;
}

static platform::FileRef FindLinkedFile(const std::string& inPath, const platform::FileRef& inFolder) {
    if (inPath.starts_with('/') || inPath.find(':') != inPath.npos)
        return platform::FromOutsidePath(platform::ToUTF16(inPath));
    return inFolder.IsSet() ? platform::FileRef(inFolder.Path() + '/' + inPath) : platform::FileRef();
}

// Devices and pipes are no files to read, they may never end.
std::string xVergoLinkedPictures::ReadFile(const std::string& inPath) const {
    const platform::FileRef file = FindLinkedFile(inPath, fFolder);
    std::error_code error;
    std::string bytes;
    // The size is compared before anything is read, so a file beyond the room that is left takes
    // no memory.
    if (!std::filesystem::is_regular_file(file.Path(), error) || platform::FileSize(file) > int64_t(fRoom)) return {};
    return platform::ReadWholeFile(file, bytes) ? std::string() : bytes;
}

xVergoLinkedPictures::Picture xVergoLinkedPictures::Load(std::string_view inPath) const {
    constexpr std::string_view address = "file://";
    if (inPath.starts_with(address)) inPath.remove_prefix(address.size());
    std::string bytes = ReadFile(std::string(inPath));
    // File names may have percent signs of their own: the path is tried as written, and decoded
    // only when that gave no bytes.
    if (bytes.empty()) bytes = ReadFile(DecodePercents(inPath));
    auto picture = MakeFormatPicture(bytes, kHostImage);
    if (!picture || picture->GetWidth() <= 0 || picture->GetHeight() <= 0) return {};
    return {std::move(picture), bytes.size()};
}

std::shared_ptr<VImageData> xVergoLinkedPictures::Read(std::string_view inPath) {
    auto known = fPictures.find(inPath);
    if (known == fPictures.end()) known = fPictures.emplace(inPath, Load(inPath)).first;
    const Picture& picture = known->second;
    // A known picture takes its size again with each use: of 256 MB, one of 100 MB is given twice,
    // and then no more.
    if (picture.size > fRoom) return nullptr;
    fRoom -= picture.size;
    return picture.data;
}
