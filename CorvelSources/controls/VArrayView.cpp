/*
 * Shows arrays side by side as the columns of a scrolled list, with rows counted from 1. The
 * arrays hold the choice themselves: SelectRow makes a row current in every column's array and
 * scrolls it into sight. Clicks and keys that choose a row end in SelectRow and Send, which
 * reports the array clicked last. Changes of columns, line height or size go through Rebuild,
 * which fits the widths and the content height. The check list at the end adds a first column that
 * toggles.
 */
#include "controls/VArrayView.h"

#include "controls/VClic.h"
#include "controls/VKeySwitch.h"
#include "core/VString.h"
#include "graphics/VPainter.h"

#include <algorithm>

namespace oldpack {

VArrayView::VArrayView(VView* inParent, int32_t inSelectionMessage, int32_t inOpenMessage)
    : VScrolledView(inParent), fSelectionMessage(inSelectionMessage), fOpenMessage(inOpenMessage) {
    SetFocusable(true);
}

// ---- Columns and rows ----

void VArrayView::AddColumn(VArrayValue& inArray, int32_t inWidth, bool inStretches) {
    // Only the address is kept, so the array has to outlive its column.
    fColumns.push_back({&inArray, inWidth, inStretches});
    if (!fClicked) fClicked = &inArray;
    Rebuild(kRedrawLater);
}

void VArrayView::RemoveAllColumns() {
    fColumns.clear();
    fClicked = nullptr;
    Rebuild(kRedrawLater);
}

void VArrayView::SetLineHeight(int32_t inHeight) {
    // Rows are found by dividing by this height, so it must not be 0.
    fLineHeight = std::max(inHeight, 1);
    Rebuild(kRedrawLater);
}

void VArrayView::SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) {
    VScrolledView::SetSize(inWidth, inHeight, inRedraw);
    Rebuild(inRedraw);
}

int32_t VArrayView::CountRows() const {
    int32_t rows = 0;
    // The longest array decides; shorter ones leave empty cells below their last element.
    for (const Column& column : fColumns) rows = std::max(rows, column.array->GetCount());
    return rows;
}

// Columns that stretch take equal parts of the difference, the last of them what remains.
void VArrayView::Rebuild(VRedraw inRedraw) {
    int32_t missing = GetWidth(), stretching = 0;
    for (const Column& column : fColumns) missing -= column.width, stretching += column.stretches;
    // In a view 300 wide, with a fixed column of 100 and two stretching ones of 50 and 51, 99 are
    // missing: the first gets 99 / 2 = 49, the second the remaining 50. The new widths are stored,
    // so the next call shares out only what the view has gained or lost since.
    for (Column& column : fColumns) {
        if (!column.stretches) continue;
        const int32_t part = missing / stretching--;
        column.width += part;
        missing -= part;
    }
    SetContentHeight(CountRows() * fLineHeight, inRedraw);
    Redraw(inRedraw);
}

void VArrayView::SelectRow(int32_t inRow) {
    for (const Column& column : fColumns) column.array->SetCurrent(inRow);
    // Scrolls no further than needed. With lines of 20 in a view 100 high, row 8 has its top at
    // 140 and is whole from an offset of 60: from 0 the view goes to 60, from 200 back to 140, and
    // at 100 it stays.
    const int32_t top = (inRow - 1) * fLineHeight, lowest = top + fLineHeight - GetHeight();
    const int32_t scrolled = GetScrollOffset().y;
    SetVerticalScroll(top < scrolled ? top : std::max(scrolled, lowest), kRedrawLater);
    Redraw(kRedrawLater);
}

// ---- Drawing ----

void VArrayView::Draw(VPainter& ioPainter) {
    const VPoint scrolled = GetScrollOffset();
    ioPainter.SetFillColor(kFieldColor);
    ioPainter.FillRect(scrolled.x, scrolled.y, GetWidth(), GetHeight());
    const int32_t first = scrolled.y / fLineHeight + 1;
    // Less 1, so that a row beginning just at the lower edge isn't drawn.
    const int32_t last = std::min((scrolled.y + GetHeight() - 1) / fLineHeight + 1, CountRows());
    for (int32_t row = first; row <= last; row++) {
        int32_t left = 0;
        const int32_t top = (row - 1) * fLineHeight;
        if (row == GetCurrentRow()) {
            ioPainter.SetFillColor(HasFocus() ? kSelectionColor : kInactiveSelectionColor);
            ioPainter.FillRect(0, top, GetWidth(), fLineHeight);
        }
        for (const Column& column : fColumns) {
            if (row <= column.array->GetCount())
                DrawCell(ioPainter, column, row, {left, top, column.width, fLineHeight});
            left += column.width;
        }
    }
}

