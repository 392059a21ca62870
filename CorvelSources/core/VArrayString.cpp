/*
 * Keeps an array of texts behind pointers, where a null pointer is an element without a text.
 * Readers turn null into a neutral answer such as 0, false or a cleared value, and comparisons put
 * it before the texts. Writers either change the text in place through Change, which makes one
 * where there was none, or swap in a new one with SetStringAt. In a stream a class code goes ahead
 * of each text, so that reading can make the same kind again.
 */
#include "core/VArrays.h"
#include "core/VStream.h"
#include "system/VResourceFile.h"

namespace oldpack {

constexpr int32_t kNoString = int32_t("NULL"_code); // stands for an element without a text

// A text that may lie in somebody's buffer becomes one of its own.
std::unique_ptr<VString> CopyElement(const std::unique_ptr<VString>& inText) {
    // Null stays null, so a copy keeps the difference between an empty text and none.
    return inText ? std::make_unique<VText>(*inText) : nullptr;
}

VString* VArrayString::GetStringRef(int32_t inIndex) const {
    // A negative offset means that there is no such element. The caller gets null for that as well
    // as for an element without a text, and one test covers both.
    const int32_t at = ToOffset(inIndex);
    return at < 0 ? nullptr : fElements[at].get();
}

// Takes the text over in any case: with an index that doesn't exist it is destroyed along with the
// parameter. The order isn't restored here, so callers on a sorted array have to see to it.
void VArrayString::SetStringAt(std::unique_ptr<VString> inText, int32_t inIndex) {
    const int32_t at = ToOffset(inIndex);
    if (at >= 0) fElements[at] = std::move(inText);
}

int32_t VArrayString::AdoptString(std::unique_ptr<VString> inText, bool inAll) {
    // The text is moved out when this runs, so it can be stored just once.
    return AppendWith(inAll, [&] { SetStringAt(std::move(inText), -1); });
}

void VArrayString::FromStringListResource(VResourceFile& inFile, int16_t inID) { inFile.GetStringList(*this, inID); }

bool VArrayString::GetBoolean(int32_t inIndex) const {
    const VString* text = GetStringRef(inIndex);
    return text && text->GetBoolean();
}

int16_t VArrayString::GetWord(int32_t inIndex) const {
    const VString* text = GetStringRef(inIndex);
    return text ? text->GetWord() : 0;
}

int32_t VArrayString::GetLong(int32_t inIndex) const {
    const VString* text = GetStringRef(inIndex);
    return text ? text->GetLong() : 0;
}

int32_t VArrayString::GetHour(int32_t inIndex) const {
    const VString* text = GetStringRef(inIndex);
    return text ? text->GetHour() : 0;
}

VDateRecord VArrayString::GetDate(int32_t inIndex) const {
    const VString* text = GetStringRef(inIndex);
    return text ? text->GetDate() : VDateRecord();
}

void VArrayString::CopyTo(VValue& outTarget, int32_t inIndex) const {
    if (const VString* text = GetStringRef(inIndex))
        outTarget.FromString(*text);
    else
        outTarget.Clear();
}

void VArrayString::GetString(VString& outText, const VValue* inFormat, int32_t inIndex) const {
    CopyTo(outText, inIndex);
    // The format is skipped for an element without a text, which thus stays empty instead of
    // becoming a formatted nothing.
    if (inFormat && GetStringRef(inIndex)) outText.ApplyTextFormat(TextOf(*inFormat));
}

template <typename Set>
bool VArrayString::Change(int32_t inIndex, Set inSet) {
    // Runs inSet on the element's text, making an empty one first if there is none. The result
    // isn't a sign of success: it is true if the element had a text before, and false both for a
    // missing index and for a text made just now.
    const int32_t at = ToOffset(inIndex);
    if (at < 0) return false;
    // Has to be read before the next line fills the gap.
    const bool hadText = fElements[at] != nullptr;
    if (!hadText) fElements[at] = std::make_unique<VText>();
    inSet(*fElements[at]);
    return hadText;
}

void VArrayString::FromBoolean(bool inValue, int32_t inIndex) {
    if (Change(inIndex, [=](VString& text) { text.FromBoolean(inValue); })) KeepSorted();
}

void VArrayString::FromLong(int32_t inValue, int32_t inIndex) {
    if (Change(inIndex, [=](VString& text) { text.FromLong(inValue); })) KeepSorted();
}

void VArrayString::FromReal(double inValue, int32_t inIndex) {
    if (Change(inIndex, [=](VString& text) { text.FromReal(inValue); })) KeepSorted();
}

void VArrayString::FromHour(int32_t inSeconds, int32_t inIndex) {
    Change(inIndex, [=](VString& text) { text.FromHour(inSeconds); });
}

void VArrayString::FromDate(const VDateRecord& inDate, int32_t inIndex) {
    Change(inIndex, [&](VString& text) { text.FromDate(inDate); });
}

void VArrayString::CopyFrom(const VValue& inSource, int32_t inIndex) {
    Change(inIndex, [&](VString& text) { inSource.GetString(text); });
}

void VArrayString::FromValue(const VValue& inSource, int32_t inIndex) {
    Change(inIndex, [&](VString& text) { text.FromValue(inSource); });
}

void VArrayString::FromString(const VValue& inText, int32_t inIndex) {
    auto text = std::make_unique<VText>(); // the old one might be too short
    // The source is read in full before the old text is destroyed, so inText may be that very
    // element.
    text->FromString(inText);
    SetStringAt(std::move(text), inIndex);
    KeepSorted();
}

int32_t VArrayString::CompareTo(const VValue& inOther, int32_t inOptions, int32_t inIndex) const {
    const VString* text = GetStringRef(inIndex);
    // An element without a text, or a missing one, is less than whatever it is compared with.
    return text ? text->CompareText(TextOf(inOther), inOptions) : -1;
}

int32_t VArrayString::CompareElements(int32_t inA, int32_t inB) const {
    // These are offsets into fElements, not indices: they are used without ToOffset and have to be
    // in range.
    const VString *a = fElements[inA].get(), *b = fElements[inB].get();
    // When a text is missing the flags are subtracted: null against a text is 0 - 1 = -1, the
    // other way round 1, and two nulls are equal with 0.
    return a && b ? a->CompareTextOptionOff(*b) : bool(a) - bool(b);
}

int32_t VArrayString::FindValue(const VValue& inValue, int32_t inStart, bool inForward, int32_t inMode) const {
    return Find(TextOf(inValue), inStart, inForward, inMode);
}

int32_t VArrayString::Find(const VString& inText, int32_t inStart, bool inForward, int32_t inMode) const {
    // The sign is turned for Search, and modes below -3 count as -3: 1 becomes -1, and -5 becomes
    // 3.
    const int32_t mode = -std::max(inMode, -3); // the modes of texts run the other way
    return Search(inStart, inForward, mode, [&](int32_t i) -> std::partial_ordering {
        // An element without a text counts as less than the one sought, as in CompareTo. Comparing
        // with 0 turns the number into the ordering Search wants.
        return (fElements[i] ? fElements[i]->CompareText(inText) : -1) <=> 0;
    });
}

VResult VArrayString::ReadFromStream(VStream& inStream, intptr_t) {
    if (const VResult error = ReadCount(inStream, 32)) return error;
    for (auto& text : fElements) {
        // The code read first decides what kind of text is made. If none is made, the element
        // stays null and has nothing more to read.
        text = CreateString(inStream.GetLong());
        if (text) text->ReadFromStream(inStream); // an empty text is no error of the stream's
        // Asked after each element, so a stream that ends early stops the loop. The elements read
        // up to then stay in the array.
        if (const VResult error = inStream.GetLastError()) return error;
    }
    return VE_OK;
}

VResult VArrayString::WriteToStream(VStream& inStream, intptr_t inParam) const {
    PutKind(inStream, inParam);
    inStream.PutLong(GetCount());
    for (const auto& text : fElements) {
        // Count, code and text have to keep this order, as ReadFromStream takes them back in the
        // same one.
        inStream.PutLong(text ? text->GetClassCode() : kNoString);
        if (text) text->WriteToStream(inStream);
    }
    // Errors aren't checked on the way; the stream is asked once, after the last element.
    return inStream.GetLastError();
}

} // namespace oldpack
