/*
 * Edits the text of a field: typing, erasing, composing, undo, the clipboard, the caret and the
 * mouse. Characters change through Replace, or through SetState when an older state comes back;
 * both lay the lines out anew, so that text, runs and lines agree. Typing, erasing and moving call
 * Remember before Replace, since undo needs the state from before, and place the caret afterwards,
 * as Replace leaves anchor and caret alone. Text that is being composed stands in fText only for
 * show, so Type, Press, Undo, Select and Click first call EndComposing, which puts the saved state
 * back.
 */
#include "Platform/desktop/TextField.h"

#include "Platform/desktop/Clipboard.h"
#include "Platform/text/Unicode.h"

#include <unicode/ubrk.h>
#include <unicode/uchar.h>

#include <utility>

namespace platform {

TextKey TextKeyOf(uint8_t inKey) {
    switch (inKey) {
    case kBackspaceKey: return TextKey::kBackspace;
    case kHomeKey: return TextKey::kHome;
    case kPageUpKey: return TextKey::kPageUp;
    case kDeleteKey: return TextKey::kDelete;
    case kEndKey: return TextKey::kEnd;
    case kPageDownKey: return TextKey::kPageDown;
    case kLeftKey: return TextKey::kLeft;
    case kRightKey: return TextKey::kRight;
    case kDownKey: return TextKey::kDown;
    case kUpKey: return TextKey::kUp;
    default: return TextKey::kNone;
    }
}

// The one run that ends at 0 carries the format while there is no text yet; FormatAt and JoinRuns
// need at least one run.
TextField::TextField(const TextFieldOptions& inOptions, const TextFormat& inFormat)
    : fOptions(inOptions), fRuns{{0, inFormat}} {
    LayOut();
}

void TextField::SetOptions(const TextFieldOptions& inOptions) {
    if (fOptions == inOptions) return;
    fOptions = inOptions;
    // A field that becomes a single line keeps its text up to the first break, and loses its undo
    // steps with the rest.
    if (!fOptions.multiLine && fText.find(u'\r') != std::u16string::npos) SetText(std::u16string(fText));
    LayOut();
    ShowBeginning();
}

// ---- The text ----

// One line takes a text up to its first break; several lines take all of it, with breaks of one kind.
std::u16string TextField::Cleaned(std::u16string_view inText) const {
    std::u16string text;
    text.reserve(inText.size());
    for (size_t i = 0; i < inText.size(); i++) {
        const char16_t unit = inText[i];
        const bool isBreak = unit == u'\r' || unit == u'\n' || unit == u'\u2028' || unit == u'\u2029';
        if (isBreak && !fOptions.multiLine) break;
        // A pair of carriage return and line feed is one break: "a\r\nb" becomes "a\rb". The
        // result can be shorter than what came in, so callers measure the cleaned text.
        if (unit == u'\r' && i + 1 < inText.size() && inText[i + 1] == u'\n') i++;
        text += isBreak ? u'\r' : unit;
    }
    return platform::Compose(text);
}

// A text of as many lines is taken for the same one, changed a little: it stays where it was scrolled to.
void TextField::SetText(std::u16string_view inText) {
    // Dropped, not put back: the saved state belongs to the text that is about to go.
    fUncomposed.reset();
    fHeld.reset();
    fUndo.clear(), fRedo.clear();
    // Also forgets fNextFormat, so that Replace gives the whole new text the format of the first
    // run.
    EndStep();
    const int32_t scroll = fScroll.y;
    const size_t lines = fLines.size();
    Replace({0, GetLength()}, Cleaned(inText));
    PutCaret(0, false);
    ShowBeginning();
    // PutCaret and ShowBeginning have both scrolled by now, hence the place that was noted before.
    if (fLines.size() == lines) ScrollTo({fScroll.x, scroll});
}

void TextField::Replace(TextRange inRange, std::u16string_view inText) {
    // Inserted text looks like the character before it, replacing text like the first one
    // replaced. At the beginning the offset is -1, for which FormatAt answers the first run. It is
    // a copy, as the runs change below.
    const TextFormat format = fNextFormat.value_or(FormatAt(inRange.IsEmpty() ? inRange.begin - 1 : inRange.begin));
    // The beginning has to be split first: a split at the end then inserts behind that index,
    // which stays right. Replacing 2 to 4 by one character in a run of 6 gives ends 2, 4, 6;
    // without the middle one and moved by -1 they are 2, 5, and with the new run 2, 3, 5.
    const size_t first = SplitRuns(inRange.begin), last = SplitRuns(inRange.end);
    const int32_t length = int32_t(inText.size()), longer = length - inRange.Length();
    fRuns.erase(fRuns.begin() + ptrdiff_t(first), fRuns.begin() + ptrdiff_t(last));
    for (size_t i = first; i < fRuns.size(); i++) fRuns[i].end += longer;
    // When everything is deleted, an empty run stays behind and keeps the format for what is typed
    // next.
    if (length || fRuns.empty()) fRuns.insert(fRuns.begin() + ptrdiff_t(first), {inRange.begin + length, format});
    JoinRuns();
    fText.replace(size_t(inRange.begin), size_t(inRange.Length()), inText);
    LayOut();
}

// ---- How it looks ----

size_t TextField::SplitRuns(int32_t inAt) {
    // Cuts the run around inAt in two, if it doesn't begin there already. One run that ends at 6,
    // split at 2, becomes two that end at 2 and 6, and the answer is 1. At the end of the text the
    // answer is the number of runs.
    size_t run = 0;
    while (run < fRuns.size() && fRuns[run].end <= inAt) run++;
    const int32_t begin = run ? fRuns[run - 1].end : 0;
    if (run == fRuns.size() || inAt == begin) return run;
    fRuns.insert(fRuns.begin() + ptrdiff_t(run), {inAt, fRuns[run].format});
    return run + 1;
}

void TextField::JoinRuns() {
    // From the back, so that erasing doesn't disturb the indices still to come. The earlier of two
    // equal runs goes, because the end of the later one covers both.
    for (size_t i = fRuns.size() - 1; i > 0; i--)
        if (fRuns[i].format == fRuns[i - 1].format) fRuns.erase(fRuns.begin() + ptrdiff_t(i - 1));
}

const TextFormat& TextField::FormatAt(int32_t inOffset) const {
    // A run reaches up to its end, but doesn't include it: with ends 3 and 5, offset 3 is in the
    // second. The end of the text belongs to the last run.
    for (const Run& run : fRuns)
        if (inOffset < run.end) return run.format;
    return fRuns.back().format;
}

std::vector<TextFormat> TextField::GetFormats(TextRange inRange) const {
    if (inRange.IsEmpty()) return {fNextFormat.value_or(FormatAt(inRange.begin - 1))};
    std::vector<TextFormat> formats;
    int32_t begin = 0;
    for (const Run& run : fRuns) {
        // Runs that only touch the range don't count: for 3 to 5, a run that ends at 3 is left
        // out.
        if (run.end > inRange.begin && begin < inRange.end) formats.push_back(run.format);
        begin = run.end;
    }
    return formats;
}

void TextField::ChangeFormat(TextRange inRange, const std::function<void(TextFormat&)>& inChange) {
    const TextRange all{0, GetLength()};
    const bool changesAll = !fOptions.styled || inRange == all;
    if (!changesAll && inRange.IsEmpty()) {
        // Kept aside until the next text is typed; EndStep forgets it when the caret goes
        // elsewhere first.
        if (!fNextFormat) fNextFormat = FormatAt(inRange.begin - 1);
        return inChange(*fNextFormat);
    }
    // As in Replace, the split at the beginning comes before the one at the end, lest the first
    // index is shifted.
    const size_t first = changesAll ? 0 : SplitRuns(inRange.begin);
    const size_t last = changesAll ? fRuns.size() : SplitRuns(inRange.end);
    for (size_t i = first; i < last; i++) inChange(fRuns[i].format);
    JoinRuns();
    LayOut();
}

// ---- Undo ----

void TextField::SetState(State inState) {
    fText = std::move(inState.text), fRuns = std::move(inState.runs);
    LayOut();
    // A State doesn't hold on which side of a wrapped line's end the caret was, so it goes to the
    // beginning of the next line. ShowCaret needs the new lines and comes last.
    fAnchor = inState.anchor, fCaret = inState.caret, fEndsLine = false;
    ShowCaret();
}

// Characters that are typed one after the other are one step.
void TextField::Remember(bool inTyping) {
    constexpr size_t most = 100;
    // Saves the state unless this change goes on with typing. For "abc", typed in a row, only the
    // "a" saves one, and a single undo takes back all three. Erase counts single characters as
    // typing, too, so they join the same step.
    if (!std::exchange(fIsTyping, inTyping) || !inTyping) fUndo.push_back(GetState());
    if (fUndo.size() > most) fUndo.erase(fUndo.begin());
    // What was undone doesn't fit a text that has since changed in another way.
    fRedo.clear();
}

bool TextField::Restore(std::vector<State>& ioFrom, std::vector<State>& ioTo) {
    // Before the state is saved for the other list, or the composed text would get into it.
    EndComposing();
    if (ioFrom.empty() || fOptions.readOnly) return false;
    ioTo.push_back(GetState());
    SetState(std::move(ioFrom.back()));
    ioFrom.pop_back();
    // What is typed next begins a step of its own instead of joining one that was just taken back.
    EndStep();
    return true;
}

bool TextField::Undo() { return Restore(fUndo, fRedo); }
bool TextField::Redo() { return Restore(fRedo, fUndo); }

// ---- Typing ----

bool TextField::Type(std::u16string_view inText) {
    EndComposing();
    // Read after EndComposing, which brings back the selection that the composed text had covered.
    const TextRange range = GetSelection();
    const std::u16string text = Cleaned(inText);
    // Empty text with a selection goes on: that is how Clear and Cut delete.
    if (fOptions.readOnly || (text.empty() && range.IsEmpty())) return false;
    // Two units, since one character can be a surrogate pair. Anything longer, or typed over a
    // selection, is a step of its own.
    Remember(range.IsEmpty() && text.size() <= 2);
    Replace(range, text);
    // Only now, as Replace has just used it.
    fNextFormat.reset();
    PutCaret(range.begin + int32_t(text.size()), false);
    return true;
}

void TextField::EndComposing() {
    if (!fUncomposed) return;
    // Nothing of the composed text stays, and no undo step is made of it. Text that is to remain
    // has to come through Type.
    SetState(std::move(*fUncomposed));
    fUncomposed.reset();
}

void TextField::Compose(std::u16string_view inText, int32_t inCaret) {
    // Each call shows its text in place of the previous one's, so the state from before is
    // restored first and saved again. With empty text nothing is shown afterwards.
    EndComposing();
    if (inText.empty() || fOptions.readOnly) return;
    fUncomposed = GetState();
    const TextRange range = GetSelection();
    Replace(range, inText);
    fComposed = {range.begin, range.begin + int32_t(inText.size())};
    // The caret counts from the beginning of the composed text, which can be in the middle of the
    // field: text at 5 with the caret at 2 puts it at 7.
    fAnchor = fCaret = range.begin + std::clamp(inCaret, 0, int32_t(inText.size()));
    fEndsLine = false;
    ShowCaret();
}

void TextField::Complete(std::u16string_view inWhole) {
    // The caret stands behind what is typed. With "ab" typed and "abcd" given, the anchor goes to
    // 4 and the caret stays at 2, so the next character replaces "cd". No undo step is added here.
    const int32_t typed = fCaret;
    Replace({0, GetLength()}, Cleaned(inWhole));
    fAnchor = GetLength();
    ShowBeginning();
    PutCaret(typed, true);
}

bool TextField::Cut() {
    if (!CanCopy()) return false;
    Copy();
    // A field that is only read refuses this, so there a cut merely copies.
    return Type({});
}

void TextField::Copy() const {
    if (!CanCopy()) return;
    const TextRange range = GetSelection();
    Clipboard& clipboard = Clipboard::Current();
    // Empties the clipboard before the first flavour, so that nothing older stands beside the new
    // text.
    clipboard.Clear();
    for (const auto& [type, data] :
         FlavoursOfText(std::u16string_view(fText).substr(size_t(range.begin), size_t(range.Length()))))
        clipboard.Put(type, data);
    if (!fOptions.styled) return;
    const std::string rtf = GetRTF(range);
    clipboard.Put(kRichTextFlavour, {reinterpret_cast<const uint8_t*>(rtf.data()), rtf.size()});
}

bool TextField::Paste() {
    const auto text = TextOfFlavours([](uint32_t type) { return Clipboard::Current().Get(type); });
    // Keeps a paste of one or two units from joining the characters typed before it.
    EndStep();
    // Text of which nothing is left after cleaning is refused here; Type would take it as a wish
    // to delete the selection.
    return text && !Cleaned(*text).empty() && Type(*text);
}

// ---- Places in the text ----

// The next edge of a word, or of what stands between words; the text's ends are such places.
static int32_t FindWordEdge(const std::u16string& inText, int32_t inFrom, bool inForward) {
    static UErrorCode opened = U_ZERO_ERROR;
    static UBreakIterator* const words = ubrk_open(UBRK_WORD, "", nullptr, 0, &opened);
    const int32_t length = int32_t(inText.size());
    // Starts with the result of opening, so a failed opening ends in the fallback below, which
    // goes one unit at a time. The iterator is shared between calls and gets its text anew in
    // each.
    UErrorCode status = opened;
    ubrk_setText(words, inText.data(), length, &status); // which does nothing after an error
    if (U_FAILURE(status)) return std::clamp(inFrom + (inForward ? 1 : -1), 0, length);
    const int32_t found = inForward ? ubrk_following(words, inFrom) : ubrk_preceding(words, inFrom);
    return found == UBRK_DONE ? (inForward ? length : 0) : found;
}

// The end of the word ahead, or the beginning of the one behind.
static int32_t FindWord(const std::u16string& inText, int32_t inFrom, bool inForward) {
    const int32_t end = inForward ? int32_t(inText.size()) : 0;
    while (inFrom != end) {
        const int32_t found = FindWordEdge(inText, inFrom, inForward);
        // The stretch just passed begins at the smaller offset in either direction. In "one, two",
        // going forward from 3 passes the comma and the space and stops at 8, behind "two". Half
        // of a surrogate pair can't be judged alone and counts as a word.
        const char16_t first = inText[size_t(std::min(inFrom, found))];
        inFrom = found;
        if (u_isalnum(first) || U16_IS_SURROGATE(first)) break;
    }
    return inFrom;
}

TextField::Place TextField::FindPlace(TextKey inKey, bool inByWord) const {
    const Line& line = LineAt({fCaret, fEndsLine});
    // The first piece decides for the whole line: where it runs from right to left, the left key
    // goes forward in the text.
    const bool isRightToLeft = !line.pieces.empty() && line.pieces[0].glyphs.IsRightToLeft();
    const auto step = [&](bool forward) {
        return inByWord ? FindWord(fText, fCaret, forward) : int32_t(NextCaretPlace(fText, size_t(fCaret), !forward));
    };
    switch (inKey) {
    case TextKey::kBackspace: return inByWord ? step(false) : int32_t(PlaceOfBackspace(fText, size_t(fCaret)));
    case TextKey::kDelete: return step(true);
    case TextKey::kLeft: return step(isRightToLeft);
    case TextKey::kRight: return step(!isRightToLeft);
    case TextKey::kHome: return inByWord ? 0 : line.begin;
    case TextKey::kEnd: return inByWord ? GetLength() : EndOf(line);
    case TextKey::kUp: return FindLinePlace(-1);
    case TextKey::kDown: return FindLinePlace(1);
    // As many lines as fit by the height of the caret's line: 100 high with lines of 15 makes 6. A
    // field lower than its line still moves by one.
    case TextKey::kPageUp: return FindLinePlace(-std::max(fHeight / line.height, 1));
    case TextKey::kPageDown: return FindLinePlace(std::max(fHeight / line.height, 1));
    case TextKey::kNone: break;
    }
    return fCaret;
}

TextField::Place TextField::FindLinePlace(int32_t inLines) const {
    const Line& from = LineAt({fCaret, fEndsLine});
    // Works because LineAt answers an element of fLines itself, not a copy.
    const ptrdiff_t line = &from - fLines.data() + inLines;
    if (line < 0) return 0;
    if (line >= std::ssize(fLines)) return GetLength();
    // PlaceAt adds the scroll, so it is taken off first. Press has to set fColumn before it comes
    // here.
    const int32_t x = int32_t(std::lround(*fColumn)) - fScroll.x;
    return PlaceAt({x, fLines[size_t(line)].top - fScroll.y});
}

bool TextField::Press(TextKey inKey, bool inSelects, bool inByWord) {
    EndComposing();
    if (inKey == TextKey::kBackspace || inKey == TextKey::kDelete) return Erase(inKey, inByWord);
    const TextRange selection = GetSelection();
    const bool isStep = inKey == TextKey::kLeft || inKey == TextKey::kRight;
    // EndStep clears the column, so it is saved and given back for the vertical keys. A caret that
    // goes through a short line thus returns to its old column in the next long one. The test
    // below relies on the order of TextKey.
    const std::optional<double> column = fColumn;
    EndStep();
    if (inKey >= TextKey::kUp && inKey <= TextKey::kPageDown)
        fColumn = column.value_or(PlaceInLine(LineAt({fCaret, fEndsLine}), fCaret));
    // Without extending, an arrow drops the selection and goes to its edge, not one character
    // further.
    if (isStep && !inByWord && !inSelects && !selection.IsEmpty())
        PutCaret(inKey == TextKey::kLeft ? selection.begin : selection.end, false);
    else
        PutCaret(FindPlace(inKey, inByWord), inSelects);
    return false;
}

bool TextField::Erase(TextKey inKey, bool inByWord) {
    TextRange erased = GetSelection();
    const bool isStep = erased.IsEmpty();
    if (isStep) {
        const int32_t place = FindPlace(inKey, inByWord).offset;
        erased = {std::min(fCaret, place), std::max(fCaret, place)};
    }
    // At the very beginning or end there may be nothing to erase; then no undo step is saved
    // either.
    if (fOptions.readOnly || erased.IsEmpty()) return false;
    Remember(isStep);
    Replace(erased, {});
    PutCaret(erased.begin, false);
    return true;
}

// Without inSelects the anchor comes along and nothing is selected. It doesn't end the typing
// step, so Type can call it after each character.
void TextField::PutCaret(Place inCaret, bool inSelects) {
    fCaret = std::clamp(inCaret.offset, 0, GetLength());
    fEndsLine = inCaret.endsLine;
    if (!inSelects) fAnchor = fCaret;
    ShowCaret();
}

void TextField::EndStep() {
    fIsTyping = false;
    fNextFormat.reset();
    fColumn.reset();
}

void TextField::Select(int32_t inAnchor, int32_t inCaret) { SelectBetween(inAnchor, inCaret); }

void TextField::SelectBetween(int32_t inAnchor, Place inCaret) {
    // First, because it can change the length to which the offsets are clamped.
    EndComposing();
    EndStep();
    fAnchor = std::clamp(inAnchor, 0, GetLength());
    PutCaret(inCaret, true);
}

void TextField::SelectAll() {
    // Selecting shows the caret at the end of the text, which would scroll away from what the user
    // sees.
    const Point scroll = fScroll;
    Select(0, GetLength());
    ScrollTo(scroll);
}

// ---- The mouse ----

TextRange TextField::UnitAt(Point inWhere) const {
    if (fClicks <= 1) {
        const int32_t place = OffsetAt(inWhere);
        return {place, place};
    }
    // The character that was hit, not the nearest gap: on the right half of a word's last letter,
    // the gap would already belong to what follows.
    const int32_t offset = CharacterAt(inWhere);
    if (fClicks == 2) {
        const int32_t end = FindWordEdge(fText, offset, true);
        // Backward from the end, since the offset may itself be the beginning: in "one two" at 4,
        // going back from 4 would find the space, while from 7 it finds 4.
        return {FindWordEdge(fText, end, false), end};
    }
    // A line here goes from break to break, however it is wrapped, and includes the break at its
    // end. In "ab\rcd\r" at 3 it is 3 to 6.
    const size_t before = offset ? fText.rfind(u'\r', size_t(offset - 1)) : std::u16string::npos;
    const size_t after = fText.find(u'\r', size_t(offset));
    return {before == std::u16string::npos ? 0 : int32_t(before + 1),
            after == std::u16string::npos ? GetLength() : int32_t(after + 1)};
}

void TextField::Click(Point inWhere, int32_t inClicks, bool inExtends) {
    EndComposing();
    fHeld.reset();
    // Whether this is a drag of the selection or a plain click shows only later, in DragTo or
    // Release, so the selection is left as it is.
    if (inClicks == 1 && !inExtends && !fOptions.readOnly && IsSelectedAt(inWhere)) {
        fHeld = inWhere;
        return;
    }
    // Set before UnitAt, which reads it.
    fClicks = inClicks;
    fClicked = inExtends ? TextRange{fAnchor, fAnchor} : UnitAt(inWhere);
    DragTo(inWhere);
}

// What was clicked on stays selected.
void TextField::DragTo(Point inWhere) {
    if (fHeld) {
        constexpr int32_t trembling = 3;
        const bool isMoved = std::max(std::abs(inWhere.x - fHeld->x), std::abs(inWhere.y - fHeld->y)) > trembling;
        // Four pixels in one direction begin a drag. Once a drop place is marked, it follows the
        // mouse even back to where it was pressed.
        if (isMoved || fDropPlace >= 0) ShowDrop(inWhere);
        return;
    }
    if (fClicks <= 1) return SelectBetween(fClicked.begin, PlaceAt(inWhere));
    const TextRange unit = UnitAt(inWhere);
    // The anchor goes to the far side of the unit clicked first. With "two" at 4 to 7 in "one two
    // three", dragging to "one" selects from 7 to 0, and to "three" from 4 to 13.
    if (unit.begin < fClicked.begin)
        Select(fClicked.end, unit.begin);
    else
        Select(fClicked.begin, std::max(unit.end, fClicked.end));
}

// A press on the selection that moved nothing was meant for the place there.
bool TextField::Release(bool inCopies) {
    const std::optional<Point> held = std::exchange(fHeld, std::nullopt);
    // A place of 0 or more means that DragTo has marked one; -1 means the mouse hardly moved.
    const int32_t place = std::exchange(fDropPlace, -1);
    if (!held) return false;
    if (place >= 0) return MoveSelection(place, inCopies);
    const Place pressed = PlaceAt(*held);
    SelectBetween(pressed.offset, pressed);
    return false;
}

bool TextField::IsSelectedAt(Point inWhere) const {
    for (const Line& line : fLines)
        for (const Rect& box : BoxesOf(line, GetSelection()))
            if (box.Contains(inWhere)) return true;
    return false;
}

bool TextField::MoveSelection(int32_t inTo, bool inCopies) {
    const TextRange from = GetSelection();
    // Dropped into itself or at its own edge, the selection stays as it is, even when copying.
    if (inTo >= from.begin && inTo <= from.end) return false;
    const std::u16string text = fText.substr(size_t(from.begin), size_t(from.Length()));
    EndStep();
    // One step for both replacements below, so a single undo takes the whole move back.
    Remember(false);
    if (!inCopies) Replace(from, {});
    // Removing the text shifts what is behind it. In "abcdef", moving 1 to 3 to place 5 leaves
    // "adef" and inserts at 3, which gives "adebcf".
    const int32_t place = inTo > from.end && !inCopies ? inTo - from.Length() : inTo;
    Replace({place, place}, text);
    Select(place, place + from.Length());
    return true;
}

} // namespace platform
