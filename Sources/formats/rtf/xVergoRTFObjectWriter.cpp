// How the writer of RTF gives the objects of a text.
#include "Platform/Bytes.h"
#include "formats/rtf/xVergoExportRTF.h"
#include "formats/rtf/xVergoRTFWords.h"
#include "formats/xVergoFields.h"
#include "graphics/VPicture.h"
#include "text/xVergoChunks.h"
#include "text/xVergoObjects.h"
#include "text/xVergoTextPictures.h"

using namespace oldpack;
using enum xVergoRTFMeaning;

// The first cases write a word or hand over and return. The rest fall through to the computed
// object, and one that can't be read leaves nothing in the output.
void xVergoExportRTF::WriteObject(const xVergoTextCursor& inCursor) {
    BeginItem();
    const uint16_t tag = inCursor.GetTag();
    switch (tag) {
    case kTabObject: fDirection.AddTab(); return fOutput.WriteControlWord("tab");
    case kSoftHyphenObject: return fOutput.WriteSymbol('-');
    case kColumnBreakObject:
    case kPageBreakObject:
        // The tag itself is the code by which the word for the break is looked up, so both breaks
        // share this case.
        fOutput.WriteControlWord(GetRTFWord(kBreak, int16_t(tag), 0));
        fIsParagraphStart = true;
        return;
    case kPictureObject: return WriteTextPicture(inCursor.GetObject());
    case kExpressionObject: { // what it shows is text like any other
        const std::u16string_view shown = inCursor.GetObject().shown;
        fIsInField = true;
        // The shown text gets a cursor of its own that starts at the object's end less its length:
        // 5 units in an object that ends at 40 start at 35.
        WriteItems(xVergoTextCursor(shown, xVergoTextCursor::kWholeObjects, inCursor.GetEnd() - int32_t(shown.size())));
        fIsInField = false;
        return;
    }
    default: break;
    }
    const auto object = xVergoComputedObject::Read(inCursor.GetObject());
    if (!object) return;
    const std::vector<uint8_t>& reference = object->reference;
    // The size is checked before the bytes are read as a number: four here, two for a date. A
    // reference of another size writes nothing.
    if (tag == kPageNumberObject && reference.size() == sizeof(uint32_t))
        WritePageNumberField(inCursor, platform::GetU32(reference.data()));
    if (tag == kDateObject && reference.size() == sizeof(uint16_t))
        WriteDateTimeField(platform::GetU16(reference.data()));
    if (tag == kHyperlinkObject) WriteHyperlinkField(reference);
    if (tag == kRTFObject) WriteExpression(reference);
}

// ---- Fields ----

void xVergoExportRTF::BeginField(std::u16string_view inInstruction) {
    // Gives {\field{\*\fldinst{instruction}}{\fldrslt{ and leaves three groups open, so that what
    // is written next becomes the result. Each call needs an EndField.
    fOutput.OpenGroup("field");
    fOutput.OpenGroup("*\\fldinst");
    fOutput.OpenGroup();
    fOutput.WriteString(inInstruction);
    fOutput.CloseGroup();
    fOutput.CloseGroup();
    fOutput.OpenGroup("fldrslt");
    fOutput.OpenGroup();
}

void xVergoExportRTF::EndField() {
    for (int i = 0; i < 3; i++) fOutput.CloseGroup();
}

// In headers and footers, the first number stands for all.
void xVergoExportRTF::WritePageNumberField(const xVergoTextCursor& inCursor, uint32_t inFormat) {
    // Outside the body the shown number is 1, in the style of the lowest four bits: a format of
    // 0x13 gives style 3.
    BeginField(MakePageNumberInstruction(inFormat));
    fOutput.WriteString(fArea->number == kBody ? GetPageNumberText(fArea->engine, inCursor)
                                               : FormatNumber(1, inFormat & 15));
    EndField();
}

// The low byte chooses the date and the high byte the time, and zero leaves that part out: 0x0203
// is date 3 and time 2, with a space between their pictures.
void xVergoExportRTF::WriteDateTimeField(uint16_t inFormat) {
    const int32_t date = inFormat & 0xFF, time = inFormat >> 8;
    std::u16string picture = GetFieldDatePicture(int16_t(date));
    if (date && time) picture += u' ';
    if (time) picture += GetFieldTimePicture(int16_t(time));

    VDate today;
    VHour now;
    VText text;
    today.FromToday();
    now.FromNow();
    FormatDateTime(today, now, inFormat, text);
    BeginField(u" TIME \\@ \"" + picture + u"\" ");
    fOutput.WriteString(text.CreateCFString());
    EndField();
}

// Links to documents and methods mean something in the host alone: others get their text.
void xVergoExportRTF::WriteHyperlinkField(std::span<const uint8_t> inReference) {
    xVergoHyperlink link;
    if (!ReadFromMemory(inReference, [&](VStream& stream) { return link.Read(stream) == VE_OK; })) return;
    const bool isAddress = link.GetKind() == xVergoHyperlink::kURL;
    if (isAddress) {
        std::u16string address = link.GetTarget().CreateCFString();
        // A quote would end the address within the instruction. Each round takes one away and puts
        // none back, so the loop ends: a"b becomes a%22b.
        for (size_t quote; (quote = address.find(u'"')) != address.npos;) address.replace(quote, 1, u"%22");
        BeginField(u"HYPERLINK \"" + address + u"\" ");
    } else {
        fOutput.OpenGroup();
    }
    // Colour and underline need no words to end them, since the group opened in either branch
    // closes behind the label. A colour of -1 writes no colour word.
    if (link.GetFlag()) {
        const auto colour = int32_t(fDocument.GetParams().linkColor1);
        if (colour != -1) fOutput.WriteControlWordNumber("cf", fColours.GetIndex(colour));
        fOutput.WriteControlWord("ul");
    }
    fOutput.WriteString(link.GetLabel().CreateCFString());
    if (isAddress)
        EndField();
    else
        fOutput.CloseGroup();
}

// It is RTF already.
void xVergoExportRTF::WriteExpression(std::span<const uint8_t> inReference) {
    VText expression;
    // WriteCode and not WriteString, which would escape the backslashes and braces and show the
    // code as text.
    if (ReadObjectExpression(inReference, expression)) fOutput.WriteCode(expression.CreateCFString());
}

// ---- Pictures ----

void xVergoExportRTF::WriteTextPicture(const xVergoObject& inObject) {
    auto object = xVergoPictureObject::Read(inObject);
    if (!object) return;
    object->id = 0; // not to be kept when it was not drawn yet
    // This comes before the picture is fetched and written, as the width and height below are
    // those the object has after fitting.
    fArea->lines.FitPicture(*object, fFormat);
    if (const auto picture = GetTextPicture(fArea->engine, *object))
        WritePicture(*picture->GetData(), object->width, object->height);
}
