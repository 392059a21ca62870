/*
 * Finds the reading order of a paragraph that mixes directions and cuts it to lines. Text that
 * passes a quick test by code unit is rebuilt as it is shown, shortened, and given to ICU's
 * bidirectional rules. The levels found there are carried back through both texts to positions in
 * the data and kept as runs. A line copies its part of the runs, counted from its own start, and
 * can later be held against a paragraph resolved anew. Null stands for plain left-to-right
 * reading.
 */
#include "layout/xVergoTextOrder.h"

#include "text/xVergoParagraphDirection.h"
#include "text/xVergoRow.h"

#include <unicode/ubidi.h>
#include <unicode/uchar.h>

#include <algorithm>
#include <utility>

// Errs towards true, which costs no more than a needless resolution. Of characters above 0xFFFF
// the first surrogate decides: 0xD802 to 0xD83B stand for U+10800 to U+1EFFF, so emoji that begin
// with 0xD83D stay out.
bool xVergoTextOrder::MayTurn(std::u16string_view inText) {
    return std::ranges::any_of(inText, [](char16_t c) {
        if (c < 0x0590) return false;
        return c <= 0x08FF || c == 0x200E || c == 0x200F || (c >= 0x202A && c <= 0x202E) ||
               (c >= 0x2066 && c <= 0x2069) || (c >= 0xD802 && c <= 0xD83B) || (c >= 0xFB1D && c <= 0xFEFC);
    });
}

// What a character can do to the order of those around it.
enum Effect : uint8_t {
    // Single bits, so that the effects of a stretch can be joined with | and tested at once.
    kLeftToRight = 1,
    kRightToLeft = 2,
    kNumber = 4,
    kNeutral = 8,
    kTab = 16,
    kAnything = 32,
    kBeginsOrder = 64
};

static Effect FindEffect(char16_t inChar) {
    // Half a character tells no direction, and a paired bracket takes its own from what it
    // encloses, so text near them has to go through the rules.
    if (U16_IS_SURROGATE(inChar) || u_getIntPropertyValue(inChar, UCHAR_BIDI_PAIRED_BRACKET_TYPE) != U_BPT_NONE)
        return kAnything;
    switch (u_charDirection(inChar)) {
    case U_LEFT_TO_RIGHT: return kLeftToRight;
    case U_RIGHT_TO_LEFT:
    case U_RIGHT_TO_LEFT_ARABIC: return kRightToLeft;
    case U_EUROPEAN_NUMBER: return kNumber;
    case U_EUROPEAN_NUMBER_SEPARATOR:
    case U_EUROPEAN_NUMBER_TERMINATOR:
    case U_COMMON_NUMBER_SEPARATOR:
    case U_WHITE_SPACE_NEUTRAL:
    case U_DIR_NON_SPACING_MARK:
    case U_OTHER_NEUTRAL: return kNeutral;
    case U_SEGMENT_SEPARATOR: return kTab;
    case U_BOUNDARY_NEUTRAL: return kAnything;
    // Arabic digits, paragraph separators and the controls for embeddings, overrides and isolates
    // end here.
    default: return kBeginsOrder;
    }
}

static const std::vector<Effect>& GetEffects() { // of all characters
    static const auto& effects = *new std::vector<Effect>([] {
        std::vector<Effect> found(0x10000);
        for (size_t c = 0; c < found.size(); c++) found[c] = FindEffect(char16_t(c));
        return found;
    }());
    return effects;
}

