// The open list of a drop-down: a window of its own that has the events to itself until something is chosen. The mouse
// can be pressed on the arrow and released on a choice, or click twice; keys move, choose, and type.
#pragma once

#include "Platform/desktop/TypeAhead.h"
#include "controls/VDropDown.h"
#include "controls/VKeySwitch.h"
#include "views/VViewScroller.h"
#include "views/VWindow.h"

#include <optional>

namespace oldpack {

// Draws one choice, which is also what a closed drop-down shows. Behind the name of a font comes a sample of it.
void DrawListRow(VPainter& ioPainter, const VRect& inRow, const VString& inText, int32_t inState,
                 const VString* inFont = nullptr);

class VTextDropDownList : public VScrolledView {
public:
    VTextDropDownList(VView* inScroller, const VArrayValue& inChoices, bool inAreFonts);

    int32_t GetRowHeight() const { return fRowHeight; }
    int32_t GetNaturalWidth() const;
    int32_t GetSelected() const { return fSelected; } // from 1; 0 for none
    void Select(int32_t inRow, bool inShow = true);
    int32_t FindRow(const VPoint& inOnDesktop) const; // 0 for none
    bool Step(uint16_t inKeyCode);                    // false for keys that don't move
    void Find(UniChar inTyped);                       // by its first letters

    void Draw(VPainter& ioPainter) override;
    int32_t GetVerticalLineStep(bool) const override { return fRowHeight; }
    int32_t GetVerticalPageStep(bool) const override { return std::max(GetHeight() - fRowHeight, fRowHeight); }

protected:
    int32_t FilterVerticalStep(int32_t inStep) const override; // to whole rows

private:
    void GetShownText(int32_t inRow, VString& outText) const; // fonts have names in the user's language

    const VArrayValue& fChoices;
    bool fAreFonts;
    int32_t fRowHeight;
    int32_t fSelected = 0;
    platform::TypeAhead fTyping;
};

class VDropWindow : public VWindow {
public:
    using Event = platform::Event;

    VDropWindow(VDropDown& inOwner, const VArrayValue& inChoices, int32_t inSelected);

    struct Answer {
        bool cancelled = true;
        int32_t choice = 0;                 // 0 for what was typed
        bool byField = false;               // its user goes on there: he has pressed it, or keys for its text
        bool isTyping = false;              // what was typed stays in the field, not handed over yet
        std::optional<VKeySwitch> leftBy{}; // Tab
        std::optional<Event> last{};        // ended the list and is still to be handled
    };
    void PressKey(VKeySwitch inKey);
    Answer Run();

private:
    VRect FindPlace() const;
    int32_t GetListHeight(int32_t inRoom) const; // of whole rows, as many as the drop-down wants to show
    int32_t GetListWidth(int32_t inRoom) const;
    void Handle(const Event& inEvent);
    void MoveMouse(const VPoint& inWhere);
    void PressOutside(const Event& inPress);
    bool ScrollToMouse(); // whether it goes on
    void Leave(int32_t inChoice) { fIsDone = true, fAnswer = {false, inChoice}; }

    VDropDown& fDropDown;
    const int32_t fRows;
    VTextDropDownList* fList = nullptr;
    Answer fAnswer;
    bool fIsDone = false;
    bool fIsTyped = false; // rather than chosen
};

} // namespace oldpack
