/*
 * Turns what GTK reports into the events of our own windows, and gives GTK our cursors and icons.
 * Handlers that GTK calls put input and changes of focus into the queue fEvents through Post.
 * NextEvent lets GTK work, takes from that queue, settles changes of focus itself and hands on the
 * rest; TrackMouse does the like for the mouse alone, and both wait in Pump. The constructor opens
 * the display and ties the object to GTK by plain pointers, which the destructor has to cut. Time
 * is counted in ticks, sixty to a second.
 */
#include "Platform/desktop/gtk/GtkDesktop.h"

#include "Platform/desktop/Clock.h"
#include "Platform/desktop/Settings.h"
#include "Platform/desktop/gtk/GtkClipboard.h"
#include "Platform/text/Unicode.h"

#include <algorithm>
#include <clocale>
#include <cmath>
#include <cstdlib>
#include <gdk/gdkx.h>
#include <stdexcept>

namespace platform {

// A sheet of paper with a heading and some lines.
static GdkPixbuf* NewIcon(int inSize) {
    // The drawing is laid out on a grid of 16 by 16 and scaled: for a size of 48 each unit becomes
    // 3 pixels.
    const ImagePtr image(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, inSize, inSize));
    cairo_t* const context = cairo_create(image.get());
    cairo_scale(context, inSize / 16.0, inSize / 16.0);
    const auto fill = [&](double x, double y, double width, double height, uint32_t color) {
        // Colours are written 0xRRGGBB here, the other way round from what FindThemeColor returns.
        cairo_set_source_rgb(context, (color >> 16) / 255.0, (color >> 8 & 0xFF) / 255.0, (color & 0xFF) / 255.0);
        cairo_rectangle(context, x, y, width, height);
        cairo_fill(context);
    };
    fill(2, 0, 12, 16, 0x5B6470);
    fill(3, 1, 10, 14, 0xFFFFFF);
    fill(4, 3, 6, 2, 0x2A60B0);
    for (const double y : {7, 9, 11}) fill(4, y, 8, 1, 0x8A93A0);
    cairo_destroy(context);
    // The pixels are copied, so the result does not need the surface any longer. The caller owns
    // it.
    return gdk_pixbuf_get_from_surface(image.get(), 0, 0, inSize, inSize);
}

// GTK keeps references of its own to the icons, so the list and ours are given back at once.
static void SetIcon() {
    GList* icons = nullptr;
    for (const int size : {16, 32, 48, 64, 128}) icons = g_list_append(icons, NewIcon(size));
    gtk_window_set_default_icon_list(icons);
    g_list_free_full(icons, g_object_unref);
}

// The order matters. The backend must be chosen before GTK opens the display, and the number
// format can only be put right afterwards, because starting GTK sets the locale. Without a display
// it throws before anything is connected to this object, which matters as the destructor does not
// run then.
GtkDesktop::GtkDesktop() {
    if (std::getenv("DISPLAY")) unsetenv("GDK_BACKEND"); // some people have "wayland" there for all programs
    // X11 is tried first, and any other backend only if that fails. Code that calls Xlib therefore
    // can't take an X11 window for granted.
    gdk_set_allowed_backends("x11,*");                   // where windows know their places
    const bool hasDisplay = gtk_init_check(nullptr, nullptr);
    std::setlocale(LC_NUMERIC, "C"); // GTK has taken the user's: files and programs would get commas
    if (!hasDisplay) throw std::runtime_error("there is no display");
    SetIcon();
    fInputMethod = gtk_im_multicontext_new();
    const auto commit =
        +[](GtkIMContext*, const char* text, gpointer self) { static_cast<GtkDesktop*>(self)->Commit(text); };
    const auto compose = +[](GtkIMContext*, gpointer self) { static_cast<GtkDesktop*>(self)->ShowComposed(); };
    g_signal_connect(fInputMethod, "commit", G_CALLBACK(commit), this);
    g_signal_connect(fInputMethod, "preedit-changed", G_CALLBACK(compose), this);
    const auto changed =
        +[](GObject*, GParamSpec*, gpointer self) { static_cast<GtkDesktop*>(self)->FollowSettings(); };
    // The settings object belongs to GTK and outlives this one, so the number of the connection is
    // kept for the destructor.
    fSettingsSignal = g_signal_connect(gtk_settings_get_default(), "notify", G_CALLBACK(changed), this);
    FollowSettings();
    // Sees each event before GTK does. What HandleCloseBox takes goes no further, or GTK would
    // destroy the window by itself.
    const auto handle = +[](GdkEvent* event, gpointer self) {
        if (!static_cast<GtkDesktop*>(self)->HandleCloseBox(*event)) gtk_main_do_event(event);
    };
    gdk_event_handler_set(handle, this, nullptr);
    Clipboard::SetCurrent(std::make_unique<GtkClipboardFlavours>());
}

