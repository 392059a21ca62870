/*
 * Carries a selection to the clipboard in several forms, and takes the best of them, or pictures,
 * back into a document. Copying writes each form through WriteFlavour, at once or, for long text,
 * when somebody asks for it. Pasting by hand first reads text that may concern tables into a
 * document of its own, while a program's text goes straight to PasteText. Pictures are looked at
 * only when no form of text was found. A mark beside the text tells a later paste whether it came
 * from another record of the same running program.
 */
#include "formats/xVergoScrapData.h"

#include "Platform/Bytes.h"
#include "core/VMemoryStreams.h"
#include "document/xVergoExchange.h"
#include "document/xVergoGeometry.h"
#include "document/xVergoSnapshot.h"
#include "document/xVergoWriting.h"
#include "formats/rtf/xVergoExportRTF.h"
#include "formats/rtf/xVergoImportRTF.h"
#include "formats/text/xVergoMacStyledText.h"
#include "formats/text/xVergoText.h"
#include "graphics/VPicture.h"
#include "text/xVergoChunks.h"
#include "text/xVergoResources.h"
#include "text/xVergoTextExtraction.h"
#include "text/xVergoTextPictures.h"

#include <algorithm>
#include <random>

using namespace oldpack;

constexpr VCode kNative = "xVg7"_code, kRuler = "xRul"_code, kPlain = "TEXT"_code, kStyles = "styl"_code,
                kRTF = "RTF "_code, kUnicode = "utxt"_code, kRecord = "xRec"_code;
// Registering and unregistering both go through this list, so that a type added here is also given
// back.
constexpr VCode kRegistered[] = {kNative, kUnicode, kRuler, kRTF};

void RegisterScrapFlavours() {
    for (const VCode type : kRegistered) gClipScrap->RegisterFlavor(type);
}

void UnregisterScrapFlavours() {
    for (const VCode type : kRegistered) gClipScrap->UnregisterFlavor(type);
}

namespace {

// Freed with the scope.
class ScrapBlock {
public:
    // Takes the block over: nobody else may free it. 0 stands for no block.
    explicit ScrapBlock(VBlockID inBlock) : fBlock(inBlock) {}
    // A copy would free the same block a second time.
    ScrapBlock(const ScrapBlock&) = delete;
    ScrapBlock& operator=(const ScrapBlock&) = delete;
    ~ScrapBlock() {
        if (fBlock) gMemory->DisposeHandle(fBlock);
    }

    VBlockID Get() const { return fBlock; }
    explicit operator bool() const { return fBlock != 0; }

private:
    VBlockID fBlock;
};

} // namespace

// ---- Copying ----

static void PutBytes(VScrap& ioScrap, VCode inType, const std::vector<uint8_t>& inData) {
    // A type without data isn't offered, so that whoever finds a flavour doesn't take an empty one
    // for the best.
    if (!inData.empty()) ioScrap.PutFlavor(inType, inData.data(), uint32_t(inData.size()));
}

static std::unique_ptr<VValue> GetSelectedPicture(const xVergoDocument& inDocument) {
    const xVergoPicturesInPage& pictures = inDocument.GetPicturesInPage();
    // A picture selected on the page goes before one in the text.
    if (pictures.HasSelection()) return pictures.ReadPictureData(pictures.GetPicture(pictures.GetSelection()));
    return GetSelectedTextPicture(inDocument.GetEngine());
}

