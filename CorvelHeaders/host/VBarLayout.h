// How the user has arranged the bars of an area: the resources of its dock view, kept from one session to the next.
//
//     VBarLayout layout(GetInterfaceID(), kind, name, creator);
//     LoadDock(layout.GetFile(), *gPlugInResFile, GetInterfaceID());
//     ...
//     layout.Load(); // other windows and programs have changed it, too
//     if (SaveDock(layout.GetFile(), GetInterfaceID())) layout.Store();
#pragma once

#include "core/VMemoryMgr.h"
#include "core/VString.h"
#include "system/VMemResFile.h"

#include <memory>

namespace oldpack {

class VBarLayout {
public:
    // That of the area's name, else that of its kind, else the plug-in's own. Whoever has designed the host's structure
    // may have put one there; another lies in the preferences once the areas' own file couldn't be opened. In the areas'
    // own file, that of the kind is the one of areas without a name.
    VBarLayout(int16_t inInterfaceID, const VString& inKind, const VString& inName, VCode inCreator);
    ~VBarLayout();
    VBarLayout(const VBarLayout&) = delete;
    VBarLayout& operator=(const VBarLayout&) = delete;

    void Load(); // as it is stored now
    VResourceFile& GetFile() { return *fFile; }
    void Store(); // under the area's name

private:
    bool Read(VResourceFile* inSource, const VString& inName);
    void Build();
    void Close();

    int16_t fInterfaceID;
    VStr<255> fKind, fName;
    VCode fCreator;
    VResourceFile* fShared; // by all areas of the kind; null when it can't be opened
    VResourceFile* fStore;  // that, or the preferences in its place; null without either
    VBlockID fImage = 0;
    std::unique_ptr<VMemResFile> fFile;
};

} // namespace oldpack
