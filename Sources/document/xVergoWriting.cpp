/*
 * Carries out what a user does by hand in text that may hold table rows: selecting, deleting,
 * typing, moving between cells and aligning. A row is a paragraph whose cells are parted by tabs,
 * so each action first asks xVergoRow whether a place lies in one, and keeps the tabs and returns
 * that hold it together. FindDeletable splits a range into the pieces that may go, and Delete
 * removes them as one undo step. Typing goes through StRoomToWrite, which clears the selection
 * first and must stay alive while the new text is inserted. Tab and Return try MoveInRows before
 * that, since in a row they move the caret instead.
 */
#include "document/xVergoWriting.h"

#include "document/xVergoSpelling.h"
#include "text/xVergoObjects.h"
#include "text/xVergoResources.h"
#include "text/xVergoTextExtraction.h"

#include <algorithm>

using namespace oldpack;

// ---- Places ----

int32_t FindPlaceToWrite(const xVergoEngine& inText, int32_t inPlace, bool inBefore) {
    const std::optional<xVergoRow> row = xVergoRow::FindAt(inText, inPlace);
    return row ? row->GetPlaceInCell(inPlace, inBefore) : inPlace;
}

int32_t FindPlaceToWrite(const xVergoEngine& inText, const xVergoLineLayout::Hit& inHit) {
    const std::optional<xVergoRow> row = xVergoRow::FindAt(inText, inHit.character);
    if (!row) return inHit.character;
    // A hit on text has a character to go by; beside the text, the column decides which cell is
    // meant.
    if (inHit.isOnText) return row->GetPlaceInCell(inHit.character, inHit.isBehind);
    const xVergoCharacterRange cell = row->GetCell(row->FindColumn(inHit.column));
    // A row may go on on several lines.
    const int32_t start = std::max(cell.start, inHit.lineStart);
    // The return at the end of the line isn't a place to write in the cell. The last paragraph has
    // none, so nothing is taken off there.
    const int32_t end = std::min(cell.end, inHit.lineEnd - !row->IsLastParagraph());
    // The cell has no part on this line, so the character that was hit has to do.
    if (start > end) return row->GetPlaceInCell(inHit.character, inHit.isBehind);
    const int32_t place = std::clamp(inHit.character, start, end);
    // Where the text at that end is turned, the place is mirrored within the cell's part of the
    // line. With 10 to 14, a hit at 20 is first held at 14 and then becomes 10 + 14 - 14 = 10.
    return (place == end ? inHit.isTurnedBefore : inHit.isTurnedBehind) ? start + end - place : place;
}

void SelectByHand(xVergoEngine& ioText, int32_t inAnchor, int32_t inFree) {
    // With braces, minmax returns values instead of references to constants, so start and end can
    // be moved below.
    auto [start, end] = std::minmax({inAnchor, inFree});
    const std::optional<xVergoRow> first = xVergoRow::FindAt(ioText, start);
    if (first && first->Contains(end)) {
        // Within one row, a selection over several cells takes them whole, while one inside a
        // single cell is only kept to places in that cell.
        const int32_t firstCell = first->GetCellAt(start), lastCell = first->GetCellAt(end);
        start = firstCell < lastCell ? first->GetCell(firstCell).start : first->GetPlaceInCell(start, true);
        end = firstCell < lastCell ? first->GetCell(lastCell).end : first->GetPlaceInCell(end, true);
    } else {
        if (first) start = first->GetStart();
        const std::optional<xVergoRow> last = xVergoRow::FindAt(ioText, end);
        // Rows are taken whole, with their returns. If a row starts at 20 and its return is at 30,
        // an end at 25 becomes 31, or 30 in the last paragraph. An end at 20 leaves the row out.
        if (last && end > last->GetStart()) end = last->GetEnd() + !last->IsLastParagraph();
    }
    // The two places given by the user go along with the widened range, so that the selection can
    // still be told from where it began.
    ioText.SelectFromTo(inAnchor, inFree, {start, end});
}

static void PutCaret(xVergoEngine& ioText, int32_t inAt) {
    const int32_t place = FindPlaceToWrite(ioText, inAt, false);
    // A caret that is already in the right place is left alone.
    if (ioText.HasRangeSelected() || place != ioText.GetSelectionStart()) ioText.Select(place, place);
}

// ---- Deleting ----

