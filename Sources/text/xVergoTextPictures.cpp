#include "text/xVergoTextPictures.h"

#include "core/VMemoryStreams.h"
#include "graphics/VPicture.h"

#include <algorithm>

using namespace oldpack;

std::u16string StoreTextPicture(const VValue& inPicture, const xVergoPictureInfo& inInfo) {
    const auto* data = dynamic_cast<const VImageData*>(&inPicture);
    if (!data) return {};
    VBlockID block = 0;
    VHandleStream stream(&block);
    stream.DoOpenWriting();
    const VResult written = stream.PutValue(inPicture, true);
    stream.DoCloseWriting(true);
    std::u16string text;
    if (!written) {
        const VBlockLock bytes(block);
        constexpr int16_t stretched = 5;
        xVergoPictureObject object;
        object.naturalWidth = data->GetWidth();
        object.naturalHeight = data->GetHeight();
        object.width = inInfo.width == -1 ? object.naturalWidth : inInfo.width;
        object.height = inInfo.height == -1 ? object.naturalHeight : inInfo.height;
        object.mode = inInfo.mode == -1 ? stretched : int16_t(inInfo.mode);
        object.keep = inInfo.keep;
        object.id = xVergoPictureObject::NewID();
        object.data = bytes.Bytes();
        object.AppendTo(text);
    }
    gMemory->DisposeHandle(block);
    return text;
}

std::shared_ptr<VPicture> GetTextPicture(xVergoEngine& ioText, const xVergoPictureObject& inObject) {
    if (std::shared_ptr<VPicture> picture = ioText.GetCachedPicture(inObject.id)) return picture;
    VPtrStream stream(inObject.data.data(), uint32_t(inObject.data.size()));
    stream.SetByteOrders(inObject.byteOrder, kBigEndian);
    stream.DoOpenReading();
    std::unique_ptr<VValue> value = stream.GetValue();
    if (!value || value->GetValueKind() != kImageValue) return nullptr;
    std::unique_ptr<VImageData> data(static_cast<VImageData*>(value.release()));
    auto picture = std::make_shared<VPicture>(std::move(data));
    if (inObject.id) ioText.CachePicture(inObject.id, picture);
    return picture;
}

std::shared_ptr<VPicture> xVergoEngine::GetCachedPicture(uint32_t inID) const {
    const auto found = fPictures.find(inID);
    return found == fPictures.end() ? nullptr : found->second;
}

void xVergoEngine::CachePicture(uint32_t inID, std::shared_ptr<VPicture> inPicture) {
    fPictures[inID] = std::move(inPicture);
}

int64_t xVergoEngine::GetPictureCacheSize() const {
    int64_t size = 0;
    for (const auto& [id, picture] : fPictures)
        if (const auto* data = dynamic_cast<const VStoredImage*>(picture->GetData())) size += data->GetDataSize();
    return size;
}
