// A window of the host with plug-in areas on it. It passes on what its user does, and closes when its areas agree.
#pragma once

#include "Host/Areas.h"
#include "Host/StandInHost.h"
#include "Host/dialogs/HostWindow.h"

#include <memory>
#include <string>
#include <vector>

namespace host {

struct FormSetup {
    struct Object {
        std::string name;
        QoRect bounds;
        std::string field{}; // "Table.Field"; empty for none
    };

    std::u16string title;
    int32_t width = 640, height = 480;
    int32_t step = 0; // from the middle of the screen, where others are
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
    bool IsElsewhere();  // one of its areas has a window in place of this one
    bool Close();        // false: an area wants to stay
    bool Store();        // in the current records; false: one doesn't take it. Its user has left its areas
    void Return();       // to them: the form stays
    bool StoreAtPause(); // the same, where that needs no question
    void Idle();
    void GiveFocus(std::u16string_view name); // to the area that asks for it

    // Around every change of a table's current record.
    bool Save(int32_t table, bool leaves); // or only has it read; false: the record can't be left
    void Load(int32_t table);

    // Where another form shows the same fields: this one stores what it has, or shows what that one has stored.
    void SaveFor(const Form& other);
    void CatchUp();

private:
    struct Place {
        std::string name;
        QoRect designed;              // in a window of the designed size
        int32_t table = 0, field = 0; // 0 for none
        std::unique_ptr<Area> area;
        int64_t seen = 0;     // of what was stored in the field
        int64_t unstored = 0; // since when it has something that the record doesn't take, in ticks; 0: it hasn't
    };

    void Draw(platform::Port& port) override;
    Place* FindAt(platform::Point where);
    bool SaveAll();
    bool Save(Place& place, bool mayAsk = true);
    bool SaveToBeRead(Place& place);
    void Load(Place& place);
    void ShowWhetherStored();
    bool KeepsItsText(const Place& place) const; // nothing does without a current record
    Place* GetFocus() { return fFocus < fPlaces.size() ? &fPlaces[fFocus] : nullptr; }
    bool GiveFocus(size_t place);
    void MoveFocus(size_t from, size_t step);
    void SetEntered(bool entered);
    void HandleMouse(const platform::Event& event, platform::Point where) override;
    void HandleKey(const platform::Event& event) override;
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
    bool fIsEntered = false; // as the area with the focus has heard
    bool fIsLeaving = false; // its user: what is opened and closed meanwhile, to ask him something, brings nobody back
    bool fSaysUnstored = false;
    bool fClosed = false;
};

// The host ends with its last form. One that wants to stay keeps those below it, too: then the answer is false.
bool CloseAllForms();

} // namespace host
