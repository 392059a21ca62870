#include "area/xVergoMain.h"

#include "area/xVergoOutputPlugIn.h"
#include "area/xVergoPlugIn.h"
#include "menus/xVergoActions.h"
#include "spelling/xVergoWordCheck.h"
#include "text/xVergoResources.h"
#include "text/xVergoResults.h"
#include "text/xVergoWordCharacters.h"

#include "core/VScalars.h"
#include "host/VEngine.h"
#include "system/VResourceFile.h"
#include "system/VSystem.h"

#include <algorithm>
#include <exception>

using namespace oldpack;

// String lists, counted from the resource base.

constexpr int32_t kAreasClosedAlert = 16, kStackAlert = 18;

constexpr int32_t kFirstError = 1000, kLastError = 1101;

// What the options mean is the documents' business; those without a kind are theirs alone.
enum class OptionKind { kNone, kFlag, kFlagAndText, kNumber };
struct Option {
    OptionKind kind = OptionKind::kNone;
    int32_t initial = 0;
};
static constexpr std::array<Option, xVergoMain::kLastOption + 1> kOptions = {{
    {OptionKind::kFlag, 1},      // 0
    {OptionKind::kFlag, 1},      // 1
    {OptionKind::kFlag, 1},      // 2
    {},                          // 3
    {},                          // 4
    {OptionKind::kFlag, 1},      // 5
    {OptionKind::kFlagAndText},  // 6
    {OptionKind::kFlagAndText},  // 7
    {OptionKind::kNumber, 170},  // 8
    {OptionKind::kNumber, 80},   // 9
    {OptionKind::kFlag, 1},      // 10
    {OptionKind::kFlag, 1},      // 11
    {OptionKind::kFlag},         // 12
    {},                          // 13
    {},                          // 14
    {},                          // 15
    {OptionKind::kFlag},         // 16
    {OptionKind::kNumber, 3600}, // 17
    {OptionKind::kFlag},         // 18
}};

static OptionKind KindOfOption(int32_t inOption) {
    return inOption >= 0 && inOption <= xVergoMain::kLastOption ? kOptions[size_t(inOption)].kind : OptionKind::kNone;
}

bool xVergoMain::Init() {
    std::ranges::transform(kOptions, fOptions.begin(), &Option::initial);
    LoadSpellPreference();
    StartSpelling();
    SetWordCharacters(StResource(*gPlugInResFile, "UchA"_code, GetResourceBaseID()).Bytes());
    return true;
}

template <typename Area>
static std::unique_ptr<VArea> Create(int32_t inRoutine, QoAreaBlock& ioBlock) {
    return inRoutine == xVergoPlugIn::kRoutine ? std::make_unique<Area>(ioBlock) : nullptr;
}

std::unique_ptr<VArea> xVergoMain::CreatePlugIn(int32_t inRoutine, QoAreaBlock& ioBlock) {
    return Create<xVergoPlugIn>(inRoutine, ioBlock);
}
std::unique_ptr<VArea> xVergoMain::CreateDesignPlugIn(int32_t inRoutine, QoAreaBlock& ioBlock) {
    return Create<xVergoDesignPlugIn>(inRoutine, ioBlock);
}
std::unique_ptr<VArea> xVergoMain::CreateOutputPlugIn(int32_t inRoutine, QoAreaBlock& ioBlock) {
    return Create<xVergoOutputPlugIn>(inRoutine, ioBlock);
}
std::unique_ptr<VArea> xVergoMain::CreatePrintingPlugIn(int32_t inRoutine, QoAreaBlock& ioBlock) {
    return Create<xVergoPrintingPlugIn>(inRoutine, ioBlock);
}

int32_t xVergoMain::QueryAreaRoutine(int32_t inRoutine, QoAreaBlock&) { return inRoutine == 1 ? 12137 : 0; }

void xVergoMain::AreasClosed(int32_t) { ShowAlert(kAreasClosedAlert); }

void xVergoMain::ShowAlert(int32_t inIndex) const {
    gSystem->AlertFromResource(*gPlugInResFile, GetResourceBaseID() + kAlertTexts, inIndex);
}

