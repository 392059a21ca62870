#include "formats/rtf/xVergoImportRTF.h"

#include "formats/rtf/xVergoRTFReader.h"
#include "formats/xVergoForeignPage.h"
#include "formats/xVergoFormatData.h"

#include <algorithm>

using namespace oldpack;

// ---- The page ----

static void SetPage(xVergoDocParams& p, const xVergoRTFReader::Page& inPage) {
    const auto set = [&](xVergoRTFPageNumber which, auto& outField) {
        if (inPage[which]) outField = std::remove_reference_t<decltype(outField)>(*inPage[which]);
    };
    const auto setLength = [&](xVergoRTFPageNumber which, int32_t& outField) {
        if (inPage[which]) outField = *inPage[which] / kTwips;
    };
    setLength(kPaperWidth, p.paperRect.width);
    setLength(kPaperHeight, p.paperRect.height);
    setLength(kLeftMargin, p.leftMargin);
    setLength(kRightMargin, p.rightMargin);
    setLength(kTopMargin, p.topMargin);
    setLength(kBottomMargin, p.bottomMargin);
    setLength(kGutter, p.binding);
    setLength(kColumnSpacing, p.columnSpacing);
    setLength(kDefaultTab, p.defaultTab);
    set(kFirstPageNumber, p.firstPageNumber);
    set(kLanguage, p.language);
    set(kColumnLine, p.columnSeparator);
    set(kFacingPages, p.facingPages);
    set(kTitlePage, p.firstPageSpecial);
    set(kWidowControl, p.widowControl);
    if (inPage[kColumns]) p.columnCount = int16_t(std::min(*inPage[kColumns], xVergoDocParams::kMaxColumns));
    if (inPage[kViewKind] == 4) p.viewMode = xVergoDocParams::kNormalView;
    if (inPage[kViewKind] == 1) p.viewMode = xVergoDocParams::kPageView;
    FitToPaper(p);

    // Headers and footers fill the margins from their distance on.
    if (inPage[kTopMargin]) p.headerBodyTop = p.topMargin;
    if (inPage[kHeaderDistance] && *inPage[kHeaderDistance] / kTwips < p.topMargin)
        p.headerTopMargin = *inPage[kHeaderDistance] / kTwips;
    p.headerTopMargin = std::min(p.headerTopMargin, p.topMargin);
    if (inPage[kBottomMargin] || inPage[kFooterDistance]) {
        constexpr int32_t usual = 720;
        p.footerBodyBottom = std::min(inPage[kFooterDistance].value_or(usual) / kTwips, p.bottomMargin);
        p.footerBottomMargin = 0;
    }
}

// ---- The texts ----

static int32_t ReadWhole(xVergoDocument& ioDocument, std::string_view inData,
                         const std::function<void(int32_t)>& inProgress) {
    ioDocument.MakeEmpty(false);
    xVergoRTFReader reader(inData, ioDocument.GetFonts(), {});
    const bool isWhole = reader.Read(inProgress);
    if (!isWhole && !reader.HasText()) return kDamaged;

    const auto hasText = [&](xVergoAreaNumber number) { return reader.GetText(number).HasText(); };
    ioDocument.ChangeParams([&](xVergoDocParams& params) {
        SetPage(params, reader.GetPage());
        params.leftRightDifferent = reader.GetPage()[kDifferentPages] || hasText(kLeftHeader) || hasText(kLeftFooter);
    });
    ioDocument.GetPrintableRect() = ioDocument.GetParams().paperRect;
    for (const xVergoAreaNumber number : kAreaOrder) {
        if (ioDocument.GetText(number).SetText(reader.GetText(number).Finish(true))) continue;
        ioDocument.MakeEmpty(false);
        return kNoMemory;
    }
    MakeRoomForHeadersAndFooters(ioDocument);
    return isWhole ? kDone : kRepaired;
}

static int32_t Insert(xVergoDocument& ioDocument, std::string_view inData,
                      const std::function<void(int32_t)>& inProgress) {
    const xVergoUpdate update(ioDocument);
    xVergoEngine& engine = ioDocument.GetEngine();
    bool isWhole = true;
    const int32_t result = engine.WithUndo(kInsertAction, 0, [&] {
        if (const int32_t error = engine.DeleteSelection()) return error;
        xVergoRTFReader reader(inData, ioDocument.GetFonts(),
                               {.isWholeDocument = false,
                                .takesBreaks = ioDocument.IsBodyCurrent(),
                                .showsReferences = engine.ShowsReferences(),
                                .start = {engine.GetTypingProperties(), engine.GetCurrentTabs()}});
        isWhole = reader.Read(inProgress);
        if (!isWhole && !reader.HasText()) return int32_t(kDamaged);
        return engine.InsertText(reader.GetText(kBody).Finish(false));
    });
    return result || isWhole ? result : int32_t(kRepaired);
}

int32_t ImportRTF(xVergoDocument& ioDocument, VStream& ioStream, bool inInsert) {
    const std::optional<std::string> data = ReadRest(ioStream);
    if (!data) return kDamaged;
    constexpr int32_t progressMessage = 6;
    constexpr size_t shortest = 5000;
    const auto progress =
        data->size() > shortest ? ioDocument.NewProgress(progressMessage, int32_t(data->size())) : nullptr;
    return inInsert ? Insert(ioDocument, *data, progress) : ReadWhole(ioDocument, *data, progress);
}
