/*
 * Draws the desktop's controls with cairo in the colours of the current theme. Plain rectangles go
 * straight to the port; shapes with curves or slanted lines go through a Canvas, which lives as
 * long as the drawing function and may hand its image to the port only when it is destroyed. What
 * the port itself draws underneath therefore has to come before the Canvas is made. Shapes are
 * built as a cairo path that the next fill or stroke uses up, so a path must be finished before
 * another one is begun.
 */
#include "Platform/drawing/ThemeDrawing.h"

#include <cairo.h>

#include <numbers>

namespace platform {

namespace {

using enum ThemeColor;

Color Get(ThemeColor inColor) { return GetThemeColor(inColor); }

// Where an element is drawn: the port's own image, or one made for the element that the port then takes over. A
// recorded picture has no transparent pixels; there the element keeps the background that it is made for.
class Canvas {
public:
    // Drawing code uses the port's coordinates in both cases: directly on the port's image, or
    // moved so that the top left corner of inRect falls on the origin of an image made here.
    Canvas(Port& ioPort, const Rect& inRect) : fPort(ioPort), fArea(inRect) {
        cairo_surface_t* image = ioPort.Image();
        if (image) {
            fContext = cairo_create(image);
            // The rectangles form one path, which becomes the clip. An empty clip region gives an
            // empty path, and then cairo draws nothing.
            for (const Rect& rect : ioPort.Clip().Rects())
                cairo_rectangle(fContext, rect.left, rect.top, rect.Width(), rect.Height());
            cairo_clip(fContext);
            return;
        }
        constexpr int32_t kLargest = 8192;
        // Paper gets four pixels per unit each way, so a check box of 14 units is drawn with 56
        // pixels and its curves stay smooth.
        const int32_t scale = ioPort.Kind() == PortKind::kPrinter ? 4 : 1;
        // In the other cases the image is 0 x 0. The drawing functions still run as usual and
        // return their results, such as where a label begins, but leave no pixels.
        const bool shows = ioPort.Kind() != PortKind::kMeasuring && !inRect.IsEmpty() && inRect.Width() <= kLargest &&
                           inRect.Height() <= kLargest;
        fImage = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, shows ? inRect.Width() * scale : 0,
                                            shows ? inRect.Height() * scale : 0);
        fContext = cairo_create(fImage);
        cairo_scale(fContext, scale, scale);
        // Comes after the scale, so that the offset counts in the port's units and not in the
        // image's pixels.
        cairo_translate(fContext, -inRect.left, -inRect.top);
        if (ioPort.Kind() == PortKind::kPicture) {
            SetColor(Get(kBackground));
            cairo_paint(fContext);
        }
    }
    // Delivers an image made here; the port's own image was drawn on directly and is not released.
    // The source is measured in pixels and fArea in units, so the fourfold image for paper is
    // fitted back into the element's box.
    ~Canvas() {
        cairo_destroy(fContext);
        if (!fImage) return;
        const Rect all{0, 0, cairo_image_surface_get_width(fImage), cairo_image_surface_get_height(fImage)};
        fPort.CopyImage(fImage, all, fArea, {});
        cairo_surface_destroy(fImage);
    }
    // A copy would release the context twice and deliver the image twice.
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;

    // Lets a canvas be passed straight to cairo functions.
    operator cairo_t*() const { return fContext; }

    // A Color has red in its lowest byte, then green, then blue; cairo wants each from 0 to 1.
    void SetColor(Color inColor, double inAlpha = 1) {
        cairo_set_source_rgba(fContext, (inColor & 0xFF) / 255.0, (inColor >> 8 & 0xFF) / 255.0,
                              (inColor >> 16 & 0xFF) / 255.0, inAlpha);
    }
    void Fill(const Rect& inRect, Color inColor) {
        SetColor(inColor);
        cairo_rectangle(fContext, inRect.left, inRect.top, inRect.Width(), inRect.Height());
        cairo_fill(fContext);
    }
    // Uses up the current path and leaves the colour set as the source.
    void Stroke(Color inColor, double inWidth = 1, double inAlpha = 1) {
        SetColor(inColor, inAlpha);
        cairo_set_line_width(fContext, inWidth);
        cairo_stroke(fContext);
    }

