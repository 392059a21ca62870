/*
 * Lays streams out as a compound file and writes it from front to back, without going back in the
 * output. Write first gives each part its sectors by adding to a FAT in memory, then puts the
 * parts out in the same order; the two orders must agree, or the start sectors point to other
 * data. The directory is made once the starts of the streams are known, and the FAT is placed last
 * because it covers all the rest and itself. Names and the class ID are kept as views, so their
 * characters must live until Write has ended.
 */
#include "formats/word/xVergoOleWriter.h"

#include "Platform/desktop/Clock.h"
#include "formats/word/xVergoWordBytes.h"

#include <algorithm>
#include <functional>

using namespace oldpack;

constexpr uint32_t kNumbersInSector = kOleSectorSize / 4;

// ---- Where sectors go ----

static uint32_t CountSectors(size_t inSize, uint32_t inSectorSize = kOleSectorSize) {
    // Rounds up: 513 bytes need two sectors, 0 bytes none.
    return uint32_t((inSize + inSectorSize - 1) / inSectorSize);
}

// Sectors for data of that size, one after the other behind those that are taken. Answers the first.
static uint32_t TakeSectors(std::vector<uint32_t>& ioFAT, size_t inSize, uint32_t inSectorSize = kOleSectorSize) {
    const uint32_t count = CountSectors(inSize, inSectorSize);
    // Empty data get no sector, and the end of a chain as their start, so that a reader stops at
    // once.
    if (count == 0) return kOleEndOfChain;
    // The length of the FAT is the number of the next sector that isn't taken. With 5 taken, 1200
    // bytes get sectors 5, 6 and 7: the entries 6, 7 and the end of the chain are added, and 5 is
    // the answer.
    const auto first = uint32_t(ioFAT.size());
    for (uint32_t next = first + 1; next < first + count; next++) ioFAT.push_back(next);
    ioFAT.push_back(kOleEndOfChain);
    return first;
}

// What is left of the last sector says that it is free.
static std::string ToData(std::vector<uint32_t> inNumbers) {
    // 130 numbers take 520 bytes and thus two sectors, so the list grows to 256 numbers.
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
    // The middle entry of a range becomes its root and the halves beside it become its subtrees.
    // Of three sorted names the second is on top, with the first at its left and the third at its
    // right. An empty range gives kOleFree, which is also the root's child when there are no
    // entries.
    const std::function<uint32_t(size_t, size_t)> link = [&](size_t from, size_t to) -> uint32_t {
        if (from == to) return kOleFree;
        const size_t middle = (from + to) / 2;
        fEntries[order[middle]].left = link(from, middle);
        fEntries[order[middle]].right = link(middle + 1, to);
        // MakeDirectory writes the entries in the order of fEntries, not in the sorted one, so
        // entry i has place i + 1.
        return order[middle] + 1; // behind the root entry
    };
    return link(0, order.size());
}

static uint64_t Now() { // in tenths of a microsecond since 1601
    // From 1601 to 1904 there are 303 years of 365 days and 72 leap days.
    constexpr uint64_t days = 110'667, unitsInSecond = 10'000'000;
    return (days * 24 * 60 * 60 + uint64_t(platform::SecondsSince1904())) * unitsInSecond;
}

static size_t AddEntry(xVergoWordBytes& ioDirectory, std::u16string_view inName, xVergoOleType inType) {
    constexpr uint8_t black = 1; // as all may be in a tree that nobody adds to
    const size_t at = ioDirectory.GetSize();
    ioDirectory.Text(inName);
    // The name has 64 bytes. 31 characters fill 62 of them, and the zeros from here end the name;
    // a longer one would run into the fields behind it.
    ioDirectory.FillTo(at + kOleEntrySize);
    if (inType != kOleEmpty) ioDirectory.PutWord(at + kOleNameLength, uint32_t(2 * inName.size() + 2));
    // Type and colour are neighbouring bytes and are put as one number: a stream gives 0x0102,
    // with the type in the lower byte, which comes first.
    ioDirectory.PutWord(at + kOleType, uint32_t(inType | black << 8));
    for (const uint32_t link : {kOleLeftSibling, kOleRightSibling, kOleChild}) ioDirectory.PutLong(at + link, kOleFree);
    return at;
}

