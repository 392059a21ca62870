#include "layout/xVergoTextOrder.h"

#include <unicode/ubidi.h>

// Whether text may hold a character that is read from right to left, or sets a direction. Blocks may look so, too.
static bool MayTurn(std::u16string_view inText) {
    return std::ranges::any_of(inText, [](char16_t c) {
        if (c < 0x0590) return false;
        return c <= 0x08FF || (c >= 0x200E && c <= 0x202E) || (c >= 0x2066 && c <= 0x2069) ||
               (c >= 0xD802 && c <= 0xD83B) || (c >= 0xFB1D && c <= 0xFEFC);
    });
}

std::shared_ptr<const xVergoTextOrder> xVergoTextOrder::Resolve(std::u16string_view inParagraph) {
    if (!MayTurn(inParagraph)) return nullptr;

    // What is shown, and where each piece of it ends in both texts.
    std::u16string text;
    struct Piece {
        int32_t end, textEnd;
    };
    std::vector<Piece> pieces;
    for (xVergoTextCursor cursor(inParagraph, xVergoTextCursor::kShownText); cursor.Next();) {
        constexpr char16_t kNeutral = 0xFFFC;
        if (cursor.IsText())
            text += cursor.GetText();
        else if (cursor.IsObject() && cursor.GetObject().shown.empty())
            text += cursor.GetTag() == kTabObject ? u'\t' : cursor.GetTag() == kPageNumberObject ? u'0' : kNeutral;
        pieces.push_back({cursor.GetEnd(), int32_t(text.size())});
    }

    UErrorCode error = U_ZERO_ERROR;
    static UBiDi* const rules = ubidi_open();
    ubidi_setPara(rules, text.data(), int32_t(text.size()), UBIDI_DEFAULT_LTR, nullptr, &error);
    if (U_FAILURE(error) || ubidi_getDirection(rules) == UBIDI_LTR) return nullptr;

    auto order = std::make_shared<xVergoTextOrder>();
    order->fParagraph = ubidi_getParaLevel(rules);
    auto piece = pieces.begin();
    const UBiDiLevel* levels = ubidi_getLevels(rules, &error);
    if (U_FAILURE(error)) return nullptr;
    for (int32_t at = 0, end; at < int32_t(text.size()); at = end) {
        const UBiDiLevel level = levels[at];
        for (end = at + 1; end < int32_t(text.size()) && levels[end] == level;) end++;
        while (piece + 1 != pieces.end() && piece->textEnd < end) ++piece;
        order->fRuns.push_back({piece->end - (piece->textEnd - end), level});
    }
    return order;
}

const xVergoTextOrder::Run& xVergoTextOrder::GetRun(int32_t inPosition) const {
    const auto found = std::ranges::upper_bound(fRuns, inPosition, {}, &Run::end);
    return found == fRuns.end() ? fRuns.back() : *found;
}

std::shared_ptr<const xVergoTextOrder> xVergoTextOrder::GetLine(int32_t inStart, int32_t inTextEnd,
                                                                int32_t inEnd) const {
    auto line = std::make_shared<xVergoTextOrder>();
    line->fParagraph = fParagraph;
    for (int32_t at = inStart; at < inTextEnd;) {
        const Run& run = GetRun(at);
        at = run.end > at ? std::min(run.end, inTextEnd) : inTextEnd;
        line->fRuns.push_back({at - inStart, run.level});
    }
    if (!fParagraph && std::ranges::all_of(line->fRuns, [](const Run& run) { return run.level == 0; })) return nullptr;
    line->fRuns.push_back({std::max(inEnd, inTextEnd) - inStart, fParagraph});
    return line;
}