    // A rounded rectangle as the path.
    void RoundRect(const Rect& inRect, double inInset, double inRadius) {
        constexpr double quarter = std::numbers::pi / 2;
        const double left = inRect.left + inInset, top = inRect.top + inInset, right = inRect.right - inInset,
                     bottom = inRect.bottom - inInset;
        // The radius shrinks with the inset, which keeps the curves concentric, and is capped at
        // half the shorter side. A radius as large as the box therefore gives a circle: 14 wide
        // with an inset of 0.5 ends up with 6.5.
        const double radius = std::max(0.0, std::min({inRadius - inInset, (right - left) / 2, (bottom - top) / 2}));
        // Without this, cairo would join the first arc to the point where an earlier path ended.
        // The arcs then run clockwise from the top right corner.
        cairo_new_sub_path(fContext);
        cairo_arc(fContext, right - radius, top + radius, radius, -quarter, 0);
        cairo_arc(fContext, right - radius, bottom - radius, radius, 0, quarter);
        cairo_arc(fContext, left + radius, bottom - radius, radius, quarter, 2 * quarter);
        cairo_arc(fContext, left + radius, top + radius, radius, 2 * quarter, 3 * quarter);
        cairo_close_path(fContext);
    }

    // A surface with a border around it; its colour may change from top to bottom.
    void Panel(const Rect& inRect, double inRadius, Color inTop, Color inBottom, Color inBorder) {
        cairo_pattern_t* shade = cairo_pattern_create_linear(0, inRect.top, 0, inRect.bottom);
        for (const auto& [place, color] : {std::pair(0.0, inTop), std::pair(1.0, inBottom)})
            cairo_pattern_add_color_stop_rgb(shade, place, (color & 0xFF) / 255.0, (color >> 8 & 0xFF) / 255.0,
                                             (color >> 16 & 0xFF) / 255.0);
        // Half a pixel inwards, the border of width 1 covers exactly the outermost pixels instead
        // of blurring over two rows.
        RoundRect(inRect, 0.5, inRadius);
        cairo_set_source(fContext, shade);
        // Keeps the path, which the border below follows.
        cairo_fill_preserve(fContext);
        // The context holds its own reference until Stroke sets another source.
        cairo_pattern_destroy(shade);
        Stroke(inBorder);
    }

