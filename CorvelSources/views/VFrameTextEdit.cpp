/*
 * Puts a platform text field into the view tree as a frame with optional scroll bars. The field
 * holds the text, selection, scrolling and undo steps; this class feeds it clicks, keys, composed
 * text, edit commands and drops, and redraws afterwards. The field reports whether an edit changed
 * the text, and such edits go through Changed, which sets fModified and draws at once. SetText
 * replaces the content without marking it as modified. Draw also updates the bars, so they follow
 * the text without separate notice.
 */
#include "views/VFrameTextEdit.h"

#include "Platform/desktop/Clipboard.h"
#include "controls/VClic.h"
#include "controls/VCommand.h"
#include "controls/VKeySwitch.h"
#include "graphics/VPainter.h"
#include "system/VScrap.h"
#include "system/VSystem.h"
#include "views/VCursor.h"

#include <unicode/utf16.h>

#include <algorithm>

namespace oldpack {

using platform::TextKey;
using platform::TextRange;

VFrameTextEdit::VFrameTextEdit(VView* inParent, const VRect& inBounds, const platform::TextFieldOptions& inOptions,
                               VScrollBars inBars)
    : VScrollingView(inParent, inBounds), fField(inOptions) {
    // One of these flavours is enough for CanAccept, and the drag has to allow copying.
    fDrops = {kCopyAction, {VText(u"utxt"), VText(u"TEXT")}};
    if (inBars & kHorizontalBar) fHorizontalBar = new VScrollBar(*this, true);
    if (inBars & kVerticalBar) fVerticalBar = new VScrollBar(*this, false);
    // Comes after the bars are made, as their thickness decides how much room the field gets.
    PlaceField();
    SetCursorID(VCursor::kText);
    SetDrawThroughParent(true); // the ground is its owner's
    TakeLook(false);
}

void VFrameTextEdit::TakeLook(bool inDimmed) {
    VLookFont font;
    VLookHandler& look = GetLookHandler();
    if (!look.GetFont(kSmallSystemFont, font)) return;
    // Starts from the present format, so whatever the look does not set stays as it is.
    platform::TextFormat now = fField.GetFormats({0, 0})[0];
    now.family = gSystem->GetFontNumber(font.name);
    now.size = font.size;
    now.style = uint8_t((font.bold ? platform::kBold : 0) | (font.italic ? platform::kItalic : 0));
    now.color = look.GetColor(inDimmed ? kDisabledTextColor : kTextColor);
    // Only the format at the start is compared. If it differs, the whole text gets the new one.
    if (now != fField.GetFormats({0, 0})[0])
        fField.ChangeFormat({0, fField.GetLength()}, [&](platform::TextFormat& format) { format = now; });
}

// ---- The text ----

void VFrameTextEdit::GetText(VString& outText, int32_t inFrom, int32_t inTo) const {
    const std::u16string_view text = fField.GetText();
    // A negative inFrom is raised to 0 before the cast, which would make it huge. A negative inTo
    // means the end, and one before inFrom gives an empty text: with 5 characters, 3 and -1 give
    // the last two, 4 and 2 give none.
    const size_t from = std::min(size_t(std::max(inFrom, 0)), text.size());
    const size_t to = inTo < 0 ? text.size() : std::clamp(size_t(inTo), from, text.size());
    outText.FromString(VText(text.substr(from, to - from)));
}

void VFrameTextEdit::SetText(const VString& inText) {
    fField.SetText(inText.CreateCFString());
    Redraw(kRedrawLater);
}

void VFrameTextEdit::InsertText(const VString& inText) {
    if (fField.Type(inText.CreateCFString())) Changed();
}

void VFrameTextEdit::SetSelection(int32_t inStart, int32_t inEnd) {
    fField.Select(inStart, inEnd);
    Redraw(kRedrawLater);
}

void VFrameTextEdit::SelectAll() {
    fField.SelectAll();
    Redraw(kRedrawLater);
}

void VFrameTextEdit::Changed() {
    fModified = true;
    Redraw(kRedrawNow);
}

// ---- As a frame ----

void VFrameTextEdit::SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) {
    VFrame::SetSize(inWidth, inHeight, inRedraw);
    PlaceField();
}

