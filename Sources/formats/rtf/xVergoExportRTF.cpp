/*
 * Writes a document, or only its selection, as RTF. The text goes into fOutput first, and the font
 * and colour tables are put before it when the result is stored. WriteItems walks through the data
 * of a text: properties only change fFormat and set flags, and the next character or object has
 * BeginItem write what changed. Some words can't be known until more text has passed, so positions
 * in the output are remembered, fFormatEnd for inserting words and fParagraphFrom to fParagraphTo
 * for repeating a paragraph's format. An insertion moves the code behind it, so these positions
 * have to be kept in step.
 */
#include "formats/rtf/xVergoExportRTF.h"

#include "core/VStream.h"
#include "document/xVergoExchange.h"
#include "document/xVergoPrintSettings.h"
#include "formats/rtf/xVergoRTFWords.h"
#include "formats/xVergoCharset.h"
#include "formats/xVergoHeaders.h"
#include "layout/xVergoFont.h"
#include "system/VPrinting.h"

#include <algorithm>

using namespace oldpack;
using enum xVergoRTFMeaning;

static void WriteFontTable(xVergoRTFOutput& ioOutput, const xVergoFontTable& inFonts) {
    ioOutput.OpenGroup("fonttbl");
    for (int32_t i = 0; i < inFonts.CountFonts(); i++) {
        VStr<255> name;
        // The font table counts from 1 and the RTF from 0, so font 1 is f0, which deff names as
        // the default.
        inFonts.GetFontName(i + 1, name);
        ioOutput.OpenGroup();
        ioOutput.WriteControlWordNumber("f", i);
        ioOutput.WriteControlWord("fnil");
        ioOutput.WriteString(name.CreateCFString() + u';');
        ioOutput.CloseGroup();
    }
    ioOutput.CloseGroup();
}

int32_t xVergoExportRTF::Export(xVergoDocument& inDocument, VStream& ioStream, bool inSelectionOnly) {
    xVergoExportRTF writer(inDocument);
    const xVergoEngine& text = inSelectionOnly ? inDocument.GetEngine() : inDocument.GetText(kBody);
    // Measured in data rather than characters, like the positions from which WriteItems reports
    // progress.
    const int32_t size =
        inSelectionOnly ? text.GetSelectionDataEnd() - text.GetSelectionDataStart() : text.GetDataSize();
    constexpr int32_t shortest = 3000;
    if (size > shortest) writer.fProgress = inDocument.GetWork().NewProgress(kWritingRTFProgress, size);

    writer.WriteStyleSheets();
    writer.WriteInfo();
    writer.WriteDocumentFormat();
    // Tells readers that one plain character follows each Unicode character, for those that can't
    // show it.
    writer.fOutput.WriteControlWordNumber("uc", 1);
    if (inSelectionOnly) {
        writer.WriteSelection();
    } else {
        for (const xVergoAreaNumber area : kAreaOrder)
            if (area != kBody) writer.WriteHeaderFooter(area);
        writer.WriteBody();
    }
    writer.fOutput.CloseGroup();

    // The tables are complete only now.
    xVergoRTFOutput start;
    start.OpenGroup();
    start.WriteControlWordNumber("rtf", 1);
    start.WriteControlWord("ansi");
    start.WriteControlWordNumber("deff", 0);
    WriteFontTable(start, inDocument.GetFonts());
    start.WriteCode(writer.fColours.GetTable());
    start.CloseGroup();
    for (const std::string* part : {&start.GetCode(), &writer.fOutput.GetCode()}) {
        // PutData takes a count of 32 bits, and a larger part would be cut off by the cast.
        if (part->size() > UINT32_MAX) return kNotWritten;
        ioStream.PutData(part->data(), uint32_t(part->size()));
    }
    return ioStream.GetLastError() ? kNotWritten : kDone;
}

// ---- About the document ----

void xVergoExportRTF::WriteInfo() {
    const xVergoDocInfos& infos = fDocument.GetInfos();
    // The star before company lets readers that don't know this group skip it instead of showing
    // its text.
    const struct {
        std::string_view word;
        const VString& text;
    } texts[] = {{"title", infos.title},
                 {"subject", infos.subject},
                 {"author", infos.author},
                 {"*\\company", infos.company},
                 {"doccomm", infos.notes}};
    fOutput.OpenGroup("info");
    for (const auto& [word, text] : texts) {
        fOutput.OpenGroup(word);
        for (const char16_t c : text.CreateCFString()) { // words of RTF bring others to show the text
            // These three have a meaning in RTF and go out as bytes. Control characters and
            // no-break spaces become plain spaces.
            if (c == '{' || c == '}' || c == '\\')
                fOutput.WriteByte(uint8_t(c));
            else
                fOutput.WriteString(std::u16string(1, c < ' ' || c == kNoBreakSpace ? u' ' : c));
        }
        fOutput.CloseGroup();
    }
    fOutput.CloseGroup();
}

