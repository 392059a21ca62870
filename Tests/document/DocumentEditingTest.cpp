/*
 * Edits a document through the same functions that a user's commands would need and checks text,
 * formats and current area after each change. Most tests then go back with Undo, because how
 * changes are grouped into steps and where Undo leads is as much under test as the change itself.
 * The fixture gives each test a new document with a FakeOwner, which records the events that the
 * document reports. Areas other than the body are reached by making them current first.
 */
#include "document/xVergoWriting.h"

#include "document/FakeOwner.h"
#include "document/xVergoGeometry.h"
#include "graphics/VPicture.h"
#include "text/xVergoObjects.h"
#include "text/xVergoTextExtraction.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace oldpack;
using testing::ElementsAre;

struct Editing : testing::Test {
    // Reads the area by its number, so it doesn't matter which one is current.
    std::string GetText(xVergoAreaNumber inArea = kBody) {
        VText text;
        WritePlainText(document.GetArea(inArea).engine, text, false, false);
        return text.ToUTF8();
    }
    // Sends one character at a time, as a keyboard does. Characters typed in a row join into one
    // undo step, which the first test relies on.
    void Type(std::u16string_view inText) {
        for (const UniChar character : inText) TypeCharacter(document, character);
    }

    // Declared before document, which keeps a pointer to it from construction on and is destroyed
    // first.
    FakeOwner owner;
    xVergoDocument document{&owner};
    // Bound once, while the body is current, and stays with the body. document.GetEngine() follows
    // the current area instead, so the two differ after SetCurrentArea.
    xVergoEngine& text = document.GetEngine();
};

TEST_F(Editing, TypingOverASelectionIsAStepOfItsOwn) {
    Type(u"one two");
    // Characters 4 to 7 are "two". The s replaces them and opens a new step that i and x join, so
    // the first Undo brings back "one two" and the second one empties the text.
    text.Select(4, 7);
    Type(u"six");
    EXPECT_EQ(GetText(), "one six");
    EXPECT_TRUE(document.GetFiling().IsModified());
    document.GetUndo().Undo();
    EXPECT_EQ(GetText(), "one two");
    document.GetUndo().Undo();
    EXPECT_EQ(GetText(), "");
    EXPECT_TRUE(document.GetLines().CheckConsistency());
}

TEST_F(Editing, BreaksStandInTheBodyAlone) {
    document.SetCurrentArea(kDefaultHeader);
    InsertBreak(document, kPageBreakObject);
    // The header refuses the break without a trace; in the body, the same call adds one character
    // and with it a second page.
    EXPECT_EQ(document.GetEngine().GetNbChars(), 0);
    document.SelectBodyArea();
    InsertBreak(document, kPageBreakObject);
    EXPECT_EQ(document.GetPages().GetPageCount(), 2);
    EXPECT_EQ(text.GetSelectionStart(), 1);
}

TEST_F(Editing, UndoFollowsIntoOtherTexts) {
    document.ChangeParams([&](auto& p) { p.viewMode = xVergoDocParams::kPageView; });
    document.SetCurrentArea(kLeftFooter);
    Type(u"left");
    document.SelectBodyArea();
    // The body is current, but the step was made in the footer: Undo has to make the footer
    // current as well as empty it.
    document.GetUndo().Undo();
    EXPECT_EQ(document.GetCurrentArea().number, kLeftFooter);
    EXPECT_EQ(GetText(kLeftFooter), "");

    // Of a step in several, to where its user was.
    Type(u"left");
    xVergoStyleSheet normal;
    document.GetStyleSheets().LoadResource(xVergoStyleSheets::kDefault, normal);
    normal.format.properties.SetProperty(PROP_SIZE, 30);
    // A style sheet decides just those properties whose state is set; without this line the size
    // of 30 would have no effect.
    normal.states[PROP_SIZE] = true;
    for (const xVergoAreaNumber place : {kBody, kLeftFooter}) {
        document.SetCurrentArea(place);
        ChangeStyleSheet(document, xVergoStyleSheets::kDefault, normal, VStr<31>("Normal"), true);
        // The last Undo leaves the style sheet as it was, so that the second place starts from the
        // same state as the first.
        for (const auto step : {&xVergoUndo::Undo, &xVergoUndo::Redo, &xVergoUndo::Undo}) {
            // An area that is neither of the two places, so that arriving at place can't be a
            // matter of having stayed there.
            document.SetCurrentArea(kLeftHeader);
            (document.GetUndo().*step)();
            EXPECT_EQ(document.GetCurrentArea().number, place);
        }
    }
}

