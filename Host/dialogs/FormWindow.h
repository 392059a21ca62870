// A form in its window, as one person uses it: clicks, keys and mnemonics reach its objects, Tab goes through them,
// Return and Escape press their buttons. What the user has done waits in a queue for whoever opened the form.
//
//     FormWindow form(ReadForm(text));
//     form.Open({});
//     form.Find("vWidth")->SetNumber(3);
//     form.Show();
//     while (std::optional<FormAction> action = form.TakeAction()) ...
#pragma once

#include "Host/dialogs/FormObject.h"
#include "Host/dialogs/HostWindow.h"
#include "Interface/QoForms.h"

#include <deque>

namespace host {

struct FormAction {
    enum Kind : uint8_t { kChanged, kPressed, kDoubleClicked, kClosed };
    Kind kind = kPressed;
    std::string object{}; // empty for the window's close box and for Escape
    bool closes = false, cancelled = false;
};

class FormWindow : private HostWindow {
public:
    explicit FormWindow(const FormLine& form); // throws a std::runtime_error for what no form can have
    ~FormWindow() override;

    const std::string& GetName() const { return fRoot->GetName(); }
    FormObject* Find(std::string_view name) const; // in either case; null for none
    FormObject& At(std::string_view name) const;   // throws a std::runtime_error instead
    FormObject& GetRoot() { return *fRoot; }
    FormObject* FindTabs() const; // that have the form's pages

    // Its objects have their places, but nobody sees them. It will lie over the parent, where it has one.
    void Open(const QoFormWindow& setup, platform::WindowRef parent = 0);
    void Show(); // as large as they need by now, unless the setup says more
    void Hide();
    void Close();
    platform::Window* GetWindow() const { return fWindow.get(); }
    void Idle();

    // After changes: places the objects anew, and draws them.
    void Update();
    void DrawNow(); // what waits to be drawn

    // What its user does. A press or a change that the user could not make throws a std::runtime_error.
    void Press(FormObject& object);
    void Change(FormObject& object, const std::function<void()>& change);
    void Finish(bool accepted); // closes it by its button for that
    std::optional<FormAction> TakeAction();
    void ForgetActions() { fActions.clear(); }

private:
    void Draw(platform::Port& port) override;
    void HandleMouse(const platform::Event& event, platform::Point where) override;
    void Hover(const FormObject* under, platform::Point where);
    void HandleKey(const platform::Event& event) override;
    void HandleActivation(bool active) override;
    void HandleSize() override { Update(); }
    void HandleCloseBox() override { Finish(false); }
    bool RunMnemonic(const platform::Event& event);
    void Handle(FormObject& object, Happened happened);
    std::vector<FormObject*> FindGroup(const FormObject& radio) const;
    void SwitchOff(const FormObject& radio); // those that belong to it
    bool ChooseNextRadio(const platform::Event& event);
    void TypeBehindRadio(const platform::Event& event);
    void PressButton(const FormObject& button);
    void GiveKeys(FormObject* object);
    void GiveKeysToUsed(FormObject& object);
    bool Hold(const platform::Event& event);
    void MoveKeys(int32_t step);
    void DoneTyping();
    void TakeText(bool takes);              // from input methods
    std::vector<FormObject*> Shown() const; // in the order of Tab
    FormObject* FindButton(const char* option) const;
    void CheckUse(const FormObject& object) const;
    platform::Rect NeededBounds();

    platform::WindowRef fParent = 0;
    std::unique_ptr<FormObject> fRoot;
    platform::Rect fAsked, fOpened; // where the window was wanted, and where it came to be
    FormObject *fFocus = nullptr, *fPressed = nullptr;
    std::deque<FormAction> fActions;
    std::optional<platform::Event> fHeld; // until they are taken
};

} // namespace host
