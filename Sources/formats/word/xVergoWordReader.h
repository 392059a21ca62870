// Reads the texts of a Word document into styled texts of ours.
#pragma once

#include "core/VProgressCallBack.h"
#include "formats/word/xVergoWordFormatting.h"
#include "formats/word/xVergoWordPictures.h"
#include "formats/word/xVergoWordRow.h"
#include "formats/word/xVergoWordRuns.h"
#include "formats/xVergoCellReturns.h"
#include "formats/xVergoCharset.h"
#include "text/xVergoTextBuilder.h"

#include <set>

struct xVergoComputedObject;

class xVergoWordReader {
public:
    xVergoWordReader(const xVergoWordFile& inFile, const xVergoWordFormatting& inFormatting, xVergoWordLists& ioLists,
                     xVergoWordPictures& ioPictures, const xVergoLayoutSettings& inLayout);

    struct Settings {
        int32_t numbering = 0; // of pages that tell no other
        struct SectionEnd {
            int32_t place;        // of its last character
            uint16_t breakObject; // 0: the next one goes on below
        };
        std::vector<SectionEnd> sectionEnds = {};
        oldpack::VProgressCallBack progress = nullptr; // in characters
    };
    Settings settings;

    std::u16string Read(xVergoWordFile::Range inRange, xVergoWordFile::Story inStory);
    bool HasShownText() const { return fHasShownText; } // the last one read, and not only hidden text

private:
    struct Paragraph {
        int32_t start = 0, end = 0; // its last character ends it
        const xVergoWordFormatting::Style* style = nullptr;
        xVergoWordParagraph format = {};
        std::string_view changes = {};
    };
    Paragraph GetParagraph(int32_t inStart) const;
    xVergoWordSprms GetChanges(const Paragraph& inParagraph) const {
        return {inParagraph.changes, fFile.IsWord97(), fFile.GetData()};
    }
    const Settings::SectionEnd* FindSectionEnd(int32_t inPlace) const;
    bool EndsRun(int32_t inPlace) const;
    void ReadParagraph(const Paragraph& inParagraph, int32_t inSpaceBehind);
    void PlaceFrame(const xVergoWordParagraph& inParagraph);
    void EndParagraph(const Paragraph& inParagraph, int32_t inSpace);
    int32_t GetTextWidth(const Paragraph& inParagraph) const;
    int32_t CountLines(int32_t inTextWidth) const;
    void SetEndLook(int32_t inEnd);
    void AddLabel(const Paragraph& inParagraph);

    // Tables.
    struct Row {
        xVergoWordRow row;
        xVergoFormat format = {}; // of its lines
        xVergoRowState state = {};
        xVergoCellReturns returns = {};
        size_t cell = 0;
        int32_t lineWidth = 0; // of the text in the last line, about
    };
    void ReadTableParagraph(const Paragraph& inParagraph);
    void OpenRow(const Paragraph& inFirst);
    void StartLine();
    void GoOnBelow(); // in the same cell
    void EndLine(bool inEndsRow);
    void FormatLine();
    void AddEmptyLines();
    void AddCellTabs(size_t inCell); // that lead to it
    void AddRowTab(size_t inCell);   // of which it has the shade

    // Characters.
    void ReadCharacters(int32_t inStart, int32_t inEnd);
    int32_t TakeLook(int32_t inPlace); // answers where it ends
    void AddText(std::u16string_view inText);
    void AddTextInFont(std::u16string_view inText, xVergoWordCharacters::FontSlot inSlot);
    void AddControl(char16_t inChar, int32_t inPlace);
    void AddSpecial(char16_t inChar, int32_t inPlace);
    void AddDrawn(int32_t inPlace);
    std::u16string FindPicture(xVergoWordFile::Range inTextBox);
    void AddTab();
    void AddBlock(std::u16string_view inBlock);
    void AddComputed(const xVergoComputedObject& inObject);
    void SetLook(xVergoWordCharacters::FontSlot inSlot);
    xVergoWordCharacters::FontSlot GetLetters() const { // the last ones
        return fIsComplex && fLook.complex ? xVergoWordCharacters::kComplex : xVergoWordCharacters::kLatin;
    }

    // Fields, one within the other.
    struct Field {
        enum State : uint8_t { kInstruction, kResult, kLink, kDropped } state = kInstruction;
        bool isLocked = false;
        int32_t start = 0; // of the instruction
        int64_t form = -1; // where its data begin
        std::u16string instruction = {}, link = {};
    };
    static std::set<int64_t> FindLockedFields(const xVergoWordFile& inFile); // the places where they begin
    void AddFieldMark(char16_t inMark, int32_t inPlace);
    void ReadInstruction(Field& ioField, int32_t inEnd);
    void ShowInstruction(std::u16string_view inWord, int32_t inEnd); // where there is no result
    void EndLink();
    bool TakesText() const {
        return fFields.empty() || fFields.back().state == Field::kResult || fFields.back().state == Field::kLink;
    }

    const xVergoWordFile& fFile;
    const xVergoWordFormatting& fFormatting;
    xVergoWordLists& fLists;
    xVergoWordPictures& fPictures;
    const xVergoLayoutSettings& fLayout;
    const xVergoWordRuns fCharacterRuns, fParagraphRuns;
    std::map<int32_t, xVergoCharset> fCharsets;

    xVergoTextBuilder fText;
    xVergoWordFile::Story fStory = xVergoWordFile::kMain;
    xVergoWordFile::Range fRange;
    bool fHasShownText = false;
    bool fIsLineStart = true; // or there is more than tabs that lead to a cell
    bool fIsComplex = false;  // the last letter, or where there is none, the direction
    std::vector<Row> fRows;
    bool fEndedWithBorder = false; // a row
    xVergoCellTabs fCellTabs{0};

    const xVergoWordFormatting::Style* fStyle = nullptr; // of the paragraph
    xVergoWordCharacters fLook;
    const xVergoWordFormatting::Style* fLookStyle = nullptr; // what it was made from
    const char* fLookChanges = nullptr;
    int32_t fSlot = -1;    // the font that the text has now; -1: the look is not set
    int32_t fTextFont = 0; // the last one that is none of symbols

    const std::set<int64_t> fLockedFields;
    std::vector<Field> fFields;
    int32_t fShownInstructions = 0; // that are read again, as text: one within the other
    std::u16string fLinkText;
    xVergoWordCharacters fLinkLook; // where it begins
};
