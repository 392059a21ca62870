/*
 * Checks what the engine knows about its selection and how that follows changes. Texts in the
 * notation of TextSample are selected by position or by number, and the words, paragraphs,
 * properties and tabs around the selection are compared. Positions count characters and leave out
 * the property blocks, while data positions include them. The last test edits at random and
 * compares the engine with a fresh one that has the same data and selection.
 */
#include "RandomEditor.h"

#include <gtest/gtest.h>

TEST(Selection, KnowsWordsAndParagraphs) {
    // Ranges run from the first character to behind the last. A word takes its trailing space
    // along, but a comma or a return stands alone. The character 24004 ends a paragraph as a
    // return does, yet belongs to the word before it, and 24002 does not part a word. The count is
    // of paragraphs selected as a whole: none for "one two" from 1 to 5, two for "one|two" from 0
    // to 7.
    const struct {
        const char* text;
        int32_t start, end;
        int32_t word[2], paragraph[2];
        int32_t paragraphs;
        bool trailingSpace, endsParagraph;
    } cases[] = {
        {"", 0, 0, {0, 0}, {0, 0}, 1, false, false},
        {"one two", 1, 1, {0, 4}, {0, 7}, 0, true, false},
        {"one two", 3, 3, {0, 4}, {0, 7}, 0, true, false},
        {"one two", 1, 5, {0, 7}, {0, 7}, 0, false, false},
        {"one two three", 1, 4, {0, 4}, {0, 13}, 0, true, false},
        {"one, two", 3, 3, {3, 4}, {0, 8}, 0, false, false},
        {"one|two", 3, 3, {3, 4}, {0, 4}, 0, false, false},
        {"one|two", 0, 4, {0, 4}, {0, 4}, 1, false, true},
        {"one|two|", 0, 8, {0, 8}, {0, 8}, 2, false, true},
        {"one|two", 0, 7, {0, 7}, {0, 7}, 2, false, false},
        {"a[16000]b[24004]c", 3, 4, {2, 4}, {0, 4}, 0, false, true},
        {"a[24002]b c", 0, 0, {0, 4}, {0, 5}, 0, true, false},
    };
    for (const auto& test : cases) {
        TextSample sample(test.text);
        xVergoEngine& text = sample.engine;
        text.Select(test.start, test.end);
        SCOPED_TRACE(std::string(test.text) + ' ' + std::to_string(test.start) + '-' + std::to_string(test.end));
        EXPECT_EQ(text.GetWordStart(), test.word[0]);
        EXPECT_EQ(text.GetWordEnd(), test.word[1]);
        EXPECT_EQ(text.GetParagraphStart(), test.paragraph[0]);
        EXPECT_EQ(text.GetParagraphEnd(), test.paragraph[1]);
        EXPECT_EQ(text.HasTrailingSpace(), test.trailingSpace);
        EXPECT_EQ(text.SelectionEndsParagraph(), test.endsParagraph);
        EXPECT_EQ(text.GetSelectedParagraphCount(), test.paragraphs);
    }
}

TEST(Selection, KnowsItsFormatting) {
    TextSample sample("a<0=1>b<0=0>|<32=1><64=4718593><1=1>c<1=0>d");
    xVergoEngine& text = sample.engine;
    text.Select(1, 1); // before the block
    EXPECT_EQ(text.GetCurrentProperty(PROP_BOLD), 0);
    text.Select(1, 2);
    // The start lies before the block that turns bold on, so the properties there are still plain,
    // while the current property is that of the selected "b".
    EXPECT_EQ(text.GetSelectionStartProperties().GetProperty(PROP_BOLD), 0);
    EXPECT_EQ(text.GetCurrentProperty(PROP_BOLD), 1);
    EXPECT_TRUE(text.GetPropertyState(PROP_BOLD));
    EXPECT_EQ(text.GetPlainState(), 0);
    text.Select(3, 3); // the paragraph's first character tells
    EXPECT_EQ(text.GetCurrentProperty(PROP_ITALIC), 1);
    EXPECT_EQ(text.GetCurrentProperty(PROP_ALIGNMENT), 1);
    // At the start of the second paragraph its blocks still lie ahead, so the properties at the
    // selection's start are those of the first paragraph. The current ones above look past the
    // blocks.
    EXPECT_EQ(text.GetSelectionStartProperties().GetProperty(PROP_ALIGNMENT), 0);
    // The stored 4718593 is 72 * 65536 + 1, a left tab at 72.
    EXPECT_EQ(text.GetCurrentTab(0).position, 72);
    text.SelectAll();
    // The state tells whether a property is the same throughout the selection: bold and tabs vary
    // here, the size does not. A plain state of 2 stands for such a mixture, where 0 above meant
    // not plain.
    EXPECT_FALSE(text.GetPropertyState(PROP_BOLD));
    EXPECT_FALSE(text.GetPropertyState(PROP_TAB));
    EXPECT_TRUE(text.GetPropertyState(PROP_SIZE));
    EXPECT_EQ(text.GetPlainState(), 2);
}

