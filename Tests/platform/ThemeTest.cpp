/*
 * Draws themed controls on small images and checks single pixels, asks which part of a scroll bar
 * lies at a point, and measures the colours themselves. The current theme is shared by all
 * drawing: the contrast test sets one theme after another and puts the first one back, while the
 * tests of controls draw with the theme they find.
 */
#include "Platform/drawing/Theme.h"
#include "Platform/drawing/PagePort.h"
#include "Platform/drawing/Pictures.h"
#include "support/Pixels.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace platform;

TEST(Theme, LeavesRoomForLabelsBesideBoxes) {
    const auto port = NewImagePort(60, 60);
    // The answer changes between the heights 16 and 17, so both sides of that step are tried.
    for (const auto& [height, label] : {std::pair(12, 19), std::pair(16, 19), std::pair(17, 21), std::pair(30, 21)}) {
        const Rect rect{5, 3, 60, 3 + height};
        EXPECT_EQ(DrawThemeCheckBox(*port, rect, ThemeState::kActive, ThemeValue::kOn), label) << height;
        EXPECT_EQ(DrawThemeRadioButton(*port, rect, ThemeState::kActive, ThemeValue::kOn), label) << height;
    }
}

TEST(Theme, FindsThePartsOfScrollBars) {
    const struct {
        // The numbers are the greatest value, the present value and the length in sight: {100, 0,
        // 100} has 200 in all and shows 100, so the thumb takes half the way between the arrows.
        // With nothing to scroll, only the arrows are found.
        ThemeScrollBar bar;
        const char* parts; // every 10 pixels: arrows, page areas, thumb
    } cases[] = {
        {{100, 0, 100}, "<<TTTT))))>"},   // shows half of it all
        {{100, 100, 100}, "<<((((TTTT>"}, // at its end
        {{1000, 500, 0}, "<<(((TT)))>"},
        {{0, 0, 50}, "<<        >"},
    };
    for (const auto& [bar, parts] : cases) {
        std::string down, across;
        for (int32_t place = 0; place < 110; place += 10) {
            // The part's number picks its letter, so this string has to follow the order of
            // ScrollPart, with the space for none. The bar is 110 pixels long and is asked at
            // eleven points, standing and lying.
            down += " <>()T"[int(FindThemeScrollPart({20, 10, 36, 120}, bar, {25, 10 + place}))];
            across += " <>()T"[int(FindThemeScrollPart({10, 20, 120, 36}, bar, {10 + place, 25}))];
        }
        EXPECT_EQ(down, parts);
        EXPECT_EQ(across, parts);
    }
    // The right edge, 16, is already outside.
    EXPECT_EQ(FindThemeScrollPart({0, 0, 16, 100}, {}, {16, 50}), ScrollPart::kNone);
}

TEST(Theme, KeepsToTheClip) {
    const auto port = NewImagePort(40, 20);
    port->SetClip(Region({0, 0, 20, 20}));
    DrawThemeButton(*port, {0, 0, 40, 20}, ThemeState::kPressed);
    // The clip ends before column 20, so 19 is the last column the button may touch.
    EXPECT_NE(PixelAt(*port, 19, 10), 0xFFFFFFu);
    EXPECT_EQ(PixelAt(*port, 20, 10), 0xFFFFFFu);
}

TEST(Theme, ComesOutOnPaperAndInPictures) {
    const Rect box{4, 4, 36, 20};
    const auto screen = NewImagePort(40, 24, GetThemeColor(ThemeColor::kBackground));
    DrawThemeButton(*screen, box, ThemeState::kPressed);

    const auto paper = NewImagePort(40, 24, GetThemeColor(ThemeColor::kBackground));
    {
        // The page is destroyed at the end of this block, before the pixels of its image are read.
        PagePort page(paper->Image(), {0, 0, 40, 24});
        DrawThemeButton(page, box, ThemeState::kPressed);
    }
    const auto recorder = RecordPicture({0, 0, 40, 24});
    DrawThemeButton(recorder->GetPort(), box, ThemeState::kPressed);
    const auto replayed = NewImagePort(40, 24, GetThemeColor(ThemeColor::kBackground));
    ASSERT_TRUE(DrawPicture(recorder->EndRecording(), *replayed, {0, 0, 40, 24}));

    // These are the middle, the left edge, the last row, a point outside the button and its
    // corner.
    for (const Point place : {Point{20, 12}, Point{4, 12}, Point{20, 19}, Point{2, 2}, Point{4, 4}}) {
        const Color expected = PixelAt(*screen, place.x, place.y);
        for (const Port* port : {paper.get(), replayed.get()})
            for (int shift : {0, 8, 16})
                EXPECT_NEAR(int(PixelAt(*port, place.x, place.y) >> shift & 0xFF), int(expected >> shift & 0xFF), 8)
                    << place.x << " " << place.y;
    }
}

