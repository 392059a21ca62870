// A scroller that can be split: it then holds two panes, splitters themselves, each with a copy of the user frame and a
// scroll position of its own. The user splits it by the areas at the start of the scroll bars.
//
// Around the user frame it has places for other frames: rulers, a corner button, page arrows beside a bar. Those above,
// below and beside the user frame scroll with it when they are scrolled views, and are drawn anew when they aren't.
//
// A pane is a copy (Clone) of the other one: the user frame comes first, then the side frames that it didn't bring
// along.
#pragma once

#include "views/VSplitBars.h"
#include "views/VViewScroller.h"

#include <array>

namespace oldpack {

enum VSidePlace : uint8_t {
    kTopSideFrame,
    kLeftSideFrame,
    kBottomSideFrame,
    kRightSideFrame,
    kTopLeftCorner,
    kTopRightCorner,
    kBottomLeftCorner,
    kBottomRightCorner,
    kHorizontalBarStart, // left of the bar
    kVerticalBarStart,   // above it
    kBarsCorner,
    kSidePlaces
};

// When a corner is shown, and how large. Beside it lie a frame above or below the user frame, and one left or right.
enum class VCornerRule : uint8_t {
    kWithHorizontal,  // with the frame above or below
    kWithVertical,    // with the one left or right
    kHorizontalAlone, // where the other one is missing
    kVerticalAlone,
    kWithAny,
    kWithBoth,
};

class VViewSplitter : public VViewScroller {
public:
    explicit VViewSplitter(VView* inParent, VScrollBars inBars = kBothBars);
    ~VViewSplitter() override { VViewSplitter::Close(); }

    // Side frames. Each is made in the splitter; the one that had its place is deleted. Hidden ones take no room.
    void SetSideFrame(VSidePlace inPlace, VFrame* inFrame);
    VFrame* GetSideFrame(VSidePlace inPlace) const { return fSides[inPlace]; }
    void ShowSideFrame(VSidePlace inPlace, bool inShow);
    void SetCornerRule(VSidePlace inCorner, VCornerRule inRule);

    // Splitting. A position is the size of the first pane.
    void SetHorizontalSplitArea(bool inShow) { ShowSplitArea(kSideBySide, inShow); } // while it has that bar
    void SetVerticalSplitArea(bool inShow) { ShowSplitArea(kStacked, inShow); }
    void SetMinimumPaneSize(int32_t inWidth, int32_t inHeight);
    bool IsSplit() const { return fPanes[0]; }
    bool Split(VSplit inSplit, int32_t inPosition); // false when there is no room for two
    void Unsplit(bool inKeepSecond);
    void MoveSplitBar(int32_t inDistance);
    VViewSplitter* GetPane(int32_t inIndex) const { return fPanes[size_t(inIndex)]; } // 0 and 1; null when not split
    VScrolledView* GetFirstUserFrame() const;                                         // of a splitter or its panes
    VScrolledView* GetFocusedUserFrame() const; // null when none of them has the focus

    // What its handles ask for.
    virtual void DragSplitArea(VSplitArea& inArea, const VClic& inClick);
    void DragSplitBar(VSplitBar& inBar, const VClic& inClick);

    void ShowHorizontalBar(bool inShow) override; // in all panes
    void ShowVerticalBar(bool inShow) override;
    void LayoutBars(VRedraw inRedraw = kRedrawLater) override;
    VFrame* Clone(VView& inParent, VPainter* inPainter) const override;

protected:
    void CopyFrom(const VFrame& inSource, VPainter* inPainter) override;
    void ContentResized(VRedraw inRedraw) override;
    void MoveUserFrameContent(const VPoint& inStep, VRedraw inRedraw) override;
    void RemoveChild(VFrame& inChild) override;
    void TakeSideFrame(VViewSplitter& ioOther, VSidePlace inPlace); // if it has one there
    bool HasRoomFor(VSplit inSplit) const;                          // for two panes

private:
    struct Margins {
        int32_t left, top, right, bottom;
    };

    int32_t SizeOf(VSidePlace inPlace, bool inAcross) const; // 0 when it isn't shown
    Margins GetMargins() const;
    void ShowSplitArea(VSplit inSplit, bool inShow);
    int32_t GetExtent(VSplit inSplit) const { return inSplit == kSideBySide ? GetWidth() : GetHeight(); }

    void LayOutPanes(VRedraw inRedraw);
    void PlaceBar(VSplit inSplit, VRedraw inRedraw);
    void LayOutCorners(const Margins& inMargins, VRedraw inRedraw);
    void LayOutSides(const Margins& inMargins, VRedraw inRedraw);
    void CreatePanes();
    void TakeOver(VViewSplitter& ioOther);
    void CopySettings(const VViewSplitter& inOther);
    void PlaceSplit(int32_t inPosition);

    std::array<VFrame*, kSidePlaces> fSides{};
    std::array<VCornerRule, 4> fCornerRules;
    std::array<VSplitArea*, 2> fSplitAreas{}; // by VSplit, as all of these
    std::array<bool, 2> fWantsSplitArea{};
    std::array<int32_t, 2> fMinimumSize{};
    std::array<VViewSplitter*, 2> fPanes{};
    VSplitBar* fSplitBar = nullptr;
    VSplit fSplit = kSideBySide;
    double fShare = 0; // of the first pane
};

} // namespace oldpack
