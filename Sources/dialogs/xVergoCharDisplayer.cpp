/*
 * Draws characters in a grid of square cells and turns clicks and keys into calls to a listener.
 * All of it rests on one index that counts through the blocks in table order: GetCharacter and
 * GetIndex translate between index and character, and GetCell makes a position of it, which
 * depends on the width of the view. Select moves fCurrent, tells the listener and scrolls the cell
 * into view. The grid of symbols uses the same indexes but ends after the first 224.
 */
#include "dialogs/xVergoCharDisplayer.h"

#include "Platform/drawing/Theme.h"
#include "Platform/text/FontFaces.h"
#include "controls/VClic.h"
#include "controls/VKeySwitch.h"
#include "graphics/VPainter.h"

#include <algorithm>

using namespace oldpack;
using platform::ThemeColor;

// ---- The characters ----

static constexpr xVergoCharacterBlock kBlocks[] = {
    {0x0020, 0x007F}, {0x0080, 0x00FF}, {0x0100, 0x017F}, {0x0180, 0x024F}, {0x0250, 0x02AF}, {0x02B0, 0x02FF},
    {0x0300, 0x036F}, {0x0370, 0x03FF}, {0x0400, 0x04FF}, {0x0500, 0x052F}, {0x0530, 0x058F}, {0x0590, 0x05FF},
    {0x0600, 0x06FF}, {0x0700, 0x074F}, {0x0750, 0x077F}, {0x0780, 0x07BF}, {0x07C0, 0x07FF}, {0x0900, 0x097F},
    {0x0980, 0x09FF}, {0x0A00, 0x0A7F}, {0x0A80, 0x0AFF}, {0x0B00, 0x0B7F}, {0x0B80, 0x0BFF}, {0x0C00, 0x0C7F},
    {0x0C80, 0x0CFF}, {0x0D00, 0x0D7F}, {0x0D80, 0x0DFF}, {0x0E00, 0x0E7F}, {0x0E80, 0x0EFF}, {0x0F00, 0x0FFF},
    {0x1000, 0x109F}, {0x10A0, 0x10FF}, {0x1100, 0x11FF}, {0x1200, 0x137F}, {0x1380, 0x139F}, {0x13A0, 0x13FF},
    {0x1400, 0x167F}, {0x1680, 0x169F}, {0x16A0, 0x16FF}, {0x1700, 0x171F}, {0x1720, 0x173F}, {0x1740, 0x175F},
    {0x1760, 0x177F}, {0x1780, 0x17FF}, {0x1800, 0x18AF}, {0x1900, 0x194F}, {0x1950, 0x197F}, {0x1980, 0x19DF},
    {0x19E0, 0x19FF}, {0x1A00, 0x1A1F}, {0x1B00, 0x1B7F}, {0x1D00, 0x1D7F}, {0x1D80, 0x1DBF}, {0x1DC0, 0x1DFF},
    {0x1E00, 0x1EFF}, {0x1F00, 0x1FFF}, {0x2000, 0x206F}, {0x2070, 0x209F}, {0x20A0, 0x20CF}, {0x20D0, 0x20FF},
    {0x2100, 0x214F}, {0x2150, 0x218F}, {0x2190, 0x21FF}, {0x2200, 0x22FF}, {0x2300, 0x23FF}, {0x2400, 0x243F},
    {0x2440, 0x245F}, {0x2460, 0x24FF}, {0x2500, 0x257F}, {0x2580, 0x259F}, {0x25A0, 0x25FF}, {0x2600, 0x26FF},
    {0x2700, 0x27BF}, {0x27C0, 0x27EF}, {0x27F0, 0x27FF}, {0x2800, 0x28FF}, {0x2900, 0x297F}, {0x2980, 0x29FF},
    {0x2A00, 0x2AFF}, {0x2B00, 0x2BFF}, {0x2C00, 0x2C5F}, {0x2C60, 0x2C7F}, {0x2C80, 0x2CFF}, {0x2D00, 0x2D2F},
    {0x2D30, 0x2D7F}, {0x2D80, 0x2DDF}, {0x2E00, 0x2E7F}, {0x2E80, 0x2EFF}, {0x2F00, 0x2FDF}, {0x2FF0, 0x2FFF},
    {0x3000, 0x303F}, {0x3040, 0x309F}, {0x30A0, 0x30FF}, {0x3100, 0x312F}, {0x3130, 0x318F}, {0x3190, 0x319F},
    {0x31A0, 0x31BF}, {0x31C0, 0x31EF}, {0x31F0, 0x31FF}, {0x3200, 0x32FF}, {0x3300, 0x33FF}, {0x3400, 0x4DBF},
    {0x4DC0, 0x4DFF}, {0x4E00, 0x9FFF}, {0xA000, 0xA48F}, {0xA490, 0xA4CF}, {0xA700, 0xA71F}, {0xA720, 0xA7FF},
    {0xA800, 0xA82F}, {0xA840, 0xA87F}, {0xAC00, 0xD7AF}, {0xD800, 0xDB7F}, {0xDB80, 0xDBFF}, {0xDC00, 0xDFFF},
    {0xE000, 0xF8FF}, {0xF900, 0xFAFF}, {0xFB00, 0xFB4F}, {0xFB50, 0xFDFF}, {0xFE00, 0xFE0F}, {0xFE10, 0xFE1F},
    {0xFE20, 0xFE2F}, {0xFE30, 0xFE4F}, {0xFE50, 0xFE6F}, {0xFE70, 0xFEFF}, {0xFF00, 0xFFEF},
};
const std::span<const xVergoCharacterBlock> kCharacterBlocks(kBlocks);

