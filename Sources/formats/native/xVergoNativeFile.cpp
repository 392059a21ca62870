/*
 * Saves and loads a document as a single stream of marker, sizes, header of the body, container
 * and body text. Headers, footers and typing properties are put into the document's container as
 * chunks for the file and taken out again after saving and after loading. Loading reads the
 * container first, because its fonts and the style sheets limit what the decoder of the texts
 * accepts. Damage to chunks or texts gives kRepaired and a usable document, while a broken head or
 * a failing stream ends in an error.
 */
#include "document/xVergoNativeFile.h"

#include "document/xVergoPrintSettings.h"
#include "document/xVergoReading.h"
#include "system/VMemResFile.h"
#include "text/xVergoObjects.h"
#include "text/xVergoTextCodec.h"

using namespace oldpack;

// The file: 0, a marker, twice the size of header and container; the body's header; the container's size and image; the
// body's text, to the end. All that isn't the body is a chunk in the container.
constexpr uint16_t kMarker = 0x8F8E, kSwappedMarker = 0x8E8F;

constexpr VCode kTextChunk = "wENG"_code, kTypingChunk = "wPRO"_code;
// Without the first area, which is stored apart. The position in this list is the number of the
// chunk, both in writing and in reading, so another order would mix up the texts of existing
// files.
constexpr std::span<const xVergoAreaNumber> kHeadersAndFooters = std::span(kAreaOrder).subspan(1);

// ---- Texts ----

namespace {

// What is stored before a text.
struct TextHeader {
    // Five fields of four bytes and one of a single byte: tag, version, characters, start and end,
    // then the flag. Another field needs this changed too, since the sizes in the file are counted
    // with it.
    static constexpr int32_t kSize = 21;

    bool Read(VStream& ioStream);

    xVergoByteOrder order;
    int32_t version;
    int32_t characters;
    int32_t start, end; // of the selection
    bool showsReferences;
};

} // namespace

bool TextHeader::Read(VStream& ioStream) {
    if (!ReadTag(ioStream, kTextChunk, order)) return false;
    const auto digits = VCode(ioStream.GetLong());
    // The codes are compared as numbers. Between 0109 and 0110 lie codes that are no digits, so
    // 0110 is asked for by itself.
    if (digits < "0103"_code || (digits > "0109"_code && digits != "0110"_code)) return false;
    // The low four bits of a digit's character are its value: 0109 gives 100 + 0 + 9 = 109, and
    // 0110 gives 100 + 10 + 0 = 110.
    version = 100 + int32_t(digits >> 8 & 15) * 10 + int32_t(digits & 15);
    characters = ioStream.GetLong();
    start = ioStream.GetLong();
    end = ioStream.GetLong();
    showsReferences = ioStream.GetByte();
    // One check is enough for all fields, as the stream keeps its error.
    return ioStream.GetLastError() == VE_OK;
}

static void WriteHeader(VStream& ioStream, const xVergoEngine& inText) {
    WriteHead(ioStream, kTextChunk, "0109"_code);
    ioStream.PutLong(inText.GetNbChars());
    ioStream.PutLong(inText.GetSelectionStart());
    ioStream.PutLong(inText.GetSelectionEnd());
    ioStream.PutByte(inText.ShowsReferences());
}

static void WriteBytes(VStream& ioStream, std::span<const uint8_t> inBytes) {
    ioStream.PutData(inBytes.data(), uint32_t(inBytes.size()));
}

// All that is left of the stream, but for some bytes at its end.
static std::vector<uint8_t> ReadRest(VStream& ioStream, uint32_t inBut = 0) {
    const uint32_t left = ioStream.GetRemaining();
    // With 4 bytes left and 6 to spare the result is empty; the plain difference would wrap round
    // to a huge size.
    std::vector<uint8_t> bytes(left > inBut ? left - inBut : 0);
    auto count = uint32_t(bytes.size());
    // A failure isn't returned. For the body, Read asks the stream for its last error afterwards.
    ioStream.GetData(bytes.data(), count);
    return bytes;
}

// How the texts of a document are read, and whether any of them had to be repaired.
struct TextReading {
    xVergoTextLimits limits;
    bool repaired;
};

