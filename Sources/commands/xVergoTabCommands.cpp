// Tab stops, of the selected paragraphs and of style sheets, by their number from 1. Positions are in the document's
// unit.
#include "commands/xVergoOpenStyleSheet.h"

#include "document/xVergoGeometry.h"

using namespace oldpack;

// The text width of the current area. The commands below pass it to GetParameters as the limit for
// a stop's position, whereas AddStyleSheetTab uses none of it and is bound only by what the
// position field can hold.
static int32_t GetTextWidth(const xVergoDocument& inDocument) {
    return GetAreaTextWidth(inDocument, inDocument.GetCurrentArea().number);
}

// Numbers run from 1 to the count, while GetTab and RemoveTabAt count from 0, so callers test here
// first and then subtract 1. An empty list has no valid number.
static bool HasTab(const xVergoTabs& inTabs, int32_t inNumber) {
    return inNumber >= 1 && inNumber <= inTabs.GetCount();
}

// ---- A stop among the parameters: position, kind, leader ----

static int32_t SetParameters(const xVergoCall& inCall, const xVergoDocument& inDocument, const xVergoTabs& inTabs,
                             int32_t inNumber, int32_t inFirst) {
    if (!HasTab(inTabs, inNumber)) return kNoSuchTab;
    const xVergoTab& tab = inTabs.GetTab(inNumber - 1);
    // The leader is copied into a UniChar because the string view below needs the address of one.
    // The view's length is the result of leader != 0, so a stop without a leader gives an empty
    // text.
    const UniChar leader = tab.leader;
    inCall.SetReal(inFirst, inDocument.GetParams().FromPoints(tab.position));
    // The kind is stored unsigned. Through int8_t a value of 128 or more comes out negative, 255
    // as -1.
    inCall.SetInteger(inFirst + 1, int8_t(tab.kind));
    inCall.SetText(inFirst + 2, VStr<1>(std::u16string_view(&leader, leader != 0)));
    return kDone;
}

// A stop that there is keeps what is given as negative, and its kind for 0. A new one must have a place.
static int32_t GetParameters(const xVergoCall& inCall, const xVergoDocument& inDocument, int32_t inFirst,
                             int32_t inLast, bool inIsNew, xVergoTab& ioTab) {
    const int32_t position = inDocument.GetParams().ConvertToPoints(inCall.GetReal(inFirst));
    const int32_t kind = inCall.GetInteger(inFirst + 1);
    // The second limit guards the cast to int16_t below: if inLast were 40000, positions would
    // still end at 32767. Both tests stand before the first assignment, so an error leaves ioTab
    // untouched.
    if (position > std::min<int32_t>(inLast, INT16_MAX) || (inIsNew && position < 0)) return kTabOutsideText;
    // For a new stop 0 is accepted too, and leaves the kind with which the stop was made.
    if (kind > xVergoTab::kBar || (inIsNew && kind < 0)) return kNoSuchTabKind;
    if (position >= 0) ioTab.position = int16_t(position);
    if (kind > 0) ioTab.kind = uint8_t(kind);
    // The leader is never kept, unlike position and kind: what is given replaces it. Only
    // characters above the space up to 0x7F stay. A full stop (46) is stored, while a space or
    // 0xE9 becomes 0, no leader.
    const UniChar leader = inCall.GetText(inFirst + 2).GetUniCharAt(1);
    ioTab.leader = leader > ' ' && leader <= 0x7F ? uint8_t(leader) : 0;
    return kDone;
}

// The engine has no call here for deleting a stop. Instead a stop of kind kRemoved at the same
// position is set as PROP_TAB, and that takes the old one away.
static xVergoTab Removed(const xVergoTab& inTab) { return {inTab.position, 0, xVergoTab::kRemoved}; }

// ---- Of the selected paragraphs ----

static const xVergoTab* FindTab(const xVergoCall& inCall, const xVergoDocument& inDocument) {
    const xVergoTabs& tabs = inDocument.GetEngine().GetCurrentTabs();
    // The pointer leads into the engine's own tabs, so it shouldn't be held across an edit. Null
    // means that there is no such number.
    return HasTab(tabs, inCall.GetLong(1)) ? &tabs.GetTab(inCall.GetLong(1) - 1) : nullptr;
}

static int32_t GetTab(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    return SetParameters(inCall, ioDocument, ioDocument.GetEngine().GetCurrentTabs(), inCall.GetLong(1), 2);
}

static int32_t SetTab(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoTab* found = FindTab(inCall, ioDocument);
    if (!found) return kNoSuchTab;
    // Copied before the edit, since found points into the tabs that the edit is about to change.
    const xVergoTab old = *found;
    xVergoTab tab = old;
    if (const int32_t error = GetParameters(inCall, ioDocument, 2, GetTextWidth(ioDocument), false, tab)) return error;
    return Edit(ioDocument, [&](xVergoEngine& text) {
        // Both steps form one undo action. The old stop must go first: if only the kind changes,
        // both have the same position, and removing afterwards would take the new one. When the
        // removal fails, the new stop isn't set.
        return text.WithUndo(kTabsAction, 0, [&] {
            const int32_t error = text.SetProperty(PROP_TAB, Removed(old).ToValue());
            return error ? error : text.SetProperty(PROP_TAB, tab.ToValue());
        });
    });
}

