// How the desktop's controls look: their drawing, colours, fonts and sizes. Every element is drawn for the box that it
// is given, on any port; on paper and in pictures it comes out as an image. Labels are the caller's.
#pragma once

#include "Platform/drawing/Port.h"

#include <array>
#include <string>

namespace platform {

constexpr Color RGB(uint32_t inColor) { return (inColor & 0xFF) << 16 | (inColor & 0xFF00) | (inColor >> 16 & 0xFF); }

// What a person has chosen for the whole desktop, which sets it. Everything below follows.
struct Theme {
    bool isDark = false;
    Color accent = RGB(0x2F74D0);
    std::u16string font{}; // of the interface; empty for the machine's own
    int16_t fontSize = 12;

    bool operator==(const Theme&) const = default;
};
const Theme& CurrentTheme();
void SetTheme(const Theme& inTheme);

enum class ThemeState : uint8_t { kActive, kPressed, kDisabled }; // a pressed menu item is the selected one
enum class ThemeValue : uint8_t { kOff, kOn, kMixed };

void DrawThemeBackground(Port& ioPort, const Rect& inRect); // of dialogs and bars

// Buttons. Check boxes and radio buttons have a small form for boxes up to 16 pixels high; both answer how far from the
// left their label begins.
int32_t DrawThemeCheckBox(Port& ioPort, const Rect& inRect, ThemeState inState, ThemeValue inValue);
int32_t DrawThemeRadioButton(Port& ioPort, const Rect& inRect, ThemeState inState, ThemeValue inValue);
void DrawThemeButton(Port& ioPort, const Rect& inRect, ThemeState inState);
void DrawThemeDefaultButton(Port& ioPort, const Rect& inRect, ThemeState inState); // its label is kSelectedMenuText
// On tool bars: flat until the mouse is over it, and marked while it is on.
void DrawThemeToolButton(Port& ioPort, const Rect& inRect, ThemeState inState, ThemeValue inValue, bool inIsUnderMouse);
void DrawThemePopUpButton(Port& ioPort, const Rect& inRect, ThemeState inState); // with arrows at its right end
enum class ThemeDirection : uint8_t { kRight, kDown, kLeft, kUp };
void DrawThemeDisclosure(Port& ioPort, const Rect& inRect, ThemeDirection inDirection);
void DrawThemeDropDownArrow(Port& ioPort, const Rect& inRect, ThemeState inState); // within a field
enum class ThemeOrder : uint8_t { kNone, kRising, kFalling };
void DrawThemeListHeader(Port& ioPort, const Rect& inRect, ThemeState inState, ThemeOrder inOrder);

// Frames and lines.
void DrawThemeEditField(Port& ioPort, const Rect& inRect, ThemeState inState);
void DrawThemeFrame(Port& ioPort, const Rect& inRect);     // around what can't be changed
void DrawThemeFocusRing(Port& ioPort, const Rect& inRect); // along the inside of the box
void DrawThemeSeparator(Port& ioPort, const Rect& inRect); // across the middle, along the longer side
void DrawThemeProgress(Port& ioPort, const Rect& inRect);  // the part that is done
void DrawThemeGrip(Port& ioPort, const Rect& inRect);      // by which a bar is dragged
void DrawThemeSplitter(Port& ioPort, const Rect& inRect);  // lies along its longer side

// Menus.
void DrawThemeMenuBar(Port& ioPort, const Rect& inRect);
void DrawThemeMenuTitle(Port& ioPort, const Rect& inRect, ThemeState inState);
void DrawThemeMenuBackground(Port& ioPort, const Rect& inRect);
void DrawThemeMenuItem(Port& ioPort, const Rect& inRect, ThemeState inState);

// Scroll bars lie along their longer side, with an arrow at each end and a thumb between them; where there is nothing
// to scroll they have none.
enum class ScrollPart : uint8_t { kNone, kLineBack, kLineForward, kPageBack, kPageForward, kThumb };
struct ThemeScrollBar {
    int32_t maximum = 0, value = 0;
    int32_t visible = 0;       // in the same unit; 0 gives a thumb of fixed length
    int32_t smallestThumb = 0; // 0 is the theme's own
    bool enabled = true;
    ScrollPart pressed = ScrollPart::kNone;
};
// Distances from the start of a scroll bar. Without a thumb, both of its ends are 0.
struct ScrollBarPlaces {
    int32_t track, trackEnd, thumb, thumbEnd;
};
ScrollBarPlaces PlaceThemeScrollBar(const Rect& inRect, const ThemeScrollBar& inBar);
void DrawThemeScrollBar(Port& ioPort, const Rect& inRect, const ThemeScrollBar& inBar);
ScrollPart FindThemeScrollPart(const Rect& inRect, const ThemeScrollBar& inBar, Point inWhere);

enum class ThemeColor : uint8_t {
    kBackground,
    kMenuBackground,
    kField, // what is edited or chosen from
    kBorder,
    kLine,
    kText,
    kDisabledText,
    kSelectedMenuText,  // on kStrongHighlight
    kInactiveHighlight, // behind selected text where the keys don't go
    kTip,
    kTipText,
    kDesk, // around pages, which are white in any theme
    kRulerMargin,
    kPaperEdge,
    kPaperShadow,
    kInactivePaperHighlight,

    // Of the elements above.
    kButton,
    kFace,
    kPaleFace,
    kHotFace,
    kPressedButton,
    kPressedFace,
    kPaleBorder,
    kPressedBorder,
    kBoxBorder,
    kGlyph,
    kPaleGlyph,
    kTrack,
    kThumb,
    kPaleThumb,
    kPressedThumb,

    // Made of the accent.
    kHighlight,       // behind selected text, which keeps its colour
    kStrongHighlight, // behind selected items
    kPaperHighlight,  // behind selected text of documents
    kFocus,
};
Color GetThemeColor(ThemeColor inColor);
const std::array<Color, 8>& GetThemeAccents(); // from the background's side to the text's

enum class ThemeFont : uint8_t { kMenu, kButton, kLabel, kSmall, kApplication, kSystem };
struct ThemeFontSettings {
    int16_t family;
    int16_t size;
    uint8_t style;
};
ThemeFontSettings GetThemeFont(ThemeFont inFont);

enum class ThemeMetric : uint8_t {
    kScrollBarWidth,
    kSmallScrollBarWidth,
    kSmallestThumb,
    kDisclosureWidth,
    kListHeaderHeight
};
int32_t GetThemeMetric(ThemeMetric inMetric);

} // namespace platform
