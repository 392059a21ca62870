/*
 * Checks where lines of text land in page view and in normal view, and which line a point leads
 * back to. The tests share a document of many empty lines and take the lines per page and the line
 * height from its own layout, so the expected places are computed from these and the parameters.
 * Layout figures are read after UpdateMeasuring, and the view is set before places are asked for.
 * The last test replaces the text with three short lines to follow the caret and the selection.
 */
#include "document/xVergoGeometry.h"

#include <gtest/gtest.h>

struct Geometry : testing::Test {
    Geometry() {
        document.ChangeParams([](auto& p) { p.topMargin = 100; });
        const xVergoUpdate update(document);
        // 200 returns make 201 lines, so the last line has index 200.
        document.GetEngine().ReplaceData(0, 0, std::u16string(200, kReturn));
    }

    xVergoDocument document;
    // A reference, so it shows later ChangeParams calls; it must be declared after document.
    const xVergoDocParams& params = document.GetParams();
};

TEST_F(Geometry, PutsLinesOnPagesOrIntoOneStrip) {
    document.UpdateMeasuring();
    const int32_t onPage = document.GetPages().GetPage(0).nbLines;
    const int32_t height = document.GetLines().GetLine(0)->height;
    const int32_t position = onPage + 2; // the third line of the second page
    document.ChangeParams([](auto& p) { p.viewMode = xVergoDocParams::kPageView; });
    // The places below don't double with the zoom: they are in unzoomed units.
    document.ChangeParams([](auto& p) { p.zoom = 2; });
    xVergoLineSpot spot = LocateLine(document, position);
    EXPECT_EQ(spot.page, 1);
    EXPECT_EQ(spot.lineInColumn, 2);
    EXPECT_EQ(spot.left, params.leftMargin);
    // The gap above the first page, that page, the gap below it, the top margin of 100, then two
    // lines.
    EXPECT_EQ(spot.top, 4 + params.paperRect.height + 4 + 100 + 2 * height);
    EXPECT_EQ(GetDocumentSize(document).y, 4 + document.GetPages().GetPageCount() * (params.paperRect.height + 4));

    document.ChangeParams([](auto& p) { p.viewMode = xVergoDocParams::kNormalView; });
    spot = LocateLine(document, position);
    EXPECT_EQ(spot.left, 14); // 28 pixels
    // The strip has no page gaps or margins between lines, so the index in the whole text counts.
    // LocateOnPage still answers for the page.
    EXPECT_EQ(spot.top, 4 + 3 + (onPage + 2) * height);
    EXPECT_EQ(LocateOnPage(document, position).top, 100 + 2 * height);
}

TEST_F(Geometry, PutsHeadersAndFootersIntoTheirZones) {
    document.ChangeParams([](auto& p) { p.viewMode = xVergoDocParams::kPageView; });
    document.SetCurrentArea(kDefaultFooter, 2);
    // Pages count from 0 here. The top of page 3 less the gap of 4 is the lower edge of page 2,
    // from which the footer is measured.
    EXPECT_EQ(LocateLine(document, 0).top, GetPageTop(document, 3) - 4 - params.footerBodyBottom);
    EXPECT_TRUE(FitsInCurrentArea(document, 42));
    EXPECT_FALSE(FitsInCurrentArea(document, 43));
    document.SetCurrentArea(kDefaultHeader, 2);
    EXPECT_EQ(LocateLine(document, 0).top, GetPageTop(document, 2) + params.headerTopMargin);
    // A page given explicitly overrides the current one, 2.
    EXPECT_EQ(LocateLine(document, 0, 1).top, GetPageTop(document, 1) + params.headerTopMargin);
}

