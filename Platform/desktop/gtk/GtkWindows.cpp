/*
 * Makes each window a GTK window filled by one drawing area, and keeps the program's idea of its
 * place, size and visibility in step with the window manager's. Signals carry keys and mouse to
 * the desktop, while drawing, focus and changes of place come back to the window. The program's
 * picture is in the port: presenting only marks areas, and GTK later asks Draw to copy them to the
 * screen. Places go both ways, so Configure passes over what already agrees. The times of the last
 * request and the last drawing show whether the window is seen at all.
 */
#include "Platform/desktop/gtk/GtkDesktop.h"

#include "Platform/desktop/Clock.h"
#include "Platform/text/Unicode.h"

namespace platform {

// The window manager neither frames, places nor focuses these.
static bool IsBorderless(WindowKind inKind) { return inKind == WindowKind::kPopUp || inKind == WindowKind::kTip; }

GtkDesktopWindow::GtkDesktopWindow(GtkDesktop& inDesktop, const WindowSetup& inSetup, WindowClient& inClient)
    : Window(inDesktop, inSetup, inClient, 1), fDesktop(inDesktop),
      fWidget(gtk_window_new(IsBorderless(inSetup.kind) ? GTK_WINDOW_POPUP : GTK_WINDOW_TOPLEVEL)),
      fArea(gtk_drawing_area_new()) {
    GtkWindow* const window = GTK_WINDOW(fWidget);
    gtk_container_add(GTK_CONTAINER(fWidget), fArea);
    gtk_window_set_title(window, "");
    gtk_window_set_resizable(window, inSetup.grows);
    gtk_window_set_gravity(window, GDK_GRAVITY_STATIC); // places are those of the content, whatever frame it gets
    gtk_window_set_deletable(window, inSetup.closes);
    if (inSetup.kind == WindowKind::kDialog) {
        gtk_window_set_type_hint(window, GDK_WINDOW_TYPE_HINT_DIALOG);
        gtk_window_set_modal(window, true);
    }
    if (inSetup.kind == WindowKind::kFloating) {
        gtk_window_set_type_hint(window, GDK_WINDOW_TYPE_HINT_UTILITY);
        // A palette that took the keys would take them from the document it works on.
        gtk_window_set_accept_focus(window, false);
    }
    const auto* over = static_cast<GtkDesktopWindow*>(inDesktop.FindWindow(inSetup.over));
    if (!over) over = static_cast<GtkDesktopWindow*>(inDesktop.FindFrontWindow());
    // Keeps it in front of the window it belongs to, or of the front one if none was named.
    // Documents stand on their own and may go behind each other.
    if (over && inSetup.kind != WindowKind::kDocument) gtk_window_set_transient_for(window, GTK_WINDOW(over->fWidget));
    gtk_widget_set_size_request(fArea, inSetup.minimumWidth, inSetup.minimumHeight);
    SetScale(gtk_widget_get_scale_factor(fWidget));
    Connect();
    TitleChanged();
}

GtkDesktopWindow::~GtkDesktopWindow() {
    // Hides while the widget still exists, so that grabs are released and waiting input is taken
    // in.
    SetVisible(false);
    fDesktop.WindowGone(fWidget);
    gtk_widget_destroy(fWidget); // which may lose the keys by that
    // Last, because losing the keys above may have started this timer, which would then call a
    // window that is gone.
    if (fFocusTimer) g_source_remove(fFocusTimer);
}

void GtkDesktopWindow::Connect() {
    // A drawing area isn't told of these unless it asks.
    gtk_widget_add_events(fArea, GDK_BUTTON_PRESS_MASK | GDK_BUTTON_RELEASE_MASK | GDK_POINTER_MOTION_MASK |
                                     GDK_SCROLL_MASK | GDK_SMOOTH_SCROLL_MASK | GDK_LEAVE_NOTIFY_MASK);
    g_signal_connect(fArea, "draw", G_CALLBACK(Draw), this);
    g_signal_connect(fArea, "configure-event", G_CALLBACK(Configure), this);
    g_signal_connect(fWidget, "configure-event", G_CALLBACK(Configure), this);
    const auto input = +[](GtkWidget*, GdkEvent* event, gpointer desktop) -> gboolean {
        static_cast<GtkDesktop*>(desktop)->HandleInput(*event);
        // Ends the event here. Otherwise GTK would hand it on from the area to the window, and a
        // list, which listens on both, would get it twice.
        return true;
    };
    // What is pressed outside a list goes to its window.
    for (GtkWidget* widget : {fArea, GetKind() == WindowKind::kPopUp ? fWidget : nullptr})
        for (const char* signal : {"button-press-event", "button-release-event", "motion-notify-event", "scroll-event"})
            if (widget) g_signal_connect(widget, signal, G_CALLBACK(input), &fDesktop);
    for (const char* signal : {"key-press-event", "key-release-event"})
        g_signal_connect(fWidget, signal, G_CALLBACK(input), &fDesktop);
    // From title bars that GTK draws itself. What others ask comes sooner.
    const auto close = +[](GtkWidget*, GdkEvent* event, gpointer desktop) -> gboolean {
        // The answer decides whether GTK goes on to destroy the widget.
        return static_cast<GtkDesktop*>(desktop)->HandleCloseBox(*event);
    };
    g_signal_connect(fWidget, "delete-event", G_CALLBACK(close), &fDesktop);
    const auto focus = +[](GtkWidget*, GdkEventFocus* event, gpointer self) -> gboolean {
        static_cast<GtkDesktopWindow*>(self)->FocusChanged(event->in);
        // GTK must still handle it: its own record of the focus is what FocusChanged asks for
        // later.
        return false;
    };
    g_signal_connect(fWidget, "focus-in-event", G_CALLBACK(focus), this);
    g_signal_connect(fWidget, "focus-out-event", G_CALLBACK(focus), this);
    fDesktop.ConnectDrops(fArea, GetRef());
}

// Asks the device for its state now instead of relying on events, which go to the window manager
// while it moves a window.
static bool IsButtonHeld() {
    GdkDisplay* const display = gdk_display_get_default();
    GdkDevice* const mouse = gdk_seat_get_pointer(gdk_display_get_default_seat(display));
    GdkModifierType state{};
    gdk_window_get_device_position(gdk_get_default_root_window(), mouse, nullptr, nullptr, &state);
    return state & GDK_BUTTON1_MASK;
}

// A window manager takes the keys while it moves a window. They are lost only if they aren't back when the button is
// released: tool bars would vanish from under the mouse.
void GtkDesktopWindow::FocusChanged(bool inGained) {
    constexpr guint kMilliseconds = 50;
    // While the timer waits, further changes are passed over; it asks for the final state itself.
    if (!CanBeActive() || fFocusTimer) return;
    if (inGained || !IsButtonHeld()) return fDesktop.FocusChanged(GetRef(), inGained);
    const auto ask = +[](gpointer self) -> gboolean {
        auto& window = *static_cast<GtkDesktopWindow*>(self);
        if (IsButtonHeld()) return G_SOURCE_CONTINUE;
        window.fFocusTimer = 0;
        // Reports what holds after the release, which may be that the window has the keys as
        // before.
        window.fDesktop.FocusChanged(window.GetRef(), gtk_window_has_toplevel_focus(GTK_WINDOW(window.fWidget)));
        return G_SOURCE_REMOVE;
    };
    fFocusTimer = g_timeout_add(kMilliseconds, ask, this);
}

// ---- Showing ----

void GtkDesktopWindow::Present(const Region& inRegion) {
    // The time of the oldest request that hasn't been answered. Later ones don't renew it, or a
    // window that is redrawn often would never seem hidden.
    if (!fPresented && !inRegion.IsEmpty()) fPresented = Ticks();
    for (const Rect& rect : inRegion.Rects())
        gtk_widget_queue_draw_area(fArea, rect.left, rect.top, rect.Width(), rect.Height());
}

void GtkDesktopWindow::PresentNow() {
    GdkWindow* window = gtk_widget_get_window(fWidget);
    // Before it is first shown there is nothing to draw on.
    if (!window) return;
    GtkDesktop::TakeInput();         // other windows may have uncovered it
    G_GNUC_BEGIN_IGNORE_DEPRECATIONS // there is no other way to draw without waiting
        gdk_window_process_updates(window, true);
    G_GNUC_END_IGNORE_DEPRECATIONS
    gdk_display_flush(gdk_window_get_display(window));
}

gboolean GtkDesktopWindow::Draw(GtkWidget*, cairo_t* inContext, gpointer inWindow) {
    auto& window = *static_cast<GtkDesktopWindow*>(inWindow);
    window.fDrawn = Ticks();
    // GTK asks only for windows that are on the screen, so the request counts as answered.
    window.fPresented.reset();
    cairo_set_source_surface(inContext, window.GetPort().Image(), 0, 0);
    // Replaces what is there, transparency included, instead of blending with it.
    cairo_set_operator(inContext, CAIRO_OPERATOR_SOURCE);
    cairo_paint(inContext);
    return true;
}

// Wayland doesn't tell which windows are minimised, but asks none of those for a picture.
bool GtkDesktopWindow::IsSeen() const {
    constexpr int64_t kSoon = 60;
    GdkWindow* const window = gtk_widget_get_window(fWidget);
    if (window && gdk_window_get_state(window) & GDK_WINDOW_STATE_ICONIFIED) return false;
    // With a request from 1000, the window counts as seen until 1059; from 1060 on it is taken for
    // hidden, unless it is active.
    return IsActive() || !fPresented || Ticks() - *fPresented < kSoon;
}

void GtkDesktopWindow::Probe() {
    constexpr int64_t kPause = 600;
    // Without a waiting request IsSeen would go on saying yes, so a quiet window is asked for a
    // single point now and then. While that goes unanswered, no other is sent.
    if (IsVisible() && !fPresented && Ticks() - fDrawn > kPause) Present(Region(Rect{0, 0, 1, 1}));
}

void GtkDesktopWindow::TitleChanged() { gtk_window_set_title(GTK_WINDOW(fWidget), ToUTF8(GetShownTitle()).c_str()); }

void GtkDesktopWindow::VisibilityChanged() {
    if (!IsVisible()) {
        GdkDisplay* const display = gtk_widget_get_display(fWidget);
        // Only a grab that succeeded is given back.
        if (std::exchange(fIsGrabbing, false)) gdk_seat_ungrab(gdk_display_get_default_seat(display));
        fDesktop.HandKeysOn(fWidget);
        // What is typed and clicked may still be on its way to it, and would be lost with its window.
        gdk_display_sync(display);
        GtkDesktop::TakeInput();
        if (GetKind() == WindowKind::kPopUp) gtk_grab_remove(fWidget);
        gtk_widget_hide(fWidget);
        gdk_display_flush(display); // else long work that follows leaves it there, to take keys
        return;
    }
    const Rect wanted = GetBounds(); // what comes while it opens is somebody's guess
    // Before showing, so that it opens in its place, and again afterwards, as the window manager
    // may have put it elsewhere.
    BoundsChanged();
    gtk_widget_show_all(fWidget);
    // Configure may have taken over another place during the opening; this restores the one that
    // was wanted.
    FollowBounds(wanted);
    // The area has no window of its own to carry a cursor before it is shown.
    if (GdkWindow* window = gtk_widget_get_window(fArea)) gdk_window_set_cursor(window, fDesktop.GetCursor());
    BoundsChanged();
    // A list is told of presses everywhere, so that it can close. It also works in front of a dialog.
    if (GetKind() != WindowKind::kPopUp) return;
    // This leads input within the program to the list, even past a modal dialog. The grab that
    // follows also brings presses over other programs.
    gtk_grab_add(fWidget);
    fIsGrabbing =
        gdk_seat_grab(gdk_display_get_default_seat(gdk_display_get_default()), gtk_widget_get_window(fWidget),
                      GDK_SEAT_CAPABILITY_ALL_POINTING, true, nullptr, nullptr, nullptr, nullptr) == GDK_GRAB_SUCCESS;
}

void GtkDesktopWindow::OrderChanged() {
    // Presenting a window also gives it the keys, so those that can't be active are left out.
    if (IsVisible() && CanBeActive()) gtk_window_present(GTK_WINDOW(fWidget));
}

// ---- Place ----

void GtkDesktopWindow::BoundsChanged() {
    const Rect& bounds = GetBounds();
    gtk_window_move(GTK_WINDOW(fWidget), bounds.left, bounds.top);
    // GTK gives a window that can't be resized the size its content asks for, so there the area
    // has to ask. At least 1, since GTK refuses a size of zero.
    if (CanGrow())
        gtk_window_resize(GTK_WINDOW(fWidget), std::max(bounds.Width(), 1), std::max(bounds.Height(), 1));
    else
        gtk_widget_set_size_request(fArea, std::max(bounds.Width(), 1), std::max(bounds.Height(), 1));
}

gboolean GtkDesktopWindow::Configure(GtkWidget*, GdkEventConfigure*, gpointer inWindow) {
    auto& self = *static_cast<GtkDesktopWindow*>(inWindow);
    GdkWindow* const window = gtk_widget_get_window(self.fArea);
    // Until the area is on the screen, its place and size are not yet real.
    if (!window || !self.IsVisible() || !gtk_widget_get_mapped(self.fArea)) return false;
    gint x, y;
    // Measured on the area, not taken from the event, so that frames and title bars don't count.
    // An origin of 300, 200 and a size of 640 by 480 give 300, 200, 940, 680.
    gdk_window_get_origin(window, &x, &y);
    const Rect now{x, y, x + gtk_widget_get_allocated_width(self.fArea),
                   y + gtk_widget_get_allocated_height(self.fArea)};
    const int32_t scale = gtk_widget_get_scale_factor(self.fWidget);
    // The echo of the program's own BoundsChanged ends here, without an event.
    if (now == self.GetBounds() && scale == self.GetScale()) return false;
    self.FollowBounds(now);
    self.SetScale(scale);
    // Sent for a mere move or a new scale as well.
    self.fDesktop.Post({.kind = Event::kResized, .window = self.GetRef()});
    return false;
}

} // namespace platform
