#include "formats/word/xVergoOleWriter.h"

#include "Platform/desktop/Clock.h"
#include "formats/word/xVergoWordBytes.h"

#include <algorithm>
#include <functional>

using namespace oldpack;

constexpr uint32_t kNumbersInSector = kOleSectorSize / 4;

// ---- Where sectors go ----

static uint32_t CountSectors(size_t inSize, uint32_t inSectorSize = kOleSectorSize) {
    return uint32_t((inSize + inSectorSize - 1) / inSectorSize);
}

// Sectors for data of that size, one after the other behind those that are taken. Answers the first.
static uint32_t TakeSectors(std::vector<uint32_t>& ioFAT, size_t inSize, uint32_t inSectorSize = kOleSectorSize) {
    const uint32_t count = CountSectors(inSize, inSectorSize);
    if (count == 0) return kOleEndOfChain;
    const auto first = uint32_t(ioFAT.size());
    for (uint32_t next = first + 1; next < first + count; next++) ioFAT.push_back(next);
    ioFAT.push_back(kOleEndOfChain);
    return first;
}

// What is left of the last sector says that it is free.
static std::string ToData(std::vector<uint32_t> inNumbers) {
    inNumbers.resize(CountSectors(inNumbers.size() * 4) * kNumbersInSector, kOleFree);
    xVergoWordBytes data;
    for (const uint32_t number : inNumbers) data.Long(number);
    return data.Take();
}

// ---- The directory ----

// A tree in the order of the names, of which the shorter come first. Answers its root.
uint32_t xVergoOleWriter::LinkByName() {
    std::vector<uint32_t> order;
    for (uint32_t i = 0; i < fEntries.size(); i++) order.push_back(i);
    std::ranges::sort(order, {}, [&](uint32_t i) { return std::pair(fEntries[i].name.size(), fEntries[i].name); });
    const std::function<uint32_t(size_t, size_t)> link = [&](size_t from, size_t to) -> uint32_t {
        if (from == to) return kOleFree;
        const size_t middle = (from + to) / 2;
        fEntries[order[middle]].left = link(from, middle);
        fEntries[order[middle]].right = link(middle + 1, to);
        return order[middle] + 1; // behind the root entry
    };
    return link(0, order.size());
}

static uint64_t Now() { // in tenths of a microsecond since 1601
    constexpr uint64_t days = 110'667, unitsInSecond = 10'000'000;
    return (days * 24 * 60 * 60 + uint64_t(platform::SecondsSince1904())) * unitsInSecond;
}

static size_t AddEntry(xVergoWordBytes& ioDirectory, std::u16string_view inName, xVergoOleType inType) {
    constexpr uint8_t black = 1; // as all may be in a tree that nobody adds to
    const size_t at = ioDirectory.GetSize();
    ioDirectory.Text(inName);
    ioDirectory.FillTo(at + kOleEntrySize);
    if (inType != kOleEmpty) ioDirectory.PutWord(at + kOleNameLength, uint32_t(2 * inName.size() + 2));
    ioDirectory.PutWord(at + kOleType, uint32_t(inType | black << 8));
    for (const uint32_t link : {kOleLeftSibling, kOleRightSibling, kOleChild}) ioDirectory.PutLong(at + link, kOleFree);
    return at;
}

void xVergoOleWriter::WriteDirectory(xVergoWordBytes& ioDirectory, uint32_t inMiniStream, uint32_t inMiniSize) {
    const size_t root = AddEntry(ioDirectory, u"Root Entry", kOleRoot);
    ioDirectory.PutLong(root + kOleChild, LinkByName());
    for (size_t i = 0; i < fClassID.size(); i++) ioDirectory.PutByte(root + kOleEntryClassID + i, uint8_t(fClassID[i]));
    ioDirectory.PutLong8(root + kOleModified, Now());
    ioDirectory.PutLong(root + kOleStartSector, inMiniStream);
    ioDirectory.PutLong(root + kOleStreamSize, inMiniSize);
    for (const Entry& entry : fEntries) {
        const size_t at = AddEntry(ioDirectory, entry.name, entry.type);
        ioDirectory.PutLong(at + kOleLeftSibling, entry.left);
        ioDirectory.PutLong(at + kOleRightSibling, entry.right);
        ioDirectory.PutLong(at + kOleStartSector, entry.start);
        ioDirectory.PutLong(at + kOleStreamSize, uint32_t(entry.data.size()));
        if (entry.type == kOleStream) continue;
        ioDirectory.PutLong8(at + kOleCreated, Now());
        ioDirectory.PutLong8(at + kOleModified, Now());
    }
    while (ioDirectory.GetSize() % kOleSectorSize) AddEntry(ioDirectory, {}, kOleEmpty);
}

