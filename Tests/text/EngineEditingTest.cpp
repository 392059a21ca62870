/*
 * Edits small texts through the engine and compares the outcome with an expected text. Most tests
 * are tables of edits that Check runs, each on a fresh sample that is parsed from a string,
 * selected in, changed and described again. Others work on an engine directly, where the order of
 * the calls matters, as when formatting is chosen before typing. The last one makes random edits
 * and checks that text outside the touched paragraphs keeps its look.
 */
#include "RandomEditor.h"
#include "text/xVergoStyleSheet.h"

#include <gtest/gtest.h>

static int32_t TabAt(int16_t inPosition, uint8_t inKind = xVergoTab::kLeft) {
    return xVergoTab{inPosition, 0, inKind}.ToValue();
}

// In the strings, <id=value> is a property, [tag] an object and | the end of a paragraph.
// Positions count characters, objects and paragraph ends but not properties: in "ab<0=1>cd<0=0>ef"
// the range 1-3 is "bc".
struct Edit {
    const char* text;
    int32_t start, end;
    std::function<int32_t(xVergoEngine&)> change;
    std::string result;
};

static void Check(const std::vector<Edit>& inEdits) {
    for (const Edit& edit : inEdits) {
        TextSample sample(edit.text);
        sample.engine.Select(edit.start, edit.end);
        EXPECT_EQ(edit.change(sample.engine), kDone);
        EXPECT_EQ(sample.Describe(), edit.result) << edit.text << ' ' << edit.start << '-' << edit.end;
        sample.engine.CheckConsistency();
    }
}

// Copies both numbers into the function it returns, since that runs only later, in Check.
static auto Set(int32_t inID, int32_t inValue) {
    return [=](xVergoEngine& text) { return text.SetProperty(inID, inValue); };
}

TEST(Editing, FormattingLeavesTheTextAroundAsItWas) {
    // The position is in the upper half of the value: 72 * 65536 + 1 is 4718593, and the same with
    // kind 0, 4718592, takes the tab away again.
    const std::string tab = "<64=" + std::to_string(TabAt(72)) + ">",
                      noTab = "<64=" + std::to_string(TabAt(72, 0)) + ">";
    // Property 0 belongs to characters, so an empty selection leaves the text as it is. Property
    // 32 belongs to paragraphs: an empty selection at 2 changes all of "b", and the old value
    // returns in front of "c". The range 2-4 ends where "c" begins and does not include it.
    Check({
        {"hello world", 0, 5, Set(0, 1), "<0=1>hello<0=0> world"},
        {"hello world", 6, 11, Set(0, 1), "hello <0=1>world"},
        {"a<0=1>b<0=0>c", 0, 3, Set(0, 1), "<0=1>abc"},
        {"a<0=1>b<0=0>cd", 1, 3, Set(0, 0), "abcd"},
        {"hello", 2, 2, Set(0, 1), "hello"},
        {"a|b|c", 2, 2, Set(32, 1), "a|<32=1>b|<32=0>c"},
        {"a|b|c", 2, 4, Set(32, 1), "a|<32=1>b|<32=0>c"},
        {"a|b|<32=2>c", 0, 3, Set(32, 2), "<32=2>a|b|c"},
        {"a|b", 2, 3, Set(32, 1), "a|<32=1>b"},
        {"a[24004]b", 0, 1, Set(32, 1), "<32=1>a[24004]<32=0>b"},
        {"a|b|c", 2, 2, Set(PROP_TAB, TabAt(72)), "a|" + tab + "b|" + noTab + "c"},
        {"x|<0=1>y", 0, 0, Set(32, 1), "<32=1>x|<32=0><0=1>y"},
    });
}

TEST(Editing, DeletingJoinsParagraphs) {
    const auto cut = [](xVergoEngine& text) { return text.DeleteSelection(); };
    // When a cut joins two paragraphs, the first one's formatting holds if some of its text is
    // left: 1-4 gives "<32=1>ad". If the cut starts at the beginning of the paragraph, the rest of
    // the last one keeps its own: 0-4 gives "<32=2>d". An emptied paragraph keeps its properties.
    Check({
        {"ab<0=1>cd<0=0>ef", 1, 3, cut, "a<0=1>d<0=0>ef"},
        {"<32=1>ab|<32=2>cd|<32=0>e", 1, 4, cut, "<32=1>ad|<32=0>e"},
        {"<32=1>ab|<32=2>cd|e", 1, 4, cut, "<32=1>ad|<32=2>e"},
        {"<32=1>ab|<32=2>cd|e", 0, 3, cut, "<32=2>cd|e"},
        {"<32=1>ab|<32=2>cd|e", 0, 4, cut, "<32=2>d|e"},
        {"<32=1>ab|<32=2>cd", 2, 3, cut, "<32=1>abcd"},
        {"a<0=1>b", 1, 2, cut, "a"},
        {"<32=1>ab", 0, 2, cut, "<32=1>"},
    });
}

