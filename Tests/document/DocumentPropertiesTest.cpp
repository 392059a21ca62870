/*
 * Sets the numbered properties, options, text properties and page parameters of a document and
 * reads them back, also looking at what they leave in the parameters, the layout and the owner.
 * Every test starts with a new document on paper of 595 by 841 points, so bounds such as 455 can
 * be worked out by hand. The reference to the parameters follows each later change, so a copy is
 * taken where a state has to be restored. Values go in and come out as numbers in the outer form,
 * which covers the conversion to the stored form both ways.
 */
#include "document/xVergoDocumentProperties.h"

#include "document/xVergoRanges.h"
#include "system/VPrinting.h"
#include "text/xVergoResults.h"

#include "FakeOwner.h"

#include <gtest/gtest.h>

using namespace oldpack;

// Keeps the switches in plain fields, so that what a document shows or hides through its owner can
// be read back. A bar number outside 0 to 3 makes at() throw, as does a negative one, which the
// cast turns into a huge index.
struct OwnerWithBars : FakeOwner {
    void ShowStatusBar(bool inShow) override { hasStatusBar = inShow; }
    bool IsStatusBarShown() const override { return hasStatusBar; }
    void ShowMenuToolBar(bool inShow) override { hasMenuToolBar = inShow; }
    bool IsMenuToolBarShown() const override { return hasMenuToolBar; }
    void ShowToolBar(int32_t inBar, bool inShow) override { toolBars.at(size_t(inBar)) = inShow; }
    bool GetToolBarState(int32_t inBar) const override { return toolBars.at(size_t(inBar)); }
    void SetMinimumSize(int32_t inWidth, int32_t inHeight) override { minimum = {inWidth, inHeight}; }

    bool hasStatusBar = false, hasMenuToolBar = false;
    std::array<bool, 4> toolBars{};
    VPoint minimum;
};

struct DocumentProperties : testing::Test {
    DocumentProperties() {
        document.ChangeParams([](xVergoDocParams& p) {
            p.unit = xVergoDocParams::kPoints;
            p.paperRect = {0, 0, 595, 841};
        });
        // Leaves 18 points free on each side: 595 - 18 - 559 and 841 - 18 - 805 are both 18.
        document.GetPrintableRect() = {18, 18, 559, 805};
    }

    double Get(int32_t inID) {
        double value = -1;
        // An EXPECT, because ASSERT returns without a value and cannot stand in a function that
        // returns one.
        EXPECT_EQ(GetDocumentProperty(document, inID, value), kDone) << inID;
        return value;
    }

    OwnerWithBars owner;
    // Has to come after the owner, whose address it is given: members are built in this order.
    xVergoDocument document{&owner};
    const xVergoDocParams& params = document.GetParams();
};

TEST_F(DocumentProperties, AreSetWithinTheirRanges) {
    struct Case {
        int32_t id;
        double min, max; // the least and the largest that it takes
    };
    const Case cases[] = {
        {0, 1, 3000}, {2, 0, 1},         {5, 0, 1},     {9, 0, 1},      {10, 0, 1},   {14, 0, 1},
        {20, 0, 1},   {21, 0, 2},        {22, 1, 455},  {23, 0, 65535}, {24, 1, 10},  {26, 0, 405},
        {28, 0, 1},   {29, 18, 475},     {31, 85, 692}, {33, 18, 85},   {34, 42, 99}, {36, 18, 85},
        {37, 1, 1e6}, {47, 0, 0xFFFFFF}, {52, 85, 692}, {55, 42, 99},   {58, 0, 1},
    };
    for (const auto& [id, min, max] : cases) {
        SCOPED_TRACE(id);
        // A copy, since params follows the document. Without it a bound just stored would still be
        // in force when the next one is tried.
        const xVergoDocParams before = params;
        const double value = Get(id);
        // NaN compares false with everything, so a check for "below min or above max" would let it
        // through.
        for (const double wrong : {min - 1, max + 1, double(NAN)})
            EXPECT_EQ(SetDocumentProperty(document, id, wrong), kBadDocumentValue);
        EXPECT_EQ(Get(id), value);
        for (const double good : {min, max}) {
            ASSERT_EQ(SetDocumentProperty(document, id, good), kDone);
            // Property 21 is the unit itself. Points are put back before reading, so 21 reads as 2
            // whichever bound was stored.
            document.ChangeParams([](auto& p) { p.unit = xVergoDocParams::kPoints; });
            EXPECT_EQ(Get(id), id == 21 ? 2 : good);
            document.ChangeParams([&](auto& p) { p = before; });
        }
    }
}