// ---- The file ----

bool xVergoOleWriter::Write(VStream& ioStream) {
    // Long streams, then the short ones together.
    std::vector<uint32_t> fat, miniFAT;
    xVergoWordBytes miniStream;
    for (Entry& entry : fEntries) {
        if (entry.type != kOleStream) continue;
        if (!entry.IsShort()) {
            entry.start = TakeSectors(fat, entry.data.size());
            continue;
        }
        entry.start = TakeSectors(miniFAT, entry.data.size(), kOleMiniSectorSize);
        miniStream.Data(entry.data);
        miniStream.Align(kOleMiniSectorSize);
    }
    const uint32_t miniStreamStart = TakeSectors(fat, miniStream.GetSize());

    xVergoWordBytes directory;
    WriteDirectory(directory, miniStreamStart, miniStream.GetSize());
    const uint32_t directoryStart = TakeSectors(fat, directory.GetSize());
    const std::string miniFATData = ToData(std::move(miniFAT));
    const uint32_t miniFATStart = TakeSectors(fat, miniFATData.size());

    // The FAT covers its own sectors, too, and those of the list of its sectors that the header has no room for.
    constexpr uint32_t inHeader = (kOleHeaderSize - kOleFirstFATSectors) / 4, inList = kNumbersInSector - 1;
    const auto fatStart = uint32_t(fat.size());
    uint32_t fatSectors = 0, listSectors = 0;
    while (fatSectors * kNumbersInSector < fatStart + fatSectors + listSectors) {
        fatSectors++;
        listSectors = fatSectors > inHeader ? (fatSectors - inHeader + inList - 1) / inList : 0;
    }
    const uint32_t listStart = fatStart + fatSectors;
    fat.insert(fat.end(), fatSectors, kOleFATSector);
    fat.insert(fat.end(), listSectors, kOleDIFATSector);

    xVergoWordBytes header;
    header.Data(kOleSignature);
    header.FillTo(kOleFirstFATSectors);
    header.PutWord(kOleMinorVersion, 0x3B);
    header.PutWord(kOleMajorVersion, 3);
    header.PutWord(kOleByteOrder, 0xFFFE);
    header.PutWord(kOleSectorShift, 9);
    header.PutWord(kOleMiniSectorShift, 6);
    header.PutLong(kOleFATSectors, fatSectors);
    header.PutLong(kOleFirstDirectorySector, directoryStart);
    header.PutLong(kOleCutoffSize, kOleCutoff);
    header.PutLong(kOleFirstMiniFATSector, miniFATStart);
    header.PutLong(kOleMiniFATSectors, CountSectors(miniFATData.size()));
    header.PutLong(kOleFirstDIFATSector, listSectors ? listStart : uint32_t(kOleEndOfChain));
    header.PutLong(kOleDIFATSectors, listSectors);
    for (uint32_t i = 0; i < inHeader; i++) header.Long(i < fatSectors ? fatStart + i : uint32_t(kOleFree));

    xVergoWordBytes list;
    for (uint32_t sector = 0, next = inHeader; sector < listSectors; sector++) {
        for (uint32_t i = 0; i < inList; i++, next++)
            list.Long(next < fatSectors ? fatStart + next : uint32_t(kOleFree));
        list.Long(sector + 1 < listSectors ? listStart + sector + 1 : uint32_t(kOleEndOfChain));
    }

    const auto put = [&](const std::string& data) {
        static constexpr char zeros[kOleSectorSize] = {};
        ioStream.PutData(data.data(), uint32_t(data.size()));
        ioStream.PutData(zeros, uint32_t(CountSectors(data.size()) * kOleSectorSize - data.size()));
    };
    put(header.GetData());
    for (const Entry& entry : fEntries)
        if (!entry.IsShort()) put(entry.data);
    put(miniStream.GetData());
    put(directory.GetData());
    put(miniFATData);
    put(ToData(std::move(fat)));
    put(list.GetData());
    return !ioStream.GetLastError();
}
