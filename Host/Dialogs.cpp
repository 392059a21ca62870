/*
 * Gives plug-ins their forms by number and runs the host's own dialogs, both with the same code
 * for showing and waiting. A form is read from its text file, gets its window in Show, and is then
 * waited for: WaitForAction takes what the window has queued, while Wait fetches events or lets
 * the answer function act. For a plug-in, Run hands each action to Deliver, which calls back or
 * ends the step. Ask keeps its form to itself, so no number leads to it.
 */
#include "Host/Dialogs.h"

#include "Host/Areas.h"
#include "Host/StandInHost.h"
#include "Host/dialogs/FormPictures.h"
#include "Platform/Memory.h"
#include "Platform/desktop/Events.h"
#include "Platform/files/Files.h"
#include "Platform/text/Unicode.h"

#include <stdexcept>

namespace host {

using platform::Desktop;

Dialogs::Dialogs(Services& services, Values& values, Language& language, std::string folder)
    : fValues(values), fLanguage(language), fFolder(std::move(folder)) {
    OfferForms(services);
    OfferValues(services);
    OfferAppearance(services);
    OfferLists(services);
    OfferListTexts(services);
}

// Throws for an unknown number, so callers use the result unchecked. The form lies behind a
// unique_ptr: the reference holds until the form is removed.
Dialogs::OpenForm& Dialogs::Find(QoForm form) {
    if (std::unique_ptr<OpenForm>* found = fForms.Find(form)) return **found;
    throw std::runtime_error("there is no form " + std::to_string(form));
}

FormObject& Dialogs::Find(QoForm form, std::u16string_view name) {
    return Find(form).window.At(platform::ToUTF8(name));
}

// ---- Forms ----

std::unique_ptr<Dialogs::OpenForm> Dialogs::Read(const std::string& name) const {
    std::string text;
    const std::string file = fFolder + "/" + name + ".txt";
    if (platform::ReadWholeFile(platform::FileRef(file), text)) {
        if (CanAsk()) PrintError("A dialog can't be shown: there is no " + file);
        throw std::runtime_error("there is no form " + name);
    }
    try {
        return std::make_unique<OpenForm>(ReadForm(text));
    } catch (const std::runtime_error& error) {
        throw std::runtime_error(name + ": " + error.what());
    }
}

bool Dialogs::CanAsk() const { return fLanguage.HasAnswer() || HasPerson(); }

static Area::Description Describe(const FormArea& area, const platform::Window& window) {
    const platform::Rect& bounds = area.GetBounds();
    return {.name = platform::ToUTF16(area.GetName()),
            .bounds = {bounds.left, bounds.top, bounds.right, bounds.bottom},
            .window = window.GetRef()};
}

// A form that has a window keeps it and its areas; only the flags and the answer begin anew.
// Clearing isShown makes the next WaitForAction show the window.
void Dialogs::Show(OpenForm& form, const QoFormWindow& setup) {
    form.isAccepted = form.isShown = false;
    if (!form.window.GetWindow()) {
        form.window.Open(setup, form.parent);
        for (const auto& [name, routine] : form.areas)
            if (auto* area = dynamic_cast<FormArea*>(form.window.Find(name)))
                area->Open(std::make_unique<Area>(routine, Area::kForInput, Describe(*area, *form.window.GetWindow())));
    }
    if (fLanguage.HasAnswer()) form.answer = std::make_unique<DialogAnswer>(fLanguage, form.window);
}

// Answers whether the step is complete.
bool Dialogs::Deliver(QoForm number, const FormAction& action, QoFormStep& step) {
    const std::u16string object = platform::ToUTF16(action.object);
    // A change is told and then completes the step below as well, whereas a double click completes
    // it only if the callback has accepted the form.
    if (action.kind == FormAction::kChanged) step.happened(number, object.c_str(), kQoValueChanged);
    if (action.kind == FormAction::kDoubleClicked) {
        step.happened(number, object.c_str(), kQoDoubleClicked);
        // Looked up again, as the callback runs plug-in code that may have disposed of the form;
        // then this throws instead of reading a dead object.
        return Find(number).isAccepted;
    }
    CopyName(object, step.object);
    step.closes = action.closes;
    step.cancelled = action.cancelled;
    return true;
}

// Ends with a completed step or an accepted form; after the latter, object, closes and cancelled
// can still be what the caller put there. Deliver calls the plug-in, so each round looks the form
// up anew.
void Dialogs::Run(QoForm number, QoFormStep& step) {
    for (std::optional<FormAction> action; (action = WaitForAction(Find(number)));)
        if (Deliver(number, *action, step)) break;
    const FormObject* tabs = Find(number).window.FindTabs();
    step.page = tabs ? int32_t(tabs->GetNumber()) : 1;
}

// None when the plug-in has accepted the form itself.
std::optional<FormAction> Dialogs::WaitForAction(OpenForm& form) {
    if (platform::Window* window = form.window.GetWindow(); window && !form.isShown) form.window.Show();
    form.isShown = true;
    while (!form.isAccepted) {
        if (std::optional<FormAction> action = form.window.TakeAction()) return action;
        Wait(form);
    }
    return std::nullopt;
}

// Whether what its user has chosen will do; else the user hears why not.
bool Dialogs::Read(OpenForm& form, const Use& read) try {
    if (read) read(form.window);
    return true;
} catch (const std::exception& error) {
    // This comes back to Ask, but without a read function, so one alert can't bring up another.
    Ask("Alert", {[&](FormWindow& alert) { alert.At("text").SetText(platform::ToUTF16(error.what())); }});
    return false;
}

Dialogs::Reply Dialogs::Ask(const std::string& name, const Uses& uses) {
    const std::unique_ptr<OpenForm> form = Read(name);
    if (!CanAsk()) return kNobody;
    uses.fill(form->window);
    Show(*form, {});
    for (;;) {
        // There is an action each time: isAccepted is set on forms found by number, and this one
        // has none.
        const FormAction action = *WaitForAction(*form);
        if (uses.follow) uses.follow(form->window, action.object);
        form->window.Update();
        if (!action.closes) continue;
        if (!action.cancelled && !Read(*form, uses.read)) continue;
        form->window.Close();
        return action.cancelled ? kCancelled : kAccepted;
    }
}

void Dialogs::Wait(OpenForm& form) {
    platform::Event event;
    // With an answer function, 0 ticks picks up only events that are there already. Idle work and
    // the answer's next step wait until there is no event, so the window has caught up before the
    // answer goes on.
    if (Desktop::Current().NextEvent(event, form.answer ? 0 : Desktop::Current().IdleTicks()))
        return Desktop::Current().Dispatch(event);
    form.window.Idle();
    if (fIdle) fIdle();
    // Without this, an answer that has nothing left to do would keep WaitForAction in its loop
    // forever.
    if (form.answer && !form.answer->Next())
        throw ProgramError(form.window.GetName() + " doesn't close with what it was given");
}

void Dialogs::OfferForms(Services& services) {
    services.Offer(kQoOpenForm, [this](QoCallExBlock& block) {
        // The form is read and numbered even if nobody can answer; flag1 tells the plug-in so, and
        // kQoShowForm then refuses.
        block.flag1 = CanAsk();
        block.param1 = fForms.Add(Read(platform::ToUTF8(block.name)));
    });
    services.Offer(kQoSetFormOwner, [this](QoCallExBlock& block) { Find(block.param1).owner = block.pointer; });
    services.Offer(kQoGetFormOwner, [this](QoCallExBlock& block) { block.pointer = Find(block.param1).owner; });
    services.Offer(kQoShowForm, [this](QoCallExBlock& block) {
        if (!CanAsk()) throw NotFound("nobody could answer");
        Show(Find(block.param1), *static_cast<QoFormWindow*>(block.pointer));
    });
    services.Offer(kQoGetFormWindow, [this](QoCallExBlock& block) {
        const platform::Window* window = Find(block.param1).window.GetWindow();
        block.param2 = window ? window->GetRef() : 0;
    });
    services.Offer(kQoRunForm,
                   [this](QoCallExBlock& block) { Run(block.param1, *static_cast<QoFormStep*>(block.pointer)); });
    services.Offer(kQoAcceptForm, [this](QoCallExBlock& block) {
        OpenForm& form = Find(block.param1);
        // The flag ends the loop in WaitForAction, which then returns no action. What was queued
        // before must not turn up after a later Show.
        form.isAccepted = true;
        form.window.ForgetActions();
    });
    services.Offer(kQoCloseForm, [this](QoCallExBlock& block) {
        OpenForm& form = Find(block.param1);
        form.window.Close();
        form.answer.reset();
    });
    services.Offer(kQoHideForm, [this](QoCallExBlock& block) {
        OpenForm& form = Find(block.param1);
        form.window.Hide();
        form.answer.reset();
    });
    services.Offer(kQoSetParentWindow, [this](QoCallExBlock& block) {
        // Show uses the parent only when it opens the window, so this has to come before. With
        // flag1 the form gets no parent, and the window in param2 comes to the front instead.
        Find(block.param1).parent = block.flag1 ? 0 : block.param2;
        platform::Window* parent = Desktop::Current().FindWindow(block.param2);
        if (block.flag1 && parent) parent->BringToFront();
    });
    services.Offer(kQoDisposeForm, [this](QoCallExBlock& block) {
        // Called for its exception: an unknown number is an error here.
        Find(block.param1);
        fForms.Remove(block.param1);
    });
    services.Offer(kQoGetFormPage, [this](QoCallExBlock& block) {
        const FormObject* tabs = Find(block.param1).window.FindTabs();
        block.param2 = tabs ? int32_t(tabs->GetNumber()) : 1;
    });
    services.Offer(kQoSetFormPage, [this](QoCallExBlock& block) {
        if (FormObject* tabs = Find(block.param1).window.FindTabs()) tabs->SetNumber(block.param2);
    });
    services.Offer(kQoBeginObjectAccess, [this](QoCallExBlock& block) { Find(block.param1); });
    services.Offer(kQoEndObjectAccess, [this](QoCallExBlock& block) { Find(block.param1).window.Update(); });
}

} // namespace host
