// Fields as the reader of RTF takes them: page numbers, times and links become objects. Of others it keeps the result.
#include "Platform/text/FontFaces.h"
#include "formats/rtf/xVergoImportRTF.h"

using enum xVergoRTFMeaning;

constexpr std::u16string_view kFieldWithin = u"\x15"; // in place of one that takes part in an instruction

void xVergoImportRTF::ReadField(const xVergoRTFWord& inWord) {
    if (fState.destination == Destination::kFieldInstruction) {
        if (inWord.meaning != kField) return;
        fInstruction += kFieldWithin;
        return SkipGroup();
    }
    switch (inWord.meaning) {
    case kField:
        if (TakeShown(kFieldWithin).empty()) return SkipGroup();
        fState.shownPart = -1;
        fState.destination = Destination::kNowhere;
        fState.result = Result::kKept;
        break;
    case kFieldInstruction:
        fState.destination = Destination::kFieldInstruction;
        fInstruction.clear();
        fInstructionStart = fScanner;
        fForm = {};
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
    std::u16string text = fInstruction;
    std::erase(text, kFieldWithin[0]);
    const xVergoFieldInstruction instruction = ReadFieldInstruction(text);
    if (fState.isLocked && instruction.IsDate()) return;
    if (!instruction.link.empty()) {
        fLinks.push_back(instruction.link);
        fState.result = Result::kLink;
    } else if (auto object = MakeFieldObject(instruction, fState.numbering)) {
        EndLink();
        InsertObject(std::move(*object), fInstructionProperties);
        fState.result = Result::kSkipped;
    } else if (instruction.symbol) {
        InsertText({&instruction.symbol, 1}, instruction.argument);
        fState.result = Result::kSkipped;
    } else if (instruction.HidesResult()) {
        fState.result = Result::kSkipped;
    } else {
        ShowInstruction(instruction.word);
    }
}

// ---- What instructions show ----

void xVergoImportRTF::ReadForm(const xVergoRTFWord& inWord, int32_t inNumber) {
    switch (inWord.code) {
    case kForm:
        if (fState.destination != Destination::kFieldInstruction) return SkipGroup();
        fState.destination = Destination::kNowhere;
        break;
    case kFormChosen: fForm.chosen = inNumber; break;
    case kFormStandard: fForm.standard = inNumber; break;
    default: fForm.entries.emplace_back(); fState.destination = Destination::kFormEntry;
    }
}

std::u16string_view xVergoImportRTF::TakeShown(std::u16string_view inText) {
    if (fState.shownPart < 0) return inText;
    auto& [before, length] = fShownParts[size_t(fState.shownPart)];
    const size_t passed = std::min(before, inText.size());
    const std::u16string_view shown = inText.substr(passed, length);
    before -= passed;
    length -= shown.size();
    return fState.isHidden ? std::u16string_view() : shown;
}

// Whether the field shows something itself.
static bool HasResult(xVergoRTFScanner inScanner) {
    using enum xVergoRTFScanner::Kind;
    const int32_t depth = inScanner.GetDepth();
    bool isOptional = false;
    for (auto kind = inScanner.Next(); kind != kEnd && inScanner.GetDepth() >= depth; kind = inScanner.Next()) {
        if (kind == kText && inScanner.GetText().find_first_not_of(' ') != std::string_view::npos) return true;
        if (kind != kWord) continue;
        const xVergoRTFWord* word = FindRTFWord(inScanner.GetText());
        if (!word && isOptional) inScanner.SkipGroup();
        isOptional = word && word->meaning == kOptional;
        const bool isText = word && word->meaning <= kHexadecimal;
        if (isText || (word && (word->meaning == kField || word->meaning == kPicture))) return true;
    }
    return false;
}

// The part is read once more from the instruction's start on, now as the text that it is.
void xVergoImportRTF::ShowInstruction(std::u16string_view inWord) {
    constexpr size_t mostAround = 50; // groups, or many within one another would take long
    const std::u16string choice = fForm.GetText(inWord);
    const std::u16string_view part = FindShownPart(fInstruction);
    if ((choice.empty() && part.empty()) || fGroups.size() > mostAround || HasResult(fScanner)) return;
    fState.result = Result::kSkipped;
    if (!choice.empty()) return InsertText(choice);
    PushState();
    fState.destination = Destination::kText;
    fState.shownPart = int32_t(fShownParts.size());
    fShownParts.push_back({size_t(part.data() - fInstruction.data()), part.size()});
    fScanner = fInstructionStart;
}

// ---- Objects ----

void xVergoImportRTF::InsertObject(xVergoComputedObject inObject, const xVergoProperties& inProperties) {
    std::u16string block;
    inObject.showsLabel = fSettings.showsReferences;
    inObject.AppendTo(block);
    BeginSection();
    BeginCellLine();
    const xVergoProperties properties = Properties();
    Properties().CopyCharacter(inProperties);
    Text().AppendObject(block);
    Properties().CopyCharacter(properties);
}

void xVergoImportRTF::InsertText(std::u16string_view inText, std::u16string_view inFont) {
    EndLink();
    BeginSection();
    BeginCellLine();
    const xVergoProperties properties = Properties();
    Properties().CopyCharacter(fInstructionProperties);
    const int32_t font =
        inFont.empty() ? Properties().GetProperty(PROP_FONT) : fFonts.GetFontNumber(oldpack::VStr<63>(inFont));
    if (!platform::SymbolsOf(inFont)) Properties().SetProperty(PROP_FONT, font);
    AppendSymbols(Text(), inText, [=] { return font; });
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
