/*
 * Carries the state of a document over to the commands that menus and bars show: values, texts,
 * colors and whether a command can be used. UpdateAllCommands goes through the rows of
 * kAllMenuCommands first and then through passes for what the table doesn't cover, so a later pass
 * has the last word on a command that both set. States go through UpdateCommandState, which joins
 * the caller's wish with the host program's bits in fDisabled and the locks in fLocks. Commands
 * that can't be found are passed over.
 */
#include "menus/xVergoMenuStates.h"

#include "document/xVergoDocumentProperties.h"
#include "document/xVergoGeometry.h"
#include "document/xVergoWriting.h"
#include "system/VScrap.h"
#include "text/xVergoResources.h"

#include "Platform/text/Unicode.h"

#include <algorithm>
#include <cmath>

using namespace oldpack;

using M = xVergoMenuCommand;
using N = xVergoCommandNumber;

// A third value beside 0 and 1, for a mark that is neither plainly off nor plainly on.
constexpr int32_t kMixedMark = 2;

// Numbers outside 1 to kLast are dropped, since the bitset's index isn't checked. The bit is
// written before the update, which reads it. Enabling a command here doesn't lift a lock that
// holds it.
void xVergoMenuStates::SetEnabled(int32_t inCommand, bool inEnabled) {
    if (inCommand < 1 || inCommand > N::kLast) return;
    fDisabled[size_t(inCommand)] = !inEnabled;
    UpdateCommandState(inCommand, inEnabled);
}

// Passing true leaves the decision to the host program's bits and the locks, so what was disabled
// before the commands were loaded is disabled again on the new ones.
void xVergoMenuStates::CommandsLoaded() {
    for (int32_t command = 1; command <= N::kLast; command++) UpdateCommandState(command, true);
}

void xVergoMenuStates::SetLock(M::Lock inLock, bool inOn) {
    // The bit has to change before the loop, because UpdateCommandState reads it. With locks 1
    // held, turning 2 on gives 3, and turning it off again gives 3 & ~2 = 1.
    fLocks = uint8_t(inOn ? fLocks | inLock : fLocks & ~inLock);
    // A row can cover several commands, from its number to GetLast(). For a row with another lock
    // the inner condition fails at once, so its commands aren't touched. Locks are compared for
    // equality, so one lock is set at a time.
    for (const M& row : kAllMenuCommands)
        for (int32_t command = row.number; row.lock == inLock && command <= row.GetLast(); command++)
            UpdateCommandState(command, true);
}

// A command can be used only when the caller, the host program and the locks all let it. A command
// without a row in the table has no lock. The number indexes fDisabled unchecked, so it must not
// exceed kLast.
void xVergoMenuStates::UpdateCommandState(int32_t inCommand, bool inEnabled) {
    VCommand* command = fCommands.FindCommand(inCommand);
    if (!command) return;
    const M* row = FindMenuCommand(inCommand);
    command->SetState(inEnabled && !fDisabled[size_t(inCommand)] && !(row && HasLock(row->lock)), kRedrawLater);
}

void xVergoMenuStates::SetValue(int32_t inCommand, int32_t inValue) {
    if (VCommand* command = fCommands.FindCommand(inCommand)) command->SetValueLong(inValue, kRedrawLater);
}

void xVergoMenuStates::SetText(int32_t inCommand, const VString& inText) {
    if (VCommand* command = fCommands.FindCommand(inCommand)) command->SetValue(inText, kRedrawLater);
}

void xVergoMenuStates::UpdateAllCommands(xVergoDocument& ioDocument) {
    UpdateRows(ioDocument);
    UpdateFormats(ioDocument.GetEngine());
    UpdatePopups(ioDocument);
    UpdateView(ioDocument);
    UpdateStatus(ioDocument);
}

// ---- What follows from the table ----

// A leader shows the choice that holds.
static int32_t FindChoice(const M& inLeader, int32_t inValue) {
    for (const M& row : kAllMenuCommands) {
        if (row.kind != M::kChooses || row.property != inLeader.property) continue;
        const auto found = std::ranges::find(row.values, inValue);
        // The values of a row stand in the order of its commands: if the row starts at command 40
        // and the value is found at index 2, the choice is command 42.
        if (found != row.values.end()) return row.number + int32_t(found - row.values.begin());
    }
    // No row offers this value, so the leader points to its command for other values.
    return inLeader.other;
}

