// An area and a view that remember what a document told them.
#pragma once

#include "document/xVergoDocument.h"

struct FakeView : xVergoView {
    void SetContentSize(int32_t inWidth, int32_t inHeight) override { width = inWidth, height = inHeight; }
    void Redraw(xVergoRedraw) override { bands.push_back({0, INT32_MAX}); }
    void RedrawBand(int32_t inTop, int32_t inBottom, xVergoRedraw) override { bands.push_back({inTop, inBottom}); }
    void ShowRulers(bool inHorizontal, bool inVertical) override { rulers = inHorizontal + 2 * inVertical; }
    void ShowScrollBars(bool, bool) override {}
    void ShowSplitAreas(bool, bool) override {}
    void UpdateRulers(double, bool inPageChanged) override { pageChanges += inPageChanged; }

    std::pair<int32_t, int32_t> TakeBand() {
        const auto band = bands.empty() ? std::pair(0, 0) : bands.back();
        bands.clear();
        return band;
    }

    int32_t width = 0, height = 0, rulers = 0, pageChanges = 0;
    std::vector<std::pair<int32_t, int32_t>> bands;
};

struct FakeOwner : xVergoOwner {
    bool IsOffscreen() const override { return offscreen; }
    bool IsShown() const override { return true; }
    bool IsBelowMinimumSize() const override { return false; }
    bool IsEnterable() const override { return enterable; }
    void UpdateAllCommands() override { commandUpdates++; }
    void UpdatePopups() override {}
    void StyleSheetsChanged() override {}
    void ZoomChanged(double) override {}
    void PageSetupChanged() override {}
    void TitleChanged() override {}
    void SetMinimumSize(int32_t, int32_t) override {}
    void Invalidate() override {}
    void ShowCaret(const xVergoCaretPlace* inPlace) override {
        caret.reset();
        if (inPlace) caret = *inPlace;
    }
    void ScrollToCaret(const xVergoCaretPlace&) override {}
    void ScheduleSpellCheck() override { spellChecks++; }
    void ShowBar(int32_t, bool, bool) override {}
    bool IsBarShown(int32_t) const override { return false; }
    void ArrangeBars() override {}
    bool HasBackground() const override { return false; }
    void SetBackground(bool) override {}
    std::function<void(int32_t)> NewProgress(int32_t, int32_t) override { return nullptr; }
    bool CallEventMethod(int32_t inEvent, int32_t) override { return events.push_back(inEvent), false; }
    bool CanClose() override { return true; }
    void AskRepair() override {}
    bool EditHyperlink(xVergoHyperlink&) override { return false; }
    void FollowMethod(const xVergoHyperlink&) override {}
    bool EditPicture(xVergoPictureObject&, std::unique_ptr<xVergoExpression>&) override { return false; }
    bool EditPicture(xVergoPictureInPage& ioPicture, std::unique_ptr<xVergoExpression>&) override {
        ioPicture.behind = true;
        return true;
    }
    bool TrackPicture(const oldpack::VClic&, int32_t inHorizontalEdge, int32_t inVerticalEdge,
                      oldpack::VRect& ioRect) override {
        edges = {inHorizontalEdge, inVerticalEdge};
        ioRect = tracked;
        return true;
    }
    void GetAreaName(oldpack::VString&) const override {}

    bool offscreen = false, enterable = true;
    int32_t commandUpdates = 0, spellChecks = 0;
    std::optional<xVergoCaretPlace> caret;
    std::vector<int32_t> events;
    std::pair<int32_t, int32_t> edges;
    oldpack::VRect tracked; // what the user pulls a picture to
};
