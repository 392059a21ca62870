/*
 * Opens a compound file held in memory and copies streams out of it. Open checks the header, then
 * loads the FAT, and with its help the directory, the mini FAT and the mini stream; each step
 * needs the one before. OpenStream looks a name up in the directory and follows the chain of the
 * stream through one of the two FATs. Numbers from the file are checked against the sizes of the
 * tables before they are used as places in them.
 */
#include "formats/word/xVergoOleReader.h"

#include "Platform/Bytes.h"

#include <algorithm>
#include <cctype>

using platform::GetLE;

xVergoOleReader::Result xVergoOleReader::Open() {
    constexpr uint16_t usualShift = 9, largeShift = 12;
    constexpr size_t classIDSize = 16;
    // These 76 bytes are enough for the class ID and the sector shift, which are read before the
    // size of the whole header is checked. What fails here is another kind of file, what fails
    // later is a damaged one.
    if (fFile.size() < kOleFirstFATSectors || !fFile.starts_with(kOleSignature)) return kNotOleFile;
    if (fFile.substr(kOleClassID, classIDSize) != std::string(classIDSize, '\0')) return kNotOleFile;
    const auto shift = GetLE<uint16_t>(fFile.data() + kOleSectorShift);
    if (fFile.size() < kOleHeaderSize || (shift != usualShift && shift != largeShift)) return kDamaged;
    // 1 << 9 is 512 and 1 << 12 is 4096. GetSector and ReadFAT count with this size, so it must be
    // set before they run.
    fSectorSize = 1u << shift;
    return ReadFAT() && ReadDirectory() ? kOpen : kDamaged;
}

// ---- Sectors ----

std::string_view xVergoOleReader::GetSector(uint32_t inSector) const {
    // The header takes the room of one sector, so sector 0 starts at 512 when sectors have 512
    // bytes. The product needs 64 bits, as a damaged number may be near the highest of 32.
    const uint64_t start = (uint64_t(inSector) + 1) * fSectorSize;
    return start < fFile.size() ? fFile.substr(size_t(start), fSectorSize) : std::string_view();
}

static void AppendNumbers(std::string_view inBytes, std::vector<uint32_t>& ioNumbers) {
    for (size_t i = 0; i + 4 <= inBytes.size(); i += 4) ioNumbers.push_back(GetLE<uint32_t>(inBytes.data() + i));
}

bool xVergoOleReader::ReadFAT() {
    const size_t most = fFile.size() / fSectorSize; // sectors, of the FAT and of the list of its sectors
    std::vector<uint32_t> sectors;
    // The header has room for (512 - 76) / 4 = 109 numbers.
    AppendNumbers(fFile.substr(kOleFirstFATSectors, kOleHeaderSize - kOleFirstFATSectors), sectors);
    auto next = GetLE<uint32_t>(fFile.data() + kOleFirstDIFATSector);
    // The special values are the four highest numbers, so any of them ends the loop. The count of
    // steps ends a list that runs in a circle.
    for (size_t i = 0; next < kOleDIFATSector; i++) {
        const std::string_view sector = GetSector(next);
        if (sector.size() < fSectorSize || i > most) return false;
        AppendNumbers(sector, sectors);
        // The last number of a list sector is the link to the next one and no sector of the FAT,
        // so it is taken off again.
        next = sectors.back();
        sectors.pop_back();
    }
    std::erase(sectors, kOleFree);
    if (sectors.size() > most) return false;
    for (const uint32_t sector : sectors) AppendNumbers(GetSector(sector), fFAT);
    // Entries for sectors behind the end of the file are dropped. Follow allows as many steps as
    // the FAT has entries, so this also bounds its work by the size of the file.
    fFAT.resize(std::min(fFAT.size(), most + 1));
    return true;
}

// Appends the sectors of a chain, whose data a function gives. A chain may leave the file, end early or run in a
// circle.
template <typename GetData>
static xVergoOleReader::Stream Follow(uint32_t inFirst, uint64_t inSize, const std::vector<uint32_t>& inFAT,
                                      GetData inGetData) {
    constexpr uint64_t unknown = UINT64_MAX;
    std::string data;
    size_t steps = 0;
    // The step to the next sector reads the FAT without a test of its own; the body has returned
    // by then if the number was too high.
    for (uint32_t sector = inFirst; sector != kOleEndOfChain && data.size() < inSize; sector = inFAT[sector]) {
        const std::string_view bytes = sector < inFAT.size() ? inGetData(sector) : std::string_view();
        // A chain that visits no sector twice can't have more steps than the FAT has entries, so a
        // longer one is a circle.
        if (bytes.empty() || ++steps > inFAT.size()) return {std::move(data), false};
        data += bytes;
    }
    // For a size of 1000, two sectors give 1024 bytes, which are cut to 1000 and whole. If the
    // chain ends after one, the 512 bytes are returned as not whole. With an unknown size the end
    // of the chain is the right end.
    const bool isWhole = inSize == unknown || data.size() >= inSize;
    if (data.size() > inSize) data.resize(size_t(inSize));
    return {std::move(data), isWhole};
}

