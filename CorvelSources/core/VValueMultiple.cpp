/*
 * Walks lists whose items can have sublists, in the order of an outline: an item, then the
 * contents of its sublist, then the next item. A VItemRef is a chain with one link per level; each
 * link holds an index counted from 1, and fNested leads into the sublist of that item. Move
 * carries an operation out at its own link or hands it down the chain. Afterwards IsOut tells
 * whether the move failed, and the deepest link answers for the chain.
 */
#include "core/VValueMultiple.h"

#include <algorithm>

namespace oldpack {

std::unique_ptr<VItemRef> VValueMultiple::NewItemRefAt(int32_t inArgument, VItemRef::Operation inOperation) {
    std::unique_ptr<VItemRef> ref = NewItemRef();
    if (ref) ref->Move(inArgument, inOperation);
    return ref;
}

// Three items, the second with a sublist of two, make 5. The recursion needs lists that don't
// contain themselves.
int32_t VValueMultiple::GetTotalCount() const {
    int32_t total = GetCount();
    for (const auto& [index, list] : fSubLists) total += list->GetTotalCount();
    return total;
}

// A null list removes the entry, so the loops over fSubLists need no test for null.
void VValueMultiple::SetSubList(int32_t inIndex, VValueMultiple* inList) {
    if (inList)
        fSubLists[inIndex] = inList;
    else
        fSubLists.erase(inIndex);
}

VValueMultiple* VValueMultiple::GetSubList(int32_t inIndex) const {
    const auto found = fSubLists.find(inIndex);
    return found == fSubLists.end() ? nullptr : found->second;
}

bool VItemRef::IsOut() const { return fNested ? fNested->IsOut() : fOut; }
VValueMultiple* VItemRef::FindSubList() const { return GetList()->GetSubList(fIndex); }
int16_t VItemRef::GetLevel() const { return fNested ? fNested->GetLevel() : fLevel; }
bool VItemRef::HasSubList() const { return fNested ? fNested->HasSubList() : FindSubList() != nullptr; }

// These concern the deepest level alone; a reference with a nested one hands them on.
static bool IsForDeepest(VItemRef::Operation inOperation) {
    constexpr uint32_t operations = 1 << VItemRef::kToDeepPosition | 1 << VItemRef::kToDeepIndex |
                                    1 << VItemRef::kNextSibling | 1 << VItemRef::kPreviousSibling |
                                    1 << VItemRef::kDown | 1 << VItemRef::kDownToLast | 1 << VItemRef::kFirstDeep |
                                    1 << VItemRef::kLastDeep;
    return operations >> inOperation & 1;
}

VItemRef& VItemRef::Move(int32_t inArgument, Operation inOperation) {
    fOut = false;
    if (fNested && IsForDeepest(inOperation)) {
        fNested->Move(inArgument, inOperation);
        return *this;
    }
    switch (inOperation) {
    case kToPosition:
    case kToDeepPosition: MoveToPosition(inArgument); break;
    case kToIndex:
    case kToDeepIndex: MoveToIndex(inArgument); break;
    case kNext: MoveNext(); break;
    case kPrevious: MovePrevious(); break;
    case kNextSibling: MoveToIndex(fIndex + 1); break;
    case kPreviousSibling: MoveToIndex(fIndex - 1); break;
    case kNextClimbing: MoveClimbing(inOperation, kNextSibling); break;
    case kPreviousClimbing: MoveClimbing(inOperation, kPreviousSibling); break;
    case kDown: MoveDown(false); break;
    case kDownToLast: MoveDown(true); break;
    case kUp: MoveUp(); break;
    case kTop: fNested.reset(); [[fallthrough]];
    case kFirstDeep: fIndex = 1; break;
    case kLastDeep: fIndex = GetList()->GetCount(); break;
    }
    return *this;
}

// The position counts sublist items too. With three items and two more under the second, position
// 4 is the second item's second child, and position 5 becomes index 3.
void VItemRef::MoveToPosition(int32_t inPosition) {
    int32_t index = inPosition, inside = 0;
    for (const auto& [owner, list] : GetList()->fSubLists) {
        // Relies on the owners coming in rising order: later sublists lie behind this item.
        if (index <= owner) break;
        const int32_t total = list->GetTotalCount();
        if (index - owner <= total) {
            inside = index - owner;
            index = owner;
            break;
        }
        index -= total;
    }
    MoveToIndex(index);
    if (fOut || !inside) return;
    MoveDown(false);
    if (fNested) fNested->MoveToPosition(inside);
}

// Off the list, the reference stands on the nearer end.
void VItemRef::MoveToIndex(int32_t inIndex) {
    const int32_t count = GetList()->GetCount();
    // The nested reference belongs to the item being left.
    fNested.reset();
    fOut = inIndex < 1 || inIndex > count;
    fIndex = inIndex < 1 ? 1 : std::min(inIndex, count);
}

void VItemRef::MoveDown(bool inToLast) {
    VValueMultiple* list = FindSubList();
    fNested = list ? list->NewItemRefAt(1, kToPosition) : nullptr;
    fOut = !fNested;
    if (fOut) return;
    // The new link starts without knowing its depth, so it is set from here.
    fNested->fLevel = int16_t(fLevel + 1);
    if (!inToLast) return;
    fNested->Move(0, kLastDeep);
    fNested->Move(0, kDownToLast);
    // The descent ends at an item without a sublist, which marks itself as out. Here that is the
    // goal, so the mark is removed.
    fNested->fOut = false;
}

// Drops the deepest link; at the top level there is none, and the reference is out.
void VItemRef::MoveUp() {
    fOut = !fNested;
    if (fOut) return;
    if (fNested->fNested)
        fNested->MoveUp();
    else
        fNested.reset();
}

void VItemRef::MoveNext() {
    if (fNested)
        fNested->Move(0, kNext);
    else
        MoveDown(false);
    // Reached when there is no sublist, or it is empty or finished. MoveToIndex also replaces the
    // fOut that a failed MoveDown left.
    if (!fNested || fNested->IsOut()) MoveToIndex(fIndex + 1);
}

void VItemRef::MovePrevious() {
    if (fNested) {
        fNested->Move(0, kPrevious);
        if (fNested->IsOut()) fNested.reset(); // the owner comes before its first item
        return;
    }
    MoveToIndex(fIndex - 1);
    if (fOut) return;
    // The item before this one in the outline is the last and deepest one under the previous
    // sibling, or that sibling itself if it has no sublist; then the failed descent must not
    // count.
    MoveDown(true);
    fOut = false;
}

// Steps to a sibling at the deepest level. If there is none, it drops that level and tries the
// sibling of the owner; it climbs one level at most, and beyond that the reference is out.
void VItemRef::MoveClimbing(Operation inOperation, Operation inSibling) {
    if (fNested && fNested->fNested) {
        fNested->Move(0, inOperation);
        return;
    }
    if (fNested) {
        fNested->Move(0, inSibling);
        if (!fNested->IsOut()) return;
        fNested.reset();
    }
    Move(0, inSibling);
}

} // namespace oldpack
