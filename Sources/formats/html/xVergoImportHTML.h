// Documents from web pages. A page becomes styled text by its tags. Tables of data become rows; of those that lay out a
// page, lines with tabs are left.
#pragma once

#include "Platform/files/Files.h"
#include "core/VProgressCallBack.h"
#include "document/xVergoDocument.h"
#include "formats/html/xVergoHTMLElements.h"
#include "formats/html/xVergoHTMLMargins.h"
#include "formats/html/xVergoHTMLScanner.h"
#include "formats/html/xVergoHTMLTable.h"
#include "formats/xVergoFormatPictures.h"
#include "text/xVergoTextBuilder.h"

class xVergoImportHTML {
public:
    // Paths of pictures begin at the file's folder, unless they are whole.
    static int32_t Import(xVergoDocument& ioDocument, oldpack::VStream& ioStream,
                          const oldpack::VFile* inFile = nullptr);

private:
    struct Settings {
        platform::FileRef folder; // of the page; not set: there are no files beside it
        int32_t font = 1, fixedFont = 1;
        int32_t indent = 28;     // of lists and quotes, in points
        int32_t textWidth = 450; // in points
    };
    static Settings GetSettings(xVergoDocument& ioDocument, const oldpack::VFile* inFile);

    xVergoImportHTML(std::u16string_view inPage, xVergoFontTable& ioFonts, const Settings& inSettings);

    // Progress is told now and then, in characters.
    std::u16string Read(const oldpack::VProgressCallBack& inProgress);

    using Break = xVergoHTMLBreak;
    struct OpenElement {
        void Set(int32_t inID, int32_t inValue) { properties.emplace_back(inID, inValue); }

        const xVergoHTMLElement* element;
        Break breakBehind;
        std::vector<std::pair<int32_t, int32_t>> properties = {}; // that it sets
        std::optional<int32_t> shade = {};                        // in its style, whether that is read or not

        // Of a list.
        int32_t listType = 0, nextNumber = 1;
        // Of a table: whether its row has a cell.
        bool hasCell = false;
    };

    // Elements.
    void ParseTag();
    void BeginElement(const xVergoHTMLElement& inElement);
    void EndElement(const xVergoHTMLElement& inElement);
    std::pair<Break, Break> GetBreaks(const xVergoHTMLElement& inElement) const; // before and behind what begins
    void EndImplied(const xVergoHTMLElement& inNext);
    int32_t FindOpenElement(const xVergoHTMLElement& inClosing) const; // -1: none that it could close
    void RemoveElement(size_t inIndex);
    void CloseElement(xVergoHTMLMeaning inMeaning);
    OpenElement* FindOpen(xVergoHTMLMeaning inMeaning); // the innermost
    const OpenElement* FindSetting(int32_t inID) const; // likewise, of those that set a property

    // What they set.
    void SetProperties(OpenElement& ioOpen);
    void ParseAlignment(OpenElement& ioOpen);
    void ParseColor(OpenElement& ioOpen, int32_t inID, std::string_view inAttribute);
    void ParseBackground(OpenElement& ioOpen, int32_t inID);
    void ParseFontTag(OpenElement& ioOpen);
    void ParseFontSize(OpenElement& ioOpen);
    void ParseFontFace(OpenElement& ioOpen, std::string_view inAttribute);
    void SetBody(OpenElement& ioOpen);
    void SetTable(OpenElement& ioOpen);
    std::optional<int32_t> GetNumber(std::string_view inAttribute) const;
    void SetIndents(OpenElement& ioOpen, int32_t inLeft, int32_t inRight);
    void ParseList(OpenElement& ioList);
    void ParseListAttributes(OpenElement& ioList) const; // its type and next number

    // Text. A space is written when something follows it in its line, and so are breaks.
    void TakeText(std::u16string_view inText);
    void TakePreformatted(std::u16string_view inText);
    void Append(std::u16string_view inText);
    void InsertTab();
    void AppendBlock(std::u16string_view inBlock, bool inIsBlank = false); // of an object
    void BeginText();                                                      // what comes now stands in the line
    void BeginLine();
    void WriteMark(); // of a list item, within a line
    void TakeLook(bool inIsBlank);
    void CopyLook(const xVergoProperties& inFrom);
    void KeepReadable(xVergoProperties& ioText, bool inIsLink = false) const;
    bool HasColour() const;                                  // of its own, which isn't that of the whole page
    bool IsForShade(int32_t inColour) const;                 // chosen for that, or to hide the text
    bool IsCellShaded() const;                               // or the whole page, rather than a paragraph or a mark
    static int32_t GetShade(const xVergoProperties& inText); // behind it; -1: none
    void NoteSpace();
    void RequestParagraphBreak(Break inBreak);
    void RequestLineBreak();
    void WriteBreaks();
    void EndLine();

    // Elements with a life of their own.
    void ParseListItem(OpenElement& ioItem);
    void BeginCell();
    void EndCell();
    void BeginDataCell();
    void AddCellTab();
    void EndDataRow();
    void WriteLink();
    void ParseRule();
    void ParseImage();
    bool TakeTab(); // false when the element is none

    xVergoHTMLScanner fScanner;
    xVergoFontTable& fFonts;
    const Settings fSettings;
    xVergoLinkedPictures fLinkedPictures;
    xVergoTextBuilder fText;
    xVergoProperties fBase, fProperties; // of plain text, and where the scanner is
    xVergoHTMLMarginRules fMargins;
    std::vector<OpenElement> fOpen;
    std::u16string fCharacters; // of the text that is being taken

    bool fHasLines = false;      // before the current one
    bool fLineHasText = false;   // the current one
    bool fMayHaveSpace = false;  // behind the last character
    bool fHasSpace = false;      // and it has
    bool fIsBlankLine = false;   // its text is the space alone that keeps an empty line open
    int32_t fLineBreaks = 0;     // that are due
    Break fBreak = Break::kNone; // likewise, behind those

    std::optional<xVergoHTMLTable> fTable; // of data, in which the scanner is
    std::vector<xVergoColumn> fRow;        // of the cells of its row, up to there

    bool fIsCellStart = false;  // nothing of the table's cell is written yet
    bool fCellHasTable = false; // as cells have that lay out a page

    bool fIsPreformattedStart = false;
    char16_t fBullet = 0;   // of the list item that begins
    std::u16string fNumber; // likewise

    std::u16string fTarget, fLinkText; // of the link that is open, and what of it is still to be written
    xVergoProperties fLinkProperties;
};
