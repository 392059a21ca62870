/*
 * Shows a dock view's customizable bars as a checklist and applies the choice. FillLists fills the
 * two arrays in the order of fBars, CreateUserArea builds the list on them, and SaveValues matches
 * checks to bars by position, so fBars must keep its order in between.
 */
#include "VToolbarsUserDialog.h"

#include "controls/VArrayView.h"
#include "controls/VFocusMgr.h"
#include "host/VPlugIn.h"
#include "views/VViewScroller.h"

namespace oldpack {

VToolbarsUserDialog::VToolbarsUserDialog(VDockView& ioDock)
    : VDialQo(&ioDock, "ToolbarsUser"), fDock(ioDock), fBars(ioDock.GetBars()) {
    std::erase_if(fBars, [](const VDockBar* bar) { return !bar->IsCustomizable(); });
}

bool VToolbarsUserDialog::FillLists() {
    for (const VDockBar* bar : fBars) {
        fShown.AppendBoolean(bar->IsVisible());
        VStr<255> name(bar->GetTitle());
        // A bar without a title is listed by its resource number, so no row is blank.
        if (name.IsEmpty()) name.FromLong(bar->GetResourceID());
        fNames.AppendString(name);
    }
    InstallUserObject("vCheckList");
    return true;
}

std::unique_ptr<VArea> VToolbarsUserDialog::CreateUserArea(std::string_view, const QoAreaBlock& inBlock) {
    auto area = std::make_unique<VPlugIn>(0, inBlock);
    auto& scroller = area->Make<VViewScroller>(kVerticalBar);
    auto& list = scroller.Make<VCheckList>(0, 0);
    list.SetCheckAndTextArrays(fShown, fNames);
    scroller.SetUserFrame(&list);
    area->SetClientView(&scroller);
    scroller.ShowVerticalBar(list.GetContentHeight() > scroller.GetHeight());
    list.SelectRow(1);
    list.GetFocusManager()->MakeDefaultFocus(&list);
    area->SetFocusable(true);
    return area;
}

void VToolbarsUserDialog::SaveValues() {
    // The arrays count from 1: the check in row 1 belongs to fBars[0].
    for (size_t i = 0; i < fBars.size(); i++) fDock.ShowBar(*fBars[i], fShown.GetBoolean(int32_t(i) + 1));
}

} // namespace oldpack
