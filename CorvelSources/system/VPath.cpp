#include "system/VPath.h"

#include "Platform/text/Unicode.h"
#include "system/VFolder.h"

#include <algorithm>

namespace oldpack {

constexpr uint16_t kWriteBits = 0222;
constexpr uint16_t kOwnerWriteBit = 0200;

static void SetText(VString& outText, const std::u16string& inChars) {
    outText.FromUniChars(inChars.data(), 0, int32_t(inChars.size()));
}

VPath::VPath(const VString& inPath) : fPath(inPath), fRef(platform::FromColonPath(inPath.CreateCFString())) {}
VPath::VPath(const platform::FileRef& inRef) : fPath(platform::ToColonPath(inRef)), fRef(inRef) {}

VPath::VPath(const VFolder& inFolder, const VString& inName)
    : fPath(inFolder.GetPathText()), fRef(inFolder.GetRef().Child(inName.CreateCFString())) {
    fPath.AppendString(inName);
}

void VPath::SetRef(const platform::FileRef& inRef) {
    fRef = inRef;
    SetText(fPath, platform::ToColonPath(inRef));
}

VPathStatus VPath::GetStatus() {
    if (fStatus != FS_UNCHECKED) return fStatus;
    if (!fRef.Exists()) return fStatus = FS_NOT_FOUND;
    return fStatus = fRef.IsFolder() == IsFolderObject() ? FS_EXISTS : FS_OTHER_KIND;
}

bool VPath::Exists() { return GetStatus() >= FS_EXISTS; }
bool VPath::IsOtherKind() { return GetStatus() == FS_OTHER_KIND; }

void VPath::GetPOSIXPath(VString& outPath) const { SetText(outPath, platform::ToUTF16(fRef.Path())); }

VResult VPath::GetName(VString& outName) const {
    const std::u16string path = fPath.CreateCFString();
    const size_t end = path.ends_with(u':') ? path.size() - 1 : path.size();
    const size_t colon = end ? path.rfind(u':', end - 1) : path.npos;
    SetText(outName, colon == path.npos ? path : path.substr(colon + 1, end - colon - 1));
    return VE_OK;
}

std::unique_ptr<VFolder> VPath::GetParentFolder() const {
    const platform::FileRef parent = fRef.Parent();
    return parent.IsSet() ? std::make_unique<VFolder>(parent) : nullptr;
}

VResult VPath::Rename(const VString& inNewName) {
    if (!VCHECK(fStatus < FS_OPEN_R)) return VE_IN_USE;
    platform::FileRef renamed = fRef;
    if (const VResult error = MakeError(platform::RenameFile(renamed, inNewName.CreateCFString()))) return error;
    SetRef(renamed);
    return VE_OK;
}

VResult VPath::MakeWritable() {
    uint16_t mode = 0;
    if (const VResult error = MakeError(platform::GetPermissionMode(fRef, mode))) return error;
    return MakeError(platform::SetPermissionMode(fRef, mode | kOwnerWriteBit));
}

bool VPath::IsWritable() const {
    uint16_t mode = 0;
    return platform::GetPermissionMode(fRef, mode) == platform::kNoError && (mode & kWriteBits);
}

void GetParentPathText(const VString& inPath, VString& outParent, VPathStyle inStyle) {
    const UniChar separator = inStyle == kColonPath ? u':' : inStyle == kSlashPath ? u'/' : u'\\';
    const std::u16string path = inPath.CreateCFString();
    const size_t found = path.size() < 2 ? path.npos : path.rfind(separator, path.size() - 2);
    SetText(outParent, found == path.npos || found == 0 ? path : path.substr(0, found));
}

VResult MakeError(platform::FileError inError, VFileErrorStack* ioErrors) {
    if (inError == platform::kNoError) return VE_OK;
    static constexpr struct {
        platform::FileError error;
        VResult result;
    } kResults[] = {
        {platform::kEndOfFile, VE_STREAM_EOF},   {platform::kDiskFull, VE_FULL},
        {platform::kFileNotFound, VE_NOT_FOUND}, {platform::kFileLocked, VE_LOCKED},
        {platform::kVolumeLocked, VE_LOCKED},    {platform::kAccessDenied, VE_LOCKED},
        {platform::kPermission, VE_IN_USE},      {platform::kOutOfMemory, VE_NO_MEMORY},
        {platform::kUserCancelled, VE_REFUSED},
    };
    const auto row = std::ranges::find(kResults, inError, [](const auto& r) { return r.error; });
    const VResult result = row == std::end(kResults) ? VE_SYSTEM : row->result;
    if (ioErrors) ioErrors->Push(std::make_unique<VFileError>(inError, result));
    return result;
}

} // namespace oldpack
