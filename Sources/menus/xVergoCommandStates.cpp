/*
 * Keeps the commands of menus and tool bars in step with the document: whether they can be used,
 * and which value or text they show. Update reads the formats at the selection and the state of
 * the view, and passes them on through the small setters, which skip commands that do not exist.
 * Whether a command is enabled is decided in SetState alone, from the wish of the caller, what
 * SetEnabled has recorded and the locks that are on.
 */
#include "menus/xVergoCommandStates.h"

#include "commands/xVergoExecutor.h"
#include "document/xVergoDocumentProperties.h"

#include <algorithm>
#include <cmath>

using namespace oldpack;

// Shown by a command whose property has several values in the selection; 0 and 1 are off and on.
// Some commands use VCommand::kMixed instead.
constexpr int32_t kMixedMark = 2;

// Commands from a number to another that a lock disables.
struct LockedCommands {
    // Both ends belong to the range. A command in no range, such as 403, is not touched by locks.
    int16_t first, last;
    xVergoCommandStates::Lock lock;
};
static constexpr LockedCommands kLockedCommands[] = {
    {105, 105, xVergoCommandStates::kEditingLock},   {210, 211, xVergoCommandStates::kEditingLock},
    {220, 224, xVergoCommandStates::kEditingLock},   {401, 402, xVergoCommandStates::kEditingLock},
    {404, 415, xVergoCommandStates::kEditingLock},   {501, 509, xVergoCommandStates::kEditingLock},
    {520, 525, xVergoCommandStates::kEditingLock},   {530, 530, xVergoCommandStates::kEditingLock},
    {601, 601, xVergoCommandStates::kEditingLock},   {615, 615, xVergoCommandStates::kEditingLock},
    {631, 631, xVergoCommandStates::kEditingLock},   {645, 645, xVergoCommandStates::kEditingLock},
    {661, 661, xVergoCommandStates::kEditingLock},   {671, 671, xVergoCommandStates::kEditingLock},
    {685, 685, xVergoCommandStates::kEditingLock},   {702, 702, xVergoCommandStates::kEditingLock},
    {710, 714, xVergoCommandStates::kEditingLock},   {720, 724, xVergoCommandStates::kEditingLock},
    {751, 756, xVergoCommandStates::kEditingLock},   {803, 805, xVergoCommandStates::kEditingLock},
    {1000, 1002, xVergoCommandStates::kEditingLock}, {1005, 1012, xVergoCommandStates::kEditingLock},
    {1015, 1016, xVergoCommandStates::kEditingLock}, {1020, 1028, xVergoCommandStates::kEditingLock},
    {101, 102, xVergoCommandStates::kAreaLock},      {110, 110, xVergoCommandStates::kAreaLock},
    {301, 304, xVergoCommandStates::kAreaLock},      {310, 320, xVergoCommandStates::kAreaLock},
    {330, 334, xVergoCommandStates::kAreaLock},      {801, 801, xVergoCommandStates::kAreaLock},
};

// The choice is recorded and outlasts later updates: SetState asks for it each time. The check of
// the range also guards the index into fDisabled.
void xVergoCommandStates::SetEnabled(int32_t inCommand, bool inEnabled) {
    if (inCommand < 1 || inCommand > kLastCommand) return;
    fDisabled[size_t(inCommand)] = !inEnabled;
    SetState(inCommand, inEnabled);
}

// The mask has to change first, because SetState reads it. Then the commands of this lock are
// worked out again; one that SetEnabled has turned off stays off when the lock goes.
void xVergoCommandStates::SetLock(Lock inLock, bool inOn) {
    fLocks = uint8_t(inOn ? fLocks | inLock : fLocks & ~inLock);
    for (const auto& [first, last, lock] : kLockedCommands)
        for (int32_t command = first; lock == inLock && command <= last; command++) SetState(command, true);
}

void xVergoCommandStates::SetState(int32_t inCommand, bool inEnabled) {
    VCommand* command = fCommands.FindCommand(inCommand);
    if (!command) return;
    // Only locks that are on count. With just the editing lock, 405 is disabled as part of 404 to
    // 415, while 311 is not, as its range belongs to the area lock.
    const bool isLocked = std::ranges::any_of(kLockedCommands, [&](const LockedCommands& locked) {
        return HasLock(locked.lock) && inCommand >= locked.first && inCommand <= locked.last;
    });
    command->SetState(inEnabled && !fDisabled[size_t(inCommand)] && !isLocked, kRedrawLater);
}

void xVergoCommandStates::SetValue(int32_t inCommand, int32_t inValue) {
    if (VCommand* command = fCommands.FindCommand(inCommand)) command->SetLong(inValue, kRedrawLater);
}

void xVergoCommandStates::SetText(int32_t inCommand, const VString& inText) {
    if (VCommand* command = fCommands.FindCommand(inCommand)) command->SetText(inText, kRedrawLater);
}

void xVergoCommandStates::Update(xVergoDocument& ioDocument) {
    UpdateSwitches(ioDocument);
    UpdateGroups(ioDocument);
    UpdateBoxes(ioDocument);
    UpdateView(ioDocument);
}

// ---- Formats at the selection ----