    // An open arrow head, 2 x inSize wide.
    void Chevron(double inX, double inY, double inSize, ThemeDirection inDirection, Color inColor) {
        cairo_save(fContext);
        cairo_translate(fContext, inX, inY);
        // Quarter turns clockwise from pointing right, so this depends on the order of
        // ThemeDirection: kDown is 1, kLeft 2, kUp 3.
        cairo_rotate(fContext, int(inDirection) * std::numbers::pi / 2);
        cairo_move_to(fContext, -inSize / 2, -inSize);
        cairo_line_to(fContext, inSize / 2, 0);
        cairo_line_to(fContext, -inSize / 2, inSize);
        // The points were turned as they were added, and the path is not part of the saved state,
        // so it survives. Cap and join are part of it and have to be set after this; they stay set
        // on the canvas.
        cairo_restore(fContext);
        cairo_set_line_cap(fContext, CAIRO_LINE_CAP_ROUND);
        cairo_set_line_join(fContext, CAIRO_LINE_JOIN_ROUND);
        Stroke(inColor, 1.5);
    }

private:
    Port& fPort;
    Rect fArea;
    // Null while the port's own image is drawn on; otherwise owned by the canvas.
    cairo_surface_t* fImage = nullptr;
    cairo_t* fContext;
};

void DrawButton(Canvas& ioCanvas, const Rect& inRect, ThemeState inState) {
    constexpr double kRadius = 4;
    switch (inState) {
    case ThemeState::kActive:
        ioCanvas.Panel(inRect, kRadius, Get(kButton), Get(kFace), Get(kBorder));
        // A faint shadow over the lowest row of pixels, leaving out the rounded corners at both
        // ends.
        ioCanvas.SetColor(0, 0.07);
        cairo_rectangle(ioCanvas, inRect.left + kRadius, inRect.bottom - 1, inRect.Width() - 2 * kRadius, 1);
        cairo_fill(ioCanvas);
        break;
    case ThemeState::kPressed:
        ioCanvas.Panel(inRect, kRadius, Get(kPressedButton), Get(kPressedFace), Get(kPressedBorder));
        break;
    case ThemeState::kDisabled:
        ioCanvas.Panel(inRect, kRadius, Get(kPaleFace), Get(kPaleFace), Get(kPaleBorder));
        break;
    }
}

// The box or ring of a check box or radio button, and where its label begins.
struct Indicator {
    Rect box;
    // Counted from the left of the rectangle given to PlaceIndicator, not from the box.
    int32_t label;
};

// Centres the box in the height and keeps 2 pixels free to its left. The label begins 5 pixels
// after the box: 2 + 14 + 5 = 21 in the large form, 19 in the small one.
Indicator PlaceIndicator(const Rect& inRect) {
    const int32_t size = inRect.Height() > 16 ? 14 : 12, left = inRect.left + 2;
    const int32_t top = inRect.top + (inRect.Height() - size) / 2;
    return {{left, top, left + size, top + size}, size + 7};
}

// Answers the colour of the mark.
Color DrawIndicator(Canvas& ioCanvas, const Rect& inBox, double inRadius, ThemeState inState, bool inSet) {
    // Disabled goes before set, so a disabled box has the pale face whether it is set or not, and
    // only its mark tells. A set box takes accent 4 with a border one step further on; pressing
    // moves both by one more step.
    const auto& accents = GetThemeAccents();
    const bool pressed = inState == ThemeState::kPressed;
    if (inState == ThemeState::kDisabled)
        ioCanvas.Panel(inBox, inRadius, Get(kPaleFace), Get(kPaleFace), Get(kPaleBorder));
    else if (inSet)
        ioCanvas.Panel(inBox, inRadius, accents[pressed ? 5 : 4], accents[pressed ? 5 : 4], accents[pressed ? 6 : 5]);
    else {
        const Color face = Get(pressed ? kPressedFace : kButton);
        ioCanvas.Panel(inBox, inRadius, face, face, Get(pressed ? kPressedBorder : kBoxBorder));
    }
    return inState == ThemeState::kDisabled ? Get(kPaleGlyph) : Get(kSelectedMenuText);
}

// Starts 4 pixels from either side, which leaves 6 in a box of 14 and 4 in one of 12. Both sizes
// are even, so the middle falls between two rows and the line of width 2 fills them exactly.
void DrawDash(Canvas& ioCanvas, const Rect& inBox, Color inColor) {
    cairo_move_to(ioCanvas, inBox.left + 4, (inBox.top + inBox.bottom) / 2.0);
    cairo_line_to(ioCanvas, inBox.right - 4, (inBox.top + inBox.bottom) / 2.0);
    ioCanvas.Stroke(inColor, 2);
}

} // namespace

void DrawThemeBackground(Port& ioPort, const Rect& inRect) { ioPort.FillRect(inRect, {.fore = Get(kBackground)}); }

