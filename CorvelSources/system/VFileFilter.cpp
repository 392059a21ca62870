/*
 * Decides whether one entry of a file dialog's filter list admits a file. Accepts reads the file's
 * type from disk, and AcceptsKind tests it, with the extension of the name, against the listed
 * kinds until one matches. The dialog has a say in when extensions count.
 */
#include "system/VFileFilter.h"

#include "Platform/files/Files.h"
#include "system/VFileDialogFilter.h"
#include "system/VSystem.h"

#include <algorithm>

namespace oldpack {

VFileFilter::VFileFilter(const VString& inName, VCode inKind, VCode inCreator) : fName(inName), fDefaultKind(inKind) {
    if (inKind) AddKind(inKind, inCreator);
}

void VFileFilter::AddKind(VCode inKind, VCode inCreator) {
    // An unknown kind is left out of the list yet can still become the default, which goes to the
    // first nonzero kind.
    if (gSystem->IsKnownKind(inKind)) fKinds.push_back({inKind, inCreator});
    if (!fDefaultKind) fDefaultKind = inKind;
}

VCode VFileFilter::GetNthVirtualKind(int32_t inIndex) const {
    return inIndex >= 1 && inIndex <= GetKindCount() ? fKinds[size_t(inIndex - 1)].kind : 0;
}

VCode VFileFilter::GetNthCreator(int32_t inIndex) const {
    return inIndex >= 1 && inIndex <= GetKindCount() ? fKinds[size_t(inIndex - 1)].creator : 0;
}

bool VFileFilter::Accepts(const platform::FileRef& inFile, const VFileDialogFilter& inDialog) const {
    platform::FileInfo info;
    if (platform::GetFileInfo(inFile, info)) return true; // opening it will tell
    return AcceptsKind(VText(inFile.Name()), info.type, inDialog);
}

bool VFileFilter::AcceptsKind(const VString& inName, VCode inSystemType, const VFileDialogFilter& inDialog) const {
    // With no kinds listed there is nothing to test, so every file passes.
    if (fKinds.empty()) return true;
    const std::vector<VCode>& extensionKinds = inDialog.GetExtensionKinds();
    const VCode extension = gSystem->GetExtensionCode(inName);
    return std::ranges::any_of(fKinds, [&](const Kind& entry) {
        if (entry.kind == VSystem::kAnyFile) return true;
        const bool isOfType = inSystemType == gSystem->GetMacKindFromVirtualKind(entry.kind);
        // The extension counts when the file has no type, when the dialog matches extensions, or
        // when the dialog lists this kind for it; otherwise the type alone decides.
        const bool byExtension = !inSystemType || inDialog.MatchesExtensions() ||
                                 std::ranges::find(extensionKinds, entry.kind) != extensionKinds.end();
        if (!byExtension) return isOfType;
        // Many kinds are plain text by their type: there the extension decides.
        const bool typeDecides = inSystemType != "TEXT"_code || entry.kind == "TEXT"_code;
        return (isOfType && typeDecides) || extension == gSystem->GetKindCodeFromVirtualKind(entry.kind);
    });
}

} // namespace oldpack
