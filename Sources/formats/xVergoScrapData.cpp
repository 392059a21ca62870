#include "formats/xVergoScrapData.h"

#include "Platform/Bytes.h"
#include "core/VMemoryStreams.h"
#include "document/xVergoEditing.h"
#include "document/xVergoExchange.h"
#include "document/xVergoGeometry.h"
#include "document/xVergoSpelling.h"
#include "formats/rtf/xVergoExportRTF.h"
#include "formats/rtf/xVergoImportRTF.h"
#include "formats/text/xVergoMacStyledText.h"
#include "formats/text/xVergoText.h"
#include "graphics/VPicture.h"
#include "text/xVergoResources.h"
#include "text/xVergoTextExtraction.h"
#include "text/xVergoTextPictures.h"

#include <algorithm>

using namespace oldpack;

constexpr VCode kNative = "xVg7"_code, kRuler = "xRul"_code, kPlain = "TEXT"_code, kStyles = "styl"_code,
                kRTF = "RTF "_code, kUnicode = "utxt"_code;
constexpr VCode kRegistered[] = {kNative, kUnicode, kRuler, kRTF};

void RegisterScrapFlavours() {
    for (const VCode type : kRegistered) gClipScrap->RegisterFlavor(type);
}

void UnregisterScrapFlavours() {
    for (const VCode type : kRegistered) gClipScrap->UnregisterFlavor(type);
}

namespace {

// Written by one of the formats, and freed with the scope.
class ScrapBlock {
public:
    ScrapBlock() = default;
    explicit ScrapBlock(VBlockID inBlock) : fBlock(inBlock) {}
    ScrapBlock(const ScrapBlock&) = delete;
    ScrapBlock& operator=(const ScrapBlock&) = delete;
    ~ScrapBlock() {
        if (fBlock) gMemory->DisposeHandle(fBlock);
    }

    template <typename Write>
    bool Fill(Write inWrite) { // bool inWrite(VStream&)
        VHandleStream stream(&fBlock);
        stream.DoOpenWriting();
        const bool written = inWrite(stream);
        return stream.DoCloseWriting(true) == VE_OK && written;
    }
    void PutInto(VScrap& ioScrap, VCode inType) const {
        const VBlockLock lock(fBlock);
        if (lock.Size()) ioScrap.PutFlavor(inType, lock.Data(), lock.Size());
    }
    VBlockID Get() const { return fBlock; }
    explicit operator bool() const { return fBlock != 0; }

private:
    VBlockID fBlock = 0;
};

} // namespace

// ---- Copying ----

static void PutBytes(VScrap& ioScrap, VCode inType, const std::vector<uint8_t>& inData) {
    if (!inData.empty()) ioScrap.PutFlavor(inType, inData.data(), uint32_t(inData.size()));
}

static std::unique_ptr<VValue> GetSelectedPicture(const xVergoDocument& inDocument) {
    const xVergoPicturesInPage& pictures = inDocument.GetPicturesInPage();
    if (pictures.HasSelection()) return pictures.ReadPictureData(pictures.GetPicture(pictures.GetSelection()));
    return GetSelectedTextPicture(inDocument.GetEngine());
}

