// Links an area to the host's field that keeps its document: a field of the form's table, named like the area with "_"
// behind it. The base knows no documents; a plug-in derives from it.
#pragma once

#include "core/VString.h"

#include <span>

namespace oldpack {

class VPlugInDocMgr : public VObject {
public:
    // Looks for the field, once; a form without a table has none.
    void Bind(int16_t inTable, const VString& inAreaName);
    bool IsBound() const { return fBound; }
    int16_t GetTable() const { return fTable; }
    int16_t GetField() const { return fField; } // 0 for none; it may be of a type that keeps no documents

    virtual VCode GetCreator() const { return 0; }    // of what it writes
    virtual uint32_t GetVersion() const { return 0; } // the same

    // Whether the form editor can set something for the area, and whether this is such data: they begin with a creator
    // and a version, in either byte order.
    virtual bool AcceptsSavedState() const { return true; }
    bool CanRead(std::span<const uint8_t> inState) const;

    virtual bool AcceptsBlobField() const { return false; }
    virtual bool AcceptsPictureField() const { return false; }
    bool AcceptsField(int32_t inType) const; // a QoFieldType

    // Reads the document of the current record, or stores it there. False: the field doesn't take it, and its user
    // wants to stay with it, or nobody was to be asked.
    virtual void OpenDocument() {}
    virtual bool SaveDocument(bool inMayAsk) { return true; }
    virtual void WillBeRead() {} // in its record, by a program
    virtual bool HasUnsaved() const { return false; } // after saving: the field would not take it
    // Reads what others have stored there meanwhile. False: that isn't possible, and the document is as it was.
    virtual bool CatchUp() { return true; }

private:
    int16_t fTable = 0, fField = 0;
    bool fBound = false;
};

} // namespace oldpack
