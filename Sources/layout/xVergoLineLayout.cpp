/*
 * Builds a broken line up again as a row of pieces, then answers from them where the caret stands
 * and what lies at a distance from the left edge. The constructor does the work in a fixed order:
 * text into pieces, widths of tabs from the ruler, left edge and widened spaces, and last the
 * places, which need final widths. Pieces stay in the order of the text, so that with mixed
 * directions only x and level tell how they lie from left to right. The queries that follow change
 * nothing.
 */
#include "layout/xVergoLineLayout.h"

#include "text/xVergoEngine.h"
#include "text/xVergoObjects.h"
#include "text/xVergoRow.h"

#include "Platform/text/Unicode.h"

#include <unicode/ubidi.h>

#include <algorithm>
#include <cmath>
#include <numeric>

// The low four bits of the format choose the style of the number, and a flag chooses the count of
// pages instead of the number of one.
static std::u16string GetPageNumberText(uint32_t inFormat, const xVergoPageNumbers& inPages) {
    const int32_t number = inFormat & kPageCountFlag ? inPages.count : inPages.number;
    const std::u16string text = FormatNumber(number, int32_t(inFormat & 15));
    return text.empty() ? u"\u200B" : text; // an object always has a place
}

xVergoLineLayout::xVergoLineLayout(const xVergoLayoutSettings& inSettings, const xVergoEngine& inText,
                                   const xVergoLinePlace& inPlace, const xVergoPageNumbers& inPages)
    : fPlace(inPlace) {
    // The builder lives only as long as the constructor, so what pieces need later is copied or
    // moved out of it.
    xVergoLineText text(inSettings, [&](uint32_t format) { return GetPageNumberText(format, inPages); });
    const int32_t start = inPlace.position, rest = inText.GetDataSize() - start;
    // The first try passes just the units of the line. While the builder asks for more, the length
    // doubles, as 80, 160, 320, until the text ends. It has 64 bits so that doubling can't
    // overflow near the end of a huge text.
    int64_t length = inPlace.line.nbUnits;
    while (!text.BuildLine(inText.GetData(start, start + int32_t(std::min<int64_t>(length, rest))), inPlace.line) &&
           length < rest)
        length *= 2;
    // Pieces point into this vector, so it must not change once they are made. Moving the layout
    // keeps the pointers good, as the vector's memory moves along.
    fLooks.assign(text.GetRuns().begin(), text.GetRuns().end());

    xVergoTabRuler ruler(inSettings, inPlace.line.Has(kFirstOfParagraph), text.IsRightToLeft());
    MakePieces(text, ruler);
    SizeTabs(ruler);

    // An empty line has no piece to take its format from, so the last look stands in. The
    // paragraph's properties must be set before MoveToLineStart(), which reads indents, alignment
    // and mirroring from them.
    const xVergoLineText::Run& look = fPieces.empty() ? fLooks.back() : *fPieces.front().look;
    fParagraph = FitIndents(*look.format, inSettings.GetTextWidth());
    // The ruler has seen all that takes up width, so the difference is the room that alignment may
    // share out.
    MoveToLineStart(inSettings.GetTextWidth(), GetLine().availableWidth - ruler.GetX());
    PlacePieces();
}

// After indents and alignment. Justified lines have no room left, but for the last one.
void xVergoLineLayout::MoveToLineStart(int32_t inTextWidth, double inRoom) {
    fTextWidth = inTextWidth;
    const bool mirrored = IsMirrored();
    const int32_t indent = GetParagraph().GetTextLeft(GetLine().Has(kFirstOfParagraph), mirrored);
    // A mirrored line has its indent on the right. With a text width of 500, an indent of 20 and
    // 450 available, its room begins at 500 - 20 - 450 = 30.
    fRoomLeft = mirrored ? inTextWidth - indent - GetLine().availableWidth : indent;
    fLeft = fRoomLeft;
    switch (GetParagraph().GetProperty(PROP_ALIGNMENT)) {
    case 1: fLeft += inRoom / 2; break;
    case 2: fLeft += inRoom; break;
    // The last line isn't stretched: read from the right, it moves over by the whole room,
    // otherwise it stays at the left. A line without room is left as it is.
    case 3:
        if (GetLine().Has(kLastOfParagraph | kLastOfText))
            fLeft += IsRightToLeft() ? inRoom : 0;
        else if (inRoom > 0)
            Justify(inRoom);
    }
}