TEST_F(DocumentProperties, AnswerWhatCanOnlyBeRead) {
    document.GetPrintableRect() = {18, 20, 500, 700};
    document.GetEngine().ReplaceData(0, 0, u"abc");
    double value = 1;
    for (const int32_t id : {-1, 60}) EXPECT_EQ(GetDocumentProperty(document, id, value), kBadDocumentProperty);
    // The value was 1 before the calls, so a refused number also clears the result.
    EXPECT_EQ(value, 0);
    for (const int32_t id : {-1, 39, 44, 60}) EXPECT_EQ(SetDocumentProperty(document, id, 1), kBadDocumentProperty);
    EXPECT_EQ(Get(40), 20);
    EXPECT_EQ(Get(43), 6);
    // Setting 59 is accepted without effect: it still reads 455, which is the 595 of the paper
    // less 140 for the margins.
    EXPECT_EQ(SetDocumentProperty(document, 59, 1), kDone);
    EXPECT_EQ(Get(59), 455);
}

TEST_F(DocumentProperties, StoreLinkColoursWithRedLast) {
    // The first and third bytes change places, so 0x0000FF is stored as 0xFF0000 and read back as
    // 255.
    ASSERT_EQ(SetDocumentProperty(document, 47, 0x0000FF), kDone);
    EXPECT_EQ(params.linkColor1, 0xFF0000u);
    EXPECT_EQ(Get(47), 255);
    // The property itself refuses -1, so the field is filled directly. It then reads as -1 and not
    // as a swapped colour.
    document.ChangeParams([](auto& p) { p.linkColor1 = 0xFFFFFFFF; });
    EXPECT_EQ(Get(47), -1);
}

// 18 points are shown as 0.6 centimetres, which are 17.
TEST_F(DocumentProperties, LengthsStayInTheirRangesWhenTheyAreRounded) {
    document.ChangeParams([](auto& p) { p.unit = xVergoDocParams::kCentimetres; });
    ASSERT_EQ(SetDocumentProperty(document, 29, 0.6), kDone);
    EXPECT_EQ(params.leftMargin, 18);
    // One point is about 0.04 centimetres, which rounds to 0.0. So 0 has to be accepted and is
    // stored as the least tab, 1.
    ASSERT_EQ(SetDocumentProperty(document, 22, 0), kDone);
    EXPECT_EQ(params.defaultTab, 1);
}

TEST_F(DocumentProperties, LayTheDocumentOut) {
    document.GetEngine().ReplaceData(0, 0, std::u16string(100, kReturn));
    document.UpdateMeasuring();
    const int32_t pages = document.GetPages().GetPageCount();
    SetDocumentProperty(document, 31, 600);
    EXPECT_GT(document.GetPages().GetPageCount(), pages);
    SetDocumentProperty(document, 37, 400);
    // The new width of 400 less 140 for the margins.
    EXPECT_EQ(document.GetLines().GetLine(0)->availableWidth, 260);
}

