/*
 * Builds small Word files in memory, reads them with ReadWordFile and compares the text,
 * formatting and page settings of the resulting xVergoDocument with what is expected. A
 * WordFileMaker gathers text through Add, closes paragraphs with EndParagraph and turns all of it
 * into file bytes with Make, so styles, fonts, pieces and extra data have to be set before Make is
 * called. Formatting is given as hexadecimal changes, a code with its low byte first and then its
 * operand, while styles and fonts are referred to by number in the order they were added. The
 * later tests use a stored document, broken headers and random damage to check results, untouched
 * documents and consistency.
 */
#include "document/xVergoNativeFile.h"
#include "formats/FormatDocuments.h"
#include "formats/WordFileMaker.h"
#include "formats/word/xVergoWordFormat.h"
#include "text/xVergoObjects.h"
#include "text/xVergoTextPictures.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <random>

using namespace oldpack;
using namespace std::string_literals;

// ---- Text ----

TEST(WordReader, ReadsText) {
    // Vertical tabs and page breaks both become line ends, and control characters without a
    // meaning vanish. Of a field, the part between \x13 and \x14 is dropped and its result up to
    // \x15 stays, also when fields are nested. MACROBUTTON, GOTOBUTTON and EQ are the exceptions,
    // as what they show stands in the instruction itself. The last case has field marks that don't
    // pair up, and none of its letters may get lost.
    const struct {
        // What is stored is UTF-16 and what is expected is UTF-8. The literals are split after
        // some escapes because a hexadecimal escape would otherwise swallow a following letter
        // such as b or a digit.
        std::u16string_view stored;
        std::string_view text;
    } cases[] = {{u"a\tb\vc\fd", "a\tb\nc\nd"},
                 {u"a\x1E"
                  u"b\x1F"
                  u"c\u00A0Ж€",
                  "a\u2011b\u00ADc\u00A0Ж€"},
                 {u"a\x01\x02\x05z", "az"},
                 {u"\x13 AUTHOR \x14"
                  u"Ann\x15!",
                  "Ann!"},
                 {u"\x13 HYPERLINK \"http://a.b/\" \x14go \x13 REF x \x14there\x15\x15!", "go there!"},
                 {u"\x13 HYPERLINK \\l \"top\" \x14up\x15!", "up!"},
                 {u"\x13 IF \x13 PAGE \x14"
                  u"1\x15 = 1 \x14yes\x15!",
                  "yes!"},
                 {u"\x13 TC \"hidden\" \x15!", "!"},
                 {u"\x13 SET x 5\x14"
                  u"5\x15!",
                  "!"},
                 {u"\x13 MACROBUTTON x [Go] \\* MERGEFORMAT \x14 \x15!", "[Go]!"},
                 {u"\x13 GOTOBUTTON x \x13 PAGEREF x \x14"
                  u"2\x15\x15!",
                  "2!"},
                 {u"\x13 EQ \\o\\ad(\\s\\up 9(x),東) \x15!", "東!"},
                 {u"a\x15"
                  u"b\x14"
                  u"c\x13 AUTHOR \x14"
                  u"d",
                  "abcd"}};
    // A new document for each case keeps the text of one from hiding a mistake in the next.
    // CheckConsistency also catches damage in the engine that the plain text wouldn't show.
    for (const auto& [stored, text] : cases) {
        xVergoDocument document;
        EXPECT_EQ(ReadWordFile(document, MakeWordFile(stored).Make()), kDone);
        EXPECT_EQ(TextOf(document.GetEngine()), text);
        EXPECT_TRUE(document.GetEngine().CheckConsistency());
    }
}

// The fields have an empty result, so the text can come only from the form data that the \x01
// character points to. In the number of the choice the two lowest bits tell a list (2) from a box
// (1), and the five bits above them hold what was chosen.
TEST(WordReader, ShowsWhatWasChosenInForms) {
    // The header takes 0x44 = 68 bytes, which are the 8 given here and 60 zeros. The list holds
    // two entries of one character, a and b.
    const std::string start = Hex("FF00000044000000") + std::string(60, '\0') + Hex("FFFFFFFF"),
                      name = Hex("00000000010078000000"), texts(20, '\0'), list = Hex("FFFF020000000100610001006200");
    // 0x0006 >> 2 is 1, the second entry, b. 0x0066 gives 25, which stands for no choice, so the
    // standard value 1 decides and it is b again. 0x0016 gives 5, beyond the two entries, and
    // leaves the text empty. For the box, 0x0005 gives 1, ticked, and 0x0065 gives 25 and falls
    // back to the standard 0.
    const struct {
        std::u16string_view field;
        std::string choice, standard, text;
    } cases[] = {{u"FORMDROPDOWN", "0600", "0000", "b"},
                 {u"FORMDROPDOWN", "6600", "0100", "b"}, // nothing was
                 {u"FORMDROPDOWN", "1600", "0000", ""},
                 {u"FORMCHECKBOX", "0500", "0000", "☑"},
                 {u"FORMCHECKBOX", "6500", "0000", "☐"}};
    for (const auto& [field, choice, standard, text] : cases) {
        WordFileMaker file(WordFileMaker::kWord97);
        file.data = start + Hex(choice) + name + Hex(standard) + texts + list;
        file.Add(u'\x13' + std::u16string(field));
        // The last four bytes are the place in file.data where the form data begins. It is 0 here,
        // so nothing may be put in front of start.
        file.Add(u"\x01", Hex("550801060801036A00000000"));
        file.Add(u"\x14\x15");
        file.EndParagraph();
        xVergoDocument document;
        ASSERT_EQ(ReadWordFile(document, file.Make()), kDone);
        EXPECT_EQ(TextOf(document.GetEngine()), text);
    }
}

