// The marks, values and states of an area's commands, as its menus and bars show them. They follow the document and its
// selection.
#pragma once

#include "controls/VCommand.h"
#include "menus/xVergoMenuCommands.h"

#include <bitset>

class xVergoMenuStates {
public:
    explicit xVergoMenuStates(oldpack::VCommandMgr& ioCommands) : fCommands(ioCommands) {}

    // For host programs. What one has disabled stays so until it is enabled again.
    void SetEnabled(int32_t inCommand, bool inEnabled);
    bool IsEnabled(int32_t inCommand) const { return !fDisabled[size_t(inCommand)]; }

    void SetLock(xVergoMenuCommand::Lock inLock, bool inOn);
    bool HasLock(xVergoMenuCommand::Lock inLock) const { return fLocks & inLock; }

    void CommandsLoaded(); // they are new, and enabled
    void UpdateAllCommands(xVergoDocument& ioDocument);

private:
    void SetValue(int32_t inCommand, int32_t inValue);
    void SetColor(const xVergoMenuCommand& inLeader, int32_t inValue); // -1 for none
    void SetText(int32_t inCommand, const oldpack::VString& inText);
    void UpdateCommandState(int32_t inCommand, bool inEnabled); // as far as the host program and locks let it

    void UpdateRows(const xVergoDocument& inDocument);
    void UpdateFormats(const xVergoEngine& inText);
    void UpdatePopups(const xVergoDocument& inDocument);
    void UpdateView(const xVergoDocument& inDocument);
    void UpdateStatus(const xVergoDocument& inDocument);

    oldpack::VCommandMgr& fCommands;
    std::bitset<xVergoCommandNumber::kLast + 1> fDisabled; // by a host program
    uint8_t fLocks = 0;
};
