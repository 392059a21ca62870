/*
 * Edits a copy of the tab stops and hands it to the document only when the dialog is accepted and
 * something differs. The selected stop is known by its position, fPosition, and not by its place
 * in the list. ObjectEvent changes the stops and then shows everything again, except after a
 * change of look or while a position is being typed, which a full update would overwrite. A
 * position that was typed but not added is taken up by SaveValues.
 */
#include "dialogs/xVergoTabulationsDialog.h"

#include "dialogs/xVergoDialogCommands.h"
#include "document/xVergoEditing.h"
#include "document/xVergoGeometry.h"
#include "system/VSystem.h"

#include <algorithm>

using namespace oldpack;

// No stop can be here, as ToPosition gives nothing below 0.
constexpr int32_t kNoTab = -1;

// Read in both directions: ShowLook finds the button of a kind, ChangeTab the kind of a button.
// The leaders below work the same way.
static constexpr struct {
    std::string_view name;
    xVergoTab::Kind kind;
} kTabKinds[] = {
    {"arbLeft", xVergoTab::kLeft},       {"arbCenter", xVergoTab::kCentred}, {"arbRight", xVergoTab::kRight},
    {"arbDecimal", xVergoTab::kDecimal}, {"arbVertSep", xVergoTab::kBar},
};
static constexpr struct {
    std::string_view name;
    uint8_t leader;
} kTabLeaders[] = {{"brbNone", 0}, {"brbContinuous", '_'}, {"brbDotted", '.'}, {"brbHatched", '-'}};

xVergoTabulationsDialog::xVergoTabulationsDialog(xVergoDocument& ioDocument, const xVergoTabs& inTabs,
                                                 int32_t inPosition)
    : xVergoDocumentDialog(ioDocument, "vgTabulations"), fTabs(inTabs), fPosition(inPosition) {}

// ---- Showing ----

bool xVergoTabulationsDialog::LoadValues() {
    VText format;
    fDocument.GetParams().GetUnitFormat(format);
    for (const char* name : {"ListTabs", "vPosition"}) SetObjectFormat(name, format);
    SetObjectMinValue("vPosition", 0);
    SetObjectMaxValue("vPosition", fDocument.GetParams().FromPoints(GetTextWidth()));
    ClearObjectList("ListTabs");
    int32_t item = 0;
    for (const xVergoTab& tab : fTabs.GetTabs())
        InsertObjectListReal("ListTabs", ++item, fDocument.GetParams().FromPoints(tab.position));
    ShowTab();
    return true;
}

void xVergoTabulationsDialog::ShowTab() {
    const xVergoTab* tab = GetSelected();
    // The distance from the first stop is the index: the third stop gives 2 and so item 3. Item 0
    // selects nothing.
    SetObjectLong("ListTabs", tab ? int32_t(tab - fTabs.GetTabs().data()) + 1 : 0);
    if (tab)
        ShowLength("vPosition", tab->position);
    else
        ClearObjectText("vPosition");
    // The field now shows the selected stop or nothing, so SaveValues must not take it for typed
    // input.
    fIsTyped = false;
    for (const char* name : {"butRemove", "butSet"}) SetObjectEnabled(name, tab != nullptr);
    SetObjectEnabled("bDeleteAll", fTabs.GetCount() > 0);
    ShowLook();
}

void xVergoTabulationsDialog::ShowLook() {
    const xVergoTab* tab = GetSelected();
    const auto show = [&](std::string_view name, bool isOn) {
        SetObjectLong(name, isOn);
        SetObjectEnabled(name, tab != nullptr);
    };
    // Any stop counts as custom until one of the listed leaders matches. A leader of ':' matches
    // none and is shown in vLeader.
    bool isCustom = tab != nullptr;
    for (const auto& [name, kind] : kTabKinds) show(name, tab && tab->kind == kind);
    for (const auto& [name, leader] : kTabLeaders) {
        const bool isOn = tab && tab->leader == leader;
        show(name, isOn);
        isCustom = isCustom && !isOn;
    }
    show("brbCustom", isCustom);
    ShowNothing("vLeader");
    if (!isCustom) return;
    SetObjectText("vLeader", VText(std::u16string(1, tab->leader)));
    SetObjectEnabled("vLeader", true);
}

// ---- Changing ----

bool xVergoTabulationsDialog::ChangeTab(std::string_view inName, xVergoTab& ioTab) {
    // True means that the control belongs to the look of a stop, even when the leader typed is
    // refused and nothing changes.
    for (const auto& [name, kind] : kTabKinds)
        if (inName == name) return ioTab.kind = kind, true;
    for (const auto& [name, leader] : kTabLeaders)
        if (inName == name) return ioTab.leader = leader, true;
    // A custom leader needs some character to begin with, which ShowLook then puts in vLeader for
    // the user to replace.
    if (inName == "brbCustom") return ioTab.leader = '*', true;
    if (inName != "vLeader") return false;
    VText text;
    GetObjectText(inName, text);
    const UniChar leader = text.GetUniCharAt(1);
    if (leader > UINT8_MAX)
        gSystem->Beep(); // a stop can't keep it
    else
        ioTab.leader = uint8_t(leader);
    return true;
}