// The selection as one of them; empty when it has no such form.
static std::vector<uint8_t> WriteFlavour(xVergoDocument& ioDocument, VCode inType) {
    // An export that fails may have written a part already. Its bytes are dropped, and the empty
    // result means that there is no such form.
    const auto write = [](const std::function<bool(VStream&)>& inWrite) {
        bool isWritten = false;
        std::vector<uint8_t> data = WriteToMemory([&](VStream& stream) { isWritten = inWrite(stream); });
        return isWritten ? data : std::vector<uint8_t>();
    };
    // The export writes characters and styles side by side into two streams. The half that is
    // asked for goes into the stream of the result, the other into memory that is thrown away.
    // Copying both TEXT and styl therefore runs the export twice.
    const auto writeStyled = [&](bool theStyles) {
        return write([&](VStream& stream) {
            bool isWritten = false;
            WriteToMemory([&](VStream& other) {
                isWritten = xVergoExportMacStyledText::Export(ioDocument, theStyles ? other : stream,
                                                              theStyles ? stream : other);
            });
            return isWritten;
        });
    };
    switch (inType) {
    case kNative: return ExportNative(ioDocument, ioDocument.GetEngine().GetSelectedRange());
    case kRuler: return ExportRuler(ioDocument.GetEngine());
    case kPlain: return writeStyled(false);
    case kStyles: return writeStyled(true);
    case kRTF:
        return write([&](VStream& stream) { return xVergoExportRTF::Export(ioDocument, stream, true) == kDone; });
    default:
        return write([&](VStream& stream) {
            return xVergoExportTEXT::Export(ioDocument, stream, "ASCU"_code,
                                            {.selectionOnly = true, .withMark = false}) == kDone;
        });
    }
}

void CopyToScrap(xVergoDocument& ioDocument, VScrap& ioScrap) {
    constexpr VCode types[] = {kNative, kRuler, kPlain, kStyles, kRTF, kUnicode};
    constexpr int32_t longest = 1 << 16; // that is written before anybody asks
    const std::unique_ptr<VValue> picture = GetSelectedPicture(ioDocument);
    // Without a picture the pointer is null, and so is the result of the cast: nothing is put.
    if (const auto* image = dynamic_cast<const VImageData*>(picture.get())) ioScrap.PutPicture(*image);
    const xVergoEngine& text = ioDocument.GetEngine();
    // A picture selected on the page is copied alone, whatever is selected in the text. One within
    // a selected range of text goes on and gets the forms of text as well.
    if (ioDocument.GetPicturesInPage().HasSelection() || !text.HasRangeSelected()) return;

    // Up to 65536 units of data are written at once in all forms; from 65537 on, they are
    // promised.
    if (text.GetSelectionDataEnd() - text.GetSelectionDataStart() > longest) {
        // The snapshot is taken now, so that later changes to the document, or its closing, don't
        // change what was copied. Copies of the function share it by the pointer, and each request
        // restores it into a fresh document.
        const auto write = [copied = std::make_shared<xVergoSnapshot>(ioDocument)](VCode type) {
            xVergoDocument document;
            copied->Restore(document);
            return WriteFlavour(document, type);
        };
        // When the promise isn't taken, long text is written at once like short text.
        if (ioScrap.PromiseFlavors(types, write)) return;
    }
    for (const VCode type : types) PutBytes(ioScrap, type, WriteFlavour(ioDocument, type));
}

void CopyRulerToScrap(xVergoDocument& ioDocument, VScrap& ioScrap) {
    PutBytes(ioScrap, kRuler, ExportRuler(ioDocument.GetEngine()));
}

// ---- Whose it is ----

// Other programs may have records of the same names.
constexpr size_t kProgramSize = 4;

static std::vector<uint8_t> GetRecord(const xVergoDocument& inDocument) {
    // Drawn once in each run of the program, at the first use, so that data from another run
    // almost surely have another number.
    static const auto program = int32_t(std::random_device()());
    VText name;
    inDocument.GetOwner().GetRecord().GetName(name);
    // Without a name there is no mark: MarkRecord then puts nothing, and IsOfOtherRecord returns
    // false.
    if (name.IsEmpty()) return {};
    return WriteToMemory([&](VStream& stream) {
        // The number comes first, and kProgramSize must stay its size, since IsOfOtherRecord
        // compares that many bytes apart from the name.
        stream.PutLong(program);
        name.WriteToStream(stream);
    });
}

