/*
 * Checks how the looks answer questions about colours, fonts and metrics, and what they draw.
 * GetLookHandler hands out one shared handler for a number, and the drawing tests pass it a
 * painter on a small image port. Most drawing is judged only by where it leaves marks, with
 * FindInk, while one bevel is compared pixel by pixel. The last test makes sure that the icons can
 * be found by their names.
 */
#include "Platform/drawing/Theme.h"
#include "graphics/VLooks.h"
#include "graphics/VPainter.h"
#include "support/Pixels.h"

#include <gtest/gtest.h>

#include <set>

using namespace oldpack;

TEST(Looks, HaveTheirOwnColorsFontsAndSizes) {
    const struct {
        int32_t look;
        uint32_t face, selection, selectedMenu, magenta;
        const char* smallFont;
        int16_t smallSize;
        int32_t metrics[13]; // -1: not asked
    } cases[] = {
        {1, 0xDDDDDD, 0xF0D5C0, 0x666666, 0xFF0FFF, "", 9, {0, 16, 16, 16, 0, 16, 0, 16, 16, 16, 18, 12, -1}},
        {3, 0xC0C0C0, 0x800000, 0x800000, 0xFF0FFF, "Geneva", 9, {1, 16, 16, 10, 0, 16, 0, 16, 16, 16, 18, 12, 17}},
        {5, 0xF4F5F6, 0xF0D5C0, 0xD0742F, 0xFF0FFF, "", 11, {1, 15, 15, 28, 0, 11, 1, 24, 22, 22, 18, 13, 20}},
    };
    for (const auto& expected : cases) {
        const VLookHandler& look = GetLookHandler(expected.look);
        EXPECT_EQ(look.GetColor(17), expected.face) << expected.look;
        EXPECT_EQ(look.GetColor(30), expected.selection) << expected.look;
        EXPECT_EQ(look.GetColor(34), expected.selectedMenu) << expected.look;
        EXPECT_EQ(look.GetColor(15), expected.magenta) << expected.look;
        VLookFont font;
        EXPECT_TRUE(look.GetFont(kSmallSystemFont, font));
        EXPECT_EQ(font.size, expected.smallSize);
        EXPECT_FALSE(font.name.IsEmpty());
        // An empty name in the table stands for a font that isn't fixed; it must only have some
        // name.
        if (*expected.smallFont) {
            EXPECT_EQ(font.name.ToUTF8(), expected.smallFont);
        }
        for (int32_t code = 0; code < 13; code++) {
            const int32_t metric = expected.metrics[code];
            // For -1 the value is compared with itself, so the look isn't asked at all. The
            // position in the table is the code of the metric.
            EXPECT_EQ(metric < 0 ? metric : look.GetMetric(code), metric) << expected.look << " " << code;
        }
    }
    // Comparing addresses shows that numbers without a look of their own share the very handler of
    // look 6, not just an equal one.
    EXPECT_EQ(&GetLookHandler(0), &GetLookHandler(6));
    EXPECT_EQ(&GetLookHandler(8), &GetLookHandler(6));
    EXPECT_EQ(&GetHostLook(), &GetLookHandler(6));
}

// Where a drawing differs from the plain colour that it began on.
static platform::Rect FindInk(const platform::Port& inPort, platform::Color inBack) {
    // Begins with an empty rectangle and grows it by one pixel at a time. Right and bottom lie one
    // past the last pixel, so a single dot at 3, 4 gives 3, 4, 4, 5.
    platform::Rect ink;
    for (int32_t y = 0; y < inPort.Bounds().bottom; y++)
        for (int32_t x = 0; x < inPort.Bounds().right; x++)
            if (PixelAt(inPort, x, y) != inBack) ink = Union(ink, {x, y, x + 1, y + 1});
    return ink;
}

