// Reads the streams of a compound file that lies in memory.
//
//     xVergoOleReader file(bytes);
//     if (file.Open() == xVergoOleReader::kOpen) text = file.OpenStream("WordDocument").data;
//
// Damage costs the rest of a stream, never more time or memory than the file has sectors.
#pragma once

#include "formats/word/xVergoOleFile.h"

#include <string>
#include <vector>

class xVergoOleReader {
public:
    explicit xVergoOleReader(std::string_view inFile) : fFile(inFile) {}

    enum Result { kOpen, kNotOleFile, kDamaged };
    Result Open();

    struct Stream {
        std::string data;
        bool isWhole = true; // or damaged: the data are what could be read
    };
    Stream OpenStream(std::string_view inName) const; // directly below the root; empty when there is none

private:
    struct Entry {
        std::u16string name;
        xVergoOleType type;
        uint32_t left, right, child;
        uint32_t start;
        uint64_t size;
    };
    std::string_view GetSector(uint32_t inSector) const; // shorter at the end of the file, and empty behind it
    bool ReadFAT();
    Stream ReadChain(uint32_t inFirst, uint64_t inSize) const;
    Stream ReadMiniChain(uint32_t inFirst, uint64_t inSize) const;
    bool ReadDirectory();
    const Entry* Find(std::string_view inName) const;

    std::string_view fFile;
    uint32_t fSectorSize = kOleSectorSize;
    std::vector<uint32_t> fFAT, fMiniFAT;
    std::vector<Entry> fDirectory;
    std::string fMiniStream;
};