// Both ends belong to the block: 0x20 to 0x7F makes 96.
static constexpr int32_t GetSize(const xVergoCharacterBlock& inBlock) { return inBlock.last - inBlock.first + 1; }

// The blocks leave gaps, so -1 is an ordinary answer: 0x0800 lies between 0x07FF and 0x0900 and is
// in none. Other results are positions in kCharacterBlocks.
int32_t FindCharacterBlock(UniChar inCharacter) {
    const auto holds = [=](const xVergoCharacterBlock& block) {
        return inCharacter >= block.first && inCharacter <= block.last;
    };
    const auto found = std::ranges::find_if(kBlocks, holds);
    return found == std::end(kBlocks) ? -1 : int32_t(found - std::begin(kBlocks));
}

// These limits match the first two blocks, 96 and 128 characters without a gap. That is why an
// index below 224 means the same character in both kinds of grid; a block put between or before
// them would break this.
static constexpr UniChar kFirstSymbol = 0x20, kLastSymbol = 0xFF;

int32_t xVergoCharDisplayer::GetCount() const {
    // Summed up by the compiler, so that the frequent calls cost nothing.
    constexpr int32_t all = [] {
        int32_t count = 0;
        for (const xVergoCharacterBlock& block : kBlocks) count += GetSize(block);
        return count;
    }();
    return fSymbols ? kLastSymbol - kFirstSymbol + 1 : all;
}

// Takes off the size of each block until the rest falls into one. Index 100 passes the 96 of the
// first block and leaves 4, which gives 0x84. An index behind the last block gives 0; a negative
// one must not come in.
UniChar xVergoCharDisplayer::GetCharacter(int32_t inIndex) const {
    for (const xVergoCharacterBlock& block : kBlocks) {
        if (inIndex < GetSize(block)) return UniChar(block.first + inIndex);
        inIndex -= GetSize(block);
    }
    return 0;
}

// The reverse of GetCharacter; a character in no block gets index 0, the space. The constructor
// calls this while it sets fCurrent, so fSymbols has to stay declared before fCurrent.
int32_t xVergoCharDisplayer::GetIndex(UniChar inCharacter) const {
    int32_t index = 0;
    for (const xVergoCharacterBlock& block : kBlocks) {
        // The limit matters for symbols: 0x0100 would have index 224 and becomes 223, the last
        // cell.
        if (inCharacter >= block.first && inCharacter <= block.last)
            return std::min(index + inCharacter - block.first, GetCount() - 1);
        index += GetSize(block);
    }
    return 0;
}

// ---- The grid ----

xVergoCharDisplayer::xVergoCharDisplayer(VView* inParent, xVergoCharacterListener& inListener, const VString& inFont,
                                         UniChar inCurrent, bool inSymbols)
    : VScrolledView(inParent), fListener(inListener), fFont(inFont), fSymbols(inSymbols),
      fCurrent(GetIndex(inCurrent)) {}

void xVergoCharDisplayer::SetFontName(const VString& inName) {
    fFont.FromString(inName);
    Redraw(kRedrawLater);
}

// Unlike Select, this doesn't call the listener, so whoever asks for the move must update its own
// display.
void xVergoCharDisplayer::GoToChar(UniChar inCharacter) {
    fCurrent = GetIndex(inCharacter);
    SetVerticalScroll(GetCell(fCurrent).y);
    Redraw(kRedrawLater);
}

// The base goes first, since the number of columns follows from the new width. The height reaches
// to the lower edge of the last cell, plus one for the closing line: 224 characters at width 400
// make 16 columns and 14 rows, so 312 + 24 + 1 = 337.
void xVergoCharDisplayer::SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) {
    VScrolledView::SetSize(inWidth, inHeight, inRedraw);
    SetContentHeight(GetCell(GetCount() - 1).y + kCell + 1);
}