// With text behind it that is not deleted, that would go on in the row. A document doesn't end with a table.
static bool MayJoin(const xVergoEngine& inText, int32_t inRest) {
    const xVergoTextRange rest = inText.Describe(inRest, inRest);
    // True if nothing but a return is left of the paragraph at inRest, so joining it to a row
    // brings no text into the row.
    return !rest.inLastParagraph && rest.paragraphEnd == inRest + 1;
}

bool KeepsLastReturn(const xVergoEngine& inText) {
    // The selection leaves the beginning of a paragraph, takes its return and ends where a row
    // starts. Without that return, what is left would run into the row.
    const int32_t end = inText.GetSelectionEnd();
    return inText.SelectionEndsParagraph() && inText.GetSelectionStart() > inText.GetParagraphStart() &&
           xVergoRow::FindAt(inText, end) && !xVergoRow::FindAt(inText, end - 1);
}

// In order. Rows of which a part is left keep their tabs, and don't run into another paragraph.
static std::vector<xVergoCharacterRange> FindDeletable(const xVergoEngine& inText, xVergoCharacterRange inRange) {
    auto [from, to] = inRange;
    const std::optional<xVergoRow> first = xVergoRow::FindAt(inText, from), last = xVergoRow::FindAt(inText, to);
    const auto stays = [&](const std::optional<xVergoRow>& row) {
        // A row stays unless it is covered from its start to beyond its return. For a row from 20
        // with its return at 30, the range 20 to 30 empties the cells and 20 to 31 removes the
        // row. In the last paragraph there is no return, and 20 to 30 is enough.
        return row && (inRange.start > row->GetStart() || inRange.end <= row->GetEnd() - row->IsLastParagraph());
    };
    std::vector<xVergoCharacterRange> found;
    if (stays(first)) {
        first->AppendText(inRange, found);
        if (first->Contains(to)) return found;
        // The return of the first row normally stays. If just a return is left behind the range,
        // the row's own may go, because the other one then ends the row.
        from = first->GetEnd() + !MayJoin(inText, to);
    }
    if (stays(last)) {
        // Of the returns, that of the line above.
        if (const xVergoTextRange line = inText.Describe(from, from); line.paragraphStart < from) {
            if (from < line.paragraphEnd - 1) found.push_back({from, line.paragraphEnd - 1});
            from = line.paragraphEnd;
        }
        to = last->GetStart();
    }
    if (from < to) found.push_back({from, to});
    // Added last to keep the ranges in order, on which Delete depends.
    if (stays(last)) last->AppendText(inRange, found);
    return found;
}

// What a row leaves is an empty paragraph, and no row.
static bool IsLeftByRow(const xVergoEngine& inText, int32_t inAt) {
    const xVergoTextRange rest = inText.Describe(inAt, inAt);
    const bool isEmpty = rest.paragraphStart == inAt && rest.paragraphEnd == inAt + !rest.inLastParagraph;
    // The paragraph is empty but still has the tab settings of a row, so it would go on counting
    // as one.
    return isEmpty && xVergoRow::CountTabs(rest.typing.tabs);
}

static void Delete(xVergoDocument& ioDocument, std::span<const xVergoCharacterRange> inRanges) {
    Edit(ioDocument, [&](xVergoEngine& text) {
        return text.WithUndo(kDeleteAction, 0, [&] {
            int32_t error = kDone;
            // From the back, so that the places of earlier ranges stay right: with 5 to 8 and 20
            // to 25, deleting the second doesn't move the first. An empty list does nothing, and
            // an error ends the loop.
            for (size_t i = inRanges.size(); i-- > 0 && !error;) {
                const int32_t start = inRanges[i].start;
                text.Select(start, inRanges[i].end);
                error = text.DeleteSelection();
                // Formatting with nothing takes the row's tab settings away, within the same undo
                // step.
                if (!error && IsLeftByRow(text, start)) error = text.FormatParagraph(start, {});
            }
            return error;
        });
    });
}

bool DeleteByHand(xVergoDocument& ioDocument, xVergoCharacterRange inRange) {
    xVergoEngine& text = ioDocument.GetEngine();
    const std::vector<xVergoCharacterRange> deleted = FindDeletable(text, inRange);
    // A range may hold nothing that can go, such as a tab between two cells.
    if (deleted.empty()) return false;
    Delete(ioDocument, deleted);
    PutCaret(text, text.GetSelectionStart());
    ioDocument.GetOwner().ScheduleSpellCheck();
    return true;
}