TEST_F(DocumentProperties, NobodyWritesIntoAHeaderThatIsHidden) {
    document.ChangeParams([](auto& p) { p.firstPageSpecial = p.leftRightDifferent = true; });
    document.GetEngine().ReplaceData(0, 0, std::u16string(200, kReturn));
    document.GetUndo().Resume();
    for (const auto& [area, id] : {std::pair{kDefaultHeader, 4},
                                   {kDefaultFooter, 5},
                                   {kLeftHeader, 4},
                                   {kLeftFooter, 5},
                                   {kFirstHeader, 50},
                                   {kFirstFooter, 51}}) {
        SCOPED_TRACE(area);
        // Has to succeed even for an area turned off in an earlier round: 4 is set to 0 for the
        // default header and serves the left one again.
        ASSERT_EQ(document.SelectAreaByNumber(area), kDone);
        document.GetEngine().Insert(u"a");
        // The pairs are 46 apart: 4 goes with 50, and 5 with 51. Turning off the other one must
        // leave the edited area current.
        SetDocumentProperty(document, id < 50 ? id + 46 : id - 46, 0); // that of the other pages
        EXPECT_EQ(document.GetCurrentAreaNumber(), area);
        SetDocumentProperty(document, id, 0);
        EXPECT_TRUE(document.IsBodyCurrent());
        document.GetUndo().Undo();
        // Undoing must not lead back into the area that was just hidden.
        EXPECT_TRUE(document.IsBodyCurrent());
    }
}

TEST_F(DocumentProperties, BarsStayHiddenWhereNothingCanBeEdited) {
    owner.enterable = false;
    SetDocumentProperty(document, 9, 1);
    SetDocumentProperty(document, 11, 1);
    EXPECT_EQ(Get(9), 1);
    EXPECT_EQ(Get(11), 0);
}

TEST_F(DocumentProperties, OfTextAreConverted) {
    struct Case {
        int32_t id;
        double value;
        int32_t stored; // or the error
    };
    // Line spacing is stored in tenths, so 1.5 becomes 15. Colours have their outer bytes
    // exchanged, except -1, which stays as it is.
    const Case cases[] = {
        {PROP_BOLD, 1, 1},
        {PROP_BOLD, 2, kBadPropertyValue},
        {PROP_FONT, 2, kBadPropertyValue},
        {PROP_SIZE, 255, 255},
        {PROP_SIZE, 0, kBadPropertyValue},
        {PROP_TEXT_COLOR, 0x112233, 0x332211},
        {PROP_BACK_COLOR, -1, -1},
        {PROP_STYLE_SHEET, 1, 1},
        {PROP_STYLE_SHEET, 2, kBadPropertyValue},
        {PROP_LINE_SPACING, 1.5, 15},
        {PROP_LINE_SPACING, 0.9, kBadPropertyValue},
        {PROP_BULLET, 0, 0},
        {PROP_BULLET, 31, kBadPropertyValue},
        {PROP_BULLET, 32, 32},
        {PROP_LEFT_INDENT, 405, 405},
        {PROP_LEFT_INDENT, 406, kBadPropertyValue},
        {PROP_FIRST_INDENT, -1, kBadPropertyValue},
        {PROP_BORDER_SPACING, 255, 255},
        {31, 0, kBadProperty},
        {PROP_TAB, 0, kBadProperty},
    };
    for (const auto& [id, value, stored] : cases) {
        SCOPED_TRACE(testing::Message() << id << " " << value);
        int32_t result = 0;
        const int32_t error = ConvertPropertyValue(document, id, value, result);
        // One column serves both outcomes because kDone is zero: the error is compared if there is
        // one, else the stored value.
        EXPECT_EQ(error ? error : result, stored);
        double back = 0;
        if (error) continue;
        EXPECT_EQ(GetSelectionProperty(document, id, result, back), kDone);
        EXPECT_EQ(back, value);
    }
    double value;
    EXPECT_EQ(GetSelectionProperty(document, 31, 0, value), kBadProperty);
    EXPECT_EQ(GetSelectionProperty(document, PROP_TAB, 5, value), kDone);
}