TEST(Editing, InsertedTextTakesItsFormattingAlong) {
    const auto insert = [](const char* text) {
        return [=](xVergoEngine& engine) { return engine.Insert(TextSample::Parse(text)); };
    };
    // Plain text takes the formatting before the insertion point, or that of the text it replaces.
    // Inserted paragraph formatting applies only if its paragraph end comes along: "<32=2>x|y"
    // changes the first half, "<32=2>x" changes nothing.
    Check({
        {"a<0=1>b", 1, 1, insert("x"), "ax<0=1>b"},
        {"a<0=1>b", 1, 2, insert("x"), "a<0=1>x"},
        {"ab", 1, 1, insert("<0=1>x"), "a<0=1>x<0=0>b"},
        {"ab", 1, 1, insert("x<0=1>y"), "ax<0=1>y<0=0>b"},
        {"<32=1>ab|c", 1, 1, insert("<32=2>x|y"), "<32=2>ax|<32=1>yb|c"},
        {"<32=1>ab", 1, 1, insert("<32=2>x"), "<32=1>axb"},
        {"a|", 2, 2, insert("<32=2>x|<32=0>y"), "a|<32=2>x|<32=0>y"},
    });
}

TEST(Editing, TypingGoesOnInTheFormattingChosen) {
    TextSample sample("one <0=1>two<0=0> three");
    xVergoEngine& text = sample.engine;
    text.Select(4, 7);
    text.DeleteSelection();
    // The deleted word was bold, and what is typed in its place must be bold too.
    text.Insert(u"x");
    text.SetProperty(PROP_BOLD, 0);
    text.Insert(TextSample::Parse("[16000]"));
    EXPECT_EQ(sample.Describe(), "one <0=1>x<0=0>[16000] three");
    text.Select(0, 0);
    // The italics have no text yet and wait for the next insertion. They must outlast the
    // alignment, which is set in between and belongs to the paragraph.
    text.SetProperty(PROP_ITALIC, 1);
    text.SetProperty(PROP_ALIGNMENT, 1);
    text.Insert(u"y");
    EXPECT_EQ(sample.Describe(), "<32=1><1=1>y<1=0>one <0=1>x<0=0>[16000] three");
}

TEST(Editing, BordersGoAroundTheSelectedParagraphs) {
    const auto borders = [](bool on, bool inside) {
        return [=](xVergoEngine& text) { return text.SetBorders(on, inside); };
    };
    // Properties 41 and 42 hold for both selected paragraphs, 46 only for the first and 47 only
    // for the last. Each is set back where it stops applying, so "d" has none of them.
    Check({
        {"a|b|c|d", 2, 6, borders(true, false), "a|<46=1><42=1><41=1>b|<47=1><46=0>c|<41=0><42=0><47=0>d"},
    });
}

TEST(Editing, StyleSheetsGiveWhatTheyDefine) {
    xVergoStyleSheet style;
    for (const int32_t id : {PROP_BOLD, PROP_HIGHLIGHT, PROP_ALIGNMENT, PROP_TAB}) {
        style.states[id] = true;
        // Tabs are not kept among the properties but in a list of their own, which is filled
        // below.
        if (id != PROP_TAB) style.format.properties.SetProperty(id, 1);
    }
    style.format.tabs.AddTab({.position = 72});
    // Holds the style by reference, so the second Check sees the change to isParagraph.
    const auto apply = [&](xVergoEngine& text) { return text.ApplyStyleSheet(7, style); };
    // After "a|" everything is set back for "b", including the style sheet, which returns to 1.
    // The highlight is defined in the style but appears in neither result.
    Check({{"a|b", 0, 2, apply, "<32=1><64=4718593><15=7><0=1>a|<64=4718592><32=0><0=0><15=1>b"}});
    style.isParagraph = false;
    Check({{"a|b", 0, 1, apply, "<15=7><0=1>a<0=0><15=1>|b"}});
}

TEST(Editing, LettersChangeTheirCase) {
    const auto change = [](xVergoCase to) { return [=](xVergoEngine& text) { return text.ChangeCase(to); }; };
    // A range that starts inside a word does not raise its first letter: 2-11 leaves "hello" alone
    // and changes only "World". Objects take up a position but stay as they are.
    Check({
        {"Hello World", 0, 11, change(xVergoCase::kLower), "hello world"},
        {"hello world", 1, 8, change(xVergoCase::kUpper), "hELLO WOrld"},
        {"hello wORLD", 0, 11, change(xVergoCase::kWordStarts), "Hello World"},
        {"hello world", 2, 11, change(xVergoCase::kWordStarts), "hello World"},
        {"aB[16000]c", 0, 4, change(xVergoCase::kSwapped), "Ab[16000]C"},
    });
}