// GTK goes on after this object, so its event handler, the drag timer and the settings signal,
// which may all still call in here, are undone first. The handler that replaces ours passes
// everything straight to GTK.
GtkDesktop::~GtkDesktop() {
    gdk_event_handler_set([](GdkEvent* event, gpointer) { gtk_main_do_event(event); }, nullptr, nullptr);
    if (fDragTimer) g_source_remove(fDragTimer);
    Clipboard::SetCurrent(std::make_unique<ScriptedClipboard>());
    g_signal_handler_disconnect(gtk_settings_get_default(), fSettingsSignal);
    g_object_unref(fInputMethod);
    if (fCursor) g_object_unref(fCursor);
}

// Runs once at the start and again whenever any property of the GTK settings changes. The values
// set beforehand stand if GTK gives none.
void GtkDesktop::FollowSettings() {
    gint blink = 1200, doubleClick = 400;
    gboolean blinks = true;
    g_object_get(gtk_settings_get_default(), "gtk-cursor-blink-time", &blink, "gtk-cursor-blink", &blinks,
                 "gtk-double-click-time", &doubleClick, nullptr);
    Settings settings = CurrentSettings();
    // GTK's time is in milliseconds and covers a whole cycle, shown and hidden, while we need half
    // of it in ticks: 1200 gives 1200 * 60 / 2000 = 36. Fewer than 6 ticks are not accepted. A
    // caret that should not blink gets a time that is not reached in practice.
    settings.caretBlinkTicks = blinks ? std::max(blink * 60 / 2000, 6) : INT32_MAX;
    // Here it is the whole time: 400 milliseconds become 24 ticks.
    settings.doubleClickTicks = std::max(doubleClick * 60 / 1000, 6);
    SetSettings(settings);
    FollowTheme();
}

// Red lands in the lowest byte: red 1.0, green 0.5 and blue 0 give 0x0080FF. The clamp keeps a
// part that is out of range from spilling into its neighbour. Empty if the theme does not define
// the name.
static std::optional<Color> FindThemeColor(GtkStyleContext* inStyle, const char* inName) {
    GdkRGBA color;
    if (!gtk_style_context_lookup_color(inStyle, inName, &color)) return {};
    const auto part = [](double value) { return Color(std::lround(std::clamp(value, 0.0, 1.0) * 255)); };
    return part(color.red) | part(color.green) << 8 | part(color.blue) << 16;
}

// Green counts most and blue least, as for the eye. The weights add up to 10, so white is 2550;
// the result is only good for comparing two colours.
static int32_t Brightness(Color inColor) {
    return int32_t(3 * (inColor & 0xFF) + 6 * (inColor >> 8 & 0xFF) + (inColor >> 16 & 0xFF));
}

