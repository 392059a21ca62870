#include "Platform/desktop/Events.h"
#include "host/VEngine.h"
#include "system/VFile.h"
#include "system/VFileDialogFilter.h"
#include "system/VSystem.h"

#include <algorithm>

namespace oldpack {

bool VSystem::PickColor(uint32_t& ioColor) {
    gEngine->BeginSystemDialog();
    const std::optional<uint32_t> color = platform::Desktop::Current().PickColor(ioColor);
    gEngine->EndSystemDialog();
    ioColor = color.value_or(ioColor);
    return color.has_value();
}

void VSystem::Alert(const VString& inText) { gEngine->Alert(inText); }

void VSystem::AlertFromResource(VResourceFile& inFile, int16_t inList, int32_t inIndex) {
    gEngine->AlertFromResource(inFile, inList, inIndex);
}

static std::string ExtensionOf(VCode inKind) {
    std::string extension;
    for (const VCode code = gSystem->GetKindCodeFromVirtualKind(inKind); const int32_t shift : {24, 16, 8, 0})
        if (const char letter = char(code >> shift); letter > ' ')
            extension += letter >= 'A' && letter <= 'Z' ? char(letter + 32) : letter;
    return extension;
}

static std::optional<platform::FileAnswer> ChooseFile(VFileDialogFilter& ioDialog, platform::FileQuestion inQuestion) {
    constexpr int32_t stack = 12000;
    if (gEngine->GetFreeStack() < stack) return std::nullopt;
    inQuestion.message = ioDialog.GetMessage().CreateCFString();
    for (int32_t i = 1; i <= ioDialog.GetFilterCount(); i++) {
        const VFileFilter& filter = *ioDialog.GetNthFilter(i);
        const auto shows = [&](const platform::FileRef& file) { return filter.Accepts(file, ioDialog); };
        inQuestion.types.push_back({filter.GetName().CreateCFString(), shows,
                                    inQuestion.saving ? ExtensionOf(filter.GetNthVirtualKind(1)) : ""});
    }
    inQuestion.type = size_t(std::max(ioDialog.GetDefaultFilter() - 1, 0));
    gEngine->BeginSystemDialog();
    const auto answer = platform::Desktop::Current().ChooseFile(inQuestion);
    gEngine->EndSystemDialog();
    if (answer) ioDialog.SetChosenFilter(int32_t(answer->type) + 1);
    return answer;
}

std::unique_ptr<VFile> VSystem::SelectFileToOpen(VResourceFile& inFile, int16_t inID, VCode& outKind) {
    VGetFileDialogFilter dialog(inFile, inID);
    const auto answer = ChooseFile(dialog, {});
    if (!answer) return nullptr;
    outKind = dialog.GetChosenKind();
    return std::make_unique<VFile>(answer->file);
}

std::unique_ptr<VFile> VSystem::SelectFileToSave(const VString& inName, VResourceFile& inFile, int16_t inID,
                                                 VCode& outKind) {
    VPutFileDialogFilter dialog(inFile, inID);
    const auto answer =
        ChooseFile(dialog, {.saving = true, .message = {}, .name = inName.CreateCFString(), .types = {}});
    const VFileFilter* filter = dialog.GetChosenFilter();
    if (!answer || !filter) return nullptr;
    outKind = dialog.GetChosenKind();
    return std::make_unique<VFile>(answer->file, filter->GetNthVirtualKind(1), filter->GetNthCreator(1));
}

} // namespace oldpack