void VFrameTextEdit::PlaceField() {
    const int32_t barWidth = fVerticalBar ? fVerticalBar->GetThickness() : 0;
    const int32_t barHeight = fHorizontalBar ? fHorizontalBar->GetThickness() : 0;
    // With a width of 200 and a vertical bar of 16, the field gets 184 and the bar starts there. A
    // frame smaller than its bars leaves the field 0, not less. With both bars the corner between
    // them stays free.
    const int32_t width = std::max(GetWidth() - barWidth, 0), height = std::max(GetHeight() - barHeight, 0);
    fField.SetSize(width, height);
    if (fVerticalBar) fVerticalBar->SetBoundsRect({width, 0, barWidth, height}, kNoRedraw);
    if (fHorizontalBar) fHorizontalBar->SetBoundsRect({0, height, width, barHeight}, kNoRedraw);
}

VFrame* VFrameTextEdit::Clone(VView& inParent, VPainter* inPainter) const {
    const int32_t bars = (fHorizontalBar ? kHorizontalBar : 0) | (fVerticalBar ? kVerticalBar : 0);
    // The constructor builds new bars for the copy; only the choice of bars is carried over.
    auto& copy = inParent.Make<VFrameTextEdit>(GetBounds(), fField.GetOptions(), VScrollBars(bars));
    copy.VFrame::CopyFrom(*this, inPainter);
    // Brings over the field's content, which VFrame::CopyFrom knows nothing about.
    copy.fField = fField;
    return &copy;
}

// ---- Scrolling ----

VPoint VFrameTextEdit::GetBarPageStep(bool) const {
    const int32_t line = fField.GetLineHeight();
    // A page keeps some of the old text in sight: 20 pixels across, one line down. With lines of
    // 14, a height of 100 gives 86, and a height of 20 still gives a full line.
    return {fField.GetWidth() - 20, std::max(fField.GetHeight() - line, line)};
}

void VFrameTextEdit::RequestScroll(int32_t inDX, int32_t inDY) {
    // Without bars the request climbs on, so a scrolling parent can move the whole field.
    if (!fHorizontalBar && !fVerticalBar) return VFrame::RequestScroll(inDX, inDY);
    fField.ScrollBy(inDX, inDY);
    Redraw(kRedrawNow);
}

// Whatever scrolls the text also draws it, with its bars.
void VFrameTextEdit::UpdateBars() {
    const int32_t width = fField.GetWidth(), height = fField.GetHeight();
    const platform::Point text = fField.GetTextSize(), scrolled = fField.GetScroll();
    // The second value is the farthest scroll position, zero or less when the text fits. No redraw
    // is asked for, because this runs inside Draw.
    if (fHorizontalBar) fHorizontalBar->SetRange(scrolled.x, text.x - width, width, kNoRedraw);
    if (fVerticalBar) fVerticalBar->SetRange(scrolled.y, text.y - height, height, kNoRedraw);
}

void VFrameTextEdit::Draw(VPainter& ioPainter) {
    UpdateBars();
    const platform::Rect box = ioPainter.ToPort(0, 0, GetWidth(), GetHeight());
    fField.Draw(ioPainter.GetPort(), {box.left, box.top}, HasFocus());
    if (!HasFocus()) return;
    VRect caret(fField.GetCaretBox()); // where input methods show what can be chosen
    // The caret box counts from the frame, while the desktop wants screen coordinates. Doing this
    // on each draw lets the input window follow the caret.
    const VPoint origin = GetScreenOrigin();
    caret.Offset(origin.x, origin.y);
    platform::Desktop::Current().PlaceTextInput(caret.ToPlatform());
}