// Serves for adding and for deleting, as a deletion is only a stop marked by Removed.
static int32_t ApplyTab(xVergoDocument& ioDocument, const xVergoTab& inTab) {
    return Edit(ioDocument, [&](xVergoEngine& text) { return text.ApplyProperty(PROP_TAB, inTab.ToValue()); });
}

static int32_t AddTab(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    xVergoTab tab;
    const auto last = int32_t(GetTextWidth(ioDocument) * ioDocument.GetZoom());
    if (const int32_t error = GetParameters(inCall, ioDocument, 1, last, true, tab)) return error;
    // Asked only after the parameters have proved good, so a bad position or kind is reported
    // before a full list.
    if (ioDocument.GetEngine().GetCurrentTabCount() == xVergoTabs::kMaxCount) return kTooManyTabs;
    return ApplyTab(ioDocument, tab);
}

static int32_t DeleteTab(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoTab* tab = FindTab(inCall, ioDocument);
    return tab ? ApplyTab(ioDocument, Removed(*tab)) : int32_t(kNoSuchTab);
}

// ---- Of a style sheet ----

static int32_t GetStyleSheetTab(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoOpenStyleSheet sheet(inCall, ioDocument);
    if (!sheet) return kNoSuchStyleSheet;
    // The mark decides, not the list: without it the sheet gives no stops, whatever format.tabs
    // holds.
    if (!sheet.states[PROP_TAB]) return kNoSuchTab;
    return SetParameters(inCall, ioDocument, sheet.format.tabs, inCall.GetLong(2), 3);
}

// Changes the stops by a function, which answers why it can't.
template <typename Change>
static int32_t ChangeStyleSheet(const xVergoCall& inCall, xVergoDocument& ioDocument, Change inChange) {
    xVergoOpenStyleSheet sheet(inCall, ioDocument);
    if (!sheet) return kNoSuchStyleSheet;
    // inChange works on the opened sheet, and an error returns before Store, so a change that
    // fails leaves the document alone.
    if (const int32_t error = inChange(sheet.format.tabs)) return error;
    // Set after a deletion too. A sheet whose last stop was removed therefore still gives tabs,
    // namely none.
    sheet.states[PROP_TAB] = true;
    return sheet.Store();
}

static int32_t AddStyleSheetTab(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    return ChangeStyleSheet(inCall, ioDocument, [&](xVergoTabs& tabs) {
        xVergoTab tab;
        // Parameter 1 is the style sheet, so the stop begins at 2. INT16_MAX stands in place of a
        // width, because a sheet isn't tied to one area.
        const int32_t error = GetParameters(inCall, ioDocument, 2, INT16_MAX, true, tab);
        if (!error) tabs.AddTab(tab);
        return error;
    });
}

// At another position it becomes one more.
static int32_t SetStyleSheetTab(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    // The return type is written out because kNoSuchTab and error have different types, and a
    // lambda can't deduce one type from both.
    return ChangeStyleSheet(inCall, ioDocument, [&](xVergoTabs& tabs) -> int32_t {
        if (!HasTab(tabs, inCall.GetLong(2))) return kNoSuchTab;
        // A copy, so that values given as negative keep the old ones and the list isn't touched
        // until GetParameters has accepted everything.
        xVergoTab tab = tabs.GetTab(inCall.GetLong(2) - 1);
        const int32_t error = GetParameters(inCall, ioDocument, 3, GetTextWidth(ioDocument) - 1, false, tab);
        if (!error) tabs.AddTab(tab);
        return error;
    });
}

static int32_t DeleteStyleSheetTab(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    return ChangeStyleSheet(inCall, ioDocument, [&](xVergoTabs& tabs) -> int32_t {
        if (!HasTab(tabs, inCall.GetLong(2))) return kNoSuchTab;
        // Here the stop really leaves the list; the mark made by Removed is only for the engine.
        tabs.RemoveTabAt(inCall.GetLong(2) - 1);
        return kDone;
    });
}

// The first four work on the selected paragraphs, the last four on a style sheet, which then takes
// parameter 1 and moves the number of the stop to 2.
static constexpr xVergoCommand kTabRows[] = {
    {130, "-rit", xVergoCommand::kArea, GetTab},
    {131, "", xVergoCommand::kArea, SetTab},
    {132, "", xVergoCommand::kArea, AddTab},
    {133, "", xVergoCommand::kArea, DeleteTab},
    {157, "--rit", xVergoCommand::kArea, GetStyleSheetTab},
    {158, "", xVergoCommand::kArea, SetStyleSheetTab},
    {159, "", xVergoCommand::kArea, AddStyleSheetTab},
    {160, "", xVergoCommand::kArea, DeleteStyleSheetTab},
};
// Built from the array, so its length follows the rows and needs no count to be kept in step.
constinit const std::span<const xVergoCommand> kTabCommands(kTabRows);
