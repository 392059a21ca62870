#include "formats/word/xVergoWordRow.h"

#include "formats/word/xVergoWordData.h"

constexpr size_t kMostCells = 64;

static int32_t ToCellPoints(int32_t inTwips) { return std::clamp(inTwips / kTwips, INT16_MIN, INT16_MAX); }

xVergoWordRow::xVergoWordRow(xVergoWordSprms inChanges) {
    while (inChanges.Next()) {
        const std::string_view operand = inChanges.GetOperand();
        switch (inChanges.GetCode()) {
        case kSprmRowAlignment: fAlignment = inChanges.GetUnsigned(); break;
        case kSprmRowLeft:
            if (!fCells.empty()) Shift(0, ToCellPoints(inChanges.GetNumber()) - fGap - fCells[0].left);
            break;
        case kSprmCellGap: fGap = ToCellPoints(inChanges.GetNumber()); break;
        case kSprmCellPadding:
            if (inChanges.GetUnsigned(2, 1) & 2) fGap = ToCellPoints(inChanges.GetNumber(4, 2)); // at the left
            break;
        case kSprmRowHeight: fHeight = std::abs(ToCellPoints(inChanges.GetNumber())); break;
        case kSprmTableBorders:
        case kSprmExactTableBorders: {
            const size_t size = operand.size() / kSides;
            for (size_t i = 0; i < kSides; i++) fBorders[i] = ReadWordLine(operand.substr(i * size, size));
            break;
        }
        case kSprmOldTable:
        case kSprmTable: ReadTableDefinition(inChanges); break;
        case kSprmCellShadings:
        case kSprmExactCellShadings:
        case kSprmCellShading:
        case kSprmOddCellShading: ReadShades(inChanges); break;
        case kSprmInsertCells:
        case kSprmDeleteCells:
        case kSprmCellWidths:
        case kSprmMergeCells: ChangeCells(inChanges); break;
        default: break;
        }
    }
}

// The places between the cells, then what each has.
void xVergoWordRow::ReadTableDefinition(const xVergoWordSprms& inChange) {
    enum : uint16_t { kIsMerged = 2 };
    std::string_view data = inChange.GetOperand();
    const size_t count = std::min<size_t>(TakeWordNumber<uint8_t>(data), kMostCells);
    if (data.size() < (count + 1) * 2) return;
    fCells.assign(count, {});
    int32_t left = ToCellPoints(TakeWordNumber<int16_t>(data));
    for (Cell& cell : fCells) {
        cell.left = left;
        cell.right = left = std::max(left, ToCellPoints(TakeWordNumber<int16_t>(data)));
    }
    const bool isOld = inChange.GetCode() == kSprmOldTable;
    const size_t lineSize = inChange.IsWord97() && !isOld ? 4 : 2, cellSize = lineSize * 5;
    for (size_t i = 0; i < count && data.size() >= cellSize; i++) {
        std::string_view cell = TakeWordBytes(data, cellSize);
        const std::string_view flags = TakeWordBytes(cell, lineSize);
        fCells[i].isMerged = i > 0 && flags[0] & kIsMerged;
        for (xVergoWordLine& border : fCells[i].borders) {
            const std::string_view line = TakeWordBytes(cell, lineSize);
            border = isOld ? ReadOldWordLine(line) : ReadWordLine(line);
        }
    }
}

void xVergoWordRow::ReadShades(const xVergoWordSprms& inChange) {
    const std::string_view operand = inChange.GetOperand();
    if (inChange.GetCode() == kSprmCellShadings || inChange.GetCode() == kSprmExactCellShadings) {
        const size_t size = inChange.GetCode() == kSprmCellShadings ? 2 : 10;
        for (size_t i = 0; i < fCells.size() && (i + 1) * size <= operand.size(); i++)
            fCells[i].shade = GetWordShading(operand.substr(i * size, size));
        return;
    }
    const size_t first = inChange.GetUnsigned(0, 1), end = inChange.GetUnsigned(1, 1);
    const bool onlyOdd = inChange.GetCode() == kSprmOddCellShading;
    for (size_t i = first; i < std::min(end, fCells.size()); i++)
        if (!onlyOdd || i % 2 == 0)
            fCells[i].shade = GetWordShading(operand.substr(std::min<size_t>(2, operand.size())));
}

void xVergoWordRow::Shift(size_t inFirst, int32_t inBy) {
    for (size_t i = inFirst; i < fCells.size(); i++) {
        fCells[i].left += inBy;
        fCells[i].right += inBy;
    }
}

void xVergoWordRow::Align(int32_t inTextWidth) {
    const int32_t room = fCells.empty() ? 0 : inTextWidth - (fCells.back().right - fCells[0].left);
    if (room > 0 && (fAlignment == 1 || fAlignment == 2)) Shift(0, room / (fAlignment == 1 ? 2 : 1) - fCells[0].left);
}

void xVergoWordRow::MoveInto(const xVergoWordRow& inRow, size_t inCell) {
    if (inCell < inRow.fCells.size()) Shift(0, std::max(inRow.fCells[inCell].left, 0) + inRow.fGap);
}