void xVergoExportRTF::WritePaperSize() {
    const VPageSize paper = GetPaperInTwips(fDocument);
    fOutput.WriteControlWordNumber("paperw", paper.width);
    fOutput.WriteControlWordNumber("paperh", paper.height);
}

void xVergoExportRTF::WriteDocumentFormat() {
    const xVergoDocParams& params = fDocument.GetParams();
    const struct {
        std::string_view word;
        int32_t points;
    } lengths[] = {{"margl", params.leftMargin},
                   {"margr", params.rightMargin},
                   {"margt", params.topMargin},
                   {"margb", params.bottomMargin},
                   {"gutter", params.binding},
                   {"headery", params.headerTopMargin},
                   {"footery", GetFooterDistance(fDocument)},
                   {"deftab", params.defaultTab}};
    WritePaperSize();
    for (const auto& [word, points] : lengths) fOutput.WriteLength(word, points);
    fOutput.WriteControlWordNumber("deflang", params.language);
    fOutput.WriteControlWordNumber("pgnstart", params.firstPageNumber);
    // In RTF 1 is the page layout and 4 the normal view.
    fOutput.WriteControlWordNumber("viewkind", params.viewMode == xVergoDocParams::kPageView ? 1 : 4);
    if (params.facingPages) fOutput.WriteControlWord("margmirror");
    if (params.leftRightDifferent) fOutput.WriteControlWord("facingp");
    if (params.widowControl) fOutput.WriteControlWord("widowctrl");
    fOutput.WriteControlWord("nocolbal");

    // Of the one section.
    fOutput.WriteControlWord(params.firstPageNumber == 1 ? "pgncont" : "pgnrestart");
    // The document's words above have pgnstart, while this one is for the section and takes effect
    // with pgnrestart.
    fOutput.WriteControlWordNumber("pgnstarts", params.firstPageNumber);
    if (params.firstPageSpecial) fOutput.WriteControlWord("titlepg");
    if (fDocument.GetPrintSession().IsLandscape()) fOutput.WriteControlWord("lndscpsxn");
    fOutput.WriteControlWordNumber("cols", params.columnCount);
    fOutput.WriteLength("colsx", params.columnSpacing);
    if (params.columnSeparator) fOutput.WriteControlWord("linebetcol");
}

// ---- The texts of a document ----

void xVergoExportRTF::BeginText(xVergoTextArea& inArea, const xVergoFormat& inFormat) {
    // The writer goes through several texts in turn, so what it knows of the last one is reset.
    // With fParagraphChanged set, the first paragraph writes its own format instead of repeating
    // one from another text, and the empty fLastParagraph keeps it from being compared with that
    // text's last paragraph.
    fArea = &inArea;
    fMayTurn = xVergoTextOrder::MayTurn(inArea.engine.GetData());
    fFormat = inFormat;
    fIsParagraphStart = fParagraphChanged = true;
    fLastParagraph = {};
    WriteCharacterProperties(true);
}

void xVergoExportRTF::WriteSelection() {
    const xVergoEngine& text = fDocument.GetEngine();
    BeginText(fDocument.GetCurrentArea(), GetFirstFormat(text, text.GetSelectedRange()));
    const int32_t from = text.GetSelectionDataStart();
    const std::u16string data(text.GetData(from, text.GetSelectionDataEnd())); // page numbers may move the text
    // The copy starts at 0, but the cursor counts from the selection's start, so that positions
    // remain those of the document.
    WriteItems(xVergoTextCursor(data, xVergoTextCursor::kWholeObjects, from));
}

void xVergoExportRTF::WriteWholeText(xVergoAreaNumber inNumber, int32_t inFirstPage) {
    xVergoTextArea& area = fDocument.GetArea(inNumber);
    BeginText(area, {});
    fNextPage = inFirstPage;
    fNextPageStart = 0;
    WriteItems(area.engine.Walk(0, area.engine.GetDataSize()));
    WritePageShapes(area.engine.GetDataSize());
    // An empty text, or one that ends with a return, hasn't begun its last paragraph yet. This
    // writes its format before the par that closes it, as the data have no return there.
    BeginItem();
    WriteDirection();
    fOutput.WriteControlWord("par");
}

