// The base of everything that is drawn on screen: a rectangle placed inside a view. Frames make a tree. What a frame
// doesn't know itself (its window, its focus manager, its commands) it asks of its parent; the tree's root answers.
// Without a window, all of it works the same, only nothing is drawn.
//
// Three kinds of coordinates: a frame's own begin at its top left corner, its bounds are in those of its parent, its
// origin is in the window's.
#pragma once

#include "core/VString.h"
#include "graphics/VRegion.h"

#include <memory>
#include <optional>

namespace platform {
class Port;
}

namespace oldpack {

class VClic;
class VCommand;
class VDragDropDragger;
class VFocusMgr;
class VKeySwitch;
class VLookHandler;
class VPainter;
class VShortcut;
class VView;
class VWindow;
struct VDragDropProperties;

enum VRedraw : uint8_t {
    kNoRedraw,
    kRedrawLater,  // with the window's next update
    kRedrawNow,    // in one piece, through the painter's buffer
    kRedrawMerged, // later, together with what else the area collects
};

// What frames tell their parents, beside the numbers of commands (above 0), by which controls have them carried out.
enum VFrameMessage : int32_t {
    kDialogOpens = -998, // a modal one, over the receiver's window
    kDialogClosed = -997,
    kFloatingBarClosed = -994, // by its box; the argument is its resource
    kGripPressed = -992,       // that of a bar; the argument points to the VClic
    kBarsChanged = -970,       // other bars are shown
};

// What the focused frame can do with the edit commands, command 1 in the lowest bit.
enum VEditCommands : uint32_t {
    kCanUndo = 0x01,
    kCanRedo = 0x02,
    kCanCut = 0x04,
    kCanCopy = 0x08,
    kCanPaste = 0x10,
    kCanClear = 0x20,
    kCanSelectAll = 0x40,
};

// What the first two are called: the library's list of strings.
constexpr int16_t kUndoNames = 9002;
enum VUndoName : int32_t { kUndoName = 1, kRedoName, kCannotUndoName, kCannotRedoName };

class VFrame : public VObject {
public:
    explicit VFrame(VView* inParent = nullptr); // as large as the parent
    VFrame(VView* inParent, const VRect& inBounds);
    ~VFrame() override;
    VFrame(const VFrame&) = delete;
    VFrame& operator=(const VFrame&) = delete;

    // Its place.
    VView* GetParent() const { return fParent; }
    const VRect& GetBounds() const { return fBounds; }
    int32_t GetWidth() const { return fBounds.width; }
    int32_t GetHeight() const { return fBounds.height; }
    VPoint GetOrigin() const { return fOrigin; }
    VRect GetWindowBounds() const { return {fOrigin.x, fOrigin.y, fBounds.width, fBounds.height}; }
    VPoint GetScreenOrigin() const;
    // Its own coordinates for a point of the window or the desktop; those of its content when it scrolls.
    VPoint FromWindow(const VPoint& inPoint) const;
    VPoint FromScreen(const VPoint& inPoint) const;
    VPoint GetMouseLocal() const;
    virtual void SetPosition(int32_t inX, int32_t inY, VRedraw inRedraw);
    virtual void SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw);
    void SetBoundsRect(const VRect& inBounds, VRedraw inRedraw = kRedrawLater);
    virtual void UpdateOrigin(); // after the parent has moved or scrolled
    virtual bool Contains(const VPoint& inPoint) const { return fBounds.Contains(inPoint); }        // in the parent
    bool ContainsLocalPoint(const VPoint& inPoint) const { return fBounds.ContainsLocal(inPoint); } // in its own
    bool Overlaps(const VFrame& inOther) const { return fBounds.Intersects(inOther.fBounds); }
    int32_t CompareByPosition(const VFrame& inOther) const; // in reading order: -1 before it, 1 behind it
    virtual VPoint GetScrollOffset() const { return {}; }   // by which its children are moved up and to the left
    void SetParent(VView* inParent);
    // A copy inside another view. Each class that is copied makes one of its own kind; the painter measures.
    virtual VFrame* Clone(VView& inParent, VPainter* inPainter) const;

    // Has the nearest scroller around it show what lies further to the right and down, or back.
    virtual void RequestScroll(int32_t inDX, int32_t inDY);

    // Its window. All of these are the parent's answers.
    virtual VWindow* GetParentWindow() const;
    virtual platform::Port* GetWindowPort() const;
    virtual VPoint GetWindowPosition() const; // on the screen
    virtual bool HasGrowBox() const;          // the window has, in its corner
    bool TouchesGrowBox() const;
    virtual bool IsWindowActive() const;

