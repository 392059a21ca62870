/*
 * Checks the objects that stand in a text as one character each: page numbers, dates, expressions,
 * hyperlinks and HTML or RTF expressions. They are inserted into an engine whose owner gives fixed
 * answers, then shown as values or references, read back from the selection, recomputed and frozen
 * into plain characters. The tests compare plain text or a description of the data, and undo to
 * prove that one step takes the change back. Numerals and stored bytes are compared with what a
 * Python script produces.
 */
#include "TextSample.h"
#include "support/RunCommand.h"
#include "text/xVergoChunks.h"
#include "text/xVergoObjects.h"
#include "text/xVergoTextExtraction.h"

#include <gtest/gtest.h>

using namespace oldpack;

// A text in a document whose expressions all have one value.
struct ObjectSample : TextSample {
    using TextSample::TextSample;

    // Points to the value without owning it, so the value must outlive the expression. GetValue
    // hands out a clone, and null when there is no value.
    struct Expression : xVergoExpression {
        explicit Expression(const VValue* inValue) : value(inValue) {}
        std::unique_ptr<VValue> GetValue() const override { return value ? value->Clone() : nullptr; }
        std::u16string GetLabel() const override { return u"[Table]Field:###"; }
        std::vector<uint8_t> Save() const override { return {1, 2, 3}; }
        const VValue* value;
    };
    std::unique_ptr<xVergoExpression> LoadExpression(std::span<const uint8_t> inSaved, bool) override {
        // Accepts three bytes, the length that Save writes, and ignores what they are. The new
        // expression takes the sample's value at this moment, so a changed value reaches the text
        // when an expression is loaded again.
        return inSaved.size() == 3 ? std::make_unique<Expression>(value) : nullptr;
    }
    // The answers are chosen to be told apart: an object at position 0 is on page 7, shown as VII
    // in style 4, and the count of 28 becomes "ab" in letters.
    int32_t GetPageNumber(const xVergoEngine&, int32_t inPosition, bool inCount) const override {
        return inCount ? 28 : 7 + inPosition;
    }

    std::string GetPlainText() {
        VText text;
        WritePlainText(engine, text, false, false);
        return text.ToUTF8();
    }
    // The flag alone decides what the engine shows from now on; objects already in the text are
    // brought into line by the second call, which covers the whole data.
    void Show(bool inReferences) {
        engine.SetShowsReferences(inReferences);
        ApplyObjectDisplayMode(engine, 0, engine.GetDataSize());
    }

    const VValue* value = nullptr;
};

