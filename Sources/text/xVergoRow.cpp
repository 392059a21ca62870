#include "text/xVergoRow.h"

#include "text/xVergoStyleSheet.h"

#include <algorithm>

static bool HasStopsAndRules(std::span<const xVergoTab> tabs) {
    if (tabs.size() < 3 || tabs.back().kind != xVergoTab::kRight) return false;
    for (size_t i = 0; i + 1 < tabs.size(); i++)
        if ((tabs[i].kind == xVergoTab::kBar) != (i % 2 == 1)) return false;
    return true;
}

// Nobody sets the first stop of other paragraphs so near to where they begin.
static bool HasStopsWithoutRules(const xVergoFormat& inFormat) {
    constexpr int32_t widestEdge = 12;
    const std::span<const xVergoTab> tabs = inFormat.tabs.GetTabs();
    if (tabs.size() < 2 || tabs[0].kind != xVergoTab::kLeft) return false;
    const int32_t edge = tabs[0].position - inFormat.properties.GetProperty(PROP_LEFT_INDENT);
    return edge > 0 && edge <= widestEdge && !inFormat.properties.GetProperty(PROP_FIRST_INDENT) &&
           !inFormat.properties.GetProperty(PROP_BULLET) &&
           std::ranges::count(tabs, xVergoTab::kBar, &xVergoTab::kind) == 0;
}

// Also marks of direction, which nobody sees.
static bool IsBlank(oldpack::UniChar inChar) {
    return IsSpace(inChar) || inChar == kNoBreakSpace || inChar == 0x200E || inChar == 0x200F || inChar == 0x061C;
}

std::optional<xVergoRow> xVergoRow::FindAt(const xVergoEngine& inText, int32_t inPlace) {
    const xVergoTextRange here = inText.DescribeCharacters(inPlace, inPlace);
    const bool hasRules = HasStopsAndRules(here.typing.tabs.GetTabs());
    if (!hasRules && !HasStopsWithoutRules(here.typing)) return {};
    xVergoRow row;
    row.fTabsOfCell = hasRules ? 2 : 1;
    row.fStops = here.typing.tabs.GetCount();
    row.fParts.push_back({here.paragraphStart, here.paragraphStart});
    for (xVergoTextCursor cursor = inText.WalkFrom(here.paragraphDataStart); row.fIsLast && cursor.Next();) {
        Part& part = row.fParts.back();
        if (cursor.IsObject() && cursor.GetTag() == kTabObject) {
            row.fParts.push_back({part.end + 1, part.end + 1});
        } else if (cursor.IsObject()) {
            row.fIsLast = !IsBreakTag(cursor.GetTag());
            part.end += row.fIsLast;
            part.isBlank = false;
        } else if (cursor.IsText()) {
            const std::u16string_view all = cursor.GetText(), text = all.substr(0, all.find(kReturn));
            row.fIsLast = text.size() == all.size();
            part.end += int32_t(text.size());
            part.isBlank = part.isBlank && std::ranges::all_of(text, IsBlank);
        }
    }
    if (row.fParts.size() < 2) return {}; // nothing of it is a cell yet
    return row;
}

int32_t xVergoRow::GetPart(int32_t inPlace) const {
    return int32_t(std::ranges::lower_bound(fParts, inPlace, {}, &Part::end) - fParts.begin());
}

int32_t xVergoRow::GetPlaceInCell(int32_t inPlace, bool inBefore) const {
    const int32_t part = GetPart(inPlace);
    if (IsCell(part) || !fParts[size_t(part)].isBlank) return inPlace;
    const bool goesBack = part > 0 && (inBefore || part == CountTabs());
    return goesBack ? fParts[size_t(part) - 1].end : fParts[size_t(part) + 1].start;
}

int32_t xVergoRow::GetCellStart(int32_t inCell) const {
    const int32_t last = (CountTabs() - 1) / fTabsOfCell;
    return fParts[size_t(GetTabsBefore(std::min(inCell, last)))].start;
}

void xVergoRow::AppendText(xVergoCharacterRange inWithin, std::vector<xVergoCharacterRange>& ioTo) const {
    for (const Part& part : fParts) {
        const int32_t start = std::max(part.start, inWithin.start), end = std::min(part.end, inWithin.end);
        if (start < end) ioTo.push_back({start, end});
    }
}

int32_t FindPlaceToWrite(const xVergoEngine& inText, int32_t inPlace, bool inBefore) {
    const std::optional<xVergoRow> row = xVergoRow::FindAt(inText, inPlace);
    return row ? row->GetPlaceInCell(inPlace, inBefore) : inPlace;
}

// ---- Deleting ----

