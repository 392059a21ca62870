/*
 * Works out the look of a table and turns it into formatted text. The formats of lines and columns
 * are built in layers from the template, with the choices of the user on top, and are built again
 * when the template or a count changes. FitColumns turns the width of the text area into column
 * widths, and MakeText takes its tab stops from these. It must therefore run after a change to the
 * widths and before the text is made.
 */
#include "dialogs/xVergoTable.h"

#include "document/xVergoGeometry.h"
#include "document/xVergoScopes.h"
#include "graphics/VPicture.h"
#include "host/VEngine.h"
#include "text/xVergoObjects.h"
#include "text/xVergoRow.h"
#include "text/xVergoTextBuilder.h"

#include <algorithm>
#include <list>

using namespace oldpack;

xVergoTable::xVergoTable(xVergoDocument& ioDocument, const xVergoTableTemplate& inTemplate)
    : fDocument(ioDocument), fFont(ioDocument.GetEngine().GetCurrentProperty(PROP_FONT)),
      fSize(ioDocument.GetEngine().GetCurrentProperty(PROP_SIZE)) {
    // The template comes first, because SetColumnCount reads the alignment and the settings of new
    // columns through fTemplate.
    UseTemplate(inTemplate);
    SetColumnCount(fColumnCount);
}

// ---- Formatting ----

static void Apply(const std::vector<xVergoSetting>& inSettings, xVergoFormatChoice& ioFormat) {
    for (const auto& [id, value] : inSettings) ioFormat.Set(id, value);
}

void xVergoTable::UseTemplate(const xVergoTableTemplate& inTemplate) {
    // Only the address is kept, so the template must live as long as the table uses it.
    fTemplate = &inTemplate;
    hasRules = inTemplate.hasRules;
    for (xVergoTableLine& line : lines) line.chosen = {};
    for (xVergoTableColumn& column : columns) column.chosen = {}, column.alignment = inTemplate.alignment;
    FormatLines();
    FormatColumns();
}

// Later layers win: font and size of the table, then what the template has for every line, even
// lines and the first or last line, and at the end what was chosen.
void xVergoTable::FormatLines() {
    using T = xVergoTableTemplate;
    const auto& settings = fTemplate->settings;
    for (int32_t kind = kFirstLine; kind < kLineKinds; kind++) {
        xVergoFormatChoice& format = lines[size_t(kind)].format = {};
        format.Set(PROP_FONT, fFont);
        format.Set(PROP_SIZE, fSize);
        Apply(settings[T::kEveryLine], format);
        // The last line has a kind of its own and has to be told when it is even: with 6 lines it
        // gets these settings too, with 5 it doesn't.
        if (kind == kEvenLines || (kind == kLastLine && fLineCount % 2 == 0)) Apply(settings[T::kEvenLines], format);
    }
    Apply(settings[T::kFirstLine], lines[kFirstLine].format);
    Apply(settings[T::kLastLine], lines[kLastLine].format);
    for (xVergoTableLine& line : lines) Apply(line.chosen.GetSettings(), line.format);
}

void xVergoTable::FormatColumns() {
    using T = xVergoTableTemplate;
    const auto& settings = fTemplate->settings;
    for (size_t i = 0; i < columns.size(); i++) {
        xVergoTableColumn& column = columns[i];
        column.format = {};
        Apply(settings[T::kEveryColumn], column.format);
        // Even as the user counts, from 1: the second column has index 1.
        if (i % 2) Apply(settings[T::kEvenColumns], column.format);
        if (i == 0) Apply(settings[T::kFirstColumn], column.format);
        // Measured by fColumnCount and not by the size of the vector, which also holds columns
        // that are no longer shown.
        if (i + 1 == size_t(fColumnCount)) Apply(settings[T::kLastColumn], column.format);
        Apply(column.chosen.GetSettings(), column.format);
    }
}

// Recorded as choices too, so that they still win over a font or size of the template when
// FormatLines builds the formats again.
void xVergoTable::SetFont(int32_t inFont, int32_t inSize) {
    fFont = inFont, fSize = inSize;
    for (xVergoTableLine& line : lines) {
        line.Choose({PROP_FONT, fFont});
        line.Choose({PROP_SIZE, fSize});
    }
}

