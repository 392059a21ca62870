// How the reader of pages writes text, with the lines and spaces that pages only imply.
#include "Platform/text/Unicode.h"
#include "formats/html/xVergoHTMLReferences.h"
#include "formats/html/xVergoImportHTML.h"
#include "formats/xVergoReadableColour.h"
#include "text/xVergoObjects.h"

#include <algorithm>

using enum xVergoHTMLMeaning;

// ---- Lines ----

constexpr int32_t kNone = -1, kBlack = 0, kBlue = 0xFF0000, kWhite = 0xFFFFFF;

// Where the light colour of text stands in a style, a dark shade would hide it. Links are blue whatever the page says.
static void DropDarkShade(xVergoProperties& ioText, bool inIsLink) {
    const int32_t shade = ioText.GetProperty(PROP_BACK_COLOR), colour = ioText.GetProperty(PROP_TEXT_COLOR);
    if (shade == kNone || CanBeRead(inIsLink ? kBlue : colour, shade)) return;
    if (!inIsLink && !CanBeRead(kWhite, shade)) return;
    ioText.SetProperty(PROP_BACK_COLOR, kNone);
    if (!CanBeRead(colour, kWhite)) ioText.SetProperty(PROP_TEXT_COLOR, kBlack);
}

int32_t xVergoImportHTML::GetShade(const xVergoProperties& inText) {
    const int32_t own = inText.GetProperty(PROP_BACK_COLOR);
    return own == kNone ? inText.GetProperty(PROP_PARA_BACK_COLOR) : own;
}

// Text without a colour of its own is white on a dark paragraph, and where it is marked. A colour that was chosen for
// what is around a shade hides nothing there; nor does white on paper, where the page has a shade that isn't read.
void xVergoImportHTML::KeepReadable(xVergoProperties& ioText, bool inIsLink) const {
    if (IsCellShaded()) DropDarkShade(ioText, inIsLink);
    const bool isOfCell = IsCellShaded() && ioText.GetProperty(PROP_BACK_COLOR) != kNone;
    const int32_t shade = GetShade(ioText), colour = ioText.GetProperty(PROP_TEXT_COLOR);
    const bool isHidden = IsNearlyWhite(shade) ? IsNearlyWhite(colour) : IsHidden(colour, shade); // so is paper
    if (shade == kNone && isHidden) ioText.SetProperty(PROP_TEXT_COLOR, kBlack);
    if (shade == kNone) return;
    const bool isForShade = IsForShade(colour), isDark = IsForWhiteText(shade);
    if ((isHidden || (isDark && !HasColour())) && !isForShade && !(isDark && isOfCell))
        ioText.SetProperty(PROP_TEXT_COLOR, isDark ? kWhite : kBlack);
    if (inIsLink || isHidden) DropDarkShade(ioText, inIsLink);
    if (!inIsLink || CanBeRead(kBlue, GetShade(ioText))) return;
    ioText.SetProperty(PROP_BACK_COLOR, kWhite);
    ioText.SetProperty(PROP_TEXT_COLOR, kBlack); // for those who make text of it
}

// In the line of another paragraph, as in a row, text brings its own one's shade; or white, where that line hides it.
void xVergoImportHTML::CopyLook(const xVergoProperties& inFrom) {
    xVergoProperties& look = fText.format.properties;
    look.CopyCharacter(inFrom);
    const int32_t line = look.GetProperty(PROP_PARA_BACK_COLOR), paragraph = inFrom.GetProperty(PROP_PARA_BACK_COLOR);
    if (look.GetProperty(PROP_BACK_COLOR) != kNone || line == paragraph) return;
    const bool isHidden = paragraph == kNone && HasColour() && !CanBeRead(look.GetProperty(PROP_TEXT_COLOR), line);
    look.SetProperty(PROP_BACK_COLOR, isHidden ? kWhite : paragraph);
}

void xVergoImportHTML::RequestParagraphBreak(Break inBreak) {
    if (inBreak == Break::kNone || fIsCellStart) return;
    fBreak = std::max(fBreak, inBreak);
    fHasSpace = fMayHaveSpace = false;
}

void xVergoImportHTML::RequestLineBreak() {
    if (fIsCellStart) return;
    if (fBreak != Break::kNone) WriteBreaks();
    fLineBreaks++;
    fHasSpace = fMayHaveSpace = false;
}

void xVergoImportHTML::WriteBreaks() {
    if (fLineBreaks == 0 && fBreak == Break::kNone) return;
    WriteLink();
    const int32_t count = fLineHasText ? std::max(fLineBreaks, 1) : fLineBreaks; // none shows at the end of a block
    for (int32_t i = 0; i < count; i++) EndLine();
    if (fBreak == Break::kParagraph && fHasLines) {
        constexpr int32_t spacerSize = 10;
        fText.format = {fBase, {}};
        fText.format.properties.SetProperty(PROP_SIZE, spacerSize);
        fText.EndParagraph();
    }
    fLineBreaks = 0;
    fBreak = Break::kNone;
}

