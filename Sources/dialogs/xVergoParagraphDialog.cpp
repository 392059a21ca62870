/*
 * Edits paragraph properties in a format of its own and applies them to the text afterwards. The
 * tables tie the form's objects to properties, and fFormat holds a value and a state for each; the
 * state says whether the property is to be set at all. ShowOthers() fills the form from fFormat,
 * and ChangeOther() brings input back into it. ShowParagraphDialog() prepares the format, runs the
 * dialog and carries out the resulting settings as one step for undo.
 */
#include "dialogs/xVergoParagraphDialog.h"

#include "dialogs/xVergoDialogCommands.h"
#include "document/xVergoDescriptions.h"
#include "document/xVergoRanges.h"
#include "document/xVergoWriting.h"
#include "graphics/VPicture.h"

#include <algorithm>

using namespace oldpack;

static constexpr int32_t kParagraphProperties[] = {PROP_ALIGNMENT,   PROP_LINE_SPACING, PROP_BULLET,
                                                   PROP_LEFT_INDENT, PROP_FIRST_INDENT, PROP_RIGHT_INDENT};
static constexpr int32_t kAlignmentValues[] = {0, 1, 2, 3};
static constexpr int32_t kBulletValues[] = {0, 110, 111, 108, 109, 117, 118};
static constexpr xVergoFormatMenu kParagraphMenus[] = {
    {"droAlignment", PROP_ALIGNMENT, kAlignmentValues},
    {"droBullet", PROP_BULLET, kBulletValues, xVergoFormatMenu::kOtherValues},
};
static constexpr xVergoFormatForm kParagraphForm{"vgParagraphs", kParagraphProperties, {}, kParagraphMenus};

// Boxes, and the properties that they set or leave alone.
struct ParagraphUse {
    std::string_view name;
    // Both ends are included, and ChangeOther() walks every id between them. The row for indents
    // therefore needs the ids of the three indents to follow one another.
    int32_t first, last;
};
static constexpr ParagraphUse kParagraphUses[] = {
    {"useAlignment", PROP_ALIGNMENT, PROP_ALIGNMENT},
    {"useInterline", PROP_LINE_SPACING, PROP_LINE_SPACING},
    {"useBullet", PROP_BULLET, PROP_BULLET},
    {"useIndent", PROP_LEFT_INDENT, PROP_RIGHT_INDENT},
};
struct ParagraphIndent {
    std::string_view name;
    int32_t property;
};
static constexpr ParagraphIndent kParagraphIndents[] = {
    {"vLeftIndent", PROP_LEFT_INDENT},
    {"vFirstIndent", PROP_FIRST_INDENT},
    {"vRightIndent", PROP_RIGHT_INDENT},
};

xVergoParagraphDialog::xVergoParagraphDialog(xVergoDocument& ioDocument, const xVergoFormatChoice& inFormat)
    : xVergoFormatDialog(ioDocument, kParagraphForm, inFormat) {}

bool xVergoParagraphDialog::FillLists() {
    FillList("droAlignment", kAlignmentNames);
    FillList("droBullet", kBulletNames);
    return xVergoFormatDialog::FillLists();
}

// All three indents are set, or none is.
bool xVergoParagraphDialog::LoadValues() {
    // One box stands for all three indents. If a single one has no state, the others lose theirs
    // too, because the box could not show a mixture.
    const bool areSet = std::ranges::all_of(
        kParagraphIndents, [this](const ParagraphIndent& indent) { return fFormat.Has(indent.property); });
    for (const ParagraphIndent& indent : kParagraphIndents) fFormat.states[indent.property] = areSet;
    return xVergoFormatDialog::LoadValues();
}