TEST(Looks, DrawEveryElementInItsBox) {
    // Whatever is drawn in this very colour doesn't count as ink, so it should be one that no look
    // uses.
    constexpr platform::Color kBack = 0x12F034;
    const std::set<int32_t> checks = {kRadioButtonElement, kCheckBoxElement};
    // These may leave no mark at all; the others must draw something in each state tried.
    const std::set<int32_t> mayBeFlat = {kScrollCornerElement, kFlatButtonElement, kRaisedElement};
    const VText label(u"Ab");
    const VScrollBarInfo bar{100, 50, 20, 5};
    VCopLookHandler accents;
    VLookHandler* const looks[] = {&GetLookHandler(1), &GetLookHandler(3), &GetLookHandler(5), &accents};
    for (VLookHandler* look : looks) {
        for (int32_t element = 0; element < 48; element++) {
            for (int32_t state : {0, 1, 2, 3, 4, 5, -94, -95, -96, -97, -99, -100}) {
                if (checks.contains(element) && state >= kHotState) continue;
                // A new port for each state keeps the ink of one drawing out of the next.
                const auto port = platform::NewImagePort(100, 60, kBack);
                VPainter painter(port.get());
                painter.SetLook(look == looks[1] ? 3 : 5);
                painter.PushOrigin(7, 5);
                const bool drawn = look->DrawElement(painter, element, state, 13, 15, 60, 20, &label,
                                                     element == kScrollBarElement ? intptr_t(&bar) : 0);
                EXPECT_TRUE(drawn);
                // The origin of 7, 5 moves the element from 13, 15 to 20, 20, and its 60 by 20
                // pixels end at 80, 40. The box allows one pixel more at the left and top and two
                // at the right and bottom.
                const platform::Rect ink = FindInk(*port, kBack), box{19, 19, 82, 42}; // lines include their ends
                const std::string what = std::string(typeid(*look).name()) + " element " + std::to_string(element) +
                                         " state " + std::to_string(state);
                // The union equals the box only if the ink doesn't reach beyond it; no ink passes
                // too.
                EXPECT_EQ(Union(ink, box), box) << what;
                EXPECT_TRUE(mayBeFlat.contains(element) || !ink.IsEmpty()) << what;
            }
        }
    }
}

TEST(Looks, DrawBevelsPixelByPixel) {
    // The port begins in a colour that isn't among the four below, so a pixel left out by the
    // bevel shows as a question mark.
    const auto port = platform::NewImagePort(6, 5, 0x0000FF);
    VPainter painter(port.get());
    GetLookHandler(1).DrawElement(painter, kHorizontalThumbElement, 0, 0, 0, 6, 5, nullptr, 0);
    std::string rows;
    for (int32_t y = 0; y < 5; y++) {
        for (int32_t x = 0; x < 6; x++) {
            const platform::Color color = PixelAt(*port, x, y);
            rows += color == 0          ? '#'
                    : color == 0xEEEEEE ? '^'
                    : color == 0x666666 ? 'v'
                    : color == 0xDDDDDD ? '.'
                                        : '?';
        }
        rows += '\n';
    }
    // The face's colour runs along the top and left, black along the right and bottom, with the
    // light and dark edges inside them.
    EXPECT_EQ(rows, ".....#\n"
                    ".^^^v#\n"
                    ".^..v#\n"
                    ".vvvv#\n"
                    "######\n");
}

TEST(Looks, FindTheirIcons) {
    int32_t found = 0;
    for (const char* kind : {"CopCheck", "CopRadio", "WinCheck", "WinRadio"})
        for (const char* mouse : {"", "Pushed", "Disabled"})
            for (const char* value : {"Normal", "Checked", "Mixed"})
                found += VIcon((std::string(kind) + mouse + value).c_str()).GetPixels().size() == 13 * 13;
    for (const char* side : {"Left", "Right", "Top", "Bottom"})
        for (const char* form : {"", "Mac"})
            found += !VIcon((std::string("Arrow") + side + form).c_str()).GetPixels().empty();
    // 4 kinds by 3 mouse states by 3 values make 36 icons, which must measure 13 by 13, and 4
    // sides by 2 forms make 8 arrows.
    EXPECT_EQ(found, 44);
}
