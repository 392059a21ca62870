// The boxes of tool bars that can be typed into: style sheet, font, size and zoom. Their commands have a text.
#pragma once

#include "menus/xVergoMenuCommands.h"

// What was typed or chosen there goes into the document. Answers a code; kNotRun for what makes no sense, and for other
// commands.
int32_t TakeBoxValue(const xVergoMenuTarget& inTarget, int32_t inCommand, const oldpack::VString& inValue);