TEST(Editing, CharactersAreReadInAnotherSet) {
    TextSample sample("a");
    xVergoEngine& text = sample.engine;
    // The insertion goes in front of the "a". U+4E00 has no byte in these sets and must stay, and
    // the question mark beside it shows that neither is taken for the other.
    text.Insert(u"a\u00E9\u4E00?");
    text.SelectAll();
    text.ConvertSelectionCharset(0, 1); // the Mac's byte 8E
    EXPECT_EQ(text.GetData(), u"a\u017D\u4E00?a");
    text.ConvertSelectionCharset(1, 0);
    EXPECT_EQ(text.GetData(), u"a\u00E9\u4E00?a");
}

TEST(Editing, PairsAndMarksAreDeletedWhole) {
    TextSample sample;
    xVergoEngine& text = sample.engine;
    text.Insert(u"a\U0001F600b\U0001F601c");
    // The pairs take up 1-2 and 4-5, so both ends of the range lie inside a pair. It must grow to
    // 1-6, or single halves would be left behind.
    text.Select(2, 5); // between the halves of both
    text.DeleteSelection();
    EXPECT_EQ(text.GetData(), u"ac");
    text.Insert(u"\u0007x\u0007\u0007");
    EXPECT_EQ(text.RemoveCellMarks(), kDone);
    EXPECT_EQ(text.GetData(), u"axc");
}

TEST(Editing, NothingComesBetweenTheHalvesOfAPair) {
    // The pairs take up 1-2 and 3-4. An empty range inside a pair moves back to its start, so 4-4
    // inserts at 3. Any other range grows to take in the whole pair at either end, so 2-4 replaces
    // 1-5. The point 3 lies between the pairs and stays.
    static constexpr struct {
        int32_t start, end;
        const char16_t* expected;
    } cases[] = {
        {2, 2, u"ax\U0001F600\U0001F601b"},
        {4, 4, u"a\U0001F600x\U0001F601b"},
        {0, 2, u"x\U0001F601b"},
        {2, 4, u"axb"},
        {4, 6, u"a\U0001F600x"},
        {3, 3, u"a\U0001F600x\U0001F601b"},
    };
    for (const auto& each : cases) {
        TextSample sample;
        xVergoEngine& text = sample.engine;
        text.Insert(u"a\U0001F600\U0001F601b");
        EXPECT_EQ(text.Replace({each.start, each.end}, u"x"), kDone);
        EXPECT_EQ(text.GetData(), each.expected) << each.start << ' ' << each.end;
    }
}

// What each character looks like.
struct Look {
    char16_t character;
    std::shared_ptr<const xVergoFormat> format;

    bool operator==(const Look& inOther) const {
        // Neighbouring characters mostly share one format, so the pointers are compared first and
        // the contents only if they differ.
        return character == inOther.character && (format == inOther.format || *format == *inOther.format);
    }
};
// Gives one entry for each character and each object and none for a property, so that an index
// into the result is also a position in the engine. The last test relies on this.
static std::vector<Look> GetLooks(const xVergoEngine& inText) {
    std::vector<Look> looks;
    auto format = std::make_shared<const xVergoFormat>();
    for (xVergoTextCursor cursor(inText.GetData()); cursor.Next();) {
        if (cursor.IsObject()) looks.push_back({char16_t(cursor.GetTag()), format});
        if (cursor.IsText())
            for (const char16_t c : cursor.GetText()) looks.push_back({c, format});
        if (!cursor.IsProperty()) continue;
        // Changes a copy, because the looks collected so far still point to the old format.
        xVergoFormat changed = *format;
        changed.Apply(cursor.GetTag(), cursor.GetValue());
        format = std::make_shared<const xVergoFormat>(changed);
    }
    return looks;
}

TEST(Editing, NothingElseChangesItsLook) {
    for (unsigned seed = 11; seed <= 14; seed++) {
        RandomEditor editor(seed);
        xVergoEngine& text = editor.GetSample().engine;
        for (int i = 0; i < 150; i++) {
            editor.SelectSomething();
            const int32_t start = text.GetParagraphStart(), selectionEnd = text.GetSelectionEnd();
            // A paragraph that begins there may join the one before.
            const int32_t end = text.Describe(selectionEnd, selectionEnd).paragraphEnd;
            const std::vector<Look> before = GetLooks(text);
            editor.Edit();
            const std::vector<Look> after = GetLooks(text);
            // Everything before the first selected paragraph must be unchanged.
            ASSERT_TRUE(std::equal(before.begin(), before.begin() + start, after.begin())) << seed << ' ' << i;
            // An edit may change the length, so the rest is lined up from the back: with 100 looks
            // before and an end of 80, the last 20 of both are compared.
            ASSERT_TRUE(std::equal(before.begin() + end, before.end(), after.end() - (long(before.size()) - end)))
                << seed << ' ' << i;
        }
    }
}