void xVergoImportHTML::EndLine() {
    if (!fLineHasText) fText.format = {fProperties, {}};
    fText.EndParagraph();
    fHasLines = true;
    fLineHasText = fIsBlankLine = false;
}

void xVergoImportHTML::BeginLine() {
    fText.format = {fProperties, {}};
    xVergoProperties& properties = fText.format.properties;
    if (fBullet) properties.SetProperty(PROP_BULLET, std::exchange(fBullet, u'\0'));
    if (fNumber.empty()) return;
    KeepReadable(properties);
    // It ends half an indent before the text.
    const int32_t left = properties.GetProperty(PROP_LEFT_INDENT);
    properties.SetProperty(PROP_FIRST_INDENT, -std::min(fSettings.indent * 3 / 2, left));
    fText.format.tabs.AddTab({int16_t(std::max(left - fSettings.indent / 2, 1)), 0, xVergoTab::kRight});
    std::u16string tab;
    AppendTab(tab);
    fText.AppendObject(tab);
    fText.Append(std::exchange(fNumber, {}));
    fText.AppendObject(tab);
}

// ---- Text ----

// In the line of the cell before, where no paragraph begins that could have a bullet.
void xVergoImportHTML::WriteMark() {
    constexpr char16_t disc = u'\u2022', square = u'\u25AA', circle = u'\u25E6';
    if (const char16_t bullet = std::exchange(fBullet, u'\0'))
        fNumber = bullet == 'l' ? disc : bullet == 'o' ? square : circle;
    if (fNumber.empty()) return;
    KeepReadable(fText.format.properties);
    fText.Append(std::exchange(fNumber, {}) + u' ');
}

void xVergoImportHTML::BeginText() {
    WriteBreaks();
    if (fLineHasText)
        WriteMark();
    else
        BeginLine();
    if (std::exchange(fIsBlankLine, false)) fText.Append({&kNoBreakSpace, 1});
    if (std::exchange(fHasSpace, false)) {
        if (fLinkText.empty())
            fText.Append(u" ");
        else
            fLinkText += u' ';
    }
    fLineHasText = true;
    fIsCellStart = false;
}

// Spaces and tabs have a dark shade where what stands before them has one.
void xVergoImportHTML::TakeLook(bool inIsBlank) {
    xVergoProperties& look = fText.format.properties;
    const bool hadShade = look.GetProperty(PROP_BACK_COLOR) != kNone;
    CopyLook(fProperties);
    if (!inIsBlank || !hadShade) KeepReadable(look);
}

// It looks like what stands before it.
void xVergoImportHTML::NoteSpace() {
    if (!fMayHaveSpace) return;
    fHasSpace = true;
    fMayHaveSpace = false;
    TakeLook(true);
}

void xVergoImportHTML::Append(std::u16string_view inText) {
    if (!fRow.empty()) {
        const int32_t alignment = fProperties.GetProperty(PROP_ALIGNMENT);
        fRow.back().alignment = alignment == 1   ? xVergoTab::kCentred
                                : alignment == 2 ? xVergoTab::kRight
                                                 : xVergoTab::kLeft;
    }
    WriteBreaks();
    const bool isBlank = !fLineHasText && fTarget.empty() && inText == std::u16string_view(&kNoBreakSpace, 1);
    BeginText();
    TakeLook(inText.find_first_not_of(u" \u00A0") == inText.npos);
    fMayHaveSpace = true;
    if (isBlank) return void(fIsBlankLine = true);
    if (fTarget.empty()) return fText.Append(inText);
    if (fLinkText.empty()) fLinkProperties = fProperties;
    fLinkText += inText;
}

void xVergoImportHTML::AppendBlock(std::u16string_view inBlock, bool inIsBlank) {
    WriteLink();
    BeginText();
    inIsBlank ? TakeLook(true) : fText.format.properties.CopyCharacter(fProperties);
    fMayHaveSpace = true;
    fText.AppendObject(inBlock);
}

void xVergoImportHTML::InsertTab() {
    std::u16string tab;
    AppendTab(tab);
    AppendBlock(tab, !fTable); // whose cells they fill
}

// As our own pages have tabs: as wide as they were, and filled with spaces or leaders.
bool xVergoImportHTML::TakeTab() {
    const bool isTab = fScanner.GetAttributeValue("class") == u"tab" &&
                       fScanner.GetAttributeValue("style").value_or(u"").starts_with(u"width: ");
    if (!isTab || !fScanner.SkipElement()) return false;
    InsertTab();
    return true;
}

// Squeezes white space, in place.
static void Squeeze(std::u16string& ioText) {
    size_t end = 0;
    bool isSpace = false;
    for (const char16_t c : ioText) {
        const bool wasSpace = std::exchange(isSpace, IsHTMLSpace(c));
        if (isSpace ? !wasSpace : c >= ' ') ioText[end++] = isSpace ? u' ' : c;
    }
    ioText.resize(end);
}

