// Spelling in documents, with the dictionary for English that the machine has.
#include "Host/spelling/Dictionaries.h"
#include "Host/spelling/Library.h"
#include "Platform/desktop/Clock.h"
#include "Platform/desktop/Locale.h"
#include "Platform/desktop/scripted/ScriptedDesktop.h"
#include "Platform/text/Unicode.h"
#include "commands/CommandFixture.h"
#include "document/FakeOwner.h"
#include "document/xVergoDocumentProperties.h"
#include "document/xVergoSpelling.h"
#include "document/xVergoWriting.h"
#include "spelling/xVergoNLSAPI.h"
#include "spelling/xVergoWordCheck.h"
#include "support/RunCommand.h"
#include "text/xVergoTextExtraction.h"
#include "view/xVergoDocumentMenu.h"

#include <gmock/gmock.h>

using namespace oldpack;
using testing::ElementsAre;
using testing::IsEmpty;

using Marked = std::vector<std::string>;

// Collects the marked words in order, as UTF-8. A mark property with a value other than 0 opens a
// new entry and a 0 closes it. The text between may come in several pieces, as other formatting
// can split a word, so it is appended to the last entry.
static Marked MarkedWords(const xVergoEngine& inText) {
    Marked words;
    bool isMarked = false;
    for (auto cursor = inText.Walk(0, inText.GetDataSize()); cursor.Next();) {
        if (cursor.IsProperty() && cursor.GetTag() == PROP_SPELL_MARK) {
            isMarked = cursor.GetValue();
            if (isMarked) words.emplace_back();
        }
        if (cursor.IsText() && isMarked) words.back() += platform::ToUTF8(cursor.GetText());
    }
    return words;
}

class Spelling : public CommandTest {
protected:
    Spelling() { spelling::SetUserDictionary(preferences.folder.Path("words")); }

    // One character at a time, as from a keyboard. With checking on, a word typed like this waits
    // for the idle check, while InsertCharacters has its text checked at once.
    void Type(std::u16string_view inText) {
        for (const UniChar character : inText) TypeCharacter(document, character);
    }
    void CheckAsTyped() {
        document.GetOptions().spellAsTyped = true;
        document.GetUndo().Resume();
    }
    // Checks without the pause that the area's own Idle waits for.
    void Idle() { CheckChangedText(document); }
    std::string GetText() const {
        VText all;
        WritePlainText(text, all, false, false);
        return all.ToUTF8();
    }

    xVergoPlugIn& area = AddArea("typed");
    xVergoDocument& document = area.GetDocument();
    xVergoEngine& text = document.GetEngine();
};

// The hunspell program is the measure: it reads the same file, and the marks have to be the words
// it lists, in the same order and with repeats.
TEST_F(Spelling, MarksTheWordsThatHunspellNames) {
    TemporaryFolder folder;
    const std::string file = folder.Path("text");
    WriteContents(
        file,
        "Ths isn't wrng, don’t 'quoted' rock'n'roll o'clock' well-knwn http://wrng.exmple.com/foo bar@exmple.com\n"
        "www.exmple.cm C:\\foo\\bazz 3rd 4x5 naïve Grüße слово שָׁלוֹם U.S.A. teh. _emph_ foo_barr x² IBM'z mISSpell\n"
        "/usr/locl/bin foo/barr 'tis teh\tteh*teh #hashtg @mentn 10% wor–ld 漢字 c:wrng ~/wrng $wrng file://x\n");
    RunCommand("cat /usr/share/common-licenses/* >>" + file);
    Marked expected;
    std::istringstream names(RunCommand("hunspell -i utf-8 -d en_US -l " + file));
    // In UTF-8 a first byte of D0 or more means U+0400 or later: слово begins with D1 and is left
    // out, while a word that begins with a Latin letter stays.
    for (std::string name; std::getline(names, name);)
        if (uint8_t(name[0]) < 0xD0) expected.push_back(name); // not in another script, of which it knows nothing
    ASSERT_GT(expected.size(), 30u);

    text.SetText(ConvertTextToData(platform::ToUTF16(Contents(file) + "слово"))); // behind it there is nothing to ask
    text.SelectStart();
    EXPECT_THAT(MarkedWords(text), IsEmpty());
    // Turning on option 16 checks the whole text before it returns; turning it off takes the marks
    // out again.
    EXPECT_EQ(SetOption(document, 16, 1, VText()), kDone);
    EXPECT_EQ(MarkedWords(text), expected);
    EXPECT_FALSE(document.GetUndo().CanUndo()) << "marks alone are nothing to undo";
    EXPECT_EQ(SetOption(document, 16, 0, VText()), kDone);
    EXPECT_THAT(MarkedWords(text), IsEmpty());
}

