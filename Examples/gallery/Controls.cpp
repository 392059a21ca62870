// Every control in its states, as a window shows them.
#include "Gallery.h"
#include "Platform/desktop/Clock.h"
#include "Platform/desktop/scripted/ScriptedDesktop.h"
#include "controls/VArrayView.h"
#include "controls/VCheckBox.h"
#include "controls/VClic.h"
#include "controls/VMenuButton.h"
#include "controls/VPushButton.h"
#include "controls/VSmallControls.h"
#include "controls/VTextDropDown.h"
#include "core/VArrays.h"
#include "system/VSystem.h"
#include "views/VViewScroller.h"
#include "views/VWindow.h"

#include <functional>

using namespace oldpack;

namespace {

constexpr int32_t kLeft = Page::kMargin, kColumn = 150, kRow = 34;

// Paints nothing itself, so that the page behind shows wherever its children don't draw.
struct Clear : VView {
    using VView::VView;
    void Draw(VPainter&) override {}
};

// Makes a command for each number that a control asks for.
class Sheet : public VWindow {
public:
    Sheet() : VWindow(nullptr, {.bounds = {0, 0, Page::kWidth, Page::kHeight}}) { SetVisible(true); }

    VCommand& Add(const char16_t* inText = u"") {
        // Numbers follow the index: the first command is 100, the third 102. GetCommand takes the
        // 100 off again.
        const int32_t number = 100 + int32_t(fCommands.size());
        VCommand& command = *fCommands.emplace_back(std::make_unique<VCommand>(number, VStr<1>()));
        command.SetValue(VText(std::u16string_view(inText)), kNoRedraw);
        return command;
    }
    VCommand* GetCommand(int32_t inNumber) const override {
        // A number below 100 wraps round: 99 gives -1, the largest size_t, so the one comparison
        // refuses both ends.
        const size_t index = size_t(inNumber - 100);
        return index < fCommands.size() ? fCommands[index].get() : nullptr;
    }
    VView& view = Make<Clear>();

private:
    // Pointers keep the commands in place while the vector grows, so references from Add stay
    // valid.
    std::vector<std::unique_ptr<VCommand>> fCommands;
};

struct Ground : VView {
    using VView::VView;
    void Draw(VPainter& ioPainter) override { DrawFramedTextBox(ioPainter, kBackgroundElement, kNormalState); }
};

// Makes a control at a grid cell, tied by number to a new command. The sign of inValue carries a
// second fact: -1 gives the command the value 1 and also the state 0.
template <typename T>
T& Place(Sheet& ioSheet, VView& ioGround, int32_t inColumn, int32_t inRow, const char16_t* inTitle, int32_t inValue,
         int32_t inWidth = 120) {
    VCommand& command = ioSheet.Add();
    command.SetValueLong(std::abs(inValue), kNoRedraw);
    if (inValue < 0) command.SetState(0, kNoRedraw);
    T& control = ioGround.Make<T>(command.GetNumber());
    // Column 2, row 3 gives x = 36 + 300 = 336 and y = 17 + 102 = 119 within the ground.
    control.SetBoundsRect({kLeft + inColumn * kColumn, kRow / 2 + inRow * kRow, inWidth, 24});
    control.SetTitle(VText(std::u16string_view(inTitle)));
    return control;
}

void FillButtons(Sheet& ioSheet, VView& ioGround) {
    // The value is also the column, so the three values of a command stand side by side.
    for (const int32_t value : {0, 1, 2}) {
        Place<VPushButton>(ioSheet, ioGround, value, 0, u"Insert", value);
        auto& tool = Place<VPushButton>(ioSheet, ioGround, value, 7, u"Bold", value, 60);
        tool.SetRollover(true);
        auto& hot = Place<VPushButton>(ioSheet, ioGround, value, 8, u"Bold", value, 60);
        hot.SetRollover(true);
        // Called by hand in place of a real mouse event, so that row 8 differs from row 7 by the
        // mouse alone.
        hot.MouseMoved({}, true);
        Place<VCheckBox>(ioSheet, ioGround, value, 1, u"Keep lines together", value, 140);
        Place<VRadioButton>(ioSheet, ioGround, value, 2, u"Left", value);
    }
    for (const int32_t column : {3, 4}) {
        Place<VCheckBox>(ioSheet, ioGround, column, 1, u"Disabled", column == 4, 140).SetEnabled(false);
        Place<VRadioButton>(ioSheet, ioGround, column, 2, u"Disabled", column == 4).SetEnabled(false);
        Place<VPushButton>(ioSheet, ioGround, column, 0, u"Disabled", column == 4).SetEnabled(false);
    }
}

void FillFields(Sheet& ioSheet, VView& ioGround) {
    // Puts the text into the control's command, not into the control, and returns the control so
    // that a call can be chained.
    const auto text = [&](VControl& control, const char16_t* value) -> VControl& {
        control.GetBoundCommand()->SetValue(VText(std::u16string_view(value)), kRedrawLater);
        return control;
    };
    text(Place<VEditBox>(ioSheet, ioGround, 0, 3, u"", 0), u"Invoice 2024");
    text(Place<VEditBox>(ioSheet, ioGround, 2, 3, u"", 0), u"Disabled").SetEnabled(false);
    const auto drop = [&](int32_t column, const char16_t* value, bool editable) -> VTextDropDown& {
        auto& control = Place<VTextDropDown>(ioSheet, ioGround, column, 4, u"", 0);
        control.SetEditable(editable);
        text(control, value);
        return control;
    };
    drop(0, u"Helvetica", false);
    drop(1, u"12", true);
    drop(2, u"Disabled", false).SetEnabled(false);
    drop(3, u"12", true).SetEnabled(false);
    text(Place<VTextBox>(ioSheet, ioGround, 0, 5, u"", 0), u"Page 3 of 12");
    auto& progress = ioGround.Make<VProgressIndicator>(VText(u"Printing…"), 100);
    progress.SetBoundsRect({kLeft + kColumn, kRow / 2 + 5 * kRow, progress.GetWidth(), 24});
    progress.Advance(60);
    text(Place<VEditBox>(ioSheet, ioGround, 1, 3, u"", 0), u"With the focus").RequestFocus();
}

void FillChoosers(Sheet& ioSheet, VView& ioGround) {
    // The null pointer is never read; its type alone tells the lambda which control to make.
    const auto place = [&]<typename T>(T*, int32_t column, int32_t value) {
        Place<T>(ioSheet, ioGround, column, 6, u"", value, 60);
    };
    place((VColorChooser*)nullptr, 0, 0x2040C0);
    place((VPatternChooser*)nullptr, 1, 5);
    place((VLineWidthChooser*)nullptr, 2, 3);
    Place<VMenuButton>(ioSheet, ioGround, 3, 6, u"Format", 0, 80);
    auto& key = ioGround.Make<VKeyListener>(VKeyListener::kCapsLock);
    key.SetTitle(VText(u"Caps Lock"));
    key.SetBoundsRect({kLeft + 4 * kColumn, kRow / 2 + 6 * kRow, 80, 24});
    ioGround.Make<VDragArea>().SetBoundsRect({kLeft + 3 * kColumn, kRow / 2 + 7 * kRow, 10, 24});
}

// An open list keeps the events to itself. A drop that reaches another window shows that the list is there.
class ListPicture : platform::WindowClient {
public:
    // The whole script is queued before MouseDown opens the list, which then takes its events from
    // the queue. The mouse moves into the list, the drop makes HandleEvent copy it, and the press
    // far outside at 2000, 2000 closes it.
    ListPicture(Sheet& ioSheet, VTextDropDown& inOwner, VPainter& ioPainter) : fPainter(ioPainter) {
        using platform::Event;
        auto& desktop = static_cast<platform::ScriptedDesktop&>(platform::Desktop::Current());
        // What was queued while the sheet was built must not come between the steps below.
        for (Event event; desktop.NextEvent(event, 0);) desktop.Dispatch(event);
        const VPoint origin = inOwner.GetScreenOrigin();
        const platform::Point at{origin.x + 5, origin.y + 5};
        const auto other = desktop.NewWindow({}, *this);
        // A point just under the closed control, where the list is expected to open; HandleEvent
        // looks for the window there.
        fList = {origin.x + 5, origin.y + inOwner.GetHeight() + 5};
        desktop.Post({.kind = Event::kMouseMoved, .where = {fList.x, fList.y + 25}});
        desktop.Post({.kind = Event::kDropped, .window = other->GetRef()});
        desktop.Post({.kind = Event::kMouseDown, .where = {2000, 2000}});
        VClic click({at.x, at.y}, platform::Ticks(), false);
        inOwner.MouseDown(click);
    }

private:
    void HandleEvent(const platform::Event&) override {
        const platform::Window* list = platform::Desktop::Current().FindWindowAt(fList);
        if (!list || list->GetKind() != platform::WindowKind::kPopUp) return;
        // Drawn at once, since the copy below takes the pixels that the port holds now.
        VWindow::Find(list->GetRef())->GetChildren()[0]->Redraw(kRedrawNow);
        const platform::Port& drawn = VWindow::Find(list->GetRef())->GetDesktopWindow()->GetPort();
        // Desktop and page positions agree, because the sheet's window begins at 0, 0.
        fPainter.GetPort().CopyImage(drawn.Image(), drawn.Bounds(), list->GetBounds(), {});
    }