void xVergoImportHTML::TakeText(std::u16string_view inText) {
    fCharacters.clear();
    AppendHTMLText(inText, false, fCharacters);
    if (FindOpen(kPreformatted)) return TakePreformatted(fCharacters);
    Squeeze(fCharacters);
    std::u16string_view text = fCharacters;
    if (text.starts_with(u' ')) {
        NoteSpace();
        text.remove_prefix(1);
    }
    const bool hasSpaceBehind = text.ends_with(u' ');
    text.remove_suffix(hasSpaceBehind);
    if (!text.empty()) Append(text);
    if (hasSpaceBehind) NoteSpace();
}

void xVergoImportHTML::TakePreformatted(std::u16string_view inText) {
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
        flush();
        if (c == '\t') {
            InsertTab();
        } else if (c == '\n' || (c == '\r' && !inText.substr(i + 1).starts_with(u'\n'))) {
            RequestLineBreak();
        }
    }
    flush();
}

// ---- Links ----

void xVergoImportHTML::WriteLink() {
    if (fLinkText.empty()) return;
    xVergoHyperlink link;
    link.SetKind(xVergoHyperlink::kURL);
    link.SetTarget(oldpack::VText(std::u16string_view(fTarget)));
    link.SetLabel(oldpack::VText(std::u16string_view(fLinkText)));
    std::u16string block;
    MakeHyperlink(link).AppendTo(block);
    CopyLook(fLinkProperties);
    KeepReadable(fText.format.properties, true);
    fText.AppendObject(block);
    fLinkText.clear();
}

// ---- Lists and tables ----

void xVergoImportHTML::ParseListItem(OpenElement& ioItem) {
    OpenElement* list = FindOpen(kList);
    if (!list) return;
    ioItem.listType = list->listType;
    ioItem.nextNumber = list->nextNumber;
    ParseListAttributes(ioItem);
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

// A cell goes on in the line of the one before, which then is that of a row and not of a paragraph. Behind a table in
// a cell it begins anew.
void xVergoImportHTML::BeginCell() {
    OpenElement* table = FindOpen(kTable);
    if (!table) return;
    if (std::exchange(table->hasCell, true)) {
        if (fCellHasTable) {
            RequestParagraphBreak(Break::kLine);
        } else {
            WriteBreaks();
            fMayHaveSpace = fLineHasText;
            NoteSpace(); // or they run together where the next tab stop is very near
            InsertTab();
            fText.format.properties.SetProperty(PROP_ALIGNMENT, 0);
            fMayHaveSpace = false;
        }
    }
    fIsCellStart = true;
    fCellHasTable = false;
}

void xVergoImportHTML::EndCell() {
    if (!std::exchange(fIsCellStart, false)) {
        fLineBreaks = 0;
        fBreak = Break::kNone;
        fHasSpace = false;
    }
    if (fTable && fTable->endsCells) AddCellTab();
}

// ---- Tables of data ----

// It has the shade of its cell, and no lines.
void xVergoImportHTML::AddCellTab() {
    const xVergoProperties text = fProperties;
    for (const int32_t id : {PROP_UNDERLINE, PROP_STRIKE}) fProperties.SetProperty(id, 0);
    InsertTab();
    fProperties = text;
    fMayHaveSpace = false;
}

void xVergoImportHTML::BeginDataCell() {
    const auto& columns = fTable->columns;
    const int32_t left = fRow.empty() ? columns[0].left : fRow.back().right;
    const auto next = size_t(std::ranges::lower_bound(columns, left, {}, &xVergoColumn::left) - columns.begin());
    if (next == columns.size()) return;
    const auto span = size_t(std::max(GetNumber("colspan").value_or(1), 1));
    fRow.push_back(columns[next]);
    fRow.back().right = columns[std::min(next + span, columns.size()) - 1].right;
    AddCellTab();
    fIsCellStart = true;
}

void xVergoImportHTML::EndDataRow() {
    if (!fTable || fRow.empty()) return;
    const int32_t end = fTable->columns.back().right;
    if (fRow.back().right < end) { // the page leaves out cells
        fRow.push_back({fRow.back().right, end});
        for (int32_t i = 0; i < 1 + fTable->endsCells; i++) AddCellTab();
    }
    xVergoProperties& properties = fText.format.properties;
    properties.SetProperty(PROP_ALIGNMENT, 0);
    properties.SetProperty(PROP_BORDER_SPACING, 0);
    properties.SetProperty(PROP_RIGHT_INDENT, std::max(fSettings.textWidth - end, 0));
    if (fTable->hasBorder)
        for (const int32_t id : {PROP_BORDER_LEFT, PROP_BORDER_RIGHT, PROP_BORDER_TOP, PROP_BORDER_BOTTOM})
            properties.SetProperty(id, id != PROP_BORDER_TOP || fTable->isFirstRow);
    fTable->isFirstRow = false;
    fText.format.tabs = xVergoRow::MakeStops(fRow, xVergoRow::GetPadding(properties), fTable->endsCells);
    fRow.clear();
}