// Small dictionaries, of which the machine may have larger ones.
class OwnDictionaries : public Spelling {
protected:
    // DICPATH names the folder that hunspell searches. It holds for the whole process, so the
    // destructor removes it, or later tests would look in a folder that is gone.
    OwnDictionaries() { setenv("DICPATH", folder.Ref().Path().c_str(), 1); }
    ~OwnDictionaries() override { unsetenv("DICPATH"); }

    // Writes the pair of files that hunspell needs. Words are split at spaces, so 's avonds
    // becomes two entries. The 100 on the first line of the .dic file is only a size hint and need
    // not match.
    void Add(const std::string& inName, const std::string& inRules = {}, std::string inWords = {}) {
        std::ranges::replace(inWords, ' ', '\n');
        WriteContents(folder.Path(inName + ".aff"), "SET UTF-8\n" + inRules);
        WriteContents(folder.Path(inName + ".dic"), "100\n" + inWords);
    }

    TemporaryFolder folder;
};

// Marks at the edge of a word count only where the dictionary has them. With bzw. as an entry,
// bzw. passes and bzw is marked; with Hund, 'Hund' and ...Hund... pass too. Curly and straight
// apostrophes are equal both ways: dell’azienda finds dell'azienda, and d'Arc finds d’Arc. A
// compound may pass by its parts, as O'Neill does by O and Neill, but one that fails is marked
// whole, as O’Neil is.
TEST_F(OwnDictionaries, MarksAroundWordsOnlyHelpToKnowThem) {
    const struct {
        const char* name;
        int32_t language;
        const char *rules, *words;
        const char16_t* text;
        Marked marked;
    } cases[] = {
        {"de_DE",
         1031,
         "WORDCHARS -.",
         "der Hund Schul- bzw. e-mail Neill O",
         u"Der Hund - der Hundd. „Hund-“ -- Schul-, Schul bzw. bzw e-maill- O'Neill O’Neil 'Hund' ...Hund... -der -",
         {"Hundd", "Schul", "bzw", "e-maill", "O’Neil"}},
        {"cs_CZ", 1029, "", "např. pes", u"Např. pes. (např.) např pess.", {"např", "pess"}},
        {"it_IT",
         1040,
         "",
         "dell'azienda azienda D' Alema",
         u"Dell'azienda dell’azienda, dell'aziendda. 'azienda' D’Alema",
         {"dell'aziendda"}},
        {"nl_NL",
         1043,
         "WORDCHARS '",
         "'s avonds zo'n d’Arc",
         u"'s avonds ’s Avonds, zo’n s avonds' d'Arc avonds's",
         {"s", "avonds's"}},
    };
    for (const auto& [name, language, rules, words, written, marked] : cases) {
        Add(name, rules, words);
        text.SetText(written);
        SetDocumentProperty(document, 23, language);
        SetOption(document, 16, 1, VText());
        EXPECT_EQ(MarkedWords(text), marked) << name;
    }
}