// ---- Options ----

int32_t xVergoMain::GetOption(int32_t inOption, int16_t& outValue, VString& outText) const {
    if (KindOfOption(inOption) == OptionKind::kNone) return kBadOption;
    outValue = int16_t(fOptions[size_t(inOption)]);
    if (inOption == 6) outText.FromString(fOptionTexts[0]);
    return 0;
}

int32_t xVergoMain::SetOption(int32_t inOption, int32_t inValue, const VString& inText) {
    const OptionKind kind = KindOfOption(inOption);
    if (kind == OptionKind::kNone) return kBadOption;
    const bool flag = int16_t(inValue) != 0;
    fOptions[size_t(inOption)] = kind == OptionKind::kNumber ? inValue : flag;
    if (kind == OptionKind::kFlagAndText) {
        VString& text = fOptionTexts[inOption - 6];
        text.ClearText(false);
        if (flag) text.AppendString(inText);
    }
    return 0;
}

// Only forms that take input record what can be undone.
void xVergoMain::GiveOptions(xVergoDocument& ioDocument, VAreaKind inKind) const {
    xVergoDocumentOptions& options = ioDocument.GetOptions();
    options.askToSave = fOptions[0] && inKind != kOffscreenArea;
    options.blankPicture = fOptions[1];
    if (!fOptions[2] || inKind != kRuntimeArea) ioDocument.GetUndo().Suspend();
    options.hasLabel = fOptions[6];
    options.label.FromString(fOptionTexts[0]);
    options.hasTitle = fOptions[7];
    options.title.FromString(fOptionTexts[1]);
    options.minimumWidth = fOptions[8];
    options.minimumHeight = fOptions[9];
    options.saveTemplateInHost = fOptions[10];
    options.openTemplateInHost = fOptions[11];
    options.spellAsTyped = fOptions[16];
    options.restoreZoom = fOptions[18];
    options.keepsReferenceData = fOptions[12];
}

// A preference of one byte: whether words are checked as they are typed.
constexpr VCode kSpellPreference = "Lspl"_code;

void xVergoMain::LoadSpellPreference() {
    VResourceFile* preferences = GetPreferencesFile();
    if (!preferences) return;
    if (!preferences->ResourceExists(kSpellPreference, GetResourceBaseID())) return SaveSpellPreference(false);
    const StResource stored(*preferences, kSpellPreference, GetResourceBaseID());
    fOptions[16] = stored.Size() && stored.Data()[0];
}

void xVergoMain::SaveSpellPreference(bool inSpellAsTyped) {
    fOptions[16] = inSpellAsTyped;
    VResourceFile* preferences = GetPreferencesFile();
    if (!preferences) return;
    const uint8_t data = inSpellAsTyped;
    preferences->AddResource(kSpellPreference, GetResourceBaseID(), nullptr, &data, 1);
    preferences->Save();
}

constexpr VCode kConversionPreference = "CONV"_code; // there is one: the user has agreed for good

bool xVergoMain::AsksBeforeConverting() {
    VResourceFile* preferences = GetPreferencesFile();
    return fOptions[5] && !(preferences && preferences->ResourceExists(kConversionPreference, GetResourceBaseID()));
}

void xVergoMain::StopAskingBeforeConverting() {
    fOptions[5] = 0;
    VResourceFile* preferences = GetPreferencesFile();
    if (!preferences) return;
    preferences->AddResource(kConversionPreference, GetResourceBaseID(), nullptr, nullptr, 0);
    preferences->Save();
}

// ---- Areas, errors and methods ----

static xVergoArea* AsVergoArea(VArea* inArea) { return dynamic_cast<xVergoArea*>(inArea); }

xVergoDocument* xVergoMain::GetCurrentDocument() { return FindDocument(fCurrentArea); }

xVergoDocument* xVergoMain::ResolveArea(QoAreaRef inArea) {
    fCurrentArea = inArea;
    xVergoDocument* document = GetCurrentDocument();
    if (document) return document;
    fCurrentArea = 0;
    SetError(kNoSuchArea);
    return nullptr;
}