TEST(Objects, NumbersAreAsPythonWritesThem) {
    // Each line holds the number and its four spellings in the order of styles 0 to 4, so the
    // loops below can read word by word. Letters have no zero digit, hence the n - 1: 26 is "z",
    // 27 is "aa" and 28 is "ab". The range ends at 3999, since from 4000 on the Roman styles give
    // an empty text.
    std::istringstream expected = RunPython(R"(
def letters(n):
    return '' if n == 0 else letters((n - 1) // 26) + chr(97 + (n - 1) % 26)
def roman(n):
    text = ''
    for value, digits in zip((1000, 900, 500, 400, 100, 90, 50, 40, 10, 9, 5, 4, 1), 'm cm d cd c xc l xl x ix v iv i'.split()):
        text += digits * (n // value)
        n %= value
    return text
for n in range(1, 4000): print(n, letters(n), letters(n).upper(), roman(n), roman(n).upper())
)");
    for (int32_t number = 1; number < 4000; number++)
        for (int32_t style = 0; style <= 4; style++) {
            std::string text;
            expected >> text;
            ASSERT_EQ(VText(FormatNumber(number, style)).ToUTF8(), text);
        }
    // Weekdays and months wrap around: 9 is taken as 9 - 7 = 2, which is Monday, and month 13 as
    // 1. Numbers below 1 and unknown styles give an empty text.
    const struct {
        int32_t number, style;
        const char16_t* text;
    } cases[] = {{4000, 3, u""},    {0, 0, u""},          {-1, 1, u""},       {1, 7, u""},
                 {9, 5, u"Monday"}, {12, 6, u"December"}, {13, 6, u"January"}};
    for (const auto& [number, style, text] : cases) EXPECT_EQ(FormatNumber(number, style), text) << number;
}

TEST(Objects, ShowTheirValuesOrReferences) {
    const VDate date({24, 12, 1999});
    const VHour time(8 * 3600);
    const VLong value(42);
    const ObjectSample::Expression expression(&value);
    xVergoHyperlink link, none;
    link.SetKind(xVergoHyperlink::kURL);
    link.SetLabel(VText(u"home"));
    link.SetTarget(VText(u"http://a.b"));
    none.SetLabel(VText(u"no"));
    none.SetTarget(VText(u"where"));
    VText day, hour;
    // The low byte of the format chooses the date and the high byte the time. With both set, as in
    // 0x0505, the two texts are joined by a space.
    FormatDateTime(date, time, 0x0005, day);
    FormatDateTime(date, time, 0x0500, hour);
    const struct {
        std::function<int32_t(xVergoEngine&)> insert;
        std::string value, reference;
    } cases[] = {
        {[](auto& text) { return InsertObject(text, MakePageNumber(4)); }, "VII", "«Page Number»"},
        {[](auto& text) { return InsertObject(text, MakePageNumber(kPageCountFlag | 1)); }, "ab", "«Page Count»"},
        {[&](auto& text) { return InsertObject(text, MakeDateTime(date, time, 0x0005)); }, day.ToUTF8(), "«Date»"},
        {[&](auto& text) { return InsertObject(text, MakeDateTime(date, time, 0x0505)); },
         day.ToUTF8() + ' ' + hour.ToUTF8(), "«Date»"},
        {[&](auto& text) { return InsertObject(text, MakeExpression(expression)); }, "42", "«[Table]Field:###»"},
        {[&](auto& text) { return InsertHyperlink(text, link); }, "home", "«URL:http://a.b»"},
        {[&](auto& text) { return InsertHyperlink(text, none); }, "no", "«where»"},
        {[](auto& text) { return InsertObject(text, MakeObjectExpression(kHTMLObject, VText(u"<br>"))); }, "",
         "«HTML:<br>»"},
        {[](auto& text) { return InsertObject(text, MakeObjectExpression(kRTFObject, VText(u"x"))); }, "", "«RTF:x»"},
    };
    for (const auto& [insert, value, reference] : cases)
        for (const bool references : {false, true}) {
            // The sample's own value stays null, so an expression loaded again here would have
            // none: the 42 has to come from the expression that was inserted.
            ObjectSample sample;
            sample.engine.SetShowsReferences(references);
            EXPECT_EQ(insert(sample.engine), kDone);
            EXPECT_EQ(sample.engine.GetNbChars(), 1);
            const std::u16string inserted(sample.engine.GetData());
            EXPECT_EQ(sample.GetPlainText(), references ? reference : value);
            sample.Show(!references);
            EXPECT_EQ(sample.GetPlainText(), references ? value : reference);
            // Switching there and back must restore the very same characters of data, not merely
            // the same visible text.
            sample.Show(references);
            EXPECT_TRUE(sample.engine.GetData() == inserted) << reference;
            // One step is enough although the display was switched twice since the insertion, so
            // switching must not leave steps of its own.
            sample.undo.Undo();
            EXPECT_EQ(sample.engine.GetDataSize(), 0);
        }
    // Were this text empty, the case that joins date and time would prove nothing about the time.
    EXPECT_FALSE(hour.IsEmpty());
}

TEST(Objects, AreReadAtTheStartOfTheSelection) {
    ObjectSample sample;
    xVergoEngine& text = sample.engine;
    InsertObject(text, MakePageNumber(kPageCountFlag | 3));
    InsertObject(text, MakeDateTime(VDate(), VHour(), 0x0207));
    InsertObject(text, MakeObjectExpression(kRTFObject, VText(u"a\tb")));
    xVergoHyperlink link, read;
    link.SetKind(xVergoHyperlink::kMethod);
    link.SetFlag(false);
    link.SetTarget(VText(u"Method"));
    link.SetParameter(-5);
    InsertHyperlink(text, link);
    text.Insert(u"x");
    text.Select(0, 5);
    text.SetProperty(PROP_BOLD, 1); // properties stand before objects

    // Both are left unset on purpose: the getters must write them even when they find nothing, 0
    // for the page format and 5 for the date format.
    uint32_t page;
    uint16_t date;
    VText expression;
    for (int32_t place = 0; place < 5; place++) {
        text.Select(place, place + 1);
        EXPECT_EQ(GetSelectedPageNumberFormat(text, page), place == 0);
        EXPECT_EQ(page, place == 0 ? kPageCountFlag | 3 : 0);
        EXPECT_EQ(GetSelectedDateFormat(text, date), place == 1);
        EXPECT_EQ(date, place == 1 ? 0x0207 : 5);
        EXPECT_EQ(GetSelectedObjectExpression(text, kRTFObject, expression), place == 2);
        EXPECT_FALSE(GetSelectedObjectExpression(text, kHTMLObject, expression));
        EXPECT_EQ(GetSelectedHyperlink(text, read), place == 3);
        EXPECT_EQ(GetSelectedExpression(text), nullptr);
    }
    // The text was read at place 2 and the link at place 3. The calls that failed at other places
    // must have left both as they were, unlike the page and date formats.
    EXPECT_EQ(expression.ToUTF8(), "a\tb");
    EXPECT_EQ(read.GetKind(), xVergoHyperlink::kMethod);
    EXPECT_FALSE(read.GetFlag());
    EXPECT_EQ(read.GetTarget().ToUTF8(), "Method");
    EXPECT_EQ(read.GetParameter(), -5);
}

// What was stored in either order, as Python packs it.
TEST(Objects, ReadStoredReferences) {
    // Each order gives four lines: a link, an expression with its head, the bare text of one, and
    // an expression marked 0101. The codes are packed as numbers, so they too are reversed in the
    // second order. An empty text is just a zero length, without the second number or the closing
    // zero character.
    std::istringstream packed = RunPython(R"(
from struct import pack
for e in '><':
    def code(s): return pack(e + 'I', int.from_bytes(s, 'big'))
    def text(s): return pack(e + 'II', len(s), 2) + (s + '\0').encode('utf-16-be' if e == '>' else 'utf-16-le') if s else pack(e + 'I', 0)
    print((code(b'wHLK') + code(b'0100') + pack(e + 'bB', 2, 1) + code(b'TEXT') + pack(e + 'i', 258) + text('') + text('a.txt')).hex())
    print((code(b'wEXP') + code(b'0100') + text('Field')).hex())
    print(text('Field').hex())
    print((code(b'wEXP') + code(b'0101') + text('Field')).hex())
)");
    // Takes one line of hex digits per call, so the calls below must follow the order in which the
    // script prints.
    const auto next = [&] {
        std::string hex;
        packed >> hex;
        std::vector<uint8_t> bytes;
        for (size_t i = 0; i + 1 < hex.size(); i += 2)
            bytes.push_back(uint8_t(std::stoi(hex.substr(i, 2), nullptr, 16)));
        return bytes;
    };
    for (int order = 0; order < 2; order++) {
        xVergoHyperlink link;
        // The order of the bytes is not passed along, so the reader has to tell it from what is
        // stored.
        EXPECT_TRUE(ReadFromMemory(next(), [&](VStream& stream) { return link.Read(stream) == VE_OK; }));
        EXPECT_EQ(link.GetKind(), xVergoHyperlink::kDocument);
        EXPECT_EQ(link.GetFileType(), "TEXT"_code);
        EXPECT_EQ(link.GetParameter(), 258);
        EXPECT_EQ(link.GetTarget().ToUTF8(), "a.txt");
        // The head may be absent, but version 0101 is refused, and the text then stays empty.
        for (const bool isKnown : {true, true, false}) {
            VText text;
            EXPECT_EQ(ReadObjectExpression(next(), text), isKnown);
            EXPECT_EQ(text.ToUTF8(), isKnown ? "Field" : "");
        }
    }
}

TEST(Objects, AreRecomputed) {
    ObjectSample sample("ab");
    xVergoEngine& text = sample.engine;
    const VLong one(1);
    const VText two(u"two\nlines");
    sample.value = &one;
    text.Select(1, 1);
    // Three bytes of any content satisfy LoadExpression, which looks at nothing but their number.
    InsertObject(text, MakeExpression(*sample.LoadExpression(std::vector<uint8_t>(3), false)));
    text.SelectAll();
    sample.modified = 0;
    // The whole text is selected, yet the object in it is found and recomputed. Its value is still
    // 1, so the text must not count as modified.
    EXPECT_EQ(RecomputeSelectedObject(text), kDone);
    EXPECT_EQ(sample.modified, 0); // as it was
    sample.value = &two;
    for (const bool references : {false, true}) {
        sample.Show(references);
        text.SelectAll();
        EXPECT_EQ(RecomputeSelectedObject(text), kDone);
        // The object itself is selected afterwards, still one character long although it now shows
        // nine.
        EXPECT_EQ(text.GetSelectionStart(), 1);
        EXPECT_EQ(text.GetSelectionEnd(), 2);
        sample.Show(false);
        EXPECT_EQ(sample.GetPlainText(), "atwo\rlinesb");
        // This brings the old 1 back even though the sample's value remains the longer text, so
        // what an object shows is kept with it. The second round relies on that to start from the
        // same state, this time with references shown.
        sample.undo.Undo();
        EXPECT_EQ(sample.GetPlainText(), "a1b");
    }
}

TEST(Objects, AreFrozenToWhatTheyShow) {
    ObjectSample sample("ab|c");
    xVergoEngine& text = sample.engine;
    const VText value(u"two\nlines");
    sample.value = &value;
    text.Select(1, 1);
    InsertObject(text, MakeObjectExpression(kHTMLObject, VText(u"<br>"))); // shows nothing
    xVergoHyperlink link;
    link.SetLabel(VText(u"home"));
    InsertHyperlink(text, link);
    InsertObject(text, MakePageNumber(0));
    InsertObject(text, MakeExpression(*sample.LoadExpression(std::vector<uint8_t>(3), false)));
    const std::string before = sample.Describe();
    text.Select(1, 6);
    EXPECT_EQ(FreezeObjects(text, text.GetSelectedRange()), kDone);
    // The HTML object vanishes, since its value is empty. The link turns into its label, and the
    // expression into its value with the line feed as a return. The page number stays an object.
    EXPECT_EQ(sample.Describe(), "ahome[24000]two|linesb|c");
    EXPECT_EQ(text.GetSelectionStart(), 1);
    // The selection grows with its content: 1 + 4 for "home", 1 for the page number, 9 for the two
    // lines and 1 for the "b" makes 16.
    EXPECT_EQ(text.GetSelectionEnd(), 16);
    text.CheckConsistency();
    // The replacements must have been recorded as a single step, for one call restores all of the
    // objects.
    sample.undo.Undo();
    EXPECT_EQ(sample.Describe(), before);
}
