// An area and a view that remember what a document told them.
#pragma once

#include "Platform/desktop/Clock.h"
#include "Platform/desktop/scripted/ScriptedDesktop.h"
#include "document/xVergoGeometry.h"

struct FakeView : xVergoView {
    explicit FakeView(const xVergoDocument& inDocument) : document(inDocument) {}

    // Each kind of change is noted separately. The height is measured again just when the size has
    // changed, and the caret flag counts as 0 or 1.
    void DocumentChanged(const xVergoDocumentChange& inChange) override {
        if (inChange.redraw) bands.emplace_back(inChange.redraw->top, inChange.redraw->bottom);
        if (inChange.size) height = GetDocumentSize(document).y;
        caretMoves += inChange.caret;
    }

    // Gives the latest band and forgets the earlier ones too, so the next call tells of later
    // changes alone. Without a band it gives 0 and 0.
    std::pair<int32_t, int32_t> TakeBand() {
        const auto band = bands.empty() ? std::pair(0, 0) : bands.back();
        bands.clear();
        return band;
    }

    // A reference, so the document has to outlive the view.
    const xVergoDocument& document;
    int32_t height = 0, caretMoves = 0;
    std::vector<std::pair<int32_t, int32_t>> bands;
};

// Is its own bars and questions, so one object collects everything a document asks of its
// surroundings.
struct FakeOwner : xVergoOwner, xVergoBars, xVergoQuestions {
    bool IsOffscreen() const override { return offscreen; }
    bool IsShown() const override { return true; }
    bool IsEnterable() const override { return enterable; }
    void DocumentChanged(const xVergoDocumentChange&) override { changes++; }
    void ScheduleSpellCheck() override { spellChecks++; }
    // The comma notes the event first and then answers false.
    bool CallEventMethod(xVergoHostEvent inEvent, int32_t) override { return events.push_back(inEvent), false; }
    xVergoBars& GetAreaBars() override { return *this; }
    xVergoQuestions& GetQuestions() override { return *this; }
    bool EditPicture(xVergoPictureInPage& ioPicture, std::unique_ptr<xVergoExpression>&) override {
        ioPicture.behind = true;
        return true;
    }

    bool offscreen = false, enterable = true;
    int32_t changes = 0, spellChecks = 0;
    std::vector<xVergoHostEvent> events;
};

// When its user is impatient, they press Escape as soon as work takes a while.
struct ImpatientOwner : FakeOwner {
    oldpack::VProgressCallBack NewProgress(xVergoProgressText, int32_t) override {
        return [this](int32_t) {
            platform::LetTimePass(60);
            // Needs a scripted desktop as the current one, since the cast is not checked.
            auto& desktop = static_cast<platform::ScriptedDesktop&>(platform::Desktop::Current());
            // With a patience of 2 the first two reports pass and the third posts Escape, once, as
            // isImpatient is then cleared.
            if (!isImpatient || patience-- > 0) return;
            isImpatient = false;
            patience = 0;
            desktop.Post({.kind = platform::Event::kKeyDown, .key = platform::kEscapeKey});
        };
    }
    bool isImpatient = false;
    int32_t patience = 0; // how often it hears of the progress before
};
