/*
 * Paints one line of laid-out text. DrawLine has the line measured into a layout and hands it to a
 * LineDrawing made for that one call, which turns points into pixels with the zoom and paints in
 * layers: the paragraph's box and bullet, the backgrounds of the pieces, the selection, the pieces
 * themselves, and last the mark for dropped text. Each layer is finished for the whole line before
 * the next begins, so a background can't cover letters that reach over from the piece beside it.
 * An image of the selection skips the layers and draws pieces clipped to their selected spans.
 */
#include "layout/xVergoLinePainter.h"

#include "Platform/drawing/Theme.h"
#include "graphics/VPainter.h"
#include "graphics/VPicture.h"
#include "layout/xVergoBorders.h"
#include "layout/xVergoLineMarks.h"
#include "text/xVergoTextPictures.h"

#include <cmath>

using namespace oldpack;

namespace {

constexpr int32_t kLineColor = 10; // of the look

// Rounds down on both sides of zero: -0.5 becomes -1, where a plain cast would give 0.
int32_t ToPixel(double inPlace) { return int32_t(std::floor(inPlace)); }

// How a piece is coloured and underlined, its highlight taken into account. A colour of -1 is none, or that of the
// text.
struct PieceLook {
    // The size is that of the font the run was shaped with, which can differ from the piece's own,
    // as with small capitals; a piece without glyphs takes its own. Whole sizes from 1 to 24 give
    // a unit of 1, those from 25 to 48 a unit of 2.
    PieceLook(const xVergoPiece& inPiece, const xVergoDocParams& inParams)
        : properties(inPiece.look->format->properties), color(properties.GetProperty(PROP_TEXT_COLOR)),
          background(properties.GetProperty(PROP_BACK_COLOR)), underline(properties.GetProperty(PROP_UNDERLINE)),
          underlineColor(properties.GetProperty(PROP_UNDERLINE_COLOR)),
          size(inPiece.run.Length() ? inPiece.run.GetFont().Size() : inPiece.look->font.GetSize()),
          unit((int32_t(size) + 23) / 24) {
        constexpr int32_t referenceBackground = 0xCCCCCC;
        const int32_t highlight = properties.GetProperty(PROP_HIGHLIGHT);
        if (highlight == 1 || highlight == 2) {
            // A link colour of -1 leaves the letters as they are. The underline's own colour is
            // cleared below, so that DrawRunText lets it follow the letters.
            const auto link = int32_t(highlight == 1 ? inParams.linkColor1 : inParams.linkColor2);
            if (link != -1) color = link;
            underline = 1;
            underlineColor = -1;
        } else if (highlight == 3)
            background = referenceBackground;
    }

    const xVergoProperties& properties;
    int32_t color, background, underline, underlineColor;
    double size;  // of the letters
    int32_t unit; // what marks and lines are measured in
};

// The layout, style and settings are held by reference, so they must outlive the drawing. A Span
// stays in points and fractions; pixels are made of it as late as possible.
class LineDrawing {
public:
    LineDrawing(VPainter& ioPainter, const xVergoLayoutSettings& inSettings, const xVergoLineStyle& inStyle,
                xVergoEngine& ioText, const xVergoLineLayout& inLayout, double inX, double inY);
    void Draw();

private:
    struct Span {
        double left, right; // from the left edge of the text area, in points
    };

    double ScaleX(double inPoints) const { return fX + inPoints * fZoom; }
    // Counted from where lines begin: at the right, where the paragraph is mirrored.
    Span GetFromStart(double inFrom, double inTo) const {
        // In a mirrored paragraph of width 400, 30 to 400 from the start becomes 0 to 370 from the
        // left. The ends change places, so left stays the smaller.
        const double width = fSettings.GetTextWidth();
        return fLayout.IsMirrored() ? Span{width - inTo, width - inFrom} : Span{inFrom, inTo};
    }
    VRect GetBox(const Span& inSpan) const { // between the borders
        // Both edges are rounded and the width is their difference, so spans that meet in points
        // also meet in pixels. Rounding the width by itself would leave gaps or overlaps.
        const int32_t left = ToPixel(ScaleX(inSpan.left));
        return {left, fTextTop, ToPixel(ScaleX(inSpan.right)) - left, fTextBottom - fTextTop};
    }
    static Span GetWhole(const xVergoPiece& inPiece) { return {inPiece.x, inPiece.x + inPiece.width}; }
    static std::vector<Span> GetSpans(const xVergoPiece& inPiece, size_t inFrom, size_t inTo);
    std::vector<Span> GetSelectedSpans(const xVergoPiece& inPiece) const;
    bool IsSelected(int32_t inCharacter) const {
        return inCharacter >= fStyle.selectionStart && inCharacter < fStyle.selectionEnd;
    }

