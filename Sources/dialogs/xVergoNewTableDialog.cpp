// Designs a table and inserts it: how many columns and lines, what they look like, and what their cells hold.
#include "dialogs/xVergoBorderDialog.h"
#include "dialogs/xVergoFontDialog.h"
#include "dialogs/xVergoInsertCommands.h"
#include "dialogs/xVergoTable.h"
#include "document/xVergoDescriptions.h"
#include "graphics/VPicture.h"
#include "host/VEngine.h"
#include "host/VEngineObjectDialog.h"
#include "system/VSystem.h"
#include "text/xVergoResources.h"

#include <algorithm>

using namespace oldpack;

// Each event changes fTable through one of the Change methods or a further dialog, and LoadValues
// then shows all of it again. fTable is thus the only place where the design lives; the document
// is left alone until ChooseTable inserts the text made from it.
class xVergoNewTableDialog : public xVergoDocumentDialog {
public:
    // The table starts from the first template, so the list must have at least one; ChooseTable
    // makes sure of that.
    xVergoNewTableDialog(xVergoDocument& ioDocument, const std::vector<xVergoTableTemplate>& inTemplates)
        : xVergoDocumentDialog(ioDocument, "vgNewArray"), fTemplates(inTemplates), fTable(ioDocument, inTemplates[0]) {}

    const xVergoTable& GetTable() const { return fTable; }

private:
    using Content = xVergoTableColumn::Content;

    bool FillLists() override;
    bool LoadValues() override;
    void ObjectEvent(std::string_view inName, int32_t inPage) override;

    void ShowTable();
    void ShowLine();
    void ShowColumn();
    void ShowPreview();
    void ShowNumber(std::string_view inName, int32_t inNumber, bool inEnabled);

    void ChangeTable(std::string_view inName);
    void ChangeLine(std::string_view inName);
    void ChangeColumn(std::string_view inName);
    void OpenDialog(std::string_view inName);
    void FitColumns();

    void EditText(xVergoFormatChoice& ioFormat);
    void EditAllText();
    void EditBorders();
    void ChooseColor(std::string_view inMenu, int32_t inProperty, std::span<const int32_t> inColors);
    void ShowColor(std::string_view inMenu, int32_t inProperty, std::span<const int32_t> inColors);

    int32_t GetRecordCount() const;
    void ChooseField();
    void SelectRecords(bool inSort);
    bool OfferRecords(); // has a line for each, if the user wants

    // Both index with what the lists last chose, so fLine and fColumn must stay within fTable;
    // ChangeTable lowers fColumn when columns go.
    xVergoTableLine& Line() { return fTable.lines[size_t(fLine)]; }
    xVergoTableColumn& Column() { return fTable.columns[size_t(fColumn)]; }

    // Not a copy: the caller's list must outlive the dialog.
    const std::vector<xVergoTableTemplate>& fTemplates;
    xVergoTable fTable;
    int32_t fTemplate = 0, fLine = 0, fColumn = 0; // those that show
};

bool xVergoNewTableDialog::FillLists() {
    for (size_t i = 0; i < fTemplates.size(); i++) SetObjectListItem("droTemplate", int32_t(i) + 1, fTemplates[i].name);
    SetObjectListFromArray("droFont", gSystem->GetFontNames());
    VText font;
    // The name is added behind the others, so the list still has the font that the table uses.
    if (!fDocument.GetFonts().GetFontName(fTable.GetFont(), font)) // not installed
        SetObjectListItem("droFont", GetObjectListSize("droFont") + 1, font);
    return true;
}

// ---- Showing ----

bool xVergoNewTableDialog::LoadValues() {
    // All parts are shown again, since one change can reach several: another number of columns
    // alters the column list and the preview as well.
    ShowTable();
    ShowLine();
    ShowColumn();
    ShowPreview();
    return true;
}

void xVergoNewTableDialog::ShowNumber(std::string_view inName, int32_t inNumber, bool inEnabled) {
    SetObjectLong(inName, inNumber);
    SetObjectEnabled(inName, inEnabled);
}