TEST(Selection, FindsPartsByNumber) {
    // Paragraphs and runs are numbered from 1. The text ends with a return, so an empty third
    // paragraph follows at 8. A number out of range, a reversed pair or a negative start selects
    // nothing, whereas an end beyond the text is clipped, as 99 is to 8.
    const struct {
        std::function<bool(xVergoEngine&)> select;
        int32_t start, end; // -1: nothing is selected
    } cases[] = {
        {[](auto& text) { return text.SelectParagraphs(1, 1); }, 0, 3},
        {[](auto& text) { return text.SelectParagraphs(2, 3); }, 3, 8},
        {[](auto& text) { return text.SelectParagraphs(3, 3); }, 8, 8},
        {[](auto& text) { return text.SelectParagraphs(3, 4); }, -1, -1},
        {[](auto& text) { return text.SelectParagraphs(0, 1); }, -1, -1},
        {[](auto& text) { return text.SelectCharacterRun(1); }, 0, 1},
        {[](auto& text) { return text.SelectCharacterRun(3); }, 4, 8},
        {[](auto& text) { return text.SelectCharacterRun(4); }, -1, -1},
        {[](auto& text) { return text.SelectParagraphRun(2); }, 3, 8},
        {[](auto& text) { return text.SelectPropertyRuns(2, 3); }, 1, 4},
        {[](auto& text) { return text.SelectPropertyRuns(2, 1); }, -1, -1},
        {[](auto& text) { return text.SelectObject(kDateObject, 2); }, 6, 7},
        {[](auto& text) { return text.SelectObject(kDateObject, 3); }, -1, -1},
        {[](auto& text) { return text.SelectClipped(7, 99); }, 7, 8},
        {[](auto& text) { return text.SelectClipped(-1, 2); }, -1, -1},
    };
    for (const auto& [select, start, end] : cases) {
        // Characters are a, b, return, c, date, x, date, return. Two blocks side by side make one
        // change, so the second character run is 1 to 4. Property runs also break at 3, where the
        // alignment changes, so runs 2 and 3 together cover the same range.
        TextSample sample("<0=0>a<0=1><1=1>b|<32=1>c<0=0>[24005]x[24005]|");
        xVergoEngine& text = sample.engine;
        // A caret that none of the successful cases produces, so a failed selection can be seen to
        // have left it alone.
        text.Select(5, 5);
        EXPECT_EQ(select(text), start >= 0);
        EXPECT_EQ(text.GetSelectionStart(), start >= 0 ? start : 5) << &select - &cases[0].select;
        EXPECT_EQ(text.GetSelectionEnd(), end >= 0 ? end : 5);
        // FindObject takes its limits as data positions but returns a character position. Between
        // the limits of the "x" there is no date; from its end on, the second one is found at 6.
        const auto [from, to] = std::pair(text.Describe(5, 6).dataStart, text.Describe(5, 6).dataEnd);
        EXPECT_EQ(text.FindObject(xVergoEngine::kComputedObjects, 0, text.GetDataSize()), 4);
        EXPECT_EQ(text.FindObject(xVergoEngine::kDatesAndExpressions, to, text.GetDataSize()), 6);
        EXPECT_EQ(text.FindObject(kDateObject, from, to), -1);
    }
}

