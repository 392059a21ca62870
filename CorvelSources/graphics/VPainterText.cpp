/*
 * Measures text and draws it at the pen or within a box. A string is first seen as UTF-16 through
 * UniText, then shaped into glyphs with the painter's font and passed to the port by DrawRun.
 * Shape has one run for the whole program, so a result is good only until the next call, and code
 * that needs it longer must copy or shape again. Text in a box is either a single line, cut short
 * with an ellipsis, or is broken into lines by FindLineEnd and clipped.
 */
#include "graphics/VPainter.h"

#include "Platform/text/Fonts.h"

#include <unicode/ubrk.h>

#include <cmath>

namespace oldpack {

// Every text passes through one run, so that its memory is used again.
static platform::GlyphRun& Shape(std::u16string_view inText, const platform::Font& inFont) {
    // The run is created on first use and not destroyed. Since callers get a reference to this one
    // object, two threads must not shape at the same time.
    static auto& run = *new platform::GlyphRun;
    run.Shape(inText, inFont);
    return run;
}

namespace {

// A string's characters in UTF-16, copied only when it has others.
class UniText {
public:
    explicit UniText(const VString& inText) : fChars(inText.IsUnicode() ? inText : Convert(inText)) {}
    // The view is good only while this object lives. A temporary is enough for a single call, as
    // it lasts until the end of the statement.
    std::u16string_view View() const { return fChars.View(); }

private:
    const VString& Convert(const VString& inText) {
        fCopy.FromString(inText);
        return fCopy;
    }

