// A grid of panes that show one content. What is scrolled in a pane scrolls its whole column across and its whole row
// down; the bars for that stand at the grid's edges. Panes are cut by dragging the areas at the start of the scroll
// bars, and moved and merged by the splits between them.
//
//     auto& grid = window.Make<VPaneSplitter>();
//     VSplittedPane& pane = grid.FindPane(0, 0);
//     pane.SetUserFrame(&pane.Make<Table>());
#pragma once

#include "views/VSplitGrid.h"
#include "views/VViewSplitter.h"

namespace oldpack {

class VPaneSplitter;

class VSplittedPane : public VViewSplitter {
public:
    explicit VSplittedPane(VPaneSplitter& inGrid);

    int32_t GetIndex(VSplit inSplit) const { return fIndexes[inSplit]; } // of its column or row, from 0
    void SetFrozen(bool inFrozen);                                       // it scrolls only with others

    void ScrollUserFrameBy(const VPoint& inStep, VRedraw inRedraw) override;
    void DragSplitArea(VSplitArea& inArea, const VClic& inClick) override;
    void ShowHorizontalBar(bool inShow) override;
    void ShowVerticalBar(bool inShow) override;
    VFrame* Clone(VView& inParent, VPainter* inPainter) const override; // in a grid

private:
    friend class VPaneSplitter;

    void Inherit(VSplittedPane& ioOther, std::span<const VSidePlace> inSides, bool inItsPosition);

    VPaneSplitter& fGrid;
    std::array<int32_t, 2> fIndexes{}; // by VSplit
    bool fFrozen = false;
};

class VPaneSplitter : public VView {
public:
    explicit VPaneSplitter(VView* inParent); // with one pane
    ~VPaneSplitter() override { VPaneSplitter::Close(); }

    int32_t Count(VSplit inSplit) const { return fSplits.Count(inSplit); } // columns, or rows
    VSplittedPane& FindPane(int32_t inColumn, int32_t inRow) const;
    void SetMinimumPaneSize(int32_t inSize) { fMinimumSize = inSize; }

    // Cuts a column or row in two, the first of which becomes that long. When the grid is resized, fixed ones keep
    // their size and the others share the change. False when there is no room.
    bool InsertBar(VSplit inSplit, int32_t inIndex, int32_t inLength, bool inFixed = false);
    // Makes one of two neighbours. It shows what the first one did, or the second.
    void RemoveBar(VSplit inSplit, int32_t inFirst, bool inKeepSecond = false);
    void MoveBar(VSplit inSplit, int32_t inFirst, int32_t inDistance); // merges when one gets too small

    void ScrollPanes(const VSplittedPane& inPane, const VPoint& inStep, VRedraw inRedraw);

    void SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) override;
    void Draw(VPainter& ioPainter) override;
    bool MouseDown(VClic& ioClick) override;
    void AdjustCursor(const VPoint& inPoint) override;

protected:
    // Where the bar behind a column or row may lie, measured from the start of that.
    virtual int32_t FilterBarPosition(VSplit inSplit, int32_t inIndex, int32_t inPosition) { return inPosition; }
    virtual void BarDragFinished() {} // whether it has moved or not

private:
    friend class VSplittedPane;

    // Of what lies before a bar, and of the column or row behind it.
    std::array<int32_t, 2> GetMinimumPaneExtents(VSplit inSplit, int32_t inBehind) const;
    std::vector<VSplittedPane*> GetPanes(VSplit inSplit, int32_t inIndex) const;
    void Cut(VSplittedPane& ioPane, VSplit inSplit);
    void LayoutGrid(VRedraw inRedraw); // after any change of the columns or rows
    void LayoutPanes(VRedraw inRedraw);
    void RemoveChild(VFrame& inChild) override;

    VSplitGrid fSplits;
    std::vector<VSplittedPane*> fPanes;
    int32_t fMinimumSize = 16;
};

} // namespace oldpack
