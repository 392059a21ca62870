// The root of a tree of frames: a window of the desktop. It makes one of its own, for bars, lists and dialogs, or
// stands for a window of the host in which an area lies:
//
//     VWindow window(&area, {.kind = platform::WindowKind::kFloating, .bounds = {0, 0, 200, 30}});
//     window.Make<VToolBar>(...);
//     window.SetVisible(true);
//
// Its bounds are those of its content on the desktop. A single child fills it.
#pragma once

#include "controls/VFocusMgr.h"
#include "graphics/VPainter.h"
#include "views/VMouseTracker.h"
#include "views/VView.h"

#include "Platform/desktop/Events.h"

namespace oldpack {

class VWindow : public VView, public VFocusOwner, private platform::WindowClient {
public:
    // The owner answers messages and commands that the window doesn't know; null for none.
    VWindow(VFrame* inOwner, const platform::WindowSetup& inSetup);
    VWindow(VFrame* inOwner, platform::WindowRef inHostWindow);
    ~VWindow() override;

    static VWindow* Find(platform::WindowRef inWindow); // the newest on it; null for none

    platform::Window* GetDesktopWindow() const { return platform::Desktop::Current().FindWindow(fWindow); }
    platform::WindowRef GetWindowRef() const { return fWindow; }
    bool IsOwn() const { return fOwnWindow != nullptr; }
    void BringToFront();
    // Draws what waits for an update. Loops that follow the mouse do, as no update comes meanwhile.
    void DrawWaiting();

    // Frames elsewhere may share the keyboard with it: a bar's fields with the area below.
    void SetFocusManager(VFocusMgr* inManager); // null: its own again

    // As a frame. A window of the host stays where it is.
    void SetPosition(int32_t inX, int32_t inY, VRedraw inRedraw) override;
    void SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) override;
    void UpdateOrigin() override; // asks the desktop where it is now
    void SetVisible(bool inVisible) override;
    void SetTitle(const VString& inTitle) override;
    VWindow* GetParentWindow() const override { return const_cast<VWindow*>(this); }
    platform::Port* GetWindowPort() const override;
    VPoint GetWindowPosition() const override;
    bool HasGrowBox() const override { return false; } // the desktop's frames have their own
    bool IsWindowActive() const override;
    VRegion GetVisibleRegion() const override { return VRect(0, 0, GetWidth(), GetHeight()); }
    void Draw(VPainter&) override {}
    void InvalidateWindowRect(const VRect& inWindowRect, bool inIsDrawn) override;
    void PresentWindowRect(const VRect& inWindowRect) override;
    void RequestRedrawRect(const VRect& inWindowRect) override { InvalidateWindowRect(inWindowRect, false); }
    VPainter* GetPainter() override;
    void ReleasePainter() override;
    VFocusMgr* GetFocusManager() const override {
        return fSharedFocusMgr ? fSharedFocusMgr : const_cast<VFocusMgr*>(&fFocusMgr);
    }
    void GainFocus() override; // the window becomes active
    void LoseFocus(VFrame* inNext) override;
    KeyAnswer KeyDown(VKeySwitch& ioKey) override { return GetFocusManager()->HandleKeyDown(ioKey, true); }
    bool DispatchClick(VClic& ioClick) override;
    intptr_t ReceiveMessage(VFrame* inSender, int32_t inCode, intptr_t inArgument) override;
    VCommand* GetCommand(int32_t inNumber) const override;
    const VShortcut* GetShortcutForCommand(int32_t inNumber) const override {
        return fOwner ? fOwner->GetShortcutForCommand(inNumber) : nullptr;
    }

protected:
    void FrameGone(VFrame& inFrame) override;
    virtual void CloseRequested() { SetVisible(false); } // by its close box
    virtual void BoundsChanged() {}                      // the user has moved or resized it

    void HandleEvent(const platform::Event& inEvent) override; // of a window of its own

private:
    void Register();
    void FillWithChild(VRedraw inRedraw);
    void DrawUpdate();

    std::unique_ptr<platform::Window> fOwnWindow; // null for one of the host
    platform::WindowRef fWindow = 0;
    VFrame* fOwner;
    VFocusMgr fFocusMgr{*this};
    VFocusMgr* fSharedFocusMgr = nullptr;
    VMouseTracker fMouse;
    std::unique_ptr<VScreenPainter> fPainter;
    platform::Region fClipBefore; // of the port that it draws in
    bool fPainterInUse = false;
};

} // namespace oldpack
