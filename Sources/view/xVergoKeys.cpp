/*
 * Carries out one key press in a document view. HandleAreaKey makes a DocumentKey for the press,
 * and its Handle offers the key first to the host's event method, then to the zoom and style sheet
 * shortcuts, and last to a table of special keys or to typing. The moving keys end in MoveTo,
 * which either extends the selection or sets the caret. In a document that can't be edited, most
 * changing keys are still taken but do nothing.
 */
#include "view/xVergoKeys.h"

#include "document/xVergoGeometry.h"
#include "document/xVergoWriting.h"
#include "system/VSystem.h"
#include "view/xVergoCaretMoves.h"
#include "view/xVergoFrame.h"
#include "views/VCursor.h"

#include <algorithm>

using namespace oldpack;

namespace {

enum Modifiers : uint16_t {
    kWithCommand = VKeySwitch::kCommand,
    kWithShift = VKeySwitch::kShift,
    kWithAny = VKeySwitch::kCommand | VKeySwitch::kShift | VKeySwitch::kOption,
};

// One press of a key.
class DocumentKey {
public:
    DocumentKey(xVergoFrame& ioView, const VKeySwitch& inKey)
        : fView(ioView), fDocument(ioView.GetDocument()), fKey(inKey) {}

    bool Handle();

private:
    // True if at least one of the given modifiers is down, not only if all of them are.
    bool Has(uint16_t inModifiers) const { return fKey.GetModifiers() & inModifiers; }
    xVergoEngine& Text() const { return fDocument.GetEngine(); }
    bool HasPicture() const { return fDocument.GetPicturesInPage().HasSelection(); }

    bool ApplyShortcuts();
    void MoveTo(int32_t inPlace, bool inBackwards);
    template <typename Step>
    void Move(Step inStep, bool inBackwards);

    bool MoveAcross(bool inLeft);
    bool MoveDown(bool inBackwards);
    bool MoveToEnd(bool inBackwards);
    bool MovePicture(int32_t inDX, int32_t inDY);
    bool ScrollPage(bool inBackwards);
    bool InsertTab();
    bool InsertReturn();
    bool InsertNextPage();
    xVergoCharacterRange FindDeleted(bool inBackwards) const;
    bool Delete(bool inBackwards);
    bool Type();

    xVergoFrame& fView;
    xVergoDocument& fDocument;
    // A reference: the object must not outlive the key it was made for.
    const VKeySwitch& fKey;
};

// A row sets either withDirection, which also gets backwards, or run. Handle calls run if there is
// one and withDirection otherwise, so one of them must be set.
struct Row {
    uint16_t key;
    int16_t told; // to the host's event method
    bool (DocumentKey::*withDirection)(bool) = nullptr;
    bool backwards = false;
    bool (DocumentKey::*run)() = nullptr;
};

} // namespace

// ---- Moving ----

// Without Shift, to where one writes.
void DocumentKey::MoveTo(int32_t inPlace, bool inBackwards) {
    // With Shift the anchor stays and the other end goes exactly to the given place, without a
    // search for a place to write.
    if (Has(kWithShift)) return SelectByHand(Text(), Text().GetAnchor(), inPlace);
    const int32_t place = FindPlaceToWrite(Text(), inPlace, inBackwards);
    Text().Select(place, place);
}

// By a function that answers the next place behind one, until somebody sees that it has moved.
template <typename Step>
void DocumentKey::Move(Step inStep, bool inBackwards) {
    // FindPlaceToWrite may lead back to where the caret was, and the key would then seem dead. So
    // the steps go on: if 6 leads back to 5, the place behind 6 is tried. It ends when the
    // selection differs, or when a step answers the place it was given, as at an end of the text.
    const int32_t start = Text().GetSelectionStart(), end = Text().GetSelectionEnd(), from = Text().GetFreeEnd();
    for (int32_t here = from, next = inStep(from);; here = std::exchange(next, inStep(next))) {
        MoveTo(next, inBackwards);
        if (Text().GetSelectionStart() != start || Text().GetSelectionEnd() != end || next == here) return;
    }
}

bool DocumentKey::MovePicture(int32_t inDX, int32_t inDY) {
    // Taken without effect, so that the key isn't passed on.
    if (!fDocument.IsEditable()) return true;
    const int32_t step = Has(kWithCommand) ? 10 : 1;
    xVergoPicturesInPage& pictures = fDocument.GetPicturesInPage();
    if (Has(kWithShift))
        pictures.GrowSelected(inDX * step, inDY * step, true);
    else
        pictures.MoveSelected(inDX * step, inDY * step, true);
    return true;
}

