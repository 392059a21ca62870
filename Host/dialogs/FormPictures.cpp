/*
 * Draws texts, pictures and strokes inside the bounds that placing gave them, and passes the
 * bounds, drawing, input and idle time of an area on to its content. Input for an area goes
 * through Send, which turns the content's answer into what the form understands. An area without
 * content still draws its frame, and answers that nothing happened.
 */
#include "Host/dialogs/FormPictures.h"

#include "Platform/drawing/Pictures.h"
#include "Platform/text/Unicode.h"

namespace host {

using platform::Event;
using platform::Rect;
using platform::ThemeColor;

// ---- Texts ----

void FormLabel::SetNumber(double number) {
    // Kept beside the text, so that GetNumber doesn't depend on how the format rounds it.
    fNumber = number;
    SetText(WriteNumber(number));
}

Size FormLabel::MeasureSelf() {
    const std::vector<std::u16string> lines = WrapText(fTitle.text, GetFont(), Width());
    int32_t widest = 0;
    for (const std::u16string& line : lines) widest = std::max(widest, TextWidth(line, GetFont()));
    // "lines" is a least count that keeps room for longer texts set later: "lines=3" with a text
    // of one line measures three lines high and at least the full wrapping width. A text of five
    // lines still gets five.
    const int32_t count = std::max(int32_t(lines.size()), fLine.Number("lines", 1));
    return {fLine.Has("lines") ? std::max(widest, Width()) : widest, count * LineHeight(GetFont())};
}

void FormLabel::Draw(platform::Port& port, const FormObject*) {
    const int32_t height = LineHeight(GetFont());
    int32_t top = fBounds.top;
    // Wrapped again to the width that was really given, which may differ from the one it was
    // measured with.
    for (const std::u16string& line : WrapText(fTitle.text, GetFont(), std::max(fBounds.Width(), 1))) {
        // A line that would be cut off at the bottom is left out with all after it: at a line
        // height of 18, a box 50 high shows two.
        if (top + height > fBounds.bottom) return;
        DrawLine(port, line, {fBounds.left, top, fBounds.right, top + height}, TextColor(), Align::kLeft, GetFont());
        top += height;
    }
}

// ---- Pictures and lines ----

static void DrawPaper(platform::Port& port, const Rect& bounds) {
    port.FillRect(bounds, {.fore = 0xFFFFFF});
    port.FrameRect(bounds, 1, {.fore = GetThemeColor(ThemeColor::kBorder)});
}

void FormPicture::Draw(platform::Port& port, const FormObject*) {
    DrawPaper(port, fBounds);
    const std::optional<Rect> frame = platform::PictureFrame(fPicture);
    if (!frame || frame->IsEmpty()) return;
    const int32_t width = fBounds.Width() - 8, height = fBounds.Height() - 8;
    // The 1.0 keeps small pictures at their own size. In bounds of 120 by 80 the room is 112 by
    // 72, so a picture of 224 by 72 is scaled by 0.5 to 112 by 36, and starts 4 from the left and
    // 22 from the top.
    const double scale = std::min({1.0, double(width) / frame->Width(), double(height) / frame->Height()});
    const int32_t shownWidth = int32_t(frame->Width() * scale), shownHeight = int32_t(frame->Height() * scale);
    const int32_t left = fBounds.left + (fBounds.Width() - shownWidth) / 2;
    const int32_t top = fBounds.top + (fBounds.Height() - shownHeight) / 2;
    platform::DrawPicture(fPicture, port, {left, top, left + shownWidth, top + shownHeight});
}

void FormDrawing::PlaceSelf() {
    // Each gets the whole frame as its bounds, so that its coordinates count from the frame's
    // upper left corner.
    for (const auto& line : fObjects) line->Place(fBounds);
}

void FormStroke::Draw(platform::Port& port, const FormObject*) {
    const std::vector<int32_t> from = fLine.Numbers("from"), to = fLine.Numbers("to");
    if (from.size() < 2 || to.size() < 2) return;
    port.DrawLine({fBounds.left + from[0], fBounds.top + from[1]}, {fBounds.left + to[0], fBounds.top + to[1]},
                  fLine.Number("pen", 1), {.fore = TextColor()});
}

// ---- Areas ----

static QoRect ToQo(const Rect& rect) { return {rect.left, rect.top, rect.right, rect.bottom}; }

void FormArea::Idle() {
    if (fContent) fContent->Idle();
}

void FormArea::PlaceSelf() {
    if (fContent) fContent->SetBounds(ToQo(fBounds));
}

void FormArea::Draw(platform::Port& port, const FormObject*) {
    if (fContent) fContent->Draw(port);
    // The frame lies one unit outside the bounds, because the content may use all of them.
    port.FrameRect({fBounds.left - 1, fBounds.top - 1, fBounds.right + 1, fBounds.bottom + 1}, 1,
                   {.fore = GetThemeColor(ThemeColor::kBorder)});
}

Happened FormArea::Send(const Event& event, platform::Point where) {
    const int32_t answer = fContent ? fContent->HandleInput(event, where) : kQoNotHandled;
    // A Tab that leaves the content counts as nothing happened, just like input it didn't handle,
    // so the caller can tell that the key is still free.
    return answer == kQoNotHandled || answer == kQoTabLeaves || answer == kQoShiftTabLeaves ? Happened::kNothing
                                                                                            : Happened::kHandled;
}

Happened FormArea::Press(platform::Point where, const Event& event) { return Send(event, where); }
Happened FormArea::Drag(platform::Point where) { return Send({.kind = Event::kMouseMoved}, where); }
Happened FormArea::Release(platform::Point where) { return Send({.kind = Event::kMouseUp}, where); }
Happened FormArea::Wheel(int32_t steps) {
    // Wheel is told no position, so a point just inside the upper left corner stands in for it.
    return Send({.kind = Event::kWheel, .steps = int16_t(steps)}, {fBounds.left + 1, fBounds.top + 1});
}
Happened FormArea::Key(const Event& event) { return Send(event, {}); }

void FormArea::GainKeys() {
    if (fContent) fContent->Activate(true, false);
}

void FormArea::LoseKeys() {
    if (fContent) fContent->Activate(false, false);
}

} // namespace host
