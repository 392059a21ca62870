/*
 * Turns positions in a document's text into places on its pages, and tells which text a picture
 * covers. A position is first looked up as a line of the current text, then placed from the
 * paper's corner by its page and its column or zone, and last moved to where the view draws it.
 * The caret's page, column and line come from the middle step, so the shift for the view doesn't
 * touch them. Nothing is stored here: results hold only until the text or its layout changes.
 */
#include "document/xVergoGeometry.h"

using namespace oldpack;

// Asked for the page after the last, this gives the height of all pages with their gaps, as
// GetDocumentSize needs it: two pages of 800 points give 4 + 2 * 804 = 1612.
int32_t GetPageTop(const xVergoDocument& inDocument, int32_t inPage) {
    return kPageGap + inPage * (inDocument.GetParams().paperRect.height + kPageGap);
}

xVergoPageNumbers GetPageNumbers(const xVergoDocument& inDocument, int32_t inPage) {
    return {inPage + inDocument.GetParams().firstPageNumber, inDocument.GetPages().GetPageCount()};
}

VPoint GetDocumentSize(const xVergoDocument& inDocument) {
    const xVergoDocParams& params = inDocument.GetParams();
    const int32_t pages = inDocument.GetPages().GetPageCount();
    return {params.GetViewContentWidth(),
            params.viewMode == xVergoDocParams::kPageView
                ? GetPageTop(inDocument, pages)
                : inDocument.GetArea(kBody).lines.GetTotalHeight() + pages * kStripGap + 2 * kPageGap};
}

int32_t GetAreaTextWidth(const xVergoDocument& inDocument, xVergoAreaNumber inArea) {
    return inDocument.GetParams().GetTextWidth(inArea != kBody);
}

bool FitsInCurrentArea(const xVergoDocument& inDocument, int32_t inHeight) {
    const xVergoDocParams& params = inDocument.GetParams();
    const int32_t page = inDocument.GetCurrentAreaPage();
    if (inDocument.IsBodyCurrent()) return true;
    // A zone must keep at least one point free, as the comparison is strict: one of 50 points
    // takes 49 but not 50.
    if (inDocument.IsHeaderCurrent()) return inHeight < params.GetHeaderBodyTop(page) - params.GetHeaderTop(page);
    return inHeight < params.GetFooterBodyBottom(page) - params.GetFooterBottom(page);
}

static xVergoLineSpot LocateInBody(const xVergoDocument& inDocument, const xVergoLines::Place& inLine) {
    const xVergoDocParams& params = inDocument.GetParams();
    const auto [page, column, first] = inDocument.GetPages().FindPageOfLine(inLine.before.units);
    return {.line = inLine,
            .page = page,
            .column = column,
            .lineInColumn = inLine.index - first.index,
            .left = double(params.GetColumnLeft(page, column)),
            .top = params.GetTopMargin(page) + inLine.before.height - first.before.height};
}

static xVergoLineSpot LocateInZone(const xVergoDocument& inDocument, const xVergoLines::Place& inLine, int32_t inPage) {
    const xVergoDocParams& params = inDocument.GetParams();
    // Footers are measured from the paper's lower edge, so the distance is taken off its height:
    // 70 on paper of 842 points puts the first line at 772.
    const int32_t zone = inDocument.IsHeaderCurrent() ? params.GetHeaderTop(inPage)
                                                      : params.paperRect.height - params.GetFooterBodyBottom(inPage);
    return {.line = inLine,
            .page = inPage,
            .lineInColumn = inLine.index,
            .left = double(params.GetPageLeftMargin(inPage)),
            .top = zone + inLine.before.height};
}

xVergoLineSpot LocateOnPage(const xVergoDocument& inDocument, int32_t inPosition, int32_t inPage) {
    const xVergoLines::Place line = inDocument.GetLines().FindLine(inPosition);
    return inDocument.IsBodyCurrent()
               ? LocateInBody(inDocument, line)
               : LocateInZone(inDocument, line, inPage >= 0 ? inPage : inDocument.GetCurrentAreaPage());
}

static xVergoLineSpot PutIntoView(const xVergoDocument& inDocument, xVergoLineSpot inSpot) {
    const xVergoDocParams& params = inDocument.GetParams();
    if (params.viewMode == xVergoDocParams::kPageView) {
        inSpot.top += GetPageTop(inDocument, inSpot.page);
    } else {
        inSpot.left = params.GetViewTextLeft() / params.zoom; // the same pixel at every zoom
        // The top on the page is dropped here, since lines run on without margins: after 500
        // points of text, a line on page 2 gets 4 + 2 * 3 + 500 = 510.
        inSpot.top = kPageGap + inSpot.page * kStripGap + inSpot.line.before.height;
    }
    return inSpot;
}

xVergoLineSpot LocateLine(const xVergoDocument& inDocument, int32_t inPosition, int32_t inPage) {
    return PutIntoView(inDocument, LocateOnPage(inDocument, inPosition, inPage));
}