void xVergoNewTableDialog::ShowTable() {
    VText font, size;
    fDocument.GetFonts().GetFontName(fTable.GetFont(), font);
    size.FromLongFormatted(fTable.GetFontSize(), 0);
    SetObjectText("droFont", font);
    SetObjectText("droSize", size);
    SetObjectLong("vNumColumn", fTable.GetColumnCount());
    SetObjectLong("vNumLine", fTable.GetLineCount());
    SetObjectLong("droTemplate", fTemplate + 1);
    SetObjectLong("ckSeparator", fTable.hasRules);
}

void xVergoNewTableDialog::ShowLine() {
    const xVergoTableLine& line = Line();
    // Numbers and the empty state can be chosen only for the first and the last line; the controls
    // are disabled for those between.
    const bool isEdge = fLine == xVergoTable::kFirstLine || fLine == xVergoTable::kLastLine;
    SetObjectLong("droLine", fLine + 1);
    ShowLineSpacing("vInterline", line.format.properties.GetProperty(PROP_LINE_SPACING));
    ShowColor("popLineColor", PROP_BORDER_COLOR, kInkColors);
    ShowColor("popBackColor", PROP_PARA_BACK_COLOR, kPaperColors);
    SetObjectLong("rbLineValue1", !line.isNumbered);
    SetObjectLong("rbLineValue2", line.isNumbered);
    SetObjectLong("ckLeaveEmpty", line.isEmpty);
    SetObjectLong("droLinePredefined", line.numbers.style + 1);
    ShowNumber("vLineStartValue", line.numbers.start, line.isNumbered);
    for (const char* name : {"rbLineValue2", "droLinePredefined"}) SetObjectEnabled(name, isEdge);
    SetObjectEnabled("ckLeaveEmpty", isEdge && !line.isNumbered);
}

void xVergoNewTableDialog::ShowColumn() {
    const xVergoTableColumn& column = Column();
    // Emptied first, since there may be fewer columns than before: from 5 to 3, items 4 and 5
    // would stay behind.
    ClearObjectList("droColumn");
    for (int32_t number = 1; number <= fTable.GetColumnCount(); number++) {
        VStr<15> text;
        text.FromLongFormatted(number, 0);
        SetObjectListItem("droColumn", number, text);
    }
    SetObjectLong("droColumn", fColumn + 1);
    for (const auto& [name, content] :
         {std::pair("rbValue1", xVergoTableColumn::kNothing), std::pair("rbValue2", xVergoTableColumn::kNumbers),
          std::pair("rbValue3", xVergoTableColumn::kField)})
        SetObjectLong(name, column.content == content);
    ShowNumber("vStartValue", column.numbers.start, column.content == xVergoTableColumn::kNumbers);
    SetObjectLong("droPredefined", column.numbers.style + 1);
    SetObjectLong("droAlignment", column.alignment);
    SetObjectLong("ckFixedWidth", column.isFixed);
    ShowLength("vWidth", column.width);
    SetObjectEnabled("vWidth", column.isFixed);

    // A field has to be picked with butQoField before rbValue3 can be used; ChooseField then sets
    // the content itself.
    const bool hasField = column.reference != nullptr;
    SetObjectText("vField", hasField ? VText(column.reference->object.GetName()) : VText());
    SetObjectLong("nbrecs", GetRecordCount());
    SetObjectEnabled("rbValue3", hasField);
    for (const char* name : {"butFind", "butSort"})
        SetObjectEnabled(name, hasField && column.content == xVergoTableColumn::kField);
}

void xVergoNewTableDialog::ShowPreview() {
    // The text ends in a return, which is dropped below. It must not be empty, as pop_back needs a
    // character.
    std::u16string text = fTable.MakeText({});
    text.pop_back(); // no paragraph behind it
    ShowPicture("vPreview", MakeTextPicture(fDocument, text, 10));
}

// ---- Colours ----

