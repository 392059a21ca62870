// The dialog in which the user chooses the bars that a dock view shows.
#pragma once

#include "controls/VDockView.h"
#include "core/VArrays.h"
#include "host/VDialQo.h"

namespace oldpack {

class VToolbarsUserDialog : public VDialQo {
public:
    explicit VToolbarsUserDialog(VDockView& ioDock);

private:
    bool FillLists() override;
    std::unique_ptr<VArea> CreateUserArea(std::string_view inName, const QoAreaBlock& inBlock) override;
    void SaveValues() override;

    VDockView& fDock;
    std::vector<VDockBar*> fBars;
    VArrayBoolean fShown;
    VArrayString fNames;
};

} // namespace oldpack
