// The host's record that keeps a document. The answers here are those for a document without one.
#pragma once

#include "core/VString.h"

class xVergoRecord {
public:
    virtual ~xVergoRecord() = default;

    virtual void GetName(oldpack::VString& outName) const {} // that no other record has
    virtual bool HasLetter() const {
        return false;
    } // now or at the next pause: whatever takes its place goes there, too
    virtual void PaperWasGiven() {} // by a program: letters that are new begin with it from now on
    virtual bool KeepsValues() const { return true; } // of computed objects, wherever the document is stored
};