int32_t DrawThemeCheckBox(Port& ioPort, const Rect& inRect, ThemeState inState, ThemeValue inValue) {
    const auto [box, label] = PlaceIndicator(inRect);
    // Covers the box alone. The background and the label's part of inRect are left as they are.
    Canvas canvas(ioPort, box);
    // A mixed value counts as set, so the dash lies on the accent colour too.
    const Color mark = DrawIndicator(canvas, box, 3, inState, inValue != ThemeValue::kOff);
    if (inValue == ThemeValue::kMixed) DrawDash(canvas, box, mark);
    if (inValue == ThemeValue::kOn) {
        // The tick is laid out for a box of 14 and scaled for the small form, where 3.6 becomes
        // about 3.1.
        const double unit = box.Width() / 14.0;
        cairo_move_to(canvas, box.left + 3.6 * unit, box.top + 7.2 * unit);
        cairo_line_to(canvas, box.left + 6 * unit, box.top + 9.6 * unit);
        cairo_line_to(canvas, box.left + 10.4 * unit, box.top + 4.6 * unit);
        cairo_set_line_cap(canvas, CAIRO_LINE_CAP_ROUND);
        cairo_set_line_join(canvas, CAIRO_LINE_JOIN_ROUND);
        canvas.Stroke(mark, 2);
    }
    return label;
}

int32_t DrawThemeRadioButton(Port& ioPort, const Rect& inRect, ThemeState inState, ThemeValue inValue) {
    const auto [box, label] = PlaceIndicator(inRect);
    Canvas canvas(ioPort, box);
    // The box's width as the radius is cut down to half of it, which makes the ring round.
    const Color mark = DrawIndicator(canvas, box, box.Width(), inState, inValue != ThemeValue::kOff);
    if (inValue == ThemeValue::kMixed) DrawDash(canvas, box, mark);
    if (inValue == ThemeValue::kOn) {
        // Insetting by 0.32 of the width leaves a dot of about 5 pixels in a ring of 14; the
        // radius is capped here as well.
        canvas.RoundRect(box, box.Width() * 0.32, box.Width());
        canvas.SetColor(mark);
        cairo_fill(canvas);
    }
    return label;
}

void DrawThemeButton(Port& ioPort, const Rect& inRect, ThemeState inState) {
    Canvas canvas(ioPort, inRect);
    DrawButton(canvas, inRect, inState);
}

void DrawThemeDefaultButton(Port& ioPort, const Rect& inRect, ThemeState inState) {
    Canvas canvas(ioPort, inRect);
    const auto& accents = GetThemeAccents();
    const bool pressed = inState == ThemeState::kPressed;
    // The same accent steps as for a set check box.
    canvas.Panel(inRect, 4, accents[pressed ? 5 : 4], accents[pressed ? 5 : 4], accents[pressed ? 6 : 5]);
}

void DrawThemeToolButton(Port& ioPort, const Rect& inRect, ThemeState inState, ThemeValue inValue,
                         bool inIsUnderMouse) {
    constexpr double radius = 4;
    const auto& accents = GetThemeAccents();
    // Wipes out the look of an earlier state. This has to precede the canvas, whose image may
    // reach the port later.
    DrawThemeBackground(ioPort, inRect);
    if (inState == ThemeState::kDisabled) return;
    Canvas canvas(ioPort, inRect);
    const bool isDarker = inIsUnderMouse || inState == ThemeState::kPressed;
    if (inValue != ThemeValue::kOff) {
        const bool isOn = inValue == ThemeValue::kOn;
        // The flags add up to a step among the accents: mixed is 0, on is 1, and the mouse or a
        // press adds 1. The border is one step further, at most 3, so all of these lie on the
        // background's side.
        const Color face = accents[size_t(isOn + isDarker)];
        return canvas.Panel(inRect, radius, face, face, accents[size_t(isOn + isDarker + 1)]);
    }
    // Switched off and left alone, the button is just background.
    if (!isDarker) return;
    canvas.RoundRect(inRect, 0, radius);
    canvas.SetColor(Get(inState == ThemeState::kPressed ? kPressedFace : kHotFace));
    cairo_fill(canvas);
}

