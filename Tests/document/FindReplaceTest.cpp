/*
 * Searches and replaces in the body of a document, and searches in packed document data without
 * opening them. The fixture turns undo on and gives each test one set of parameters, and SetText
 * puts the selection at the start, from where a search goes on. Results are checked by count, by
 * text and by whether a single undo brings the old text back. Python supplies the expected
 * replacements and the packed sample data.
 */
#include "document/xVergoFindReplace.h"

#include "support/RunCommand.h"
#include "system/VResourceFile.h"
#include "text/xVergoResources.h"
#include "text/xVergoWordCharacters.h"

#include <gtest/gtest.h>

using namespace oldpack;

class FindReplace : public testing::Test {
protected:
    // Steps have to be recorded for the tests that undo a replacement.
    FindReplace() { document.GetUndo().Resume(); }

    void SetText(std::u16string_view inText) {
        const xVergoUpdate update(document);
        text.SetText(inText);
        text.Select(0, 0);
    }
    // Returns the count and leaves the error code in result. The count starts at -1, so a call
    // that never sets it cannot pass for one that found nothing.
    int32_t ReplaceAllOf(std::u16string_view inSought, std::u16string_view inReplacement) {
        parameters.searchText = VText(inSought);
        parameters.replacementText = VText(inReplacement);
        int32_t count = -1;
        result = ReplaceAll(document, parameters, count);
        return count;
    }

    xVergoDocument document;
    xVergoEngine& text = document.GetEngine();
    xVergoFindReplaceParameters parameters;
    int32_t result = kDone;
};

TEST_F(FindReplace, FindsTheNextMatchAndGoesRound) {
    SetText(u"one two one");
    text.Select(2, 2);
    parameters.searchText = VText(u"one");
    // From 2 the next match is at 8. The search then goes round to 0 and on to 8 again.
    for (const int32_t start : {8, 0, 8}) {
        EXPECT_TRUE(FindNext(document, parameters));
        EXPECT_EQ(text.GetSelectionStart(), start);
    }
    parameters.wrap = false;
    EXPECT_FALSE(FindNext(document, parameters));
    // A search that fails leaves the last match selected.
    EXPECT_EQ(text.GetSelectionStart(), 8);
    EXPECT_EQ(text.GetSelectionEnd(), 11);
}

TEST_F(FindReplace, ReplacesTheNextMatchAsOneStep) {
    std::u16string styled;
    AppendProperty(styled, PROP_SIZE, 20);
    SetText(styled + u"cat and cat");
    // Finds "cat" although it is written in capitals, as case does not matter by default.
    parameters.searchText = VText(u"CAT");
    parameters.replacementText = VText(u"a\tdog");
    parameters.replacementStates[PROP_BOLD] = true;
    parameters.replacementProperties.SetProperty(PROP_BOLD, 1);
    int32_t count;
    EXPECT_EQ(Replace(document, parameters, count), kDone);
    EXPECT_EQ(count, 1);
    // The selection ends behind the five characters of the replacement. The text grows from 11 to
    // 11 - 3 + 5 = 13, and properties do not count as characters.
    EXPECT_EQ(text.GetSelectionEnd(), 5);
    EXPECT_EQ(text.GetCurrentProperty(PROP_BOLD), 1);
    // The replacement becomes bold as asked and keeps the size of the text it replaces.
    EXPECT_EQ(text.GetCurrentProperty(PROP_SIZE), 20);
    EXPECT_EQ(text.GetNbChars(), 13);
    document.GetUndo().Undo();
    EXPECT_EQ(text.GetData(), styled + u"cat and cat");
    // The one undo took back text and formatting together, and nothing else was recorded.
    EXPECT_FALSE(document.GetUndo().CanUndo());
}

TEST_F(FindReplace, ReplacesAllAsPythonDoes) {
    const struct {
        // "abab" contains what is sought, so a replacement must not be searched again. "none" does
        // not occur and covers the case without a match.
        std::string sought, replacement;
    } cases[] = {{"ab", "abab"}, {"aba", ""}, {"b", "x"}, {"none", "x"}};
    std::string sample;
    // Squares leave 1, 4, 2, 2, 4, 1, 0 when divided by 7, and just 4 gives a "b". So the sample
    // is "abaabaa" 57 times over.
    for (int i = 1; i < 400; i++) sample += i * i % 7 < 3 ? 'a' : 'b';
    std::string program = "text = '" + sample + "'\n";
    for (const auto& [sought, replacement] : cases)
        program += "print(text.count('" + sought + "'), text.replace('" + sought + "', '" + replacement + "'))\n";
    std::istringstream expected = RunPython(program);
    const std::u16string start(sample.begin(), sample.end());
    for (const auto& [sought, replacement] : cases) {
        int32_t count;
        std::string result;
        // Python prints a count and a text for each case. Neither is empty or has spaces, so they
        // can be read one after the other.
        expected >> count >> result;
        SetText(start);
        // A selection in the middle must not limit the replacement to itself or to what follows.
        // It also shows below that the selection stays when there is no match.
        text.Select(100, 101);
        EXPECT_EQ(ReplaceAllOf(std::u16string(sought.begin(), sought.end()),
                               std::u16string(replacement.begin(), replacement.end())),
                  count);
        EXPECT_EQ(text.GetData(), std::u16string(result.begin(), result.end()));
        EXPECT_EQ(document.GetUndo().CanUndo(), count > 0);
        EXPECT_TRUE(count > 0 || text.GetSelectionStart() == 100);
        document.GetUndo().Undo();
        EXPECT_EQ(text.GetData(), start);
        // Without this, steps of one case would still be there when the next one asks CanUndo.
        document.GetUndo().Clear();
    }
}

