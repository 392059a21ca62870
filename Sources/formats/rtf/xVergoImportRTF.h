// Documents and clipboard data in RTF, as styled texts and the numbers of a page. What isn't understood is passed over,
// without losing the text behind.
#pragma once

#include "core/VProgressCallBack.h"
#include "document/xVergoDocument.h"
#include "formats/rtf/xVergoRTFFields.h"
#include "formats/rtf/xVergoRTFRows.h"
#include "formats/rtf/xVergoRTFScanner.h"
#include "formats/rtf/xVergoRTFWords.h"
#include "formats/xVergoCharset.h"
#include "graphics/VPicture.h"
#include "text/xVergoTextBuilder.h"

#include <algorithm>
#include <array>
#include <bitset>
#include <map>
#include <memory>
#include <optional>
#include <vector>

class xVergoImportRTF {
public:
    // Answers kDamaged for what is not readable; a whole document is then empty, and text that was to be inserted has
    // changed nothing.
    static int32_t Import(xVergoDocument& ioDocument, oldpack::VStream& ioStream,
                          bool inInsert = false); // in place of the selection

private:
    struct Settings;
    static int32_t ReadDocument(xVergoDocument& ioDocument, std::string_view inData,
                                const oldpack::VProgressCallBack& inProgress, const Settings& inSettings);
    static int32_t Insert(xVergoDocument& ioDocument, std::string_view inData,
                          const oldpack::VProgressCallBack& inProgress);
    void SetPage(xVergoDocParams& ioParams) const; // as it was read
    xVergoDocParams GetPage() const;

    // Photos that would lie under words on the paper, by where they stand in the data; and how many words would then
    // lie on any photo.
    struct PhotosInText {
        std::vector<size_t> sources = {};
        int32_t wordsOtherwise = 0;
    };
    struct Settings {
        bool isWholeDocument = true; // or text to be inserted: without headers, footers and page
        bool takesBreaks = true;     // of pages and columns
        bool showsReferences = false;
        xVergoFormat start = {}; // of the place where it goes
        xVergoDocParams page = {};
        std::optional<PhotosInText> photosInText = {}; // none: it isn't known yet whether there are to be some
        bool IsPhotoInText(size_t inSource) const {
            return photosInText && std::ranges::count(photosInText->sources, inSource) > 0;
        }
    };
    xVergoImportRTF(std::string_view inData, xVergoFontTable& ioFonts, const Settings& inSettings);

    // All data are one group. False: they are damaged, and what could be read of them is there. Progress is told now
    // and then, in bytes.
    bool ParseGroup(const oldpack::VProgressCallBack& inProgress);

    xVergoTextBuilder& GetText(xVergoAreaNumber inArea) { return fTexts[size_t(inArea)]; }
    bool HasText() const { return std::ranges::any_of(fTexts, &xVergoTextBuilder::HasText); }

    enum class Destination : uint8_t { kText, kFontTable, kColourTable, kFieldInstruction, kFormEntry, kNowhere };
    enum class Result : uint8_t { kKept, kSkipped, kLink }; // of a field

    // What a group gives back when it ends, beside the formatting.
    struct State {
        const xVergoCharset* charset = nullptr;
        Destination destination = Destination::kText;
        Result result = Result::kKept;
        bool isLocked = false; // the field, or one around it
        bool isLabel = false;  // of a paragraph in a list
        bool isInTable = false;
        bool isHidden = false; // shown in light grey, but for headers that are off
        bool isRelief = false;
        bool isStruckTwice = false;
        bool isDeleted = false; // by somebody who let the changes be tracked
        bool hasFormat = false; // characters have their formatting from here, not from around
        uint8_t tabKind = xVergoTab::kLeft, tabLeader = 0;
        int32_t tabBar = -1; // in twips
        int8_t numbering = 0, borderStyle = 0;
        int16_t borderSide = 0; // the property of the last one named
        int32_t area = kBody;
        int32_t textColour = 0, backColour = 0, highlight = 0; // which goes before the other
        int32_t fallbackLength = 1; // characters behind each Unicode character, for those who can't read that
        int32_t symbolFont = -1;    // the text is in its codes
        int32_t link = -1;          // the text belongs to that one
        int32_t fieldLink = -1;     // the result of the field does
        int32_t shownPart = -1;     // the text is an instruction, of which that is shown

