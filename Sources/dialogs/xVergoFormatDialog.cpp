/*
 * Runs a format dialog from the tables of its form: boxes and menus are found by name, and each is
 * tied to a property. ObjectEvent offers an event to the handlers in turn; the one that knows the
 * name changes fFormat, and ShowValues then writes all controls again. A value counts only while
 * its state is set, and controls show an unset one as mixed or empty. GetChanges compares the
 * result with the format from the start, and GetSettings turns that into a list for the text.
 */
#include "dialogs/xVergoFormatDialog.h"

#include "document/xVergoDescriptions.h"
#include "text/xVergoResources.h"

#include <algorithm>

using namespace oldpack;

// ---- What is chosen ----

std::vector<xVergoSetting> xVergoFormatChoice::GetSettings() const {
    std::vector<xVergoSetting> settings;
    // Ids from kEndOfParagraphProperties on are left out even if their states are set.
    for (int32_t id = 0; id < kEndOfParagraphProperties; id++)
        if (states[id]) settings.push_back({id, properties.GetProperty(id)});
    return settings;
}

xVergoFormatChoice GetSelectedFormat(const xVergoDocument& inDocument) {
    const xVergoEngine& text = inDocument.GetEngine();
    // The values are those for typing, the states those of the whole selection; a value whose
    // state is off isn't to be relied on.
    return {text.GetTypingProperties(), text.GetSelectionStates()};
}

xVergoFormatChoice xVergoFormatDialog::GetChanges() const {
    xVergoFormatChoice changes{fFormat.properties, xVergoPropertiesStates()};
    // Bold that was mixed and is now 1 counts as a change; bold that was 1 and still is doesn't. A
    // property switched off isn't reported either, so the text keeps what it has.
    for (const int32_t id : fForm.properties)
        changes.states[id] = fFormat.Has(id) && !fInitial.Has(id, fFormat.properties.GetProperty(id));
    return changes;
}

// ---- Menus ----

static bool HasColors(const xVergoFormatMenu& inMenu) {
    return inMenu.kind == xVergoFormatMenu::kColors || inMenu.kind == xVergoFormatMenu::kLineColors;
}

void xVergoFormatDialog::ShowMenu(const xVergoFormatMenu& inMenu) {
    if (!fFormat.Has(inMenu.property)) return SetObjectLong(inMenu.name, 0);
    const int32_t value = fFormat.properties.GetProperty(inMenu.property);
    if (HasColors(inMenu)) return ShowColor(inMenu.name, inMenu.values, value);
    // Items count from 1: the value 3 in {0, 1, 2, 3, 4} shows item 4. A value that isn't listed
    // gives the number after the last one, which is "Other" in a menu that has it.
    SetObjectLong(inMenu.name, int32_t(std::ranges::find(inMenu.values, value) - inMenu.values.begin()) + 1);
}

bool xVergoFormatDialog::ChooseOther(const xVergoFormatMenu& inMenu, int32_t& ioValue) {
    const std::optional<int32_t> color = PickColor(fFormat.properties, inMenu.property);
    // Cancelling the picker leaves the value as it was.
    ioValue = color.value_or(ioValue);
    return color.has_value();
}

bool xVergoFormatDialog::ChangeMenu(std::string_view inName) {
    const auto menu = std::ranges::find(fForm.menus, inName, &xVergoFormatMenu::name);
    if (menu == fForm.menus.end()) return false;
    const int32_t item = GetObjectLong(inName);
    // No item takes the property out, an item within the values sets its value, and one beyond
    // them asks for another. With three values, item 2 sets the second and item 4 asks.
    if (item < 1) {
        fFormat.states[menu->property] = false;
    } else if (size_t(item) <= menu->values.size()) {
        fFormat.Set(menu->property, menu->values[size_t(item) - 1]);
    } else {
        int32_t value = fFormat.properties.GetProperty(menu->property);
        if (ChooseOther(*menu, value)) fFormat.Set(menu->property, value);
    }
    // True after a cancelled choice too, so the menu goes back from "Other" to the value that
    // holds.
    return true;
}

// ---- Boxes ----

// Off takes away the value that the box stands for.
bool xVergoFormatDialog::ChangeBox(std::string_view inName) {
    const auto box = std::ranges::find(fForm.boxes, inName, &xVergoFormatBox::name);
    if (box == fForm.boxes.end()) return false;
    const int32_t state = GetObjectLong(inName);
    // 2 is the mixed state and takes the property out. Otherwise a ticked box sets its own value
    // and a cleared one sets 0, for the whole property even when several boxes share it.
    if (state == 2)
        fFormat.states[box->property] = false;
    else
        fFormat.Set(box->property, state ? box->value : 0);
    return true;
}

// ---- All of them ----

bool xVergoFormatDialog::FillLists() {
    for (const xVergoFormatMenu& menu : fForm.menus) {
        if (HasColors(menu)) FillColors(menu.name, menu.values);
        if (menu.kind == xVergoFormatMenu::kOtherValues) AddOther(menu.name);
        if (menu.kind != xVergoFormatMenu::kLineColors) continue;
        VText asText;
        GetPlugInText(kLabelTexts, kAsTextLabel, asText);
        // The last value of such a menu has to be the one for no colour, since its item gets this
        // label: with 11 values that is item 11.
        SetObjectListItem(menu.name, int32_t(menu.values.size()), asText); // in place of none
    }
    return true;
}

bool xVergoFormatDialog::LoadValues() {
    // Boxes have to allow the mixed state before ShowValues may give them a 2.
    for (const xVergoFormatBox& box : fForm.boxes) SetObjectMixed(box.name);
    ShowValues();
    return true;
}

void xVergoFormatDialog::ShowValues() {
    for (const xVergoFormatBox& box : fForm.boxes)
        SetObjectLong(box.name, fFormat.Has(box.property) ? fFormat.Has(box.property, box.value) : 2);
    for (const xVergoFormatMenu& menu : fForm.menus) ShowMenu(menu);
    ShowOthers();
}

bool xVergoFormatDialog::PressButton(std::string_view inName) {
    const bool isDefault = inName == "butDefault";
    if (inName == "butRevert") return Revert(), true;
    if (!isDefault && inName != "butNone") return false;
    const xVergoProperties defaults;
    for (const int32_t id : fForm.properties) {
        // The default button writes default values and sets all states; the other one only clears
        // the states and leaves the values.
        if (isDefault) fFormat.properties.SetProperty(id, defaults.GetProperty(id));
        fFormat.states[id] = isDefault;
    }
    return true;
}

void xVergoFormatDialog::ObjectEvent(std::string_view inName, int32_t) {
    // The order stops at the first handler that answers true; a name that none knows changes
    // nothing and redraws nothing.
    if (PressButton(inName) || ChangeBox(inName) || ChangeMenu(inName) || ChangeOther(inName)) ShowValues();
}
