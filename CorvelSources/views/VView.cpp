/*
 * Holds child frames and passes drawing, state changes and mouse events down to them. The order of
 * the child list is the stacking order: the last child is drawn last and lies in front, so
 * searches for what lies at a point go through a reversed copy. The view owns its children, and
 * deleting a child takes it off the list. Where a handler may delete frames, references that
 * notice this are kept in place of bare pointers.
 */
#include "views/VView.h"

#include "controls/VClic.h"
#include "graphics/VPainter.h"

#include <algorithm>

namespace oldpack {

VView::~VView() {
    while (!fChildren.empty()) delete fChildren.front(); // it leaves the list by itself
}

// Children are closed and deleted while the view is still whole, and its own closing comes last.
// The loop ends because a deleted child leaves the list.
void VView::Close() {
    while (!fChildren.empty()) {
        VFrame* child = fChildren.front();
        child->Close();
        delete child;
    }
    VFrame::Close();
}

VFrame* VView::Clone(VView& inParent, VPainter* inPainter) const {
    VView& copy = inParent.Make<VView>();
    copy.CopyFrom(*this, inPainter);
    return &copy;
}

void VView::CopyFrom(const VFrame& inSource, VPainter* inPainter) {
    VFrame::CopyFrom(inSource, inPainter);
    // inSource must be a view, as the cast is not checked. The child makes its own copy, so a
    // VViewSplitter, for one, is cloned by its own rules.
    for (const VFrame* child : static_cast<const VView&>(inSource).fChildren) child->Clone(*this, inPainter);
}

bool VView::IsAncestorOf(const VFrame& inFrame) const {
    // The search starts at the parent, so a view is not its own ancestor.
    const VView* parent = inFrame.GetParent();
    while (parent && parent != this) parent = parent->GetParent();
    return parent;
}

void VView::MoveToTop(VFrame& inChild) {
    const auto child = std::ranges::find(fChildren, &inChild);
    // Rotating keeps the order of the others: moving a to the top turns a, b, c into b, c, a.
    if (VCHECK(child != fChildren.end())) std::rotate(child, child + 1, fChildren.end());
}

// ---- Passed down ----

// A copy: what they do may change the children, and a new frame may lie where an old one did.
static std::vector<VFrameRef> Remember(const std::vector<VFrame*>& inChildren) {
    std::vector<VFrameRef> children;
    for (VFrame* child : inChildren) children.emplace_back(*child);
    return children;
}

template <typename Visit>
void VView::ForEachChild(Visit inVisit) {
    // A visit may delete this view, or delete children or move them to another parent. The view is
    // checked before its members are used again, and a child that has left is passed over.
    // Children added meanwhile are not visited.
    const VFrameRef self(*this);
    for (const VFrameRef& child : Remember(fChildren)) {
        if (!self.Get()) return;
        if (child.Get() && child.Get()->GetParent() == this) inVisit(*child.Get());
    }
}

void VView::UpdateOrigin() {
    VFrame::UpdateOrigin();
    for (VFrame* child : fChildren) child->UpdateOrigin();
}

void VView::SetHidden(bool inHidden) {
    VFrame::SetHidden(inHidden);
    // The children get the view's resulting state, not the argument: if the view is still not
    // shown after being revealed, they stay hidden.
    for (VFrame* child : fChildren) child->SetHidden(!IsShown());
}

void VView::SetEnabled(bool inEnabled) {
    VFrame::SetEnabled(inEnabled);
    Redraw(kRedrawLater);
    for (VFrame* child : fChildren) child->SetEnabled(inEnabled);
}

void VView::ActivateTree(bool inActive) {
    Activate(inActive);
    ForEachChild([&](VFrame& child) { child.ActivateTree(inActive); });
}

void VView::IdleTree(bool inPrepare) {
    if (!IsShown()) return;
    const VFrameRef self(*this);
    Idle(inPrepare);
    // Idle may have deleted the view, so the reference is asked before the children are touched.
    if (self.Get()) ForEachChild([&](VFrame& child) { child.IdleTree(inPrepare); });
}

// ---- Drawing ----

void VView::DrawTree(VPainter& ioPainter) {
    if (!IsShown() || !ioPainter.IsFrameVisible(*this)) return;
    const int32_t look = GetLookKind() == kInheritedLook ? ioPainter.GetLook() : GetLookKind();
    ioPainter.PushClip(false);
    ioPainter.ClipToRect(*this, nullptr, true);
    ioPainter.SetLook(look);
    const VPoint scrolled = GetScrollOffset();
    ioPainter.PushOrigin(-scrolled.x, -scrolled.y);
    Draw(ioPainter);
    for (VFrame* child : fChildren) {
        if (!child->IsShown()) continue;
        ioPainter.PushOrigin(child->GetBounds().left, child->GetBounds().top);
        // Set anew for each child, since the one drawn before may have left another look in the
        // painter.
        ioPainter.SetLook(look);
        child->DrawTree(ioPainter);
        ioPainter.PopOrigin();
    }
    ioPainter.PopOrigin();
    ioPainter.SetLook(look);
    ioPainter.PopClip();
}

// A copy: what they do may change the children.
static std::vector<VFrame*> FrontFirst(const std::vector<VFrame*>& inChildren) {
    return {inChildren.rbegin(), inChildren.rend()};
}

void VView::SubtractChildrenAbove(const VFrame& inChild, VRegion& ioRegion) const {
    for (const VFrame* above : FrontFirst(fChildren)) {
        // Coming from the front, the walk ends at the child itself, because those behind it cannot
        // cover it.
        if (above == &inChild || ioRegion.IsEmpty()) return;
        if (above->IsShown()) ioRegion.Difference(above->GetWindowBounds());
    }
}

// ---- What lies at a point: the front comes first ----

// A point of the view, in the coordinates of what lies in it.
static VPoint MovedInto(const VFrame& inChild, const VPoint& inPoint) {
    // The scroll offset turns the point into content coordinates, then the child's corner is
    // subtracted: x 10 in a view scrolled by 50 becomes 20 in a child whose left is 40.
    const VPoint scrolled = inChild.GetParent()->GetScrollOffset();
    return {inPoint.x + scrolled.x - inChild.GetBounds().left, inPoint.y + scrolled.y - inChild.GetBounds().top};
}

static bool IsOver(const VFrame& inChild, const VPoint& inPoint) {
    const VPoint scrolled = inChild.GetParent()->GetScrollOffset();
    // The child's bounds lie in the parent's content, so the offset is added but the corner is not
    // subtracted.
    return inChild.IsShown() && inChild.Contains({inPoint.x + scrolled.x, inPoint.y + scrolled.y});
}

static VClic MovedInto(const VFrame& inChild, const VClic& inClick) {
    VClic click = inClick;
    const VPoint where = MovedInto(inChild, static_cast<const VPoint&>(inClick));
    click.SetPosition(where.x, where.y);
    return click;
}

// Its handlers have the coordinates of its content.
static VClic MovedIntoContent(const VView& inView, const VClic& inClick) {
    VClic click = inClick;
    click.Offset(inView.GetScrollOffset().x, inView.GetScrollOffset().y);
    return click;
}

VFrame* VView::HitTest(const VPoint& inPoint) {
    if (!VFrame::HitTest(inPoint)) return nullptr;
    for (VFrame* child : FrontFirst(fChildren))
        if (VFrame* found = child->HitTest(MovedInto(*child, inPoint))) return found;
    return this;
}

VFrame* VView::FindTarget(const VPoint& inPoint, bool inAcceptingOnly) {
    if (!IsShown()) return nullptr;
    // A child under the point may decline with null; the search then goes on behind it and ends at
    // the view itself.
    for (VFrame* child : FrontFirst(fChildren))
        if (IsOver(*child, inPoint))
            if (VFrame* found = child->FindTarget(MovedInto(*child, inPoint), inAcceptingOnly)) return found;
    return VFrame::FindTarget(inPoint, inAcceptingOnly);
}

VFrame* VView::FindDropTarget(VDragDropDragger& ioDrag, const VPoint& inPoint) {
    if (!IsShown()) return nullptr;
    for (VFrame* child : FrontFirst(fChildren))
        if (VFrame* found = child->FindDropTarget(ioDrag, MovedInto(*child, inPoint))) return found;
    return VFrame::FindDropTarget(ioDrag, inPoint);
}

bool VView::DispatchClick(VClic& ioClick) {
    const VFrameRef self(*this);
    for (const VFrameRef& remembered : Remember(FrontFirst(fChildren))) {
        VFrame* child = remembered.Get();
        if (!child || child->GetParent() != this || !child->AcceptsTarget() || !IsOver(*child, ioClick)) continue;
        VClic click = MovedInto(*child, ioClick);
        // If the handler deleted the view, the click counts as handled and no member may be
        // touched any more. A child that declines lets the click go on to the next one behind it,
        // and at last to the view's own handler.
        if (child->DispatchClick(click) || !self.Get()) return true;
    }
    VClic click = MovedIntoContent(*this, ioClick);
    return VFrame::DispatchClick(click);
}

void VView::DispatchWheel(VClic& ioClick) {
    // Unlike a click, the wheel goes to the front child under the pointer and stops there. With no
    // child there, the view steps itself.
    for (VFrame* child : FrontFirst(fChildren)) {
        if (!IsOver(*child, ioClick)) continue;
        VClic click = MovedInto(*child, ioClick);
        return child->DispatchWheel(click);
    }
    VClic click = MovedIntoContent(*this, ioClick);
    WheelStep(click);
}

} // namespace oldpack