// The old result must be replaced by one character that is computed when it is shown, and its
// format has to be the nearest one to the picture in the instruction.
TEST(WordReader, ComputesFields) {
    const struct {
        std::u16string_view instruction;
        // The date format is in the low byte and the time format in the high byte, so 5 << 8 | 7
        // is a date with a time behind it and 2 << 8 is a time alone.
        uint16_t date;
    } dates[] = {{u" DATE ", 7},
                 {u" TIME ", 2 << 8},
                 {u" DATE \\@ \"d/M/yyyy\" ", 7},
                 {u" DATE \\@ \"d\\/MM\\/yy\" ", 4},
                 {u" DATE \\@ \"dddd, d MMMM yyyy\" ", 3},
                 {u" TIME \\@ \"HH:mm:ss\" ", 1 << 8},
                 {u" DATE \\@ \"d/M/yyyy h:mm AM/PM\" ", 5 << 8 | 7}};
    xVergoDocument document;
    // One character in place of the three of \"old\" shows that the field was recognized. The
    // assertions return from this lambda only, so the checks behind a failed read still run.
    // Nothing is selected in between: the format is asked for with the selection that reading
    // leaves.
    const auto read = [&](std::u16string_view instruction) {
        const std::u16string field = u'\x13' + std::u16string(instruction) + u"\x14old\x15";
        ASSERT_EQ(ReadWordFile(document, MakeWordFile(field).Make()), kDone);
        ASSERT_EQ(document.GetEngine().GetNbChars(), 1);
    };
    for (const auto& [instruction, expected] : dates) {
        read(instruction);
        uint16_t format = 0;
        EXPECT_TRUE(GetSelectedDateFormat(document.GetEngine(), format));
        EXPECT_EQ(format, expected) << VText(instruction).ToUTF8();
    }
    read(u" PAGE \\* roman ");
    uint32_t format = 0;
    EXPECT_TRUE(GetSelectedPageNumberFormat(document.GetEngine(), format));
    EXPECT_EQ(format, 3u);
}

// What is computed is one character, and what stays has those of its text.
TEST(WordReader, DatesThatAreLockedStay) {
    // The outer field in the last text has its own characters around the inner one, so the count
    // tells which of the two was kept as text.
    constexpr std::u16string_view date = u"\x13 DATE \x14old\x15", page = u"\x13 PAGE \x14old\x15",
                                  within = u"\x13 QUOTE \x14<\x13 TIME \x14old\x15>\x15";
    // The bytes belong to the field ends in the order they occur, the inner one first, and 0x10 in
    // them is the lock. With 9080 or 8090 the text stays \"<old>\", 5 characters, as a lock on the
    // outer field also holds what is within it. With 8080 the time is computed and 3 remain. A
    // page number is computed even when it is locked.
    const struct {
        std::u16string_view text;
        std::string_view ends; // locked or not
        int32_t characters;
    } cases[] = {{date, "90", 3},     {date, "80", 1},     {page, "90", 1},
                 {within, "9080", 5}, {within, "8090", 5}, {within, "8080", 3}};
    for (const auto& [text, ends, characters] : cases) {
        for (const auto version : {WordFileMaker::kWord6, WordFileMaker::kWord97}) {
            WordFileMaker file(version);
            file.Add(text);
            file.EndParagraph();
            file.fieldEnds = Hex(ends);
            xVergoDocument document;
            ASSERT_EQ(ReadWordFile(document, file.Make()), kDone);
            EXPECT_EQ(document.GetEngine().GetNbChars(), characters) << VText(text).ToUTF8() << ends;
            // The header is tried with the newer version only.
            if (version == WordFileMaker::kWord6) continue;
            // The same maker goes on, so the body stays in front and this second copy becomes the
            // header's text.
            file.Add(text);
            file.EndParagraph();
            file.EndParagraph();
            // The 2 are the paragraph ends added just above. For the plain date this is 12 + 2 =
            // 14 characters. The number must follow what is added, or the header would begin
            // within the body.
            file.headerSize = text.size() + 2;
            // The header's fields need ends of their own, in the same order as those of the body.
            file.fieldEnds += file.fieldEnds;
            ASSERT_EQ(ReadWordFile(document, file.Make()), kDone);
            EXPECT_EQ(document.GetText(kDefaultHeader).GetNbChars(), characters) << VText(text).ToUTF8() << ends;
        }
    }
}

// The mark covers the whole run, but only the control character has a special meaning and goes
// away. Letters, spaces and the ampersand under the same mark must stay.
TEST(WordReader, KeepsOrdinaryTextThatIsMarkedSpecial) {
    xVergoDocument document;
    ASSERT_EQ(ReadWordFile(document, MakeWordFile(u"\2"
                                                  u"a & b",
                                                  Hex("550801"))
                                         .Make()),
              kDone);
    EXPECT_EQ(TextOf(document.GetEngine()), "a & b");
}

// ---- Formatting ----

TEST(WordReader, FormatsCharacters) {
    // For switches, 81 turns around what holds so far and 80 leaves it: alone 81 gives bold, after
    // 01 it takes bold away. Sizes are in half points, so 0x0018 is 12, and 0xFFFF is held at 255.
    // Steps count from the standard 10 up to 11 or down to 9. Colours have red in the lowest byte.
    // A highlight covers a shade, which shows again once the highlight is taken off. Text without
    // a colour turns white on black, but a black that was chosen stays.
    const struct {
        std::string_view changes;
        int32_t id, value;
    } cases[] = {{"350801", PROP_BOLD, 1},
                 {"350881", PROP_BOLD, 1},
                 {"350801350881", PROP_BOLD, 0},
                 {"350801350880", PROP_BOLD, 1},
                 {"3B0801", PROP_CAPS, 1},
                 {"532A01", PROP_STRIKE, 1},
                 {"370801532A00", PROP_STRIKE, 1}, // once, not twice
                 {"3E2A0B", PROP_UNDERLINE, 1},
                 {"434A1800", PROP_SIZE, 12},
                 {"434AFFFF", PROP_SIZE, 255},
                 {"442A01", PROP_SIZE, 11},
                 {"442AFF", PROP_SIZE, 9},
                 {"422A06", PROP_TEXT_COLOR, 255},
                 {"70687B2D4300", PROP_TEXT_COLOR, 0x432D7B},
                 {"0C2A07", PROP_BACK_COLOR, 0x00E6FF},
                 {"0C2A00", PROP_BACK_COLOR, -1},
                 {"3C0801", PROP_TEXT_COLOR, 0xCCCCCC},
                 {"482A02", PROP_VERTICAL, 2},
                 {"482A03", PROP_VERTICAL, 2},
                 {"45480600", PROP_VERTICAL, 1},
                 {"4548FAFF", PROP_VERTICAL, 2},
                 {"0C2A07"
                  "6648C000",
                  PROP_BACK_COLOR, 0x00E6FF}, // shaded, too
                 {"0C2A07"
                  "6648C000"
                  "0C2A00",
                  PROP_BACK_COLOR, 0x0000FF},
                 {"66482000", PROP_TEXT_COLOR, 0xFFFFFF}, // on black
                 {"422A0166482000", PROP_TEXT_COLOR, 0},
                 {"422A08580801", PROP_TEXT_COLOR, 0x999999}, // white, embossed
                 {"422A0854080166482000", PROP_TEXT_COLOR, 0xFFFFFF}};
    for (const auto& [changes, id, value] : cases) {
        xVergoDocument document;
        ASSERT_EQ(ReadWordFile(document, MakeWordFile(u"x", Hex(changes)).Make()), kDone);
        EXPECT_EQ(PropertyAt(document.GetEngine(), 0, id), value) << changes;
    }
}

