/*
 * Compares where lines are placed in page view, in normal view and on their own page, using a text
 * long enough for several pages. Each paragraph is a lone return, so a position in the text is
 * also the number of its line. The tests write to the parameters directly, and the fixture does so
 * before its update lays the text out.
 */
#include "document/xVergoGeometry.h"

#include <gtest/gtest.h>

struct Geometry : testing::Test {
    Geometry() {
        params.topMargin = 100;
        const xVergoUpdate update(document);
        document.GetEngine().ReplaceData(0, 0, std::u16string(200, kReturn));
    }

    xVergoDocument document;
    xVergoDocParams& params = document.GetParams();
};

TEST_F(Geometry, PutsLinesOnPagesOrIntoOneStrip) {
    document.UpdateMeasuring();
    const int32_t onPage = document.GetPages().GetPage(0).nbLines;
    const int32_t height = document.GetLines().GetLine(0)->height;
    const int32_t position = onPage + 2; // the third line of the second page
    params.viewMode = xVergoDocParams::kPageView;
    params.zoom = 2;
    xVergoLineSpot spot = LocateLine(document, position);
    EXPECT_EQ(spot.page, 1);
    EXPECT_EQ(spot.lineInColumn, 2);
    EXPECT_EQ(spot.left, params.leftMargin);
    // Above it are the gap of 4, the first page, another gap, the top margin and two lines.
    EXPECT_EQ(spot.top, 4 + params.paperRect.height + 4 + 100 + 2 * height);
    EXPECT_EQ(GetDocumentSize(document).y, 4 + document.GetPages().GetPageCount() * (params.paperRect.height + 4));

    params.viewMode = xVergoDocParams::kNormalView;
    spot = LocateLine(document, position);
    EXPECT_EQ(spot.left, 14); // 28 pixels
    // The strip has no margins or gaps between pages, so all lines before it simply add up.
    EXPECT_EQ(spot.top, 4 + 3 + (onPage + 2) * height);
    EXPECT_EQ(LocateOnPage(document, position).top, 100 + 2 * height);
}

TEST_F(Geometry, PutsHeadersAndFootersIntoTheirZones) {
    params.viewMode = xVergoDocParams::kPageView;
    document.SetCurrentArea(kDefaultFooter, 2);
    // The next page begins 4 below the end of this one, so this measures up from the bottom edge
    // of page 2.
    EXPECT_EQ(LocateLine(document, 0).top, GetPageTop(document, 3) - 4 - params.footerBodyBottom);
    EXPECT_TRUE(FitsInCurrentArea(document, 42));
    EXPECT_FALSE(FitsInCurrentArea(document, 43));
    document.SetCurrentArea(kDefaultHeader, 2);
    EXPECT_EQ(LocateLine(document, 0).top, GetPageTop(document, 2) + params.headerTopMargin);
    // A page given here takes the place of the current one.
    EXPECT_EQ(LocateLine(document, 0, 1).top, GetPageTop(document, 1) + params.headerTopMargin);
}