    // What it is, and whether it can be seen and used.
    virtual VCode GetKindCode() const { return 0; }
    virtual bool IsView() const { return false; }
    int32_t GetResourceID() const { return fResourceID; } // of what it was made from
    void SetResourceID(int32_t inID) { fResourceID = inID; }
    virtual void SetVisible(bool inVisible);
    bool IsVisible() const { return fVisible; }
    virtual bool IsShown() const { return fVisible && !fHidden; } // and so are its ancestors
    virtual void SetHidden(bool inHidden) { fHidden = inHidden; }
    virtual void SetEnabled(bool inEnabled) { fEnabled = inEnabled; }
    bool IsEnabled() const { return fEnabled; }
    virtual void SetTitle(const VString& inTitle);
    const VString& GetTitle() const { return fTitle; }
    virtual void Activate(bool inActive) {} // its window was
    virtual void ActivateTree(bool inActive) { Activate(inActive); }
    virtual void Idle(bool inPrepare) {} // before an event (true), or when there is nothing to do
    virtual void IdleTree(bool inPrepare) { Idle(inPrepare); }
    virtual void Close() { fClosing = true; } // before it is deleted
    bool IsClosing() const { return fClosing; }

    // Drawing. A look of kInheritedLook is the parent's.
    static constexpr int16_t kInheritedLook = -2;
    void SetLookKind(int16_t inKind) { fLookKind = inKind; }
    int16_t GetLookKind() const { return fLookKind; }
    int16_t GetResolvedLook() const; // kInheritedLook when no parent has one either
    VLookHandler& GetLookHandler() const;
    void SetDrawThroughParent(bool inThrough) { fDrawThroughParent = inThrough; } // it doesn't cover its background
    virtual void Draw(VPainter& ioPainter);
    virtual void DrawTree(VPainter& ioPainter);
    // An element of the look, over the whole frame or a part of it.
    void DrawFramedTextBox(VPainter& ioPainter, int32_t inElement, int32_t inState, const VString* inLabel = nullptr,
                           intptr_t inInfo = 0) const;
    void DrawFramedTextBoxInRect(VPainter& ioPainter, int32_t inElement, int32_t inState, const VRect& inRect,
                                 const VString* inLabel = nullptr, intptr_t inInfo = 0) const;
    virtual void Redraw(VRedraw inWhen);
    void RedrawRect(const VRect& inRect, VRedraw inWhen);
    void RedrawRegion(const VRegion& inWindowRegion, VRedraw inWhen); // as far as it lies inside
    virtual void RequestRedrawRect(const VRect& inWindowRect);        // for kRedrawMerged
    virtual void InvalidateWindowRect(const VRect& inWindowRect, bool inIsDrawn);
    virtual void PresentWindowRect(const VRect& inWindowRect); // shows what was drawn there outside of an update
    virtual VRegion GetVisibleRegion() const; // what neither parents nor frames above it cover, in the window
    // Moves its pixels and answers what has to be drawn anew, in the window. Nothing else then has to be.
    VRegion Scroll(int32_t inDX, int32_t inDY);
    // The window's one painter, to be given back; see StPainter. Null without a window, and while it is in use.
    virtual VPainter* GetPainter();
    virtual void ReleasePainter();

    // Mouse and keys. The answers tell whether a click was handled, and where a key goes from here.
    enum KeyAnswer : int32_t { kKeyHandled = 0, kKeyPassedOn, kTabLeaves, kShiftTabLeaves };
    virtual bool DispatchClick(VClic& ioClick);
    virtual void DispatchWheel(VClic& ioClick) { WheelStep(ioClick); }
    virtual bool MouseDown(VClic& ioClick) { return false; }
    virtual bool MouseUp(VClic& ioClick) { return false; }
    virtual bool ContextClick(VClic& ioClick) { return false; }
    virtual bool ContextMouseUp(VClic& ioClick) { return false; }
    virtual void WheelStep(VClic& ioClick);
    virtual KeyAnswer KeyDown(VKeySwitch& ioKey) { return kKeyPassedOn; }
    virtual void KeyUp() {}
    virtual void ComposeText(const VString& inText, int32_t inCaret) {} // an input method's, until it is final or empty

    // The mouse over the frame, with or without a button down. Cursors are those of VCursor.h.
    virtual void MouseMoved(const VPoint& inPoint, bool inEntered);
    virtual void MouseMovedWithin(const VPoint& inPoint) { AdjustCursor(inPoint); }
    virtual void MouseLeft() {}
    virtual bool TracksMouseWhileDown() const { return false; }
    virtual void MouseDragged(VClic& ioClick) {}
    virtual void AdjustCursor(const VPoint& inPoint);
    void SetCursorID(int32_t inID) { fCursorID = inID; }
    virtual int32_t GetCursorID() const { return fCursorID; }

    // What lies at a point of its own. Frames that accept no target let clicks through.
    virtual VFrame* HitTest(const VPoint& inPoint);
    virtual VFrame* FindTarget(const VPoint& inPoint, bool inAcceptingOnly);
    void SetAcceptsTarget(bool inAccepts) { fAcceptsTarget = inAccepts; }
    bool AcceptsTarget() const { return fAcceptsTarget; }