// The style has two sets of looks, 12 points for Latin text and 24 points bold for Hebrew and
// Arabic, and the reader must choose for each character. A space or digit has no direction of its
// own and follows the letter before it, or the paragraph if there is none.
TEST(WordReader, HebrewHasALookOfItsOwn) {
    const struct {
        std::u16string_view text;
        std::string_view changes, paragraph, looks;
    } cases[] = {{u"a\u05D0", "", "", "12 24b"},
                 {u"1a\u0627 1a", "5C0800", "", "12 12 24 24 24 12"},
                 {u"\u05D0 1", "350801614A1400", "", "10b 10b 10b"},
                 {u"\u05D0\x13 PAGE \x14"
                  u"1\x15\x13 HYPERLINK \"http://a.b/\" \x14\u05D0\x15",
                  "", "", "24b 24b 24b"},
                 {u"\u05D0", "", "412401", "24b"},
                 {u"1", "", "412401", "24b 24b"}}; // behind a mark
    for (const auto& [text, changes, paragraph, looks] : cases) {
        WordFileMaker file(WordFileMaker::kWord97);
        // 0x0018 and 0x0030 are 24 and 48 half points. This is the first style added, hence the 1
        // at the paragraph's end, as 0 is taken.
        file.AddStyle("Title", 0, {}, Hex("434A1800614A30005C0801"));
        file.Add(text, Hex(changes));
        file.EndParagraph(Hex(paragraph), 1);
        xVergoDocument document;
        ASSERT_EQ(ReadWordFile(document, file.Make()), kDone);
        EXPECT_EQ(LooksOf(document.GetEngine()), looks) << VText(text).ToUTF8() << changes;
    }
}

TEST(WordReader, FormatsParagraphs) {
    // Lengths are twentieths of a point: 0x02D0 is 720 and gives 36, 0xFE98 is -360 and gives -18.
    // Line spacing is in tenths of a line, kept from 10 to 100: 0x01E0 is 480 of 240 to a line, so
    // 20, while 0x0A78 would give 111 and 0x0078 only 5. From right to left the sides change
    // places, and for 5E84 the side depends on the alignment as well.
    const struct {
        std::string_view changes;
        int32_t id, value;
    } cases[] = {{"032403", PROP_ALIGNMENT, 3},
                 {"612402", PROP_ALIGNMENT, 2},
                 {"032402612400412401", PROP_ALIGNMENT, 2}, // from right to left
                 {"412401", PROP_ALIGNMENT, 2},
                 {"412401032400", PROP_ALIGNMENT, 0},
                 {"0F84D002", PROP_LEFT_INDENT, 36},
                 {"5E84D002", PROP_LEFT_INDENT, 36},
                 {"032402412401"
                  "0F84D002",
                  PROP_RIGHT_INDENT, 36}, // from right to left
                 {"032402412401"
                  "5E84D002",
                  PROP_LEFT_INDENT, 36},
                 {"032400412401"
                  "5E84D002",
                  PROP_RIGHT_INDENT, 36},
                 {"118498FE", PROP_FIRST_INDENT, -18},
                 {"1264E0010100", PROP_LINE_SPACING, 20},
                 {"1264E0010000", PROP_LINE_SPACING, 10},
                 {"1264780A0100", PROP_LINE_SPACING, 100},
                 {"126478000100", PROP_LINE_SPACING, 10},
                 {"14A4E600", PROP_LINE_SPACING, 20}, // space behind the paragraph
                 {"2D444000", PROP_PARA_BACK_COLOR, 0xFF9933},
                 {"2D440000", PROP_PARA_BACK_COLOR, -1},
                 {"2D440009", PROP_PARA_BACK_COLOR, 0xCCCCCC}, // a pattern, on white
                 {"1C468000", PROP_BORDER_TOP, 1},             // as Word 2 has them
                 {"1C468000", PROP_BORDER_STYLE, 1},
                 {"1B26401884D002", PROP_LEFT_INDENT, 36}, // a frame
                 {"1B26401884FCFF", PROP_ALIGNMENT, 1},
                 {"1B26401884F8FF", PROP_ALIGNMENT, 2},
                 {"1A84D0021884F8FF", PROP_ALIGNMENT, 0}, // wider than its text
                 {"246406010602", PROP_BORDER_TOP, 1},
                 {"246400000000", PROP_BORDER_TOP, 0},
                 {"246406010602", PROP_BORDER_COLOR, 0x0000FF},
                 {"246406030602", PROP_BORDER_STYLE, 6}};
    for (const auto& [changes, id, value] : cases) {
        xVergoDocument document;
        ASSERT_EQ(ReadWordFile(document, MakeWordFile(u"x", {}, Hex(changes)).Make()), kDone);
        EXPECT_EQ(PropertyAt(document.GetEngine(), 0, id), value) << changes;
    }
    xVergoDocument document;
    // Three tabs at 800, 2000 and 4000 twentieths, that is 40, 100 and 200 points. The second
    // change removes the tab near 0x031E = 798 within 20, which hits 800 though it isn't equal, so
    // a comparison for equality would leave three.
    const std::string tabs = Hex("0DC60B"
                                 "0003"
                                 "2003"
                                 "D007"
                                 "A00F"
                                 "00"
                                 "0A"
                                 "03");
    ASSERT_EQ(ReadWordFile(document, MakeWordFile(u"x", {},
                                                  tabs + Hex("15C608"
                                                             "01"
                                                             "1E03"
                                                             "1400"
                                                             "00"
                                                             "0000"))
                                         .Make()),
              kDone);
    // The tabs are asked of the selection, so the character has to be selected first.
    document.GetEngine().Select(0, 1);
    ASSERT_EQ(document.GetEngine().GetCurrentTabCount(), 2);
    EXPECT_EQ(document.GetEngine().GetCurrentTab(0), (xVergoTab{100, '.', xVergoTab::kRight}));
    EXPECT_EQ(document.GetEngine().GetCurrentTab(1), (xVergoTab{200, 0, xVergoTab::kDecimal}));
}