TEST_F(FindReplace, ReplacesFormattingAlone) {
    std::u16string styled = u"ab";
    for (const int32_t on : {1, 0, 1, 0}) {
        AppendProperty(styled, PROP_BOLD, on);
        styled += u"cd";
    }
    SetText(styled);
    parameters.searchStates[PROP_BOLD] = parameters.replacementStates[PROP_ITALIC] = true;
    parameters.searchProperties.SetProperty(PROP_BOLD, 1);
    parameters.replacementProperties.SetProperty(PROP_ITALIC, 1);
    // With no text to seek, each run of bold is one match, and there are two. The empty
    // replacement must not delete them, because just formatting is asked for.
    EXPECT_EQ(ReplaceAllOf(u"", u""), 2);
    for (int32_t i = 0; i < text.GetNbChars(); i++) {
        text.Select(i, i + 1);
        EXPECT_EQ(text.GetCurrentProperty(PROP_ITALIC), text.GetCurrentProperty(PROP_BOLD)) << i;
    }
    EXPECT_EQ(text.GetNbChars(), 10);
}

TEST_F(FindReplace, ReplacesNothingWhenThereIsNoMemoryForAll) {
    SetText(u"a a a a");
    // Leaves room for 12 more. Each "12345" adds 4, so three replacements would fit and the fourth
    // would not. None may be made then.
    text.SetMaxSize(text.GetDataSize() + 12);
    EXPECT_EQ(ReplaceAllOf(u"a", u"12345"), 0);
    EXPECT_EQ(result, kNoMemory);
    EXPECT_EQ(text.GetData(), u"a a a a");
}

TEST(FindInNativeData, FindsCharactersOfTheBody) {
    // The search for whole words depends on this table of word characters, so it has to be set
    // first.
    SetWordCharacters(StResource(*gPlugInResFile, "UchA"_code, GetResourceBase()).Bytes());
    // A document in either order: its text has a property and a page break before the word.
    std::istringstream packed = RunPython(R"(
from struct import pack
for e in '><':
    def code(s): return pack(e + 'I', int.from_bytes(s, 'big'))
    head = code(b'wENG') + code(b'0109') + pack(e + 'IIIB', 12, 0, 0, 0) + pack(e + 'I', 6) + b'\0the\0\0'
    text = pack(e + 'HHI', 0, 0, 1) + pack(e + 'HHIIH', 0, 24004, 2, 0, 13) + 'Other the'.encode('utf-16-be' if e == '>' else 'utf-16-le')
    print((pack(e + 'HHII', 0, 0x8F8E, len(head), len(head)) + head + text).hex())
)");
    for (int order = 0; order < 2; order++) {
        std::string hex;
        packed >> hex;
        std::vector<uint8_t> document;
        // Two hexadecimal digits make one byte.
        for (size_t i = 0; i + 1 < hex.size(); i += 2)
            document.push_back(uint8_t(std::stoi(hex.substr(i, 2), nullptr, 16)));
        // Finds the letters inside "Other". The search for whole words passes over them and finds
        // the last word five characters further on, at 7.
        EXPECT_EQ(FindInNativeData(document, VText(u"the"), false, false), 2);
        EXPECT_EQ(FindInNativeData(document, VText(u"the"), true, false), 7);
        // The last argument makes case matter, so "OTHER" does not match "Other".
        EXPECT_EQ(FindInNativeData(document, VText(u"OTHER"), false, true), -1);
        for (size_t size = 0; size < document.size(); size++) {
            const std::vector<uint8_t> cut(document.begin(), document.begin() + ptrdiff_t(size));
            // With fewer than 4 bytes the data are not recognised as a document, which gives -2.
            // From 4 on they are, but the word is not found.
            EXPECT_EQ(FindInNativeData(cut, VText(u"the"), true, false), size < 4 ? -2 : -1);
        }
        // Makes the first field of the header other than zero in either byte order, so the data
        // are no longer recognised.
        document[1] = 1;
        EXPECT_EQ(FindInNativeData(document, VText(u"the"), false, false), -2);
    }
}

TEST_F(FindReplace, HistoriesKeepEachTextOnce) {
    xVergoFindReplace search;
    for (const auto* sought : {u"one", u"two", u"", u"one", u"three"}) search.SetSearchText(VText(sought));
    search.SetReplacementText(VText(u"other"));
    VText latest, history;
    for (int32_t i = 1; i <= search.GetFindHistory().GetCount(); i++) {
        search.GetFindHistory().GetString(latest, nullptr, i);
        history.AppendString(latest);
        history.AppendUniChar(u' ');
    }
    // The latest text comes first and the empty one is left out. The second "one" does not move to
    // the front, or the order would be "three one two".
    EXPECT_EQ(history.ToUTF8(), "three two one ");
    EXPECT_EQ(search.GetReplaceHistory().GetCount(), 1);
    EXPECT_EQ(search.parameters.searchText.ToUTF8(), "three");
}
