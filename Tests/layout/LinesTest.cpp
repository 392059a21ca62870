/*
 * Checks how text is divided into lines and pages, above all that an update after an edit gives
 * the same result as laying out everything anew. A Text joins an engine, the lines made from it
 * and the pages made from those; an edit goes to the engine, and Update then brings lines and
 * pages up to date in this order. ExpectLaidOutAsNew puts the edited data into a second Text and
 * compares both. The two share the fixture's settings and owner, so a difference can only come
 * from the way they were updated.
 */
#include "layout/xVergoPages.h"

#include "text/xVergoTextOwner.h"

#include <gtest/gtest.h>

#include <random>

struct Layout : testing::Test {
    // The members are built in the order of their declaration, which matters: lines refers to
    // engine and pages to lines.
    struct Text {
        explicit Text(Layout& ioLayout)
            : engine(ioLayout.owner), lines(ioLayout.settings, engine), pages(ioLayout.params, lines) {}
        // The lines tell what has changed in them, and the pages need just that to follow, so no
        // change may be dropped between the two.
        void Update() { pages.Update(lines.Update()); }

        xVergoEngine engine;
        xVergoLines lines;
        xVergoPages pages;
    };

    Layout() {
        // Leaves 340 - 2 * 70 = 200 for the width of the text and 300 - 2 * 50 = 200 for its
        // height.
        params.paperRect = {0, 0, 340, 300};
        params.leftMargin = params.rightMargin = 70;
        params.topMargin = params.bottomMargin = 50;
    }

    // The counts are compared first, so that b cannot run out before a does. A failed ASSERT
    // leaves only this helper, which is why the tests that call it in a loop ask for
    // HasFatalFailure afterwards.
    void ExpectSame(const Text& inA, const Text& inB) {
        ASSERT_EQ(inA.lines.GetNbLines(), inB.lines.GetNbLines());
        xVergoLines::Place a = inA.lines.GetLine(0), b = inB.lines.GetLine(0);
        for (; a; inA.lines.GetList().Next(a), inB.lines.GetList().Next(b)) ASSERT_TRUE(*a == *b) << a.index;
        ASSERT_EQ(inA.pages.GetPageCount(), inB.pages.GetPageCount());
        for (int32_t i = 0; i < inA.pages.GetPageCount(); i++)
            ASSERT_TRUE(inA.pages.GetPage(i) == inB.pages.GetPage(i)) << i;
    }

    void ExpectLaidOutAsNew(const Text& inText) {
        Text whole(*this);
        whole.engine.SetText(inText.engine.GetData());
        whole.Update();
        ExpectSame(inText, whole);
    }

    // Declared before settings, which is built from params and fonts.
    xVergoDocParams params;
    xVergoFontTable fonts{oldpack::VStr<31>("Liberation Serif")};
    xVergoLayoutSettings settings{params, fonts, true};
    xVergoTextOwner owner;
};

TEST_F(Layout, LinesHoldTheTextWhole) {
    // A return belongs to the line it ends, and an empty last line follows it: "ab" with a return
    // gives 3 characters, then 0. A space that ends a line counts too, so 20 letters and a space
    // make 21. The row of 200 letters has no space and breaks where the width is full.
    const struct {
        std::u16string text;
        std::vector<std::pair<int32_t, int32_t>> lines; // characters and flags
    } cases[] = {{u"", {{0, kFirstOfParagraph | kLastOfText}}},
                 {u"ab\r", {{3, kFirstOfParagraph | kLastOfParagraph}, {0, kFirstOfParagraph | kLastOfText}}},
                 {std::u16string(200, u'm'), {{21, kFirstOfParagraph | kBrokenAnywhere}}},
                 {std::u16string(20, u'm') + u" mmm", {{21, kFirstOfParagraph | kBrokenAfterSpace}, {3, kLastOfText}}}};
    for (const auto& [string, lines] : cases) {
        Text text(*this);
        text.engine.SetText(string);
        text.Update();
        EXPECT_TRUE(text.lines.CheckConsistency());
        // Only the lines that a case names are looked at; the 200 letters take more than the one
        // given.
        for (size_t i = 0; i < lines.size(); i++) {
            const auto line = text.lines.GetLine(int32_t(i));
            ASSERT_TRUE(line);
            EXPECT_EQ(line->nbChars, lines[i].first) << i;
            EXPECT_EQ(line->flags, lines[i].second) << i;
        }
    }
}

