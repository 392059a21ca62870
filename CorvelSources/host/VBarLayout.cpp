/*
 * Keeps the layout of a bar area as a small resource file in memory, whose bytes are stored as one
 * named resource in another file. Load takes the first stored layout of the current version, or
 * else builds a new one from the plug-in's resources. fFile works on the handle fImage, so the two
 * are made and dropped together. Store writes the image back.
 */
#include "host/VBarLayout.h"

#include "ResourceCopies.h"
#include "host/VEngine.h"
#include "host/VPackage.h"

#include "Platform/Bytes.h"

namespace oldpack {

constexpr VCode kDockDescription = "XPRF"_code, kDockVersion = "XDVE"_code;

static uint32_t ReadVersion(VResourceFile& inFile, VCode inType, int16_t inID) {
    const StResource resource(inFile, inType, inID);
    // A missing or short resource counts as version 0.
    return resource.Size() >= 4 ? platform::GetU32(resource.Data()) : 0;
}

VBarLayout::VBarLayout(int16_t inInterfaceID, const VString& inKind, const VString& inName, VCode inCreator)
    : fInterfaceID(inInterfaceID), fKind(inKind), fName(inName.IsEmpty() ? inKind : inName), fCreator(inCreator),
      fShared(gPackage->OpenPlugInResFile(inInterfaceID, inKind)),
      fStore(fShared ? fShared : gPackage->GetPreferencesFile()) {
    Load();
}

void VBarLayout::Load() {
    Close();
    if (fStore) fStore->Refresh();
    for (VResourceFile* source : {fStore, gEngine->GetDesignResFile(), gPackage->GetPreferencesFile()})
        if (Read(source, fName) || (source != fStore && Read(source, fKind))) return; // there, that is another area's
    Build();
}

VBarLayout::~VBarLayout() {
    Close();
    // The preferences file isn't opened here, so fShared alone is released.
    if (fShared) gPackage->ReleasePlugInResFile(fShared);
}

void VBarLayout::Close() {
    // The file goes before the handle that it works on. Both are cleared, so closing twice does no
    // harm.
    fFile = nullptr;
    if (fImage) gMemory->DisposeHandle(std::exchange(fImage, 0));
}

// One of another version knows bars that are no more.
bool VBarLayout::Read(VResourceFile* inSource, const VString& inName) {
    const VBlockID found = inSource ? inSource->GetResourceByNameString(fCreator, inName) : 0;
    if (!found) return false;
    {
        const StResource resource(*inSource, found);
        fImage = gMemory->NewHandleFromData(resource.Data(), resource.Size());
    }
    fFile = std::make_unique<VMemResFile>(fImage, false);
    const bool isCurrent = fFile->IsOpen() && ReadVersion(*fFile, kDockVersion, 0) ==
                                                  ReadVersion(*gPlugInResFile, kDockDescription, fInterfaceID);
    // Drops the outdated copy, so that the next source or Build starts without an open file.
    if (!isCurrent) Close();
    return isCurrent;
}

void VBarLayout::Build() {
    fImage = gMemory->NewHandle();
    fFile = std::make_unique<VMemResFile>(fImage, true);
    const StResource description(*gPlugInResFile, kDockDescription, fInterfaceID);
    CopyDescribedResources(description.Bytes(), *gPlugInResFile, *fFile);
    // The first four bytes of the description are its version; kept in the layout, they are what
    // Read compares at the next load.
    if (description.Size() >= 4) fFile->AddResource(kDockVersion, 0, nullptr, description.Data(), 4);
}

void VBarLayout::Store() {
    // Saving brings fImage up to date before it is copied. If that fails, the layout stored
    // earlier stays in place.
    if (!fStore || fFile->Save() != VE_OK) return;
    fStore->RemoveNamedResource(fCreator, fName);
    // Locked, so that the data stays put while AddResource reads from it.
    const void* image = gMemory->LockHandle(fImage);
    fStore->AddResource(fCreator, fStore->GetUniqueID(fCreator), &fName, image, gMemory->GetHandleSize(fImage));
    gMemory->UnlockHandle(fImage);
    fStore->Save();
}

} // namespace oldpack