void xVergoOleWriter::CreateRootEntry(xVergoWordBytes& ioDirectory, uint32_t inMiniStream, uint32_t inMiniSize) {
    const size_t root = AddEntry(ioDirectory, u"Root Entry", kOleRoot);
    // This also sets the left and right links in fEntries, so it must run before MakeDirectory
    // writes them.
    ioDirectory.PutLong(root + kOleChild, LinkByName());
    for (size_t i = 0; i < fClassID.size(); i++) ioDirectory.PutByte(root + kOleEntryClassID + i, uint8_t(fClassID[i]));
    ioDirectory.PutLong8(root + kOleModified, Now());
    // In the root entry, start and size are those of the mini stream.
    ioDirectory.PutLong(root + kOleStartSector, inMiniStream);
    ioDirectory.PutLong(root + kOleStreamSize, inMiniSize);
}

std::string xVergoOleWriter::MakeDirectory(uint32_t inMiniStream, uint32_t inMiniSize) {
    xVergoWordBytes directory;
    CreateRootEntry(directory, inMiniStream, inMiniSize);
    for (const Entry& entry : fEntries) {
        const size_t at = AddEntry(directory, entry.name, entry.type);
        directory.PutLong(at + kOleLeftSibling, entry.left);
        directory.PutLong(at + kOleRightSibling, entry.right);
        directory.PutLong(at + kOleStartSector, entry.start);
        directory.PutLong(at + kOleStreamSize, uint32_t(entry.data.size()));
        // Only storages get times; those of a stream stay zero.
        if (entry.type == kOleStream) continue;
        directory.PutLong8(at + kOleCreated, Now());
        directory.PutLong8(at + kOleModified, Now());
    }
    while (directory.GetSize() % kOleSectorSize) AddEntry(directory, {}, kOleEmpty);
    return directory.Take();
}

// ---- The FAT and its list ----

// Where the sectors of the FAT are, and those that list the ones for which the header has no room.
struct OleFATPlace {
    // That is 109 numbers in the header and 127 in a list sector, whose last number links to the
    // next list sector.
    static constexpr uint32_t kInHeader = (kOleHeaderSize - kOleFirstFATSectors) / 4, kInList = kNumbersInSector - 1;

    explicit OleFATPlace(std::vector<uint32_t>& ioFAT) : start(uint32_t(ioFAT.size())) { // which covers them, too
        // Each sector added to the FAT needs an entry itself, so the count grows until it covers
        // everything. With 127 sectors taken, one is enough, as it makes 128; with 128 taken it
        // needs two. From the 110th on, list sectors are needed and counted as well.
        while (count * kNumbersInSector < start + count + listCount) {
            count++;
            listCount = count > kInHeader ? (count - kInHeader + kInList - 1) / kInList : 0;
        }
        // With these entries the FAT has its final length, and ToData fills exactly count sectors
        // with it.
        ioFAT.insert(ioFAT.end(), count, kOleFATSector);
        ioFAT.insert(ioFAT.end(), listCount, kOleDIFATSector);
    }
    uint32_t GetSector(uint32_t inIndex) const { return inIndex < count ? start + inIndex : uint32_t(kOleFree); }
    uint32_t GetListSector(uint32_t inIndex) const {
        return inIndex < listCount ? start + count + inIndex : uint32_t(kOleEndOfChain);
    }

    uint32_t start, count = 0, listCount = 0;
};

static std::string MakeFATList(const OleFATPlace& inFAT) {
    xVergoWordBytes list;
    // Goes on where the header's list stops. Places behind the last FAT sector are filled with
    // kOleFree, and the last list sector links to the end of the chain.
    for (uint32_t sector = 0, next = OleFATPlace::kInHeader; sector < inFAT.listCount; sector++) {
        for (uint32_t i = 0; i < OleFATPlace::kInList; i++) list.Long(inFAT.GetSector(next++));
        list.Long(inFAT.GetListSector(sector + 1));
    }
    return list.Take();
}

