// Pasting by hand into the rows of tables.
#include "document/xVergoEditing.h"
#include "document/xVergoExchange.h"
#include "document/xVergoGeometry.h"
#include "document/xVergoSpelling.h"
#include "formats/xVergoScrapData.h"
#include "text/xVergoRow.h"

#include <algorithm>

using namespace oldpack;

static bool HasText(VScrap& ioScrap) {
    constexpr VCode types[] = {"xVg7"_code, "RTF "_code, "utxt"_code, "TEXT"_code};
    return std::ranges::any_of(types, [&](VCode type) { return ioScrap.HasFlavor(type); });
}

namespace {

// What was copied, in a document of its own.
class CopiedText {
public:
    CopiedText(VScrap& ioScrap, const xVergoDocParams& inPage) {
        fDocument.ChangeParams([&](xVergoDocParams& params) { params = inPage; });
        PasteFromScrap(fDocument, ioScrap);
        FindParts();
    }

    bool IsWhole() const { return fIsWhole; }
    bool IsWholeRows() const { return fIsWhole && (fTabs > 0 || fLines > 1); }
    bool CompleteRows(const xVergoEngine& inText, const std::optional<xVergoRow>& inRow); // for a place there
    int32_t InsertAll(xVergoDocument& ioDocument) {
        const xVergoEngine& text = fDocument.GetEngine();
        FitRows(GetAreaTextWidth(ioDocument, ioDocument.GetCurrentAreaNumber()));
        return InsertNative(ioDocument, ExportNative(fDocument, text.Describe(0, text.GetNbChars())));
    }

    bool IsEmpty(size_t inPart) const { return fParts[inPart].start == fParts[inPart].end; }
    bool IsOneLine() const { return fLines + !fIsWhole == 1; }
    size_t CountParts() const { return fParts.size(); } // between tabs and line ends
    int32_t Insert(xVergoDocument& ioDocument, size_t inPart) {
        const auto [start, end] = fParts[inPart];
        return ImportNative(ioDocument, ExportNative(fDocument, fDocument.GetEngine().Describe(start, end)));
    }

private:
    void FindParts();
    void FitRows(int32_t inWidth);

    xVergoDocument fDocument;
    std::vector<xVergoCharacterRange> fParts;
    int32_t fTabs = 0, fLines = 0; // lines that have ended
    int32_t fLastTabs = 0;         // in the last line
    bool fIsWhole = false;         // it has ended
};

} // namespace

void CopiedText::FindParts() {
    int32_t start = 0, end = 0;
    const auto endPart = [&] { fParts.push_back({std::exchange(start, end + 1), end}); };
    for (xVergoTextCursor cursor = fDocument.GetEngine().WalkFrom(0); cursor.Next();) {
        if (cursor.IsObject()) {
            const bool isTab = cursor.GetTag() == kTabObject, endsLine = IsBreakTag(cursor.GetTag());
            fTabs += isTab;
            fLastTabs = endsLine ? 0 : fLastTabs + isTab;
            fLines += endsLine;
            if (isTab || endsLine) endPart();
            end++;
        } else if (cursor.IsText()) {
            for (const char16_t c : cursor.GetText()) {
                fLines += c == kReturn;
                if (c == kReturn) endPart(), fLastTabs = 0;
                end++;
            }
        }
        if (!cursor.IsProperty()) fIsWhole = cursor.IsText() && cursor.GetText().back() == kReturn;
    }
    endPart();

    // Rows with rules have two tabs between their cells, and one at each end.
    const auto isEmpty = [](const xVergoCharacterRange& part) { return part.start == part.end; };
    while (fParts.size() > 1 && isEmpty(fParts.back())) fParts.pop_back();
    fParts.erase(fParts.begin(), std::ranges::find_if_not(fParts.begin(), fParts.end() - 1, isEmpty));
    bool hasRules = fParts.size() % 2 == 1;
    for (size_t i = 1; i < fParts.size(); i += 2) hasRules = hasRules && isEmpty(fParts[i]);
    for (size_t i = 1; hasRules && i < fParts.size(); i++) fParts.erase(fParts.begin() + ptrdiff_t(i));
}

// Who drags across several rows seldom begins before the first cell and ends behind the last one. Whole rows tell how
// many tabs there should be.
bool CopiedText::CompleteRows(const xVergoEngine& inText, const std::optional<xVergoRow>& inRow) {
    xVergoEngine& text = fDocument.GetEngine();
    const std::optional<xVergoRow> first = xVergoRow::FindAt(text, 0);
    if (fLines == 0 || !first || (!fIsWhole && !fLastTabs)) return false;
    const int32_t end = text.GetNbChars(), last = text.Describe(end, end).paragraphStart;
    const xVergoFormat look = text.Describe(0, 0).typing;
    std::optional<xVergoRow> whole;
    if (fLines > 1)
        whole = xVergoRow::FindAt(text, first->GetEnd() + 1);
    else if (inRow && inText.Describe(inRow->GetStart(), inRow->GetStart()).typing.tabs == look.tabs)
        whole = inRow;
    const auto insertTabs = [&](int32_t place, int32_t count, std::u16string behind) {
        std::u16string added;
        for (int32_t i = 0; i < count; i++) AppendTab(added);
        text.Select(place, place);
        text.InsertText(added + behind);
    };
    if (end - last == fLastTabs) { // nothing of it
        text.Select(last, end);
        text.DeleteSelection();
    } else if (!fIsWhole) {
        text.FormatParagraph(end, look);
        insertTabs(end, (whole ? whole->CountTabs() : look.tabs.GetCount()) - fLastTabs, {kReturn});
    }
    insertTabs(0, whole ? whole->CountTabs() - first->CountTabs() : first->GetCellStart(0) != 1, {});
    fIsWhole = true;
    return true;
}