// The text has no colour of its own. It must become white on the dark shade of the second
// paragraph and go back to black in the third, so the choice may not carry over.
TEST(WordReader, ChoosesColoursThatCanBeRead) {
    WordFileMaker file(WordFileMaker::kWord97);
    for (const std::string_view shade : {"", "2D442001", ""}) { // dark blue
        file.Add(u"x");
        file.EndParagraph(Hex(shade));
    }
    xVergoDocument document;
    ASSERT_EQ(ReadWordFile(document, file.Make()), kDone);
    // Each x is followed by its paragraph end, which puts the three letters at 0, 2 and 4.
    EXPECT_EQ(PropertyAt(document.GetEngine(), 2, PROP_TEXT_COLOR), 0xFFFFFF);
    EXPECT_EQ(PropertyAt(document.GetEngine(), 4, PROP_TEXT_COLOR), 0);
}

// The style asks for 0xE6 = 230 twentieths behind the paragraph, which becomes a spacing of 20,
// and for none between neighbours of the same style. The first item has such a neighbour and stays
// at 10. The second is followed by another style and keeps its space.
TEST(WordReader, PutsNoSpaceBetweenItemsThatWantNone) {
    WordFileMaker file(WordFileMaker::kWord97);
    file.AddStyle("Item", 0,
                  Hex("14A4E600"
                      "6D2401"),
                  {});
    for (const uint16_t style : {1, 1, 0}) {
        file.Add(u"x");
        file.EndParagraph({}, style);
    }
    xVergoDocument document;
    ASSERT_EQ(ReadWordFile(document, file.Make()), kDone);
    EXPECT_EQ(PropertyAt(document.GetEngine(), 0, PROP_LINE_SPACING), 10);
    EXPECT_EQ(PropertyAt(document.GetEngine(), 2, PROP_LINE_SPACING), 20);
}

// Font numbers are those of the document's own list, so the tests compare names.
static std::string FontAt(xVergoDocument& ioDocument, int32_t inCharacter) {
    VText font;
    ioDocument.GetFonts().GetFontName(PropertyAt(ioDocument.GetEngine(), inCharacter, PROP_FONT), font);
    return font.ToUTF8();
}

TEST(WordReader, SymbolsAreCharactersOfAnyFont) {
    WordFileMaker file(WordFileMaker::kWord97);
    file.AddFont("Symbol", 2);
    file.AddFont("Webdings", 2);
    // The name is followed by a zero and a second name. The s suffix keeps both, since a plain
    // literal would end at the zero.
    file.AddFont("Monotype Sorts\0Arial"s, 2);
    // The symbol's own change names font 1 and the character 0xF053, which replaces the bracket
    // and takes precedence over font 0 beside it.
    file.Add(u"(", Hex("096A010053F0"
                       "4F4A0000"
                       "514A0000"));
    // 173 is 0xAD, the upward arrow in Symbol. The x behind the field must keep the ordinary font.
    file.Add(u"\x13 SYMBOL 173 \\f \"Symbol\" \\s 10 \x15x");
    file.Add(u"\xF0B4\xF0F0", Hex("4F4A0100"
                                  "514A0100"));
    file.Add(u"\xF063", Hex("4F4A0200"
                            "514A0200"));
    file.Add(u"\xF06D", Hex("4F4A0100"
                            "514A0100"));
    file.Add(u"3", Hex("4F4A0300"));
    file.EndParagraph();
    xVergoDocument document;
    ASSERT_EQ(ReadWordFile(document, file.Make()), kDone);
    EXPECT_EQ(TextOf(document.GetEngine()), "Σ↑x×\uF0F0cµ✓");
    for (int32_t i = 0; i < 4; i++) EXPECT_EQ(FontAt(document, i), "Times New Roman") << i; // or they were read twice
    EXPECT_EQ(FontAt(document, 4), "Symbol");
    EXPECT_EQ(FontAt(document, 5), "Webdings");
    EXPECT_EQ(FontAt(document, 6), "Times New Roman");
}

