// A dialog: a form of the host, and what the program does about it. The form has the objects and their place
// (Resources/forms); a class derived from this one fills them, reacts to them and takes what the user has entered:
//
//     class WidthDialog : public VDialQo {
//     public:
//         explicit WidthDialog(VFrame* inOwner) : VDialQo(inOwner, "vgWidth") {}
//         int32_t width = 0;
//
//     private:
//         bool LoadValues() override { SetObjectLong("vWidth", width); return true; }
//         void SaveValues() override { width = GetObjectLong("vWidth"); }
//     };
//
//     WidthDialog dialog(area);
//     if (dialog.DoModal()) Apply(dialog.width);
//
// Where nobody is there to answer, the form doesn't open and DoModal is false at once.
#pragma once

#include "Interface/QoForms.h"
#include "Platform/desktop/Windows.h"
#include "core/VString.h"
#include "graphics/VRect.h"
#include "host/VArea.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace oldpack {

class VArrayString;
class VFrame;
class VPicture;

class VDialQo : public VObject {
public:
    // The messages that the owner gets before and after the dialog.
    enum OwnerMessage : int32_t { kDialogStarts = -998, kDialogEnded = -997 };

    VDialQo(VFrame* inOwner, std::string_view inFormName);
    ~VDialQo() override;
    VDialQo(const VDialQo&) = delete;
    VDialQo& operator=(const VDialQo&) = delete;

    // Whether the user accepted it. It lies over its parent, a window, where it has one. One that keeps its own window
    // only hides it, and is found there as it was when it runs again.
    bool DoModal(platform::WindowRef inParent = 0, bool inKeepWindow = false);
    bool WasShown() const { return fWasShown; }                  // false when nobody could answer it
    bool IsMissing() const { return fIsMissing; }                // the form, for somebody who could
    platform::WindowRef GetWindowRef() const { return fWindow; } // while it has one

    void Accept(); // closes it while it runs, as if its user had

    // Before it runs.
    void SetGrows(bool inGrows) { fSetup.grows = inGrows; }
    void SetWindowRect(const VRect& inRect); // or while it runs

protected:
    // What a dialog does, in the order in which it happens.
    virtual bool FillLists() { return true; }  // before the form shows; false: it never does
    virtual bool LoadValues() { return true; } // it shows; false: it closes again
    virtual std::unique_ptr<VArea> CreateUserArea(std::string_view inName, const QoAreaBlock& inBlock) {
        return nullptr;
    }
    virtual void DataChanged(std::string_view inName, int32_t inPage) {} // the user has changed a value
    virtual void DoubleClick(std::string_view inName, int32_t inPage) {}
    virtual void ObjectEvent(std::string_view inName, int32_t inPage) {} // the same or a button, when it is done
    virtual bool CanValidate(std::string_view inName, int32_t inPage) { return true; } // may it close, accepted?
    virtual bool CanCancel(std::string_view inName, int32_t inPage) { return true; }
    virtual void SaveValues() {} // it was accepted
    virtual void AfterClose() {}

    void Show(bool inShow); // hides it while another one runs
    // Moves it down or up, so that a line on the desktop can be seen: as far as it goes, where the next lines won't
    // move it again under its user's hand.
    void KeepClearOf(const VRect& inLine);

    // Its objects, by the names that the form gives them, in either case. A number's meaning depends on the object (see
    // QoForms.h).
    int32_t GetObjectLong(std::string_view inName);
    double GetObjectReal(std::string_view inName);
    void GetObjectText(std::string_view inName, VString& outText);
    VRect GetObjectRect(std::string_view inName);
    void SetObjectLong(std::string_view inName, int32_t inValue);
    void SetObjectReal(std::string_view inName, double inValue);
    void SetObjectText(std::string_view inName, const VString& inText);
    void ClearObjectText(std::string_view inName);
    void SetObjectTitle(std::string_view inName, const VString& inText);
    void SetObjectFormat(std::string_view inName, const VString& inFormat); // "###0.0 cm"
    void SetObjectMinValue(std::string_view inName, double inValue);
    void SetObjectMaxValue(std::string_view inName, double inValue);
    void SetObjectEnabled(std::string_view inName, bool inEnabled);
    void SetObjectEnterable(std::string_view inName, bool inEnterable);
    void SetObjectVisible(std::string_view inName, bool inVisible);
    void SetObjectMixed(std::string_view inName); // a check box or radio button can be 2, too
    void SetObjectPicture(std::string_view inName, const VPicture* inPicture);
    void RedrawObject(std::string_view inName);
    void GotoPage(int32_t inPage);

    // Lists and pop-up menus. Items count from 1; item 0 is the text of a list that can be typed in.
    int32_t GetObjectListSize(std::string_view inName);
    void GetArrayItemText(std::string_view inName, int32_t inIndex, VString& outText);
    void ClearObjectList(std::string_view inName);
    void SetObjectListItem(std::string_view inName, int32_t inIndex, const VString& inText); // or appends one
    void SetObjectListItemColor(std::string_view inName, int32_t inIndex, uint32_t inColor); // shown beside it
    void SetObjectListFromArray(std::string_view inName, const VArrayString& inTexts);
    void SetObjectListFromResource(std::string_view inName, int16_t inList); // a list of strings
    void SetObjectListToTables(std::string_view inName, bool inAsShown);
    void InsertObjectListReal(std::string_view inName, int32_t inIndex, double inValue); // in the object's format
    void DeleteObjectListItems(std::string_view inName, int32_t inFirst, int32_t inCount);

    // An object in which a field of the host's tables is chosen.
    void InstallFieldPicker(std::string_view inName);
    void SetPickerSelection(std::string_view inName, int16_t inTable, int16_t inField);
    void GetPickerSelection(std::string_view inName, int16_t& outTable, int16_t& outField);

    // Has an area of the form filled by CreateUserArea. Before the form shows.
    void InstallUserObject(std::string_view inName);

private:
    enum State : uint8_t { kBuilt, kFilling, kOpen, kChanging };

    static VDialQo* FindDialog(QoForm inForm);
    static void EventProc(QoForm inForm, const char16_t* inObject, QoFormEvent inEvent);
    static void UserObjectProc(QoForm inForm, QoAreaBlock& ioBlock);

    bool Open();
    void Run();
    void FinishStep(const QoFormStep& inStep);
    void BeginObjectAccess();
    void EndObjectAccess();
    QoCallExBlock Ask(QoFormSelector inSelector, std::string_view inName = {}, QoCallExBlock inBlock = {});
    QoCallExBlock Change(QoFormSelector inSelector, std::string_view inName, QoCallExBlock inBlock = {});
    QoCallBlock AskText(QoFormTextSelector inSelector, std::string_view inName, QoCallBlock inBlock = {});
    void ChangeText(QoFormTextSelector inSelector, std::string_view inName, const VString& inText, int32_t inIndex = 0);

    VFrame* fOwner;
    QoForm fForm = 0;
    QoFormWindow fSetup;
    platform::WindowRef fWindow = 0;
    State fState = kBuilt;
    bool fRunning = false, fAccepted = false, fWasShown = false, fIsMissing = false;
    std::vector<std::string> fPickers; // given back when the dialog ends
};

} // namespace oldpack