void DrawThemePopUpButton(Port& ioPort, const Rect& inRect, ThemeState inState) {
    Canvas canvas(ioPort, inRect);
    DrawButton(canvas, inRect, inState);
    // The arrows stand 11 pixels from the right end, or in the middle of a button narrower than
    // 22.
    const double x = inRect.right - std::min(11.0, inRect.Width() / 2.0), y = (inRect.top + inRect.bottom) / 2.0;
    const Color color = inState == ThemeState::kDisabled ? Get(kPaleGlyph) : Get(kGlyph);
    // Turned upright, a chevron of size 3 is 3 high, so the pair covers 5 to 2 above the middle
    // and 2 to 5 below it.
    canvas.Chevron(x, y - 3.5, 3, ThemeDirection::kUp, color);
    canvas.Chevron(x, y + 3.5, 3, ThemeDirection::kDown, color);
}

// Draws the arrow alone. Before it is drawn in another direction the caller has to restore the
// background, or on a port with an image both arrows would show.
void DrawThemeDisclosure(Port& ioPort, const Rect& inRect, ThemeDirection inDirection) {
    Canvas canvas(ioPort, inRect);
    canvas.Chevron((inRect.left + inRect.right) / 2.0, (inRect.top + inRect.bottom) / 2.0, 3.5, inDirection,
                   Get(kGlyph));
}

void DrawThemeDropDownArrow(Port& ioPort, const Rect& inRect, ThemeState inState) {
    Canvas canvas(ioPort, inRect);
    // Only a pressed arrow gets a face; otherwise the field shows through around it.
    if (inState == ThemeState::kPressed) {
        canvas.RoundRect(inRect, 0, 3);
        canvas.SetColor(Get(kPressedFace));
        cairo_fill(canvas);
    }
    canvas.Chevron((inRect.left + inRect.right) / 2.0, (inRect.top + inRect.bottom) / 2.0, 3.5, ThemeDirection::kDown,
                   inState == ThemeState::kDisabled ? Get(kPaleGlyph) : Get(kGlyph));
}

void DrawThemeListHeader(Port& ioPort, const Rect& inRect, ThemeState inState, ThemeOrder inOrder) {
    Canvas canvas(ioPort, inRect);
    const bool pressed = inState == ThemeState::kPressed;
    // Pressed goes first; otherwise the column that the list is ordered by gets a face of its own.
    canvas.Fill(inRect, Get(pressed ? kPressedFace : inOrder == ThemeOrder::kNone ? kPaleFace : kFace));
    canvas.Fill({inRect.left, inRect.bottom - 1, inRect.right, inRect.bottom}, Get(kBorder));
    // The divider stops 3 pixels short of the top and bottom.
    canvas.Fill({inRect.right - 1, inRect.top + 3, inRect.right, inRect.bottom - 3}, Get(kLine));
    if (inOrder == ThemeOrder::kNone) return;
    canvas.Chevron(inRect.right - 10, (inRect.top + inRect.bottom) / 2.0, 3,
                   inOrder == ThemeOrder::kRising ? ThemeDirection::kUp : ThemeDirection::kDown,
                   inState == ThemeState::kDisabled ? Get(kPaleGlyph) : Get(kGlyph));
}

void DrawThemeEditField(Port& ioPort, const Rect& inRect, ThemeState inState) {
    Canvas canvas(ioPort, inRect);
    const bool disabled = inState == ThemeState::kDisabled;
    const Color fill = Get(disabled ? kPaleFace : kField);
    // Fills the whole box, so the text has to be drawn afterwards.
    canvas.Panel(inRect, 4, fill, fill, Get(disabled ? kPaleBorder : kBorder));
}

void DrawThemeFrame(Port& ioPort, const Rect& inRect) {
    Canvas canvas(ioPort, inRect);
    // Only the outline is stroked; what lies inside stays.
    canvas.RoundRect(inRect, 0.5, 3);
    canvas.Stroke(Get(kLine));
}

