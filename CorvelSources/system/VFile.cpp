/*
 * Opens, creates, reads, writes and deletes one file, with fStatus recording whether it is
 * unchecked, known to exist or open in some mode. Open and Create lead to an open status; Close
 * returns it to FS_EXISTS, and Create, Delete and SetFromSpec refuse to act before that. A stream
 * may register as the writer, and ReadAt and GetSize then turn to it first, because its buffer can
 * hold bytes the disk lacks.
 */
#include "system/VFile.h"

#include "system/VFileStream.h"
#include "system/VFolder.h"
#include "system/VSystem.h"

namespace oldpack {

VFile::VFile(const VString& inPath, VCode inKind, VCode inCreator) : VPath(inPath), fKind(inKind), fCreator(inCreator) {
    // Kind 0 asks for what the disk says. The creator passed in is then overwritten too, and both
    // end as 0 when the file information can't be read.
    if (!fKind) GetFileInfo(fKind, fCreator);
}

VFile::VFile(const platform::FileRef& inRef, VCode inKind, VCode inCreator)
    : VPath(inRef), fKind(inKind), fCreator(inCreator) {
    if (!fKind) GetFileInfo(fKind, fCreator);
}

VFile::VFile(const VFolder& inFolder, const VString& inName, VCode inKind, VCode inCreator)
    : VPath(inFolder, inName), fKind(inKind), fCreator(inCreator) {
    if (!fKind) GetFileInfo(fKind, fCreator);
}

VFile::~VFile() = default;

void VFile::SetFromSpec(const platform::FileRef& inRef) {
    if (!VCHECK(!IsOpen())) return;
    SetRef(inRef);
    fStatus = FS_UNCHECKED;
}

void VFile::GetFullName(VString& outName) const {
    GetName(outName);
    if (fExtension.IsEmpty()) return;
    outName.AppendUniChar(u'.');
    outName.AppendString(fExtension);
}

bool VFile::IsStationery() const { return fIsStationery || gSystem->IsStationeryKind(fKind); }

VResult VFile::GetFileInfo(VCode& outKind, VCode& outCreator) const {
    outKind = outCreator = 0;
    platform::FileInfo info;
    if (const platform::FileError error = platform::GetFileInfo(fRef, info)) return MakeError(error);
    VText name;
    GetName(name);
    outKind = gSystem->GetVirtualKindFromMacKind(info.type, info.stationery, &name);
    outCreator = info.creator;
    return VE_OK;
}

VResult VFile::OpenAs(int32_t inMode) {
    const VResult result = Try(fOpenFile.Open(fRef, platform::Access(inMode)));
    // Modes 1 to 4 lie directly after FS_EXISTS, so mode 3 gives FS_EXISTS + 3. A failed attempt
    // leaves the status as it was, and Open can go on to the next mode.
    if (!result) fStatus = VPathStatus(FS_EXISTS + inMode);
    return result;
}

VResult VFile::Open(int32_t inMode) {
    if (!VCHECK(!IsOpen()) || !VCHECK(inMode >= 0 && inMode <= 4)) return VE_IN_USE;
    if (!Exists()) return VE_NOT_FOUND;
    if (inMode) return OpenAs(inMode);
    // Mode 0 takes the first mode that opens, from 4 down to 1; the separate errors are dropped
    // for one VE_OPEN_FAILED.
    for (int32_t mode = 4; mode >= 1; mode--)
        if (OpenAs(mode) == VE_OK) return VE_OK;
    return VE_OPEN_FAILED;
}

VResult VFile::Create(bool inReplace) {
    if (!VCHECK(!IsOpen())) return VE_IN_USE;
    const bool replacing = Exists();
    if (replacing && !inReplace) return VE_EXISTS;

    const VCode type = gSystem->GetMacKindFromVirtualKind(fKind);
    const platform::FileInfo info{type ? type : fKind, fCreator, IsStationery()};
    fStatus = FS_UNCHECKED;
    if (inReplace) {
        // The file counts as open once Replace succeeds, so no OpenAs follows. This road also
        // serves when nothing was there to replace, and a failure then keeps its own error.
        if (const VResult error = Try(fOpenFile.Replace(fRef, &info))) return replacing ? VE_REPLACE_FAILED : error;
        fStatus = FS_OPEN_RW;
        return VE_OK;
    }
    if (const VResult error = Try(platform::CreateFile(fRef, info))) return error;
    return OpenAs(3);
}

VResult VFile::Close(bool inReport) {
    if (!IsOpen()) return inReport ? VE_NOT_OPEN : VE_OK;
    const bool wasWriting = fStatus >= FS_OPEN_W;
    // A failed flush doesn't stop the close, and the status drops to FS_EXISTS whatever happened,
    // so the object counts as closed. The flush error outranks the close error, and the translator
    // completes only after both succeeded.
    const VResult flushed = wasWriting ? Try(fOpenFile.Flush()) : VE_OK;
    const VResult closed = Try(fOpenFile.Close());
    fStatus = FS_EXISTS;
    if (flushed) return flushed;
    if (closed) return VE_CLOSE_FAILED;
    if (wasWriting && fTranslator) fTranslator->Complete();
    return VE_OK;
}

VResult VFile::Delete() {
    if (!VCHECK(!IsOpen())) return VE_IN_USE;
    if (!Exists()) return VE_NOT_FOUND;
    fStatus = FS_UNCHECKED;
    return Try(platform::DeleteFile(fRef));
}

VResult VFile::Read(void* outBytes, uint32_t& ioCount) {
    if (IsOpen()) return ReadAt(outBytes, ioCount, fOpenFile.Position());
    ioCount = 0;
    return VE_NOT_OPEN;
}

VResult VFile::ReadAt(void* outBytes, uint32_t& ioCount, int64_t inPosition) {
    size_t count = std::exchange(ioCount, 0);
    // Bytes waiting in the writer's buffer must reach the file first, or this would read what
    // stood there before. The count is already 0, so an early return reports nothing read.
    if (const VResult error = fWriter ? fWriter->WriteBuffer() : VE_OK) return error;
    if (const VResult error = SetPos(inPosition)) return error;
    const VResult result = Try(fOpenFile.Read(outBytes, count));
    ioCount = uint32_t(count);
    return result == VE_OK || result == VE_STREAM_EOF ? result : VResult(VE_NOT_OPEN);
}

VResult VFile::Write(const void* inBytes, uint32_t inCount) {
    return fStatus >= FS_OPEN_W ? Try(fOpenFile.Write(inBytes, inCount)) : VResult(VE_READ_ONLY);
}

VResult VFile::WriteAt(const void* inBytes, uint32_t inCount, int64_t inPosition) {
    const VResult error = SetPos(inPosition);
    return error ? error : Write(inBytes, inCount);
}

int64_t VFile::GetPos() const { return VCHECK(IsOpen()) ? fOpenFile.Position() : -1; }

VResult VFile::SetPos(int64_t inPosition) {
    return VCHECK(IsOpen()) ? Try(fOpenFile.SetPosition(inPosition)) : VResult(VE_NOT_OPEN);
}

VResult VFile::SetSize(int64_t inSize) {
    return VCHECK(fStatus >= FS_OPEN_W) ? Try(fOpenFile.SetSize(inSize)) : VResult(VE_READ_ONLY);
}

int64_t VFile::GetSize() {
    if (fWriter) return fWriter->DoGetSize();
    if (IsOpen()) return fOpenFile.Size();
    return Exists() ? platform::FileSize(fRef) : -1;
}

VResult VFile::SetWriter(VFileStream* inWriter) {
    if (inWriter && fWriter && fWriter != inWriter) return VE_IN_USE;
    fWriter = inWriter;
    return VE_OK;
}

} // namespace oldpack