TEST_F(OwnDictionaries, MarksStayWhenTheirWordIsCorrected) {
    Add("da_DK", "WORDCHARS -.", "hunden osv. l'azienda 's-Hage");
    SetDocumentProperty(document, 23, 1030);
    CheckAsTyped();
    // What happens to a dot depends on the word: Hundden. keeps the one that ends its sentence,
    // osvv. becomes osv. without a second dot, and osvv gains one. Suggestions use the apostrophe
    // of the text, so l'azienda from the dictionary is offered as l’azienda.
    const struct {
        const char16_t *written, *correction;
        const char* corrected;
    } cases[] = {{u"Hundden. Hunden", u"Hunden", "Hunden. Hunden"},
                 {u"osvv. Hunden", u"osv.", "osv. Hunden"},
                 {u"osvv hunden", u"osv.", "osv. hunden"},
                 {u"l’aziendda", u"l’azienda", "l’azienda"},
                 {u"'s-Hagge", u"'s-Hage", "'s-Hage"}};
    for (const auto& [written, correction, corrected] : cases) {
        text.SelectAll();
        InsertCharacters(document, written);
        text.Select(3, 3);
        EXPECT_THAT(GetSpellingSuggestions(document), testing::Contains(correction));
        CorrectWord(document, correction);
        EXPECT_EQ(GetText(), corrected);
        EXPECT_THAT(MarkedWords(text), IsEmpty());
    }
    // Command 1014 learns the word at the caret. Here osv. is known with its dot, so the command
    // succeeds but writes nothing.
    text.SelectAll();
    InsertCharacters(document, u"osv.");
    text.Select(1, 1);
    EXPECT_EQ(area.ExecuteCommand(1014), kDone);
    EXPECT_EQ(Contents(preferences.folder.Path("words")), "") << "there is nothing to learn";
}

// 1033 and 1031 take the user's country if there is a dictionary for it: 1033 gives en_GB for a
// British user, 1031 gives de_CH for a Swiss one but de_DE for an Austrian, who has none here. A
// locale in another language has no say, so de_CH with 1033 gives en_US. 2057 means Britain itself
// and stays en_GB for an American.
TEST_F(OwnDictionaries, TheUsersCountryGoesFirst) {
    for (const char* name : {"de_CH", "de_DE", "en_GB", "en_US"}) Add(name);
    const std::string before = platform::UserLocale();
    const struct {
        const char* user;
        int32_t language;
        const char* name;
    } cases[] = {{"en_GB.UTF-8", 1033, "en_GB"}, {"en_GB.UTF-8", 1031, "de_DE"}, {"de_CH.UTF-8", 1031, "de_CH"},
                 {"de_AT.UTF-8", 1031, "de_DE"}, {"de_CH.UTF-8", 1033, "en_US"}, {"en_US.UTF-8", 2057, "en_GB"}};
    for (const auto& [user, language, name] : cases) {
        platform::SetUserLocale(user);
        EXPECT_EQ(spelling::FindDictionary(language), folder.Path(name)) << user;
    }
    platform::SetUserLocale(before);
}

TEST_F(Spelling, CanBeStopped) {
    ImpatientOwner owner;
    xVergoDocument document(&owner);
    std::u16string text;
    while (text.size() < 150000) text += u"wrng ";
    document.GetEngine().SetText(text);
    // The stopped check may leave no marks, since they would stand in the data along with the
    // text. The second check runs through and marks 150000 / 5 = 30000 words.
    owner.isImpatient = true;
    CheckAllSpelling(document);
    EXPECT_EQ(document.GetEngine().GetData(), text);
    CheckAllSpelling(document);
    EXPECT_EQ(MarkedWords(document.GetEngine()).size(), text.size() / 5);
}

