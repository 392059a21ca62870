#include "layout/xVergoLineLayout.h"

#include "text/xVergoEngine.h"
#include "text/xVergoObjects.h"

#include <algorithm>

static std::u16string GetPageNumberText(uint32_t inFormat, const xVergoPageNumbers& inPages) {
    const int32_t number = inFormat & kPageCountFlag ? inPages.count : inPages.number;
    const std::u16string text = FormatNumber(number, int32_t(inFormat & 15));
    return text.empty() ? u"\u200B" : text; // an object always has a place
}

xVergoLineLayout::xVergoLineLayout(const xVergoLayoutSettings& inSettings, const xVergoEngine& inText,
                                   const xVergoLinePlace& inPlace, const xVergoPageNumbers& inPages)
    : fPlace(inPlace) {
    xVergoLineText text(inSettings.fonts, [&](uint32_t format) { return GetPageNumberText(format, inPages); });
    const int32_t start = inPlace.position, rest = inText.GetDataSize() - start;
    int64_t length = inPlace.line.nbUnits;
    while (!text.BuildLine(inText.GetData(start, start + int32_t(std::min<int64_t>(length, rest))), inPlace.line) &&
           length < rest)
        length *= 2;
    fLooks.assign(text.GetRuns().begin(), text.GetRuns().end());

    xVergoTabRuler ruler(inSettings, inPlace.line.Has(kFirstOfParagraph));
    MakePieces(text, ruler);
    SizeTabs(ruler);

    const xVergoProperties& paragraph = GetParagraph();
    const double room = GetLine().availableWidth - ruler.GetX();
    fLeft = paragraph.GetTextLeft(GetLine().Has(kFirstOfParagraph));
    switch (paragraph.GetProperty(PROP_ALIGNMENT)) {
    case 1: fLeft += room / 2; break;
    case 2: fLeft += room; break;
    case 3:
        if (room > 0 && !GetLine().Has(kLastOfParagraph | kLastOfText)) Justify(room);
    }
    fRight = fLeft;
    double x = fLeft;
    for (xVergoPiece& piece : fPieces) {
        piece.x = x;
        x += piece.width;
        if (piece.kind != xVergoPiece::kEndSpace) fRight = x;
    }
}

// The ruler is told of each atom, as when the line was broken.
void xVergoLineLayout::MakePieces(xVergoLineText& ioText, xVergoTabRuler& ioRuler) {
    const std::span<const xVergoAtom> atoms = ioText.GetAtoms();
    const std::span<const xVergoLineText::Object> objects = ioText.GetObjects();
    auto glyphs = ioText.GetGlyphs().begin();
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
            ioRuler.Add(0, atom.width);
            break;
        case xVergoAtom::kSoftHyphen:
            piece.kind = xVergoPiece::kSoftHyphen;
            if (next < atoms.size() || !GetLine().Has(kBrokenAtSoftHyphen)) break;
            piece.run.Shape(u"-", look->font.GetFont());
            piece.width = atom.width;
            ioRuler.Add(atom.character, atom.width);
            break;
        case xVergoAtom::kReturn: piece.kind = xVergoPiece::kReturn; break;
        default:
            if (glyphs == ioText.GetGlyphs().end() || glyphs->firstAtom != first) break; // an object shows nothing
            piece.run = std::move(glyphs++->run);
            piece.width = piece.run.Width();
            next = first + piece.run.Length();
            if (next == atoms.size() && GetLine().Has(kBrokenAfterSpace))
                piece.kind = xVergoPiece::kEndSpace;
            else
                for (const xVergoAtom& letter : atoms.subspan(first, next - first))
                    ioRuler.Add(letter.character, letter.width);
        }

        const bool inObject = atom.end <= whole.end;
        piece.isObject = inObject && (IsComputedTag(whole.tag) || whole.tag == kPictureObject);
        piece.position = fPlace.position + (inObject ? whole.position : atom.end - 1);
        piece.end = fPlace.position + (inObject ? whole.end : atoms[next - 1].end);
        for (const xVergoAtom& letter : atoms.subspan(first, next - first)) character += letter.counts;
        fPieces.push_back(std::move(piece));
    }
}