bool VFrameTextEdit::MouseDown(VClic& ioClick) {
    // If the focus is refused, the click still counts as handled, but the field never sees it.
    if (!HasFocus() && !RequestFocus()) return true;
    const VFrameRef self(*this);
    const int32_t clicks = ioClick.IsTripleClick() ? 3 : ioClick.IsDoubleClick() ? 2 : 1;
    fField.Click({ioClick.x, ioClick.y}, clicks, ioClick.IsShiftKeyDown());
    Redraw(kRedrawNow);
    // The frame may be closed while StillDown waits, so self is asked after each wait and before
    // any member is used.
    while (gSystem->StillDown(true) && self.Get()) {
        const VPoint mouse = GetMouseLocal();
        fField.DragTo({mouse.x, mouse.y});
        Redraw(kRedrawNow);
    }
    if (!self.Get()) return true;
    // Option counts as it is at the release, not at the press. Release tells whether the text
    // changed, as it does when a selection is dragged elsewhere.
    fField.Release(gSystem->IsOptionKeyDown()) ? Changed() : Redraw(kRedrawNow);
    return true;
}

static TextKey ToTextKey(uint16_t inKeyCode) {
    switch (inKeyCode) {
    case kHomeKey: return TextKey::kHome;
    case kEndKey: return TextKey::kEnd;
    case kPageUpKey: return TextKey::kPageUp;
    case kPageDownKey: return TextKey::kPageDown;
    case kLeftKey: return TextKey::kLeft;
    case kRightKey: return TextKey::kRight;
    case kUpKey: return TextKey::kUp;
    case kDownKey: return TextKey::kDown;
    case kBackspaceKey: return TextKey::kBackspace;
    case kForwardDeleteKey: return TextKey::kDelete;
    default: return TextKey::kNone;
    }
}

VFrame::KeyAnswer VFrameTextEdit::KeyDown(VKeySwitch& ioKey) {
    const UniChar character = ioKey.GetCharacter();
    const bool isReturn = ioKey.GetKeyCode() == kReturnKey || ioKey.GetKeyCode() == kEnterKey;
    // A key that brings a character is typed text; only without one can its code mean a movement
    // or a deletion.
    const TextKey key = character ? TextKey::kNone : ToTextKey(ioKey.GetKeyCode());
    const uint16_t modifiers = ioKey.GetModifiers();
    bool isChanged = false;
    if (key != TextKey::kNone) {
        constexpr uint16_t byWord = VKeySwitch::kOption | VKeySwitch::kCommand;
        isChanged = fField.Press(key, modifiers & VKeySwitch::kShift, modifiers & byWord);
    } else if (isReturn) {
        // A field with one line has no use for Return, so the key is left to others.
        if (!fField.GetOptions().multiLine) return kKeyPassedOn;
        isChanged = fField.Type(u"\r");
    } else if (U16_IS_LEAD(character)) {
        // A character beyond U+FFFF comes as two keys. The first half waits here and is typed with
        // the second, so the field gets the pair in one piece: D83D is kept, then DE00 types both.
        fFirstUnit = character;
        return kKeyHandled;
    } else if (character) {
        // The count comes first: one copy of the kept half before a trailing half, none before an
        // ordinary character.
        std::u16string typed(U16_IS_TRAIL(character) ? 1 : 0, fFirstUnit);
        isChanged = fField.Type(typed += character);
    } else {
        return kKeyPassedOn;
    }
    // Even without a change the caret or the selection may have moved, so it is drawn either way.
    isChanged ? Changed() : Redraw(kRedrawNow);
    return kKeyHandled;
}

void VFrameTextEdit::ComposeText(const VString& inText, int32_t inCaret) {
    fField.Compose(inText.CreateCFString(), inCaret);
    // Text still being composed does not go through Changed, so fModified stays as it was.
    Redraw(kRedrawNow);
}

void VFrameTextEdit::Idle(bool) {
    if (HasFocus() && IsShown() && fField.NeedsBlink()) Redraw(kRedrawNow);
}

void VFrameTextEdit::Activate(bool) { Redraw(kRedrawLater); }

