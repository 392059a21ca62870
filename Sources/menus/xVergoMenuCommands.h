// The commands of menus, tool bars and their keys. Each is one row of a table: its number, what it does, what disables
// it, and the property that it changes and whose state it shows. Their names stand in Resources/MenuCommands.txt.
//
// A command that switches something looks at the document, not at the mark that a menu shows: the marks follow the
// document.
#pragma once

#include "document/xVergoCommandNumber.h"
#include "document/xVergoEditing.h"
#include "document/xVergoFindReplace.h"

// What the commands work on: the document of an area, and what its dialogs for searching remember.
struct xVergoMenuTarget {
    xVergoDocument& document;
    xVergoFindReplace& search;
    int32_t argument = 0; // of what sent the command: where on a ruler the tab stop is that its dialog begins with
    xVergoAsker asker = xVergoAsker::kProgram;
};

struct xVergoMenuCommand {
    // Disables what edits and formats, or what belongs to files and views, whatever the document would let be.
    enum Lock : uint8_t { kNoLock = 0, kEditingLock = 1, kAreaLock = 2 };

    enum Kind : uint8_t {
        kRuns,     // a function
        kSwitches, // gives a property of the text a value, or takes it away
        kChooses,  // the command and those behind it give a property of the text one of several values
        kPicks,    // gives a property of the text a colour that the user picks
        kLeads,    // shows which of the choices holds
        kShows,    // switches a property of the document
    };

    xVergoCommandNumber::Value number;
    Lock lock;
    Kind kind = kRuns;
    int32_t (*run)(const xVergoMenuTarget& inTarget) = nullptr; // answers a code; null where a dialog or box does it

    int32_t property = -1;
    int32_t value = 1;
    bool offWhenMixed = false;             // otherwise what the selection begins with decides
    std::span<const int32_t> values = {};  // of choices
    xVergoCommandNumber::Value other = {}; // shown by a leader for values that are none of the choices
    int32_t mixed = 2;                     // shown by a leader for several values

    int32_t GetLast() const { return number + std::max(int32_t(values.size()), 1) - 1; }
};
extern const std::span<const xVergoMenuCommand> kAllMenuCommands;

const xVergoMenuCommand* FindMenuCommand(int32_t inNumber); // null for a number that stands for nothing

// Answers a code; kNotRun for a number that stands for nothing.
int32_t RunMenuCommand(const xVergoMenuTarget& inTarget, int32_t inNumber);