static void SetText(xVergoEngine& ioText, const TextHeader& inHeader, std::span<const uint8_t> inBytes,
                    TextReading& ioReading) {
    xVergoDecodedText decoded = DecodeDocumentText(inBytes, inHeader.order, inHeader.version, ioReading.limits);
    ioReading.repaired |= decoded.repaired;
    // The decoder has dealt with the text itself, but data of objects within it still depends on
    // the byte order of the file.
    RecomputeObjects(decoded.text, ioText.GetOwner(), inHeader.order == xVergoByteOrder::kLittle);
    ioText.SetText(decoded.text);
    // A header that promises 1000 characters where only 900 arrived marks the document as
    // repaired.
    ioReading.repaired |=
        inHeader.version >= kTextVersion && ioText.GetNbChars() < inHeader.characters; // it was cut off
    ioText.SetShowsReferences(inHeader.showsReferences);
    // Comes after the text, as the stored selection is clipped to what is really there.
    ioText.SelectClipped(inHeader.start, inHeader.end);
}

// ---- Writing ----

// The chunks that mirror what the document holds. Texts and typing properties are in the container only meanwhile.
static bool WriteChunks(xVergoDocument& ioDocument) {
    VMemResFile& container = ioDocument.GetContainer();
    if (!ioDocument.GetParams().WriteChunk(container) || !ioDocument.GetInfos().WriteChunk(container) ||
        !ioDocument.GetFonts().WriteFontTable(container) || !ioDocument.GetPicturesInPage().Write() ||
        !WritePrintRecord(ioDocument))
        return false;
    int16_t number = 0;
    for (const xVergoAreaNumber area : kHeadersAndFooters) {
        const xVergoEngine& text = ioDocument.GetText(area);
        const auto write = [&](VStream& stream) {
            WriteHeader(stream, text);
            WriteBytes(stream, EncodeDocumentText(text.GetData()));
        };
        if (!WriteChunk(container, kTextChunk, number++, write)) return false;
    }
    const xVergoEngine& body = ioDocument.GetText(kBody);
    // Typing properties matter only at an insertion point. With a range selected no chunk is
    // written, which counts as success, and ReadTyping looks for none.
    return body.HasRangeSelected() ||
           WriteChunk(container, kTypingChunk, 0, [&](VStream& stream) { body.GetTypingProperties().Write(stream); });
}

static std::vector<uint8_t> MakeContainer(xVergoDocument& ioDocument) {
    std::vector<uint8_t> image;
    // An empty image is how a failure is told.
    if (WriteChunks(ioDocument)) image = ioDocument.SaveContainer();
    // Removed even when writing failed, since this is the container of the open document and not a
    // copy.
    ioDocument.GetContainer().RemoveAllResources(kTextChunk);
    ioDocument.GetContainer().RemoveAllResources(kTypingChunk);
    return image;
}

// A piece ends where a step of the cursor ends, at or behind 262144. Steps of 200000 and 100000
// give one piece of 300000. At the end of the text the result is inFrom, which stops WriteBody.
static int32_t FindPieceEnd(const xVergoEngine& inText, int32_t inFrom) {
    constexpr int32_t size = 1 << 18;
    int32_t end = inFrom;
    for (xVergoTextCursor cursor = inText.WalkFrom(inFrom); end - inFrom < size && cursor.Next();)
        end = cursor.GetEnd();
    return end;
}

// Encoding piece by piece avoids a second copy of the whole body in memory.
static void WriteBody(const xVergoEngine& inBody, VStream& ioStream, const VProgressCallBack& inProgress) {
    for (int32_t from = 0, end; (end = FindPieceEnd(inBody, from)) > from; from = end) {
        WriteBytes(ioStream, EncodeDocumentText(inBody.GetData(from, end)));
        if (inProgress) inProgress(end);
    }
}

