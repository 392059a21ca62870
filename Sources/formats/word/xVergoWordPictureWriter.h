// The pictures of a Word document, which lie in a stream of their own.
#pragma once

#include "formats/word/xVergoWordBytes.h"

namespace oldpack {
class VImageData;
}

class xVergoWordPictureWriter {
public:
    // In the size that it is shown in, in points. Answers its place; false for what nobody else can draw.
    bool Add(const oldpack::VImageData& inPicture, int32_t inWidth, int32_t inHeight, uint32_t& outPlace);

    std::string TakeStream() { return fStream.Take(); }

private:
    xVergoWordBytes fStream;
};
