// What an area shows: pages or text alone, rulers, bars, and when it is drawn.
#include "commands/xVergoCommandResults.h"
#include "commands/xVergoCommands.h"

#include "document/xVergoDocumentProperties.h"

using namespace oldpack;

using ViewProperty = xVergoDocumentProperty;

// Gives several properties the same value, on as 1 and off as 0. It goes through
// SetDocumentProperty one by one, in the order listed, as SetViewMode does for its own values. The
// commands for rulers and bars rest on it.
static void SetFlags(xVergoDocument& ioDocument, std::initializer_list<int32_t> inProperties, bool inOn) {
    for (const int32_t property : inProperties) SetDocumentProperty(ioDocument, property, inOn);
}

// ---- Drawing ----

static int32_t SetAutoRedraw(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    // Asked before the next line changes the flag; afterwards DrawsLater would be false whenever
    // redrawing is on. Only a real change from off to on invalidates the views, so switching on
    // twice draws nothing anew.
    const bool resumes = inCall.GetFlag(1) && ioDocument.DrawsLater();
    ioDocument.SetDrawsLater(!inCall.GetFlag(1));
    if (resumes) ioDocument.GetPresentation().InvalidateViews();
    return kDone;
}

static int32_t RedrawNow(const xVergoCall&, xVergoDocument& ioDocument) {
    // Redrawing may be off, so it is let through for this one drawing. The old state is kept here
    // and put back at the end.
    const bool later = ioDocument.DrawsLater();
    ioDocument.SetDrawsLater(false);
    ioDocument.GetPresentation().InvalidateViews();
    ioDocument.GetPresentation().RefreshView();
    // Must come after RefreshView. Put back earlier, the delay would be in force again while the
    // view is to be drawn.
    ioDocument.SetDrawsLater(later);
    return kDone;
}

static int32_t RefreshCaret(const xVergoCall&, xVergoDocument& ioDocument) {
    ioDocument.GetPresentation().BringCaretIntoSight();
    return kDone;
}

// ---- Rulers and bars ----

static int32_t HideMenuToolBar(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    // The parameter asks to hide and the property says shown, so the flag is turned round: 1
    // stores 0.
    SetFlags(ioDocument, {ViewProperty::kMenuToolBar}, !inCall.GetFlag(1));
    return kDone;
}

static int32_t HideRulersAndBars(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    // The menu tool bar isn't among these; it has a command of its own, HideMenuToolBar. The flag
    // is turned round here as well.
    SetFlags(ioDocument,
             {ViewProperty::kRulers, ViewProperty::kToolBar1, ViewProperty::kToolBar2, ViewProperty::kToolBar3,
              ViewProperty::kToolBar4},
             !inCall.GetFlag(1));
    return kDone;
}

static int32_t ShowScrollBars(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    SetFlags(ioDocument, {ViewProperty::kVerticalScrollBar, ViewProperty::kHorizontalScrollBar}, inCall.GetFlag(1));
    return kDone;
}

static int32_t GetScrollBarsShown(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    // One bar answers for both, because ShowScrollBars sets the two together.
    inCall.AnswerLong(ioDocument.GetParams().horizontalBarShown);
    return kDone;
}

// ---- The view mode ----

// As host programs number them.
static constexpr int32_t kUnits[] = {xVergoDocParams::kInches, xVergoDocParams::kCentimetres, xVergoDocParams::kPoints,
                                     xVergoDocParams::kPoints};

// View 0 is the text without pages, 1 pages, 2 pages with the frames of their text. What comes before a value that is
// out of range has been set.
static int32_t SetViewMode(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    // Each of the three may be -1, which leaves that setting as it is.
    const int32_t view = inCall.GetInteger(1), firstPage = inCall.GetInteger(2), unit = inCall.GetInteger(3);
    const auto set = [&](int32_t property, int32_t value) { SetDocumentProperty(ioDocument, property, value); };
    if (view < -1 || view > 2) return kOutOfRange;
    if (view >= 0) set(ViewProperty::kViewMode, view == 0 ? xVergoDocParams::kNormalView : xVergoDocParams::kPageView);
    // View 0 doesn't touch the frames, so their setting outlasts a time without pages. Views 1 and
    // 2 set it off and on.
    if (view > 0) set(ViewProperty::kFrames, view == 2);

    if (firstPage < -1 || firstPage > 2) return kBadFirstPage;
    // 1 and 2 have the same effect, a special first page. Any value but -1 also turns off the
    // difference between left and right pages, 0 included.
    if (firstPage >= 0) {
        set(ViewProperty::kFirstPageSpecial, firstPage != 0);
        set(ViewProperty::kLeftRightDifferent, 0);
    }

    if (unit < -1 || unit > 3) return kBadUnit;
    // The range test above keeps the index within the four entries of kUnits. Units 2 and 3 both
    // mean points.
    if (unit >= 0) set(ViewProperty::kUnit, kUnits[unit]);
    return kDone;
}

static int32_t GetViewMode(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoDocParams& params = ioDocument.GetParams();
    // The reverse of SetViewMode: 0 without pages, otherwise 1, or 2 when the frames are shown.
    inCall.SetInteger(1, params.viewMode == xVergoDocParams::kNormalView ? 0 : 1 + params.framesShown);
    inCall.SetInteger(2, params.firstPageSpecial);
    // The index of the first match, so points are answered as 2 even if they were set as 3. A unit
    // that isn't in the table would give 4, the position behind its end.
    inCall.SetInteger(3, int32_t(std::ranges::find(kUnits, params.unit) - kUnits));
    return kDone;
}

// The scroll bars are set with a flag for "shown" (86), the menu tool bar and rulers with one for
// "hidden" (29 and 46). Callers depend on that difference.
static constexpr xVergoCommand kViewRows[] = {
    {9, "", xVergoCommand::kArea, SetAutoRedraw},         {10, "", xVergoCommand::kArea, RedrawNow},
    {27, "", xVergoCommand::kArea, RefreshCaret},         {29, "", xVergoCommand::kArea, HideMenuToolBar},
    {46, "", xVergoCommand::kArea, HideRulersAndBars},    {77, "", xVergoCommand::kArea, SetViewMode},
    {78, "iii", xVergoCommand::kArea, GetViewMode},       {86, "", xVergoCommand::kArea, ShowScrollBars},
    {87, "=l", xVergoCommand::kArea, GetScrollBarsShown},
};
constinit const std::span<const xVergoCommand> kViewCommands(kViewRows);
