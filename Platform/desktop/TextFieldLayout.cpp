// Where the text of a field stands, and how it is drawn.
#include "Platform/desktop/Clock.h"
#include "Platform/desktop/Settings.h"
#include "Platform/desktop/TextField.h"
#include "Platform/drawing/Theme.h"
#include "Platform/text/Unicode.h"

#include <unicode/ubrk.h>
#include <unicode/utf16.h>

#include <cmath>

namespace platform {

// Lines leave this much room at their right, so that a caret behind the last character is still
// inside the field.
constexpr int32_t kCaretWidth = 1;

void TextField::SetSize(int32_t inWidth, int32_t inHeight) {
    if (fWidth == inWidth && fHeight == inHeight) return;
    fWidth = inWidth, fHeight = inHeight;
    LayOut();
    // The old place may be beyond the new limits; ScrollTo brings it back within them. The caret
    // isn't followed here.
    ScrollTo(fScroll);
}

// ---- Lines ----

std::u16string TextField::ShownText(int32_t inBegin, int32_t inEnd) const {
    std::u16string text = fText.substr(size_t(inBegin), size_t(inEnd - inBegin));
    if (fOptions.password)
        for (char16_t& unit : text) unit = U16_IS_TRAIL(unit) ? u'\u200B' : u'•';
    return text;
}

TextField::Line TextField::MakeLine(int32_t inBegin, int32_t inEnd) const {
    Line line{inBegin, inEnd};
    double descent = 0;
    const auto takeHeight = [&](const Font& font) {
        // Ascent and descent are taken separately, as all formats stand on one baseline: 12 over 4
        // beside 9 over 6 makes a line of 18, not 16.
        line.ascent = std::max(line.ascent, font.Metrics().ascent);
        descent = std::max(descent, font.Metrics().descent + font.Metrics().leading);
    };
    // Goes through the runs from the first, skips those that end before the line, and cuts the
    // others to it. Each piece begins where the widths so far end. The runs reach to the end of
    // the text, so the index stays within them.
    for (int32_t at = inBegin, run = 0; at < inEnd; run++) {
        if (fRuns[size_t(run)].end <= at) continue;
        const int32_t end = std::min(fRuns[size_t(run)].end, inEnd);
        const TextFormat& format = fRuns[size_t(run)].format;
        const Font& font = Font::Get(format.family, format.size, format.style);
        Piece& piece = line.pieces.emplace_back(Piece{at, end, line.width, GlyphRun(), format.color});
        piece.glyphs.Shape(ShownText(at, end), font);
        line.width += piece.glyphs.Width();
        takeHeight(font);
        at = end;
    }
    // An empty line has no piece to take its height from, but the caret still needs one.
    if (const TextFormat& format = FormatAt(inBegin); line.pieces.empty())
        takeHeight(Font::Get(format.family, format.size, format.style));
    // At least 1, as FindPlace divides by it to count the lines of a page.
    line.height = std::max(int32_t(std::ceil(line.ascent + descent)), 1);
    return line;
}

// Up to the last place for a break before the line is too wide. Spaces may hang over the edge.
TextField::Line TextField::MakeWrappedLine(int32_t inBegin, int32_t inEnd) const {
    // Counts on about one pixel for each character: a field 200 wide shapes no more than 201 at
    // first.
    const int32_t most = std::max(fWidth, 1) + 1; // characters, lest a long paragraph is shaped for each of its lines
    const int32_t end = inEnd - inBegin > most ? inBegin + most : inEnd;
    Line line = MakeLine(inBegin, end);
    if (line.width <= fWidth - kCaretWidth) return line;

    // Spaces that follow what fits are taken along. If only they were too much, the rest of the
    // paragraph is this line.
    int32_t fitting = inBegin + CountFitting(line);
    while (fitting < inEnd && fText[size_t(fitting)] == u' ') fitting++;
    if (fitting >= inEnd) return MakeLine(inBegin, inEnd);

    UErrorCode status = U_ZERO_ERROR;
    static UBreakIterator* const breaks = ubrk_open(UBRK_LINE, "", nullptr, 0, &status);
    // From the beginning of the line, since the iterator gets only the text from there on.
    const int32_t place = fitting - inBegin;
    int32_t found = 0;
    if (breaks) {
        status = U_ZERO_ERROR;
        ubrk_setText(breaks, fText.data() + inBegin, inEnd - inBegin, &status);
        // The last allowed break up to there. In "one two three", with room up to 10, it is 8, and
        // the line is "one two " with its space. 0 or less means that there is none inside the
        // line, also when the iterator couldn't be opened.
        found = ubrk_isBoundary(breaks, place) ? place : ubrk_preceding(breaks, place);
    }
    if (found > 0) return MakeLine(inBegin, inBegin + found);
    // A word that is longer than the line: whole characters of it, and one at least.
    const size_t after = NextCaretPlace(fText, size_t(fitting), false);
    // Forward and back again finds the beginning of the character at the edge. If that is the
    // line's own beginning, the character is taken whole though it is too wide; otherwise the line
    // would be empty and LayOut would not get on.
    const int32_t before = int32_t(NextCaretPlace(fText, after, true));
    return MakeLine(inBegin, before > inBegin ? before : std::min(int32_t(after), inEnd));
}

// Those of text from right to left stand at its right end: they need as much room as in a line of their own.
int32_t TextField::CountFitting(const Line& inLine) const {
    double room = fWidth - kCaretWidth;
    for (const Piece& piece : inLine.pieces)
        for (const GlyphRun::Part& part : piece.glyphs.Parts()) {
            const double begin = piece.glyphs.PlaceIn(part, part.begin);
            for (uint32_t i = part.begin; i < part.end; i++)
                if (std::abs(piece.glyphs.PlaceIn(part, i + 1) - begin) > room)
                    return piece.begin + int32_t(i) - inLine.begin;
            room -= part.width;
        }
    return inLine.end - inLine.begin;
}

// Builds fLines from fText, fRuns, the options and the size, and has to follow a change of any of
// these. References to earlier lines are no longer valid afterwards.
void TextField::LayOut() {
    fLines.clear();
    fTextSize = {};
    const bool wraps = fOptions.multiLine && fOptions.wraps && fWidth > 0;
    // Up to and including the length, so that an empty text has a line, and one that ends with a
    // break has an empty one after it: "ab\r" gives 0 to 2 and 3 to 3.
    for (int32_t begin = 0, length = GetLength(); begin <= length;) {
        const size_t found = fText.find(u'\r', size_t(begin));
        const int32_t end = found == std::u16string::npos ? length : int32_t(found);
        // Runs at least once, as an empty paragraph is a line, too. A wrapped line begins where
        // the last one ended.
        do {
            Line line = wraps ? MakeWrappedLine(begin, end) : MakeLine(begin, end);
            line.top = fTextSize.y;
            fTextSize.y += line.height;
            fTextSize.x = std::max(fTextSize.x, int32_t(std::ceil(line.width)) + kCaretWidth);
            begin = line.end;
            fLines.push_back(std::move(line));
        } while (begin < end);
        // Steps over the break, which belongs to no line.
        begin++;
    }
    // Spaces that hang over the edge must not make a wrapped text scroll sideways.
    if (wraps) fTextSize.x = fWidth;
    // A single line stands in the middle of the height. Its top is negative when the field is
    // lower than the line.
    if (!fOptions.multiLine) fLines[0].top = (fHeight - fLines[0].height) / 2;

    // Lines are aligned within the widest one if it is wider than the field, so they keep their
    // places to each other when scrolled.
    const int32_t all = std::max(fWidth, fTextSize.x);
    for (Line& line : fLines) {
        const double room = std::max(all - kCaretWidth - line.width, 0.0);
        const bool isRight =
            fOptions.align == TextAlign::kRight || (fOptions.align == TextAlign::kNatural && fOptions.rightToLeft);
        line.left = fOptions.align == TextAlign::kCenter ? std::floor(room / 2) : isRight ? std::floor(room) : 0;
    }
}

// ---- Places ----

const TextField::Line& TextField::LineAt(Place inPlace) const {
    // The last line that begins at or before the offset. Where a line is wrapped, one offset is
    // the end of one and the beginning of the next, and endsLine chooses the first of them. After
    // a break the next line begins one further, so there is no such choice.
    const auto after = std::upper_bound(fLines.begin(), fLines.end(), inPlace.offset,
                                        [](int32_t offset, const Line& line) { return offset < line.begin; });
    auto found = after == fLines.begin() ? after : std::prev(after);
    const bool isBefore = inPlace.endsLine && found != fLines.begin() && std::prev(found)->end == inPlace.offset;
    return isBefore ? *std::prev(found) : *found;
}

// Spaces where it goes on in the next line may hang over the edge: nobody means the place behind them.
TextField::Place TextField::EndOf(const Line& inLine) const {
    // Compares addresses and looks at the next element, so inLine has to be one of fLines, not a
    // copy. Beginning where this one ends means there is no break between them.
    const bool goesOn = &inLine != &fLines.back() && (&inLine + 1)->begin == inLine.end;
    int32_t end = inLine.end;
    while (goesOn && end > inLine.begin && fText[size_t(end - 1)] == u' ') end--;
    // For "one two " at 0 to 8, wrapped before "three", this is 7, which lies plainly in the line.
    // Only a line wrapped without a space needs endsLine.
    return {end, goesOn && end == inLine.end};
}

// Measured from the left of the text, without the scroll. The last piece also answers for the
// offset at its end, and a line without pieces for its own left edge.
double TextField::PlaceInLine(const Line& inLine, int32_t inOffset) {
    for (const Piece& piece : inLine.pieces)
        if (inOffset < piece.end || &piece == &inLine.pieces.back())
            return inLine.left + piece.x + piece.glyphs.CaretAt(size_t(std::max(inOffset - piece.begin, 0)));
    return inLine.left;
}

Point TextField::PointAt(int32_t inOffset) const {
    // An offset where a line is wrapped counts as the beginning of the next line.
    const Line& line = LineAt(inOffset);
    return {int32_t(std::floor(PlaceInLine(line, inOffset))) - fScroll.x, line.top - fScroll.y};
}

const TextField::Line& TextField::LineAtHeight(int32_t inY) const {
    const int32_t y = inY + fScroll.y;
    const auto below =
        std::find_if(fLines.begin(), fLines.end(), [y](const Line& line) { return y < line.top + line.height; });
    // Above the text the first line is found, below it the last, so any point leads to some line.
    return below == fLines.end() ? fLines.back() : *below;
}

TextField::Place TextField::PlaceAt(Point inWhere) const {
    const Line& line = LineAtHeight(inWhere.y);
    const double x = inWhere.x + fScroll.x - line.left;
    for (const Piece& piece : line.pieces) {
        // The last piece takes whatever is to the right of the line, the first what is to the
        // left.
        if (x >= piece.x + piece.glyphs.Width() && &piece != &line.pieces.back()) continue;
        const int32_t offset = piece.begin + int32_t(piece.glyphs.OffsetAt(x - piece.x));
        // Otherwise a click behind a wrapped line would put the caret at the beginning of the next
        // one.
        return offset == line.end ? EndOf(line) : offset;
    }
    return line.begin;
}

// The one that was hit, or the nearest one of its line.
int32_t TextField::CharacterAt(Point inWhere) const {
    const Line& line = LineAtHeight(inWhere.y);
    const double x = inWhere.x + 0.5 + fScroll.x - line.left; // the middle of the pixel
    int32_t nearest = line.begin;
    double distance = HUGE_VAL;
    for (const Piece& piece : line.pieces)
        for (const GlyphRun::Part& part : piece.glyphs.Parts())
            for (uint32_t i = part.begin; i < part.end; i++) {
                // In text from right to left the second place is the smaller one. Given a list in
                // braces, minmax answers values; given two arguments, it would answer references,
                // which could outlive what they refer to.
                const auto [left, right] =
                    std::minmax({piece.glyphs.PlaceIn(part, i), piece.glyphs.PlaceIn(part, i + 1)});
                const double away = std::max({piece.x + left - x, x - piece.x - right, 0.0});
                // What has no width can't be hit, such as the later units of a character that
                // stand at the same place. Of equally near ones the first is kept.
                if (left == right || away >= distance) continue;
                nearest = piece.begin + int32_t(i);
                distance = away;
            }
    return nearest;
}

// In the points of the field, with the scroll taken off, as ShowCaret and DrawCaret need it.
Rect TextField::CaretBoxAt(Place inPlace) const {
    const Line& line = LineAt(inPlace);
    const int32_t x = int32_t(std::floor(PlaceInLine(line, inPlace.offset))) - fScroll.x;
    const int32_t y = line.top - fScroll.y;
    return {x, y, x + kCaretWidth, y + line.height};
}

// ---- Scrolling ----

void TextField::ScrollTo(Point inScroll) {
    // The callers can ask for too much in either direction: a text 300 wide in a field of 200
    // scrolls from 0 to 100, and one that fits stays at 0. A single line doesn't scroll up or
    // down, as LayOut has centred it.
    fScroll.x = std::clamp(inScroll.x, 0, std::max(fTextSize.x - fWidth, 0));
    fScroll.y = fOptions.multiLine ? std::clamp(inScroll.y, 0, std::max(fTextSize.y - fHeight, 0)) : 0;
}

void TextField::ShowCaret() {
    // Begins the rhythm anew, so the caret can be seen right after each move.
    fCaretSince = Ticks();
    const Rect caret = GetCaretBox();
    const auto distance = [](int32_t begin, int32_t end, int32_t size) {
        // As little as brings the caret into sight: at 205 to 206 in a width of 200 it is 6, and
        // for a caret already in sight 0. One that is higher than the field shows its top, since
        // it moves by no more than its beginning.
        return begin < 0 ? begin : std::max(std::min(end - size, begin), 0);
    };
    ScrollBy(distance(caret.left, caret.right, fWidth), distance(caret.top, caret.bottom, fHeight));
}

void TextField::ShowDrop(Point inWhere) {
    const auto beyond = [](int32_t at, int32_t size) {
        constexpr int32_t edge = 10;
        // The nearer to the edge or the farther beyond it, the faster: in a width of 200, a point
        // at 4 scrolls by -6, one at 197 by 7, and one between 10 and 190 not at all.
        return at < edge ? at - edge : std::max(at - (size - edge), 0);
    };
    ScrollBy(beyond(inWhere.x, fWidth), beyond(inWhere.y, fHeight));
    // After scrolling, since other text may be under the mouse by now.
    fDropPlace = OffsetAt(inWhere);
}

void TextField::ShowBeginning() {
    // Negative when the text is narrower than the field; ScrollTo makes 0 of that. A text 300 wide
    // in 200 begins at 50 when centred.
    const int32_t hidden = fTextSize.x - fWidth;
    const bool isRight = !fLines.empty() && fOptions.align != TextAlign::kLeft && fLines[0].left == 0 &&
                         (fOptions.align == TextAlign::kRight || fOptions.rightToLeft);
    ScrollTo({fOptions.align == TextAlign::kCenter ? hidden / 2 : isRight ? hidden : 0, 0});
}

// ---- Drawing ----

bool TextField::IsCaretPhase() const {
    const int64_t blink = CurrentSettings().caretBlinkTicks;
    // With 32 ticks the caret is there from 0 to 31, gone from 32 to 63, and so on. Zero or less
    // means a steady caret, and is tested first because of the division.
    return blink <= 0 || (Ticks() - fCaretSince) / blink % 2 == 0;
}

// Compares what Draw left on the screen with what should be there now, so it stays true until the
// field is drawn again.
bool TextField::NeedsBlink() const { return GetSelection().IsEmpty() && fIsCaretDrawn != IsCaretPhase(); }

// Text that runs both ways can have several boxes.
std::vector<Rect> TextField::BoxesOf(const Line& inLine, TextRange inRange) const {
    std::vector<Rect> boxes;
    const auto add = [&](double from, double to) {
        const double left = inLine.left - fScroll.x;
        // From right to left the first place is the greater one, hence min and max. Rounding
        // outward covers pixels that a character fills only in part.
        boxes.push_back({int32_t(std::floor(left + std::min(from, to))), inLine.top - fScroll.y,
                         int32_t(std::ceil(left + std::max(from, to))), inLine.top + inLine.height - fScroll.y});
    };
    for (const Piece& piece : inLine.pieces)
        for (const GlyphRun::Part& part : piece.glyphs.Parts()) {
            // Offsets in a part count from the beginning of its piece, so the range is converted
            // before the two are cut to what they share.
            const int32_t begin = std::max(inRange.begin - piece.begin, int32_t(part.begin));
            const int32_t end = std::min(inRange.end - piece.begin, int32_t(part.end));
            if (begin < end)
                add(piece.x + piece.glyphs.PlaceIn(part, size_t(begin)),
                    piece.x + piece.glyphs.PlaceIn(part, size_t(end)));
        }
    constexpr double lineBreak = 4;
    // A selected break shows as a small box behind the text, which also makes a selected empty
    // line visible. The range ending beyond the line proves that there is a character at its end;
    // that test has to come before fText is read.
    const bool hasBreak = inRange.begin <= inLine.end && inRange.end > inLine.end && fText[size_t(inLine.end)] == u'\r';
    if (hasBreak) add(inLine.width, inLine.width + lineBreak);
    return boxes;
}

void TextField::DrawCaret(Port& ioPort, Point inAt, Place inPlace) const {
    const Rect caret = CaretBoxAt(inPlace);
    // In the colour of the character before it, whose format inserted text takes, too.
    ioPort.FillRect({caret.left + inAt.x, caret.top + inAt.y, caret.right + inAt.x, caret.bottom + inAt.y},
                    {.fore = FormatAt(inPlace.offset - 1).color});
}

void TextField::Draw(Port& ioPort, Point inAt, bool inHasFocus) {
    const Region clip = ioPort.Clip();
    const Rect box{inAt.x, inAt.y, inAt.x + fWidth, inAt.y + fHeight};
    // The text may be larger than the field, so drawing is cut to the box, within what the caller
    // allowed. The caller's clip is put back at the end.
    Region inside = clip;
    inside.Intersect(Region(box));
    ioPort.SetClip(inside);

    const TextRange selection = GetSelection();
    const Color highlight = GetThemeColor(ThemeColor::kHighlight);
    for (const Line& line : fLines) {
        const int32_t top = inAt.y + line.top - fScroll.y;
        if (top + line.height <= box.top || top >= box.bottom) continue;
        // Drawn before the glyphs, which would otherwise lie under it.
        if ((inHasFocus || fOptions.keepsSelection) && !selection.IsEmpty())
            for (Rect marked : BoxesOf(line, selection)) {
                marked = {marked.left + inAt.x, marked.top + inAt.y, marked.right + inAt.x, marked.bottom + inAt.y};
                ioPort.FillRect(marked, {.fore = highlight});
            }
        for (const Piece& piece : line.pieces)
            ioPort.DrawGlyphs(piece.glyphs, inAt.x + line.left + piece.x - fScroll.x, top + line.ascent, piece.color,
                              Transfer::kOr);
        // fComposed means something only while fUncomposed is set. The line is one pixel high, at
        // the bottom of each box.
        if (fUncomposed)
            for (const Rect& composed : BoxesOf(line, fComposed)) {
                const int32_t y = inAt.y + composed.bottom - 1;
                ioPort.FillRect({inAt.x + composed.left, y, inAt.x + composed.right, y + 1},
                                {.fore = FormatAt(fComposed.begin).color});
            }
    }

    // Remembered for NeedsBlink, also when no caret is drawn.
    fIsCaretDrawn = inHasFocus && selection.IsEmpty() && IsCaretPhase();
    if (fIsCaretDrawn) DrawCaret(ioPort, inAt, {fCaret, fEndsLine});
    // Inside the selection no place is marked, because MoveSelection does nothing there. Elsewhere
    // the mark stays without blinking, with or without the focus.
    const bool isDropInSelection = fDropPlace > selection.begin && fDropPlace < selection.end;
    if (fDropPlace >= 0 && !isDropInSelection) DrawCaret(ioPort, inAt, fDropPlace);
    ioPort.SetClip(clip);
}

} // namespace platform
