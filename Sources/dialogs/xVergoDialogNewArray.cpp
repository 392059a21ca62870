/*
 * Builds a table in a dialog and inserts it as text. fTable holds what the user has chosen so far:
 * each event changes it and then shows everything again from it, the preview included. The font
 * dialogs feed their changes back into the looks of its lines. After confirmation,
 * ShowNewArrayDialog removes a selection where needed and InsertTable finds a place outside other
 * tables, all in one undo group.
 */
#include "dialogs/xVergoDialogNewArray.h"

#include "dialogs/xVergoDialogCommands.h"
#include "dialogs/xVergoFontDialog.h"
#include "document/xVergoCommandNumber.h"
#include "document/xVergoDescriptions.h"
#include "document/xVergoWriting.h"
#include "graphics/VPicture.h"
#include "system/VSystem.h"

using namespace oldpack;

// Needs at least one template, because the table starts from the first; ShowNewArrayDialog stops
// before this when there is none.
xVergoDialogNewArray::xVergoDialogNewArray(xVergoDocument& ioDocument, std::vector<xVergoTableTemplate>& ioTemplates)
    : xVergoDocumentDialog(ioDocument, "vgNewArray"), fTemplates(ioTemplates), fTable(ioDocument, ioTemplates[0]),
      fTakesFields(!ioDocument.GetOwner().IsCommandDisabled(xVergoCommandNumber::kExpression)) {}

bool xVergoDialogNewArray::FillLists() {
    for (size_t i = 0; i < fTemplates.size(); i++) SetObjectListItem("droTemplate", int32_t(i) + 1, fTemplates[i].name);
    FillColors("popLineColor", kInkColors);
    FillColors("popBackColor", kPaperColors);
    SetObjectListFromArray("droFont", gSystem->GetFontNames());
    // The table's font may be missing from the system's list, and is then added at its end so that
    // it can still be chosen.
    VText font;
    if (!fDocument.GetFonts().GetFontName(fTable.GetFont(), font)) // not installed
        SetObjectListItem("droFont", GetObjectListSize("droFont") + 1, font);
    return true;
}

bool xVergoDialogNewArray::LoadValues() {
    ShowTable();
    ShowLine();
    ShowColumn();
    ShowPreview();
    return true;
}

void xVergoDialogNewArray::ObjectEvent(std::string_view inName, int32_t) {
    if (inName.empty()) return;
    ChangeTable(inName);
    ChangeLine(inName);
    ChangeColumn(inName);
    // One change can affect other controls, as fewer columns can move the current one, so
    // everything is shown anew.
    LoadValues();
}

void xVergoDialogNewArray::SetIntegerField(std::string_view inName, int32_t inNumber, bool inEnabled) {
    ShowCount(inName, inNumber);
    SetObjectEnabled(inName, inEnabled);
}

void xVergoDialogNewArray::ShowPreview() {
    constexpr int32_t readableLines = 24;
    // The limit keeps the picture quick to make even if the table has thousands of lines.
    std::u16string text = fTable.MakeText({}, readableLines);
    text.pop_back(); // no paragraph behind it
    ShowPicture("vPreview", MakeTextPicture(fDocument, text, 10));
}

void xVergoDialogNewArray::EditText(xVergoTableLook& ioLook) {
    WhileHidden([&] {
        // A single look has one value for each property, so all states start as true and nothing
        // shows as mixed.
        xVergoFontDialog dialog(fDocument, {ioLook.format.properties, xVergoPropertiesStates(true)});
        if (!dialog.DoModal()) return;
        for (const xVergoSetting& setting : dialog.GetChanges().GetSettings()) ioLook.Choose(setting);
    });
}

// ---- The table ----

void xVergoDialogNewArray::ShowTable() {
    VText font, size;
    fDocument.GetFonts().GetFontName(fTable.GetFont(), font);
    size.FromLongFormatted(fTable.GetFontSize(), 0);
    SetObjectText("droFont", font);
    SetObjectText("droSize", size);
    ShowCount("vNumColumn", fTable.GetColumnCount());
    ShowCount("vNumLine", fTable.GetLineCount());
    SetObjectLong("droTemplate", fTemplate + 1);
    SetObjectLong("ckSeparator", fTable.hasRules);
}

