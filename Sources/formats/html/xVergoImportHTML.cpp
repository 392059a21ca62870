/*
 * Reads a web page in one pass into styled text: the scanner yields text and tags in turn, and
 * tags open and close entries in fOpen, the stack of open elements. Each entry holds the
 * properties it sets, and fProperties is fBase with those of the stack laid over it, the innermost
 * last. Breaks between blocks are requested when elements begin and end, and written once text
 * follows. Cells take one of two ways: into fTable and fRow where the table holds data, otherwise
 * into the line.
 */
#include "formats/html/xVergoImportHTML.h"

#include "formats/html/xVergoHTMLCharset.h"
#include "formats/xVergoFormatData.h"
#include "formats/xVergoReadableColour.h"
#include "system/VFile.h"
#include "system/VIntlMgr.h"

#include <algorithm>

using namespace oldpack;
using enum xVergoHTMLMeaning;

xVergoImportHTML::Settings xVergoImportHTML::GetSettings(xVergoDocument& ioDocument, const VFile* inFile) {
    const xVergoDocParams& params = ioDocument.GetParams();
    Settings settings;
    settings.textWidth = params.GetTextWidth(false);
    if (inFile) settings.folder = inFile->GetRef().Parent();
    // One unit, unless that is a point.
    if (params.unit != xVergoDocParams::kPoints) settings.indent = params.ConvertToPoints(1);

    constexpr int32_t japanese = 0x0411, korean = 0x0412, johab = 0x0812; // whose fonts have the characters
    const int32_t language = gIntl->GetLanguage();
    // With these languages both fonts keep number 1, the default in Settings.
    if (language != japanese && language != korean && language != johab) {
        settings.font = ioDocument.GetFonts().GetFontNumber(VText(u"Times"));
        settings.fixedFont = ioDocument.GetFonts().GetFontNumber(VText(u"Monaco"));
    }
    return settings;
}

int32_t xVergoImportHTML::Import(xVergoDocument& ioDocument, VStream& ioStream, const VFile* inFile) {
    const std::optional<std::string> data = ReadRest(ioStream);
    if (!data) return kDamaged;
    const std::u16string page = DecodeHTMLPage(*data);
    constexpr size_t shortest = 5000;
    const auto progress =
        page.size() > shortest ? ioDocument.GetWork().NewProgress(kReadingPageProgress, int32_t(page.size())) : nullptr;

    xVergoImportHTML reader(page, ioDocument.GetFonts(), GetSettings(ioDocument, inFile));
    if (!ioDocument.GetEngine().SetText(reader.Read(progress))) return kNoMemory;
    return kDone;
}

constexpr size_t kMostOpenElements = 500; // those within more are read without formatting

xVergoImportHTML::xVergoImportHTML(std::u16string_view inPage, xVergoFontTable& ioFonts, const Settings& inSettings)
    : fScanner(inPage), fFonts(ioFonts), fSettings(inSettings), fLinkedPictures(inSettings.folder) {
    constexpr int32_t size = 12;
    fBase.SetProperty(PROP_FONT, inSettings.font);
    fBase.SetProperty(PROP_SIZE, size);
    fProperties = fBase;
}

std::u16string xVergoImportHTML::Read(const VProgressCallBack& inProgress) {
    constexpr size_t step = 1 << 16;
    // Progress is told about once in 65536 characters. The next mark counts from where the scanner
    // has got to, so a call at 70000 is followed by one at 135536 or later.
    for (size_t next = step; fScanner.Next();) {
        if (fScanner.IsText())
            TakeText(fScanner.GetText());
        else
            ParseTag();
        if (fScanner.GetPosition() < next) continue;
        next = fScanner.GetPosition() + step;
        if (inProgress) inProgress(int32_t(fScanner.GetPosition()));
    }
    // Elements may still be open at the end of the page, so what is left of a link is written here
    // as well.
    WriteLink();
    if (fIsBlankLine) BeginText();
    // When the last line still has the tabs of a cell, it is ended and a plain one follows, so
    // that the text doesn't finish inside a table.
    if (fText.format.tabs.GetTabsOfCell()) {
        EndLine();
        fText.format = {fBase, {}};
    }
    return fText.Finish(true);
}

// ---- Elements ----

void xVergoImportHTML::ParseTag() {
    // An unknown tag is passed over, but the text within it is still read.
    if (const xVergoHTMLElement* element = FindHTMLElement(fScanner.GetName()))
        fScanner.IsOpeningTag() ? BeginElement(*element) : EndElement(*element);
}