    VPainter& fPainter;
    platform::Point fList;
};

void DrawControls(VPainter& ioPainter) {
    Sheet sheet;
    // Begins at 80 - 14 = 66, so row 0 lies at 66 + 17 = 83 on the page.
    auto& ground = sheet.view.Make<Ground>(VRect(0, Page::kTop - 14, Page::kWidth, Page::kHeight));
    FillButtons(sheet, ground);
    FillFields(sheet, ground);

    VArrayBoolean shown(6);
    VArrayString names(6);
    // Rows count from 1; odd ones are checked. Adding to the digit zero works up to 9.
    for (int32_t i = 1; i <= 6; i++) {
        names.FromString(VText(std::u16string(u"Tool bar ") += char16_t(u'0' + i)), i);
        shown.SetBoolean(i % 2, i);
    }
    auto& scroller = ground.Make<VViewScroller>();
    auto& list = scroller.Make<VCheckList>(0, 0);
    scroller.SetUserFrame(&list);
    scroller.SetBoundsRect({kLeft, kRow / 2 + 9 * kRow, 200, 90});
    list.SetCheckAndTextArrays(shown, names);
    list.SelectRow(2);

    FillChoosers(sheet, ground);
    auto& fonts = Place<VTextDropDown>(sheet, ground, 2, 9, u"", 0, 180);
    fonts.SetListsFonts(true);
    fonts.GetBoundCommand()->SetValue(VText(u"DejaVu Serif"), kRedrawLater);

    // The list is copied afterwards, or the sheet would cover it.
    sheet.view.DrawTree(ioPainter);
    ListPicture(sheet, fonts, ioPainter);
    // Closed while the commands still exist: as members of Sheet they are gone before the VWindow
    // destructor would close it.
    sheet.Close();
}

const Page kControls("Controls", DrawControls);

} // namespace