// Whether it is dark shows in the colours: the preference and the names of themes both can make it so.
void GtkDesktop::FollowTheme() {
    // Starts from a default Theme and replaces what GTK can tell, so a missing colour, family or
    // size leaves the default in place. Darkness needs both colours, as it means that the ground
    // is darker than the text on it.
    GtkStyleContext* const style = gtk_style_context_new();
    Theme theme;
    if (const auto ground = FindThemeColor(style, "theme_bg_color"), text = FindThemeColor(style, "theme_fg_color");
        ground && text)
        theme.isDark = Brightness(*ground) < Brightness(*text);
    theme.accent = FindThemeColor(style, "theme_selected_bg_color").value_or(theme.accent);
    g_object_unref(style);

    gchar* name = nullptr;
    g_object_get(gtk_settings_get_default(), "gtk-font-name", &name, nullptr);
    PangoFontDescription* const font = pango_font_description_from_string(name ? name : "");
    if (const char* family = pango_font_description_get_family(font)) theme.font = ToUTF16(family);
    // Zero means that the font's description names no size.
    if (const gint size = pango_font_description_get_size(font)) {
        constexpr double smallest = 9, largest = 18; // that our boxes can hold
        const double resolution = gdk_screen_get_resolution(gdk_screen_get_default());
        // A size is either in pixels already or in points, 72 to the inch. At a resolution of 96,
        // 11 points are 11 * 96 / 72 = 14.67 and become 15 pixels; 22 points would be 29.3 and are
        // held at 18. GTK gives a negative resolution if none is set, and then the number is taken
        // as it is.
        const bool isInPixels = pango_font_description_get_size_is_absolute(font) || resolution <= 0;
        const double pixels = double(size) / PANGO_SCALE * (isInPixels ? 1 : resolution / 72);
        theme.fontSize = int16_t(std::lround(std::clamp(pixels, smallest, largest)));
    }
    pango_font_description_free(font);
    g_free(name);

    // Many settings have nothing to do with the theme, and their changes end here. Otherwise each
    // window would be told of a new size for nothing.
    if (theme == CurrentTheme()) return;
    ChangeTheme(theme);
    for (const Window* window : GetWindows()) Post({.kind = Event::kResized, .window = window->GetRef()});
}

// ---- The screen ----

std::vector<Rect> GtkDesktop::Screens() const {
    // The work area leaves out panels and docks. Rectangles are made from edges, not from a width
    // and height.
    std::vector<Rect> screens;
    GdkDisplay* const display = gdk_display_get_default();
    for (int i = 0; i < gdk_display_get_n_monitors(display); i++) {
        GdkMonitor* const monitor = gdk_display_get_monitor(display, i);
        GdkRectangle area;
        gdk_monitor_get_workarea(monitor, &area);
        const Rect screen{area.x, area.y, area.x + area.width, area.y + area.height};
        // The primary monitor goes to the front wherever GTK lists it; the others keep their order
        // behind it.
        screens.insert(gdk_monitor_is_primary(monitor) ? screens.begin() : screens.end(), screen);
    }
    // Callers can count on at least one screen, even while no monitor is connected.
    if (screens.empty()) screens.push_back({0, 0, 1280, 800});
    return screens;
}

void GtkDesktop::Beep() { gdk_display_beep(gdk_display_get_default()); }

// These are names that cursor themes know. kItalicText has none, so SetCursor draws that one
// before it would ask here.
static const char* GetCursorName(Cursor inCursor) {
    switch (inCursor) {
    case Cursor::kText: return "text";
    case Cursor::kCross: return "crosshair";
    case Cursor::kPlus: return "cell";
    case Cursor::kWatch: return "wait";
    case Cursor::kMoveAcross: return "col-resize";
    case Cursor::kMoveDown: return "row-resize";
    case Cursor::kHand: return "pointer";
    case Cursor::kGrab: return "grab";
    case Cursor::kPullAcross: return "ew-resize";
    case Cursor::kPullDown: return "ns-resize";
    case Cursor::kPullFalling: return "nwse-resize";
    case Cursor::kPullRising: return "nesw-resize";
    case Cursor::kLine: return "right_ptr";
    case Cursor::kNone: return "none";
    default: return "default";
    }
}

