/*
 * Turns a page into formatted text in one pass over the scanner's items. Tags put elements on the
 * stack fOpen or take them off, and fProperties is fBase with the properties of the open elements
 * laid over it, from the outermost to the innermost. Breaks, spaces and the text of a link are not
 * written when they are met but held until the next text shows whether and where they belong.
 * Whatever writes to fText must therefore first let out what is held, in the order in which it
 * came.
 */
#include "formats/html/xVergoHTMLReader.h"

#include "Platform/text/Unicode.h"
#include "formats/html/xVergoHTMLReferences.h"
#include "text/xVergoObjects.h"

#include <algorithm>

using enum xVergoHTMLMeaning;

// Texts and tags walk the stack, so this also bounds the work that each of them takes.
constexpr size_t kMostOpenElements = 500; // those within more are read without formatting

xVergoHTMLReader::xVergoHTMLReader(std::u16string_view inPage, xVergoFontTable& ioFonts, const Settings& inSettings)
    : fScanner(inPage), fFonts(ioFonts), fSettings(inSettings) {
    constexpr int32_t size = 12;
    fBase.SetProperty(PROP_FONT, inSettings.font);
    fBase.SetProperty(PROP_SIZE, size);
    fProperties = fBase;
}

// Elements that FindHTMLElement does not know are passed over, but their text is read. The
// progress is told once at least 65536 characters have gone by since the last time. A link still
// open at the end has its text written, while breaks still held are dropped.
std::u16string xVergoHTMLReader::Read(const std::function<void(int32_t)>& inProgress) {
    constexpr size_t step = 1 << 16;
    for (size_t next = step; fScanner.Next();) {
        if (fScanner.IsText())
            TakeText(fScanner.GetText());
        else if (const xVergoHTMLElement* element = FindHTMLElement(fScanner.GetName()))
            fScanner.IsOpeningTag() ? BeginElement(*element) : EndElement(*element);
        if (fScanner.GetPosition() < next) continue;
        next = fScanner.GetPosition() + step;
        if (inProgress) inProgress(int32_t(fScanner.GetPosition()));
    }
    WriteLink();
    return fText.Finish(true);
}

// ---- Elements ----

void xVergoHTMLReader::BeginElement(const xVergoHTMLElement& inElement) {
    switch (inElement.meaning) {
    case kLineBreak: return RequestLineBreak();
    case kRule: return InsertRule();
    case kImage: return InsertImage();
    case kSkipped:
        // When there is no closing tag, a value other than 0 gives up the rest of the page; with 0
        // only the tag is passed over.
        if (!fScanner.SkipElement() && inElement.value) fScanner.SkipRest(); // code is no text in any case
        return;
    default: break;
    }
    // This comes before the break is requested, because EndCell clears the breaks that are held
    // and would take the new one with them.
    EndImplied(inElement);
    RequestBreak(inElement.GetBreak());
    if (inElement.meaning == kCell) BeginCell();
    if (inElement.meaning == kRow)
        if (OpenElement* table = FindOpen(kTable)) table->hasCell = false;
    // Beyond the limit an element still breaks lines and begins cells, but leaves no properties
    // behind.
    if (fOpen.size() == kMostOpenElements) return;
    OpenElement open{&inElement};
    SetProperties(open);
    fOpen.push_back(std::move(open));
    for (const auto& [id, value] : fOpen.back().properties) fProperties.SetProperty(id, value);
}

void xVergoHTMLReader::EndElement(const xVergoHTMLElement& inElement) {
    if (inElement.meaning == kLineBreak) return RequestLineBreak(); // as browsers take it
    // What follows the closing tag of a kWholePage element keeps its formatting. Other closing
    // tags request their break even if they close nothing.
    if (!inElement.HasContent() || inElement.meaning == kWholePage) return;
    if (const int32_t index = FindOpenElement(inElement); index >= 0) RemoveElement(size_t(index));
    RequestBreak(inElement.GetBreak());
}

// An element that ends when another of its kind begins, and the one that has all of them.
static xVergoHTMLMeaning GetOwner(xVergoHTMLMeaning inMeaning) {
    // What has no owner is its own, and callers compare the two to find that out.
    switch (inMeaning) {
    case kItem: return kList;
    case kTerm: return kTerms;
    case kRow:
    case kCell: return kTable;
    default: return inMeaning;
    }
}