// The rules are slow, and most of a long paragraph needs none: between letters of one direction, what holds only such
// letters and what adapts to them is read like these. So the text is given to the rules without it.
class ShortenedText {
public:
    // A part of 32 units is left out when it and both neighbours have the same direction, because
    // the letters next door settle the spaces and digits at its edges. Of five parts with Latin
    // letters, 0 and 4 stay and 1 to 3 go. The first and the last part always stay.
    ShortenedText(std::u16string_view inText, UBiDiLevel inLevel) {
        constexpr size_t kPart = 32;
        const std::vector<Effect>& effects = GetEffects();
        std::vector<uint8_t> parts; // all effects in each
        int all = 0;
        for (size_t at = 0; at < inText.size(); at += kPart) {
            int part = 0;
            for (const char16_t c : inText.substr(at, kPart)) part |= effects[c];
            parts.push_back(uint8_t(part));
            all |= part;
        }
        // Tabs have the direction of the paragraph.
        const auto first = std::ranges::find_if(
            inText, [&](char16_t c) { return effects[c] & (kLeftToRight | kRightToLeft | kAnything); });
        // A tab has level 0 in a left-to-right paragraph, like plain letters there. That must be
        // certain before the rules have run, so the first character that could decide otherwise
        // has to be a left-to-right letter.
        const bool tabsAdapt =
            inLevel != 1 && !(all & kBeginsOrder) && first != inText.end() && effects[*first] == kLeftToRight;

        const auto findDirection = [&](size_t part) { // 0: none, or several
            const int effects = part < parts.size() ? parts[part] & ~(tabsAdapt ? kTab : 0) : 0;
            // Digits between left-to-right letters take their level. Between right-to-left letters
            // they get a higher one, so the next line does not allow them. A part without letters
            // gives 0.
            if ((effects & ~(kNumber | kNeutral)) == kLeftToRight) return kLeftToRight;
            return (effects & ~kNeutral) == kRightToLeft ? kRightToLeft : Effect(0);
        };
        Effect before{}, here = findDirection(0);
        for (size_t part = 0; part < parts.size(); part++) {
            const Effect next = findDirection(part + 1);
            if (here && here == before && here == next)
                fLeftOut.push_back({int32_t(fText.size()), int32_t((part + 1) * kPart - fText.size())});
            else
                fText += inText.substr(part * kPart, kPart);
            before = std::exchange(here, next);
        }
    }

    std::u16string_view GetText() const { return fText; }
    // A gap exactly at inEnd lies behind it and is not added. In the case of five full parts the
    // gaps are all at 32, with 32, 64 and 96 units: 32 stays 32, and 64 becomes 64 + 96 = 160.
    int32_t GetPlace(int32_t inEnd) const { // in the whole text
        const auto behind = std::ranges::lower_bound(fLeftOut, inEnd, {}, &LeftOut::position);
        return behind == fLeftOut.begin() ? inEnd : inEnd + behind[-1].units;
    }

private:
    struct LeftOut {
        int32_t position, units; // so many up to here
    };
    std::u16string fText;
    std::vector<LeftOut> fLeftOut;
};

std::shared_ptr<const xVergoTextOrder> xVergoTextOrder::Resolve(std::u16string_view inParagraph,
                                                                const xVergoTabs& inTabs, int32_t inUnitsAfter) {
    if (!MayTurn(inParagraph)) return nullptr;

    // What is shown, and where each piece of it ends in both texts.
    std::u16string shown;
    struct Piece {
        int32_t end, shownEnd;
        size_t cell; // where that begins; 0: it lies in none
    };
    std::vector<Piece> pieces;
    xVergoFormat format{{}, inTabs};
    xVergoParagraphDirection direction;
    bool isTypedText = true; // and nothing else; then the rules find its direction
    xVergoParagraphDirection ofCell;
    size_t cell = 0; // where it begins: each of a row is isolated, with its own direction
    // The direction of a cell is known only at its end, so its opening U+2068 is overwritten then.
    // Text before the first tab of a row has no such mark and is not isolated.
    const auto endCell = [&] {
        if (cell) shown[cell] = ofCell.IsRightToLeft() ? u'\u2067' : u'\u2066';
        ofCell = {};
    };
    for (xVergoTextCursor cursor(inParagraph, xVergoTextCursor::kShownText, 0, inUnitsAfter); cursor.Next();) {
        constexpr char16_t kOther = 0xFFFC;
        if (cursor.IsText()) {
            shown += cursor.GetText();
            direction.Add(cursor.GetText(), cursor.IsInField());
            ofCell.Add(cursor.GetText(), cursor.IsInField());
            isTypedText = isTypedText && !cursor.IsInField();
        } else if (cursor.IsProperty()) {
            format.Apply(cursor.GetTag(), cursor.GetValue());
        } else if (cursor.GetTag() == kTabObject && xVergoRow::CountTabs(format.tabs)) {
            // Must come before the new cell is noted, as it still writes to the old one.
            endCell();
            shown += u"\u2069\uFFFC\u2068"; // a tab would take the spaces before it out of their cell
            cell = shown.size() - 1;
            isTypedText = false;
        } else if (cursor.GetObject().shown.empty()) {
            shown += cursor.GetTag() == kTabObject ? u'\t' : cursor.GetTag() == kPageNumberObject ? u'0' : kOther;
        }
        pieces.push_back({cursor.GetEnd(), int32_t(shown.size()), cell});
    }
    endCell();

    // ICU then takes the first strong character, or left to right if there is none. Fields and
    // cells need the direction that was gathered above.
    const UBiDiLevel level = isTypedText ? UBIDI_DEFAULT_LTR : direction.IsRightToLeft();
    const ShortenedText shortened(shown, level);
    const std::u16string_view text = shortened.GetText();
    UErrorCode error = U_ZERO_ERROR;
    // One object serves all calls. It keeps a pointer to the text, not a copy, so the shortened
    // text has to live until the levels are read.
    static UBiDi* const rules = ubidi_open();
    ubidi_setPara(rules, text.data(), int32_t(text.size()), level, nullptr, &error);
    if (U_FAILURE(error) || ubidi_getDirection(rules) == UBIDI_LTR) return nullptr;

    auto order = std::make_shared<xVergoTextOrder>();
    order->fParagraph = ubidi_getParaLevel(rules);
    // Text of one direction has one level. Else cells have the next one of their own direction.
    const bool isMixed = ubidi_getDirection(rules) == UBIDI_MIXED;
    auto piece = pieces.begin();
    const UBiDiLevel* levels = ubidi_getLevels(rules, &error);
    if (U_FAILURE(error)) return nullptr;
    for (int32_t at = 0, end; at < int32_t(text.size()); at = end) {
        const UBiDiLevel level = levels[at];
        for (end = at + 1; end < int32_t(text.size()) && levels[end] == level;) end++;
        const int32_t shownEnd = shortened.GetPlace(end);
        while (piece + 1 != pieces.end() && piece->shownEnd < shownEnd) ++piece;
        // A right-to-left cell has level 1 in a paragraph of level 0, and 3 in one of level 1. A
        // left-to-right cell has 2 in both.
        const UBiDiLevel around = !isMixed || !piece->cell          ? order->fParagraph
                                  : shown[piece->cell] == u'\u2067' ? (order->fParagraph + 1) | 1
                                                                    : 2;
        // A run may end inside a piece, so its end is counted back from there: if the piece ends
        // at 50 in the data and 40 in the shown text, a run up to 35 ends at 45.
        order->fRuns.push_back({piece->end - (piece->shownEnd - shownEnd), level, around});
    }
    return order;
}

