// A hyperlink in a text: what it opens, and the label it shows.
#pragma once

#include "core/VString.h"

#include <span>
#include <vector>

class xVergoHyperlink : public oldpack::VObject {
public:
    enum Kind : int8_t { kNone = -1, kMethod = 0, kURL = 1, kDocument = 2 };

    Kind GetKind() const { return fKind; }
    void SetKind(Kind inKind) { fKind = inKind; }
    bool GetFlag() const { return fFlag; } // looks like a link, and like a visited one when it was followed
    void SetFlag(bool inFlag) { fFlag = inFlag; }
    const oldpack::VText& GetTarget() const { return fTarget; } // a method, a URL or a path
    void SetTarget(const oldpack::VString& inTarget) { fTarget.FromString(inTarget); }
    const oldpack::VText& GetLabel() const { return fLabel; }
    void SetLabel(const oldpack::VString& inLabel) { fLabel.FromString(inLabel); }
    oldpack::VCode GetFileType() const { return fFileType; } // as which a document is opened
    void SetFileType(oldpack::VCode inType) { fFileType = inType; }
    int32_t GetParameter() const { return fParameter; } // for the method
    void SetParameter(int32_t inParameter) { fParameter = inParameter; }

    oldpack::VResult Read(oldpack::VStream& ioStream); // -1 for what is no hyperlink
    oldpack::VResult Write(oldpack::VStream& ioStream) const;

private:
    Kind fKind = kNone;
    bool fFlag = true;
    oldpack::VText fTarget, fLabel;
    oldpack::VCode fFileType = oldpack::operator""_code("QVR7", 4);
    int32_t fParameter = 0;
};
