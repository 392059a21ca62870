/*
 * Takes the streams out of an OLE file, puts the text together from its pieces and divides it into
 * stories. The start of the main stream is read first, because it tells which of two layouts
 * holds, and with it where tables lie and how wide characters are. Pieces come before stories,
 * whose ranges are cut to the text that was really found. Missing or short data mostly sets
 * fIsDamaged and reading goes on with what is there. Later, places in the text lead through the
 * pieces back to bytes of the main stream, where formatting is looked up.
 */
#include "formats/word/xVergoWordFile.h"

#include "formats/word/xVergoOleReader.h"
#include "formats/word/xVergoWordData.h"
#include "formats/xVergoCharset.h"

#include <algorithm>

using platform::GetLE;

namespace {

// Where the file information block has what both layouts have.
struct Layout {
    uint32_t lengths; // of the texts
    uint32_t parts;
    uint32_t pages; // the first one and the count: for characters, then for paragraphs
    uint32_t end;
};
// The pages of kWord97 are 0 because GetPages uses that field for older files alone.
constexpr Layout kWord97 = {0x4C, kWordPlaces, 0, 0x1AA}, kWord6 = {0x34, 0x58, 0x18A, 0x192};

} // namespace

// ---- Streams ----

int32_t xVergoWordFile::Open(std::string_view inFile) {
    xVergoOleReader file(inFile);
    switch (file.Open()) {
    case xVergoOleReader::kNotOleFile: return kWrongKind;
    case xVergoOleReader::kDamaged: return kNotOpened;
    default: break;
    }
    const auto read = [&](std::string_view name) {
        auto stream = file.OpenStream(name);
        fIsDamaged |= !stream.isWhole;
        return std::move(stream.data);
    };
    fMain = read("WordDocument");
    if (fMain.empty()) return kNotOpened;
    if (!ReadStart()) return kWrongKind;
    const auto flags = GetWordNumber<uint16_t>(fMain, 10);
    if (flags & kWordIsEncrypted) return kFromWord;
    if (fIsWord97) {
        fTable = read(flags & kWordUsesTable1 ? "1Table" : "0Table");
        fData = read("Data");
        if (fTable.empty()) return kNotOpened;
    }
    // Read without the helper above, so a broken summary does not mark the document as damaged.
    fSummary = file.OpenStream("\5SummaryInformation").data;
    ReadPieces();
    ReadStories();
    return fText.empty() ? kNotOpened : kDone;
}

bool xVergoWordFile::ReadStart() {
    constexpr uint16_t firstWord6 = 63, lastWord95 = 105;
    const auto ident = GetWordNumber<uint16_t>(fMain, 0), version = GetWordNumber<uint16_t>(fMain, 2);
    if ((ident != kWord97Ident && ident != kWord6Ident) || version < firstWord6) return false;
    // The identifier alone does not decide: with kWord97Ident and version 105 or less the file
    // still has the older layout.
    fIsWord97 = ident == kWord97Ident && version > lastWord95;
    const auto flags = GetWordNumber<uint16_t>(fMain, 10);
    fIsComplex = flags & kWordIsComplex;
    fHasWideCharacters = flags & kWordHasWideCharacters;
    fCharset = GetWordNumber<uint16_t>(fMain, 0x14);
    return fMain.size() >= (fIsWord97 ? kWord97 : kWord6).end;
}

std::string_view xVergoWordFile::GetPart(xVergoWordPlace inPart) const {
    // The two bytes before the entries say how many there are, and a part beyond that number is
    // empty. An entry is a start and a size of 4 bytes each, so part 3 has its entry 24 bytes
    // behind the first.
    constexpr uint32_t partCount = kWordPlaces - 2;
    if (fIsWord97 ? inPart >= GetWordNumber<uint16_t>(fMain, partCount) : inPart > kWordPieces) return {};
    const std::string_view table = fIsWord97 ? fTable : fMain;
    const size_t entry = (fIsWord97 ? kWord97 : kWord6).parts + inPart * 8;
    const auto start = GetWordNumber<uint32_t>(fMain, entry), size = GetWordNumber<uint32_t>(fMain, entry + 4);
    return start < table.size() ? table.substr(start, size) : std::string_view();
}

