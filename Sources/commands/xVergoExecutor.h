// What menus, tool bars and their keys do, by the numbers of the commands. Those here work on a document alone; what
// needs its area is in xVergoPlugIn::ExecuteCommand.
//
// A command that switches something looks at the document, not at the mark that a menu shows: the marks follow the
// document.
#pragma once

#include "document/xVergoDocument.h"

int32_t ExecuteCommand(xVergoDocument& ioDocument, int32_t inCommand); // a code; kNotRun for a number that isn't here

// Commands that give a property one of several values: the first one its first value, the next ones the others.
struct xVergoChoice {
    int32_t firstCommand, property;
    std::span<const int32_t> values;
};
extern const std::span<const xVergoChoice> kChoices;

// Commands that give a property a value, or take it away.
struct xVergoSwitch {
    int32_t command, property, value;
    bool offWhenMixed = false; // otherwise what the selection begins with decides
};
extern const std::span<const xVergoSwitch> kSwitches;

// Commands that switch what a document and its area show, a property of the document.
struct xVergoViewSwitch {
    int32_t command, property;
};
extern const std::span<const xVergoViewSwitch> kViewSwitches;