    // Such a picture is left to whoever set the callback: GetSelectedSpans gives no span for it,
    // so it gets neither fill nor tint, and DrawInlinePicture reports its box. Without a callback
    // it is treated like other selected pieces.
    bool IsWholeSelection(const xVergoPiece& inPiece) const {
        return inPiece.kind == xVergoPiece::kPicture && fStyle.pictureSelected && !fStyle.printing &&
               fStyle.selectionEnd == fStyle.selectionStart + 1 && fStyle.selectionStart == inPiece.character;
    }

    bool OpensFrame() const;
    void DrawParagraphStart();
    void DrawBullet(char16_t inBullet);
    void FillBackground(const xVergoPiece& inPiece);
    uint32_t GetSelectionColor() const {
        using platform::ThemeColor;
        return GetThemeColor(fStyle.hasFocus ? ThemeColor::kPaperHighlight : ThemeColor::kInactivePaperHighlight);
    }
    // Only the left edge and the width of the box count; the fill is as high as the whole line,
    // borders included.
    void FillSelection(const VRect& inBox) {
        fPainter.SetFillColorDirect(GetSelectionColor());
        fPainter.FillRect(inBox.left, fTop, inBox.width, fHeight);
    }
    void DrawPiece(const xVergoPiece& inPiece);
    void DrawGlyphs(const platform::GlyphRun& inRun, double inX, double inY, int32_t inColor);
    void DrawRunText(const xVergoPiece& inPiece, const PieceLook& inLook, int32_t inShadow);
    // The distance is at least 1, because DrawRunText takes 0 for the text itself. With a unit of
    // 1 at half zoom the product would be cut to 0.
    void DrawShadow(const xVergoPiece& inPiece, const PieceLook& inLook) {
        DrawRunText(inPiece, inLook, std::max(int32_t(inLook.unit * fZoom), 1));
    }
    void DrawSpellMark(const xVergoPiece& inPiece, const PieceLook& inLook);
    void DrawUnderline(const xVergoPiece& inPiece, const PieceLook& inLook, double inBaseline, int32_t inColor);
    void DrawStrikeOut(const xVergoPiece& inPiece, const PieceLook& inLook, double inBaseline, int32_t inColor);
    void DrawRule(const Span& inSpan, double inY, double inWidth, uint32_t inPattern, int32_t inColor);
    void DrawInvisibles(const xVergoPiece& inPiece, const PieceLook& inLook);
    void DrawInlinePicture(const xVergoPiece& inPiece);
    void TintPicture(const VRect& inBox);
    void DrawReturn(const xVergoPiece& inPiece, const PieceLook& inLook);
    void DrawInsertionMark();

