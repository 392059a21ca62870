// Fields as the reader of RTF takes them: page numbers, times and links become objects. Of others it keeps the result.
#include "Platform/text/FontFaces.h"
#include "formats/rtf/xVergoImportRTF.h"
#include "formats/xVergoFields.h"

using enum xVergoRTFMeaning;

void xVergoImportRTF::ReadField(const xVergoRTFWord& inWord) {
    if (fState.destination == Destination::kFieldInstruction) { // which another field takes part in
        if (inWord.meaning == kField) SkipGroup();
        return;
    }
    switch (inWord.meaning) {
    case kField:
        fState.destination = Destination::kNowhere;
        fState.result = Result::kKept;
        break;
    case kFieldInstruction:
        fState.destination = Destination::kFieldInstruction;
        fInstruction.clear();
        break;
    default:
        if (fState.result == Result::kSkipped) return SkipGroup();
        fState.destination = Destination::kText;
        if (fState.result == Result::kLink) {
            EndLink();
            fState.link = int32_t(fLinks.size()) - 1;
        }
        fState.result = Result::kKept;
    }
}

void xVergoImportRTF::ParseFieldInstruction() {
    if (fState.isDeleted) return;
    const xVergoFieldInstruction instruction = ReadFieldInstruction(fInstruction);
    if (fState.isLocked && instruction.IsDate()) return;
    if (!instruction.link.empty()) {
        fLinks.push_back(instruction.link);
        fState.result = Result::kLink;
    } else if (auto object = MakeFieldObject(instruction, fState.numbering)) {
        EndLink();
        InsertObject(std::move(*object), fInstructionProperties);
        fState.result = Result::kSkipped;
    } else if (instruction.symbol) {
        InsertSymbol(instruction);
        fState.result = Result::kSkipped;
    }
}

// ---- Objects ----

void xVergoImportRTF::InsertObject(xVergoComputedObject inObject, const xVergoProperties& inProperties) {
    std::u16string block;
    inObject.showsLabel = fSettings.showsReferences;
    inObject.AppendTo(block);
    BeginCellLine();
    const xVergoProperties properties = Properties();
    Properties().CopyCharacter(inProperties);
    Text().AppendObject(block);
    Properties().CopyCharacter(properties);
}

void xVergoImportRTF::InsertSymbol(const xVergoFieldInstruction& inField) {
    EndLink();
    BeginCellLine();
    const xVergoProperties properties = Properties();
    Properties().CopyCharacter(fInstructionProperties);
    const int32_t font = fFonts.GetFontNumber(oldpack::VStr<63>(std::u16string_view(inField.argument)));
    if (!platform::SymbolsOf(inField.argument)) Properties().SetProperty(PROP_FONT, font);
    AppendSymbols(Text(), {&inField.symbol, 1}, [=] { return font; });
    Properties().CopyCharacter(properties);
}

void xVergoImportRTF::InsertPageNumber() {
    if (!TakesText()) return;
    EndLink();
    NoteShown();
    BeginSection();
    BeginCellLine();
    InsertObject(MakePageNumber(uint32_t(fState.numbering)), GetLook());
}

void xVergoImportRTF::EndLink() {
    if (fLinkText.empty()) return;
    xVergoComputedObject link = MakeFieldLink(fLinks[size_t(fState.link)], fLinkText);
    fLinkText.clear();
    InsertObject(std::move(link), fLinkProperties);
}