// Those of wider pages would lose their last cells to the next line.
void CopiedText::FitRows(int32_t inWidth) {
    xVergoEngine& text = fDocument.GetEngine();
    for (int32_t place = 0; place < text.GetNbChars();) {
        const xVergoTextRange range = text.Describe(place, place);
        xVergoFormat look = range.typing;
        const int32_t tabs = look.tabs.GetCount(), width = tabs ? look.tabs.GetTab(tabs - 1).position : 0;
        if (width + look.properties.GetProperty(PROP_RIGHT_INDENT) > inWidth && xVergoRow::FindAt(text, place)) {
            look.properties.SetProperty(PROP_RIGHT_INDENT, std::max(inWidth - width, 0));
            look.tabs.Clear();
            const int32_t edge =
                look.properties.GetBorderWidth() + look.properties.GetProperty(PROP_BORDER_SPACING) + 1;
            int32_t last = 0;
            for (xVergoTab tab : range.typing.tabs.GetTabs()) {
                last = std::max(last + 1, width > inWidth ? tab.position * (inWidth - 2 * edge) / width : tab.position);
                tab.position = int16_t(last);
                look.tabs.AddTab(tab);
            }
            text.FormatParagraph(place, look);
        }
        place = std::max(range.paragraphEnd, place + 1);
    }
}

// Each into a cell of its own, when these are free; else all into this one.
static int32_t InsertIntoRow(xVergoDocument& ioDocument, CopiedText& ioCopied) {
    xVergoEngine& text = ioDocument.GetEngine();
    const auto findRow = [&] { return xVergoRow::FindAt(text, text.GetSelectionEnd()); };
    const std::optional<xVergoRow> row = findRow();
    const int32_t cell = row ? row->GetCellAt(text.GetSelectionEnd()) : 0;
    const auto count = int32_t(ioCopied.CountParts());
    bool areFree = row && ioCopied.IsOneLine();
    for (int32_t i = 1; i < count; i++) areFree = areFree && row->HasStopsFor(cell + i) && row->IsFree(cell + i);

    int32_t error = kDone;
    for (int32_t i = 0; i < count && !error; i++) {
        if (ioCopied.IsEmpty(size_t(i))) continue;
        if (i) {
            const int32_t place = areFree ? findRow()->GetCellStart(cell + i) : text.GetSelectionEnd();
            text.Select(place, place);
        }
        if (i && !areFree) error = text.InsertSpecialChar(' ');
        if (!error) error = ioCopied.Insert(ioDocument, size_t(i));
    }
    text.Select(text.GetSelectionEnd(), text.GetSelectionEnd());
    return error;
}

// Whole rows find no room in a cell.
static int32_t PasteAbove(xVergoDocument& ioDocument, CopiedText& ioCopied, const xVergoRow& inRow) {
    xVergoEngine& text = ioDocument.GetEngine();
    text.Select(inRow.GetStart(), inRow.GetStart());
    const int32_t result = ioCopied.InsertAll(ioDocument);
    const int32_t place = FindPlaceToWrite(text, text.GetSelectionEnd(), false);
    text.Select(place, place);
    return result;
}

static int32_t PasteIntoRow(xVergoDocument& ioDocument, CopiedText& ioCopied) {
    const int32_t result = Edit(ioDocument, [&](xVergoEngine& text) {
        return text.WithUndo(kInsertAction, 0, [&] {
            const int32_t error = PrepareToWrite(text);
            return error ? error : InsertIntoRow(ioDocument, ioCopied);
        });
    });
    CheckParagraphSpelling(ioDocument);
    return result;
}

int32_t PasteByHand(xVergoDocument& ioDocument, VScrap& ioScrap) {
    xVergoEngine& text = ioDocument.GetEngine();
    if (!ioDocument.IsEditable() || ioDocument.GetPicturesInPage().HasSelection() || !HasText(ioScrap))
        return PasteFromScrap(ioDocument, ioScrap);
    const xVergoCharacterRange selected{text.GetSelectionStart(), text.GetSelectionEnd()};
    const bool isWhole = std::ranges::equal(FindDeletable(text, selected), std::span(&selected, 1));
    const std::optional<xVergoRow> row = xVergoRow::FindAt(text, selected.start);
    if (!row && text.HasRangeSelected() && !isWhole && DeleteByHand(ioDocument, selected))
        return PasteByHand(ioDocument, ioScrap);
    if (!row) {
        VText copied;
        ioScrap.GetText(copied);
        const std::u16string characters = copied.CreateCFString();
        const size_t lineEnd = characters.find_first_of(u"\r\n");
        if (lineEnd == characters.npos && text.HasRangeSelected()) {
            const auto [start, end] = FindReplaced(text, selected);
            text.Select(start, end);
        }
        if (lineEnd == characters.npos || characters.find(u'\t') == characters.npos)
            return PasteFromScrap(ioDocument, ioScrap);
    }
    CopiedText copied(ioScrap, ioDocument.GetParams());
    const bool hasRows = copied.CompleteRows(text, row);
    if (!row) return hasRows ? copied.InsertAll(ioDocument) : PasteFromScrap(ioDocument, ioScrap);
    if (isWhole && !row->Contains(selected.end)) { // rows, perhaps with text below them
        const std::optional<xVergoRow> last = xVergoRow::FindAt(text, selected.end - 1);
        if (copied.IsWhole() || !last) return copied.InsertAll(ioDocument);
        text.Select(selected.start, selected.end - 1); // the last one stays, for what comes
    } else if (copied.IsWholeRows()) {
        return PasteAbove(ioDocument, copied, *row);
    }
    return PasteIntoRow(ioDocument, copied);
}
