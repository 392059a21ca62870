// How the reader of RTF takes characters, and what stands among them.
#include "formats/rtf/xVergoImportRTF.h"
#include "formats/xVergoComplexLetters.h"

#include <algorithm>

using enum xVergoRTFMeaning;

// fToDrop counts the bytes that still stand in for the last Unicode character. With fToDrop 1,
// "?abc" loses its "?" and "abc" is gathered. What is missing stays counted for the next call.
void xVergoImportRTF::TakeText(std::string_view inBytes) {
    if (fToDrop > 0) {
        const auto dropped = std::min(inBytes.size(), size_t(fToDrop));
        fToDrop -= int32_t(dropped);
        inBytes.remove_prefix(dropped);
    }
    fBytes += inBytes;
}

void xVergoImportRTF::FlushText() {
    if (fBytes.empty()) return;
    fConverted.clear();
    // The bytes gathered so far are read in the charset of the present state, so they must be
    // flushed before that state changes.
    fState.charset->Append(fBytes, fConverted);
    fBytes.clear();
    HandleDestination(fConverted);
}

void xVergoImportRTF::AddCharacter(char16_t inChar) {
    FlushText();
    if (fToDrop > 0)
        fToDrop--;
    else if (inChar >= ' ')
        HandleDestination({&inChar, 1});
    else if (inChar == '\t')
        InsertTab();
    else if (inChar == '\r' || inChar == '\n')
        EndParagraph();
}

void xVergoImportRTF::TakeUnicode(int32_t inNumber) {
    fToDrop = 0;
    // Numbers above 32767 may come as negative ones, and the cast brings them back: -3913 becomes
    // 0xF0B7.
    auto character = char16_t(inNumber);
    constexpr char16_t bullet = 0xF0B7;
    if (fState.isLabel && fState.symbolFont < 0 && character >> 8 == bullet >> 8) // whose font is not named
        character = ReadSymbols({&character, 1}, character == bullet ? u"Symbol" : u"Wingdings")[0];
    AddCharacter(character);
    fToDrop = fState.fallbackLength;
}

void xVergoImportRTF::AppendText(std::u16string_view inText) {
    while (!inText.empty()) {
        const std::u16string_view text = inText.substr(0, FindLookEnd(inText, fIsComplex));
        inText.remove_prefix(text.size());
        // A run of complex letters is added in a look of its own, and then the former properties
        // return, so that the Latin text behind it is not changed. Other runs take the properties
        // as they are.
        if (!fIsComplex || !fState.complex) {
            Text().Append(text);
            continue;
        }
        const xVergoProperties properties = std::exchange(Properties(), GetLook());
        Text().Append(text);
        Properties() = properties;
    }
}

void xVergoImportRTF::HandleDestination(std::u16string_view inText) {
    switch (fState.destination) {
    case Destination::kText: {
        if (fState.isDeleted) return;
        inText = TakeShown(inText);
        const Font* symbols = fState.symbolFont < 0 ? nullptr : &fFontTable[size_t(fState.symbolFont)];
        // inText looks into this string from here on, so it has to live as long as the case does.
        const std::u16string read = symbols ? ReadSymbols(inText, symbols->name) : std::u16string();
        if (symbols)
            inText = read;
        else
            fTextFont = Properties().GetProperty(PROP_FONT);
        // For a text of nothing but spaces find_first_not_of gives npos, which the minimum turns
        // into the whole length. The label then still counts as empty.
        if (fState.isLabel && fIsLabelEmpty) // LibreOffice has a space there
            inText.remove_prefix(std::min(inText.find_first_not_of(u' '), inText.size()));
        if (inText.empty()) return;
        fIsLabelEmpty = false;
        NoteShown();
        BeginText();
        if (IsInTable()) fRows.CountText(inText.size());
        if (fState.link < 0 && symbols) return AppendSymbols(Text(), inText, [=] { return symbols->number; });
        if (fState.link < 0) return AppendText(inText);
        // The result is not needed here. The call is made for fIsComplex, before the look is
        // taken.
        FindLookEnd(inText, fIsComplex);
        if (!fFields.HasLinkText()) {
            fFields.linkLook = GetLook();
            for (const int32_t id : {PROP_UNDERLINE, PROP_TEXT_COLOR}) // the look of links, which they have anyway
                fFields.linkLook.SetProperty(id, fFields.look.GetProperty(id));
        }
        fFields.AddToLinkText(inText);
        break;
    }
    case Destination::kFontTable: ReadFontNames(inText); break;
    case Destination::kColourTable: ReadColours(inText); break;
    case Destination::kFormEntry: fFields.AddToEntry(inText); break;
    case Destination::kFieldInstruction:
        if (fState.isDeleted) return;
        NoteShown();
        SetColours();
        if (!fFields.HasInstruction()) fFields.look = GetLook();
        fFields.AddToInstruction(inText);
        break;
    case Destination::kNowhere: break;
    }
}

void xVergoImportRTF::InsertTab() {
    if (fState.isLabel && fIsLabelEmpty) return;
    if (IsInTable()) return HandleDestination(u" "); // tabs lead from cell to cell
    if (fState.link >= 0) return HandleDestination(u"\t");
    std::u16string block;
    AppendTab(block);
    InsertBlock(block);
}