xVergoOleReader::Stream xVergoOleReader::ReadChain(uint32_t inFirst, uint64_t inSize) const {
    return Follow(inFirst, inSize, fFAT, [this](uint32_t sector) { return GetSector(sector); });
}

xVergoOleReader::Stream xVergoOleReader::ReadMiniChain(uint32_t inFirst, uint64_t inSize) const {
    return Follow(inFirst, inSize, fMiniFAT, [this](uint32_t sector) {
        const size_t start = size_t(sector) * kOleMiniSectorSize;
        // substr throws for a start behind the end. The clamped start gives empty bytes instead,
        // which Follow takes for damage.
        return std::string_view(fMiniStream).substr(std::min(start, fMiniStream.size()), kOleMiniSectorSize);
    });
}

// ---- The directory ----

bool xVergoOleReader::ReadDirectory() {
    constexpr uint64_t all = UINT64_MAX;
    constexpr size_t longestName = 31;
    // Whether the chain was whole is not asked: the entries that could be read are used.
    const std::string directory = ReadChain(GetLE<uint32_t>(fFile.data() + kOleFirstDirectorySector), all).data;
    for (size_t at = 0; at + kOleEntrySize <= directory.size(); at += kOleEntrySize) {
        const char* bytes = directory.data() + at;
        std::u16string name;
        for (size_t i = 0; i < longestName; i++) {
            const auto c = GetLE<char16_t>(bytes + kOleName + i * 2);
            if (!c) break;
            name += c;
        }
        const auto link = [&](uint32_t where) { return GetLE<uint32_t>(bytes + where); };
        fDirectory.push_back({name, xVergoOleType(bytes[kOleType]), link(kOleLeftSibling), link(kOleRightSibling),
                              link(kOleChild), link(kOleStartSector), link(kOleStreamSize)});
    }
    // The root entry must exist, since its child and its start are read from place 0.
    if (fDirectory.empty()) return false;
    const auto firstMini = GetLE<uint32_t>(fFile.data() + kOleFirstMiniFATSector);
    // Without a mini FAT the file still opens; streams below the cutoff then come out empty unless
    // their size is 0, and are marked as damaged.
    if (firstMini >= kOleDIFATSector) return true;
    AppendNumbers(ReadChain(firstMini, all).data, fMiniFAT);
    fMiniStream = ReadChain(fDirectory[0].start, fDirectory[0].size).data;
    fMiniFAT.resize(std::min(fMiniFAT.size(), fMiniStream.size() / kOleMiniSectorSize + 1));
    return true;
}

// Names are the same in capitals.
static bool IsSameName(std::u16string_view inName, std::string_view inOther) {
    return std::ranges::equal(inName, inOther, [](char16_t a, char b) {
        // Only ASCII letters are compared without regard to case, and another character never
        // matches. The test also keeps the argument of tolower in its range.
        return a < 0x80 && std::tolower(int(a)) == std::tolower(uint8_t(b));
    });
}

// The entries below the root are a tree of siblings.
const xVergoOleReader::Entry* xVergoOleReader::Find(std::string_view inName) const {
    // Both siblings are visited whatever the order of the names, so a badly sorted tree is
    // searched in full. Marks stop circles, and kOleFree is dropped as a place that is too high.
    // Children of other storages aren't visited.
    std::vector<bool> visited(fDirectory.size());
    std::vector<uint32_t> waiting{fDirectory[0].child};
    while (!waiting.empty()) {
        const uint32_t index = waiting.back();
        waiting.pop_back();
        if (index >= fDirectory.size() || visited[index]) continue;
        visited[index] = true;
        const Entry& entry = fDirectory[index];
        if (entry.type == kOleStream && IsSameName(entry.name, inName)) return &entry;
        waiting.insert(waiting.end(), {entry.left, entry.right});
    }
    return nullptr;
}

xVergoOleReader::Stream xVergoOleReader::OpenStream(std::string_view inName) const {
    const Entry* entry = fDirectory.empty() ? nullptr : Find(inName);
    if (!entry) return {};
    // A stream of 4095 bytes lies in mini sectors, one of 4096 in sectors of its own, just as the
    // writer divides them.
    return entry->size < kOleCutoff ? ReadMiniChain(entry->start, entry->size) : ReadChain(entry->start, entry->size);
}