const xVergoTextOrder::Run& xVergoTextOrder::GetRun(int32_t inPosition) const {
    // Ends are exclusive: with runs that end at 5 and 9, position 5 belongs to the second. There
    // must be at least one run.
    const auto found = std::ranges::upper_bound(fRuns, inPosition, {}, &Run::end);
    return found == fRuns.end() ? fRuns.back() : *found;
}

std::shared_ptr<const xVergoTextOrder> xVergoTextOrder::GetLine(int32_t inStart, int32_t inTextEnd,
                                                                int32_t inEnd) const {
    auto line = std::make_shared<xVergoTextOrder>();
    line->fParagraph = fParagraph;
    for (int32_t at = inStart; at < inTextEnd;) {
        const Run& run = GetRun(at);
        // Behind the last run GetRun still answers that one, whose end is not beyond the place.
        // The rest is then taken in one step, or the loop would not end.
        at = run.end > at ? std::min(run.end, inTextEnd) : inTextEnd;
        line->fRuns.push_back({at - inStart, run.level, run.around});
    }
    if (!fParagraph && std::ranges::all_of(line->fRuns, [](const Run& run) { return run.level == 0; })) return nullptr;
    // The closing run is added even if no spaces follow, and Holds relies on that when it drops
    // the last run.
    const uint8_t around = GetRun(std::max(inEnd, inTextEnd) - 1).around;
    line->fRuns.push_back({std::max(inEnd, inTextEnd) - inStart, around, around});
    return line;
}

bool xVergoTextOrder::Holds(const xVergoTextOrder* inLine, int32_t inStart, int32_t inLength) const {
    if (!inLine) {
        const Run& run = GetRun(inStart);
        return !fParagraph && run.level == 0 && run.end >= inStart + inLength;
    }
    if (inLine->fParagraph != fParagraph) return false;
    const std::span<const Run> runs = std::span(inLine->fRuns).first(inLine->fRuns.size() - 1); // without its end
    for (int32_t at = inStart; const Run& run : runs) {
        const Run& here = GetRun(at);
        at = inStart + run.end;
        // Runs must end at the same places as before, except the last: the line may have cut it
        // short, so here it may go on.
        if (here.level != run.level || here.around != run.around || here.end < at ||
            (here.end > at && &run != &runs.back()))
            return false;
    }
    return true;
}