void xVergoTabulationsDialog::ObjectEvent(std::string_view inName, int32_t) {
    const xVergoTab* selected = GetSelected();
    // The change is made in a copy, which line by line of the look is put back through AddTab at
    // the same position.
    xVergoTab tab = selected ? *selected : xVergoTab{};
    if (inName == "ListTabs") {
        const int32_t item = GetObjectLong(inName);
        fPosition = item > 0 && item <= fTabs.GetCount() ? fTabs.GetTab(item - 1).position : kNoTab;
    } else if (inName == "bDeleteAll") {
        fTabs.Clear();
    } else if (inName == "butRemove") {
        fTabs.RemoveTabAtPosition(fPosition);
        fPosition = kNoTab;
    } else if (inName == "butAdd") {
        AddTab();
    } else if (inName == "butSet") {
        MoveTab();
    } else if (selected && ChangeTab(inName, tab)) {
        fTabs.AddTab(tab);
        return ShowLook(); // a position that is being typed stays
    } else {
        // Once raised, this stays until ShowTab shows a stop again. Returning here leaves the
        // typed text alone.
        fIsTyped = fIsTyped || inName == "vPosition";
        return;
    }
    LoadValues();
}

// Who types a position and is done means it.
void xVergoTabulationsDialog::SaveValues() {
    const std::optional<int32_t> typed = GetTypedPosition();
    // Without these tests AddTab could go on to look for a free place and add a stop that nobody
    // asked for.
    if (fIsTyped && typed && !fTabs.FindTabAtPosition(*typed)) AddTab();
}

// An empty field has to differ from 0, which is a valid position.
std::optional<int32_t> xVergoTabulationsDialog::GetTypedPosition() {
    VText text;
    GetObjectText("vPosition", text);
    return text.IsEmpty() ? std::nullopt : std::optional(ToPosition(GetObjectReal("vPosition")));
}

int32_t xVergoTabulationsDialog::GetTextWidth() const {
    return GetAreaTextWidth(fDocument, fDocument.GetCurrentAreaNumber());
}

int32_t xVergoTabulationsDialog::ToPosition(double inValue) const {
    const xVergoDocParams& params = fDocument.GetParams();
    // Kept within the text, then taken to the document's unit and back. In a text 400 points wide,
    // 500 points lead to the same place as 400.
    return params.ConvertToPoints(params.FromPoints(std::clamp(params.ConvertToPoints(inValue), 0, GetTextWidth())));
}

// The new stop takes over the look of the selected one, if there is one, and becomes the selected
// one itself.
void xVergoTabulationsDialog::AddAt(int32_t inPosition) {
    const xVergoTab* selected = GetSelected();
    xVergoTab tab = selected ? *selected : xVergoTab{};
    tab.position = int16_t(inPosition);
    fTabs.AddTab(tab);
    fPosition = inPosition;
}

// Where the user says, or one step behind the last stop; from there back to the first free place.
void xVergoTabulationsDialog::AddTab() {
    constexpr double steps[] = {1, 0.5, 10}; // of centimetres, inches and points
    const std::optional<int32_t> typed = GetTypedPosition();
    if (fTabs.GetCount() == xVergoTabs::kMaxCount) return gSystem->Beep();
    if (typed && !fTabs.FindTabAtPosition(*typed)) return AddAt(*typed);

    const xVergoDocParams& params = fDocument.GetParams();
    int32_t base = fTabs.GetCount() ? fTabs.GetTabs().back().position : 0;
    // The first value only lets the loop begin. In points, with a text 105 wide and a last stop at
    // 105, the bases 105, 100 and 95 all end at 105, and base 90 tries 100. When 0 is taken too,
    // the loop ends in a beep.
    for (int32_t position = INT32_MAX; position > 0; base -= 5) {
        position = ToPosition(params.FromPoints(base) + steps[params.unit]);
        if (!fTabs.FindTabAtPosition(position)) return AddAt(position);
    }
    gSystem->Beep();
}

// Onto another stop it doesn't go: that one is selected.
void xVergoTabulationsDialog::MoveTab() {
    const xVergoTab* selected = GetSelected();
    if (!selected) return;
    const int32_t position = ToPosition(GetObjectReal("vPosition"));
    if (fTabs.FindTabAtPosition(position)) {
        // An unchanged position is no clash and passes without a sound.
        if (position != fPosition) gSystem->Beep();
    } else {
        // Copied before the removal, because selected points into the stops that are about to
        // change.
        xVergoTab tab = *selected;
        tab.position = int16_t(position);
        fTabs.RemoveTabAtPosition(fPosition);
        fTabs.AddTab(tab);
    }
    fPosition = position;
}

int32_t ShowTabulationsDialog(xVergoDocument& ioDocument, int32_t inPosition) {
    const xVergoTabs before = ioDocument.GetEngine().GetSharedTabs();
    xVergoTabulationsDialog dialog(ioDocument, before, inPosition);
    // Cancelled or unchanged, the document isn't touched.
    if (!dialog.RunCommand() || dialog.GetTabs() == before) return kDone;
    return ChangeTabs(ioDocument, before, dialog.GetTabs());
}