void CopyToScrap(xVergoDocument& ioDocument, VScrap& ioScrap) {
    const std::unique_ptr<VValue> picture = GetSelectedPicture(ioDocument);
    if (const auto* image = dynamic_cast<const VImageData*>(picture.get())) ioScrap.PutPicture(*image);
    if (ioDocument.GetPicturesInPage().HasSelection() || !ioDocument.GetEngine().HasRangeSelected()) return;

    PutBytes(ioScrap, kNative, ExportNative(ioDocument, ioDocument.GetEngine().GetSelectedRange()));
    PutBytes(ioScrap, kRuler, ExportRuler(ioDocument.GetEngine()));
    ScrapBlock text, styles, rtf, unicode;
    bool written = false;
    styles.Fill([&](VStream& styleStream) {
        return text.Fill([&](VStream& stream) {
            return written = xVergoExportMacStyledText::Export(ioDocument, stream, styleStream);
        });
    });
    if (written) text.PutInto(ioScrap, kPlain), styles.PutInto(ioScrap, kStyles);
    if (rtf.Fill([&](VStream& stream) { return xVergoExportRTF::Export(ioDocument, stream, true) == kDone; }))
        rtf.PutInto(ioScrap, kRTF);
    const bool hasText = unicode.Fill([&](VStream& stream) {
        return xVergoExportTEXT::Export(ioDocument, stream, "ASCU"_code, {.selectionOnly = true, .withMark = false});
    });
    if (hasText) unicode.PutInto(ioScrap, kUnicode);
}

void CopyRulerToScrap(xVergoDocument& ioDocument, VScrap& ioScrap) {
    PutBytes(ioScrap, kRuler, ExportRuler(ioDocument.GetEngine()));
}

// ---- Pasting ----

static void FinishPaste(xVergoDocument& ioDocument) {
    CheckParagraphSpelling(ioDocument);
    const int32_t end = ioDocument.GetEngine().GetSelectionEnd();
    ioDocument.GetEngine().Select(end, end);
}

static void PasteNative(xVergoDocument& ioDocument, VScrap&, std::span<const uint8_t> inData) {
    InsertNative(ioDocument, inData);
}

static void PasteRulerData(xVergoDocument& ioDocument, VScrap&, std::span<const uint8_t> inData) {
    Edit(ioDocument, [&](xVergoEngine& text) { return ImportRuler(text, inData); });
}

static void PasteRTF(xVergoDocument& ioDocument, VScrap&, std::span<const uint8_t> inData) {
    const xVergoUpdate update(ioDocument);
    VPtrStream stream(inData.data(), uint32_t(inData.size()));
    stream.DoOpenReading();
    if (xVergoImportRTF::Import(ioDocument, stream, true) == kDone) FinishPaste(ioDocument);
}

static void PasteUnicode(xVergoDocument& ioDocument, VScrap&, std::span<const uint8_t> inData) {
    std::u16string text;
    for (size_t i = 0; i + 1 < inData.size(); i += 2) text += char16_t(platform::GetU16(&inData[i]));
    if (!text.empty() && text[0] == 0xFEFF) text.erase(0, 1);
    InsertCharacters(ioDocument, TextToEngineData(text));
}

static void PastePlain(xVergoDocument& ioDocument, VScrap& ioScrap, std::span<const uint8_t> inData) {
    const ScrapBlock styles(ioScrap.HasFlavor(kStyles) ? ioScrap.GetFlavorData(kStyles) : 0);
    if (!styles) {
        const auto end = std::ranges::find(inData, 0);
        VText text;
        text.FromBytes(inData.data(), 0, int32_t(end - inData.begin()), kMacChars);
        InsertCharacters(ioDocument, TextToEngineData(text.CreateCFString()));
        return;
    }
    const xVergoUpdate update(ioDocument);
    const VBlockLock lock(styles.Get());
    VPtrStream textStream(inData.data(), uint32_t(inData.size())), styleStream(lock.Data(), lock.Size());
    textStream.DoOpenReading();
    styleStream.DoOpenReading();
    if (xVergoImportMacStyledText::Import(ioDocument, textStream, styleStream) == kDone) FinishPaste(ioDocument);
}

// A photo may be larger than any paper: it is shown as large as there is room.
static void Fit(int32_t& ioWidth, int32_t& ioHeight, int32_t inMostWidth, int32_t inMostHeight) {
    const double scale = std::min({1.0, double(inMostWidth) / ioWidth, double(inMostHeight) / ioHeight});
    ioWidth = std::max(int32_t(ioWidth * scale), 1);
    ioHeight = std::max(int32_t(ioHeight * scale), 1);
}