void xVergoDialogNewArray::ChangeTable(std::string_view inName) {
    // That somebody types. There may be more records, and a line above them.
    const int32_t mostLines = std::max(100'000, fTable.GetLineCount() + 1);
    if (inName == "vNumColumn") {
        fTable.SetColumnCount(GetObjectLong(inName));
        // Keeps the current column inside the table: going from 5 columns to 3 moves index 4 to 2.
        fColumn = std::min(fColumn, fTable.GetColumnCount() - 1);
    }
    if (inName == "vNumLine") fTable.SetLineCount(std::min(GetObjectLong(inName), mostLines));
    if (inName == "droTemplate") {
        // The list counts from 1, the templates from 0.
        fTemplate = GetObjectLong(inName) - 1;
        fTable.UseTemplate(fTemplates[size_t(fTemplate)]);
    }
    // The template's entry changes along with the table, so the choice is still there when this
    // template is picked again.
    if (inName == "ckSeparator") fTable.hasRules = fTemplates[size_t(fTemplate)].hasRules = GetObjectLong(inName) != 0;
    if (inName == "butAllText") EditAllText();
    if (inName != "droFont" && inName != "droSize") return;
    VText font, size;
    GetObjectText("droFont", font);
    GetObjectText("droSize", size);
    // Font and size are set together, whichever was edited. An empty font name or a size that
    // can't be read keeps the present value.
    fTable.SetFont(font.IsEmpty() ? fTable.GetFont() : fDocument.GetFonts().GetFontNumber(font),
                   ReadFontSize(size).value_or(fTable.GetFontSize()));
}

// What is not the same in all lines shows as mixed.
void xVergoDialogNewArray::EditAllText() {
    // Starts from the first line with every state true, then clears the state of each character
    // property in which some line differs. Sizes 10, 10 and 12 leave the size mixed. The table
    // must have at least one line.
    xVergoFormatChoice format{fTable.lines[0].format.properties, xVergoPropertiesStates(true)};
    for (int32_t id = 0; id < kCharacterProperties; id++)
        for (const xVergoTableLine& line : fTable.lines)
            if (!format.Has(id, line.format.properties.GetProperty(id))) format.states[id] = false;
    WhileHidden([&] {
        xVergoFontDialog dialog(fDocument, format);
        if (!dialog.DoModal()) return;
        const xVergoFormatChoice chosen = dialog.GetFormat();
        // Only what was changed in the dialog reaches the lines, so properties left mixed keep
        // their different values.
        for (const xVergoSetting& setting : dialog.GetChanges().GetSettings())
            for (xVergoTableLine& line : fTable.lines) line.Choose(setting);
        // The table's own font and size follow if they are now the same everywhere; a mixed one
        // leaves the old value.
        fTable.SetFont(chosen.Has(PROP_FONT) ? chosen.properties.GetProperty(PROP_FONT) : fTable.GetFont(),
                       chosen.Has(PROP_SIZE) ? chosen.properties.GetProperty(PROP_SIZE) : fTable.GetFontSize());
    });
}

// ---- The command ----

// In paragraphs of its own, and never in cells. Writing goes on in its first cell, behind the tab there.
static int32_t InsertTable(xVergoEngine& ioText, const xVergoTable& inTable) {
    int32_t error = kDone;
    const std::optional<xVergoRow> row = xVergoRow::FindAt(ioText, ioText.GetSelectionStart());
    // From inside a row, the insertion point moves behind it; at the very start of a row it stays,
    // and the table goes in front.
    if (row && ioText.GetSelectionStart() > row->GetStart()) {
        // Steps over the paragraph end unless nothing follows: a row ending at 40 gives 41, but 40
        // if it is the last paragraph. Then a return has to make a new paragraph first.
        const int32_t end = row->GetEnd() + !row->IsLastParagraph();
        ioText.Select(end, end);
        if (row->IsLastParagraph()) error = ioText.Insert(u"\r");
        if (row->IsLastParagraph() && !error) error = ioText.FormatParagraph(ioText.GetSelectionStart(), {});
    }
    // In the middle of a paragraph, a return splits it so that the table starts on its own.
    if (!error && ioText.GetSelectionStart() > ioText.GetParagraphStart()) error = ioText.Insert(u"\r");
    // Read only now, since the steps above may have moved the selection.
    const xVergoFormat here = ioText.GetSelectedRange().typing;
    // Taken before the insertion moves the selection; the 1 skips the tab that opens the first
    // cell.
    const int32_t firstCell = ioText.GetSelectionStart() + 1;
    if (!error) error = ioText.Insert(inTable.MakeText(here));
    if (!error) ioText.Select(firstCell, firstCell);
    return error;
}

int32_t ShowNewArrayDialog(xVergoDocument& ioDocument) {
    std::vector<xVergoTableTemplate> templates = ReadTableTemplates();
    if (templates.empty()) return kNotRun;
    xVergoDialogNewArray dialog(ioDocument, templates);
    if (!dialog.RunCommand()) return kDone;
    const xVergoEngine& selected = ioDocument.GetEngine();
    const std::optional<xVergoRow> row = xVergoRow::FindAt(selected, selected.GetSelectionStart());
    // Has to exist before the deletion, so that one undo brings back both the selected text and
    // the state before the table.
    const StUndoGroup group(ioDocument.GetUndo(), kInsertGroup);
    // A selection within a single row is not deleted, because the table won't take its place. One
    // that leaves the row, or starts outside any, is replaced.
    if (selected.HasRangeSelected() && !(row && row->Contains(selected.GetSelectionEnd()))) DeleteByHand(ioDocument);
    return Edit(ioDocument, [&](xVergoEngine& text) {
        return text.WithUndo(kInsertAction, 0, [&] { return InsertTable(text, dialog.GetTable()); });
    });
}