TEST_F(Spelling, WaitsForAPauseAndFollowsEveryEdit) {
    CheckAsTyped();
    Type(u"a wrng word");
    area.Idle(false);
    EXPECT_THAT(MarkedWords(text), IsEmpty()) << "still typing";
    Idle();
    EXPECT_THAT(MarkedWords(text), ElementsAre("wrng"));
    // Marks are stored in the text's data, but selections count characters, so the caret stays at
    // 11.
    EXPECT_EQ(text.GetSelectionStart(), 11);

    // The o turns wrng into wrong, and the mark goes without an idle check. Deleting "a " and then
    // the space at 5 leaves wrongword.
    text.Select(4, 4);
    Type(u"o");
    EXPECT_THAT(MarkedWords(text), IsEmpty()) << "right at once";
    text.Select(0, 2);
    text.DeleteSelection();
    text.Select(5, 6);
    text.DeleteSelection(); // joins two words
    Idle();
    EXPECT_THAT(MarkedWords(text), ElementsAre("wrongword"));
    document.GetUndo().Undo();
    Idle();
    EXPECT_EQ(GetText(), "wrong word");
    EXPECT_THAT(MarkedWords(text), IsEmpty());
    // The check after an undo must change marks without recording an edit, or the redo would be
    // lost.
    EXPECT_TRUE(document.GetUndo().CanRedo());
    document.GetUndo().Redo();
    EXPECT_THAT(MarkedWords(text), ElementsAre("wrongword"));

    text.Select(9, 9);
    InsertCharacters(document, u"\rthis is fin\rteh end\r");
    EXPECT_THAT(MarkedWords(text), ElementsAre("wrongword", "teh"));
    document.SetCurrentArea(kDefaultHeader);
    document.GetEngine().Insert(u"Chapterr");
    document.SelectBodyArea();
    Idle();
    EXPECT_THAT(MarkedWords(document.GetText(kDefaultHeader)), ElementsAre("Chapterr"));
    EXPECT_TRUE(document.GetLines().CheckConsistency());
}

// Ordinary text and formatting around a marked word stay as they were.
TEST_F(Spelling, MarksLeaveOtherFormattingAlone) {
    InsertCharacters(document, u"bold teh plain");
    // Bold ends after the t of teh, so the mark has to cover two formats. Taking it out must give
    // back the same data, not just the same characters.
    text.Select(0, 6);
    text.ApplyProperty(PROP_BOLD, 1);
    const std::u16string before(text.GetData());
    SetOption(document, 16, 1, VText());
    text.Select(7, 8);
    EXPECT_EQ(text.GetCurrentProperty(PROP_BOLD), 0);
    EXPECT_EQ(text.GetCurrentProperty(PROP_SPELL_MARK), 1);
    SetOption(document, 16, 0, VText());
    EXPECT_EQ(text.GetData(), before);
}

TEST_F(Spelling, AMarkedWordIsCorrectedIgnoredOrLearned) {
    CheckAsTyped();
    InsertCharacters(document, u"Teh frobz and frobz, zwqk zwqk");
    ASSERT_THAT(MarkedWords(text), ElementsAre("Teh", "frobz", "frobz", "zwqk", "zwqk"));
    text.Select(3, 3);
    EXPECT_THAT(GetSpellingSuggestions(document), testing::Contains(u"The"));
    area.GetCommandMgr().CreateCommand(1040, VStr<31>("The"));
    EXPECT_EQ(area.ExecuteCommand(1040), kDone);
    EXPECT_EQ(GetText(), "The frobz and frobz, zwqk zwqk");
    text.Select(5, 5);
    // Command 1013 ignores a word wherever it stands: the caret is in the first frobz, and both
    // lose their marks.
    EXPECT_EQ(area.ExecuteCommand(1013), kDone);
    EXPECT_THAT(MarkedWords(text), ElementsAre("zwqk", "zwqk"));
    text.Select(23, 23);
    EXPECT_EQ(area.ExecuteCommand(1014), kDone);
    EXPECT_EQ(Contents(preferences.folder.Path("words")), "zwqk\n");
    EXPECT_THAT(MarkedWords(text), IsEmpty());
}

