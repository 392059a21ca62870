/*
 * Turns the text of a line into atoms, each with its width, the place where it ends and whether it
 * counts as a character, and into runs that say which format holds from which atom on. Build walks
 * through text, properties and objects; text is gathered in fJoined and shaped in one go, and
 * FlushRun then writes the widths back into the atoms. For that, the atoms of gathered text must
 * be the last ones, so whatever isn't text flushes first. The tab ruler works apart from this: it
 * gives each tab its width and takes some back as text arrives behind it.
 */
#include "layout/xVergoLineText.h"

#include "system/VIntlMgr.h"
#include "system/VSystem.h"
#include "text/xVergoRow.h"

#include <unicode/uchar.h>

#include <algorithm>
#include <cmath>

static xVergoAtom::Kind GetKind(char16_t inChar) {
    // A short way for ASCII letters and digits, which need none of the tests below. The kind
    // kHyphen isn't for hyphens alone: characters of scripts written without spaces share it.
    if (inChar > '-' && inChar < kSoftHyphen) return xVergoAtom::kPlain;
    if (IsSpace(inChar)) return xVergoAtom::kSpace;
    if (IsInWordWithoutSpaces(inChar)) return xVergoAtom::kHyphen;
    return IsBreakCharacter(inChar) ? xVergoAtom::kHyphen : xVergoAtom::kPlain;
}

// No combining mark lies below U+0300, so most Latin text is spared the lookup.
static bool IsMark(char16_t inChar) { return inChar >= 0x300 && U_GET_GC_MASK(inChar) & U_GC_M_MASK; }

std::u16string xVergoLineText::GetWidestPageNumber(uint32_t inFormat) {
    // Only the low four bits choose the kind of number. 3888 is the longest Roman numeral below
    // 4000.
    switch (inFormat & 15) {
    case 1: return u"mmmm";
    case 2: return u"MMMM";
    case 3: return u"mmmdccclxxxviii";
    case 4: return u"MMMDCCCLXXXVIII";
    default: return u"0000";
    }
}

bool xVergoLineText::Build(std::u16string_view inText, const std::shared_ptr<const xVergoFormat>& inFormat,
                           int32_t inLength, int32_t inUnitsAfter) {
    fAtoms.clear();
    fAtoms.reserve(size_t(inLength));
    fObjects.clear();
    fGlyphs.clear();
    fOpenFormat.reset();
    // The line may begin inside an object that started earlier; its remaining units come first,
    // and 0 means there is none.
    fObjectEnd = inUnitsAfter;
    fObjectAtom = 0;
    fObjectTag = 0;
    if (fRuns.empty() || fRuns.back().format != inFormat)
        fRuns.assign(1, {0, 0, inFormat, xVergoFont(inFormat->properties, fSettings.fonts)});
    else
        fRuns.erase(fRuns.begin(), fRuns.end() - 1); // most paragraphs begin as the last one ended
    fRuns.front().firstAtom = 0;
    fRuns.front().position = 0;

    xVergoTextCursor cursor(inText, xVergoTextCursor::kShownText, 0, inUnitsAfter);
    while (cursor.GetEnd() < inLength && cursor.Next()) {
        // This must come before the new item is added, as CloseObject takes all atoms from
        // fObjectAtom on for the object's own.
        if (fObjectEnd && !cursor.IsInObject()) CloseObject();
        if (cursor.IsText())
            AppendText(cursor.GetText().substr(0, size_t(inLength - cursor.GetPosition())), cursor.GetPosition());
        else if (cursor.IsProperty())
            ApplyProperty(cursor.GetTag(), cursor.GetValue(), cursor.GetEnd());
        else
            AppendObject(cursor);
    }
    ShapeEnd();
    if (fObjectEnd && fObjectEnd <= inLength)
        CloseObject();
    else if (fObjectEnd) // it ends on a later line, and counts there
        for (size_t i = fObjectAtom; i < fAtoms.size(); i++) fAtoms[i].counts = false;
    return !cursor.IsDamaged();
}

void xVergoLineText::ApplyProperty(int32_t inID, int32_t inValue, int32_t inEnd) {
    // Properties that follow each other with no atom between them share one run and one format.
    // After an atom the format is copied first, since earlier runs still point to the old one.
    if (!fOpenFormat || fRuns.back().firstAtom != fAtoms.size()) {
        fOpenFormat = std::make_shared<xVergoFormat>(*fRuns.back().format);
        fRuns.push_back({fAtoms.size(), inEnd, fOpenFormat, fRuns.back().font});
    }
    fOpenFormat->Apply(inID, inValue);
    fRuns.back().position = inEnd;
    if (IsCharacterProperty(inID)) fRuns.back().font = xVergoFont(fOpenFormat->properties, fSettings.fonts);
}

