/*
 * Makes, inserts, reads back and renews the objects in a text whose content is computed: page
 * numbers, dates, expressions, hyperlinks, and HTML or RTF expressions. An object carries a packed
 * reference that says what it stands for, and can hold both the value it shows and a label that
 * names it; a flag picks between the two. The selection functions unpack the reference again, so
 * each format written here has its counterpart below. Changes replace the object's whole block in
 * the engine's data, which can move everything behind it, so loops over a text must correct their
 * positions.
 */
#include "text/xVergoObjects.h"

#include "Platform/Bytes.h"
#include "text/xVergoChunks.h"
#include "text/xVergoResources.h"
#include "text/xVergoTextExtraction.h"
#include "text/xVergoTextOwner.h"
#include "text/xVergoTextPictures.h"

using namespace oldpack;

// ---- Their texts ----

constexpr int32_t kReferenceMark = 3; // highlights
constexpr int32_t kLink = 1, kPlainLink = 4;

// Places in the list of object texts, from 1. The three link kinds take 6 to 8, which is why the
// HTML name is set to 9.
enum ObjectText : int32_t {
    kOpeningMark = 1,
    kClosingMark,
    kPageNumberName,
    kDateName,
    kPageCountName,
    kFirstLinkName, // one for each kind
    kHTMLName = 9,
    kRTFName,
};

static std::u16string GetObjectText(ObjectText inText) {
    VText text;
    GetPlugInText(kObjectTexts, inText, text);
    return text.CreateCFString();
}

// Highlights the label and switches the highlight off again behind it. Of each mark text just the
// first character is used, and an empty one adds nothing. The marks are joined on before the
// conversion, so they are converted with the label.
std::u16string MakeLabelData(std::u16string_view inLabel, int32_t inHighlight, bool inWithMarks) {
    std::u16string label;
    if (inWithMarks) label += GetObjectText(kOpeningMark).substr(0, 1);
    label += inLabel;
    if (inWithMarks) label += GetObjectText(kClosingMark).substr(0, 1);

    std::u16string text;
    AppendProperty(text, PROP_HIGHLIGHT, inHighlight);
    text += ConvertTextToData(label);
    AppendProperty(text, PROP_HIGHLIGHT, 0);
    return text;
}

static std::u16string MakeReferenceText(std::u16string_view inName) {
    return MakeLabelData(inName, kReferenceMark, true);
}

static std::u16string TextToEngineData(const VValue& inValue) {
    VText text;
    inValue.GetString(text);
    return ConvertTextToData(text.CreateCFString());
}

void FormatDateTime(const VDate& inDate, const VHour& inTime, uint16_t inFormat, VString& outText) {
    // The low byte is the date format and the high byte the time format, and 0 leaves that part
    // out: 0x0205 gives date format 5, a space and time format 2.
    const auto date = int16_t(inFormat & 0xFF), time = int16_t(inFormat >> 8);
    outText.ClearText(false);
    if (date) outText.AppendDateFormatted(inDate.GetDate(), date);
    if (date && time) outText.AppendUniChar(' ');
    if (time) outText.AppendHourFormatted(inTime, time);
}

static std::u16string MakeDateText(const VDate& inDate, const VHour& inTime, uint16_t inFormat) {
    VText text;
    FormatDateTime(inDate, inTime, inFormat, text);
    return TextToEngineData(text);
}

// Takes the given value or, when there is none, evaluates the expression itself. Images become
// stored pictures, the kinds from Boolean to string become text, and others give nothing. The
// picture shown before, if any, passes on its mode and, when it was sized, its size too.
std::u16string EvaluateExpression(const xVergoExpression& inExpression, const VValue* inValue,
                                  const xVergoPictureObject* inBefore) {
    // Owns the evaluated value until the end, as inValue then points into it.
    std::unique_ptr<VValue> current;
    if (!inValue) {
        current = inExpression.GetValue();
        inValue = current.get();
    }
    const int32_t kind = inValue ? inValue->GetValueKind() : int32_t(kEmptyValue);
    const bool isSized = inBefore && inBefore->IsSized();
    xVergoPictureInfo info;
    if (inBefore) info.mode = inBefore->mode;
    if (isSized) info = {inBefore->width, inBefore->height, inBefore->mode, inBefore->keep, true};
    std::u16string text;
    if (kind == kImageValue) text = StoreTextPicture(*inValue, info);
    if (kind >= kBooleanValue && kind <= kStringValue) text = TextToEngineData(*inValue);
    // An expression may yield no picture this time; an object with the size alone keeps that size
    // for the next evaluation.
    if (text.empty() && isSized) // what somebody gave it waits for the next one
        xVergoPictureObject{
            .width = inBefore->width, .height = inBefore->height, .keep = inBefore->keep, .mode = inBefore->mode}
            .AppendTo(text);
    return text;
}