// The space that ends a line lies outside of it.
void xVergoLineLayout::PlacePieces() {
    std::span<xVergoPiece> pieces = fPieces;
    const bool hasEndSpace = !pieces.empty() && pieces.back().kind == xVergoPiece::kEndSpace;
    // Left out here, the end space can't push fRight outwards or be ordered among the visible
    // pieces. It gets its place at the end.
    if (hasEndSpace) pieces = pieces.first(pieces.size() - 1);

    // Columns count from the side at which lines begin. Where that is not the side on which the paragraph's reading
    // begins, tabs keep their stops, and the text is ordered between them.
    const bool mirrored = IsMirrored();
    double left = fLeft; // of a column
    fRight = fLeft;
    while (!pieces.empty()) {
        // A mirrored line finds no tab here, so that all of it, tabs included, is ordered in one
        // go. Otherwise each turn places the text up to a tab and then the tab itself.
        const auto tab = mirrored ? pieces.end() : std::ranges::find(pieces, xVergoPiece::kTab, &xVergoPiece::kind);
        const size_t count = size_t(tab - pieces.begin());
        fRight = PlaceInOrder(pieces.first(count), fRight);
        pieces = pieces.subspan(count);
        if (pieces.empty()) break;
        pieces.front().x = fRight;
        // Such a tab always reads from left to right, whatever level its text order gave it, since
        // its column lies to its right.
        pieces.front().level = 0;
        left = fRight += pieces.front().width;
        pieces = pieces.subspan(1);
    }
    // Text read from the right ends at the left of its column, so the space hangs out there: with
    // a column at 100 and a width of 4 it stands at 96.
    if (hasEndSpace) fPieces.back().x = fPieces.back().level & 1 ? left - fPieces.back().width : fRight;
}

// Sets x for the given pieces side by side from inX and returns where the last one ends. Their
// order in the vector stays that of the text.
double xVergoLineLayout::PlaceInOrder(std::span<xVergoPiece> ioPieces, double inX) const {
    std::vector<int32_t> order(ioPieces.size());
    std::iota(order.begin(), order.end(), 0);
    if (GetLine().order) {
        std::vector<UBiDiLevel> levels;
        for (const xVergoPiece& piece : ioPieces) levels.push_back(piece.level);
        // Gives for each place from the left the index of the piece that stands there: levels 0,
        // 1, 1, 0 become 0, 2, 1, 3.
        ubidi_reorderVisual(levels.data(), int32_t(levels.size()), order.data());
    }
    for (const int32_t index : order) {
        xVergoPiece& piece = ioPieces[size_t(index)];
        piece.x = inX;
        inX += piece.width;
    }
    return inX;
}