void xVergoLineLayout::SizeTabs(const xVergoTabRuler& inRuler) {
    auto tab = inRuler.GetTabs().begin();
    for (xVergoPiece& piece : fPieces) {
        if (piece.kind != xVergoPiece::kTab) continue;
        piece.tab = tab->stop;
        piece.width = tab++->width;
        const char16_t leader = piece.tab.leader;
        if (!leader || piece.tab.kind == xVergoTab::kBar) continue;
        const platform::Font& font = piece.look->font.GetFont();
        const double width = platform::MeasureText({&leader, 1}, font);
        if (width > 0) piece.run.Shape(std::u16string(size_t(piece.width / width), leader), font);
    }
}

// Shares out what is left of the line among the spaces behind its last tab.
void xVergoLineLayout::Justify(double inRoom) {
    const auto tab = std::ranges::find(fPieces.rbegin(), fPieces.rend(), xVergoPiece::kTab, &xVergoPiece::kind);
    const std::span<xVergoPiece> pieces(tab.base(), fPieces.end());
    std::vector<std::vector<uint32_t>> spaces(pieces.size());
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

xVergoLineLayout::Caret xVergoLineLayout::MeasureToOffset(int32_t inPosition) const {
    double x = fLeft;
    for (const xVergoPiece& piece : fPieces) {
        if (inPosition <= piece.position && &piece != fPieces.data()) break; // it stays with what stands before it
        if (piece.IsPlainText())
            x = piece.x + piece.run.CaretAt(size_t(std::max(inPosition - piece.position, 0)));
        else
            x = inPosition < piece.end ? piece.x : piece.x + piece.width;
        if (inPosition < piece.end) break;
    }

    const auto behind = std::ranges::find_if(fLooks.begin() + 1, fLooks.end(), [&](const xVergoLineText::Run& look) {
        return fPlace.position + look.position > inPosition;
    });
    const xVergoLineText::Run& look = behind[-1];
    const int32_t top = GetBorderSpace(GetParagraph(), GetLine().flags).top + GetLine().ascent - look.font.GetAscent();
    return {x, top, look.font.GetHeight(), look.format->properties.GetProperty(PROP_ITALIC) != 0};
}

static bool IsLink(const xVergoProperties& inProperties) {
    const int32_t highlight = inProperties.GetProperty(PROP_HIGHLIGHT);
    return highlight == 1 || highlight == 2 || highlight == 4;
}

xVergoLineLayout::Hit xVergoLineLayout::MeasureLine(double inX) const {
    constexpr double tolerance = 5;
    const xVergoProperties* before = &fLooks.front().format->properties; // what holds left of the place
    Hit hit;
    hit.position = fPlace.position;
    hit.character = fPlace.character;
    hit.beforeText = GetLine().nbUnitsAfter == 0 && inX < fLeft - tolerance;
    if (hit.beforeText && !fPieces.empty()) hit.position = fPieces.front().position;

    for (size_t i = 0, next; i < fPieces.size() && !hit.beforeText; i = next) {
        const xVergoPiece& piece = fPieces[i];
        if (piece.kind == xVergoPiece::kReturn) {
            hit.position = piece.position;
            break;
        }
        next = i + 1;
        while (next < fPieces.size() && fPieces[next].position == piece.position) next++;
        const xVergoPiece& last = fPieces[next - 1];
        const double right = last.x + last.width;
        const bool goesOn = piece.end > fPlace.position + GetLine().nbUnits; // on the next line
        if (inX >= right && !goesOn) {
            hit.position = piece.end;
            hit.character = next < fPieces.size() ? fPieces[next].character : fPlace.character + GetLine().nbChars;
            before = &last.look->format->properties;
            hit.isLink |= IsLink(*before);
            continue;
        }
        if (piece.IsPlainText()) {
            const auto offset = int32_t(piece.run.OffsetAt(inX - piece.x));
            hit.position = piece.position + offset;
            hit.character = piece.character + offset;
            if (offset) before = &piece.look->format->properties;
        } else {
            const bool isAfter = !goesOn && right - inX < inX - piece.x;
            hit.position = isAfter ? piece.end : piece.position;
            hit.character = piece.character + isAfter;
            hit.onObjectBefore = piece.isObject && isAfter && right - inX > tolerance;
            hit.onObjectAfter = piece.isObject && !isAfter && inX - piece.x > tolerance;
            hit.isPicture = std::any_of(&piece, &last + 1, [&](const xVergoPiece& part) {
                return part.kind == xVergoPiece::kPicture && inX >= part.x && inX < part.x + part.width;
            });
            if (isAfter) before = &last.look->format->properties;
        }
        hit.isLink = IsLink(*before);
        break;
    }
    hit.isItalic = before->GetProperty(PROP_ITALIC);
    return hit;
}