// Makes random edits in random text and compares with a new layout after each round. The fixed
// seed repeats the same edits in every run, so the round in a message is enough to find a failure
// again.
TEST_F(Layout, WhatChangedIsLaidOutAsIfAllWere) {
    std::mt19937 random(7);
    bool isLong = false; // has a single paragraph
    uint32_t turns = 0;  // how rarely another direction comes in
    // Makes a text of so many random items: in 5 of 14 cases a word, otherwise a return, a
    // property, a tab, a soft hyphen, a break, an object or a piece in another script. With 0
    // items it is empty, which turns a replacement into a removal.
    const auto makeText = [&](int32_t items) {
        std::u16string text;
        // A break leaves the switch only, and the loop goes on.
        for (; items > 0; items--) switch (random() % 14) {
            case 0: text += isLong ? u' ' : u'\r'; break;
            case 1: AppendProperty(text, PROP_SIZE, 8 + int32_t(random() % 20)); break;
            case 2:
                AppendProperty(text, PROP_LEFT_INDENT, int32_t(random() % 60));
                if (random() % 4 == 0) AppendProperty(text, PROP_ALIGNMENT, int32_t(random() % 4));
                break;
            case 3:
                AppendProperty(text, PROP_TAB, xVergoTab{int16_t(random() % 200), 0, uint8_t(random() % 6)}.ToValue());
                break;
            case 4: AppendTab(text); break;
            case 5: AppendSoftHyphen(text); break;
            case 6:
                if (random() % 8 == 0 && !isLong)
                    AppendBreak(text, random() % 2 ? kPageBreakObject : kColumnBreakObject);
                break;
            case 7: {
                // The value has a property of its own inside, and sometimes a return.
                xVergoComputedObject object{.tag = kExpressionObject, .value = u"some value", .label = u"x"};
                if (random() % 4 == 0) object.value += u"\rof two lines";
                AppendProperty(object.value, PROP_HIGHLIGHT, 0);
                object.AppendTo(text);
                break;
            }
            case 8: {
                static constexpr std::u16string_view others[] = {
                    u"שלום ",  u"(",      u"12, ", u"سلام",    u") ",  u"مرحبا بالعالم ",
                    u"\u202B", u"\u202C", u"-3% ", u"ภาษาไทย", u"ง่าย", u"เป็นภาษาที่มีระดับ"};
                // The loop below has to set turns before makeText is called, since there is no
                // remainder by its first value 0. With 1 such a piece is added each time, with 500
                // hardly ever.
                if (random() % turns == 0) text += others[random() % std::size(others)];
                break;
            }
            default: text += std::u16string(1 + random() % 9, char16_t('a' + random() % 26)) + u' ';
            }
        return text;
    };
    // The number of columns also chooses the kind of text: 1 and 2 have many paragraphs, the
    // others a single one, and the more columns, the more often directions are mixed.
    for (const int16_t columns : {1, 2, 3, 4, 5, 6}) {
        isLong = columns > 2;
        turns = columns < 4 ? 500 : columns < 6 ? 50 : 1;
        params.columnCount = columns;
        Text text(*this);
        text.engine.SetText(makeText(1500));
        text.Update();
        for (int round = isLong ? 60 : 250; round > 0; round--) {
            for (uint32_t edits = 1 + random() % 2; edits > 0; edits--) {
                // Collects the ends of all items, so that an edit never cuts a property or an
                // object in two. It is done anew for each edit, as the one before has moved them.
                std::vector<int32_t> places{0};
                for (auto cursor = text.engine.Walk(0, text.engine.GetDataSize()); cursor.Next();)
                    places.push_back(cursor.GetEnd());
                const size_t from = random() % places.size();
                // At most five items are replaced, fewer near the end. If from is the last place,
                // nothing is removed and the new text is appended.
                const size_t to = std::min(from + random() % 6, places.size() - 1);
                text.engine.ReplaceData(places[from], places[to], makeText(int32_t(random() % 6)));
            }
            // One update has to cover both edits when a round makes two.
            text.Update();
            ASSERT_TRUE(text.lines.CheckConsistency());
            ExpectLaidOutAsNew(text);
            if (HasFatalFailure()) FAIL() << "in round " << round;
        }
    }
}

// One character in the middle is added or removed, with some 9000 characters on one side or both.
// Directions may change far from the edit, before it as well as behind it, so laying out only the
// lines nearby would not do.
TEST_F(Layout, ADirectionReachesFarInBothWays) {
    const auto repeat = [](int32_t count, std::u16string_view part) {
        std::u16string text;
        for (; count > 0; count--) text += part;
        return text;
    };
    const std::u16string words = repeat(800, u"some words "), numbers = repeat(3000, u"12 ");
    // In the second case the Hebrew letter becomes the first with a direction once the "a" is
    // gone. In the next two a bracket finds its partner far before or far behind it. In the last,
    // the mark that turned the words behind it disappears.
    const struct {
        std::u16string before;
        std::u16string_view removed, inserted;
        std::u16string behind;
    } cases[] = {{numbers, u"", u"ש", numbers}, // now the paragraph's first letter
                 {numbers, u"a", u"", u" ש" + numbers},
                 {u"ש (ש " + words, u"", u")", u" ש" + words},
                 {words, u"", u"(", u"ש" + words + u"ש) ש"},
                 {words, u"\u202B", u"", words}};
    for (const auto& test : cases) {
        Text text(*this);
        text.engine.SetText(test.before + std::u16string(test.removed) + test.behind);
        text.Update();
        const auto from = int32_t(test.before.size());
        text.engine.ReplaceData(from, from + int32_t(test.removed.size()), test.inserted);
        text.Update();
        ExpectLaidOutAsNew(text);
        if (HasFatalFailure()) FAIL() << "in case " << &test - cases;
    }
}