bool DeleteByHand(xVergoDocument& ioDocument) {
    // Selected pictures come before the text.
    if (ioDocument.GetPicturesInPage().HasSelection()) return DeleteSelection(ioDocument) == kDone;
    xVergoEngine& text = ioDocument.GetEngine();
    const int32_t start = text.GetSelectionStart();
    if (!DeleteByHand(ioDocument, {start, text.GetSelectionEnd()})) return false;
    // The first piece deleted may begin behind the old start, where tabs were passed over, so the
    // caret is put back.
    if (text.GetSelectionStart() != start) text.Select(start, start);
    return true;
}

// ---- Writing ----

StRoomToWrite::StRoomToWrite(xVergoDocument& ioDocument) {
    ioDocument.GetPicturesInPage().Deselect(); // what replaces the selection is meant for the text
    xVergoEngine& text = ioDocument.GetEngine();
    if (!text.HasRangeSelected()) {
        PutCaret(text, text.GetSelectionStart());
        return;
    }
    const xVergoCharacterRange selected{text.GetSelectionStart(), text.GetSelectionEnd()};
    const std::optional<xVergoRow> row = xVergoRow::FindAt(text, selected.start);
    // Tells a selection inside one row, which leaves the row standing, from one that takes in rows
    // or parts of several.
    const bool isInCell = row && selected.start > row->GetStart() && selected.end <= row->GetEnd();
    const bool hasRows = !isInCell && !xVergoRow::FindIn(text, selected).empty();
    std::vector<xVergoCharacterRange> deleted = FindDeletable(text, selected);
    // What comes in place of rows, or above one, has a return of its own.
    const bool isAboveRow = xVergoRow::FindAt(text, selected.end).has_value();
    const bool standsAlone = text.SelectionEndsParagraph() && selected.end < text.GetNbChars() &&
                             (isAboveRow ? selected.start == text.GetParagraphStart() : hasRows);
    // The last return is kept for the new text, which would otherwise run into the paragraph or
    // row that follows.
    if (standsAlone && !deleted.empty() && deleted.back().end == selected.end) deleted.back().end--;
    // One plain piece from the start of the selection can stay selected, as the insertion replaces
    // it by itself. No group is needed then.
    if (!hasRows && deleted.size() == 1 && deleted[0].start == selected.start) {
        text.Select(deleted[0].start, deleted[0].end);
        return;
    }
    // Deletion and the writing that follows are separate steps, so a group holds them together for
    // undo. It belongs to this object, which is why callers keep it in a variable until they have
    // written.
    fGroup.emplace(ioDocument.GetUndo(), kUnnamedGroup);
    Delete(ioDocument, deleted);
    // The text is shorter now, and the old start may lie beyond its end.
    PutCaret(text, std::min(selected.start, text.GetNbChars()));
}

void TypeCharacter(xVergoDocument& ioDocument, UniChar inChar) {
    xVergoEngine& text = ioDocument.GetEngine();
    if (text.HasRangeSelected()) ioDocument.GetUndo().ClosePending();
    ioDocument.BeginUpdate();
    // Must come before Type, since it clears or sets the selection that the character replaces.
    const StRoomToWrite room(ioDocument);
    const int32_t result = text.Type({&inChar, 1});
    // A word that is marked as wrong may be right now; others are checked when typing pauses.
    if (text.GetCurrentProperty(PROP_SPELL_MARK))
        CheckParagraphSpelling(ioDocument);
    else
        ioDocument.GetOwner().ScheduleSpellCheck();
    ioDocument.EndUpdate();
    // Shown after EndUpdate, so that no alert comes up in the middle of an update.
    if (result) ShowPlugInAlert(kNoMemoryAlert);
}

// ---- In rows ----

// Adds a paragraph to a table or beside it, in which writing goes on.
static void AddParagraph(xVergoDocument& ioDocument, int32_t inAt, std::u16string_view inText, int32_t inPlace,
                         bool inIsRow = false, uint16_t inBreak = 0) {
    Edit(ioDocument, [&](xVergoEngine& text) {
        // Insertion, caret and format make one undo step; a break is recorded as an object with
        // its tag.
        return text.WithUndo(inBreak ? kObjectAction : kInsertAction, inBreak, [&] {
            if (const int32_t error = text.Insert(inAt, inText)) return error;
            const int32_t place = FindPlaceToWrite(text, inPlace, false);
            text.Select(place, place);
            // A new row keeps the tab settings it takes from its neighbour. Any other paragraph is
            // cleared of them, or it would count as a row.
            return inIsRow ? int32_t(kDone) : text.FormatParagraph(inPlace, {});
        });
    });
}

