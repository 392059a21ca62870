// The area in which a document is shown and edited, or kept in memory for a host program.
#pragma once

#include "area/xVergoArea.h"
#include "document/xVergoDocument.h"
#include "host/VArea.h"

class xVergoPlugIn : public oldpack::VArea, public xVergoArea, private xVergoOwner {
public:
    xVergoPlugIn() : VArea(oldpack::kOffscreenArea) {}

    xVergoDocument& GetDocument() override { return fDocument; }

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
};