    VPainter& fPainter;
    const xVergoLayoutSettings& fSettings;
    const xVergoLineStyle& fStyle;
    xVergoEngine& fText;
    const xVergoLineLayout& fLayout;
    // The height is worked out from the zoom and the top, so these must stay declared before it.
    const double fZoom, fX;
    const int32_t fTop, fHeight; // of the line
    int32_t fTextTop, fTextBottom;
    double fBaseline;
    bool fShowsInvisibles;
};

LineDrawing::LineDrawing(VPainter& ioPainter, const xVergoLayoutSettings& inSettings, const xVergoLineStyle& inStyle,
                         xVergoEngine& ioText, const xVergoLineLayout& inLayout, double inX, double inY)
    : fPainter(ioPainter), fSettings(inSettings), fStyle(inStyle), fText(ioText), fLayout(inLayout),
      fZoom(inStyle.zoom), fX(inX), fTop(ToPixel(inY)),
      fHeight(ToPixel(inY + inLayout.GetLine().height * fZoom) - fTop),
      fShowsInvisibles(inSettings.params.invisiblesShown && !inStyle.printing && !inStyle.selectionImage) {
    const xVergoBorderExtents border = GetBorderExtents(inLayout.GetParagraph(), inLayout.GetLine().flags);
    fTextTop = fTop + int32_t(border.top * fZoom);
    fTextBottom = fTop + fHeight - int32_t(border.bottom * fZoom);
    fBaseline = fTextTop + inLayout.GetLine().ascent * fZoom;
}

void LineDrawing::Draw() {
    const std::span<const xVergoPiece> pieces = fLayout.GetPieces();
    if (fStyle.selectionImage) {
        // A piece that is selected in part is still drawn whole, through a clip for each span, so
        // its letters stand just where they do in the full line.
        for (const xVergoPiece& piece : pieces)
            for (const Span& span : GetSelectedSpans(piece)) {
                fPainter.PushClip(false);
                fPainter.SetClipRect(GetBox(span), true);
                DrawPiece(piece);
                fPainter.PopClip();
            }
        return;
    }

    DrawParagraphStart();
    for (const xVergoPiece& piece : pieces) FillBackground(piece);
    if (!fStyle.printing)
        for (const xVergoPiece& piece : pieces)
            for (const Span& span : GetSelectedSpans(piece)) FillSelection(GetBox(span));
    for (const xVergoPiece& piece : pieces) DrawPiece(piece);
    if (fStyle.dropPosition >= 0) DrawInsertionMark();
}

// Where characters of a piece lie: in several places, when its text has several directions.
std::vector<LineDrawing::Span> LineDrawing::GetSpans(const xVergoPiece& inPiece, size_t inFrom, size_t inTo) {
    std::vector<Span> spans;
    for (const platform::GlyphRun::Part& part : inPiece.run.Parts()) {
        // What is asked for is cut to each part; a part outside it leaves nothing. In a
        // right-to-left part the later character lies further left, so the two places are sorted.
        // The braces make minmax return values, not references to temporaries.
        const size_t from = std::max<size_t>(part.begin, inFrom), to = std::min<size_t>(part.end, inTo);
        if (from >= to) continue;
        const auto [left, right] = std::minmax({inPiece.run.PlaceIn(part, from), inPiece.run.PlaceIn(part, to)});
        spans.push_back({inPiece.x + left, inPiece.x + right});
    }
    return spans;
}

std::vector<LineDrawing::Span> LineDrawing::GetSelectedSpans(const xVergoPiece& inPiece) const {
    if (fStyle.selectionStart >= fStyle.selectionEnd || inPiece.kind == xVergoPiece::kEndSpace) return {};
    // In plain text, characters and units of the run match one to one. For a piece that begins at
    // character 100 and a selection from 95 to 103, this asks for units 0 to 3; a selection that
    // ends before the piece gives 0 to 0, which is no span.
    if (inPiece.IsPlainText())
        return GetSpans(inPiece, size_t(std::max(fStyle.selectionStart - inPiece.character, 0)),
                        size_t(std::max(fStyle.selectionEnd - inPiece.character, 0)));
    if (!IsSelected(inPiece.character) || IsWholeSelection(inPiece)) return {};
    return {GetWhole(inPiece)};
}

void LineDrawing::FillBackground(const xVergoPiece& inPiece) {
    const PieceLook look(inPiece, fSettings.params);
    if (look.background == -1 || inPiece.kind == xVergoPiece::kEndSpace) return;
    Span span = GetWhole(inPiece);
    if (inPiece.tab.kind == xVergoTab::kBar) { // up to its rule
        // The background stops short of the rule that DrawPiece draws, by the spacing and one
        // point more. With a width of 1 and a spacing of 4 it gives up 10 points, on the left
        // where the level is odd.
        const int32_t rule =
            look.properties.GetBorderWidth() + 2 * look.properties.GetProperty(PROP_BORDER_SPACING) + 1;
        inPiece.level& 1 ? span.left += rule : span.right -= rule;
    }
    if (span.right <= span.left) return;
    fPainter.SetFillColorDirect(uint32_t(look.background));
    fPainter.FillRect(GetBox(span));
}

// In a table, the line above a row belongs to the one before. Where that is on another page, or gone, the row has its
// own.
bool LineDrawing::OpensFrame() const {
    if (fLayout.GetPieces().empty() || !fLayout.GetLine().Has(kFirstOfParagraph)) return false;
    const xVergoFormat& format = *fLayout.GetPieces().front().look->format;
    const auto has = [&](int32_t border) { return format.properties.GetProperty(border) != 0; };
    // The line's starting format tells what was in force before it: if that has no tabs of a cell,
    // no row stands above.
    const bool isFirst = fStyle.startsColumn || !fLayout.GetLine().start->tabs.GetTabsOfCell();
    return isFirst && format.tabs.GetTabsOfCell() && has(PROP_BORDER_LEFT) && has(PROP_BORDER_RIGHT);
}

// The paragraph's box and bullet.
void LineDrawing::DrawParagraphStart() {
    // A copy, as the line on top may be added for this drawing alone. The constructor measured the
    // borders without it, so the text doesn't move.
    xVergoProperties paragraph = fLayout.GetParagraph();
    if (OpensFrame()) paragraph.SetProperty(PROP_BORDER_TOP, 1);
    // A hanging first line widens the box, an indented one doesn't narrow it: with a left indent
    // of 36, a first indent of -18 starts the box at 18, one of 18 at 36.
    const int32_t first = std::min(paragraph.GetProperty(PROP_FIRST_INDENT), 0);
    const Span box = GetFromStart(paragraph.GetProperty(PROP_LEFT_INDENT) + first,
                                  fSettings.GetTextWidth() - paragraph.GetProperty(PROP_RIGHT_INDENT));
    const int32_t left = ToPixel(ScaleX(box.left)), right = ToPixel(ScaleX(box.right));
    if (right > left)
        DrawParagraphBox(fPainter, paragraph, fLayout.GetLine().flags, {left, fTop, right - left, fHeight});

    const auto bullet = char16_t(paragraph.GetProperty(PROP_BULLET));
    if (bullet && fLayout.GetLine().Has(kFirstOfParagraph)) DrawBullet(bullet);
}

void LineDrawing::DrawBullet(char16_t inBullet) {
    constexpr double gap = 5;
    const xVergoProperties& paragraph = fLayout.GetParagraph();
    const xVergoFont font(paragraph, fSettings.fonts);
    platform::GlyphRun run;
    if (inBullet == 'l')
        run.Shape(u"\u2022", font.GetFont());
    else
        run.Shape({&inBullet, 1}, xVergoFont::GetBulletFont(font.GetSize()));
    // The bullet ends 5 points before the first line's text. With indents of 36 and -18 and a
    // bullet 4 wide, it lies from 9 to 13, counted from the side where lines begin.
    const double end = paragraph.GetProperty(PROP_LEFT_INDENT) + paragraph.GetProperty(PROP_FIRST_INDENT) - gap;
    // Beside the shade of its paragraph, what is white there wouldn't be seen.
    constexpr int32_t white = 0xFFFFFF, black = 0;
    const bool isBeside =
        paragraph.GetProperty(PROP_PARA_BACK_COLOR) != -1 && paragraph.GetProperty(PROP_FIRST_INDENT) <= 0;
    const int32_t colour = paragraph.GetProperty(PROP_TEXT_COLOR);
    DrawGlyphs(run, ScaleX(GetFromStart(end - run.Width(), end).left), fBaseline,
               isBeside && colour == white ? black : colour);
}

void LineDrawing::DrawGlyphs(const platform::GlyphRun& inRun, double inX, double inY, int32_t inColor) {
    // The port is drawn on directly, so the painter's origin has to be added here. Places keep
    // their fractions, and the port applies the zoom to the glyphs.
    const platform::Rect origin = fPainter.ToPort(0, 0, 0, 0);
    fPainter.GetPort().DrawGlyphs(inRun, inX + origin.left, inY + origin.top, uint32_t(inColor),
                                  platform::Transfer::kOr, fZoom);
}

void LineDrawing::DrawPiece(const xVergoPiece& inPiece) {
    const PieceLook look(inPiece, fSettings.params);
    // A tab goes on to the common part below, since it can be underlined, struck out or marked
    // like text. The shadow comes before the text so that the letters lie over it.
    switch (inPiece.kind) {
    case xVergoPiece::kEndSpace: return;
    case xVergoPiece::kPicture: return DrawInlinePicture(inPiece);
    case xVergoPiece::kReturn:
        if (!fStyle.printing && !fStyle.selectionImage) DrawReturn(inPiece, look);
        return;
    case xVergoPiece::kTab:
        if (inPiece.tab.kind == xVergoTab::kBar) {
            const int32_t width = look.properties.GetBorderWidth();
            const int32_t spacing = look.properties.GetProperty(PROP_BORDER_SPACING);
            const double x = inPiece.level & 1 ? inPiece.GetEnd() + spacing : inPiece.GetEnd() - spacing - width;
            DrawBarRule(fPainter, look.properties, fLayout.GetLine().flags, ToPixel(ScaleX(x)), fTop, fHeight);
        }
        break;
    default: break;
    }
    if (look.properties.GetProperty(PROP_SHADOW)) DrawShadow(inPiece, look);
    DrawRunText(inPiece, look, 0);
    if (fShowsInvisibles) DrawInvisibles(inPiece, look);
}

// Text with its lines, or its shadow at a distance.
void LineDrawing::DrawRunText(const xVergoPiece& inPiece, const PieceLook& inLook, int32_t inShadow) {
    const int32_t shadow = inLook.properties.GetProperty(PROP_SHADOW_COLOR);
    const auto getColor = [&](int32_t color) { return inShadow ? shadow : color == -1 ? inLook.color : color; };

    // The underline is drawn before the letters and the strike after them. A raised piece goes up
    // by a third of its size, 4 points at size 12, and its strike with it, while its underline
    // stays at the line's own baseline.
    if (inLook.underline) DrawUnderline(inPiece, inLook, fBaseline + inShadow, getColor(inLook.underlineColor));
    if (!inShadow && !fStyle.printing) DrawSpellMark(inPiece, inLook);
    const bool isRaised = inLook.properties.GetProperty(PROP_VERTICAL) == 1;
    const double baseline = fBaseline + inShadow - (isRaised ? inLook.size * fZoom / 3 : 0);
    if (inPiece.run.Length()) DrawGlyphs(inPiece.run, ScaleX(inPiece.x) + inShadow, baseline, getColor(inLook.color));
    if (inLook.properties.GetProperty(PROP_STRIKE))
        DrawStrikeOut(inPiece, inLook, baseline, getColor(inLook.properties.GetProperty(PROP_STRIKE_COLOR)));
}

void LineDrawing::DrawSpellMark(const xVergoPiece& inPiece, const PieceLook& inLook) {
    constexpr int32_t red = 0x0000FF, green = 0x19CC00;
    const int32_t mark = inLook.properties.GetProperty(PROP_SPELL_MARK);
    const double y = fBaseline + 2 * inLook.unit * fZoom;
    if (mark) DrawRule(GetWhole(inPiece), y, 2 * fZoom, kWavyPattern, mark == 1 ? red : green);
}

void LineDrawing::DrawUnderline(const xVergoPiece& inPiece, const PieceLook& inLook, double inBaseline,
                                int32_t inColor) {
    const double thickness = inLook.size * fZoom / 12;
    const Span whole = GetWhole(inPiece);
    switch (inLook.underline) {
    case 2: { // words only
        const std::u16string_view text =
            inPiece.kind == xVergoPiece::kText ? inPiece.run.Text() : std::u16string_view();
        // Spaces in a row make an empty stretch, from equal to to, for which GetSpans returns
        // nothing. A piece that isn't text has no words and gets no rule.
        for (size_t from = 0, to; from < text.size(); from = to + 1) {
            to = size_t(std::find_if(text.begin() + ptrdiff_t(from), text.end(), IsSpace) - text.begin());
            for (const Span& span : GetSpans(inPiece, from, to))
                DrawRule(span, inBaseline + 2 * thickness, thickness, kSolidPattern, inColor);
        }
        break;
    }
    case 3:
        // The fixed 1 and 2 pixels keep the two rules on separate rows however small the zoom:
        // they are always more than a pixel apart. At size 12 and zoom 1 they lie 2 and 4 below
        // the baseline.
        DrawRule(whole, inBaseline + 1 + thickness, thickness / 2, kSolidPattern, inColor);
        DrawRule(whole, inBaseline + 2 + 2 * thickness, thickness / 2, kSolidPattern, inColor);
        break;
    case 4: DrawRule(whole, inBaseline + 2 * thickness, 2 * thickness, kDottedPattern, inColor); break;
    default: DrawRule(whole, inBaseline + 2 * thickness, thickness, kSolidPattern, inColor);
    }
}

void LineDrawing::DrawStrikeOut(const xVergoPiece& inPiece, const PieceLook& inLook, double inBaseline,
                                int32_t inColor) {
    const double y = inBaseline - inPiece.look->font.GetAscent() * fZoom / 3;
    DrawRule(GetWhole(inPiece), y, inLook.unit * fZoom, kSolidPattern, inColor);
}

void LineDrawing::DrawRule(const Span& inSpan, double inY, double inWidth, uint32_t inPattern, int32_t inColor) {
    const int32_t left = ToPixel(ScaleX(inSpan.left)), right = ToPixel(ScaleX(inSpan.right)), y = ToPixel(inY);
    if (right <= left) return;
    fPainter.SetLineColorDirect(uint32_t(inColor));
    fPainter.SetLineWidth(inWidth);
    fPainter.SetLinePattern(inPattern);
    fPainter.SetDrawingMode(inPattern == kSolidPattern ? kCoverMode : kSetBitsMode);
    // The end is one pixel short of the right edge, where the rule of the next piece begins.
    // Width, pattern and mode are put back afterwards, as the painter is shared with whatever is
    // drawn next.
    fPainter.DrawLine(left, y, right - 1, y);
    fPainter.SetLineWidth(1);
    fPainter.SetLinePattern(kSolidPattern);
    fPainter.SetDrawingMode(kCoverMode);
}

void LineDrawing::DrawInvisibles(const xVergoPiece& inPiece, const PieceLook& inLook) {
    const double y = fBaseline - inLook.size * fZoom / 2, unit = inLook.unit * fZoom;
    if (inPiece.kind == xVergoPiece::kSoftHyphen)
        return DrawSoftHyphenMark(fPainter, ToPixel(ScaleX(inPiece.x)), fTextTop, fTextBottom - fTextTop - 1, unit);
    if (inPiece.kind == xVergoPiece::kTab)
        return DrawTabMark(fPainter, ScaleX(inPiece.x + inPiece.width / 2), y, unit, inPiece.level & 1);
    const std::u16string_view text = inPiece.run.Text();
    // Each space is measured alone, so its mark stands in the middle whatever its width or
    // direction. The mark of a no-break space has a fixed size and is the larger one up to letters
    // of size 48.
    for (size_t i = 0; i < text.size(); i++)
        if (IsSpace(text[i]) || text[i] == kNoBreakSpace)
            for (const Span& span : GetSpans(inPiece, i, i + 1))
                DrawSpaceMark(fPainter, ScaleX((span.left + span.right) / 2), y,
                              text[i] == kNoBreakSpace ? 3 * fZoom : unit);
}

void LineDrawing::DrawReturn(const xVergoPiece& inPiece, const PieceLook& inLook) {
    const bool isSelected = IsSelected(inPiece.character);
    const bool endsPage = fLayout.GetLine().Has(kEndsWithPageBreak);
    // At first the free room behind the text, for a break mark. If no break is shown, it becomes a
    // strip as wide as the return mark, which shows that the paragraph's end is selected even when
    // the mark itself isn't drawn.
    VRect box = GetBox({fLayout.GetRight(), double(fSettings.GetTextWidth())});
    const bool showsBreak = (endsPage || fLayout.GetLine().Has(kEndsWithColumnBreak)) &&
                            (fShowsInvisibles || fSettings.params.viewMode == xVergoDocParams::kNormalView);
    if (!showsBreak) {
        if (!isSelected && !fShowsInvisibles) return;
        box.width = ToPixel(GetReturnMarkWidth(fPainter, inLook.size * fZoom));
        box.left = ToPixel(ScaleX(inPiece.x)) - (inPiece.level & 1 ? box.width : 0);
    } else if (inLook.properties.GetProperty(PROP_ALIGNMENT) == 2 || fLayout.IsMirrored())
        box = GetBox({0, fLayout.GetLeft()});

    if (isSelected) FillSelection(box);
    if (showsBreak)
        DrawBreakMark(fPainter, box, endsPage, fZoom);
    else if (fShowsInvisibles)
        DrawReturnMark(fPainter, box.left, fBaseline, inLook.size * fZoom);
}

void LineDrawing::DrawInlinePicture(const xVergoPiece& inPiece) {
    xVergoTextCursor cursor = fText.Walk(inPiece.picture, inPiece.end);
    const auto object = cursor.Next() ? xVergoPictureObject::Read(cursor.GetObject()) : std::nullopt;
    if (!object) return;
    const int32_t width = int32_t(inPiece.width);
    // The height follows the width the layout gave the piece: a picture of 200 by 100 in a piece
    // 150 wide becomes 75 high. A stored width of 0 is taken as 1, to avoid dividing by zero.
    const auto height = int32_t(std::lround(object->height * inPiece.width / std::max(object->width, 1)));
    const VRect box(ToPixel(ScaleX(inPiece.x)), ToPixel(fBaseline) - int32_t(height * fZoom), int32_t(width * fZoom),
                    int32_t(height * fZoom));
    if (!fSettings.params.picturesShown) {
        DrawPicturePlaceholder(fPainter, box);
    } else if (const std::shared_ptr<VPicture> picture = GetTextPicture(fText, *object)) {
        // The corner is in pixels already, but the size isn't zoomed yet: DrawPicture gets the
        // zoom and does that.
        picture->SetBounds(box.left, box.top, width, height);
        picture->SetDisplayMode(object->mode);
        fPainter.DrawPicture(*picture, fZoom);
        if (!fStyle.printing && !fStyle.selectionImage && !GetSelectedSpans(inPiece).empty()) TintPicture(box);
    }
    if (IsWholeSelection(inPiece)) fStyle.pictureSelected(box);
}

// A picture among selected text hides the colour behind it, so half of that goes over it.
void LineDrawing::TintPicture(const VRect& inBox) {
    constexpr int32_t blend = 10;
    // One pixel in the selection's colour is enough, since the copy stretches it over the box.
    VOffscreenPainter color(1, 1);
    color.SetFillColorDirect(GetSelectionColor());
    color.FillRect(0, 0, 1, 1);
    color.SetDrawFlags(128);
    color.CopyBitsToPainter({0, 0, 1, 1}, fPainter, inBox, blend);
}

// Where dropped text would go.
void LineDrawing::DrawInsertionMark() {
    const xVergoLinePlace& place = fLayout.GetPlace();
    const int32_t drop = fStyle.dropPosition, end = place.character + place.line.nbChars;
    // A place between two lines belongs to the later one, or both would draw the mark. Only the
    // last line of the text takes its own end.
    if (drop < place.character || drop > end || (drop == end && !place.line.Has(kLastOfText))) return;
    int32_t position = place.position + place.line.nbUnits;
    for (const xVergoPiece& piece : fLayout.GetPieces()) {
        const int32_t offset = drop - piece.character;
        // Turns a character into a position in the text; a piece that isn't plain text counts as
        // one character. With a piece at character 40 and position 52, a drop at 43 gives 55. If
        // no piece holds it, the end of the line stands.
        if (offset >= (piece.IsPlainText() ? int32_t(piece.run.Length()) : 1)) continue;
        position = piece.position + offset;
        break;
    }
    const xVergoLineLayout::Caret caret = fLayout.MeasureToOffset(position);
    const int32_t x = ToPixel(ScaleX(caret.x)), slant = caret.isItalic ? fHeight / 8 : 0;
    fPainter.SetLineColor(kLineColor);
    fPainter.SetLineWidth(2);
    fPainter.SetLinePattern(kDottedPattern);
    fPainter.DrawLine(x + slant, fTop, x - slant, fTop + fHeight - 1);
    fPainter.SetLineWidth(1);
    fPainter.SetLinePattern(kSolidPattern);
}

} // namespace

void xVergoLinePainter::DrawLine(xVergoEngine& inText, const xVergoLinePlace& inPlace, const xVergoPageNumbers& inPages,
                                 double inX, double inY) {
    const xVergoLineLayout layout(fSettings, inText, inPlace, inPages);
    LineDrawing(fPainter, fSettings, fStyle, inText, layout, inX, inY).Draw();
}
