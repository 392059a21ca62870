#include "formats/xVergoFormatPictures.h"

#include "host/VEngine.h"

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
