// What the reader of RTF keeps of fields until it is known what they show: the last instruction, parts of instructions
// that are read again as text, and a link with its text.
#pragma once

#include "formats/rtf/xVergoRTFScanner.h"
#include "formats/rtf/xVergoRTFWords.h"
#include "formats/xVergoFields.h"

class xVergoRTFFields {
public:
    static constexpr std::u16string_view kFieldWithin = u"\x15"; // in place of one that takes part in an instruction

    // The instruction, which has the look of its first letter.
    void BeginInstruction(const xVergoRTFScanner& inStart);
    bool HasInstruction() const { return !fInstruction.empty(); }
    void AddToInstruction(std::u16string_view inText) { fInstruction += inText; }
    xVergoFieldInstruction ReadInstruction() const;
    xVergoProperties look;

    // What somebody has chosen in a form stands behind its instruction.
    void ReadForm(xVergoRTFFormPart inPart, int32_t inNumber);
    void AddToEntry(std::u16string_view inText);
    std::u16string GetChoice(std::u16string_view inWord) const { return fForm.GetText(inWord); }

    // The part of the instruction that is shown: the scanner reads it once more, now as the text that it is. Its number
    // tells what of that text belongs to it; -1 stands for all text.
    bool HasShownPart() const { return !FindShownPart(fInstruction).empty(); }
    int32_t BeginShownPart(xVergoRTFScanner& outScanner);
    std::u16string_view TakeShown(int32_t inPart, std::u16string_view inText);

    // Links have numbers, from 0.
    void AddLink(std::u16string_view inAddress) { fLinks.emplace_back(inAddress); }
    int32_t GetLastLink() const { return int32_t(fLinks.size()) - 1; }
    bool HasLinkText() const { return !fLinkText.empty(); }
    void AddToLinkText(std::u16string_view inText) { fLinkText += inText; }
    xVergoComputedObject TakeLink(int32_t inLink) { // with the text so far
        return MakeFieldLink(fLinks[size_t(inLink)], std::exchange(fLinkText, {}));
    }
    xVergoProperties linkLook;

private:
    std::u16string fInstruction;
    xVergoRTFScanner fInstructionStart{""};
    xVergoFormField fForm;
    struct ShownPart {
        size_t before, length; // characters that are still to come
    };
    std::vector<ShownPart> fShownParts;
    std::vector<std::u16string> fLinks; // their addresses
    std::u16string fLinkText;
};
