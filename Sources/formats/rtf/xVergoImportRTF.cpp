/*
 * Turns RTF bytes into styled texts, page parameters and pictures, as a whole document or in place
 * of the selection. Import checks the data and picks one of these ways, and each builds a reader
 * whose ParseGroup takes tokens from the scanner until the data end. Braces save and restore
 * fState with the formatting, while text and control words work on whatever destination and area
 * fState names. Text waits unconverted in fBytes, so FlushText has to run before anything changes
 * the state that it belongs to. The document gets its page and texts only when parsing is over.
 */
#include "formats/rtf/xVergoImportRTF.h"

#include "document/xVergoEditing.h"
#include "document/xVergoExchange.h"
#include "formats/xVergoForeignPage.h"
#include "formats/xVergoFormatData.h"

#include <algorithm>

using namespace oldpack;
using enum xVergoRTFMeaning;

// PushState refuses the group that would go beyond this, and reading stops there as damaged, with
// the text so far kept.
constexpr size_t kMostGroups = 10000;     // within one another
constexpr size_t kMostAroundLabels = 100; // that look at their text

// ---- Documents ----

int32_t xVergoImportRTF::ReadDocument(xVergoDocument& ioDocument, std::string_view inData,
                                      const VProgressCallBack& inProgress, const Settings& inSettings) {
    xVergoImportRTF reader(inData, ioDocument.GetFonts(), inSettings);
    const bool isWhole = reader.ParseGroup(inProgress);
    // Damaged data that still gave some text go on and end as kRepaired. Here neither the page nor
    // the texts of the document have been set yet.
    if (!isWhole && !reader.HasText()) return kDamaged;

    const auto hasText = [&](xVergoAreaNumber number) { return reader.GetText(number).HasText(); };
    ioDocument.ChangeParams([&](xVergoDocParams& params) {
        params = inSettings.page;
        reader.SetPage(params);
        params.leftRightDifferent = reader.fPage[kDifferentPages].has_value(); // or left pages have those of the others
    });
    ioDocument.GetPrintableRect() = ioDocument.GetParams().paperRect;
    for (const xVergoAreaNumber number : kAreaOrder)
        if (!ioDocument.GetText(number).SetText(reader.GetText(number).Finish(true))) return kNoMemory;
    // An area is hidden when it has text and none of it was shown. An empty one doesn't count.
    std::bitset<kAreaCount> hidden;
    for (const xVergoAreaNumber number : kAreaOrder)
        hidden[size_t(number)] = hasText(number) && !reader.fShowsText[size_t(number)];
    MakeRoomForHeadersAndFooters(ioDocument, hidden);
    // Where the pictures lie is known only after everything is laid out, so the answer may be to
    // read all data once more, with those photos in the text. The second reader starts afresh, and
    // the page is again set from inSettings.page, not from what the first one left.
    if (const auto photosInText = reader.AddPagePictures(ioDocument))
        return ReadDocument(ioDocument, inData, inProgress, {.page = inSettings.page, .photosInText = photosInText});
    LeaveRoomToWrite(ioDocument);
    return isWhole ? kDone : kRepaired;
}

int32_t xVergoImportRTF::Insert(xVergoDocument& ioDocument, std::string_view inData,
                                const VProgressCallBack& inProgress) {
    // Kept outside the lambda, which can hand back only an error, so that damage can still be told
    // after text was inserted.
    bool isWhole = true;
    const int32_t result = InsertBy(ioDocument, [&](xVergoEngine& engine) {
        // The selection goes first, so that the typing properties and tabs taken below are those
        // of the place where the text will stand.
        if (const int32_t error = engine.DeleteSelection()) return error;
        xVergoImportRTF reader(inData, ioDocument.GetFonts(),
                               {.isWholeDocument = false,
                                .takesBreaks = ioDocument.IsBodyCurrent(),
                                .showsReferences = engine.ShowsReferences(),
                                .start = {engine.GetTypingProperties(), engine.GetCurrentTabs()},
                                .page = ioDocument.GetParams()});
        isWhole = reader.ParseGroup(inProgress);
        if (!isWhole && !reader.HasText()) return int32_t(kDamaged);
        return InsertReceived(engine, reader.GetText(kBody).Finish(false));
    });
    // This groups as (result || isWhole) ? result : kRepaired, so an error goes before the news of
    // a repair.
    return result || isWhole ? result : int32_t(kRepaired);
}

