#include "Host/Forms.h"

#include "Host/Ending.h"
#include "Host/Scripts.h"
#include "Host/Tables.h"
#include "Platform/desktop/Clock.h"
#include "Platform/text/Unicode.h"

#include <algorithm>

namespace host {

using platform::Desktop;
using platform::Event;

Forms::Forms(StandInHost& host, PlugIn& plugIn) : fHost(host), fPlugIn(plugIn), fLastStore(platform::Ticks()) {
    DefineFunctions();
    host.GetServices().Offer(kQoRunDrag, [this](QoCallExBlock& block) { RunDrag(block); });
    host.GetServices().Offer(kQoSetAreaTitle, [this](QoCallExBlock& block) {
        for (const auto& [number, form] : fForms) form->FollowTitle(QoAreaRef(block.param1), block.name);
    });
    host.GetDialogs().OnIdle([this] { Idle(); });
    host.GetServices().Offer(kQoPassAreaVariable, [this](QoCallExBlock& block) {
        for (const auto& [number, form] : fForms)
            if (!form->IsClosed() && form->GetWindow().IsActive()) form->GiveFocus(block.name);
    });
    host.GetTables().Observe([this](int32_t table, Tables::Step step) {
        bool isSaved = true;
        for (const auto& [number, form] : fForms)
            if (step == Tables::kHasMoved)
                form->Load(table);
            else
                isSaved &= form->Save(table, step == Tables::kLeaves);
        return isSaved;
    });
}

// What areas call as they end may look at the other forms, close them, and lead to another record.
Forms::~Forms() {
    fWorking++;
    for (; !fForms.empty(); fForms.extract(fForms.begin()))
        if (Form& form = *fForms.begin()->second; !form.IsClosed()) form.Store();
    fHost.GetTables().Observe({});
    fHost.GetDialogs().OnIdle({});
    fHost.OfferAbsentServices();
}

int32_t Forms::Open(FormSetup setup) {
    setup.step = fLastStep = fForms.empty() ? 0 : fLastStep + 1;
    const int32_t number = ++fLastNumber;
    fForms.emplace(number, std::make_unique<Form>(fHost, fPlugIn, setup));
    HandleWaiting(); // a method that hears of it may open another one
    return number;
}

Form& Forms::Find(int64_t number) {
    const auto found = fForms.find(int32_t(number));
    if (found == fForms.end() || found->second->IsClosed()) throw ProgramError("the form is closed");
    return *found->second;
}

// ---- Events ----

// A program that plays the user hears what its methods do wrong. Where a person does something, nobody has called them:
// it is printed at once, and shown when the person pauses, for nothing to be typed into an alert. What isn't the
// person's doing says it once: idle methods would say it again and again, and a window that is activated after each
// alert, too.
void Forms::Watch(bool byPerson, const std::function<void()>& work) {
    if (!HasPerson()) return work();
    Language& language = fHost.GetLanguage();
    const std::string before = language.TakeMethodError();
    work();
    const std::string error = language.TakeMethodError();
    language.Report(before);
    if (error.empty() || (!byPerson && !fToldOnce.insert(error).second)) return;
    PrintError(error);
    if (fErrors.find(error) == std::string::npos) fErrors += (fErrors.empty() ? "" : "\n") + error;
}

void Forms::ShowErrors() {
    if (fErrors.empty()) return;
    Watch(false, [this] {
        try {
            fHost.ShowAlert(platform::ToUTF16(std::exchange(fErrors, {})));
        } catch (const std::runtime_error&) { // without the alert's form, what was printed has to do
        }
    });
}

static bool IsByPerson(Event::Kind kind) {
    switch (kind) {
    case Event::kMouseDown:
    case Event::kMouseUp:
    case Event::kWheel:
    case Event::kKeyDown:
    case Event::kText:
    case Event::kCloseRequested:
    case Event::kDropped: return true;
    default: return false;
    }
}

// A press or a shortcut may open a menu or a dialog of the desktop, and nothing else happens until that is closed.
void Forms::Handle(const Event& event) {
    constexpr uint16_t ofShortcuts = platform::kCommandModifier | platform::kOptionModifier;
    const bool isShortcut = event.kind == Event::kKeyDown && event.modifiers & ofShortcuts;
    if (event.kind == Event::kMouseDown || isShortcut) StoreAtPause(true);
    const bool isByPerson = IsByPerson(event.kind);
    if (isByPerson) fLastInput = platform::Ticks();
    Watch(isByPerson, [&] {
        if (event.kind != Event::kDeactivated) FollowPerson(); // what hears that he leaves may still write
        Desktop::Current().Dispatch(event);
    });
}

void Forms::HandleWaiting() {
    Event event;
    while (Desktop::Current().NextEvent(event, 0)) Handle(event);
}

// Whoever goes on without a pause has it done at times, too, but for no more than a twentieth of his time. What a
// record didn't take is tried again soon.
void Forms::StoreAtPause(bool soon) {
    constexpr int64_t kPause = 60, kLongest = 600, kShare = 20; // ticks
    const int64_t start = platform::Ticks();
    const int64_t due =
        std::min(std::max(fLastInput, fLastStore) + kPause, fLastStore + (fHasStored ? kLongest : kPause));
    if (start < fNextStore || (start < due && !soon)) return;
    fHasStored = true;
    for (const auto& [number, form] : fForms)
        if (!form->IsClosed()) fHasStored &= form->StoreAtPause();
    fHost.Idle(); // which takes its time, too
    fLastStore = platform::Ticks();
    fNextStore = fLastStore + (fLastStore - start) * kShare;
}

bool Forms::MayEnd() {
    fWorking++; // those that are closed meanwhile end later
    fHost.GetTables().SwapRecords();
    bool mayEnd = true;
    for (const auto& [number, form] : fForms)
        if (!form->IsClosed()) mayEnd &= form->Store();
    // Who has had the forms before him is asked about documents that no record keeps.
    if (mayEnd && HasPerson() && fLastInput) mayEnd = CloseAllForms();
    if (mayEnd) {
        fHost.EndLog();
    } else {
        fHost.GetTables().SwapRecords(); // the program goes on
        for (const auto& [number, form] : fForms) form->Return();
    }
    fWorking--;
    return mayEnd;
}

// A form that is closed ends when none of its code runs any more. What that calls as it ends may look at the others.
void Forms::Sweep() {
    if (fWorking || fHost.GetLanguage().IsCalledBack()) return;
    const auto isClosed = [](const auto& form) { return form.second->IsClosed(); };
    for (auto found = fForms.begin(); (found = std::ranges::find_if(fForms, isClosed)) != fForms.end();)
        fForms.extract(found);
}

// Who comes to a form, or to the window that an area has in place of it, finds there what was written on another one,
// in a field that both show, and by other programs. Coming back from a dialog is no such way.
void Forms::FollowPerson() {
    const platform::Window* active = Desktop::Current().GetActiveWindow();
    if (!active) fEntered = 0;
    if (!active || fEntered == active->GetRef() || active->GetKind() != platform::WindowKind::kDocument) return;
    const platform::WindowRef window = fEntered = active->GetRef();
    const auto isActive = [=](const auto& form) { return &form.second->GetWindow() == active; };
    const bool isForm = std::ranges::any_of(fForms, isActive);
    for (const auto& each : fForms) {
        Form& form = *each.second;
        if (form.IsClosed() || (isForm ? !isActive(each) : !form.IsElsewhere())) continue;
        for (const auto& [number, other] : fForms)
            if (other.get() != &form && !other->IsClosed()) other->SaveFor(form);
        form.CatchUp();
    }
    // What was asked on the way has left the window in front that has asked.
    platform::Window* const entered = Desktop::Current().FindWindow(window);
    if (entered && !entered->IsActive()) entered->BringToFront();
}

void Forms::Idle() {
    EndWhenAsked();
    Watch(false, [this] {
        FollowPerson();
        for (const auto& [number, form] : fForms)
            if (!form->IsClosed()) form->Idle();
    });
    StoreAtPause();
    fHost.Idle();
    fHost.GetProcesses().Yield();
}

void Forms::HandleNext(int64_t ticks) {
    constexpr int64_t kLongest = 60; // what was written just before nobody saw a window any more is stored, too
    fWorking++;
    Event event;
    if (Desktop::Current().NextEvent(event, std::min(ticks, kLongest))) {
        Handle(event);
        StoreAtPause();
    } else {
        Idle();
        ShowErrors();
    }
    fWorking--;
}

void Forms::Work(int64_t ticks) {
    const int64_t end = platform::Ticks() + ticks;
    do HandleNext(std::clamp<int64_t>(end - platform::Ticks(), 0, Desktop::Current().IdleTicks()));
    while (platform::Ticks() < end);
}

void Forms::WorkUntilClosed() {
    fLastInput = platform::Ticks(); // from now on, the forms are their user's
    for (Sweep(); !fForms.empty(); Sweep()) HandleNext(Desktop::Current().IdleTicks());
    ShowErrors(); // of closing the last one
}

// ---- Drags ----

void Forms::RunDrag(QoCallExBlock& block) {
    Area* area = nullptr;
    for (const auto& [number, form] : fForms)
        if (!area) area = form->FindArea(QoAreaRef(block.param1));
    if (!area) throw NotFound("there is no such area");
    Drags& drags = fHost.GetDrags();
    const int32_t drag = drags.Begin({.allowed = block.param2, .area = block.param1});
    area->FillDrag(drag);
    const auto* picture = static_cast<const platform::Port*>(block.pointer);
    block.param3 = drags.Carry(drag, [=](const auto& carried) { return Desktop::Current().RunDrag(carried, picture); });
    drags.End(drag);
}

// From another form, which this host doesn't have.
void Forms::Drop(Form& form, platform::Point where, const std::string& name, const std::string& shownBy) {
    Drag drag{.allowed = platform::Drag::kCopy, .shownBy = {.variable = platform::ToUTF16(shownBy)}};
    if (const size_t dot = name.find('.'); dot == name.npos)
        drag.value.variable = platform::ToUTF16(name);
    else
        std::tie(drag.value.table, drag.value.field) =
            fHost.GetTables().FindByName("[" + name.substr(0, dot) + "]" + name.substr(dot + 1));
    const int32_t number = fHost.GetDrags().Begin(std::move(drag));
    fHost.GetDrags().Carry(number, [&](const auto& carried) {
        const platform::WindowRef window = form.GetWindow().GetRef();
        for (const Event::Kind kind : {Event::kDragOver, Event::kDropped})
            Script().Post({.kind = kind, .window = window, .where = where, .drag = carried});
        HandleWaiting();
        return carried->action;
    });
    fHost.GetDrags().End(number);
}

} // namespace host
