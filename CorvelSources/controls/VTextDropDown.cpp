#include "controls/VTextDropDown.h"

#include "ControlResource.h"
#include "VDropWindow.h"
#include "core/VArrays.h"
#include "system/VSystem.h"

namespace oldpack {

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
    VDropDown::CopyFrom(inSource, inPainter);
    fListsFonts = static_cast<const VTextDropDown&>(inSource).fListsFonts;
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

// ---- Drawing ----

void VTextDropDown::DrawContent(VPainter& ioPainter, const VRect& inRect) {
    VText text;
    GetCommandValueText(text);
    if (const int32_t shown = fListsFonts && HasList() ? FindShown() : 0)
        gSystem->GetFontDisplayNames().GetString(text, nullptr, shown);
    DrawListRow(ioPainter, inRect, text, IsUsable() ? kNormalState : kDisabledState);
}

VTextDropDownList& VTextDropDown::CreateListView(VViewScroller& ioScroller, const VArrayValue& inChoices) {
    return ioScroller.Make<VTextDropDownList>(inChoices, fListsFonts);
}

} // namespace oldpack
