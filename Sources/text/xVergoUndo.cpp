/*
 * Records changes to texts, and other changes of the document, as actions that can be replayed
 * both ways. BeginAction opens one, SaveRange adds what was removed and inserted, and EndAction
 * closes it or joins it to the typing before. In fActions, those before fPosition can be undone
 * and those from it on redone. Each action has the stamps from before and after it, so replaying
 * also brings back the number of the document's version. Groups make several actions one step.
 */
#include "text/xVergoUndo.h"

#include "text/xVergoObjects.h"
#include "text/xVergoTextOwner.h"

#include <iterator>

// Spelling marks are no step of their own: they go with the action before them. So does what was changed outside all
// actions.
bool xVergoUndo::Action::IsSpelling() const { return kind == kPropertyAction && subkind == PROP_SPELL_MARK; }

// Sizes are those of records with the text at hand and enough around it to be read from both ends.
static int64_t GetRecordSize(std::u16string_view inText) {
    return inText.empty() ? 0 : 24 + 2 * int64_t(inText.size());
}

int64_t xVergoUndo::Action::GetSize() const {
    // An action that replaces 2 units by 3 counts 48 + 28 + 30 = 106 bytes.
    int64_t size = 48 + (other ? other->GetSize() : 0);
    for (const Change& change : changes) size += GetRecordSize(change.removed) + GetRecordSize(change.inserted);
    return size;
}

// Recording.

void xVergoUndo::BeginAction(xVergoEngine& inText, int32_t inKind, int32_t inSubkind) {
    // Has to be filled before the stamp moves on, since it keeps the selection and the stamp to go
    // back to.
    Action action{&inText, inKind, inSubkind, inText.GetSelectionStart(), inText.GetSelectionEnd(), fStamp};
    if (!action.IsSpelling()) SetStamp(++fLastStamp);
    if (!VCHECK(!fOpen)) return;
    if (fGroup) action.place = fGroupPlace;
    action.group = fGroup;
    action.groupKind = fGroupKind;
    fOpen = std::move(action);
}

void xVergoUndo::SaveRange(xVergoEngine& inText, int32_t inPosition, std::u16string_view inRemoved,
                           std::u16string_view inInserted) {
    if (inRemoved.empty() && inInserted.empty()) return;
    const bool isAlone = !fOpen;
    if (isAlone) BeginAction(inText, kPropertyAction, PROP_SPELL_MARK);
    fOpen->changes.push_back({inPosition, std::u16string(inRemoved), std::u16string(inInserted)});
    if (isAlone) EndAction();
}

void xVergoUndo::EndAction() {
    if (!fOpen) return;
    Action action = std::move(*fOpen);
    fOpen.reset();
    // Nothing was changed, so the document is the version that it was before.
    if (action.changes.empty()) return SetStamp(action.stamp);
    // The new stamp stays: the text did change, only no record of it is kept.
    if (fSuspended) return;
    if (action.IsSpelling() && !CanUndo()) return DropRedo(); // there is nothing that they could go with
    action.text->GetSelection(action.startAfter, action.endAfter);
    action.stampAfter = fStamp;

    const bool isTyping = action.kind == kTypingAction;
    const Action* last = fPosition > 0 ? &fActions[fPosition - 1] : nullptr;
    // Typing joins the last action only in the same text, with nothing selected, and where that
    // action ended. fTyping may also come from SaveOther, whose action has no text, so comparing
    // the texts keeps the two apart.
    if (fTyping && isTyping && last->text == action.text && action.start == action.end &&
        last->endAfter == action.start)
        AppendTyping(std::move(action));
    else
        Append(std::move(action));
    // Has to come before Clear, which resets it; fTyping must not outlive the action that it
    // speaks of.
    fTyping = isTyping;
    if (fBytesInUse > fMaxSize) Clear(true);
}

void xVergoUndo::SaveOther(std::unique_ptr<xVergoOtherChange> inChange, xVergoActionKind inKind, bool inGoesOn) {
    const int64_t stamp = fStamp;
    SetStamp(++fLastStamp);
    if (fSuspended) return;
    // A change that goes on needs no action of its own. The first one stays and only its later
    // stamp moves, so one undo goes back to before the first.
    const bool goesOn = inGoesOn && fTyping && fActions[fPosition - 1].other;
    fTyping = inGoesOn;
    if (goesOn) { // the last one knows how it was before
        fActions[fPosition - 1].stampAfter = fStamp;
        return;
    }
    Action action{.text = nullptr, .kind = inKind, .subkind = 0, .start = 0, .end = 0, .stamp = stamp};
    action.stampAfter = fStamp;
    action.group = fGroup;
    action.groupKind = fGroupKind;
    action.other = std::move(inChange);
    Append(std::move(action));
    if (fBytesInUse > fMaxSize) Clear(true);
}

