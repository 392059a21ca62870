// A host program as the user of a dialog. Its answer function runs beside the dialog: whenever it presses or changes
// something, it waits until the dialog has dealt with that, so that it sees the same checks as a person.
//
//   dialog.form                   the form's name
//   dialog.vWidth                 what an object holds: a number, a text, true or false ("mixed" for neither); for
//                                 lists the text of the chosen item, for tabs the title of the page; nil for what only
//                                 shows
//   dialog.vWidth = 12            changes it as a person would; a list takes an item's number, too
//   dialog:click("butDefault")    presses a button
//   dialog:items("ListFont")      the texts of a list
//   dialog:type(text), dialog:key(name [, modifiers]), dialog:click(x, y)     input, as for forms
//   dialog:snapshot(path)         the dialog as a PNG
//
// When it returns, the dialog is accepted, unless it answered false or has closed the dialog by a button.
#pragma once

#include "Host/Language.h"
#include "Host/dialogs/FormWindow.h"

namespace host {

class DialogAnswer {
public:
    DialogAnswer(Language& language, FormWindow& form);
    ~DialogAnswer(); // the function goes on to its end, without the dialog
    DialogAnswer(const DialogAnswer&) = delete;
    DialogAnswer& operator=(const DialogAnswer&) = delete;

    // Runs the function until it has done something. False when it has nothing left to do, and the form is still there.
    bool Next();

private:
    bool Resume(int arguments); // false when it has ended
    int Handle();               // what it asks for; answers the number of values that it gets
    int Do(std::string_view what);
    int Get();
    int GetAll();
    int GetItems();
    int Set();
    int Type();
    int PressKey();
    int Click();
    int DrawSnapshot();
    void Push(FormObject& object);
    void Change(FormObject& object);
    FormObject& Named();

    Language& fLanguage;
    FormWindow* fForm;
    lua_State* fLua; // the function's own thread
    int fAnchor;
    int fWaiting; // values for when it goes on
    enum { kRunning, kEnded, kGaveUp } fState = kRunning;
    bool fAccepts = true;
};

} // namespace host