// The styles get the numbers 1 to 5 in this order. Second inherits bold and centring from First
// and adds italic.
TEST(WordReader, StylesBuildOnOthers) {
    WordFileMaker file(WordFileMaker::kWord97);
    file.AddStyle("First", 0, Hex("032401"), Hex("350801"));
    file.AddStyle("Second", 1, {}, Hex("360801"));
    // Circle is style 3 and builds on 4, while Other is style 4 and builds on 3. Reading has to
    // end in spite of that, and Circle still has to give its own italic.
    file.AddStyle("Circle", 4, {}, Hex("360801"));
    file.AddStyle("Other", 3, {}, Hex("350801"));
    // 0xFFF means that there is no style below, and the 2 makes this a style for characters only.
    file.AddStyle("Loud", 0xFFF, {}, Hex("422A06"), 2);
    file.Add(u"x");
    file.Add(u"y", Hex("304A0500"));
    file.EndParagraph({}, 2);
    file.Add(u"z");
    file.EndParagraph({}, 3);
    xVergoDocument document;
    ASSERT_EQ(ReadWordFile(document, file.Make()), kDone);
    xVergoEngine& engine = document.GetEngine();
    for (const int32_t id : {PROP_BOLD, PROP_ITALIC, PROP_ALIGNMENT}) EXPECT_EQ(PropertyAt(engine, 0, id), 1) << id;
    // The document's sheets are numbered one above Word's styles: 2 becomes 3 and 5 becomes 6.
    EXPECT_EQ(PropertyAt(engine, 0, PROP_STYLE_SHEET), 3);
    EXPECT_EQ(PropertyAt(engine, 1, PROP_STYLE_SHEET), 6);
    EXPECT_EQ(PropertyAt(engine, 1, PROP_TEXT_COLOR), 0x0000FF);
    // The character style adds its colour on top of the paragraph's style and doesn't take away
    // its bold.
    EXPECT_EQ(PropertyAt(engine, 1, PROP_BOLD), 1);
    EXPECT_EQ(PropertyAt(engine, 3, PROP_ITALIC), 1);

    xVergoStyleSheet loud;
    // The sheet itself may hold only what the style states. If it also gave bold, applying it
    // elsewhere would change more than the colour.
    ASSERT_TRUE(document.GetStyleSheets().LoadNamedResource(VStr<63>("Loud"), loud));
    EXPECT_FALSE(loud.isParagraph);
    EXPECT_TRUE(loud.Gives(PROP_TEXT_COLOR));
    EXPECT_FALSE(loud.Gives(PROP_BOLD));
}

// A row of two cells, the first of them with two lines and a border at its left.
TEST(WordReader, MakesParagraphsOfRows) {
    const std::string inTable = Hex("162401");
    // The size 0x30 = 48 is one more than what follows: 1 for the count, 6 for three edges and 2 ×
    // 20 for the cells. The edges lie at 0, 100 and 200 points. The left border is at the ninth
    // byte of the first cell, behind four bytes of flags and four for the top, and 12 + 28 zeros
    // make up the 40.
    const std::string cells = Hex("08D63000"
                                  "02"
                                  "0000D007A00F") +
                              Hex("00000000"
                                  "00000000"
                                  "06010100") +
                              std::string(28, '\0');
    WordFileMaker file(WordFileMaker::kWord97);
    file.Add(u"one");
    // This ends a paragraph within the cell. The cell itself is ended by the character 7 in the
    // loop below.
    file.EndParagraph(inTable);
    for (const char16_t* text : {u"two", u"b"}) {
        file.Add(text);
        file.EndParagraph(inTable, 0, 7);
    }
    file.EndParagraph(inTable +
                          Hex("172401"
                              "00540100"
                              "0794B004") +
                          cells,
                      0, 7);
    file.EndParagraph();
    xVergoDocument document;
    ASSERT_EQ(ReadWordFile(document, file.Make()), kDone);
    xVergoEngine& engine = document.GetEngine();
    EXPECT_EQ(TextOf(engine), "\tone\t\n\ttwo\tb\n");
    EXPECT_EQ(std::pair(PropertyAt(engine, 1, PROP_BORDER_LEFT), PropertyAt(engine, 1, PROP_BORDER_TOP)),
              std::pair(1, 0));
    // The row is 200 points wide and centred, so half of what the page leaves over is its indent.
    EXPECT_EQ(PropertyAt(engine, 1, PROP_LEFT_INDENT), (document.GetParams().GetTextWidth(false) - 200) / 2 - 1);
    EXPECT_EQ(PropertyAt(engine, 1, PROP_LINE_SPACING), 10); // the row's height goes to its last line
    // The height of 0x04B0 = 1200 twentieths is 60 points. The first line keeps its 10 and the
    // rest is added to the second, where character 7 is the t of \"two\".
    EXPECT_GT(PropertyAt(engine, 7, PROP_LINE_SPACING), 30);
}

// Each text stands in a cell, the others of the row have one letter.
TEST(WordReader, KeepsCellsApart) {
    constexpr char16_t cellEnd = 7;
    const std::string inTable = Hex("162401"), rowEnd = inTable + Hex("172401");
    std::string row = Hex("08D60A00"
                          "03"
                          "0000D007A00F7017");
    const std::string underlined = Hex("3E2A01");
    // A tab within a cell becomes a space, because tabs separate the cells. For \"one\" without a
    // row end, the fourth cell mark counts as one more, empty cell.
    const struct {
        std::u16string_view text;
        std::string end;
        std::string_view expected;
    } cases[] = {{u"one\vtwo", rowEnd + row, "\ta\tone\t\n\t\ttwo\tb\n"},
                 {u"one\v", rowEnd + row, "\ta\tone\tb\n\t\t\t\n"}, // beside which b goes on
                 {u"one\vtwo\v", rowEnd + row, "\ta\tone\t\n\t\ttwo\t\n\t\t\tb\n"},
                 {u"words that need more room\v", rowEnd + row, "\ta\twords that need more room\t\n\t\t\tb\n"},
                 {u"one\ttwo", rowEnd + row, "\ta\tone two\tb\n"},
                 {u"one", rowEnd + Hex("466600000000"), "\ta\tone\tb\n"}, // a long row stands elsewhere
                 {u"one", inTable, "\ta\tone\tb\t\t\n"}};                 // without its end
    for (const auto& [text, end, expected] : cases) {
        WordFileMaker file(WordFileMaker::kWord97);
        // The changes of a long row are stored with their length in two bytes, low byte first,
        // here 12 and 0. The zeros in 466600000000 point to this place.
        file.data = char(row.size()) + std::string(1, '\0') + row;
        for (const std::u16string_view cell : {std::u16string_view(u"a"), text, std::u16string_view(u"b")}) {
            file.Add(cell, underlined);
            file.EndParagraph(inTable, 0, cellEnd);
        }
        file.EndParagraph(end, 0, cellEnd);
        file.EndParagraph();
        xVergoDocument document;
        ASSERT_EQ(ReadWordFile(document, file.Make()), kDone);
        EXPECT_EQ(TextOf(document.GetEngine()), expected);
        EXPECT_EQ(PropertyAt(document.GetEngine(), 1, PROP_UNDERLINE), 1);
        // Character 1 is the letter a and 2 the tab behind it. The tabs are put in by the reader
        // and mustn't be underlined with the cells' text.
        EXPECT_EQ(PropertyAt(document.GetEngine(), 2, PROP_UNDERLINE), 0);
    }
}