// ---- Size ----

void xVergoTable::SetColumnCount(int32_t inCount) {
    fColumnCount = std::clamp(inCount, 1, kMaxColumns);
    while (columns.size() < size_t(fColumnCount)) columns.emplace_back().alignment = fTemplate->alignment;
    // All columns are formatted again, since another one may now be the last.
    FormatColumns();
    FitColumns(true);
}

// Whether the last line is an even one decides how it looks.
void xVergoTable::SetLineCount(int32_t inCount) {
    fLineCount = std::max(inCount, 1);
    FormatLines();
    // FormatLines has started the formats afresh and dropped the right indent in them, so the fit
    // has to come after it.
    FitColumns(true);
}

// When the free columns would get less than the least width, fixed ones are set free from the last
// to the first until it fits. With 100 to share and columns fixed at 60 and 50 before a free one,
// -10 is left; the second is set free, and 40 is shared as 20 and 20.
bool xVergoTable::FitColumns(bool inMayLoseWidth) {
    constexpr int32_t leastWidth = 5;
    const int32_t all = GetAreaTextWidth(fDocument, fDocument.GetCurrentAreaNumber());
    for (int32_t last = fColumnCount;; last--) {
        int32_t left = all, sharing = 0;
        for (int32_t i = 0; i < fColumnCount; i++)
            columns[size_t(i)].isFixed ? void(left -= columns[size_t(i)].width) : void(sharing++);
        const int32_t share = sharing ? left / sharing : 0;
        const bool fits = sharing ? share >= leastWidth : left >= 0;
        // At 0 every column has been set free, and the loop must end even if it still doesn't fit;
        // each column then gets the least width and the result is false.
        if (!fits && inMayLoseWidth && last > 0) {
            columns[size_t(last) - 1].isFixed = false;
            continue;
        }
        for (int32_t i = 0; i < fColumnCount; i++)
            if (!columns[size_t(i)].isFixed) columns[size_t(i)].width = std::max(share, leastWidth);
        // If all columns are fixed, what they leave becomes the right indent: 100 less 30 and 50
        // gives 20. Otherwise the free columns take up the width.
        for (xVergoTableLine& line : lines) line.format.properties.SetProperty(PROP_RIGHT_INDENT, sharing ? 0 : left);
        return fits;
    }
}

// ---- Text ----

xVergoTable::LineKind xVergoTable::GetLineKind(int32_t inLine) const {
    // Tested first, so the only line of a table counts as the last and not as the first.
    if (inLine == fLineCount) return kLastLine;
    return inLine == 1 ? kFirstLine : inLine % 2 ? kOddLines : kEvenLines;
}

// A tab at its end leads up to the rule there, or lets its colour fill it.
bool xVergoTable::EndsCells() const {
    // Hidden columns keep their formats and must have no say here.
    const std::span<const xVergoTableColumn> shown(columns.data(), size_t(fColumnCount));
    return hasRules ||
           std::ranges::any_of(shown, [](const auto& column) { return column.format.Has(PROP_BACK_COLOR); });
}

xVergoTabs xVergoTable::MakeStops(const xVergoProperties& inLine) const {
    std::vector<xVergoColumn> edges;
    int32_t left = 0;
    for (int32_t i = 0; i < fColumnCount; i++) {
        const xVergoTableColumn& column = columns[size_t(i)];
        const int32_t right = std::min(left + column.width, INT16_MAX);
        // The left edge is handed over and moved to the right one in a single step: widths of 60
        // and 20 give 0 to 60 and 60 to 80.
        edges.push_back({std::exchange(left, right), right, column.alignment, hasRules});
    }
    return xVergoRow::MakeStops(edges, xVergoRow::GetPadding(inLine), EndsCells());
}

static std::u16string GetNumber(const xVergoTableNumbers& inNumbers, int32_t inIndex) {
    return FormatNumber(inNumbers.start + inIndex, inNumbers.style);
}