void xVergoParagraphDialog::ShowOthers() {
    // The first property speaks for the whole row, which suits the indents because LoadValues()
    // and their box give all three the same state.
    for (const ParagraphUse& use : kParagraphUses) SetObjectLong(use.name, fFormat.Has(use.first));
    for (const xVergoFormatMenu& menu : kParagraphMenus) SetObjectEnabled(menu.name, fFormat.Has(menu.property));
    if (fFormat.Has(PROP_LINE_SPACING))
        ShowLineSpacing("vInterline", fFormat.properties.GetProperty(PROP_LINE_SPACING));
    else
        ShowNothing("vInterline");
    for (const ParagraphIndent& indent : kParagraphIndents)
        if (fFormat.Has(indent.property))
            ShowLength(indent.name, fFormat.properties.GetProperty(indent.property));
        else
            ShowNothing(indent.name);
    ShowPicture("vParagraphPicture",
                MakeSamplePicture(fDocument, fFormat.properties, fFormat.states, xVergoSample::kParagraph));
}

// Returns whether the name belonged to one of the objects handled here, even if the value stayed
// the same.
bool xVergoParagraphDialog::ChangeOther(std::string_view inName) {
    if (inName == "vInterline") return fFormat.Set(PROP_LINE_SPACING, GetLineSpacing(inName)), true;
    for (const ParagraphUse& use : kParagraphUses) {
        if (inName != use.name) continue;
        // Just the states change. The values stay in fFormat.properties, so ticking a box again
        // brings back what was there before.
        for (int32_t id = use.first; id <= use.last; id++) fFormat.states[id] = GetObjectLong(inName) != 0;
        return true;
    }
    for (const auto& [name, id] : kParagraphIndents) {
        if (inName != name) continue;
        const auto [min, max] = GetIndentRange(fDocument, id, &fFormat.properties);
        // std::clamp needs an upper limit that is not below the lower one. Should the range come
        // out as 20 to 10, it becomes 20 to 20 and the indent is 20.
        fFormat.Set(id, std::clamp(GetLength(inName), min, std::max(min, max)));
        return true;
    }
    return false;
}

// A bullet.
bool xVergoParagraphDialog::ChooseOther(const xVergoFormatMenu&, int32_t& ioValue) {
    bool isChosen;
    // isChosen has no value until the function has run, so WhileHidden() must call it before
    // returning.
    WhileHidden([&] { isChosen = ShowSymbolDialog(fDocument, ioValue); });
    return isChosen;
}

int32_t ShowParagraphDialog(xVergoDocument& ioDocument) {
    xVergoFormatChoice format = GetSelectedFormat(ioDocument);
    // Alignment is asked for separately and replaces what the selected format says. Without an
    // answer its state is cleared, so the dialog opens with that box off and leaves the alignment
    // alone unless the user sets it.
    const std::optional<int32_t> alignment = GetAlignment(ioDocument);
    if (alignment) format.Set(PROP_ALIGNMENT, *alignment);
    format.states[PROP_ALIGNMENT] = alignment.has_value();
    xVergoParagraphDialog dialog(ioDocument, format);
    if (!dialog.RunCommand()) return kDone;
    const std::vector<xVergoSetting> settings = dialog.GetChanges().GetSettings();
    // With nothing to set, the text is not touched and no undo step is begun.
    if (settings.empty()) return kDone;
    return Edit(ioDocument, [&](xVergoEngine& text) {
        return text.WithUndo(kStyleAction, 0, [&] {
            int32_t result = kDone;
            for (const auto& [id, value] : settings)
                if (!result) result = id == PROP_ALIGNMENT ? Align(text, value) : text.SetProperty(id, value);
            return result;
        });
    });
}

int32_t ChooseBullet(xVergoDocument& ioDocument) {
    // The current bullet goes in as the starting choice, and the dialog replaces it with the new
    // one.
    int32_t bullet = ioDocument.GetEngine().GetCurrentProperty(PROP_BULLET);
    return ShowSymbolDialog(ioDocument, bullet) ? ApplyProperty(ioDocument, PROP_BULLET, bullet) : int32_t(kDone);
}
