// The desktop of the person at this machine, through GTK: windows, input methods, clipboard, drags, and the system's
// dialogs. GTK shows what our ports hold. What it tells becomes events in a queue; nothing else runs inside its calls,
// so that any process of the host can wait for them on its own stack.
//
// It is a library of its own (vergo-gtk.so), which only programs with real windows load: see Desktop::OpenReal.
#pragma once

#include "Platform/desktop/Events.h"

#include <gtk/gtk.h>

#include <array>
#include <filesystem>

namespace platform {

class GtkDesktop;

class GtkDesktopWindow : public Window {
public:
    GtkDesktopWindow(GtkDesktop& inDesktop, const WindowSetup& inSetup, WindowClient& inClient);
    ~GtkDesktopWindow() override;

    GtkWidget* GetWidget() const { return fWidget; }
    GtkWidget* GetArea() const { return fArea; }
    void Present(const Region& inRegion) override;
    void PresentNow() override;
    bool IsSeen() const; // not minimised, nor hidden in another way that the desktop tells of
    void Probe();        // shows a point now and then, for IsSeen to learn from

private:
    void TitleChanged() override;
    void BoundsChanged() override;
    void VisibilityChanged() override;
    void OrderChanged() override;

    void Connect();
    void FocusChanged(bool inGained);
    static gboolean Draw(GtkWidget*, cairo_t* inContext, gpointer inWindow);
    static gboolean Configure(GtkWidget*, GdkEventConfigure*, gpointer inWindow);

    GtkDesktop& fDesktop;
    GtkWidget* fWidget; // the window
    GtkWidget* fArea;   // its content
    bool fIsGrabbing = false;
    guint fFocusTimer = 0;             // while it may only be moved
    int64_t fDrawn = 0;                // when GTK has last shown something
    std::optional<int64_t> fPresented; // since when it has had something to show
};

class GtkDesktop : public Desktop {
public:
    GtkDesktop();
    ~GtkDesktop() override;

    std::vector<Rect> Screens() const override;
    void Beep() override;
    void SetCursor(Cursor inCursor) override;
    std::unique_ptr<Window> NewWindow(const WindowSetup& inSetup, WindowClient& inClient) override;
    bool NextEvent(Event& outEvent, int64_t inTicks) override;
    int64_t IdleTicks() override;
    void TrackMouse(int64_t inTicks) override;
    void FlushEvents() override;
    bool TakeEscape() override;
    static void TakeInput(); // what the display server has for us; nothing else happens
    void BeginTextInput(bool inOwnWindow) override;
    void EndTextInput() override;
    void PlaceTextInput(const Rect& inCaret) override;
    Drag::Action RunDrag(const std::shared_ptr<Drag>& inDrag, const Port* inPicture) override;
    std::optional<uint32_t> PickColor(uint32_t inStart) override;
    std::optional<FileAnswer> ChooseFile(const FileQuestion& inQuestion) override;

    // For its windows.
    void HandleInput(GdkEvent& inEvent);
    bool HandleCloseBox(const GdkEvent& inEvent); // false for other events
    void Post(Event inEvent);
    void WindowGone(GtkWidget* inWidget);
    void ConnectDrops(GtkWidget* inArea, WindowRef inWindow);
    GdkCursor* GetCursor() const { return fCursor; }
    void FocusChanged(WindowRef inWindow, bool inGained);
    void HandKeysOn(GtkWidget* inFrom); // from what is about to vanish, a system's dialog perhaps

private:
    bool FollowFocus(const Event& inEvent); // false for other events
    void HandleMouse(GdkEvent& inEvent);
    bool ReadWheel(const GdkEvent& inEvent, Event& ioEvent);
    void HandleKey(GdkEventKey& inKey);
    bool IsHeld(const GdkEventKey& inKey); // it was told of before
    void Commit(const char* inText);
    void ShowComposed();
    void FinishComposing();
    bool IsSeen() const;        // a window of it
    bool Pump(int64_t inTicks); // lets GTK work until there is an event; false when none came
    void FollowSettings();
    void FollowTheme();

    std::array<gulong, 4> HearOfDrag(GtkWidget* inWidget);
    void PostDrag(Event::Kind inKind, GtkWidget* inArea, Point inWhere, GdkDragContext* inContext, guint inTime);
    void FetchNextFlavour(GtkWidget* inArea, GdkDragContext* inContext, guint inTime);
    void RepeatDrag(GtkWidget* inArea, Point inWhere); // null: no longer
    static gboolean DragMoved(GtkWidget*, GdkDragContext*, gint, gint, guint, gpointer);
    static void DragLeft(GtkWidget*, GdkDragContext*, guint, gpointer);
    static gboolean DragDropped(GtkWidget*, GdkDragContext*, gint, gint, guint, gpointer);
    static void DragArrived(GtkWidget*, GdkDragContext*, gint, gint, GtkSelectionData*, guint, guint, gpointer);

    std::deque<Event> fEvents;
    GdkCursor* fCursor = nullptr;
    std::filesystem::path fFolder = "."; // of the file that was chosen last
    GtkIMContext* fInputMethod;
    GdkWindow* fInputWindow = nullptr; // the one that it knows
    gulong fSettingsSignal;
    GdkEventKey* fCurrentKey = nullptr; // what an input method makes of it is typed by it
    guint16 fHeldKey = 0;               // that was pressed last, and when
    guint32 fHeldSince = 0;
    bool fTakesText = false, fKeyTyped = false, fKeyRepeats = false, fIsComposing = false;
    std::shared_ptr<Drag> fDragged; // begun here
    Drag::Action fDragResult = Drag::kRefused;
    bool fDragEnded = false;
    std::shared_ptr<Drag> fIncoming; // from another program
    Flavours fFetched;               // of it, with or without data
    Point fDropPoint;
    GtkWidget* fAreaUnderDrag = nullptr;
    Point fPlaceUnderDrag;
    guint fDragTimer = 0;
    double fWheel = 0; // of smooth scrolling, less than a step
};

uint16_t ToModifiers(guint inState);

} // namespace platform