static int32_t Run(const std::function<int32_t(xVergoDocument&)>& inCommand, xVergoDocument& ioDocument) try {
    return inCommand(ioDocument);
} catch (const std::exception&) {
    return kNoMemory;
}

void xVergoMain::RunOnArea(QoAreaRef inArea, const std::function<int32_t(xVergoDocument&)>& inCommand) {
    xVergoDocument* document = ResolveArea(inArea);
    if (!document) return;
    document->GetUndo().ClosePending(); // what a program does is no typing
    document->BeginCommand();
    const int32_t code = Run(inCommand, *document);
    fCurrentArea = inArea; // a method that ran meanwhile may have used commands itself
    SetError(code);
    document->GetPresentation().Update();
    document->EndCommand();
}

void xVergoMain::SetError(int32_t inCode) {
    if (xVergoDocument* document = GetCurrentDocument()) document->SetLastError(inCode);
    if (!inCode || !fErrorMethod.CanRun() || !HasStackForMethod()) return;
    VStr<255> text;
    GetErrorText(inCode, text);
    const VLong area(fCurrentArea), code(inCode);
    fErrorMethod.Call({&area, &code, &text});
}

void xVergoMain::GetErrorText(int32_t inCode, VString& outText) const {
    outText.ClearText(false);
    if (inCode < kFirstError || inCode > kLastError) return;
    gPlugInResFile->GetString(outText, GetResourceBaseID() + kErrorTexts, inCode - kFirstError + 1);
}

bool xVergoMain::HasStackForMethod() const {
    constexpr int32_t kNeeded = 16000;
    if (gEngine->GetFreeStack() >= kNeeded) return true;
    ShowAlert(kStackAlert);
    return false;
}

static uint8_t ToMacChar(UniChar inChar) {
    uint8_t byte = 0;
    VStr<1>(std::u16string_view(&inChar, 1)).ToBytes(&byte, 1, kMacChars);
    return byte;
}

bool xVergoMain::CallEventMethod(QoAreaRef inArea, xVergoHostEvent inEvent, int16_t inExtra) {
    const auto number = int16_t(inEvent);
    xVergoArea* area = AsVergoArea(FindArea(inArea));
    xVergoMethod* method = area ? area->GetMethods().events.Find(number) : nullptr;
    if (!method) method = fMethods.events.Find(number);
    if (!method || !HasStackForMethod()) return false;

    if (inEvent == xVergoHostEvent::kKey) inExtra = ToMacChar(UniChar(inExtra));
    const VLong ref(inArea);
    const VWord shift(gSystem->IsShiftKeyDown()), option(gSystem->IsOptionKeyDown()),
        command(gSystem->IsCommandKeyDown()), event(number), extra(inExtra);
    return method->Ask({&ref, &shift, &option, &command, &event, &extra});
}

static int32_t GetModifiers() {
    constexpr int32_t command = 256, shift = 512, capsLock = 1024, option = 2048;
    return gSystem->IsCommandKeyDown() * command + gSystem->IsShiftKeyDown() * shift +
           gSystem->IsCapsLockDown() * capsLock + gSystem->IsOptionKeyDown() * option;
}

bool xVergoMain::CallActionMethod(QoAreaRef inArea, int32_t inCommand) {
    const int32_t number = FindActionOfCommand(inCommand);
    xVergoArea* area = AsVergoArea(FindArea(inArea));
    xVergoMethod& method = area && area->GetMethods().action.CanRun() ? area->GetMethods().action : fMethods.action;
    if (!number || !method.CanRun()) return false;
    if (!HasStackForMethod()) return true;
    const VLong ref(inArea), action(number), modifiers(GetModifiers());
    method.Call({&ref, &action, &modifiers});
    return true;
}

bool xVergoMain::CallCommandMethod(QoAreaRef inArea, int32_t inCommand) {
    xVergoArea* area = AsVergoArea(FindArea(inArea));
    xVergoMethod& method = area && area->GetMethods().command.CanRun() ? area->GetMethods().command : fMethods.command;
    if (!method.CanRun()) return false;
    if (!HasStackForMethod()) return true;
    const VLong ref(inArea), command(inCommand);
    method.Call({&ref, &command});
    return true;
}