static int32_t PasteIntoText(xVergoDocument& ioDocument, const VImageData& inPicture) {
    xVergoPictureInfo size{.width = inPicture.GetWidth(), .height = inPicture.GetHeight()};
    if (size.width < 1 || size.height < 1) return kNoPicture;
    Fit(size.width, size.height, GetAreaTextWidth(ioDocument, ioDocument.GetCurrentAreaNumber()),
        ioDocument.GetParams().GetTextHeight(GetCaretPosition(ioDocument).page));
    const std::u16string object = StoreTextPicture(inPicture, size);
    if (object.empty()) return kNoPicture;
    return Edit(ioDocument, [&](xVergoEngine& text) { return text.InsertObjectWithUndo(object); });
}

static int32_t PasteOntoPage(xVergoDocument& ioDocument, const VImageData& inPicture,
                             const xVergoPictureInPage& inPlace) {
    ioDocument.SetDisplayMode(xVergoDocParams::kPageView);
    xVergoPicturesInPage& pictures = ioDocument.GetPicturesInPage();
    if (const int32_t error = pictures.AddPicture(inPicture, inPlace)) return error;
    xVergoPictureInPage& added = pictures.ChangePicture(pictures.GetCount() - 1);
    const VRect& paper = ioDocument.GetParams().paperRect;
    Fit(added.width, added.height, paper.width - 2 * added.left, paper.height - 2 * added.top);
    return kDone;
}

static void PastePicture(xVergoDocument& ioDocument, const VImageData& inPicture) {
    xVergoPictureInPage place;
    bool inText = true;
    const bool isWanted = ioDocument.GetOwner().GetQuestions().PlacePicture(place, inText);
    ioDocument.SetStatusVariable(isWanted);
    if (!isWanted) return;
    if (inText)
        PasteIntoText(ioDocument, inPicture);
    else if (PasteOntoPage(ioDocument, inPicture, place))
        ShowPlugInAlert(kNoMemoryAlert);
}

bool PasteFromScrap(xVergoDocument& ioDocument, VScrap& ioScrap) {
    static constexpr struct {
        VCode type;
        void (*paste)(xVergoDocument& ioDocument, VScrap& ioScrap, std::span<const uint8_t> inData);
    } kPastes[] = {{kNative, PasteNative},
                   {kRuler, PasteRulerData},
                   {kRTF, PasteRTF},
                   {kUnicode, PasteUnicode},
                   {kPlain, PastePlain}};
    for (const auto& [type, paste] : kPastes) {
        const ScrapBlock data(ioScrap.HasFlavor(type) ? ioScrap.GetFlavorData(type) : 0);
        if (!data) continue;
        const VBlockLock lock(data.Get());
        paste(ioDocument, ioScrap, lock.Bytes());
        return true;
    }
    const std::unique_ptr<VImageData> picture = ioScrap.GetPicture();
    if (picture) PastePicture(ioDocument, *picture);
    return picture != nullptr;
}

bool PasteValue(xVergoDocument& ioDocument, const VValue& inValue) {
    if (const auto* picture = dynamic_cast<const VImageData*>(&inValue)) {
        PastePicture(ioDocument, *picture);
        return true;
    }
    if (inValue.GetValueKind() == kEmptyValue || inValue.GetValueKind() > kStringValue) return false;
    VText text;
    inValue.GetString(text);
    return InsertCharacters(ioDocument, TextToEngineData(text.CreateCFString())) == kDone;
}

bool PasteRuler(xVergoDocument& ioDocument, VScrap& ioScrap) {
    const ScrapBlock data(ioScrap.HasFlavor(kRuler) ? ioScrap.GetFlavorData(kRuler) : 0);
    if (!data) return false;
    PasteRulerData(ioDocument, ioScrap, VBlockLock(data.Get()).Bytes());
    return true;
}