// Walks outwards from the innermost element. A new item ends the item before it and stops at their
// list, so the item around a nested list stays open; a new row ends the cell and the row before it
// and stops at the table. A link ends an open link, and what is not inline ends an open paragraph.
// Only parts of a table look beyond a cell.
void xVergoHTMLReader::EndImplied(const xVergoHTMLElement& inNext) {
    const xVergoHTMLMeaning next = inNext.meaning, owner = GetOwner(next);
    if (inNext.IsInline() && next != kLink) return;
    for (size_t i = fOpen.size(); i-- > 0;) {
        const xVergoHTMLMeaning meaning = fOpen[i].element->meaning;
        const bool isSibling = owner != next && (meaning == next || (next == kRow && meaning == kCell));
        if (isSibling || (next == kLink ? meaning == kLink : meaning == kParagraph)) {
            RemoveElement(i);
            i = std::min(i, fOpen.size());
        } else if (meaning == owner || meaning == kTable || (meaning == kCell && owner != kTable)) {
            return;
        }
    }
}

int32_t xVergoHTMLReader::FindOpenElement(const xVergoHTMLElement& inClosing) const {
    const xVergoHTMLMeaning wanted = inClosing.meaning, owner = GetOwner(wanted);
    // These may be closed under another name of the same kind; for the rest it must be the very
    // same entry of the element table.
    const bool takesAnyName = wanted == kHeading || wanted == kCell || wanted == kTerm;
    for (size_t i = fOpen.size(); i-- > 0;) {
        const xVergoHTMLElement& open = *fOpen[i].element;
        if (&open == &inClosing || (takesAnyName && open.meaning == wanted)) return int32_t(i);
        // A stray closing tag in a cell must not close anything around the table. In the same way
        // one for an item stops at the innermost list.
        if (open.meaning == kTable || (open.meaning == kCell && owner != kTable)) return -1;
        if (owner != wanted && open.meaning == owner) return -1;
    }
    return -1;
}

// With a block end those in it, while what formats characters goes on behind it. Nothing goes on behind a cell.
void xVergoHTMLReader::RemoveElement(size_t inIndex) {
    const xVergoHTMLMeaning meaning = fOpen[inIndex].element->meaning;
    const bool endsAll = GetOwner(meaning) == kTable;
    const auto ends = [&](const OpenElement& open) {
        // This relies on the order of xVergoHTMLMeaning: what stands up to kLink ends itself
        // alone, what stands behind it also ends the open blocks within. If a paragraph is closed
        // with a bold element open in it, the bold one moves to left and goes on.
        return &open == &fOpen[inIndex] || endsAll || (meaning > kLink && !open.element->IsInline());
    };
    std::vector<OpenElement> left;
    for (size_t i = inIndex; i < fOpen.size(); i++) {
        if (!ends(fOpen[i])) {
            left.push_back(std::move(fOpen[i]));
            continue;
        }
        switch (fOpen[i].element->meaning) {
        case kLink:
            // The link is made with fTarget, so it must be written before that is cleared.
            WriteLink();
            fTarget.clear();
            break;
        case kItem:
            // An item without text must not leave its bullet or number to the text behind it.
            fBullet = 0;
            fNumber.clear();
            break;
        case kCell: EndCell(); break;
        case kTable: fCellHasLines = true; break; // that of the cell around it
        default: break;
        }
    }
    fOpen.resize(inIndex);
    std::ranges::move(left, std::back_inserter(fOpen));
    // A property may have hidden one from further out, so nothing can simply be taken back; all
    // are laid over the base again. If a size of 14 was hidden by an inner 18, it returns.
    fProperties = fBase;
    for (const OpenElement& open : fOpen)
        for (const auto& [id, value] : open.properties) fProperties.SetProperty(id, value);
}

// The innermost one. The pointer is into fOpen and holds until the stack changes.
xVergoHTMLReader::OpenElement* xVergoHTMLReader::FindOpen(xVergoHTMLMeaning inMeaning) {
    for (size_t i = fOpen.size(); i-- > 0;)
        if (fOpen[i].element->meaning == inMeaning) return &fOpen[i];
    return nullptr;
}

// ---- Lines ----

void xVergoHTMLReader::RequestBreak(Break inBreak) {
    // Breaks in a row do not add up, the strongest one counts. At the start of a cell there is
    // nothing to break, and the spaces at either side of a break are dropped.
    if (inBreak == Break::kNone || fIsCellStart) return;
    fBreak = std::max(fBreak, inBreak);
    fHasSpace = fMayHaveSpace = false;
}