// Themes have none: a bar as slanted as the text, white around black.
static GdkCursor* NewItalicCursor() {
    constexpr int kWidth = 13, kHeight = 21;
    const ImagePtr image(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, kWidth, kHeight));
    cairo_t* const context = cairo_create(image.get());
    // The wide white strokes come first and the thin black ones over them, which leaves a white
    // rim. The shade is the comparison itself: 1 for the wide pen, 0 for the thin one.
    for (const double pen : {3.0, 1.0}) {
        const double shade = pen > 1;
        cairo_set_source_rgb(context, shade, shade, shade);
        cairo_set_line_width(context, pen);
        // Coordinates that end in a half put the thin pen's horizontal lines on one row of pixels
        // instead of blurring them over two.
        cairo_move_to(context, 6, 2.5);
        cairo_line_to(context, 11, 2.5);
        cairo_move_to(context, 8.5, 2.5);
        cairo_line_to(context, 4.5, 18.5);
        cairo_move_to(context, 2, 18.5);
        cairo_line_to(context, 7, 18.5);
        cairo_stroke(context);
    }
    cairo_destroy(context);
    // The hot spot is pixel (6, 10), whose centre (6.5, 10.5) is the middle of the slanted stroke.
    // It must move along if the shape is changed.
    return gdk_cursor_new_from_surface(gdk_display_get_default(), image.get(), kWidth / 2, kHeight / 2);
}

void GtkDesktop::SetCursor(Cursor inCursor) {
    GdkCursor* const cursor = inCursor == Cursor::kItalicText
                                  ? NewItalicCursor()
                                  : gdk_cursor_new_from_name(gdk_display_get_default(), GetCursorName(inCursor));
    // The native windows hold references of their own, so the old cursor can go before they get
    // the new one.
    if (fCursor) g_object_unref(fCursor);
    fCursor = cursor;
    for (Window* window : GetWindows())
        if (GdkWindow* native = gtk_widget_get_window(static_cast<GtkDesktopWindow*>(window)->GetArea()))
            gdk_window_set_cursor(native, fCursor);
}

std::unique_ptr<Window> GtkDesktop::NewWindow(const WindowSetup& inSetup, WindowClient& inClient) {
    return std::make_unique<GtkDesktopWindow>(*this, inSetup, inClient);
}

// Must be called while the widget still has its native window, or the comparison can't find out
// that the input method knows it.
void GtkDesktop::WindowGone(GtkWidget* inWidget) {
    if (gtk_widget_get_window(inWidget) == fInputWindow) // the input method would still ask it
        gtk_im_context_set_client_window(fInputMethod, fInputWindow = nullptr);
    fAreaUnderDrag = nullptr; // another one hears of the next move
}

// What was typed before it still goes to the other window.
void GtkDesktop::FocusChanged(WindowRef inWindow, bool inGained) {
    if (inGained && !GetActiveWindow()) fHeldKey = 0; // who knows what happened elsewhere
    Post({.kind = inGained ? Event::kActivated : Event::kDeactivated, .window = inWindow});
}

// Window managers give the keys to whatever is pressed. While a dialog is open, it takes them back.
bool GtkDesktop::FollowFocus(const Event& inEvent) {
    // True means that the event is used up, and NextEvent then goes on to the next one. Because
    // this happens when events are taken, not when they are posted, the active window changes in
    // step with the keys in the queue.
    if (inEvent.kind != Event::kActivated && inEvent.kind != Event::kDeactivated) return false;
    Window* const window = FindWindow(inEvent.window);
    // It may have been closed while the event was waiting.
    if (!window) return true;
    if (inEvent.kind == Event::kDeactivated) {
        // If the other window's activation came first, this one is no longer active, and its late
        // farewell must not take the keys from the new one.
        if (window->IsActive()) Activate(0);
    } else if (TakesInput(*window)) {
        MoveToFront(*window);
        Activate(inEvent.window);
    } else {
        FindFrontWindow()->BringToFront();
    }
    return true;
}

// Asks the X server itself. Viewable means that the window and all those around it are mapped,
// which X demands of a window that is to get the keys.
static bool IsOnScreen(GdkWindow* inWindow) {
    XWindowAttributes state;
    return XGetWindowAttributes(GDK_WINDOW_XDISPLAY(inWindow), GDK_WINDOW_XID(inWindow), &state) &&
           state.map_state == IsViewable;
}

