// Fields as the reader of RTF takes them: page numbers, times and links become objects. Of others it keeps the result.
#include "formats/rtf/xVergoRTFFields.h"

#include "Platform/text/FontFaces.h"
#include "formats/rtf/xVergoImportRTF.h"

using enum xVergoRTFMeaning;

// An instruction starts afresh, so the last one's text and form go. The scanner is copied here
// because BeginShownPart may send the reader back to this point. Links and shown parts stay, since
// the reader's states hold their numbers.
void xVergoRTFFields::BeginInstruction(const xVergoRTFScanner& inStart) {
    fInstruction.clear();
    fInstructionStart = inStart;
    fForm = {};
}

// Marks of fields within are taken out of a copy, so that they don't get into the words that are
// parsed. fInstruction keeps them, because the positions of its shown part count them.
xVergoFieldInstruction xVergoRTFFields::ReadInstruction() const {
    std::u16string text = fInstruction;
    std::erase(text, kFieldWithin[0]);
    return ReadFieldInstruction(text);
}

void xVergoRTFFields::ReadForm(xVergoRTFFormPart inPart, int32_t inNumber) {
    if (inPart == kFormChosen) fForm.chosen = inNumber;
    if (inPart == kFormStandard) fForm.standard = inNumber;
    // An entry begins empty and AddToEntry fills the last one, in as many pieces as its text
    // comes. Text before the first entry is dropped.
    if (inPart == kFormEntry) fForm.entries.emplace_back();
}

void xVergoRTFFields::AddToEntry(std::u16string_view inText) {
    if (!fForm.entries.empty()) fForm.entries.back() += inText;
}

// The pointers can be subtracted because FindShownPart gives a view into fInstruction itself; a
// part from the fifth character on, three long, becomes {4, 3}. Parts are added at the end and not
// removed, so a number stays good.
int32_t xVergoRTFFields::BeginShownPart(xVergoRTFScanner& outScanner) {
    const std::u16string_view part = FindShownPart(fInstruction);
    fShownParts.push_back({size_t(part.data() - fInstruction.data()), part.size()});
    outScanner = fInstructionStart;
    return int32_t(fShownParts.size()) - 1;
}

// Uses the part up as text comes by. With {4, 3}, "ab" gives nothing and leaves {2, 3}; then
// "cdefg" passes over "cd", gives "efg" and leaves {0, 0}, after which nothing more is shown.
std::u16string_view xVergoRTFFields::TakeShown(int32_t inPart, std::u16string_view inText) {
    if (inPart < 0) return inText;
    auto& [before, length] = fShownParts[size_t(inPart)];
    const size_t passed = std::min(before, inText.size());
    const std::u16string_view shown = inText.substr(passed, length);
    before -= passed;
    length -= shown.size();
    return shown;
}

// ---- In the text ----

void xVergoImportRTF::ReadField(const xVergoRTFWord& inWord) {
    if (fState.destination == Destination::kFieldInstruction) {
        // A field within an instruction leaves one mark in its place, and its group is skipped, so
        // that its own instruction doesn't replace the one being collected.
        if (inWord.meaning != kField) return;
        fFields.AddToInstruction(xVergoRTFFields::kFieldWithin);
        return SkipGroup();
    }
    switch (inWord.meaning) {
    case kField:
        // On the second reading of an instruction, the field counts as the one mark it left at the
        // first, which keeps the positions right. Outside the shown part, its whole group goes.
        if (TakeShown(xVergoRTFFields::kFieldWithin).empty()) return SkipGroup();
        // From here on the field is read like one in plain text, and what it shows no longer
        // counts against the part around it.
        fState.shownPart = -1;
        fState.destination = Destination::kNowhere;
        fState.result = Result::kKept;
        break;
    case kFieldInstruction:
        fState.destination = Destination::kFieldInstruction;
        fFields.BeginInstruction(fScanner);
        break;
    default:
        if (fState.result == Result::kSkipped) return SkipGroup();
        fState.destination = Destination::kText;
        if (fState.result == Result::kLink) {
            // Text collected for an earlier link must be put out while fState.link still has that
            // link's number.
            EndLink();
            fState.link = fFields.GetLastLink();
        }
        fState.result = Result::kKept;
    }
}

