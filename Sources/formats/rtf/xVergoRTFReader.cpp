/*
 * Turns the tokens of an RTF scanner into text, with a text builder for each area of the document.
 * Read runs the loop: bytes of text gather in fBytes, braces save and restore fState and the
 * properties, and words change that state or add to the text. Flush converts the gathered bytes
 * with the charset of the moment and Deliver passes them on by destination, so Flush has to run
 * before a word or a brace changes the state.
 */
#include "formats/rtf/xVergoRTFReader.h"

#include <algorithm>

using enum xVergoRTFMeaning;

constexpr size_t kMostGroups = 10000; // within one another

xVergoRTFReader::xVergoRTFReader(std::string_view inData, xVergoFontTable& ioFonts, const Settings& inSettings)
    : fScanner(inData), fFonts(ioFonts), fSettings(inSettings) {
    fTexts[kBody] = xVergoTextBuilder(inSettings.start);
    fState.charset = GetCharset(fCodePage);
}

// Returns true if the groups were balanced, or closed by one brace too many, and nothing set
// fIsDamaged. On false the text read so far is still there, as End has run on each way out.
bool xVergoRTFReader::Read(const std::function<void(int32_t)>& inProgress) {
    constexpr size_t step = 1 << 16;
    for (size_t next = step;;) {
        switch (fScanner.Next()) {
        case xVergoRTFScanner::kEnd: End(); return fScanner.GetDepth() == 0 && !fIsDamaged;
        case xVergoRTFScanner::kText: TakeText(fScanner.GetText()); break;
        case xVergoRTFScanner::kWord: ReadWord(); break;
        case xVergoRTFScanner::kOpen:
            if (OpenGroup()) break;
            End();
            return false;
        case xVergoRTFScanner::kClose:
            if (fGroups.empty()) { // one too many: the document is complete
                End();
                return !fIsDamaged;
            }
            CloseGroup();
            break;
        }
        if (fScanner.GetPosition() < next) continue;
        next = fScanner.GetPosition() + step;
        if (inProgress) inProgress(int32_t(std::min<size_t>(fScanner.GetPosition(), INT32_MAX)));
    }
}

void xVergoRTFReader::End() {
    Flush();
    EndLink();
}

// ---- Groups ----

bool xVergoRTFReader::OpenGroup() {
    Flush();
    if (fGroups.size() == kMostGroups) return false;
    fGroups.push_back({fState, Properties()});
    fToDrop = 0;
    return true;
}

void xVergoRTFReader::CloseGroup() {
    Flush();
    const Group& group = fGroups.back();
    if (fState.link != group.state.link) EndLink();
    // kText stands for no change. A group within the font table closes with the same destination
    // as the one around it, so the table counts as ended at its own brace and not at those of its
    // fonts. This has to be worked out before fState is restored.
    const Destination ended = fState.destination == group.state.destination ? Destination::kText : fState.destination;
    if (fState.destination == Destination::kFontTable) EndFontName();
    fState = group.state;
    if (fGroups.size() > 1) RestoreFormat(group.properties); // the last paragraph may end with the document
    // group refers into fGroups, so this must follow its last use.
    fGroups.pop_back();
    fToDrop = 0;
    fIsOptional = false;
    if (ended == Destination::kFontTable && !fState.hasFormat) ResetCharacters();
    if (ended == Destination::kColourTable && fColour) ReadColours(u";");
    if (ended == Destination::kFieldInstruction) EndInstruction();
}

void xVergoRTFReader::SkipGroup() {
    // The scanner leaves the closing brace, so CloseGroup still runs and takes the group off
    // fGroups.
    Flush();
    fScanner.SkipGroup();
}

void xVergoRTFReader::EnterArea(int16_t inArea) {
    // Other sections may have headers of their own; a document has those of the first.
    if (!fSettings.isWholeDocument || fState.destination != Destination::kText || fTexts[size_t(inArea)].HasText())
        return SkipGroup();
    EndLink();
    fState.area = inArea;
    fState.link = -1;
    if (fState.hasFormat) ResetCharacters();
}

// ---- Words ----