// ---- Making and inserting ----

static std::vector<uint8_t> Pack(auto inNumber) {
    // The width follows the argument's type: four bytes for page number formats, two for dates.
    // The readers check this size, so changing a parameter's type changes the stored form.
    std::vector<uint8_t> bytes(sizeof inNumber);
    platform::PutBE(bytes.data(), inNumber);
    return bytes;
}

int32_t InsertObject(xVergoEngine& ioText, xVergoComputedObject inObject) {
    // New objects follow the display mode that the text is in now; the makers leave this flag
    // alone.
    inObject.showsLabel = ioText.ShowsReferences();
    std::u16string block;
    inObject.AppendTo(block);
    return ioText.Insert(block);
}

// The value is a mere placeholder, since the real number depends on where the object stands;
// GetPageNumberText works it out.
xVergoComputedObject MakePageNumber(uint32_t inFormat) {
    xVergoComputedObject object{
        .tag = kPageNumberObject,
        .reference = Pack(inFormat),
        .label = MakeReferenceText(GetObjectText(inFormat & kPageCountFlag ? kPageCountName : kPageNumberName))};
    object.FillPageNumberPlaceholder();
    return object;
}

// The reference holds the format but not the moment, so recomputing the object shows the current
// date and time.
xVergoComputedObject MakeDateTime(const VDate& inDate, const VHour& inTime, uint16_t inFormat) {
    return {.tag = kDateObject,
            .reference = Pack(inFormat),
            .value = MakeDateText(inDate, inTime, inFormat),
            .label = MakeReferenceText(GetObjectText(kDateName))};
}

xVergoComputedObject MakeExpression(const xVergoExpression& inExpression, const VValue* inValue,
                                    const xVergoPictureObject* inBefore) {
    return {.tag = kExpressionObject,
            .reference = inExpression.Save(),
            .value = EvaluateExpression(inExpression, inValue, inBefore),
            .label = MakeReferenceText(inExpression.GetLabel())};
}

static std::u16string MakeValueData(const xVergoHyperlink& inLink) {
    return MakeLabelData(inLink.GetLabel().CreateCFString(), inLink.GetFlag() ? kLink : kPlainLink, false);
}

static std::u16string MakeReferenceData(const xVergoHyperlink& inLink) {
    const std::u16string target = inLink.GetTarget().CreateCFString();
    // kNone is -1 and would pick the text before the first link name, which is the one for page
    // counts.
    if (inLink.GetKind() == xVergoHyperlink::kNone) return MakeReferenceText(target);
    return MakeReferenceText(GetObjectText(ObjectText(kFirstLinkName + int32_t(inLink.GetKind()))) + u':' + target);
}

xVergoComputedObject MakeHyperlink(const xVergoHyperlink& inLink) {
    return {.tag = kHyperlinkObject,
            .reference = WriteToMemory([&](VStream& stream) { inLink.Write(stream); }),
            .value = MakeValueData(inLink),
            .label = MakeReferenceData(inLink)};
}

int32_t InsertHyperlink(xVergoEngine& ioText, xVergoHyperlink inLink) {
    // A link without a label shows its target. When that is blank too, nothing would be visible,
    // so nothing is inserted and kNoExpression is returned.
    if (inLink.GetLabel().IsBlank()) inLink.SetLabel(inLink.GetTarget());
    return inLink.GetLabel().IsBlank() ? kNoExpression : InsertObject(ioText, MakeHyperlink(inLink));
}

constexpr VCode kExpressionChunk = "wEXP"_code, kExpressionVersion = "0100"_code;

