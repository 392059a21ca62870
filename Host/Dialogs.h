// The services of QoForms.h: forms from the folder Forms beside the host, each in a window of its own, with a person or
// the program's answer function as their user (see DialogAnswer.h). Without either, no form opens.
#pragma once

#include "Host/DialogAnswer.h"
#include "Host/Language.h"
#include "Platform/Registry.h"

#include <functional>
#include <map>

namespace host {

class Dialogs {
public:
    Dialogs(Services& services, Values& values, Language& language, std::string folder);

    void OnIdle(std::function<void()> idle) { fIdle = std::move(idle); } // for what else is on the screen

    bool CanAsk() const; // else no dialog opens

    // A dialog of the host's own. It is filled before it shows, follows what its user does, and is read when it was
    // accepted. It stays open with what was typed when reading fails.
    enum Reply { kAccepted, kCancelled, kNobody };
    using Use = std::function<void(FormWindow&)>;
    struct Uses {
        Use fill, read{};
        std::function<void(FormWindow&, const std::string& object)> follow{};
    };
    Reply Ask(const std::string& form, const Uses& uses);

    // An object that lists something.
    FormObject& Find(QoForm form, std::u16string_view name);
    std::vector<FormItem>& ItemsOf(QoForm form, std::u16string_view name);

private:
    struct OpenForm {
        explicit OpenForm(const FormLine& line) : window(line) {}

        FormWindow window;
        void* owner = nullptr;
        std::unique_ptr<DialogAnswer> answer;
        std::map<std::string, std::function<void(QoAreaBlock&)>> areas; // that the plug-in fills
        platform::WindowRef parent = 0;
        bool isAccepted = false, isShown = false;
    };

    OpenForm& Find(QoForm form);
    std::unique_ptr<OpenForm> Read(const std::string& name) const;
    bool Read(OpenForm& form, const Use& read);
    void Show(OpenForm& form, const QoFormWindow& setup);
    void Run(QoForm number, QoFormStep& step);
    bool Deliver(QoForm number, const FormAction& action, QoFormStep& step);
    std::optional<FormAction> WaitForAction(OpenForm& form);
    void Wait(OpenForm& form);

    void OfferForms(Services& services);
    // For the objects of forms.
    void Offer(Services& services, QoFormSelector selector, void (*service)(FormObject&, QoCallExBlock&));
    void OfferValues(Services& services);
    void OfferAppearance(Services& services);
    void OfferLists(Services& services);
    void OfferListTexts(Services& services);

    Values& fValues;
    Language& fLanguage;
    std::string fFolder;
    platform::Registry<std::unique_ptr<OpenForm>> fForms;
    std::function<void()> fIdle;
};

} // namespace host