// The ruler is told of each atom, as when the line was broken.
void xVergoLineLayout::MakePieces(xVergoLineText& ioText, xVergoTabRuler& ioRuler) {
    const std::span<const xVergoAtom> atoms = ioText.GetAtoms();
    const std::span<const xVergoLineText::Object> objects = ioText.GetObjects();
    auto glyphs = ioText.GetGlyphs().begin();
    // Glyph runs and objects are sorted by their first atom, so one walk over the atoms takes them
    // up in step.
    auto object = objects.begin();
    // The object that the atoms stand in: the outermost one.
    xVergoLineText::Object whole{
        .firstAtom = 0, .position = 0, .end = GetLine().nbUnitsAfter, .tag = kExpressionObject};
    const xVergoLineText::Run* look = fLooks.data();
    int32_t character = fPlace.character;

    for (size_t first = 0, next; first < atoms.size(); first = next) {
        const xVergoAtom& atom = atoms[first];
        next = first + 1;
        while (look != &fLooks.back() && look[1].firstAtom <= first) look++;
        xVergoPiece piece;
        piece.character = character;
        piece.look = look;
        for (; object != objects.end() && object->firstAtom <= first; ++object) {
            // An object that begins before the end of the current one is nested in it and doesn't
            // replace it. With an object from 5 to 20, one at 8 is passed over, while one at 20
            // takes its place.
            if (object->position >= whole.end) whole = *object;
            piece.picture = fPlace.position + object->position;
        }

        switch (atom.kind) {
        case xVergoAtom::kTab:
            piece.kind = xVergoPiece::kTab;
            ioRuler.AddTab(*look->format);
            break;
        case xVergoAtom::kPicture:
            piece.kind = xVergoPiece::kPicture;
            piece.width = atom.width;
            ioRuler.AddChar(0, atom.width);
            break;
        case xVergoAtom::kSoftHyphen:
            piece.kind = xVergoPiece::kSoftHyphen;
            // A soft hyphen shows only as the last atom of a line that was broken at it. Elsewhere
            // it keeps a width of 0, and the ruler isn't told of it.
            if (next < atoms.size() || !GetLine().Has(kBrokenAtSoftHyphen)) break;
            piece.run.Shape(u"-", look->font.GetFont());
            piece.width = atom.width;
            ioRuler.AddChar(atom.character, atom.width);
            break;
        case xVergoAtom::kReturn: piece.kind = xVergoPiece::kReturn; break;
        default:
            if (glyphs == ioText.GetGlyphs().end() || glyphs->firstAtom != first) break; // an object shows nothing
            piece.run = std::move(glyphs++->run);
            piece.width = piece.run.Width();
            // A run takes one atom for each unit of its text, so the next piece begins behind all
            // of these.
            next = first + piece.run.Length();
            // The ruler isn't told of the end space, so it takes nothing from the room for
            // alignment.
            if (next == atoms.size() && GetLine().Has(kBrokenAfterSpace))
                piece.kind = xVergoPiece::kEndSpace;
            else
                for (const xVergoAtom& letter : atoms.subspan(first, next - first))
                    ioRuler.AddChar(letter.character, letter.width);
        }

        // Behind the end of the last outermost object, atoms are ordinary text again, although
        // whole still holds that object.
        const bool inObject = atom.end <= whole.end;
        piece.isObject = inObject && (IsComputedTag(whole.tag) || whole.tag == kPictureObject);
        if (GetLine().order) {
            const xVergoTextOrder::Run& order = GetLine().order->GetRun(atom.end - 1);
            piece.level = order.level, piece.around = order.around;
        }
        // All pieces of an object get the same position and end, those of the object.
        // MeasureLine() relies on this to find the pieces that belong together.
        piece.position = fPlace.position + (inObject ? whole.position : atom.end - 1);
        piece.end = fPlace.position + (inObject ? whole.end : atoms[next - 1].end);
        // Added after the piece has taken its own number, so that piece.character is that of its
        // first atom.
        for (const xVergoAtom& letter : atoms.subspan(first, next - first)) character += letter.counts;
        fPieces.push_back(std::move(piece));
    }
}

void xVergoLineLayout::SizeTabs(const xVergoTabRuler& inRuler) {
    // The ruler got one AddTab() for each tab piece, in the same order, so both lists are walked
    // together.
    auto tab = inRuler.GetTabs().begin();
    for (xVergoPiece& piece : fPieces) {
        if (piece.kind != xVergoPiece::kTab) continue;
        piece.tab = tab->stop;
        piece.width = tab++->width;
        const char16_t leader = piece.tab.leader;
        if (!leader || piece.tab.kind == xVergoTab::kBar) continue;
        const platform::Font& font = piece.look->font.GetFont();
        const double width = platform::MeasureText({&leader, 1}, font);
        // As many whole leaders as fit: a tab of 50 with leaders 4 wide gets 12 of them, and 2
        // stay empty. A leader without width is skipped, as it can't be divided by.
        if (width > 0) piece.run.Shape(std::u16string(size_t(piece.width / width), leader), font);
    }
}