// Only a leader whose other command is of the kind kPicks has a color to show; the rest are left
// as they are. A negative value takes the color away.
void xVergoMenuStates::SetColor(const M& inLeader, int32_t inValue) {
    const M* other = FindMenuCommand(inLeader.other);
    VCommand* command = fCommands.FindCommand(inLeader.number);
    if (!command || !other || other->kind != M::kPicks) return;
    command->SetColor(inValue < 0 ? std::nullopt : std::optional(inValue), kRedrawLater);
}

void xVergoMenuStates::UpdateRows(const xVergoDocument& inDocument) {
    const xVergoEngine& text = inDocument.GetEngine();
    // Alignment has a source of its own, in which an empty optional means that the selection has
    // several. The other properties ask the engine for the same two facts, the current value and
    // whether it is shared.
    const std::optional<int32_t> alignment = GetAlignment(inDocument);
    for (const M& row : kAllMenuCommands) {
        if (row.kind == M::kShows) {
            double value;
            GetDocumentProperty(inDocument, row.property, value);
            SetValue(row.number, value != 0);
        } else if (row.kind == M::kSwitches || row.kind == M::kLeads) {
            const bool isAlignment = row.property == PROP_ALIGNMENT;
            const int32_t current = isAlignment ? alignment.value_or(0) : text.GetCurrentProperty(row.property);
            // A leader's value is the number of a command, a switch's is 0 or 1.
            const int32_t shown = row.kind == M::kLeads ? FindChoice(row, current) : current == row.value;
            const bool isSame = isAlignment ? alignment.has_value() : text.GetPropertyState(row.property);
            // With several values in the selection, the current one says nothing about the whole,
            // so the row's own value for that case is shown and the color is dropped.
            SetValue(row.number, isSame ? shown : row.mixed);
            if (row.kind == M::kLeads) SetColor(row, isSame ? current : -1);
        }
    }
}

// ---- What doesn't ----

void xVergoMenuStates::UpdateFormats(const xVergoEngine& inText) {
    SetValue(N::kPlain, inText.GetPlainState());
    // Runs after UpdateRows, so that an underline value above 1 ends as the mixed mark whatever
    // the table gave. Values of 0 and 1 leave the rows' result alone.
    if (inText.GetCurrentProperty(PROP_UNDERLINE) > 1) SetValue(N::kUnderlined, kMixedMark);
    SetValue(N::kBullets,
             inText.GetPropertyState(PROP_BULLET) ? inText.GetCurrentProperty(PROP_BULLET) != 0 : kMixedMark);
}

// Boxes show a text, or nothing when the selection has several.
void xVergoMenuStates::UpdatePopups(const xVergoDocument& inDocument) {
    const xVergoEngine& text = inDocument.GetEngine();
    // The text is set even when nothing was written to it, which clears what the box showed for an
    // earlier selection.
    const auto show = [&](int32_t command, int32_t property, auto getText) {
        VStr<255> value;
        if (text.GetPropertyState(property)) getText(text.GetCurrentProperty(property), value);
        SetText(command, value);
    };
    show(N::kSize, PROP_SIZE, [](int32_t points, VString& value) { value.FromLong(points); });
    show(N::kFont, PROP_FONT,
         [&](int32_t number, VString& value) { inDocument.GetFonts().GetFontName(number, value); });
    // The name is taken from the command's own list of choices, at the index that belongs to the
    // id. An index of 0 or less, or a command without a list, leaves the box empty.
    show(N::kStyleSheet, PROP_STYLE_SHEET, [&](int32_t id, VString& value) {
        const VCommand* command = fCommands.FindCommand(N::kStyleSheet);
        const int32_t index = inDocument.GetStyleSheets().FindStyleSheetIndex(int16_t(id));
        if (index > 0 && command && command->GetChoiceList())
            command->GetChoiceList()->GetString(value, nullptr, index);
    });
    VStr<15> percent;
    // Rounded and not cut, so that a product just below a whole number, such as 114.9999, still
    // shows as 115.
    percent.FromLong(int32_t(std::lround(inDocument.GetZoom() * 100)));
    SetText(N::kZoom, percent);
}