void xVergoImportHTML::BeginElement(const xVergoHTMLElement& inElement) {
    switch (inElement.meaning) {
    case kLineBreak: return RequestLineBreak();
    case kRule: return ParseRule();
    case kImage: return ParseImage();
    case kSpan:
        if (TakeTab()) return;
        break;
    case kSkipped:
        // When SkipElement succeeds, the content of the element is the scanner's text. That is how
        // the rules of a style sheet get to fMargins, where they count for the elements behind
        // them.
        if (fScanner.SkipElement()) {
            if (inElement.name == "style") fMargins.Read(fScanner.GetText());
        } else if (inElement.value) {
            fScanner.SkipRest(); // code is no text in any case
        }
        return;
    default: break;
    }
    // What the new tag ends must be gone before its own properties are worked out, so that fOpen
    // then holds just the elements around it.
    EndImplied(inElement);
    // Attributes can be read only at the opening tag, so the break behind the element is worked
    // out now and kept in its entry.
    const auto [before, behind] = GetBreaks(inElement);
    RequestParagraphBreak(before);
    // A cell that lays out the page begins before its properties are set, a cell of data at the
    // end of this method, when they are in fProperties.
    if (inElement.meaning == kCell && !fTable) BeginCell();
    if (inElement.meaning == kRow)
        if (OpenElement* table = FindOpen(kTable)) table->hasCell = false;
    // The breaks have been requested by now, but from here on the element leaves no trace. This
    // bounds the stack for pages that don't close their tags.
    if (fOpen.size() == kMostOpenElements) return;
    OpenElement open{&inElement, behind};
    SetProperties(open);
    fOpen.push_back(std::move(open));
    // No rebuild is needed, since the new entry is the innermost and its values go over all
    // others.
    for (const auto& [id, value] : fOpen.back().properties) fProperties.SetProperty(id, value);
    if (inElement.meaning == kCell && fTable) BeginDataCell();
}

void xVergoImportHTML::EndElement(const xVergoHTMLElement& inElement) {
    if (inElement.meaning == kLineBreak) return RequestLineBreak(); // as browsers take it
    // The end of the whole page is passed over, so text behind it keeps the look of the page.
    if (!inElement.HasContent() || inElement.meaning == kWholePage) return;
    Break behind = inElement.GetBreak();
    if (const int32_t index = FindOpenElement(inElement); index >= 0) {
        // Read before RemoveElement takes the entry away. A closing tag without an open element
        // still requests the usual break.
        behind = fOpen[size_t(index)].breakBehind;
        RemoveElement(size_t(index));
    }
    RequestParagraphBreak(behind);
}

// There is no space between paragraphs whose page says so.
std::pair<xVergoHTMLBreak, xVergoHTMLBreak> xVergoImportHTML::GetBreaks(const xVergoHTMLElement& inElement) const {
    const Break usual = inElement.GetBreak();
    if (usual != Break::kParagraph) return {usual, usual};
    xVergoHTMLMargins margins = fMargins.Find(inElement.name, fScanner.GetAttributeValue("class").value_or(u""));
    margins.Apply(fScanner.GetAttributeValue("style").value_or(u""));
    // A margin that no rule mentions counts as there. With above false and below unset, the result
    // is a line break before and a paragraph break behind.
    const auto getBreak = [=](std::optional<bool> margin) { return margin.value_or(true) ? usual : Break::kLine; };
    return {getBreak(margins.above), getBreak(margins.below)};
}

// An element that ends when another of its kind begins, and the one that has all of them.
static xVergoHTMLMeaning GetOwner(xVergoHTMLMeaning inMeaning) {
    // Other kinds come back unchanged, so a result unlike inMeaning tells that there is an owner.
    // A table gives kTable just as its rows and cells do, which RemoveElement and IsCellShaded
    // use.
    switch (inMeaning) {
    case kItem: return kList;
    case kTerm: return kTerms;
    case kRow:
    case kCell: return kTable;
    default: return inMeaning;
    }
}

// Goes from the innermost element outwards. With a list, an item and a paragraph open, a new item
// removes the paragraph, then the old item, and stops at the list.
void xVergoImportHTML::EndImplied(const xVergoHTMLElement& inNext) {
    const xVergoHTMLMeaning next = inNext.meaning, owner = GetOwner(next);
    if (inNext.IsInline() && next != kLink) return;
    for (size_t i = fOpen.size(); i-- > 0;) {
        const xVergoHTMLMeaning meaning = fOpen[i].element->meaning;
        const bool isSibling = owner != next && (meaning == next || (next == kRow && meaning == kCell));
        if (isSibling || (next == kLink ? meaning == kLink : meaning == kParagraph)) {
            RemoveElement(i);
            // What RemoveElement keeps of the inner entries now stands at i and above. Those have
            // been looked at, so the walk goes on outwards.
            i = std::min(i, fOpen.size());
        } else if (meaning == owner || meaning == kTable || (meaning == kCell && owner != kTable)) {
            // Nothing beyond this one may be ended: an item within a cell leaves the item around
            // its table open.
            return;
        }
    }
}

