#include "text/xVergoUndo.h"

#include "text/xVergoEngine.h"
#include "text/xVergoTextOwner.h"

#include <new>

xVergoUndo::Selection xVergoUndo::GetSelection(const xVergoEngine& inText) {
    return {inText.GetSelectionStart(), inText.GetSelectionEnd()};
}

void xVergoUndo::BeginAction(xVergoEngine& inText, int32_t inKind, int32_t inSubkind) {
    if (inKind != kPropertyAction || inSubkind != PROP_SPELL_MARK) fOwner.SetModified();
    if (fSuspended) return;
    const Selection selection = GetSelection(inText);
    const bool goesOn = fState == kPending && inKind == kTypingAction && fActions.back().text == &inText &&
                        selection.start == selection.end && fActions.back().after == selection;
    if (!goesOn) {
        fActions.resize(fPosition);
        fActions.push_back({&inText, inKind, inSubkind, selection, selection, {}, fGroup, fGroupKind});
        fPosition++;
    }
    const std::vector<Change>& changes = fActions.back().changes;
    fMark = {changes.size(), changes.empty() ? 0 : changes.back().inserted.size(), selection};
    fState = kRecording;
}

void xVergoUndo::SaveChange(xVergoEngine& inText, int32_t inPosition, std::u16string_view inRemoved,
                            std::u16string_view inInserted) {
    if (fSuspended || fReplaying) return;
    if (fState != kRecording) { // later positions count on it: undo takes it back with the action before
        BeginAction(inText, kPropertyAction, PROP_SPELL_MARK);
        SaveChange(inText, inPosition, inRemoved, inInserted);
        EndAction();
        return;
    }
    try {
        std::vector<Change>& changes = fActions.back().changes;
        if (!changes.empty() && inRemoved.empty() &&
            changes.back().position + int64_t(changes.back().inserted.size()) == inPosition) {
            changes.back().inserted += inInserted;
            return;
        }
        changes.push_back({inPosition, std::u16string(inRemoved), std::u16string(inInserted)});
    } catch (const std::bad_alloc&) {
        Clear(true);
    }
}

void xVergoUndo::EndAction() {
    if (fState != kRecording) return;
    Action& action = fActions.back();
    action.after = GetSelection(*action.text);
    fState = action.kind == kTypingAction ? kPending : kIdle;
}

void xVergoUndo::BeginGroup(xVergoActionKind inKind) {
    ClosePending();
    fGroup = ++fLastGroup;
    fGroupKind = inKind;
}

void xVergoUndo::EndGroup() {
    ClosePending();
    fGroup = fGroupKind = 0;
}

void xVergoUndo::Clear(bool inShowAlert) {
    fActions.clear();
    fActions.shrink_to_fit();
    fPosition = 0;
    fState = kIdle;
    if (inShowAlert) fOwner.ShowAlert(2);
}

void xVergoUndo::Suspend() {
    Clear();
    fSuspended = true;
}

int64_t xVergoUndo::GetBytesInUse() const {
    constexpr int32_t actionRecords = 48, changeRecord = 24;
    int64_t bytes = 0;
    for (const Action& action : fActions) {
        bytes += actionRecords;
        for (const auto& [position, removed, inserted] : action.changes)
            bytes +=
                int64_t(removed.size() + inserted.size()) * 2 + changeRecord * (!removed.empty() + !inserted.empty());
    }
    return bytes;
}

xVergoUndo::Name xVergoUndo::GetUndoText() const {
    return CanUndo() ? MapActionText(fActions[fPosition - 1]) : Name{4, 3};
}
xVergoUndo::Name xVergoUndo::GetRedoText() const { return CanRedo() ? MapActionText(fActions[fPosition]) : Name{4, 4}; }

xVergoUndo::Name xVergoUndo::MapActionText(const Action& inAction) {
    if (inAction.group) return {4, int16_t(inAction.groupKind)};
    switch (inAction.kind) {
    case kPropertyAction: return {1, int16_t(inAction.subkind + 1)};
    case kObjectAction:
        return inAction.subkind < kPageNumberObject ? Name{2, int16_t(inAction.subkind - 15999)}
                                                    : Name{3, int16_t(inAction.subkind - 23999)};
    default: break;
    }
    static constexpr int16_t items[] = {0, 8, 10, 0, 5, 7, 6, 0, 9, 11, 12, 13};
    return {4, items[inAction.kind]};
}
