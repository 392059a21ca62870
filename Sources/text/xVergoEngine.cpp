/*
 * Changes the data of a text and keeps in step what depends on them: selection, kept ranges,
 * character count, unchecked stretch and remembered places. SetText, ReplaceData and RestoreData
 * go through ChangeData, and of these ReplaceData alone records for undo. FindParagraphEnd and
 * CountCharactersBefore start from remembered places, which ChangeData keeps or drops according to
 * where the change lies.
 */
#include "text/xVergoEngine.h"

#include "text/xVergoTextOwner.h"

#include <algorithm>

xVergoEngine::xVergoEngine(xVergoTextOwner& ioOwner, xVergoUndo* ioUndo) : fOwner(ioOwner), fUndo(ioUndo) {}
xVergoEngine::~xVergoEngine() = default;

void xVergoEngine::Retire() {
    fUndo = nullptr;
    SetText({});
    fStore.Clear();
    ClearPictureCache();
}

bool xVergoEngine::SetText(std::u16string_view inText) {
    fStart = fEnd = {};
    fMoved.reset();
    fTyping.reset();
    fIsDescribed = false;
    fCheckpoints.clear();
    fNearby.clear();
    return ChangeData(0, GetDataSize(), inText);
}

int32_t xVergoEngine::ReplaceData(int32_t inFrom, int32_t inTo, std::u16string_view inText) {
    if (!VCHECK(inFrom >= 0 && inFrom <= inTo && inTo <= GetDataSize())) return kDone;
    // A copy, since a view of the data doesn't outlast the change.
    const std::u16string removed(fUndo ? GetData(inFrom, inTo) : std::u16string_view());
    if (!ChangeData(inFrom, inTo, inText)) return kNoMemory;
    if (fUndo) fUndo->SaveRange(*this, inFrom, removed, inText);
    return kDone;
}

void xVergoEngine::RestoreData(int32_t inFrom, int32_t inTo, std::u16string_view inText) {
    ChangeData(inFrom, inTo, inText);
}

bool xVergoEngine::ChangeData(int32_t inFrom, int32_t inTo, std::u16string_view inText) {
    const Change change{inFrom, inTo, inText, CountNbChars(GetData(inFrom, inTo)), CountNbChars(inText)};
    // Worked out while the old data are still there, and put in place once the store has taken the
    // new ones, so a failure leaves selection and ranges alone. An insertion point is followed
    // once for both ends, or it could become a range.
    const Place start = Follow(fStart, change, false), end = HasRangeSelected() ? Follow(fEnd, change, true) : start;
    std::erase_if(fKept, [](const KeptRange& kept) { return kept.range.expired(); });
    std::vector<KeptRange> kept = fKept;
    for (KeptRange& range : kept) {
        const bool isEmpty = range.start.character == range.end.character;
        range.start = Follow(range.start, change, false);
        range.end = isEmpty ? range.start : Follow(range.end, change, true);
    }
    const int32_t behind = GetDataSize() - inTo;
    if (!fStore.Replace(inFrom, inTo, inText)) return false;
    fKept = std::move(kept);
    for (const auto& [range, first, last] : fKept) *range.lock() = {first.character, last.character};
    fStart = start;
    fEnd = end;
    if (change.inserted != change.removed) fMoved.reset();
    fIsDescribed = false;
    fNbChars += change.inserted - change.removed;
    const Unchecked known = fUnchecked.value_or(Unchecked{inFrom, behind});
    // Grows to cover both changes: in 100 units, replacing 20 to 30 by as many gives {20, 70},
    // then 50 to 60 likewise {20, 40}, so 20 to 60 is unchecked.
    fUnchecked = {std::min(known.before, inFrom), std::min(known.behind, behind)};
    for (auto* checkpoints : {&fCheckpoints, &fNearby})
        while (!checkpoints->empty() && checkpoints->back().position > inFrom) checkpoints->pop_back();
    // The known end survives a change before its return, since it is counted from the end of the
    // data.
    const bool isBefore = fKnownEnd && inFrom >= fKnownEnd->from && (fKnownEnd->isLast || behind > fKnownEnd->behind);
    // This search of the bare units also finds a break, whose block holds a return.
    if (!isBefore || inText.find(kReturn) != inText.npos) fKnownEnd.reset();
    if (fObserver) fObserver->TextChanged(inFrom, inTo - inFrom, int32_t(inText.size()));
    return true;
}

int32_t xVergoEngine::FindParagraphEnd(int32_t inPosition, bool& outIsLast) const {
    const int32_t size = GetDataSize();
    if (!fKnownEnd || inPosition < fKnownEnd->from || inPosition >= size - fKnownEnd->behind) {
        const int32_t end = SearchParagraphEnd(inPosition, outIsLast);
        fKnownEnd = {inPosition, size - end, outIsLast};
    }
    outIsLast = fKnownEnd->isLast;
    return size - fKnownEnd->behind;
}

int32_t xVergoEngine::SearchParagraphEnd(int32_t inPosition, bool& outIsLast) const {
    outIsLast = false;
    const int32_t size = GetDataSize();
    // Each round starts anew at inPosition: a return 3000 units away takes rounds of 1024, 2048
    // and 4096. The 64 bits keep the doubling from overflowing.
    for (int64_t length = 1024;; length *= 2) { // no more than is needed: reading far ahead would move the gap far
        const auto end = int32_t(std::min<int64_t>(inPosition + length, size));
        for (xVergoTextCursor cursor = Walk(inPosition, end); cursor.Next();) {
            if (cursor.IsObject() && IsBreakTag(cursor.GetTag())) return cursor.GetEnd();
            if (!cursor.IsText()) continue;
            const size_t found = cursor.GetText().find(kReturn);
            if (found != std::u16string_view::npos) return cursor.GetPosition() + int32_t(found) + 1;
        }
        if (end < size) continue;
        outIsLast = true;
        return size;
    }
}

int32_t xVergoEngine::CountCharactersBefore(int32_t inPosition) const {
    // The last checkpoint at or before the place knows its own count, so only the units from there
    // on are counted.
    const auto behind = std::ranges::upper_bound(fCheckpoints, inPosition, {}, &Checkpoint::position);
    if (behind == fCheckpoints.begin()) return CountNbChars(GetData(0, inPosition));
    return behind[-1].character + CountNbChars(GetData(behind[-1].position, inPosition));
}

bool xVergoEngine::CheckConsistency() const { return VCHECK(fNbChars == CountNbChars(GetData())); }