TEST_F(DocumentProperties, OfTextAreSetWithinTheSelectedParagraphs) {
    document.GetEngine().ReplaceData(0, 0, u"one\rtwo");
    document.GetEngine().Select(5, 5);
    ASSERT_EQ(SetSelectionProperty(document, PROP_RIGHT_INDENT, 100), kDone);
    document.GetEngine().SelectAll();
    // The narrowest selected paragraph decides: 455 less its right indent of 100 and less 50 gives
    // 305. The first paragraph alone has no right indent and allows 405.
    EXPECT_EQ(GetIndentRange(document, PROP_LEFT_INDENT).max, 305);
    document.GetEngine().Select(0, 0);
    EXPECT_EQ(GetIndentRange(document, PROP_LEFT_INDENT).max, 405);
    ASSERT_EQ(SetSelectionProperty(document, PROP_LEFT_INDENT, 30), kDone);
    // The first line can go back just as far as the left indent of 30 goes in.
    EXPECT_EQ(GetIndentRange(document, PROP_FIRST_INDENT).min, -30);
    document.GetUndo().Undo();
    EXPECT_EQ(document.GetEngine().GetCurrentProperty(PROP_LEFT_INDENT), 0);
}

TEST_F(DocumentProperties, OptionsAreSetByNumber) {
    int16_t value = 0;
    VText text;
    for (int16_t number = 0; number <= 18; number++) {
        SCOPED_TRACE(number);
        const int32_t expected = number == 5 || number == 12 ? kBadOption : kDone;
        // 13 is the zoom in percent: 115 shows up below as 1.15.
        const int16_t set = number == 13 ? 115 : 1;
        EXPECT_EQ(SetOption(document, number, set, VStr<15>("Text")), expected);
        EXPECT_EQ(GetOption(document, number, value, text), expected);
        if (!expected) {
            EXPECT_EQ(value, set);
        }
    }
    EXPECT_EQ(SetOption(document, 19, 1, text), kBadOption);
    // Too large a zoom is answered with kDone and still leaves the old one in force.
    EXPECT_EQ(SetOption(document, 13, 600, text), kDone);
    EXPECT_EQ(document.GetZoom(), 1.15);
    EXPECT_EQ(owner.minimum, VPoint(1, 1));

    document.GetFiling().GetTitle(text);
    EXPECT_EQ(text.ToUTF8(), "Text");
    // With 0 the text is disregarded: it still holds "Text", yet the title falls back to
    // "Untitled".
    SetOption(document, 7, 0, text);
    GetOption(document, 7, value, text);
    EXPECT_EQ(text.ToUTF8(), "Untitled");
    SetOption(document, 2, 0, text);
    EXPECT_FALSE(document.GetUndo().IsRecording());
}

TEST_F(DocumentProperties, PageParametersBelongToThePrintSession) {
    double first = 0, second = 0;
    VText text;
    // The height comes first: 500 and 400 give a sheet 399 wide and 498 high.
    ASSERT_TRUE(SetPageParameter(document, 1, 500, 400, text));
    EXPECT_EQ(params.paperRect, VRect(0, 0, 399, 498));
    EXPECT_EQ(params.leftMargin, 70);
    // 2 turns the sheet on its side, so the former height of 498 becomes the width.
    ASSERT_TRUE(SetPageParameter(document, 2, 2, 0, text));
    EXPECT_EQ(params.paperRect.width, 498);
    EXPECT_TRUE(GetPageParameter(document, 2, first, second, text));
    EXPECT_EQ(first, 2);
    SetPageParameter(document, 1, 842, 595, text);
    EXPECT_TRUE(GetPageParameter(document, 2, first, second, text));
    EXPECT_EQ(first, 1); // as wide and high as asked for
    SetPageParameter(document, 7, 5, 0, text);
    EXPECT_TRUE(GetPageParameter(document, 7, first, second, text));
    EXPECT_EQ(first, 1); // there are no more
    SetPageParameter(document, 9, VPrintSession::kToFile, 0, VStr<15>("Disk:Page"));
    EXPECT_TRUE(GetPageParameter(document, 9, first, second, text));
    EXPECT_EQ(text.ToUTF8(), "Disk:Page");
    for (const int32_t number : {0, 10, 12}) EXPECT_FALSE(SetPageParameter(document, number, 1, 1, text));
}