void MarkRecord(const xVergoDocument& inDocument, VScrap& ioScrap) {
    PutBytes(ioScrap, kRecord, GetRecord(inDocument));
}

static bool IsOfOtherRecord(const xVergoDocument& inDocument, VScrap& ioScrap) {
    const std::vector<uint8_t> own = GetRecord(inDocument);
    const ScrapBlock data(!own.empty() && ioScrap.HasFlavor(kRecord) ? ioScrap.GetFlavorData(kRecord) : 0);
    if (!data) return false;
    const VBlockLock lock(data.Get());
    // Data from elsewhere may be shorter than the number. The minimum keeps first() within them,
    // and they then equal nothing.
    const bool isOfProgram = std::ranges::equal(lock.Bytes().first(std::min<size_t>(lock.Size(), kProgramSize)),
                                                std::span(own).first(kProgramSize));
    // Both must hold: the same run, and another name. With 7 as the number and "Bill" as the name
    // here, 7 and "Letter" give true, while 8 and "Letter" give false, as nothing is known about
    // records of other runs.
    return isOfProgram && !std::ranges::equal(lock.Bytes(), own);
}

// ---- Pasting ----

static int32_t PasteRulerData(xVergoDocument& ioDocument, VScrap&, std::span<const uint8_t> inData) {
    return Edit(ioDocument, [&](xVergoEngine& text) { return ImportRuler(text, inData); });
}

static int32_t PasteRTF(xVergoDocument& ioDocument, VScrap&, std::span<const uint8_t> inData) {
    VPtrStream stream(inData.data(), uint32_t(inData.size()));
    stream.DoOpenReading();
    const int32_t result = xVergoImportRTF::Import(ioDocument, stream, true);
    // The text did come in. Passed on as it is, this result would count as an error, and
    // PasteTextByHand would give up what was read.
    return result == kRepaired ? int32_t(kDone) : result;
}

static int32_t PasteUnicode(xVergoDocument& ioDocument, VScrap&, std::span<const uint8_t> inData) {
    std::u16string text;
    // Two bytes make a character, and an odd one at the end is left out: 5 bytes give 2
    // characters.
    for (size_t i = 0; i + 1 < inData.size(); i += 2) text += char16_t(platform::GetU16(&inData[i]));
    // The mark tells the byte order and is no part of the text.
    if (!text.empty() && text[0] == 0xFEFF) text.erase(0, 1);
    return InsertCharacters(ioDocument, ConvertTextToData(text));
}

static int32_t PastePlain(xVergoDocument& ioDocument, VScrap& ioScrap, std::span<const uint8_t> inData) {
    const ScrapBlock styles(ioScrap.HasFlavor(kStyles) ? ioScrap.GetFlavorData(kStyles) : 0);
    if (!styles) {
        // Without styles, the text ends at its first zero byte, or with the data when there is
        // none.
        const auto end = std::ranges::find(inData, 0);
        VText text;
        text.FromBytes(inData.data(), 0, int32_t(end - inData.begin()), kMacChars);
        return InsertCharacters(ioDocument, ConvertTextToData(text.CreateCFString()));
    }
    // Must live until the import is done, since the stream of styles reads from the locked bytes.
    const VBlockLock lock(styles.Get());
    VPtrStream textStream(inData.data(), uint32_t(inData.size())), styleStream(lock.Data(), lock.Size());
    textStream.DoOpenReading();
    styleStream.DoOpenReading();
    return xVergoImportMacStyledText::Import(ioDocument, textStream, styleStream);
}

