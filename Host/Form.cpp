#include "Host/Form.h"

#include "Platform/Memory.h"
#include "Platform/desktop/Clock.h"
#include "Platform/desktop/Keyboard.h"
#include "Platform/drawing/Theme.h"
#include "Platform/text/Unicode.h"

#include <algorithm>

namespace host {

using platform::Event;

// A window that is larger than the screen would hide its lower edge. Those that open beside others are staggered.
static platform::Rect FitOntoScreen(const FormSetup& setup) {
    constexpr int32_t kTitle = 40;
    const platform::Rect screen = platform::Desktop::Current().Screens().front();
    const int32_t width = std::min(setup.width, screen.Width());
    const int32_t height = std::min(setup.height, screen.Height() - kTitle);
    const platform::Rect middle = CenteredOnScreen(width, height);
    const auto step = [&](int32_t from, int32_t first, int32_t last) {
        return setup.step ? first + (from - first + setup.step * kTitle) % std::max(last - first + 1, 1) : from;
    };
    const int32_t left = step(middle.left, screen.left, screen.right - width);
    const int32_t top = step(middle.top, screen.top + kTitle, screen.bottom - height);
    return {left, top, left + width, top + height};
}

Form::Form(StandInHost& host, PlugIn& plugIn, const FormSetup& setup)
    : fHost(host), fWidth(setup.width), fHeight(setup.height), fHasTitle(!setup.title.empty()) {
    fWindow = platform::Desktop::Current().NewWindow({.title = fHasTitle ? setup.title : u"Untitled",
                                                      .bounds = FitOntoScreen(setup),
                                                      .minimumWidth = 200,
                                                      .minimumHeight = 100},
                                                     *this);
    for (const FormSetup::Object& object : setup.areas) {
        // The field of an area's document bears the area's name, with a mark behind it.
        std::string name = object.name;
        int32_t table = 0, field = 0;
        if (const size_t dot = object.field.find('.'); dot != std::string::npos) {
            name = object.field.substr(dot + 1);
            if (name.ends_with('_')) name.pop_back();
            const std::string tableName = object.field.substr(0, dot);
            try {
                std::tie(table, field) = host.GetTables().FindByName("[" + tableName + "]" + name + "_");
            } catch (const NotFound&) {
                throw ProgramError("there is no table " + tableName + " with a field " + name + "_ for the area " +
                                   object.name);
            }
        }
        Place& place = fPlaces.emplace_back(Place{object.name, object.bounds, table, field, nullptr});
        place.area = std::make_unique<Area>(plugIn, Area::kForInput,
                                            Area::Description{.name = platform::ToUTF16(name),
                                                              .table = int16_t(table),
                                                              .bounds = object.bounds,
                                                              .window = fWindow->GetRef()});
        place.seen = host.GetTables().CountStored(table, field);
    }
    HandleSize();
    fWindow->SetVisible(true);
}

// What the areas call as they end may have the form drawn and asked.
Form::~Form() {
    fClosed = true;
    const std::vector<Place> ending = std::exchange(fPlaces, {});
}

Area* Form::FindArea(const std::string& name) {
    const auto found = std::ranges::find(fPlaces, name, &Place::name);
    return found == fPlaces.end() ? nullptr : found->area.get();
}

Area* Form::FindArea(QoAreaRef area) {
    const auto found = std::ranges::find(fPlaces, area, [](const Place& place) { return place.area->GetRef(); });
    return found == fPlaces.end() ? nullptr : found->area.get();
}

bool Form::IsElsewhere() {
    return !fWindow->IsVisible() &&
           std::ranges::any_of(fPlaces, [](const Place& place) { return place.area->IsElsewhere(); });
}

void Form::FollowTitle(QoAreaRef area, const char16_t* title) {
    if (!fHasTitle && fPlaces.size() == 1 && FindArea(area)) fWindow->SetTitle(title);
}

// What somebody has typed into a box, and not confirmed, takes effect before the record is stored. Methods that hear
// that he leaves may look at that or at another record, and write, into another area perhaps: that is stored, too.
bool Form::Store() {
    Place* const focus = GetFocus();
    const bool isDone = !focus || !focus->table || focus->area->MayClose();
    if (!fClosed) StoreAtPause();
    if (!std::exchange(fIsLeaving, true) && fIsEntered && GetFocus()) GetFocus()->area->Leave();
    return fClosed || (SaveAll() && isDone); // a method may have closed it
}

void Form::Return() {
    fIsLeaving = fIsEntered = false;
    if (!fClosed && fWindow->IsActive()) SetEntered(true);
}

bool Form::StoreAtPause() {
    fHost.SetPatient(false); // while others write: there is another time
    bool isStored = true;
    for (Place& place : fPlaces) isStored &= Save(place, false);
    fHost.SetPatient(true);
    return isStored;
}

// Others who write keep the record for a moment only. An area that is shown alone has a window in place of this one.
void Form::ShowWhetherStored() {
    constexpr int64_t kMoment = 240; // ticks; with the pause before them, five seconds
    const int64_t since = platform::Ticks() - kMoment;
    const bool isUnstored =
        std::ranges::any_of(fPlaces, [&](const Place& place) { return place.unstored && place.unstored <= since; });
    if (!isUnstored && !fSaysUnstored) return;
    fSaysUnstored = isUnstored;
    const auto isInPlace = [&](const platform::Window& window) {
        return !fWindow->IsVisible() && window.IsVisible() && window.GetKind() == platform::WindowKind::kDocument;
    };
    for (platform::Window* window : platform::Desktop::Current().GetWindows())
        if (window == fWindow.get() || isInPlace(*window)) window->SetRemark(isUnstored ? u" (not stored)" : u"");
}

bool Form::Close() {
    const auto mayClose = [&](const Place& place) { return fClosed || place.area->MayClose(); };
    if (!Store() || !std::ranges::all_of(fPlaces, mayClose)) {
        Return();
        return false;
    }
    for (Place& place : fPlaces)
        if (place.area->GetRef()) place.area->Close(kQoHasAgreed);
    fWindow->SetVisible(false);
    fClosed = true;
    return true;
}

bool Form::SaveAll() {
    bool isSaved = true;
    for (Place& place : fPlaces) isSaved &= Save(place);
    return isSaved;
}

// While letters are merged, the current record isn't his.
bool Form::Save(Place& place, bool mayAsk) {
    if (!place.table || !KeepsItsText(place)) return true;
    if (!mayAsk && fHost.GetTables().IsAway(place.table)) return false;
    const int64_t before = fHost.GetTables().CountStored(place.table, place.field);
    const bool isSaved = place.area->Save(mayAsk);
    if (place.seen == before) place.seen = fHost.GetTables().CountStored(place.table, place.field);
    if (isSaved || !place.unstored) place.unstored = isSaved ? 0 : platform::Ticks();
    ShowWhetherStored();
    return isSaved;
}

void Form::Load(Place& place) {
    place.area->Load();
    place.seen = fHost.GetTables().CountStored(place.table, place.field);
    place.unstored = 0;
    ShowWhetherStored();
}

void Form::SaveFor(const Form& other) {
    for (Place& place : fPlaces)
        if (std::ranges::any_of(other.fPlaces, [&](const Place& each) {
                return each.table == place.table && each.field == place.field;
            }))
            SaveToBeRead(place);
}

void Form::CatchUp() {
    StoreAtPause(); // a program may have written here, too
    Tables& tables = fHost.GetTables();
    tables.LookForOthers();
    for (Place& place : fPlaces) {
        if (!place.table || place.unstored || tables.IsAway(place.table)) continue;
        if (place.seen == tables.CountStored(place.table, place.field) || !place.area->CatchUp()) continue;
        place.seen = tables.CountStored(place.table, place.field);
    }
}

void Form::Idle() {
    for (size_t i = 0; i < fPlaces.size() && !fClosed; i++) fPlaces[i].area->Idle();
}

// Only whether an older letter may be converted is asked: else whoever reads it wouldn't find what was written here.
bool Form::SaveToBeRead(Place& place) {
    if (KeepsItsText(place)) place.area->WillBeRead();
    return Save(place, false);
}

bool Form::Save(int32_t table, bool leaves) {
    bool isSaved = true;
    for (Place& place : fPlaces)
        if (place.table == table) isSaved &= leaves ? Save(place) : SaveToBeRead(place);
    return isSaved;
}

bool Form::KeepsItsText(const Place& place) const { return !place.table || fHost.GetTables().HasRecord(place.table); }

void Form::Load(int32_t table) {
    for (Place& place : fPlaces)
        if (place.table == table) Load(place);
}

// ---- Place ----

static bool Overlap(int32_t from1, int32_t to1, int32_t from2, int32_t to2) { return from1 < to2 && from2 < to1; }

// Areas grow with the window where no other one is in their way.
void Form::HandleSize() {
    const int32_t wider = fWindow->GetBounds().Width() - fWidth, higher = fWindow->GetBounds().Height() - fHeight;
    for (Place& place : fPlaces) {
        const QoRect& own = place.designed;
        const auto isInTheWay = [&](const Place& other, bool across) {
            const QoRect& o = other.designed;
            return across ? o.left >= own.right && Overlap(o.top, o.bottom, own.top, own.bottom)
                          : o.top >= own.bottom && Overlap(o.left, o.right, own.left, own.right);
        };
        QoRect now = own;
        if (std::ranges::none_of(fPlaces, [&](const Place& other) { return isInTheWay(other, true); }))
            now.right = std::max(now.left + 1, now.right + wider);
        if (std::ranges::none_of(fPlaces, [&](const Place& other) { return isInTheWay(other, false); }))
            now.bottom = std::max(now.top + 1, now.bottom + higher);
        place.area->SetBounds(now);
    }
    if (fWindow->IsActive() && !GetFocus()) MoveFocus(fPlaces.size() - 1, 1); // there may be room for one now
}

// An area that is shown alone has a window in place of this one.
Form::Place* Form::FindAt(platform::Point where) {
    const auto found = std::ranges::find_if(fPlaces, [&](const Place& place) {
        if (!fWindow->IsVisible()) return place.area->IsElsewhere();
        const QoRect& bounds = place.area->GetBounds();
        return platform::Rect{bounds.left, bounds.top, bounds.right, bounds.bottom}.Contains(where);
    });
    return found == fPlaces.end() ? nullptr : &*found;
}

void Form::Draw(platform::Port& port) {
    for (Place& place : fPlaces) place.area->Draw(port);
}

// ---- Input ----

// False when the one that has it keeps it: what was typed there won't do.
bool Form::GiveFocus(size_t place) {
    if (place == fFocus) return true;
    const bool wasLeaving = std::exchange(fIsLeaving, true);
    const bool isLeft = !GetFocus() || GetFocus()->area->Activate(false);
    fIsLeaving = wasLeaving;
    if (!isLeft) return false;
    fFocus = place;
    if (Place* now = GetFocus(); now && !now->area->Activate(true)) fFocus = SIZE_MAX;
    return true;
}

// To the next one that takes it, which may be the same again.
void Form::MoveFocus(size_t from, size_t step) {
    if (!GiveFocus(SIZE_MAX)) return;
    for (size_t i = 1; i <= fPlaces.size(); i++) {
        GiveFocus((from + i * step) % fPlaces.size());
        if (GetFocus()) return;
    }
}

void Form::GiveFocus(std::u16string_view name) {
    const auto found = std::ranges::find(fPlaces, name, [](const Place& place) { return place.area->GetName(); });
    if (found != fPlaces.end()) GiveFocus(size_t(found - fPlaces.begin()));
}

// Only the area with the focus hears of it, but all look different.
void Form::HandleActivation(bool active) {
    if (fClosed) return;
    Redraw();
    if (!active || GetFocus()) return SetEntered(active);
    fIsEntered = true;
    MoveFocus(fPlaces.size() - 1, 1);
}

void Form::SetEntered(bool entered) {
    if (std::exchange(fIsEntered, entered) == entered || fIsLeaving) return;
    if (Place* focus = GetFocus()) focus->area->Activate(entered, true);
}

// A press belongs to one area until the button is released, wherever that was seen: menus and lists take it.
void Form::HandleMouse(const Event& event, platform::Point where) {
    const platform::InputState& input = platform::Desktop::Current().Input();
    const bool isHeld = event.kind == Event::kMouseUp || input.primaryDown || input.secondaryDown;
    if (event.kind == Event::kMouseDown || !isHeld) fPressed = SIZE_MAX;
    Place* place = fPressed < fPlaces.size() ? &fPlaces[fPressed] : FindAt(where);
    if (!place) {
        if (event.kind != Event::kMouseMoved) return;
        for (Place& each : fPlaces) each.area->HandleInput(event, where); // they know now that it has left them
        return platform::Desktop::Current().SetCursor(platform::Cursor::kArrow);
    }
    const size_t index = size_t(place - fPlaces.data());
    const bool enters = event.kind == Event::kMouseDown || (event.kind == Event::kWheel && fWindow->IsActive());
    if (enters && !GiveFocus(index) && event.kind == Event::kMouseDown) return;
    if (fClosed) return;
    if (event.kind == Event::kMouseDown) fPressed = index;
    if (event.kind == Event::kMouseUp) fPressed = SIZE_MAX;
    place->area->HandleInput(event, where);
}

// Tab leaves an area for the next one.
void Form::HandleKey(const Event& event) {
    Place* focus = GetFocus();
    if (!focus || !KeepsItsText(*focus)) return;
    const int32_t answer = focus->area->HandleInput(event, {});
    if (event.kind != Event::kKeyDown || fClosed) return;
    if (answer == kQoTabLeaves) return MoveFocus(fFocus, 1);
    if (answer == kQoShiftTabLeaves) return MoveFocus(fFocus, fPlaces.size() - 1);
    if (answer == kQoNotHandled) RunHostCommand(event);
}

bool CloseAllForms() {
    platform::Desktop& desktop = platform::Desktop::Current();
    std::vector<platform::WindowRef> windows;
    for (const platform::Window* window : desktop.GetWindows())
        if (window->GetKind() == platform::WindowKind::kDocument) windows.insert(windows.begin(), window->GetRef());
    for (const platform::WindowRef window : windows) {
        desktop.Dispatch({.kind = Event::kCloseRequested, .window = window});
        const platform::Window* left = desktop.FindWindow(window);
        if (left && left->IsVisible()) return false;
    }
    return true;
}

// The shortcuts of the host's own menus.
void Form::RunHostCommand(const Event& event) {
    static constexpr struct {
        char16_t letter;
        bool shift;
        QoAreaEvent what;
    } kCommands[] = {{u'z', false, kQoUndo}, {u'z', true, kQoRedo},   {u'y', false, kQoRedo},     {u'x', false, kQoCut},
                     {u'c', false, kQoCopy}, {u'v', false, kQoPaste}, {u'a', false, kQoSelectAll}};
    if (!(event.modifiers & platform::kCommandModifier)) return;
    const char16_t letter = platform::Keyboard::Current().Translate(event.key, 0);
    if (letter == u'w')
        return platform::Desktop::Current().Dispatch({.kind = Event::kCloseRequested, .window = event.window});
    if (letter == u'q') return void(CloseAllForms());
    for (const auto& command : kCommands)
        if (command.letter == letter && command.shift == bool(event.modifiers & platform::kShiftModifier))
            return GetFocus()->area->Run(command.what);
}

// ---- Drags ----

// What a drag carries goes through the host's own drags, where the plug-in finds it.
void Form::HandleDrag(const Event& event, platform::Point where) {
    Place* place = event.kind == Event::kDragLeft ? nullptr : FindAt(where);
    const size_t over = place ? size_t(place - fPlaces.data()) : SIZE_MAX;
    if (fUnderDrag != over && fUnderDrag < fPlaces.size()) fPlaces[fUnderDrag].area->DragLeft();
    fUnderDrag = event.kind == Event::kDropped ? SIZE_MAX : over;
    if (!place) return;

    Drags& drags = fHost.GetDrags();
    const int32_t carried = drags.FindCarried(*event.drag);
    const int32_t number = carried ? carried : drags.Begin(Drags::FromDesktop(*event.drag));
    Drag& drag = *drags.Find(number);
    drag.action = 0;
    const std::u16string variable = drag.value.variable;
    const QoHandle pointers[] = {drag.value.NewPointer(), drag.shownBy.NewPointer()};
    const bool accepted = place->area->HandleDrag({.drag = number,
                                                   .point = {event.where.x, event.where.y},
                                                   .source = drag.area,
                                                   .table = drag.value.table,
                                                   .field = drag.value.field,
                                                   .variable = variable.c_str(),
                                                   .pointers = {pointers[0], pointers[1]}},
                                                  event.kind == Event::kDropped);
    for (const QoHandle pointer : pointers) platform::DisposeHandle(pointer);
    const int32_t chosen = drags.Find(number)->action;
    if (!carried) drags.End(number);
    const uint8_t usual = event.drag->allowed & platform::Drag::kMove ? platform::Drag::kMove : platform::Drag::kCopy;
    event.drag->action = accepted ? (chosen ? uint8_t(chosen) : usual) : uint8_t(platform::Drag::kRefused);
}

} // namespace host
