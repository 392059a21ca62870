/*
 * Follows a document from its empty state through text changes, page settings and saving, and
 * checks when its layout is brought up to date. Once the pages have been asked for, the end of the
 * outermost xVergoUpdate lays the text out, so line and page counts are compared before and after
 * that point. Other tests cover the choice of header and footer by page and the container as one
 * block of bytes.
 */
#include "document/xVergoDocument.h"

#include "system/VMemResFile.h"

#include "FakeOwner.h"

#include <gtest/gtest.h>

using namespace oldpack;

TEST(Document, BeginsEmptyAndLaidOut) {
    xVergoDocument document;
    EXPECT_TRUE(document.IsBodyCurrent());
    EXPECT_FALSE(document.GetUndo().IsRecording());
    EXPECT_EQ(document.GetPages().GetPageCount(), 1);
    for (const xVergoAreaNumber number : kAreaOrder) {
        EXPECT_EQ(document.GetArea(number).engine.GetDataSize(), 0);
        // Empty text still counts as one line.
        EXPECT_EQ(document.GetArea(number).lines.GetNbLines(), 1);
    }
    VText title;
    document.GetFiling().GetTitle(title);
    EXPECT_EQ(title.ToUTF8(), "Untitled");
}

TEST(Document, LaysOutWhenTheOutermostUpdateEnds) {
    xVergoDocument document;
    EXPECT_EQ(document.GetPages().GetPageCount(), 1); // from now on it follows each update
    {
        const xVergoUpdate outer(document);
        {
            const xVergoUpdate inner(document);
            document.GetEngine().ReplaceData(0, 0, std::u16string(200, kReturn));
        }
        // The returns are already in the text, but the end of the inner update lays nothing out,
        // so this is still the count of the empty document.
        EXPECT_EQ(document.GetLines().GetNbLines(), 1);
    }
    // Each of the 200 returns ends a line, and the empty line after the last one makes 201.
    EXPECT_EQ(document.GetLines().GetNbLines(), 201);
    EXPECT_GT(document.GetPages().GetPageCount(), 1);
    document.MakeEmpty();
    EXPECT_EQ(document.GetPages().GetPageCount(), 1);
}

TEST(Document, TellsHowFarALongLayoutIs) {
    // Notes the total and each report. It is declared before the document, which is given its
    // address.
    struct : FakeOwner {
        VProgressCallBack NewProgress(xVergoProgressText, int32_t inTotal) override {
            total = inTotal;
            return [this](int32_t inDone) { steps.push_back(inDone); };
        }
        int32_t total = 0;
        std::vector<int32_t> steps;
    } owner;
    xVergoDocument document(&owner);
    document.GetPages(); // from now on it follows each update
    const auto insert = [&](size_t inCount) {
        const xVergoUpdate update(document);
        document.GetEngine().ReplaceData(0, 0, std::u16string(inCount, kReturn));
    };
    insert(512);
    EXPECT_TRUE(owner.steps.empty());
    // 512 returns went unreported and one more starts the reports. The total is 513 although the
    // text now holds 1025 returns, so those already laid out are not counted again.
    insert(513);
    EXPECT_EQ(owner.total, 513);
    ASSERT_FALSE(owner.steps.empty());
    EXPECT_EQ(owner.steps.front(), 1);
    EXPECT_EQ(owner.steps.back(), 513);
}

TEST(Document, ChoosesHeadersByTheirPage) {
    const struct {
        bool firstPageSpecial, leftRightDifferent;
        xVergoAreaNumber headers[4]; // of the first pages
        int32_t defaultPage;         // on which the default header is edited
    } cases[] = {{false, false, {kDefaultHeader, kDefaultHeader, kDefaultHeader, kDefaultHeader}, 0},
                 {true, false, {kFirstHeader, kDefaultHeader, kDefaultHeader, kDefaultHeader}, 1},
                 {false, true, {kDefaultHeader, kLeftHeader, kDefaultHeader, kLeftHeader}, 0},
                 {true, true, {kFirstHeader, kLeftHeader, kDefaultHeader, kLeftHeader}, 2}};
    xVergoDocument document;
    for (const auto& [first, leftRight, headers, defaultPage] : cases) {
        document.ChangeParams([first = first, leftRight = leftRight](auto& p) {
            p.firstPageSpecial = first, p.leftRightDifferent = leftRight;
        });
        for (int32_t page = 0; page < 4; page++) {
            EXPECT_EQ(document.GetHeaderArea(page).number, headers[page]);
            // The number of a footer is that of its header plus one.
            EXPECT_EQ(document.GetFooterArea(page).number, headers[page] + 1);
        }
        document.SetCurrentArea(kDefaultHeader);
        // In the last row page 0 has the first header and page 1 the left one, so the default
        // header is first found on page 2.
        EXPECT_EQ(document.GetCurrentAreaPage(), defaultPage);
        // The visit must leave the current area and its page as they were.
        document.ForEachArea([](auto&) {});
        EXPECT_EQ(document.GetCurrentArea().number, kDefaultHeader);
        EXPECT_EQ(document.GetCurrentAreaPage(), defaultPage);
    }
}

TEST(Document, KeepsItsContainerAsOneImage) {
    xVergoDocument document, other;
    document.GetContainer().AddResource("test"_code, 5, nullptr, "data", 4);
    const std::vector<uint8_t> image = document.SaveContainer();
    ASSERT_TRUE(other.LoadContainer(image));
    EXPECT_EQ(other.GetContainer().GetResourceSize("test"_code, 5), 4u);
    // Without its first byte the image is refused, and what was loaded before has to remain.
    EXPECT_FALSE(other.LoadContainer(std::span(image).subspan(1)));
    EXPECT_TRUE(other.GetContainer().ResourceExists("test"_code, 5));
}