// Of the cells from a first to an end, or of a number of new ones.
void xVergoWordRow::ChangeCells(const xVergoWordSprms& inChange) {
    const size_t first = std::min<size_t>(inChange.GetUnsigned(0, 1), fCells.size());
    const size_t number = inChange.GetUnsigned(1, 1), end = std::clamp(number, first, fCells.size());
    const int32_t width = std::max(ToCellPoints(inChange.GetNumber(2, 2)), 0);
    const auto place = fCells.begin() + std::ptrdiff_t(first);
    switch (inChange.GetCode()) {
    case kSprmInsertCells: {
        const size_t count = std::min(number, kMostCells - fCells.size());
        const int32_t left = first > 0 ? fCells[first - 1].right : fCells.empty() ? 0 : fCells[0].left;
        Shift(first, int32_t(count) * width);
        fCells.insert(place, count, {});
        for (size_t i = 0; i < count; i++) {
            fCells[first + i].left = left + int32_t(i) * width;
            fCells[first + i].right = fCells[first + i].left + width;
        }
        break;
    }
    case kSprmDeleteCells: {
        if (first == end) break;
        const int32_t removed = fCells[end - 1].right - fCells[first].left;
        fCells.erase(place, fCells.begin() + std::ptrdiff_t(end));
        Shift(first, -removed);
        break;
    }
    case kSprmCellWidths:
        for (size_t i = first; i < end; i++) {
            const int32_t change = width - (fCells[i].right - fCells[i].left);
            fCells[i].right += change;
            Shift(i + 1, change);
        }
        break;
    default:
        for (size_t i = first + 1; i < end; i++) fCells[i].isMerged = true;
    }
}

// ---- Looks ----

bool xVergoWordRow::HasBorder(Side inSide) const {
    const auto has = [=](const Cell& cell) { return cell.borders[inSide].style >= 0; };
    if (fCells.empty()) return false;
    if (fBorders[inSide].style >= 0) return true;
    return inSide == kLeft    ? has(fCells.front())
           : inSide == kRight ? has(fCells.back())
                              : std::ranges::any_of(fCells, has);
}

bool xVergoWordRow::HasRule(size_t inCell) const {
    if (inCell == 0 || inCell >= fCells.size() || IsMerged(inCell)) return false;
    return fCells[inCell].borders[kLeft].style >= 0 || fCells[inCell - 1].borders[kRight].style >= 0 ||
           fBorders[kInsideVertical].style >= 0;
}

void xVergoWordRow::Format(std::span<const int32_t> inAlignments, int32_t inTextWidth, xVergoFormat& ioFormat) const {
    if (fCells.empty()) return;
    xVergoProperties& properties = ioFormat.properties;
    const int32_t end = std::max(fCells.back().right, 1);
    properties.SetProperty(PROP_ALIGNMENT, 0);
    properties.SetProperty(PROP_LEFT_INDENT, std::max(fCells[0].left - 1, 0));
    properties.SetProperty(PROP_FIRST_INDENT, 0);
    properties.SetProperty(PROP_RIGHT_INDENT, std::max(inTextWidth - end, 0));

    static constexpr std::pair<Side, xVergoProperty> kBorders[] = {
        {kTop, PROP_BORDER_TOP}, {kLeft, PROP_BORDER_LEFT}, {kBottom, PROP_BORDER_BOTTOM}, {kRight, PROP_BORDER_RIGHT}};
    properties.SetProperty(PROP_BORDER_SPACING, 0);
    for (const auto& [side, property] : kBorders) properties.SetProperty(property, HasBorder(side));
    const auto use = [&](const xVergoWordLine& line) {
        if (line.style < 0) return;
        properties.SetProperty(PROP_BORDER_STYLE, line.style);
        properties.SetProperty(PROP_BORDER_COLOR, line.colour);
    };
    std::ranges::for_each(fBorders, use);
    for (const Cell& cell : fCells) std::ranges::for_each(cell.borders, use);

    ioFormat.tabs.Clear();
    const int32_t gap = std::max(fGap, properties.GetBorderWidth() + 1);
    const auto add = [&](int32_t position, xVergoTab::Kind kind) {
        ioFormat.tabs.AddTab({int16_t(position), 0, kind});
    };
    for (size_t i = 0; i < fCells.size(); i++) {
        if (IsMerged(i)) continue;
        const int32_t left = std::max(fCells[i].left, 1), right = std::max(fCells[i].right, 1);
        if (HasRule(i)) add(left, xVergoTab::kBar);
        const int32_t alignment = i < inAlignments.size() ? inAlignments[i] : 0;
        if (alignment == 1)
            add((left + right) / 2, xVergoTab::kCentred);
        else if (alignment == 2)
            add(right - gap, xVergoTab::kRight);
        else
            add(left + gap, xVergoTab::kLeft);
    }
    add(end - gap, xVergoTab::kRight);
}