// Without marks, too, only what is wrong and selected alone is a word.
TEST_F(Spelling, NothingElseIsLearned) {
    InsertCharacters(document, u"vwxk. Mnbv zxcq (qwrtp)");
    // The whole text, two words, a caret between the dot and the space, and the dot with the
    // space: none of these is a single wrong word. The command still answers kDone, so only the
    // file shows that nothing was learned.
    for (const auto& [start, end] : std::vector<std::pair<int32_t, int32_t>>{{0, 23}, {6, 15}, {5, 5}, {4, 6}}) {
        text.Select(start, end);
        EXPECT_EQ(area.ExecuteCommand(1014), kDone);
    }
    EXPECT_EQ(Contents(preferences.folder.Path("words")), "");
    // A caret in vwxk, Mnbv selected with the space behind it, and a caret in qwrtp, which is
    // learned without its brackets.
    for (const auto& [start, end] : std::vector<std::pair<int32_t, int32_t>>{{2, 2}, {6, 11}, {18, 18}}) {
        text.Select(start, end);
        EXPECT_EQ(area.ExecuteCommand(1014), kDone);
    }
    EXPECT_EQ(Contents(preferences.folder.Path("words")), "vwxk\nMnbv\nqwrtp\n");
}

TEST_F(Spelling, TheMenuOfAMarkedWordOffersOthers) {
    auto* user = new platform::ScriptedDesktop;
    platform::Desktop::SetCurrent(std::unique_ptr<platform::Desktop>(user));
    CheckAsTyped();
    InsertCharacters(document, u"See teh end");
    // Posted beforehand, because the menu takes its events before PopUpDocumentMenu returns. The
    // letters find the suggestion, and return, key 36, chooses it.
    for (const char16_t letter : std::u16string_view(u"the\r"))
        user->Post({.kind = platform::Event::kKeyDown,
                    .key = uint8_t(letter == '\r' ? 36 : 0),
                    .text = {letter},
                    .when = platform::Ticks()});
    text.Select(4, 4);
    PopUpDocumentMenu(area, document, {100, 100}, false);
    EXPECT_EQ(GetText(), "See the end");
    EXPECT_EQ(area.GetCommandMgr().FindCommand(1040), nullptr) << "it was there for the menu alone";
    platform::Desktop::SetCurrent(std::make_unique<platform::ScriptedDesktop>());
}

TEST_F(Spelling, WordByWordTheUserDecides) {
    InsertCharacters(document, u"teh recieve xqzt teh xqzt qqqx recieve end");
    // The selection starts in the last recieve. Both teh before it become "the very", 5 characters
    // longer each, so 36 ends as 46.
    text.Select(36, 42);
    host.TakeAlerts();
    xVergoNLSAPI source(document);
    VNLSAPISpellChecker checker(source, VSpellingSession::Get(1033));
    checker.Begin();
    ASSERT_TRUE(checker.FindNextMisspelling());
    EXPECT_EQ(checker.GetWord(), u"teh");
    EXPECT_EQ(text.GetSelectionEnd(), 3);
    // This also changes the teh further on, which then does not come up. ReplaceWord changes one
    // place, so the second recieve does.
    EXPECT_TRUE(checker.ChangeAll(u"the very"));
    ASSERT_TRUE(checker.FindNextMisspelling());
    EXPECT_THAT(checker.GetSuggestions(), testing::Contains(u"receive"));
    checker.ReplaceWord(u"receive");
    ASSERT_TRUE(checker.FindNextMisspelling());
    EXPECT_EQ(checker.GetWord(), u"xqzt");
    EXPECT_TRUE(checker.IgnoreAll());
    ASSERT_TRUE(checker.FindNextMisspelling());
    EXPECT_EQ(checker.GetWord(), u"qqqx");
    checker.SkipWord();
    ASSERT_TRUE(checker.FindNextMisspelling());
    EXPECT_EQ(checker.GetWord(), u"recieve") << "changed once only";
    checker.SkipWord();
    EXPECT_FALSE(checker.FindNextMisspelling());
    checker.End();
    EXPECT_EQ(GetText(), "the very receive xqzt the very xqzt qqqx recieve end");
    EXPECT_EQ(text.GetSelectionStart(), 46) << "it has moved with its text";
    EXPECT_EQ(host.TakeAlerts().size(), 1u) << "finished";

    text.Select(text.GetNbChars(), text.GetNbChars());
    InsertCharacters(document, u" teh");
    checker.Begin();
    while (checker.FindNextMisspelling() && checker.GetWord() != u"teh") checker.SkipWord();
    EXPECT_EQ(checker.GetWord(), u"teh") << "all were changed in that check, not for ever";
    checker.End();
    EXPECT_THAT(host.TakeAlerts(), IsEmpty()) << "left before the end";
}

