// What the keys of a document view do.
#pragma once

#include "controls/VKeySwitch.h"

class xVergoFrame;

// Whether the key was taken. The host's event method hears of it first.
bool HandleAreaKey(xVergoFrame& ioView, const oldpack::VKeySwitch& inKey);