void xVergoImportRTF::InsertBlock(std::u16string_view inBlock) {
    if (!TakesText()) return;
    EndLink();
    NoteShown();
    BeginText();
    Text().AppendObject(inBlock);
}

void xVergoImportRTF::InsertBreak(uint16_t inTag) {
    // Where a break can't stand, such as in a header or within a row, a plain end of paragraph
    // takes its place.
    if (fState.area != kBody || !fSettings.takesBreaks || IsWithinRow()) return EndParagraph();
    if (!TakesText()) return;
    EndLink();
    Text().EndParagraphWithBreak(inTag);
    EndBorders();
}

// How a section begins is told between the end of the last one and its own text.
void xVergoImportRTF::BeginSection() {
    // The area is asked first, so text of a header that stands between two sections leaves
    // fSectionEnded for the body.
    if (fState.area != kBody || !std::exchange(fSectionEnded, false)) return;
    if (fSectionBreak && fSettings.takesBreaks) Text().BreakBeforeParagraph(fSectionBreak);
}

void xVergoImportRTF::BeginText() {
    BeginSection();
    // The flag is cleared before EndParagraph is called, which in a table comes back here through
    // EndRowLine. Otherwise the two would call each other without end.
    if (std::exchange(fNestedRowEnded, false) && IsInTable()) EndParagraph();
    SetColours(); // the cell's may be behind the text
    if (IsInTable() && Text().IsAtParagraphStart()) fRows.BeginLine(Text());
}

void xVergoImportRTF::EndParagraph() {
    if (!TakesText()) return;
    EndLink();
    BeginSection();
    SetColours();
    // In a table a paragraph ends as a line of its row, and properties and borders are not touched
    // as they are below.
    if (IsInTable()) {
        fRows.NoteAlignment(Properties());
        return EndRowLine(false);
    }
    const xVergoProperties properties = std::exchange(Properties(), GetLook());
    Text().EndParagraph();
    Properties() = properties;
    EndBorders();
}

// They are those of one paragraph.
void xVergoImportRTF::EndBorders() {
    fRows.EndTable();
    // The spacing is passed over and stays as it was set.
    for (int32_t id = PROP_BORDER_LEFT; id <= PROP_BORDER_BOTTOM; id++)
        if (id != PROP_BORDER_SPACING) Properties().SetProperty(id, 0);
}

// ---- Tables ----

// A row may be defined behind its text: LibreOffice does that where a table begins with another one.
void xVergoImportRTF::FindRow() {
    // This reads ahead from copies of scanner and state, and puts both back at the end. What
    // remains is what ApplyProperty has told fRows.
    const xVergoRTFScanner scanner = fScanner;
    const State state = fState;
    bool hasCell = false;
    while (fScanner.GetDepth() >= scanner.GetDepth()) {
        const auto kind = fScanner.Next();
        const xVergoRTFWord* word = kind == xVergoRTFScanner::kWord ? FindRTFWord(fScanner.GetText()) : nullptr;
        const bool isOfLine = word && word->meaning >= kNoBorder && word->meaning <= kBorderColour;
        const bool isOfRow = hasCell && word && (word->meaning == kRow || (isOfLine && fRows.GetNamedLine()));
        hasCell = hasCell || (word && word->meaning == kCellEnd); // or the row is that of another table
        if (isOfRow) ApplyProperty(*word, GetNumber(*word));
        // Once the row has cells, the first thing that is not part of its definition ends the
        // search. Words that are not known don't end it.
        const bool isBehind = fRows.HasCells() && !isOfRow && (word || kind != xVergoRTFScanner::kWord);
        if (isBehind || kind == xVergoRTFScanner::kEnd) break;
        if (word && word->meaning == kNestedRowEnd) fScanner.SkipGroup();
        // Binary data has to be passed over by its length, as it may hold braces and backslashes.
        if (word && word->meaning == kBinary) fScanner.TakeBytes(GetNumber(*word));
    }
    fScanner = scanner;
    fState = state;
}

void xVergoImportRTF::EndCell() {
    if (!IsInTable()) return InsertTab();
    if (!TakesText()) return;
    EndLink();
    // The cell's end already closes what a nested row left open, so BeginText must not add another
    // line for it.
    fNestedRowEnded = false;
    BeginText();
    if (!GoBack()) fRows.NoteAlignment(Properties());
    fRows.EndCell(Text());
}

// Whether Returns behind the cell's text are taken away, so that the next one goes on beside it.
bool xVergoImportRTF::GoBack() {
    if (!fRows.MayGoBack()) return false;
    const xVergoDocParams page = GetPage();
    return fRows.GoBack(Text(), {page, fFonts, true});
}

void xVergoImportRTF::EndRow() {
    if (!TakesText()) return;
    // A row that ends while still in its first cell is taken for a paragraph.
    if (!fRows.IsInFirstCell()) return EndRowLine(true);
    EndParagraph();
    fRows.EndReturns();
}

void xVergoImportRTF::EndRowLine(bool inEndsRow) {
    // This also serves lines without text, whose section and row have not been begun yet.
    BeginText();
    fRows.EndLine(Text(), GetPage().GetTextWidth(false), inEndsRow);
}