static void GoToNextCell(xVergoDocument& ioDocument, const xVergoRow& inRow) {
    xVergoEngine& text = ioDocument.GetEngine();
    // In a row of three cells, a tab in the last gives 3, which is no cell, so the caret leaves
    // the row. Below the last paragraph there is nothing yet, and a plain paragraph is added.
    const int32_t next = inRow.GetCellAt(text.GetSelectionStart()) + 1;
    if (next < inRow.CountCells())
        PutCaret(text, inRow.GetCell(next).start);
    else if (inRow.IsLastParagraph())
        AddParagraph(ioDocument, inRow.GetEnd(), u"\r", inRow.GetEnd() + 1);
    else
        PutCaret(text, inRow.GetEnd() + 1);
}

static void GoToCellBelow(xVergoDocument& ioDocument, const xVergoRow& inRow) {
    xVergoEngine& text = ioDocument.GetEngine();
    // One behind the row's return, where the next paragraph starts.
    const int32_t here = text.GetSelectionStart(), start = inRow.GetStart(), below = inRow.GetEnd() + 1;
    const bool isAtTop = start == 0 || text.DescribeCharacters(start - 1, start).breaks; // of a document or a page
    // At the start of the first cell in a row at the top, Return makes a paragraph above the
    // table, where nothing could be written otherwise.
    if (isAtTop && here <= inRow.GetCell(0).start) return AddParagraph(ioDocument, start, u"\r", start);
    const std::optional<xVergoRow> row = inRow.IsLastParagraph() ? std::nullopt : xVergoRow::FindAt(text, below);
    // The row below may have fewer cells: from the fourth cell, a row of two is entered at its
    // second.
    if (row) return PutCaret(text, row->GetCell(std::min(inRow.GetCellAt(here), row->CountCells() - 1)).start);
    // Inserted in front of the row's own return, if it has one: the new return ends this row, and
    // the old one then ends the empty row.
    AddParagraph(ioDocument, inRow.GetEnd(), kReturn + inRow.MakeEmptyOne(), below, true);
}

// From the cell in which somebody is. Rows that are selected stay, and he goes to the first of their cells.
static bool MoveInRows(xVergoDocument& ioDocument, void (*inMove)(xVergoDocument& ioDocument, const xVergoRow& inRow)) {
    xVergoEngine& text = ioDocument.GetEngine();
    const xVergoCharacterRange selected{text.GetSelectionStart(), text.GetSelectionEnd()};
    const std::vector<xVergoRow> rows = xVergoRow::FindIn(text, selected);
    // False tells the caller that no row is involved and that the key should be typed as usual.
    if (rows.empty()) return false;
    const xVergoRow& first = rows.front();
    // A selection that starts at or before the row's start, or goes beyond its end, isn't inside a
    // cell. The caret then goes to the first cell and nothing is replaced.
    if (text.HasRangeSelected() && (selected.start <= first.GetStart() || selected.end > first.GetEnd()))
        PutCaret(text, first.GetCell(0).start);
    else
        inMove(ioDocument, first);
    return true;
}

void TypeTab(xVergoDocument& ioDocument) {
    // Asked before there is a StRoomToWrite, which would delete the selected text.
    if (MoveInRows(ioDocument, GoToNextCell)) return;
    const StRoomToWrite room(ioDocument);
    Edit(ioDocument, [](xVergoEngine& engine) { return engine.Insert(ConvertTextToData(u"\t")); });
    CheckParagraphSpelling(ioDocument);
}

// The new paragraph is typed in the look of the old one.
void TypeReturn(xVergoDocument& ioDocument) {
    if (MoveInRows(ioDocument, GoToCellBelow)) return;
    const StRoomToWrite room(ioDocument);
    Edit(ioDocument, [](xVergoEngine& engine) {
        // Taken before the return is typed, because typing properties may be others in the new
        // paragraph. Those that differ are set back one by one.
        const xVergoProperties look = engine.GetTypingProperties();
        const int32_t result = engine.Type(u"\r");
        for (int32_t id = 0; id < kCharacterProperties; id++)
            if (engine.GetCurrentProperty(id) != look.GetProperty(id)) engine.SetProperty(id, look.GetProperty(id));
        return result;
    });
    ioDocument.GetOwner().ScheduleSpellCheck();
}

