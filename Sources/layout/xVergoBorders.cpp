/*
 * Draws the frame and background of a paragraph line by line, and the vertical rules that bar tabs
 * put inside it. Both take their look from the table of styles and their open or closed ends from
 * BorderSides. DrawParagraphBox has to come before DrawBarRule for the same line, or its
 * background and frame would cover the rule and the gaps it opens.
 */
#include "layout/xVergoBorders.h"

#include "graphics/VPainter.h"
#include "layout/xVergoLine.h"

#include <string_view>

using namespace oldpack;

// The lines of a border, from the outside in; a dot is a gap.
struct BorderStyle {
    std::string_view slots;
    uint8_t pattern;
    double pen;
};
// PROP_BORDER_STYLE is the index into this table, so the order must stay. Each character is one
// pixel of depth: "1.11" draws at 0, 2 and 3 and leaves 1 free.
constexpr BorderStyle kBorderStyles[] = {
    {"1", kSolidPattern, 1},      {"11", kSolidPattern, 1},   {"111", kSolidPattern, 1},  {"1", kDottedPattern, 1},
    {"11", kDottedPattern, 1},    {"111", kDottedPattern, 1}, {"1.1", kSolidPattern, 1},  {"1.11", kSolidPattern, 1},
    {"1.11.1", kSolidPattern, 1}, {"11.1", kSolidPattern, 1}, {"1", kSolidPattern, 0.25}, {"1", kSolidPattern, 0.5},
};

static const BorderStyle& GetStyle(const xVergoProperties& inParagraph) {
    // A negative style becomes a huge size_t, so it too falls back to the first entry.
    const auto style = size_t(inParagraph.GetProperty(PROP_BORDER_STYLE));
    return kBorderStyles[style < std::size(kBorderStyles) ? style : 0];
}

// Left and right hold for every line of the paragraph, top and bottom only for its first and last,
// so that the pieces join into one frame.
struct BorderSides {
    BorderSides(const xVergoProperties& inParagraph, uint16_t inLineFlags) {
        const auto isOn = [&](int32_t id) { return inParagraph.GetProperty(id) != 0; };
        left = isOn(PROP_BORDER_LEFT);
        right = isOn(PROP_BORDER_RIGHT);
        top = inLineFlags & kFirstOfParagraph && (isOn(PROP_BORDER_TOP) || isOn(PROP_BORDER_EACH_TOP));
        bottom = inLineFlags & (kLastOfParagraph | kLastOfText) &&
                 (isOn(PROP_BORDER_BOTTOM) || isOn(PROP_BORDER_EACH_BOTTOM));
    }
    bool left, top, right, bottom;
};

static void SetUpLines(oldpack::VPainter& ioPainter, const xVergoProperties& inParagraph) {
    const BorderStyle& style = GetStyle(inParagraph);
    ioPainter.SetLineColorDirect(uint32_t(inParagraph.GetProperty(PROP_BORDER_COLOR)));
    ioPainter.SetLinePattern(style.pattern);
    ioPainter.SetLineWidth(style.pen);
    ioPainter.SetDrawingMode(style.pattern == kSolidPattern ? kCoverMode : kSetBitsMode);
}

// These are fixed values, not those the painter had before SetUpLines, and the line colour stays
// changed.
static void ResetBorderLines(oldpack::VPainter& ioPainter) {
    ioPainter.SetLinePattern(kSolidPattern);
    ioPainter.SetLineWidth(1);
    ioPainter.SetDrawingMode(kCoverMode);
}

void DrawParagraphBox(oldpack::VPainter& ioPainter, const xVergoProperties& inParagraph, uint16_t inLineFlags,
                      const oldpack::VRect& inBox) {
    const int32_t background = inParagraph.GetProperty(PROP_PARA_BACK_COLOR);
    if (background != -1) {
        ioPainter.SetFillColorDirect(uint32_t(background));
        ioPainter.FillRect(inBox);
    }
    const BorderSides sides(inParagraph, inLineFlags);
    if (!sides.left && !sides.top && !sides.right && !sides.bottom) return;

    SetUpLines(ioPainter, inParagraph);
    const std::string_view slots = GetStyle(inParagraph).slots;
    for (int32_t i = 0; i < int32_t(slots.size());
         i++) { // each line a pixel further in, so that they close into frames
        if (slots[size_t(i)] == '.') continue;
        // Only a side that is drawn moves the ends inwards. Where top or bottom is off, the
        // vertical lines run the full height of the box and meet those of the next line.
        const int32_t left = inBox.left + (sides.left ? i : 0), right = inBox.GetRight() - 1 - (sides.right ? i : 0);
        const int32_t top = inBox.top + (sides.top ? i : 0), bottom = inBox.GetBottom() - 1 - (sides.bottom ? i : 0);
        if (sides.left) ioPainter.DrawLine(left, top, left, bottom);
        if (sides.top) ioPainter.DrawLine(left, top, right, top);
        if (sides.right) ioPainter.DrawLine(right, top, right, bottom);
        if (sides.bottom) ioPainter.DrawLine(left, bottom, right, bottom);
    }
    ResetBorderLines(ioPainter);
}

void DrawBarRule(oldpack::VPainter& ioPainter, const xVergoProperties& inParagraph, uint16_t inLineFlags, int32_t inX,
                 int32_t inTop, int32_t inHeight) {
    const BorderSides sides(inParagraph, inLineFlags);
    const int32_t inner = inParagraph.GetBorderWidth() - 1; // it begins at the innermost line of the frame
    // With a border width of 3, a line at 100 that is 20 high and has both sides gets a rule from
    // 102 to 117.
    const int32_t top = inTop + (sides.top ? inner : 0), bottom = inTop + inHeight - 1 - (sides.bottom ? inner : 0);
    std::string_view slots = GetStyle(inParagraph).slots;
    // A rule has cells at both sides and no outside, so the two styles that differ from the
    // outside in become ones that look the same from either side.
    if (slots == "1.11") slots = "1";
    if (slots == "11.1") slots = "1.1";

    SetUpLines(ioPainter, inParagraph);
    const int32_t background = inParagraph.GetProperty(PROP_PARA_BACK_COLOR);
    for (int32_t i = 0; i < int32_t(slots.size()); i++) {
        const int32_t x = inX + i;
        if (slots[size_t(i)] == '1') {
            ioPainter.DrawLine(x, top, x, bottom);
            continue;
        }
        // Its gap opens that line.
        const uint32_t color = background == -1 ? 0xFFFFFF : uint32_t(background);
        // For "1.1" at 50 the rule draws at 50 and 52, and pixel 51 of the frame's innermost line
        // takes the background colour, or white when there is none.
        if (sides.top) ioPainter.SetPixel(x, top, color);
        if (sides.bottom) ioPainter.SetPixel(x, bottom, color);
    }
    ResetBorderLines(ioPainter);
}