    // Must be declared before fChars: members are initialized in this order, and Convert fills
    // fCopy while fChars is being made.
    VText fCopy;
    StStringChars fChars;
};

} // namespace

// The font is looked up once and kept. Whatever changes the name, size or style must clear
// fFont.font, or the old font stays in use.
const platform::Font& VPainter::GetFont() {
    if (!fFont.font) {
        const StStringChars name(fFont.name);
        fFont.font = &platform::Font::Get(platform::FontNumber(name.View()), fFont.size, fFont.style);
    }
    return *fFont.font;
}

// Rounds up so that no part of a glyph is cut off, and keeps the result within 0 to 32767.
static int16_t WholePixels(double inLength) { return int16_t(std::clamp(std::ceil(inLength), 0.0, double(INT16_MAX))); }

int16_t VPainter::GetFontAscent() { return WholePixels(GetFont().Metrics().ascent); }
int16_t VPainter::GetFontDescent() { return WholePixels(GetFont().Metrics().descent); }
int16_t VPainter::GetFontLeading() { return WholePixels(GetFont().Metrics().leading); }
// Adds the rounded parts, so the height agrees with the ascent and descent used for placing: 9.2,
// 2.1 and 0.5 give 10 + 3 + 1 = 14, not 12.
int16_t VPainter::GetFontLineHeight() { return WholePixels(GetFontAscent() + GetFontDescent() + GetFontLeading()); }

double VPainter::MeasureTextRun(std::u16string_view inText, double inScale) {
    return platform::MeasureText(inText, GetFont()) * inScale;
}

double VPainter::GetStringWidth(const VString& inText) { return MeasureTextRun(UniText(inText).View()); }

std::vector<double> VPainter::MeasureCharPositions(std::u16string_view inText) {
    const auto carets = Shape(inText, GetFont()).Carets();
    // Copied, because the carets belong to the shared run and the next text replaces them.
    return {carets.begin(), carets.end()};
}

void VPainter::DrawRun(const platform::GlyphRun& inRun, double inX, double inY, double inScale, double inDegrees) {
    // Text mode 2 inverts what lies beneath; other modes draw normally.
    const platform::Transfer transfer = fTextMode == 2 ? platform::Transfer::kXor : platform::Transfer::kOr;
    GetPort().DrawGlyphs(inRun, inX + fOrigin.x, inY + fOrigin.y, fTextColor, transfer, inScale, inDegrees);
}

void VPainter::DrawTextRun(std::u16string_view inText, double inScale) {
    if (inText.empty()) return;
    const platform::GlyphRun& run = Shape(inText, GetFont());
    DrawRun(run, fPen.x, fPen.y, inScale, fTextAngle);
    // The pen moves on only for level text; turned text leaves it where it was.
    if (!fTextAngle) fPen.x += run.Width() * inScale;
}

void VPainter::DrawTextAt(const VString& inText) { DrawTextRun(UniText(inText).View()); }

static double Align(int32_t inAlignment, double inRoom) {
    switch (inAlignment) {
    case kCentered:
    // Rounding down keeps the text on whole pixels. It also holds for negative room: -3 gives -2.
    case 3: return std::floor(inRoom / 2);
    case kAtRight: return inRoom;
    default: return 0;
    }
}

// How many of a run's characters fit into a width.
static size_t CountFitting(const platform::GlyphRun& inRun, double inWidth) {
    // The distance is absolute because carets run leftwards in right-to-left text.
    const auto extent = [&](size_t i) { return std::abs(inRun.CaretAt(i) - inRun.CaretAt(0)); };
    // Counts down from the whole run. A count is also passed over when its caret does not lead
    // back to the same offset, since it would cut through characters that share a place. A
    // negative width gives 0.
    size_t count = inRun.Length();
    while (count && (extent(count) > inWidth || inRun.OffsetAt(inRun.CaretAt(count)) != count)) count--;
    return count;
}

void VPainter::DrawTextInBox(const VString& inText, int32_t inHorizontal, int32_t inVertical, int32_t inLeft,
                             int32_t inTop, int32_t inWidth, int32_t inHeight, bool inOneLine) {
    if (inWidth < 1 || inHeight < 1 || inText.IsEmpty()) return;
    // Named so that it lasts through the drawing; the lines made below are views into it.
    const UniText text(inText);
    const VShape box(inLeft, inTop, inWidth, inHeight);
    if (inOneLine)
        DrawTextLine(text.View(), inHorizontal, inVertical, box);
    else
        DrawWrappedText(text.View(), inHorizontal, inVertical, box);
}

void VPainter::DrawTextLine(std::u16string_view inText, int32_t inHorizontal, int32_t inVertical, const VShape& inBox) {
    const platform::Font& font = GetFont();
    const platform::GlyphRun* run = &Shape(inText, font);
    if (run->Width() > inBox.width) {
        constexpr std::u16string_view kMore = u"…";
        // In a very narrow box this is negative; then no character fits and only the ellipsis is
        // drawn.
        const double room = inBox.width - platform::MeasureText(kMore, font);
        // The count is read from the run before Shape replaces its content with the shortened
        // text.
        std::u16string text(inText.substr(0, CountFitting(*run, room)));
        run = &Shape(text += kMore, font);
    }
    const int32_t height = GetFontAscent() + GetFontDescent();
    // DrawRun expects a baseline, so the ascent is added to the top of the aligned text.
    DrawRun(*run, inBox.left + Align(inHorizontal, inBox.width - run->Width()),
            inBox.top + Align(inVertical, inBox.height - height) + GetFontAscent());
}

// How much of a text goes on a line: up to its return, or to the last place for a break before it is too wide.
static size_t FindLineEnd(std::u16string_view inText, const platform::Font& inFont, double inWidth) {
    // Without a return, find_first_of gives the largest size_t, which the minimum turns into the
    // text's length.
    const size_t end = std::min(inText.find_first_of(u"\r\n"), inText.size());
    size_t count = CountFitting(Shape(inText.substr(0, end), inFont), inWidth);
    while (count < end && inText[count] == u' ') count++; // spaces may hang over the edge
    // The return is counted with its line, so the next line starts behind it.
    if (count == end) return std::min(end + 1, inText.size());

    // Opened once and given each new text in turn. If opening fails, lines are broken by width
    // alone.
    static UErrorCode status = U_ZERO_ERROR;
    static UBreakIterator* const breaks = ubrk_open(UBRK_LINE, "", nullptr, 0, &status);
    if (breaks) {
        UErrorCode error = U_ZERO_ERROR;
        ubrk_setText(breaks, inText.data(), int32_t(end), &error);
        // If the count is not a place for a break itself, the last one before it is taken. A
        // result of 0 or below means that there is none, as in a single long word, which is then
        // cut where the width ends.
        const int32_t place =
            ubrk_isBoundary(breaks, int32_t(count)) ? int32_t(count) : ubrk_preceding(breaks, int32_t(count));
        if (place > 0) return size_t(place);
    }
    // At least one character is taken, even if it is too wide; otherwise DrawWrappedText would not
    // get to the end of its text.
    return std::max<size_t>(count, 1);
}

void VPainter::DrawWrappedText(std::u16string_view inText, int32_t inHorizontal, int32_t inVertical,
                               const VShape& inBox) {
    const platform::Font& font = GetFont();
    const int32_t lineHeight = std::max<int32_t>(GetFontLineHeight(), 1);
    // The extra line is for one that is only partly seen. With lines of 12, a box of 60 gets up to
    // 6, while a box of 24 gets one, as 24 is not less than 24.
    const size_t most = 2 * lineHeight < inBox.height ? size_t(inBox.height / lineHeight + 1) : 1;
    std::vector<std::u16string_view> lines;
    while (!inText.empty() && lines.size() < most) {
        const size_t length = FindLineEnd(inText, font, inBox.width);
        // A line of nothing but spaces and returns gives npos, and npos + 1 is 0, so it stays as
        // an empty line and keeps its height.
        const size_t last = inText.substr(0, length).find_last_not_of(u" \r\n");
        lines.push_back(inText.substr(0, last + 1));
        inText.remove_prefix(length);
    }

    int32_t height = int32_t(lines.size()) * lineHeight;
    // Several lines are cut to the box, but a single one keeps its full height even if the box is
    // lower.
    if (lines.size() > 1) height = std::min(height, inBox.height);
    const int32_t room = inBox.height - height;
    // When a line of 20 stands in a box of 15, the room is -5. At the bottom it starts 5 above the
    // box and keeps its lower part in place; otherwise it starts at the box's top.
    const int32_t top = inBox.top + int32_t(Align(inVertical, inVertical == kAtBottom ? room : std::max(room, 0)));
    PushClip(false);
    SetClipRect({inBox.left, top, inBox.width, height}, true);
    double baseline = top + GetFontAscent();
    for (std::u16string_view line : lines) {
        // Shaped again for drawing, because FindLineEnd has used the shared run for later lines.
        const platform::GlyphRun& run = Shape(line, font);
        DrawRun(run, inBox.left + Align(inHorizontal, inBox.width - run.Width()), baseline);
        baseline += lineHeight;
    }
    PopClip();
}

void VPainter::DrawFramedTextBox(int32_t inElement, int32_t inState, int32_t inLeft, int32_t inTop, int32_t inWidth,
                                 int32_t inHeight, const VString* inLabel, intptr_t inInfo) {
    // The look handler may draw the element itself and returns true if it did. What follows is the
    // plain replacement, which leaves its colours set on the painter.
    if (GetLookHandler().DrawElement(*this, inElement, inState, inLeft, inTop, inWidth, inHeight, inLabel, inInfo))
        return;
    SetFillColor(kFieldColor);
    SetLineColor(kTextColor);
    FillAndFrameRect(inLeft, inTop, inWidth, inHeight);
    if (!inLabel) return;
    SetTextColor(kTextColor);
    DrawTextInBox(*inLabel, kAtLeft, kCentered, inLeft, inTop, inWidth, inHeight, false);
}

} // namespace oldpack
