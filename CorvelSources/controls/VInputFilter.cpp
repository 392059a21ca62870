/*
 * Decides which characters a text field takes, and runs the caret for fields with a fixed mask.
 * Number filters judge a character by its position; a composite filter keeps a mask with a list of
 * allowed ranges for each position. HandleKey is the entrance for keys: without a mask it checks
 * the character and lets the field insert it, with one it does the editing itself. SetEditText and
 * GetEditText translate between a plain value and the masked text.
 */
#include "controls/VInputFilter.h"

#include "controls/VKeySwitch.h"
#include "system/VSystem.h"
#include "views/VNatifEditFrame.h"

#include <algorithm>

namespace oldpack {

// Null means that no filter is used, and callers have to allow for it.
std::shared_ptr<const VInputFilter> VInputFilter::Make(int16_t inKind) {
    switch (inKind) {
    case -1: return std::make_shared<VIntegerInputFilter>();
    case -2: return std::make_shared<VPositiveIntegerInputFilter>();
    case -3: return std::make_shared<VRealInputFilter>();
    case -4: return std::make_shared<VPositiveRealInputFilter>();
    default: return nullptr;
    }
}

// ---- Numbers ----

static bool IsSign(UniChar inChar, int32_t inPosition) { return inChar == u'-' && inPosition <= 0; }

bool VPositiveIntegerInputFilter::AcceptChar(UniChar& ioChar, int32_t inPosition) const {
    // A thousands separator cannot lead the number, so it needs a position above 0.
    return (ioChar >= u'0' && ioChar <= u'9') || (inPosition > 0 && ioChar == gSystem->GetThousandsSeparator());
}

bool VIntegerInputFilter::AcceptChar(UniChar& ioChar, int32_t inPosition) const {
    return IsSign(ioChar, inPosition) || VPositiveIntegerInputFilter::AcceptChar(ioChar, inPosition);
}

bool VPositiveRealInputFilter::AcceptChar(UniChar& ioChar, int32_t inPosition) const {
    // Point and comma are both taken whatever the system's decimal separator is. The character is
    // not converted here.
    const bool isSeparator = ioChar == gSystem->GetDecimalSeparator() || ioChar == u'.' || ioChar == u',';
    return (inPosition > 0 && isSeparator) || VPositiveIntegerInputFilter::AcceptChar(ioChar, inPosition);
}

bool VRealInputFilter::AcceptChar(UniChar& ioChar, int32_t inPosition) const {
    return IsSign(ioChar, inPosition) || VPositiveRealInputFilter::AcceptChar(ioChar, inPosition);
}

// ---- Masks ----

constexpr UniChar kEmptyPlace = u'_';

// Fixed text gets empty ranges, and that emptiness is what marks a position as not editable. fMask
// and fRanges must stay equally long, as one index serves both.
void VCompositeInputFilter::AddText(std::u16string_view inText) {
    fMask += inText;
    fRanges.resize(fMask.size());
}

void VCompositeInputFilter::AddPlaces(size_t inCount, const Ranges& inRanges) {
    fMask.append(inCount, kEmptyPlace);
    fRanges.resize(fMask.size(), inRanges);
}

// Walks by inStep from inFrom, which itself counts, and gives -1 when it runs off either end. A
// start outside the mask is allowed and finds nothing.
int32_t VCompositeInputFilter::FindPlace(int32_t inFrom, int32_t inStep) const {
    for (int32_t at = inFrom; at >= 0 && at < std::ssize(fRanges); at += inStep)
        if (!fRanges[size_t(at)].empty()) return at;
    return -1;
}

bool VCompositeInputFilter::AcceptChar(UniChar& ioChar, int32_t inPosition) const {
    if (inPosition < 0 || inPosition >= std::ssize(fRanges)) return false;
    return std::ranges::any_of(fRanges[size_t(inPosition)], [ioChar](const VCharRange& range) {
        return ioChar >= range.first && ioChar <= range.last;
    });
}

// The texts of the mask lead: for "5/12", the second place of "__/__" stays empty.
void VCompositeInputFilter::SetEditText(VText& ioText) const {
    const std::u16string given = ioText.CreateCFString();
    std::u16string shown = fMask;
    auto next = given.begin();
    for (size_t at = 0; at < shown.size(); at++) {
        const auto text = std::ranges::find_if(fRanges.begin() + ptrdiff_t(at), fRanges.end(), &Ranges::empty);
        // The next fixed character at or behind this position is where the places before it must
        // stop reading. Behind the last fixed text there is none, and the zero stands for that.
        const UniChar stop = text == fRanges.end() ? u'\0' : fMask[size_t(text - fRanges.begin())];
        if (fRanges[at].empty()) {
            // Fixed text is skipped in the input only if it is there. So "1234" fills "__/__" as
            // "12/34": at the slash the next character is 3, which stays for the following place.
            if (next != given.end() && *next == stop) next++;
            continue;
        }
        while (next != given.end() && *next != stop) {
            UniChar character = *next++;
            // An unfit character is used up without filling the place, and the next one is tried.
            // An underscore passes, so an already masked text keeps its gaps.
            if (character != kEmptyPlace && !AcceptChar(character, int32_t(at))) continue;
            shown[at] = character;
            break;
        }
    }
    ioText = VText(shown);
}

void VCompositeInputFilter::GetEditText(VText& ioText) const {
    if (ioText.CreateCFString() == fMask) ioText.Clear();
}

// ---- Keys ----

VFrame::KeyAnswer VInputFilter::HandleKey(VKeySwitch& ioKey, VNatifEditFrame& ioField) const {
    if (!GetMask().empty()) return HandleMaskedKey(ioKey, ioField);
    UniChar character = ioKey.GetCharacter();
    // Keys without a character, such as arrows, and command keys are not typing and go to the
    // field unchecked.
    if (!character || ioKey.GetModifiers() & VKeySwitch::kCommand) return ioField.HandleKey(ioKey);
    if (!AcceptChar(character, ioField.GetField().GetSelection().begin)) return VFrame::kKeyPassedOn;
    // AcceptChar takes the character by reference and may replace it, so it is written back before
    // the field sees the key.
    ioKey.SetCharacter(character);
    return ioField.HandleKey(ioKey);
}

// ---- With a mask, the one selected character is the caret ----

static bool SelectChar(VNatifEditFrame& ioField, int32_t inPosition) {
    if (inPosition >= 0) ioField.SetSelection(inPosition, inPosition + 1);
    return inPosition >= 0;
}

void VInputFilter::AdjustSelection(VNatifEditFrame& ioField) const {
    if (GetMask().empty()) return;
    const int32_t caret = ioField.GetField().GetSelection().begin;
    // Looks forward from the caret first. Behind the last place there is nothing, so it searches
    // back from the end of the mask.
    if (!SelectChar(ioField, NextEditablePosition(caret)))
        SelectChar(ioField, PreviousEditablePosition(int32_t(GetMask().size()) - 1));
}

VFrame::KeyAnswer VInputFilter::HandleMaskedKey(VKeySwitch& ioKey, VNatifEditFrame& ioField) const {
    UniChar character = ioKey.GetCharacter();
    if (ioKey.GetModifiers() & VKeySwitch::kCommand) return VFrame::kKeyPassedOn;
    // Afterwards one editable character is selected, if the mask has any. The typing below
    // replaces just that one, so the text stays as long as the mask.
    AdjustSelection(ioField);
    const int32_t caret = ioField.GetField().GetSelection().begin;
    const auto type = [&](UniChar typed, int32_t place) {
        ioField.InsertText(VText(std::u16string_view(&typed, 1)));
        SelectChar(ioField, place);
        return VFrame::kKeyHandled;
    };
    const auto moveTo = [&](int32_t place, bool backwards) { // where there is none, the caret leaves as Tab does
        if (SelectChar(ioField, place)) return VFrame::kKeyHandled;
        // The key is rewritten as Tab, with Shift when going backwards, and passed on. Whoever
        // handles it next moves the focus as for a real Tab.
        ioKey = VKeySwitch(0, kTabKey, false, false, backwards);
        return VFrame::kKeyPassedOn;
    };
    switch (ioKey.GetKeyCode()) {
    case kLeftKey: return moveTo(PreviousEditablePosition(caret - 1), true);
    case kRightKey: return moveTo(NextEditablePosition(caret + 1), false);
    case kBackspaceKey: return type(kEmptyPlace, caret);
    case kForwardDeleteKey: {
        const int32_t next = NextEditablePosition(caret + 1);
        // Unlike Backspace, which blanks the selected place, this blanks the following one and
        // leaves the caret there.
        return SelectChar(ioField, next) ? type(kEmptyPlace, next) : VFrame::kKeyPassedOn;
    }
    default: break;
    }
    if (!character || !AcceptChar(character, caret)) return VFrame::kKeyPassedOn;
    type(character, caret);
    // Filling the last place finds no further one, so the character stays and the focus moves on
    // by way of the Tab made in moveTo.
    return moveTo(NextEditablePosition(caret + 1), false);
}

} // namespace oldpack