std::string_view xVergoWordFile::GetRestBehind(xVergoWordPlace inPart) const {
    // Both views must be of the same string, or the distance of their pointers would mean nothing.
    const std::string_view part = GetPart(inPart), table = fIsWord97 ? fTable : fMain;
    return part.empty() ? part : table.substr(size_t(part.data() - table.data()) + part.size());
}

std::vector<uint32_t> xVergoWordFile::GetPages(xVergoWordPlace inPart) const {
    constexpr size_t positionSize = 4;
    const std::string_view part = GetPart(inPart);
    const size_t numberSize = fIsWord97 ? 4 : 2;
    const size_t count = part.size() > positionSize ? (part.size() - positionSize) / (positionSize + numberSize) : 0;
    std::vector<uint32_t> pages;
    for (size_t i = 0; i < count; i++) {
        const size_t place = (count + 1) * positionSize + i * numberSize;
        constexpr uint32_t used = 0x3FFFFF;
        pages.push_back(fIsWord97 ? GetWordNumber<uint32_t>(part, place) & used : GetWordNumber<uint16_t>(part, place));
    }
    if (!fIsWord97 && !fIsComplex) { // older files may list the first ones only
        const size_t entry = kWord6.pages + (inPart == kWordParagraphPages ? 2 : 0);
        const uint32_t first = GetWordNumber<uint16_t>(fMain, entry);
        const size_t all = std::min<size_t>(GetWordNumber<uint16_t>(fMain, entry + 4), fMain.size() / kWordPageSize);
        // Goes on where the table stopped, taking pages to follow one another: with first 10,
        // count 2 and all 5 it adds 12, 13 and 14.
        for (size_t i = count; i < all; i++) pages.push_back(first + uint32_t(i));
    }
    std::ranges::sort(pages);
    pages.erase(std::unique(pages.begin(), pages.end()), pages.end());
    return pages;
}

// ---- Text ----

// Pieces may share bytes, but not so that a small file makes an endless text.
void xVergoWordFile::AddPiece(int64_t inLength, uint32_t inPosition, bool inIsWide) {
    const uint8_t width = inIsWide ? 2 : 1;
    const size_t available = inPosition < fMain.size() ? (fMain.size() - inPosition) / width : 0;
    // The text may have as many characters as the main stream has bytes. With 1000 bytes and 900
    // characters so far, a piece of 300 is cut to 100 and the file counts as damaged.
    const size_t room = fMain.size() - std::min(fText.size(), fMain.size());
    const auto length = size_t(std::clamp<int64_t>(inLength, 0, int64_t(std::min(available, room))));
    fIsDamaged |= int64_t(length) != inLength;
    // Pieces are not empty, which FindPiece relies on, and ReadPieceTable sees from their number
    // that none was added.
    if (length == 0) return;
    const auto start = int32_t(fText.size());
    const std::string_view bytes = std::string_view(fMain).substr(inPosition, length * width);
    if (inIsWide) {
        fText.resize(fText.size() + length);
        for (size_t i = 0; i < length; i++) fText[size_t(start) + i] = GetLE<char16_t>(bytes.data() + i * 2);
    } else {
        // Older files keep the numbers of their bytes, because the reader decodes them later by
        // the font of each run.
        static const xVergoCharset western(1252), none(28591); // characters have the numbers of their bytes
        (fIsWord97 ? western : none).Append(bytes, fText);
    }
    fPieces.push_back({start, int32_t(fText.size()), inPosition, width});
}

