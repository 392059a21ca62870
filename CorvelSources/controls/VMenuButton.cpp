/*
 * Draws the controls that open a menu when pressed: a button that keeps its menu, and choosers
 * that show their bound command's value as a swatch. A press goes to MouseDown, which passes the
 * control's rectangle on the desktop to the code that pops the menu up. The choosers share their
 * frame, icon and press handling in one base, and each kind adds its own DrawSwatch and PopUp.
 * Carrying out a choice may end the control, so code that goes on after a menu must first ask a
 * VFrameRef whether the control is still there.
 */
#include "controls/VMenuButton.h"

#include "ControlResource.h"
#include "controls/VDockBar.h"
#include "controls/VTextMenu.h"
#include "controls/VValueMenus.h"

#include <algorithm>

namespace oldpack {

// Menus are placed on the desktop, so the frame's size is joined with its origin on the screen,
// not with its place in the parent.
static VRect BoxOnDesktop(const VFrame& inFrame) {
    const VPoint origin = inFrame.GetScreenOrigin();
    return {origin.x, origin.y, inFrame.GetWidth(), inFrame.GetHeight()};
}

// ---- The button ----

static std::shared_ptr<VMenu> MakeMenu(VFrame& inOwner, VCode inKind, int32_t inCommand, VResourceFile& inFile,
                                       int16_t inID) {
    // A kind that isn't listed gives null, and MouseDown then opens nothing. Just the text menu is
    // read from the file; the others are built from the command alone.
    switch (inKind) {
    case "HCOL"_code: return std::make_shared<VColorMenu>(inOwner, inCommand);
    case "HPAT"_code: return std::make_shared<VPatternMenu>(inOwner, inCommand);
    case "FONT"_code:
    case "FNTT"_code: return std::make_shared<VFontMenu>(inOwner, inCommand);
    case "TEXT"_code: return std::make_shared<VTextMenu>(inOwner, inFile, inID, inCommand);
    default: return nullptr;
    }
}

constexpr int32_t kMenuArrowWidth = 8; // beside an icon

VMenuButton::VMenuButton(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand) : VControl(inParent) {
    const ControlResource resource(*this, inFile, "XMBU"_code, inID, inCommand);
    if (!resource) return;
    VStr<255> title;
    resource.GetText(title, 20);
    SetTitle(title);
    fMenu = MakeMenu(*this, VCode(resource.GetLong(56)), resource.GetLong(0), inFile, resource.GetWord(60));

    if (const int16_t icon = resource.GetWord(62)) {
        constexpr int32_t margins = 8;
        fIcon = std::make_unique<VIcon>(icon, &inFile);
        // An icon of 16 by 16 gives a button of 32 by 24: 8 of margins both ways, and 8 more in
        // the width for the arrow.
        SetBoundsRect({0, 0, fIcon->width + margins + kMenuArrowWidth, fIcon->height + margins});
        return;
    }
    constexpr int32_t margin = 8;
    ControlMeasure measure(*this, kSmallMenuFont);
    // The margin counts twice in the width but once in the height. A font line of 14 gives a
    // height of 22, and one of 11 gives 19, which is raised to 20.
    SetBoundsRect(
        {0, 0, measure.WidthOf(title) + 2 * margin, std::max<int32_t>(measure.GetFontLineHeight() + margin, 20)});
}

void VMenuButton::CopyFrom(const VFrame& inSource, VPainter* inPainter) {
    VControl::CopyFrom(inSource, inPainter);
    const auto& source = static_cast<const VMenuButton&>(inSource);
    // Both are shared with the source, not duplicated. The menu can therefore still name another
    // button as its owner, which is why MouseDown sets the owner before each use.
    fMenu = source.fMenu, fIcon = source.fIcon;
}

void VMenuButton::Draw(VPainter& ioPainter) {
    if (fIcon) return DrawWithIcon(ioPainter);
    // Disabled wins over open. There is no state for the mouse being over a titled button, so
    // MouseMoved and MouseLeft redraw only those with an icon.
    const int32_t state = !IsUsable() ? kDisabledState : fIsOpen ? kPressedState : kNormalState;
    DrawFramedTextBox(ioPainter, kMenuTitleElement, state, &GetTitle());
}

void VMenuButton::DrawWithIcon(VPainter& ioPainter) {
    constexpr int32_t left = 4, top = 3;
    const bool isUsable = IsUsable();
    const int32_t state = !isUsable       ? kDisabledState
                          : fIsOpen       ? kPressedState
                          : fIsUnderMouse ? kHotState
                                          : kNormalState;
    DrawFramedTextBox(ioPainter, kFlatButtonElement, state);
    ioPainter.PushOrigin(left, top);
    ioPainter.DrawIcon(*fIcon, isUsable ? kPlainIcon : kFadedIcon);
    ioPainter.PopOrigin();
    // The command is used without a null check once the button is usable, so this relies on
    // IsUsable being false when no command is bound.
    if (const VCommand* command = GetBoundCommand(); isUsable && command->GetColor()) {
        constexpr int32_t thickness = 5;
        // The strip covers the icon's lower edge, so it must be drawn after the icon. For an icon
        // of 16 by 16 it starts at 5, 14 and is 14 wide and 5 high.
        const VRect strip(left + 1, top + fIcon->height - thickness, fIcon->width - 2, thickness);
        ioPainter.SetFillColorDirect(*command->GetColor());
        ioPainter.SetLineColor(21); // it may be the ground's colour
        ioPainter.SetLineWidth(1);
        ioPainter.FillAndFrameRect(strip);
    }
    ioPainter.SetFillColor(isUsable ? kTextColor : kDisabledTextColor);
    const int32_t arrow = GetWidth() - kMenuArrowWidth - 1, middle = GetHeight() / 2;
    // Three rows of 5, 3 and 1, each starting one further right, make a triangle that points down.
    // In a button of 32 by 24 they start at 23, 24 and 25, on the rows 11 to 13.
    for (int32_t row = 0; row < 3; row++) ioPainter.FillRect(arrow + row, middle - 1 + row, 5 - 2 * row, 1);
}

void VMenuButton::MouseMoved(const VPoint& inPoint, bool inEntered) {
    VControl::MouseMoved(inPoint, inEntered);
    // The exchange lets only the first move after entering cause a redraw; later moves find the
    // flag already set.
    if (!std::exchange(fIsUnderMouse, true) && fIcon) Redraw(kRedrawLater);
}

void VMenuButton::MouseLeft() {
    VControl::MouseLeft();
    if (std::exchange(fIsUnderMouse, false) && fIcon) Redraw(kRedrawLater);
}

bool VMenuButton::MouseDown(VClic&) {
    EndTip();
    if (!IsUsable() || !fMenu) return true;
    const VFrameRef self(*this);
    const std::shared_ptr<VMenu> menu = fMenu; // its command may end the button
    fIsOpen = true;
    // The pressed look has to be on the screen before the menu takes over, so this redraw can't
    // wait.
    Redraw(kRedrawNow);
    const auto* bar = dynamic_cast<const VDockBar*>(GetParent());
    // On an upright bar the menu opens beside the button, so that it doesn't cover the buttons
    // below.
    const bool stands = bar && StandsUpright(bar->GetDockSide());
    menu->SetOwner(*this);
    menu->PopUpSelect(BoxOnDesktop(*this), stands ? VMenuSide::kRight : VMenuSide::kBelow);
    // If the button has ended meanwhile, no member may be touched, not even to reset fIsOpen.
    if (!self.Get()) return true;
    fIsOpen = false;
    Redraw(kRedrawLater);
    return true;
}

// ---- Choosers ----

constexpr int32_t kSwatchMargin = 3;

VMenuChooser::VMenuChooser(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand)
    : VControl(inParent) {
    const ControlResource resource(*this, inFile, "XCCH"_code, inID, inCommand);
    if (!resource) {
        // Without a resource the chooser is still given a size, as a plain square with no icon.
        SetBoundsRect({0, 0, 20, 20});
        return;
    }
    VRect bounds = resource.GetBounds();
    if (const int16_t icon = resource.GetWord(22)) {
        fIcon = std::make_unique<VIcon>(icon, &inFile);
        // A width of 0 in the resource asks for one that fits the icon: an icon 16 wide gives 2 *
        // 16 + 2 * 3 = 38. The height follows the icon in either case.
        if (!bounds.width) bounds.width = 2 * fIcon->width + 2 * kSwatchMargin;
        bounds.height = fIcon->height + 4;
    }
    SetBoundsRect(bounds);
}

void VMenuChooser::CopyFrom(const VFrame& inSource, VPainter* inPainter) {
    VControl::CopyFrom(inSource, inPainter);
    fIcon = static_cast<const VMenuChooser&>(inSource).fIcon;
}

void VMenuChooser::Draw(VPainter& ioPainter) {
    DrawFramedTextBox(ioPainter, kButtonElement, kNormalState);
    int32_t left = kSwatchMargin;
    if (fIcon) {
        ioPainter.PushOrigin(2, 2);
        ioPainter.DrawIcon(*fIcon, IsUsable() ? kPlainIcon : kFadedIcon);
        ioPainter.PopOrigin();
        left += fIcon->width + 2;
    }
    // The swatch takes what the icon leaves. In a chooser of 38 by 20 with an icon 16 wide, left
    // is 3 + 16 + 2 = 21, and the swatch is 14 by 14.
    const VRect swatch(left, kSwatchMargin, GetWidth() - left - kSwatchMargin, GetHeight() - 2 * kSwatchMargin);
    // DrawSwatch is called only with a bound command whose value isn't null, so its versions use
    // the command without asking again.
    if (!GetBoundCommand() || GetBoundCommand()->IsValueNull())
        ioPainter.FillRectChecked(swatch);
    else
        DrawSwatch(ioPainter, swatch);
    if (fIcon) DrawFramedTextBoxInRect(ioPainter, kSunkenElement, kNormalState, swatch);
}

void VMenuChooser::DrawSwatchText(VPainter& ioPainter, const VRect& inRect, const VString& inText) {
    ioPainter.SetFont(kSmallSystemFont);
    ioPainter.SetTextColor(kTextColor);
    ioPainter.DrawTextInRect(inText, kAtLeft, kCentered, inRect, true);
}

bool VMenuChooser::MouseDown(VClic&) {
    EndTip();
    // The PopUp versions for colours and patterns use the bound command unchecked, so they depend
    // on this test.
    if (IsUsable()) PopUp(BoxOnDesktop(*this));
    return true;
}

// ---- Colours ----

void VColorChooser::DrawSwatch(VPainter& ioPainter, const VRect& inRect) {
    // The low 24 bits hold a colour, or a position in the command's list if a higher bit is set.
    // 0x01000003 shows the third text of the list; if the list has only two, it is drawn as the
    // colour 0x000003.
    constexpr uint32_t kIndex = 0xFFFFFF;
    const auto value = uint32_t(GetValue());
    const VArrayValue* choices = GetBoundCommand()->GetChoiceList();
    const auto choice = int32_t(value & kIndex);
    if (value > kIndex && choices && choice >= 1 && choice <= choices->GetCount()) {
        VText text;
        choices->GetString(text, nullptr, choice);
        return DrawSwatchText(ioPainter, inRect, text);
    }
    ioPainter.SetFillColorDirect(value & kIndex);
    ioPainter.FillRect(inRect);
}

void VColorChooser::PopUp(const VRect& inBeside) {
    VColorMenu menu(*this, GetBoundCommand()->GetNumber());
    menu.PopUpSelect(inBeside);
}

// ---- Patterns ----

void VPatternChooser::DrawSwatch(VPainter& ioPainter, const VRect& inRect) {
    constexpr int16_t kNoPatternText = 9016;
    // Loaded at the first drawing and then shared by the pattern choosers.
    static const std::vector<platform::Pattern> patterns = LoadPatterns();
    const int32_t value = GetValue();
    if (value == 1) {
        VStr<255> none;
        gPlugInResFile->GetString(none, kNoPatternText, 0);
        return DrawSwatchText(ioPainter, inRect, none);
    }
    // Value 2 is the first pattern. With ten patterns, 11 is the last, and 12 is drawn as checks,
    // like 0.
    if (value < 2 || size_t(value - 2) >= patterns.size()) return ioPainter.FillRectChecked(inRect);
    ioPainter.SetBackColor(kWhiteColor);
    ioPainter.SetFillColor(kBlackColor);
    ioPainter.SetLineColor(kBlackColor);
    ioPainter.SetLineWidth(1);
    ioPainter.SetFillPatternDirect(patterns[size_t(value - 2)]);
    ioPainter.FillAndFrameRect(inRect);
    // Draw goes on with the same painter to frame the swatch, so the pattern mustn't stay set.
    ioPainter.SetFillPattern(kSolidPattern);
}

void VPatternChooser::PopUp(const VRect& inBeside) {
    VPatternMenu menu(*this, GetBoundCommand()->GetNumber());
    menu.PopUpSelect(inBeside);
}

// ---- Line widths ----

VLineWidthChooser::VLineWidthChooser(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand)
    : VMenuChooser(inParent, inFile, inID, inCommand) {
    const StResource resource(inFile, "XCCH"_code, inID);
    // The menu's ID is the word at offset 24, so 26 bytes are needed. A shorter resource leaves
    // fMenu null, and PopUp then does nothing.
    if (resource.Size() >= 26)
        fMenu = std::make_shared<VTextMenu>(*this, inFile, platform::GetI16(resource.Data() + 24));
    // A null value would be drawn as checks, so the command itself is given the width 1.
    if (VCommand* command = GetBoundCommand(); command && command->IsValueNull())
        command->SetValueLong(1, kRedrawLater);
}

void VLineWidthChooser::CopyFrom(const VFrame& inSource, VPainter* inPainter) {
    VMenuChooser::CopyFrom(inSource, inPainter);
    fMenu = static_cast<const VLineWidthChooser&>(inSource).fMenu;
}

const VMenuItem* VLineWidthChooser::FindItem(int32_t inWidth) const {
    // Items count from 1. The test for fMenu is part of the condition, so without a menu the
    // search ends at once with null.
    for (int32_t i = 1; fMenu && i <= fMenu->CountItems(); i++) {
        const VMenuItem& item = fMenu->GetItem(i);
        if (!item.IsSeparator() && item.GetArgument() == inWidth) return &item;
    }
    return nullptr;
}

void VLineWidthChooser::DrawSwatch(VPainter& ioPainter, const VRect& inRect) {
    const int32_t width = GetValue();
    // No line to draw, so the swatch shows the text of the item whose argument is 0, or stays
    // empty if there is none.
    if (width <= 0) {
        VStr<255> text;
        if (const VMenuItem* none = FindItem(0)) none->GetText(text);
        return DrawSwatchText(ioPainter, inRect, text);
    }
    // At least one unit stays clear above and below. In a swatch 14 high, a width of 4 starts 5
    // down, and a width of 20 is drawn as 12.
    const int32_t shown = std::min(width, inRect.height - 2);
    ioPainter.SetFillColor(kTextColor);
    ioPainter.FillRect(inRect.left, inRect.top + (inRect.height - shown) / 2, inRect.width, shown);
}

void VLineWidthChooser::PopUp(const VRect& inBeside) {
    constexpr int32_t widest = 99; // greater arguments are not widths
    if (!fMenu) return;
    const std::shared_ptr<VTextMenu> menu = fMenu;
    menu->SetOwner(*this);
    // The menu's own command is brought in line with the present width before the menu is shown; 0
    // says that no item has that width.
    if (VCommand* shown = menu->GetOwnCommand()) {
        const VMenuItem* item = FindItem(GetValue());
        shown->SetValueLong(item ? item->GetCommandNumber() : 0, kRedrawLater);
    }
    const VFrameRef self(*this);
    const VMenuChoice choice = menu->Ask(inBeside);
    if (!choice.menu || !self.Get()) return;
    // The choice may come from a sub-menu, whose items have nothing to do with widths here, so
    // that menu carries it out.
    if (choice.menu != menu.get()) return choice.menu->SelectItem(choice.item);
    const int32_t argument = menu->GetItem(choice.item).GetArgument();
    if (argument > widest) return menu->SelectItem(choice.item);
    // The value is set before the command is sent, so that whoever handles it finds the new width.
    // An argument of 4 ends here; one of 100 has already run as an ordinary item.
    GetBoundCommand()->SetValueLong(argument, kRedrawNow);
    SendCommand();
}

} // namespace oldpack
