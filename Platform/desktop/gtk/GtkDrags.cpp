// Drags within this program, to others, and from them.
#include "Platform/desktop/gtk/GtkClipboard.h"
#include "Platform/desktop/gtk/GtkDesktop.h"

#include <algorithm>

namespace platform {

// A value with neither bit becomes 0, which gdk_drag_status passes on as a refusal.
static GdkDragAction ToActions(uint8_t inActions) {
    return GdkDragAction((inActions & Drag::kMove ? GDK_ACTION_MOVE : 0) |
                         (inActions & Drag::kCopy ? GDK_ACTION_COPY : 0));
}

// Links and GDK's other actions have no counterpart here and are dropped.
static uint8_t FromActions(GdkDragAction inActions) {
    return uint8_t((inActions & GDK_ACTION_MOVE ? Drag::kMove : 0) | (inActions & GDK_ACTION_COPY ? Drag::kCopy : 0));
}

// ---- From here ----

// Beside the mouse, so that one sees where it goes; on screens that can do it, what lies below shines through.
static void SetPicture(GdkDragContext* inContext, const Port* inPicture) {
    constexpr double kOpacity = 0.8, kAside = 12;
    if (!inPicture) return gtk_drag_set_icon_default(inContext);
    const Rect size = inPicture->Bounds();
    const int32_t scale = inPicture->Scale();
    // Counted in pixels of the screen: a picture of 100 by 40 at scale 2 needs 200 by 80. The
    // device scale that follows lets the drawing go on in units of the port.
    const ImagePtr icon(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, size.Width() * scale, size.Height() * scale));
    cairo_surface_set_device_scale(icon.get(), scale, scale);
    cairo_t* const context = cairo_create(icon.get());
    cairo_set_source_surface(context, inPicture->Image(), 0, 0);
    // Without a compositor there is nothing to shine through, so the picture is drawn solid.
    cairo_paint_with_alpha(context, gdk_screen_is_composited(gdk_screen_get_default()) ? kOpacity : 1);
    cairo_destroy(context);
    // Set after the painting, which it would shift too. It is in pixels, hence the scale, and
    // moves the picture right and down from the mouse.
    cairo_surface_set_device_offset(icon.get(), kAside * scale, kAside * scale);
    // GTK takes its own reference, so the surface may be let go here.
    gtk_drag_set_icon_surface(inContext, icon.get());
}

// The widget tells these about the drag that begins there. Answers what to disconnect.
std::array<gulong, 4> GtkDesktop::HearOfDrag(GtkWidget* inWidget) {
    // Called when the receiver asks for data, possibly several times or not at all. The number
    // that comes with the target is taken as the flavour's type, and nothing is set for one that
    // the drag doesn't have.
    const auto give = +[](GtkWidget*, GdkDragContext*, GtkSelectionData* selection, guint type, guint, gpointer self) {
        OfferedFlavours& flavours = static_cast<GtkDesktop*>(self)->fDragged->flavours;
        if (flavours.Has(type)) GiveFlavour(type, flavours.Find(type), *selection);
    };
    // In this order, as far as they come: it was moved, nobody took it, it is over.
    const auto moved =
        +[](GtkWidget*, GdkDragContext*, gpointer self) { static_cast<GtkDesktop*>(self)->fDragResult = Drag::kMove; };
    const auto failed = +[](GtkWidget*, GdkDragContext*, GtkDragResult, gpointer self) -> gboolean {
        static_cast<GtkDesktop*>(self)->fDragResult = Drag::kRefused;
        // False lets GTK show its own sign that the drag failed.
        return false;
    };
    const auto end =
        +[](GtkWidget*, GdkDragContext*, gpointer self) { static_cast<GtkDesktop*>(self)->fDragEnded = true; };
    return {g_signal_connect(inWidget, "drag-data-get", G_CALLBACK(give), this),
            g_signal_connect(inWidget, "drag-data-delete", G_CALLBACK(moved), this),
            g_signal_connect(inWidget, "drag-failed", G_CALLBACK(failed), this),
            g_signal_connect(inWidget, "drag-end", G_CALLBACK(end), this)};
}

