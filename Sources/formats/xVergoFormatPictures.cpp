#include "formats/xVergoFormatPictures.h"

#include "Platform/files/Files.h"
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
    const QoPicture picture = gEngine->NewHostPicture(inData.data(), size);
    return picture ? std::make_unique<CRVL_VPictureData>(picture) : nullptr;
}

static platform::FileRef FindLinkedFile(const std::string& inPath, const platform::FileRef& inFolder) {
    if (inPath.starts_with('/') || inPath.find(':') != inPath.npos)
        return platform::FromOutsidePath(platform::ToUTF16(inPath));
    return inFolder.IsSet() ? platform::FileRef(inFolder.Path() + '/' + inPath) : platform::FileRef();
}

// Devices and pipes are no files to read, they may never end.
static std::string ReadRegularFile(const platform::FileRef& inFile) {
    constexpr int64_t largest = 1 << 28;
    std::error_code error;
    std::string bytes;
    if (!std::filesystem::is_regular_file(inFile.Path(), error) || platform::FileSize(inFile) > largest) return {};
    return platform::ReadWholeFile(inFile, bytes) ? std::string() : bytes;
}

std::unique_ptr<VImageData> ReadLinkedPicture(std::string_view inPath, const platform::FileRef& inFolder) {
    constexpr std::string_view address = "file://";
    if (inPath.starts_with(address)) inPath.remove_prefix(address.size());
    std::string bytes = ReadRegularFile(FindLinkedFile(std::string(inPath), inFolder));
    if (bytes.empty()) bytes = ReadRegularFile(FindLinkedFile(DecodePercents(inPath), inFolder));
    auto picture = MakeFormatPicture(bytes, kHostImage);
    return picture && picture->GetWidth() > 0 && picture->GetHeight() > 0 ? std::move(picture) : nullptr;
}