void VFrameTextEdit::GainFocus() {
    VFrame::GainFocus();
    platform::Desktop::Current().BeginTextInput(false);
    Redraw(kRedrawLater);
}

void VFrameTextEdit::LoseFocus(VFrame* inNext) {
    // Asked before VFrame::LoseFocus reports to the manager, after which HasFocus may no longer be
    // true. A frame without the focus must not end the text input of another.
    if (HasFocus()) platform::Desktop::Current().EndTextInput();
    // An empty composition takes away what the input method had not finished.
    fField.Compose({}, 0);
    fField.ShowBeginning();
    VFrame::LoseFocus(inNext);
    Redraw(kRedrawLater);
}

// ---- Edit commands ----

intptr_t VFrameTextEdit::ReceiveMessage(VFrame* inSender, int32_t inCode, intptr_t inArgument) {
    bool isChanged = false;
    switch (inCode) {
    case VCommandMgr::kUndo: isChanged = fField.Undo(); break;
    case VCommandMgr::kRedo: isChanged = fField.Redo(); break;
    case VCommandMgr::kCut: isChanged = fField.Cut(); break;
    // The result 1 means that the command was handled, even if nothing changed. Codes not listed
    // here climb to the parents.
    case VCommandMgr::kCopy: fField.Copy(); return 1;
    case VCommandMgr::kPaste: isChanged = fField.Paste(); break;
    case VCommandMgr::kClear: isChanged = fField.Clear(); break;
    case VCommandMgr::kSelectAll: SelectAll(); return 1;
    default: return VFrame::ReceiveMessage(inSender, inCode, inArgument);
    }
    if (isChanged) Changed();
    return 1;
}

uint32_t VFrameTextEdit::GetEditCommandsMask() const {
    const TextRange selection = fField.GetSelection();
    const bool canWrite = !fField.GetOptions().readOnly;
    // A field that is read only can offer just Copy and Select All. Cut needs both something to
    // copy and the right to write.
    uint32_t commands = canWrite ? uint32_t(kCanPaste) : 0;
    if (canWrite && fField.CanUndo()) commands |= kCanUndo;
    if (canWrite && fField.CanRedo()) commands |= kCanRedo;
    if (fField.CanCopy()) commands |= kCanCopy | (canWrite ? uint32_t(kCanCut) : 0);
    if (canWrite && !selection.IsEmpty()) commands |= kCanClear;
    // Not offered once everything is selected, nor for an empty text, where 0 < 0 fails.
    if (selection.Length() < fField.GetLength()) commands |= kCanSelectAll;
    return commands;
}

// ---- Drops ----

void VFrameTextEdit::DragOver(VDragDropDragger& ioDrag, const VPoint& inPoint) {
    // Set directly instead of through ChooseAction, so the drag stays a copy whatever keys are
    // held.
    ioDrag.SetAction(kCopyAction);
    fField.ShowDrop({inPoint.x, inPoint.y});
    Redraw(kRedrawNow);
}

void VFrameTextEdit::DragLeft() {
    fField.EndDrop();
    Redraw(kRedrawNow);
}

void VFrameTextEdit::ReceiveDrop(VDragDropDragger& ioDrag, const VPoint& inPoint) {
    fField.EndDrop();
    VText text;
    // The focus is asked for only when the scrap has text; if it is refused, nothing is inserted.
    if (ioDrag.GetDragScrap().GetText(text) && RequestFocus())
        InsertDroppedText(text, fField.OffsetAt({inPoint.x, inPoint.y}));
}

void VFrameTextEdit::InsertDroppedText(const VString& inText, int32_t inPlace) {
    const int32_t before = fField.GetLength();
    // An empty selection at the drop's place, so the new text replaces nothing.
    fField.Select(inPlace, inPlace);
    InsertText(inText);
    // The growth in length tells how much really went in: from 10 to 14 at place 3 selects 3 to 7.
    // If the field took nothing, only the caret is placed.
    SetSelection(inPlace, inPlace + fField.GetLength() - before);
}

} // namespace oldpack