void xVergoLineText::AppendObject(const xVergoTextCursor& inCursor) {
    const xVergoObject& object = inCursor.GetObject();
    const int32_t end = inCursor.GetEnd();
    const bool counts = !inCursor.IsInObject();
    fObjects.push_back({fAtoms.size(), inCursor.GetPosition(), end + int32_t(object.shown.size()), object.tag});
    if (object.tag == kTabObject) {
        AppendAtom({end, 0, '\t', xVergoAtom::kTab, counts});
    } else if (const auto picture = xVergoPictureObject::Read(object)) {
        const double scale = GetPictureScale(*picture, *fRuns.back().format, fSettings);
        fObjects.back().pictureHeight = int32_t(std::lround(picture->height * scale));
        AppendAtom({end, float(std::max(picture->width, 0) * scale), 0, xVergoAtom::kPicture, counts});
    } else if (object.tag == kSoftHyphenObject) {
        AppendAtom({end, float(fRuns.back().font.MeasureChar('-')), kSoftHyphen, xVergoAtom::kSoftHyphen, counts});
    } else if (const auto page = object.tag == kPageNumberObject ? xVergoComputedObject::Read(object) : std::nullopt;
               page && !page->showsLabel) {
        uint32_t format = 0;
        // The bytes are read with the highest first: 0, 0, 0, 3 gives 3.
        for (const uint8_t byte : page->reference) format = format << 8 | byte;
        const size_t first = fAtoms.size();
        // The digits aren't in the text, so their direction can't be looked up by place; they all
        // take the level of the object itself. Afterwards they get one common end, and only the
        // last counts: page 12 makes two atoms but one character.
        if (fOrder) fLevel = fOrder->GetRun(end - 1).level;
        AppendText(fPageNumber(format), end);
        fLevel.reset();
        for (size_t i = first; i < fAtoms.size(); i++) {
            fAtoms[i].end = end;
            fAtoms[i].kind = xVergoAtom::kPageNumber;
            fAtoms[i].counts = counts && i + 1 == fAtoms.size();
        }
    } else if (counts) {
        fObjectEnd = end + int32_t(object.shown.size());
        fObjectAtom = fAtoms.size();
        fObjectTag = object.tag;
    }
}

// An object counts as one character, with its last atom, which takes in all that follows in the object.
void xVergoLineText::CloseObject() {
    for (size_t i = fObjectAtom; i < fAtoms.size(); i++) fAtoms[i].counts = false;
    // An object that shows nothing still needs an atom to be counted with. Otherwise the last atom
    // may belong to text not shaped yet, which does no harm, as FlushRun sets only widths.
    if (fAtoms.size() == fObjectAtom) AppendAtom({0, 0, 0, xVergoAtom::kPlain, true});
    fAtoms.back().end = fObjectEnd;
    fAtoms.back().counts = true;
    if (IsBreakTag(fObjectTag)) fAtoms.back().character = fObjectTag;
    fObjectEnd = 0;
    fOpenFormat.reset(); // a line may begin here, with what is in force here
}

void xVergoLineText::AppendText(std::u16string_view inText, int32_t inPosition) {
    for (size_t begin = 0; begin < inText.size();) {
        const size_t end = std::min(inText.find(kReturn, begin), inText.size());
        const std::u16string_view part = inText.substr(begin, end - begin);
        const int32_t position = inPosition + int32_t(begin);
        const xVergoFont& font = fRuns.back().font;
        const int32_t capitals = fRuns.back().format->properties.GetProperty(PROP_CAPS);
        if (capitals == 0) {
            AppendPieces(part, position, font.GetFont());
        } else {
            fCapitals = part;
            oldpack::gIntl->ToUpperCase(fCapitals.data(), int32_t(fCapitals.size()));
            // Small letters are small capitals; spaces and marks go with what stands before them.
            for (size_t from = 0, to = 0; from < part.size(); from = to) {
                // Small means that the capital differs from the letter. "Abc de" gives "A" in the
                // full font and "BC DE" in the small one, the space going along.
                const bool small = capitals == 2 && part[from] != fCapitals[from];
                while (to < part.size() &&
                       (capitals != 2 || IsSpace(part[to]) || IsMark(part[to]) || (part[to] != fCapitals[to]) == small))
                    to++;
                if (to == from) to++;
                AppendPieces(std::u16string_view(fCapitals).substr(from, to - from), position + int32_t(from),
                             font.GetFont(small));
            }
        }
        if (end < inText.size()) AppendAtom({inPosition + int32_t(end) + 1, 0, kReturn, xVergoAtom::kReturn, true});
        begin = end + 1;
    }
}

