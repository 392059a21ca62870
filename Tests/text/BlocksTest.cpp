/*
 * Walks texts made of plain runs, properties and objects with a cursor, and checks that objects
 * read back as they were appended. One sample serves both cursor tests: the first spells out every
 * step as a string, the second cuts and corrupts the sample to see that walking it stays within
 * the text. The last test appends single objects and reads them back through a cursor.
 */
#include "text/xVergoTextCursor.h"

#include <gtest/gtest.h>

#include <random>

static std::u16string Sample() {
    std::u16string text = u"ab";
    AppendProperty(text, 8, 24);
    AppendTab(text);
    text += u"c\r";
    AppendBreak(text, kPageBreakObject);
    xVergoComputedObject date{.tag = kDateObject, .reference = {1, 2, 3}, .value = u"today", .label = u"Date"};
    date.AppendTo(text);
    return text + u"d";
}

// Takes the cursor by value, so the walk leaves the caller's own cursor where it stands. An
// opening parenthesis marks a step inside an object, which the first test expects only with
// kShownText.
static std::string Describe(xVergoTextCursor inCursor) {
    std::string steps;
    while (inCursor.Next()) {
        if (inCursor.IsInObject()) steps += '(';
        if (inCursor.IsText()) steps.append(inCursor.GetText().begin(), inCursor.GetText().end());
        if (inCursor.IsProperty())
            steps += std::to_string(inCursor.GetTag()) + '=' + std::to_string(inCursor.GetValue());
        if (inCursor.IsObject()) steps += '[' + std::to_string(inCursor.GetTag()) + ']';
        steps += ' ';
    }
    return steps + (inCursor.IsDamaged() ? "damaged" : "");
}

TEST(TextCursor, PassesObjectsOrReadsWhatTheyShow) {
    const std::u16string text = Sample();
    EXPECT_EQ(Describe(xVergoTextCursor(text)), "ab 8=24 [16000] c\r [24004] [24005] d ");
    EXPECT_EQ(Describe(xVergoTextCursor(text, xVergoTextCursor::kShownText)),
              "ab 8=24 [16000] c\r [24004] (\r [24005] (today d ");
    // An object counts as one and a property as none: a, b, the tab, c, the return, the page
    // break, the date and d.
    EXPECT_EQ(CountNbChars(text), 8);
}

TEST(TextCursor, NeverLeavesADamagedText) {
    const std::u16string whole = Sample();
    for (size_t size = 0; size <= whole.size(); size++) {
        const std::u16string cut = whole.substr(0, size); // its end is watched
        Describe(xVergoTextCursor(cut, xVergoTextCursor::kShownText));
    }
    std::mt19937 random(2);
    for (int i = 0; i < 20000; i++) {
        std::u16string text = whole;
        // One code unit changes in each round, two times out of three to a value from 0 to 7,
        // otherwise to any 16-bit value. The fixed seed lets a failing round be repeated.
        text[random() % text.size()] = char16_t(random() % 3 ? random() % 8 : random());
        for (xVergoTextCursor cursor(text, xVergoTextCursor::kShownText); cursor.Next();)
            if (cursor.IsObject()) {
                // Both readers get the object whatever its tag is, so each must also cope with a
                // kind that is not its own.
                xVergoComputedObject::Read(cursor.GetObject());
                xVergoPictureObject::Read(cursor.GetObject());
            }
    }
}

TEST(Blocks, ObjectsReadBackWhole) {
    for (const bool showsLabel : {false, true}) {
        const xVergoComputedObject object{.tag = kHyperlinkObject,
                                          .reference = {9, 8, 7},
                                          .value = u"v",
                                          .label = u"label",
                                          .showsLabel = showsLabel};
        std::u16string text;
        object.AppendTo(text);
        xVergoTextCursor cursor(text);
        ASSERT_TRUE(cursor.Next());
        EXPECT_EQ(cursor.GetObject().shown, showsLabel ? u"label" : u"v");
        const auto read = xVergoComputedObject::Read(cursor.GetObject());
        ASSERT_TRUE(read);
        EXPECT_EQ(read->reference, object.reference);
        EXPECT_EQ(read->value + read->label, u"vlabel");
        EXPECT_EQ(read->showsLabel, showsLabel);
    }

    const uint8_t data[] = {1, 2, 3};
    std::u16string text;
    xVergoPictureObject{.width = -1, .height = 2, .keep = true, .id = 0x12345678, .data = data}.AppendTo(text);
    xVergoTextCursor cursor(text);
    ASSERT_TRUE(cursor.Next());
    const auto picture = xVergoPictureObject::Read(cursor.GetObject());
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->width, -1);
    EXPECT_TRUE(picture->keep);
    EXPECT_EQ(picture->id, 0x12345678u);
    // The text holds 16-bit units, so three bytes take up two units and come back as four.
    EXPECT_EQ(picture->data.size(), 4u);
    EXPECT_EQ(picture->data[2], 3);
}
