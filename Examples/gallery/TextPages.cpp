// Text: scripts, styles, sizes, boxes, and carets between characters.
#include "Gallery.h"

using namespace oldpack;

constexpr uint32_t kInk = 0x202020, kMark = 0x3030E0;

// Sets every style anew, as the painter keeps what was set before. It doesn't touch the text
// angle.
static void SetFont(VPainter& ioPainter, const char* inName, double inSize) {
    ioPainter.SetFontName(VStr<80>(inName));
    ioPainter.SetFontSize(inSize);
    ioPainter.SetFontBold(false);
    ioPainter.SetFontItalic(false);
    ioPainter.SetFontUnderline(false);
    ioPainter.SetTextColorDirect(kInk);
}

// A line with a mark wherever the caret can stand.
static void DrawWithCarets(VPainter& ioPainter, int32_t inX, int32_t inY, std::u16string_view inText) {
    ioPainter.MoveTo(inX, inY);
    ioPainter.DrawTextRun(inText);
    ioPainter.SetLineColorDirect(kMark);
    // The positions count from the start of the text and are measured with the font that is set
    // now, so it must still be the one the text was drawn with.
    for (const double caret : ioPainter.MeasureCharPositions(inText)) {
        // Rounds to the nearest point, as the cast alone would cut off the fraction: 12.6 becomes
        // 13, not 12.
        const int32_t x = inX + int32_t(caret + 0.5);
        ioPainter.DrawLine(x, inY + 6, x, inY + 10);
    }
}

static void DrawScripts(VPainter& ioPainter) {
    constexpr struct {
        const char16_t *name, *text;
    } kScripts[] = {
        {u"Latin", u"Waffles for the officer: fi ffl é ö"},
        {u"Greek", u"Ξεσκεπάζω την ψυχοφθόρα"},
        {u"Cyrillic", u"Съешь же ещё этих булок"},
        {u"Arabic", u"مرحبا بالعالم"},
        {u"Hebrew", u"שלום עולם"},
        {u"Devanagari", u"नमस्ते दुनिया"},
    };
    int32_t y = Page::kTop + 24;
    for (const auto& script : kScripts) {
        DrawNote(ioPainter, Page::kMargin, y, script.name);
        // Needed in each row, after the note: DrawNote leaves its own font, size and colour in the
        // painter.
        SetFont(ioPainter, "Helvetica", 22);
        DrawWithCarets(ioPainter, Page::kMargin + 70, y, script.text);
        y += 40;
    }
}

static void DrawStyles(VPainter& ioPainter) {
    constexpr int32_t kLeft = 490;
    constexpr const char* kNames[] = {"Times", "Helvetica", "Courier", "Geneva", "Palatino"};
    int32_t y = Page::kTop + 18;
    for (const char* name : kNames) {
        SetFont(ioPainter, name, 15);
        // One move is enough for a line, as each run goes on where the last one ended. The styles
        // are switched between the runs: bold, then both, then italic alone, then underlined
        // alone. SetFont clears the underline for the next name.
        ioPainter.MoveTo(kLeft, y);
        ioPainter.DrawTextAt(VStr<80>(name));
        ioPainter.SetFontBold(true);
        ioPainter.DrawTextRun(u"  bold");
        ioPainter.SetFontItalic(true);
        ioPainter.DrawTextRun(u" both");
        ioPainter.SetFontBold(false);
        ioPainter.DrawTextRun(u" italic");
        ioPainter.SetFontItalic(false);
        ioPainter.SetFontUnderline(true);
        ioPainter.DrawTextRun(u" underlined");
        y += 26;
    }
    SetFont(ioPainter, "Times", 12);
    for (const double scale : {0.75, 1.0, 1.5, 2.0}) {
        // The step down grows with the zoom, 12, 16, 24 and 32 points, while the font size stays
        // 12 and only the scale given to DrawTextRun changes.
        y += int32_t(16 * scale);
        ioPainter.MoveTo(kLeft, y);
        ioPainter.DrawTextRun(u"The same line at every zoom", scale);
    }
}

static void DrawBoxes(VPainter& ioPainter) {
    constexpr int32_t kTop = 360, kWidth = 180, kHeight = 110;
    const VText text(u"A text in a box is wrapped at its words and placed as it is asked to be.");
    for (int32_t i = 0; i < 3; i++) {
        const int32_t left = Page::kMargin + i * (kWidth + 16);
        ioPainter.SetLineColorDirect(0xB0B0B0);
        ioPainter.FrameRect(left, kTop, kWidth, kHeight);
        SetFont(ioPainter, "Times", 14);
        // The text keeps 6 points from the frame on each side, which leaves it 168 by 98.
        ioPainter.DrawTextInBox(text, i, i, left + 6, kTop + 6, kWidth - 12, kHeight - 12, false);
    }
    SetFont(ioPainter, "Helvetica", 13);
    for (int32_t angle = 0; angle < 360; angle += 45) {
        ioPainter.SetTextAngle(angle);
        // All eight runs, from 0 to 315 degrees, start at the same point, and drawing moves the
        // pen away from it. The spaces in front keep the words from covering each other in the
        // middle.
        ioPainter.MoveTo(710, kTop + 60);
        ioPainter.DrawTextRun(u"      turned");
    }
    // The angle stays until it is set again, so any text drawn after this would be turned by 315
    // degrees.
    ioPainter.SetTextAngle(0);
}

static void DrawText(VPainter& ioPainter) {
    DrawScripts(ioPainter);
    DrawStyles(ioPainter);
    DrawBoxes(ioPainter);
}

static const Page kText("Text", DrawText);