// The arrows point to where the caret goes, in lines that are read from the right, too.
bool DocumentKey::MoveAcross(bool inLeft) {
    if (HasPicture()) return MovePicture(inLeft ? -1 : 1, 0);
    const xVergoLineSpot line = LocateLine(fDocument, GetCaretEnd(fDocument).position);
    // In a line read from the left, the left arrow goes backwards (true != false). In one read
    // from the right it goes forwards (true != true).
    const bool backwards = inLeft != Measure(fDocument, line).IsRightToLeft();
    // A plain arrow only collapses a selection to the edge it points to; it takes no step beyond
    // that.
    if (Text().HasRangeSelected() && !Has(kWithShift | kWithCommand))
        MoveTo(backwards ? Text().GetSelectionStart() : Text().GetSelectionEnd(), backwards);
    else
        Move([&](int32_t from) { return (Has(kWithCommand) ? NextWord : NextCharacter)(Text(), from, backwards); },
             backwards);
    return true;
}

bool DocumentKey::MoveDown(bool inBackwards) {
    if (HasPicture()) return MovePicture(0, inBackwards ? -1 : 1);
    if (Has(kWithCommand))
        Move([&](int32_t from) { return NextParagraph(Text(), from, inBackwards); }, inBackwards);
    else
        MoveLineUpDown(fDocument, inBackwards, Has(kWithShift));
    return true;
}

bool DocumentKey::MoveToEnd(bool inBackwards) {
    if (HasPicture()) return true;
    if (Has(kWithCommand))
        MoveTo(inBackwards ? 0 : Text().GetNbChars(), inBackwards);
    else
        Move([&](int32_t from) { return NextLineEnd(fDocument, from, inBackwards); }, inBackwards);
    return true;
}

bool DocumentKey::ScrollPage(bool inBackwards) {
    // The page step is the same sign for both directions as it is used here, so it is negated for
    // going up. The caret stays where it is.
    fView.RequestScroll(0, fView.GetVerticalPageStep(inBackwards) * (inBackwards ? -1 : 1));
    return true;
}

// ---- Changing the text ----

bool DocumentKey::InsertTab() {
    if (Has(kWithAny)) return false;
    if (fDocument.IsEditable()) TypeTab(fDocument);
    return true;
}

bool DocumentKey::InsertReturn() {
    if (Has(kWithAny)) return false;
    if (fDocument.IsEditable() && !HasPicture()) TypeReturn(fDocument);
    return true;
}

bool DocumentKey::InsertNextPage() {
    if (Has(kWithAny)) return false;
    if (!fDocument.IsEditable() || HasPicture()) return true;
    // Inside a table row no break is inserted; the key acts as Return there.
    if (xVergoRow::FindAt(Text(), Text().GetSelectionStart())) return InsertReturn();
    TypeBreak(fDocument, fDocument.GetParams().columnCount > 1 ? kColumnBreakObject : kPageBreakObject);
    return true;
}

xVergoCharacterRange DocumentKey::FindDeleted(bool inBackwards) const {
    const int32_t here = Text().GetSelectionStart();
    if (Text().HasRangeSelected()) return {here, Text().GetSelectionEnd()};
    int32_t to;
    if (Has(kWithCommand)) {
        // With Command a word goes, without it a single character. Either way the range begins or
        // ends at the caret.
        to = NextWord(Text(), here, inBackwards);
        if (const std::optional<xVergoRow> row = xVergoRow::FindAt(Text(), here)) {
            const xVergoCharacterRange cell = row->GetCell(row->GetCellAt(here)); // words in others stay
            // Keeps the deletion in the caret's cell. In a cell from 20 to 30 with the caret at
            // 22, a word that begins at 17 is cut to 20, and 20 to 22 is deleted. Including the
            // caret in both limits keeps them in order, as std::clamp requires.
            to = std::clamp(to, std::min(cell.start, here), std::max(cell.end, here));
        }
    } else {
        to = inBackwards ? PlaceOfBackspace(Text(), here) : NextCharacter(Text(), here, false);
    }
    // Put in order, as the target lies before the caret when going backwards. The range is empty
    // if there was nowhere to go.
    return {std::min(here, to), std::max(here, to)};
}