// As the area saw the clipboard when it last looked for what can be pasted.
static bool HasRulerInClipboard() {
    // Flavors are counted from 1, and a type of zero ends the list. The loop stops there or at the
    // ruler, whichever comes first.
    for (int32_t index = 1;; index++) {
        const VCode type = gClipScrap->GetPresentFlavor(index);
        if (!type || type == "xRul"_code) return type != 0;
    }
}

void xVergoMenuStates::UpdateView(const xVergoDocument& inDocument) {
    const xVergoDocParams& params = inDocument.GetParams();
    const bool hasPages = params.viewMode == xVergoDocParams::kPageView;
    // The caret's page is looked up in page view only. The 0 is never used as a page, because
    // hasPages is tested before the headers and footers are asked for.
    const int32_t page = hasPages ? GetCaretPosition(inDocument).page : 0;
    SetValue(N::kView, hasPages ? N::kPageView : N::kNormalView);
    SetValue(N::kHeader, hasPages && params.HasHeader(page));
    SetValue(N::kFooter, hasPages && params.HasFooter(page));
    // In page view the value of this command is left as it is.
    if (!hasPages) SetValue(N::kFrames, 0);
    // Tab kinds and tab commands run in parallel: kLeft gives kLeftTab, and a kind two above kLeft
    // gives the command two above kLeftTab.
    SetValue(N::kNewTabs, N::kLeftTab + inDocument.GetPresentation().newTabKind - xVergoTab::kLeft);
    // Going through UpdateCommandState keeps a command disabled that the host program or a lock
    // holds, even when the view would allow it.
    for (const int32_t command : {N::kHeader, N::kFooter, N::kFrames}) UpdateCommandState(command, hasPages);
    UpdateCommandState(N::kPictureDialog,
                       inDocument.GetPicturesInPage().HasSelection() || inDocument.GetEngine().IsPictureSelected());
    UpdateCommandState(N::kPasteRuler, HasRulerInClipboard());
    UpdateCommandState(N::kPageBreak, inDocument.IsBodyCurrent());
    UpdateCommandState(N::kColumnBreak, inDocument.IsBodyCurrent() && params.columnCount > 1);
}

// ---- Texts that follow the caret ----

void xVergoMenuStates::UpdateStatus(const xVergoDocument& inDocument) {
    // Numbers of texts within kStatusTexts. Here kPage alone is a text, while N::kPage is the
    // command that shows it.
    enum StatusText { kLine = 1, kColumn, kPage };
    const xVergoCaretPosition caret = GetCaretPosition(inDocument);
    const xVergoPageNumbers numbers = GetPageNumbers(inDocument, caret.page);
    const auto label = [](int32_t text) {
        VStr<31> label;
        GetPlugInText(kStatusTexts, text, label);
        return label.CreateCFString();
    };
    const auto digits = [](int32_t number) { return platform::ToUTF16(std::to_string(number)); };
    // The page's own number and its place in the document can differ, so both are shown. The
    // caret's page counts from 0: number 5, page 2 and a count of 10 give the label, then 5, a tab
    // and 3/10.
    SetText(N::kPage, VStr<80>(label(kPage) + digits(numbers.number) + u'\t' + digits(caret.page + 1) + u'/' +
                               digits(numbers.count)));
    SetText(N::kLineAndColumn,
            VStr<80>(label(kLine) + digits(caret.line) + u", " + label(kColumn) + digits(caret.character)));
    VStr<31> freeze;
    GetPlugInText(kLabelTexts, inDocument.GetEngine().HasRangeSelected() ? kFreezeSelectedLabel : kFreezeAllLabel,
                  freeze);
    // The command's name changes here, not its value, as it tells whether the selection or
    // everything would be frozen.
    if (VCommand* command = fCommands.FindCommand(N::kFreeze)) command->SetName(freeze);
}
