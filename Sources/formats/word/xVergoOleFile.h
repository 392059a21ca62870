// Compound files: streams with names in one file, as Word documents are kept. What the reader and the writer share.
//
// A header is followed by sectors, numbered from 0. The FAT tells for each sector which one comes next; the header and
// chained sectors of their own (the DIFAT) list the sectors of the FAT. Short streams lie in mini sectors, which the
// stream of the root entry holds and a FAT of their own chains. All numbers are little-endian.
#pragma once

#include <cstdint>
#include <string_view>

constexpr std::string_view kOleSignature("\xD0\xCF\x11\xE0\xA1\xB1\x1A\xE1", 8);
constexpr uint32_t kOleHeaderSize = 512, kOleSectorSize = 512, kOleMiniSectorSize = 64;
constexpr uint32_t kOleCutoff = 4096; // shorter streams lie in mini sectors
constexpr uint32_t kOleEntrySize = 128;

enum xVergoOleSector : uint32_t { // in place of the next one
    kOleFree = 0xFFFFFFFF,
    kOleEndOfChain = 0xFFFFFFFE,
    kOleFATSector = 0xFFFFFFFD,
    kOleDIFATSector = 0xFFFFFFFC,
};

// Where the header has its numbers: 16 bits up to kOleMiniSectorShift, then 32.
enum xVergoOleHeader : uint32_t {
    kOleClassID = 8, // 16 bytes
    kOleMinorVersion = 24,
    kOleMajorVersion = 26,
    kOleByteOrder = 28,
    kOleSectorShift = 30,
    kOleMiniSectorShift = 32,
    kOleDirectorySectors = 40,
    kOleFATSectors = 44,
    kOleFirstDirectorySector = 48,
    kOleCutoffSize = 56,
    kOleFirstMiniFATSector = 60,
    kOleMiniFATSectors = 64,
    kOleFirstDIFATSector = 68,
    kOleDIFATSectors = 72,
    kOleFirstFATSectors = 76, // the list's beginning, up to the header's end
};

// Where an entry of the directory has what it says. Links are places in the directory, or kOleFree.
enum xVergoOleEntry : uint32_t {
    kOleName = 0,        // UTF-16
    kOleNameLength = 64, // 16 bits: in bytes, with the terminating zero
    kOleType = 66,       // 8 bits
    kOleColour = 67,     // 8 bits: 1 black
    kOleLeftSibling = 68,
    kOleRightSibling = 72,
    kOleChild = 76,
    kOleEntryClassID = 80,
    kOleCreated = 100, // 64 bits
    kOleModified = 108,
    kOleStartSector = 116,
    kOleStreamSize = 120, // 64 bits
};

enum xVergoOleType : uint8_t { kOleEmpty = 0, kOleStorage = 1, kOleStream = 2, kOleRoot = 5 };
