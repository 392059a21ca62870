/*
 * Carries page settings between a document and its print session and checks that nothing is lost
 * on the way. SetPrintPage hands the document's page to the session, a test changes the session as
 * a dialog would, and ApplyPrintSettings brings the result back. The session counts margins in
 * hundredths of a millimetre and the document in points, so values must not drift through
 * rounding. Further tests store the session in the container and read it back.
 */
#include "document/xVergoPrintSettings.h"

#include "support/RestartedLibrary.h"
#include "system/VMemResFile.h"
#include "system/VPrinting.h"

#include <gtest/gtest.h>

using namespace oldpack;

// Changes the session alone; the document follows with ApplyPrintSettings.
static void SetPaperHeight(xVergoDocument& ioDocument, int32_t inPoints) {
    ioDocument.GetPrintSession().SetPaperSizeInPoints(595, inPoints);
}

TEST(PrintSettings, GiveNewDocumentsTheirPaper) {
    const xVergoDocument document;
    EXPECT_EQ(document.GetParams().paperRect, VRect(0, 0, 612, 790));
    // The paper less 18 points on each side: 612 - 36 = 576 and 790 - 36 = 754.
    EXPECT_EQ(document.GetPrintableRect(), VRect(18, 18, 576, 754));
    EXPECT_EQ(document.GetParams().leftMargin, 70);
}

TEST(PrintSettings, ComeFromTheResourcesWithoutAPaper) {
    // Has to come before the document, which takes its paper when it is made.
    const RestartedLibrary library({.paper = -1});
    xVergoDocument document;
    ApplyPrintSettings(document, true, true);
    EXPECT_EQ(document.GetParams().paperRect, VRect(0, 0, 595, 841));
    EXPECT_EQ(document.GetParams().leftMargin, 70);
}

TEST(PrintSettings, MoveHeadersWithTheirMargins) {
    xVergoDocument document;
    const xVergoDocParams& params = document.GetParams();
    document.ChangeParams([](xVergoDocParams& p) {
        p.leftMargin = 72; // 25.4 millimetres
        p.hasFooter = false;
    });
    SetPrintPage(document);
    VPageMargins margins = document.GetPrintSession().GetMargins();
    // 72 points are 25.4 millimetres and are handed over as 25 whole ones, 2500.
    EXPECT_EQ(margins, (VPageMargins{2500, 1500, 2500, 3500}));

    xVergoDocParams before = params;
    ApplyPrintSettings(document, true, true);
    // 2500 would come back as 71 points. Margins that nobody changed therefore have to leave the
    // document's 72 alone.
    EXPECT_EQ(params, before);

    margins.top = 3000, margins.bottom = 100;
    document.GetPrintSession().SetMargins(margins);
    ApplyPrintSettings(document, true, true);
    // 30 millimetres are 85 points. The header moves there and takes its body and the top margin
    // along.
    EXPECT_EQ(params.headerTopMargin, 85);
    EXPECT_EQ(params.headerBodyTop, 128);
    EXPECT_EQ(params.topMargin, 142);
    // 100 is one millimetre, less than the printer can reach, so the margin stops at 18. Without a
    // footer the bottom margin of the body is the one that changes, and the footer keeps its 42.
    EXPECT_EQ(params.bottomMargin, 18);
    EXPECT_EQ(params.footerBottomMargin, 42);

    document.ChangeParams([](auto& p) { p.firstPageSpecial = true; });
    ApplyPrintSettings(document, true, true);
    EXPECT_EQ(params.firstPage.headerTopMargin, 85);
}

TEST(PrintSettings, ScaleAllPagesAlike) {
    xVergoDocument document;
    document.ChangeParams([](xVergoDocParams& p) {
        p.firstPageSpecial = true; // the caret is on it
        p.firstPage.topMargin = 200;
    });
    const xVergoDocParams before = document.GetParams();
    // Going to half size and back has to restore all parameters, also the first page's own top
    // margin of 200.
    for (const int32_t scale : {50, 100}) {
        // The session needs the current page before each change of scale.
        SetPrintPage(document);
        document.GetPrintSession().SetScale(scale);
        ApplyPrintSettings(document, true, true);
        if (scale == 50) EXPECT_EQ(document.GetParams().headerTopMargin, 85);
    }
    EXPECT_EQ(document.GetParams(), before);
}

