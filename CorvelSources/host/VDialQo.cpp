/*
 * Runs a form of the host as a modal dialog and gives derived classes named access to its objects.
 * DoModal leads through filling lists, opening, the event loop and closing, while fState records
 * the stage reached. The host calls back through EventProc and UserObjectProc, which find the
 * dialog again by the owner pointer stored with the form. Changes made while the form is open are
 * gathered between a begin and an end call: Change and ChangeText begin the group, and the loop
 * and the callbacks end it.
 */
#include "host/VDialQo.h"

#include "core/VArrays.h"
#include "graphics/VPicture.h"
#include "host/VEngine.h"
#include "host/VPackage.h"
#include "system/VSystem.h"
#include "views/VFrame.h"

#include "Platform/desktop/Events.h"
#include "Platform/desktop/Windows.h"
#include "Platform/text/Unicode.h"

#include <algorithm>

namespace oldpack {

// Cuts the name to 255 UTF-16 units, so the closing zero always fits: "vList" fills places 0 to 4
// and gets its zero at 5. An empty name gives just the zero.
static void CopyFormName(std::string_view inName, char16_t (&outName)[256]) {
    const std::u16string name = platform::ToUTF16(inName).substr(0, 255);
    outName[name.copy(outName, 255)] = 0;
}

// The host keeps the bare address of this object as the form's owner, and FindDialog later checks
// that address against the list of open dialogs. The object must therefore stay at its place in
// memory until it is destroyed.
VDialQo::VDialQo(VFrame* inOwner, std::string_view inFormName) : fOwner(inOwner) {
    QoCallExBlock block;
    CopyFormName(inFormName, block.name);
    QoCallEx(kQoOpenForm, &block);
    // A failed call leaves 0 here, which makes Open return false later. fIsMissing is set only if
    // the host also raised flag1 with the error.
    fForm = block.error ? 0 : block.param1;
    fIsMissing = block.error && block.flag1;
    Ask(kQoSetFormOwner, {}, {.pointer = this});
    gEngine->GetOpenDialogs().AddTail(this);
}

// The form goes first, while the dialog is still listed, so that FindDialog can still find the
// dialog if the host calls back during the disposal.
VDialQo::~VDialQo() {
    Ask(kQoDisposeForm);
    gEngine->GetOpenDialogs().RemoveItem(this, true);
}

// ---- Running ----

bool VDialQo::DoModal(platform::WindowRef inParent, bool inKeepWindow) {
    // The owner gets this message and kDialogEnded as a pair. There is no early return between
    // them, so a dialog that fails to open sends both too.
    if (fOwner) fOwner->ReceiveMessage(nullptr, kDialogStarts, 0);
    fAccepted = false;
    // In this state BeginObjectAccess does nothing, so FillLists changes objects without the begin
    // and end calls.
    fState = kFilling;
    const bool isFilled = FillLists();
    fState = kBuilt;
    // Undone below under the same condition, with flag1 reversed. The two lines must stay matched.
    if (isFilled && inParent) Ask(kQoSetParentWindow, {}, {.flag1 = false, .param2 = inParent});
    fWasShown = isFilled && Open();
    if (fWasShown) Run();
    if (isFilled && inParent) Ask(kQoSetParentWindow, {}, {.flag1 = true, .param2 = inParent});
    AfterClose();
    // Emptying fPickers lets InstallFieldPicker set the same objects up again when the dialog is
    // run a second time.
    for (const std::string& picker : std::exchange(fPickers, {})) Ask(kQoReleaseFieldChooser, picker);
    // A kept window is only hidden, and fWindow goes on referring to it. Otherwise the form is
    // closed and fWindow is reset, so that Show and SetWindowRect don't look for the old window.
    if (fWasShown) Ask(inKeepWindow ? kQoHideForm : kQoCloseForm);
    fState = kBuilt;
    if (!inKeepWindow) fWindow = 0;
    if (fOwner) fOwner->ReceiveMessage(nullptr, kDialogEnded, 0);
    return fAccepted;
}

bool VDialQo::Open() {
    // The host gets the address of fSetup, so bounds given to SetWindowRect before opening are
    // passed along here.
    if (!fForm || Ask(kQoShowForm, {}, {.pointer = &fSetup}).error) return false;
    fState = kOpen;
    fWindow = Ask(kQoGetFormWindow).param2;
    return true;
}

// LoadValues can refuse by returning false, and then the dialog ends unaccepted. Otherwise each
// turn lets the host run the form until it reports a step, which FinishStep judges. SaveValues
// runs while the form is still open, since DoModal closes it only afterwards, so objects can still
// be read there.
void VDialQo::Run() {
    fRunning = LoadValues();
    EndObjectAccess();
    if (!fRunning) return;
    while (fRunning) {
        QoFormStep step;
        step.happened = EventProc;
        if (Ask(kQoRunForm, {}, {.pointer = &step}).error) {
            // A handler may have called Accept before the error came, so the answer has to be
            // taken back.
            fAccepted = false;
            return;
        }
        FinishStep(step);
        EndObjectAccess();
    }
    if (fAccepted) SaveValues();
}

// Others are the host's own.
static bool IsForDialog(std::string_view inName) { return !inName.empty() && !inName.starts_with('+'); }

// ObjectEvent comes first because it may call Accept, which clears fRunning; the host's own wish
// to close is then not judged again. If CanValidate refuses, fRunning stays true and the loop goes
// on. fAccepted is already true by then, but it is read only after the loop and set anew by the
// next closing step.
void VDialQo::FinishStep(const QoFormStep& inStep) {
    const std::string name = platform::ToUTF8(inStep.object);
    if (IsForDialog(name)) ObjectEvent(name, inStep.page);
    if (!fRunning || !inStep.closes) return;
    fAccepted = !inStep.cancelled;
    fRunning = !(fAccepted ? CanValidate(name, inStep.page) : CanCancel(name, inStep.page));
}

// Ends the dialog from within a handler. CanValidate is not asked on this way out.
void VDialQo::Accept() {
    Ask(kQoAcceptForm);
    fRunning = false;
    fAccepted = true;
}

void VDialQo::Show(bool inShow) {
    if (platform::Window* window = platform::Desktop::Current().FindWindow(fWindow)) window->SetVisible(inShow);
}

// Moves the window as far from the line as the screen allows, preferring the bottom. On a screen
// from 0 to 800, a window 200 high at 300 covers a line from 400 to 420: below is 462, 662 fits,
// and the top becomes 600. With the line at 700 to 720 and the window at 560, 962 doesn't fit;
// above is 488, so the top becomes 30. If neither side has room, the top stays.
void VDialQo::KeepClearOf(const VRect& inLine) {
    constexpr int32_t frame = 30, gap = 12; // the window's title stands above its bounds
    const platform::Window* window = platform::Desktop::Current().FindWindow(fWindow);
    if (!window) return;
    VRect bounds(window->GetBounds());
    if (inLine.GetBottom() <= bounds.top - frame || inLine.top >= bounds.GetBottom()) return;
    const VRect screen = gSystem->GetGreatestDevice(bounds);
    const int32_t below = inLine.GetBottom() + gap + frame, above = inLine.top - gap - bounds.height;
    if (below + bounds.height <= screen.GetBottom())
        bounds.top = screen.GetBottom() - bounds.height;
    else if (above - frame >= screen.top)
        bounds.top = screen.top + frame;
    SetWindowRect(bounds);
}

// Keeps the bounds for the next opening as well as moving a window that is there now.
void VDialQo::SetWindowRect(const VRect& inRect) {
    const auto [left, top, right, bottom] = inRect.ToPlatform();
    fSetup.bounds = {left, top, right, bottom};
    if (platform::Window* window = platform::Desktop::Current().FindWindow(fWindow))
        window->SetBounds({left, top, right, bottom});
}

// ---- Calls of the host ----

// Null when the dialog is gone.
VDialQo* VDialQo::FindDialog(QoForm inForm) {
    // The owner pointer is only compared with the list until it is found there, as the dialog it
    // refers to may have been destroyed.
    QoCallExBlock block{.param1 = inForm};
    QoCallEx(kQoGetFormOwner, &block);
    auto* dialog = static_cast<VDialQo*>(block.pointer);
    return dialog && gEngine->GetOpenDialogs().Find(dialog) ? dialog : nullptr;
}

void VDialQo::EventProc(QoForm inForm, const char16_t* inObject, QoFormEvent inEvent) {
    VDialQo* dialog = FindDialog(inForm);
    const std::string name = platform::ToUTF8(inObject);
    if (!dialog || !IsForDialog(name)) return;
    // The event doesn't carry the page, so it is asked for here, once for both handlers.
    const int32_t page = dialog->Ask(kQoGetFormPage).param2;
    if (inEvent == kQoValueChanged) dialog->DataChanged(name, page);
    if (inEvent == kQoDoubleClicked) dialog->DoubleClick(name, page);
    dialog->EndObjectAccess();
}

// An area of a dialog lives with the others of the package.
void VDialQo::UserObjectProc(QoForm inForm, QoAreaBlock& ioBlock) {
    VDialQo* dialog = FindDialog(inForm);
    if (ioBlock.event->what == kQoInitArea) {
        if (!dialog) return;
        // The name comes with a length and is taken by it, not up to a closing zero. Without a
        // dialog or an area nothing is registered and the event isn't passed on.
        std::unique_ptr<VArea> area =
            dialog->CreateUserArea(platform::ToUTF8({ioBlock.name->characters, size_t(ioBlock.name->length)}), ioBlock);
        if (!area) return;
        *ioBlock.area = gPackage->AddArea(std::move(area));
    }
    // Events other than the first are passed on even when the dialog is no longer found.
    gPackage->DispatchAreaEvent(ioBlock);
    if (dialog) dialog->EndObjectAccess(); // clicks there may change other objects
}

// Sets param1 to the form, overwriting what the caller put there, so arguments travel in the other
// members. The block is a copy, and the answer is read from the one returned. An empty name is
// used for calls about the form as a whole.
QoCallExBlock VDialQo::Ask(QoFormSelector inSelector, std::string_view inName, QoCallExBlock inBlock) {
    inBlock.param1 = fForm;
    CopyFormName(inName, inBlock.objectName);
    QoCallEx(inSelector, &inBlock);
    return inBlock;
}

QoCallExBlock VDialQo::Change(QoFormSelector inSelector, std::string_view inName, QoCallExBlock inBlock) {
    // The first change in an open form starts the group, later ones join it. Three setters called
    // in one handler cost one begin and one end call.
    BeginObjectAccess();
    return Ask(inSelector, inName, std::move(inBlock));
}

// Does the work of Ask for selectors of the other entry point, whose block holds the object's name
// in name2.
QoCallBlock VDialQo::AskText(QoFormTextSelector inSelector, std::string_view inName, QoCallBlock inBlock) {
    inBlock.param1 = fForm;
    CopyFormName(inName, inBlock.name2);
    QoCall(inSelector, &inBlock);
    return inBlock;
}

void VDialQo::ChangeText(QoFormTextSelector inSelector, std::string_view inName, const VString& inText,
                         int32_t inIndex) {
    BeginObjectAccess();
    // The block holds just a pointer into this string, which must therefore live until AskText
    // returns.
    const std::u16string text = inText.CreateCFString();
    AskText(inSelector, inName, {.textValue = {int32_t(text.size()), text.data()}, .param2 = inIndex});
}

void VDialQo::BeginObjectAccess() {
    if (fState != kOpen) return;
    fState = kChanging;
    Ask(kQoBeginObjectAccess);
}

void VDialQo::EndObjectAccess() {
    if (fState != kChanging) return;
    fState = kOpen;
    Ask(kQoEndObjectAccess);
}

// ---- Objects ----

int32_t VDialQo::GetObjectLong(std::string_view inName) { return Ask(kQoGetObjectLong, inName).param2; }
double VDialQo::GetObjectReal(std::string_view inName) { return Ask(kQoGetObjectReal, inName).real; }

void VDialQo::GetObjectText(std::string_view inName, VString& outText) {
    // The text belongs to the host's side and is released once it has been copied out.
    HostText text = AskText(kQoGetObjectText, inName).textValue;
    VEngine::HostTextToString(text, outText);
    gEngine->ReleaseHostText(text);
}

VRect VDialQo::GetObjectRect(std::string_view inName) {
    QoRect rect;
    Ask(kQoGetObjectRect, inName, {.pointer = &rect});
    // The host gives four edges, VRect wants a size: 10, 20, 110, 50 becomes left 10, top 20,
    // width 100, height 30.
    return {rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top};
}

void VDialQo::SetObjectLong(std::string_view inName, int32_t inValue) {
    Change(kQoSetObjectLong, inName, {.param2 = inValue});
}
void VDialQo::SetObjectReal(std::string_view inName, double inValue) {
    Change(kQoSetObjectReal, inName, {.real = inValue});
}
void VDialQo::SetObjectText(std::string_view inName, const VString& inText) {
    ChangeText(kQoSetObjectText, inName, inText);
}
void VDialQo::ClearObjectText(std::string_view inName) { SetObjectText(inName, VText()); }
void VDialQo::SetObjectTitle(std::string_view inName, const VString& inText) {
    ChangeText(kQoSetObjectTitle, inName, inText);
}

void VDialQo::SetObjectFormat(std::string_view inName, const VString& inFormat) {
    QoCallExBlock block;
    // The format travels in name, while Ask puts the object's name into objectName, so the two
    // don't collide.
    inFormat.ToUniChars(block.name, 256);
    Change(kQoSetObjectFormat, inName, block);
}

void VDialQo::SetObjectMinValue(std::string_view inName, double inValue) {
    Change(kQoSetObjectMinimum, inName, {.real = inValue});
}
void VDialQo::SetObjectMaxValue(std::string_view inName, double inValue) {
    Change(kQoSetObjectMaximum, inName, {.real = inValue});
}
void VDialQo::SetObjectEnabled(std::string_view inName, bool inEnabled) {
    Change(kQoSetObjectEnabled, inName, {.flag1 = inEnabled});
}
void VDialQo::SetObjectEnterable(std::string_view inName, bool inEnterable) {
    Change(kQoSetObjectEnterable, inName, {.flag1 = inEnterable});
}
void VDialQo::SetObjectVisible(std::string_view inName, bool inVisible) {
    Change(kQoSetObjectVisible, inName, {.flag1 = inVisible});
}
void VDialQo::SetObjectMixed(std::string_view inName) { Change(kQoSetObjectMixed, inName, {.flag1 = true}); }

// No picture, or one without data, sends handle 0. A handle made here remains this method's to
// dispose of after the call.
void VDialQo::SetObjectPicture(std::string_view inName, const VPicture* inPicture) {
    const VImageData* data = inPicture ? inPicture->GetData() : nullptr;
    const platform::PictureData picture = data ? data->ToPict() : platform::PictureData();
    const QoHandle handle = picture.empty() ? 0 : platform::NewHandle(picture.data(), picture.size());
    Change(kQoSetObjectPicture, inName, {.handle = handle});
    platform::DisposeHandle(handle);
}

void VDialQo::RedrawObject(std::string_view inName) {
    // Relies on the order of the state values: in those below kOpen the request is dropped.
    if (fState >= kOpen) Change(kQoRedrawObject, inName);
}
void VDialQo::GotoPage(int32_t inPage) { Change(kQoSetFormPage, {}, {.param2 = inPage}); }

// ---- Lists ----

int32_t VDialQo::GetObjectListSize(std::string_view inName) { return Ask(kQoCountListItems, inName).param2; }

void VDialQo::GetArrayItemText(std::string_view inName, int32_t inIndex, VString& outText) {
    HostText text = AskText(kQoGetListItem, inName, {.param2 = inIndex}).textValue;
    VEngine::HostTextToString(text, outText);
    gEngine->ReleaseHostText(text);
}

void VDialQo::ClearObjectList(std::string_view inName) { ChangeText(kQoClearList, inName, VText()); }

void VDialQo::SetObjectListItem(std::string_view inName, int32_t inIndex, const VString& inText) {
    ChangeText(kQoSetListItem, inName, inText, inIndex);
}

void VDialQo::SetObjectListItemColor(std::string_view inName, int32_t inIndex, uint32_t inColor) {
    Change(kQoSetListItemColor, inName, {.param2 = inIndex, .param3 = int32_t(inColor)});
}

void VDialQo::SetObjectListFromArray(std::string_view inName, const VArrayString& inTexts) {
    ClearObjectList(inName);
    // Items count from 1. An entry without a string is passed over, and the following ones keep
    // their own index.
    for (int32_t i = 1; i <= inTexts.GetCount(); i++)
        if (const VString* text = inTexts.GetStringRef(i)) SetObjectListItem(inName, i, *text);
}

void VDialQo::SetObjectListFromResource(std::string_view inName, int16_t inList) {
    Change(kQoFillListFromResource, inName, {.param2 = int32_t("STR#"_code), .param3 = inList});
}

void VDialQo::SetObjectListToTables(std::string_view inName, bool inAsShown) {
    Change(kQoFillListWithTables, inName, {.flag1 = inAsShown});
}

void VDialQo::InsertObjectListReal(std::string_view inName, int32_t inIndex, double inValue) {
    Change(kQoInsertListReal, inName, {.param2 = inIndex, .real = inValue});
}

void VDialQo::DeleteObjectListItems(std::string_view inName, int32_t inFirst, int32_t inCount) {
    Change(kQoDeleteListItems, inName, {.param2 = inFirst, .param3 = inCount});
}

// ---- Fields of tables, areas ----

void VDialQo::InstallFieldPicker(std::string_view inName) {
    // A second call for the same object does nothing. The name is remembered because DoModal must
    // release each chooser when the dialog ends.
    if (std::ranges::find(fPickers, inName) != fPickers.end()) return;
    Change(kQoSetUpFieldChooser, inName);
    fPickers.emplace_back(inName);
}

void VDialQo::SetPickerSelection(std::string_view inName, int16_t inTable, int16_t inField) {
    Change(kQoSelectField, inName, {.table = inTable, .field = inField});
}

void VDialQo::GetPickerSelection(std::string_view inName, int16_t& outTable, int16_t& outField) {
    const QoCallExBlock block = Ask(kQoGetChosenField, inName);
    outTable = block.table;
    outField = block.field;
}

void VDialQo::InstallUserObject(std::string_view inName) {
    QoUserObject object{UserObjectProc};
    Change(kQoInstallUserObject, inName, {.pointer = &object});
}

} // namespace oldpack