void TypeBreak(xVergoDocument& ioDocument, uint16_t inTag) {
    if (!ioDocument.IsBodyCurrent()) return;
    xVergoEngine& text = ioDocument.GetEngine();
    std::optional<StRoomToWrite> room;
    // In a row the selection stays, as the break goes above the row and replaces nothing.
    if (!xVergoRow::FindAt(text, text.GetSelectionStart())) room.emplace(ioDocument);
    // Looked for again, because clearing the selection may have moved the caret into a row.
    const std::optional<xVergoRow> row = xVergoRow::FindAt(text, text.GetSelectionStart());
    if (!row) return InsertBreak(ioDocument, inTag);
    // Noted before the break is inserted in front of the row, so the caret can return to its place
    // in the cell, one character further on.
    const int32_t place = text.GetSelectionStart() + 1;
    std::u16string added;
    AppendBreak(added, inTag);
    AddParagraph(ioDocument, row->GetStart(), added, row->GetStart(), false, inTag);
    text.Select(place, place);
}

// ---- Aligning ----

static constexpr xVergoTab::Kind kCellAlignments[] = {xVergoTab::kLeft, xVergoTab::kCentred, xVergoTab::kRight,
                                                      xVergoTab::kLeft}; // a line of a cell isn't justified

static int32_t AlignCells(xVergoEngine& ioText, xVergoCharacterRange inRange, const xVergoRow& inRow,
                          int32_t inAlignment) {
    // The range may include the row's return, which belongs to no cell, so its end is held at the
    // row's end. The alignment of a cell lies in its tab, hence SetTabs. inAlignment is used as an
    // index and must be from 0 to 3.
    const int32_t first = inRow.GetCellAt(inRange.start), last = inRow.GetCellAt(std::min(inRange.end, inRow.GetEnd()));
    return ioText.SetTabs(ioText.Describe(inRange.start, inRange.start),
                          inRow.Align(first, last, kCellAlignments[inAlignment]));
}

int32_t Align(xVergoEngine& ioText, int32_t inAlignment) {
    const xVergoCharacterRange selected{ioText.GetSelectionStart(), ioText.GetSelectionEnd()};
    // Each row is handled by its cells, and what lies between rows gets the ordinary paragraph
    // alignment.
    return VisitRows(ioText, selected, [&](xVergoCharacterRange part, const xVergoRow* row) {
        return row ? AlignCells(ioText, part, *row, inAlignment)
                   : ioText.SetProperty(ioText.Describe(part.start, part.end), PROP_ALIGNMENT, inAlignment);
    });
}

static std::optional<int32_t> GetAlignment(xVergoCharacterRange inRange, const xVergoRow& inRow) {
    const std::vector<xVergoColumn> columns = inRow.GetColumns();
    const auto first = size_t(inRow.GetCellAt(inRange.start));
    const auto last = size_t(inRow.GetCellAt(std::min(inRange.end, inRow.GetEnd())));
    // Cells that differ have no common alignment, so the result is empty.
    for (size_t i = first; i <= last; i++)
        if (columns[i].alignment != columns[first].alignment) return {};
    // Left stands in the table twice; the first match is taken, so left gives 0 and not 3.
    const auto* const found = std::ranges::find(kCellAlignments, columns[first].alignment);
    return found == std::end(kCellAlignments) ? 2 : int32_t(found - kCellAlignments); // decimals stand at the right
}

std::optional<int32_t> GetAlignment(const xVergoDocument& inDocument) {
    const xVergoEngine& text = inDocument.GetEngine();
    const xVergoCharacterRange selected{text.GetSelectionStart(), text.GetSelectionEnd()};
    std::optional<int32_t> found;
    const auto add = [&](std::optional<int32_t> alignment) {
        // The first alignment is compared with itself and so accepted. With 1, 1 and 2, the third
        // differs and empties the result. The visit has to end there, since an empty result would
        // look like a fresh start to the next part.
        const bool isSame = alignment && found.value_or(*alignment) == *alignment;
        found = isSame ? alignment : std::nullopt;
        return isSame ? kDone : kNotRun;
    };
    const auto addParagraphs = [&](const xVergoTextRange& range) {
        // The state says whether the alignment holds for the whole range; if not, the parts count
        // as different.
        return add(range.states[PROP_ALIGNMENT] ? std::optional(range.typing.properties.GetProperty(PROP_ALIGNMENT))
                                                : std::nullopt);
    };
    if (!xVergoRow::FindAt(text, selected.start))
        addParagraphs(text.GetSelectedCharacters());
    else
        VisitRows(text, selected, [&](xVergoCharacterRange part, const xVergoRow* row) {
            return row ? add(GetAlignment(part, *row)) : addParagraphs(text.Describe(part.start, part.end));
        });
    return found;
}