// In a row from right to left the first cell is the rightmost. As its letter is Latin and would
// make the line run from left to right, a mark of direction has to come first.
TEST(WordReader, CountsCellsFromWhereTheirRowBegins) {
    const std::string inTable = Hex("162401");
    WordFileMaker file(WordFileMaker::kWord97);
    for (const char16_t* cell : {u"a", u"\u05D0"}) {
        file.Add(cell);
        file.EndParagraph(inTable, 0, 7);
    }
    file.EndParagraph(inTable + Hex("172401"
                                    "0B560100"
                                    "08D60800"
                                    "02"
                                    "0000D007A00F"),
                      0, 7);
    file.EndParagraph();
    xVergoDocument document;
    ASSERT_EQ(ReadWordFile(document, file.Make()), kDone);
    EXPECT_EQ(TextOf(document.GetEngine()), "\u200F\ta\tא\n"); // read from the right
    EXPECT_EQ(PropertyAt(document.GetEngine(), 1, PROP_ALIGNMENT), 2);
}

// A right-aligned heading over two cells, behind another, all with a shade.
TEST(WordReader, AlignsOverMergedCells) {
    const std::string inTable = Hex("162401"), right = Hex("032402");
    WordFileMaker file(WordFileMaker::kWord97);
    for (const std::string& changes : {inTable, inTable + right, inTable}) file.EndParagraph(changes, 0, 7);
    file.EndParagraph(inTable + Hex("172401"
                                    "08D60A00"
                                    "03"
                                    "0000D007A00F7017"
                                    "24560103"
                                    "27760003"
                                    "4000"),
                      0, 7);
    file.EndParagraph();
    xVergoDocument document;
    ASSERT_EQ(ReadWordFile(document, file.Make()), kDone);
    xVergoEngine& engine = document.GetEngine();
    EXPECT_EQ(TextOf(engine), "\t\t\n");
    engine.Select(0, 1);
    ASSERT_EQ(engine.GetCurrentTabCount(), 3);
    // The last edge is 0x1770 = 6000 twentieths, 300 points, and the tab stands 2 points inside
    // it. An edge at 200 would mean that the joined cell was ignored.
    EXPECT_EQ(engine.GetCurrentTab(1), (xVergoTab{298, 0, xVergoTab::kRight}));
}

// Fractions of a point are cut off: 0x41C6 = 16838 twentieths is 841.9 and gives 841. The bottom
// margin is stored as -212, and its size without the sign gives 10. The right margin isn't stated
// and gets 90. The header would begin at 30, below the top margin of 26, so it is moved up.
TEST(WordReader, SetsThePage) {
    WordFileMaker file = MakeWordFile(u"x");
    file.sectionChanges = Hex("1FB0822E"
                              "20B0C641"
                              "21B0E803"
                              "23900802"
                              "24902CFF"
                              "17B05802"
                              "0B500100"
                              "0A3001");
    xVergoDocument document;
    ASSERT_EQ(ReadWordFile(document, file.Make()), kDone);
    const xVergoDocParams& p = document.GetParams();
    EXPECT_EQ(p.paperRect, (VRect{0, 0, 595, 841}));
    EXPECT_EQ(std::tuple(p.leftMargin, p.rightMargin, p.topMargin, p.bottomMargin), std::tuple(50, 90, 26, 10));
    EXPECT_EQ(std::tuple(p.headerTopMargin, p.footerBottomMargin), std::tuple(12, 0)); // with room to write in
    EXPECT_EQ(std::tuple(p.columnCount, p.firstPageSpecial), std::tuple(2, true));
}

// ---- Versions and programs ----

TEST(WordReader, ReadsOlderDocuments) {
    WordFileMaker file(WordFileMaker::kWord6);
    file.AddFont("Times New Roman CYR", 204);
    file.AddStyle("Quote", 0, Hex("11D002"), Hex("5601"));
    file.Add(u"caf\u00E9 ");
    file.Add(u"bold", Hex("6330005501")); // large, too
    file.EndParagraph(Hex("0501"));
    // The bytes are the same as those of Latin letters such as Ï and ð. Only font 1 with the set
    // 204 makes them Cyrillic.
    file.Add(u"\u00CF\u00F0\u00E8\u00E2\u00E5\u00F2", Hex("5D0100")); // in the font's character set
    file.Add(u"\u008E", Hex("49010001"));                             // from a Macintosh
    file.EndParagraph({}, 1);
    xVergoDocument document;
    ASSERT_EQ(ReadWordFile(document, file.Make()), kDone);
    EXPECT_EQ(TextOf(document.GetEngine()), "café bold\nПриветé");
    EXPECT_EQ(PropertyAt(document.GetEngine(), 6, PROP_BOLD), 1);
    // The size is 0x30 = 48 half points. Character 6 is the o of \"bold\", and 11 is the second
    // letter of the next paragraph.
    EXPECT_EQ(PropertyAt(document.GetEngine(), 6, PROP_SIZE), 24);
    EXPECT_EQ(PropertyAt(document.GetEngine(), 6, PROP_ALIGNMENT), 1);
    EXPECT_EQ(PropertyAt(document.GetEngine(), 11, PROP_ITALIC), 1);
    EXPECT_EQ(PropertyAt(document.GetEngine(), 11, PROP_LEFT_INDENT), 36);
}

