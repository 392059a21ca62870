// An area of the plug-in on one of the host's forms. The form tells it what happens, in this order:
//
//     Area area(plugIn, Area::kForInput, {.name = u"Letter", .table = 1, .bounds = {0, 0, 400, 300}});
//     area.Load();                     // each time when another record is shown
//     if (!area.Save()) ...            // before the record is stored
//     if (!area.Close()) ...           // the user wants to go on
//
// An area for printing is given slices of paper until nothing is left.
#pragma once

#include "Host/PlugIn.h"
#include "Host/dialogs/FormPictures.h"
#include "Platform/desktop/Events.h"

#include <functional>
#include <string>

namespace host {

class Area : public FormContent {
public:
    enum Use { kForInput, kForOutput, kForPrinting };
    struct Description {
        std::u16string name; // of the object on the form
        int16_t table = 0;   // whose form it is; 0 for none
        int16_t page = 1;
        QoRect bounds;
        platform::WindowRef window = 0; // of the form; 0 when nobody sees it
    };

    using Routine = std::function<void(QoAreaBlock&)>; // of the plug-in, which gets the area's events

    Area(PlugIn& plugIn, Use use, Description description)
        : Area([&plugIn](QoAreaBlock& block) { plugIn.SendAreaEvent(block); }, use, std::move(description)) {}
    Area(Routine routine, Use use, Description description);
    ~Area() override; // whatever it says
    Area(const Area&) = delete;
    Area& operator=(const Area&) = delete;

    QoAreaRef GetRef() const { return fRef; } // 0 when the plug-in has no such areas, and once it is closed

    const std::u16string& GetName() const { return fDescription.name; }
    const QoRect& GetBounds() const { return fDescription.bounds; }
    void SetBounds(const QoRect& bounds) override {
        fDescription.bounds = bounds;
        Send(kQoResize);
    }

    void Idle() override { Send(kQoIdle); }
    void Load() { Send(kQoLoad); }
    bool CatchUp() { return Send(kQoLoad, 1).message != kQoStays; } // false: it can't read what the record has now
    bool Save(bool mayAsk = true) { return Send(kQoSave, !mayAsk).message != kQoStays; } // false: it didn't take all
    void WillBeRead() { Send(kQoSave, 2); }                                       // by a program: to be saved then
    bool Activate(bool active, bool withWindow = false) override;                 // false: it refuses
    bool IsElsewhere() { return Send(kQoCanTakeFocus).message == kQoNotHandled; } // in a window of its own
    void Leave(); // before its form is stored, and closes
    // Mouse and keys, as the desktop tells them; the point is in the window. Answers a QoAreaAnswer.
    int32_t HandleInput(const platform::Event& event, platform::Point where) override;
    void Run(QoAreaEvent command) { Send(command); } // of the edit menu
    bool HandleDrag(QoDrag drag, bool dropped);      // whether the area takes it
    void FillDrag(int32_t drag);                     // with what its user drags
    void DragLeft();
    bool MayClose();                               // asks its user, perhaps
    bool Close(QoCloseRequest request = kQoClose); // false: it stays
    void Draw(platform::Port& port) override;

    bool BeginPrinting(); // whether it wants slices; otherwise it has the height that the form gives it
    int32_t GetPrintHeight() { return Send(kQoGetPrintHeight).message; }
    void Print(platform::Port& port, const QoRect& slice);

private:
    QoEventRecord Send(QoAreaEvent what, int32_t message = 0, platform::Port* port = nullptr);
    void Send(QoEventRecord& event, platform::Port* port = nullptr);

    Routine fRoutine;
    Description fDescription;
    QoAreaRef fRef = 0;
};

} // namespace host
