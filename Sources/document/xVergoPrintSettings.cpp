/*
 * Moves paper size and margins between a document's page, kept in whole points, and its print
 * session, kept in hundredths of a millimetre. SetPrintPage carries them from the page to the
 * session before a dialog or a run; ApplyPrintSettings carries them back and derives the printable
 * area anew. Both compare lengths by the millimetre through Take, so a round trip doesn't shift a
 * page by a point. The print record stores the session's settings, and reading one ends in
 * ApplyPrintSettings, since the record has no printable area of its own.
 */
#include "document/xVergoPrintSettings.h"

#include "Platform/desktop/Papers.h"
#include "document/xVergoGeometry.h"
#include "system/VMemResFile.h"
#include "text/xVergoChunks.h"
#include "text/xVergoResources.h"

#include <algorithm>
#include <cmath>

using namespace oldpack;

// The session has hundredths of a millimetre, and users and dialogs give it whole millimetres.
static int32_t ToMillimetres(int32_t inLength) { return int32_t((int64_t(inLength) + 50) / 100); }
// Drops the fraction: 21000 is 210 mm or 595.3 points, and gives 595.
static int32_t ToPoints(int32_t inLength) { return int32_t(ToMillimetres(inLength) * 7.2 / 2.54); }
// Rounds to the whole millimetre: 595 points are 209.9 mm and give 21000 again.
static int32_t FromPoints(int32_t inPoints) { return int32_t(std::floor(inPoints * 25.4 / 72 + 0.5)) * 100; }

// A length that is the same to the millimetre stays.
static int32_t Take(int32_t inPoints, int32_t inLength) {
    // For a session's 21000, 596 points also round to 210 mm and stay 596, while 612 points round
    // to 216 mm and become 595.
    return ToMillimetres(FromPoints(inPoints)) == ToMillimetres(inLength) ? inPoints : ToPoints(inLength);
}

// ---- The page and its session ----

// A header or footer and the margin on its side, all from the edge of the paper.
namespace {
struct Zone {
    int32_t GetOutermost() const { return shown ? outer : margin; }
    void SetOutermost(int32_t inValue) {
        if (!shown) {
            margin = inValue;
            return;
        }
        // Taken before the loop, which changes outer too. The three edges move alike: with outer
        // 30, inner 50 and margin 60, a new outermost of 40 gives 40, 60 and 70.
        const int32_t distance = inValue - outer;
        for (int32_t* edge : {&margin, &outer, &inner}) *edge += distance;
    }

    bool shown;
    // These refer into the xVergoPageZones it was made from, so even a copied Zone writes to that
    // page, and none may outlive it.
    int32_t &margin, &outer, &inner;
};
} // namespace

static Zone GetHeader(xVergoPageZones& p) { return {p.hasHeader, p.topMargin, p.headerTopMargin, p.headerBodyTop}; }
static Zone GetFooter(xVergoPageZones& p) {
    return {p.hasFooter, p.bottomMargin, p.footerBottomMargin, p.footerBodyBottom};
}

static bool IsUsable(const VPageSize& inPaper, const VPageMargins& inMargins) {
    for (const int32_t length : {inPaper.width, inPaper.height})
        if (ToPoints(length) < 1 || ToPoints(length) > xVergoDocParams::kMaxLength) return false;
    // Subtracting left first keeps the sum of two large margins from overflowing.
    return inPaper.width >= inMargins.left && inPaper.height >= inMargins.top &&
           inPaper.width - inMargins.left >= inMargins.right;
}

// What the plug-in's resources name, when there is nothing to print on.
static PageSetupRecord GetUsualPage() {
    PageSetupRecord setup;
    const StResource resource(*gPlugInResFile, "XPPR"_code, GetResourceBase());
    ReadFromMemory(resource.Bytes(), [&](VStream& stream) {
        // The order of this list is the order of the values in the resource.
        for (int32_t* length : {&setup.paper.width, &setup.paper.height, &setup.margins.left, &setup.margins.top,
                                &setup.margins.right, &setup.margins.bottom})
            *length = stream.GetLong();
        return true;
    });
    return setup;
}

