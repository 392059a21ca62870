/*
 * Menus that set the value of a command: a list of fonts, a grid of colours with named choices
 * below, and a grid of patterns. The two grids share the geometry and selection of VCustomMenu.
 * ComputeSize has to come before the rows are asked for, since it sets their height. The current
 * item isn't stored but looked up from the command's value, and choosing one writes the value
 * first and then sends the message. Items count from 1, with 0 for none.
 */
#include "controls/VValueMenus.h"

#include "Platform/Bytes.h"
#include "Platform/text/FontFaces.h"
#include "core/VScalars.h"
#include "graphics/VPainter.h"
#include "system/VResourceFile.h"
#include "system/VSystem.h"

#include <algorithm>

namespace oldpack {

constexpr int16_t kPalette = 9000, kPatternList = 9000;
constexpr int32_t kRowMargin = 10;
// As an unsigned number kNoColor lies above kWhite, so one comparison tells real colours from the
// rest.
constexpr uint32_t kWhite = 0xFFFFFF, kNoColor = 0xFF000000;

// ---- Fonts ----

VFontMenu::VFontMenu(VFrame& inOwner, int32_t inCommand) : VMenu(inOwner, inCommand) {
    const VArrayString& names = gSystem->GetFontNames();
    for (int32_t i = 1; i <= names.GetCount(); i++) fNames.emplace_back(*names.GetStringRef(i));
}

// Names are measured in the menu's font: opening hundreds of fonts takes its time.
VPoint VFontMenu::ComputeSize(VPainter& ioPainter) {
    constexpr double kWiderFonts = 1.25;
    constexpr int32_t kSpace = 10;
    ioPainter.SetFont(kMenuFont);
    double width = 0;
    for (const VString& name : fNames) width = std::max(width, ioPainter.GetStringWidth(name));
    // The names are drawn in their own fonts and larger than measured here, hence the quarter on
    // top: a widest name of 120 gets 150, plus the mark and the margin.
    fWidth = kMarkWidth + int32_t(width * kWiderFonts) + kRowMargin;
    fRowHeight = ioPainter.GetFontLineHeight() + kSpace;
    return {fWidth, fRowHeight * CountItems()};
}

VRect VFontMenu::GetItemRect(int32_t inItem) const { return {0, (inItem - 1) * fRowHeight, fWidth, fRowHeight}; }

int32_t VFontMenu::FindItemAt(const VPoint& inPoint) const {
    // Points beside the rows are sorted out first. With rows of 24, a y of 50 is then item 50 / 24
    // + 1 = 3.
    if (!VRect(0, 0, fWidth, fRowHeight * CountItems()).Contains(inPoint)) return 0;
    return inPoint.y / fRowHeight + 1;
}

void VFontMenu::GetItemText(int32_t inItem, VString& outText) const { outText.FromString(fNames[size_t(inItem - 1)]); }

int32_t VFontMenu::GetCurrentItem() const {
    const VCommand* command = GetOwnCommand();
    // A command without a value marks no font, which differs from having an empty name.
    if (!command || command->IsValueNull()) return 0;
    VStr<80> current;
    command->GetValueString(current);
    const auto found =
        std::ranges::find_if(fNames, [&](const VString& name) { return name.CompareText(current) == 0; });
    return found == fNames.end() ? 0 : int32_t(found - fNames.begin()) + 1;
}

void VFontMenu::DrawItems(VPainter& ioPainter, int32_t inSelected) {
    // Looked up once before the loop, as it searches through the names.
    const int32_t current = GetCurrentItem();
    for (int32_t item = 1; item <= CountItems(); item++) {
        const VRect row = GetItemRect(item);
        // Rows out of sight are skipped, so their fonts needn't be opened.
        if (!ioPainter.IsRectObjectVisible(row)) continue;
        BeginRow(ioPainter, row, item == inSelected, IsEnabled());
        if (item == current) DrawSymbol(ioPainter, u'0', {0, row.top, kMarkWidth, row.height});
        DrawFontItem(ioPainter, fNames[size_t(item - 1)], row);
    }
}

// In the font itself, if that has letters.
void VFontMenu::DrawFontItem(VPainter& ioPainter, const VString& inName, const VRect& inRow) const {
    constexpr int32_t larger = 2;
    // Taken from the font set before the change, so names in different fonts stand on one line. In
    // a row of 24 with ascent 12 and descent 4 it lies (24 + 12 - 4) / 2 = 16 below the top.
    const int32_t baseline = inRow.top + (inRow.height + ioPainter.GetFontAscent() - ioPainter.GetFontDescent()) / 2;
    ioPainter.SetFontName(inName);
    ioPainter.SetFontSize(ioPainter.GetFontSize() + larger);
    // A font of symbols would make its own name unreadable, so the menu's font steps in.
    if (!ioPainter.GetFont().Face().hasLetters) ioPainter.SetFont(kMenuFont);
    ioPainter.PushClip(false);
    // Some fonts are taller than the row; the clip keeps them off the neighbours.
    ioPainter.SetClipRect(inRow, true);
    ioPainter.MoveTo(kMarkWidth, baseline);
    ioPainter.DrawTextAt(inName);
    ioPainter.PopClip();
}

void VFontMenu::SelectItem(int32_t inItem) {
    VCommand* command = GetOwnCommand();
    if (!command || inItem < 1 || inItem > CountItems()) return;
    // Picking the current font again still sets the value and sends the message, unlike in the
    // grids below.
    command->SetValue(fNames[size_t(inItem - 1)], kRedrawLater);
    SendMessage(GetCommandNumber());
}

// ---- Grids ----

VRect VCustomMenu::GetItemRect(int32_t inItem) const {
    // In 16 columns, item 18 is in column 1 of row 1, both counted from 0.
    const int32_t column = (inItem - 1) % fGrid.columns, row = (inItem - 1) / fGrid.columns;
    // The rectangle takes in the gap on all four sides, so neighbours overlap by one gap. With
    // cells of 12 and a gap of 2, item 18 starts at 14, 14 and is 16 wide.
    return {column * (fGrid.cellWidth + fGrid.gap), row * (fGrid.cellHeight + fGrid.gap),
            fGrid.cellWidth + 2 * fGrid.gap, fGrid.cellHeight + 2 * fGrid.gap};
}

VRect VCustomMenu::GetCell(int32_t inItem) const {
    // Named with its class so that an override of GetItemRect doesn't change the cells. Insetting
    // by the gap leaves the 12 by 12 that is painted.
    VRect cell = VCustomMenu::GetItemRect(inItem);
    cell.Inset(fGrid.gap, fGrid.gap);
    return cell;
}

int32_t VCustomMenu::GetCurrentItem() const {
    const VCommand* command = GetOwnCommand();
    if (!command || command->IsValueNull()) return 0;
    // If two items have the same value, the first is the current one.
    for (int32_t item = 1; item <= CountItems(); item++)
        if (GetItemValue(item) == command->GetValueLong()) return item;
    return 0;
}

void VCustomMenu::SelectItem(int32_t inItem) {
    VCommand* command = GetOwnCommand();
    if (!command || inItem < 1 || inItem > CountItems()) return;
    const int32_t value = GetItemValue(inItem);
    // Choosing the current value again does nothing. Null is asked for first, so a first choice
    // goes through even if null happens to read as the same number.
    if (!command->IsValueNull() && command->GetValueLong() == value) return;
    command->SetValueLong(value, kRedrawLater);
    SendMessage(GetCommandNumber());
}

void VCustomMenu::FrameCell(VPainter& ioPainter, int32_t inItem, bool inSelected) const {
    ioPainter.SetLineColor(inSelected ? kSelectedMenuColor : kTextColor);
    ioPainter.SetLineWidth(1);
    VRect frame = GetCell(inItem);
    // Frames grow outwards from the cell, one pixel at a time, and never over its contents. Around
    // a cell of 12 with a gap of 2, the selected item gets frames of 14 and 16, which fills its
    // item rectangle; the current one gets just the first.
    for (int32_t i = 0; i < (inSelected ? fGrid.gap : 1); i++) {
        frame.Inset(-1, -1);
        ioPainter.FrameRect(frame);
    }
}

// ---- Colours ----

VColorMenu::VColorMenu(VFrame& inOwner, int32_t inCommand)
    : VCustomMenu(inOwner, inCommand, {.columns = 16, .rows = 16, .cellWidth = 12, .cellHeight = 12, .gap = 2}) {
    // After 16 bytes, each colour has 16 more. They begin with its components, of which the high bytes count.
    constexpr size_t kSize = 16;
    const StResource palette(*gPlugInResFile, "pltt"_code, kPalette);
    const std::span<const uint8_t> bytes = palette.Bytes();
    // An incomplete colour at the end is left out. The first component lands in the lowest byte:
    // high bytes FF, 80 and 00 become 0x0080FF.
    for (size_t at = kSize; at + kSize <= bytes.size() && fColors.size() < 256; at += kSize)
        fColors.push_back(uint32_t(bytes[at] | bytes[at + 2] << 8 | bytes[at + 4] << 16));
}

int32_t VColorMenu::CountItems() const {
    const VCommand* command = GetOwnCommand();
    const VArrayValue* choices = command ? command->GetChoiceList() : nullptr;
    // The command's choices follow the colours in one numbering: with 256 colours, item 257 is the
    // first choice.
    return int32_t(fColors.size()) + (choices ? choices->GetCount() : 0);
}

int32_t VColorMenu::GetItemValue(int32_t inItem) const {
    const auto colors = int32_t(fColors.size());
    // The second choice has the value 0xFF000002. Its high byte is set, which no palette colour
    // has, so the two can't be mixed up. As a signed number it is negative.
    return int32_t(inItem > colors ? 0xFF000000 + uint32_t(inItem - colors) : fColors[size_t(inItem - 1)]);
}

VPoint VColorMenu::ComputeSize(VPainter& ioPainter) {
    constexpr int32_t kSpace = 8;
    ioPainter.SetFont(kMenuFont);
    fRowHeight = ioPainter.GetFontLineHeight() + kSpace;
    const int32_t choices = CountItems() - int32_t(fColors.size());
    // From top to bottom: the grid, the preview, a gap, and a row for each choice.
    return {fGrid.GetWidth(), GetPreview().GetBottom() + fGrid.gap + choices * fRowHeight};
}

VRect VColorMenu::GetPreview() const {
    constexpr int32_t kHeight = 24;
    return {fGrid.gap, fGrid.GetHeight() + fGrid.gap, fGrid.GetWidth() - 2 * fGrid.gap, kHeight};
}

VRect VColorMenu::GetItemRect(int32_t inItem) const {
    const int32_t choice = inItem - int32_t(fColors.size());
    if (choice < 1) return VCustomMenu::GetItemRect(inItem);
    // Choices are full rows below the preview, so they need the fRowHeight set by ComputeSize.
    return {0, GetPreview().GetBottom() + fGrid.gap + (choice - 1) * fRowHeight, fGrid.GetWidth(), fRowHeight};
}

void VColorMenu::GetItemText(int32_t inItem, VString& outText) const {
    outText.ClearText(false);
    const int32_t choice = inItem - int32_t(fColors.size());
    // A choice among the counted items implies a command with a list, because CountItems took its
    // number from there. An item beyond the count must not be asked for. Plain colours have no
    // text and leave it empty.
    if (choice > 0) GetOwnCommand()->GetChoiceList()->GetString(outText, nullptr, choice);
}

void VColorMenu::DrawItems(VPainter& ioPainter, int32_t inSelected) {
    const auto fill = [&](const VRect& rect, uint32_t color) {
        ioPainter.SetFillColorDirect(color);
        // White gets a line in the edge colour, as its outline would be lost in its own colour.
        ioPainter.SetLineColorDirect(color == kWhite ? ioPainter.GetLookHandler().GetColor(kEdgeColor) : color);
        ioPainter.FillAndFrameRect(rect);
    };
    const auto colors = int32_t(fColors.size());
    for (int32_t item = 1; item <= colors; item++) fill(GetCell(item), fColors[size_t(item - 1)]);

    // The left half shows the current colour, the right half the one under selection, for
    // comparison.
    VRect half = GetPreview();
    half.width /= 2;
    const VCommand* command = GetOwnCommand();
    const uint32_t value = command && !command->IsValueNull() ? uint32_t(command->GetValueLong()) : kNoColor;
    // No value, or the value of a named choice, lies above kWhite and leaves this half unpainted.
    if (value <= kWhite) fill(half, value);
    half.left += half.width;
    if (inSelected && inSelected <= colors) fill(half, fColors[size_t(inSelected - 1)]);
    // The selected item comes second, so its frame lies on top where the two meet. Choices are
    // left out, since they have no cell.
    for (const int32_t item : {GetCurrentItem(), inSelected})
        if (item && item <= colors) FrameCell(ioPainter, item, item == inSelected);

    VStr<255> text;
    for (int32_t item = colors + 1; item <= CountItems(); item++) {
        const VRect row = GetItemRect(item);
        BeginRow(ioPainter, row, item == inSelected, IsEnabled());
        GetItemText(item, text);
        ioPainter.DrawTextInBox(text, kAtLeft, kCentered, kRowMargin, row.top, row.width - 2 * kRowMargin, row.height,
                                true);
    }
}

// ---- Patterns ----

// A count, then eight bytes for each.
std::vector<platform::Pattern> LoadPatterns() {
    const StResource list(*gPlugInResFile, "PAT#"_code, kPatternList);
    const std::span<const uint8_t> bytes = list.Bytes();
    std::vector<platform::Pattern> patterns;
    if (bytes.size() < 2) return patterns;
    // The count is held to what the resource has: 82 bytes hold (82 - 2) / 8 = 10 patterns, even
    // if the count is higher.
    patterns.resize(std::min<size_t>(platform::GetU16(bytes.data()), (bytes.size() - 2) / sizeof(platform::Pattern)));
    for (size_t i = 0; i < patterns.size(); i++)
        std::copy_n(&bytes[2 + i * sizeof(platform::Pattern)], sizeof(platform::Pattern), patterns[i].begin());
    return patterns;
}

VPatternMenu::VPatternMenu(VFrame& inOwner, int32_t inCommand)
    : VCustomMenu(inOwner, inCommand, {.columns = 6, .rows = 6, .cellWidth = 28, .cellHeight = 20, .gap = 2}),
      fPatterns(LoadPatterns()) {
    // One cell goes to the item for no pattern, which leaves 6 * 6 - 1 = 35. The smaller number is
    // taken, so the list can shrink here but not grow.
    fPatterns.resize(std::min<size_t>(fPatterns.size(), size_t(fGrid.columns * fGrid.rows - 1)));
}

VPoint VPatternMenu::ComputeSize(VPainter&) { return {fGrid.GetWidth(), fGrid.GetHeight()}; }

void VPatternMenu::DrawItems(VPainter& ioPainter, int32_t inSelected) {
    ioPainter.SetBackColor(kWhiteColor);
    ioPainter.SetFillColor(kBlackColor);
    for (int32_t item = 1; item <= CountItems(); item++) {
        const VRect cell = GetCell(item);
        ioPainter.EraseRect(cell);
        ioPainter.SetLineColor(kBlackColor);
        if (item > 1) {
            // Item 1 is the one without a pattern, so item 2 shows the pattern at 0.
            ioPainter.SetFillPatternDirect(fPatterns[size_t(item - 2)]);
            ioPainter.FillRect(cell);
        } else { // none
            ioPainter.DrawLine(cell.left, cell.GetBottom() - 1, cell.GetRight() - 1, cell.top);
        }
        ioPainter.SetLineColor(kEdgeColor);
        ioPainter.FrameRect(cell);
    }
    // Back to solid, or the last pattern would stay set in the painter for what is drawn next.
    ioPainter.SetFillPattern(kSolidPattern);
    if (const int32_t current = GetCurrentItem()) FrameCell(ioPainter, current, false);
    // Drawn after the current item's frame, so the thicker one covers it when both are the same
    // cell.
    if (inSelected) FrameCell(ioPainter, inSelected, true);
}

} // namespace oldpack