// Shares out what is left of the line among the spaces behind its last tab.
void xVergoLineLayout::Justify(double inRoom) {
    // Searching from the back, base() gives the piece behind the last tab, or the first piece when
    // there is none. What stands before a tab isn't widened, as that would move it off its stop.
    const auto tab = std::ranges::find(fPieces.rbegin(), fPieces.rend(), xVergoPiece::kTab, &xVergoPiece::kind);
    const std::span<xVergoPiece> pieces(tab.base(), fPieces.end());
    std::vector<std::vector<uint32_t>> spaces(pieces.size());
    // Spaces are counted over all pieces before any is widened, since the share depends on the
    // total: a room of 30 over 6 spaces adds 5 to each. Without spaces the second loop skips every
    // piece, and nothing is divided by 0.
    size_t count = 0;
    for (size_t i = 0; i < pieces.size(); i++) {
        if (pieces[i].kind != xVergoPiece::kText) continue;
        const std::u16string_view text = pieces[i].run.Text();
        for (uint32_t at = 0; at < text.size(); at++)
            if (IsSpace(text[at]) && text[at] != u'\u200B') spaces[i].push_back(at);
        count += spaces[i].size();
    }
    for (size_t i = 0; i < pieces.size(); i++) {
        if (spaces[i].empty()) continue;
        pieces[i].run.Widen(spaces[i], inRoom / double(count));
        pieces[i].width = pieces[i].run.Width();
    }
}

// Between two directions the caret stands where text in that of the cell, or of the paragraph, would go on. Columns are
// read one by one.
std::vector<double> xVergoLineLayout::GetEdges() const {
    std::vector<double> edges;
    edges.reserve(fPieces.size() + 1);
    // Each turn handles one column and adds an edge for each of its pieces and one behind them,
    // which is also the edge before the tab. That makes one edge more than there are pieces, even
    // for an empty line.
    for (auto piece = fPieces.begin();; ++piece) {
        const auto end = std::ranges::find(piece, fPieces.end(), xVergoPiece::kTab, &xVergoPiece::kind);
        const auto [left, right] =
            std::minmax({piece == fPieces.begin() ? (IsMirrored() ? fRight : fLeft) : piece[-1].GetEnd(),
                         end == fPieces.end() ? (IsMirrored() ? fLeft : fRight) : end->GetStart()});
        const uint8_t around = piece == end ? 0 : piece->around;

        uint8_t level = around; // of what stands before it
        double x = around & 1 ? right : left;
        for (; piece != end; ++piece) {
            // Where the direction changes, the caret keeps to the text of the lower level. Take
            // levels 0, 1, 0 at 0 to 10, 10 to 30 and 30 to 40: the edges are 0, 10, 30 and 40.
            edges.push_back(piece->level < level ? piece->GetStart() : x);
            level = piece->level;
            x = piece->GetEnd();
        }
        // When the column ends in text of another level, the caret goes to the side where the
        // surrounding direction ends.
        edges.push_back(level == around ? x : around & 1 ? left : right);
        if (piece == fPieces.end()) return edges;
    }
}

double xVergoLineLayout::GetCaretX(int32_t inPosition) const {
    const auto piece = std::ranges::find_if(
        fPieces, [&](const xVergoPiece& other) { return inPosition <= other.position || inPosition < other.end; });
    // A place at the front of a piece, or behind them all, has its edge in GetEdges(). Only places
    // inside plain text are measured in the run; inside anything else the caret stands at its
    // start.
    if (piece == fPieces.end() || inPosition <= piece->position) return GetEdges()[size_t(piece - fPieces.begin())];
    return piece->IsPlainText() ? piece->x + piece->run.CaretAt(size_t(inPosition - piece->position))
                                : piece->GetStart();
}

// In front of the first letter the caret is as tall as that is.
xVergoLineLayout::Caret xVergoLineLayout::MeasureToOffset(int32_t inPosition) const {
    const double x = GetCaretX(inPosition);
    // Takes the last look that begins no later than the place. Looks that begin at the first atom
    // are never behind it, so at the start of a line the one that the first letter has is used.
    const auto behind = std::ranges::find_if(fLooks.begin() + 1, fLooks.end(), [&](const xVergoLineText::Run& look) {
        return look.firstAtom > 0 && fPlace.position + look.position > inPosition;
    });
    const xVergoLineText::Run& look = behind[-1];
    // Puts the caret on the line's baseline: below a border of 2, with an ascent of 20 and a
    // font's of 12, it begins at 10.
    const int32_t top =
        GetBorderExtents(GetParagraph(), GetLine().flags).top + GetLine().ascent - look.font.GetAscent();
    const auto before = std::ranges::find_if(
        fPieces, [&](const xVergoPiece& piece) { return piece.position < inPosition && inPosition <= piece.end; });
    return {x, top, look.font.GetAscentDescent(), look.font.IsItalic(), before != fPieces.end() && before->level & 1};
}