void ApplyPrintSettings(xVergoDocument& ioDocument, bool inPaper, bool inMargins) {
    VPrintSession& session = ioDocument.GetPrintSession();
    // Labels may be narrower than what printers leave blank.
    if (!IsUsable(session.GetPaperSize(), session.GetMargins())) session.SetMargins({});
    // Dropping the margins may have been enough, and that keeps the paper. Only when it wasn't
    // does the session lose its paper as well.
    if (!IsUsable(session.GetPaperSize(), session.GetMargins())) session.ResetToDefaults();
    if (session.GetPaperSize() == VPageSize()) session.SetPageSetup(GetUsualPage());

    const VPageMargins least = session.GetMinMargins();
    // ToPoints drops the fraction, so a point is added: 4 mm are 11.3 points and give 12.
    const int32_t left = ToPoints(least.left) + 1, top = ToPoints(least.top) + 1, right = ToPoints(least.right) + 1,
                  bottom = ToPoints(least.bottom) + 1;
    const bool first = inMargins && IsCaretOnSpecialPage(ioDocument);
    ioDocument.ChangeParams([&](xVergoDocParams& params) {
        VRect& paper = params.paperRect;
        if (inPaper)
            paper = {0, 0, Take(paper.width, session.GetPaperSize().width),
                     Take(paper.height, session.GetPaperSize().height)};
        if (inMargins) {
            const VPageMargins margins = session.GetMargins();
            params.leftMargin = std::max(left, Take(params.leftMargin, margins.left));
            params.rightMargin = std::max(right, Take(params.rightMargin, margins.right));
            // The session has those of the caret's page. Others grow as they do.
            const auto adapt = [](Zone zone, Zone other, int32_t least, int32_t length) {
                // Both are read before SetOutermost overwrites them, and in 64 bits because the
                // product below can pass 32. When this margin goes from 2000 to 4000, the other
                // page's 3000 becomes 3000 * 4000 / 2000 = 6000.
                const int64_t before = FromPoints(zone.GetOutermost()), others = FromPoints(other.GetOutermost());
                zone.SetOutermost(std::max(least, Take(zone.GetOutermost(), length)));
                // Without a margin before there is no ratio, so the other page keeps its own.
                if (before <= 0) return;
                other.SetOutermost(std::max(least, Take(other.GetOutermost(), int32_t(others * length / before))));
            };
            xVergoPageZones &zones = params.GetZones(first), &others = params.GetZones(!first);
            adapt(GetHeader(zones), GetHeader(others), top, margins.top);
            adapt(GetFooter(zones), GetFooter(others), bottom, margins.bottom);
            params.FitZonesToPaper();
        }
        params.FitMarginsToPaper();
    });
    // This follows even when neither paper nor margins were taken, which ReadPrintRecord relies
    // on. On paper 595 wide with 12 on both sides, 571 can be printed.
    const VRect& paper = ioDocument.GetParams().paperRect;
    ioDocument.GetPrintableRect() = {left, top, paper.width - left - right, paper.height - top - bottom};
}

bool TakePageSetup(xVergoDocument& ioDocument, const PageSetupRecord& inBefore) {
    // The comma gives kDone once the settings are applied, so another result comes from Run
    // itself.
    const auto take = [&] { return ApplyPrintSettings(ioDocument, true, true), kDone; };
    const bool taken = ioDocument.GetWork().Run(take) == kDone;
    if (taken)
        ioDocument.GetFiling().SetModified(true);
    else
        ioDocument.GetPrintSession().SetPageSetup(inBefore);
    return taken;
}

static void SetPrintMargins(xVergoDocument& ioDocument) {
    // A copy, because a Zone needs references it could write through; nothing is written here.
    xVergoDocParams params = ioDocument.GetParams();
    xVergoPageZones& zones = params.GetZones(IsCaretOnSpecialPage(ioDocument));
    ioDocument.GetPrintSession().SetMargins({
        .left = FromPoints(params.leftMargin),
        .top = FromPoints(GetHeader(zones).GetOutermost()),
        .right = FromPoints(params.rightMargin),
        .bottom = FromPoints(GetFooter(zones).GetOutermost()),
    });
}

void SetPrintPage(xVergoDocument& ioDocument) {
    VPrintSession& session = ioDocument.GetPrintSession();
    const auto [width, height] = session.GetPaperSize();
    const VRect& paper = ioDocument.GetParams().paperRect;
    // A session that agrees to the millimetre keeps its own paper size, which may be finer than
    // the page's whole points.
    if (Take(paper.width, width) != paper.width || Take(paper.height, height) != paper.height) {
        session.SetOrientation(paper.width > paper.height);
        session.SetPaperSizeInPoints(paper.width, paper.height);
    }
    SetPrintMargins(ioDocument);
}