void xVergoHTMLReader::RequestLineBreak() {
    if (fIsCellStart) return;
    // A line break behind a block is an empty line of its own, so the block's line is ended first.
    // One before the end of a block merely ends its line, as WriteBreaks counts both together.
    if (fBreak != Break::kNone) WriteBreaks();
    fLineBreaks++;
    fHasSpace = fMayHaveSpace = false;
}

void xVergoHTMLReader::WriteBreaks() {
    if (fLineBreaks == 0 && fBreak == Break::kNone) return;
    WriteLink();
    const int32_t count = fLineHasText ? std::max(fLineBreaks, 1) : fLineBreaks; // none shows at the end of a block
    for (int32_t i = 0; i < count; i++) EndLine();
    // The space between paragraphs is an empty line of size 10 in the base format; above the first
    // line of the page there is none.
    if (fBreak == Break::kParagraph && fHasLines) {
        constexpr int32_t spacerSize = 10;
        fText.format = {fBase, {}};
        fText.format.properties.SetProperty(PROP_SIZE, spacerSize);
        fText.EndParagraph();
    }
    fLineBreaks = 0;
    fBreak = Break::kNone;
}

void xVergoHTMLReader::EndLine() {
    // BeginLine has not run for an empty line, so its format is set here.
    if (!fLineHasText) fText.format = {fProperties, {}};
    fText.EndParagraph();
    fHasLines = true;
    fLineHasText = false;
    // While fIsCellStart is set, the lines being ended stand before the cell and are none of its
    // own.
    if (!fIsCellStart) fCellHasLines = true;
}

void xVergoHTMLReader::BeginLine() {
    fText.format = {fProperties, {}};
    xVergoProperties& properties = fText.format.properties;
    // The bullet and the number are taken out as they are used, so further lines of the item have
    // none.
    if (fBullet) properties.SetProperty(PROP_BULLET, std::exchange(fBullet, u'\0'));
    if (fNumber.empty()) return;
    // It ends half an indent before the text.
    const int32_t left = properties.GetProperty(PROP_LEFT_INDENT);
    // With an indent of 36 and text at 72 the line begins at 18 and the number ends at the tab at
    // 54. The limit keeps the line from beginning left of 0.
    properties.SetProperty(PROP_FIRST_INDENT, -std::min(fSettings.indent * 3 / 2, left));
    fText.format.tabs.AddTab({int16_t(std::max(left - fSettings.indent / 2, 1)), 0, xVergoTab::kRight});
    std::u16string tab;
    AppendTab(tab);
    fText.AppendObject(tab);
    fText.Append(std::exchange(fNumber, {}));
    fText.AppendObject(tab);
}

// ---- Text ----

void xVergoHTMLReader::BeginText() {
    // Breaks go first, as they decide whether a line is to be begun. The space comes before the
    // new character format is set, so it keeps the one noted for it. fIsCellStart is cleared last,
    // since EndLine asks for it.
    WriteBreaks();
    if (!fLineHasText) BeginLine();
    if (std::exchange(fHasSpace, false)) {
        if (fLinkText.empty())
            fText.Append(u" ");
        else
            fLinkText += u' ';
    }
    fText.format.properties.CopyCharacter(fProperties);
    fLineHasText = true;
    fIsCellStart = false;
}

// It looks like what stands before it.
void xVergoHTMLReader::NoteSpace() {
    // At the start of a line, behind a break or behind another space there is nothing to note, so
    // spaces on both sides of a tag make one.
    if (!fMayHaveSpace) return;
    fHasSpace = true;
    fMayHaveSpace = false;
    fText.format.properties.CopyCharacter(fProperties);
}

void xVergoHTMLReader::Append(std::u16string_view inText) {
    BeginText();
    fMayHaveSpace = true;
    if (fTarget.empty()) return fText.Append(inText);
    // A link becomes a single object, which looks like the first of its text.
    if (fLinkText.empty()) fLinkProperties = fProperties;
    fLinkText += inText;
}

void xVergoHTMLReader::AppendBlock(std::u16string_view inBlock) {
    // Link text that is held stands before the block. The target stays, so text behind the block
    // begins another link to the same place.
    WriteLink();
    BeginText();
    fMayHaveSpace = true;
    fText.AppendObject(inBlock);
}