bool WriteNativeDocument(xVergoDocument& ioDocument, VStream& ioStream) {
    SetPrintPage(ioDocument);
    const std::vector<uint8_t> container = MakeContainer(ioDocument);
    // Nothing has been written to the stream so far, so a failure up to here leaves the file as it
    // was.
    if (container.empty()) return false;
    const xVergoEngine& body = ioDocument.GetText(kBody);
    const auto progress = ioDocument.GetWork().NewProgress(kSavingProgress, body.GetDataSize());
    // FindMarker takes this word for the length of data before the document: there is none.
    ioStream.PutWord(0);
    ioStream.PutWord(int16_t(kMarker));
    // The size counts header, length field and container: an image of 1000 bytes gives 21 + 4 +
    // 1000 = 1025.
    for (int i = 0; i < 2; i++) ioStream.PutLong(TextHeader::kSize + 4 + int32_t(container.size()));
    WriteHeader(ioStream, body);
    ioStream.PutLong(int32_t(container.size()));
    WriteBytes(ioStream, container);
    WriteBody(body, ioStream, progress);
    if (ioStream.GetLastError()) return false;
    // The body reaches to the end of the file, so the rest of a longer file that is written over
    // would be read as text.
    return ioStream.DoSetSize(uint32_t(ioStream.DoGetPos())) == VE_OK;
}

// ---- Reading ----

// The document may stand behind other data, whose length is their first word.
static bool FindMarker(VStream& ioStream, bool& outHasLeadIn) {
    const int64_t first = ioStream.DoGetPos();
    for (int64_t start = first;;) {
        outHasLeadIn = start != first;
        const auto length = uint16_t(ioStream.GetWord());
        // The marker is looked for only behind a zero word; any other word is a length.
        const auto marker = uint16_t(length == 0 ? ioStream.GetWord() : 0);
        if (marker == kMarker) return true;
        if (marker == kSwappedMarker) {
            // A marker with its bytes exchanged means that the file has the other order, so
            // swapping is turned round for all that follows.
            ioStream.SetByteOrders(ioStream.NeedsSwap() ? kBigEndian : kLittleEndian, kBigEndian);
            return true;
        }
        // The word holds just the low 16 bits of the length. Data of 0x12345 bytes starts with
        // 0x2345, so the places tried are 0, 0x2345 and 0x12345.
        start += outHasLeadIn || length == 0 ? 0x10000 : length;
        if (start >= ioStream.DoGetSize() || ioStream.DoSetPos(start)) return false;
    }
}

static int32_t ReadHeaderAndContainer(VStream& ioStream, TextHeader& outHeader, std::vector<uint8_t>& outImage) {
    if (ioStream.GetLong() < 8) return kDamaged;
    ioStream.GetLong(); // again
    if (!outHeader.Read(ioStream)) return kBadTextHeader;
    auto size = uint32_t(ioStream.GetLong());
    // Checked before memory is taken for it. A negative number turns into a very large one here
    // and is refused as well.
    if (size == 0 || size > ioStream.GetRemaining()) return kDamaged;
    outImage.resize(size);
    return ioStream.GetData(outImage.data(), size) == VE_OK ? kDone : kDamaged;
}

int32_t ReadNativeContainer(VStream& ioStream, std::vector<uint8_t>& outImage) {
    bool hasLeadIn;
    // A document behind other data is refused here, though ReadNativeDocument takes it.
    if (!FindMarker(ioStream, hasLeadIn) || hasLeadIn) return kWrongKind;
    TextHeader header;
    return ReadHeaderAndContainer(ioStream, header, outImage) == kDone ? kDone : kDamaged;
}

static void ReadHeadersAndFooters(xVergoDocument& ioDocument, TextReading& ioReading) {
    int16_t number = 0;
    for (const xVergoAreaNumber area : kHeadersAndFooters) {
        const auto read = [&](VStream& stream) {
            TextHeader header;
            if (!header.Read(stream)) return false;
            SetText(ioDocument.GetText(area), header, ReadRest(stream), ioReading);
            return true;
        };
        // A missing or unreadable chunk leaves that area as it is. The number goes up regardless,
        // so the areas behind it still get their own.
        ioReading.repaired |= !ReadChunk(ioDocument.GetContainer(), kTextChunk, number++, read);
    }
}

