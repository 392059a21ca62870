// Styled text that is made from its start on, as those who read documents make it: set the formatting, append what has
// it.
//
//     xVergoTextBuilder text;
//     text.format.properties.SetProperty(PROP_BOLD, 1);
//     text.Append(u"Dear reader");
//     text.EndParagraph();
//     engine.SetText(text.Finish(true));
#pragma once

#include "text/xVergoBlocks.h"
#include "text/xVergoFormat.h"

#include <vector>

class xVergoTextBuilder {
public:
    // For text that is to be inserted, the formatting at its place.
    explicit xVergoTextBuilder(const xVergoFormat& inStart = {}) : format(inStart), fBefore(inStart) {}

    // Its paragraph part is that of the whole paragraph, as it is when that ends.
    xVergoFormat format;
    // Whether other programs read the paragraph from the right, whatever it begins with. Its left indent is there.
    bool isRightToLeft = false;

    void Append(std::u16string_view inCharacters); // none below 32; soft hyphens become objects
    void AppendObject(std::u16string_view inBlock);
    void EndParagraph();
    void EndParagraphWithBreak(uint16_t inTag);
    void BreakBeforeParagraph(uint16_t inTag); // in place of the last paragraph's end; not before the first one

    void Mark() { fMarks.push_back(fText.size()); }
    void MarkParagraph() { fMarks.push_back(fParagraph); }         // where it begins
    const std::vector<size_t>& GetMarks() const { return fMarks; } // where they are in the text now

    // The last paragraph, to go back to it when what was written since isn't wanted there.
    struct Paragraph {
        size_t start;
        std::u16string text;
        std::vector<size_t> marks;
        xVergoFormat before;
        xVergoProperties look; // with which its characters begin
    };
    Paragraph GetParagraph() const;
    void GoBackTo(const Paragraph& inParagraph);

    bool HasText() const { return fHasText; } // more than paragraph ends
    bool IsAtParagraphStart() const { return fText.size() == fParagraph; }
    std::u16string Finish(bool inDropLastReturn);

private:
    void WriteCharacterChanges();
    void WriteParagraphChanges();
    void BeginParagraph();
    void MarkRightToLeft();
    void MoveMarks(size_t inFrom, size_t inBy);

    std::u16string fText;
    std::vector<size_t> fMarks;
    size_t fParagraph = 0; // where the last one begins
    xVergoFormat fBefore;  // the characters' part at the end of the text, and the paragraph before the last one
    xVergoProperties fLook = fBefore.properties; // of characters, where the last one begins
    bool fHasText = false, fEndsWithReturn = false;
};
