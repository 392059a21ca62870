/*
 * Draws the controls of the classic Mac look from plain fills, lines, labels and icons.
 * DrawElement brings the painter to a known state, packs its arguments into a VElement and passes
 * that to Draw, which picks the steps by element. Compound elements call Draw again with a smaller
 * part of the box. Tool buttons go through fill, edge and label in turn, each step working on what
 * the one before left. Colours, fonts and metrics come from small tables here, a few of them from
 * the platform's theme.
 */
#include "Platform/drawing/Theme.h"
#include "Platform/text/Fonts.h"
#include "VLookColors.h"
#include "graphics/VLooks.h"
#include "graphics/VPainter.h"

namespace oldpack {

bool VMacLookHandler::DrawElement(VPainter& ioPainter, int32_t inElement, int32_t inState, int32_t inLeft,
                                  int32_t inTop, int32_t inWidth, int32_t inHeight, const VString* inLabel,
                                  intptr_t inInfo) {
    // Draw relies on these settings, as the painter may still hold those of an earlier caller.
    // Fonts and colours are not reset here, so the cases set what they need.
    ioPainter.SetFillPattern(6);
    ioPainter.SetLinePattern(6);
    ioPainter.SetLineWidth(1);
    ioPainter.SetDrawingMode(kCoverMode);
    Draw(inElement, {ioPainter, *this, inState, inLeft, inTop, inWidth, inHeight, inLabel, inInfo});
    return true;
}

void VMacLookHandler::Draw(int32_t inElement, const VElement& inBox) {
    const int32_t width = inBox.width, height = inBox.height;
    // Just the plain pressed state counts as selected; the pressed on and pressed mixed states do
    // not.
    const bool selected = inBox.state == kPressedState;
    const int32_t cellText = selected                        ? kSelectedTextColor
                             : inBox.state == kDisabledState ? kDisabledTextColor
                                                             : kTextColor;
    switch (inElement) {
    case kBackgroundElement: return inBox.Fill(kFaceColor);
    case kSeparatorElement:
        // A width of 0 asks for a vertical separator. With width 100 the dark line runs from (0,
        // 0) to (100, 0) and the light one lies below it; with width 0 and height 20 the dark line
        // ends at (0, 20) and the light one stands to its right.
        inBox.Line(kEdgeColor, 0, 0, width, width ? 0 : height);
        return width ? inBox.Line(kLightColor, 0, 1, width, 1) : inBox.Line(kLightColor, 1, 0, 1, height);
    case kBoxElement:
        Draw(kBackgroundElement, inBox);
        Draw(kSunkenElement, inBox);
        inBox.painter.SetFont(kSmallMenuFont);
        // Any state but the normal one greys the label, the pressed state included.
        return inBox.Label(inBox.state == kNormalState ? kTextColor : kDisabledTextColor, kCentered);
    case kListCellElement:
        inBox.Fill(selected ? kSelectionColor : kFieldColor);
        return inBox.Label(cellText, kAtLeft, true);
    case kEditFieldElement: {
        inBox.Fill(kFieldColor);
        inBox.Edges(kEdgeColor, kLightColor);
        inBox.Edges(kBlackColor, 19, 1);
        // Leaves room for the two edges: a field of 100 by 20 has a text area of 91 by 11 at (4,
        // 4). The selection colour fills this area and not the whole field.
        const VElement text = inBox.Part(4, 4, width - 9, height - 9);
        if (selected) text.Fill(kSelectionColor);
        return text.Label(cellText, kAtLeft, true);
    }
    case kMenuItemElement:
    case kSmallMenuItemElement:
    case kMenuTitleElement: return DrawMenuLabel(inElement, inBox, kCentered);
    case kMenuSeparatorElement: inBox.Fill(kMenuColor); return inBox.Line(kDisabledTextColor, 0, 0, width, height);
    case kButtonElement:
    case kFlatButtonElement: inBox.painter.SetFont(kControlFont); return DrawToolButton(inElement, inBox);
    case kButtonLabelElement: inBox.painter.SetFont(kControlFont); return DrawToolLabel(inBox);
    case kRadioButtonElement:
    case kCheckBoxElement: {
        const bool disabled = inBox.IsDisabled();
        // Centred vertically: in a height of 18 the box starts at 3. It ends at 16 across, which
        // leaves 4 pixels before the label at 20.
        const VElement box = inBox.Part(4, (height - 12) / 2, 12, 12);
        // Colour 3 is a grey and 0 is white in GetColor below, so the mixed state shows as a grey
        // box without a cross.
        box.Fill(inBox.Is({kMixedState, kPressedMixedState, kDisabledMixedState}) ? 3 : 0);
        box.Frame(disabled ? kDisabledTextColor : kBlackColor);
        if (inBox.Is({kOnState, kPressedOnState, kDisabledOnState})) {
            box.Line(disabled ? kDisabledTextColor : kBlackColor, 0, 0, 11, 11);
            box.Line(disabled ? kDisabledTextColor : kBlackColor, 0, 11, 11, 0);
        }
        inBox.painter.SetFont(kControlFont);
        return inBox.Part(20, 0, width - 20, height).Label(disabled ? kDisabledTextColor : kTextColor, kAtLeft);
    }
    case kGripElement:
        // The slanted lines start and end outside the box, so the clip is narrowed to it.
        // PushClip(false) saves the old clip without widening it, and PopClip below must match it.
        inBox.painter.PushClip(false);
        inBox.painter.SetClipRect({inBox.left, inBox.top, width, height}, true);
        // Each line goes down and to the left by the full height, so the starts must run past the
        // right edge to reach the lower right corner. With width 10 and height 20 the dark line
        // starting at 28 ends at 8, inside the box. Light lines lie one pixel right of the dark
        // ones.
        for (const auto& [color, first] : {std::pair(kEdgeColor, -2), std::pair(kLightColor, -1)})
            for (int32_t x = first; x < width + height; x += 5) inBox.Line(color, x, 0, x - height, height);
        return inBox.painter.PopClip();
    case kBarSeparatorElement:
        // The longer side gives the direction. With height 6 and a greater width, the dark line is
        // at 2 and the light one at 3.
        if (height <= width) {
            inBox.Line(kEdgeColor, 0, height / 2 - 1, width, height / 2 - 1);
            return inBox.Line(kLightColor, 0, height / 2, width, height / 2);
        }
        inBox.Line(kEdgeColor, width / 2 - 1, 0, width / 2 - 1, height);
        return inBox.Line(kLightColor, width / 2, 0, width / 2, height);
    case kRaisedElement: return inBox.Edges(kLightColor, kEdgeColor);
    case kSunkenElement: return inBox.Edges(kEdgeColor, kLightColor);
    case kGroupElement:
        // The light frame is drawn first, one pixel right and down, so that the dark one covers it
        // where they cross and the border looks engraved.
        inBox.Part(1, 1, width - 1, height - 1).Frame(kLightColor);
        return inBox.Part(0, 0, width - 1, height - 1).Frame(kEdgeColor);
    case kHorizontalTrackElement:
    // The track is darker while pressed: colour 22 against 23.
    case kVerticalTrackElement: return inBox.FillDotted(selected ? 22 : 23, kFieldColor);
    case kHorizontalThumbElement:
    case kVerticalThumbElement:
    case kVerticalSplitElement:
    case kHorizontalSplitElement:
        inBox.Fill(kFaceColor);
        // Two rings: black at the outer right and bottom, then light and dark edges one pixel
        // further in.
        inBox.BottomRightEdge(kBlackColor);
        return inBox.Edges(kLightColor, kEdgeColor, 1);
    case kScrollCornerElement: return;
    case kLeftArrowElement:
    case kRightArrowElement:
    case kUpArrowElement:
    case kDownArrowElement:
    case kDropDownArrowElement: return DrawArrow(inElement, inBox);
    case kProgressElement: return inBox.Fill(7);
    case kPopUpArrowElement: {
        // The face is a pixel smaller each way to leave room for the shadow, two black lines that
        // start 2 pixels in.
        const VElement face = inBox.Part(0, 0, width - 1, height - 1);
        face.Fill(kWhiteColor);
        face.Frame(kBlackColor);
        inBox.Line(kBlackColor, 2, height - 1, width, height - 1);
        return inBox.Line(kBlackColor, width - 1, 2, width - 1, height);
    }
    case kPopUpButtonElement: return Draw(kSmallMenuItemElement, inBox.Part(0, 0, width - height, height));
    case kComboBoxElement:
        // With width 120 and height 20 the field takes 94 pixels and the arrow the next 20, which
        // leaves 6 free at the right.
        Draw(kEditFieldElement, inBox.Part(0, 0, width - height - 6, height));
        return Draw(kPopUpArrowElement, inBox.Part(width - height - 6, 0, height, height));
    case kPopUpFieldElement: return Draw(kSmallMenuItemElement, inBox.Part(0, 0, width - height - 6, height));
    default: inBox.Fill(kWhiteColor); inBox.Frame(kBlackColor);
    }
}

void VMacLookHandler::DrawMenuLabel(int32_t inElement, const VElement& inBox, int32_t inAlign) {
    const bool selected = inBox.state == kPressedState;
    inBox.Fill(selected ? kSelectedMenuColor : kMenuColor);
    // Menu titles take the small font along with the small items.
    inBox.painter.SetFont(inElement == kMenuItemElement ? kMenuFont : kSmallMenuFont);
    inBox.LabelOrEmbossed(selected ? kSelectedMenuTextColor : kMenuTextColor, inAlign);
}

// inAlways matters in just the normal and disabled states, where a flat button has no edge and
// others are raised. States without a case, such as disabled on, get no edge either way.
VMacLookHandler::Edge VMacLookHandler::GetToolEdge(int32_t inState, bool inAlways) {
    switch (inState) {
    case kOnState:
    case kHotOnState:
    case kPressedState:
    case kPressedOnState: return Edge::kSunken;
    case kMixedState:
    case kHotState:
    case kHotMixedState:
    case kPressedMixedState: return Edge::kRaised;
    case kNormalState:
    case kDisabledState: return inAlways ? Edge::kRaised : Edge::kNone;
    default: return Edge::kNone;
    }
}

// The order counts: the fill would cover the edge, and the label goes into the part that
// DrawToolEdge returns. States in none of the lists, such as disabled on, are not filled, so what
// lies behind stays visible.
void VMacLookHandler::DrawToolButton(int32_t inElement, const VElement& inBox) {
    if (inBox.Is(
            {kNormalState, kHotState, kHotOnState, kHotMixedState, kDisabledState, kPressedOnState, kPressedState}))
        inBox.Fill(kFaceColor);
    else if (inBox.Is({kOnState, kPressedMixedState}))
        inBox.FillDotted(kFaceColor, kWhiteColor);
    else if (inBox.state == kMixedState)
        inBox.Inset(1).FillDotted(kFaceColor, kWhiteColor);
    DrawToolLabel(DrawToolEdge(inElement, inBox, GetToolEdge(inBox.state, inElement != kFlatButtonElement)));
}

// Returns the part left for the label. Without an edge that is the whole box; otherwise a button
// of 40 by 20 leaves 37 by 17 at (1, 1).
VElement VMacLookHandler::DrawToolEdge(int32_t, const VElement& inBox, Edge inEdge) {
    if (inEdge == Edge::kNone) return inBox;
    if (inEdge == Edge::kRaised) {
        inBox.Edges(kLightColor, kBlackColor);
        inBox.BottomRightEdge(kEdgeColor, 1);
    } else {
        inBox.Edges(kBlackColor, kLightColor);
        inBox.TopLeftEdge(kEdgeColor, 1);
    }
    return inBox.Part(1, 1, inBox.width - 3, inBox.height - 3);
}

void VMacLookHandler::DrawToolLabel(const VElement& inBox) {
    // Used as a number below: the label moves one pixel right and down while the button is down.
    const bool down = inBox.Is({kOnState, kPressedState});
    inBox.Part(down, down, inBox.width, inBox.height)
        .LabelOrEmbossed(inBox.state == kMixedState ? kDisabledTextColor : kTextColor, kCentered);
}

void VMacLookHandler::DrawArrow(int32_t inElement, const VElement& inBox) {
    if (inBox.state == kPressedState) {
        inBox.Fill(kFaceColor);
        inBox.Frame(kEdgeColor);
    } else {
        Draw(kHorizontalThumbElement, inBox);
    }
    // Indexed by the distance from kLeftArrowElement, so the five arrow elements must keep
    // consecutive values in this order. The drop-down arrow shares the icon of the down arrow.
    static constexpr const char* kNames[] = {"ArrowLeftMac", "ArrowRightMac", "ArrowTopMac", "ArrowBottomMac",
                                             "ArrowBottomMac"};
    DrawIcon(GetIcon(kNames[inElement - kLeftArrowElement]), inBox, 1, 1);
}

// Builds the icon's name from the kind and a suffix for the state: kind "Box" in the mixed state
// asks for "BoxMixed".
void VMacLookHandler::DrawCheckIcon(const char* inKind, const VElement& inBox) {
    static constexpr std::pair<int32_t, const char*> kStates[] = {{kNormalState, "Normal"},
                                                                  {kOnState, "Checked"},
                                                                  {kMixedState, "Mixed"},
                                                                  {kPressedState, "PushedNormal"},
                                                                  {kPressedOnState, "PushedChecked"},
                                                                  {kPressedMixedState, "PushedMixed"},
                                                                  {kDisabledState, "DisabledNormal"},
                                                                  {kDisabledOnState, "DisabledChecked"},
                                                                  {kDisabledMixedState, "DisabledMixed"}};
    const auto* state = std::find_if(std::begin(kStates), std::end(kStates),
                                     [&](const auto& entry) { return entry.first == inBox.state; });
    // A state without a row, such as a hot one, fails the check and is then drawn as the normal
    // one.
    if (!VCHECK(state != std::end(kStates))) state = kStates;
    VIcon& icon = GetIcon(std::string(inKind) + state->second);
    icon.SetPosition(inBox.left + 4, inBox.top + (inBox.height - icon.height) / 2);
    inBox.painter.DrawIcon(icon, kPlainIcon);
    inBox.painter.SetFont(kControlFont);
    inBox.Part(20, 0, inBox.width - 20, inBox.height).LabelOrEmbossed(kTextColor, kAtLeft);
}

void VMacLookHandler::DrawIcon(VIcon& ioIcon, const VElement& inBox, int32_t inX, int32_t inY) {
    // Other states, such as on or mixed, draw no icon at all.
    if (!inBox.Is({kNormalState, kPressedState, kDisabledState})) return;
    ioIcon.SetPosition(inBox.left + inX, inBox.top + inY);
    inBox.painter.DrawIcon(ioIcon, inBox.state == kDisabledState ? kFadedIcon : kPlainIcon);
}

// An icon is made when its name is first asked for and then kept. Later users share it, along with
// the position last set, so each must set the position before drawing.
VIcon& VMacLookHandler::GetIcon(const std::string& inName) {
    return fIcons.try_emplace(inName, inName.c_str()).first->second;
}

uint32_t VMacLookHandler::GetColor(int32_t inIndex) const {
    // Written as red, green, blue; the table swaps red and blue, so index 36 comes back as
    // 0xAAFFFF. Indexes 1 to 16 are filled in by VLookColors, and one that has no colour, such as
    // 37, fails the check in Get and gives 0.
    static constexpr VLookColors colors = {{{0, 24, 27, 32, 35}, 0xFFFFFF},
                                           {{17, 18, 33}, 0xDDDDDD},
                                           {{19, 20}, 0xEEEEEE},
                                           {{21, 22, 34}, 0x666666},
                                           {{23}, 0x999999},
                                           {{25, 26, 28, 31, 61}, 0},
                                           {{29, 65}, 0x888888},
                                           {{36}, 0xFFFFAA}};
    // The highlight is asked of the theme on each call, so it can't be part of the constant table.
    if (inIndex == 30 || inIndex == 62) return GetThemeColor(platform::ThemeColor::kPaperHighlight);
    return colors.Get(inIndex);
}

bool VMacLookHandler::GetFont(int16_t inKind, VLookFont& outFont) const {
    if (!VCHECK(inKind >= kMenuFont && inKind <= kSystemFont)) return false;
    const bool system = inKind == kMenuFont || inKind == kControlFont;
    const std::u16string name = platform::FontName(system ? platform::kSystemFont : platform::kApplicationFont);
    outFont = {};
    outFont.name.FromUniChars(name.data(), 0, int32_t(name.size()));
    // The menu and control fonts follow the theme's size; the application font is 10 and the
    // remaining kinds are 9.
    outFont.size = int16_t(system ? platform::CurrentTheme().fontSize : inKind == kApplicationFont ? 10 : 9);
    return true;
}

int32_t VMacLookHandler::GetMetric(int32_t inCode) const {
    static constexpr int32_t kMetrics[] = {0, 16, 16, 16, 0, 16, 0, 16, 16, 16, 18, 12};
    // The cast turns a negative code into a huge one, so a single comparison covers both ends.
    // Code 10 gives 18, code 12 fails the check and gives 0.
    return VCHECK(size_t(inCode) < std::size(kMetrics)) ? kMetrics[inCode] : 0;
}

} // namespace oldpack
