// Little-endian data in the making.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Builds a block of little-endian data in a string. Values are added at the end, and the Put
// methods later write over places that exist already, such as offsets that become known only when
// the rest is there. Except for PutData they don't check or enlarge the block, so FillTo or an
// earlier value must have made the room. Take moves the string out and comes last.
class xVergoWordBytes {
public:
    void Byte(uint32_t inValue) { fData += char(inValue); }
    void Word(uint32_t inValue) { Append(inValue, 2); }
    void Long(uint32_t inValue) { Append(inValue, 4); }
    void Long8(uint64_t inValue) { Append(inValue, 8); }
    void Data(std::string_view inData) { fData += inData; }
    void Text(std::u16string_view inText) {
        size_t at = fData.size();
        fData.resize(at + 2 * inText.size());
        for (const char16_t c : inText) {
            fData[at++] = char(c);
            fData[at++] = char(c >> 8);
        }
    }

    void FillTo(size_t inSize) { // with zeros, when it is shorter
        if (fData.size() < inSize) fData.resize(inSize);
    }
    // With a unit of 64, 130 bytes grow to 192 and 128 stay. The unit must not be 0.
    void Align(size_t inUnit) { fData.resize((fData.size() + inUnit - 1) / inUnit * inUnit); }

    // What is known later than its place.
    void PutByte(size_t inAt, uint32_t inValue) { Put(inAt, inValue, 1); }
    void PutWord(size_t inAt, uint32_t inValue) { Put(inAt, inValue, 2); }
    void PutLong(size_t inAt, uint32_t inValue) { Put(inAt, inValue, 4); }
    void PutData(size_t inAt, std::string_view inData) { fData.replace(inAt, inData.size(), inData); }
    void PutLong8(size_t inAt, uint64_t inValue) { Put(inAt, inValue, 8); }

    uint32_t GetSize() const { return uint32_t(fData.size()); }
    const std::string& GetData() const { return fData; }
    std::string Take() { return std::move(fData); }

private:
    void Append(uint64_t inValue, size_t inBytes) {
        fData.resize(fData.size() + inBytes);
        Put(fData.size() - inBytes, inValue, inBytes);
    }
    void Put(size_t inAt, uint64_t inValue, size_t inBytes) {
        // The lowest byte goes first: 0x1234 in two bytes becomes 34 12. Higher bits that don't
        // fit are dropped.
        for (size_t i = 0; i < inBytes; i++) fData[inAt + i] = char(inValue >> 8 * i);
    }

    std::string fData;
};
