// What the dialogs for characters, paragraphs and borders share. They edit some properties, and which of them are set:
// one that isn't, because a selection has several values or the user wants none, stays as it is in the text. Its
// control shows that: a box is mixed, a menu or field empty.
//
//     xVergoFontDialog dialog(document, GetSelectedFormat(document));
//     if (dialog.DoModal()) SetProperties(document, dialog.GetChanges().GetSettings());
#pragma once

#include "dialogs/xVergoDocumentDialog.h"
#include "document/xVergoEditing.h"

struct xVergoFormatChoice {
    xVergoProperties properties;
    xVergoPropertiesStates states{};

    bool Has(int32_t inID) const { return states[inID]; }
    bool Has(int32_t inID, int32_t inValue) const { return states[inID] && properties.GetProperty(inID) == inValue; }
    void Set(int32_t inID, int32_t inValue) {
        properties.SetProperty(inID, inValue);
        states[inID] = true;
    }
    std::vector<xVergoSetting> GetSettings() const;
};
xVergoFormatChoice GetSelectedFormat(const xVergoDocument& inDocument);

// What a form has for them that needs nothing more said.
struct xVergoFormatBox { // can be mixed; several may share a property, of which each stands for a value
    std::string_view name;
    int32_t property, value = 1;
};
struct xVergoFormatMenu {
    enum Kind : uint8_t { kNames, kColors, kLineColors, kOtherValues }; // all but the first end with "Other"

    std::string_view name;
    int32_t property;
    std::span<const int32_t> values; // of its items
    Kind kind = kNames;
};
struct xVergoFormatForm {
    std::string_view name;
    std::span<const int32_t> properties; // all that it edits
    std::span<const xVergoFormatBox> boxes;
    std::span<const xVergoFormatMenu> menus;
};

class xVergoFormatDialog : public xVergoDocumentDialog {
public:
    const xVergoFormatChoice& GetFormat() const { return fFormat; }
    xVergoFormatChoice GetChanges() const; // what is set otherwise than at first

protected:
    xVergoFormatDialog(xVergoDocument& ioDocument, const xVergoFormatForm& inForm, const xVergoFormatChoice& inFormat)
        : xVergoDocumentDialog(ioDocument, inForm.name), fFormat(inFormat), fForm(inForm), fInitial(inFormat) {}

    bool FillLists() override;
    bool LoadValues() override;

    // For the form's other objects. All values are shown anew after a change.
    virtual void ShowOthers() {}
    virtual bool ChangeOther(std::string_view inName) { return false; } // whether it changed something
    virtual void Revert() { fFormat = fInitial; }
    virtual bool ChooseOther(const xVergoFormatMenu& inMenu, int32_t& ioValue); // false: cancelled

    xVergoFormatChoice fFormat;

private:
    void ObjectEvent(std::string_view inName, int32_t inPage) final;
    bool PressButton(std::string_view inName);
    bool ChangeBox(std::string_view inName);
    bool ChangeMenu(std::string_view inName);
    void ShowValues();
    void ShowMenu(const xVergoFormatMenu& inMenu);

    const xVergoFormatForm& fForm;
    const xVergoFormatChoice fInitial;
};