// The last item stands for all others.
void xVergoNewTableDialog::ShowColor(std::string_view inMenu, int32_t inProperty, std::span<const int32_t> inColors) {
    const int32_t color = Line().format.properties.GetProperty(inProperty);
    // An unlisted colour gives the item behind the list, as find then returns the end. With 8
    // colours, the third is item 3 and an unknown one item 9, which takes on that colour.
    const auto item = int32_t(std::ranges::find(inColors, color) - inColors.begin()) + 1;
    if (item > int32_t(inColors.size())) SetObjectListItemColor(inMenu, item, uint32_t(color));
    SetObjectLong(inMenu, item);
}

void xVergoNewTableDialog::ChooseColor(std::string_view inMenu, int32_t inProperty, std::span<const int32_t> inColors) {
    // The way back from ShowColor: item 3 is inColors[2]. Item 0 would wrap to a huge number and
    // so count as the last item.
    const auto item = size_t(GetObjectLong(inMenu)) - 1;
    // The picker gets the present colour to start from. If it answers false, the method returns
    // before Set and the line keeps its colour.
    auto color = uint32_t(Line().format.properties.GetProperty(inProperty));
    if (item < inColors.size())
        color = uint32_t(inColors[item]);
    else if (!gSystem->PickColor(color))
        return;
    Line().format.Set(inProperty, int32_t(color));
}

// ---- Changing ----

void xVergoNewTableDialog::ObjectEvent(std::string_view inName, int32_t) {
    if (inName.empty()) return;
    // Each name is known to one of these four at most, so one event makes one change. LoadValues
    // comes last, to show the result.
    ChangeTable(inName);
    ChangeLine(inName);
    ChangeColumn(inName);
    OpenDialog(inName);
    LoadValues();
}

void xVergoNewTableDialog::ChangeTable(std::string_view inName) {
    if (inName == "vNumColumn") {
        fTable.SetColumnCount(GetObjectLong(inName));
        // Keeps the shown column inside the table: with the fifth shown, fColumn is 4, and 3
        // columns make it 2.
        fColumn = std::min(fColumn, fTable.GetColumnCount() - 1);
    }
    if (inName == "vNumLine") fTable.SetLineCount(GetObjectLong(inName));
    if (inName == "droTemplate") {
        fTemplate = GetObjectLong(inName) - 1;
        fTable.UseTemplate(fTemplates[size_t(fTemplate)]);
    }
    if (inName == "ckSeparator") fTable.hasRules = GetObjectLong(inName) != 0;
    if (inName != "droFont" && inName != "droSize") return;
    VText font, size;
    GetObjectText("droFont", font);
    GetObjectText("droSize", size);
    // An empty name keeps the present font. The size is held between 1 and 255, so 0 becomes 1 and
    // 300 becomes 255.
    fTable.SetFont(font.IsEmpty() ? fTable.GetFont() : fDocument.GetFonts().GetFontNumber(font),
                   std::clamp(size.GetLong(), 1, 255));
}

void xVergoNewTableDialog::ChangeLine(std::string_view inName) {
    xVergoTableLine& line = Line();
    if (inName == "droLine") fLine = GetObjectLong(inName) - 1;
    if (inName == "vInterline") line.format.Set(PROP_LINE_SPACING, GetLineSpacing(inName));
    if (inName == "popLineColor") ChooseColor(inName, PROP_BORDER_COLOR, kInkColors);
    if (inName == "popBackColor") ChooseColor(inName, PROP_PARA_BACK_COLOR, kPaperColors);
    if (inName == "rbLineValue1") line.isNumbered = false;
    // Choosing a style switches numbering on, too, so the style list can be used without the
    // button.
    if (inName == "rbLineValue2" || inName == "droLinePredefined") line.isNumbered = true;
    if (inName == "droLinePredefined") line.numbers.style = GetObjectLong(inName) - 1;
    if (inName == "vLineStartValue") line.numbers.start = GetObjectLong(inName);
    if (inName == "ckLeaveEmpty") line.isEmpty = GetObjectLong(inName) != 0;
}

