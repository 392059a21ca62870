/*
 * Turns what happens on a form into event records for the plug-in's routine, and the routine's
 * answers into results for the form. Each event ends in the Send that takes a record, which adds
 * the area's bounds, name and window and calls the routine. The routine answers by changing the
 * record, mostly its message, and gets the address of fRef to keep its reference there. The
 * constructor sends the first event, and the destructor sends the last one if the area hasn't been
 * closed by then.
 */
#include "Host/Areas.h"

namespace host {

Area::Area(Routine routine, Use use, Description description)
    : fRoutine(std::move(routine)), fDescription(std::move(description)) {
    QoSavedState state;
    state.printing = true;
    state.table = fDescription.table;
    state.page = fDescription.page;
    // A form without a table is announced as -1, not 0. The saved state is a local variable, so
    // its pointer holds only during this call.
    QoEventRecord event;
    event.what = kQoInitArea;
    event.when = fDescription.table ? fDescription.table : -1;
    event.where = {fDescription.page, 0};
    event.modifiers = use == kForInput;
    if (use == kForPrinting) event.savedState = &state;
    Send(event);
}

Area::~Area() {
    if (fRef) Send(kQoCloseArea, kQoMustClose);
}

void Area::Send(QoEventRecord& event, platform::Port* port) {
    // The name and the bounds are lent, not copied: the block points into fDescription and is gone
    // when the routine returns.
    const HostText name{int32_t(fDescription.name.size()), fDescription.name.data()};
    QoAreaBlock block{&event, &fDescription.bounds, &name, fDescription.window, port, &fRef};
    fRoutine(block);
}

QoEventRecord Area::Send(QoAreaEvent what, int32_t message, platform::Port* port) {
    QoEventRecord event;
    event.what = what;
    event.message = message;
    Send(event, port);
    return event;
}

bool Area::Activate(bool active, bool withWindow) {
    QoEventRecord event;
    event.what = active ? kQoActivate : kQoDeactivate;
    event.when = withWindow;
    Send(event);
    // The two ways are judged differently: an event that the routine leaves unhandled means no
    // when entering, but not when leaving.
    return event.message != (active ? kQoNotHandled : kQoKeepsFocus); // one without a focus can always be left
}

void Area::Leave() {
    QoEventRecord event;
    event.what = kQoDeactivate;
    // Activate sends 0 or 1 here, so 2 tells this case apart. The answer is not looked at: the
    // area can't refuse.
    event.when = 2;
    Send(event);
}

bool Area::MayClose() { return Send(kQoCloseArea, kQoMayClose).message != kQoStays; }

bool Area::Close(QoCloseRequest request) {
    if (Send(kQoCloseArea, request).message == kQoStays) return false;
    // Keeps the destructor from closing it a second time. An area that stays keeps its reference
    // and can be asked again.
    fRef = 0;
    return true;
}

static QoAreaEvent ToAreaEvent(const platform::Event& event) {
    using platform::Event;
    switch (event.kind) {
    case Event::kMouseDown: return kQoMouseDown;
    case Event::kMouseUp: return kQoMouseUp;
    case Event::kWheel: return kQoWheel;
    // A key that is held down comes as another event than its first press.
    case Event::kKeyDown: return event.repeated ? kQoAutoKey : kQoKeyDown;
    case Event::kKeyUp: return kQoKeyUp;
    case Event::kCompose: return kQoCompose;
    case Event::kText: return kQoText;
    default: return kQoMouseMoved;
    }
}

int32_t Area::HandleInput(const platform::Event& event, platform::Point where) {
    QoEventRecord record;
    record.what = ToAreaEvent(event);
    // The same field carries the steps or the caret in and the answer out, so the caller has to
    // read it as an answer afterwards.
    record.message = event.kind == platform::Event::kWheel ? event.steps : event.caret;
    record.where = {where.x, where.y};
    record.modifiers = event.modifiers;
    record.key = event.key;
    record.text = event.text.c_str();
    record.secondary = event.secondary;
    record.time = event.when;
    Send(record);
    return record.message;
}

// Asks first whether the area could take the drag at all, and only a clear yes leads on to the
// second event. That one reuses the record, so its modifiers still say yes, and a routine that
// leaves them alone has agreed.
bool Area::HandleDrag(QoDrag drag, bool dropped) {
    QoEventRecord event;
    event.drag = &drag;
    event.what = kQoCanDrop;
    Send(event);
    if (event.modifiers != kQoYes) return false;
    event.what = dropped ? kQoDrop : kQoDragOver;
    Send(event);
    return event.modifiers != kQoNo;
}

void Area::FillDrag(int32_t drag) {
    QoDrag block{.drag = drag};
    QoEventRecord event;
    event.what = kQoFillDrag;
    event.drag = &block;
    Send(event);
}

void Area::DragLeft() {
    QoDrag block{.phase = 1};
    QoEventRecord event;
    event.what = kQoDragOver;
    event.drag = &block;
    Send(event);
}

void Area::Draw(platform::Port& port) { Send(kQoDraw, 0, &port); }

bool Area::BeginPrinting() { return Send(kQoBeginPrinting).message == kQoPrints; }

void Area::Print(platform::Port& port, const QoRect& slice) {
    // The routine sees the slice as the area's bounds, since Send passes on the address of this
    // field. The real ones come back afterwards for the events that follow.
    const QoRect bounds = std::exchange(fDescription.bounds, slice);
    Send(kQoPrint, 0, &port);
    fDescription.bounds = bounds;
}

} // namespace host
