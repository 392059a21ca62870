// A folder, which may not exist yet. Its path text always ends with a colon.
#pragma once

#include "system/VPath.h"

namespace oldpack {

class VFolder : public VPath {
public:
    explicit VFolder(const VString& inPath);
    explicit VFolder(const platform::FileRef& inRef); // platform::FindSystemFolder gives the system's own

    bool IsFolderObject() const override { return true; }
    VResult GetName(VString& outName) const override; // a volume has one too

    VResult Create(bool inReplace); // replaces an empty folder only

private:
    void EndWithColon();
};

} // namespace oldpack