// What is typed between the end of a window and the window manager's choice of another would reach nobody. One that has
// just been opened takes a moment to appear.
void GtkDesktop::HandKeysOn(GtkWidget* inFrom) {
    // 18 ticks are 0.3 seconds. The wait blocks, looking every 2 milliseconds, and after it the
    // keys are handed over in any case.
    constexpr int64_t kPatience = 18;
    const Window* next = FindFrontWindow();
    // If the vanishing window does not have the keys, they may be with another program, and taking
    // them from there would be wrong.
    if (!next || !gtk_window_has_toplevel_focus(GTK_WINDOW(inFrom))) return;
    GdkWindow* const window = gtk_widget_get_window(static_cast<const GtkDesktopWindow*>(next)->GetWidget());
    if (!window || !GDK_IS_X11_WINDOW(window)) return;
    const int64_t end = Ticks() + kPatience;
    while (!IsOnScreen(window) && Ticks() < end) g_usleep(2000);
    GdkDisplay* const display = gdk_window_get_display(window);
    // X answers with an error if the window can't take the focus, and GDK would end the program
    // over it without this trap.
    gdk_x11_display_error_trap_push(display);
    XSetInputFocus(GDK_DISPLAY_XDISPLAY(display), GDK_WINDOW_XID(window), RevertToParent, CurrentTime);
    gdk_x11_display_error_trap_pop_ignored(display); // a minimised one can't have them
}

// ---- Events ----

// GTK forgets them while a menu is open. What its own dialogs do is theirs.
bool GtkDesktop::HandleCloseBox(const GdkEvent& inEvent) {
    // True keeps the event from GTK, even when nothing is posted: a window behind a dialog ignores
    // its close box but must not be destroyed by it. The window itself is not closed here; its
    // owner decides when the event arrives.
    if (inEvent.type != GDK_DELETE) return false;
    gpointer widget = nullptr;
    gdk_window_get_user_data(inEvent.any.window, &widget);
    const auto isOwn = [](const GtkWidget* inWidget) {
        return
            [=](const Window* window) { return static_cast<const GtkDesktopWindow*>(window)->GetWidget() == inWidget; };
    };
    const std::span<Window* const> windows = GetWindows();
    const auto closed = std::ranges::find_if(windows, isOwn(static_cast<GtkWidget*>(widget)));
    if (closed == windows.end()) return false;
    // A grab by one of our own windows is no hindrance. One by any other widget, such as a dialog
    // of GTK's, is.
    const GtkWidget* const busy = gtk_grab_get_current();
    if (TakesInput(**closed) && (!busy || std::ranges::any_of(windows, isOwn(busy))))
        Post({.kind = Event::kCloseRequested, .window = (*closed)->GetRef()});
    return true;
}

void GtkDesktop::Post(Event inEvent) {
    inEvent.when = Ticks();
    // Only neighbours in the queue are merged. Two moves followed by a press and another move
    // become move, press, move, so a press keeps the place that led up to it.
    if (!fEvents.empty() && fEvents.back().kind == inEvent.kind && fEvents.back().window == inEvent.window &&
        (inEvent.kind == Event::kMouseMoved || inEvent.kind == Event::kResized))
        fEvents.pop_back(); // only the last one counts
    fEvents.push_back(std::move(inEvent));
}

bool GtkDesktop::IsSeen() const {
    return std::ranges::any_of(GetWindows(), [](const Window* window) {
        return window->IsVisible() && static_cast<const GtkDesktopWindow*>(window)->IsSeen();
    });
}

// With no window to be seen it allows 3600 ticks, a minute, between two rounds of work; Pump
// returns early if one shows up again. While none is active they are probed, because whether they
// are seen is learned from GTK's drawing.
int64_t GtkDesktop::IdleTicks() {
    constexpr int64_t kAsleep = 3600;
    if (!IsSeen()) return kAsleep;
    if (!GetActiveWindow())
        for (Window* window : GetWindows()) static_cast<GtkDesktopWindow*>(window)->Probe();
    return Desktop::IdleTicks();
}