void xVergoExportRTF::WriteHeaderFooter(xVergoAreaNumber inNumber) {
    const xVergoDocParams& params = fDocument.GetParams();
    constexpr int32_t noPages = -3; // codes of pictures
    // Pictures of a header are found by a negative page code. Headers and footers other than these
    // two get -3, which stands for none.
    const int32_t pages = inNumber == kDefaultHeader ? -1 : inNumber == kLeftHeader ? -2 : noPages;
    // A picture is enough to write the group, even without text.
    if (fDocument.GetText(inNumber).GetNbChars() == 0 && FindPicturesInPage(pages).empty()) return;

    std::string word(GetRTFWord(kHeaderOrFooter, int16_t(inNumber), 0));
    // The r makes the word the one for right pages, as header becomes headerr. Without different
    // pages the plain word holds for both.
    if (inNumber <= kDefaultFooter && params.leftRightDifferent) word += 'r';
    fOutput.OpenGroup(word);
    // A header or footer that isn't shown is written as hidden text, so its contents are kept.
    if (!IsShown(params, inNumber)) fOutput.WriteControlWord("v");
    WriteWholeText(inNumber, pages);
    fOutput.CloseGroup();
}

// ---- Their items ----

void xVergoExportRTF::WriteItems(xVergoTextCursor inCursor) {
    constexpr int32_t step = 1 << 16;
    const int32_t start = inCursor.GetPosition();
    // Long stretches of text come in pieces, so that progress can be reported within them.
    inCursor.LimitText(step);
    for (int32_t next = start + step; inCursor.Next();) {
        if (inCursor.IsProperty()) {
            // Several properties in a row only set flags here, and are written once, before the
            // next text or object. A change that nothing follows is written by the BeginItem at
            // the end of WriteWholeText, if at all.
            fFormat.Apply(inCursor.GetTag(), inCursor.GetValue());
            // The style sheet counts as a change of the paragraph, because BeginParagraph writes
            // its number.
            const bool isStyle = inCursor.GetTag() == PROP_STYLE_SHEET;
            (IsCharacterProperty(inCursor.GetTag()) && !isStyle ? fCharactersChanged : fParagraphChanged) = true;
            continue;
        }
        if (inCursor.IsObject()) {
            WritePageShapes(inCursor.GetPosition());
            WriteObject(inCursor);
        } else {
            WriteCharacters(inCursor.GetText(), inCursor.GetPosition());
        }
        if (inCursor.GetEnd() < next) continue;
        // Counted from the end of this item, so one that spans several steps gives a single
        // report.
        next = inCursor.GetEnd() + step;
        if (fProgress) fProgress(inCursor.GetEnd() - start);
    }
}

void xVergoExportRTF::WriteCharacters(std::u16string_view inText, int32_t inPosition) {
    while (!inText.empty()) {
        WritePageShapes(inPosition);
        // A pass ends at the next page or behind a return, whichever is first. At 100 with the
        // next page at 120 and a return at index 7, 8 characters pass and the position is 108.
        // WritePageShapes has to leave fNextPageStart beyond inPosition, as a distance of 0 would
        // pass nothing and the loop would not end.
        const auto toNextPage = size_t(fNextPageStart - inPosition);
        const std::u16string_view text = inText.substr(0, toNextPage);
        const size_t end = text.find(kReturn);
        BeginItem();
        fOutput.WriteString(text.substr(0, end));
        fDirection.Add(text.substr(0, end), fIsInField);
        if (end != text.npos) {
            // Only now has the whole paragraph been seen. The words have to go in before the next
            // paragraph moves fFormatEnd.
            WriteDirection();
            fOutput.WriteString(text.substr(end, 1));
            fIsParagraphStart = true;
        }
        const size_t passed = end == text.npos ? text.size() : end + 1;
        inText.remove_prefix(passed);
        inPosition += int32_t(passed);
    }
}

void xVergoExportRTF::BeginItem() {
    // Before the paragraph, so that these words stay out of the code remembered for repeating. The
    // pard that follows resets paragraph properties only.
    if (fCharactersChanged) WriteCharacterProperties(false);
    if (fIsParagraphStart) BeginParagraph();
}

// Paragraphs often are formatted as the one before.
void xVergoExportRTF::BeginParagraph() {
    fIsParagraphStart = false;
    const auto bullet = char16_t(fFormat.properties.GetProperty(PROP_BULLET));
    if (fParagraphChanged) {
        // The code from here to fParagraphTo is what later paragraphs repeat while no paragraph
        // property changes. Borders between, direction and bullets stay outside, since they are
        // decided for each paragraph.
        fParagraphFrom = fOutput.GetSize();
        fOutput.WriteControlWord("pard\\ltrpar"); // or others read it as their user's language is
        const int32_t style = fFormat.properties.GetProperty(PROP_STYLE_SHEET);
        if (fParagraphStyles.contains(style)) fOutput.WriteControlWordNumber("s", style);
        WriteParagraphProperties(fFormat, xVergoPropertiesStates(true));
        fParagraphTo = fOutput.GetSize();
        fParagraphChanged = false;
    } else {
        fOutput.Repeat(fParagraphFrom, fParagraphTo);
    }
    WriteBorderBetween();
    // Direction and border words are inserted here later, ahead of the bullet, which is already
    // text.
    fFormatEnd = fOutput.GetSize();
    if (bullet) WriteBullet(bullet);
}

