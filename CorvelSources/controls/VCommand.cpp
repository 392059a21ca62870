/*
 * Keeps commands, each with a name, a state and a value, and tells their observers what has
 * changed. Commands can form a group: the leader's value is the number of the chosen member, while
 * the members themselves hold 0, 1 or, if mixed, 2. The manager owns the commands by number and
 * builds them, with their groups, from resources.
 */
#include "controls/VCommand.h"

#include "core/VScalars.h"
#include "system/VResourceFile.h"

#include "Platform/Bytes.h"

#include <algorithm>

namespace oldpack {

VCommand::~VCommand() {
    // Observers hear of the end first; then leader and members drop their pointers to this
    // command.
    ForEachObserver([](VCommandObserver& o) { o.CommandGone(); });
    if (fLeader) std::erase(fLeader->fMembers, this);
    for (VCommand* member : fMembers) member->fLeader = nullptr;
}

// Whoever is told may attach and detach others.
template <typename Tell>
void VCommand::ForEachObserver(Tell inTell) {
    // Goes through a copy and looks each one up again, so that an observer detached meanwhile
    // isn't called, and one attached meanwhile waits for the next change.
    for (VCommandObserver* observer : std::vector(fObservers))
        if (std::ranges::count(fObservers, observer)) inTell(*observer);
}

void VCommand::AttachItem(VCommandObserver& inObserver) {
    if (!std::ranges::count(fObservers, &inObserver)) fObservers.push_back(&inObserver);
}

void VCommand::SetName(const VString& inName) {
    if (fName.CompareTo(inName, 1) == 0) return;
    fName.FromString(inName);
    ForEachObserver([](VCommandObserver& o) { o.CommandNameChanged(); });
}

void VCommand::SetState(uint8_t inState, VRedraw inWhen) {
    if (fState == inState) return;
    fState = inState;
    ForEachObserver([&](VCommandObserver& o) { o.CommandStateChanged(inState, inWhen); });
}

void VCommand::NotifyValueChanged(VRedraw inWhen, VCommandObserver* inSource) {
    ForEachObserver([&](VCommandObserver& o) {
        if (&o != inSource) o.CommandValueChanged(inWhen);
    });
}

// ---- Values ----

void VCommand::GetValueString(VString& outText) const {
    outText.ClearText(false);
    if (fValue) fValue->GetString(outText);
}

void VCommand::SetValueLong(int32_t inValue, VRedraw inWhen, VCommandObserver* inSource) {
    if (fLeadsGroup || fLeader) {
        // Within a group the value has to go through SetValuePtr, which keeps the others in step.
        if (GetValueLong() != inValue) SetValuePtr(std::make_unique<VLong>(inValue), inWhen);
        return;
    }
    // A text "1" is no long 1: a value of another kind is replaced and told, even if it reads the
    // same.
    const bool isLong = fValue && fValue->GetValueKind() == kLongValue;
    if (isLong && !fValue->IsNull() && fValue->GetLong() == inValue) return;
    fValue = std::make_unique<VLong>(inValue);
    NotifyValueChanged(inWhen, inSource);
}

void VCommand::SetValue(const VString& inValue, VRedraw inWhen, VCommandObserver* inSource) {
    constexpr int32_t exactly = 1;
    const bool isText = fValue && fValue->GetValueKind() == kStringValue;
    if (isText && fValue->CompareTo(inValue, exactly) == 0) return;
    fValue = std::make_unique<VText>(inValue);
    NotifyValueChanged(inWhen, inSource);
}

void VCommand::SetValuePtr(std::unique_ptr<VValue> inValue, VRedraw inWhen) {
    fValue = std::move(inValue);
    if (fLeadsGroup) {
        // In a group of 11, 12 and 13, a leader set to 12 gives its members 0, 1 and 0; kMixed
        // gives each of them 2.
        const int32_t chosen = GetValueLong();
        for (VCommand* member : fMembers)
            member->fValue = std::make_unique<VLong>(chosen == kMixed ? 2 : chosen == member->fNumber);
    } else if (fLeader && GetValueLong()) {
        // A member that is switched on becomes 1, whatever number it was given, and its leader
        // takes its number. The others go to 0, each telling its own observers, from a copy of the
        // list as those may change the group.
        fValue = std::make_unique<VLong>(1);
        fLeader->fValue = std::make_unique<VLong>(fNumber);
        for (VCommand* member : std::vector(fLeader->fMembers)) {
            if (member == this) continue;
            member->fValue = std::make_unique<VLong>(0);
            member->NotifyValueChanged(kRedrawLater);
        }
    }
    NotifyValueChanged(inWhen);
}

int32_t VCommand::FindChoice(const VValue* inValue) const {
    if (!inValue) inValue = fValue.get();
    // 0 stands alike for no choices, no value and a value that isn't found.
    return fChoices && inValue ? std::max(fChoices->FindValue(*inValue), 0) : 0;
}

void VCommand::AddMember(VCommand& inMember) {
    // Links the two without owning either; the destructors undo the link from both sides.
    inMember.fLeader = this;
    fMembers.push_back(&inMember);
}

// ---- The commands of an area ----

VCommand* VCommandMgr::FindCommand(int32_t inNumber) const {
    const auto found = fCommands.find(inNumber);
    return found == fCommands.end() ? nullptr : found->second.get();
}

VCommand& VCommandMgr::Replace(int32_t inNumber, const VString& inName, bool inLeadsGroup) {
    // A command that had this number ends here, telling its observers and leaving its group, so
    // older pointers to it are no longer valid.
    return *(fCommands[inNumber] = std::make_unique<VCommand>(inNumber, inName, inLeadsGroup));
}

VCommand* VCommandMgr::CreateCommand(int32_t inNumber, const VString& inName) {
    // Unlike Replace, this leaves an existing command alone and answers null.
    if (!VCHECK(inNumber > 0) || FindCommand(inNumber)) return nullptr;
    return &Replace(inNumber, inName, false);
}

// An 'XCOM' resource holds a count, then commands: a number and a name that may stand for a string resource.
template <typename Visit>
static void ReadCommands(VResourceFile& inFile, VBlockID inResource, Visit inVisit) {
    constexpr size_t kEntrySize = 36, kNameSize = 32;
    const StResource resource(inFile, inResource);
    const std::span<const uint8_t> bytes = resource.Bytes();
    if (bytes.size() < 2) return;
    const size_t count = size_t(std::max<int16_t>(platform::GetI16(bytes.data()), 0));
    // The count is limited to whole entries present: 74 bytes hold (74 - 2) / 36 = 2, even if the
    // count says 5.
    for (size_t i = 0; i < std::min(count, (bytes.size() - 2) / kEntrySize); i++) {
        const uint8_t* entry = &bytes[2 + i * kEntrySize];
        const int32_t number = platform::GetI32(entry);
        // INT32_MIN has no positive counterpart, so std::abs couldn't make a number of it.
        if (!number || number == INT32_MIN) continue;
        VStr<255> name;
        inFile.ResolveStringReference(name, {entry + 4, kNameSize});
        inVisit(number, name);
    }
}

void VCommandMgr::LoadCommands(VResourceFile& inFile, int16_t inID) {
    DeleteAll();
    ReadCommands(inFile, inFile.GetResource("XCOM"_code, inID), [&](int32_t inNumber, const VString& inName) {
        // A negative number marks a leader: -20 makes command 20, whose members are read at once.
        VCommand& command = Replace(std::abs(inNumber), inName, inNumber < 0);
        if (inNumber < 0) LoadMembers(inFile, command);
    });
}

// They stand in a resource that is named like their leader.
void VCommandMgr::LoadMembers(VResourceFile& inFile, VCommand& ioLeader) {
    const VBlockID members = inFile.GetResourceByNameString("XCOM"_code, ioLeader.GetName());
    ReadCommands(inFile, members, [&](int32_t inNumber, const VString& inName) {
        const int32_t number = std::abs(inNumber);
        // A member with the leader's own number would replace, and so end, the leader while it is
        // being filled.
        if (number != ioLeader.GetNumber()) ioLeader.AddMember(Replace(number, inName, false));
    });
}

uint8_t VCommandMgr::GetCommandState(int32_t inNumber) const {
    const VCommand* command = FindCommand(inNumber);
    return command ? command->GetState() : 0;
}

bool VCommandMgr::SetEditCommands(uint32_t inCommands, const VString& inUndoName, const VString& inRedoName,
                                  bool inForce) {
    uint32_t before = 0;
    // Command n has bit n - 1, so that number 3 answers to the value 4. One that doesn't exist
    // counts as off.
    for (int32_t number = kUndo; number <= kSelectAll; number++)
        if (GetCommandState(number)) before |= 1u << (number - 1);
    if (VCommand* undo = FindCommand(kUndo)) undo->SetName(inUndoName);
    if (VCommand* redo = FindCommand(kRedo)) redo->SetName(inRedoName);
    // The names are set by now in either case; the answer tells only whether the states were
    // applied.
    if (!inForce && before == inCommands) return false;
    for (int32_t number = kUndo; number <= kSelectAll; number++)
        if (VCommand* command = FindCommand(number)) command->SetState(inCommands >> (number - 1) & 1, kRedrawLater);
    return true;
}

} // namespace oldpack