// With 0 ticks it only works off what is pending and does not block. Otherwise it sleeps in GTK
// until an event is posted, a window is seen again, a drag has ended or the time is over.
bool GtkDesktop::Pump(int64_t inTicks) {
    bool isLate = false;
    const auto ring = +[](gpointer late) -> gboolean {
        *static_cast<bool*>(late) = true;
        return G_SOURCE_REMOVE;
    };
    // One tick becomes 16 milliseconds. The cap of 100 seconds also keeps the number within a
    // guint.
    const auto milliseconds = guint(std::clamp<int64_t>(inTicks * 1000 / 60, 0, 100000));
    const guint timer = inTicks > 0 ? g_timeout_add(milliseconds, ring, &isLate) : 0;
    const size_t before = fEvents.size();
    const bool isAsleep = !IsSeen();
    do gtk_main_iteration_do(inTicks > 0);
    while (fEvents.size() == before && !(isAsleep && IsSeen()) && !isLate && !fDragEnded &&
           (inTicks > 0 || gtk_events_pending()));
    // The timer writes to a variable on this stack, so it must not outlive the call. One that has
    // rung has removed itself already, and its number is no longer valid.
    if (timer && !isLate) g_source_remove(timer);
    return fEvents.size() != before;
}

bool GtkDesktop::NextEvent(Event& outEvent, int64_t inTicks) {
    while (gtk_events_pending() && fEvents.size() < 100) gtk_main_iteration_do(false);
    // Changes of activation come first, then the queue, and updates only when that is empty, so
    // that windows are not drawn again between events that are already waiting. After a change of
    // focus the loop starts over, as it may have caused an activation.
    const auto take = [&] {
        while (!NextActivation(outEvent)) {
            if (fEvents.empty()) return NextUpdate(outEvent);
            outEvent = std::move(fEvents.front());
            fEvents.pop_front();
            if (FollowFocus(outEvent)) continue;
            Follow(outEvent);
            Address(outEvent);
            break;
        }
        return true;
    };
    if (take()) return true;
    // Waits only when there was nothing at all. The second try also picks up updates that became
    // due meanwhile.
    if (inTicks > 0) Pump(inTicks);
    return take();
}

// The condition looks at the display's events alone, so timers and idle work that are due don't
// keep the loop going.
void GtkDesktop::TakeInput() {
    while (gdk_events_pending()) gtk_main_iteration_do(false);
}

// Work that asks has no time for events. What a dialog or another program covered is shown again all the same.
bool GtkDesktop::TakeEscape() {
    TakeInput();
    G_GNUC_BEGIN_IGNORE_DEPRECATIONS // there is no other way to draw without waiting
    gdk_window_process_all_updates();
    G_GNUC_END_IGNORE_DEPRECATIONS
    return TakeEscapeFrom(fEvents);
}

// For loops that follow a held button. It waits at most once and may return without any news of
// the mouse.
void GtkDesktop::TrackMouse(int64_t inTicks) {
    const auto isMouse = [](const Event& event) {
        return event.kind == Event::kMouseMoved || event.kind == Event::kMouseUp;
    };
    auto next = std::ranges::find_if(fEvents, isMouse);
    if (next == fEvents.end()) {
        Pump(inTicks);
        next = std::ranges::find_if(fEvents, isMouse);
    }
    Event update;
    while (NextUpdate(update)) Dispatch(update); // what the loop has changed is seen at once
    // Dispatching runs the windows' code, which may have changed the queue, so the earlier
    // iterator can't be used any more.
    next = std::ranges::find_if(fEvents, isMouse);
    if (next == fEvents.end()) return;
    Follow(*next);
    // A move is used up, but the release stays in the queue for the loop, or NextEvent after it,
    // to find.
    if (next->kind == Event::kMouseMoved) fEvents.erase(next);
}

// GTK's pending events are fetched first, or clicks and keys already made would still arrive
// afterwards. Releases of the button, moves and changes of focus or size stay, since others rely
// on them to know the state.
void GtkDesktop::FlushEvents() {
    while (gtk_events_pending()) gtk_main_iteration_do(false);
    std::erase_if(fEvents, [](const Event& event) {
        return event.kind == Event::kMouseDown || event.kind == Event::kKeyDown || event.kind == Event::kKeyUp;
    });
}