TEST_F(Editing, ParagraphStylesTakeWholeParagraphs) {
    xVergoStyleSheet heading;
    heading.format.properties.SetProperty(PROP_SIZE, 24);
    heading.states[PROP_SIZE] = true;
    const int16_t id = document.GetStyleSheets().AddResource(heading, VStr<31>("Heading"));
    // The return is character 7, so the first paragraph holds characters 0 to 7 and the second one
    // begins at 8. A caret at 2 is enough to style the whole first paragraph, while position 10,
    // within "three", keeps its size.
    InsertCharacters(document, u"one two\rthree");
    document.SetCurrentArea(kDefaultHeader);
    InsertCharacters(document, u"header");
    EXPECT_EQ(ApplyStyleSheet(document, id), 0);
    document.SelectBodyArea();
    text.Select(2, 2);
    EXPECT_EQ(ApplyStyleSheet(document, id), 0);
    EXPECT_EQ(text.GetCurrentProperty(PROP_SIZE), 24);
    text.Select(0, 7);
    EXPECT_TRUE(text.GetPropertyState(PROP_SIZE));
    text.Select(10, 10);
    EXPECT_NE(text.GetCurrentProperty(PROP_SIZE), 24);

    // Changing it reaches all texts, as one step that takes the style sheet back, too.
    heading.format.properties.SetProperty(PROP_SIZE, 30);
    ChangeStyleSheet(document, id, heading, VStr<31>("Title"), true);
    // Gives the size in the style sheet, in the body and in the header, in this order. It moves
    // the selection of both texts to character 1, which has the style sheet in each.
    const auto getSizes = [&] {
        xVergoStyleSheet styleSheet;
        document.GetStyleSheets().LoadResource(id, styleSheet);
        std::vector<int32_t> sizes = {styleSheet.format.properties.GetProperty(PROP_SIZE)};
        for (const xVergoAreaNumber area : {kBody, kDefaultHeader}) {
            document.GetArea(area).engine.Select(1, 1);
            sizes.push_back(document.GetArea(area).engine.GetCurrentProperty(PROP_SIZE));
        }
        return sizes;
    };
    EXPECT_THAT(getSizes(), ElementsAre(30, 30, 30));
    document.GetUndo().Undo();
    EXPECT_THAT(getSizes(), ElementsAre(24, 24, 24));
    // The change also renamed the style sheet to "Title"; the same single Undo has to take the
    // name back.
    EXPECT_TRUE(document.GetStyleSheets().HasName(VStr<31>("Heading")));
    RemoveStyleSheet(document, id);
    EXPECT_FALSE(UsesPropertyValue(document, PROP_STYLE_SHEET, id));
    document.GetUndo().Undo();
    EXPECT_TRUE(UsesPropertyValue(document, PROP_STYLE_SHEET, id));
    EXPECT_THAT(getSizes(), ElementsAre(24, 24, 24));
}

TEST_F(Editing, ChangedStyleSheetsLeaveTheRestOfTheLook) {
    xVergoStyleSheet book;
    // The sheet decides these three from the start, with their default values: applying it turns
    // italics off.
    for (const int32_t id : {PROP_ITALIC, PROP_LINE_SPACING, PROP_TAB}) book.states[id] = true;
    const int16_t id = document.GetStyleSheets().AddResource(book, VStr<31>("Book"));
    InsertCharacters(document, u"one two");
    EXPECT_EQ(ApplyStyleSheet(document, id), 0);
    // Makes the first word italic by hand, against the style sheet, then changes the sheet and
    // reads the look at character 1. An italic value of 1 means that the user's own formatting has
    // survived.
    const auto change = [&](const char* name) {
        text.SetProperty(text.Describe(0, 3), PROP_ITALIC, 1);
        ChangeStyleSheet(document, id, book, VStr<31>(name), true);
        text.Select(1, 1);
        return std::tuple(text.GetCurrentProperty(PROP_ITALIC), text.GetCurrentProperty(PROP_LINE_SPACING),
                          text.GetCurrentTabs().GetCount());
    };
    book.format.properties.SetProperty(PROP_LINE_SPACING, 15);
    EXPECT_EQ(change("Book"), std::tuple(1, 15, 0));
    book.format.tabs.AddTab({100, 0, xVergoTab::kLeft});
    EXPECT_EQ(change("Book"), std::tuple(1, 15, 1));
    EXPECT_EQ(change("Novel"), std::tuple(1, 15, 1));
    // The sheet no longer decides tabs, but the text keeps the one that it got from it, hence
    // still 1.
    book.states[PROP_TAB] = false;
    EXPECT_EQ(change("Novel"), std::tuple(1, 15, 1));
    EXPECT_EQ(change("Novel"), std::tuple(0, 15, 1)); // nothing was changed: the text returns to it
}