// Runs a loop of its own until the drag is over, so the caller gets the result at once, while
// windows go on receiving events. During that loop windows may close, even the one where the drag
// began.
Drag::Action GtkDesktop::RunDrag(const std::shared_ptr<Drag>& inDrag, const Port* inPicture) {
    const Window* source = GetActiveWindow();
    if (!source) return Drag::kRefused;
    GtkWidget* const widget = static_cast<const GtkDesktopWindow*>(source)->GetArea();
    GtkTargetList* const targets = NewTargetList(inDrag->flavours.GetAll());
    fDragged = inDrag;
    // Stays so when the drag ends without any other word: a receiver that took the data and didn't
    // ask for their deletion has copied them.
    fDragResult = Drag::kCopy;
    fDragEnded = false;
    fPressed = 0;
    // Before the drag begins, since GTK may ask for data or end it as soon as it runs. fDragged
    // has to be set by then, because the data are read from it.
    const std::array<gulong, 4> signals = HearOfDrag(widget);
    // The window is looked up by this reference from now on; the pointer may not outlast the
    // events handled below.
    const WindowRef window = source->GetRef();
    GdkDragContext* const context = gtk_drag_begin_with_coordinates(widget, targets, ToActions(inDrag->allowed),
                                                                    GDK_BUTTON_PRIMARY, nullptr, -1, -1);
    gtk_target_list_unref(targets);
    if (context) SetPicture(context, inPicture);

    constexpr int64_t kRound = 6;
    const auto isClosed = [&] { return !FindWindow(window) || !FindWindow(window)->IsVisible(); };
    while (context && !fDragEnded && !isClosed()) {
        Event event; // its end answers the drag
        // Waits only briefly, so that the end of the drag and the closing of the window are
        // noticed even when no event comes.
        if (NextEvent(event, kRound)) Dispatch(event);
    }
    // The window went away in the middle of the drag, which GTK would otherwise carry on.
    if (context && !fDragEnded) gtk_drag_cancel(context);
    // Handlers left on the widget would hear the next drag as well. If the window is gone, they
    // went with its widget.
    if (FindWindow(window))
        for (const gulong signal : signals) g_signal_handler_disconnect(widget, signal);
    // fDragResult began as a copy, so it says something only about a drag that existed and came to
    // its end.
    const Drag::Action result = context && fDragEnded ? fDragResult : Drag::kRefused;
    fDragged = nullptr;
    fDragEnded = false;
    Post({.kind = Event::kMouseUp, .window = window, .where = fInput.mouse}); // it went to the drag
    return result;
}

// ---- To here ----

void GtkDesktop::ConnectDrops(GtkWidget* inArea, WindowRef inWindow) {
    // Without default behaviour or a list of targets, GTK leaves it to the handlers below to judge
    // what is offered, to answer each movement and to finish the drop.
    gtk_drag_dest_set(inArea, GtkDestDefaults(0), nullptr, 0, GdkDragAction(GDK_ACTION_COPY | GDK_ACTION_MOVE));
    // The reference itself is kept in the pointer, nothing is allocated. WindowOf reads it back
    // and gets 0 where none was set.
    g_object_set_data(G_OBJECT(inArea), "window", GINT_TO_POINTER(inWindow));
    g_signal_connect(inArea, "drag-motion", G_CALLBACK(DragMoved), this);
    g_signal_connect(inArea, "drag-leave", G_CALLBACK(DragLeft), this);
    g_signal_connect(inArea, "drag-drop", G_CALLBACK(DragDropped), this);
    g_signal_connect(inArea, "drag-data-received", G_CALLBACK(DragArrived), this);
}

static WindowRef WindowOf(GtkWidget* inArea) { return GPOINTER_TO_INT(g_object_get_data(G_OBJECT(inArea), "window")); }

