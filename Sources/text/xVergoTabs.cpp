/*
 * Keeps tab stops sorted by position, at most one at each, and finds where a tab character leads.
 * Adding and looking up use a binary search that relies on this order. The mark of a row has the
 * lowest position there is, so it comes first, where HasRowMark looks for it.
 */
#include "text/xVergoTabs.h"

#include "core/VTypes.h"

#include <algorithm>
#include <optional>

static auto FindPlace(auto& inTabs, int32_t inPosition) {
    return std::ranges::lower_bound(inTabs, inPosition, {}, &xVergoTab::position);
}

bool xVergoTabs::Contains(const xVergoTab& inTab) const { return std::ranges::find(fTabs, inTab) != fTabs.end(); }

const xVergoTab* xVergoTabs::FindTabAtPosition(int32_t inPosition) const {
    const auto place = FindPlace(fTabs, inPosition);
    return place != fTabs.end() && place->position == inPosition ? &*place : nullptr;
}

void xVergoTabs::AddTab(const xVergoTab& inTab) {
    const auto place = FindPlace(fTabs, inTab.position);
    if (place == fTabs.end() || place->position != inTab.position) {
        if (fTabs.size() < size_t(kMaxCount)) fTabs.insert(place, inTab);
    } else if (inTab.kind == xVergoTab::kRemoved && !inTab.IsRowMark())
        fTabs.erase(place);
    else
        *place = inTab;
}

void xVergoTabs::RemoveTabAt(int32_t inIndex) {
    // Callers count without the mark of a row: behind one, index 0 is fTabs[1].
    if (VCHECK(inIndex >= 0 && inIndex < GetCount())) fTabs.erase(fTabs.begin() + HasRowMark() + inIndex);
}

void xVergoTabs::RemoveTabAtPosition(int32_t inPosition) {
    std::erase_if(fTabs, [=](const xVergoTab& tab) { return tab.position == inPosition; });
}

xVergoTabs::Stop xVergoTabs::FindNextStop(double inPosition, int32_t inLimit, int32_t inImplicitStop,
                                          int32_t inDefaultStop) const {
    const auto next = std::ranges::find_if(
        fTabs, [=](const xVergoTab& tab) { return tab.position > inPosition && tab.kind != xVergoTab::kRemoved; });
    std::optional<xVergoTab> stop;
    // With a limit of 400, a right stop at 450 as the last one and a default stop at 396, the tab
    // leads to a right stop at 400. Were the 450 a left stop, it would lead to 396.
    if (next != fTabs.end() && next->position <= inLimit)
        stop = *next;
    else if (next != fTabs.end() && inDefaultStop <= inLimit && !HasRowMark() && fTabs.back().kind == xVergoTab::kRight)
        stop = {int16_t(inLimit), fTabs.back().leader, xVergoTab::kRight};
    // At the same position the set stop wins, since it has a leader and a kind.
    if (inImplicitStop > inPosition && (!stop || inImplicitStop < stop->position))
        return {{.position = int16_t(inImplicitStop)}, true};
    return stop ? Stop{*stop, false} : Stop{{.position = int16_t(std::min(inDefaultStop, INT16_MAX))}, true};
}