// Control stands for the command key and Alt, which is usually GDK's first modifier, for the
// option key.
uint16_t ToModifiers(guint inState) {
    uint16_t modifiers = 0;
    if (inState & GDK_CONTROL_MASK) modifiers |= kCommandModifier;
    if (inState & GDK_SHIFT_MASK) modifiers |= kShiftModifier;
    if (inState & GDK_LOCK_MASK) modifiers |= kCapsLockModifier;
    if (inState & GDK_MOD1_MASK) modifiers |= kOptionModifier;
    return modifiers;
}

void GtkDesktop::HandleInput(GdkEvent& inEvent) {
    const GdkEventType type = gdk_event_get_event_type(&inEvent);
    if (type == GDK_KEY_PRESS || type == GDK_KEY_RELEASE) return HandleKey(inEvent.key);
    HandleMouse(inEvent);
}

// False for less than a step.
bool GtkDesktop::ReadWheel(const GdkEvent& inEvent, Event& ioEvent) {
    gdouble across = 0, down = 0;
    GdkScrollDirection direction;
    // A wheel with notches tells a direction, and each notch is one step: 1 for up or left, -1 for
    // down or right. Sideways is marked with the shift modifier.
    if (gdk_event_get_scroll_direction(&inEvent, &direction)) {
        ioEvent.steps = direction == GDK_SCROLL_UP || direction == GDK_SCROLL_LEFT ? 1 : -1;
        if (direction == GDK_SCROLL_LEFT || direction == GDK_SCROLL_RIGHT) ioEvent.modifiers |= kShiftModifier;
        return true;
    }
    gdk_event_get_scroll_deltas(&inEvent, &across, &down);
    const bool isAcross = std::abs(across) > std::abs(down);
    if (isAcross) ioEvent.modifiers |= kShiftModifier;
    // Smooth deltas grow downwards and to the right, hence the minus. Parts of a step are saved
    // up: three times 0.4 down makes -0.4, -0.8 and -1.2, of which the third gives one step of -1
    // and leaves -0.2.
    fWheel -= isAcross ? across : down;
    ioEvent.steps = int32_t(fWheel);
    fWheel -= ioEvent.steps;
    return ioEvent.steps != 0;
}

void GtkDesktop::HandleMouse(GdkEvent& inEvent) {
    gdouble x = 0, y = 0;
    // Places are those of the whole screen, and the window is looked up among ours by place, not
    // taken from GTK. During a grab GTK names the window that holds it, whatever lies under the
    // mouse.
    gdk_event_get_root_coords(&inEvent, &x, &y);
    GdkModifierType state{};
    gdk_event_get_state(&inEvent, &state);
    Event event{.kind = Event::kMouseMoved, .where = {int32_t(x), int32_t(y)}, .modifiers = ToModifiers(state)};
    const Window* under = FindWindowAt(event.where);
    event.window = under ? under->GetRef() : 0;
    switch (gdk_event_get_event_type(&inEvent)) {
    case GDK_BUTTON_PRESS:
    case GDK_BUTTON_RELEASE: {
        const guint button = inEvent.button.button;
        if (button != GDK_BUTTON_PRIMARY && button != GDK_BUTTON_SECONDARY) return;
        const bool isDown = gdk_event_get_event_type(&inEvent) == GDK_BUTTON_PRESS;
        // Before the press is queued, so that the text being composed is settled where it was
        // begun.
        if (isDown) FinishComposing();
        event.kind = isDown ? Event::kMouseDown : Event::kMouseUp;
        event.secondary = button == GDK_BUTTON_SECONDARY;
        break;
    }
    case GDK_SCROLL:
        event.kind = Event::kWheel;
        if (!ReadWheel(inEvent, event)) return;
        break;
    case GDK_MOTION_NOTIFY: break;
    default: return; // a double press follows two single ones
    }
    Post(std::move(event));
}

} // namespace platform

// The plain C name can be looked up once the library is loaded. The caller owns the desktop, and
// has to expect the exception that the constructor throws without a display.
extern "C" platform::Desktop* NewDesktop() { return new platform::GtkDesktop; }
