// Looks: how the interface's elements are drawn, and the colours, fonts and sizes that go with them. Views and controls
// name an element and a state and leave the rest to the look of their painter.
#pragma once

#include "core/VString.h"

namespace oldpack {

class VPainter;

enum VLookElement : int32_t {
    kBackgroundElement = 0,
    kSeparatorElement, // lies along the top of its box, or down the left side when it has no width
    kBoxElement,       // a sunken box with a label
    kListCellElement,
    kEditFieldElement,
    kMenuItemElement,
    kSmallMenuItemElement,
    kMenuSeparatorElement,
    kMenuTitleElement, // its info may be the menu bar's VRect, in the port
    kButtonElement,
    kFlatButtonElement, // shows its edge only while the mouse is over it, or when it is on
    kButtonLabelElement,
    kRadioButtonElement,
    kCheckBoxElement,
    kGripElement,
    kBarSeparatorElement, // across the middle of its box
    kRaisedElement,
    kSunkenElement,
    kGroupElement,
    kHorizontalTrackElement,
    kVerticalTrackElement,
    kHorizontalThumbElement,
    kVerticalThumbElement,
    kScrollCornerElement,
    kVerticalSplitElement,
    kHorizontalSplitElement,
    kLeftArrowElement,
    kRightArrowElement,
    kUpArrowElement,
    kDownArrowElement,
    kDropDownArrowElement,
    kProgressElement,
    kPopUpArrowElement,
    kPopUpButtonElement,
    kComboBoxElement,
    kPopUpFieldElement,
    kScrollBarElement, // a whole one; its info is a VScrollBarInfo
    kMenuBarElement,
    kListHeaderElement = 39, // and the next two; the info points to an int32_t of VHeaderFlags
    kRiseArrowElement = 42,
    kFallArrowElement,
    kBarButtonElement,  // flat, but always with its edge
    kDisclosureElement, // its info is 0 closed, 1 open, 2 closed and pointing left
    kFocusRingElement,
    kInnerFocusRingElement,
};

enum VLookState : int32_t {
    kNormalState = 0,
    kOnState,
    kMixedState,
    kHotState, // the mouse is over it
    kHotOnState,
    kHotMixedState,
    kInactiveState = -93, // its window is not in front
    kDisabledMixedState = -94,
    kDisabledOnState = -95,
    kDisabledState = -96,
    kPressedMixedState = -97,
    kPressedOnState = -99,
    kPressedState = -100, // cells, fields and menu items: selected
};

// Colours by what they are for. Looks have more of them, for their own drawing.
enum VLookColor : int32_t {
    kWhiteColor = 0,
    kBlackColor = 10,
    kFaceColor = 17,   // of buttons
    kGroundColor = 18, // of bars and dialogs
    kLightColor = 20,  // of an edge towards the light
    kEdgeColor = 21,
    kTextColor = 25,
    kFieldColor = 27, // of what is typed into, and of lists
    kSelectedTextColor = 28,
    kDisabledTextColor = 29,
    kSelectionColor = 30,
    kMenuTextColor = 31,
    kSelectedMenuTextColor = 32,
    kMenuColor = 33,
    kSelectedMenuColor = 34,
    kInactiveSelectionColor = 60,
};

enum VLookMetric : int32_t {
    kProportionalThumbs = 0,
    kScrollBarWidth = 2,
    kSmallestThumb,
    kArrowsTogether,
    kSmallScrollBarWidth,
    kWholeScrollBars, // the look draws kScrollBarElement
    kDropDownArrowWidth = 8,
    kDisclosureWidth = 11,
    kListHeaderHeight,
};

enum VHeaderFlags : int32_t { kSortedRising = 1, kSortedFalling = 2 };

struct VScrollBarInfo {
    int32_t maximum, value, visible;
    int32_t pressedPart; // 0 none, 1 and 2 the arrows, 3 and 4 beside the thumb, 5 the thumb
};

enum VFontKind : int16_t {
    kMenuFont = 0,
    kSmallMenuFont,
    kControlFont,
    kSmallControlFont,
    kLabelFont,
    kSmallSystemFont,
    kApplicationFont,
    kSystemFont,
};

struct VLookFont {
    VStr<80> name;
    int16_t size = 9;
    bool bold = false, italic = false;
};

class VLookHandler : public VObject {
public:
    // False when the look leaves the element to the painter. The box is in the painter's coordinates; what inInfo means
    // depends on the element.
    virtual bool DrawElement(VPainter& ioPainter, int32_t inElement, int32_t inState, int32_t inLeft, int32_t inTop,
                             int32_t inWidth, int32_t inHeight, const VString* inLabel, intptr_t inInfo) = 0;
    virtual uint32_t GetColor(int32_t inIndex) const = 0;               // 0x00BBGGRR
    virtual bool GetFont(int16_t inKind, VLookFont& outFont) const = 0; // false when it has none of that kind
    virtual int32_t GetMetric(int32_t inCode) const = 0;
};

// The shared handlers, made when they are first asked for: 1 and 7 classic, 2 and 3 Windows, 4 to 6 the desktop's
// theme. Other kinds get the one of kind 6.
VLookHandler& GetLookHandler(int32_t inKind);
void DeinitLooks();

// The host's choice of a look, and what that has for texts and colours outside of painters.
VLookHandler& GetHostLook();
inline uint32_t StandardColor(int32_t inIndex) { return GetHostLook().GetColor(inIndex); }
inline bool GetHostLookFont(int16_t inKind, VLookFont& outFont) { return GetHostLook().GetFont(inKind, outFont); }

} // namespace oldpack