// The record has a fixed layout of 20 bytes for the settings and 32 for the text, 52 = 0x34 in
// all. resize fills what is missing with zeros, and would cut off anything longer.
static std::string MakeOldNumbering(std::string_view inStart, std::string_view inText) { // of 52 bytes
    std::string data = Hex(inStart);
    data.resize(20);
    data += inText;
    data.resize(52);
    return Hex("0C34") + data;
}

// Numbers aren't stored as text but made by the reader. The second and third bytes tell how many
// characters stand before and behind the number, so \"()\" with 1 and 1 and a start of 3 gives (3)
// and then (4).
TEST(WordReader, NumbersOlderLists) {
    WordFileMaker file(WordFileMaker::kWord6);
    file.AddFont("Wingdings", 2);
    file.AddStyle("Signs", 0, {}, Hex("5D0100"));
    for (const std::string_view item : {"one", "two"}) {
        // The items' text has an ordinary font while their style has Wingdings. The numbers must
        // still come out as digits and brackets.
        file.Add(std::u16string(item.begin(), item.end()), Hex("5D0000"));
        file.EndParagraph(Hex("0D0A") + MakeOldNumbering("00010100000000000000"
                                                         "0300",
                                                         "()"),
                          1);
    }
    file.AddFont("Symbol", 2);
    file.Add(u"dot");
    // Font 2 is Symbol, added just above, and it turns the asterisk into the sign ∗. Adding it
    // later in the list would change the number that the record refers to.
    file.EndParagraph(Hex("0D0B") + MakeOldNumbering("0001000000000200", "*"));
    xVergoDocument document;
    ASSERT_EQ(ReadWordFile(document, file.Make()), kDone);
    EXPECT_EQ(TextOf(document.GetEngine()), "(3)\tone\n(4)\ttwo\n∗\tdot");
}

// The levels count separately, and a deeper one starts anew after a higher one. A level that was
// skipped counts as 1, so 03 after two of 01 gives 2.1.1.
TEST(WordReader, NumbersLevelsOfOlderLists) {
    constexpr uint16_t heading = 1, heading2 = 2;
    struct Item {
        std::string_view level; // empty: plain text
        uint16_t style = 0;
    };
    // Plain text ends an ordinary list, so the next item is 1 again. Headings go on across it, and
    // 0A, a simple list, has a count of its own that neither disturbs the headings nor goes on
    // behind them.
    const struct {
        std::vector<Item> items;
        std::string_view text;
    } cases[] = {
        {{{"01"}, {"02"}, {"02"}, {"01"}, {"02"}}, "1.\tx\n1.1.\tx\n1.2.\tx\n2.\tx\n2.1.\tx"},
        {{{"01"}, {"01"}, {""}, {"01"}}, "1.\tx\n2.\tx\nx\n1.\tx"},
        {{{"01"}, {"01"}, {"03"}, {"02"}}, "1.\tx\n2.\tx\n2.1.1.\tx\n2.1.\tx"},
        {{{"01", heading}, {""}, {"02", heading2}, {"0A"}, {"01", heading}, {"0A"}},
         "1.\tx\nx\n1.1.\tx\n1.\tx\n2.\tx\n1.\tx"},
    };
    for (const auto& [items, text] : cases) {
        WordFileMaker file(WordFileMaker::kWord6);
        for (const char* name : {"heading 1", "heading 2"}) file.AddStyle(name, 0, {}, {});
        for (const auto& [level, style] : items) {
            file.Add(u"x");
            const std::string numbering = MakeOldNumbering("000001040000000000000100", ".");
            // Without a level the paragraph gets no change at all, which is what makes it plain
            // text.
            file.EndParagraph(level.empty() ? "" : Hex("0D" + std::string(level)) + numbering, style);
        }
        xVergoDocument document;
        ASSERT_EQ(ReadWordFile(document, file.Make()), kDone);
        EXPECT_EQ(TextOf(document.GetEngine()), text);
    }
}

// Their text lies in pieces that are read in another order, some with changes of their own.
TEST(WordReader, ReadsFastSaves) {
    for (const auto version : {WordFileMaker::kWord6, WordFileMaker::kWord97}) {
        WordFileMaker file(version);
        file.Add(u"world");
        file.EndParagraph();
        file.Add(u"Hello, ");
        file.EndParagraph();
        // A piece can carry a single change in 16 bits: the code shifted by one with its value in
        // the high byte, 0x1AA here. If the lowest bit is set, the rest is an index into
        // listedChanges instead, and 1 gives index 0.
        constexpr uint16_t bold = 0x55 << 1 | 1 << 8, firstListed = 1;
        // \"world\" and its end are stored at 0 to 6 and \"Hello, \" at 6 to 13. The third piece
        // uses 6 to 11 again without bold, so a change belongs to the piece and not to the stored
        // text. The last piece is only the paragraph end at 13.
        file.pieces = {{6, 13, bold}, {0, 6, firstListed}, {6, 11}, {13, 14}};
        file.listedChanges = {Hex(version == WordFileMaker::kWord6 ? "5601" : "360801")};
        file.flags = 4;
        xVergoDocument document;
        ASSERT_EQ(ReadWordFile(document, file.Make()), kDone);
        xVergoEngine& engine = document.GetEngine();
        EXPECT_EQ(TextOf(engine), "Hello, world\nHello");
        // Character 0 is in the first piece, 8 in \"world\" from the second and 14 in the repeated
        // \"Hello\".
        EXPECT_EQ(std::pair(PropertyAt(engine, 0, PROP_BOLD), PropertyAt(engine, 0, PROP_ITALIC)), std::pair(1, 0));
        EXPECT_EQ(std::pair(PropertyAt(engine, 8, PROP_BOLD), PropertyAt(engine, 8, PROP_ITALIC)), std::pair(0, 1));
        EXPECT_EQ(PropertyAt(engine, 14, PROP_BOLD), 0);
    }
}

