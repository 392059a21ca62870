#include "text/xVergoTextBuilder.h"

void xVergoTextBuilder::WriteCharacterChanges() {
    fEndsWithReturn = false;
    if (format.properties.HasCharactersOf(fBefore.properties)) return;
    AppendCharacterChanges(fText, fBefore.properties, format.properties);
    fBefore.properties.CopyCharacter(format.properties);
}

void xVergoTextBuilder::MoveMarks(size_t inFrom, size_t inBy) {
    for (size_t i = fMarks.size(); i-- > 0 && fMarks[i] >= inFrom;) fMarks[i] += inBy;
}

void xVergoTextBuilder::WriteParagraphChanges() {
    std::u16string blocks;
    AppendParagraphChanges(blocks, fBefore, format);
    fText.insert(fParagraph, blocks);
    MoveMarks(fParagraph, blocks.size());
    fBefore.CopyParagraph(format);
}

void xVergoTextBuilder::Append(std::u16string_view inCharacters) {
    if (inCharacters.empty()) return;
    WriteCharacterChanges();
    fHasText = true;
    for (size_t hyphen; (hyphen = inCharacters.find(kSoftHyphen)) != inCharacters.npos;) {
        fText += inCharacters.substr(0, hyphen);
        AppendSoftHyphen(fText);
        inCharacters.remove_prefix(hyphen + 1);
    }
    fText += inCharacters;
}

void xVergoTextBuilder::AppendObject(std::u16string_view inBlock) {
    WriteCharacterChanges();
    fHasText = true;
    fText += inBlock;
}

void xVergoTextBuilder::EndParagraph() {
    WriteCharacterChanges();
    WriteParagraphChanges();
    fText += kReturn;
    fParagraph = fText.size();
    fEndsWithReturn = true;
}

void xVergoTextBuilder::EndParagraphWithBreak(uint16_t inTag) {
    WriteCharacterChanges();
    WriteParagraphChanges();
    AppendBreak(fText, inTag);
    fParagraph = fText.size();
    fHasText = true;
}

void xVergoTextBuilder::BreakBeforeParagraph(uint16_t inTag) {
    if (!fEndsWithReturn) return;
    fText.pop_back();
    AppendBreak(fText, inTag);
    MoveMarks(fParagraph, fText.size() - fParagraph);
    fParagraph = fText.size();
    fEndsWithReturn = false;
    fHasText = true;
}

std::u16string xVergoTextBuilder::Finish(bool inDropLastReturn) {
    if (inDropLastReturn && fEndsWithReturn)
        fText.pop_back();
    else
        WriteParagraphChanges();
    return std::move(fText);
}
