/*
 * Turns the body text into HTML held in memory, then puts the head before it and sends the whole
 * page to the stream. WriteItems walks the text and changes fFormat as it meets properties, while
 * characters and objects go to fOutput. Whatever writes into a paragraph calls BeginText first,
 * which opens one if needed, and CompleteParagraph closes it; fIsParagraphStart tells which state
 * holds. The virtual methods supply the tags of a dialect. Fields run WriteItems again on the text
 * they show.
 */
#include "formats/html/xVergoHTMLWriter.h"

#include "Platform/text/Unicode.h"
#include "formats/html/xVergoHTMLScanner.h"
#include "graphics/VPicture.h"
#include "graphics/VQuickTime.h"
#include "system/VFile.h"
#include "system/VFolder.h"
#include "text/xVergoChunks.h"
#include "text/xVergoObjects.h"
#include "text/xVergoTextPictures.h"

#include <algorithm>

using namespace oldpack;

xVergoHTMLWriter::xVergoHTMLWriter(xVergoDocument& ioDocument, const VFile* inFile, bool inIsASCII)
    : fDocument(ioDocument), fOutput(inIsASCII) {
    if (!inFile) return;
    fPictureFolder = inFile->GetRef().Parent().Child(u"images");
    fPageName = inFile->GetRef().Name();
    // Without a dot, rfind gives npos, which min turns into the length: the extension is empty and
    // the name stays whole. The last dot alone counts, so "Plan.v2.html" becomes "Plan.v2", while
    // "Plan.v2" keeps its end.
    const size_t dot = std::min(fPageName.rfind(u'.'), fPageName.size());
    const std::u16string_view extension = std::u16string_view(fPageName).substr(dot);
    if (EqualsHTMLName(extension, ".html") || EqualsHTMLName(extension, ".htm")) fPageName.resize(dot);
}

int32_t xVergoHTMLWriter::WritePage(VStream& ioStream) {
    WriteBody();
    const std::string page = GetPage();
    // PutData gets a 32-bit count, and the cast below would cut a larger size.
    if (page.size() > UINT32_MAX) return kNotWritten;
    ioStream.PutData(page.data(), uint32_t(page.size()));
    // A picture that failed doesn't stop the page, which is written in full, but the caller still
    // gets kNotWritten.
    return fHasFailed || ioStream.GetLastError() ? kNotWritten : kDone;
}

void xVergoHTMLWriter::WriteBody() {
    constexpr int32_t shortest = 3000;
    const xVergoEngine& text = fDocument.GetText(kBody);
    if (text.GetDataSize() > shortest) fProgress = fDocument.GetWork().NewProgress(kSavingProgress, text.GetDataSize());
    WriteItems(text.Walk(0, text.GetDataSize()));
    // Text that ends without a return leaves its last paragraph open. After a return, or in an
    // empty body, nothing is open, and CompleteParagraph would add a blank paragraph.
    if (!fIsParagraphStart) CompleteParagraph();
    EndBody();
}

std::string xVergoHTMLWriter::GetPage() const {
    VText title;
    fDocument.GetFiling().GetTitle(title);
    xVergoHTMLOutput head;
    head.WriteLine("<!DOCTYPE HTML PUBLIC " + std::string(GetDocumentType()) + ">\r\n<html>\r\n<head>");
    head.WriteLine("<meta http-equiv=\"Content-Type\" content=\"text/html; charset=UTF-8\">");
    head.WriteLine("<meta name=\"Generator\" content=\"Qo Vergo 2004\">");
    head.WriteCode("<title>");
    head.WriteString(title.CreateCFString());
    head.WriteLine("</title>");
    head.WriteLine(GetStyleSheet() + "</head>\r\n<body>");
    return head.GetCode() + fOutput.GetCode() + "</body>\r\n</html>\r\n";
}

void xVergoHTMLWriter::BeginText() {
    // Both flags are cleared as they are read, so a paragraph is opened once however many pieces
    // it has, and a page break counts for one paragraph.
    if (std::exchange(fIsParagraphStart, false)) {
        WriteParagraphStart(std::exchange(fIsPageStart, false));
        fOutput.BeginLine();
    }
    // This runs for each piece, since properties may have changed within the paragraph.
    WriteFontStart();
}

