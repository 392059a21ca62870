// The area in which a document is shown and edited, or kept in memory for a host program.
#pragma once

#include "area/xVergoArea.h"
#include "area/xVergoAreaBars.h"
#include "area/xVergoDocMgr.h"
#include "core/VBlob.h"
#include "dialogs/xVergoDialogs.h"
#include "document/xVergoFindReplace.h"
#include "host/VPlugIn.h"
#include "menus/xVergoMenuStates.h"
#include "view/xVergoFrameOwner.h"

class xVergoPlugIn : public oldpack::VPlugIn, public xVergoArea, public xVergoFrameOwner, private xVergoOwner {
public:
    static constexpr int32_t kRoutine = 1; // of all areas

    xVergoPlugIn(); // made by a command
    explicit xVergoPlugIn(const QoAreaBlock& inBlock);
    ~xVergoPlugIn() override;

    xVergoDocument& GetDocument() override { return fDocument; }

    // Menu and tool bar commands. Answers a code; kNotRun for a number that stands for nothing. The host's methods are
    // asked first, unless it is a host program that runs the command.
    int32_t ExecuteCommand(int32_t inCommand, int32_t inArgument = 0) override; // see xVergoMenuTarget
    void UpdateCommands() override; // to what is selected; else it waits until nothing else happens
    uint32_t GetEditCommandsMask() const override;
    bool AcceptsScrapFlavour(oldpack::VCode inType) const override;
    void SetCommandEnabled(int32_t inCommand, bool inEnabled); // for host programs; with what else offers it

    void SetAreaLocked(bool inLock); // for host programs: disables the commands and hides rulers and bars

    xVergoFindReplace& GetSearch() { return fSearch; } // of its dialogs
    // A variable that the last drop carried, the first or the second one; null for none.
    const oldpack::VPointer* GetDropPointer(int32_t inWhich) const { return fDropPointers[size_t(inWhich - 1)].get(); }
    bool HasNewFocus() const override { return fHasNewFocus; }
    bool IsAsked() const override { return fAsked.command != 0; }
    void SetDropInfo(const QoDrag& inDrag) override;

    // As a plug-in area.
    void HandleAreaEvent(QoAreaBlock& ioBlock) override;
    oldpack::VCode GetKindCode() const override;
    bool IsShown() const override { return VPlugIn::IsShown(); }
    void GainFocus() override;
    void LoseFocus(VFrame* inNext) override;
    void Idle(bool inPrepare) override;
    intptr_t ReceiveMessage(VFrame* inSender, int32_t inCode, intptr_t inArgument) override;

protected:
    std::unique_ptr<oldpack::VPlugInDocMgr> CreateDocMgr() override;
    void InitArea(std::span<const uint8_t> inData) override;
    void ReloadCommands() override;
    void CloseArea() override;
    void DrawCaption(oldpack::VPainter& ioPainter, const oldpack::VPoint& inSize) override;
    void EnterExpandedWindow() override;
    void LeaveExpandedWindow() override;
    void GetUndoName(oldpack::VString& outName) const override;
    void GetRedoName(oldpack::VString& outName) const override;
    bool CanClose(bool inMayStay) override { return fDialogs.CanClose(inMayStay); }
    void FillDrag(oldpack::VDragDropDragger& ioDrag) override;
    bool IsCommandDisabled(int32_t inCommand) const override;
    bool DoAction(VFrame* inSender, int32_t inCommand, intptr_t inArgument) override;

private:
    // For its document.
    int32_t GetAreaRef() const override { return GetRef(); }
    bool IsOffscreen() const override { return GetKind() == oldpack::kOffscreenArea; }
    bool IsEnterable() const override { return !fMenuStates.HasLock(xVergoMenuCommand::kAreaLock); }
    void GetAreaName(oldpack::VString& outName) const override { outName.FromString(GetObjectName()); }
    void SetWindowCommands(xVergoLabel inExpandName, bool inCanHideMenus);
    std::optional<oldpack::VPoint> FindInViews(oldpack::VPoint inPoint) override;
    std::optional<oldpack::VRect> ShowSelection() override;
    void DocumentChanged(const xVergoDocumentChange& inChange) override;
    void TitleChanged() override;
    void SetMinimumSize(int32_t inWidth, int32_t inHeight) override;
    void ScheduleSpellCheck() override;
    bool HasBackground() const override { return VPlugIn::HasBackground(); }
    void SetBackground(bool inOn) override { VPlugIn::SetBackground(inOn); }
    xVergoBars& GetAreaBars() override { return fBars; }
    oldpack::VFrame* GetFrame() override { return this; }
    xVergoQuestions& GetQuestions() override { return fDialogs; }
    xVergoRecord& GetRecord() override { return static_cast<xVergoDocMgr&>(GetDocMgr()); }
    bool CallEventMethod(xVergoHostEvent inEvent, int32_t inArgument) override;
    void FollowMethod(const xVergoHyperlink& inLink) override;

    void UpdateEditingLock(); // the document is another one, or was locked or freed
    void LoadStyleSheets();
    void UpdateCommandsLater();

    const struct Remains { // ends when all else of the area has, and gives back what photos took
        ~Remains();
        const VPlugIn& area;
    } fRemains{*this};
    // What a person chose, while the host's methods are asked: when they run it, it is still the person's. So is what
    // he typed into a box, which shows the selection's value again when they look at it.
    struct {
        int32_t command = 0, argument = 0;
        oldpack::VText value{};
    } fAsked;
    bool fHasNewFocus = false;
    bool fWasLeft = false;    // because it closes, as its method has heard already
    int64_t fCommandsDue = 0; // when their states are brought up to date; 0: they are
    int64_t fSpellingDue = 0; // not before
    xVergoDocument fDocument{this};
    xVergoMenuStates fMenuStates{GetCommandMgr()};
    xVergoAreaBars fBars{*this};
    xVergoFindReplace fSearch;
    std::array<std::unique_ptr<oldpack::VPointer>, 2> fDropPointers;
    xVergoDialogs fDialogs{*this, fDocument};
};
