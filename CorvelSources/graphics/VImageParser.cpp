/*
 * Picks the parser for an image kind and, for the two picture kinds, opens and closes the stream
 * that it reads.
 */
#include "graphics/VImageParser.h"

#include "core/VStream.h"
#include "graphics/VPicture.h"

namespace oldpack {

std::unique_ptr<VImageParser> VImageParser::Create(int32_t inImageKind, VStream& ioStream) {
    switch (inImageKind) {
    case kPictImage:
    case kMoviePictImage: return std::make_unique<VPictParser>(ioStream);
    case kEmfImage:
    case kWmfImage:
    case kDxfImage:
    case kEpsfImage:
    case kBmpImage:
    case kGifImage:
    case kPcxImage:
    case kJpegImage:
    case kTiffImage:
    case kPixelImage: return std::make_unique<VImageParser>(ioStream);
    default: return nullptr;
    }
}

std::unique_ptr<VImageData> VImageParser::GetPictImage() { return nullptr; }
std::unique_ptr<VImageData> VImageParser::GetMetafileImage() { return nullptr; }

VResult VPictParser::OpenImage() {
    // A negative fSize means closed. It is set after the stream has opened, so a failed open
    // leaves the parser closed and can be tried again.
    if (fSize >= 0) return VE_IN_USE;
    if (const VResult error = fStream.DoOpenReading()) return error;
    fSize = fStream.DoGetSize();
    fStream.SetByteOrders(kBigEndian, -3);
    return VE_OK;
}

void VPictParser::CloseImage() {
    // Closing twice, or without a successful open, does nothing.
    if (fSize < 0) return;
    fStream.DoCloseReading();
    fSize = -1;
}

} // namespace oldpack