// The object gets a label but no value here. Any tag other than the HTML one is named as RTF.
xVergoComputedObject MakeObjectExpression(uint16_t inTag, const VString& inExpression) {
    const std::u16string name = GetObjectText(inTag == kHTMLObject ? kHTMLName : kRTFName);
    return {.tag = inTag,
            .reference = WriteToMemory([&](VStream& stream) {
                WriteHead(stream, kExpressionChunk, kExpressionVersion);
                inExpression.WriteToStream(stream);
            }),
            .label = MakeReferenceText(name + u':' + inExpression.CreateCFString())};
}

// ---- What is selected ----

// The object that the selection begins with, when it has the tag.
static std::optional<xVergoComputedObject> GetSelectedObject(const xVergoEngine& inText, uint16_t inTag) {
    // Property blocks may stand between the start of the selection and the object, so they are
    // passed over. Anything else there, such as text, means that no object is found.
    xVergoTextCursor cursor = inText.WalkFrom(inText.GetSelectionDataStart());
    while (cursor.Next() && cursor.IsProperty()) {
    }
    if (!cursor.IsObject() || cursor.GetTag() != inTag) return {};
    return xVergoComputedObject::Read(cursor.GetObject());
}

template <typename Number>
static bool GetSelectedFormat(const xVergoEngine& inText, uint16_t inTag, Number& outFormat) {
    const auto object = GetSelectedObject(inText, inTag);
    // A reference of another size isn't read, and the caller's preset format stays.
    if (!object || object->reference.size() != sizeof(Number)) return false;
    outFormat = platform::GetBE<Number>(object->reference.data());
    return true;
}

bool GetSelectedPageNumberFormat(const xVergoEngine& inText, uint32_t& outFormat) {
    outFormat = 0;
    return GetSelectedFormat(inText, kPageNumberObject, outFormat);
}

bool GetSelectedDateFormat(const xVergoEngine& inText, uint16_t& outFormat) {
    outFormat = 5; // a date alone
    return GetSelectedFormat(inText, kDateObject, outFormat);
}

bool GetSelectedHyperlink(const xVergoEngine& inText, xVergoHyperlink& outLink) {
    const auto object = GetSelectedObject(inText, kHyperlinkObject);
    return object && ReadFromMemory(object->reference, [&](VStream& stream) { return outLink.Read(stream) == VE_OK; });
}

std::unique_ptr<xVergoExpression> GetSelectedExpression(const xVergoEngine& inText) {
    const auto object = GetSelectedObject(inText, kExpressionObject);
    // The reference is loaded as not swapped; RecomputeObjects saves swapped ones anew for this
    // reason.
    return object ? inText.GetOwner().LoadExpression(object->reference, false) : nullptr;
}

bool GetSelectedObjectExpression(const xVergoEngine& inText, uint16_t inTag, VString& outExpression) {
    const auto object = GetSelectedObject(inText, inTag);
    return object && ReadObjectExpression(object->reference, outExpression);
}

// Tries the headed form first, then the bare text in either byte order, and takes the first that
// reads without an error. The header has to be tried first, as bare text has nothing to tell it
// by.
bool ReadObjectExpression(std::span<const uint8_t> inReference, VString& outExpression) {
    const auto readText = [&](VStream& stream) {
        outExpression.ReadFromStream(stream);
        return stream.GetLastError() == VE_OK;
    };
    if (ReadFromMemory(inReference, [&](VStream& stream) {
            return ReadHead(stream, kExpressionChunk, kExpressionVersion) && readText(stream);
        }))
        return true;
    // In old documents it is the text alone, in their order.
    for (const VByteOrder order : {kBigEndian, kLittleEndian})
        if (ReadFromMemory(inReference, [&](VStream& stream) {
                stream.SetByteOrders(order, kBigEndian);
                return readText(stream);
            }))
            return true;
    // A failed attempt may have left something in the text.
    outExpression.ClearText(false);
    return false;
}