TEST_F(Spelling, WordsThatArePassedStaySo) {
    CheckAsTyped();
    Type(u"xqzt and qqqx");
    Idle();
    xVergoNLSAPI source(document);
    VNLSAPISpellChecker checker(source, VSpellingSession::Get(1033));
    checker.Begin();
    ASSERT_TRUE(checker.FindNextMisspelling());
    // This place stays without a mark: typing more in the same paragraph leads to another check,
    // but only qqqx and wrng are marked after it.
    checker.SkipWord();
    checker.End();
    Idle();
    Type(u" wrng ");
    Idle();
    EXPECT_THAT(MarkedWords(text), ElementsAre("qqqx", "wrng"));
}

TEST_F(Spelling, TheLanguageOfTheTextCounts) {
    constexpr int32_t welsh = 0x0452;
    if (VSpellingSession::Get(welsh).IsAvailable()) GTEST_SKIP() << "there is a Welsh dictionary";
    InsertCharacters(document, u"teh");
    SetOption(document, 16, 1, VText());
    EXPECT_THAT(MarkedWords(text), ElementsAre("teh"));
    host.TakeAlerts();
    SetDocumentProperty(document, 23, welsh);
    EXPECT_EQ(host.TakeAlerts().size(), 1u) << "no dictionary";
    EXPECT_THAT(MarkedWords(text), IsEmpty());
    Type(u" wrng");
    Idle();
    EXPECT_THAT(host.TakeAlerts(), IsEmpty()) << "said once";
}

TEST_F(Spelling, AHostMayCheckItself) {
    // Static, so that the service can reach it without a capture.
    static std::vector<std::string> asked;
    const auto service = [](int16_t occasion, const QoSpellingRequest* request) -> int16_t {
        if (!request) return kQoSpellsAsTyped;
        asked.emplace_back(request->text, size_t(request->size));
        // The paragraph starts at 4, and offsets in a call count from the start of the text: ab at
        // 4 to 6 is marked, and the c at 7 gives way to 8E, which is é in Mac Roman.
        QoSpellingCall call{.action = QoSpellingCall::kMarkGreen, .area = request->area, .start = request->start};
        call.end = call.start + 2;
        request->callBack(call);
        call = {.action = QoSpellingCall::kReplace, .area = request->area, .start = request->start + 3, .text = "\x8E"};
        call.end = call.start + 1;
        call.length = 1;
        request->callBack(call);
        call.area = -1;
        EXPECT_NE(request->callBack(call), 0);
        return 0;
    };
    host.GetServices().Offer(kQoGetSpellingService,
                             [&](QoCallExBlock& block) { *static_cast<QoSpellingService*>(block.pointer) = service; });
    const xVergoSpeller speller;
    // The speller keeps the service it got when it was made; one made after this finds none.
    host.GetServices().Offer(kQoGetSpellingService, [](QoCallExBlock&) {});
    EXPECT_TRUE(speller.ChecksAsTyped());
    InsertCharacters(document, u"one\rab cd\rthree");
    text.Select(6, 7);
    speller.CheckRange(area.GetRef(), kQoSpellTyping);
    EXPECT_EQ(asked, Marked{"ab cd\r"});
    EXPECT_EQ(GetText(), "one\rab éd\rthree");
    EXPECT_EQ(text.GetSelectionStart(), 6);
    text.Select(4, 6);
    EXPECT_EQ(text.GetCurrentProperty(PROP_SPELL_MARK), 2);
    EXPECT_FALSE(xVergoSpeller().IsAvailable());
}
