/*
 * Shows the choices in a pop-up window and runs an event loop of its own until one is taken or the
 * list is given up. The constructor builds, places and shows the window; Run fetches events for
 * Handle, which moves the selection, hands keys to PressKey or ends the loop through fIsDone. The
 * result gathers in fAnswer, which starts out as cancelled, so that setting fIsDone alone is a
 * cancel. fIsTyped decides whether Return takes the field's text or the selected row.
 */
#include "VDropWindow.h"

#include "ControlResource.h"
#include "VMenuTracker.h"
#include "controls/VKeySwitch.h"
#include "host/VEngine.h"
#include "system/VSystem.h"

#include <algorithm>

namespace oldpack {

constexpr int32_t kRowMargin = 6, kWindowEdge = 1;

// ---- Rows ----

void DrawListRow(VPainter& ioPainter, const VRect& inRow, const VString& inText, int32_t inState,
                 const VString* inFont) {
    constexpr int32_t kGap = 12;
    const bool isSelected = inState == kPressedState;
    if (isSelected) {
        ioPainter.SetFillColor(kSelectionColor);
        ioPainter.FillRect(inRow);
    }
    ioPainter.SetFont(kSmallSystemFont);
    ioPainter.SetTextColor(isSelected                  ? kSelectedTextColor
                           : inState == kDisabledState ? kDisabledTextColor
                                                       : kTextColor);
    const int32_t left = inRow.left + kRowMargin, room = inRow.width - 2 * kRowMargin;
    ioPainter.DrawTextInBox(inText, kAtLeft, kCentered, left, inRow.top, room, inRow.height, true);
    // The sample gets what the name leaves. In a row 200 wide the room is 188; a name of 60 uses
    // 72, so the sample has 116, and a name of 176 or more leaves none.
    const int32_t used = int32_t(ioPainter.GetStringWidth(inText)) + kGap;
    if (!inFont || used >= room) return;
    ioPainter.SetFontName(*inFont);
    ioPainter.DrawTextInBox(VText(u"AaBbCc 123"), kAtRight, kCentered, left + used, inRow.top, room - used,
                            inRow.height, true);
}

VTextDropDownList::VTextDropDownList(VView* inScroller, const VArrayValue& inChoices, bool inAreFonts)
    : VScrolledView(inScroller), fChoices(inChoices), fAreFonts(inAreFonts) {
    fRowHeight = ControlMeasure(*this, kSmallSystemFont).GetFontLineHeight() + kRowMargin;
}

int32_t VTextDropDownList::FilterVerticalStep(int32_t inStep) const {
    const int32_t rows = inStep / fRowHeight;
    // Rounds towards zero, but a step that isn't 0 moves by at least one row: with rows of 16, 40
    // becomes 32 and -5 becomes -16.
    return (rows ? rows : (inStep > 0) - (inStep < 0)) * fRowHeight;
}

void VTextDropDownList::GetShownText(int32_t inRow, VString& outText) const {
    // One row number serves both lists, so the display names must keep the order of fChoices.
    const VArrayValue& texts = fAreFonts ? gSystem->GetFontDisplayNames() : fChoices;
    texts.GetString(outText, nullptr, inRow);
}

int32_t VTextDropDownList::GetNaturalWidth() const {
    constexpr int32_t sampleWidth = 110;
    ControlMeasure measure(*this, kSmallSystemFont);
    int32_t width = 0;
    VText text;
    for (int32_t row = 1; row <= fChoices.GetCount(); row++) {
        GetShownText(row, text);
        width = std::max(width, measure.WidthOf(text));
    }
    return width + 2 * kRowMargin + (fAreFonts ? sampleWidth : 0);
}

void VTextDropDownList::Draw(VPainter& ioPainter) {
    const VPoint scrolled = GetScrollOffset();
    ioPainter.SetFillColor(kFieldColor);
    ioPainter.FillRect(scrolled.x, scrolled.y, GetWidth(), GetHeight());
    // Scrolled by 32, with a height of 48 and rows of 16, rows 3 to 5 are drawn; the -1 leaves out
    // a row that just touches the lower edge.
    const int32_t last = std::min((scrolled.y + GetHeight() - 1) / fRowHeight + 1, fChoices.GetCount());
    VText text, font;
    for (int32_t row = scrolled.y / fRowHeight + 1; row <= last; row++) {
        const VRect box(0, (row - 1) * fRowHeight, GetWidth(), fRowHeight);
        if (!ioPainter.IsRectObjectVisible(box)) continue;
        GetShownText(row, text);
        fChoices.GetString(font, nullptr, row);
        DrawListRow(ioPainter, box, text, row == fSelected ? kPressedState : kNormalState, fAreFonts ? &font : nullptr);
    }
}

void VTextDropDownList::Select(int32_t inRow, bool inShow) {
    const int32_t row = std::clamp(inRow, 0, fChoices.GetCount());
    if (std::exchange(fSelected, row) != row) Redraw(kRedrawLater);
    const int32_t top = (row - 1) * fRowHeight, scrolled = GetScrollOffset().y;
    // Scrolls no further than needed: in a height of 48 with rows of 16, row 5 has its top at 64
    // and allows offsets from 32 to 64, so 0 becomes 32. The view must be at least one row high,
    // or the bounds of std::clamp cross.
    if (inShow && row) SetVerticalScroll(std::clamp(scrolled, top + fRowHeight - GetHeight(), top), kRedrawLater);
}

int32_t VTextDropDownList::FindRow(const VPoint& inOnDesktop) const {
    const VPoint origin = GetScreenOrigin();
    if (!VRect(origin.x, origin.y, GetWidth(), GetHeight()).Contains(inOnDesktop)) return 0;
    const int32_t row = FromScreen(inOnDesktop).y / fRowHeight + 1;
    return row <= fChoices.GetCount() ? row : 0;
}

bool VTextDropDownList::Step(uint16_t inKeyCode) {
    const int32_t count = fChoices.GetCount(), page = std::max(GetHeight() / fRowHeight - 1, 1);
    const auto select = [&](int32_t row) { Select(std::clamp(row, 1, count)); };
    switch (inKeyCode) {
    case kUpKey: select(fSelected ? fSelected - 1 : count); return true;
    case kDownKey: select(fSelected + 1); return true;
    case kPageUpKey: select(fSelected - page); return true;
    case kPageDownKey: select(fSelected + page); return true;
    case kHomeKey: select(1); return true;
    case kEndKey: select(count); return true;
    default: return false;
    }
}

void VTextDropDownList::Find(UniChar inTyped) {
    fTyping.Type({&inTyped, 1}, gSystem->GetTicks());
    const VStr<255> typed(fTyping.GetText());
    // The search starts behind the selected row if SeeksNext, otherwise at that row itself: with
    // row 3 of 9 selected, it begins at row 4 or at row 3. The remainder below wraps it round to
    // the first row; without a match the selection stays.
    const int32_t count = fChoices.GetCount(), first = std::max(fSelected - !fTyping.SeeksNext(), 0);
    VText text;
    for (int32_t i = 0; i < count; i++) {
        const int32_t row = (first + i) % count + 1;
        GetShownText(row, text);
        if (text.BeginsWith(typed)) return Select(row);
    }
}

// ---- The window ----

// A thin line around the list.
struct DropFrame : VView {
    using VView::VView;
    void Draw(VPainter& ioPainter) override {
        ioPainter.SetLineColor(kEdgeColor);
        ioPainter.FrameRect(0, 0, GetWidth(), GetHeight());
    }
};

VDropWindow::VDropWindow(VDropDown& inOwner, const VArrayValue& inChoices, int32_t inSelected)
    : VWindow(&inOwner, {.kind = platform::WindowKind::kPopUp}), fDropDown(inOwner), fRows(inChoices.GetCount()) {
    SetLookKind(inOwner.GetResolvedLook());
    auto& scroller = Make<DropFrame>().Make<VViewScroller>();
    fList = &inOwner.CreateListView(scroller, inChoices);
    scroller.SetUserFrame(fList);
    // FindPlace asks the list for its row height and width, so the list must exist by now. Select,
    // further down, scrolls by the list's height and so needs the bounds to be set.
    const VRect place = FindPlace();
    const VRect list(kWindowEdge, kWindowEdge, place.width - 2 * kWindowEdge, place.height - 2 * kWindowEdge);
    const int32_t contentHeight = fRows * fList->GetRowHeight();
    scroller.ShowVerticalBar(list.height < contentHeight);
    SetBoundsRect(place);
    scroller.SetBoundsRect(list);
    fList->SetContentHeight(contentHeight);
    fList->Select(inSelected);
    SetVisible(true);
}

int32_t VDropWindow::GetListHeight(int32_t inRoom) const {
    const int32_t rowHeight = fList->GetRowHeight();
    // With room for 100, rows of 16 and 8 wanted out of 20, 6 rows are shown, 96 high. One row is
    // shown even without room. fRows must not be 0, which HasList sees to before the list opens.
    return std::clamp(inRoom / rowHeight, 1, std::min(fRows, fDropDown.fVisibleLines)) * rowHeight;
}

int32_t VDropWindow::GetListWidth(int32_t inRoom) const {
    const int32_t bar = fDropDown.GetLookHandler().GetMetric(kScrollBarWidth);
    return std::min(std::max(fDropDown.GetWidth(), fList->GetNaturalWidth() + bar), inRoom);
}

// Below the control, or above it where there is more room.
VRect VDropWindow::FindPlace() const {
    constexpr int32_t margin = 4;
    const VPoint origin = fDropDown.GetScreenOrigin();
    const VRect screen = gSystem->GetDeviceAtPoint(origin);
    const int32_t above = origin.y - screen.top - margin;
    const int32_t below = screen.GetBottom() - origin.y - fDropDown.GetHeight() - margin;
    const int32_t height = GetListHeight(std::max(above, below) - 2 * kWindowEdge) + 2 * kWindowEdge;
    const int32_t width = GetListWidth(screen.width);
    const int32_t left = std::max(std::min(origin.x, screen.GetRight() - width), screen.left);
    // The height is measured by the larger side, but the list goes below if it fits there: 130
    // high, with 300 above, it stays below when 150 are free there and goes above when 60 are.
    return {left, height <= below ? origin.y + fDropDown.GetHeight() : origin.y - height, width, height};
}

VDropWindow::Answer VDropWindow::Run() {
    constexpr int64_t scrollPause = 3, nobodyThere = 60 * 60 * 60; // ticks
    platform::Desktop& desktop = platform::Desktop::Current();
    gEngine->BeginTrackingLoop();
    while (!fIsDone) {
        Event event;
        const bool scrolls = ScrollToMouse();
        // No event within the time given is the beat for the next row while scrolling. Otherwise
        // 216000 ticks, an hour at 60 a second, have passed, and the list ends as cancelled.
        if (desktop.NextEvent(event, scrolls ? scrollPause : nobodyThere))
            Handle(event);
        else if (!scrolls)
            break;
    }
    gEngine->EndTrackingLoop();
    // Hidden here because the window object lives on while PopUpList sends the choice.
    SetVisible(false);
    return fAnswer;
}

void VDropWindow::Handle(const Event& inEvent) {
    const VPoint where(inEvent.where.x, inEvent.where.y);
    // Cases that break end the list and leave the event in fAnswer.last for PopUpList to return;
    // cases that return keep it open unless something they call sets fIsDone.
    switch (inEvent.kind) {
    case Event::kMouseMoved: return MoveMouse(where);
    case Event::kMouseDown:
        if (!GetBounds().Contains(where)) return PressOutside(inEvent);
        fList->FindRow(where) ? MoveMouse(where) : HandleEvent(inEvent);
        return;
    case Event::kMouseUp:
        if (const int32_t row = fList->FindRow(where)) Leave(row);
        return;
    case Event::kWheel: fList->RequestScroll(0, -3 * fList->GetRowHeight() * inEvent.steps); return MoveMouse(where);
    case Event::kKeyDown:
        fAnswer.byField = VMenuTracker::IsShortcut(inEvent);
        if (fAnswer.byField) break;
        for (const VKeySwitch& key : VKeySwitch::AllFromEvent(inEvent)) PressKey(key);
        return;
    case Event::kText:
        for (const char16_t typed : inEvent.text) PressKey(VKeySwitch::FromEvent(typed, 0x7F, 0));
        return;
    case Event::kCompose: return fDropDown.ComposeText(VText(inEvent.text), inEvent.caret);
    case Event::kDeactivated:
    case Event::kResized:
    case Event::kCloseRequested: break;
    default: return platform::Desktop::Current().Dispatch(inEvent);
    }
    fAnswer.last = inEvent;
    fIsDone = true;
}

// Whoever has typed something goes on as in a box without a list: by the press, too, when it is for something else.
void VDropWindow::PressOutside(const Event& inPress) {
    const VPoint origin = fDropDown.GetScreenOrigin();
    const VRect field(origin.x, origin.y, fDropDown.GetWidth(), fDropDown.GetHeight());
    fIsDone = true;
    fAnswer.byField = field.Contains({inPress.where.x, inPress.where.y});
    fAnswer.isTyping = fIsTyped;
    // A press on the control itself just closes the list and isn't passed on, or the arrow would
    // open it again. Without typed text, a press elsewhere does no more than that, too.
    if (fIsTyped && !fAnswer.byField) fAnswer.last = inPress;
}

void VDropWindow::PressKey(VKeySwitch inKey) {
    if (fIsDone) return;
    const uint16_t code = inKey.GetKeyCode();
    const bool hasField = fDropDown.GetField();
    if (code == kEscapeKey) {
        fIsDone = true;
    } else if (code == kReturnKey || code == kEnterKey || code == kTabKey) {
        Leave(fIsTyped ? 0 : fList->GetSelected());
        // Set after Leave, which replaces the whole of fAnswer.
        if (code == kTabKey) fAnswer.leftBy = inKey;
    } else if (!inKey.GetCharacter() && !(hasField && (code == kHomeKey || code == kEndKey)) && fList->Step(code)) {
        fIsTyped = false;
        fDropDown.ApplyListSelection(fList->GetSelected());
    } else if (hasField) {
        fIsTyped = true;
        fDropDown.TypeInField(inKey);
        // Looked up after the field has taken the key; 0 clears the selection when nothing
        // matches.
        fList->Select(fDropDown.FindTyped());
    } else if (inKey.GetCharacter()) {
        fList->Find(inKey.GetCharacter());
    }
}

void VDropWindow::MoveMouse(const VPoint& inWhere) {
    const int32_t row = fList->FindRow(inWhere);
    // Staying on the same row doesn't count as choosing, so typed text keeps its precedence.
    if (!row || row == fList->GetSelected()) return;
    fIsTyped = false;
    // Not scrolled into view, or a row cut off at the edge would move away under the mouse.
    fList->Select(row, false);
}

// A mouse that is held above or below the list scrolls it. On the way there from the arrow it doesn't.
bool VDropWindow::ScrollToMouse() {
    const platform::InputState& input = platform::Desktop::Current().Input();
    const VPoint mouse(input.mouse.x, input.mouse.y), owner = fDropDown.GetScreenOrigin();
    if (!input.primaryDown || VRect(owner.x, owner.y, fDropDown.GetWidth(), fDropDown.GetHeight()).Contains(mouse))
        return false;
    const bool isAbove = mouse.y < GetBounds().top, isBelow = mouse.y >= GetBounds().GetBottom();
    if (!isAbove && !isBelow) return false;
    const VPoint before = fList->GetScrollOffset();
    fList->RequestScroll(0, isAbove ? -fList->GetRowHeight() : fList->GetRowHeight());
    // False at either end of the list, so that Run waits for an event instead of waking every 3
    // ticks.
    return fList->GetScrollOffset().y != before.y;
}

} // namespace oldpack