void DrawThemeFocusRing(Port& ioPort, const Rect& inRect) {
    Canvas canvas(ioPort, inRect);
    // Inset by 1 and 2 wide, the ring covers the outer two pixels of the box and nothing beyond
    // it. It is slightly transparent, so the border below it shines through.
    canvas.RoundRect(inRect, 1, 5);
    canvas.Stroke(Get(kFocus), 2, 0.8);
}

void DrawThemeSeparator(Port& ioPort, const Rect& inRect) {
    // For a height of 21 this picks row 10, with ten rows on either side.
    const int32_t x = (inRect.left + inRect.right) / 2, y = (inRect.top + inRect.bottom) / 2;
    ioPort.FillRect(IsHorizontal(inRect) ? Rect{inRect.left, y, inRect.right, y + 1}
                                         : Rect{x, inRect.top, x + 1, inRect.bottom},
                    {.fore = Get(kLine)});
}

void DrawThemeProgress(Port& ioPort, const Rect& inRect) {
    Canvas canvas(ioPort, inRect);
    // The caller passes the finished part, which may be very narrow; at 2 pixels wide the radius
    // drops to 1.
    canvas.RoundRect(inRect, 0, 3);
    canvas.SetColor(GetThemeAccents()[4]);
    cairo_fill(canvas);
}

void DrawThemeGrip(Port& ioPort, const Rect& inRect) {
    constexpr int32_t kDot = 2, kStep = 4;
    DrawThemeBackground(ioPort, inRect);
    const bool across = IsHorizontal(inRect);
    const int32_t depth = across ? inRect.Height() : inRect.Width(), length = across ? inRect.Width() : inRect.Height();
    // Two rows of dots, 6 pixels deep together, are centred in the depth: at 12 they begin at 3
    // and 7.
    const int32_t start = (depth - kDot - kStep) / 2;
    // Leaves at least one pixel free after the last dot. A length of 12 has room for dots at 2 and
    // 6, as one at 10 would touch the end.
    for (int32_t along = 2; along + kDot <= length - 1; along += kStep)
        for (int32_t side : {start, start + kStep}) {
            const int32_t x = inRect.left + (across ? along : side), y = inRect.top + (across ? side : along);
            ioPort.FillRect({x, y, x + kDot, y + kDot}, {.fore = Get(kBorder)});
        }
}

void DrawThemeSplitter(Port& ioPort, const Rect& inRect) {
    Canvas canvas(ioPort, inRect);
    const bool across = IsHorizontal(inRect);
    // A short splitter gets a shorter grip: a length of 20 gives 16, with 2 free at each end.
    const int32_t length = across ? inRect.Width() : inRect.Height(), grip = std::min(28, length - 4);
    const int32_t start = (across ? inRect.left : inRect.top) + (length - grip) / 2;
    // The fills come before the grip's path is built, because Fill would paint a waiting path
    // along with its rectangle and use it up.
    canvas.Fill(inRect, Get(kBackground));
    if (across) {
        canvas.Fill({inRect.left, inRect.top, inRect.right, inRect.top + 1}, Get(kLine));
        canvas.Fill({inRect.left, inRect.bottom - 1, inRect.right, inRect.bottom}, Get(kLine));
        // The inset keeps the grip clear of the lines on both edges; a splitter 6 thick has a grip
        // 3 thick. The path is filled after the branches.
        canvas.RoundRect({start, inRect.top, start + grip, inRect.bottom}, 1.5, 3);
    } else {
        canvas.Fill({inRect.left, inRect.top, inRect.left + 1, inRect.bottom}, Get(kLine));
        canvas.Fill({inRect.right - 1, inRect.top, inRect.right, inRect.bottom}, Get(kLine));
        canvas.RoundRect({inRect.left, start, inRect.right, start + grip}, 1.5, 3);
    }
    canvas.SetColor(Get(kThumb));
    cairo_fill(canvas);
}

void DrawThemeMenuBar(Port& ioPort, const Rect& inRect) {
    DrawThemeBackground(ioPort, inRect);
    ioPort.FillRect({inRect.left, inRect.bottom - 1, inRect.right, inRect.bottom}, {.fore = Get(kLine)});
}

