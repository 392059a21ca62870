/*
 * Runs the system's dialogs for colours, alerts and files on behalf of the plug-in. The colour and
 * file dialogs are bracketed by the engine's BeginSystemDialog and EndSystemDialog, while alerts
 * go to the engine whole. For files, a filter object read from a resource describes the dialog,
 * ChooseFile turns it into a platform question and writes the chosen filter back, and the callers
 * then ask the filter object for the kind. A cancelled dialog gives null, an empty list or false.
 */
#include "Platform/desktop/Events.h"
#include "host/VEngine.h"
#include "system/VFile.h"
#include "system/VFileDialogFilter.h"
#include "system/VFolder.h"
#include "system/VSystem.h"

#include <algorithm>

namespace oldpack {

bool VSystem::PickColor(uint32_t& ioColor) {
    gEngine->BeginSystemDialog();
    const std::optional<uint32_t> color = platform::Desktop::Current().PickColor(ioColor);
    gEngine->EndSystemDialog();
    // Cancelling leaves the caller's colour as it was.
    ioColor = color.value_or(ioColor);
    return color.has_value();
}

void VSystem::Alert(const VString& inText) { gEngine->Alert(inText); }

void VSystem::AlertFromResource(VResourceFile& inFile, int16_t inList, int32_t inIndex) {
    gEngine->AlertFromResource(inFile, inList, inIndex);
}

static std::string ExtensionOf(VCode inKind) {
    std::string extension;
    // The four bytes are read from the highest down, and zeros and spaces are dropped: a code of
    // TXT and a zero gives txt. An unknown kind has code 0 and so gives an empty extension.
    for (const VCode code = gSystem->GetKindCodeFromVirtualKind(inKind); const int32_t shift : {24, 16, 8, 0})
        if (const char letter = char(code >> shift); letter > ' ')
            extension += letter >= 'A' && letter <= 'Z' ? char(letter + 32) : letter;
    return extension;
}

static std::optional<platform::FileAnswer> ChooseFile(VFileDialogFilter& ioDialog, const VFolder* inFolder,
                                                      platform::FileQuestion inQuestion) {
    constexpr int32_t stack = 12000;
    // Too little stack looks like a cancelled dialog to the callers.
    if (gEngine->GetFreeStack() < stack) return std::nullopt;
    inQuestion.message = ioDialog.GetMessage().CreateCFString();
    for (int32_t i = 1; i <= ioDialog.GetFilterCount(); i++) {
        const VFileFilter& filter = *ioDialog.GetNthFilter(i);
        // The test holds references to the filter and the dialog, so the question must not outlive
        // either of them.
        const auto shows = [&](const platform::FileRef& file) { return filter.Accepts(file, ioDialog); };
        inQuestion.types.push_back({filter.GetName().CreateCFString(), shows,
                                    inQuestion.saving ? ExtensionOf(filter.GetNthVirtualKind(1)) : ""});
    }
    // Filters count from 1 and the question's types from 0: default filter 3 becomes type 2, and
    // no default becomes the first type. The answer is shifted back by one below.
    inQuestion.type = size_t(std::max(ioDialog.GetDefaultFilter() - 1, 0));
    inQuestion.showsTypes = ioDialog.ShowsFilters();
    inQuestion.previews = ioDialog.ShowsPreviews();
    inQuestion.stationery = ioDialog.AllowsStationery();
    // A folder that doesn't exist as one is left out, and the question keeps its own default.
    if (inFolder && inFolder->GetRef().IsFolder()) inQuestion.folder = inFolder->GetRef();
    gEngine->BeginSystemDialog();
    const auto answer = platform::Desktop::Current().ChooseFile(inQuestion);
    gEngine->EndSystemDialog();
    if (answer) ioDialog.SetChosenFilter(int32_t(answer->type) + 1);
    return answer;
}

static std::optional<platform::FileAnswer> RunGetFileDialog(VResourceFile& inFile, int16_t inID, VCode& outKind,
                                                            const VFolder* inFolder, bool inSeveral) {
    VGetFileDialogFilter dialog(inFile, inID);
    // Several files need both the caller's wish and the resource's leave.
    auto answer = ChooseFile(dialog, inFolder, {.several = inSeveral && dialog.AllowsMultipleFiles()});
    // The kind follows from the filter that ChooseFile has just set, so it can be asked for only
    // now. After a cancel outKind keeps its value.
    if (answer) outKind = dialog.GetChosenKind();
    return answer;
}

std::unique_ptr<VFile> VSystem::SelectFileToOpen(VResourceFile& inFile, int16_t inID, VCode& outKind,
                                                 const VFolder* inFolder) {
    const auto answer = RunGetFileDialog(inFile, inID, outKind, inFolder, false);
    return answer ? std::make_unique<VFile>(answer->file) : nullptr;
}

std::vector<std::unique_ptr<VFile>> VSystem::SelectFilesToOpen(VResourceFile& inFile, int16_t inID, VCode& outKind,
                                                               const VFolder* inFolder) {
    const auto answer = RunGetFileDialog(inFile, inID, outKind, inFolder, true);
    std::vector<std::unique_ptr<VFile>> files;
    if (!answer) return files;
    // The answer keeps the first file apart from the others, so both have to be gathered.
    files.push_back(std::make_unique<VFile>(answer->file));
    for (const platform::FileRef& other : answer->others) files.push_back(std::make_unique<VFile>(other));
    return files;
}

std::unique_ptr<VFile> VSystem::SelectFileToSave(const VString& inName, VResourceFile& inFile, int16_t inID,
                                                 VCode& outKind, const VFolder* inFolder) {
    VPutFileDialogFilter dialog(inFile, inID);
    const auto answer = ChooseFile(dialog, inFolder, {.saving = true, .name = inName.CreateCFString()});
    const VFileFilter* filter = dialog.GetChosenFilter();
    // The filter supplies the new file's type and creator, so an answer without a chosen filter
    // counts as none, and outKind stays untouched.
    if (!answer || !filter) return nullptr;
    outKind = dialog.GetChosenKind();
    auto file = std::make_unique<VFile>(answer->file, filter->GetNthVirtualKind(1), filter->GetNthCreator(1));
    file->SetStationery(answer->stationery);
    return file;
}

} // namespace oldpack