TEST(Selection, FollowsWhatChangesElsewhere) {
    // An end of the selection that falls inside the replaced range moves behind the new text:
    // replacing 2 to 5 by one character takes the start from 4 to 3, and the end from 7 to 7 - 3 +
    // 1 = 5. Insertions at either end of a selection become part of it, but a caret stays before
    // them. In the last case the text is replaced by itself, and the caret keeps its place within
    // it.
    const struct {
        int32_t start, end, from, to;
        const char16_t* text;
        int32_t startAfter, endAfter;
    } cases[] = {
        {4, 7, 0, 1, u"", 3, 6},                                // before it
        {4, 7, 8, 13, u"x", 4, 7},                              // behind it
        {4, 7, 7, 8, u"xyz", 4, 7},                             // directly
        {4, 7, 3, 4, u"xyz", 6, 9},                             // directly before
        {4, 7, 4, 7, u"other", 4, 9},                           // in its place
        {4, 7, 5, 6, u"xyz", 4, 9},                             // within it
        {4, 7, 5, 9, u"x", 4, 6},                               // over its end
        {4, 7, 2, 5, u"x", 3, 5},                               // over its start
        {4, 7, 0, 13, u"new", 3, 3},  {4, 7, 4, 4, u"x", 4, 8}, // at its ends
        {4, 7, 7, 7, u"x", 4, 8},     {4, 4, 4, 4, u"x", 4, 4}, {5, 5, 4, 7, u"two", 5, 5},
    };
    // The second text reads the same but has property blocks, so character and data positions
    // differ. The expected positions must not.
    for (const char* sample : {"one two three", "one<0=1> <1=1>two<0=0> <1=0>three"})
        for (const auto& test : cases) {
            TextSample other(sample);
            xVergoEngine& text = other.engine;
            text.Select(test.start, test.end);
            EXPECT_EQ(text.Replace({test.from, test.to}, test.text), kDone);
            EXPECT_EQ(text.GetSelectionStart(), test.startAfter) << sample << ' ' << &test - cases;
            EXPECT_EQ(text.GetSelectionEnd(), test.endAfter) << sample << ' ' << &test - cases;
        }

    TextSample sample("one two");
    xVergoEngine& text = sample.engine;
    text.Select(5, 5);
    // With a caret this changes no characters; the property waits for the next insertion. Changes
    // elsewhere move the caret from 5 to 6 and must not lose what is waiting.
    text.SetProperty(PROP_BOLD, 1); // for typing
    text.Replace({0, 3}, u"some");
    text.SetProperty(text.Describe(0, 4), PROP_SIZE, 20);
    EXPECT_EQ(text.GetCurrentProperty(PROP_BOLD), 1);
    text.Insert(u"x");
    // The "x" is bold but has size 12: it takes its size from where it stands, not from the
    // enlarged word.
    EXPECT_EQ(sample.Describe(), "<8=20>some<8=12> t<0=1>x<0=0>wo");
}

// Compares the character and data positions as well as the properties and tabs. Each of them could
// go stale on its own when the engine carries its state from one selection to the next.
static void ExpectSameSelection(const xVergoEngine& inA, const xVergoEngine& inB) {
    EXPECT_EQ(inA.GetSelectionDataStart(), inB.GetSelectionDataStart());
    EXPECT_EQ(inA.GetSelectionDataEnd(), inB.GetSelectionDataEnd());
    EXPECT_EQ(inA.GetParagraphStart(), inB.GetParagraphStart());
    EXPECT_EQ(inA.GetParagraphDataStart(), inB.GetParagraphDataStart());
    EXPECT_EQ(inA.GetParagraphDataEnd(), inB.GetParagraphDataEnd());
    EXPECT_EQ(inA.GetWordStart(), inB.GetWordStart());
    EXPECT_EQ(inA.GetSelectionStartProperties(), inB.GetSelectionStartProperties());
    EXPECT_EQ(inA.GetSelectionStartTabs(), inB.GetSelectionStartTabs());
    EXPECT_EQ(inA.GetTypingProperties(), inB.GetTypingProperties());
    EXPECT_EQ(inA.GetCurrentTabs(), inB.GetCurrentTabs());
}

TEST(Selection, IsTheSameFromWhereverItWasReached) {
    for (unsigned seed = 1; seed <= 4; seed++) {
        RandomEditor editor(seed);
        xVergoEngine& text = editor.GetSample().engine;
        for (int i = 0; i < 150; i++) {
            // The selection made here is what Edit works on. The one made after the edit starts
            // from a state that the engine has carried along, whereas the fresh engine has to find
            // everything from its own text.
            editor.SelectSomething();
            editor.Edit();
            editor.SelectSomething();
            // The engine is constructed with the owner, so the owner is declared first and
            // destroyed last.
            xVergoTextOwner owner;
            xVergoEngine fresh(owner);
            fresh.SetText(std::u16string(text.GetData()));
            fresh.Select(text.GetSelectionStart(), text.GetSelectionEnd());
            ExpectSameSelection(text, fresh);
            // Later rounds build on this state, so further failures would tell nothing new.
            if (HasFailure()) return;
        }
    }
}