xVergoLineSpot LocateBodyLine(const xVergoDocument& inDocument, const xVergoLines::Place& inLine) {
    return PutIntoView(inDocument, LocateInBody(inDocument, inLine));
}

// ---- Pictures on pages ----

static int32_t CountWordsBetween(const xVergoPiece& inPiece, double inLeft, double inRight) {
    const std::u16string_view text = inPiece.run.Text();
    int32_t words = 0;
    for (size_t start = 0, end; start < text.size(); start = end + 1) {
        for (end = start; end < text.size() && !IsSpace(text[end]);) end++;
        // In text that runs from right to left a word's end lies left of its start, hence the
        // sorting. A word counts when the strip cuts into it; touching an edge is not enough.
        const auto [left, right] = std::minmax({inPiece.run.CaretAt(start), inPiece.run.CaretAt(end)});
        words += end > start && left < inRight && right > inLeft;
    }
    return words;
}

xVergoCoveredText FindCoveredText(xVergoDocument& ioDocument, const VRect& inPicture, int32_t inPage) {
    const xVergoDocParams& params = ioDocument.GetParams();
    const xVergoPages& pages = ioDocument.GetPages();
    int32_t words = 0;
    bool hasText = false, hasShade = false;
    const auto look = [&](const xVergoTextArea& area, xVergoLines::Place line, int32_t count, int32_t left,
                          int32_t top) {
        const int32_t width = params.GetTextWidth(area.number != kBody), end = line.index + count;
        if (left >= inPicture.GetRight() || left + width <= inPicture.left) return;
        // Taking off the first line's distance from the beginning of its text lets each line add
        // its own: with 1200 before the first and a top of 72, a line with 1214 before it stands
        // at 86.
        for (top -= line.before.height; line && line.index < end; area.lines.GetList().Next(line)) {
            const int32_t y = top + line.before.height;
            if (y >= inPicture.GetBottom()) break;
            if (y + line->height <= inPicture.top) continue;
            const xVergoLineLayout layout = area.lines.Measure(line);
            hasShade |= layout.GetParagraph().GetProperty(PROP_PARA_BACK_COLOR) != -1;
            for (const xVergoPiece& piece : layout.GetPieces()) {
                if (left + piece.x >= inPicture.GetRight() || left + piece.x + piece.width <= inPicture.left) continue;
                hasShade |= piece.look->format->properties.GetProperty(PROP_BACK_COLOR) != -1;
                if (piece.kind != xVergoPiece::kText) continue;
                hasText = true;
                // The picture's left edge as the run counts, from the piece's own beginning: 200
                // on the page, less 72 for the column and 100 for the piece, is 28.
                const double x = inPicture.left - left - piece.x;
                words += CountWordsBetween(piece, x, x + inPicture.width);
            }
        }
    };
    for (int32_t column = 0; column < params.columnCount; column++)
        if (const int32_t count = pages.GetColumnLineCount(inPage, column))
            look(ioDocument.GetArea(kBody), pages.FindPageOfPosition(inPage, column).first, count,
                 params.GetColumnLeft(inPage, column), params.GetTopMargin(inPage));
    const auto lookAtZone = [&](const xVergoTextArea& area, int32_t top) {
        look(area, area.lines.GetLine(0), area.lines.GetNbLines(), params.GetPageLeftMargin(inPage), top);
    };
    if (params.HasHeader(inPage)) lookAtZone(ioDocument.GetHeaderArea(inPage), params.GetHeaderTop(inPage));
    if (params.HasFooter(inPage))
        lookAtZone(ioDocument.GetFooterArea(inPage), params.paperRect.height - params.GetFooterBodyBottom(inPage));
    return {words, hasText && !hasShade};
}

// ---- The caret ----

xVergoCaretEnd GetCaretEnd(const xVergoDocument& inDocument) {
    const xVergoEngine& text = inDocument.GetEngine();
    // Without a range both ends are the same. A forward selection that ends with a break counts by
    // its start, as its end lies past the break.
    const bool atStart = !text.HasRangeSelected() || text.IsSelectionReversed() || text.SelectionEndsWithBreak();
    return atStart ? xVergoCaretEnd{text.GetSelectionDataStart(), text.GetSelectionStart()}
                   : xVergoCaretEnd{text.GetSelectionDataEnd(), text.GetSelectionEnd()};
}

xVergoCaretPosition GetCaretPosition(const xVergoDocument& inDocument) {
    const xVergoCaretEnd end = GetCaretEnd(inDocument);
    const xVergoLineSpot spot = LocateOnPage(inDocument, end.position);
    return {spot.page, spot.column, spot.lineInColumn + 1, end.character - spot.line.before.characters + 1};
}

bool IsCaretOnSpecialPage(const xVergoDocument& inDocument) {
    return inDocument.GetParams().firstPageSpecial && GetCaretPosition(inDocument).page == 0;
}