void xVergoCommandStates::UpdateSwitches(const xVergoDocument& inDocument) {
    constexpr int32_t plain = 501, underlined = 530, bullets = 1012;
    const xVergoEngine& text = inDocument.GetEngine();
    for (const xVergoSwitch& flip : kSwitches) {
        const bool isMixed = !text.GetPropertyState(flip.property);
        // Gives 2 for a mixed selection, else 1 or 0 for whether the property has the value of
        // this switch. Several switches can so share a property, each with its own value.
        SetValue(flip.command, isMixed ? kMixedMark : text.GetCurrentProperty(flip.property) == flip.value);
    }
    SetValue(plain, text.GetPlainState());
    // Has to follow the loop, so that it has the last word on 530: an underline value above 1 is
    // neither plain off nor plain on, and shows the mixed mark.
    if (text.GetCurrentProperty(PROP_UNDERLINE) > 1) SetValue(underlined, kMixedMark);
    // Whatever the kind of bullet, this command shows 1; the kind itself is shown by the group of
    // 1020.
    SetValue(bullets, text.GetPropertyState(PROP_BULLET) ? text.GetCurrentProperty(PROP_BULLET) != 0
                                                         : int32_t(VCommand::kMixed));
}

// Each has a command for the values that are none of the choices.
static constexpr struct {
    // The value of a leader is the number of the command that is chosen in its group, not the
    // value of the property. For a text colour that is none of the choices, 601 gets the value
    // 613.
    int32_t leader, property, other;
    int32_t mixed = kMixedMark;
} kGroups[] = {
    {520, PROP_UNDERLINE, 521},
    {601, PROP_TEXT_COLOR, 613},
    {615, PROP_BACK_COLOR, 627},
    {631, PROP_STRIKE_COLOR, 644},
    {645, PROP_UNDERLINE_COLOR, 658},
    {661, PROP_SHADOW_COLOR, 665},
    {671, PROP_PARA_BACK_COLOR, 683},
    {685, PROP_BORDER_COLOR, 697},
    {710, PROP_ALIGNMENT, 711, VCommand::kMixed},
    {720, PROP_LINE_SPACING, 724, VCommand::kMixed},
    {1020, PROP_BULLET, 1028, VCommand::kMixed},
};

// Commands of a row follow each other in the order of its values: in a row that begins with 602,
// the third value gives 604. A property may have several rows, so the search goes on after one
// that lacks the value.
static int32_t FindChoice(int32_t inProperty, int32_t inValue, int32_t inOther) {
    for (const auto& [first, property, values] : kChoices) {
        const auto found = std::ranges::find(values, inValue);
        if (property == inProperty && found != values.end()) return first + int32_t(found - values.begin());
    }
    return inOther;
}

void xVergoCommandStates::UpdateGroups(const xVergoDocument& inDocument) {
    const xVergoEngine& text = inDocument.GetEngine();
    for (const auto& [leader, property, other, mixed] : kGroups)
        SetValue(leader, text.GetPropertyState(property)
                             ? FindChoice(property, text.GetCurrentProperty(property), other)
                             : mixed);
}

// Boxes show a text, or nothing when the selection has several.
void xVergoCommandStates::UpdateBoxes(const xVergoDocument& inDocument) {
    constexpr int32_t zoom = 139, styleSheet = 1000, size = 1001, font = 1002;
    const xVergoEngine& text = inDocument.GetEngine();
    // The text is set even if it stayed empty, which clears what the box showed for the selection
    // before.
    const auto show = [&](int32_t command, int32_t property, auto getText) {
        VStr<255> value;
        if (text.GetPropertyState(property)) getText(text.GetCurrentProperty(property), value);
        SetText(command, value);
    };
    show(size, PROP_SIZE, [](int32_t points, VString& value) { value.FromLong(points); });
    show(font, PROP_FONT, [&](int32_t number, VString& value) { inDocument.GetFonts().GetFontName(number, value); });
    show(styleSheet, PROP_STYLE_SHEET,
         [&](int32_t id, VString& value) { inDocument.GetStyleSheets().GetStyleSheetName(int16_t(id), value, true); });
    VStr<15> percent;
    // The zoom is a factor in the document and whole percents in the box: 1.25 shows 125, and
    // 0.333 shows 33.
    percent.FromLong(int32_t(std::lround(inDocument.GetZoom() * 100)));
    SetText(zoom, percent);
}

// ---- The view ----

void xVergoCommandStates::UpdateView(xVergoDocument& ioDocument) {
    constexpr int32_t views = 301, normalView = 302, pageView = 303, header = 312, footer = 313, frames = 317;
    constexpr int32_t pageBreak = 406, columnBreak = 410;
    for (const auto& [command, property] : kViewSwitches) {
        double value;
        GetDocumentProperty(ioDocument, property, value);
        SetValue(command, value != 0);
    }
    const xVergoDocParams& params = ioDocument.GetParams();
    const bool hasPages = params.viewMode == xVergoDocParams::kPageView;
    const int32_t page = ioDocument.GetCaretPosition().page;
    // Like the leaders of groups, this one takes the number of the chosen command, 303 or 302.
    SetValue(views, hasPages ? pageView : normalView);
    SetValue(header, hasPages && params.HasHeader(page));
    SetValue(footer, hasPages && params.HasFooter(page));
    // Comes after the loop over the switches, so that frames show as off without pages, whatever
    // the document property says.
    if (!hasPages) SetValue(frames, 0);
    // These are wishes only, which SetState weighs against locks and recorded choices. With the
    // editing lock on, 406 stays disabled even while the body is current.
    for (const int32_t command : {header, footer, frames}) SetState(command, hasPages);
    SetState(pageBreak, ioDocument.IsBodyCurrent());
    // A column break needs the body to be current, like a page break, and more than one column as
    // well.
    SetState(columnBreak, ioDocument.IsBodyCurrent() && params.columnCount > 1);
}
