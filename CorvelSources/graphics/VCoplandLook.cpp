/*
 * Draws the controls of one look out of fills, frames and single lines. Draw picks the routine for
 * an element code, builds composite elements by calling itself with parts of the box, and leaves
 * the rest to VMacLookHandler. The state in the box selects the pressed, disabled and inactive
 * forms. Colours are passed as small indices, which GetColor resolves from a fixed table or from
 * the accents of the theme.
 */
#include "Platform/drawing/Theme.h"
#include "VLookColors.h"
#include "graphics/VLooks.h"
#include "graphics/VPainter.h"

namespace oldpack {

// A line of an element that has two forms: lying as it is written, or turned to stand.
static void DrawTurned(const VElement& inBox, bool inTurned, int32_t inColor, int32_t inX1, int32_t inY1, int32_t inX2,
                       int32_t inY2) {
    // Swapping x and y mirrors at the diagonal: what is at the top goes to the left and the
    // reverse, so light keeps falling from the upper left.
    if (inTurned)
        inBox.Line(inColor, inY1, inX1, inY2, inX2);
    else
        inBox.Line(inColor, inX1, inY1, inX2, inY2);
}

// Edges one pixel inside, which leave the corners between light and shadow alone.
static void DrawSoftEdges(const VElement& inBox, int32_t inLight, int32_t inShadow) {
    // In a box 16 wide and high both are 14. Light covers 1 to 13 and shadow 2 to 14, so the
    // pixels (14, 1) and (1, 14) keep the fill.
    const int32_t right = inBox.width - 2, bottom = inBox.height - 2;
    inBox.Line(inLight, 1, 1, right - 1, 1);
    inBox.Line(inLight, 1, 1, 1, bottom - 1);
    inBox.Line(inShadow, 2, bottom, right, bottom);
    inBox.Line(inShadow, right, 2, right, bottom);
}

static void DrawTrack(const VElement& inBox, bool inStanding) {
    if (inBox.Is({kDisabledState, kInactiveState})) return inBox.Fill(37);
    inBox.Fill(41);
    // Measured along and across the track, so the lines below are written once, for a lying one.
    const int32_t length = (inStanding ? inBox.height : inBox.width) - 1;
    const int32_t depth = (inStanding ? inBox.width : inBox.height) - 1;
    const auto line = [&](int32_t color, int32_t x1, int32_t y1, int32_t x2, int32_t y2) {
        DrawTurned(inBox, inStanding, color, x1, y1, x2, y2);
    };
    // The dark lines at the top and left are two deep. Each column ends one pixel above the light
    // line that starts beside it, so the two meet in a diagonal step without covering each other.
    for (const auto& [color, inset] : {std::pair(44, 0), std::pair(43, 1)}) {
        line(color, inset, inset + 1, length, inset + 1);
        line(color, inset, inset + 1, inset, depth - 2 - inset);
    }
    line(39, 1, depth - 1, length, depth - 1);
    line(40, 2, depth - 2, length, depth - 2);
}

static void DrawThumb(const VElement& inBox, bool inStanding) {
    const int32_t pressed = inBox.state == kPressedState; // every colour one step darker
    // The indices 49 to 56 are neighbouring accents in GetColor, so adding 1 takes the next shade.
    inBox.Fill(51 + pressed);
    inBox.Frame(56);
    DrawSoftEdges(inBox, 50 + pressed, 52 + pressed);
    // A narrow thumb has no room for the ridges, which take eight pixels.
    if (inBox.width < 10) return;
    const VElement ridges = inBox.Part(inBox.width / 2 - 4, inBox.height / 2 - 4, 8, 8);
    // Four ridges, each a light row over a dark one. They are written as lying lines, right for a
    // standing thumb, and turned for a lying one so that they run across its direction of travel.
    for (int32_t row = 0; row < 8; row += 2) {
        DrawTurned(ridges, !inStanding, 50 + pressed, 1, row, 6, row);
        DrawTurned(ridges, !inStanding, 53 + pressed, 1, row + 1, 7, row + 1);
        // The first pixel of a ridge is one step lighter than the rest.
        DrawTurned(ridges, !inStanding, 49 + pressed, 0, row, 0, row);
    }
}

// The right part of a pop-up button: a frame with cut corners, a double arrow, and soft edges.
static void DrawPopUpArrow(const VElement& inBox) {
    const int32_t right = inBox.width - 1, bottom = inBox.height - 1;
    const bool disabled = inBox.state == kDisabledState;
    const int32_t color = disabled ? 43 : 10;
    inBox.Inset(1).Fill(38);
    // The sides stop two pixels before the corners, and single pixels set one step inside join
    // them.
    for (int32_t y : {0, bottom}) inBox.Line(color, 2, y, right - 2, y);
    for (int32_t x : {0, right}) inBox.Line(color, x, 2, x, bottom - 2);
    for (int32_t x : {1, right - 1})
        for (int32_t y : {1, bottom - 1}) inBox.Line(color, x, y, x, y);
    // Each triangle grows from one pixel at the tip to seven at the base: the upper covers rows 4
    // to 7, the lower rows 13 to 10. The rows are fixed, which centres the pair in a box 18 high.
    for (int32_t row = 0; row < 4; row++) {
        inBox.Line(color, right - 11 - row, 4 + row, right - 11 + row, 4 + row);
        inBox.Line(color, right - 11 - row, 13 - row, right - 11 + row, 13 - row);
    }
    // The disabled form has just the dividing line, without light and shadow.
    if (disabled) return inBox.Line(41, right - 21, 1, right - 21, bottom - 1);

    inBox.Line(42, 2, bottom - 1, right - 2, bottom - 1);
    inBox.Line(42, right - 2, bottom - 2, right - 2, bottom - 2);
    inBox.Line(42, right - 1, 3, right - 1, bottom - 2);
    inBox.Line(41, right - 2, 3, right - 2, bottom - 3);
    inBox.Line(41, right - 20, bottom - 2, right - 3, bottom - 2);
    inBox.Line(0, right - 19, 2, right - 19, bottom - 3);
    inBox.Line(0, right - 19, 2, right - 3, 2);
    // What follows belongs to the part left of the divider. The combo box passes a box 22 wide,
    // where the divider falls on column 0 and no such part exists.
    if (inBox.width < 26) return;
    inBox.Line(0, 2, 1, 2, bottom - 2);
    inBox.Line(0, 2, 1, right - 22, 1);
    inBox.Line(41, right - 21, 2, right - 21, bottom - 1);
    inBox.Line(37, right - 21, 1, right - 21, 1);
}

void VCopLookHandler::Draw(int32_t inElement, const VElement& inBox) {
    const int32_t width = inBox.width, height = inBox.height;
    switch (inElement) {
    case kBackgroundElement: return inBox.Fill(38);
    case kEditFieldElement:
        inBox.Fill(38);
        if (inBox.state != kDisabledState) inBox.Edges(41, 0);
        inBox.Inset(1).Frame(inBox.state == kDisabledState ? 46 : 10);
        // A taller field leaves one pixel more around its contents.
        return Draw(kListCellElement, inBox.Inset(height > 17 ? 3 : 2));
    case kMenuItemElement:
    case kSmallMenuItemElement: return DrawMenuLabel(inElement, inBox, kAtLeft);
    case kMenuSeparatorElement: VMacLookHandler::Draw(inElement, inBox); return inBox.Line(0, 0, 1, width, height + 1);
    case kButtonElement:
    case kFlatButtonElement:
        inBox.Fill(inBox.Is({kOnState, kPressedMixedState}) ? 43 : 38);
        // The edge is drawn first, because it returns the box that remains for the label.
        return DrawToolLabel(DrawToolEdge(inElement, inBox, GetToolEdge(inBox.state, inElement == kButtonElement)));
    case kButtonLabelElement: return DrawToolLabel(inBox);
    case kRadioButtonElement: return DrawCheckIcon("CopRadio", inBox);
    case kCheckBoxElement: return DrawCheckIcon("CopCheck", inBox);
    case kGripElement:
        // The grip is a strip six pixels thick along the longer side.
        return inBox.Part(0, 0, width < height ? 6 : width, width < height ? height : 6).FillDotted(0, 40);
    case kRaisedElement: return inBox.Edges(0, 41);
    case kHorizontalTrackElement:
    case kVerticalTrackElement: return DrawTrack(inBox, inElement == kVerticalTrackElement);
    case kHorizontalThumbElement:
    case kVerticalThumbElement: return DrawThumb(inBox, inElement == kVerticalThumbElement);
    case kScrollCornerElement: return inBox.Frame(inBox.Is({kDisabledState, kInactiveState}) ? 46 : 10);
    case kVerticalSplitElement:
    case kHorizontalSplitElement: {
        inBox.Fill(inBox.state == kInactiveState ? 38 : 46);
        // The lines along both sides belong to the normal state alone.
        if (inBox.state != kNormalState) return;
        const bool standing = inElement == kVerticalSplitElement;
        for (int32_t side : {0, standing ? width : height})
            DrawTurned(inBox, standing, 10, 0, side, standing ? height : width, side);
        return;
    }
    case kDropDownArrowElement: {
        // The button reaches one pixel beyond the box above, below and to the right. Its label is
        // cleared so that nothing is written under the arrow.
        VElement button = inBox.Part(0, -1, width + 1, height + 2);
        button.label = nullptr;
        Draw(kButtonElement, button);
        return DrawDropDownArrow(inBox);
    }
    case kProgressElement: return inBox.Fill(47);
    case kPopUpArrowElement: return DrawPopUpArrow(inBox);
    case kPopUpButtonElement: return Draw(kSmallMenuItemElement, inBox.Part(0, 0, width - 22, height));
    case kComboBoxElement:
        // The field and the arrow part leave a gap of two pixels: at a width of 100 the field ends
        // before 76 and the arrow starts at 78.
        Draw(kEditFieldElement, inBox.Part(0, 0, width - 24, height));
        return Draw(kPopUpArrowElement, inBox.Part(width - 22, 0, 22, height));
    case kPopUpFieldElement: return Draw(kListCellElement, inBox);
    // The background fills the box, so the edges have to come after it.
    case kMenuBarElement: Draw(kBackgroundElement, inBox); return Draw(kRaisedElement, inBox);
    default: VMacLookHandler::Draw(inElement, inBox);
    }
}

void VCopLookHandler::DrawDropDownArrow(const VElement& inBox) {
    VIcon& icon = GetIcon("ArrowBottom");
    const bool down = inBox.state == kPressedState;
    // A pressed arrow moves one pixel right and down: an icon 8 wide in a box of 20 starts at 6,
    // or at 7 when pressed.
    DrawIcon(icon, inBox, (inBox.width - icon.width) / 2 + down, (inBox.height - icon.height) / 2 + down);
}

// Returns the box left for the label: the whole box without an edge, one pixel less at the right
// and bottom with a thin edge, and for a thick one also a pixel less at the left and top.
VElement VCopLookHandler::DrawToolEdge(int32_t inElement, const VElement& inBox, Edge inEdge) {
    const VElement lowered = inBox.Part(0, 0, inBox.width - 1, inBox.height - 1);
    if (inEdge == Edge::kNone) return inBox;
    const bool raised = inEdge == Edge::kRaised, thick = inElement == kButtonElement;
    if (inBox.state == kDisabledState) return inBox.Edges(41, 42), lowered;
    if (thick) inBox.Edges(raised ? 45 : 48, raised ? 10 : 47);
    inBox.Edges(raised ? 0 : 41, raised ? 42 : 0, thick);
    return thick ? inBox.Part(1, 1, inBox.width - 3, inBox.height - 3) : lowered;
}

void VCopLookHandler::DrawArrow(int32_t inElement, const VElement& inBox) {
    const int32_t width = inBox.width, height = inBox.height;
    const bool pressed = inBox.state == kPressedState, disabled = inBox.state == kDisabledState;
    // An inactive scroll bar shows no arrows, so the box is left untouched.
    if (inBox.state == kInactiveState) return;
    inBox.Fill(pressed ? 44 : 38);
    if (!disabled) DrawSoftEdges(inBox, pressed ? 46 : 0, pressed ? 42 : 41);

    const int32_t color = disabled ? 44 : 10;
    const bool upright = inElement == kUpArrowElement || inElement == kDownArrowElement;
    const bool forward = inElement == kRightArrowElement || inElement == kDownArrowElement;
    // Closes the box at both ends in the direction of scrolling; the long sides get no line here.
    for (int32_t side : {0, (upright ? height : width) - 1})
        DrawTurned(inBox, !upright, color, 0, side, upright ? width : height, side);
    // A part without size, used just to put the origin in the middle, so the lines below can have
    // negative coordinates.
    const VElement head = inBox.Part(width / 2, height / 2, 0, 0);
    // The rows shrink from eight pixels to two. Forward arrows run from -2 to 1 and point down or
    // right; the others run from 1 to -2.
    for (int32_t row = 0; row < 4; row++) {
        const int32_t y = forward ? row - 2 : 1 - row;
        DrawTurned(head, !upright, color, row - 4, y, 3 - row, y);
    }
}

uint32_t VCopLookHandler::GetColor(int32_t inIndex) const {
    // Each entry lists the indices that share a colour.
    static constexpr VLookColors colors = {{{0, 20, 24, 27, 32, 35, 46}, 0xFFFFFF},
                                           {{25, 26, 28, 31, 61}, 0x000000},
                                           {{17, 18, 33, 38}, 0xDDDDDD},
                                           {{19, 37}, 0xEEEEEE},
                                           {{21, 29, 43, 65}, 0x888888},
                                           {{22, 45}, 0x666666},
                                           {{23, 42}, 0x999999},
                                           {{36}, 0xFFFFAA},
                                           {{39}, 0xCCCCCC},
                                           {{40, 60, 62}, 0xBBBBBB},
                                           {{41}, 0xAAAAAA},
                                           {{44}, 0x777777},
                                           {{47}, 0x444444},
                                           {{48}, 0x222222}};
    const auto& accents = platform::GetThemeAccents();
    // Indices 49 to 56 are the accents 0 to 7; 34, 57 and 58 below repeat those of 53, 52 and 54.
    if (inIndex >= 49 && inIndex <= 56) return accents[size_t(inIndex - 49)];
    switch (inIndex) {
    case 30: return GetThemeColor(platform::ThemeColor::kPaperHighlight);
    case 34: return accents[4];
    case 57: return accents[3];
    case 58: return accents[5];
    default: return colors.Get(inIndex);
    }
}

bool VCopLookHandler::GetFont(int16_t inKind, VLookFont& outFont) const {
    if (!VMacLookHandler::GetFont(inKind, outFont)) return false;
    // Replaces whatever weight the base class chose, so fonts of other kinds lose their bold.
    outFont.bold = inKind == kSmallMenuFont || inKind == kSmallControlFont;
    return true;
}

int32_t VCopLookHandler::GetMetric(int32_t inCode) const {
    static constexpr int32_t kMetrics[] = {1, 0, 0, 0, 0, 0, 0, 24, 22, 22, 18};
    // These codes follow the platform's scroll bar width, so their zeros in the table just hold
    // the places.
    if ((inCode >= 1 && inCode <= 3) || inCode == 5)
        return platform::GetThemeMetric(platform::ThemeMetric::kScrollBarWidth);
    // The cast turns a negative code into a huge one, so one comparison covers both ends; a code
    // outside gives 0.
    return VCHECK(size_t(inCode) < std::size(kMetrics)) ? kMetrics[inCode] : 0;
}

} // namespace oldpack