void xVergoWordFile::ReadPieceTable(std::string_view inTable, std::span<const std::string_view> inChanges) {
    constexpr size_t entrySize = 8, positionSize = 4;
    const size_t count =
        inTable.size() > positionSize ? (inTable.size() - positionSize) / (entrySize + positionSize) : 0;
    for (size_t i = 0; i < count; i++) {
        const int64_t start = GetWordNumber<int32_t>(inTable, i * positionSize);
        const int64_t end = GetWordNumber<int32_t>(inTable, (i + 1) * positionSize);
        const size_t entry = (count + 1) * positionSize + i * entrySize;
        const auto position = GetWordNumber<uint32_t>(inTable, entry + 2);
        const auto change = GetWordNumber<uint16_t>(inTable, entry + 6);
        constexpr uint32_t narrow = 0x40000000;
        const size_t before = fPieces.size();
        // Places of narrow text are stored doubled, with a bit as the mark: 0x40000800 means byte
        // 0x400.
        if (fIsWord97 && position & narrow)
            AddPiece(end - start, (position & ~narrow) / 2, false);
        else
            AddPiece(end - start, position, fIsWord97 || fHasWideCharacters);
        // Without a new piece, back() would be the one before, which must not get this change.
        if (change == 0 || fPieces.size() == before) continue;
        constexpr uint16_t isListed = 1;
        fHasChanges = true;
        // An even number holds the change itself: 0x0314 is code 0x0A with operand 3. An odd one
        // is an index into the list: 5 means entry 2.
        if (!(change & isListed))
            fPieces.back().shortChange = {char(uint8_t(change) >> 1), char(change >> 8)};
        else if (size_t(change >> 1) < inChanges.size())
            fPieces.back().changes = inChanges[change >> 1];
    }
}

void xVergoWordFile::ReadPieces() {
    enum : char { kChanges = 1, kTable = 2 };
    constexpr size_t headerSize = 3, tableHeaderSize = 5;
    std::string_view part = GetPart(kWordPieces);
    std::vector<std::string_view> changes;
    while (part.size() >= headerSize && part[0] == kChanges) {
        const size_t size = GetWordNumber<uint16_t>(part, 1);
        part.remove_prefix(headerSize);
        changes.push_back(TakeWordBytes(part, size));
    }
    if (part.size() > tableHeaderSize && part[0] == kTable) {
        const size_t size = GetWordNumber<uint32_t>(part, 1);
        part.remove_prefix(tableHeaderSize);
        fIsDamaged |= part.size() < size;
        ReadPieceTable(part.substr(0, size), changes);
    }
    // An older file without a usable table has its text in one stretch, between two positions in
    // its header.
    if (!fPieces.empty() || fIsWord97) return;
    const int64_t start = GetWordNumber<uint32_t>(fMain, 0x18), end = GetWordNumber<uint32_t>(fMain, 0x1C);
    AddPiece((end - start) / (fHasWideCharacters ? 2 : 1), uint32_t(start), fHasWideCharacters);
}

void xVergoWordFile::ReadStories() {
    int64_t end = 0;
    const auto size = int64_t(fText.size());
    for (size_t story = 0; story < kStories; story++) {
        const int64_t start = end;
        // Stories follow one another, so each begins where the last ended. A negative length
        // counts as 0, and the sum has 64 bits so that eight lengths can't overflow it. Lengths
        // 100 and 20 with 110 characters give 0 to 100 and 100 to 110, and the file counts as
        // damaged.
        end += std::max(GetWordNumber<int32_t>(fMain, (fIsWord97 ? kWord97 : kWord6).lengths + story * 4), 0);
        fIsDamaged |= end > size;
        fStories[story] = {int32_t(std::min(start, size)), int32_t(std::min(end, size))};
    }
}

const xVergoWordFile::Piece* xVergoWordFile::FindPiece(int32_t inCharacter) const {
    // Pieces are in order of their start, as AddPiece appends them with the text. This finds the
    // first that starts behind the character, so the one before may hold it: with 0 to 50 and 50
    // to 80, character 50 is in the second.
    const auto next = std::ranges::upper_bound(fPieces, inCharacter, {}, &Piece::start);
    if (next == fPieces.begin() || inCharacter >= std::prev(next)->end) return nullptr;
    return &*std::prev(next);
}