// Gives the text to show for a page number object, and an empty one when the item is something
// else, shows its label, or has a reference of the wrong size. The flag in the format tells the
// owner whether the count is wanted, and the low four bits are the style for FormatNumber.
std::u16string GetPageNumberText(const xVergoEngine& inText, const xVergoTextCursor& inObject) {
    if (inObject.GetTag() != kPageNumberObject) return {};
    const auto object = xVergoComputedObject::Read(inObject.GetObject());
    if (!object || object->showsLabel || object->reference.size() != sizeof(uint32_t)) return {};
    const uint32_t format = platform::GetU32(object->reference.data());
    return FormatNumber(inText.GetOwner().GetPageNumber(inText, inObject.GetPosition(), format & kPageCountFlag),
                        format & 15);
}

// ---- Changing them ----

// Both texts stay in the object, so that no position changes.
void ApplyObjectDisplayMode(xVergoEngine& ioText, int32_t inFrom, int32_t inTo) {
    while (inFrom < inTo) {
        // Each turn walks afresh from behind the last object, as a cursor shouldn't outlive a
        // change to the data it reads.
        xVergoTextCursor cursor = ioText.Walk(inFrom, inTo);
        std::optional<xVergoComputedObject> object;
        while (!object && cursor.Next())
            if (cursor.IsObject()) object = xVergoComputedObject::Read(cursor.GetObject());
        if (!object) return;
        // This is both the end of the block to replace and the start of the next search. It holds
        // after the replacement because the block keeps its size.
        inFrom = cursor.GetEnd();
        if (object->showsLabel == ioText.ShowsReferences()) continue;
        object->showsLabel = ioText.ShowsReferences();
        std::u16string block;
        object->AppendTo(block);
        ioText.RestoreData(cursor.GetPosition(), inFrom, block);
    }
}

// Documents are stored without what their expressions show, so both texts are made anew.
static void Recompute(xVergoTextOwner& inOwner, xVergoComputedObject& ioObject, bool inSwapped = false) {
    // A date with a reference of another size keeps the texts it has.
    if (ioObject.tag == kDateObject && ioObject.reference.size() == sizeof(uint16_t)) {
        VDate today;
        VHour now;
        today.FromToday();
        now.FromNow();
        ioObject.value = MakeDateText(today, now, platform::GetU16(ioObject.reference.data()));
    } else if (ioObject.tag == kExpressionObject) {
        const auto expression = inOwner.LoadExpression(ioObject.reference, inSwapped);
        // An expression that can't be loaded leaves the object as it was.
        if (!expression) return;
        // From here on the reference is in the usual byte order and can be loaded without
        // swapping.
        if (inSwapped) ioObject.reference = expression->Save();
        // Must be looked up before the value is overwritten, since the size given to a picture is
        // kept there alone.
        const auto before = FindPictureInObject(ioObject.value);
        ioObject.value = EvaluateExpression(*expression, nullptr, before ? &*before : nullptr);
        ioObject.label = MakeReferenceText(expression->GetLabel());
    }
}

static bool IsRecomputed(const xVergoTextCursor& inItem) {
    return inItem.IsObject() && (inItem.GetTag() == kDateObject || inItem.GetTag() == kExpressionObject);
}

// Works on plain data before any engine is involved. The cursor reads the original text, so the
// result is built beside it, and the original is changed only after the walk.
void RecomputeObjects(std::u16string& ioText, xVergoTextOwner& inOwner, bool inSwapped) {
    std::u16string text;
    size_t copied = 0;
    for (xVergoTextCursor cursor(ioText); cursor.Next();) {
        if (!IsRecomputed(cursor)) continue;
        auto object = xVergoComputedObject::Read(cursor.GetObject());
        if (!object) continue;
        Recompute(inOwner, *object, inSwapped);
        // Copies what lies between the last renewed object and this one. Objects that can't be
        // read are skipped and so copied along with it.
        text.append(ioText, copied, size_t(cursor.GetPosition()) - copied);
        object->AppendTo(text);
        copied = size_t(cursor.GetEnd());
    }
    // What follows the last renewed object is still in place, so only the part before it is
    // exchanged.
    if (copied > 0) ioText.replace(0, copied, text);
}