// With text behind it that is not deleted, that would go on in the row. A document doesn't end with a table.
static bool MayJoin(const xVergoEngine& inText, int32_t inRest) {
    const xVergoTextRange rest = inText.Describe(inRest, inRest);
    return !rest.inLastParagraph && rest.paragraphEnd == inRest + 1;
}

std::vector<xVergoCharacterRange> FindDeletable(const xVergoEngine& inText, xVergoCharacterRange inRange) {
    auto [from, to] = inRange;
    const auto find = [&](int32_t place) {
        std::optional<xVergoRow> row = xVergoRow::FindAt(inText, place);
        return row && row->NeedsItsTabs() ? row : std::nullopt;
    };
    const std::optional<xVergoRow> first = find(from), last = find(to);
    const bool takesLast = last && last->IsLastParagraph() && to == last->GetEnd() && from <= last->GetStart();
    std::vector<xVergoCharacterRange> found;
    if (first && first->Contains(to) && !takesLast) {
        first->AppendText(inRange, found);
        return found;
    }
    if (first && from > first->GetStart()) {
        first->AppendText(inRange, found);
        from = first->GetEnd() + !MayJoin(inText, to);
    }
    const bool keepsLast = last && !takesLast;
    if (keepsLast) to = last->GetStart() - (inText.DescribeCharacters(from, from).paragraphStart < from);
    if (from < to) found.push_back({from, to});
    if (keepsLast) last->AppendText(inRange, found);
    return found;
}

int32_t Delete(xVergoEngine& ioText, std::span<const xVergoCharacterRange> inRanges) {
    for (size_t i = inRanges.size(); i-- > 0;) {
        ioText.Select(inRanges[i].start, inRanges[i].end);
        if (const int32_t error = ioText.DeleteSelection()) return error;
    }
    return kDone;
}

void SelectReplaced(xVergoEngine& ioText) {
    const int32_t start = ioText.GetSelectionStart(), end = ioText.GetSelectionEnd();
    if (start < end && ioText.DescribeCharacters(start, end).endsParagraph && xVergoRow::FindAt(ioText, end))
        ioText.Select(start, end - 1);
}

int32_t PrepareToWrite(xVergoEngine& ioText) {
    if (ioText.HasRangeSelected()) {
        SelectReplaced(ioText);
        const xVergoCharacterRange selected{ioText.GetSelectionStart(), ioText.GetSelectionEnd()};
        const std::vector<xVergoCharacterRange> found = FindDeletable(ioText, selected);
        if (std::ranges::equal(found, std::span(&selected, 1))) return kDone;
        ioText.Select(selected.start, selected.start);
        if (const int32_t error = Delete(ioText, found)) return error;
    }
    const int32_t here = ioText.GetSelectionStart(), place = FindPlaceToWrite(ioText, here, false);
    if (place != here) ioText.Select(place, place);
    return kDone;
}

int32_t InsertCopied(xVergoEngine& ioText, std::u16string_view inText) {
    const xVergoFormat before = ioText.GetSelectedCharacters().typing;
    if (const int32_t error = ioText.InsertText(inText)) return error;
    const int32_t end = ioText.GetNbChars();
    const bool isBelow = ioText.GetSelectionEnd() == end && ioText.DescribeCharacters(end, end).paragraphStart == end;
    return isBelow && xVergoRow::FindAt(ioText, end - 1) ? ioText.FormatParagraph(end, before) : int32_t(kDone);
}

// ---- Formatting ----

xVergoStyleSheet GetStyleSheetAt(const xVergoEngine& inText, int32_t inPlace, const xVergoStyleSheet& inStyleSheet) {
    xVergoStyleSheet styleSheet = inStyleSheet;
    if (xVergoRow::FindAt(inText, inPlace))
        for (int32_t id = kFirstParagraphProperty; id <= PROP_TAB; id++) styleSheet.states[id] = false;
    return styleSheet;
}

int32_t SetStyleSheet(xVergoEngine& ioText, xVergoCharacterRange inRange, int16_t inID,
                      const xVergoStyleSheet& inStyleSheet) {
    int32_t start = inRange.start, place = inRange.start, error = kDone;
    const auto set = [&](int32_t end) { // all of it rows, or none
        if (start < end)
            error =
                ioText.SetStyleSheet(ioText.Describe(start, end), inID, GetStyleSheetAt(ioText, start, inStyleSheet));
        start = end;
    };
    bool isRow = false;
    for (; place < inRange.end && !error; place = ioText.Describe(place, place).paragraphEnd) {
        const bool wasRow = std::exchange(isRow, xVergoRow::FindAt(ioText, place).has_value());
        if (isRow != wasRow) set(place);
    }
    if (!error) set(inRange.end);
    return error;
}
