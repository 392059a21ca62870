// Goes over the body of a document for those who write it as a page, and writes what all dialects have in common:
// links, HTML expressions, and pictures, which become files in a folder beside the page.
#pragma once

#include "Platform/drawing/ImageCache.h"
#include "Platform/drawing/Pictures.h"
#include "Platform/files/Files.h"
#include "core/VProgressCallBack.h"
#include "document/xVergoDocument.h"
#include "formats/html/xVergoHTMLOutput.h"

#include <map>
#include <unicode/ubidi.h>

struct xVergoObject;

class xVergoHTMLWriter {
protected:
    // Without a file there is no place for pictures, and they are left out.
    xVergoHTMLWriter(xVergoDocument& ioDocument, const oldpack::VFile* inFile, bool inIsASCII);
    virtual ~xVergoHTMLWriter() = default;

    int32_t WritePage(oldpack::VStream& ioStream);

    virtual std::string_view GetDocumentType() const = 0;
    virtual std::string GetStyleSheet() const { return {}; }

    virtual void WriteParagraphStart(bool inOnNewPage) = 0;
    virtual void WriteFontStart() = 0; // with the formatting that holds for what follows
    virtual void CloseParagraph() = 0;
    virtual void EndBody() = 0;
    virtual void WriteText(std::u16string_view inText) { fOutput.WriteString(inText); }
    virtual void WriteTab(int32_t inPosition) = 0;      // in the text
    virtual void WritePictureStyle(int32_t, int32_t) {} // its width and height in points

    std::string GetFontFamily() const;
    bool IsMirrored() const; // the paragraph that begins

    xVergoDocument& fDocument;
    xVergoHTMLOutput fOutput;
    xVergoFormat fFormat; // in force where the writer is

private:
    void WriteBody();
    std::string GetPage() const; // once the body is written
    void BeginText();            // what comes is a part of the paragraph
    void WriteItems(xVergoTextCursor inCursor);
    void WriteCharacters(std::u16string_view inText);
    void CompleteParagraph();
    void WriteObject(const xVergoTextCursor& inCursor);
    void WriteHyperlink(const xVergoObject& inObject);
    void WriteHTMLExpression(const xVergoObject& inObject);
    void WritePicture(const xVergoObject& inObject);
    std::u16string WritePictureFile(const platform::PictureData& inPicture);

    oldpack::VProgressCallBack fProgress;      // is told how far the text is written
    int32_t fPosition = 0;                     // where that is
    UBiDiDirection fDirection = UBIDI_NEUTRAL; // of the text that comes next, where that tells
    bool fIsInField = false;
    bool fIsParagraphStart = true;
    bool fIsPageStart = false; // behind a page break

    platform::FileRef fPictureFolder; // not set: there is none
    std::u16string fPageName;         // without its extension
    int32_t fPictureCount = 0;
    std::map<platform::ContentHash, std::u16string> fPictureNames; // the same one is written once
    bool fHasFailed = false;                                       // to write a picture
};