// Programs on the web may put a mark or spaces before them.
static std::string_view SkipToRTF(std::string_view inData) {
    constexpr std::string_view before = "\xEF\xBB\xBF \t\r\n";
    // Where there is nothing but these characters, find_first_not_of gives npos, and the minimum
    // makes that the whole length: the view is then empty, and Import answers kWrongKind.
    inData.remove_prefix(std::min(inData.find_first_not_of(before), inData.size()));
    return inData;
}

int32_t xVergoImportRTF::Import(xVergoDocument& ioDocument, VStream& ioStream, bool inInsert) {
    const std::optional<std::string> rest = ReadRest(ioStream);
    if (!rest) return kDamaged;
    // The view points into rest, which must live until reading is done. Inserted data are taken as
    // they are, without a look at how they begin.
    const std::string_view data = inInsert ? std::string_view(*rest) : SkipToRTF(*rest);
    if (!inInsert && !data.starts_with("{\\")) return kWrongKind;
    constexpr size_t shortest = 5000;
    const auto progress =
        data.size() > shortest ? ioDocument.GetWork().NewProgress(kReadingRTFProgress, int32_t(data.size())) : nullptr;
    return inInsert ? Insert(ioDocument, data, progress)
                    : ReadDocument(ioDocument, data, progress, {.page = ioDocument.GetParams()});
}

// ---- The page ----

void xVergoImportRTF::SetPage(xVergoDocParams& ioParams) const {
    // What the data didn't name leaves the field as it was, so the page passed in supplies the
    // rest.
    const auto set = [&](xVergoRTFPageNumber which, auto& outField) {
        if (fPage[which]) outField = std::remove_reference_t<decltype(outField)>(*fPage[which]);
    };
    const auto setLength = [&](xVergoRTFPageNumber which, int32_t& outField) {
        if (fPage[which]) outField = *fPage[which] / kTwips;
    };
    setLength(kPaperWidth, ioParams.paperRect.width);
    setLength(kPaperHeight, ioParams.paperRect.height);
    setLength(kLeftMargin, ioParams.leftMargin);
    setLength(kRightMargin, ioParams.rightMargin);
    setLength(kTopMargin, ioParams.topMargin);
    setLength(kBottomMargin, ioParams.bottomMargin);
    setLength(kGutter, ioParams.binding);
    setLength(kColumnSpacing, ioParams.columnSpacing);
    // Unlike the lengths above, this doesn't keep the old value when the data are silent: RTF's
    // own default of 720 twips, half an inch, holds. Widow control is likewise off unless it was
    // named.
    ioParams.defaultTab = fPage[kDefaultTab].value_or(720) / kTwips;
    set(kFirstPageNumber, ioParams.firstPageNumber);
    set(kLanguage, ioParams.language);
    set(kColumnLine, ioParams.columnSeparator);
    set(kFacingPages, ioParams.facingPages);
    set(kTitlePage, ioParams.firstPageSpecial);
    ioParams.widowControl = fPage[kWidowControl].value_or(0);
    if (fPage[kColumns]) ioParams.columnCount = int16_t(std::min(*fPage[kColumns], xVergoDocParams::kMaxColumns));
    if (fPage[kViewKind] == 4) ioParams.viewMode = xVergoDocParams::kNormalView;
    if (fPage[kViewKind] == 1) ioParams.viewMode = xVergoDocParams::kPageView;
    // This has to come before the headers and footers, which are measured against the margins that
    // it may change.
    FitToPaper(ioParams);

    // Headers and footers fill the margins from their distance on.
    if (fPage[kTopMargin]) ioParams.headerBodyTop = ioParams.topMargin;
    if (fPage[kHeaderDistance] && *fPage[kHeaderDistance] / kTwips < ioParams.topMargin)
        ioParams.headerTopMargin = *fPage[kHeaderDistance] / kTwips;
    ioParams.headerTopMargin = std::min(ioParams.headerTopMargin, ioParams.topMargin);
    if (fPage[kBottomMargin] || fPage[kFooterDistance]) {
        constexpr int32_t usual = 720;
        // The distance can't exceed the margin. With a bottom margin of 500 twips and no distance
        // given, 720 is cut down to the margin.
        ioParams.footerBodyBottom = std::min(fPage[kFooterDistance].value_or(usual) / kTwips, ioParams.bottomMargin);
        ioParams.footerBottomMargin = 0;
    }
}

xVergoDocParams xVergoImportRTF::GetPage() const {
    xVergoDocParams page = fSettings.page;
    SetPage(page);
    return page;
}

// ---- The data ----