// Relative luminance as it is defined for sRGB, from 0 for black to 1 for white; the lowest byte
// of a colour is red.
static double Luminance(Color inColor) {
    const auto part = [&](int shift) {
        const double value = (inColor >> shift & 0xFF) / 255.0;
        return value <= 0.04045 ? value / 12.92 : std::pow((value + 0.055) / 1.055, 2.4);
    };
    return 0.2126 * part(0) + 0.7152 * part(8) + 0.0722 * part(16);
}

TEST(Theme, CanBeReadInLightAndDark) {
    constexpr double text = 4.5, large = 3, faint = 2.5;
    const struct {
        ThemeColor ink, ground;
        double contrast;
    } cases[] = {
        {ThemeColor::kText, ThemeColor::kBackground, text},
        {ThemeColor::kText, ThemeColor::kMenuBackground, text},
        {ThemeColor::kText, ThemeColor::kField, text},
        {ThemeColor::kText, ThemeColor::kButton, text},
        {ThemeColor::kText, ThemeColor::kPressedFace, text},
        {ThemeColor::kText, ThemeColor::kHighlight, text},
        {ThemeColor::kText, ThemeColor::kInactiveHighlight, text},
        {ThemeColor::kTipText, ThemeColor::kTip, text},
        {ThemeColor::kSelectedMenuText, ThemeColor::kStrongHighlight, large},
        {ThemeColor::kGlyph, ThemeColor::kButton, large},
        {ThemeColor::kFocus, ThemeColor::kBackground, faint},
        {ThemeColor::kDisabledText, ThemeColor::kBackground, large},
        {ThemeColor::kDisabledText, ThemeColor::kPaleFace, large},
        {ThemeColor::kDisabledText, ThemeColor::kMenuBackground, large},
    };
    const Theme usual = CurrentTheme();
    for (const Color accent : {usual.accent, RGB(0x3584E4), RGB(0x15539E), RGB(0xC64600)})
        for (const bool isDark : {false, true}) {
            SetTheme({.isDark = isDark, .accent = accent});
            for (const auto& [ink, ground, contrast] : cases) {
                // The contrast is the lighter colour over the darker, each with 0.05 added: black
                // and white give 1.05 / 0.05 = 21. Either of the two may be the lighter one, hence
                // max and min.
                const double one = Luminance(GetThemeColor(ink)) + 0.05,
                             other = Luminance(GetThemeColor(ground)) + 0.05;
                EXPECT_GE(std::max(one, other) / std::min(one, other), contrast)
                    << isDark << " " << std::hex << accent << " " << int(ink) << " on " << int(ground);
            }
        }
    // A failed expectation doesn't leave the test, so the usual theme is set again for the tests
    // that follow.
    SetTheme(usual);
}

TEST(Theme, KeepsIconsAndTheirHuesOnDarkGround) {
    const std::array<Color, 4> colors = {RGB(0x202020), RGB(0xFFFFFF), RGB(0x1F74D1), kNoColor};
    const ImagePtr icon = NewImage(4, colors);
    SwapLightAndDark(icon.get());
    const auto port = NewImagePort(4, 1, RGB(0x010203));
    port->CopyImage(icon.get(), {0, 0, 4, 1}, {0, 0, 4, 1}, {});
    // Dark grey becomes light and white becomes dark, though not black, while the blue gets
    // lighter and keeps its hue. The pixel without a colour stays empty and shows the ground.
    const std::array<Color, 4> expected = {RGB(0xE4E4E4), RGB(0x282828), RGB(0x4E96E4), RGB(0x010203)};
    for (int32_t x = 0; x < 4; x++) EXPECT_EQ(PixelAt(*port, x, 0), expected[size_t(x)]) << x;
}
