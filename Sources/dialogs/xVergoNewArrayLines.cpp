// The lines of a new table: the first one, the even and the odd ones, and the last one.
#include "dialogs/xVergoBorderDialog.h"
#include "dialogs/xVergoDialogNewArray.h"

using namespace oldpack;

void xVergoDialogNewArray::ShowLine() {
    const xVergoTableLine& line = Line();
    // Only the first and the last line can be numbered or left empty here; for the even and odd
    // lines those controls are disabled.
    const bool isEdge = fLine == xVergoTable::kFirstLine || fLine == xVergoTable::kLastLine;
    SetObjectLong("droLine", fLine + 1);
    ShowLineSpacing("vInterline", line.format.properties.GetProperty(PROP_LINE_SPACING));
    ShowColor("popLineColor", kInkColors, line.format.properties.GetProperty(PROP_BORDER_COLOR));
    ShowColor("popBackColor", kPaperColors, line.format.properties.GetProperty(PROP_PARA_BACK_COLOR));
    SetObjectLong("rbLineValue1", !line.isNumbered);
    SetObjectLong("rbLineValue2", line.isNumbered);
    SetObjectLong("ckLeaveEmpty", line.isEmpty);
    SetObjectLong("droLinePredefined", line.numbers.style + 1);
    SetIntegerField("vLineStartValue", line.numbers.start, line.isNumbered);
    for (const char* name : {"rbLineValue2", "droLinePredefined"}) SetObjectEnabled(name, isEdge);
    // A numbered line isn't empty, so the box is open only while numbering is off.
    SetObjectEnabled("ckLeaveEmpty", isEdge && !line.isNumbered);
}

void xVergoDialogNewArray::ChangeLine(std::string_view inName) {
    xVergoTableLine& line = Line();
    // Asked before anything changes. If the table had a line for each of 20 records and a change
    // below leaves 19 data lines, it is set back to 20.
    const int32_t records = HasLineForEachRecord() ? fTable.GetDataLineCount() : 0;
    if (inName == "droLine") fLine = GetObjectLong(inName) - 1;
    if (inName == "vInterline") line.Choose({PROP_LINE_SPACING, GetLineSpacing(inName)});
    if (inName == "popLineColor") ChooseColor(inName, PROP_BORDER_COLOR, kInkColors);
    if (inName == "popBackColor") ChooseColor(inName, PROP_PARA_BACK_COLOR, kPaperColors);
    if (inName == "rbLineValue1") line.isNumbered = false;
    if (inName == "rbLineValue2" || inName == "droLinePredefined") line.isNumbered = true;
    if (inName == "droLinePredefined") line.numbers.style = GetObjectLong(inName) - 1;
    if (inName == "vLineStartValue") line.numbers.start = GetObjectLong(inName);
    if (inName == "ckLeaveEmpty") line.isEmpty = GetObjectLong(inName) != 0;
    if (records && records != fTable.GetDataLineCount()) fTable.SetDataLineCount(records);
    if (inName == "butLineText") EditText(line);
    if (inName == "butBorder") EditBorders();
}

void xVergoDialogNewArray::EditBorders() {
    WhileHidden([&] {
        // One line has a value for every property, so none starts as mixed.
        xVergoBorderDialog dialog(fDocument, {Line().format.properties, xVergoPropertiesStates(true)});
        if (!dialog.DoModal()) return;
        // Only what the user changed is chosen for the line.
        for (const xVergoSetting& setting : dialog.GetChanges().GetSettings()) Line().Choose(setting);
    });
}

void xVergoDialogNewArray::ChooseColor(std::string_view inMenu, int32_t inProperty, std::span<const int32_t> inColors) {
    // Items count from 1. With 8 colours, item 3 is inColors[2], while item 9 lies beyond them and
    // leads to PickColor. An item of 0 wraps to a huge number and goes there too.
    const auto item = size_t(GetObjectLong(inMenu)) - 1;
    const std::optional<int32_t> color =
        item < inColors.size() ? inColors[item] : PickColor(Line().format.properties, inProperty);
    // Without a colour picked the line keeps its own.
    if (color) Line().Choose({inProperty, *color});
}