void DrawThemeMenuTitle(Port& ioPort, const Rect& inRect, ThemeState inState) {
    const Rect inside{inRect.left, inRect.top, inRect.right, inRect.bottom - 1}; // the bar's lower edge stays
    ioPort.FillRect(inside, {.fore = Get(inState == ThemeState::kPressed ? kStrongHighlight : kBackground)});
}

void DrawThemeMenuBackground(Port& ioPort, const Rect& inRect) {
    ioPort.FillRect(inRect, {.fore = Get(kMenuBackground)});
    ioPort.FrameRect(inRect, 1, {.fore = Get(kBorder)});
}

void DrawThemeMenuItem(Port& ioPort, const Rect& inRect, ThemeState inState) {
    // Removes an earlier highlight and gives the menu's colour to the corners that the rounded
    // highlight leaves free.
    ioPort.FillRect(inRect, {.fore = Get(kMenuBackground)});
    if (inState != ThemeState::kPressed) return;
    Canvas canvas(ioPort, inRect);
    canvas.RoundRect(inRect, 0, 4);
    canvas.SetColor(Get(kStrongHighlight));
    cairo_fill(canvas);
}

void DrawThemeScrollBar(Port& ioPort, const Rect& inRect, const ThemeScrollBar& inBar) {
    const bool across = IsHorizontal(inRect);
    const ScrollBarPlaces places = PlaceThemeScrollBar(inRect, inBar);
    // Arrows turn pale when the bar is disabled and also when there is nothing to scroll.
    const bool scrolls = inBar.enabled && places.thumbEnd;
    // Turns distances from the start of the bar, as in ScrollBarPlaces, into a rectangle across
    // its full thickness.
    const auto part = [&](int32_t from, int32_t to) {
        return across ? Rect{inRect.left + from, inRect.top, inRect.left + to, inRect.bottom}
                      : Rect{inRect.left, inRect.top + from, inRect.right, inRect.top + to};
    };
    Canvas canvas(ioPort, inRect);
    canvas.Fill(inRect, Get(kTrack));
    canvas.Fill(across ? Rect{inRect.left, inRect.top, inRect.right, inRect.top + 1}
                       : Rect{inRect.left, inRect.top, inRect.left + 1, inRect.bottom},
                Get(kLine));
    if (places.thumbEnd) {
        // Drawn 3 pixels smaller on each side than the area that answers to the mouse. In a bar 15
        // thick that leaves 9, and the capped radius of 4.5 makes the ends round.
        canvas.RoundRect(part(places.thumb, places.thumbEnd), 3, 12);
        canvas.SetColor(Get(!inBar.enabled                        ? kPaleThumb
                            : inBar.pressed == ScrollPart::kThumb ? kPressedThumb
                                                                  : kThumb));
        cairo_fill(canvas);
    }
    const auto arrow = [&](const Rect& rect, ScrollPart which, ThemeDirection direction) {
        if (inBar.pressed == which) canvas.Fill(rect, Get(kPressedFace));
        // The flag adds half a pixel across the bar, away from the line at its top or left edge:
        // in an upright bar 15 wide the arrow is centred at 8 instead of 7.5.
        canvas.Chevron((rect.left + rect.right + !across) / 2.0, (rect.top + rect.bottom + across) / 2.0, 3, direction,
                       Get(scrolls ? kGlyph : kPaleGlyph));
    };
    arrow(part(0, places.track), ScrollPart::kLineBack, across ? ThemeDirection::kLeft : ThemeDirection::kUp);
    // The last part runs to the full length of the bar, so it has the same size as the first.
    arrow(part(places.trackEnd, across ? inRect.Width() : inRect.Height()), ScrollPart::kLineForward,
          across ? ThemeDirection::kRight : ThemeDirection::kDown);
}

} // namespace platform
