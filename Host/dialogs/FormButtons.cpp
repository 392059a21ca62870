#include "Host/dialogs/FormButtons.h"

#include <numeric>

namespace host {

using platform::Rect;
using platform::ThemeValue;

Happened FormPressed::Press(platform::Point, const platform::Event&) {
    fIsPressed = true;
    return Happened::kHandled;
}

Happened FormPressed::Drag(platform::Point where) {
    fIsPressed = fBounds.Contains(where);
    return Happened::kHandled;
}

Happened FormPressed::Release(platform::Point where) {
    fIsPressed = false;
    return fBounds.Contains(where) ? Activate() : Happened::kHandled;
}

// It acts when the space bar is let go. One that was pressed elsewhere, in the menu that has opened the form perhaps,
// means nothing here.
Happened FormPressed::Key(const platform::Event& event) {
    using platform::Event;
    if (event.key != platform::kSpaceKey || (event.kind != Event::kKeyDown && event.kind != Event::kKeyUp))
        return Happened::kNothing;
    const bool wasPressed = std::exchange(fIsPressed, event.kind == Event::kKeyDown);
    return wasPressed && !fIsPressed ? Activate() : Happened::kHandled;
}

// ---- Push buttons ----

Size FormButton::MeasureSelf() { return {std::max(80, TextWidth(fTitle.text) + 28), kControlHeight}; }

void FormButton::Draw(platform::Port& port, const FormObject* focus) {
    const bool isMain = IsDefault() && enabled;
    if (isMain)
        DrawThemeDefaultButton(port, fBounds, State(fIsPressed));
    else
        DrawThemeButton(port, fBounds, State(fIsPressed));
    const platform::Color color = isMain ? GetThemeColor(platform::ThemeColor::kSelectedMenuText) : TextColor();
    DrawTitle(port, fTitle, fBounds, color, Align::kCenter);
    if (focus == this) DrawThemeFocusRing(port, fBounds);
}

// ---- Check boxes and radio buttons ----

constexpr int32_t kStrokeWidth = 70;

void FormCheck::SetNumber(double number) {
    const int32_t value = number == 2 ? 2 : number != 0;
    if (value != fValue) fWasOff = value == 0;
    fValue = value;
}

// The first press switches what was off on, what was on off, and what was mixed on. Only some come back to mixed.
Happened FormCheck::Activate() {
    const int32_t before = fValue;
    if (IsRadio() || !canBeMixed)
        fValue = IsRadio() || !fValue;
    else
        fValue = (fValue + (fWasOff ? 1 : 2)) % 3;
    return fValue == before ? Happened::kHandled : Happened::kChanged;
}

Size FormCheck::MeasureSelf() {
    constexpr int32_t kIndicator = 24;
    if (fLine.Has("stroke")) return {kIndicator + kStrokeWidth, kCheckHeight};
    return {kIndicator + TextWidth(fTitle.text) + 4, kCheckHeight};
}

void FormCheck::Draw(platform::Port& port, const FormObject* focus) {
    const auto draw = IsRadio() ? platform::DrawThemeRadioButton : platform::DrawThemeCheckBox;
    const int32_t label = draw(port, fBounds, State(fIsPressed), ThemeValue(fValue));
    const Rect box{fBounds.left + label, fBounds.top, fBounds.right, fBounds.bottom};
    if (fLine.Has("stroke"))
        DrawStroke(port, box);
    else
        DrawTitle(port, fTitle, box, TextColor());
    if (focus == this) DrawThemeFocusRing(port, {box.left - 4, box.top, box.right, box.bottom});
}

// Lines and the gaps between them, in turn.
void FormCheck::DrawStroke(platform::Port& port, const Rect& box) const {
    const std::vector<int32_t> parts = fLine.Numbers("stroke");
    const int32_t thin = fLine.Number("thin"); // such a part of a point is a paler line
    const platform::Ink ink{.fore = thin == 4   ? GetThemeColor(platform::ThemeColor::kBorder)
                                    : thin == 2 ? GetThemeColor(platform::ThemeColor::kDisabledText)
                                                : TextColor()};
    const int32_t dot = fLine.Has("dotted") ? 2 : kStrokeWidth;
    int32_t top = (box.top + box.bottom - std::accumulate(parts.begin(), parts.end(), 0)) / 2;
    for (size_t i = 0; i < parts.size(); top += parts[i++])
        for (int32_t x = 0; i % 2 == 0 && x < kStrokeWidth; x += 2 * dot)
            port.FillRect({box.left + x, top, box.left + std::min(x + dot, kStrokeWidth), top + parts[i]}, ink);
}

} // namespace host
