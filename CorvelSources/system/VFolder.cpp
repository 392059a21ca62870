/*
 * Keeps a folder's path ending in a colon and creates the folder on disk.
 */
#include "system/VFolder.h"

namespace oldpack {

VFolder::VFolder(const VString& inPath) : VPath(inPath) { EndWithColon(); }
VFolder::VFolder(const platform::FileRef& inRef) : VPath(inRef) { EndWithColon(); }

void VFolder::EndWithColon() {
    if (fPath.GetUniCharAt(fPath.GetLength()) != u':') fPath.AppendUniChar(u':');
}

VResult VFolder::GetName(VString& outName) const {
    if (!fRef.IsSet()) return VE_NOT_FOUND;
    const std::u16string name = fRef.Name();
    outName.FromUniChars(name.data(), 0, int32_t(name.size()));
    return VE_OK;
}

VResult VFolder::Create(bool inReplace) {
    if (Exists()) {
        if (!inReplace) return VE_EXISTS;
        // What stands there is deleted first, so when creating the new folder fails the old one is
        // already gone and the status goes back to unchecked.
        if (const VResult error = MakeError(platform::DeleteFile(fRef))) return error;
    }
    const VResult result = MakeError(platform::CreateFolder(fRef));
    fStatus = result ? FS_UNCHECKED : FS_EXISTS;
    return result;
}

} // namespace oldpack
