/*
 * Draws the elements of a Windows-like look and supplies its colours, fonts and metrics. Draw
 * sorts by element: some are painted on the spot, some are composed by calling Draw again with
 * another element, and what isn't listed goes to VMacLookHandler. The boxes handed on are parts of
 * the given one, with coordinates that start at its own corner.
 */
#include "VLookColors.h"
#include "graphics/VLooks.h"
#include "graphics/VPainter.h"

namespace oldpack {

void VWinLookHandler::Draw(int32_t inElement, const VElement& inBox) {
    const int32_t width = inBox.width, height = inBox.height;
    switch (inElement) {
    case kButtonElement:
    case kFlatButtonElement:
    case kBarButtonElement: return DrawToolButton(inElement, inBox);
    case kButtonLabelElement: return DrawToolLabel(inBox);
    case kRadioButtonElement: return DrawCheckIcon("WinRadio", inBox);
    case kCheckBoxElement: return DrawCheckIcon("WinCheck", inBox);
    case kGripElement: {
        // The ridge is 3 thick and runs along the longer side: a box of 40 by 10 gets one of 38 by
        // 3, starting at 1, 1.
        const VElement ridge = width >= height ? inBox.Part(1, 1, width - 2, 3) : inBox.Part(1, 1, 3, height - 2);
        return ridge.Edges(kWhiteColor, kEdgeColor);
    }
    case kRaisedElement:
        // The pressed state doesn't turn the edge around here; it picks the starker pair of
        // colours, as for the sunken element.
        return inBox.state == kPressedState ? inBox.Edges(kWhiteColor, kBlackColor)
                                            : inBox.Edges(kLightColor, kEdgeColor);
    case kSunkenElement:
        return inBox.state == kPressedState ? inBox.Edges(kBlackColor, kWhiteColor)
                                            : inBox.Edges(kEdgeColor, kLightColor);
    case kProgressElement: return inBox.Fill(kSelectedMenuColor);
    case kMenuBarElement: return inBox.Fill(kFaceColor);
    case kPopUpArrowElement:
    case kComboBoxElement:
        Draw(kEditFieldElement, inBox);
        // A square arrow at the right end, 2 in from the edges: in a box of 100 by 20 it starts at
        // 82 and is 16 wide, so it ends at 98.
        return Draw(kDropDownArrowElement, inBox.Part(width - height + 2, 2, height - 4, height - 4));
    case kPopUpButtonElement:
    case kPopUpFieldElement: return Draw(kListCellElement, inBox);
    case kListHeaderElement:
    case kListHeaderElement + 1:
    case kListHeaderElement + 2: return DrawListHeader(inBox);
    case kDisclosureElement: {
        const VElement box = inBox.Part(width / 2 - 4, height / 2 - 4, 9, 9);
        box.Fill(kWhiteColor);
        box.Frame(kEdgeColor);
        box.Line(kBlackColor, 2, 4, 6, 4);
        // The upright stroke turns the minus into a plus, and is drawn when info is zero.
        if (!inBox.info) box.Line(kBlackColor, 4, 2, 4, 6);
        return;
    }
    default: VMacLookHandler::Draw(inElement, inBox);
    }
}

// Returns the part that is left for the content. From a box of 40 by 20, kButtonElement leaves 37
// by 17 at 1, 1, since its bottom right edge is double; other elements leave 39 by 19 at 0, 0.
VElement VWinLookHandler::DrawToolEdge(int32_t inElement, const VElement& inBox, Edge inEdge) {
    if (inEdge == Edge::kNone) return inBox;
    const bool raised = inEdge == Edge::kRaised;
    if (inElement != kButtonElement) {
        inBox.Edges(raised ? kLightColor : kEdgeColor, raised ? kEdgeColor : kLightColor);
        return inBox.Part(0, 0, inBox.width - 1, inBox.height - 1);
    }
    inBox.Edges(raised ? kLightColor : kBlackColor, raised ? kBlackColor : kLightColor);
    inBox.BottomRightEdge(raised ? kEdgeColor : kLightColor, 1);
    return inBox.Part(1, 1, inBox.width - 3, inBox.height - 3);
}

void VWinLookHandler::DrawArrow(int32_t inElement, const VElement& inBox) {
    inBox.Fill(kFaceColor);
    const bool pressed = inBox.state == kPressedState;
    // The face decides where the icon is centred. In a box 16 wide with an icon of 8, it starts at
    // 1 + 6 - 4 = 3, and when pressed at 8 - 4 = 4, so the arrow moves with the press.
    const VElement face = pressed ? inBox : inBox.Part(1, 1, inBox.width - 3, inBox.height - 3);
    if (pressed) {
        inBox.Frame(kEdgeColor);
    } else {
        inBox.BottomRightEdge(kBlackColor);
        inBox.Edges(kLightColor, kEdgeColor, 1);
    }
    static constexpr const char* kNames[] = {"ArrowLeft", "ArrowRight", "ArrowTop", "ArrowBottom", "ArrowBottom"};
    // The arrow elements must be numbered in the order of these names, from kLeftArrowElement on;
    // the last two share a picture.
    VIcon& icon = GetIcon(kNames[inElement - kLeftArrowElement]);
    DrawIcon(icon, face, face.width / 2 - icon.width / 2, face.height / 2 - icon.height / 2);
}

void VWinLookHandler::DrawListHeader(const VElement& inBox) {
    const int32_t width = inBox.width, height = inBox.height;
    inBox.Fill(kFaceColor);
    if (inBox.state == kPressedState) {
        inBox.Frame(kEdgeColor);
    } else {
        inBox.Edges(kLightColor, 22);
        inBox.BottomRightEdge(kEdgeColor, 1);
    }
    // info holds the address of the flags, or zero when there are none.
    const int32_t flags = inBox.info ? *reinterpret_cast<const int32_t*>(inBox.info) : 0;
    if (!(flags & (kSortedRising | kSortedFalling))) return;
    for (int32_t row = 0; row < 4; row++) {
        // A triangle of four rows, centred 9 from the right. Rising grows from a half width of 0
        // to 3 and so points up, falling does the reverse, and rising wins if both flags are set.
        // With a height of 20 the rows are 8 to 11.
        const int32_t half = flags & kSortedRising ? row : 3 - row, y = (height - 4) / 2 + row;
        inBox.Line(kEdgeColor, width - 9 - half, y, width - 9 + half, y);
    }
}

uint32_t VWinLookHandler::GetColor(int32_t inIndex) const {
    // A row lists the indices that share a colour, such as 30, 34, 62 and 66 for 0x000080. No
    // index stands in two rows.
    static constexpr VLookColors colors = {{{0, 27, 28, 32, 35, 61, 68}, 0xFFFFFF},
                                           {{24, 25, 26, 31, 69, 70, 71}, 0x000000},
                                           {{17, 18, 33}, 0xC0C0C0},
                                           {{19, 20, 59}, 0xE0E0E0},
                                           {{21, 22}, 0x7F7F7F},
                                           {{23}, 0x999999},
                                           {{29, 65}, 0xAAAAAA},
                                           {{30, 34, 62, 66}, 0x000080},
                                           {{36}, 0xFFFFAA},
                                           {{60, 67}, 0x505050}};
    return colors.Get(inIndex);
}

bool VWinLookHandler::GetFont(int16_t inKind, VLookFont& outFont) const {
    // Cleared first, so that no setting of the caller's remains in the fields that aren't set
    // here.
    outFont = {};
    outFont.name.FromMacCString(inKind == kApplicationFont ? "New York" : "Geneva");
    outFont.size = inKind == kApplicationFont ? 10 : 9;
    return true;
}

int32_t VWinLookHandler::GetMetric(int32_t inCode) const {
    static constexpr int32_t kMetrics[] = {1, 16, 16, 10, 0, 16, 0, 16, 16, 16, 18, 12, 17, 9, 9};
    // As size_t a negative code becomes huge, so one comparison covers both ends: codes 0 to 14
    // have an entry, and others give 0.
    return VCHECK(size_t(inCode) < std::size(kMetrics)) ? kMetrics[inCode] : 0;
}

} // namespace oldpack
