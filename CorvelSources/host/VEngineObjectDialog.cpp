/*
 * Lets the user choose a field or type a variable or expression, along with a format for its
 * value. The dialog works on copies of the object's settings: the constructor takes them,
 * ObjectEvent updates them as the user acts, and SaveValues writes them back only on acceptance.
 * After each handled event ShowFormats rebuilds the format list for the current choice, and
 * ChooseFormat turns a picked or typed text into the settings that stand for it.
 */
#include "host/VEngineObjectDialog.h"

#include "core/VArrays.h"
#include "host/VDialQo.h"
#include "host/VEngineObject.h"

#include <algorithm>
#include <vector>

namespace oldpack {

namespace {

// Lists of the host with formats for values of some kinds. Those of dates and times are known by their place, others
// are the text itself.
struct FormatList {
    enum Use : uint8_t { kText, kDate, kTime };

    // The number of a string list in the host's resource file, where ShowFormats reads the names.
    int16_t resource;
    Use use;
    std::initializer_list<QoFieldType> types;
};
// On the variable page the lists are shown one after another in this order. It also decides which
// entry ChooseFormat takes if a name occurs in several lists: the first.
const FormatList kFormatLists[] = {
    {156, FormatList::kText, {kQoAlphaField, kQoTextField, kQoFixedTextField}},
    {74, FormatList::kText, {kQoRealField, kQoIntegerField, kQoLongField}},
    {73, FormatList::kDate, {kQoDateField}},
    {148, FormatList::kTime, {kQoTimeField}},
    {450, FormatList::kText, {kQoBooleanField}},
};

class VEngineObjectDialog : public VDialQo {
public:
    VEngineObjectDialog(VFrame* inOwner, VEngineObject& ioObject);

private:
    // These are the form's page numbers: ObjectEvent casts the host's page to this type, and
    // GotoPage sends it back.
    enum Page : int32_t { kFieldPage = 1, kVariablePage = 2 };
    struct Format {
        std::u16string name;
        FormatList::Use use;
        int32_t number; // in its list
    };

    bool FillLists() override;
    bool LoadValues() override;
    void ObjectEvent(std::string_view inName, int32_t inPage) override;
    bool CanValidate(std::string_view inName, int32_t inPage) override;
    void SaveValues() override;
    void ShowFormats();
    bool IsChosen(const Format& inFormat) const;
    void ChooseFormat(const VString& inText);
    void TakeField();
    void EditVariable();

