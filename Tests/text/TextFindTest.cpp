/*
 * Checks searching in an engine's text by words, by formatting and by both, always within a given
 * range. FindFrom turns the optional match into a pair, with -1 for nothing, so that results can
 * stand in tables and be compared with Python's find. Matches are given in character places, so
 * objects and ignored soft hyphens inside them count, while properties don't. The last test
 * compares many searches in a long random text with what Python finds there.
 */
#include "text/xVergoTextFind.h"

#include "TextSample.h"
#include "support/RunCommand.h"

#include <gtest/gtest.h>

#include <random>

using Range = std::pair<int32_t, int32_t>;

static Range FindFrom(const xVergoEngine& inText, int32_t inFrom, const xVergoSearch& inSearch) {
    const auto match = Find(inText, inFrom, inText.GetNbChars(), inSearch);
    return match ? Range(match->start, match->end) : Range(-1, -1);
}

// A whole word needs a boundary only where the sought text itself ends in a letter: a and a tab
// are found although b follows. A soft hyphen is skipped but counted, so hyphen runs from 0 to 7,
// and it doesn't end a word, so hy alone isn't found. Another object does separate letters.
// FindInText has to agree on the start when it is given the bare data.
TEST(TextFind, FindsWhatIsThere) {
    const struct {
        const char* text;
        const char16_t* sought;
        bool wholeWord, matchCase;
        int32_t start, end; // -1: nothing
    } cases[] = {
        {"ababc", u"abc", false, false, 2, 5},
        {"Hello WORLD", u"world", false, false, 6, 11},
        {"Hello WORLD", u"world", false, true, -1, -1},
        {"other there the", u"the", true, false, 12, 15},
        {"the", u"the", true, false, 0, 3},
        {"xthe thes", u"the", true, false, -1, -1},
        {"a[16000]b", u"a\tb", false, false, 0, 3},
        {"a[16000]b", u"a\t", true, false, 0, 2},
        {"hy[24002]phen", u"hyphen", false, false, 0, 7},
        {"hy[24002]phen", u"hy", true, false, -1, -1},
        {"a[24005]b ab", u"ab", false, false, 4, 6},
        {"the[24005]", u"the", true, false, 0, 3},
        {"a<0=1>b<0=0>c", u"abc", false, false, 0, 3},
        {"a|b", u"a\rb", false, false, 0, 3},
    };
    for (const auto& [text, sought, wholeWord, matchCase, start, end] : cases) {
        TextSample sample(text);
        const xVergoSearch search{.text = sought, .wholeWord = wholeWord, .matchCase = matchCase};
        EXPECT_EQ(FindFrom(sample.engine, 0, search), Range(start, end)) << text;
        const auto match = FindInText(sample.engine.GetData(), search);
        EXPECT_EQ(match ? match->start : -1, start) << text;
    }
}

// Within their letters, or as characters of their own.
TEST(TextFind, FindsAccentsHoweverTheyAreWritten) {
    // The match has the length of what is in the text, not of what was sought: a separate accent
    // makes it 2 to 7, a composed letter 2 to 6.
    const struct {
        std::u16string_view text, sought;
        int32_t start, end;
    } cases[] = {{u"a cafe\u0301", u"Caf\u00E9", 2, 7},
                 {u"a caf\u00E9s", u"cafe\u0301", 2, 6},
                 {u"e \u1EC7", u"e\u0323", -1, -1}}; // which has one more
    for (const auto& [text, sought, start, end] : cases) {
        TextSample sample;
        sample.engine.SetText(text);
        EXPECT_EQ(FindFrom(sample.engine, 0, {.text = std::u16string(sought)}), Range(start, end));
    }
}

TEST(TextFind, KeepsToItsRange) {
    TextSample sample("one two one two");
    const xVergoEngine& text = sample.engine;
    EXPECT_FALSE(Find(text, 1, 10, {.text = u"one"}));
    EXPECT_EQ(Find(text, 1, 11, {.text = u"one", .wholeWord = true}), (xVergoCharacterRange{8, 11}));
    // The o at 8 lies before the range, but is still looked at to tell whether ne is a whole word.
    // The next line checks the same behind the end of the range.
    EXPECT_FALSE(Find(text, 9, 15, {.text = u"ne", .wholeWord = true}));
    EXPECT_FALSE(Find(text, 0, 2, {.text = u"on", .wholeWord = true}));
    EXPECT_FALSE(Find(text, 0, 15, {}));
}

TEST(TextFind, FindsFormatting) {
    TextSample sample("ab<0=1>cd<1=1>e[24005]f<0=0><1=0>gh<0=1>i|<32=1>j");
    xVergoEngine& text = sample.engine;
    xVergoProperties properties;
    xVergoPropertiesStates states;
    // The search holds pointers, so it follows the changes made to properties and states below,
    // and so does its copy. As long as no state is set there is nothing to look for, and nothing
    // is found.
    const xVergoSearch formatting{.properties = &properties, .states = &states};
    EXPECT_EQ(FindFrom(text, 0, formatting), Range(-1, -1));
    states[PROP_BOLD] = true;
    properties.SetProperty(PROP_BOLD, 1);
    // The bold run goes on through the change of property 1 and over the object, from c at 2 to
    // the end of f at 7.
    EXPECT_EQ(FindFrom(text, 0, formatting), Range(2, 7));
    EXPECT_EQ(FindFrom(text, 4, formatting), Range(4, 7));
    EXPECT_EQ(FindFrom(text, 7, formatting), Range(9, 12));
    xVergoSearch both = formatting;
    both.text = u"d";
    EXPECT_EQ(FindFrom(text, 0, both), Range(3, 4));
    both.text = u"bc";
    EXPECT_EQ(FindFrom(text, 0, both), Range(-1, -1));
    states[PROP_ALIGNMENT] = true;
    properties.SetProperty(PROP_ALIGNMENT, 1);
    EXPECT_EQ(FindFrom(text, 0, formatting), Range(11, 12));
}

// Long enough to be read in pieces, with few letters, so that much begins like a match.
TEST(TextFind, AgreesWithPython) {
    std::mt19937 random(5);
    const auto make = [&](size_t length) {
        std::string text;
        while (text.size() < length) text += "ab"[random() % 8 == 0];
        return text;
    };
    const std::string text = make(20000);
    std::vector<std::string> patterns;
    std::string program = "text = '" + text + "'\n";
    for (int i = 0; i < 40; i++) {
        patterns.push_back(make(1 + random() % 40));
        program += "print(text.find('" + patterns.back() + "', " + std::to_string(i * 400) + "))\n";
    }
    std::istringstream expected = RunPython(program);
    TextSample sample(text);
    int32_t found = 0;
    for (int32_t i = 0; i < 40; i++) {
        int32_t place;
        expected >> place;
        const std::string& pattern = patterns[size_t(i)];
        // The text has small letters only, so matching case or not must give the same place, and
        // both ways get compared.
        const xVergoSearch search{.text = {pattern.begin(), pattern.end()}, .matchCase = i % 2 != 0};
        EXPECT_EQ(FindFrom(sample.engine, i * 400, search).first, place) << pattern;
        found += place >= 0;
    }
    // Makes sure that the patterns put both outcomes to the test, places found and searches that
    // end with nothing.
    EXPECT_GT(found, 10);
    EXPECT_LT(found, 40);
}