        // Where Hebrew, Arabic and the like have a look of their own.
        std::optional<xVergoProperties> complex = {};
        int32_t complexFont = -1;               // in the table; -1: that of other letters
        xVergoRTFLetters letters = kAllLetters; // that the next words format
    };
    struct Group {
        State state;
        xVergoProperties properties;
    };
    struct Font {
        std::u16string name = {};
        int32_t codePage = kAnsiCodePage;
        int16_t number = 0; // in the document; 0: not used yet
    };

    bool TakesText() const { return fState.destination == Destination::kText && !fState.isDeleted; }
    xVergoTextBuilder& Text() { return fTexts[size_t(fState.area)]; }
    const xVergoTextBuilder& Text() const { return fTexts[size_t(fState.area)]; }
    xVergoProperties& Properties() { return Text().format.properties; }

    // Groups and words.
    bool PushState();
    void PopState();
    void SkipGroup();
    void HandleControlWord();
    int32_t GetNumber(const xVergoRTFWord& inWord) const { // of the last word
        return fScanner.HasNumber() && !inWord.isFixed ? fScanner.GetNumber() : inWord.number;
    }
    void HandleSpecial(const xVergoRTFWord& inWord, int32_t inNumber);
    void EnterArea(int16_t inArea);
    void End();

    // Text.
    void TakeText(std::string_view inBytes);
    void AddCharacter(char16_t inChar);
    void TakeUnicode(int32_t inNumber);
    void AppendText(std::u16string_view inText);
    void FlushText();
    void HandleDestination(std::u16string_view inText);
    void InsertTab();
    void InsertBlock(std::u16string_view inBlock);
    void InsertBreak(uint16_t inTag);
    void NoteShown() { fShowsText[size_t(fState.area)] = fShowsText[size_t(fState.area)] || !fState.isHidden; }
    void BeginText(); // before anything is shown
    void BeginSection();
    void EndParagraph();
    void EndBorders();

    // Tables.
    bool IsInTable() const { return fState.isInTable && fRows.HasCells(); }
    bool IsWithinRow() const { return IsInTable() && !(fRows.IsAtStart() && Text().IsAtParagraphStart()); }
    void FindRow();
    void EndCell();
    bool GoBack();
    void EndRow();
    void EndRowLine(bool inEndsRow);

    // Formatting.
    void ApplyProperty(const xVergoRTFWord& inWord, int32_t inNumber);
    void FormatCharacters(const xVergoRTFWord& inWord, int32_t inNumber);
    void FormatComplexLetters(const xVergoRTFWord& inWord, int32_t inNumber);
    xVergoProperties GetLook();                  // of the letters that were the last
    void SetLook(int32_t inID, int32_t inValue); // of all letters
    void AddTabStop(int32_t inTwips);
    void FormatBorder(const xVergoRTFWord& inWord, int32_t inNumber);
    void ResetCharacters();
    void ResetParagraph();
    void RestoreFormat(const xVergoProperties& inOld);
    void SetColours();

    // Labels.
    struct CommonValue { // of an item's text
        int32_t id;
        std::optional<int32_t> value = {};
        bool isMixed = false;
    };
    using LabelLook = std::array<CommonValue, 2>;
    void FormatLabel();
    LabelLook LookAhead();

    // Fonts and colours.
    void ReadTable(const xVergoRTFWord& inWord, int32_t inNumber);
    void ReadFontNames(std::u16string_view inText);
    void EndFontName();
    void SelectFont(int32_t inIndex);
    int16_t GetFontNumber(int32_t inIndex); // in the document, which has it from then on
    void ReadColours(std::u16string_view inText);
    int32_t GetColour(int32_t inIndex, int32_t inNone) const;
    const xVergoCharset* GetCharset(int32_t inCodePage);
    int32_t GetUsualCodePage() const;