    // Drops (see VDragDrop.h). Points are its own.
    virtual const VDragDropProperties* GetDragDropProperties() const { return nullptr; } // null takes none
    virtual VFrame* FindDropTarget(VDragDropDragger& ioDrag, const VPoint& inPoint);
    virtual bool CanAcceptDrop(VDragDropDragger& ioDrag, const VPoint& inPoint);
    virtual void DragOver(VDragDropDragger& ioDrag, const VPoint& inPoint) {}
    virtual void DragLeft() {}
    virtual void ReceiveDrop(VDragDropDragger& ioDrag, const VPoint& inPoint) {}

    // The keyboard focus (see VFocusMgr.h).
    virtual VFocusMgr* GetFocusManager() const; // the parent's answer
    virtual void SetFocusable(bool inFocusable);
    virtual bool HasFocus() const; // its manager knows
    virtual bool CanTakeFocus() const { return IsShown() && fFocusable; }
    virtual bool CanFocusLeave() { return true; }
    virtual bool RequestFocus(); // whether it has it now
    virtual void GainFocus();
    virtual void LoseFocus(VFrame* inNext);
    virtual void FocusChanged(VFrame* inOld, VFrame* inNew) {} // for those that listen; the old one may be ending

    // Editing, for the frame that has the focus.
    virtual uint32_t GetEditCommandsMask() const { return 0; } // VEditCommands
    virtual bool AcceptsScrapFlavour(VCode inType) const { return false; }
    virtual bool HandlesUndo() const { return false; } // otherwise the area's stands for it
    virtual void GetUndoName(VString& outName) const;  // of what undo would take back
    virtual void GetRedoName(VString& outName) const;
    virtual void MarkModified() {}

    // Messages and commands go up to whoever knows them.
    virtual intptr_t ReceiveMessage(VFrame* inSender, int32_t inCode, intptr_t inArgument);
    virtual VCommand* GetCommand(int32_t inNumber) const;
    virtual const VShortcut* GetShortcutForCommand(int32_t inNumber) const; // null for none
    // Of the command with a number. One that doesn't exist has the state 0 and no name or value.
    uint8_t GetCommandState(int32_t inNumber) const;
    void GetCommandName(int32_t inNumber, VString& outName) const;
    int32_t GetCommandLong(int32_t inNumber) const;
    void GetCommandString(int32_t inNumber, VString& outText) const;
    void SetCommandState(int32_t inNumber, uint8_t inState, VRedraw inWhen = kRedrawLater);
    void SetCommandName(int32_t inNumber, const VString& inName);
    void SetCommandLong(int32_t inNumber, int32_t inValue, VRedraw inWhen = kRedrawLater);
    void SetCommandValue(int32_t inNumber, const VString& inText, VRedraw inWhen = kRedrawLater);

protected:
    virtual void CopyFrom(const VFrame& inSource, VPainter* inPainter);
    // Tells the ancestors that a frame leaves them, whether it ends or moves.
    virtual void FrameGone(VFrame& inFrame);

    VView* fParent;
    VRect fBounds;
    VPoint fOrigin;
    bool fVisible = true;
    bool fHidden = false; // an ancestor is invisible
    bool fEnabled = true;

private:
    friend class VFrameRef;
    friend class VView;

    bool DrawNow(const VRegion& inVisible);

    bool fFocusable = false;
    bool fAcceptsTarget = true;
    bool fClosing = false;
    bool fDrawThroughParent = false;
    int16_t fLookKind = kInheritedLook;
    int32_t fCursorID = 0;
    int32_t fResourceID = 0;
    VText fTitle;
    std::shared_ptr<VFrame*> fSelf; // for VFrameRef
};

// Remembers a frame that may be gone after any call that runs the code of others.
class VFrameRef {
public:
    VFrameRef() = default;
    explicit VFrameRef(VFrame& inFrame);

    VFrame* Get() const { // null when it is gone
        const std::shared_ptr<VFrame*> frame = fFrame.lock();
        return frame ? *frame : nullptr;
    }

private:
    std::weak_ptr<VFrame*> fFrame;
};

// Takes the painter for a scope, to draw in the frame's coordinates; those of its content when it scrolls.
class StPainter {
public:
    explicit StPainter(VFrame& inFrame);
    StPainter(const StPainter&) = delete;
    StPainter& operator=(const StPainter&) = delete;
    ~StPainter();

    explicit operator bool() const { return fPainter; }
    VPainter* operator->() const { return fPainter; }
    VPainter& operator*() const { return *fPainter; }

private:
    VFrame& fFrame;
    VPainter* fPainter;
};

} // namespace oldpack