// A photo may be larger than any paper: it is shown as large as there is room.
static void Fit(int32_t& ioWidth, int32_t& ioHeight, int32_t inMostWidth, int32_t inMostHeight) {
    // One scale for both sides keeps the shape, and the 1.0 keeps small pictures from growing:
    // 1000 by 600 with room for 500 by 400 gets 0.5 and becomes 500 by 300. Width and height
    // divide here, so both callers refuse those below 1 before they call.
    const double scale = std::min({1.0, double(inMostWidth) / ioWidth, double(inMostHeight) / ioHeight});
    ioWidth = std::max(int32_t(ioWidth * scale), 1);
    // A very flat picture would lose its height: 1000 by 1 at half the size would be 500 by 0.
    ioHeight = std::max(int32_t(ioHeight * scale), 1);
}

static int32_t PasteIntoText(xVergoDocument& ioDocument, const VImageData& inPicture) {
    xVergoPictureInfo size{.width = inPicture.GetWidth(), .height = inPicture.GetHeight()};
    if (size.width < 1 || size.height < 1) return kNoPicture;
    Fit(size.width, size.height, GetAreaTextWidth(ioDocument, ioDocument.GetCurrentAreaNumber()),
        ioDocument.GetParams().GetTextHeight(GetCaretPosition(ioDocument).page));
    // Characters that stand for the picture, so that it can be inserted like text. When it can't
    // be stored there are none, and the document stays as it was.
    const std::u16string object = StoreTextPicture(inPicture, size);
    if (object.empty()) return kNoPicture;
    return Edit(ioDocument, [&](xVergoEngine& text) { return text.Insert(object); });
}

static int32_t PasteOntoPage(xVergoDocument& ioDocument, const VImageData& inPicture, xVergoPictureInPage inPlace) {
    // The picture will lie on a page, so the document is shown in pages before it is added.
    ioDocument.SetDisplayMode(xVergoDocParams::kPageView);
    const VRect& paper = ioDocument.GetParams().paperRect;
    inPlace.width = inPicture.GetWidth();
    inPlace.height = inPicture.GetHeight();
    if (inPlace.width < 1 || inPlace.height < 1) return kNoPicture;
    // The distance from the left and the top is kept free on the other side, too: on paper 600
    // wide, a place at 50 leaves 500.
    Fit(inPlace.width, inPlace.height, paper.width - 2 * inPlace.left, paper.height - 2 * inPlace.top);
    return ioDocument.GetPicturesInPage().AddPicture(inPicture, inPlace);
}

// One behind the other in the text. On a page they lie a little aside of each other, so that each can be reached.
static int32_t PastePictures(xVergoDocument& ioDocument, std::span<const VImageData* const> inPictures,
                             xVergoAsker inAsker) {
    constexpr size_t aside = 18, mostAside = 10;
    xVergoPictureInPage place;
    bool inText = true;
    // The answer sets the place and whether the pictures go into the text. A refusal returns
    // before an undo group is opened or the text is touched.
    const bool isWanted = ioDocument.GetOwner().GetQuestions().PlacePicture(place, inText);
    ioDocument.SetStatusVariable(isWanted);
    if (!isWanted) return kStopped;
    // Lives until the return, so that all pictures go with a single undo.
    const StUndoGroup group(ioDocument.GetUndo(), kInsertGroup);
    std::optional<StRoomToWrite> room;
    if (inText && inAsker == xVergoAsker::kPerson) room.emplace(ioDocument);
    int32_t error = kDone;
    size_t inserted = 0;
    for (const VImageData* picture : inPictures) {
        xVergoPictureInPage next = place;
        // Steps of 18, which begin again after ten: the third picture lies 36 aside, the eleventh
        // on the place of the first. Only pictures that came in are counted, so one that failed
        // leaves no gap.
        next.left += int32_t(inserted % mostAside * aside);
        next.top += int32_t(inserted % mostAside * aside);
        // One that fails doesn't stop those behind it; the last error is kept.
        const int32_t result = inText ? PasteIntoText(ioDocument, *picture) : PasteOntoPage(ioDocument, *picture, next);
        if (result)
            error = result;
        else
            inserted++;
    }
    if (error && !inText) ShowPlugInAlert(kNoMemoryAlert);
    // A single picture that came in makes the whole paste a success. The error is returned only
    // when there was none.
    return inserted ? int32_t(kDone) : error;
}