void xVergoLineText::AppendPieces(std::u16string_view inText, int32_t inPosition, const platform::Font& inFont) {
    while (!inText.empty()) {
        size_t length = inText.size();
        uint8_t level = fLevel.value_or(0);
        if (fOrder && !fLevel) {
            const xVergoTextOrder::Run& order = fOrder->GetRun(inPosition);
            // A piece ends where the direction changes, but takes at least one unit, so that the
            // loop always moves on.
            length = std::min(length, size_t(std::max(order.end - inPosition, 1)));
            level = order.level;
        }
        AppendPiece(inText.substr(0, length), inPosition, inFont, level);
        inText.remove_prefix(length);
        inPosition += int32_t(length);
    }
}

// Whether no glyph can stand for characters on both sides.
static bool IsWordEdge(char16_t inBefore, char16_t inAfter) {
    if (IsSpace(inBefore) || IsSpace(inAfter)) return true;
    return (u_isalnum(inBefore) && u_ispunct(inAfter)) || (u_ispunct(inBefore) && u_isalnum(inAfter));
}

void xVergoLineText::AppendPiece(std::u16string_view inText, int32_t inPosition, const platform::Font& inFont,
                                 uint8_t inLevel) {
    // Joined pieces are shaped together and cut apart again in KeepGlyphs, so a ligature must not
    // reach over the seam. Fonts are compared by address, not by their looks.
    const bool joins = !fJoined.empty() && fJoinedFont == &inFont && fJoinedLevel == inLevel &&
                       IsWordEdge(fJoined.back(), inText.front());
    // Arabic letters join whatever their looks.
    if (!joins) FlushRun(inLevel & 1 && fJoinedLevel == inLevel ? inText : std::u16string_view());
    fJoinedFont = &inFont;
    fJoinedLevel = inLevel;
    fPieceStarts.push_back(fJoined.size());
    fJoined += inText;
    const size_t first = fAtoms.size();
    fAtoms.resize(first + inText.size());
    for (size_t i = 0; i < inText.size(); i++)
        fAtoms[first + i] = {inPosition + int32_t(i) + 1, 0, inText[i], GetKind(inText[i]), true};
}

void xVergoLineText::AppendAtom(const xVergoAtom& inAtom) {
    // Gathered text has to be shaped while its atoms are still at the end, where FlushRun looks
    // for them.
    FlushRun();
    fAtoms.push_back(inAtom);
}

void xVergoLineText::FlushRun(std::u16string_view inBehind) {
    if (fJoined.empty()) return;
    fRun.Shape(fJoined, *fJoinedFont, fJoinedLevel, {fBefore, inBehind});
    xVergoAtom* const atoms = &fAtoms[fAtoms.size() - fJoined.size()];
    const std::span<const float> carets = fRun.Carets();
    for (const platform::GlyphRun::Part& part : fRun.Parts()) { // between two of them, a caret belongs to one alone
        float place = float(fRun.PlaceIn(part, part.begin));
        for (size_t i = part.begin; i < part.end; i++) {
            // The last character of a part is measured to the part's own end, as the caret there
            // may belong to the next part. Carets at 0, 6.5 and 11 give widths of 6.5 and 4.5;
            // right to left they run backwards, hence the absolute value.
            const float next = i + 1 < part.end ? carets[i + 1] : float(fRun.PlaceIn(part, part.end));
            atoms[i].width = std::abs(next - place);
            place = next;
        }
    }
    if (fKeepsGlyphs) KeepGlyphs();
    fBefore.clear();
    // The text just shaped becomes what stands before the next run, so that letters can join
    // across a change of font.
    if (!inBehind.empty()) fBefore.swap(fJoined);
    fJoined.clear();
    fPieceStarts.clear();
}

// What a line ends with: its text reaches up to the space.
void xVergoLineText::ShapeEnd() {
    // The last space is shaped by itself. Its atom is taken off as well, because FlushRun counts
    // back from the end of the atoms, and a piece that held only this space goes with it.
    if (fKeepsGlyphs && fJoined.size() > 1 && IsSpace(fJoined.back())) {
        const char16_t space = fJoined.back();
        const xVergoAtom atom = fAtoms.back();
        fAtoms.pop_back();
        fJoined.pop_back();
        if (fPieceStarts.back() == fJoined.size()) fPieceStarts.pop_back();
        FlushRun();
        fAtoms.push_back(atom);
        fJoined = space;
        fPieceStarts.push_back(0);
    }
    FlushRun();
}