void xVergoHTMLWriter::WriteItems(xVergoTextCursor inCursor) {
    constexpr size_t longest = 1 << 16;
    inCursor.LimitText(longest);
    while (inCursor.Next()) {
        fPosition = inCursor.GetPosition();
        if (inCursor.IsProperty())
            fFormat.Apply(inCursor.GetTag(), inCursor.GetValue());
        else if (inCursor.IsObject())
            WriteObject(inCursor);
        else
            WriteCharacters(inCursor.GetText());
        if (fProgress) fProgress(inCursor.GetEnd());
    }
}

void xVergoHTMLWriter::WriteCharacters(std::u16string_view inText) {
    // Each return completes a paragraph. With "ab", a return and "cd" at position 10, "ab" is
    // written, fPosition moves to 13, and "cd" is left for the code below, in a paragraph that
    // stays open. The inner call gets no return, so it goes one level deep.
    for (size_t end; (end = inText.find(kReturn)) != inText.npos; inText.remove_prefix(end + 1)) {
        WriteCharacters(inText.substr(0, end));
        CompleteParagraph();
        fPosition += int32_t(end) + 1;
    }
    if (inText.empty()) return;
    // This has to be known before BeginText, as the start of a paragraph may ask IsMirrored. In a
    // field it stays neutral, and the laid out line decides.
    if (!fIsInField) fDirection = ubidi_getBaseDirection(inText.data(), int32_t(inText.size()));
    BeginText();
    WriteText(inText);
    fDirection = UBIDI_NEUTRAL;
}

void xVergoHTMLWriter::CompleteParagraph() {
    if (fIsParagraphStart) { // an empty one would have no height
        BeginText();
        fOutput.WriteSpaces(1);
    }
    CloseParagraph();
    fIsParagraphStart = true;
}

bool xVergoHTMLWriter::IsMirrored() const {
    const int32_t alignment = fFormat.properties.GetProperty(PROP_ALIGNMENT);
    // Where the alignment settles it, no direction is needed and no line is looked up.
    if (!::IsMirrored(true, alignment)) return false;
    if (fDirection != UBIDI_NEUTRAL) return fDirection == UBIDI_RTL;
    return fDocument.GetArea(kBody).lines.FindLine(fPosition)->IsRightToLeft(); // which may have to be laid out first
}

std::string xVergoHTMLWriter::GetFontFamily() const {
    VText name;
    fDocument.GetFonts().GetFontName(fFormat.properties.GetProperty(PROP_FONT), name);
    return name.ToUTF8();
}

// ---- Objects ----

void xVergoHTMLWriter::WriteObject(const xVergoTextCursor& inCursor) {
    const xVergoObject& object = inCursor.GetObject();
    switch (inCursor.GetTag()) {
    case kSoftHyphenObject: return;
    case kTabObject: BeginText(); return WriteTab(inCursor.GetPosition());
    case kPictureObject: return WritePicture(object);
    case kHyperlinkObject: return WriteHyperlink(object);
    case kHTMLObject: return WriteHTMLExpression(object);
    case kColumnBreakObject:
    case kPageBreakObject:
        CompleteParagraph();
        // Set after CompleteParagraph, which may open a blank paragraph and use up the flag. Of
        // two page breaks in a row, the first counts for the blank paragraph between them, the
        // second for what follows.
        fIsPageStart = inCursor.GetTag() == kPageBreakObject;
        return;
    case kPageNumberObject:
        if (const std::u16string number = GetPageNumberText(fDocument.GetText(kBody), inCursor); !number.empty())
            return WriteCharacters(number);
        break;
    default: break;
    }
    // Properties inside a field change fFormat too, and would otherwise go on in the text behind
    // it.
    const xVergoProperties around = fFormat.properties;
    fIsInField = true;
    // Positions go on counting in the body: if the object ends at 120 and shows 20 characters,
    // they start at 100.
    WriteItems(xVergoTextCursor(object.shown, xVergoTextCursor::kWholeObjects,
                                inCursor.GetEnd() - int32_t(object.shown.size())));
    fIsInField = false;
    fFormat.properties = around;
}

