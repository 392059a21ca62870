/*
 * Drives a TextField without a window: keys, clicks, drags and composed text go in, and the text,
 * selection, scroll position or pixels that come out are compared. UseField turns a short string
 * into key presses for the table of cases and for some later tests; the others call the field
 * directly. The fixture puts a new clipboard in place for each test, since all fields share the
 * current one. Offsets count UTF-16 units, and the end of a range is not part of it.
 */
#include "Platform/desktop/TextField.h"

#include "Platform/desktop/Clipboard.h"
#include "Platform/text/Unicode.h"

#include <cairo.h>
#include <gtest/gtest.h>
#include <unicode/utf16.h>

#include <vector>

namespace platform {

// Keys by letters: < > are the arrows, { } those arrows by words, with shift in front as "+"; b and d erase, u and r
// undo and redo, x c v are the clipboard's, a selects all. Other text stands between quotes.
static void UseField(TextField& ioField, std::u16string_view inKeys) {
    // Set by "+" and used up by the very next key: in "+<<" only the first arrow selects.
    bool selects = false;
    for (size_t i = 0; i < inKeys.size(); i++) {
        const bool shift = std::exchange(selects, inKeys[i] == u'+');
        switch (inKeys[i]) {
        case u'<': ioField.Press(TextKey::kLeft, shift); break;
        case u'>': ioField.Press(TextKey::kRight, shift); break;
        case u'{': ioField.Press(TextKey::kLeft, shift, true); break;
        case u'}': ioField.Press(TextKey::kRight, shift, true); break;
        case u'^': ioField.Press(TextKey::kUp, shift); break;
        case u'_': ioField.Press(TextKey::kDown, shift); break;
        case u'b': ioField.Press(TextKey::kBackspace); break;
        case u'd': ioField.Press(TextKey::kDelete); break;
        case u'B': ioField.Press(TextKey::kBackspace, false, true); break;
        case u'u': ioField.Undo(); break;
        case u'r': ioField.Redo(); break;
        case u'x': ioField.Cut(); break;
        case u'c': ioField.Copy(); break;
        case u'v': ioField.Paste(); break;
        case u'a': ioField.SelectAll(); break;
        case u'\'':
            // One unit is typed at a time, so an emoji arrives as two halves that the field has to
            // join. Only the closing quote ends this loop, so the keys must have one.
            for (i++; inKeys[i] != u'\''; i++) ioField.Type(inKeys.substr(i, 1));
            break;
        default: break;
        }
    }
}

struct EditingCase {
    const char* name;
    std::u16string_view keys, text;
    TextRange selection;
    TextFieldOptions options{};
};

class TextFieldTest : public testing::TestWithParam<EditingCase> {
protected:
    TextFieldTest() { Clipboard::SetCurrent(std::make_unique<ScriptedClipboard>()); }
};

TEST_P(TextFieldTest, Edits) {
    const EditingCase& wanted = GetParam();
    TextField field(wanted.options);
    field.SetSize(400, 60);
    UseField(field, wanted.keys);
    EXPECT_EQ(ToUTF8(field.GetText()), ToUTF8(wanted.text));
    EXPECT_EQ(field.GetSelection().begin, wanted.selection.begin);
    EXPECT_EQ(field.GetSelection().end, wanted.selection.end);
}

constexpr TextFieldOptions kLines{.multiLine = true}, kSecret{.password = true};
// In CutAndPaste two shifted arrows take "bc" (1 to 3), cutting leaves "ad", and pasting at 0
// gives "bcad" with the caret at 2. The arrows in 'one'<>'two' only end the first stretch of
// typing, so one undo takes "two" alone. LinesUpAndDown starts behind "678", passes the end of the
// shorter "45" and still arrives behind "123", since the column is kept on the way.
static const EditingCase kEditing[] = {
    {"Typing", u"'abd'<'c'", u"abcd", {3, 3}},
    {"SelectionIsReplaced", u"'abcd'<+<+<'x'", u"axd", {2, 2}},
    {"ArrowLeavesSelectionAtItsSide", u"'abcd'<+<+<<", u"abcd", {1, 1}},
    {"Words", u"'one two, three'{+{", u"one two, three", {4, 9}},
    {"ErasesWord", u"'one two'B", u"one ", {4, 4}},
    {"ErasesWholeCharacters", u"'a\U0001F600'b", u"a", {1, 1}},
    {"ErasesVowelsOneByOne", u"'ที่'b", u"ที", {2, 2}},
    {"TypingIsOneStepOfUndo", u"'one'<>'two'u", u"one", {3, 3}},
    {"RedoesWhatWasUndone", u"'one'<>'two'uur", u"one", {3, 3}},
    {"ErasedSelectionComesBackSelected", u"'abcd'ab", u"", {0, 0}},
    {"UndoSelects", u"'abcd'abu", u"abcd", {0, 4}},
    {"CutAndPaste", u"'abcd'<+<+<x<v", u"bcad", {2, 2}},
    {"SecretsStay", u"'abcd'axc>v", u"abcd", {4, 4}, kSecret},
    {"LinesUpAndDown", u"'123\r45\r678'^^'x'_'y'", u"123x\r45y\r678", {8, 8}, kLines},
    {"OneLineTakesTheFirst", u"'ab'v", u"ab", {2, 2}},
};
INSTANTIATE_TEST_SUITE_P(, TextFieldTest, testing::ValuesIn(kEditing),
                         [](const auto& info) { return std::string(info.param.name); });

TEST_F(TextFieldTest, PastesUpToTheFirstLineBreak) {
    // Pasting joins e and its accent to the single U+00E9 and turns \n into the \r that parts
    // lines in a field; a field of one line stops before the break.
    for (const auto& [type, data] : FlavoursOfText(u"e\u0301b\ncd")) Clipboard::Current().Put(type, data);
    TextField line, lines(kLines);
    line.Paste(), lines.Paste();
    EXPECT_EQ(line.GetText(), u"\u00E9b");
    EXPECT_EQ(lines.GetText(), u"\u00E9b\rcd");
}

TEST_F(TextFieldTest, ClicksSelectWhatTheyHit) {
    TextField field;
    field.SetSize(400, 20);
    field.SetText(u"one second three");
    const auto hit = [&](int32_t offset) { return Point{field.PointAt(offset).x - 1, 10}; }; // the character before it
    // The words are 0 to 3, 4 to 10 and 11 to 16. After two clicks a drag goes on by whole words,
    // and the word first hit stays selected whichever way the drag goes.
    field.Click(hit(10), 2, false);
    EXPECT_EQ(field.GetSelection(), (TextRange{4, 10}));
    field.DragTo(hit(2));
    EXPECT_EQ(field.GetSelection(), (TextRange{0, 10}));
    field.DragTo(hit(13));
    EXPECT_EQ(field.GetSelection(), (TextRange{4, 16}));
    // The last argument extends the selection: its fixed end is 4, where the double-clicked word
    // began, so a click at 2 gives 2 to 4.
    field.Click(hit(2), 1, true);
    EXPECT_EQ(field.GetSelection(), (TextRange{2, 4}));
    field.Click(hit(2), 3, false);
    EXPECT_EQ(field.GetSelection(), (TextRange{0, 16}));
}

TEST_F(TextFieldTest, SelectedTextMovesWithTheMouse) {
    TextField field;
    field.SetSize(400, 20);
    // Release answers whether text was moved or copied. A press on selected text must not drop the
    // selection at once, or there would be nothing to drag.
    const auto drag = [&](int32_t from, int32_t to, bool copies) {
        field.Click({field.PointAt(from).x + 2, 10}, 1, false);
        field.DragTo({field.PointAt(to).x + 1, 10});
        return field.Release(copies);
    };
    field.SetText(u"one two ");
    field.Select(0, 4);
    // "one " is dropped at 8. Taking it out moves that place back by four characters, so it lands
    // at 4 and is selected there.
    EXPECT_TRUE(drag(1, 8, false));
    EXPECT_EQ(field.GetText(), u"two one ");
    EXPECT_EQ(field.GetSelection(), (TextRange{4, 8}));
    EXPECT_TRUE(drag(5, 0, true));
    EXPECT_EQ(field.GetText(), u"one two one ");
    field.Undo();
    EXPECT_EQ(field.GetText(), u"two one ");
    EXPECT_FALSE(drag(5, 7, false)); // into itself
    EXPECT_EQ(field.GetSelection(), (TextRange{4, 8}));
    // The pointer only moves from 2 pixels beside the offset to 1, so this is a click and leaves a
    // caret.
    EXPECT_FALSE(drag(5, 5, false)); // it was only clicked
    EXPECT_EQ(field.GetSelection(), (TextRange{5, 5}));
}

TEST_F(TextFieldTest, StaysWhereItWasScrolledTo) {
    TextField field(kLines);
    field.SetSize(100, 30);
    field.SetText(u"1\r2\r3\r4\r5\r6");
    field.ScrollBy(0, 20);
    // As many lines and characters as before keep the scroll position; the shorter text below
    // starts at its top again.
    field.SetText(u"1\r2\r3\r4\r5\r7");
    EXPECT_EQ(field.GetScroll().y, 20);
    field.SetText(u"1\r2\r3\r4\r5");
    EXPECT_EQ(field.GetScroll().y, 0);
}

TEST_F(TextFieldTest, ComposedTextIsShownUntilItIsTyped) {
    TextField field;
    UseField(field, u"'ab'<");
    field.Compose(u"ni", 2);
    field.Compose(u"nih", 3);
    EXPECT_EQ(field.GetText(), u"anihb");
    field.Type(u"日");
    EXPECT_EQ(field.GetText(), u"a日b");
    field.Compose(u"x", 1);
    field.Compose({}, 0);
    EXPECT_EQ(field.GetText(), u"a日b");
    // Composing leaves no steps of undo, so a single one takes out the typed character.
    field.Undo();
    EXPECT_EQ(field.GetText(), u"ab");
}

TEST_F(TextFieldTest, ScrollsWithTheCaret) {
    TextField field;
    field.SetSize(100, 20);
    field.SetText(std::u16string(100, u'm'));
    EXPECT_EQ(field.GetScroll().x, 0);
    UseField(field, u"a>");
    EXPECT_EQ(field.GetCaretBox().right, 100);
    field.ShowBeginning();
    EXPECT_EQ(field.GetScroll().x, 0);
    UseField(field, u"a'mm'");
    // Two letters are typed and 98 offered behind them. The offer is selected and reaches far past
    // the edge, but must not scroll the field.
    field.Complete(std::u16string(100, u'm'));
    EXPECT_EQ(field.GetScroll().x, 0);
    EXPECT_EQ(field.GetSelection(), (TextRange{2, 100}));
}

TEST_F(TextFieldTest, LongLinesGoOnInTheNext) {
    TextField field(kLines);
    field.SetText(u"several words that need more room than one line has");
    field.SetSize(120, 200);
    const int32_t length = field.GetLength();
    EXPECT_GE(field.GetTextSize().y, 3 * field.GetCaretBox().bottom);
    for (int32_t offset = 0; offset <= length; offset++) {
        const Point place = field.PointAt(offset);
        EXPECT_LE(place.x, 130) << offset;
        // One pixel right and down lies inside what follows the offset, so the way there and back
        // must agree, at the ends of lines, too.
        const int32_t back = field.OffsetAt({place.x + 1, place.y + 1});
        EXPECT_EQ(back, offset);
    }
}

static std::vector<std::u16string> LinesOf(TextField& ioField) {
    std::vector<std::u16string> lines;
    // No line stands at -1, so the first character opens the first line; later ones open another
    // when their y changes.
    int32_t top = -1;
    for (int32_t offset = 0; offset < ioField.GetLength(); offset++) {
        const int32_t y = ioField.PointAt(offset).y;
        if (std::exchange(top, y) != y) lines.emplace_back();
        lines.back() += ioField.GetText()[size_t(offset)];
    }
    return lines;
}

// In every script lines are filled, and what is typed at the end of one goes there.
TEST_F(TextFieldTest, LinesOfAnyScriptEndWhereTheyAreFull) {
    const struct {
        const char* name;
        std::u16string_view text;
        size_t lines; // at most
        std::u16string_view breaks;
    } cases[] = {
        {"Latin", u"several words that need more room than one line has", 4, u" "},
        {"Hebrew", u"שלום לכולם אנחנו כותבים כאן מכתב ארוך מאוד לחברים שלנו", 4, u" "},
        {"Arabic", u"السلام عليكم نحن نكتب هنا رسالة طويلة جدا إلى أصدقائنا", 4, u" "},
        {"Mixed", u"one two שלום לכולם three אנחנו כותבים four five כאן", 4, u" "},
        {"LongWord", u"mmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmmm", 4, u""},
        {"Emoji",
         u"😀😀😀😀😀😀😀😀😀👩‍👩‍👧👩‍👩‍👧👩‍👩‍👧😀😀😀😀"
         u"😀",
         4, u""},
    };
    for (const auto& [name, text, most, breaks] : cases) {
        SCOPED_TRACE(name);
        TextField field(kLines);
        field.SetSize(130, 300);
        field.SetText(text);
        const std::vector<std::u16string> lines = LinesOf(field);
        EXPECT_GE(lines.size(), 2u);
        EXPECT_LE(lines.size(), most);
        for (size_t i = 0; i + 1 < lines.size(); i++) {
            EXPECT_TRUE(breaks.empty() || lines[i].ends_with(breaks));
            EXPECT_FALSE(U16_IS_LEAD(lines[i].back()));
        }
        const std::u16string_view first = lines[0];
        // The first line begins at offset 0, so this is an offset in the text, too. The End key
        // stops before the spaces that end a line.
        const size_t end = first.find_last_not_of(u' ') + 1;
        const int32_t height = field.GetLineHeight();
        field.Press(TextKey::kEnd);
        EXPECT_EQ(field.GetSelection(), (TextRange{int32_t(end), int32_t(end)}));
        // Within a long word or a row of emoji, the end of this line and the beginning of the next
        // are the same offset. Only the caret's height tells them apart, also after going down and
        // up.
        EXPECT_LT(field.GetCaretBox().top, height);
        field.Press(TextKey::kDown);
        field.Press(TextKey::kUp);
        EXPECT_LT(field.GetCaretBox().top, height);

        // The mouse finds the same place.
        const Rect caret = (field.Select(0, 0), field.Press(TextKey::kEnd), field.GetCaretBox());
        field.Click({caret.left, caret.top + 2}, 1, false);
        EXPECT_EQ(field.GetSelection().begin, int32_t(end));
        EXPECT_EQ(field.GetCaretBox().top, caret.top);
        field.Type(u"!");
        EXPECT_EQ(field.GetText()[end], u'!');
    }
}

TEST_F(TextFieldTest, DoubleClicksTakeTheWordUnderEachPixel) {
    for (const std::u16string_view text : {u"one two three", u"שלום לכם חברים"}) {
        TextField field;
        field.SetSize(300, 20);
        field.SetText(text);
        const auto second = int32_t(text.find(u' ')) + 1, space = int32_t(text.find(u' ', size_t(second)));
        // A Hebrew word begins at its right, so the two places are put in order. Given a list,
        // minmax returns copies.
        const auto [left, right] = std::minmax({field.PointAt(second).x, field.PointAt(space).x});
        for (int32_t x = left + 1; x < right; x++) {
            field.Click({x, 10}, 2, false);
            EXPECT_EQ(field.GetSelection(), (TextRange{second, space})) << x - left;
        }
    }
}

TEST_F(TextFieldTest, FormatsFollowTheirText) {
    TextField field({.multiLine = true, .styled = true});
    field.SetText(u"one two three");
    field.ChangeFormat({4, 7}, [](TextFormat& format) { format.style = kBold; });
    field.Select(6, 6);
    // The w becomes bold like the word around it, so bold runs from 4 to 8. Typing nothing over 0
    // to 4 erases "one " and moves it to 0 to 4, until the undo.
    field.Type(u"w");
    field.Select(0, 4);
    field.Type({});
    EXPECT_EQ(field.GetFormats({0, 4})[0].style, kBold);
    EXPECT_EQ(field.GetFormats({0, 4}).size(), 1u);
    EXPECT_EQ(field.GetFormats({0, 6}).size(), 2u);
    field.Undo();
    EXPECT_EQ(field.GetFormats({0, 4}).size(), 1u);
    EXPECT_EQ(field.GetFormats({0, 4})[0].style, 0);
    field.Select(0, 0);
    // An empty range changes no text but sets the format for what is typed next.
    field.ChangeFormat({0, 0}, [](TextFormat& format) { format.style = kItalic; });
    field.Type(u"x");
    EXPECT_EQ(field.GetFormats({0, 1})[0].style, kItalic);
}

TEST_F(TextFieldTest, StyledTextIsCopiedAsRTF) {
    TextField field({.styled = true}, {.family = FontNumber(u"DejaVu Sans"), .size = 10.5, .color = 0x0201FF});
    field.SetText(u"a {b} né");
    field.ChangeFormat({2, 5}, [](TextFormat& format) { format.style = kBold | kUnderline; });
    field.Select(2, 8);
    field.Copy();
    const std::vector<uint8_t> rtf = Clipboard::Current().Get(0x52544620).value_or(std::vector<uint8_t>());
    EXPECT_EQ(std::string(rtf.begin(), rtf.end()), "{\\rtf1\\ansi\\uc1\\deff0{\\fonttbl{\\f0 DejaVu Sans;}}"
                                                   "{\\colortbl;\\red255\\green1\\blue2;}\n"
                                                   "{\\f0\\fs21\\cf1\\b\\ul \\{b\\}}{\\f0\\fs21\\cf1  n\\u233?}}");
}

// Resizes the field and draws it as one that doesn't have the keys. The surface is flushed before
// its memory is read, and the pixels are copied before the port goes.
static std::vector<uint32_t> PixelsOf(TextField& ioField) {
    ioField.SetSize(100, 20);
    const auto port = NewImagePort(100, 20);
    ioField.Draw(*port, {0, 0}, false);
    cairo_surface_flush(port->Image());
    const auto* pixels = reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(port->Image()));
    return {pixels, pixels + 2000};
}

TEST_F(TextFieldTest, PasswordsOfOneLengthLookTheSame) {
    TextField one(kSecret), other(kSecret), open;
    one.SetText(u"secret"), other.SetText(u"WWiiWW"), open.SetText(u"secret");
    EXPECT_EQ(PixelsOf(one), PixelsOf(other));
    // Two blank pictures would be equal, too; the open field proves that something is drawn.
    EXPECT_NE(PixelsOf(one), PixelsOf(open));
}

TEST_F(TextFieldTest, SomeKeepTheirSelectionInSightWithoutTheKeys) {
    for (const bool keeps : {false, true}) {
        TextField field({.keepsSelection = keeps});
        field.SetText(u"text");
        const auto before = PixelsOf(field);
        field.SelectAll();
        EXPECT_EQ(PixelsOf(field) != before, keeps);
    }
}

} // namespace platform