void xVergoRTFReader::ReadWord() {
    const xVergoRTFWord* word = FindRTFWord(fScanner.GetText());
    // The mark holds for one word. If that word is unknown, the rest of the group is skipped; an
    // unknown word without the mark is passed over and the text behind it is kept.
    const bool isOptional = std::exchange(fIsOptional, false);
    if (!word) {
        if (isOptional) SkipGroup();
        fState.borderSide = 0; // it may be that of a cell
        return;
    }
    const int32_t number = fScanner.HasNumber() && !word->isFixed ? fScanner.GetNumber() : word->number;
    // Comes before Flush so that the bytes of one character stay together: \'82\'a0 reaches the
    // charset as two bytes, which are a single character in Shift-JIS. A zero byte is dropped, and
    // missing digits make Read return false in the end.
    if (word->meaning == kHexadecimal) {
        const auto byte = fScanner.TakeHexByte();
        const char character = char(byte);
        if (byte > 0) TakeText({&character, 1});
        fIsDamaged |= byte < 0;
        return;
    }
    Flush();
    switch (word->meaning) {
    case kCharacter: TakeCharacter(char16_t(word->code)); break;
    case kTab: InsertTab(); break;
    case kParagraphEnd: EndParagraph(); break;
    case kSectionEnd: // with or without the paragraph's own end
        if (!Text().IsAtParagraphStart()) EndParagraph();
        fSectionEnded = fState.area == kBody && fState.destination == Destination::kText;
        break;
    case kSection: fSectionBreak = uint16_t(word->code); break;
    case kBreak: InsertBreak(uint16_t(word->code)); break;
    case kBreakBefore:
        if (number && fState.area == kBody && fSettings.takesBreaks && TakesText())
            Text().BreakBeforeParagraph(uint16_t(word->code));
        break;
    case kLabel: fState.isLabel = true; break;
    case kHyphen: Deliver({&kSoftHyphen, 1}); break;
    case kUnicode:
        if (fScanner.HasNumber()) TakeUnicode(number);
        break;
    case kFallbackLength: fState.fallbackLength = std::max(number, 0); break;

    case kPage:
        if (fSettings.isWholeDocument) fPage[size_t(word->code)] = std::max(number, 0);
        break;
    case kNumbering: fState.numbering = int8_t(number); break;
    case kHeaderOrFooter: EnterArea(word->code); break;
    case kPicture: ReadPicture(); break;

    case kFontTable:
    case kFontCharset:
    case kFontCodePage:
    case kColourTable:
    case kRed:
    case kGreen:
    case kBlue:
    case kMacCharacters:
    case kCodePage: ReadTable(*word, number); break;
    case kField:
    case kFieldInstruction:
    case kFieldResult: ReadField(*word); break;

    // Raw bytes may hold braces and backslashes, so they must not reach Next.
    case kBinary: fScanner.TakeBytes(number); break;
    case kOptional: fIsOptional = true; break;
    case kSkipped: SkipGroup(); break;
    case kKnown:
    case kHexadecimal:
    case kPictureFormat:
    case kPictureSize: break;
    default: Format(*word, number);
    }
}

// ---- Text ----

void xVergoRTFReader::TakeText(std::string_view inBytes) {
    // fToDrop counts bytes here: with 2 left, "abc" gives "c" and the count falls to 0.
    if (fToDrop > 0) {
        const auto dropped = std::min(inBytes.size(), size_t(fToDrop));
        fToDrop -= int32_t(dropped);
        inBytes.remove_prefix(dropped);
    }
    fBytes += inBytes;
}

void xVergoRTFReader::Flush() {
    if (fBytes.empty()) return;
    fConverted.clear();
    fState.charset->Append(fBytes, fConverted);
    fBytes.clear();
    Deliver(fConverted);
}

void xVergoRTFReader::TakeCharacter(char16_t inChar) {
    if (fToDrop > 0)
        fToDrop--;
    else
        Deliver({&inChar, 1});
}

void xVergoRTFReader::TakeUnicode(int32_t inNumber) {
    // RTF writes numbers above 32767 as negative ones, and the cast brings them back: -4051
    // becomes 0xF02D. Control characters other than tab and line ends are dropped.
    const auto character = char16_t(inNumber);
    if (character == '\t')
        InsertTab();
    else if (character == '\r' || character == '\n')
        EndParagraph();
    else if (character >= ' ')
        Deliver({&character, 1});
    fToDrop = fState.fallbackLength;
}

void xVergoRTFReader::Deliver(std::u16string_view inText) {
    switch (fState.destination) {
    case Destination::kText:
        if (fState.isDeleted) return;
        BeginSection();
        if (fState.link < 0) return Text().Append(inText);
        if (fLinkText.empty()) {
            fLinkProperties = Properties();
            for (const int32_t id : {PROP_UNDERLINE, PROP_TEXT_COLOR}) // the look of links, which they have anyway
                fLinkProperties.SetProperty(id, fInstructionProperties.GetProperty(id));
        }
        fLinkText += inText;
        break;
    case Destination::kFontTable: ReadFontNames(inText); break;
    case Destination::kColourTable: ReadColours(inText); break;
    case Destination::kFieldInstruction:
        if (fInstruction.empty()) fInstructionProperties = Properties();
        fInstruction += inText;
        break;
    case Destination::kNowhere: break;
    }
}

void xVergoRTFReader::InsertTab() {
    if (fState.isLabel && Text().IsAtParagraphStart()) return; // there is no label
    if (fState.link >= 0) return Deliver(u"\t");
    std::u16string block;
    AppendTab(block);
    InsertBlock(block);
}

void xVergoRTFReader::InsertBlock(std::u16string_view inBlock) {
    if (!TakesText()) return;
    // Link text waits in fLinkText, so the link must end before the object is added.
    EndLink();
    BeginSection();
    Text().AppendObject(inBlock);
}

void xVergoRTFReader::InsertBreak(uint16_t inTag) {
    if (fState.area != kBody || !fSettings.takesBreaks) return EndParagraph();
    if (!TakesText()) return;
    EndLink();
    Text().EndParagraphWithBreak(inTag);
}

// How a section begins is told between the end of the last one and its own text.
void xVergoRTFReader::BeginSection() {
    // Text of a header between two sections leaves fSectionEnded set, because the area is tested
    // first. In the body the flag is used up at once, so the break goes before the first paragraph
    // of the section and not before later ones.
    if (fState.area != kBody || !std::exchange(fSectionEnded, false)) return;
    if (fSectionBreak && fSettings.takesBreaks) Text().BreakBeforeParagraph(fSectionBreak);
}

void xVergoRTFReader::EndParagraph() {
    if (!TakesText()) return;
    EndLink();
    BeginSection();
    Text().EndParagraph();
    // The next paragraph starts without these borders; the loop relies on their ids being a run.
    for (int32_t id = PROP_BORDER_LEFT; id <= PROP_BORDER_BOTTOM; id++)
        if (id != PROP_BORDER_SPACING) Properties().SetProperty(id, 0);
}