// Lists, a table within a table, a deleted word, pictures in the text and beside it, a link and a header.
static std::string ReadFixture() {
    std::ifstream file(std::filesystem::path(__FILE__).parent_path() / "others.doc", std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

TEST(WordReader, ReadsWhatOthersWrite) {
    xVergoDocument document;
    std::string warnings;
    ASSERT_EQ(ReadWordFile(document, ReadFixture(), &warnings), kDone);
    EXPECT_EQ(warnings, "");
    xVergoEngine& engine = document.GetEngine();
    EXPECT_EQ(TextOf(engine),
              "1.one\n2.two\n2.a)inner\n3.three\n•dot\n\ta\t\t\n\tin1\t\tin2\n\tb\t\tc\n\t\t\td\nBeside, link");
    EXPECT_EQ(TextOf(document.GetText(kDefaultHeader)).substr(0, 5), "Page ");
    EXPECT_EQ(document.GetInfos().title.ToUTF8(), "Übersicht");
    std::vector<std::pair<int32_t, int32_t>> sizes;
    // Pictures are characters of the text and are asked for through the selection, so the loop
    // selects one character at a time. The sizes come in the order of the text.
    for (int32_t i = 0; i < engine.GetNbChars(); i++) {
        engine.Select(i, i + 1);
        if (const auto picture = GetSelectedTextPictureInfo(engine))
            sizes.emplace_back(picture->width, picture->height);
    }
    EXPECT_EQ(sizes, (std::vector<std::pair<int32_t, int32_t>>{{85, 57}, {56, 28}}));
}

// Names of streams are compared without regard to case. The name is stored with two bytes to a
// letter, and the replacement has the same length so that nothing behind it moves.
TEST(WordReader, FindsStreamsInCapitals) {
    std::string data = MakeWordFile(u"text").Make();
    const std::string name = "W\0o\0r\0d\0"s;
    data.replace(data.find(name), name.size(), "W\0O\0R\0D\0"s);
    xVergoDocument document;
    EXPECT_EQ(ReadWordFile(document, data), kDone);
}

// ---- What can't be read ----

TEST(WordReader, LeavesTheDocumentToOtherReaders) {
    WordFileMaker secret = MakeWordFile(u"x");
    // The flag marks an encrypted file. It is recognized as Word's but can't be read, which has a
    // result other than that for files of another kind.
    secret.flags = 0x100;
    std::string notWord = MakeWordFile(u"x").Make();
    notWord[notWord.find("\xEC\xA5")] = 0;
    const std::pair<std::string, int32_t> cases[] = {{secret.Make(), kFromWord},
                                                     {notWord, kWrongKind},
                                                     {"{\\rtf1 x}", kWrongKind},
                                                     {"", kWrongKind},
                                                     {ReadFixture().substr(0, 600), kNotOpened}};
    xVergoDocument document;
    document.GetEngine().Insert(u"kept");
    for (const auto& [data, result] : cases) {
        EXPECT_EQ(ReadWordFile(document, data), result);
        EXPECT_EQ(TextOf(document.GetEngine()), "kept");
    }
}

// Text at the stream's first byte, for which nothing says how it looks.
TEST(WordReader, ReadsTextWithoutLooks) {
    WordFileMaker file = MakeWordFile(u"x");
    constexpr uint32_t beforeText = 0x300, length = 8;
    // A piece's place is counted from where the text begins, 0x300 into the stream. The unsigned
    // differences wrap around, and adding 0x300 again gives 0 and 8, the very first bytes of the
    // stream.
    file.pieces = {{0 - beforeText, length - beforeText}};
    std::string data = file.Make();
    // The header has pairs of a place and a size, 4 bytes each, so 8 for each pair before and 4
    // more lead to the size. Setting it to zero leaves no information on characters.
    constexpr size_t sizeOfCharacterPages = kWordPlaces + kWordCharacterPages * 8 + 4;
    data.replace(data.find("\xEC\xA5") + sizeOfCharacterPages, 4, 4, '\0');
    xVergoDocument document;
    EXPECT_EQ(ReadWordFile(document, data), kDone);
}

// Whatever the bytes are, the reader may refuse them but mustn't crash or leave a broken document.
TEST(WordReader, WithstandsDamage) {
    const std::string whole[] = {ReadFixture(), MakeWordFile(u"some text", Hex("350801"), Hex("032401")).Make()};
    // Stored with the low byte first, these are the largest unsigned number, the largest signed
    // one, zero and 0x80000001, where sizes and places tend to overflow.
    constexpr std::string_view numbers[] = {"FFFFFFFF", "FFFFFF7F", "00000000", "01000080"};
    // The fixed start gives the same damage in each run, so the i in a failure leads back to it.
    // One more or one fewer call of random changes all rounds that follow.
    std::mt19937 random(1);
    for (int32_t i = 0; i < 400; i++) {
        std::string data = whole[i % 2];
        for (uint32_t changes = 1 + random() % 10; changes > 0; changes--) {
            // The last four bytes are left out so that a whole number fits at the place.
            const size_t place = random() % (data.size() - 4);
            if (random() % 2)
                data[place] = char(random());
            else
                data.replace(place, 4, Hex(numbers[random() % 4]));
        }
        // Multiples of ten are even, so it is the stored document that gets cut, in 40 of the 400
        // rounds.
        if (i % 10 == 0) data.resize(random() % data.size());
        xVergoDocument document, stored;
        // The result doesn't matter here, as a damaged file may be read or refused. What counts is
        // the document afterwards.
        ReadWordFile(document, data);
        ASSERT_TRUE(document.GetEngine().CheckConsistency()) << i;
        // Values that slipped through reading may show only when they are written, so the document
        // is saved in its own format and read back.
        const std::string native = Save(
            [&](VStream& stream) -> int32_t { return WriteNativeDocument(document, stream) ? kDone : kNotWritten; });
        VPtrStream stream(native.data(), uint32_t(native.size()));
        stream.DoOpenReading();
        ASSERT_EQ(ReadNativeDocument(stored, stream), kDone) << i;
    }
}