TEST_F(Geometry, FindsTheTextAtAPoint) {
    document.UpdateMeasuring();
    document.ChangeParams([](auto& p) { p.viewMode = xVergoDocParams::kPageView; });
    const int32_t onPage = document.GetPages().GetPage(0).nbLines;
    const int32_t height = document.GetLines().GetLine(0)->height;
    const double body = GetPageTop(document, 1) + params.topMargin, left = params.leftMargin;
    const struct {
        double x, y;
        int32_t line;
    } cases[] = {{left, body + 2.5 * height, onPage + 2},
                 {left, body - 5, onPage},                                // above the first line
                 {left, GetPageTop(document, 2) - 100.0, 2 * onPage - 1}, // below the last one
                 {-50, 0, 0},
                 {1e6, 1e6, 200}};
    // HitTestPoint with false finds nothing where another text lies, while PositionFromPoint
    // settles on the nearest line: 0 at the top, 200 far below.
    for (const auto& [x, y, line] : cases) {
        const auto hit = HitTestPoint(document, x, y, false);
        if (y != 0 && y != 1e6) {
            ASSERT_TRUE(hit) << y;
            EXPECT_EQ(hit->spot.line.index, line) << y;
        } else
            EXPECT_FALSE(hit) << "a header or footer lies there";
        EXPECT_EQ(PositionFromPoint(document, x, y).spot.line.index, line) << y;
    }

    // The gap between two pages belongs to the upper one, whose footer becomes the current text.
    EXPECT_TRUE(HitTestPoint(document, left, GetPageTop(document, 1) - 1, true));
    EXPECT_EQ(document.GetCurrentArea().number, kDefaultFooter);
    EXPECT_EQ(document.GetCurrentAreaPage(), 0);
    // Now false does find the footer, because it is the current text. The hit names page 2, but
    // the current page stays 0.
    const auto hit = HitTestPoint(document, left, GetPageTop(document, 3) - 10, false); // the same text elsewhere
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->spot.page, 2);
    EXPECT_EQ(document.GetCurrentAreaPage(), 0);

    document.SetDisplayMode(xVergoDocParams::kNormalView);
    EXPECT_EQ(HitTestPoint(document, 0, 4 + 3 + (onPage + 0.5) * height, true)->spot.line.index, onPage);
    EXPECT_EQ(HitTestPoint(document, 0, 1e6, true)->spot.line.index, 200);
}

TEST_F(Geometry, MovesByLines) {
    xVergoEngine& text = document.GetEngine();
    {
        const xVergoUpdate update(document);
        // The lines start at 0, 5 and 8, and the text ends at 12.
        text.ReplaceData(0, text.GetDataSize(), u"mmmm\rmm\rmmmm");
    }
    const auto getSelection = [&] { return std::pair(text.GetSelectionStart(), text.GetSelectionEnd()); };
    text.Select(3, 3);
    // From column 3 the caret goes to 7, the end of the two-letter line, then to 8 + 3 = 11, so
    // the wanted column outlives the short line. On the last line it stays put.
    MoveLineUpDown(document, false, false);
    EXPECT_EQ(getSelection(), std::pair(7, 7)); // the end of the shorter line
    MoveLineUpDown(document, false, false);
    EXPECT_EQ(getSelection(), std::pair(11, 11)); // and back to its column
    MoveLineUpDown(document, false, false);
    EXPECT_EQ(getSelection(), std::pair(11, 11));
    // A new selection sets a new column, 2: going up gives 5 + 2 = 7, then 0 + 2 = 2. The anchor
    // stays at 10, and going down twice closes the selection there.
    text.Select(10, 10);
    MoveLineUpDown(document, true, true);
    EXPECT_EQ(getSelection(), std::pair(7, 10));
    EXPECT_TRUE(text.IsSelectionReversed());
    MoveLineUpDown(document, true, true);
    EXPECT_EQ(getSelection(), std::pair(2, 10));
    MoveLineUpDown(document, false, true);
    MoveLineUpDown(document, false, true);
    EXPECT_EQ(getSelection(), std::pair(10, 10));

    // GoToPage takes page numbers as counted from firstPageNumber. The short text has only page 5,
    // so 4 and 6 are refused, and 5 puts the caret at its start.
    document.ChangeParams([](auto& p) { p.firstPageNumber = 5; });
    EXPECT_EQ(GoToPage(document, 4), 1086);
    EXPECT_EQ(GoToPage(document, 6), 1086);
    EXPECT_EQ(GoToPage(document, 5), 0);
    EXPECT_EQ(getSelection(), std::pair(0, 0));
}
