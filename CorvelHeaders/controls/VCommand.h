// Commands: what menus, tool bars and controls offer, by number. A command has a name, a state and a value, and tells
// whoever shows it when one of them changes. Carrying it out is the business of who receives its number as a message.
//
// Commands can form a group, of which one is chosen: the leader's value is the number of the chosen member.
#pragma once

#include "core/VArrayValue.h"
#include "core/VString.h"
#include "views/VFrame.h"

#include <map>
#include <memory>
#include <optional>
#include <utility>

namespace oldpack {

class VResourceFile;

class VCommandObserver {
public:
    virtual ~VCommandObserver() = default;

    virtual void CommandValueChanged(VRedraw inWhen) = 0;
    virtual void CommandStateChanged(uint8_t inState, VRedraw inWhen) {}
    virtual void CommandNameChanged() {}
    virtual void CommandGone() = 0; // it ends
};

class VCommand : public VObject {
public:
    static constexpr int32_t kMixed = -97; // a leader's value when the selection covers several members

    VCommand(int32_t inNumber, const VString& inName, bool inLeadsGroup = false)
        : fNumber(inNumber), fName(inName), fLeadsGroup(inLeadsGroup) {}
    ~VCommand() override;
    VCommand(const VCommand&) = delete;
    VCommand& operator=(const VCommand&) = delete;

    int32_t GetNumber() const { return fNumber; }
    const VString& GetName() const { return fName; }
    void SetName(const VString& inName);
    uint8_t GetState() const { return fState; } // 1 enabled, 0 disabled; controls know what others mean
    void SetState(uint8_t inState, VRedraw inWhen);

    // The value, which is null until one is set. The setters tell everybody but the observer that caused the change.
    VValue* GetValue() const { return fValue.get(); } // who changes it in place calls NotifyValueChanged
    int32_t GetValueLong() const { return fValue ? fValue->GetLong() : 0; }
    void GetValueString(VString& outText) const;
    bool IsValueNull() const { return !fValue || fValue->IsNull(); }
    void SetValueLong(int32_t inValue, VRedraw inWhen, VCommandObserver* inSource = nullptr);
    void SetValue(const VString& inValue, VRedraw inWhen, VCommandObserver* inSource = nullptr);
    void SetValuePtr(std::unique_ptr<VValue> inValue, VRedraw inWhen); // tells everybody
    void NotifyValueChanged(VRedraw inWhen, VCommandObserver* inSource = nullptr);

    // What its buttons show below their icon: a colour as painters have it.
    std::optional<int32_t> GetColor() const { return fColor; }
    void SetColor(std::optional<int32_t> inColor, VRedraw inWhen) {
        if (std::exchange(fColor, inColor) != inColor) NotifyValueChanged(inWhen);
    }

    // The values that a chooser offers.
    void SetChoiceList(std::shared_ptr<VArrayValue> inChoices) { fChoices = std::move(inChoices); }
    VArrayValue* GetChoiceList() const { return fChoices.get(); }
    const std::shared_ptr<VArrayValue>& GetSharedChoiceList() const { return fChoices; }
    int32_t FindChoice(const VValue* inValue = nullptr) const; // from 1, without a value the command's own; 0: none

    // The group.
    VCommand* GetLeader() const { return fLeader; }
    bool LeadsGroup() const { return fLeadsGroup; }
    void AddMember(VCommand& inMember);

    void AttachItem(VCommandObserver& inObserver);
    void DetachItem(VCommandObserver& inObserver) { std::erase(fObservers, &inObserver); }

private:
    template <typename Tell>
    void ForEachObserver(Tell inTell);

    int32_t fNumber;
    VStr<255> fName;
    uint8_t fState = 1;
    bool fLeadsGroup;
    std::unique_ptr<VValue> fValue;
    std::optional<int32_t> fColor;
    std::shared_ptr<VArrayValue> fChoices;
    VCommand* fLeader = nullptr;
    std::vector<VCommand*> fMembers;
    std::vector<VCommandObserver*> fObservers;
};

// The commands of an area or a dialog.
class VCommandMgr : public VObject {
public:
    // The edit commands, which the focused frame carries out.
    enum : int32_t { kUndo = 1, kRedo, kCut, kCopy, kPaste, kClear, kSelectAll };

    void LoadCommands(VResourceFile& inFile, int16_t inID);           // replaces all by those of an 'XCOM' resource
    VCommand* FindCommand(int32_t inNumber) const;                    // null for none
    VCommand* CreateCommand(int32_t inNumber, const VString& inName); // null when there is one already
    void DeleteCommand(int32_t inNumber) { fCommands.erase(inNumber); }
    void DeleteAll() { fCommands.clear(); }

    uint8_t GetCommandState(int32_t inNumber) const;
    // Gives the edit commands their states (VEditCommands), and undo and redo their names. Answers whether a state
    // changed, or true when forced.
    bool SetEditCommands(uint32_t inCommands, const VString& inUndoName, const VString& inRedoName, bool inForce);

private:
    void LoadMembers(VResourceFile& inFile, VCommand& ioLeader);
    VCommand& Replace(int32_t inNumber, const VString& inName, bool inLeadsGroup);

    std::map<int32_t, std::unique_ptr<VCommand>> fCommands;
};

} // namespace oldpack
