// The area in which a document is shown and edited, or kept in memory for a host program.
#pragma once

#include "area/xVergoArea.h"
#include "area/xVergoCommandStates.h"
#include "core/VBlob.h"
#include "document/xVergoFindReplace.h"
#include "host/VArea.h"

class xVergoPlugIn : public oldpack::VArea, public xVergoArea, private xVergoOwner {
public:
    xVergoPlugIn();

    xVergoDocument& GetDocument() override { return fDocument; }

    // Menu and tool bar commands. Answers a code; kNotRun for a number that stands for nothing. The host's methods are
    // asked first, unless it is a host program that runs the command.
    int32_t ExecuteCommand(int32_t inCommand);
    oldpack::VCommandMgr& GetCommandMgr() { return fCommandMgr; }
    xVergoCommandStates& GetCommandStates() { return fCommandStates; }

    xVergoFindReplaceParameters& GetSearch() { return fSearch; } // what "Find Next" looks for
    // A variable that the last drop carried, the first or the second one; null for none. Only views take drops.
    const oldpack::VPointer* GetDropPointer(int32_t inWhich) const { return nullptr; }

    void HandleAreaEvent(QoAreaBlock&) override {}
    void Close() override {}

private:
    // For its document.
    bool IsOffscreen() const override { return true; }
    bool IsShown() const override { return false; }
    bool IsBelowMinimumSize() const override { return false; }
    bool IsEnterable() const override { return true; }
    void UpdateAllCommands() override {}
    void UpdatePopups() override {}
    void StyleSheetsChanged() override {}
    void ZoomChanged(double) override {}
    void PageSetupChanged() override;
    void TitleChanged() override {}
    void SetMinimumSize(int32_t, int32_t) override {}
    void Invalidate() override {}
    void ShowCaret(const xVergoCaretPlace*) override {}
    void ScrollToCaret(const xVergoCaretPlace&) override {}
    void ScheduleSpellCheck() override {}
    void ShowBar(int32_t, bool, bool) override {}
    bool IsBarShown(int32_t) const override { return false; }
    void ArrangeBars() override {}
    bool HasBackground() const override { return false; }
    void SetBackground(bool) override {}
    std::function<void(int32_t)> NewProgress(int32_t, int32_t) override { return nullptr; }
    bool CallEventMethod(int32_t inEvent, int32_t inArgument) override;
    bool CanClose() override { return true; }
    void AskRepair() override {}
    bool EditHyperlink(xVergoHyperlink&) override { return false; }
    void FollowMethod(const xVergoHyperlink&) override {}
    bool EditPicture(xVergoPictureObject&, std::unique_ptr<xVergoExpression>&) override { return false; }
    bool EditPicture(xVergoPictureInPage&, std::unique_ptr<xVergoExpression>&) override { return false; }
    bool TrackPicture(const oldpack::VClic&, int32_t, int32_t, oldpack::VRect&) override { return false; }
    void GetAreaName(oldpack::VString&) const override {}

    xVergoDocument fDocument{this};
    oldpack::VCommandMgr fCommandMgr;
    xVergoCommandStates fCommandStates{fCommandMgr};
    xVergoFindReplaceParameters fSearch;
};