void xVergoNewTableDialog::ChangeColumn(std::string_view inName) {
    xVergoTableColumn& column = Column();
    if (inName == "droColumn") fColumn = GetObjectLong(inName) - 1;
    if (inName == "rbValue1") column.content = xVergoTableColumn::kNothing;
    if (inName == "rbValue2" || inName == "droPredefined") column.content = xVergoTableColumn::kNumbers;
    if (inName == "rbValue3") column.content = xVergoTableColumn::kField;
    if (inName == "droPredefined") column.numbers.style = GetObjectLong(inName) - 1;
    if (inName == "vStartValue") column.numbers.start = GetObjectLong(inName);
    if (inName == "droAlignment") column.alignment = xVergoTab::Kind(GetObjectLong(inName));
    if (inName == "ckFixedWidth") column.isFixed = GetObjectLong(inName) != 0;
    if (inName == "vWidth") column.width = GetLength(inName);
    constexpr int32_t tooWideAlert = 12;
    // Tested for the whole table after the new width is stored; false means that the columns don't
    // fit.
    if ((inName == "ckFixedWidth" || inName == "vWidth") && !fTable.FitColumns(false)) ShowPlugInAlert(tooWideAlert);
}

// ---- Further dialogs ----

void xVergoNewTableDialog::OpenDialog(std::string_view inName) {
    if (inName == "butLineText") EditText(Line().format);
    if (inName == "butColumnText") EditText(Column().format);
    if (inName == "butAllText") EditAllText();
    if (inName == "butBorder") EditBorders();
    if (inName == "butQoField") ChooseField();
    if (inName == "butFind" || inName == "butSort") SelectRecords(inName == "butSort");
}

void xVergoNewTableDialog::EditText(xVergoFormatChoice& ioFormat) {
    // The dialog gets one format with every property known, and only what was changed in it is
    // copied back. The rest of ioFormat, which belongs to a line or a column, stays as it was.
    WhileHidden([&] {
        xVergoFontDialog dialog(fDocument, {ioFormat.properties, xVergoPropertiesStates(true)});
        if (!dialog.DoModal()) return;
        for (const auto& [id, value] : dialog.GetChanges().GetSettings()) ioFormat.Set(id, value);
    });
}

// What is not the same in all lines shows as mixed.
void xVergoNewTableDialog::EditAllText() {
    xVergoFormatChoice format{fTable.lines[0].format.properties, xVergoPropertiesStates(true)};
    // One line that differs is enough to unmark a property: with sizes 12, 12 and 14 the size
    // shows no value, and it stays so unless the user sets one.
    for (int32_t id = 0; id < kCharacterProperties; id++)
        for (const xVergoTableLine& line : fTable.lines)
            if (!format.Has(id, line.format.properties.GetProperty(id))) format.states[id] = false;
    WhileHidden([&] {
        xVergoFontDialog dialog(fDocument, format);
        if (!dialog.DoModal()) return;
        const xVergoFormatChoice chosen = dialog.GetFormat();
        // Only changed settings reach the lines, so properties that differ and weren't touched go
        // on differing.
        for (const auto& [id, value] : dialog.GetChanges().GetSettings())
            for (xVergoTableLine& line : fTable.lines) line.format.Set(id, value);
        // The table's own font and size follow the dialog where it has one value for all lines,
        // and else stay.
        fTable.SetFont(chosen.Has(PROP_FONT) ? chosen.properties.GetProperty(PROP_FONT) : fTable.GetFont(),
                       chosen.Has(PROP_SIZE) ? chosen.properties.GetProperty(PROP_SIZE) : fTable.GetFontSize());
    });
}

void xVergoNewTableDialog::EditBorders() {
    WhileHidden([&] {
        xVergoBorderDialog dialog(fDocument, {Line().format.properties, xVergoPropertiesStates(true)});
        if (!dialog.DoModal()) return;
        for (const auto& [id, value] : dialog.GetChanges().GetSettings()) Line().format.Set(id, value);
    });
}