// The other program is answered when the window has seen the event, and so has the drag's action.
void GtkDesktop::PostDrag(Event::Kind inKind, GtkWidget* inArea, Point inWhere, GdkDragContext* inContext,
                          guint inTime) {
    const Window* window = FindWindow(WindowOf(inArea));
    // A drag of this program goes before one from outside, and its data are at hand without
    // asking.
    const std::shared_ptr<Drag> drag = fDragged ? fDragged : fIncoming;
    if (!window || (!drag && inKind != Event::kDragLeft)) return; // it may leave after its end
    const guint keys = gdk_keymap_get_modifier_state(gdk_keymap_get_for_display(gdk_display_get_default()));
    const Rect& bounds = window->GetBounds();
    // From the area to the screen: 10, 20 in a window at 300, 200 is 310, 220. Leaving brings no
    // place, so the last one stays.
    if (inKind != Event::kDragLeft) fInput.mouse = {bounds.left + inWhere.x, bounds.top + inWhere.y};
    // The event may wait in the queue after GTK has let the context go. The answer gives this
    // reference back.
    if (inContext) g_object_ref(inContext);
    // The answer is the deleter of a second shared pointer, so it runs when the last copy of the
    // event's drag goes away, whoever holds it. It keeps the real drag alive by its own capture
    // and reads the action that the window has chosen by then.
    const auto answer = [=](const Drag*) {
        if (inKind == Event::kDragOver && inContext) gdk_drag_status(inContext, ToActions(drag->action), inTime);
        // The source is told to delete its data only if the window moved them and the drag allowed
        // that.
        if (inKind == Event::kDropped)
            gtk_drag_finish(inContext, drag->action != Drag::kRefused,
                            drag->action == Drag::kMove && drag->allowed & Drag::kMove, inTime);
        if (inContext) g_object_unref(inContext);
    };
    Post({.kind = inKind,
          .window = window->GetRef(),
          .where = fInput.mouse,
          .modifiers = ToModifiers(keys),
          .drag = std::shared_ptr<Drag>(drag.get(), answer)});
}

// A mouse that rests may want more: a view scrolls on at its edge.
void GtkDesktop::RepeatDrag(GtkWidget* inArea, Point inWhere) {
    constexpr guint kMilliseconds = 50;
    // Each movement only renews the place; one timer serves them all. A null area stops nothing at
    // once, but the next tick finds it and ends the timer.
    fAreaUnderDrag = inArea;
    fPlaceUnderDrag = inWhere;
    if (fDragTimer || !inArea) return;
    const auto repeat = +[](gpointer context) -> gboolean {
        auto& self = *static_cast<GtkDesktop*>(context);
        const bool isOver = self.fAreaUnderDrag && (self.fDragged || self.fIncoming);
        // Zero lets the next movement start a new timer.
        if (!isOver) return self.fDragTimer = 0, G_SOURCE_REMOVE;
        // While events still wait, another would only lengthen the queue for a window that is slow
        // to answer.
        if (self.fEvents.empty())
            self.PostDrag(Event::kDragOver, self.fAreaUnderDrag, self.fPlaceUnderDrag, nullptr, 0);
        return G_SOURCE_CONTINUE;
    };
    fDragTimer = g_timeout_add(kMilliseconds, repeat, this);
}

gboolean GtkDesktop::DragMoved(GtkWidget* inArea, GdkDragContext* inContext, gint inX, gint inY, guint inTime,
                               gpointer inDesktop) {
    auto& desktop = *static_cast<GtkDesktop*>(inDesktop);
    const char* const kKnown = "known";
    // The mark on the context makes this happen once for each drag from outside, not with each
    // movement.
    if (!desktop.fDragged && !g_object_get_data(G_OBJECT(inContext), kKnown)) {
        g_object_set_data(G_OBJECT(inContext), kKnown, &desktop);
        desktop.fIncoming = std::make_shared<Drag>();
        for (GList* each = gdk_drag_context_list_targets(inContext); each; each = each->next) {
            gchar* const name = gdk_atom_name(GDK_POINTER_TO_ATOM(each->data));
            if (const uint32_t type = FindFlavour(name))
                desktop.fIncoming->flavours.Put(type, {}); // its data come with the drop
            g_free(name);
        }
        // The files may turn out to be pictures, which can't be known before the drop. Windows
        // that take only pictures must be able to accept until then.
        if (desktop.fIncoming->flavours.Has(kFilesFlavour)) desktop.fIncoming->flavours.Put(kPictureFlavour, {});
    }
    // Its user may choose on the way, with the keys that the other program knows.
    // Files stay where they are.
    if (!desktop.fDragged)
        desktop.fIncoming->allowed = desktop.fIncoming->flavours.Has(kFilesFlavour)
                                         ? uint8_t(Drag::kCopy)
                                         : FromActions(gdk_drag_context_get_suggested_action(inContext));
    desktop.PostDrag(Event::kDragOver, inArea, {inX, inY}, inContext, inTime);
    desktop.RepeatDrag(inArea, {inX, inY});
    // True tells GTK that this place handles the drag, so that it also reports when the drag
    // leaves.
    return true;
}

