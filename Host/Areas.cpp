#include "Host/Areas.h"

namespace host {

Area::Area(PlugIn& plugIn, Use use, Description description) : fPlugIn(plugIn), fDescription(std::move(description)) {
    QoSavedState state;
    state.printing = true;
    state.table = fDescription.table;
    state.page = fDescription.page;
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
    const HostText name{int32_t(fDescription.name.size()), fDescription.name.data()};
    QoAreaBlock block{&event, &fDescription.bounds, &name, fDescription.window, port, &fRef};
    fPlugIn.SendAreaEvent(block);
}

QoEventRecord Area::Send(QoAreaEvent what, int32_t message, platform::Port* port) {
    QoEventRecord event;
    event.what = what;
    event.message = message;
    Send(event, port);
    return event;
}

bool Area::Activate(bool active) {
    const int32_t answer = Send(active ? kQoActivate : kQoDeactivate).message;
    return answer != kQoNotHandled && answer != kQoKeepsFocus;
}

bool Area::Close() {
    if (Send(kQoCloseArea).message == kQoStays) return false;
    fRef = 0;
    return true;
}

void Area::Draw(platform::Port& port) { Send(kQoDraw, 0, &port); }

bool Area::BeginPrinting() { return Send(kQoBeginPrinting).message == kQoPrints; }

void Area::Print(platform::Port& port, const QoRect& slice) {
    const QoRect bounds = std::exchange(fDescription.bounds, slice);
    Send(kQoPrint, 0, &port);
    fDescription.bounds = bounds;
}

} // namespace host