// Text by its best form. That of another record's letter is computed.
static int32_t PasteText(xVergoDocument& ioDocument, VScrap& ioScrap, bool inIsOthers = false) {
    const ScrapBlock native(ioScrap.HasFlavor(kNative) ? ioScrap.GetFlavorData(kNative) : 0);
    // The lock lives to the end of this statement, and so holds the bytes in place during the
    // whole call.
    if (native) return InsertNative(ioDocument, VBlockLock(native.Get()).Bytes(), inIsOthers);
    static constexpr struct {
        VCode type;
        int32_t (*paste)(xVergoDocument& ioDocument, VScrap& ioScrap, std::span<const uint8_t> inData);
    } kPastes[] = {{kRuler, PasteRulerData}, {kRTF, PasteRTF}, {kUnicode, PasteUnicode}, {kPlain, PastePlain}};
    // The first form that has data decides, and its result is returned even if it is an error:
    // trying another one could insert the same text twice.
    for (const auto& [type, paste] : kPastes) {
        const ScrapBlock data(ioScrap.HasFlavor(type) ? ioScrap.GetFlavorData(type) : 0);
        if (!data) continue;
        const VBlockLock lock(data.Get());
        return paste(ioDocument, ioScrap, lock.Bytes());
    }
    // Tells PasteFromScrap that it may look for pictures.
    return kNotExchangeData;
}

// All of it, for what is made of it next: a row is known by the formatting of its paragraph. Text without a look of its
// own gets that one.
static int32_t ReadCopied(const xVergoDocument& inDocument, VScrap& ioScrap, bool inIsOthers,
                          const xVergoFormat& inLook, xVergoDocument& ioCopied) {
    // Settings, area and fonts are those of the document that the text is meant for, and the look
    // is set while the copy is still empty, so that the text that comes takes it up.
    ioCopied.ChangeParams([&](xVergoDocParams& params) { params = inDocument.GetParams(); });
    ioCopied.SetCurrentArea(inDocument.GetCurrentAreaNumber());
    ioCopied.GetFonts() = inDocument.GetFonts();
    ioCopied.GetEngine().FormatParagraph(0, inLook);
    ioCopied.GetEngine().SetTypingProperties(inLook.properties);
    const ScrapBlock data(ioScrap.HasFlavor(kNative) ? ioScrap.GetFlavorData(kNative) : 0);
    // Only the native form needs to know about another record, so the other forms go without it.
    return data ? ImportNative(ioCopied, VBlockLock(data.Get()).Bytes(), true, inIsOthers)
                : PasteText(ioCopied, ioScrap);
}

// Parts of rows have tabs or their returns, and rows take no text as it stands.
static bool MayConcernTables(const xVergoEngine& inText, VScrap& ioScrap) {
    const auto isRow = [&](int32_t place) { return xVergoRow::FindAt(inText, place).has_value(); };
    VText characters;
    // Text whose characters can't be had counts as concerning tables, which leads to the more
    // careful way.
    return isRow(inText.GetSelectionStart()) || isRow(inText.GetSelectionEnd()) || !ioScrap.GetText(characters) ||
           characters.CreateCFString().find_first_of(u"\t\r\n") != std::u16string::npos;
}