static bool IsLinkHighlight(const xVergoProperties& inProperties) {
    const int32_t highlight = inProperties.GetProperty(PROP_HIGHLIGHT);
    return highlight == 1 || highlight == 2 || highlight == 4;
}

// Behind the last letter of a line that goes on begins the next line: the caret stays before that letter.
int32_t xVergoLineLayout::StayOnLine(const xVergoPiece& inPiece, int32_t inOffset) const {
    // Only the last piece can reach the next line. At the end of a paragraph or of the text there
    // is no such line, and the offset stays.
    const bool isNextLine = &inPiece == &fPieces.back() && inOffset == int32_t(inPiece.run.Length()) &&
                            !GetLine().Has(kLastOfParagraph | kLastOfText);
    return isNextLine ? int32_t(platform::NextCaretPlace(inPiece.run.Text(), size_t(inOffset), true)) : inOffset;
}

// Where columns follow each other from the left, but are read from the right, the text on its left begins beside a tab,
// and that on its right ends there.
xVergoLineLayout::Spot xVergoLineLayout::FindSpotBesideTab(const xVergoPiece& inTab, double inX) const {
    const bool isOnLeft = inX < inTab.x + inTab.width / 2;
    const xVergoPiece* text = &inTab;
    const auto ends = [](const xVergoPiece& piece) {
        return piece.kind == xVergoPiece::kTab || piece.kind == xVergoPiece::kReturn;
    };
    // Walks to the far end of the neighbouring column in text order, up to a tab or return. If no
    // plain text is there, the tab itself is the answer.
    if (isOnLeft)
        while (text > &fPieces.front() && !ends(text[-1])) text--;
    else
        while (text < &fPieces.back() && !ends(text[1])) text++;
    if (!text->IsPlainText()) return {&inTab, 0};
    return {text, isOnLeft ? 0 : int32_t(text->run.Length())};
}

// The piece under a place, or the nearest, and for plain text the nearest place of the caret.
xVergoLineLayout::Spot xVergoLineLayout::FindSpot(double inX) const {
    const xVergoPiece* found = fPieces.data();
    double nearest = INFINITY;
    for (const xVergoPiece& piece : fPieces) {
        // Is 0 inside a piece, otherwise the gap to its nearer side. There must be at least one
        // piece, which MeasureLine() checks.
        const double distance = std::max({piece.x - inX, inX - piece.x - piece.width, 0.0});
        // Between two pieces, and behind the last, the later one counts.
        if (distance > nearest || (distance == nearest && inX < piece.x)) continue;
        nearest = distance;
        found = &piece;
    }
    if (found->kind == xVergoPiece::kTab && IsRightToLeft() && !IsMirrored() &&
        !xVergoRow::CountTabs(found->look->format->tabs))
        return FindSpotBesideTab(*found, inX);
    if (!found->IsPlainText()) return {found, 0};
    Spot spot{found, int32_t(found->run.OffsetAt(inX - found->x))};
    // Inside a run, or in a line of one direction, the offset is final. At the edge of a run in a
    // mixed line it is not, as the caret may be drawn away from the letter.
    if (!GetLine().order || (spot.offset > 0 && spot.offset < int32_t(found->run.Length()))) return spot;

    // At the edges of a direction the caret may stand elsewhere, and that of another place here.
    nearest = INFINITY;
    const std::vector<double> edges = GetEdges();
    for (size_t i = 0; i < fPieces.size(); i++)
        for (const size_t behind : {0, 1}) {
            // Compares the edges before and behind each plain piece, so that the place found is
            // one whose caret is drawn near inX. On a tie the earlier place stays.
            const double distance = std::abs(edges[i + behind] - inX);
            if (!fPieces[i].IsPlainText() || distance >= nearest) continue;
            nearest = distance;
            spot = {&fPieces[i], behind ? int32_t(fPieces[i].run.Length()) : 0};
        }
    return spot;
}

