/*
 * Builds small tables from strings, edits them as a person would by deleting, clicking, pasting
 * and styling, and compares what is left in the same notation. Write turns a string into a
 * document and Read turns it back, while Paste carries the contents of one document into another
 * through the native format. What makes a paragraph a row is its tab stops, which Read doesn't
 * show, so tests that depend on them ask the format or xVergoRow::FindAt.
 */
#include "document/xVergoWriting.h"

#include "document/xVergoExchange.h"
#include "document/xVergoGeometry.h"
#include "text/xVergoStyleSheet.h"
#include "text/xVergoTextBuilder.h"

#include <gtest/gtest.h>

// "#" is a tab and "|" a return. Lines that begin with a tab are rows of two cells, each with a tab at its end.
static void Write(xVergoDocument& ioDocument, std::string_view inText) {
    static constexpr xVergoColumn columns[] = {{0, 100, xVergoTab::kLeft, true}, {100, 200}};
    xVergoTextBuilder text;
    std::u16string tab;
    // A tab is an object in the text, not a plain character, so it is encoded once here and
    // appended whole.
    AppendTab(tab);
    bool isStart = true;
    for (const char c : inText) {
        // The exchange tells whether this character begins a paragraph and notes for the next one
        // whether a return came before it. Stops are chosen only there: in "ab|#a##b#" the first a
        // gets none and the first # gets those of a row, while the # in "x#y" stays an ordinary
        // tab.
        if (std::exchange(isStart, c == '|'))
            text.format.tabs = c == '#' ? xVergoRow::MakeStops(columns, 5, false) : xVergoTabs();
        if (c == '#')
            text.AppendObject(tab);
        else if (c == '|')
            text.EndParagraph();
        else
            text.Append(std::u16string(1, char16_t(c)));
    }
    // After a final return, or with no text at all, an empty paragraph is left that the loop never
    // reached. Without this it would carry on the stops of the row above.
    if (isStart) text.format.tabs = {};
    ioDocument.GetEngine().SetText(text.Finish(false));
}

// Objects of other kinds would read as # too, and characters are cut to one byte, so this suits
// plain ASCII text.
static std::string Read(const xVergoDocument& inDocument) {
    std::string characters;
    for (xVergoTextCursor cursor(inDocument.GetEngine().GetData()); cursor.Next();) {
        if (cursor.IsObject()) characters += '#';
        if (cursor.IsText())
            for (const char16_t c : cursor.GetText()) characters += c == kReturn ? '|' : char(c);
    }
    return characters;
}

static int32_t Paste(xVergoDocument& ioDocument, xVergoDocument& ioCopied) {
    // The whole of ioCopied goes along, whatever is selected in it.
    return InsertCopied(ioDocument, ioCopied, true, [&] {
        const xVergoEngine& copied = ioCopied.GetEngine();
        return InsertNative(ioDocument, ExportNative(ioCopied, copied.Describe(0, copied.GetNbChars())));
    });
}

TEST(RowWriting, RowsStayWholeWhenPartsOfThemAreDeleted) {
    const struct {
        const char* text;
        // Places count one for each character, tab and return, and end lies behind the range: in
        // "#a##b#|c" the b is 4 and the c is 7.
        int32_t start, end;
        const char* left;
    } cases[] = {
        {"#a##b#|c", 0, 1, "#a##b#|c"},         // a tab alone
        {"#a##b#|c", 1, 5, "####|c"},           // across cells
        {"#a##b#|c", 0, 7, "c"},                // all of it
        {"#a##b#", 0, 6, ""},                   // where nothing follows
        {"#a##b#|c", 6, 7, "#a##b#|c"},         // its return
        {"#a##b#||c", 6, 7, "#a##b#|c"},        // before an empty line
        {"#a##b#|", 6, 7, "#a##b#|"},           // the last line, under a table
        {"#a##b#|cd", 4, 8, "#a###|d"},         // with some of what follows
        {"#a##b#|#c##d#", 4, 9, "#a###|###d#"}, // and of another row
        {"#a##b#|#c##d#|#e##f#", 4, 16, "#a###|###f#"},
        {"ab|#a##b#", 2, 3, "ab|#a##b#"}, // text above doesn't run into it
        {"ab|#a##b#", 1, 5, "a|###b#"},
        {"ab|#a##b#|#c##d#", 1, 10, "a|#c##d#"},
    };
    // The tabs of a row go only with the whole row. Deleting 4 to 16 in three rows takes the b of
    // the first, all of the second and the e of the third, which leaves "#a###|###f#".
    for (const auto& [text, start, end, left] : cases) {
        xVergoDocument document;
        Write(document, text);
        DeleteByHand(document, {start, end});
        EXPECT_EQ(Read(document), left) << text << ' ' << start << '-' << end;
    }
}

