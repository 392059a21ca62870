// What a link opens (a method of the host, a page of the web or a document) and the text that it shows.
#pragma once

#include "dialogs/xVergoDocumentDialog.h"
#include "text/xVergoHyperlink.h"

#include <array>

class xVergoHyperlinkDialog : public xVergoDocumentDialog {
public:
    xVergoHyperlinkDialog(xVergoDocument& ioDocument, const xVergoHyperlink& inLink);

    xVergoHyperlink GetHyperlink() const;

private:
    static constexpr std::array<std::string_view, 3> kKinds{"rb1", "rb2", "rb3"},
        kTargets{"vMethode", "vURL", "vPath"}; // by kind, as fTargets

    bool LoadValues() override;
    void ObjectEvent(std::string_view inName, int32_t inPage) override;
    void Locate();

    xVergoHyperlink fLink;
    std::array<oldpack::VText, 3> fTargets; // each kind keeps its own while the user tries others
};