// GTK sends this before a drop too, so fIncoming has to stay: DragDropped still needs it.
void GtkDesktop::DragLeft(GtkWidget* inArea, GdkDragContext*, guint, gpointer inDesktop) {
    auto& desktop = *static_cast<GtkDesktop*>(inDesktop);
    desktop.RepeatDrag(nullptr, {});
    desktop.PostDrag(Event::kDragLeft, inArea, {}, nullptr, 0);
}

// The data are fetched one by one; the drop happens with the last of them.
gboolean GtkDesktop::DragDropped(GtkWidget* inArea, GdkDragContext* inContext, gint inX, gint inY, guint inTime,
                                 gpointer inDesktop) {
    auto& desktop = *static_cast<GtkDesktop*>(inDesktop);
    if (desktop.fDragged) {
        desktop.PostDrag(Event::kDropped, inArea, {inX, inY}, inContext, inTime);
        return true;
    }
    if (!desktop.fIncoming) return false;
    // The data arrive later, in calls that don't carry this place.
    desktop.fDropPoint = {inX, inY};
    desktop.FetchNextFlavour(inArea, inContext, inTime);
    return true;
}

// Asks for one flavour and returns; DragArrived stores it and comes back here, until nothing is
// left to ask for. Then the drop is posted with all that came.
void GtkDesktop::FetchNextFlavour(GtkWidget* inArea, GdkDragContext* inContext, guint inTime) {
    for (GList* each = gdk_drag_context_list_targets(inContext); each; each = each->next) {
        const GdkAtom target = GDK_POINTER_TO_ATOM(each->data);
        gchar* const name = gdk_atom_name(target);
        const uint32_t type = FindFlavour(name);
        g_free(name);
        // The empty entry marks the flavour as asked for. If a source offers two targets for the
        // same flavour, the first in its list is taken and the second passed over.
        if (!fIncoming->flavours.Has(type) || !fFetched.try_emplace(type).second) continue;
        return gtk_drag_get_data(inArea, inContext, target, inTime);
    }
    // Entries still empty were refused or had nothing usable, and must not look like data to the
    // window.
    std::erase_if(fFetched, [](const auto& flavour) { return flavour.second.empty(); });
    fIncoming->flavours = OfferedFlavours(std::exchange(fFetched, {}));
    PostDrag(Event::kDropped, inArea, fDropPoint, inContext, inTime);
    // The posted event holds the drag by its own pointer, so it can be forgotten here.
    fIncoming = nullptr;
}

void GtkDesktop::DragArrived(GtkWidget* inArea, GdkDragContext* inContext, gint, gint, GtkSelectionData* inData, guint,
                             guint inTime, gpointer inDesktop) {
    auto& desktop = *static_cast<GtkDesktop*>(inDesktop);
    if (!desktop.fIncoming) return;
    gchar* const name = gdk_atom_name(gtk_selection_data_get_target(inData));
    const uint32_t type = FindFlavour(name);
    std::vector<uint8_t>& data = desktop.fFetched[type];
    // GTK reports a failed transfer with a negative length. The entry then stays empty and is
    // removed before the drop.
    if (const gint size = gtk_selection_data_get_length(inData); size > 0)
        data = FromTarget(type, {gtk_selection_data_get_data(inData), size_t(size)}, name);
    g_free(name);
    if (type == kFilesFlavour) {
        // Takes the list of files out of its entry, so it isn't offered itself: either its
        // pictures are, or the other flavours.
        Flavours pictures = ReadPictureFiles(FindPictureFiles(std::exchange(data, {})));
        if (!pictures.empty()) { // they stand for all others
            // With no flavours wanted any more, FetchNextFlavour asks for nothing further and
            // drops the pictures at once.
            desktop.fIncoming->flavours = {};
            desktop.fFetched = std::move(pictures);
        }
    }
    desktop.FetchNextFlavour(inArea, inContext, inTime);
}

} // namespace platform
