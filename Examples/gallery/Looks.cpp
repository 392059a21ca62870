// Every element of the interface in every state, a page for each look.
#include "Gallery.h"
#include "Platform/text/Unicode.h"
#include "graphics/VLooks.h"

#include <algorithm>
#include <string>
#include <vector>

using namespace oldpack;

namespace {

constexpr int32_t kColumn = 68, kRow = 25, kNames = 92;

struct NamedState {
    int32_t state;
    const char16_t* name;
};
// The order here sets the columns of the table, from left to right.
constexpr NamedState kStates[] = {{kNormalState, u"normal"},
                                  {kHotState, u"mouse over"},
                                  {kPressedState, u"pressed"},
                                  {kDisabledState, u"disabled"},
                                  {kOnState, u"on"},
                                  {kPressedOnState, u"pressed, on"},
                                  {kDisabledOnState, u"disabled, on"},
                                  {kMixedState, u"mixed"},
                                  {kPressedMixedState, u"pr., mixed"},
                                  {kDisabledMixedState, u"dis., mixed"}};

// An element, and the states that it has.
struct Row {
    int32_t element;
    const char16_t* name;
    const char16_t* label;
    std::vector<int32_t> states;
};
// States are given by value. Their order has no effect, since DrawLook goes through kStates and
// looks each one up here; a value not in kStates isn't shown.
const std::vector<int32_t> kToolStates = {0, 3, -100, -96, 1, -99, 2, -97};
const std::vector<int32_t> kCheckStates = {0, -100, -96, 1, -99, -95, 2, -97, -94};
const std::vector<int32_t> kCellStates = {0, -100, -96};
const Row kRows[] = {{kButtonElement, u"Button", u"Print", kToolStates},
                     {kFlatButtonElement, u"Flat button", u"Print", kToolStates},
                     {kBarButtonElement, u"Bar button", u"Print", kToolStates},
                     {kCheckBoxElement, u"Check box", u"Bold", kCheckStates},
                     {kRadioButtonElement, u"Radio button", u"Left", kCheckStates},
                     {kEditFieldElement, u"Edit field", u"Text", kCellStates},
                     {kListCellElement, u"List cell", u"Text", kCellStates},
                     {kMenuItemElement, u"Menu item", u"Open…", kCellStates},
                     {kMenuTitleElement, u"Menu title", u"File", kCellStates},
                     {kDropDownArrowElement, u"Drop-down arrow", nullptr, kCellStates},
                     {kPopUpArrowElement, u"Pop-up arrow", nullptr, kCellStates}};

// An element shown in one state. The members at the end have defaults, so an entry can stop at its
// height; info is a number for some elements and an address for others.
struct Single {
    int32_t element;
    const char16_t* name;
    int32_t width, height;
    const char16_t* label = nullptr;
    intptr_t info = 0;
    int32_t state = kNormalState;
};

// Variables, because the table below passes their addresses as info. They must live as long as the
// table does.
int32_t gRising = kSortedRising, gFalling = kSortedFalling;
VScrollBarInfo gScrolled{300, 90, 100, 0}, gPressed{300, 90, 100, 5}, gNothing{0, 0, 0, 0};

// Drawn from left to right in this order, so moving an entry moves its picture.
const std::vector<Single> kSingles = {
    {kBoxElement, u"box", 64, 20, u"Caps Lock"},
    {kRaisedElement, u"raised", 64, 20},
    {kSunkenElement, u"sunken", 64, 20},
    {kGroupElement, u"group", 64, 20},
    {kSeparatorElement, u"separator", 64, 0},
    {kBarSeparatorElement, u"bar separator", 8, 20},
    {kGripElement, u"grip", 64, 8},
    {kMenuSeparatorElement, u"menu separator", 64, 0},
    {kMenuBarElement, u"menu bar", 64, 20},
    {kProgressElement, u"progress", 64, 12},
    {kPopUpButtonElement, u"pop-up button", 64, 20, u"One"},
    {kPopUpFieldElement, u"pop-up field", 64, 20, u"One"},
    {kComboBoxElement, u"combo box", 64, 20, u"One"},
    {kListHeaderElement, u"list header", 64, 18, nullptr, intptr_t(&gRising)},
    {kListHeaderElement, u"pressed", 64, 18, nullptr, intptr_t(&gFalling), -100},
    {kDisclosureElement, u"closed", 13, 13},
    {kDisclosureElement, u"open", 13, 13, nullptr, 1},
    {kFocusRingElement, u"focus ring", 64, 22},
    {kHorizontalTrackElement, u"track", 64, 16},
    {kHorizontalThumbElement, u"thumb", 40, 16},
    {kHorizontalThumbElement, u"pressed", 40, 16, nullptr, 0, -100},
    {kVerticalThumbElement, u"thumb", 16, 26},
    {kLeftArrowElement, u"left", 16, 16},
    {kRightArrowElement, u"pressed", 16, 16, nullptr, 0, -100},
    {kUpArrowElement, u"up", 16, 16},
    {kDownArrowElement, u"disabled", 16, 16, nullptr, 0, -96},
    {kHorizontalSplitElement, u"split", 64, 6},
    {kScrollBarElement, u"scroll bar", 130, 15, nullptr, intptr_t(&gScrolled)},
    {kScrollBarElement, u"thumb pressed", 130, 15, nullptr, intptr_t(&gPressed), -100},
    {kScrollBarElement, u"window behind", 130, 15, nullptr, intptr_t(&gScrolled), -93},
    {kScrollBarElement, u"nothing to scroll", 130, 15, nullptr, intptr_t(&gNothing)}};

void Draw(VPainter& ioPainter, VLookHandler& inLook, int32_t inElement, int32_t inState, const VRect& inBox,
          const char16_t* inLabel, intptr_t inInfo) {
    // A string view can't be made from null, so a missing label becomes an empty text here; the
    // look still gets a null pointer, which sets it apart from an empty label.
    const VText label{std::u16string_view(inLabel ? inLabel : u"")};
    ioPainter.SetFont(kControlFont);
    inLook.DrawElement(ioPainter, inElement, inState, inBox.left, inBox.top, inBox.width, inBox.height,
                       inLabel ? &label : nullptr, inInfo);
}

// Elements beyond the last one are not the look's own.
void DrawLook(VPainter& ioPainter, VLookHandler& inLook, int32_t inKind, int32_t inLast) {
    ioPainter.SetLook(inKind);
    const int32_t left = Page::kMargin, width = Page::kWidth - 2 * left;
    // Reaches 12 past both margins: from x 24 with a width of 794, and from y 66 with a height of
    // 505.
    Draw(ioPainter, inLook, kBackgroundElement, 0, {left - 12, 66, width + 24, Page::kHeight - 66 - 24}, nullptr, 0);

    int32_t y = Page::kTop + 4;
    for (size_t i = 0; i < std::size(kStates); i++)
        DrawNote(ioPainter, left + kNames + int32_t(i) * kColumn, y, kStates[i].name, 8);
    // Rows without a label are arrows, which take the width that the look itself names.
    const int32_t arrow = inLook.GetMetric(kDropDownArrowWidth);
    y += 6;
    for (const Row& row : kRows) {
        // Skipped before y moves on, so the rows close up without a gap.
        if (row.element > inLast) continue;
        DrawNote(ioPainter, left, y + 14, row.name);
        for (size_t i = 0; i < std::size(kStates); i++) {
            // A state that the element lacks leaves its cell empty, so the others stay under their
            // headings.
            if (std::find(row.states.begin(), row.states.end(), kStates[i].state) == row.states.end()) continue;
            const VRect box(left + kNames + int32_t(i) * kColumn, y, row.label ? kColumn - 6 : arrow,
                            row.label ? 20 : 16);
            Draw(ioPainter, inLook, row.element, kStates[i].state, box, row.label, 0);
        }
        y += kRow;
    }

    const bool whole = inLook.GetMetric(kWholeScrollBars);
    int32_t x = left;
    y += 8;
    for (const Single& single : kSingles) {
        // Goes by the order of the element constants: a new one between these two counts as part
        // of a scroll bar unless it is excepted, as the split is.
        const bool isPart = single.element >= kHorizontalTrackElement && single.element <= kDownArrowElement &&
                            single.element != kHorizontalSplitElement;
        // A look with whole scroll bars leaves out the parts; other looks leave out the whole bar.
        if (single.element > inLast || (whole ? isPart : single.element == kScrollBarElement)) continue;
        // Scroll bars of 130 take the wide column; the others, at most 64 wide, take 77.
        const int32_t column = single.width > kColumn ? 145 : 77;
        // Ten columns of 77 fill a line: the tenth ends at 36 + 770 = 806, within the limit of
        // 810, and the eleventh goes to the next.
        if (x + column > left + width + 4) {
            x = left;
            y += 44;
        }
        Draw(ioPainter, inLook, single.element, single.state, {x, y, single.width, single.height}, single.label,
             single.info);
        // The tallest picture is 26 high, so a name at 35 stays clear of it and within the line of
        // 44.
        DrawNote(ioPainter, x, y + 35, single.name, 8);
        x += column;
    }
}

// The handler draws the elements, while the look kind set on the painter is a separate choice:
// here handler 1 with kind 5.
void DrawClassic(VPainter& ioPainter) { DrawLook(ioPainter, GetLookHandler(1), 5, kPopUpFieldElement); }
void DrawWindows(VPainter& ioPainter) { DrawLook(ioPainter, GetLookHandler(3), 3, kDisclosureElement); }
void DrawTheme(VPainter& ioPainter) { DrawLook(ioPainter, GetLookHandler(5), 5, kInnerFocusRingElement); }
void DrawAccents(VPainter& ioPainter) {
    VCopLookHandler look;
    DrawLook(ioPainter, look, 5, kMenuBarElement);
}

// The pictures of boxes and arrows, enlarged.
void DrawIcons(VPainter& ioPainter) {
    // Nine pictures of 84 take 756 of the 770 between the margins, and each is 15 * 4 = 60 square
    // on its ground.
    constexpr int32_t kZoom = 4, kCell = 84, kLine = 80;
    int32_t y = Page::kTop;
    for (const char* kind : {"WinCheck", "WinRadio", "CopCheck", "CopRadio", "Arrow"}) {
        int32_t x = Page::kMargin;
        const bool arrows = std::string_view(kind) == "Arrow";
        const auto names = arrows ? std::vector<std::string>{"Left",    "Right",    "Top",    "Bottom",
                                                             "LeftMac", "RightMac", "TopMac", "BottomMac"}
                                  : std::vector<std::string>{"Normal",         "Checked",         "Mixed",
                                                             "PushedNormal",   "PushedChecked",   "PushedMixed",
                                                             "DisabledNormal", "DisabledChecked", "DisabledMixed"};
        for (const std::string& name : names) {
            // The name is joined from both loops, such as WinCheckNormal or ArrowLeft.
            const VIcon icon((kind + name).c_str());
            ioPainter.SetFillColorDirect(kind[0] == 'W' ? 0xC0C0C0 : 0xDDDDDD);
            ioPainter.FillRect(x, y, 15 * kZoom, 15 * kZoom);
            for (size_t i = 0; i < icon.GetPixels().size(); i++) {
                // Pixels not covered let the ground painted above show through.
                if (!icon.GetPixels()[i].covered) continue;
                ioPainter.SetFillColorDirect(icon.GetPixels()[i].color);
                ioPainter.FillRect(x + (int32_t(i) % icon.width + 1) * kZoom, y + (int32_t(i) / icon.width + 1) * kZoom,
                                   kZoom, kZoom);
            }
            DrawNote(ioPainter, x, y + 15 * kZoom + 10, platform::ToUTF16(name), 8);
            x += kCell;
        }
        y += kLine;
    }
}

const Page kTheme("Looks 1 - desktop theme", DrawTheme);
const Page kWindows("Looks 2 - Windows", DrawWindows);
const Page kClassic("Looks 3 - classic", DrawClassic);
const Page kAccents("Looks 4 - accent colours", DrawAccents);
const Page kIcons("Looks 5 - icons", DrawIcons);

} // namespace
