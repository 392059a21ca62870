/*
 * Checks how formats are presented to the user, in words and as sample pictures. For the words, a
 * style sheet is filled from pairs of property and value, and its description is compared with the
 * exact text. For the pictures, a red text colour is set, each kind of sample is painted off
 * screen, and its pixels are searched for red.
 */
#include "document/xVergoDescriptions.h"

#include "graphics/VPainter.h"
#include "graphics/VPicture.h"
#include "support/Pixels.h"

#include <gtest/gtest.h>

using namespace oldpack;

struct Descriptions : testing::Test {
    // A property counts as defined through its state, so the state is set even where the value is
    // 0; that is how "No Italic" comes about. Tab stops go into a list of their own, unpacked from
    // a single number.
    std::string Describe(std::initializer_list<std::pair<int32_t, int32_t>> inProperties) {
        xVergoStyleSheet sheet;
        for (const auto& [id, value] : inProperties) {
            sheet.states[id] = true;
            if (id == PROP_TAB)
                sheet.format.tabs.AddTab(xVergoTab::FromValue(value));
            else
                sheet.format.properties.SetProperty(id, value);
        }
        VText text;
        DescribeStyleSheet(document, sheet, text);
        return text.ToUTF8();
    }

    xVergoDocument document;
};

TEST_F(Descriptions, SayWhatIsDefined) {
    document.ChangeParams([&](auto& p) { p.unit = xVergoDocParams::kCentimetres; });
    // Taken as points, 57 is 57 / 72 * 2.54 = 2.01 cm, which is written as 2.0 cm.
    const xVergoTab tab{.position = 57, .leader = '.', .kind = xVergoTab::kRight};
    // The order of the description is fixed and doesn't follow the order of the pairs: the
    // underline comes before the background colour though it is given after it. Line spacing is in
    // tenths, so 15 reads as 1.5.
    const struct {
        std::initializer_list<std::pair<int32_t, int32_t>> properties;
        const char* text;
    } cases[] = {
        {{}, ""},
        {{{PROP_BOLD, 1}, {PROP_ITALIC, 0}, {PROP_SIZE, 14}}, "Characters\rBold, No Italic, Size: 14"},
        {{{PROP_TEXT_COLOR, 0x123456}, {PROP_CAPS, 2}}, "Characters\rSmall Capitals"}, // a color without a name
        {{{PROP_BACK_COLOR, -1}, {PROP_UNDERLINE, 1}}, "Characters\rSingle Underline, Background Colour: None"},
        {{{PROP_FONT, 1}, {PROP_ALIGNMENT, 3}}, "Characters\rFont: Liberation Serif\rParagraphs\rJustified"},
        {{{PROP_LINE_SPACING, 15}, {PROP_LEFT_INDENT, 57}, {PROP_BULLET, 'l'}},
         "Paragraphs\rLine Spacing: 1.5, Bullet: Dot, Left Indent: 2.0 cm"},
        {{{PROP_BORDER_TOP, 1}, {PROP_BORDER_BOTTOM, 0}}, "Paragraphs\rTop Border, No Bottom Border"},
        {{{PROP_TAB, tab.ToValue()}}, "Tab Stops\rTab Stop: 2.0 cm, Right, Leader: ."},
    };
    for (const auto& [properties, text] : cases) EXPECT_EQ(Describe(properties), text);
}

// The paragraph in the middle is the sample.
TEST_F(Descriptions, SamplesShowFormats) {
    xVergoProperties properties;
    xVergoPropertiesStates states;
    properties.SetProperty(PROP_TEXT_COLOR, 0x0000FF);
    states[PROP_TEXT_COLOR] = true;
    const struct {
        xVergoSample kind;
        bool isRed;
    } cases[] = {
        {xVergoSample::kCharacters, true}, {xVergoSample::kParagraph, false}, {xVergoSample::kStyleSheet, true}};
    // The text colour belongs to the characters, so the paragraph sample must leave it out while
    // the other two show it.
    for (const auto& [kind, isRed] : cases) {
        const auto picture = MakeSamplePicture(document, properties, states, kind, {0, 0, 200, 60});
        ASSERT_TRUE(picture);
        const bool isLine = kind == xVergoSample::kCharacters;
        // The character sample keeps the width of the rectangle given, while the others are as
        // wide as the document's text plus 40.
        EXPECT_EQ(picture->width, isLine ? 200 : document.GetParams().GetTextWidth(false) + 40);
        VOffscreenPainter painter(picture->width, picture->height);
        painter.DrawPicture(*picture, 1);
        int32_t red = 0;
        for (int32_t y = 0; y < picture->height; y++)
            for (int32_t x = 0; x < picture->width; x++) {
                const platform::Color color = PixelAt(painter.GetPort(), x, y);
                // Red is in the lowest byte. Pure red, 0x0000FF, passes with 255 and 0, while
                // white fails because its upper bytes give 0xFFFF.
                red += (color & 0xFF) > 180 && (color >> 8) < 0x4040;
            }
        EXPECT_EQ(red > 0, isRed);
    }
}
