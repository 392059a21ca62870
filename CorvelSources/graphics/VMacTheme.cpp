/*
 * Draws controls with the platform's theme routines, so they follow the current theme. Draw
 * converts the box to port coordinates once, translates the element's state into the theme's terms
 * and then puts the label on top with the VElement methods. Elements, colours and metrics that
 * have no entry here are passed on to VCopLookHandler. The meaning of a box's info depends on the
 * element: an address for scroll bars and list headers, a plain number for disclosure arrows.
 */
#include "Platform/drawing/Theme.h"
#include "Platform/text/Fonts.h"
#include "graphics/VLooks.h"
#include "graphics/VPainter.h"

#include <algorithm>
#include <initializer_list>

namespace oldpack {

using platform::ScrollPart;
using platform::ThemeColor;
using platform::ThemeState;
using platform::ThemeValue;

// For push buttons, which are drawn without a ThemeValue: being on has to show as pressed.
static ThemeState ButtonState(const VElement& inBox) {
    if (inBox.IsDisabled()) return ThemeState::kDisabled;
    return inBox.Is({kOnState, kHotOnState, kPressedState, kPressedOnState}) ? ThemeState::kPressed
                                                                             : ThemeState::kActive;
}

// Boxes and menu items are pressed only by the mouse.
static ThemeState PressState(const VElement& inBox) {
    // Disabled is tested first and wins. The on state gives kActive here, since GetValue reports
    // it separately: pressed on becomes kPressed with kOn.
    if (inBox.IsDisabled()) return ThemeState::kDisabled;
    return inBox.Is({kPressedState, kPressedOnState, kPressedMixedState}) ? ThemeState::kPressed : ThemeState::kActive;
}

// Takes just the on or mixed half of a state; whether it is hot, pressed or disabled doesn't
// change the result. Anything not listed is off.
static ThemeValue GetValue(const VElement& inBox) {
    if (inBox.Is({kOnState, kHotOnState, kPressedOnState, kDisabledOnState})) return ThemeValue::kOn;
    return inBox.Is({kMixedState, kHotMixedState, kPressedMixedState, kDisabledMixedState}) ? ThemeValue::kMixed
                                                                                            : ThemeValue::kOff;
}

static void DrawScrollBar(platform::Port& ioPort, const platform::Rect& inRect, const VElement& inBox) {
    platform::ThemeScrollBar bar;
    // The info holds an address, which must stay valid while the bar is drawn. With 0 the bar
    // keeps its default range and has no pressed part set.
    if (const auto* info = reinterpret_cast<const VScrollBarInfo*>(inBox.info)) {
        bar = {info->maximum, info->value, info->visible};
        if (inBox.state == kPressedState) bar.pressed = ScrollPart(info->pressedPart);
    }
    // An inactive bar is drawn as disabled too.
    bar.enabled = !inBox.Is({kDisabledState, kInactiveState});
    DrawThemeScrollBar(ioPort, inRect, bar);
}

static void DrawButtonLabel(const VElement& inBox) {
    inBox.Label(inBox.IsDisabled() ? kDisabledTextColor : kTextColor, kCentered);
}

void VMacThemeLookHandler::Draw(int32_t inElement, const VElement& inBox) {
    VPainter& painter = inBox.painter;
    platform::Port& port = painter.GetPort();
    // In port coordinates, for the theme routines. The VElement methods add the origin themselves
    // through the painter, so they must go on using inBox and not this rectangle.
    const platform::Rect rect = painter.ToPort(inBox.left, inBox.top, inBox.width, inBox.height);
    const int32_t width = inBox.width, height = inBox.height;
    switch (inElement) {
    case kBackgroundElement: return DrawThemeBackground(port, rect);
    case kEditFieldElement:
        DrawThemeEditField(port, rect, PressState(inBox));
        // Low fields give up less room to the border: a height of 18 is inset by 3, one of 17 by
        // 2.
        return inBox.Inset(height > 17 ? 3 : 2)
            .Label(inBox.state == kPressedState    ? kSelectedTextColor
                   : inBox.state == kDisabledState ? kDisabledTextColor
                                                   : kTextColor,
                   kAtLeft, true);
    case kMenuItemElement:
    case kSmallMenuItemElement:
        DrawThemeMenuItem(port, rect, PressState(inBox));
        return DrawMenuText(inElement, inBox, kAtLeft);
    case kMenuTitleElement:
        DrawThemeMenuTitle(port, rect, PressState(inBox));
        return DrawMenuText(inElement, inBox, kCentered);
    case kFlatButtonElement:
    case kBarButtonElement:
        // Hot is a separate argument because neither PressState nor GetValue reports it.
        DrawThemeToolButton(port, rect, PressState(inBox), GetValue(inBox),
                            inBox.Is({kHotState, kHotOnState, kHotMixedState}));
        return DrawButtonLabel(inBox);
    case kButtonElement: DrawThemeButton(port, rect, ButtonState(inBox)); return DrawButtonLabel(inBox);
    case kRadioButtonElement:
    case kCheckBoxElement: {
        const auto draw = inElement == kCheckBoxElement ? platform::DrawThemeCheckBox : platform::DrawThemeRadioButton;
        // The theme decides how wide the mark is and returns where the label starts: with 20
        // returned and a width of 100, the label gets the remaining 80.
        const int32_t label = draw(port, rect, PressState(inBox), GetValue(inBox));
        painter.SetFont(kControlFont);
        return inBox.Part(label, 0, width - label, height).LabelOrEmbossed(kTextColor, kAtLeft);
    }
    case kRaisedElement: return; // bars are flat
    case kGripElement: return DrawThemeGrip(port, rect);
    case kBoxElement:
        DrawThemeFrame(port, rect);
        painter.SetFont(kSmallSystemFont);
        return inBox.Label(inBox.IsDisabled() ? kDisabledTextColor : kTextColor, kCentered);
    case kSunkenElement:
    case kGroupElement: return DrawThemeFrame(port, rect);
    case kMenuSeparatorElement:
    case kBarSeparatorElement: return DrawThemeSeparator(port, rect);
    case kVerticalSplitElement:
    case kHorizontalSplitElement: return DrawThemeSplitter(port, rect);
    case kDropDownArrowElement: return DrawThemeDropDownArrow(port, rect, PressState(inBox));
    case kProgressElement: return DrawThemeProgress(port, rect);
    case kPopUpArrowElement: return DrawThemePopUpButton(port, rect, PressState(inBox));
    case kScrollBarElement: return DrawScrollBar(port, rect, inBox);
    case kMenuBarElement: return DrawThemeMenuBar(port, rect);
    // Three consecutive element values share this drawing. The info is the address of the sort
    // flags, or 0 for an unsorted column; if both flags are set, rising wins.
    case kListHeaderElement:
    case kListHeaderElement + 1:
    case kListHeaderElement + 2: {
        const int32_t flags = inBox.info ? *reinterpret_cast<const int32_t*>(inBox.info) : 0;
        return DrawThemeListHeader(port, rect, PressState(inBox),
                                   flags & kSortedRising    ? platform::ThemeOrder::kRising
                                   : flags & kSortedFalling ? platform::ThemeOrder::kFalling
                                                            : platform::ThemeOrder::kNone);
    }
    case kDisclosureElement: {
        // The arrow is a square of the theme's own size at the top left, whatever the size of the
        // box. The mask keeps the direction within 0 to 3, so an info of 5 counts as 1.
        const int32_t size = GetThemeMetric(platform::ThemeMetric::kDisclosureWidth);
        return DrawThemeDisclosure(port, painter.ToPort(inBox.left, inBox.top, size, size),
                                   platform::ThemeDirection(inBox.info & 3));
    }
    case kFocusRingElement: return DrawThemeFocusRing(port, rect);
    // The same ring, drawn inside the box.
    case kInnerFocusRingElement: return Draw(kFocusRingElement, inBox.Inset(3));
    default: VCopLookHandler::Draw(inElement, inBox);
    }
}

void VMacThemeLookHandler::DrawMenuText(int32_t inElement, const VElement& inBox, int32_t inAlign) {
    // Unlike in VMacLookHandler, menu titles take the full menu font here.
    inBox.painter.SetFont(inElement == kSmallMenuItemElement ? kSmallSystemFont : kMenuFont);
    inBox.Label(inBox.state == kPressedState    ? kSelectedMenuTextColor
                : inBox.state == kDisabledState ? kDisabledTextColor
                                                : kMenuTextColor,
                inAlign, true);
}

// White, the greys and the pure colours are the same in any theme: documents are drawn with them.
uint32_t VMacThemeLookHandler::GetColor(int32_t inIndex) const {
    // An index stands in at most one row, so the order of the rows doesn't matter. Index 21
    // follows the theme's border colour; 5 is in no row and goes to VCopLookHandler.
    static constexpr struct {
        ThemeColor color;
        std::initializer_list<uint8_t> indexes;
    } kColors[] = {{ThemeColor::kBackground, {17, 18, 20, 38}},       {ThemeColor::kBorder, {21, 41}},
                   {ThemeColor::kText, {25, 26, 28, 31, 61, 63, 68}}, {ThemeColor::kField, {27}},
                   {ThemeColor::kDisabledText, {29, 64, 65}},         {ThemeColor::kHighlight, {30}},
                   {ThemeColor::kSelectedMenuText, {32, 69, 70, 71}}, {ThemeColor::kMenuBackground, {33}},
                   {ThemeColor::kStrongHighlight, {34, 62, 66}},      {ThemeColor::kInactiveHighlight, {60, 67}}};
    for (const auto& [color, indexes] : kColors)
        if (std::ranges::find(indexes, inIndex) != indexes.end()) return GetThemeColor(color);
    return VCopLookHandler::GetColor(inIndex);
}

bool VMacThemeLookHandler::GetFont(int16_t inKind, VLookFont& outFont) const {
    using platform::ThemeFont;
    // Indexed by the font kind itself, so the rows must stay in the order of the kinds. The second
    // number is taken off the theme's size: where the theme says 13, kind 1 gets 11.
    static constexpr struct {
        ThemeFont font;
        int16_t smaller;
    } kFonts[] = {{ThemeFont::kMenu, 0},        {ThemeFont::kMenu, 2},  {ThemeFont::kButton, 0},
                  {ThemeFont::kButton, 2},      {ThemeFont::kLabel, 0}, {ThemeFont::kSmall, 0},
                  {ThemeFont::kApplication, 0}, {ThemeFont::kSystem, 0}};
    if (!VCHECK(inKind >= kMenuFont && inKind <= kSystemFont)) return false;
    const platform::ThemeFontSettings font = GetThemeFont(kFonts[inKind].font);
    const std::u16string name = platform::FontName(font.family);
    // Clears what the caller had in it. When the check above fails, outFont is left as it was.
    outFont = {};
    outFont.name.FromUniChars(name.data(), 0, int32_t(name.size()));
    outFont.size = int16_t(font.size - kFonts[inKind].smaller);
    outFont.bold = font.style & platform::kBold;
    outFont.italic = font.style & platform::kItalic;
    return true;
}

// Sizes are asked of the theme on each call and not kept, so a change of theme takes effect at the
// next one.
int32_t VMacThemeLookHandler::GetMetric(int32_t inCode) const {
    switch (inCode) {
    case kWholeScrollBars: return 1;
    case kSmallScrollBarWidth: return GetThemeMetric(platform::ThemeMetric::kSmallScrollBarWidth);
    case kSmallestThumb: return GetThemeMetric(platform::ThemeMetric::kSmallestThumb);
    case kDisclosureWidth: return GetThemeMetric(platform::ThemeMetric::kDisclosureWidth);
    case kListHeaderHeight: return GetThemeMetric(platform::ThemeMetric::kListHeaderHeight);
    default: return VCopLookHandler::GetMetric(inCode);
    }
}

} // namespace oldpack