static int32_t PasteTextByHand(xVergoDocument& ioDocument, VScrap& ioScrap) {
    const xVergoEngine& text = ioDocument.GetEngine();
    const bool isOthers = IsOfOtherRecord(ioDocument, ioScrap);
    // A piece of a line, away from rows, needs no copy and is pasted directly.
    if (!MayConcernTables(text, ioScrap)) {
        const StRoomToWrite room(ioDocument);
        return PasteText(ioDocument, ioScrap, isOthers);
    }
    const bool hasLook = ioScrap.HasFlavor(kNative) || ioScrap.HasFlavor(kRTF);
    xVergoFormat look;
    // In a row, only the look of the characters is taken: the formatting of the paragraph is what
    // makes a row, and the copy would seem to have rows where it has none. Elsewhere, text that
    // brings no look gets the one for typing, and text with its own leaves this empty.
    if (xVergoRow::FindAt(text, text.GetSelectionStart()))
        look.properties.CopyCharacter(text.GetTypingProperties());
    else if (!hasLook)
        look = text.GetSelectedCharacters().typing;
    const auto paste = [&] { return PasteText(ioDocument, ioScrap, isOthers); };
    xVergoDocument copied;
    if (const int32_t error = ReadCopied(ioDocument, ioScrap, isOthers, look, copied)) return error;
    const bool hasRows = !xVergoRow::FindIn(copied.GetEngine(), {0, copied.GetEngine().GetNbChars()}).empty();
    // Rows that were read with the look of this place have to be read again without it. When the
    // look was empty anyway, the first copy will do.
    if (!hasRows || look == xVergoFormat()) return InsertCopied(ioDocument, copied, hasLook, paste);
    xVergoDocument table; // it looks like none of the cells there
    const int32_t error = ReadCopied(ioDocument, ioScrap, isOthers, {}, table);
    return error ? error : InsertCopied(ioDocument, table, hasLook, paste);
}

int32_t PasteFromScrap(xVergoDocument& ioDocument, VScrap& ioScrap, xVergoAsker inAsker) {
    constexpr VCode texts[] = {kNative, kRTF, kUnicode, kPlain};
    // A ruler isn't among these: pasted alone, even by hand, it goes straight to PasteText.
    const bool hasText = std::ranges::any_of(texts, [&](VCode type) { return ioScrap.HasFlavor(type); });
    const bool isByHand = hasText && inAsker == xVergoAsker::kPerson; // a program's is taken as it stands
    const int32_t result = isByHand ? PasteTextByHand(ioDocument, ioScrap) : PasteText(ioDocument, ioScrap);
    // Errors end here as well. Only when no form was found do pictures get their turn, so text
    // goes before a picture beside it.
    if (result != kNotExchangeData) return result;
    const std::vector<std::unique_ptr<VImageData>> data = ioScrap.GetPictures();
    std::vector<const VImageData*> pictures;
    // These only point to the pictures, which data owns until the paste is done.
    for (const auto& picture : data) pictures.push_back(picture.get());
    return pictures.empty() ? int32_t(kNotExchangeData) : PastePictures(ioDocument, pictures, inAsker);
}

int32_t PasteValue(xVergoDocument& ioDocument, const VValue& inValue, xVergoAsker inAsker) {
    if (const auto* picture = dynamic_cast<const VImageData*>(&inValue))
        return PastePictures(ioDocument, {&picture, 1}, inAsker);
    // Compares by the order of the kinds: one that is numbered above kStringValue is refused, even
    // if it could be written as text.
    if (inValue.GetValueKind() == kEmptyValue || inValue.GetValueKind() > kStringValue) return kNotExchangeData;
    VText text;
    inValue.GetString(text);
    std::optional<StRoomToWrite> room;
    if (inAsker == xVergoAsker::kPerson) room.emplace(ioDocument);
    return InsertCharacters(ioDocument, ConvertTextToData(text.CreateCFString()));
}

bool PasteRuler(xVergoDocument& ioDocument, VScrap& ioScrap) {
    const ScrapBlock data(ioScrap.HasFlavor(kRuler) ? ioScrap.GetFlavorData(kRuler) : 0);
    if (!data) return false;
    PasteRulerData(ioDocument, ioScrap, VBlockLock(data.Get()).Bytes());
    // Tells that there was a ruler, whatever came of reading it.
    return true;
}