// Squeezes white space, in place.
static void Squeeze(std::u16string& ioText) {
    size_t end = 0;
    bool isSpace = false;
    for (const char16_t c : ioText) {
        const bool wasSpace = std::exchange(isSpace, IsHTMLSpace(c));
        // The end never passes the character being read, so nothing unread is overwritten. Control
        // characters that are no white space are dropped.
        if (isSpace ? !wasSpace : c >= ' ') ioText[end++] = isSpace ? u' ' : c;
    }
    ioText.resize(end);
}

void xVergoHTMLReader::TakeText(std::u16string_view inText) {
    fCharacters.clear();
    AppendHTMLText(inText, false, fCharacters);
    if (FindOpen(kPreformatted)) return TakePreformatted(fCharacters);
    Squeeze(fCharacters);
    std::u16string_view text = fCharacters;
    // Spaces at the ends are only noted, since what stands beside them decides whether they show.
    // A text of one space is used up here.
    if (text.starts_with(u' ')) {
        NoteSpace();
        text.remove_prefix(1);
    }
    const bool hasSpaceBehind = text.ends_with(u' ');
    text.remove_suffix(hasSpaceBehind);
    if (!text.empty()) Append(text);
    if (hasSpaceBehind) NoteSpace();
}

void xVergoHTMLReader::TakePreformatted(std::u16string_view inText) {
    if (std::exchange(fIsPreformattedStart, false)) { // where a line's end means nothing
        inText.remove_prefix(inText.starts_with(u'\r'));
        inText.remove_prefix(inText.starts_with(u'\n'));
    }
    std::u16string run;
    const auto flush = [&] {
        if (!run.empty()) Append(run);
        run.clear();
    };
    for (size_t i = 0; i < inText.size(); i++) {
        const char16_t c = inText[i];
        if (c >= ' ') {
            run += c;
            continue;
        }
        // What was collected stands before the tab or break.
        flush();
        if (c == '\t') {
            std::u16string tab;
            AppendTab(tab);
            AppendBlock(tab);
        } else if (c == '\n' || (c == '\r' && !inText.substr(i + 1).starts_with(u'\n'))) {
            RequestLineBreak();
        }
    }
    flush();
}

// ---- Links ----

void xVergoHTMLReader::WriteLink() {
    if (fLinkText.empty()) return;
    xVergoHyperlink link;
    link.SetKind(xVergoHyperlink::kURL);
    link.SetTarget(oldpack::VText(std::u16string_view(fTarget)));
    link.SetLabel(oldpack::VText(std::u16string_view(fLinkText)));
    std::u16string block;
    MakeHyperlink(link).AppendTo(block);
    fText.format.properties.CopyCharacter(fLinkProperties);
    fText.AppendObject(block);
    fLinkText.clear();
}

// ---- Lists and tables ----

void xVergoHTMLReader::BeginItem(OpenElement& ioItem) {
    OpenElement* list = FindOpen(kList);
    if (!list) return;
    ioItem.listType = list->listType;
    ioItem.nextNumber = list->nextNumber;
    SetList(ioItem);
    // The list goes on behind whatever number SetList left in the item: 5 is followed by 6.
    list->nextNumber = ioItem.nextNumber + 1;
    switch (ioItem.listType) {
    case kDiscs: fBullet = 'l'; break;
    case kSquares: fBullet = 'o'; break;
    case kCircles: fBullet = 'm'; break;
    default:
        fNumber = FormatNumber(ioItem.nextNumber, ioItem.listType - kNumbers);
        if (fNumber.empty()) fNumber = platform::ToUTF16(std::to_string(ioItem.nextNumber)); // below 1
        fNumber += u'.';
    }
}

// A cell stands in the line of the one before, unless that has several.
void xVergoHTMLReader::BeginCell() {
    OpenElement* table = FindOpen(kTable);
    if (!table) return;
    // The first cell of a row needs nothing before it. Both the break and the tab must come before
    // fIsCellStart is set: a break would be ignored after it, and the tab would clear it.
    if (std::exchange(table->hasCell, true)) {
        if (fCellHasLines) {
            RequestBreak(Break::kLine);
        } else {
            std::u16string tab;
            AppendTab(tab);
            AppendBlock(tab);
            fMayHaveSpace = false;
        }
    }
    fIsCellStart = true;
    fCellHasLines = false;
}

void xVergoHTMLReader::EndCell() {
    // In an empty cell no break was accepted, so those held are from before it and still due.
    // Behind text they are dropped, and the next cell can go on in the same line.
    if (std::exchange(fIsCellStart, false)) return;
    fLineBreaks = 0;
    fBreak = Break::kNone;
    fHasSpace = false;
}
