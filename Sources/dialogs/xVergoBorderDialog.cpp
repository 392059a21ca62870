/*
 * Lets the user choose the lines around and between paragraphs, the colour behind them and the
 * spacing. The tables tie controls of the form to properties and go to the base dialog; the
 * overrides take the controls that the tables don't name. A property takes part only while its
 * state in fFormat is true, and fInside stands beside fFormat because it isn't a property. Once
 * the dialog is confirmed, the command writes the changes and the inside lines within one undo
 * action.
 */
#include "dialogs/xVergoBorderDialog.h"

#include "dialogs/xVergoDialogCommands.h"

#include <algorithm>

using namespace oldpack;

static constexpr int32_t kBorderProperties[] = {
    PROP_PARA_BACK_COLOR, PROP_BORDER_COLOR,   PROP_BORDER_STYLE, PROP_BORDER_LEFT,
    PROP_BORDER_RIGHT,    PROP_BORDER_SPACING, PROP_BORDER_TOP,   PROP_BORDER_BOTTOM,
};
static constexpr xVergoFormatBox kBorderSides[] = {
    {"chkLeft", PROP_BORDER_LEFT},
    {"chkRight", PROP_BORDER_RIGHT},
    {"chkTop", PROP_BORDER_TOP},
    {"chkBottom", PROP_BORDER_BOTTOM},
};
static constexpr xVergoFormatMenu kBorderMenus[] = {
    {"popLineColor", PROP_BORDER_COLOR, kInkColors, xVergoFormatMenu::kColors},
    {"popBackBorderColor", PROP_PARA_BACK_COLOR, kPaperColors, xVergoFormatMenu::kColors},
};
static constexpr xVergoFormatForm kBorderForm{"vgBorders", kBorderProperties, kBorderSides, kBorderMenus};

constexpr int32_t kBorderStyleCount = 12;

xVergoBorderDialog::xVergoBorderDialog(xVergoDocument& ioDocument, const xVergoFormatChoice& inFormat)
    : xVergoFormatDialog(ioDocument, kBorderForm, inFormat) {}

// ---- Showing ----

static int32_t ToBoxState(const std::optional<bool>& inIsOn) { return inIsOn ? *inIsOn : 2; }

// Nothing when they differ.
std::optional<bool> xVergoBorderDialog::GetAllSides() const {
    // Has needs a side to be known and equal to the value, so one mixed side fails both tests.
    // With left on and the other three off, neither 1 nor 0 holds for all, and chkAll gets state
    // 2.
    const auto isAll = [this](int32_t value) {
        return std::ranges::all_of(kBorderSides, [&](const auto& side) { return fFormat.Has(side.property, value); });
    };
    if (isAll(1)) return true;
    return isAll(0) ? std::optional(false) : std::nullopt;
}

// Two lines of the sample.
void xVergoBorderDialog::ShowSide(const std::string& inSide, const std::optional<bool>& inIsOn) {
    // An undecided side hides its two sample lines, just as one that is off.
    for (const char* line : {"1", "2"}) SetObjectVisible("Line" + inSide + line, inIsOn.value_or(false));
}

void xVergoBorderDialog::ShowOthers() {
    // The name without "chk" finds the sample lines: "chkLeft" gives "Left", then "LineLeft1" and
    // "LineLeft2".
    for (const xVergoFormatBox& side : kBorderSides)
        ShowSide(std::string(side.name.substr(3)), fFormat.Has(side.property, 1));
    ShowSide("Inside", fInside);
    SetObjectMixed("chkInside");
    SetObjectLong("chkInside", ToBoxState(fInside));
    SetObjectMixed("chkAll");
    SetObjectLong("chkAll", ToBoxState(GetAllSides()));
    // Controls count from 1 and styles from 0: ls1 is style 0, ls12 is style 11. When the style is
    // mixed, no control is on.
    for (int32_t style = 0; style < kBorderStyleCount; style++)
        SetObjectLong("ls" + std::to_string(style + 1), fFormat.Has(PROP_BORDER_STYLE, style));
    SetObjectLong("useBorderSpacing", fFormat.Has(PROP_BORDER_SPACING));
    if (fFormat.Has(PROP_BORDER_SPACING))
        ShowLength("vBorderSpacing", fFormat.properties.GetProperty(PROP_BORDER_SPACING));
    else
        ShowNothing("vBorderSpacing");
}

// ---- Changing ----

bool xVergoBorderDialog::ChangeOther(std::string_view inName) {
    const int32_t value = GetObjectLong(inName);
    if (inName == "chkInside") {
        fInside = value == 2 ? std::nullopt : std::optional(value == 1);
    } else if (inName == "chkAll") {
        // State 2 takes the four sides out of the choice; 0 or 1 is set on each of them.
        for (const xVergoFormatBox& side : kBorderSides)
            if (value == 2)
                fFormat.states[side.property] = false;
            else
                fFormat.Set(side.property, value);
    } else if (inName == "useBorderSpacing") {
        // Only the state changes, so the spacing itself is kept and shows again when the box is
        // ticked once more.
        fFormat.states[PROP_BORDER_SPACING] = value != 0;
    } else if (inName == "vBorderSpacing") {
        fFormat.Set(PROP_BORDER_SPACING, std::clamp(GetLength(inName), 0, 255));
    } else if (inName.starts_with("ls")) {
        // Undoes the shift of ShowOthers: "ls12" gives 11. A name that starts with "ls" must go on
        // with a number, or std::stoi throws.
        fFormat.Set(PROP_BORDER_STYLE, std::stoi(std::string(inName.substr(2))) - 1);
    } else {
        return false;
    }
    return true;
}

// The base can't know fInside, so it is emptied here; otherwise an old choice would still be
// applied.
void xVergoBorderDialog::Revert() {
    xVergoFormatDialog::Revert();
    fInside.reset();
}

// ---- The command ----

int32_t ShowBorderDialog(xVergoDocument& ioDocument) {
    xVergoBorderDialog dialog(ioDocument, GetSelectedFormat(ioDocument));
    if (!dialog.RunCommand()) return kDone;
    const xVergoFormatChoice changes = dialog.GetChanges();
    const std::optional<bool>& inside = dialog.GetInside();
    // The inside lines alone are reason enough to go on, though no property changed.
    if (changes.GetSettings().empty() && !inside) return kDone;
    return Edit(ioDocument, [&](xVergoEngine& text) {
        return text.WithUndo(kStyleAction, 0, [&] {
            // The first error ends the action before the sides are touched.
            for (const int32_t id : {PROP_PARA_BACK_COLOR, PROP_BORDER_COLOR, PROP_BORDER_STYLE, PROP_BORDER_SPACING})
                if (const int32_t error =
                        changes.Has(id) ? text.SetProperty(id, changes.properties.GetProperty(id)) : int32_t(kDone))
                    return error;
            // The two flags keep "leave alone" apart from "remove": an empty choice gives false
            // and false, lines switched off give true and false.
            return text.ApplyBorderProperties(text.GetSelectedRange(), changes.properties, changes.states,
                                              inside.has_value(), inside.value_or(false));
        });
    });
}