// Links to documents and methods mean something in the host alone: others get their text.
void xVergoHTMLWriter::WriteHyperlink(const xVergoObject& inObject) {
    const auto object = xVergoComputedObject::Read(inObject);
    xVergoHyperlink link;
    const auto read = [&](VStream& stream) { return link.Read(stream) == VE_OK; };
    if (!object || !ReadFromMemory(object->reference, read)) return;
    const std::u16string label = link.GetLabel().CreateCFString();
    if (link.GetKind() != xVergoHyperlink::kURL) return WriteCharacters(label);
    BeginText();
    fOutput.WriteCode("<a");
    fOutput.WriteAttribute("href", EscapeAddress(link.GetTarget().ToUTF8(), true));
    fOutput.WriteCode(">");
    // WriteCharacters would split the label at a return and close the paragraph inside the open
    // link.
    WriteText(label);
    fOutput.WriteCode("</a>");
}

// It is HTML already.
void xVergoHTMLWriter::WriteHTMLExpression(const xVergoObject& inObject) {
    const auto object = xVergoComputedObject::Read(inObject);
    VText expression;
    if (!object || !ReadObjectExpression(object->reference, expression)) return;
    BeginText();
    fOutput.WriteCode(expression.ToUTF8());
}

// Drawings get twice as many pixels as points, for screens that have them. Photos stay as they are.
static platform::PictureData MakeSharp(platform::PictureData inPicture) {
    const auto frame = platform::PictureFrame(inPicture);
    constexpr int64_t mostPoints = 1 << 21;
    if (!frame || !platform::PhotoIn(inPicture).empty()) return inPicture;
    // 1000 by 2000 points make 2,000,000, below the limit of 2,097,152, and are drawn at 2000 by
    // 4000. 1500 by 1500 make 2,250,000 and stay as they are. The product is taken in 64 bits so
    // that large frames can't overflow it.
    if (int64_t(frame->Width()) * frame->Height() > mostPoints) return inPicture;
    const platform::Rect larger{0, 0, frame->Width() * 2, frame->Height() * 2};
    const auto recorder = platform::RecordPicture(larger);
    platform::DrawPicture(inPicture, recorder->GetPort(), larger);
    return recorder->EndRecording();
}

// Answers its name; empty for what is no picture.
std::u16string xVergoHTMLWriter::WritePictureFile(const platform::PictureData& inPicture) {
    char number[16];
    // Pages in one folder share the pictures' folder, so the page's name comes first, as in
    // "Plan001.jpg". The number is padded to three digits but not cut: after 999 comes 1000.
    snprintf(number, sizeof number, "%03d.jpg", ++fPictureCount);
    const std::u16string name = fPageName + platform::ToUTF16(number);
    VFolder folder(fPictureFolder);
    if (!folder.Exists() && folder.Create(false)) fHasFailed = true;
    const VResult result =
        VQuickTime::ExportPicture(MakeSharp(inPicture), VFile(fPictureFolder.Child(name)), "JPEG"_code);
    if (result == VE_BAD_IMAGE) return {};
    // The name is still answered, so the page refers to the picture although its file may be
    // missing.
    if (result) fHasFailed = true;
    return name;
}

void xVergoHTMLWriter::WritePicture(const xVergoObject& inObject) {
    auto object = xVergoPictureObject::Read(inObject);
    if (!object || !fPictureFolder.IsSet()) return;
    // The key is the picture's data without its size, so one file can serve several sizes. An
    // empty name is remembered as well, and data that gave no picture isn't tried again.
    const auto [known, isNew] = fPictureNames.try_emplace(platform::ContentHash(object->data));
    std::u16string& name = known->second;
    if (isNew) {
        object->id = 0; // not to be kept when it was not drawn yet
        const auto picture = GetTextPicture(fDocument.GetText(kBody), *object);
        const platform::PictureData data = picture ? picture->GetData()->ToPict() : platform::PictureData();
        if (!data.empty()) name = WritePictureFile(data);
    }
    if (name.empty()) return; // nobody could show it

    // The size comes from the object and its format, not from the file, whose pixels MakeSharp may
    // have doubled.
    fDocument.GetArea(kBody).lines.FitPicture(*object, fFormat);
    BeginText();
    fOutput.WriteCode("<img");
    fOutput.WriteNumberAttribute("width", object->width);
    fOutput.WriteNumberAttribute("height", object->height);
    fOutput.WriteAttribute("alt", u"");
    fOutput.WriteAttribute("src", u"./images/" + EscapeAddress(platform::ToUTF8(name), false));
    WritePictureStyle(object->width, object->height);
    fOutput.WriteCode(">");
}
