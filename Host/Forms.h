// The host's forms: windows with plug-in areas on them. A form passes on what its user does, and keeps the documents of
// its areas in the fields of the current record: it stores them when their user pauses, and before he leaves it. When
// he comes back, it shows what others have stored there meanwhile.
//
//   host.form{title=, width=, height=, areas={letter={left, top, right, bottom}}, fields={letter="Customers.Letter"}}
//       opens a form and answers it; form.letter is the area's reference. The table's field is called Letter_. Without
//       a title, the window has that of its document, where no field keeps it
//   form:click(x, y [, modifiers]), form:drag(x1, y1, x2, y2 [, modifiers]), form:wheel(x, y, steps),
//   form:type(text), form:key(name [, modifiers])
//       input, as a person would give it. Modifiers are texts such as "command shift"; command is the Ctrl key, option
//       is Alt. A key's name is its character, or return, enter, tab, space, backspace, delete, escape, left, right,
//       up, down, home, end, pageup, pagedown, help, or f1 to f12
//   form:drop(x, y, name [, shownBy])
//       a field of the current record ("Customers.Name") or a variable, dragged from elsewhere: from a variable that
//       showed it there, perhaps. The document keeps pointers to the two
//   form:snapshot(path)       the window as a PNG
//   form:close()              closes it as a user does; answers whether it did
#pragma once

#include "Host/Form.h"

#include <map>
#include <set>

namespace host {

class Forms {
public:
    Forms(StandInHost& host, PlugIn& plugIn);
    ~Forms();

    // Handles what the users of the forms do, for that long.
    void Work(int64_t ticks);
    void WorkUntilClosed(); // until the last form is

    // Stores everything before the host ends. False: a record doesn't take something, or somebody wants to stay.
    bool MayEnd();

private:
    int32_t Open(FormSetup setup);
    Form& Find(int64_t number);
    void FollowPerson();
    void Idle();
    void HandleNext(int64_t ticks); // the event that comes within that time, or else what waits for a quiet moment
    void HandleWaiting();           // all events that are there
    void Handle(const platform::Event& event);
    void StoreAtPause(bool soon = false);
    void Watch(bool byPerson, const std::function<void()>& work);
    void ShowErrors();
    void Sweep();
    void DefineFunctions();
    void DefineMethod(const char* name, std::function<int(lua_State*, Form&)> method); // of the forms
    void DefineInput();
    void DefineMethods();
    void RunDrag(QoCallExBlock& block);
    void Drop(Form& form, platform::Point where, const std::string& name, const std::string& shownBy);

    StandInHost& fHost;
    PlugIn& fPlugIn;
    std::map<int32_t, std::unique_ptr<Form>> fForms;
    int32_t fLastNumber = 0, fLastStep = 0;
    platform::WindowRef fEntered = 0;                   // the form that its user came to last
    int32_t fWorking = 0;                               // how deep
    int64_t fLastInput = 0, fLastStore, fNextStore = 0; // in ticks
    bool fHasStored = true;                             // all, at the last pause
    std::set<std::string> fToldOnce;                    // errors that no person has brought about
    std::string fErrors;                                // to be shown
};

} // namespace host
