// Fills an area of a dialog's form with a view that scrolls:
//
//     std::unique_ptr<VArea> CreateUserArea(std::string_view, const QoAreaBlock& inBlock) override {
//         return MakeFormView(inBlock, kVerticalBar, fGrid, this); // leaves the Grid there; it is made with `this`
//     }
#pragma once

#include "host/VPlugIn.h"
#include "views/VViewScroller.h"

template <typename View, typename... Arguments>
std::unique_ptr<oldpack::VArea> MakeFormView(const QoAreaBlock& inBlock, oldpack::VScrollBars inBars, View*& outView,
                                             Arguments&&... inArguments) {
    auto area = std::make_unique<oldpack::VPlugIn>(0, inBlock);
    auto& scroller = area->Make<oldpack::VViewScroller>(inBars);
    outView = &scroller.template Make<View>(std::forward<Arguments>(inArguments)...);
    scroller.SetUserFrame(outView);
    area->SetClientView(&scroller);
    area->SetFocusable(true);
    outView->SetFocusable(true);
    area->GetFocusManager()->MakeDefaultFocus(outView);
    return area;
}
