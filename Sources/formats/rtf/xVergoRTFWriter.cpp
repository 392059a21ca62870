/*
 * Writes the texts of a document as RTF: the selection, a whole text, or a header or footer in its
 * group. BeginText sets the area and the format it starts from, and WriteItems then walks through
 * the data. Properties met on the way are merely noted in fFormat and two flags; BeginItem writes
 * them when something to be shown follows. So changes that follow one another are written
 * together, and whatever writes an item has to call BeginItem first.
 */
#include "formats/rtf/xVergoRTFWriter.h"

#include "document/xVergoExchange.h"
#include "formats/rtf/xVergoRTFWords.h"
#include "formats/xVergoHeaders.h"
#include "layout/xVergoFont.h"

#include <algorithm>

using enum xVergoRTFMeaning;

xVergoRTFWriter::xVergoRTFWriter(xVergoDocument& ioDocument)
    : fDocument(ioDocument), fBulletFont(GetBulletFontIndex(ioDocument.GetFonts())) {}

// ---- The texts of a document ----

void xVergoRTFWriter::BeginText(xVergoTextArea& inArea, const xVergoFormat& inFormat) {
    fArea = &inArea;
    fFormat = inFormat;
    // Nothing has been written yet that a first paragraph could repeat, so its properties have to
    // count as changed.
    fIsParagraphStart = fParagraphChanged = true;
    WriteCharacterProperties(true);
}

void xVergoRTFWriter::WriteSelection() {
    const xVergoEngine& text = fDocument.GetEngine();
    BeginText(fDocument.GetCurrentArea(), GetFirstFormat(text, text.GetSelectedRange()));
    WriteItems(text.Walk(text.GetSelectionDataStart(), text.GetSelectionDataEnd()));
}

void xVergoRTFWriter::WriteWholeText(xVergoAreaNumber inNumber, int32_t inFirstPage) {
    xVergoTextArea& area = fDocument.GetArea(inNumber);
    BeginText(area, {});
    fNextPage = inFirstPage;
    fNextPageStart = 0;
    WriteItems(area.engine.Walk(0, area.engine.GetDataSize()));
    // What belongs to pages that begin behind the last character would otherwise be missed.
    WritePagesBefore(area.engine.GetDataSize());
    // An empty text has not begun its paragraph yet, so this gives the last "par" its properties.
    BeginItem();
    fOutput.Word("par");
}

void xVergoRTFWriter::WriteHeaderOrFooter(xVergoAreaNumber inNumber) {
    const xVergoDocParams& params = fDocument.GetParams();
    constexpr int32_t noPages = -3; // codes of pictures
    const int32_t pages = inNumber == kDefaultHeader ? -1 : inNumber == kLeftHeader ? -2 : noPages;
    if (fDocument.GetText(inNumber).GetNbChars() == 0 && FindPicturesInPage(pages).empty()) return;

    std::string word(GetRTFWord(kHeaderOrFooter, int16_t(inNumber), 0));
    // Where left and right pages differ, "header" becomes "headerr", and likewise for footers, as
    // the plain word would stand for both sides.
    if (inNumber <= kDefaultFooter && params.leftRightDifferent) word += 'r';
    fOutput.OpenGroup(word);
    if (!IsShown(params, inNumber)) fOutput.Word("v");
    WriteWholeText(inNumber, pages);
    fOutput.CloseGroup();
}

// ---- Their items ----

void xVergoRTFWriter::WriteItems(xVergoTextCursor inCursor) {
    constexpr int32_t step = 1 << 16;
    const int32_t start = inCursor.GetPosition();
    for (int32_t next = start + step; inCursor.Next();) {
        if (inCursor.IsProperty()) {
            fFormat.Apply(inCursor.GetTag(), inCursor.GetValue());
            // A style is written with the paragraph, as the word "s", so it must set that flag.
            const bool isStyle = inCursor.GetTag() == PROP_STYLE_SHEET;
            (IsCharacterProperty(inCursor.GetTag()) && !isStyle ? fCharactersChanged : fParagraphChanged) = true;
            continue;
        }
        if (inCursor.IsObject()) {
            WritePagesBefore(inCursor.GetPosition());
            WriteObject(inCursor);
        } else {
            WriteCharacters(inCursor.GetText(), inCursor.GetPosition());
        }
        // Progress is told after 65536 positions or more, not for each item.
        if (inCursor.GetEnd() < next) continue;
        next = inCursor.GetEnd() + step;
        if (fProgress) fProgress(inCursor.GetEnd() - start);
    }
}

void xVergoRTFWriter::WriteCharacters(std::u16string_view inText, int32_t inPosition) {
    while (!inText.empty()) {
        WritePagesBefore(inPosition);
        // WritePagesBefore has to leave the next page's start behind inPosition. If the distance
        // were 0, nothing would be passed and the loop would not end.
        const auto toNextPage = size_t(fNextPageStart - inPosition);
        const std::u16string_view text = inText.substr(0, toNextPage);
        const size_t end = text.find(kReturn);
        BeginItem();
        fOutput.Text(text.substr(0, end == text.npos ? end : end + 1));
        // The next paragraph is begun when something follows, so a return at the very end writes
        // no properties behind it.
        if (end != text.npos) fIsParagraphStart = true;
        const size_t passed = end == text.npos ? text.size() : end + 1;
        inText.remove_prefix(passed);
        inPosition += int32_t(passed);
    }
}

void xVergoRTFWriter::BeginItem() {
    if (fCharactersChanged) WriteCharacterProperties(false);
    if (fIsParagraphStart) BeginParagraph();
}

// Paragraphs often are formatted as the one before.
void xVergoRTFWriter::BeginParagraph() {
    fIsParagraphStart = false;
    const auto bullet = char16_t(fFormat.properties.GetProperty(PROP_BULLET));
    if (fParagraphChanged) {
        fParagraphFrom = fOutput.GetSize();
        fOutput.Word("pard");
        const int32_t style = fFormat.properties.GetProperty(PROP_STYLE_SHEET);
        if (fParagraphStyles.contains(style)) fOutput.Word("s", style);
        WriteParagraphProperties(fFormat, xVergoPropertiesStates(true));
        // The stretch ends before the bullet, which is written anew for each paragraph.
        fParagraphTo = fOutput.GetSize();
        fParagraphChanged = false;
    } else {
        fOutput.Repeat(fParagraphFrom, fParagraphTo);
    }
    if (bullet) WriteBullet(bullet);
}

// It hangs before the text, which a tab leads to.
void xVergoRTFWriter::WriteBullet(char16_t inBullet) {
    const int32_t left = fFormat.properties.GetProperty(PROP_LEFT_INDENT);
    const int32_t first = fFormat.properties.GetProperty(PROP_FIRST_INDENT);
    // This replaces the first indent written with the paragraph. With a first indent of 0 and a
    // bullet 18 wide it becomes -18, and the tab leads to the left indent by itself. With 10 and a
    // left indent of 40, a stop at 50 is needed.
    fOutput.Length("fi", first - xVergoFont::GetBulletWidth(fFormat.properties, fDocument.GetFonts()));
    if (first != 0) fOutput.Length("tx", left + first);
    // The group keeps the bullet's font from reaching the text.
    fOutput.OpenGroup();
    if (inBullet == 'l') {
        fOutput.Text(u"\u2022");
    } else {
        fOutput.Word("f", fBulletFont);
        fOutput.Text({&inBullet, 1});
    }
    fOutput.Word("tab");
    fOutput.CloseGroup();
}