void xVergoImportRTF::ParseFieldInstruction() {
    if (fState.isDeleted) return;
    const xVergoFieldInstruction instruction = fFields.ReadInstruction();
    // A locked date keeps the text of its result, where an object would show another time.
    if (fState.isLocked && instruction.IsDate()) return;
    // The first case that fits decides. A link keeps its result as the text of the link; an
    // object, a symbol or a hiding instruction has its result skipped. ShowInstruction is left for
    // fields that might otherwise show nothing.
    if (!instruction.link.empty()) {
        fFields.AddLink(instruction.link);
        fState.result = Result::kLink;
    } else if (auto object = MakeFieldObject(instruction, fState.numbering)) {
        // Link text still waiting belongs before the object, so it goes out first.
        EndLink();
        InsertObject(std::move(*object), fFields.look);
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
    if (inWord.code == kForm && fState.destination != Destination::kFieldInstruction) return SkipGroup();
    // Loose text of the form goes nowhere; that of its entries has a destination of its own.
    if (inWord.code == kForm) fState.destination = Destination::kNowhere;
    if (inWord.code == kFormEntry) {
        fState.destination = Destination::kFormEntry;
        fState.charset = GetCharset(kAnsiCodePage); // in no font
    }
    fFields.ReadForm(xVergoRTFFormPart(inWord.code), inNumber);
}

std::u16string_view xVergoImportRTF::TakeShown(std::u16string_view inText) {
    // Hidden text is taken from the part, too, before it is dropped; otherwise the text after it
    // would be counted from the wrong place.
    const std::u16string_view shown = fFields.TakeShown(fState.shownPart, inText);
    return fState.shownPart >= 0 && fState.isHidden ? std::u16string_view() : shown;
}

// Whether the field shows something itself.
static bool HasResult(xVergoRTFScanner inScanner) {
    using enum xVergoRTFScanner::Kind;
    // The scanner is a copy, so looking ahead doesn't move the reader. The search ends with the
    // group that it starts in, and blanks alone are no result.
    const int32_t depth = inScanner.GetDepth();
    bool isOptional = false;
    for (auto kind = inScanner.Next(); kind != kEnd && inScanner.GetDepth() >= depth; kind = inScanner.Next()) {
        if (kind == kText && inScanner.GetText().find_first_not_of(' ') != std::string_view::npos) return true;
        if (kind != kWord) continue;
        const xVergoRTFWord* word = FindRTFWord(inScanner.GetText());
        // An unknown destination that is marked as optional shows nothing, whatever text it holds.
        if (!word && isOptional) inScanner.SkipGroup();
        isOptional = word && word->meaning == kOptional;
        // This leans on the order of xVergoRTFMeaning: the meanings up to kHexadecimal count as
        // text.
        const bool isText = word && word->meaning <= kHexadecimal;
        if (isText || (word && (word->meaning == kField || word->meaning == kPicture))) return true;
    }
    return false;
}

// The part is read once more from the instruction's start on, now as the text that it is.
void xVergoImportRTF::ShowInstruction(std::u16string_view inWord) {
    constexpr size_t mostAround = 50; // groups, or many within one another would take long
    const std::u16string choice = fFields.GetChoice(inWord);
    const bool showsNothing = choice.empty() && !fFields.HasShownPart();
    if (showsNothing || fGroups.size() > mostAround || HasResult(fScanner)) return;
    fState.result = Result::kSkipped;
    if (!choice.empty()) return InsertText(choice);
    // The scanner goes back into the instruction's group, whose end is then met a second time.
    // This further state is there for that end to take off.
    PushState();
    fState.destination = Destination::kText;
    fState.shownPart = fFields.BeginShownPart(fScanner);
}

// ---- Objects ----

void xVergoImportRTF::InsertObject(xVergoComputedObject inObject, const xVergoProperties& inProperties) {
    std::u16string block;
    inObject.showsLabel = fSettings.showsReferences;
    inObject.AppendTo(block);
    BeginText();
    // The object borrows a look; the text after it gets its own back.
    const xVergoProperties properties = Properties();
    Properties().CopyCharacter(inProperties);
    Text().AppendObject(block);
    Properties().CopyCharacter(properties);
}

void xVergoImportRTF::InsertText(std::u16string_view inText, std::u16string_view inFont) {
    EndLink();
    BeginText();
    const xVergoProperties properties = Properties();
    Properties().CopyCharacter(fFields.look);
    // Without a named font, the one of the instruction's look stays. A font of symbols isn't set
    // as a property; AppendSymbols is told its number instead.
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
    BeginText();
    InsertObject(MakePageNumber(uint32_t(fState.numbering)), GetLook());
}

// Has to come before anything else is put into the text, or the link would land behind it.
// TakeLink empties the collected text, so a second call does nothing.
void xVergoImportRTF::EndLink() {
    if (fFields.HasLinkText()) InsertObject(fFields.TakeLink(fState.link), fFields.linkLook);
}