    // Fields and pictures.
    void ReadField(const xVergoRTFWord& inWord);
    void ReadForm(const xVergoRTFWord& inWord, int32_t inNumber);
    void ParseFieldInstruction();
    void ShowInstruction(std::u16string_view inWord);
    std::u16string_view TakeShown(std::u16string_view inText);
    void EndLink();
    void InsertObject(xVergoComputedObject inObject, const xVergoProperties& inProperties);
    void InsertText(std::u16string_view inText, std::u16string_view inFont = {}); // that a field stands for
    void InsertPageNumber();
    void InsertPicture();
    using ShapeParts = std::array<int32_t, kShapePartCount>;
    void ReadShape();
    bool StandsAlone(const ShapeParts& inParts, const xVergoDocParams& inPage) const;
    void PlacePicture(std::unique_ptr<oldpack::VImageData> inPicture, const ShapeParts& inParts);
    void PutOnPaper(std::unique_ptr<oldpack::VImageData> inPicture, const ShapeParts& inParts,
                    xVergoPictureInPage inPlace, const xVergoDocParams& inPage);
    bool MovesWithText(const ShapeParts& inParts) const { // what is inserted has no paper
        return !fSettings.isWholeDocument || inParts[kAcross] != kFromPaper || inParts[kDown] != kFromPaper;
    }

    // That stands on the page of a mark in its text, or on all with the same header.
    struct PagePicture {
        xVergoPictureInPage place = {}; // from where its parts say
        std::unique_ptr<oldpack::VImageData> data = nullptr;
        xVergoAreaNumber area = kBody;
        size_t mark = 0;
        ShapeParts parts = {};
        size_t source = 0; // in the data
    };
    xVergoPictureInPage FindPlace(xVergoDocument& ioDocument, const PagePicture& inPicture) const;
    std::optional<PhotosInText> AddPagePictures(xVergoDocument& ioDocument) const; // or tells what is to be tried
    std::vector<PagePicture> fPagePictures;
    bool fIsShapeShown = false; // the last one
    size_t fResult = 0;         // where its picture for older programs stands, which moves with the text
    std::unique_ptr<oldpack::VImageData> fShapePicture; // its own, for when that can't be drawn

    xVergoRTFScanner fScanner;
    xVergoFontTable& fFonts;
    const Settings fSettings;
    std::array<xVergoTextBuilder, kAreaCount> fTexts;
    std::bitset<kAreaCount> fShowsText;                         // and not only hidden one
    std::array<std::optional<int32_t>, kPageNumberCount> fPage; // in twips, where they are lengths

    State fState;
    std::vector<Group> fGroups;
    uint16_t fSectionBreak = kPageBreakObject; // with which sections begin; 0: they go on where they are
    bool fSectionEnded = false;                // and nothing has followed yet
    bool fNestedRowEnded = false;              // that of a table in the cell, where nothing has followed yet
    bool fSeeksRow = true;                     // for the first text in a table
    xVergoRTFRows fRows;
    xVergoRTFFields fFields;

    std::string fBytes; // text that is not converted yet
    std::u16string fConverted;
    int32_t fToDrop = 0; // of what stands for a Unicode character
    bool fIsLabelEmpty = false;
    bool fIsLabelPlain = false; // it may take the look of its text
    bool fIsOptional = false;   // the next word may be unknown
    bool fIsDamaged = false;
    bool fIsParagraphFormatted = false; // before its label, which then looks like it
    bool fIsComplex = false;            // the last letter, or where there is none, the direction

    int32_t fCodePage = kAnsiCodePage; // of the document
    std::map<int32_t, std::unique_ptr<const xVergoCharset>> fCharsets;
    std::vector<Font> fFontTable;
    int32_t fUsualFont = -1;                                               // in it, perhaps
    int32_t fTextFont = fSettings.start.properties.GetProperty(PROP_FONT); // that symbols get
    size_t fFontIndex = 0;
    std::u16string fFontName;
    std::vector<int32_t> fColours;
    std::optional<uint32_t> fColour; // the one that is being read
};