// Keeps to the same borders as EndImplied, so a closing tag within a cell or an inner list can't
// end something around it.
int32_t xVergoImportHTML::FindOpenElement(const xVergoHTMLElement& inClosing) const {
    const xVergoHTMLMeaning wanted = inClosing.meaning, owner = GetOwner(wanted);
    const bool takesAnyName = wanted == kHeading || wanted == kCell || wanted == kTerm;
    for (size_t i = fOpen.size(); i-- > 0;) {
        const xVergoHTMLElement& open = *fOpen[i].element;
        if (&open == &inClosing || (takesAnyName && open.meaning == wanted)) return int32_t(i);
        if (open.meaning == kTable || (open.meaning == kCell && owner != kTable)) return -1;
        if (owner != wanted && open.meaning == owner) return -1;
    }
    return -1;
}

// With a block end those in it and spans, while other formatting goes on behind it. Nothing goes on behind a cell.
void xVergoImportHTML::RemoveElement(size_t inIndex) {
    // The test for blocks rests on the order of xVergoHTMLMeaning: a kind moved across kLink there
    // ends other things here. With bold and italic open, removing the bold leaves the italic.
    const xVergoHTMLMeaning meaning = fOpen[inIndex].element->meaning;
    const bool endsAll = GetOwner(meaning) == kTable;
    const auto ends = [&](const OpenElement& open) {
        return &open == &fOpen[inIndex] || endsAll ||
               (meaning > kLink && (!open.element->IsInline() || open.element->meaning == kSpan));
    };
    // Runs while all entries are still in place. A cell has to end before its row, and the row
    // before the table resets fTable.
    for (size_t i = fOpen.size(); i-- > inIndex;) // from the innermost
        if (ends(fOpen[i])) CloseElement(fOpen[i].element->meaning);
    // The test compares addresses within fOpen, so the stack is cut only after each entry has been
    // asked.
    std::vector<OpenElement> left;
    for (size_t i = inIndex; i < fOpen.size(); i++)
        if (!ends(fOpen[i])) left.push_back(std::move(fOpen[i]));
    fOpen.resize(inIndex);
    std::ranges::move(left, std::back_inserter(fOpen));
    // A value that an inner element had covered can't be restored singly, so the properties are
    // built anew from the base.
    fProperties = fBase;
    for (const OpenElement& open : fOpen)
        for (const auto& [id, value] : open.properties) fProperties.SetProperty(id, value);
}

void xVergoImportHTML::CloseElement(xVergoHTMLMeaning inMeaning) {
    switch (inMeaning) {
    case kLink:
        // The link's text is written while its target is still known.
        WriteLink();
        fTarget.clear();
        break;
    case kItem:
        fBullet = 0;
        fNumber.clear();
        break;
    case kCell: EndCell(); break;
    case kRow: EndDataRow(); break;
    case kTable:
        fTable.reset();
        fRow.clear();
        fCellHasTable = true; // that around it
        break;
    default: break;
    }
}

// The result points into fOpen and holds until the stack changes.
const xVergoImportHTML::OpenElement* xVergoImportHTML::FindSetting(int32_t inID) const {
    for (size_t i = fOpen.size(); i-- > 0;)
        for (const auto& [id, value] : fOpen[i].properties)
            if (id == inID) return &fOpen[i];
    return nullptr;
}

// Where the page has another shade between them, which isn't read, a colour was chosen for that one.
bool xVergoImportHTML::IsForShade(int32_t inColour) const {
    constexpr double seen = 1.3; // however faintly
    const OpenElement *const shaded = FindSetting(PROP_BACK_COLOR), *const coloured = FindSetting(PROP_TEXT_COLOR);
    // Both point into fOpen, where a lower address is further out: a colour set outside the shaded
    // element wasn't chosen for its shade.
    if (!shaded || !coloured || coloured < shaded) return false;
    // The innermost unread shade decides. White text on an unread dark one gives false, on an
    // unread pale one true.
    for (const OpenElement* each = &fOpen.back(); each != shaded; each--)
        if (each->shade) return IsNearlyWhite(*each->shade) || !CanBeRead(inColour, *each->shade, seen);
    return true;
}

// Such a shade doesn't reach the bullets of its text, which stand on paper.
bool xVergoImportHTML::IsCellShaded() const {
    const OpenElement* const shaded = FindSetting(PROP_BACK_COLOR);
    return shaded && (GetOwner(shaded->element->meaning) == kTable || shaded->element->meaning == kWholePage);
}

bool xVergoImportHTML::HasColour() const {
    const OpenElement* const coloured = FindSetting(PROP_TEXT_COLOR);
    return coloured && coloured->element->meaning != kWholePage;
}

xVergoImportHTML::OpenElement* xVergoImportHTML::FindOpen(xVergoHTMLMeaning inMeaning) {
    for (size_t i = fOpen.size(); i-- > 0;)
        if (fOpen[i].element->meaning == inMeaning) return &fOpen[i];
    return nullptr;
}