void xVergoCharDisplayer::Draw(VPainter& ioPainter) {
    const VRect clip = ioPainter.GetClipBounds();
    // The row count is rounded up for a last row that is only partly filled.
    const int32_t columns = GetColumns(), width = columns * kCell, rows = (GetCount() + columns - 1) / columns;
    // Only rows that touch the clip are drawn, as the whole grid has tens of thousands of cells. A
    // clip from 50 to 100 gives rows 2 to 4, with endRow 5 just behind them.
    const int32_t firstRow = std::max(clip.top / kCell, 0), endRow = std::min(clip.GetBottom() / kCell + 1, rows);
    ioPainter.SetFillColorDirect(GetThemeColor(ThemeColor::kMenuBackground));
    ioPainter.FillRect(0, clip.top, GetWidth(), clip.height);
    ioPainter.SetFontName(fFont);
    ioPainter.SetFontSize(16);
    for (int32_t index = firstRow * columns; index < std::min(endRow * columns, GetCount()); index++)
        DrawCharacter(ioPainter, index);
    // The lines come after the characters, so a wide glyph can't cover them.
    ioPainter.SetLineColorDirect(GetThemeColor(ThemeColor::kBorder));
    // Includes endRow, for the line that closes the last row.
    for (int32_t row = firstRow; row <= endRow; row++) ioPainter.DrawLine(0, row * kCell, width, row * kCell);
    for (int32_t column = 0; column <= columns; column++)
        ioPainter.DrawLine(column * kCell, firstRow * kCell, column * kCell, endRow * kCell);
}

void xVergoCharDisplayer::DrawCharacter(VPainter& ioPainter, int32_t inIndex) const {
    constexpr int32_t baseline = 18;
    const VPoint cell = GetCell(inIndex);
    const bool isCurrent = inIndex == fCurrent;
    if (isCurrent) {
        ioPainter.SetFillColorDirect(GetThemeColor(ThemeColor::kStrongHighlight));
        ioPainter.FillRect(cell.x + 1, cell.y + 1, kCell - 1, kCell - 1);
    }
    const UniChar character = GetCharacter(inIndex);
    // The highlight is already painted here, so an empty cell still shows when it is the current
    // one.
    if (fSymbols && !platform::SymbolsOf(u"Zapf Dingbats")[character]) return; // a letter would show in its place
    ioPainter.SetTextColorDirect(GetThemeColor(isCurrent ? ThemeColor::kSelectedMenuText : ThemeColor::kText));
    // Centres the glyph: one 10 wide starts 7 into the cell. One wider than the cell sticks out on
    // both sides.
    ioPainter.MoveTo(cell.x + (kCell - ioPainter.GetCharWidth(character)) / 2, cell.y + baseline);
    ioPainter.DrawTextRun({&character, 1});
}

// ---- Choosing ----

void xVergoCharDisplayer::Select(int32_t inIndex) {
    // Clamping lets a click below the last character choose the last one.
    fCurrent = std::clamp(inIndex, 0, GetCount() - 1);
    fListener.ShowCharacter(GetCharacter(fCurrent));
    const int32_t top = GetCell(fCurrent).y, shown = GetScrollOffset().y;
    if (top < shown) SetVerticalScroll(top);
    // The extra 1 keeps the lower line visible. With a height of 240 and no scrolling, a cell at
    // 240 ends at 264, so the view scrolls to 25.
    if (top + kCell > shown + GetHeight()) SetVerticalScroll(top + kCell + 1 - GetHeight());
    Redraw(kRedrawLater);
}

bool xVergoCharDisplayer::MouseDown(VClic& ioClick) {
    RequestFocus();
    // A double click only reports Done; it doesn't collect the character again.
    if (ioClick.IsDoubleClick()) return fListener.Done(), true;
    // The space right of the grid counts as the last column.
    Select(ioClick.y / kCell * GetColumns() + std::min(ioClick.x / kCell, GetColumns() - 1));
    fListener.CollectCharacter(GetCharacter(fCurrent));
    return true;
}

VFrame::KeyAnswer xVergoCharDisplayer::KeyDown(VKeySwitch& ioKey) {
    // A step beyond either end does nothing, where Select would clamp it: Up in the first row
    // stays put instead of jumping to the first cell. The key counts as handled even so.
    const auto moveBy = [this](int32_t step) {
        if (fCurrent + step >= 0 && fCurrent + step < GetCount()) Select(fCurrent + step);
        return kKeyHandled;
    };
    switch (ioKey.GetKeyCode()) {
    case kLeftKey: return moveBy(-1);
    case kRightKey: return moveBy(1);
    case kUpKey: return moveBy(-GetColumns());
    case kDownKey: return moveBy(GetColumns());
    // Arrow keys only show a character; collecting it takes Space or a click.
    case kSpaceKey: fListener.CollectCharacter(GetCharacter(fCurrent)); return kKeyHandled;
    case kBackspaceKey: fListener.DropLastCharacter(); return kKeyHandled;
    default: return HandleScrollKey(ioKey) ? kKeyHandled : kKeyPassedOn;
    }
}