// Others put paragraphs into one frame whose borders and indents are alike, unless each has a border between them.
void xVergoExportRTF::WriteBorderBetween() {
    const xVergoProperties& properties = fFormat.properties;
    // Compares with the paragraph before, so fLastParagraph may be replaced only when all
    // comparisons are done.
    const auto differs = [&](int32_t id) { return properties.GetProperty(id) != fLastParagraph.GetProperty(id); };
    bool isLike = !differs(PROP_LEFT_INDENT) && !differs(PROP_RIGHT_INDENT);
    for (int32_t id = PROP_BORDER_COLOR; id <= PROP_BORDER_BOTTOM; id++) isLike = isLike && !differs(id);
    fLastParagraph = properties;
    constexpr int32_t lines[] = {PROP_BORDER_TOP, PROP_BORDER_BOTTOM, PROP_BORDER_EACH_TOP, PROP_BORDER_EACH_BOTTOM};
    const bool hasLine = std::ranges::any_of(lines, [&](int32_t id) { return properties.GetProperty(id) != 0; });
    // Tells whether the paragraph before already has its border between, while storing the answer
    // for this one.
    const bool hadBorder = std::exchange(fHasBorderBetween, isLike && hasLine);
    if (!fHasBorderBetween) return;

    const size_t start = fOutput.GetSize();
    WriteBorder("brdrbtw", properties);
    if (hadBorder) return;
    // Without the backslash, which InsertControlWord adds. It has to be a copy, since the
    // insertion changes the code it comes from.
    const std::string border = fOutput.GetCode().substr(start + 1);
    // fFormatEnd still belongs to the paragraph before, as BeginParagraph moves it only after this
    // call. The two have like borders, so the same words fit both.
    fOutput.InsertControlWord(fFormatEnd, border); // the last paragraph
    // If this paragraph repeated older code, that code lies before the insertion and stays where
    // it is. Otherwise its own code was written behind it and moves by the inserted length: 19
    // characters and the backslash make 20.
    if (fParagraphFrom < fFormatEnd) return;
    fParagraphFrom += border.size() + 1;
    fParagraphTo += border.size() + 1;
}

// Its text has told it by now.
void xVergoExportRTF::WriteDirection() {
    const xVergoProperties& properties = fFormat.properties;
    const int32_t alignment = properties.GetProperty(PROP_ALIGNMENT);
    if (!fDirection.TakeRightToLeft(alignment)) return;
    // Others count indents from where lines begin.
    int32_t start = properties.GetProperty(PROP_LEFT_INDENT), end = properties.GetProperty(PROP_RIGHT_INDENT);
    // Left and right change places unless the indents are mirrored already. A left indent of 36
    // points then becomes lin0 and rin720, a point being 20 twips.
    if (!IsMirrored(true, alignment)) std::swap(start, end);
    std::string words = "rtlpar";
    if (start || end) words += "\\lin" + std::to_string(start * kTwips) + "\\rin" + std::to_string(end * kTwips);
    // Goes in behind the code that is repeated, so the next paragraph starts from left to right
    // again and the remembered range stays valid.
    fOutput.InsertControlWord(fFormatEnd, words);
}

// It hangs before the text, which a tab leads to.
void xVergoExportRTF::WriteBullet(char16_t inBullet) {
    const int32_t left = fFormat.properties.GetProperty(PROP_LEFT_INDENT);
    const int32_t first = fFormat.properties.GetProperty(PROP_FIRST_INDENT);
    // Replaces the first indent by one that makes room for the bullet. With left 36, first 18 and
    // a bullet 10 wide, the line starts 8 behind the left indent and the tab leads to 54, where
    // the text begins.
    fOutput.WriteLength("fi", first - xVergoFont::GetBulletWidth(fFormat.properties, fDocument.GetFonts()));
    // With a first indent of 0 the text begins at the left indent, which serves as a tab stop for
    // a hanging line without being named.
    if (first != 0) fOutput.WriteLength("tx", left + first);
    fOutput.OpenGroup();
    fOutput.WriteString(std::u16string{GetBulletCharacter(inBullet)});
    fOutput.WriteControlWord("tab");
    fOutput.CloseGroup();
}
