/*
 * Keeps a list of items with one chosen and lets mouse, keys and typed letters change the choice,
 * either in a pop-up menu or in a scrolling list. The chosen item counts from 1, with 0 for none,
 * while vector indexes and the list's fTop count from 0, so conversions by one run through the
 * code. Most input ends in Choose, which clamps and reports whether anything changed; it calls the
 * virtual SetNumber, by which a list also scrolls the item into view. What is typed is gathered in
 * fTyping, which FindTyped matches against the items.
 */
#include "Host/dialogs/FormLists.h"

#include "Platform/desktop/Clock.h"
#include "Platform/desktop/Settings.h"
#include "Platform/desktop/TextField.h"

#include <algorithm>
#include <cmath>
#include <unicode/unistr.h>

namespace host {

using platform::Event;
using platform::Rect;
using platform::TextKey;
using platform::ThemeColor;

constexpr int32_t kRow = 22, kItemInset = 8, kSwatch = 30;

std::vector<FormItem> ReadItems(const FormLine& line) {
    std::vector<FormItem> items;
    for (const FormLine& each : line.lines) {
        FormItem& item = items.emplace_back(FormItem{each.title});
        const auto color = each.options.find("color"); // #RRGGBB
        // An item without a color, or with one of another length, stays in the list and simply has
        // no swatch.
        if (color == each.options.end() || color->second.size() != 7) continue;
        const uint32_t packed = uint32_t(std::stoul(color->second.substr(1), nullptr, 16));
        // Swaps red and blue, since the color is wanted with red in the lowest byte: #FF8000
        // becomes 0x0080FF.
        item.color = (packed & 0xFF) << 16 | (packed & 0xFF00) | packed >> 16;
    }
    return items;
}

int32_t FindTyped(platform::TypeAhead& typing, const std::vector<FormItem>& items, int32_t chosen, const Event& event) {
    const auto fold = [](const std::u16string& text) {
        return icu::UnicodeString(text.data(), int32_t(text.size())).foldCase();
    };
    if (event.modifiers & platform::kCommandModifier) return 0; // somebody wants a command, perhaps twice
    // Has to come before GetText and SeeksNext, which answer for the text with this event in it.
    typing.Type(event.text, event.when);
    const icu::UnicodeString start = fold(typing.GetText());
    // chosen counts from 1, so as an index it already means the item after it. With item 2 chosen,
    // the search starts at index 2 when the next match is wanted, else at index 1, the chosen item
    // itself, which may stay chosen while its name is typed further.
    const int32_t first = std::max(chosen - !typing.SeeksNext(), 0);
    for (size_t i = 0; i < items.size(); i++) {
        // Wraps around, so items before the start are found as well. An empty list never gets
        // here, which keeps the division from having a zero divisor.
        const size_t at = (size_t(first) + i) % items.size();
        if (fold(items[at].text).startsWith(start)) return int32_t(at) + 1;
    }
    return 0;
}

void DrawItem(platform::Port& port, const FormItem& item, const Rect& box, platform::Color color) {
    int32_t left = box.left;
    if (item.color) {
        // The swatch is 22 wide; the other 8 of kSwatch are the gap before the text. WidestItem
        // adds the same kSwatch.
        const Rect swatch{left, box.top + 5, left + kSwatch - 8, box.bottom - 5};
        port.FillRect(swatch, {.fore = *item.color});
        port.FrameRect(swatch, 1, {.fore = GetThemeColor(ThemeColor::kBorder)});
        left += kSwatch;
    }
    DrawLine(port, item.text, {left, box.top, box.right, box.bottom}, color);
}

// ---- What both share ----

void FormItems::SetNumber(double number) { fChosen = std::clamp(int32_t(number), 0, Count()); }

std::u16string FormItems::GetText() const {
    // Checked again although SetNumber clamps: GetItems hands out the vector itself, and fChosen
    // does not follow when items are taken away.
    return fChosen > 0 && fChosen <= Count() ? fItems[size_t(fChosen) - 1].text : std::u16string();
}

// Needs the exact text. Of several equal items the first is chosen, and an unknown text leaves
// none chosen.
void FormItems::SetText(std::u16string_view text) {
    const auto found = std::ranges::find(fItems, text, &FormItem::text);
    SetNumber(found == fItems.end() ? 0 : double(found - fItems.begin()) + 1);
}

// Keys may ask for places beyond either end, and clamping turns these into the first or last item:
// Up on item 1 asks for 0, gets 1, and is handled without a change. It cannot go back to none. The
// check for an empty list also keeps the clamp's limits in order.
Happened FormItems::Choose(int64_t item) {
    const int32_t before = fChosen;
    if (!fItems.empty()) SetNumber(double(std::clamp<int64_t>(item, 1, Count())));
    return fChosen == before ? Happened::kHandled : Happened::kChanged;
}

int32_t FormItems::WidestItem() const {
    int32_t widest = 0;
    for (const FormItem& item : fItems) widest = std::max(widest, TextWidth(item.text) + (item.color ? kSwatch : 0));
    return widest;
}

// ---- Pop-up menus ----

Size FormPopUp::MeasureSelf() { return {std::clamp(WidestItem() + 36, 90, 300), kControlHeight}; }

void FormPopUp::Draw(platform::Port& port, const FormObject* focus) {
    DrawThemePopUpButton(port, fBounds, State());
    if (fChosen > 0 && fChosen <= Count())
        DrawItem(port, fItems[size_t(fChosen) - 1],
                 {fBounds.left + kItemInset, fBounds.top, fBounds.right - 22, fBounds.bottom}, TextColor());
    if (focus == this) DrawThemeFocusRing(port, fBounds);
}

// An item that is chosen again counts, too: it may ask for more.
Happened FormPopUp::Press(platform::Point, const Event&) {
    const int32_t chosen = ChooseItem(fItems, fChosen, fBounds);
    if (!chosen) return Happened::kHandled;
    // Set directly, because Choose would answer kHandled for the item that was chosen before.
    fChosen = chosen;
    return Happened::kChanged;
}

Happened FormPopUp::Key(const Event& event) {
    if (event.kind != Event::kKeyDown) return Happened::kNothing;
    const TextKey key = platform::TextKeyOf(event.key);
    const bool opens = (key == TextKey::kDown && event.modifiers & platform::kOptionModifier) || event.text == u" ";
    if (opens) return Press({}, event);
    if (key == TextKey::kUp) return Choose(int64_t(fChosen) - 1);
    // Nobody wants to step into a last item that opens a dialog.
    const bool opensDialog = !fItems.empty() && fItems.back().text.ends_with(u'…');
    // With five items, the last ending in an ellipsis, Down and End stop at 4. If 5 is chosen
    // already, the greater value keeps them at 5 instead of moving back.
    const int32_t last = std::max(Count() - opensDialog, fChosen);
    if (key == TextKey::kDown) return Choose(std::min(fChosen + 1, last));
    if (key == TextKey::kHome) return Choose(1);
    if (key == TextKey::kEnd) return Choose(last);
    // Control characters such as Return and Escape are left for others to handle; a letter that
    // finds nothing still counts as handled.
    if (event.text.empty() || event.text[0] < u' ') return Happened::kNothing;
    const int32_t found = FindTyped(fTyping, fItems, fChosen, event);
    return found ? Choose(found) : Happened::kHandled;
}

// ---- Lists ----

Size FormList::MeasureSelf() {
    return {std::clamp(WidestItem() + 2 * kItemInset + FormScrollBar::Width(), 120, 320),
            fLine.Number("lines", 8) * kRow + 2};
}

void FormList::PlaceSelf() {
    fBar.Place(fBounds);
    // A new height changes how many rows fit, so the old fTop may now be too great; scrolling to
    // it again clamps it.
    ScrollTo(fTop);
}

int32_t FormList::Rows() const { return std::max((fBounds.Height() - 2) / kRow, 1); }
FormScrollBar::Range FormList::Range() const { return {fTop, Count(), Rows(), 1, enabled}; }
void FormList::ScrollTo(int32_t top) { fTop = std::clamp(top, 0, Range().Most()); }

// Scrolls no further than needed. With 8 rows and fTop 0, item 10 gives fTop 2 and stands in the
// last row; with fTop 5, item 2 gives fTop 1 and stands in the first.
void FormList::ShowChosen() {
    if (!fChosen) return;
    if (fChosen <= fTop) ScrollTo(fChosen - 1);
    if (fChosen > fTop + Rows()) ScrollTo(fChosen - Rows());
}

void FormList::SetNumber(double number) {
    FormItems::SetNumber(number);
    ShowChosen();
}

void FormList::Draw(platform::Port& port, const FormObject* focus) {
    port.FillRect(fBounds, {.fore = GetThemeColor(ThemeColor::kField)});
    const bool scrolls = Count() > Rows();
    const int32_t right = scrolls ? fBar.GetBounds().left : fBounds.right;
    for (int32_t i = fTop; i < std::min(fTop + Rows(), Count()); i++) {
        const int32_t top = fBounds.top + 1 + (i - fTop) * kRow;
        // Without a scroll bar the row stops one pixel short, where the frame runs.
        const Rect row{fBounds.left + 1, top, right - (scrolls ? 0 : 1), top + kRow};
        const bool isChosen = i + 1 == fChosen && enabled;
        if (isChosen) port.FillRect(row, {.fore = GetThemeColor(ThemeColor::kStrongHighlight)});
        DrawItem(port, fItems[size_t(i)], {row.left + kItemInset, row.top, row.right - 4, row.bottom},
                 isChosen ? GetThemeColor(ThemeColor::kSelectedMenuText) : TextColor());
    }
    if (scrolls) fBar.Draw(port, Range());
    port.FrameRect(fBounds, 1, {.fore = GetThemeColor(ThemeColor::kBorder)});
    if (focus == this) DrawThemeFocusRing(port, fBounds);
}

// Above and below the list too, where the mouse scrolls it.
int32_t FormList::ItemAt(int32_t y) const {
    // Plain integer division rounds toward zero and would count a point just above the list as its
    // first row; floor gives -1.
    const int32_t row = int32_t(std::floor(double(y - fBounds.top - 1) / kRow));
    // With fTop 3 and 8 rows, items 4 to 11 show; a point above gives 3 and one below gives 12.
    // Choosing that item while dragging scrolls the list by one.
    return fTop + std::clamp(row, -1, Rows()) + 1;
}

Happened FormList::Press(platform::Point where, const Event& event) {
    if (Range().Most() && fBar.GetBounds().Contains(where)) {
        ScrollTo(fBar.Press(where, Range()));
        return Happened::kHandled;
    }
    const int32_t item = ItemAt(where.y);
    // False in the empty part below a short list, so that a drag from there chooses nothing.
    fIsHeld = item <= Count();
    // The item must already be the chosen one, so quick clicks on two different items choose twice
    // and do not count as a double click.
    const bool isSecond =
        event.when - fLastClick <= platform::CurrentSettings().doubleClickTicks && item == fChosen && fChosen;
    fLastClick = event.when;
    if (isSecond) return Happened::kDoubleClicked;
    return item > Count() ? Happened::kHandled : Choose(item);
}

Happened FormList::Drag(platform::Point where) {
    // A drag belongs to whatever Press took hold of, the bar or an item, wherever the mouse has
    // gone since.
    if (!fBar.IsPressed()) return fIsHeld ? Choose(ItemAt(where.y)) : Happened::kHandled;
    ScrollTo(fBar.Drag(where, Range()));
    return Happened::kHandled;
}

Happened FormList::Release(platform::Point) {
    fBar.Release();
    fIsHeld = false;
    return Happened::kHandled;
}

Happened FormList::Wheel(int32_t steps) {
    ScrollTo(fTop - 3 * steps);
    return Happened::kHandled;
}

Happened FormList::Key(const Event& event) {
    if (event.kind != Event::kKeyDown) return Happened::kNothing;
    switch (platform::TextKeyOf(event.key)) {
    case TextKey::kUp: return Choose(int64_t(fChosen) - 1);
    case TextKey::kDown: return Choose(int64_t(fChosen) + 1);
    case TextKey::kPageUp: return Choose(int64_t(fChosen) - Rows());
    case TextKey::kPageDown: return Choose(int64_t(fChosen) + Rows());
    case TextKey::kHome: return Choose(1);
    case TextKey::kEnd: return Choose(Count());
    default: break;
    }
    if (event.text.empty() || event.text[0] < u' ') return Happened::kNothing;
    const int32_t found = FindTyped(fTyping, fItems, fChosen, event);
    return found ? Choose(found) : Happened::kHandled;
}

} // namespace host
