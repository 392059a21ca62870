// The marks, values and states of an area's commands, as its menus and bars show them. They follow the document and its
// selection.
#pragma once

#include "controls/VCommand.h"
#include "document/xVergoDocument.h"

#include <bitset>

class xVergoCommandStates {
public:
    explicit xVergoCommandStates(oldpack::VCommandMgr& ioCommands) : fCommands(ioCommands) {}

    // For host programs. What one has disabled stays so until it is enabled again.
    void SetEnabled(int32_t inCommand, bool inEnabled);

    // Disables what edits and formats, or what belongs to files and views, whatever the document would let be.
    enum Lock : uint8_t { kEditingLock = 1, kAreaLock = 2 };
    void SetLock(Lock inLock, bool inOn);
    bool HasLock(Lock inLock) const { return fLocks & inLock; }

    void Update(xVergoDocument& ioDocument);

private:
    static constexpr int32_t kLastCommand = 1090;

    void SetValue(int32_t inCommand, int32_t inValue);
    void SetText(int32_t inCommand, const oldpack::VString& inText);
    void SetState(int32_t inCommand, bool inEnabled); // as far as the host program and locks let it

    void UpdateSwitches(const xVergoDocument& inDocument);
    void UpdateGroups(const xVergoDocument& inDocument);
    void UpdateBoxes(const xVergoDocument& inDocument);
    void UpdateView(xVergoDocument& ioDocument);

    oldpack::VCommandMgr& fCommands;
    std::bitset<kLastCommand + 1> fDisabled; // by a host program
    uint8_t fLocks = 0;
};