    VEngineObject& fObject;
    // Numbers as the user sees them, not those stored in the object.
    int16_t fTable, fField;
    VText fVariable; // or an expression
    Page fPage;
    std::vector<Format> fFormats; // that go with what is chosen
    VStr<80> fText;               // of the format; empty for those with numbers
    int32_t fDateFormat, fTimeFormat;
};

} // namespace

// An object that is still empty starts on the field page if there are tables to choose from,
// otherwise on the variable page.
VEngineObjectDialog::VEngineObjectDialog(VFrame* inOwner, VEngineObject& ioObject)
    : VDialQo(inOwner, "EditEngineObject"), fObject(ioObject),
      fPage(ioObject.IsField() || (ioObject.IsEmpty() && gEngine->GetTableCount(true)) ? kFieldPage : kVariablePage),
      fText(ioObject.GetFormatString()), fDateFormat(ioObject.GetFormatNumber()),
      fTimeFormat(ioObject.GetFormatNumber2()) {
    ioObject.GetFieldNumbers(fTable, fField);
    // The pickers work with the translated numbers. SaveValues passes true to SetField to have
    // them turned back.
    gEngine->TranslateFieldNumbers(fTable, fField);
    if (fPage == kVariablePage) fVariable.FromString(ioObject.GetName());
}

bool VEngineObjectDialog::FillLists() {
    InstallFieldPicker("vFields");
    return true;
}

bool VEngineObjectDialog::LoadValues() {
    if (fObject.IsField()) {
        SetPickerSelection("vFields", fTable, fField);
    } else {
        // With no field to show, the first entry is selected and then read back, so that fTable
        // and fField agree with what the picker displays.
        SetObjectLong("vFields", 1);
        GetPickerSelection("vFields", fTable, fField);
    }
    SetObjectText("vFormula", fVariable);
    GotoPage(fPage);
    ShowFormats();
    return true;
}

// ---- Formats ----

bool VEngineObjectDialog::IsChosen(const Format& inFormat) const {
    // Date and time formats are compared by number. Positions count from 1, so a setting of 0
    // matches none of them.
    switch (inFormat.use) {
    case FormatList::kDate: return inFormat.number == fDateFormat;
    case FormatList::kTime: return inFormat.number == fTimeFormat;
    default: return !fText.IsEmpty() && inFormat.name == fText.CreateCFString();
    }
}

// Those for the field's kind; a variable may have any.
void VEngineObjectDialog::ShowFormats() {
    // The type limits the lists on the field page only. On the variable page all lists are taken.
    const int32_t type = gEngine->GetFieldType(fTable, fField, true);
    fFormats.clear();
    for (const auto& [resource, use, types] : kFormatLists) {
        if (fPage == kFieldPage && std::ranges::count(types, type) == 0) continue;
        VArrayString names;
        gEngine->GetHostResFile()->GetStringList(names, resource);
        for (int32_t i = 1; i <= names.GetCount(); i++)
            fFormats.push_back({names.GetStringRef(i)->CreateCFString(), use, i});
    }
    ClearObjectList("vFormats");
    for (size_t i = 0; i < fFormats.size(); i++) SetObjectListItem("vFormats", int32_t(i) + 1, VText(fFormats[i].name));
    const auto chosen = std::ranges::find_if(fFormats, [this](const Format& format) { return IsChosen(format); });
    const bool isInList = chosen != fFormats.end();
    // The list counts from 1 and 0 selects nothing: a match at index 2 of fFormats selects item 3.
    SetObjectLong("vFormats", isInList ? int32_t(chosen - fFormats.begin()) + 1 : 0);
    // A format of the user's own is in no list but still appears in the text object.
    SetObjectText("vFormat", isInList ? VText(chosen->name) : VText(fText));
}

// One that is in no list is for texts and numbers.
void VEngineObjectDialog::ChooseFormat(const VString& inText) {
    // At most one of the three settings is left in force. Picking the fourth date format empties
    // fText, sets fDateFormat to 4 and fTimeFormat to 0. found->number is read only for dates and
    // times, which can't occur when nothing was found.
    const auto found = std::ranges::find(fFormats, inText.CreateCFString(), &Format::name);
    const FormatList::Use use = found == fFormats.end() ? FormatList::kText : found->use;
    fText.Clear();
    if (use == FormatList::kText) fText.FromString(inText);
    fDateFormat = use == FormatList::kDate ? found->number : 0;
    fTimeFormat = use == FormatList::kTime ? found->number : 0;
}

// ---- What the user does ----

// A format stays for values of its kind.
void VEngineObjectDialog::TakeField() {
    // The old type must be read before the picker overwrites the numbers. Going from one date
    // field to another keeps the format, going from a date to a text field drops it.
    const int32_t type = gEngine->GetFieldType(fTable, fField, true);
    GetPickerSelection("vFields", fTable, fField);
    if (gEngine->GetFieldType(fTable, fField, true) != type) ChooseFormat(VText());
}

void VEngineObjectDialog::EditVariable() {
    // The dialog is out of sight while the host's expression editor is up, and returns whether or
    // not the edit was confirmed.
    Show(false);
    if (gEngine->EditExpression(fVariable)) SetObjectText("vFormula", fVariable);
    Show(true);
}

void VEngineObjectDialog::ObjectEvent(std::string_view inName, int32_t inPage) {
    // Set before anything else because ShowFormats below depends on the page, which the user may
    // have turned since the last event.
    fPage = Page(inPage);
    if (inName == "vFields") TakeField();
    if (inName == "vFormula") GetObjectText(inName, fVariable);
    if (inName == "bEdit") EditVariable();
    if (inName == "vFormat" || inName == "vFormats") {
        VText text;
        GetObjectText(inName, text);
        ChooseFormat(text);
    }
    ShowFormats();
}

bool VEngineObjectDialog::CanValidate(std::string_view, int32_t) {
    // Accepting needs something to refer to: at least one table on the field page, a text that
    // isn't empty on the other.
    return fPage == kFieldPage ? gEngine->GetTableCount(true) > 0 : !fVariable.IsEmpty();
}

void VEngineObjectDialog::SaveValues() {
    if (fPage == kFieldPage)
        fObject.SetField(fTable, fField, true);
    else
        fObject.SetVariable(fVariable);
    // Setting the field or variable leaves the object's old formats in place, so all three are
    // written, including empty and zero ones.
    fObject.SetFormatString(fText);
    fObject.SetFormatNumber(fDateFormat);
    fObject.SetFormatNumber2(fTimeFormat);
}

bool EditEngineObject(VFrame* inOwner, VEngineObject& ioObject) {
    // The dialog is a temporary that lives until DoModal has returned. The object changes only if
    // the result is true.
    return VEngineObjectDialog(inOwner, ioObject).DoModal();
}

} // namespace oldpack