void xVergoUndo::Append(Action inAction) {
    // What could be redone fits the text only as it was before this action.
    DropRedo();
    fBytesInUse += inAction.GetSize();
    fActions.push_back(std::move(inAction));
    fPosition++;
}

// A character that follows the last one makes that change longer.
void xVergoUndo::AppendTyping(Action inAction) {
    Action& typing = fActions[fPosition - 1];
    typing.startAfter = inAction.startAfter;
    typing.endAfter = inAction.endAfter;
    typing.stampAfter = inAction.stampAfter;
    for (Change& change : inAction.changes) {
        // Looked up anew for each change, because push_back below adds a new last one.
        Change& last = typing.changes.back();
        const int64_t offset = int64_t(change.position) - last.position;
        // An insertion within or directly behind the last one: with "ab" inserted at 10, a "c" at
        // 12 has offset 2 and makes it "abc". Anything else gets a record of its own.
        if (change.removed.empty() && offset >= 0 && offset <= int64_t(last.inserted.size())) {
            fBytesInUse += 2 * int64_t(change.inserted.size());
            last.inserted.insert(size_t(offset), change.inserted);
        } else {
            fBytesInUse += GetRecordSize(change.removed) + GetRecordSize(change.inserted);
            typing.changes.push_back(std::move(change));
        }
    }
}

// What comes back may show its references while the text now shows values, or the other way round.
static void Restore(xVergoEngine& ioText, int32_t inPosition, std::u16string_view inOld, std::u16string_view inNew) {
    ioText.RestoreData(inPosition, inPosition + int32_t(inOld.size()), inNew);
    ApplyObjectDisplayMode(ioText, inPosition, inPosition + int32_t(inNew.size()));
}

static void TakeBack(xVergoEngine& ioText, const auto& inChanges) {
    // Backwards, because a position holds for the text as it was at that change. After inserting
    // "ab" at 0 and removing "x" at 5, the "x" must return to 5 before "ab" goes.
    for (auto change = inChanges.rbegin(); change != inChanges.rend(); ++change)
        Restore(ioText, change->position, change->inserted, change->removed);
}

void xVergoUndo::AbortAction(bool inShowAlert) {
    if (!fOpen) return;
    const Action action = std::move(*fOpen);
    fOpen.reset();
    TakeBack(*action.text, action.changes);
    action.text->Select(action.start, action.end);
    // The abandoned stamp is not given out again, as fLastStamp stays where it is.
    SetStamp(action.stamp);
    fTyping = false;
    if (inShowAlert && !fSuspended) fOwner.ShowAlert(kNoMemoryAlert);
}

void xVergoUndo::BeginGroup(xVergoActionKind inKind) {
    ClosePending();
    // Only the outermost group gets a number; inner ones belong to it.
    if (fOpenGroups++) return;
    fGroup = ++fLastGroup;
    fGroupKind = inKind;
    fGroupPlace = fOwner.GetCurrentText();
}

bool xVergoUndo::EndGroup() {
    if (fGroupKind != kUnnamedGroup) ClosePending();
    // The number is kept for the comparison below even when the outermost group closes. The answer
    // tells whether the last action that can be undone belongs to the group.
    const int32_t group = --fOpenGroups ? fGroup : std::exchange(fGroup, 0);
    return CanUndo() && fActions[fPosition - 1].group == group;
}

void xVergoUndo::DropRedo() {
    for (; fActions.size() > fPosition; fActions.pop_back()) fBytesInUse -= fActions.back().GetSize();
}

void xVergoUndo::SetStamp(int64_t inStamp) {
    if (std::exchange(fStamp, inStamp) != inStamp) fOwner.VersionChanged();
}

// Leaves the stamp alone, because the text itself does not change. An open action is dropped too,
// so the EndAction that belongs to it finds nothing to do.
void xVergoUndo::Clear(bool inShowAlert) {
    fActions.clear();
    fPosition = 0;
    fBytesInUse = 0;
    fOpen.reset();
    fTyping = false;
    if (inShowAlert) fOwner.ShowAlert(kHistoryLostAlert);
}

xVergoUndo::History xVergoUndo::Take() {
    History history;
    history.actions = std::move(fActions);
    history.position = fPosition;
    history.bytesInUse = fBytesInUse;
    history.stamp = fStamp;
    Clear();
    return history;
}

