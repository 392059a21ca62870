// The record of the host that keeps a document. The answers here are those for a document without one.
#pragma once

#include "core/VString.h"

class xVergoRecord {
public:
    virtual ~xVergoRecord() = default;

    virtual void GetName(oldpack::VString& outName) const {} // that no other record has; empty for none

    // It has the document now, or will at the next pause. Whatever takes its place goes there, too.
    virtual bool HasLetter() const { return false; }

    // What computed objects show is stored with the document; else other values are no change of it.
    virtual bool KeepsValues() const { return true; }

    // By a program. Documents of other records, which have none yet, begin with it from now on.
    virtual void PaperWasGiven() {}
};