static int32_t RecomputeObject(xVergoEngine& ioText, const xVergoTextCursor& inBlock) {
    auto object = xVergoComputedObject::Read(inBlock.GetObject());
    if (!object) return kDone;
    Recompute(ioText.GetOwner(), *object);
    std::u16string block;
    object->AppendTo(block);
    const int32_t from = inBlock.GetPosition(), to = inBlock.GetEnd();
    // An unchanged object leaves no step to undo.
    if (block == ioText.GetData(from, to)) return kDone;
    return ioText.WithUndo(kReplaceAction, 0, [&] { return ioText.ReplaceData(from, to, block); });
}

// Places are counted from the end, as objects change their sizes.
bool RecomputeObjects(xVergoEngine& ioText, int32_t inFrom, int32_t inTo) {
    // With 100 units and a range from 20 to 60, 40 lie behind and 80 are left. If the object at 30
    // to 40 grows by 5, left is 60 and the next walk starts at 105 - 60 = 45, right behind it.
    const int32_t behind = ioText.GetDataSize() - inTo;
    bool found = false;
    for (int32_t left = ioText.GetDataSize() - inFrom; left > behind; found = true) {
        xVergoTextCursor cursor = ioText.Walk(ioText.GetDataSize() - left, ioText.GetDataSize() - behind);
        while (cursor.Next() && !IsRecomputed(cursor)) {
        }
        if (!cursor.IsObject()) break;
        // Measured before the object is renewed, while the cursor's end still fits the data size.
        left = ioText.GetDataSize() - cursor.GetEnd();
        RecomputeObject(ioText, cursor);
    }
    return found;
}

int32_t RecomputeSelectedObject(xVergoEngine& ioText) {
    const int32_t object = ioText.FindObject(xVergoEngine::kDatesAndExpressions, ioText.GetSelectionDataStart(),
                                             ioText.GetSelectionDataEnd());
    if (object < 0) return kDone;
    // Selects by character, where an object counts as one. The data start of the new selection may
    // still lie before property blocks, so the walk below goes on to the object.
    ioText.Select(object, object + 1);
    xVergoTextCursor cursor = ioText.WalkFrom(ioText.GetSelectionDataStart());
    while (cursor.Next() && !cursor.IsObject()) {
    }
    return RecomputeObject(ioText, cursor);
}

static bool CanFreeze(const xVergoTextCursor& inItem) {
    // Page numbers stay objects even when links are frozen, as their text depends on the place.
    return inItem.IsObject() && IsComputedTag(inItem.GetTag()) && inItem.GetTag() != kPageNumberObject;
}

// What an object shows, without its look as such.
static std::u16string GetFrozenText(const xVergoObject& inObject) {
    std::u16string text;
    // Other formatting within the shown text is kept, and so are pictures; just the highlight
    // blocks are dropped.
    for (xVergoTextCursor cursor(inObject.shown); cursor.Next();)
        if (!cursor.IsProperty() || cursor.GetTag() != PROP_HIGHLIGHT)
            text += inObject.shown.substr(size_t(cursor.GetPosition()), size_t(cursor.GetEnd() - cursor.GetPosition()));
    return text;
}

// Replaces objects by what they show, as one action to undo. Without links, this covers dates and
// expressions alone. The first error ends the loop and is returned.
int32_t FreezeObjects(xVergoEngine& ioText, const xVergoTextRange& inRange, bool inWithLinks) {
    return ioText.WithUndo(kFreezeAction, 0, [&] {
        int32_t error = kDone, end = inRange.dataEnd;
        for (int32_t position = inRange.dataStart; position < end && !error;) {
            xVergoTextCursor cursor = ioText.Walk(position, end);
            while (cursor.Next() && !(inWithLinks ? CanFreeze(cursor) : IsRecomputed(cursor))) {
            }
            if (!cursor.IsObject()) break;
            const std::u16string text = GetFrozenText(cursor.GetObject());
            error = ioText.ReplaceData(cursor.GetPosition(), cursor.GetEnd(), text);
            // Goes on behind the inserted text, so that what it contains isn't examined again.
            position = cursor.GetPosition() + int32_t(text.size());
            // Moves the end by the change in size: an object at 10 to 30 that becomes 5 units sets
            // the position to 15 and the end back by 15.
            end += position - cursor.GetEnd();
        }
        return error;
    });
}
