// Documents and clipboard data as RTF.
#pragma once

#include "core/VProgressCallBack.h"
#include "document/xVergoDocument.h"
#include "formats/rtf/xVergoRTFOutput.h"
#include "text/xVergoParagraphDirection.h"

#include <map>
#include <set>

namespace oldpack {
class VImageData;
}

// Colours by their place in the table, which grows with them.
class xVergoRTFColours {
public:
    xVergoRTFColours();
    int32_t GetIndex(int32_t inColour); // 0 for none
    const std::string& GetTable() const { return fTable.GetCode(); }

private:
    void WriteColorEntry(int32_t inColour);

    std::map<int32_t, int32_t> fIndexes;
    xVergoRTFOutput fTable;
};

class xVergoExportRTF {
public:
    static int32_t Export(xVergoDocument& inDocument, oldpack::VStream& ioStream, bool inSelectionOnly = false);

private:
    explicit xVergoExportRTF(xVergoDocument& ioDocument) : fDocument(ioDocument) {}

    // The parts of a document.
    void WriteStyleSheets();
    void WriteInfo();
    void WriteDocumentFormat();
    void WritePaperSize();
    void WriteSelection();
    void WriteBody() { WriteWholeText(kBody, 0); }
    void WriteHeaderFooter(xVergoAreaNumber inNumber); // nothing when it is empty

    // Text.
    void BeginText(xVergoTextArea& inArea, const xVergoFormat& inFormat);
    void WriteWholeText(xVergoAreaNumber inNumber, int32_t inFirstPage);
    void WriteItems(xVergoTextCursor inCursor);
    void WriteCharacters(std::u16string_view inText, int32_t inPosition);
    void BeginItem(); // with the formatting that holds for it
    void BeginParagraph();
    void WriteBorderBetween();
    void WriteDirection();
    void WriteBullet(char16_t inBullet);

    // Formatting.
    void WriteCharacterProperties(bool inAll);
    void WriteProperty(int32_t inID, int32_t inValue); // but for borders
    void WriteRightToLeftProperty(int32_t inID, int32_t inValue);
    void WriteParagraphProperties(const xVergoFormat& inFormat, const xVergoPropertiesStates& inWhich);
    void WriteTabStop(const xVergoTab& inTab);
    void WriteBorder(std::string_view inSide, const xVergoProperties& inProperties);
    void WriteBorders(const xVergoProperties& inProperties, const xVergoPropertiesStates& inWhich);
    void WriteStyleSheet(int16_t inID, const xVergoStyleSheet& inStyleSheet);

    // Objects.
    void WriteObject(const xVergoTextCursor& inCursor);
    void BeginField(std::u16string_view inInstruction); // what follows is its result
    void EndField();
    void WritePageNumberField(const xVergoTextCursor& inCursor, uint32_t inFormat);
    void WriteDateTimeField(uint16_t inFormat);
    void WriteHyperlinkField(std::span<const uint8_t> inReference);
    void WriteExpression(std::span<const uint8_t> inReference);
    void WriteTextPicture(const xVergoObject& inObject);

    // Pictures, of the sizes that they are shown in.
    void WritePicture(const oldpack::VImageData& inPicture, int32_t inWidth, int32_t inHeight);
    void WritePictureBlip(const oldpack::VImageData& inPicture);
    std::vector<int32_t> FindPicturesInPage(int32_t inPageCode) const;
    void WritePageShape(const xVergoPictureInPage& inPicture, int32_t inOrder);
    void WritePageShapes(int32_t inPosition); // the pictures on pages that have begun there

    xVergoDocument& fDocument;
    xVergoRTFOutput fOutput;
    xVergoRTFColours fColours;            // that the texts need
    std::set<int32_t> fParagraphStyles;   // the numbers of style sheets for whole paragraphs
    oldpack::VProgressCallBack fProgress; // is told how far the text is written

    xVergoTextArea* fArea = nullptr; // whose text is written
    xVergoFormat fFormat;            // in force there
    xVergoProperties fWritten;       // the characters' part that was written last
    xVergoParagraphDirection fDirection;
    bool fIsInField = false;
    bool fMayTurn = false; // some of the text may be read from right to left
    size_t fFormatEnd = 0; // of the paragraph, in the output
    bool fIsParagraphStart = true, fCharactersChanged = false, fParagraphChanged = true;
    xVergoProperties fLastParagraph; // and whether a border is between that and the one before it
    bool fHasBorderBetween = false;
    size_t fParagraphFrom = 0, fParagraphTo = 0; // the formatting of the last paragraph, in the output

    int32_t fNextPage = 0, fNextPageStart = INT32_MAX; // whose pictures are to come; or the code of a header
};