// Whichever way the text is read, and wherever columns count from.
TEST(RowWriting, ClicksBesideTheTextOfACellGoToItsEndThere) {
    for (const int32_t alignment : {0, 2}) {
        xVergoDocument document;
        Write(document, "####");
        // The second cell is filled first, because text put in at place 1 would move place 3.
        for (const auto& [cell, text] : {std::pair(3, u"12 345"), std::pair(1, u"שלום")}) {
            document.GetEngine().Select(cell, cell);
            InsertCharacters(document, text);
        }
        document.GetEngine().SetProperty(PROP_ALIGNMENT, alignment);
        const xVergoLineLayout line = Measure(document, LocateLine(document, 0));
        const double width = document.GetParams().GetTextWidth(false);
        // The Hebrew word fills places 1 to 5 and the number 7 to 13. The word is read from the
        // right, so its left side is its end: a click at 2 gives 5 and one at 96 gives 1. The
        // number gives 7 on its left and 13 on its right.
        const struct {
            double column;
            int32_t place;
        } cases[] = {
            {2, alignment ? 1 : 5}, {96, alignment ? 5 : 1}, {104, alignment ? 13 : 7}, {196, alignment ? 7 : 13}};
        // With alignment 2 the columns count from the right edge, so the click is mirrored and
        // each pair of places changes sides.
        for (const auto& [column, place] : cases)
            EXPECT_EQ(FindPlaceToWrite(document.GetEngine(), line.MeasureLine(alignment ? width - column : column)),
                      place)
                << alignment << ' ' << column;
    }
}

// Copied lines that end with a return can become rows, and cells beyond the last column are joined
// by a space: "x#y|z#1#2|" gives "#x##y#|#z##1 2#|". Without the return, "x#y" goes into the cell
// at the caret. Its second part moves on to the next cell when that is empty, and otherwise the
// tab turns into a space.
TEST(RowWriting, WhatIsPastedFindsCellsOrBecomesRows) {
    const struct {
        const char *text, *copied;
        int32_t start, end; // selected
        const char* expected;
    } cases[] = {
        {"Prices:", "#a##b#|", 7, 7, "Prices:|#a##b#|"}, // in paragraphs of their own
        {"Prices: none", "#a##b#|", 7, 7, "Prices:|#a##b#| none"},
        {"#a##b#|", "x", 1, 1, "#xa##b#|"},
        {"#a##b#|", "x|y|", 2, 2, "#ax y##b#|"}, // lines stay in their cell
        {"#a###|", "x#y", 2, 2, "#ax##y#|"},
        {"#a##b#|", "x#y", 2, 2, "#ax y##b#|"},
        {"#a##b#|", "#x", 1, 1, "#xa##b#|"}, // parts of rows are text
        {"#a##b#|", "#x#y#z", 2, 2, "#ax y z##b#|"},
        {"####|", "#x##y#", 1, 1, "#x##y#|"},
        {"#a##b#|", "x#y|z#1#2|", 2, 2, "#x##y#|#z##1 2#|#a##b#|"}, // a spreadsheet's
        {"#a##b#|", "#x##y#|", 2, 2, "#x##y#|#a##b#|"},
        {"#a##b#|c", "#x##y#|", 0, 7, "#x##y#|c"},
        {"ab|#c##d#|", "x|", 3, 3, "ab|x|#c##d#|"}, // between a paragraph and a row
        {"#a##b#|c", "x", 0, 7, "x|c"},
        {"####|", "x#y|", 1, 3, "#x##y#|"},                       // a line that fits
        {"abc|#c##d#|", "x|#a##b#|", 2, 3, "abx|#a##b#|#c##d#|"}, // behind the text of a line
        {"abc|#a##b#|#c##d#|", "x", 2, 11, "abx|#c##d#|"},
        {"a", "b#c|d#", 1, 1, "ab#c|d#"}, // ordinary text as it is
    };
    for (const auto& [text, copied, start, end, expected] : cases) {
        xVergoDocument document, source;
        Write(document, text);
        Write(source, copied);
        // Recording starts after the document is filled, so that the single Undo below takes back
        // the paste, with all the tabs and returns it added, and not the text itself.
        document.GetUndo().Resume();
        document.GetEngine().Select(start, end);
        EXPECT_EQ(Paste(document, source), kDone);
        EXPECT_EQ(Read(document), expected) << text << " < " << copied;
        document.GetUndo().Undo();
        EXPECT_EQ(Read(document), text) << copied;
    }
}

