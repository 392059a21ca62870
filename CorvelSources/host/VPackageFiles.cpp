// The package's preferences and the resource files that areas share. Both lie in the host's folder.
#include "ResourceCopies.h"
#include "host/VEngine.h"
#include "host/VPackage.h"
#include "system/VFile.h"
#include "system/VFolder.h"
#include "system/VMacResFile.h"

#include "Platform/Bytes.h"

#include <algorithm>
#include <span>

namespace oldpack {

// Null for a name that no file can have. A file that can be read and is none, or damaged, begins anew.
static std::unique_ptr<VMacResFile> OpenResourceFileIn(const VFolder& inFolder, const VString& inName) {
    VFile file(inFolder, inName);
    if (!file.GetRef().IsSet()) return nullptr;
    auto resources = std::make_unique<VMacResFile>(file.GetPathText(), true);
    std::string damaged;
    // The file is emptied only if it could be read whole and still didn't open as a resource file.
    // One that can't be read is left as it is. After that there is just one more try.
    if (!resources->IsOpen() && !platform::ReadWholeFile(file.GetRef(), damaged) &&
        !platform::ReplaceFile(file.GetRef(), nullptr, 0))
        resources = std::make_unique<VMacResFile>(file.GetPathText(), true);
    if (!resources->IsOpen()) return nullptr;
    file.MakeWritable();
    return resources;
}

// ---- Preferences ----

VResourceFile* VPackage::GetPreferencesFile() {
    // After a failure this tries again at each call, and the answer can still be null.
    if (!fPreferences) OpenPreferences();
    return fPreferences.get();
}

// They are described under the package's name.
void VPackage::OpenPreferences() {
    constexpr VCode kDescription = "XPRF"_code;

    VStr<255> fileName(fName);
    // A package named "Mail" keeps its preferences in "Mail Prefs v11".
    fileName.AppendCString(" Prefs v11", kMacChars);
    const std::unique_ptr<VFolder> folder = gEngine->GetHostFolder();
    fPreferences = folder ? OpenResourceFileIn(*folder, fileName) : nullptr;
    if (!fPreferences) return;

    const StResource source(*gPlugInResFile, gPlugInResFile->GetResourceByNameString(kDescription, fName));
    const std::span<const uint8_t> description = source.Bytes();
    // The first four bytes serve as a version, so a shorter description can't be compared. The
    // file stays open, but nothing is copied into it.
    if (description.size() < 4) return;
    {
        // If the numbers are equal, the file is up to date and keeps what it has. The block ends
        // the hold on this copy before the resource is removed below.
        const StResource copied(*fPreferences, fPreferences->GetResourceByNameString(kDescription, fName));
        if (copied.Size() >= 4 && platform::GetU32(copied.Data()) == platform::GetU32(description.data())) return;
    }
    // The new description gets an ID of its own, so the old one would otherwise stay beside it
    // under the same name.
    fPreferences->RemoveNamedResource(kDescription, fName);
    fPreferences->AddResource(kDescription, fPreferences->GetUniqueID(kDescription), &fName, description.data(),
                              uint32_t(description.size()));
    CopyDescribedResources(description, *gPlugInResFile, *fPreferences);
    fPreferences->Save();
}

// ---- Files of areas ----

VResourceFile* VPackage::OpenPlugInResFile(int16_t inReference, const VString& inFolderName) {
    const auto open = std::ranges::find(fPlugInResFiles, inReference, &PlugInResFileRec::reference);
    if (open != fPlugInResFiles.end()) {
        // The number alone identifies a file. A second caller with the same number gets the open
        // file, whatever folder it names, and has to release it once more.
        open->uses++;
        return open->file.get();
    }
    const std::unique_ptr<VFolder> hostFolder = gEngine->GetHostFolder();
    if (!hostFolder) return nullptr;
    VFolder folder(hostFolder->GetRef().Child(inFolderName.CreateCFString()));
    if (!folder.GetRef().IsSet()) return nullptr;
    if (!folder.Exists()) folder.Create(false);
    auto file = OpenResourceFileIn(folder, gEngine->GetHostText1());
    if (!file) return nullptr;
    // Only a file that opened is recorded, so a later call tries again after a failure. The
    // pointer stays good when the list grows, as the records only own the file.
    return fPlugInResFiles.emplace_back(PlugInResFileRec{inReference, 1, std::move(file)}).file.get();
}

void VPackage::ReleasePlugInResFile(VResourceFile* inFile) {
    const auto open =
        std::ranges::find_if(fPlugInResFiles, [&](const auto& record) { return record.file.get() == inFile; });
    if (!VCHECK(open != fPlugInResFiles.end())) return;
    // Each successful open needs one release: after two opens the first release leaves the file
    // open and the second one closes it. A file that isn't in the list fails the check and changes
    // nothing.
    if (--open->uses == 0) fPlugInResFiles.erase(open);
}

} // namespace oldpack
