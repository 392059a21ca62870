// Menus that offer the values of their command: fonts, colours, patterns. Each shows which one it has; choosing another
// sets it and sends the command.
#pragma once

#include "controls/VMenu.h"

#include "Platform/drawing/Port.h"
#include "core/VArrayValue.h"

namespace oldpack {

// The machine's fonts, each name in its own font. The value is the name.
class VFontMenu : public VMenu {
public:
    VFontMenu(VFrame& inOwner, int32_t inCommand);

    VPoint ComputeSize(VPainter& ioPainter) override;
    void DrawItems(VPainter& ioPainter, int32_t inSelected) override;
    int32_t CountItems() const override { return int32_t(fNames.size()); }
    VRect GetItemRect(int32_t inItem) const override;
    int32_t FindItemAt(const VPoint& inPoint) const override;
    void GetItemText(int32_t inItem, VString& outText) const override;
    int32_t GetCurrentItem() const override;
    void SelectItem(int32_t inItem) override;

private:
    void DrawFontItem(VPainter& ioPainter, const VString& inName, const VRect& inRow) const;

    std::vector<VStr<80>> fNames;
    int32_t fWidth = 0, fRowHeight = 0;
};

// A value in a grid is a whole number.
class VCustomMenu : public VMenu {
public:
    VRect GetItemRect(int32_t inItem) const override;
    int32_t GetCurrentItem() const override;
    void SelectItem(int32_t inItem) override;

protected:
    struct Grid {
        int32_t columns, rows, cellWidth, cellHeight, gap;
        int32_t GetWidth() const { return columns * (cellWidth + gap) + gap; }
        int32_t GetHeight() const { return rows * (cellHeight + gap) + gap; }
    };

    VCustomMenu(VFrame& inOwner, int32_t inCommand, const Grid& inGrid) : VMenu(inOwner, inCommand), fGrid(inGrid) {}
    virtual int32_t GetItemValue(int32_t inItem) const = 0;
    VRect GetCell(int32_t inItem) const; // without the gap around it
    void FrameCell(VPainter& ioPainter, int32_t inItem, bool inSelected) const;

    const Grid fGrid;
};

// The library's palette, and below it the command's choices by name, if it has any. A colour is 0x00BBGGRR; choice n is
// 0xFF000000 + n.
class VColorMenu : public VCustomMenu {
public:
    VColorMenu(VFrame& inOwner, int32_t inCommand);

    VPoint ComputeSize(VPainter& ioPainter) override;
    void DrawItems(VPainter& ioPainter, int32_t inSelected) override;
    int32_t CountItems() const override;
    VRect GetItemRect(int32_t inItem) const override;
    void GetItemText(int32_t inItem, VString& outText) const override;

protected:
    int32_t GetItemValue(int32_t inItem) const override;

private:
    VRect GetPreview() const; // of the colour that it has, and the one under the mouse

    std::vector<uint32_t> fColors;
    int32_t fRowHeight = 0; // of the choices
};

// The library's patterns: item 1 is none, item n + 1 is pattern n. The value is the item.
class VPatternMenu : public VCustomMenu {
public:
    VPatternMenu(VFrame& inOwner, int32_t inCommand);

    VPoint ComputeSize(VPainter& ioPainter) override;
    void DrawItems(VPainter& ioPainter, int32_t inSelected) override;
    int32_t CountItems() const override { return int32_t(fPatterns.size()) + 1; }

protected:
    int32_t GetItemValue(int32_t inItem) const override { return inItem; }

private:
    std::vector<platform::Pattern> fPatterns;
};

// The library's list of patterns, 'PAT#' 9000.
std::vector<platform::Pattern> LoadPatterns();

} // namespace oldpack