bool DocumentKey::Delete(bool inBackwards) {
    if (!fDocument.IsEditable()) return true;
    if (HasPicture()) return DeleteSelection(fDocument), true;
    // A refused deletion is only heard; the key still counts as taken.
    if (!DeleteByHand(fDocument, FindDeleted(inBackwards))) gSystem->Beep();
    return true;
}

bool DocumentKey::Type() {
    // Control characters, and characters pressed with Command that were no shortcut, are left to
    // others.
    if (Has(kWithCommand) || fKey.GetCharacter() < 0x20) return false;
    if (!fDocument.IsEditable() || HasPicture()) return true;
    gCursor->HideUntilMoved();
    TypeCharacter(fDocument, fKey.GetCharacter());
    return true;
}

// ---- All keys ----

static int16_t FindStyleSheetOfKey(const xVergoStyleSheets& inSheets, UniChar inKey) { // -1 for none
    // The first sheet with the key wins, and one that can't be loaded is skipped. The comparison
    // is exact, so upper and lower case differ.
    for (const int16_t id : inSheets.GetStyleSheetList()) {
        xVergoStyleSheet sheet;
        if (inSheets.LoadResource(id, sheet) && sheet.shortcut == inKey) return id;
    }
    return -1;
}

// Style sheets have keys of their own, and the zoom has + and -.
bool DocumentKey::ApplyShortcuts() {
    const UniChar character = fKey.GetCharacter();
    // Without a character there is nothing to look up; a zero would match sheets whose shortcut is
    // zero.
    if (!Has(kWithCommand) || !character) return false;
    // Steps of a quarter, kept between 0.25 and 5. Zooming works in documents that can't be
    // edited, too, while style sheets don't.
    if (character == u'+') fDocument.SetZoom(std::min(5.0, fDocument.GetZoom() + 0.25));
    if (character == u'-') fDocument.SetZoom(std::max(0.25, fDocument.GetZoom() - 0.25));
    const int16_t sheet =
        fDocument.IsEditable() ? FindStyleSheetOfKey(fDocument.GetStyleSheets(), character) : int16_t(-1);
    if (sheet == -1) return character == u'+' || character == u'-';
    ApplyStyleSheet(fDocument, sheet, xVergoAsker::kPerson);
    return true;
}

bool DocumentKey::Handle() {
    static constexpr Row kRows[] = {
        {kLeftKey, 28, &DocumentKey::MoveAcross, true},
        {kRightKey, 29, &DocumentKey::MoveAcross},
        {kUpKey, 30, &DocumentKey::MoveDown, true},
        {kDownKey, 31, &DocumentKey::MoveDown},
        {kHomeKey, 1, &DocumentKey::MoveToEnd, true},
        {kEndKey, 4, &DocumentKey::MoveToEnd},
        {kPageUpKey, 11, &DocumentKey::ScrollPage, true},
        {kPageDownKey, 12, &DocumentKey::ScrollPage},
        {kBackspaceKey, 8, &DocumentKey::Delete, true},
        {kForwardDeleteKey, 127, &DocumentKey::Delete},
        {kTabKey, 9, nullptr, false, &DocumentKey::InsertTab},
        {kReturnKey, 13, nullptr, false, &DocumentKey::InsertReturn},
        {kEnterKey, 3, nullptr, false, &DocumentKey::InsertNextPage},
    };
    const auto row = std::ranges::find(kRows, fKey.GetKeyCode(), &Row::key);
    const bool isSpecial = row != std::end(kRows);
    // Special keys are told by the number in their row, others by their character. Zero is not
    // told at all.
    const int32_t told = isSpecial ? row->told : fKey.GetCharacter();
    // If the host's method answers true, the key ends here, before shortcuts, moving or typing.
    if (told && fDocument.GetOwner().CallEventMethod(xVergoHostEvent::kKey, told)) return true;
    if (ApplyShortcuts()) return true;
    // Typing returns before ClosePending below, so it leaves a pending undo step open, which the
    // special keys close unless a picture is selected.
    if (!isSpecial) return Type();
    const bool taken = row->run ? (this->*row->run)() : (this->*row->withDirection)(row->backwards);
    if (!HasPicture()) fDocument.GetUndo().ClosePending(); // which goes on moving
    return taken;
}

bool HandleAreaKey(xVergoFrame& ioView, const VKeySwitch& inKey) { return DocumentKey(ioView, inKey).Handle(); }
