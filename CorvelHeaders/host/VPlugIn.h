// An area that is worked with: on a form that takes input, or made by a command, without a window. Its bars, its
// commands and its focus are its own; the plug-in puts its document into the client view.
#pragma once

#include "controls/VCommand.h"
#include "controls/VDockView.h"
#include "controls/VFocusMgr.h"
#include "controls/VKeySwitch.h"
#include "host/VBarLayout.h"
#include "host/VFormArea.h"
#include "views/VDragDrop.h"
#include "views/VWindow.h"

namespace oldpack {

class VExpandedWindow;

class VPlugIn : public VDockView, public VFormArea, public VFocusOwner {
public:
    explicit VPlugIn(int32_t inRoutine); // made by a command
    VPlugIn(int32_t inRoutine, const QoAreaBlock& inBlock);
    ~VPlugIn() override;

    void HandleAreaEvent(QoAreaBlock& ioBlock) override;
    bool IsClosed() const override { return IsClosing(); }
    void Close() override;

    VCommandMgr& GetCommandMgr() { return fCommandMgr; }
    void LoadCommands(); // with their shortcuts
    const VShortcut* GetShortcutForCommand(int32_t inCommand) const override;
    void UpdateEditCommands(bool inForce);
    virtual void UpdateCommands() { UpdateEditCommands(false); } // before keys reach them

    // Its bars, as the user has left them in areas of that name. Their layout may have commands of its own, too.
    void LoadBars();
    void SaveBars();

    // An area on a table's form that is smaller shows nothing but a caption.
    void SetMinimumSize(int32_t inWidth, int32_t inHeight);
    bool IsBelowMinimumSize() const;

    // In a window of its own, with its menus; one area at a time. Areas that fill a form without a table have no use
    // for it. A click on a caption expands its area.
    void RequestExpandedWindow();
    void ReturnFromExpandedWindow();
    bool IsExpanded() const { return fExpandedWindow != nullptr; }

    // As a frame.
    VCode GetKindCode() const override { return "PLUG"_code; }
    void SetTitle(const VString& inTitle) override;
    void UpdateOrigin() override;
    void DrawTree(VPainter& ioPainter) override;
    void RequestRedrawRect(const VRect& inWindowRect) override;
    VRegion GetVisibleRegion() const override;
    VPainter* GetPainter() override;
    void ReleasePainter() override;
    bool DispatchClick(VClic& ioClick) override;
    VFocusMgr* GetFocusManager() const override { return const_cast<VFocusMgr*>(&fFocusMgr); }
    bool HasFocus() const override { return fFocusMgr.IsActive(); }
    void SetFocusable(bool inFocusable) override { fCanBeEntered = inFocusable; }
    bool CanTakeFocus() const override { return IsShown() && fCanBeEntered; }
    bool CanFocusLeave() override { return fFocusMgr.CanFocusLeave(); }
    void GainFocus() override;
    void LoseFocus(VFrame* inNext) override;
    intptr_t ReceiveMessage(VFrame* inSender, int32_t inCode, intptr_t inArgument) override;
    VCommand* GetCommand(int32_t inNumber) const override { return fCommandMgr.FindCommand(inNumber); }

protected:
    // What the plug-in does at the host's events.
    virtual void ReloadCommands() {}
    virtual void CloseArea() {}                            // it will be closed
    virtual bool CanClose(bool inMayStay) { return true; } // asks, perhaps
    virtual void EnterExpandedWindow() {}                  // it is there now
    virtual void LeaveExpandedWindow() {}                  // it is back on its form
    virtual void FillDrag(VDragDropDragger& ioDrag) {}     // with what its user drags out of it
    virtual void DrawCaption(VPainter& ioPainter, const VPoint& inSize) {}
    virtual bool IsCommandDisabled(int32_t inCommand) const { return false; } // by a program; the host may get its keys
    virtual bool AnswerQuery(int32_t inWhen, int32_t inMessage) { return false; } // of a host that knows this area
    virtual bool DoAction(VFrame* inSender, int32_t inCommand, intptr_t inArgument) { return true; }

    // Its part of VEditCommands, and whether the focused frame or the area itself has undo.
    struct EditState {
        uint32_t commands = 0, undo = 0;
    };
    EditState GetEditState();

    void FrameGone(VFrame& inFrame) override;
    void FocusWillChange() override { IdleTree(true); }
    bool MayTakeFocus() override;

private:
    VBarLayout& GetBarLayout(); // made when it is first needed
    void HandleEvent(QoAreaBlock& ioBlock);
    bool HandleFormEvent(const QoAreaBlock& inBlock); // while it is elsewhere; true: that was all
    void Open(QoEventRecord& ioEvent);
    void LoadDocument();
    void ScheduleRedraw();
    bool AgreesToClose(bool inMustClose);
    void RequestClose(QoEventRecord& ioEvent);
    void HandleIdle();
    void HandleActivation(const QoAreaBlock& inBlock, bool inActive);
    void HandleClick(QoEventRecord& ioEvent);
    void HandleMouseMove(const QoEventRecord& inEvent);
    void HandleDrag(QoEventRecord& ioEvent);
    void HandleKey(QoEventRecord& ioEvent);
    void HandleText(const QoEventRecord& inEvent);
    KeyAnswer TypeKey(VKeySwitch& ioKey);
    KeyAnswer RunShortcut(const VKeySwitch& inKey);
    bool OpenMenuByKey(const QoEventRecord& inEvent);
    void HandleEditCommand(int32_t inCommand);
    void DrawArea(const QoAreaBlock& inBlock);
    void FollowBounds(const QoAreaBlock& inBlock);

    VFocusMgr fFocusMgr{*this};
    VCommandMgr fCommandMgr;
    VChainListPtrOf<VShortcut*> fShortcuts;
    std::unique_ptr<VBarLayout> fBarLayout; // null without bars
    std::unique_ptr<VPainter> fPainter;
    std::unique_ptr<VWindow> fWindow; // the host's, as the area's parent; null without one
    VMouseTracker fMouse;
    VDropTracker fDrop;
    std::unique_ptr<VExpandedWindow> fExpandedWindow; // while it is there
    bool fHadMenus = false;                           // on its form, before that
    bool fPainterInUse = false;
    bool fCanBeEntered = false;
    bool fAsksToClose = false;
    int32_t fMinimumWidth = 0, fMinimumHeight = 0;
    VRegion fToRedraw; // at the idle event after fRedrawTime
    int64_t fRedrawTime = 0;
};

} // namespace oldpack
