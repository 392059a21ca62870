// One entry of a file dialog's pop-up of types: a name and the file kinds that it stands for. It decides which files
// the dialog shows, and what kind and creator a saved file gets.
#pragma once

#include "Platform/files/Files.h"
#include "core/VString.h"

#include <vector>

namespace oldpack {

class VFileDialogFilter;

class VFileFilter : public VObject {
public:
    VFileFilter(const VString& inName, VCode inKind, VCode inCreator); // without a kind it accepts every file

    const VString& GetName() const { return fName; }
    void AddKind(VCode inKind, VCode inCreator = 0); // one that the kind table doesn't know is left out
    int32_t GetKindCount() const { return int32_t(fKinds.size()); }
    VCode GetNthVirtualKind(int32_t inIndex) const; // 1-based; 0 outside
    VCode GetNthCreator(int32_t inIndex) const;

    VCode GetDefaultKind() const { return fDefaultKind; } // what saving gives: the first kind, or the one set here
    void SetDefaultKind(VCode inKind) { fDefaultKind = inKind; }

    bool Accepts(const platform::FileRef& inFile, const VFileDialogFilter& inDialog) const;
    bool AcceptsKind(const VString& inName, VCode inSystemType, const VFileDialogFilter& inDialog) const;

private:
    struct Kind {
        VCode kind, creator;
    };

    VStr<63> fName;
    VCode fDefaultKind;
    std::vector<Kind> fKinds;
};

} // namespace oldpack
