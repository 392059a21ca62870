/*
 * Brings pictures in from memory or files, writes them out, and offers the importable file types
 * to a file dialog. Both imports end in ImportDataAsPicture, which turns a failure into a result
 * code next to an empty optional. The image work itself is done by the platform layer.
 */
#include "graphics/VQuickTime.h"

#include "system/VFileDialogFilter.h"
#include "system/VPath.h"
#include "system/VSystem.h"

namespace oldpack {

void VQuickTime::ListImporters(VFileDialogFilter& ioDialog, VFileFilter& ioFilter) {
    for (const std::string& extension : platform::ImportableExtensions()) {
        VText name(u"picture.");
        name.AppendCString(extension.c_str(), kMacChars);
        // The name "picture." plus the extension, such as "picture.png", is looked up first; a
        // kind is registered from the extension's code just when that finds none.
        VCode kind = gSystem->GetVirtualKindFromMacKind(0, false, &name);
        if (!kind) {
            const VCode code = gSystem->GetExtensionCode(name);
            if (!code) continue; // longer than kinds can tell
            kind = gSystem->RegisterFileKind(code);
        }
        ioFilter.AddKind(kind);
        ioDialog.AddExtensionKind(kind);
    }
}

// The try block spans the whole function, so running out of memory while decoding becomes
// VE_NO_MEMORY and doesn't reach the caller as an exception.
std::optional<platform::PictureData> VQuickTime::ImportDataAsPicture(std::span<const uint8_t> inData,
                                                                     VResult& outResult) try {
    auto picture = platform::ImportImage(inData);
    outResult = picture ? VE_OK : VE_BAD_IMAGE;
    return picture;
} catch (const std::bad_alloc&) {
    outResult = VE_NO_MEMORY;
    return {};
}

std::optional<platform::PictureData> VQuickTime::ImportFileAsPicture(const VPath& inFile, VResult& outResult) {
    std::string bytes;
    const platform::FileError error = platform::ReadWholeFile(inFile.GetRef(), bytes);
    if (!error) return ImportDataAsPicture({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}, outResult);
    // Apart from lack of memory, a file that can't be read counts as a bad image.
    outResult = error == platform::kOutOfMemory ? VE_NO_MEMORY : VE_BAD_IMAGE;
    return {};
}

VResult VQuickTime::ExportPicture(std::span<const uint8_t> inPicture, const VPath& inFile, VCode inType) {
    // An empty picture is a success that leaves inFile untouched.
    if (inPicture.empty()) return VE_OK;
    const std::optional<std::string> bytes = platform::ExportImage(inPicture, inType);
    if (!bytes) return VE_BAD_IMAGE;
    if (const auto error = platform::ReplaceFile(inFile.GetRef(), bytes->data(), bytes->size()))
        return MakeError(error);
    platform::SetFileInfo(inFile.GetRef(), {.type = inType});
    return VE_OK;
}

} // namespace oldpack
