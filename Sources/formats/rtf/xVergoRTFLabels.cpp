// The numbers and bullets of lists, as the reader of RTF formats them. They stand before their text, and somebody who
// chose a font or a size for a whole item meant both: LibreOffice shows it so, and names it around the text alone.
#include "formats/rtf/xVergoImportRTF.h"

using enum xVergoRTFMeaning;

void xVergoImportRTF::FormatLabel() {
    const xVergoRTFScanner scanner = fScanner;
    const Group label{fState, Properties()}, paragraph = fGroups.back();
    const int32_t textFont = fTextFont;
    const bool isComplex = fIsComplex;
    const size_t depth = fGroups.size();
    const LabelLook look = LookAhead();
    fScanner = scanner;
    fGroups.resize(depth - 1);
    fGroups.push_back(paragraph);
    fState = label.state;
    Properties() = label.properties;
    fTextFont = textFont;
    fIsComplex = isComplex;
    for (const auto& [id, value, isMixed] : look)
        if (value && !isMixed) SetLook(id, *value);
}

// What all text has from the end of the label's group to that of the paragraph, or to another label. Changes the state.
xVergoImportRTF::LabelLook xVergoImportRTF::LookAhead() {
    LabelLook found{{{PROP_FONT}, {PROP_SIZE}}};
    const auto add = [&] { // as its digits would look there, whatever its letters are
        const xVergoProperties look = GetLook();
        for (auto& [id, value, isMixed] : found) {
            if (id == PROP_FONT && fState.symbolFont >= 0) continue;
            const int32_t own = look.GetProperty(id);
            isMixed |= value.value_or(own) != own;
            value = own;
        }
    };
    const size_t depth = fGroups.size();
    bool isOptional = false; // the next word may be unknown
    fScanner.SkipGroup();
    for (;;) {
        switch (fScanner.Next()) {
        case xVergoRTFScanner::kEnd: return found;
        case xVergoRTFScanner::kText: add(); continue;
        case xVergoRTFScanner::kOpen:
            if (!PushState()) return found;
            continue;
        case xVergoRTFScanner::kClose:
            if (fGroups.size() < depth) return found;
            PopState();
            continue;
        case xVergoRTFScanner::kWord: break;
        }
        const xVergoRTFWord* word = FindRTFWord(fScanner.GetText());
        if (std::exchange(isOptional, word && word->meaning == kOptional) && !word) fScanner.SkipGroup();
        if (!word) continue;
        const int32_t number = GetNumber(*word);
        switch (word->meaning) {
        case kParagraphEnd:
        case kCellEnd:
        case kRowEnd:
        case kSectionEnd:
        case kBreak:
        case kLabel: return found;
        case kUnicode:
        case kCharacter: add(); break;
        case kHexadecimal: fScanner.TakeHexByte(); break; // for those who can't read Unicode
        case kBinary: fScanner.TakeBytes(number); break;
        case kSkipped:
        case kHeaderOrFooter:
        case kPicture:
        case kShape:
        case kShapeResult:
        case kFieldInstruction: fScanner.SkipGroup(); break;
        case kRightToLeft: fIsComplex = number; break;
        case kPlain:
        case kFont:
        case kSize:
        case kComplexProperty:
        case kLettersNamed: ApplyProperty(*word, number); break;
        default: break;
        }
    }
}