xVergoLineLayout::Hit xVergoLineLayout::MeasureLine(double inX) const {
    constexpr double tolerance = 5;
    Hit hit{.position = fPlace.position,
            .character = fPlace.character,
            .lineStart = fPlace.character,
            .lineEnd = fPlace.character + GetLine().nbChars,
            .column = IsMirrored() ? fTextWidth - inX : inX};
    const bool goesOnAtLeft = IsRightToLeft() || fRight <= fLeft; // or has yet to begin there
    hit.beforeText = GetLine().nbUnitsAfter == 0 && inX < (goesOnAtLeft ? fRoomLeft : fLeft) - tolerance;
    const xVergoProperties* before = &fLooks.front().format->properties; // what holds in front of the place
    if (!fPieces.empty()) {
        const Spot spot = FindSpot(inX);
        const xVergoPiece* piece = spot.piece;
        const int32_t offset = piece->IsPlainText() ? StayOnLine(*piece, spot.offset) : spot.offset;
        // An object's pieces are one.
        const auto isSame = [&](const xVergoPiece& other) { return other.position == piece->position; };
        // For plain text the group is that piece alone, for an object all of its pieces on this
        // line.
        const auto group = std::ranges::find_if(fPieces, isSame);
        const auto next = std::find_if_not(group, fPieces.end(), isSame);
        bool isAfter = offset > 0;
        hit.isOnText = (piece->IsPlainText() || piece->isObject) && inX >= piece->x && inX < piece->x + piece->width;
        hit.position = piece->position + offset;
        hit.character = piece->character + offset;
        // Tabs, pictures and objects have no places inside, so the nearer side decides, measured
        // in reading direction. A return is left out: its place stays in front of it.
        if (!piece->IsPlainText() && piece->kind != xVergoPiece::kReturn) {
            const auto [first, last] = std::minmax({group->GetStart(), next[-1].GetEnd()});
            const double toLeft = inX - first, toRight = last - inX;
            const double fromStart = piece->level & 1 ? toRight : toLeft, toEnd = piece->level & 1 ? toLeft : toRight;
            // An object that goes on in the next line can't be left behind here, as its end lies
            // outside this line.
            isAfter = toEnd < fromStart && piece->end <= fPlace.position + GetLine().nbUnits; // it ends on this line
            if (isAfter) hit.position = piece->end, hit.character++;
            // Close to an edge only the caret is meant. In an object 100 wide, read from the left,
            // a distance of 40 hits it from its start, while 3 only gives the place before it.
            hit.onObjectBefore = piece->isObject && isAfter && toEnd > tolerance;
            hit.onObjectAfter = piece->isObject && !isAfter && fromStart > tolerance;
            hit.isPicture = std::any_of(group, next, [&](const xVergoPiece& part) {
                return part.kind == xVergoPiece::kPicture && inX >= part.x && inX < part.x + part.width;
            });
        }
        hit.isBehind = isAfter;
        if (piece->kind == xVergoPiece::kTab) {
            const auto isTurned = [&](const xVergoPiece& last, int32_t step) {
                // Passes over neighbouring tabs, as empty cells have no text to tell their
                // direction, and stops at the end of the line at the latest.
                const xVergoPiece* text = piece;
                while (text != &last && text->kind == xVergoPiece::kTab) text += step;
                return ((text->around ^ piece->level) & 1) != 0;
            };
            hit.isTurnedBefore = isTurned(fPieces.front(), -1);
            hit.isTurnedBehind = isTurned(fPieces.back(), 1);
        }
        hit.isLink = (hit.onObjectBefore || hit.onObjectAfter) && IsLinkHighlight(piece->look->format->properties);
        // Formatting comes from what stands before the place: the object or text itself when the
        // place is behind it, else the piece before the group. At the start of the line the first
        // look stays.
        if (isAfter)
            before = &next[-1].look->format->properties;
        else if (group != fPieces.begin())
            before = &group[-1].look->format->properties;
    }
    hit.isLink = hit.isLink || IsLinkHighlight(*before);
    hit.isItalic = before->GetProperty(PROP_ITALIC);
    return hit;
}