TEST(PrintSettings, TakeThePaperOfThePage) {
    xVergoDocument document;
    // Wider than high, which makes it landscape. The odd height has to come back exactly.
    document.ChangeParams([&](auto& p) { p.paperRect = {0, 0, 500, 301}; });
    SetPrintPage(document);
    EXPECT_TRUE(IsLandscape(document));
    ApplyPrintSettings(document, true, false);
    EXPECT_EQ(document.GetParams().paperRect, VRect(0, 0, 500, 301));
}

TEST(PrintSettings, FitHeadersToShortPaper) {
    xVergoDocument document;
    SetPaperHeight(document, 200);
    ApplyPrintSettings(document, true, true);
    const xVergoDocParams& params = document.GetParams();
    EXPECT_EQ(params.headerBodyTop, 37);
    // The footer gives way down to 18, the edge of what can be printed.
    EXPECT_EQ(params.footerBottomMargin, 18);
    EXPECT_EQ(params.topMargin, 55);
}

// A page that can't hold its text would be another one when it is opened again.
TEST(PrintSettings, LeaveRoomForText) {
    // Too narrow, too low, and too strongly enlarged: at 900 percent a page has only about 66 by
    // 93 points left.
    for (const auto& [width, height, scale] : {std::tuple(100, 841, 100), {595, 60, 100}, {595, 841, 900}}) {
        xVergoDocument document;
        document.GetPrintSession().SetPaperSizeInPoints(width, height);
        document.GetPrintSession().SetScale(scale);
        ApplyPrintSettings(document, true, false);
        const xVergoDocParams& params = document.GetParams();
        EXPECT_GT(params.GetTextWidth(false), 0);
        EXPECT_GT(params.GetTextHeight(0), 0);
        // A copy, since Repair changes what it corrects. It returns false if there was nothing to
        // do.
        xVergoDocParams read = params;
        EXPECT_FALSE(read.Repair());
    }
}

TEST(PrintSettings, AreStoredWithTheDocument) {
    xVergoDocument document;
    document.GetPrintSession().SetOrientation(true);
    document.GetPrintSession().SetColorMode(VPrintSession::kGray);
    ASSERT_TRUE(WritePrintRecord(document));
    // Clears the session, so that landscape and gray can only come from the record.
    document.GetPrintSession().ResetToDefaults();
    ASSERT_TRUE(ReadPrintRecord(document, false));
    EXPECT_TRUE(IsLandscape(document));
    EXPECT_EQ(document.GetPrintSession().GetColorMode(), VPrintSession::kGray);

    const VRect paper = document.GetParams().paperRect, usual = document.GetPrintableRect();
    EXPECT_NE(usual, paper);
    // Both a printable area as large as the paper and the usual smaller one have to be kept as
    // they are. Emptying it before reading shows that it comes from the record.
    for (const VRect& printable : {paper, usual}) {
        document.GetPrintableRect() = printable;
        ASSERT_TRUE(WritePrintRecord(document));
        document.GetPrintableRect() = {};
        ASSERT_TRUE(ReadPrintRecord(document, false));
        EXPECT_EQ(document.GetPrintableRect(), printable);
    }

    // A valid head followed by too little data. Neither this nor a missing record may change the
    // session, which stays landscape.
    const uint8_t damaged[] = {'w', 'P', 'R', 'T', '0', '1', '0', '0', 1, 2, 3, 4};
    document.GetContainer().RemoveResource("wPRT"_code, 0);
    EXPECT_FALSE(ReadPrintRecord(document, false));
    document.GetContainer().AddResource("wPRT"_code, 0, nullptr, damaged, sizeof damaged);
    EXPECT_FALSE(ReadPrintRecord(document, false));
    EXPECT_TRUE(IsLandscape(document));
}

TEST(PrintSettings, TellWhetherPrinterMetricsChange) {
    xVergoDocument document;
    // True is what a new document has already, so setting it reports no change.
    EXPECT_FALSE(SetPrinterMetrics(document, true));
    EXPECT_TRUE(SetPrinterMetrics(document, false));
    EXPECT_FALSE(SetPrinterMetrics(document, false));
}