void xVergoUndo::PutBack(History inHistory) {
    Clear();
    fActions = std::move(inHistory.actions);
    fPosition = inHistory.position;
    fBytesInUse = inHistory.bytesInUse;
    // Comes last, so that the owner hears of another version only when its history is in place.
    SetStamp(inHistory.stamp);
}

void xVergoUndo::Suspend() {
    Clear();
    fSuspended = true;
}

// Replaying.

void xVergoUndo::Undo() { Replay(true); }
void xVergoUndo::Redo() { Replay(false); }

void xVergoUndo::Exchange(const Action& inAction) {
    // The exchange may change how much the action holds, so its size is taken off before and added
    // after.
    fBytesInUse -= inAction.GetSize();
    inAction.other->Exchange();
    fBytesInUse += inAction.GetSize();
}

// One step: an action or a group, with the spelling marks that follow it. The owner lays out a text when all that
// changes in it is done.
void xVergoUndo::Replay(bool inBack) {
    if (fSuspended || !VCHECK(!fOpen)) return;
    ClosePending();
    xVergoEngine* text = nullptr;
    const Action* last = nullptr;
    int64_t stamp = fStamp;
    // Of two neighbours, the later one decides: in a group, it takes the other along if that has
    // the same number; outside, only a spelling mark does. With a typing action and then a mark,
    // undo takes back both and stops, and redo brings back both.
    const auto goesOn = [&] {
        if (inBack ? !CanUndo() : !CanRedo()) return false;
        if (!last) return true;
        const Action& next = fActions[inBack ? fPosition - 1 : fPosition];
        const Action& later = inBack ? *last : next;
        return later.group != 0 ? later.group == (inBack ? next : *last).group : later.IsSpelling();
    };
    while (goesOn()) {
        // Moves fPosition along, so that it parts undo from redo at each moment.
        last = &fActions[inBack ? --fPosition : fPosition++];
        stamp = inBack ? last->stamp : last->stampAfter;
        // Has no text, and one exchange serves both directions.
        if (last->other) {
            Exchange(*last);
            continue;
        }
        if (text != last->text) {
            if (text) fOwner.EndUndo(*text);
            text = last->text;
            fOwner.BeginUndo(last->place ? *last->place : *text);
        }
        if (inBack)
            TakeBack(*text, last->changes);
        else
            for (const Change& change : last->changes) Restore(*text, change.position, change.removed, change.inserted);
        // Marks leave the selection to the action that they go with.
        if (last->IsSpelling()) continue;
        const bool isInserted = last->kind == kInsertAction; // typing goes on behind it, not in its place
        inBack ? text->SelectClipped(last->start, last->end)
               : text->SelectClipped(isInserted ? last->endAfter : last->startAfter, last->endAfter);
    }
    if (text) fOwner.EndUndo(*text);
    // Set once, behind the whole step, so the owner hears of no version in between.
    SetStamp(stamp);
}

// Names.

xVergoUndo::Name xVergoUndo::Action::MapActionText() const {
    if (group != 0 && groupKind != kUnnamedGroup) return {4, int16_t(groupKind)};
    if (kind == kPropertyAction) return {1, int16_t(subkind + 1)};
    // Objects fall into two ranges, split at kPageNumberObject, and each is numbered from 1.
    if (kind == kObjectAction)
        return subkind < kPageNumberObject ? Name{2, int16_t(subkind - kFirstObjectTag + 1)}
                                           : Name{3, int16_t(subkind - kPageNumberObject + 1)};
    static constexpr int16_t items[] = {0, 8, 10, 0, 5, 7, 6, 0, 9, 11, 12, 13};
    // Kinds beyond the table stand for themselves. The cast makes a negative kind large, so it
    // never reaches the table.
    return {4, size_t(kind) < std::size(items) ? items[kind] : int16_t(kind)};
}

xVergoUndo::Name xVergoUndo::GetUndoText() const {
    if (!CanUndo()) return {4, 3};
    // Steps back over the marks to the action that they go with.
    size_t step = fPosition - 1;
    while (step > 0 && fActions[step].IsSpelling()) step--;
    return fActions[step].MapActionText();
}

xVergoUndo::Name xVergoUndo::GetRedoText() const {
    if (!CanRedo()) return {4, 4};
    size_t step = fPosition;
    // Looks for the last action of the group that is no mark, since that is the one whose name
    // undo shows once the group is redone. For a group of two actions and a mark, it is the
    // second.
    for (size_t i = step + 1; i < fActions.size() && fActions[step].group && fActions[i].group == fActions[step].group;
         i++)
        if (!fActions[i].IsSpelling()) step = i;
    return fActions[step].MapActionText();
}
