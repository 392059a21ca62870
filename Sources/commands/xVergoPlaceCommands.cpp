// Where the selection stands: in words and paragraphs, on pages, in the text areas; and how much there is of
// everything.
#include "commands/xVergoCommandResults.h"
#include "commands/xVergoCommands.h"

#include "document/xVergoGeometry.h"
#include "text/xVergoTextExtraction.h"

using namespace oldpack;

// ---- In the text ----

static int32_t GetWordBounds(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoEngine& text = ioDocument.GetEngine();
    inCall.SetLong(1, text.GetWordStart());
    inCall.SetLong(2, text.GetWordEnd());
    // Given as 1 or 0, so a caller can tell whether a space follows the word.
    inCall.SetInteger(3, text.HasTrailingSpace());
    return kDone;
}

static int32_t GetParagraphBounds(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    inCall.SetLong(1, ioDocument.GetEngine().GetParagraphStart());
    inCall.SetLong(2, ioDocument.GetEngine().GetParagraphEnd());
    return kDone;
}

static int32_t SelectArea(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    return ioDocument.SelectAreaByNumber(inCall.GetInteger(1));
}

static int32_t GetCurrentArea(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    inCall.AnswerLong(ioDocument.GetCurrentArea().number);
    return kDone;
}

// ---- On pages ----

// Lines and characters that are missing leave the caret at the last place that there is.
static int32_t SelectPagePosition(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoPages& pages = ioDocument.GetPages();
    // Worked out in 64 bits, since the page number comes straight from the caller and the
    // difference could overflow otherwise.
    const int64_t page = int64_t(inCall.GetLong(1)) - ioDocument.GetParams().firstPageNumber;
    // Column and line count from 1 in the call and from 0 here. 0 and negative values mean the
    // first one, just as 1 does.
    const int32_t column = std::max(inCall.GetLong(2), 1) - 1, line = std::max(inCall.GetLong(3), 1) - 1;
    // Page and column must be valid before the lookup below. These two errors leave the selection
    // untouched.
    if (page < 0 || page >= pages.GetPageCount()) return kNoSuchPage;
    if (column >= ioDocument.GetParams().columnCount) return kNoSuchColumn;

    // The place where the column begins, which also serves as the fallback when the line asked for
    // is missing.
    xVergoLines::Place place = pages.FindPageOfPosition(int32_t(page), column).first;
    // A caller that names no line (0 or less) gets the start of the column without an error, even
    // if the column has no lines.
    const bool hasLine = inCall.GetLong(3) <= 0 || line < pages.GetColumnLineCount(int32_t(page), column);
    if (hasLine) place = ioDocument.GetArea(kBody).lines.GetLine(place.index + line);
    // With 1000 characters before the place, character 5 gives position 1004. Nothing here holds
    // it to the end of the line, so a large number runs on into the text behind.
    const int64_t character = place.before.characters + int64_t(std::max(inCall.GetLong(4), 1)) - 1;
    // The sum may exceed 32 bits. It is capped instead of wrapping to a negative position, and
    // SelectClipped deals with what lies behind the text.
    const auto position = int32_t(std::min<int64_t>(character, INT32_MAX));
    ioDocument.GetEngine().SelectClipped(position, position);
    // The caret has moved even when this reports a missing line.
    return hasLine ? int32_t(kDone) : kNoSuchLine;
}

static int32_t GetCaretPosition(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoCaretPosition caret = GetCaretPosition(ioDocument);
    // The page becomes the number that it shows, and the column counts from 1 again, as
    // SelectPagePosition expects them. Line and character are passed on unchanged.
    inCall.SetLong(1, caret.page + ioDocument.GetParams().firstPageNumber);
    inCall.SetLong(2, caret.column + 1);
    inCall.SetLong(3, caret.line);
    inCall.SetLong(4, caret.character);
    return kDone;
}

static int32_t GetCaretCoordinates(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    double x, y, height;
    GetSelectionPosition(ioDocument, x, y, height);
    inCall.SetReal(1, x);
    inCall.SetReal(2, y);
    inCall.SetReal(3, height);
    return kDone;
}

// ---- Counting ----

// What is counted in the text, by its number.
static constexpr int32_t xVergoStatistics::*kInText[] = {
    &xVergoStatistics::characters,
    &xVergoStatistics::words,
    &xVergoStatistics::paragraphs,
    &xVergoStatistics::pictures,
    &xVergoStatistics::expressions,
    &xVergoStatistics::softHyphens,
    &xVergoStatistics::pageBreaks,
    &xVergoStatistics::columnBreaks,
    &xVergoStatistics::dates,
    &xVergoStatistics::pageNumbers,
    nullptr,
    nullptr,
    nullptr,
    nullptr,
    &xVergoStatistics::hyperlinks,
    &xVergoStatistics::rtfExpressions,
    &xVergoStatistics::htmlExpressions,
};

static int32_t Count(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const int32_t what = inCall.GetInteger(1);
    // The length of the table sets the limit, so numbers from 0 to 16 are accepted.
    if (what < 0 || what >= int32_t(std::size(kInText))) return kNothingToCount;
    // The cases 10 to 13 are exactly the null entries of kInText, which must not reach the default
    // branch. A new null entry needs a case of its own here.
    switch (what) {
    case 10: inCall.AnswerLong(ioDocument.GetLines().GetNbLines()); break;
    case 11: inCall.AnswerLong(ioDocument.GetPages().GetPageCount()); break;
    case 12: inCall.AnswerLong(ioDocument.GetStyleSheets().CountStyleSheets()); break;
    case 13: inCall.AnswerLong(ioDocument.GetPicturesInPage().GetCount()); break;
    // Reached for 0 to 9 and 14 to 16. The statistics are gathered anew for each call, and the
    // member pointer picks the one number wanted.
    default: inCall.AnswerLong(CountStatistics(ioDocument.GetEngine()).*kInText[what]);
    }
    return kDone;
}

static constexpr xVergoCommand kPlaceRows[] = {
    {100, "", xVergoCommand::kArea, GetWordBounds},        {101, "", xVergoCommand::kArea, GetParagraphBounds},
    {106, "", xVergoCommand::kArea, SelectPagePosition},   {129, "rrr", xVergoCommand::kArea, GetCaretCoordinates},
    {134, "llll", xVergoCommand::kArea, GetCaretPosition}, {143, "=l", xVergoCommand::kArea, Count},
    {163, "", xVergoCommand::kArea, SelectArea},           {164, "", xVergoCommand::kArea, GetCurrentArea},
};
constinit const std::span<const xVergoCommand> kPlaceCommands(kPlaceRows);
