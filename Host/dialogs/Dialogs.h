// The services of QoForms.h: forms from the folder Forms beside the host, each in a window of its own, with a person or
// the program's answer function as their user (see DialogAnswer.h). Without either, no form opens.
#pragma once

#include "Host/Language.h"
#include "Host/Tables.h"
#include "Host/dialogs/DialogAnswer.h"
#include "Platform/Registry.h"

#include <functional>

namespace host {

class Dialogs {
public:
    Dialogs(Services& services, Values& values, Language& language, Tables& tables, std::string folder);

    void OnIdle(std::function<void()> idle) { fIdle = std::move(idle); } // for what else is on the screen

private:
    struct OpenForm {
        explicit OpenForm(const FormLine& line) : window(line) {}

        FormWindow window;
        void* owner = nullptr;
        std::unique_ptr<DialogAnswer> answer;
        std::vector<std::pair<std::string, std::function<void(QoAreaBlock&)>>> areas; // that the plug-in fills
        bool isAccepted = false;
    };

    OpenForm& Find(QoForm form);
    FormObject& Find(QoForm form, std::u16string_view name);
    std::vector<FormItem>& ItemsOf(QoForm form, std::u16string_view name);
    void Open(QoCallExBlock& block);
    void Show(OpenForm& form, const QoFormWindow& setup);
    void Run(QoForm number, QoFormStep& step);
    bool Deliver(QoForm number, const FormAction& action, QoFormStep& step);
    void Wait(OpenForm& form);

    void OfferForms(Services& services);
    void OfferObjects(Services& services);
    void OfferLists(Services& services);
    void OfferFieldChoosers(Services& services);

    Values& fValues;
    Language& fLanguage;
    Tables& fTables;
    std::string fFolder;
    platform::Registry<std::unique_ptr<OpenForm>> fForms;
    std::function<void()> fIdle;
};

} // namespace host
