/*
 * Handles typed input in a form, as plain text, as a number within limits, or with a list to
 * choose from. Mouse and key events are turned into the coordinates and commands of the inner text
 * field, or go to the scroll bar of a tall one. Edits stay unreported until DoneTyping() compares
 * the text with fDone, the last one that the dialog knows. The combo builds on this and reports a
 * choice from its list at once.
 */
#include "Host/dialogs/FormFields.h"

#include "Host/dialogs/FormLists.h"
#include "Platform/desktop/Clock.h"
#include "Platform/desktop/Keyboard.h"
#include "Platform/desktop/Settings.h"
#include "Platform/desktop/TypedNumber.h"

#include <algorithm>

namespace host {

using platform::Event;
using platform::Rect;

// Space to the left and right of the text, inside the bounds.
constexpr int32_t kInset = 7;

static platform::TextFormat FieldFormat(bool enabled) {
    const platform::Font& font = FormFont();
    const auto color = enabled ? platform::ThemeColor::kText : platform::ThemeColor::kDisabledText;
    return {font.Family(), font.Size(), font.Style(), GetThemeColor(color)};
}

FormField::FormField(const FormLine& line)
    : FormObject(line),
      fField({.multiLine = line.Number("lines", 1) > 1, .password = line.Has("password")}, FieldFormat(true)) {}

// ---- What it holds ----

std::optional<double> FormField::GetTypedNumber() const { return platform::ReadTypedNumber(GetText(), fFormat); }

void FormField::SetNumber(double number) { SetText(WriteNumber(number)); }

// Dialogs write to the field that their user has just come to, whose text is selected to be typed over. So is a text
// that takes the place of one that was done.
void FormField::SetText(std::u16string_view text) {
    // Both conditions are read before the text is replaced, since they describe the old text and
    // its selection.
    const bool isSelected = !fField.GetSelection().IsEmpty() && fField.GetSelection().Length() == fField.GetLength();
    const bool isNext = text != fField.GetText() && fField.GetText() == fDone;
    if (text != fField.GetText()) fField.SetText(text);
    if (isSelected || isNext) fField.SelectAll();
    // Text set by the program counts as known, so DoneTyping() won't report it. This comes last
    // because DoneTyping() passes a view of fDone itself as the text.
    fDone = fField.GetText();
}

// The number that it shows takes the new format.
void FormField::SetFormat(std::u16string format) {
    FormObject::SetFormat(std::move(format));
    // An empty field stays empty; GetNumber() would give 0 for it, and a 0 would appear.
    if (!fField.GetText().empty()) SetNumber(GetNumber());
}

void FormField::SetEnterable(bool enterable) {
    platform::TextFieldOptions options = fField.GetOptions();
    options.readOnly = !enterable;
    fField.SetOptions(options);
}

void FormField::Type(std::u16string_view text) {
    // fDone is left alone, so the next DoneTyping() sees a change if the text differs.
    fField.SelectAll();
    fField.Type(text);
}

// Reports each edit once, as fDone then catches up. With limits 1 and 99, a typed 150 becomes 99
// and is reported as changed; text without a number is replaced by fDone and isn't.
Happened FormField::DoneTyping() {
    if (fField.GetText() == fDone) return Happened::kHandled;
    if (IsNumber()) {
        const std::optional<double> typed = GetTypedNumber();
        if (!typed) return SetText(fDone), Happened::kHandled;
        // Named with its class because a combo's SetNumber() would take the number for an item's
        // place in its list.
        FormField::SetNumber(std::clamp(*typed, minimum, maximum));
        fField.SelectAll(); // for the next one
    }
    fDone = fField.GetText();
    return Happened::kChanged;
}

// ---- Place ----

Size FormField::MeasureSelf() {
    const int32_t lines = fLine.Number("lines", 1);
    // The 10 is the inset of 5 above and below that TextBox() takes off a tall field.
    const int32_t height = lines > 1 ? lines * LineHeight(FormFont()) + 10 : kControlHeight;
    return {IsNumber() ? 80 : 200, height};
}

Rect FormField::TextBox() const {
    // A tall field leaves room for the scroll bar even while there is nothing to scroll, so the
    // text's width stays the same when the bar appears. From 100 to 300, a plain field of one line
    // has its text from 107 to 293.
    const int32_t inset = IsTall() ? 5 : 2, right = IsTall() ? FormScrollBar::Width() : ButtonWidth();
    return {fBounds.left + kInset, fBounds.top + inset, fBounds.right - kInset - right, fBounds.bottom - inset};
}

void FormField::PlaceSelf() {
    fField.SetSize(TextBox().Width(), TextBox().Height());
    fBar.Place({fBounds.left, fBounds.top + 1, fBounds.right - 1, fBounds.bottom - 1});
}

FormScrollBar::Range FormField::Range() const {
    return {fField.GetScroll().y, fField.GetTextSize().y, TextBox().Height(), LineHeight(FormFont()), enabled};
}

void FormField::ScrollTo(int32_t top) { fField.ScrollBy(0, top - fField.GetScroll().y); }

void FormField::Draw(platform::Port& port, const FormObject* focus) {
    // The colour is part of the text's format, so it has to follow when the field is enabled or
    // disabled. The check avoids a format change at every drawing.
    if (fField.GetFormats({}).front().color != TextColor())
        fField.ChangeFormat({0, fField.GetLength()},
                            [this](platform::TextFormat& format) { format.color = TextColor(); });
    DrawThemeEditField(port, fBounds, State());
    if (IsTall() && Range().Most()) fBar.Draw(port, Range());
    if (focus == this) DrawThemeFocusRing(port, fBounds);
    fField.Draw(port, {TextBox().left, TextBox().top}, focus == this);
}

// ---- Input ----

platform::Cursor FormField::CursorAt(platform::Point where) const {
    // The inset cancels the one in TextBox(), so the arrow begins exactly where the button or the
    // scroll bar's room does.
    return where.x < TextBox().right + kInset ? platform::Cursor::kText : platform::Cursor::kArrow;
}

Happened FormField::Press(platform::Point where, const Event& event) {
    if (IsTall() && Range().Most() && fBar.GetBounds().Contains(where)) {
        ScrollTo(fBar.Press(where, Range()));
        return Happened::kHandled;
    }
    constexpr int32_t trembling = 4;
    // Measured from the previous press, on each axis by itself: 4 across and 4 down is still near,
    // 5 across is not.
    const bool isNear = std::max(std::abs(where.x - fLastPlace.x), std::abs(where.y - fLastPlace.y)) <= trembling;
    const bool isNext = event.when - fLastClick <= platform::CurrentSettings().doubleClickTicks && isNear;
    // Three quick presses in one place count 1, 2, 3; one that is late or too far away starts
    // again at 1.
    fClicks = isNext ? fClicks + 1 : 1;
    fLastClick = event.when;
    fLastPlace = where;
    fField.Click({where.x - TextBox().left, where.y - TextBox().top}, fClicks,
                 event.modifiers & platform::kShiftModifier);
    return Happened::kHandled;
}

Happened FormField::Drag(platform::Point where) {
    // A drag that began on the bar stays with it, wherever the pointer goes.
    if (fBar.IsPressed())
        ScrollTo(fBar.Drag(where, Range()));
    else
        fField.DragTo({where.x - TextBox().left, where.y - TextBox().top});
    return Happened::kHandled;
}

Happened FormField::Release(platform::Point) {
    // Asked before the bar is released, so that the end of a scroll isn't passed on as the end of
    // a selection.
    if (!fBar.IsPressed()) fField.Release(platform::Desktop::Current().Input().keys[platform::kOptionKey]);
    fBar.Release();
    return Happened::kHandled;
}

Happened FormField::Wheel(int32_t steps) {
    // Three lines for each step, and positive steps go towards the top: 2 steps take 6 lines off
    // the scroll position.
    if (IsTall()) ScrollTo(fField.GetScroll().y - 3 * steps * LineHeight(FormFont()));
    return Happened::kHandled;
}

std::optional<Rect> FormField::GetCaret() const {
    const Rect caret = fField.GetCaretBox();
    const platform::Point at{TextBox().left, TextBox().top};
    return Rect{caret.left + at.x, caret.top + at.y, caret.right + at.x, caret.bottom + at.y};
}

Happened FormField::RunShortcut(const Event& event) {
    const bool shift = event.modifiers & platform::kShiftModifier;
    // Translated without modifiers, so the letter is the same with Shift held; that is why undo
    // and redo are told apart by the flag.
    switch (platform::Keyboard::Current().Translate(event.key, 0)) {
    case u'a': fField.SelectAll(); break;
    case u'c': fField.Copy(); break;
    case u'x': fField.Cut(); break;
    case u'v': fField.Paste(); break;
    case u'z': shift ? fField.Redo() : fField.Undo(); break;
    case u'y': fField.Redo(); break;
    default: return Happened::kNothing;
    }
    return Happened::kHandled;
}

Happened FormField::Key(const Event& event) {
    if (event.kind == Event::kCompose) fField.Compose(event.text, event.caret);
    const std::u16string typed = Accepted(event.text);
    if (event.kind == Event::kText && !typed.empty()) fField.Type(typed);
    if (event.kind != Event::kKeyDown) return Happened::kHandled;
    const bool command = event.modifiers & platform::kCommandModifier;
    // These come before the shortcuts, because the command modifier changes what such a key does
    // and is passed along.
    if (const platform::TextKey key = platform::TextKeyOf(event.key); key != platform::TextKey::kNone) {
        fField.Press(key, event.modifiers & platform::kShiftModifier, command);
        return Happened::kHandled;
    }
    if (command) return RunShortcut(event);
    // Return first hands over the changed text. Pressed again with nothing new, it falls through,
    // and in a field of one line the form can press its default button.
    if (event.text == u"\r" && fLine.Has("goes") && fField.GetText() != fDone) return DoneTyping();
    // Tab, Escape and, in a field of one line, Return are left to the form. A character that
    // Accepted() drops still counts as handled below.
    if (event.text.empty() || (event.text[0] < u' ' && !(IsTall() && event.text == u"\r"))) return Happened::kNothing;
    if (!typed.empty()) fField.Type(typed);
    return Happened::kHandled;
}

std::u16string FormField::Accepted(std::u16string_view typed) const {
    std::u16string accepted(typed);
    if (!IsNumber() && !fLine.Has("digits")) return accepted;
    // A minus passes only at the very start and if the minimum is below 0. With a minimum of -10,
    // "-5" typed over a full selection stays whole; typed after other text it becomes "5".
    const bool isFirst = fField.GetSelection().begin == 0;
    std::erase_if(accepted, [&](char16_t character) {
        return !platform::IsOfTypedNumber(character, fFormat) || (character == u'-' && !(isFirst && minimum < 0));
    });
    return accepted;
}

// ---- With a list ----

FormCombo::FormCombo(const FormLine& line) : FormField(line), fItems(ReadItems(line)) {}

double FormCombo::GetNumber() const {
    // The match is exact and the first of equal texts wins. Places count from 1, so the third item
    // gives 3.
    const auto found = std::ranges::find(fItems, GetText(), &FormItem::text);
    return found == fItems.end() ? 0 : double(found - fItems.begin()) + 1;
}

void FormCombo::SetNumber(double number) {
    // Numbers outside the list, 0 among them, leave the text as it is.
    if (number >= 1 && number <= double(fItems.size())) SetText(fItems[size_t(number) - 1].text);
}

void FormCombo::Draw(platform::Port& port, const FormObject* focus) {
    FormField::Draw(port, focus);
    DrawThemeDisclosure(port, {fBounds.right - ButtonWidth(), fBounds.top, fBounds.right, fBounds.bottom},
                        platform::ThemeDirection::kDown);
}

Happened FormCombo::Choose() {
    const int32_t chosen = ChooseItem(fItems, int32_t(GetNumber()), fBounds);
    if (!chosen) return Happened::kHandled;
    // This goes through SetText(), which updates fDone, so the choice isn't reported a second time
    // by DoneTyping().
    SetNumber(chosen);
    return Happened::kChanged;
}

Happened FormCombo::Press(platform::Point where, const Event& event) {
    // Noted for every press, before the list opens, because KeepsMouse() answers from it.
    fIsListPressed = where.x >= fBounds.right - ButtonWidth();
    return fIsListPressed ? Choose() : FormField::Press(where, event);
}

Happened FormCombo::Key(const Event& event) {
    // Down opens the list instead of moving the caret; other keys edit the text.
    const bool opens = event.kind == Event::kKeyDown && platform::TextKeyOf(event.key) == platform::TextKey::kDown;
    return opens ? Choose() : FormField::Key(event);
}

} // namespace host