xVergoImportRTF::xVergoImportRTF(std::string_view inData, xVergoFontTable& ioFonts, const Settings& inSettings)
    : fScanner(inData), fFonts(ioFonts), fSettings(inSettings), fRows(inData.size()) {
    // Only the body starts with the formatting of the place where it goes. Headers and footers
    // keep that of an empty builder.
    fTexts[kBody] = xVergoTextBuilder(inSettings.start);
    fState.charset = GetCharset(fCodePage);
}

// Data are whole when every group was closed and no byte was bad. A closing brace without a
// partner also ends them, and what stands behind it is not read.
bool xVergoImportRTF::ParseGroup(const VProgressCallBack& inProgress) {
    constexpr size_t step = 1 << 16;
    for (size_t next = step;;) {
        switch (fScanner.Next()) {
        case xVergoRTFScanner::kEnd: End(); return fScanner.GetDepth() == 0 && !fIsDamaged;
        case xVergoRTFScanner::kText: TakeText(fScanner.GetText()); break;
        case xVergoRTFScanner::kWord: HandleControlWord(); break;
        case xVergoRTFScanner::kOpen:
            if (PushState()) break;
            End();
            return false;
        case xVergoRTFScanner::kClose:
            if (fGroups.empty()) { // one too many: the document is complete
                End();
                return !fIsDamaged;
            }
            PopState();
            break;
        }
        // Progress is told at most once for each 65536 bytes, at the first token that ends beyond
        // the next step.
        if (fScanner.GetPosition() < next) continue;
        next = fScanner.GetPosition() + step;
        if (inProgress) inProgress(int32_t(std::min<size_t>(fScanner.GetPosition(), INT32_MAX)));
    }
}

void xVergoImportRTF::End() {
    FlushText();
    EndLink();
}

// ---- Groups ----

bool xVergoImportRTF::PushState() {
    // Text that is waiting belongs to the state around the new group.
    FlushText();
    if (fGroups.size() == kMostGroups) return false;
    fGroups.push_back({fState, Properties()});
    fState.letters = kAllLetters;
    // Characters that stand in for a Unicode one are not dropped across a brace; PopState sees to
    // the same at the other end.
    fToDrop = 0;
    return true;
}

void xVergoImportRTF::PopState() {
    FlushText();
    const Group& group = fGroups.back();
    if (fState.link != group.state.link) EndLink();
    // A destination counts as ended only in the group that chose it. For a group nested within, it
    // is the same inside and outside, so this gives kText and the steps at the end are left out.
    const Destination ended = fState.destination == group.state.destination ? Destination::kText : fState.destination;
    // This runs for each group that closes within the font table, nested ones too, and needs the
    // inner state, so it stands before the old one returns.
    if (fState.destination == Destination::kFontTable) EndFontName();
    // The state comes back before the formatting, because Properties() and Text() follow
    // fState.area, which may have been that of a header.
    fState = group.state;
    if (fGroups.size() > 1) RestoreFormat(group.properties); // the last paragraph may end with the document
    fGroups.pop_back();
    fToDrop = 0;
    fIsOptional = false;
    if (ended == Destination::kFontTable && !fState.hasFormat) ResetCharacters();
    // A last colour without its semicolon is completed as if it had one. This and the field
    // instruction wait until the old state is back, since what they set in fState earlier would be
    // lost.
    if (ended == Destination::kColourTable && fColour) ReadColours(u";");
    if (ended == Destination::kFieldInstruction) ParseFieldInstruction();
}

void xVergoImportRTF::SkipGroup() {
    FlushText();
    fScanner.SkipGroup();
}

void xVergoImportRTF::EnterArea(int16_t inArea) {
    // Other sections may have headers of their own; a document has those of the first.
    if (!fSettings.isWholeDocument || fState.destination != Destination::kText || fTexts[size_t(inArea)].HasText())
        return SkipGroup();
    EndLink();
    // From here Text() is another builder, so the link in the old one had to end first. PopState
    // brings the old area back when the group closes.
    fState.area = inArea;
    fState.link = -1;
    if (fState.hasFormat) ResetCharacters();
}

// ---- Words ----

