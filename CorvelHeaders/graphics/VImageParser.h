// Where the library's own readers of image formats come in: one for each format, made over a stream that stays its
// owner's. They are asked for what the system's importers could not read. So far none gives an image.
#pragma once

#include "core/VObject.h"

#include <memory>

namespace oldpack {

class VImageData;

class VImageParser : public VObject {
public:
    explicit VImageParser(VStream& ioStream) : fStream(ioStream) {}

    static std::unique_ptr<VImageParser> Create(int32_t inImageKind, VStream& ioStream); // null for a kind without one

    virtual std::unique_ptr<VImageData> GetPictImage();
    virtual std::unique_ptr<VImageData> GetMetafileImage();
    virtual VResult OpenImage() { return VE_NOT_IMPLEMENTED; }
    virtual void CloseImage() {}

protected:
    VStream& fStream;
};

class VPictParser : public VImageParser {
public:
    using VImageParser::VImageParser;

    VResult OpenImage() override;
    void CloseImage() override;

private:
    int64_t fSize = -1; // of the data, while the stream is open
};

} // namespace oldpack