// What was chosen for typing at the insertion point is not in the text.
static void ReadTyping(xVergoDocument& ioDocument) {
    xVergoEngine& body = ioDocument.GetText(kBody);
    // Begins with the current properties, so the two that are left out below keep their values.
    // The selection must be set by now, which is why Read calls this after the body's text.
    xVergoProperties stored, typing = body.GetTypingProperties();
    const auto read = [&](VStream& stream) { return stored.Read(stream); };
    if (body.HasRangeSelected() || !ReadChunk(ioDocument.GetContainer(), kTypingChunk, 0, read)) return;
    for (int32_t id = 0; id < kCharacterProperties; id++)
        if (id != PROP_USER_VALUE && id != PROP_SPELL_MARK) typing.SetProperty(id, stored.GetProperty(id));
    body.SetTypingProperties(typing);
}

// The chunks around the texts. What is damaged or missing stays as it is in a new document.
static bool ReadChunks(xVergoDocument& ioDocument, std::span<const uint8_t> inImage, int32_t inVersion) {
    bool isWhole = ioDocument.LoadContainer(inImage), paramsRepaired = false;
    VMemResFile& container = ioDocument.GetContainer();
    ioDocument.ChangeParams([&](xVergoDocParams& params) {
        // With &= each part is read even after another has failed; && would leave out the rest.
        isWhole &= params.ReadChunk(container, ioDocument.GetOptions().restoreZoom, paramsRepaired);
    });
    isWhole &= ioDocument.GetInfos().ReadChunk(container);
    isWhole &= ioDocument.GetFonts().ReadFontTable(container);
    isWhole &= ioDocument.GetPicturesInPage().Read();
    isWhole &= ReadPrintRecord(ioDocument, inVersion < 105);
    return isWhole && !paramsRepaired;
}

static int32_t Read(xVergoDocument& ioDocument, VStream& ioStream, bool inHasLeadIn) {
    TextHeader header;
    std::vector<uint8_t> image;
    if (const int32_t error = ReadHeaderAndContainer(ioStream, header, image)) return error;
    const bool isWhole = ReadChunks(ioDocument, image, header.version);

    // Made after ReadChunks, as the number of fonts is known only once the font table is read.
    TextReading reading{{ioDocument.GetFonts().CountFonts(), ioDocument.GetStyleSheets().GetStyleSheetList()},
                        !isWhole};
    ReadHeadersAndFooters(ioDocument, reading);
    constexpr uint32_t leadInEnd = 6; // bytes behind the text belong to the data before it
    SetText(ioDocument.GetText(kBody), header, ReadRest(ioStream, inHasLeadIn ? leadInEnd : 0), reading);
    if (ioStream.GetLastError()) return kDamaged;
    ReadTyping(ioDocument);
    VMemResFile& container = ioDocument.GetContainer();
    container.RemoveAllResources(kTextChunk);
    container.RemoveAllResources(kTypingChunk);
    return reading.repaired ? kRepaired : kDone;
}

int32_t ReadNativeDocument(xVergoDocument& ioDocument, VStream& ioStream) {
    bool hasLeadIn;
    if (!FindMarker(ioStream, hasLeadIn)) return kWrongKind;
    const int32_t result = Read(ioDocument, ioStream, hasLeadIn);
    if (result != kDone && result != kRepaired) return result;
    // Left out after an error, when there is no document to measure.
    ioDocument.UpdateMeasuring();
    return result;
}

int32_t ReadStoredDocument(xVergoDocument& ioDocument, VStream& ioStream, bool* outIsOlder, xVergoRemains inOfDamaged) {
    const auto read = [&] {
        const int32_t result = ReadNativeDocument(ioDocument, ioStream);
        if (result != kWrongKind) return result;
        // The search for the marker has moved the stream, and the other importer starts at its
        // beginning.
        ioStream.DoSetPos(0);
        const int32_t older = xVergoV2import::Import(ioDocument, ioStream);
        // Set only when that importer was tried, so the caller gives it a value beforehand.
        if (outIsOlder) *outIsOlder = older == kDone;
        return older;
    };
    return ReadContents(ioDocument, read, inOfDamaged);
}