TEST_F(Editing, ObjectsBecomeTextInAllTextsAtOnce) {
    VDate date;
    date.FromDate({2024, 5, 17});
    const auto insert = [&] { InsertObject(document.GetEngine(), MakeDateTime(date, VHour(), 1)); };
    xVergoHyperlink link;
    // It gets no label, so its text is the target: the 11 characters expected at the end.
    link.SetTarget(VText(u"example.org"));
    // The body comes last and so remains current for what follows.
    for (const xVergoAreaNumber area : {kDefaultFooter, kBody}) {
        document.SetCurrentArea(area);
        const xVergoUpdate update(document);
        insert();
        insert();
    }
    const std::string shown = GetText();
    // References are shown in place of values, yet each date is still one character. Freezing must
    // write the values nonetheless, as the comparison with shown tells.
    SetObjectDisplayModeAllAreas(document, true);
    EXPECT_NE(GetText(), shown);
    EXPECT_EQ(text.GetNbChars(), 2);
    FreezeObjects(document);
    EXPECT_EQ(GetText(), shown);
    EXPECT_EQ(GetText(kDefaultFooter), shown);
    // shown is UTF-8, so its size equals the number of characters as long as the date is written
    // in ASCII.
    EXPECT_EQ(text.GetNbChars(), int32_t(shown.size()));
    // One Undo covers both texts.
    document.GetUndo().Undo();
    EXPECT_EQ(text.GetNbChars(), 2);
    EXPECT_EQ(document.GetArea(kDefaultFooter).engine.GetNbChars(), 2);

    // Links lead somewhere until somebody selects them for it.
    text.Select(0, 2);
    // Takes the place of the two selected dates, which leaves one character.
    InsertHyperlink(text, link);
    FreezeObjects(document);
    EXPECT_EQ(text.GetNbChars(), 1);
    text.Select(0, 1);
    FreezeObjects(document);
    EXPECT_EQ(text.GetNbChars(), 11);
}

TEST_F(Editing, RecomputingLeavesUndoAsItWas) {
    document.GetUndo().Suspend();
    RecomputeExpressions(document);
    // Recomputing mustn't switch recording on when it was suspended, nor leave it off when it was
    // on.
    EXPECT_FALSE(document.GetUndo().IsRecording());
    document.GetUndo().Resume();
    RecomputeExpressions(document);
    EXPECT_TRUE(document.GetUndo().IsRecording());
    // Compares the whole list for both calls together, so an event of another kind would fail
    // here, too.
    EXPECT_EQ(owner.events, std::vector<xVergoHostEvent>(14, xVergoHostEvent::kRecomputing));
    EXPECT_TRUE(document.IsBodyCurrent());
}

// However many pictures that has, they are decoded once for all letters. The photos that each of them has aren't kept.
TEST_F(Editing, LettersShareTheirLetterhead) {
    xVergoEngine& header = document.GetArea(kDefaultHeader).engine;
    const auto picture = std::make_shared<VPicture>();
    for (uint32_t i = 1; i <= 9; i++) header.CachePicture(i, picture);
    for (uint32_t letter = 1; letter <= 5; letter++) {
        // From the second letter on, this shows that the header's nine pictures have outlived the
        // recomputing before.
        for (uint32_t i = 1; i <= 9; i++) EXPECT_TRUE(header.GetCachedPicture(i));
        text.CachePicture(letter, picture);
        RecomputeExpressions(document);
    }
    // Cached for the fourth letter, it has been through two recomputings by now.
    EXPECT_FALSE(text.GetCachedPicture(4));
}
