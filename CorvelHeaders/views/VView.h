// A frame that holds frames. It draws them in the order in which they came, so the last one lies on top and is asked
// first for clicks. A view owns what it holds:
//
//     VButton& button = view.Make<VButton>(kOpenCommand);
//
// Whoever deletes a frame himself takes it out of its view by that.
#pragma once

#include "views/VFrame.h"

#include <span>
#include <utility>
#include <vector>

namespace oldpack {

class VView : public VFrame {
public:
    using VFrame::VFrame;
    ~VView() override;

    // Makes a frame whose constructor takes this view first.
    template <typename T, typename... Args>
    T& Make(Args&&... inArgs) {
        return *new T(this, std::forward<Args>(inArgs)...);
    }

    std::span<VFrame* const> GetChildren() const { return fChildren; }
    bool IsAncestorOf(const VFrame& inFrame) const;
    void MoveToTop(VFrame& inChild);

    void UpdateOrigin() override;
    bool IsView() const override { return true; }
    void SetHidden(bool inHidden) override;
    void SetEnabled(bool inEnabled) override;
    void ActivateTree(bool inActive) override;
    void IdleTree(bool inPrepare) override;
    void Close() override;
    void DrawTree(VPainter& ioPainter) override;
    bool DispatchClick(VClic& ioClick) override;
    void DispatchWheel(VClic& ioClick) override;
    VFrame* HitTest(const VPoint& inPoint) override;
    VFrame* FindTarget(const VPoint& inPoint, bool inAcceptingOnly) override;
    VFrame* FindDropTarget(VDragDropDragger& ioDrag, const VPoint& inPoint) override;
    VFrame* Clone(VView& inParent, VPainter* inPainter) const override;

protected:
    void CopyFrom(const VFrame& inSource, VPainter* inPainter) override;
    virtual void AddChild(VFrame& inChild) { fChildren.push_back(&inChild); }
    virtual void RemoveChild(VFrame& inChild) { std::erase(fChildren, &inChild); }

private:
    friend class VFrame;

    // Handlers may add and delete frames while they run.
    template <typename Visit>
    void ForEachChild(Visit inVisit);
    void SubtractChildrenAbove(const VFrame& inChild, VRegion& ioRegion) const;

    std::vector<VFrame*> fChildren;
};

} // namespace oldpack