static std::string MakeOleHeader(uint32_t inDirectory, uint32_t inMiniFAT, uint32_t inMiniFATSectors,
                                 const OleFATPlace& inFAT) {
    xVergoWordBytes header;
    header.Data(kOleSignature);
    // Fields that aren't put below stay zero. The 76 bytes and the 109 numbers added at the end
    // make exactly 512.
    header.FillTo(kOleFirstFATSectors);
    header.PutWord(kOleMinorVersion, 0x3B);
    header.PutWord(kOleMajorVersion, 3);
    header.PutWord(kOleByteOrder, 0xFFFE);
    // The shifts must agree with the constants that the layout uses: 1 << 9 is 512, 1 << 6 is 64.
    header.PutWord(kOleSectorShift, 9);
    header.PutWord(kOleMiniSectorShift, 6);
    header.PutLong(kOleFATSectors, inFAT.count);
    header.PutLong(kOleFirstDirectorySector, inDirectory);
    header.PutLong(kOleCutoffSize, kOleCutoff);
    header.PutLong(kOleFirstMiniFATSector, inMiniFAT);
    header.PutLong(kOleMiniFATSectors, inMiniFATSectors);
    header.PutLong(kOleFirstDIFATSector, inFAT.GetListSector(0));
    header.PutLong(kOleDIFATSectors, inFAT.listCount);
    for (uint32_t i = 0; i < OleFATPlace::kInHeader; i++) header.Long(inFAT.GetSector(i));
    return header.Take();
}

// ---- The file ----

static void PutSectors(VStream& ioStream, std::string_view inData) {
    static constexpr char kZeros[kOleSectorSize] = {};
    ioStream.PutData(inData.data(), uint32_t(inData.size()));
    // 700 bytes are followed by 324 zeros; data that end with a sector get none.
    ioStream.PutData(kZeros, uint32_t(CountSectors(inData.size()) * kOleSectorSize - inData.size()));
}

bool xVergoOleWriter::Write(VStream& ioStream) {
    // Long streams have sectors of their own; the short ones lie in one stream together.
    std::vector<uint32_t> fat, miniFAT;
    xVergoWordBytes miniStream;
    for (Entry& entry : fEntries) {
        if (entry.type != kOleStream) continue;
        if (!entry.IsShort()) {
            entry.start = TakeSectors(fat, entry.data.size());
            continue;
        }
        entry.start = TakeSectors(miniFAT, entry.data.size(), kOleMiniSectorSize);
        // Data and padding follow the count that TakeSectors has just made, so the place in the
        // mini stream matches the start. 100 bytes take two mini sectors, and the next stream
        // begins at byte 128.
        miniStream.Data(entry.data);
        miniStream.Align(kOleMiniSectorSize);
    }
    // The mini stream takes its sectors first, since the root entry names them. The directory can
    // take its own only when its length is known.
    const std::string directory = MakeDirectory(TakeSectors(fat, miniStream.GetSize()), miniStream.GetSize());
    const uint32_t directoryStart = TakeSectors(fat, directory.size());
    const std::string miniFATData = ToData(std::move(miniFAT));
    const uint32_t miniFATStart = TakeSectors(fat, miniFATData.size());
    // Nothing may take sectors after this, since the FAT's size is now fixed.
    const OleFATPlace fatPlace(fat);

    PutSectors(ioStream, MakeOleHeader(directoryStart, miniFATStart, CountSectors(miniFATData.size()), fatPlace));
    // Storages have no data and count as short, so they are passed over here too.
    for (const Entry& entry : fEntries)
        if (!entry.IsShort()) PutSectors(ioStream, entry.data);
    PutSectors(ioStream, miniStream.GetData());
    PutSectors(ioStream, directory);
    PutSectors(ioStream, miniFATData);
    PutSectors(ioStream, ToData(std::move(fat)));
    PutSectors(ioStream, MakeFATList(fatPlace));
    // Errors are asked for once, after everything has been put.
    return !ioStream.GetLastError();
}