// Whoever reads it leaves out parts of a point, and a full page would not go on one any more.
static int32_t CoverPoints(int32_t inTwips, int32_t inPoints) {
    // With 20 twips to a point, 16838 rounds to 842 points. On a page of 842 it is raised to
    // 16840, and on one of 841 it stays.
    return (inTwips + kTwips / 2) / kTwips == inPoints ? std::max(inTwips, inPoints * kTwips) : inTwips;
}

VPageSize GetPaperInTwips(xVergoDocument& ioDocument) {
    // The session must have the page's paper before it is asked for the paper code.
    SetPrintPage(ioDocument);
    const VPrintSession& session = ioDocument.GetPrintSession();
    const platform::Paper* paper = platform::FindPaper(session.GetPaperCode());
    const VRect& page = ioDocument.GetParams().paperRect;
    if (!paper) return {page.width * kTwips, page.height * kTwips};
    // There are 1440 twips to 25.4 mm, and a scale of 0.5 doubles the size.
    const double twips = 144000.0 / 2540 / session.GetScale();
    VPageSize size = {int32_t(std::lround(paper->width * twips)), int32_t(std::lround(paper->height * twips))};
    if (session.IsLandscape()) std::swap(size.width, size.height);
    return {CoverPoints(size.width, page.width), CoverPoints(size.height, page.height)};
}

xVergoPaper::xVergoPaper(const xVergoDocument& inDocument)
    : setup(inDocument.GetPrintSession().GetPageSetup()), whole(inDocument.GetParams().paperRect),
      printable(inDocument.GetPrintableRect()) {}

// Sets the printable area directly instead of deriving it from the session, so one that covers the
// whole paper survives. The margins in the document's parameters stay as they are.
void xVergoPaper::GiveTo(xVergoDocument& ioDocument) const {
    ioDocument.GetPrintSession().SetPageSetup(setup);
    ioDocument.ChangeParams([&](xVergoDocParams& params) { params.paperRect = whole; });
    ioDocument.GetPrintableRect() = printable;
}

// PrintRun keeps the answer to know whether it has to switch the metrics back.
bool SetPrinterMetrics(xVergoDocument& ioDocument, bool inOn) {
    if (ioDocument.GetParams().printerMetrics == inOn) return false;
    ioDocument.ChangeParams([&](xVergoDocParams& params) { params.printerMetrics = inOn; });
    return true;
}

bool IsLandscape(const xVergoDocument& inDocument) { return inDocument.GetPrintSession().IsLandscape(); }

// ---- The print record ----

constexpr VCode kPrintTag = "wPRT"_code, kPrintVersion = "0100"_code;
constexpr VCode kWholePaperTag = "FULL"_code; // may follow the settings, which don't tell that all of it can be printed

bool WritePrintRecord(xVergoDocument& ioDocument) {
    return WriteChunk(ioDocument.GetContainer(), kPrintTag, 0, [&](VStream& stream) {
        WriteHead(stream, kPrintTag, kPrintVersion);
        ioDocument.GetPrintSession().WriteToStream(stream);
        if (ioDocument.GetPrintableRect() == ioDocument.GetParams().paperRect) stream.PutLong(int32_t(kWholePaperTag));
    });
}

bool ReadPrintRecord(xVergoDocument& ioDocument, bool inOlderForm) {
    // Read into a local first, so that a record that fails halfway leaves the document's session
    // alone.
    VPrintSession_Root settings;
    bool isWholePaper = false;
    const bool read = ReadChunk(ioDocument.GetContainer(), kPrintTag, 0, [&](VStream& stream) {
        // ReadFromStream answers with an error, so anything but zero makes the record unread.
        if (!ReadHead(stream, kPrintTag, kPrintVersion) || settings.ReadFromStream(stream, inOlderForm)) return false;
        // The tag is optional, so the remaining length is checked before reading it.
        isWholePaper = stream.GetRemaining() >= sizeof(VCode) && VCode(stream.GetLong()) == kWholePaperTag;
        return true;
    });
    if (read) static_cast<VPrintSession_Root&>(ioDocument.GetPrintSession()) = settings;
    ApplyPrintSettings(ioDocument, false, false);
    // Must come after ApplyPrintSettings, which would replace it with the area inside the least
    // margins.
    if (isWholePaper) ioDocument.GetPrintableRect() = ioDocument.GetParams().paperRect;
    return read;
}
