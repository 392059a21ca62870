// The host's forms: windows with plug-in areas on them. A form passes on what its user does, and keeps the documents of
// its areas in the fields of the current record.
//
//   host.form{title=, width=, height=, areas={letter={left, top, right, bottom}}, fields={letter="Customers.Letter"}}
//       opens a form and answers it; form.letter is the area's reference. The table's field is called Letter_. Without
//       a title, the window has that of its document
//   form:click(x, y [, modifiers]), form:drag(x1, y1, x2, y2 [, modifiers]), form:wheel(x, y, steps),
//   form:type(text), form:key(name [, modifiers])
//       input, as a person would give it; modifiers are texts such as "command shift"
//   form:drop(x, y, name [, shownBy])
//       a field of the current record ("Customers.Name") or a variable, dragged from elsewhere: from a variable that
//       showed it there, perhaps. The document keeps pointers to the two
//   form:snapshot(path)       the window as a PNG
//   form:close()              closes it as a user does; answers whether it did
#pragma once

#include "Host/Areas.h"
#include "Host/HostWindow.h"
#include "Host/StandInHost.h"
#include "Platform/desktop/Events.h"

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace host {

platform::Rect ScreenOf(const platform::Rect& place); // that has most of it
platform::Rect CenteredOnScreen(int32_t width, int32_t height);

struct FormSetup {
    struct Object {
        std::string name;
        QoRect bounds;
        std::string field{}; // "Table.Field"; empty for none
    };

    std::u16string title;
    int32_t width = 640, height = 480;
    std::vector<Object> areas;
};

class Form : private HostWindow {
public:
    Form(StandInHost& host, PlugIn& plugIn, const FormSetup& setup);
    ~Form() override;

    platform::Window& GetWindow() const { return *fWindow; }
    Area* FindArea(const std::string& name);
    Area* FindArea(QoAreaRef area);
    void FollowTitle(QoAreaRef area, const char16_t* title); // when it has none, and one area
    bool IsClosed() const { return fClosed; }
    bool Close(); // false: an area wants to stay
    void Idle();
    void GiveFocus(std::u16string_view name); // to the area that asks for it

    // Around every change of a table's current record.
    void Save(int32_t table);
    void Load(int32_t table);

private:
    struct Place {
        std::string name;
        QoRect designed; // in a window of the designed size
        int32_t table = 0;
        std::unique_ptr<Area> area;
    };

    void Draw(platform::Port& port) override;
    Place* FindAt(platform::Point where);
    Place* GetFocus() { return fFocus < fPlaces.size() ? &fPlaces[fFocus] : nullptr; }
    void GiveFocus(size_t place);
    void HandleMouse(const platform::Event& event, platform::Point where) override;
    void HandleKey(const platform::Event& event) override;
    void SendKey(const platform::Event& event);
    void RunHostCommand(const platform::Event& event);
    void HandleDrag(const platform::Event& event, platform::Point where) override;
    void HandleActivation(bool active) override;
    void HandleSize() override;
    void HandleCloseBox() override { Close(); }

    StandInHost& fHost;
    int32_t fWidth, fHeight; // as designed
    bool fHasTitle;
    std::vector<Place> fPlaces;
    size_t fFocus = SIZE_MAX;   // in fPlaces
    size_t fPressed = SIZE_MAX; // the same: gets the mouse until the button is released
    size_t fUnderDrag = SIZE_MAX;
    std::deque<platform::Event> fKeys; // that are still to be handled, one after the other
    bool fClosed = false;
};

class Forms {
public:
    Forms(StandInHost& host, PlugIn& plugIn);
    ~Forms();

    // Handles what the users of the forms do, for that long.
    void Work(int64_t ticks);
    void WorkUntilClosed(); // until the last form is

private:
    int32_t Open(const FormSetup& setup);
    Form& Find(int64_t number);
    void Idle();
    void HandleWaiting(); // all events that are there
    void Sweep();
    void DefineFunctions();
    void RunDrag(QoCallExBlock& block);
    void Drop(Form& form, platform::Point where, const std::string& name, const std::string& shownBy);

    StandInHost& fHost;
    PlugIn& fPlugIn;
    std::map<int32_t, std::unique_ptr<Form>> fForms;
    int32_t fLastNumber = 0;
};

} // namespace host
