#include "controls/VTextDropDown.h"

#include "ControlResource.h"
#include "VDropWindow.h"
#include "controls/VFocusMgr.h"
#include "controls/VKeySwitch.h"
#include "core/VArrays.h"
#include "system/VSystem.h"

namespace oldpack {

VTextDropDown::VTextDropDown(VView* inParent, int32_t inCommand) : VEditControl(inParent, inCommand) {
    SetFocusable(true);
}

VTextDropDown::VTextDropDown(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand)
    : VTextDropDown(inParent) {
    const ControlResource resource(*this, inFile, "XDRP"_code, inID, inCommand);
    if (!resource) {
        SetBoundsRect({0, 0, 60, 20});
        return;
    }
    constexpr uint8_t editable = 0x80;
    if (const uint8_t lines = resource.GetByte(62)) fVisibleLines = lines;
    SetBoundsRect(resource.GetBounds());
    SetEditable(resource.GetByte(63) & editable);
    SetInputFilter(VInputFilter::Make(resource.GetWord(56)));
    VStr<255> title;
    resource.GetText(title, 20);
    SetTitle(title);
    ReadChoices(resource, inFile);
}

void VTextDropDown::CopyFrom(const VFrame& inSource, VPainter* inPainter) {
    VEditControl::CopyFrom(inSource, inPainter);
    const auto& source = static_cast<const VTextDropDown&>(inSource);
    fVisibleLines = source.fVisibleLines, fListsFonts = source.fListsFonts;
}

// Empty when they stand in the resource itself. Otherwise its first text says where they are.
static std::shared_ptr<VArrayValue> FindChoices(VResourceFile& inFile, VCode inKind, const VString& inFirst) {
    switch (inKind) {
    case "LONG"_code: return std::make_shared<VArrayLong>();
    case "REAL"_code: return std::make_shared<VArrayReal>();
    case "TEXT"_code: return std::make_shared<VArrayString>();
    case "STR#"_code:
        if (const int32_t number = inFirst.GetLong()) return inFile.NewStringList(int16_t(number));
        return inFirst.IsEmpty() ? nullptr : inFile.NewStringListByName(inFirst);
    case "RES#"_code: return inFirst.IsEmpty() ? nullptr : inFile.GetResourceNames(inFirst.GetOSType());
    default: return nullptr;
    }
}

void VTextDropDown::ReadChoices(const ControlResource& inResource, VResourceFile& inFile) {
    constexpr size_t entries = 68, entrySize = 66;
    constexpr uint8_t sorted = 0x10;
    const auto kind = VCode(inResource.GetLong(58));
    if (!GetBoundCommand()) return;
    if (kind == "FONT"_code || kind == "FNTT"_code) return SetListsFonts(true);
    const int32_t count = inResource.CountEntries(64, entries, entrySize);
    VStr<255> first;
    if (count > 0) inResource.GetText(first, entries, entrySize);
    std::shared_ptr<VArrayValue> choices = FindChoices(inFile, kind, first);
    if (!choices) return;
    if (choices->GetCount() == 0)
        for (int32_t i = 0; i < count; i++) {
            VStr<255> text;
            inResource.GetText(text, entries + size_t(i) * entrySize, entrySize);
            choices->Insert(i + 1, 1);
            choices->FromString(text, i + 1);
        }
    if (inResource.GetByte(63) & sorted) choices->SetSorted(true);
    if (GetBoundCommand()->IsValueNull()) {
        VText text;
        choices->GetString(text, nullptr, 1);
        GetBoundCommand()->SetValue(text, kRedrawLater);
    }
    GetBoundCommand()->SetChoiceList(std::move(choices));
}

void VTextDropDown::SetListsFonts(bool inFonts) {
    fListsFonts = inFonts;
    if (!inFonts || !GetBoundCommand()) return;
    GetBoundCommand()->SetChoiceList({std::shared_ptr<void>(), &gSystem->GetFontNames()}); // the system's, not owned
}

bool VTextDropDown::HasList() const {
    const VArrayValue* choices = GetBoundCommand() ? GetBoundCommand()->GetChoiceList() : nullptr;
    return choices && choices->GetCount() > 0;
}

// ---- Drawing ----

VRect VTextDropDown::GetArrowRect() const {
    const int32_t width = GetLookHandler().GetMetric(kDropDownArrowWidth);
    return {GetWidth() - width, 2, width - 2, GetHeight() - 4};
}

VRect VTextDropDown::GetContentRect() const { return {6, 2, GetArrowRect().left - 8, GetHeight() - 4}; }

void VTextDropDown::Draw(VPainter& ioPainter) {
    DrawFrame(ioPainter);
    const VRect arrow = GetArrowRect();
    DrawFramedTextBoxInRect(ioPainter, kDropDownArrowElement,
                            !IsUsable() ? kDisabledState
                            : fIsOpen   ? kPressedState
                                        : kNormalState,
                            arrow);
    if (!GetField() && GetBoundCommand()) DrawContent(ioPainter, {0, 0, arrow.left, GetHeight()});
}

void VTextDropDown::DrawContent(VPainter& ioPainter, const VRect& inRect) {
    VText text;
    GetCommandValueText(text);
    if (const int32_t shown = fListsFonts && HasList() ? FindShown() : 0)
        gSystem->GetFontDisplayNames().GetString(text, nullptr, shown);
    DrawListRow(ioPainter, inRect, text, IsUsable() ? kNormalState : kDisabledState);
}

// ---- The list ----

bool VTextDropDown::MouseDown(VClic&) {
    EndTip();
    if (IsUsable() && RequestFocus() && HasList()) OpenList();
    return true;
}

// What ended it may end the form, too.
void VTextDropDown::OpenList(const VKeySwitch* inFirst) {
    if (const auto last = PopUpList(inFirst)) platform::Desktop::Current().Dispatch(*last);
}

std::optional<platform::Event> VTextDropDown::PopUpList(const VKeySwitch* inFirst) {
    const VFrameRef self(*this);
    const std::shared_ptr<VArrayValue> choices = GetBoundCommand()->GetSharedChoiceList();
    const bool wasModified = GetField() && GetField()->IsModified();
    VText before;
    if (GetField()) GetField()->GetText(before);

    fIsOpen = true;
    Redraw(kRedrawNow);
    VDropWindow list(*this, *choices, wasModified ? FindTyped() : FindShown());
    if (inFirst) list.PressKey(*inFirst);
    const VDropWindow::Answer answer = list.Run();
    if (!self.Get()) return answer.last;
    fIsOpen = false;
    Redraw(kRedrawLater);

    if (answer.cancelled && GetField()) {
        GetField()->SetText(before);
        GetField()->SetModified(wasModified);
        GetField()->SelectAll();
    }
    if (answer.choice) TakeChoice(answer.choice);
    if (!self.Get()) return answer.last;
    const bool isRefused = !answer.cancelled && !answer.choice && !Commit();
    if (!self.Get() || isRefused) return answer.last;
    if (answer.leftBy && LeaveBy(*answer.leftBy)) return answer.last;
    if (!answer.cancelled || !GetField()) ReturnFocus();
    return answer.last;
}

void VTextDropDown::TakeChoice(int32_t inChoice) {
    VText text;
    GetBoundCommand()->GetChoiceList()->GetString(text, nullptr, inChoice);
    if (GetField()) GetField()->SetModified(false);
    GetBoundCommand()->SetValue(text, kRedrawLater);
    const VFrameRef self(*this);
    SendCommand();
    if (self.Get() && GetField()) GetField()->SelectAll();
}

void VTextDropDown::ApplyListSelection(int32_t inChoice) {
    if (!GetField() || !inChoice) return;
    VText text;
    GetBoundCommand()->GetChoiceList()->GetString(text, nullptr, inChoice);
    GetField()->SetText(text);
    GetField()->SelectAll();
}

// ---- Typing ----

int32_t VTextDropDown::FindShown() const {
    VText shown, text;
    GetCommandValueText(shown);
    const VArrayValue& choices = *GetBoundCommand()->GetChoiceList();
    for (int32_t i = 1; i <= choices.GetCount(); i++) {
        choices.GetString(text, nullptr, i);
        if (text.CompareTextOptionOff(shown) == 0) return i;
    }
    return 0;
}

int32_t VTextDropDown::FindTyped() const {
    VText typed, text;
    GetField()->GetText(typed);
    const VArrayValue* choices = HasList() && !typed.IsEmpty() ? GetBoundCommand()->GetChoiceList() : nullptr;
    for (int32_t i = 1; choices && i <= choices->GetCount(); i++) {
        choices->GetString(text, nullptr, i);
        if (text.BeginsWith(typed)) return i;
    }
    return 0;
}

// A word that is typed at the end is completed; numbers aren't, for 1 is as good as 10.
VFrame::KeyAnswer VTextDropDown::TypeInField(VKeySwitch& ioKey) {
    VNatifEditFrame& field = *GetField();
    const KeyAnswer answer = field.KeyDown(ioKey);
    const int32_t length = field.GetField().GetLength();
    const bool isAtEnd = field.GetField().GetSelection().begin == length;
    if (answer != kKeyHandled || !ioKey.GetCharacter() || !isAtEnd || field.GetInputFilter()) return answer;
    const int32_t found = FindTyped();
    if (!found) return answer;
    VText text;
    GetBoundCommand()->GetChoiceList()->GetString(text, nullptr, found);
    field.GetField().Complete(text.CreateCFString());
    field.Redraw(kRedrawNow);
    return answer;
}

// Keys that move in a list open it; what isn't typed into is looked up there.
bool VTextDropDown::OpensList(const VKeySwitch& inKey) const {
    if (inKey.GetModifiers() & VKeySwitch::kCommand || !HasList()) return false;
    switch (inKey.GetKeyCode()) {
    case kUpKey:
    case kDownKey:
    case kPageUpKey:
    case kPageDownKey: return true;
    case kHomeKey:
    case kEndKey: return !GetField();
    default: return !GetField() && inKey.GetCharacter();
    }
}

VFrame::KeyAnswer VTextDropDown::KeyDown(VKeySwitch& ioKey) {
    if (!HasFocus() || !IsShown() || !IsUsable()) return kKeyPassedOn;
    EndTip();
    if (OpensList(ioKey)) {
        const bool isTyped = ioKey.GetCharacter() && ioKey.GetKeyCode() != kSpaceKey;
        OpenList(isTyped ? &ioKey : nullptr);
        return kKeyHandled;
    }
    const KeyAnswer answer = GetField() ? TypeInField(ioKey) : kKeyPassedOn;
    return answer == kKeyPassedOn ? EndTyping(ioKey) : answer;
}

} // namespace oldpack