void xVergoLineText::KeepGlyphs() {
    const size_t first = fAtoms.size() - fJoined.size();
    if (fPieceStarts.size() == 1) {
        fGlyphs.push_back({first, std::move(fRun)});
        return;
    }
    // With pieces starting at 0 and 4 in 9 units, this keeps 0 to 4 and 4 to 9, each with the
    // index of its first atom.
    for (size_t i = 0; i < fPieceStarts.size(); i++) {
        const size_t begin = fPieceStarts[i];
        const size_t end = i + 1 < fPieceStarts.size() ? fPieceStarts[i + 1] : fJoined.size();
        fGlyphs.push_back({first + begin, platform::GlyphRun(fRun, begin, end)});
    }
}

// On the first line of a row, each tab leads to its own stop, however full the cell before it is. The tab of a bullet
// that hangs before the row leads to where lines begin.
const xVergoTabRuler::Tab& xVergoTabRuler::AddTab(const xVergoFormat& inFormat) {
    const xVergoProperties properties = FitIndents(inFormat, fSettings.GetTextWidth());
    const bool mirrored = IsMirrored(fRightToLeft, properties.GetProperty(PROP_ALIGNMENT));
    const int32_t left = properties.GetTextLeft(fFirstLine, mirrored);
    const int32_t implicit =
        properties.GetProperty(PROP_LEFT_INDENT) + (fFirstLine ? 0 : properties.GetProperty(PROP_FIRST_INDENT));
    const double from = std::floor(left + fX);
    const bool beginsRow = from >= implicit && fX <= std::max(implicit - left, 0); // with nothing but a bullet before
    // The count is checked before GetTab, which needs a valid index. Each tab taken from the row
    // moves fRowTabs on to the next cell.
    const bool isOfRow = fFirstLine && (fRowTabs || beginsRow) && fRowTabs < xVergoRow::CountTabs(inFormat.tabs) &&
                         inFormat.tabs.GetTab(fRowTabs).position <= fSettings.GetTextWidth();
    const auto [stop, isDefault] = isOfRow ? xVergoTabs::Stop{inFormat.tabs.GetTab(fRowTabs++), false}
                                           : inFormat.tabs.FindNextStop(from, fSettings.GetTextWidth(), implicit,
                                                                        fSettings.params.GetDefaultTabStop(from));
    double end = stop.position - left;
    if (stop.kind == xVergoTab::kBar)
        end += properties.GetBorderWidth() / 2 + properties.GetProperty(PROP_BORDER_SPACING);
    constexpr double roomBehindCell = 3;
    const bool isFull = end <= fX; // the cell before it
    // With a stop at 100, text that reaches 60 gives a tab of 40. Text that reaches 110 gives 3 in
    // a row, so that cells don't touch, and 0 elsewhere.
    const double width = !isFull ? end - fX : isOfRow ? roomBehindCell : 0;
    fTabs.push_back({stop, fX, width, isDefault});
    fX += width;
    fYields = !isFull &&
              (stop.kind == xVergoTab::kCentred || stop.kind == xVergoTab::kRight || stop.kind == xVergoTab::kDecimal);
    return fTabs.back();
}

double xVergoTabRuler::GetYield(char16_t inChar, double inWidth) const {
    const xVergoTab& stop = fTabs.back().stop;
    // The decimal separator takes nothing from the tab, which fixes it at the stop. Without
    // gSystem the tab acts like a right one.
    if (stop.kind == xVergoTab::kDecimal && oldpack::gSystem && inChar == oldpack::gSystem->GetDecimalSeparator())
        return 0;
    return std::min(stop.kind == xVergoTab::kCentred ? inWidth / 2 : inWidth, fTabs.back().width);
}

void xVergoTabRuler::UpdateLastTab(char16_t inChar, double inWidth) {
    Tab& tab = fTabs.back();
    // A character 6 wide behind a right tab of 40 leaves the tab 34 and the end of the line where
    // it was; behind a centred one it leaves 37 and moves the end by 3. Yielding stops when the
    // tab is used up or the separator comes, but not at a character without width.
    const double yield = GetYield(inChar, inWidth);
    fX += inWidth - yield;
    tab.width -= yield;
    fYields = tab.width > 0 && (yield > 0 || inWidth == 0);
}
