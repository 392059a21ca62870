#include "formats/rtf/xVergoImportRTF.h"

#include "formats/rtf/xVergoRTFReader.h"
#include "formats/xVergoFormatData.h"

#include <algorithm>

using namespace oldpack;

constexpr int32_t kLeastText = 50; // in points, across and down

// ---- The page ----

// What is left between the margins has room for text in any case.
static void FitToPaper(xVergoDocParams& p) {
    constexpr int32_t smallest = 72, largest = 22 * 72;
    p.paperRect.width = std::clamp(p.paperRect.width, smallest, largest);
    p.paperRect.height = std::clamp(p.paperRect.height, smallest, largest);
    p.defaultTab = std::clamp(p.defaultTab, 1, p.paperRect.width);
    p.columnCount = std::clamp<int16_t>(p.columnCount, 1, xVergoDocParams::kMaxColumns);

    const auto fit = [](int32_t room, int32_t& first, int32_t& second) {
        first = std::clamp(first, 0, room);
        second = std::clamp(second, 0, room - first);
    };
    fit(p.paperRect.height - kLeastText, p.topMargin, p.bottomMargin);
    fit(p.paperRect.width - kLeastText, p.leftMargin, p.rightMargin);
    p.binding = std::clamp(p.binding, 0, p.paperRect.width - kLeastText - p.leftMargin - p.rightMargin);
    p.columnSpacing = std::clamp(p.columnSpacing, 0, p.GetTextWidth(true) / 2);
    while (p.columnCount > 1 && p.GetTextWidth(true) < p.GetMinimumColumnsWidth()) p.columnCount--;
}

static void SetPage(xVergoDocument& ioDocument, const xVergoRTFReader::Page& inPage) {
    xVergoDocParams& p = ioDocument.GetParams();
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
    ioDocument.GetPrintableRect() = p.paperRect;
}

struct TextHeight {
    int32_t height = 0;
    bool hasText = false;
};
static TextHeight GetLargestHeight(xVergoDocument& ioDocument, std::initializer_list<xVergoAreaNumber> inAreas) {
    TextHeight largest;
    for (const xVergoAreaNumber number : inAreas) {
        xVergoTextArea& area = ioDocument.GetArea(number);
        area.lines.Rebuild();
        largest.height = std::max(largest.height, area.lines.GetTotalHeight());
        largest.hasText |= area.engine.GetNbChars() > 0;
    }
    return largest;
}

// RTF places headers by their first line and footers by their last, and the text of the page makes room for them.
static void MakeRoomForHeadersAndFooters(xVergoDocument& ioDocument) {
    xVergoDocParams& p = ioDocument.GetParams();
    const int32_t most = p.paperRect.height / 3;
    const auto widen = [&](int32_t& margin, int32_t zone) {
        const int32_t room = p.paperRect.height - p.topMargin - p.bottomMargin - kLeastText;
        margin += std::clamp(zone - margin, 0, std::max(room, 0));
    };
    const TextHeight footer = GetLargestHeight(ioDocument, {kLeftFooter, kDefaultFooter, kFirstFooter});
    p.footerBodyBottom = std::min(p.footerBodyBottom + footer.height, std::max(most, p.footerBodyBottom));
    if (footer.hasText)
        widen(p.bottomMargin, p.footerBodyBottom);
    else
        p.footerBodyBottom = std::min(p.footerBodyBottom, p.bottomMargin);
    const TextHeight header = GetLargestHeight(ioDocument, {kLeftHeader, kDefaultHeader, kFirstHeader});
    if (!header.hasText) return;
    p.headerBodyTop = std::max(p.headerBodyTop, std::min(p.headerTopMargin + header.height, most));
    widen(p.topMargin, p.headerBodyTop);
}

static void SetFirstPage(xVergoDocParams& p) { // as the others
    p.firstTopMargin = p.topMargin;
    p.firstBottomMargin = p.bottomMargin;
    p.firstHeaderTopMargin = p.headerTopMargin;
    p.firstHeaderBodyTop = p.headerBodyTop;
    p.firstFooterBodyBottom = p.footerBodyBottom;
    p.firstFooterBottomMargin = p.footerBottomMargin;
}

// ---- The texts ----

static int32_t ReadWhole(xVergoDocument& ioDocument, std::string_view inData,
                         const std::function<void(int32_t)>& inProgress) {
    ioDocument.MakeEmpty(false);
    xVergoRTFReader reader(inData, ioDocument.GetFonts(), {});
    const bool isWhole = reader.Read(inProgress);
    if (!isWhole && !reader.HasText()) return kDamaged;

    SetPage(ioDocument, reader.GetPage());
    const auto hasText = [&](xVergoAreaNumber number) { return reader.GetText(number).HasText(); };
    ioDocument.GetParams().leftRightDifferent =
        reader.GetPage()[kDifferentPages] || hasText(kLeftHeader) || hasText(kLeftFooter);
    for (const xVergoAreaNumber number : kAreaOrder) {
        xVergoEngine& engine = ioDocument.GetText(number);
        if (!engine.SetText(reader.GetText(number).Finish(true))) {
            ioDocument.MakeEmpty(false);
            return kNoMemory;
        }
        engine.SelectStart();
    }
    MakeRoomForHeadersAndFooters(ioDocument);
    SetFirstPage(ioDocument.GetParams());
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