TEST(RowWriting, RowsKeepTheirStopsWhateverTheirStyleSheet) {
    xVergoDocument document;
    Write(document, "ab|#a##b#|cd");
    xVergoEngine& text = document.GetEngine();
    xVergoStyleSheet large;
    // With all states set and no tabs added, the sheet also brings an empty list of stops, which
    // would end a row.
    large.states.SetAll();
    large.format.properties.SetProperty(PROP_SIZE, 20);
    large.format.properties.SetProperty(PROP_LEFT_INDENT, 9);
    large.format.properties.SetProperty(PROP_LINE_SPACING, 15);
    const int16_t id = document.GetStyleSheets().AddResource(large, oldpack::VStr<31>("Large"));
    // The person comes first, since the program's turn takes the stops away and would leave no row
    // to keep.
    for (const xVergoAsker asker : {xVergoAsker::kPerson, xVergoAsker::kProgram}) {
        text.SelectAll();
        ASSERT_EQ(ApplyStyleSheet(document, id, asker), kDone);
        const bool isKept = asker == xVergoAsker::kPerson;
        for (const int32_t place : {1, 4, 11}) {
            const xVergoFormat look = text.Describe(place, place + 1).typing;
            // Size and line spacing reach every paragraph; just the indent and the stops of the
            // row, here around place 4, are held back.
            const bool isRow = place == 4 && isKept;
            EXPECT_EQ(look.properties.GetProperty(PROP_SIZE), 20) << place;
            EXPECT_EQ(look.properties.GetProperty(PROP_LINE_SPACING), 15) << place;
            EXPECT_EQ(look.properties.GetProperty(PROP_LEFT_INDENT), isRow ? 0 : 9) << place;
            EXPECT_EQ(look.tabs.GetCount(), isRow ? 4 : 0) << place;
        }
    }
}

TEST(RowWriting, RowsOfOlderDocumentsStayRowsWhenTheirCellsAreAligned) {
    xVergoDocument document;
    Write(document, "#a##b");
    xVergoEngine& text = document.GetEngine();
    // Stops set by hand instead of by MakeStops, and the last cell has no tab at its end. Aligning
    // must still leave them recognisable as a row.
    xVergoTabs stops;
    for (const xVergoTab& stop :
         {xVergoTab{5}, xVergoTab{100, 0, xVergoTab::kBar}, xVergoTab{195, 0, xVergoTab::kRight}})
        stops.AddTab(stop);
    text.SetTabs(stops);
    text.Select(0, text.GetNbChars());
    ASSERT_EQ(Align(text, 1), kDone);
    EXPECT_EQ(GetAlignment(document), 1);
    EXPECT_TRUE(xVergoRow::FindAt(text, 0));
}

// Also boxes, which are tables of one column.
TEST(RowWriting, RowsOfWiderPagesFitAndStayRows) {
    const xVergoColumn box[] = {{0, 1000}};
    for (const bool endsCells : {false, true}) {
        xVergoDocument document, source;
        xVergoTextBuilder text;
        // Stops and text have to agree: with endsCells the cell is closed by a second tab, which
        // is appended below.
        text.format.tabs = xVergoRow::MakeStops(box, 5, endsCells);
        std::u16string tab;
        AppendTab(tab);
        text.AppendObject(tab);
        text.Append(u"a");
        if (endsCells) text.AppendObject(tab);
        text.EndParagraph();
        source.GetEngine().SetText(text.Finish(false));
        EXPECT_EQ(Paste(document, source), kDone);
        // The document was empty, so the tab is at 0 and the a at 1.
        const std::optional<xVergoRow> row = xVergoRow::FindAt(document.GetEngine(), 1);
        ASSERT_TRUE(row) << endsCells;
        EXPECT_LT(row->GetColumns()[0].right, 1000);
    }
}