// Such letters are wider or narrower by themselves, wherever a line begins.
TEST_F(Layout, JoinedLettersAreMeasuredTogether) {
    std::mt19937 random(1);
    std::u16string string;
    AppendProperty(string, PROP_FONT, fonts.GetFontNumber(oldpack::VStr<31>("DejaVu Sans")));
    // Every fifth of the first 3000 characters is a space; the 9000 behind have none, so their
    // lines must break between joined letters.
    for (int i = 0; i < 12000; i++) string += i < 3000 && i % 5 == 0 ? u' ' : u"هعيسمك"[random() % 6];
    Text text(*this);
    text.engine.SetText(string);
    text.Update();
    // Removes one letter at a time in the part without spaces, where each line begins at a letter
    // that may be joined to the one before.
    for (int32_t at = 4000; at < 5000; at += 10) {
        text.engine.ReplaceData(at, at + 1, u"");
        text.Update();
        ExpectLaidOutAsNew(text);
        if (HasFatalFailure()) FAIL() << "at " << at;
    }
}

TEST_F(Layout, PagesAreFoundByTheirText) {
    Text text(*this);
    std::u16string string;
    // Five characters and one line each, so page n begins at character n * onPage * 5.
    for (int i = 0; i < 100; i++) string += u"line\r";
    text.engine.SetText(string);
    text.Update();
    ASSERT_GT(text.pages.GetPageCount(), 3);
    const int32_t onPage = text.pages.GetPage(0).nbLines;
    // The argument is a place in the text: the last return of the first page still belongs to page
    // 0, the next character to page 1.
    EXPECT_EQ(text.pages.FindPageOfLine(onPage * 5 - 1).page, 0);
    const auto second = text.pages.FindPageOfLine(onPage * 5);
    EXPECT_EQ(second.page, 1);
    EXPECT_EQ(second.first.index, onPage);
    EXPECT_EQ(text.pages.FindPageOfPosition(1, 0).first.before.characters, onPage * 5);
    // Here pages count from 1, while FindPageOfLine gives 0 for the first. A place behind the text
    // gives the last page.
    EXPECT_EQ(text.pages.FindPageOfChar(0), 1);
    EXPECT_EQ(text.pages.FindPageOfChar(100000), text.pages.GetPageCount());
}

// Whether a return ends the text or not.
TEST_F(Layout, NoParagraphEndsAloneOnAPage) {
    Text text(*this);
    // A hundred empty lines are there only to learn how many fit on a page.
    text.engine.SetText(std::u16string(100, kReturn));
    text.Update();
    const int32_t onPage = text.pages.GetPage(0).nbLines;
    // Then come onPage - 3 empty lines and a paragraph of four. Three of the four would fit and
    // leave the last alone on the next page, so only two may stay: onPage - 3 + 2 = onPage - 1.
    std::u16string string(size_t(onPage) - 3, kReturn);
    for (int i = 0; i < 4; i++) string += std::u16string(12, u'm') + u' '; // a line each
    for (const int32_t hasReturn : {0, 1}) {
        text.engine.SetText(string + std::u16string(size_t(hasReturn), kReturn));
        text.Update();
        ASSERT_EQ(text.lines.GetNbLines(), onPage + 1 + hasReturn);
        EXPECT_EQ(text.pages.GetPage(0).nbLines, onPage - 1);
    }
}

TEST_F(Layout, ChangedLinesAreToldAlone) {
    Text text(*this);
    text.engine.SetText(std::u16string(10, u'm') + u' ' + std::u16string(500, u'm') + u"\rab\rab\rab");
    text.Update();
    const int32_t count = text.lines.GetNbLines();
    // The first line has 11 characters and the next ones 21, so the fifth begins at 11 + 3 * 21 =
    // 74 and holds place 75. The third case undoes the second, which lets count - 3 hold for both.
    // Putting an "m" in place of an "m" is still told as a change of its line.
    const struct {
        int32_t from, to;
        std::u16string text;
        int32_t first, removed, inserted;
    } cases[] = {{75, 76, u"m", 4, 1, 1},              // in the fifth of many lines
                 {512, 512, u"ab\r", count - 3, 0, 1}, // one more among others like it
                 {512, 515, u"", count - 3, 1, 0},
                 {0, 1, u"m", 0, 1, 1}};
    for (const auto& [from, to, string, first, removed, inserted] : cases) {
        text.engine.ReplaceData(from, to, string);
        // Only the lines are updated here, as their answer is what is tested.
        const xVergoLines::Change change = text.lines.Update();
        EXPECT_EQ(change.first, first);
        EXPECT_EQ(change.removed, removed);
        EXPECT_EQ(change.inserted, inserted);
    }
}
