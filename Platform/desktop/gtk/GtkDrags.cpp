// Drags within this program, to others, and from them.
#include "Platform/desktop/gtk/GtkDesktop.h"

#include <algorithm>

namespace platform {

static GdkDragAction ToActions(uint8_t inActions) {
    return GdkDragAction((inActions & Drag::kMove ? GDK_ACTION_MOVE : 0) |
                         (inActions & Drag::kCopy ? GDK_ACTION_COPY : 0));
}

static uint8_t FromActions(GdkDragAction inActions) {
    return uint8_t((inActions & GDK_ACTION_MOVE ? Drag::kMove : 0) | (inActions & GDK_ACTION_COPY ? Drag::kCopy : 0));
}

// ---- From here ----

Drag::Action GtkDesktop::RunDrag(const std::shared_ptr<Drag>& inDrag, const Region&) {
    const Window* source = GetActiveWindow();
    if (!source) return Drag::kRefused;
    GtkWidget* const widget = static_cast<const GtkDesktopWindow*>(source)->GetArea();

    GtkTargetList* const targets = NewTargetList(inDrag->flavours);

    const auto give = +[](GtkWidget*, GdkDragContext*, GtkSelectionData* selection, guint type, guint, gpointer self) {
        GiveFlavour(static_cast<GtkDesktop*>(self)->fDragged->flavours, type, *selection);
    };
    // In this order, as far as they come: it was moved, nobody took it, it is over.
    const auto moved =
        +[](GtkWidget*, GdkDragContext*, gpointer self) { static_cast<GtkDesktop*>(self)->fDragResult = Drag::kMove; };
    const auto failed = +[](GtkWidget*, GdkDragContext*, GtkDragResult, gpointer self) -> gboolean {
        static_cast<GtkDesktop*>(self)->fDragResult = Drag::kRefused;
        return false;
    };
    const auto end =
        +[](GtkWidget*, GdkDragContext*, gpointer self) { static_cast<GtkDesktop*>(self)->fDragEnded = true; };
    fDragged = inDrag;
    fDragResult = Drag::kCopy;
    fDragEnded = false;
    fPressed = 0;
    const gulong signals[] = {g_signal_connect(widget, "drag-data-get", G_CALLBACK(give), this),
                              g_signal_connect(widget, "drag-data-delete", G_CALLBACK(moved), this),
                              g_signal_connect(widget, "drag-failed", G_CALLBACK(failed), this),
                              g_signal_connect(widget, "drag-end", G_CALLBACK(end), this)};
    const WindowRef window = source->GetRef();
    const GdkDragContext* const context = gtk_drag_begin_with_coordinates(widget, targets, ToActions(inDrag->allowed),
                                                                          GDK_BUTTON_PRIMARY, nullptr, -1, -1);
    gtk_target_list_unref(targets);

    constexpr int64_t kRound = 6;
    while (context && !fDragEnded && FindWindow(window)) {
        Event event; // its end answers the drag
        if (NextEvent(event, kRound)) Dispatch(event);
    }
    if (FindWindow(window))
        for (const gulong signal : signals) g_signal_handler_disconnect(widget, signal);
    const Drag::Action result = context && fDragEnded ? fDragResult : Drag::kRefused;
    fDragged = nullptr;
    fDragEnded = false;
    Post({.kind = Event::kMouseUp, .window = window, .where = fInput.mouse}); // it went to the drag
    return result;
}

// ---- To here ----

void GtkDesktop::ConnectDrops(GtkWidget* inArea, WindowRef inWindow) {
    gtk_drag_dest_set(inArea, GtkDestDefaults(0), nullptr, 0, GdkDragAction(GDK_ACTION_COPY | GDK_ACTION_MOVE));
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
    const std::shared_ptr<Drag> drag = fDragged ? fDragged : fIncoming;
    if (!window || !drag) return;
    const Rect& bounds = window->GetBounds();
    fInput.mouse = {bounds.left + inWhere.x, bounds.top + inWhere.y};
    if (inContext) g_object_ref(inContext);
    const auto answer = [=](const Drag*) {
        if (inKind == Event::kDragOver) gdk_drag_status(inContext, ToActions(drag->action), inTime);
        if (inKind == Event::kDropped)
            gtk_drag_finish(inContext, drag->action != Drag::kRefused, drag->action == Drag::kMove, inTime);
        if (inContext) g_object_unref(inContext);
    };
    Post({.kind = inKind,
          .window = window->GetRef(),
          .where = fInput.mouse,
          .drag = std::shared_ptr<Drag>(drag.get(), answer)});
}

gboolean GtkDesktop::DragMoved(GtkWidget* inArea, GdkDragContext* inContext, gint inX, gint inY, guint inTime,
                               gpointer inDesktop) {
    auto& desktop = *static_cast<GtkDesktop*>(inDesktop);
    if (!desktop.fDragged && !desktop.fIncoming) {
        desktop.fIncoming = std::make_shared<Drag>();
        desktop.fIncoming->allowed = FromActions(gdk_drag_context_get_actions(inContext));
        for (GList* each = gdk_drag_context_list_targets(inContext); each; each = each->next) {
            gchar* const name = gdk_atom_name(GDK_POINTER_TO_ATOM(each->data));
            if (const uint32_t type = FindFlavour(name))
                desktop.fIncoming->flavours[type]; // its data come with the drop
            g_free(name);
        }
        if (desktop.fIncoming->flavours.contains(kFiles)) desktop.fIncoming->flavours[kPict];
    }
    desktop.PostDrag(Event::kDragOver, inArea, {inX, inY}, inContext, inTime);
    return true;
}

void GtkDesktop::DragLeft(GtkWidget* inArea, GdkDragContext*, guint, gpointer inDesktop) {
    static_cast<GtkDesktop*>(inDesktop)->PostDrag(Event::kDragLeft, inArea, {}, nullptr, 0);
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
    desktop.fDropPoint = {inX, inY};
    desktop.FetchNextFlavour(inArea, inContext, inTime);
    return true;
}

void GtkDesktop::FetchNextFlavour(GtkWidget* inArea, GdkDragContext* inContext, guint inTime) {
    for (GList* each = gdk_drag_context_list_targets(inContext); each; each = each->next) {
        const GdkAtom target = GDK_POINTER_TO_ATOM(each->data);
        gchar* const name = gdk_atom_name(target);
        const auto found = fIncoming->flavours.find(FindFlavour(name));
        g_free(name);
        if (found == fIncoming->flavours.end() || !found->second.empty() || fFetched.contains(found->first)) continue;
        fFetched.insert(found->first);
        return gtk_drag_get_data(inArea, inContext, target, inTime);
    }
    fFetched.clear();
    std::erase_if(fIncoming->flavours, [](const auto& flavour) { return flavour.second.empty(); });
    PostDrag(Event::kDropped, inArea, fDropPoint, inContext, inTime);
    fIncoming = nullptr;
}

void GtkDesktop::DragArrived(GtkWidget* inArea, GdkDragContext* inContext, gint, gint, GtkSelectionData* inData, guint,
                             guint inTime, gpointer inDesktop) {
    auto& desktop = *static_cast<GtkDesktop*>(inDesktop);
    if (!desktop.fIncoming) return;
    gchar* const name = gdk_atom_name(gtk_selection_data_get_target(inData));
    const uint32_t type = FindFlavour(name);
    Flavours& flavours = desktop.fIncoming->flavours;
    if (const gint size = gtk_selection_data_get_length(inData); size > 0)
        flavours[type] = FromTarget(type, {gtk_selection_data_get_data(inData), size_t(size)}, name);
    g_free(name);
    if (type == kFiles && !flavours[type].empty()) flavours = {{kPict, std::move(flavours[type])}};
    desktop.FetchNextFlavour(inArea, inContext, inTime);
}

} // namespace platform