// Words that stand for a part of the text.
void xVergoImportRTF::HandleSpecial(const xVergoRTFWord& inWord, int32_t inNumber) {
    // These comparisons, and the one with kUnicode in HandleControlWord, rest on the order of the
    // meanings. A new one must be put on the right side of them.
    if (inWord.meaning <= kSectionEnd) fIsParagraphFormatted = false;         // it goes on, or the next one begins
    if (inWord.meaning > kCharacter && inWord.meaning <= kBreak) fToDrop = 0; // these stand for nothing else
    switch (inWord.meaning) {
    case kCharacter:
        if (inWord.code == kRightToLeftMark[0] && !fIsComplex) break; // it might turn the paragraph
        AddCharacter(char16_t(inWord.code));
        break;
    case kTab: InsertTab(); break;
    case kParagraphEnd: EndParagraph(); break;
    case kCellEnd: EndCell(); break;
    case kRowEnd: EndRow(); break;
    case kSectionEnd: // with or without the paragraph's own end
        // A paragraph end directly before the section end has left an empty paragraph, and no
        // second one is made from it.
        if (!Text().IsAtParagraphStart()) EndParagraph();
        fSectionEnded = fState.area == kBody && fState.destination == Destination::kText;
        break;
    case kSection: fSectionBreak = uint16_t(inWord.code); break;
    case kBreak: InsertBreak(uint16_t(inWord.code)); break;
    case kBreakBefore:
        if (inNumber && fState.area == kBody && fSettings.takesBreaks && TakesText() && !IsWithinRow())
            Text().BreakBeforeParagraph(uint16_t(inWord.code));
        break;
    case kNestedRowEnd: // its formatting is in the same group
        fNestedRowEnded = TakesText() && IsInTable();
        SkipGroup();
        break;
    case kLabel:
        // Asked before isLabel is set, so that a label within a label isn't plain.
        fIsLabelPlain = !fState.isLabel && TakesText() && !fGroups.empty() && fGroups.size() < kMostAroundLabels;
        fState.isLabel = true;
        fIsLabelEmpty = true;
        break;
    case kHyphen: HandleDestination({&kSoftHyphen, 1}); break;
    case kPageNumber: InsertPageNumber(); break;
    case kUnicode:
        if (fScanner.HasNumber()) TakeUnicode(inNumber);
        break;
    default: break;
    }
}

void xVergoImportRTF::HandleControlWord() {
    const xVergoRTFWord* word = FindRTFWord(fScanner.GetText());
    // The mark holds for just one word, so it is cleared whether or not that word is known.
    const bool isOptional = std::exchange(fIsOptional, false);
    if (!word) {
        if (isOptional) SkipGroup();
        fState.borderSide = 0; // it may be that of a cell
        return;
    }
    const int32_t number = GetNumber(*word);
    // Handled before FlushText, so that neighbouring bytes stay together for conversion: in
    // Shift-JIS, \'82\'a0 is a single letter. Bytes below a space are added as characters, and a
    // negative answer marks the data as damaged while reading goes on.
    if (word->meaning == kHexadecimal) {
        const auto byte = fScanner.TakeHexByte();
        const char character = char(byte);
        if (byte >= ' ')
            TakeText({&character, 1});
        else if (byte >= 0)
            AddCharacter(char16_t(byte));
        fIsDamaged |= byte < 0;
        return;
    }
    FlushText();
    if (word->meaning <= kUnicode) return HandleSpecial(*word, number);
    switch (word->meaning) {
    case kSectionPage:
        if (fSectionEnded) break; // all pages are as in the first one
        [[fallthrough]];
    case kPage:
        // Negative numbers become 0, and a later word replaces an earlier one. Inserted text
        // leaves the page alone.
        if (fSettings.isWholeDocument) fPage[size_t(word->code)] = std::max(number, 0);
        break;
    case kNumbering: fState.numbering = int8_t(number); break;
    case kHeaderOrFooter: EnterArea(word->code); break;
    case kPicture: InsertPicture(); break;
    case kShape: ReadShape(); break;
    case kShapeResult:
        if (isOptional || fIsShapeShown) SkipGroup();
        break;

    case kFontTable:
    case kUsualFont:
    case kFontCharset:
    case kFontCodePage:
    case kColourTable:
    case kRed:
    case kGreen:
    case kBlue:
    case kMacCharacters:
    case kCodePage: ReadTable(*word, number); break;
    case kFieldLocked: fState.isLocked = true; break;
    case kField:
    case kFieldInstruction:
    case kFieldResult: ReadField(*word); break;
    case kFormField: ReadForm(*word, number); break;

    case kFallbackLength: fState.fallbackLength = std::max(number, 0); break;
    // Raw bytes are taken out here, or braces and backslashes among them would be read as RTF.
    case kBinary: fScanner.TakeBytes(number); break;
    case kOptional: fIsOptional = true; break;
    case kShapeText:
    case kSkipped: SkipGroup(); break;
    // Nothing is done for these, but as they are known, a group that is marked optional and starts
    // with one is still read.
    case kKnown:
    case kHexadecimal:
    case kPictureFormat:
    case kPictureSize:
    case kShapePart: break;
    default: ApplyProperty(*word, number);
    }
}
