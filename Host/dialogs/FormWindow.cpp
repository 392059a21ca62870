/*
 * Shows a form's tree of objects in one desktop window, and turns what is done with them into a
 * queue of actions. Clicks, as well as the calls of a program through Press and Change, end in
 * Handle, which settles side effects such as switching off other radio buttons and appends to
 * fActions; TakeAction hands these out in order. The tree belongs to fRoot, while fFocus and
 * fPressed only point into it. Open has to come before Show and Hide, since both use the window
 * without asking whether there is one. Sizes flow from Measure through the window's bounds to
 * Place, again after each Update.
 */
#include "Host/dialogs/FormWindow.h"

#include "Host/dialogs/FormButtons.h"
#include "Host/dialogs/FormPictures.h"

#include <algorithm>
#include <stdexcept>

namespace host {

using platform::Event;
using platform::Rect;

FormWindow::FormWindow(const FormLine& form) : fRoot(MakeFormObject(form)) {}

// The body runs before the members are destroyed, so the areas are closed while the tree and the
// window still exist.
FormWindow::~FormWindow() { Close(); }

static bool IsSameName(std::string_view a, std::string_view b) {
    // The casts matter: tolower is undefined for negative values, which a plain char can have for
    // bytes above 127.
    const auto same = [](char left, char right) { return std::tolower(uint8_t(left)) == std::tolower(uint8_t(right)); };
    return std::ranges::equal(a, b, same);
}

// The first match in the order of Visit wins. The root is left out, as its name is that of the
// form itself, and an empty name finds nothing rather than the first object without a name.
FormObject* FormWindow::Find(std::string_view name) const {
    FormObject* found = nullptr;
    if (name.empty()) return nullptr;
    fRoot->Visit([&](FormObject& object) {
        if (!found && &object != fRoot.get() && IsSameName(object.GetName(), name)) found = &object;
    });
    return found;
}

FormObject& FormWindow::At(std::string_view name) const {
    if (FormObject* object = Find(name)) return *object;
    throw std::runtime_error(GetName() + " has no object \"" + std::string(name) + "\"");
}

FormObject* FormWindow::FindTabs() const {
    FormObject* found = nullptr;
    fRoot->Visit([&](FormObject& object) {
        if (!found && object.GetKind() == "tabs") found = &object;
    });
    return found;
}

// ---- The window ----

static Rect Inner(const Rect& all) {
    return {all.left + kMargin, all.top + kMargin, all.right - kMargin, all.bottom - kMargin};
}

// With its title. One that is too large keeps its upper left corner.
static Rect KeptOnScreen(const Rect& bounds) {
    constexpr int32_t kTitle = 30, kEdge = 5;
    const Rect screen = platform::Desktop::Current().ScreenOf(bounds);
    // The outer max is applied last and so wins where both limits clash. On a screen from 0 to
    // 1920, a window 400 wide at 1800 moves to 1515; one 2000 wide would come to -85 and is set to
    // 0.
    const int32_t left = std::max(std::min(bounds.left, screen.right - kEdge - bounds.Width()), screen.left);
    const int32_t top = std::max(std::min(bounds.top, screen.bottom - kEdge - bounds.Height()), screen.top + kTitle);
    return {left, top, left + bounds.Width(), top + bounds.Height()};
}

// Over the one that its user works in.
static Rect CenteredOverWindow(platform::WindowRef parent, int32_t width, int32_t height) {
    const platform::Desktop& desktop = platform::Desktop::Current();
    const platform::Window* window = parent ? desktop.FindWindow(parent) : desktop.FindFrontWindow();
    if (!window) return CenteredOnScreen(width, height);
    const Rect& below = window->GetBounds();
    // The middle of both is the same: over a window from 100 to 900, a width of 300 gives 350 to
    // 650, with 250 left on either side.
    const int32_t left = (below.left + below.right - width) / 2, top = (below.top + below.bottom - height) / 2;
    return KeptOnScreen({left, top, left + width, top + height});
}

// Bounds that were asked for keep their upper left corner and grow to the right and downwards when
// the objects need more. Empty ones mean that the window is centered by its measured size.
Rect FormWindow::NeededBounds() {
    const Size size = fRoot->Measure();
    const int32_t width = size.width + 2 * kMargin, height = size.height + 2 * kMargin;
    Rect bounds = fAsked.IsEmpty() ? CenteredOverWindow(fParent, width, height) : fAsked;
    bounds.right = std::max(bounds.right, bounds.left + width);
    bounds.bottom = std::max(bounds.bottom, bounds.top + height);
    return bounds;
}

void FormWindow::Open(const QoFormWindow& setup, platform::WindowRef parent) {
    // Both fields must be set before NeededBounds, which reads them.
    fParent = parent;
    fAsked = {setup.bounds.left, setup.bounds.top, setup.bounds.right, setup.bounds.bottom};
    const Rect bounds = NeededBounds();
    fWindow = platform::Desktop::Current().NewWindow({.kind = platform::WindowKind::kDialog,
                                                      .title = fRoot->GetTitle().text,
                                                      .bounds = bounds,
                                                      .closes = setup.closes,
                                                      .grows = setup.grows,
                                                      .minimumWidth = 100,
                                                      .minimumHeight = 60,
                                                      .over = parent},
                                                     *this);
    fOpened = bounds;
    // Objects are placed relative to the window, not to the screen, so the rectangle starts at 0,
    // 0.
    fRoot->Place(Inner({0, 0, bounds.Width(), bounds.Height()}));
}

void FormWindow::Show() {
    // Values set since Open may have changed what the objects need, so the bounds are worked out
    // anew, centering included. That is done only while the window still lies exactly where Open
    // put it.
    if (fWindow->GetBounds() == fOpened) fWindow->SetBounds(NeededBounds()); // else its dialog has found a better place
    Update();
    fWindow->SetVisible(true);
    // Hide leaves fFocus alone, so a form that is shown again goes on with the object that had the
    // keys.
    if (fFocus) return;
    // What can be entered comes first; a question has nothing but its buttons.
    const std::vector<FormObject*> objects = Shown();
    const auto enters = [](const FormObject* object) {
        return object->enabled && object->TakesKeys() && object->GetKind() != "tabs" && object->GetKind() != "button";
    };
    // The option "first" goes before everything else, then comes the first object that enters
    // something, and then the default button.
    auto first = std::ranges::find_if(objects, [](const FormObject* object) { return object->GetLine().Has("first"); });
    if (first == objects.end()) first = std::ranges::find_if(objects, enters);
    GiveKeys(first == objects.end() ? FindButton("default") : *first);
}

void FormWindow::Hide() {
    TakeText(false);
    fPressed = nullptr;
    fActions.clear();
    fWindow->SetVisible(false);
}

void FormWindow::Close() {
    fRoot->Visit([](FormObject& object) {
        if (auto* area = dynamic_cast<FormArea*>(&object)) area->Close();
    });
    TakeText(false);
    // Without a focus the next Show chooses one afresh, and without a pressed object Idle does not
    // ask a window that is gone for its bounds.
    fFocus = fPressed = nullptr;
    fActions.clear();
    fWindow.reset();
}

// A form that needs more room than its window has makes it larger, and never smaller: nothing moves without need.
void FormWindow::Update() {
    if (!fWindow) return;
    const Size size = fRoot->Measure();
    Rect bounds = fWindow->GetBounds();
    bounds.right = std::max(bounds.right, bounds.left + size.width + 2 * kMargin);
    bounds.bottom = std::max(bounds.bottom, bounds.top + size.height + 2 * kMargin);
    // Only a window that has to grow is moved back onto the screen; one that has enough room stays
    // where its user dragged it. The assignment inside the call lets Place below work with the
    // final bounds.
    if (bounds != fWindow->GetBounds()) fWindow->SetBounds(bounds = KeptOnScreen(bounds));
    fRoot->Place(Inner({0, 0, bounds.Width(), bounds.Height()}));
    // The object with the keys may have been disabled, or have gone with its page when the tabs
    // changed; the keys then move on to another.
    if (fFocus && (!fFocus->enabled || !std::ranges::count(Shown(), fFocus))) MoveKeys(1);
    Redraw();
}

void FormWindow::Draw(platform::Port& port) {
    // An inactive window draws none of its objects as having the keys, which is why
    // HandleActivation has to redraw.
    fRoot->DrawAll(port, fWindow->IsActive() ? fFocus : nullptr);
    const std::optional<Rect> caret = fFocus ? fFocus->GetCaret() : std::nullopt;
    if (!caret) return;
    const Rect& window = fWindow->GetBounds();
    // The caret is relative to the window, but the desktop wants screen coordinates: 20 in a
    // window that starts at 300 becomes 320.
    platform::Desktop::Current().PlaceTextInput(
        {caret->left + window.left, caret->top + window.top, caret->right + window.left, caret->bottom + window.top});
}

void FormWindow::HandleActivation(bool active) {
    TakeText(active);
    Redraw();
}

void FormWindow::DrawNow() {
    if (fWindow && !fWindow->GetUpdate().IsEmpty()) DrawUpdate();
}

void FormWindow::Idle() {
    fRoot->Visit([](FormObject& object) {
        if (auto* area = dynamic_cast<FormArea*>(&object)) area->Idle();
    });
    if (fPressed && fPressed->GetKind() != "area") {
        const platform::Point mouse = platform::Desktop::Current().Input().mouse; // which may rest, and scroll
        // A mouse at rest sends no events, so the drag is repeated from here with its present
        // place, made relative to the window. Areas are left out, as they have their own Idle.
        Handle(*fPressed, fPressed->Drag({mouse.x - fWindow->GetBounds().left, mouse.y - fWindow->GetBounds().top}));
    }
    if (fWindow && fFocus && fFocus->NeedsRedraw()) fWindow->Invalidate(platform::Region(fFocus->GetBounds()));
}

// ---- What came of it ----

std::optional<FormAction> FormWindow::TakeAction() {
    // Input that was held back is handled only when the queue is empty, so the caller has seen the
    // earlier actions first. The exchange empties fHeld before the event runs, so that handling it
    // may hold an event again.
    if (fActions.empty() && fHeld && fWindow) HandleEvent(*std::exchange(fHeld, std::nullopt));
    if (fActions.empty()) return std::nullopt;
    FormAction action = std::move(fActions.front());
    fActions.pop_front();
    return action;
}

void FormWindow::Handle(FormObject& object, Happened happened) {
    if (happened == Happened::kNothing) return;
    Redraw();
    if (happened == Happened::kPressed) return PressButton(object);
    if (happened == Happened::kChanged) {
        // The others are switched off before the action is queued, so whoever takes it finds just
        // one radio button of the group on.
        if (object.GetKind() == "radio") SwitchOff(object);
        if (object.GetKind() == "tabs") Update();
        fActions.push_back({FormAction::kChanged, object.GetName()});
    }
    if (happened != Happened::kDoubleClicked) return;
    fActions.push_back({FormAction::kDoubleClicked, object.GetName()});
    // A double click queues its own action and then presses a button: the one that the option
    // "press" names, else the default one. A name that is not found presses nothing.
    const auto press = object.GetLine().options.find("press");
    const FormObject* button = press == object.GetLine().options.end() ? FindButton("default") : Find(press->second);
    if (button && button->enabled) PressButton(*button);
}

// Radio buttons belong together when they stand together, or have the same group.
std::vector<FormObject*> FormWindow::FindGroup(const FormObject& radio) const {
    const int32_t group = radio.GetLine().Number("group");
    std::vector<FormObject*> together;
    fRoot->Visit([&](FormObject& box) {
        const auto* objects = dynamic_cast<const FormBox*>(&box);
        // Without the option, group is 0, and only boxes that contain the radio button count. Any
        // other number is looked for in every box, so a group may spread over several. The numbers
        // must be equal in both cases, so a button with group 2 does not belong to its neighbors
        // without one.
        if (objects && (group || objects->Contains(radio)))
            for (const auto& object : objects->GetObjects())
                if (object->GetKind() == "radio" && object->GetLine().Number("group") == group)
                    together.push_back(object.get());
    });
    return together;
}

void FormWindow::SwitchOff(const FormObject& radio) {
    for (FormObject* object : FindGroup(radio))
        if (object != &radio) object->SetNumber(0);
}

void FormWindow::PressButton(const FormObject& object) {
    // Typing ends first, so that whatever comes of it is queued before the press.
    DoneTyping();
    const auto* button = dynamic_cast<const FormButton*>(&object);
    // An object that is no FormButton can be pressed as well, but its action never closes the
    // form. A cancelling button sets both closes and cancelled, an accepting one only closes.
    const bool accepts = button && button->Accepts(), cancels = button && button->Cancels();
    fActions.push_back({FormAction::kPressed, object.GetName(), accepts || cancels, cancels});
}

// ---- The mouse ----

void FormWindow::HandleMouse(const Event& event, platform::Point where) {
    FormObject* under = nullptr;
    // The loop goes on after a match, so where objects overlap the last one shown gets the mouse.
    for (FormObject* object : Shown())
        if (object->GetBounds().Contains(where) && object->enabled && object->TakesKeys()) under = object;
    // While the button is held, the pressed object stays the one concerned, even with the mouse
    // outside it.
    const FormObject* concerned = fPressed ? fPressed : under;
    if (event.secondary && (!concerned || concerned->GetKind() != "area")) return;
    if (event.kind == Event::kWheel) return under ? Handle(*under, under->Wheel(event.steps)) : void();
    if (event.kind == Event::kMouseDown) {
        fPressed = nullptr;
        if (!under) return;
        // The keys move before the press. If Hold then keeps the event back, nothing has been
        // pressed yet, and the click is handled later from TakeAction.
        GiveKeysToUsed(*under);
        if (Hold(event)) return;
        fPressed = under;
        const Happened happened = under->Press(where, event);
        // An object that does not keep the mouse gets neither Drag nor Release after its press.
        if (!under->KeepsMouse()) fPressed = nullptr;
        return Handle(*under, happened);
    }
    if (!fPressed && under && under->GetKind() == "area") under->Drag(where); // it may have its own pointer
    if (!fPressed) return event.kind == Event::kMouseMoved ? Hover(under, where) : void();
    FormObject& pressed = *fPressed;
    if (event.kind == Event::kMouseMoved) return Handle(pressed, pressed.Drag(where));
    fPressed = nullptr;
    Handle(pressed, pressed.Release(where));
}

// Areas hear of it outside, too, so that they know when the mouse has left them.
void FormWindow::Hover(const FormObject* under, platform::Point where) {
    platform::Desktop::Current().SetCursor(under ? under->CursorAt(where) : platform::Cursor::kArrow);
    for (FormObject* object : Shown())
        if (auto* area = dynamic_cast<FormArea*>(object)) area->Hover(where);
}

// ---- A program as the user ----

void FormWindow::CheckUse(const FormObject& object) const {
    if (!std::ranges::count(Shown(), &object)) throw std::runtime_error(object.GetName() + " does not show");
    if (!object.enabled) throw std::runtime_error(object.GetName() + " is disabled");
}

void FormWindow::Press(FormObject& object) {
    CheckUse(object);
    GiveKeysToUsed(object);
    Handle(object, object.Activate());
}

void FormWindow::Change(FormObject& object, const std::function<void()>& change) {
    CheckUse(object);
    if (object.TakesKeys()) GiveKeys(&object);
    change();
    const Happened typed = object.DoneTyping();
    // A change by a program is always reported, even when the object itself says that nothing was
    // typed.
    Handle(object, typed == Happened::kNothing ? Happened::kChanged : typed);
}

void FormWindow::Finish(bool accepted) {
    const FormObject* button = FindButton(accepted ? "default" : "cancel");
    // The default button need not be the one that accepts. Where it is a search button, say, and
    // another has "accept", finishing presses the other.
    if (accepted && (!button || !button->GetLine().Has("accept"))) button = FindButton("accept");
    // A disabled cancel button also keeps the close box from closing the form: there is a beep,
    // and nothing is queued.
    if (!accepted && button && !button->enabled) return platform::Desktop::Current().Beep();
    if (button && button->enabled) return PressButton(*button);
    DoneTyping();
    fActions.push_back({.kind = FormAction::kClosed, .closes = true, .cancelled = !accepted});
}

} // namespace host
