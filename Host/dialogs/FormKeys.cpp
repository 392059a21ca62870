// Which object of a form has the keys, and what they do.
#include "Host/dialogs/FormLayout.h"
#include "Host/dialogs/FormWindow.h"
#include "Platform/desktop/Keyboard.h"
#include "Platform/desktop/TextField.h"

#include <algorithm>

namespace host {

using platform::Event;
using platform::Rect;

std::vector<FormObject*> FormWindow::Shown() const {
    std::vector<FormObject*> shown;
    const std::function<void(FormObject&)> add = [&](FormObject& object) {
        if (!object.visible) return;
        shown.push_back(&object);
        if (const auto* box = dynamic_cast<const FormBox*>(&object))
            for (const auto& each : box->GetObjects()) add(*each);
    };
    add(*fRoot);
    return shown;
}

FormObject* FormWindow::FindButton(const char* option) const {
    for (FormObject* object : Shown())
        if (object->GetKind() == "button" && object->GetLine().Has(option)) return object;
    return nullptr;
}

void FormWindow::DoneTyping() {
    if (fFocus) Handle(*fFocus, fFocus->DoneTyping());
}

void FormWindow::GiveKeys(FormObject* object) {
    if (object == fFocus) return;
    DoneTyping();
    TakeText(false);
    if (fFocus) fFocus->LoseKeys();
    fFocus = object;
    if (object) object->GainKeys();
    TakeText(true);
    Redraw();
}

// A button that was pressed without Tab leaves them where they are, so that Return goes on to press the default one.
void FormWindow::GiveKeysToUsed(FormObject& object) {
    if (object.GetKind() == "button") return DoneTyping();
    if (object.TakesKeys()) GiveKeys(&object);
}

// What has no caret here, an area above all, sees to input methods by itself.
void FormWindow::TakeText(bool takes) {
    if (!fFocus || !fFocus->GetCaret()) return;
    platform::Desktop& desktop = platform::Desktop::Current();
    takes ? desktop.BeginTextInput(false) : desktop.EndTextInput();
}

// Whoever opened the form hears of what was typed before the object is used that took the keys away: it may show all
// its values anew then, and would take the change back.
bool FormWindow::Hold(const Event& event) {
    if (!fActions.empty()) fHeld = event;
    return !fActions.empty();
}

void FormWindow::MoveKeys(int32_t step) {
    std::vector<FormObject*> objects = Shown();
    std::erase_if(objects, [](const FormObject* object) { return !object->enabled || !object->TakesKeys(); });
    if (objects.empty()) return GiveKeys(nullptr);
    const auto found = std::ranges::find(objects, fFocus);
    const auto count = ptrdiff_t(objects.size());
    const ptrdiff_t next = found == objects.end() ? 0 : (found - objects.begin() + step + count) % count;
    GiveKeys(objects[size_t(next)]);
}

bool FormWindow::RunMnemonic(const Event& event) {
    if (!(event.modifiers & platform::kOptionModifier)) return false;
    const char16_t letter = platform::Keyboard::Current().Translate(event.key, 0);
    for (FormObject* object : Shown()) {
        if (!letter || object->GetTitle().Letter() != letter || !object->enabled) continue;
        GiveKeysToUsed(*object);
        if (!Hold(event)) Handle(*object, object->Activate());
        return true;
    }
    return letter > u' ' && event.text == std::u16string_view(&letter, 1); // the letter of no object isn't for the text
}

bool FormWindow::ChooseNextRadio(const Event& event) {
    const platform::TextKey key = platform::TextKeyOf(event.key);
    const bool isBack = key == platform::TextKey::kUp || key == platform::TextKey::kLeft;
    const bool isForward = key == platform::TextKey::kDown || key == platform::TextKey::kRight;
    if (!fFocus || fFocus->GetKind() != "radio" || !(isBack || isForward)) return false;
    std::vector<FormObject*> radios = FindGroup(*fFocus);
    std::erase_if(radios, [](const FormObject* radio) { return !radio->enabled || !radio->visible; });
    const ptrdiff_t at = std::ranges::find(radios, fFocus) - radios.begin() + (isBack ? -1 : 1);
    if (at < 0 || at >= std::ssize(radios)) return true;
    GiveKeys(radios[size_t(at)]);
    Handle(*fFocus, fFocus->Activate());
    return true;
}

// Who chooses "Pages from" goes on to write the number: the field behind it takes what is typed.
void FormWindow::TypeBehindRadio(const Event& event) {
    const bool isText = !event.text.empty() && event.text[0] > u' ' &&
                        platform::TextKeyOf(event.key) == platform::TextKey::kNone &&
                        !(event.modifiers & (platform::kCommandModifier | platform::kOptionModifier));
    if (!isText || !fFocus || fFocus->GetKind() != "radio") return;
    const std::vector<FormObject*> objects = Shown();
    const auto next = std::find_if(std::ranges::find(objects, fFocus) + 1, objects.end(),
                                   [](const FormObject* object) { return object->TakesKeys(); });
    if (next == objects.end() || (*next)->GetKind() != "field" || !(*next)->enabled) return;
    const Rect &radio = fFocus->GetBounds(), &field = (*next)->GetBounds();
    if (field.top < radio.bottom && radio.top < field.bottom) GiveKeys(*next);
}

void FormWindow::HandleKey(const Event& event) {
    if (event.kind == Event::kKeyUp || event.key == platform::kOptionKey) Redraw();
    if (event.kind == Event::kKeyDown && RunMnemonic(event)) return;
    if (event.kind == Event::kKeyDown && event.text == u"\x1B") return Finish(false);
    const bool presses = event.kind == Event::kKeyDown && !event.repeated; // a held key presses no second button
    if (fFocus && fFocus->GetKind() == "button" && event.text == u"\r" && presses) return PressButton(*fFocus);
    if (event.kind == Event::kKeyDown && ChooseNextRadio(event)) return;
    if (event.kind == Event::kKeyDown) TypeBehindRadio(event);
    const Happened happened = fFocus ? fFocus->Key(event) : Happened::kNothing;
    if (happened != Happened::kNothing) return Handle(*fFocus, happened);
    if (event.kind != Event::kKeyDown) return;
    if (event.text == u"\t") return MoveKeys(event.modifiers & platform::kShiftModifier ? -1 : 1);
    if (!presses || (event.text != u"\r" && event.text != u"\x03")) return;
    const FormObject* button = FindButton("default");
    if (button && button->enabled) PressButton(*button);
}

} // namespace host
