// What new documents begin with, and what the user's preferences keep of it.
#include "area/xVergoMain.h"
#include "document/xVergoDocumentProperties.h"
#include "system/VResourceFile.h"

#include <algorithm>

using namespace oldpack;
using O = xVergoOption;

// The kind decides how SetOption stores a value: flags end up as 0 or 1, numbers stay as given,
// and kNone stands for a number that isn't in the table.
enum class OptionKind { kNone, kFlag, kFlagAndText, kNumber };
// GetOption and SetOption refuse with kBadOption whatever isn't listed here, so a new option needs
// a row before a program can reach it. Each number is also the index into fOptions and has to fit
// that array. A row without a third value begins at 0.
static constexpr struct {
    int32_t number;
    OptionKind kind;
    int32_t initial = 0;
} kOptions[] = {
    {O::kAskToSave, OptionKind::kFlag, 1},
    {O::kFirstPagePicture, OptionKind::kFlag, 1},
    {O::kUndo, OptionKind::kFlag, 1},
    {O::kAskConversion, OptionKind::kFlag, 1},
    {O::kLabel, OptionKind::kFlagAndText},
    {O::kTitle, OptionKind::kFlagAndText},
    {O::kMinimumWidth, OptionKind::kNumber, 170},
    {O::kMinimumHeight, OptionKind::kNumber, 80},
    {O::kSaveTemplateInHost, OptionKind::kFlag, 1},
    {O::kOpenTemplateInHost, OptionKind::kFlag, 1},
    {O::kKeepReferenceData, OptionKind::kFlag},
    {O::kSpellAsTyped, OptionKind::kFlag},
    {O::kIdleInterval, OptionKind::kNumber, 3600},
    {O::kRestoreZoom, OptionKind::kFlag},
};

static OptionKind KindOfOption(int32_t inOption) {
    const auto found = std::ranges::find(kOptions, inOption, [](const auto& option) { return option.number; });
    return found == std::end(kOptions) ? OptionKind::kNone : found->kind;
}

void xVergoMain::InitOptions() {
    for (const auto& option : kOptions) fOptions[size_t(option.number)] = option.initial;
    // This comes after the loop, which would otherwise put kSpellAsTyped back to its initial 0.
    LoadSpellPreference();
}

int32_t xVergoMain::GetOption(int32_t inOption, int16_t& outValue, VString& outText) const {
    if (KindOfOption(inOption) == OptionKind::kNone) return kBadOption;
    outValue = int16_t(fOptions[size_t(inOption)]);
    if (inOption == O::kLabel) outText.FromString(fOptionTexts[0]);
    return 0;
}

int32_t xVergoMain::SetOption(int32_t inOption, int32_t inValue, const VString& inText) {
    const OptionKind kind = KindOfOption(inOption);
    if (kind == OptionKind::kNone) return kBadOption;
    // Only the low 16 bits decide: 2 is on, 65536 is off. An option of kind kNumber doesn't use
    // this and keeps all 32 bits.
    const bool flag = int16_t(inValue) != 0;
    fOptions[size_t(inOption)] = kind == OptionKind::kNumber ? inValue : flag;
    if (kind == OptionKind::kFlagAndText) {
        // The label has text 0 and the title text 1, as GiveOptions reads them, so kTitle has to
        // be the number right after kLabel.
        VString& text = fOptionTexts[inOption - O::kLabel];
        // The old text goes even when the option is switched off; otherwise GiveOptions would
        // still hand it to new documents.
        text.ClearText(false);
        if (flag) text.AppendString(inText);
    }
    return 0;
}

// Only forms that take input record what can be undone.
void xVergoMain::GiveOptions(xVergoDocument& ioDocument, VAreaKind inKind) const {
    // The values are written into the document's own options, so a later SetOption doesn't reach a
    // document that has been given them already.
    xVergoDocumentOptions& options = ioDocument.GetOptions();
    options.askToSave = fOptions[O::kAskToSave] && inKind != kOffscreenArea;
    options.firstPagePicture = fOptions[O::kFirstPagePicture];
    if (!fOptions[O::kUndo] || inKind != kRuntimeArea) ioDocument.GetUndo().Suspend();
    options.hasLabel = fOptions[O::kLabel];
    options.label.FromString(fOptionTexts[0]);
    options.hasTitle = fOptions[O::kTitle];
    options.title.FromString(fOptionTexts[1]);
    options.minimumWidth = fOptions[O::kMinimumWidth];
    options.minimumHeight = fOptions[O::kMinimumHeight];
    options.saveTemplateInHost = fOptions[O::kSaveTemplateInHost];
    options.openTemplateInHost = fOptions[O::kOpenTemplateInHost];
    options.spellAsTyped = fOptions[O::kSpellAsTyped];
    options.restoreZoom = fOptions[O::kRestoreZoom];
    options.keepsReferenceData = fOptions[O::kKeepReferenceData];
}

// ---- Preferences ----

// A preference of one byte: whether words are checked as they are typed.
constexpr VCode kSpellPreference = "Lspl"_code;

void xVergoMain::LoadSpellPreference() {
    VResourceFile* preferences = GetPreferencesFile();
    if (!preferences) return;
    // The first time there is nothing to read, so off is written as the preference, and
    // SaveSpellPreference sets the option as well.
    if (!preferences->ResourceExists(kSpellPreference, GetResourceBaseID())) return SaveSpellPreference(false);
    const StResource stored(*preferences, kSpellPreference, GetResourceBaseID());
    // The size is tested before the first byte is read, so an empty resource counts as off.
    fOptions[O::kSpellAsTyped] = stored.Size() && stored.Data()[0];
}

void xVergoMain::SaveSpellPreference(bool inSpellAsTyped) {
    // The option is set before the file is looked for and so holds for this session even without
    // preferences. SetOption, by contrast, changes the option and writes nothing to the file.
    fOptions[O::kSpellAsTyped] = inSpellAsTyped;
    VResourceFile* preferences = GetPreferencesFile();
    if (!preferences) return;
    const uint8_t data = inSpellAsTyped;
    preferences->AddResource(kSpellPreference, GetResourceBaseID(), nullptr, &data, 1);
    preferences->Save();
}

constexpr VCode kConversionPreference = "CONV"_code; // there is one: the user has agreed for good

bool xVergoMain::AsksBeforeConverting() {
    VResourceFile* preferences = GetPreferencesFile();
    // Either one silences the question. Once the resource exists, setting kAskConversion to 1
    // again doesn't bring it back.
    return fOptions[O::kAskConversion] &&
           !(preferences && preferences->ResourceExists(kConversionPreference, GetResourceBaseID()));
}

void xVergoMain::StopAskingBeforeConverting() {
    fOptions[O::kAskConversion] = 0;
    VResourceFile* preferences = GetPreferencesFile();
    if (!preferences) return;
    // The resource has no content, since AsksBeforeConverting looks only at whether it exists.
    preferences->AddResource(kConversionPreference, GetResourceBaseID(), nullptr, nullptr, 0);
    preferences->Save();
}