// ---- Fields of the host ----

static int16_t GetHostTable(const xVergoTableColumn& inColumn) {
    // Table 0 is the answer without a reference, and the callers below read it as no records.
    int16_t table = 0, field = 0;
    if (inColumn.reference) inColumn.reference->object.GetFieldNumbers(table, field);
    return table;
}

int32_t xVergoNewTableDialog::GetRecordCount() const {
    const int16_t table = GetHostTable(fTable.columns[size_t(fColumn)]);
    return table ? gEngine->GetRecordCount(table) : 0;
}

bool xVergoNewTableDialog::OfferRecords() {
    // The lines that hold no data are kept: 12 lines with 10 for data and 25 records make 12 - 10
    // + 25 = 27.
    const int32_t count = GetRecordCount(), lines = fTable.GetLineCount() - fTable.GetDataLineCount() + count;
    if (!count || count == fTable.GetDataLineCount()) return false;
    bool isWanted = false;
    WhileHidden([&] { isWanted = VDialQo(fDocument.GetOwner().GetFrame(), "vgResizeArray").DoModal(); });
    if (isWanted) fTable.SetLineCount(lines);
    return isWanted;
}

void xVergoNewTableDialog::ChooseField() {
    // A copy is edited, so the column keeps its reference if the host's dialog is cancelled.
    auto reference = Column().reference ? std::make_unique<xVergoHostReference>(Column().reference->Save())
                                        : std::make_unique<xVergoHostReference>();
    bool isChosen = false;
    WhileHidden([&] { isChosen = EditEngineObject(fDocument.GetOwner().GetFrame(), reference->object); });
    if (!isChosen) return;
    const auto hasField = [](const xVergoTableColumn& column) { return column.content == xVergoTableColumn::kField; };
    // Must be found out before this column becomes a field. If it already was one, the answer is
    // false and no offer follows.
    const bool isFirst = std::ranges::none_of(fTable.columns, hasField);
    Column().reference = std::move(reference);
    Column().content = xVergoTableColumn::kField;
    if (isFirst) OfferRecords();
}

void xVergoNewTableDialog::SelectRecords(bool inSort) {
    const int16_t table = GetHostTable(Column());
    if (!table) return;
    const int32_t before = GetRecordCount();
    WhileHidden([&] { inSort ? gEngine->SortDialog(table) : gEngine->QueryDialog(table); });
    // The question is asked only if another number of records is now selected.
    if (GetRecordCount() != before) OfferRecords();
}

// ---- The command ----

int32_t ChooseTable(xVergoDocument& ioDocument) {
    const std::vector<xVergoTableTemplate> templates = ReadTableTemplates();
    // The dialog's constructor takes templates[0], so it can't be made from an empty list.
    if (templates.empty()) return kNotRun;
    xVergoNewTableDialog dialog(ioDocument, templates);
    if (!dialog.RunCommand()) return kDone;
    return Edit(ioDocument, [&](xVergoEngine& text) {
        // Deleting, the return and the table form one action for undo.
        return text.WithUndo(kInsertAction, 0, [&] {
            // Each change to the text runs only if error is still 0, so a failure ends the work
            // and its code is returned.
            int32_t error = text.HasRangeSelected() ? text.DeleteSelection() : kDone;
            // The table needs a paragraph of its own, so a return is put in unless the caret is at
            // the start of one.
            if (!error && text.GetSelectionStart() > text.GetParagraphStart()) error = text.InsertReturn();
            // Read after the deletion and the return, as both can change the format at the caret.
            xVergoFormat here = text.GetSelectedRange().before;
            here.CopyParagraph(text.GetSelectedRange().typing);
            // Noted before the insertion moves the selection. At 40 the first line's tab is at 40
            // and its cell starts at 41.
            const int32_t firstCell = text.GetSelectionStart() + 1; // behind its tab
            if (!error) error = text.InsertText(dialog.GetTable().MakeText(here));
            if (!error) text.Select(firstCell, firstCell);
            return error;
        });
    });
}