void VArrayView::DrawCell(VPainter& ioPainter, const Column& inColumn, int32_t inRow, const VRect& inCell) {
    constexpr int32_t margin = 4;
    if (inColumn.array->GetElementKind() == kBooleanValue) {
        const int32_t state = inColumn.array->GetBoolean(inRow) ? kOnState : kNormalState;
        return DrawFramedTextBoxInRect(ioPainter, kCheckBoxElement, state,
                                       {inCell.left + margin, inCell.top, inCell.width - margin, inCell.height});
    }
    VText text;
    inColumn.array->GetString(text, nullptr, inRow);
    ioPainter.SetFont(kSmallSystemFont);
    ioPainter.SetTextColor(inRow == GetCurrentRow() && HasFocus() ? kSelectedTextColor : kTextColor);
    ioPainter.DrawTextInBox(text, kAtLeft, kCentered, inCell.left + margin, inCell.top, inCell.width - 2 * margin,
                            inCell.height, true);
}

// ---- Mouse and keys ----

void VArrayView::Send(int32_t inMessage) {
    if (inMessage) ReceiveMessage(this, inMessage, intptr_t(fClicked));
}

bool VArrayView::MouseDown(VClic& ioClick) {
    if (fColumns.empty()) return true;
    RequestFocus();
    // With an open message, a double click sends that and leaves the choice as it is; without one
    // it is treated like a single click.
    if (fOpenMessage && ioClick.IsDoubleClick()) {
        Send(fOpenMessage);
        return true;
    }
    const int32_t row = ioClick.y / fLineHeight + 1;
    if (row > CountRows()) return true;
    bool isChanged = row != GetCurrentRow();
    // Stays null for a click to the right of the last column, and the message then carries 0.
    fClicked = nullptr;
    int32_t right = 0;
    for (Column& column : fColumns) {
        right += column.width;
        if (ioClick.x >= right) continue;
        fClicked = column.array;
        // The cell is told even if the row has changed already, and before SelectRow and the
        // message, so that the receiver finds its new value.
        isChanged |= CellClicked(column, row);
        break;
    }
    SelectRow(row);
    if (isChanged) Send(fSelectionMessage);
    return true;
}

VFrame::KeyAnswer VArrayView::KeyDown(VKeySwitch& ioKey) {
    const int32_t row = GetCurrentRow();
    // A page is one row less than fits, so that one stays in sight: 4 rows for a height of 100 and
    // lines of 20.
    const int32_t last = CountRows(), page = std::max(GetHeight() / fLineHeight - 1, 1);
    const auto select = [&](int32_t next) {
        // At either end the key counts as handled, but no message goes out.
        if (next < 1 || next > last || next == row) return kKeyHandled;
        SelectRow(next);
        Send(fSelectionMessage);
        return kKeyHandled;
    };
    switch (ioKey.GetKeyCode()) {
    case kUpKey: return select(row - 1);
    case kDownKey: return select(row + 1);
    case kPageUpKey: return select(std::max(row - page, 1));
    case kPageDownKey: return select(std::min(row + page, last));
    case kHomeKey: return select(1);
    case kEndKey: return select(last);
    case kReturnKey:
    case kEnterKey:
        if (!fOpenMessage) return kKeyPassedOn;
        Send(fOpenMessage);
        return kKeyHandled;
    default: return kKeyPassedOn;
    }
}

// ---- Check lists ----

void VCheckList::SetCheckAndTextArrays(VArrayValue& inChecks, VArrayValue& inTexts) {
    constexpr int32_t checkWidth = 24;
    RemoveAllColumns();
    AddColumn(inChecks, checkWidth, false);
    AddColumn(inTexts, GetWidth() - checkWidth, true);
}

bool VCheckList::CellClicked(Column& ioColumn, int32_t inRow) {
    // Columns are told apart by address, so this needs the element of fColumns itself, not a copy.
    if (&ioColumn != &fColumns[0]) return false;
    ioColumn.array->FromBoolean(!ioColumn.array->GetBoolean(inRow), inRow);
    return true;
}

VFrame::KeyAnswer VCheckList::KeyDown(VKeySwitch& ioKey) {
    if (ioKey.GetKeyCode() != kSpaceKey) return VArrayView::KeyDown(ioKey);
    // Row 0 means that nothing is chosen; the space key is used up all the same.
    if (const int32_t row = GetCurrentRow()) {
        CellClicked(fColumns[0], row);
        Redraw(kRedrawLater);
        Send(fSelectionMessage);
    }
    return kKeyHandled;
}

} // namespace oldpack