static int16_t GetHostTable(const xVergoHostReference& inReference) {
    int16_t table, field;
    inReference.object.GetFieldNumbers(table, field);
    return table;
}

// The value of a field for one record; returns in it would end the line.
static std::u16string GetFieldText(const xVergoHostReference& inReference, int32_t inRecord) {
    // Gives an empty cell without a table, past the last record, when the record can't be reached,
    // and for pictures. It moves the current record of the host; MakeText sees to its return.
    const int16_t table = GetHostTable(inReference);
    if (!table || inRecord > gEngine->GetRecordCount(table)) return {};
    if (!gEngine->GoToRecord(table, inRecord, false)) return {};
    const std::unique_ptr<VValue> value = inReference.GetValue();
    if (!value || value->GetValueKind() == kImageValue) return {};
    VText text;
    value->GetString(text);
    std::u16string characters = text.CreateCFString();
    // Tabs are replaced as well, as they would move the text on to another stop.
    std::ranges::replace_if(
        characters, [](char16_t c) { return c < u' '; }, u' ');
    return characters;
}

// The line decides before the column: a numbered line counts across its columns, an empty one
// shows nothing, and only then does the content of the column matter.
std::u16string xVergoTable::GetCell(int32_t inLine, int32_t inColumn) const {
    const xVergoTableLine& line = lines[GetLineKind(inLine)];
    const xVergoTableColumn& column = columns[size_t(inColumn)];
    if (line.isNumbered) return GetNumber(line.numbers, inColumn);
    if (line.isEmpty) return {};
    const int32_t record = inLine - lines[kFirstLine].IsHeading();
    if (column.content == xVergoTableColumn::kNumbers) return GetNumber(column.numbers, record - 1);
    if (column.content == xVergoTableColumn::kField && column.reference) return GetFieldText(*column.reference, record);
    return {};
}

// The first and the last line keep to themselves when they have formatting of their own.
static bool TakesColumnFormat(const xVergoTableLine& inLine, bool inIsEdge) {
    if (!inIsEdge) return true;
    // Font and size don't count, because FormatLines gives them to every line.
    for (int32_t id = 0; id < kCharacterProperties; id++)
        if (inLine.format.Has(id) && id != PROP_FONT && id != PROP_SIZE) return false;
    return true;
}

std::u16string xVergoTable::MakeText(const xVergoFormat& inBefore, int32_t inMostLines) const {
    // All of these are made before the first cell is read, while the host is still at its own
    // records.
    std::list<StCurrentRecord> kept; // to which the host returns
    for (const xVergoTableColumn& column : std::span(columns.data(), size_t(fColumnCount)))
        if (const int16_t table = column.reference ? GetHostTable(*column.reference) : 0) kept.emplace_back(table);
    xVergoTextBuilder text(inBefore);
    std::u16string tab;
    AppendTab(tab);
    for (int32_t number = 1; number <= fLineCount; number++) {
        if (number == inMostLines) number = fLineCount;
        const LineKind kind = GetLineKind(number);
        const xVergoTableLine& line = lines[kind];
        // Made for each line, since the padding comes from the line's own properties.
        text.format.tabs = MakeStops(line.format.properties);
        const bool takesColumns = TakesColumnFormat(line, kind == kFirstLine || kind == kLastLine);
        for (int32_t i = 0; i < fColumnCount; i++) {
            const xVergoTableColumn& column = columns[size_t(i)];
            // Each cell starts again from the line, or the look of one column would run on into
            // the next.
            text.format.properties = line.format.properties;
            for (int32_t id = 0; takesColumns && id < kCharacterProperties; id++)
                if (column.format.Has(id))
                    text.format.properties.SetProperty(id, column.format.properties.GetProperty(id));
            // Every cell begins with a tab to its own stop, the first one too.
            text.AppendObject(tab);
            text.Append(GetCell(number, i));
            if (EndsCells()) text.AppendObject(tab);
        }
        text.EndParagraph();
    }
    text.format = inBefore; // what follows is no part of the table
    text.AppendObject({});  // nor are its characters
    return text.Finish(false);
}
