// Walks the changes of formatting that Word documents store, one after the other.
//
//     for (xVergoWordSprms sprms(bytes, isWord97); sprms.Next();)
//         if (sprms.GetCode() == kSprmBold) ...
//
// Those of Word 6 and 95 have the codes of Word 97, and so have later ones that say the same. Where there are many, as
// in rows of many cells, a single one tells where they are in the data stream: they take its place.
#pragma once

#include "formats/word/xVergoWordFormat.h"

#include <string_view>

class xVergoWordSprms {
public:
    xVergoWordSprms(std::string_view inData, bool inIsWord97, std::string_view inDataStream = {})
        : fData(inData), fIsWord97(inIsWord97), fStream(inDataStream) {}

    bool Next(); // false at the end, and where the data are damaged

    uint16_t GetCode() const { return fCode; }
    bool IsWord97() const { return fIsWord97; }
    std::string_view GetOperand() const { return fOperand; }        // without its size
    int32_t GetNumber(size_t inPlace = 0, size_t inSize = 4) const; // with its sign; 0 behind the end
    uint32_t GetUnsigned(size_t inPlace = 0, size_t inSize = 4) const;

private:
    bool ReadCode();
    size_t ReadSize();
    bool ReadNext();
    void Enter(size_t inPlace); // in the data stream

    std::string_view fData; // what is left
    bool fIsWord97;
    std::string_view fStream, fBehind = {}; // what follows those of the stream
    uint16_t fCode = 0;
    int32_t fSize = 0; // of the operand; or one of these
    enum : int32_t { kByteSize = -1, kWordSize = -2 };
    std::string_view fOperand;
};
