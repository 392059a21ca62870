/*
 * Turns plain text bytes into a document's text and a document's text into bytes. Import reads the
 * rest of the stream, picks a character set, decodes and converts, and then replaces either the
 * whole text or the selection. Export collects characters from the current engine or from the
 * body, encodes them for the kind asked for, and compares the question marks before and after to
 * learn whether characters were lost.
 */
#include "formats/text/xVergoText.h"

#include "document/xVergoEditing.h"
#include "formats/xVergoFormatData.h"
#include "text/xVergoRow.h"
#include "text/xVergoTextExtraction.h"

#include <algorithm>

using namespace oldpack;

int32_t xVergoImportTEXT::Import(xVergoDocument& ioDocument, VStream& ioStream, VCode inKind, bool inInsert) {
    enum Step : int32_t { kRead = 1, kDecoded, kConverted, kInserted };
    // Inserting reports no progress, so this is null then and pass has to test it before each
    // call.
    const auto progress = inInsert ? nullptr : ioDocument.GetWork().NewProgress(kReadingTextProgress, kInserted);
    const auto pass = [&](Step step) {
        if (progress) progress(step);
    };
    const std::optional<std::string> bytes = ReadRest(ioStream);
    if (!bytes) return kDamaged;
    // Bytes to be inserted and those declared as ASCU skip this test; other input that doesn't
    // look like text leaves the document untouched.
    if (!inInsert && inKind != "ASCU"_code && !IsText(*bytes)) return kWrongKind;
    pass(kRead);
    std::u16string text = DecodeText(*bytes, GetTextCharset(inKind, *bytes));
    pass(kDecoded);
    text = ConvertTextToData(text);
    pass(kConverted);
    if (inInsert) return InsertCharacters(ioDocument, text);
    if (!ioDocument.GetEngine().SetText(text)) return kNoMemory;
    pass(kInserted);
    return kDone;
}

// Other programs want one tab between two cells, and none before the first.
static void WriteSelection(const xVergoEngine& inText, VText& ioText) {
    int32_t place = inText.GetSelectionStart();
    const int32_t end = inText.GetSelectionEnd();
    // Hands on the range from place to tab, leaves out the character at tab and goes on behind it.
    // With place at 10, a call with 13 writes the range 10 to 13 and the next one begins at 14.
    // Calls for a tab before place or behind the selection do nothing, so cells that are only
    // partly selected need no special case.
    const auto writeUpTo = [&](int32_t tab) {
        if (tab < place || tab > end) return;
        WritePlainText(inText, inText.DescribeCharacters(place, tab), ioText, false);
        place = tab + 1;
    };
    for (const xVergoRow& row : xVergoRow::FindIn(inText, {place, end})) {
        writeUpTo(row.GetCell(0).start - 1);
        for (int32_t cell = 0; row.EndsCells() && cell < row.CountCells(); cell++)
            if (const int32_t tab = row.GetCell(cell).end; tab < row.GetEnd()) writeUpTo(tab);
    }
    writeUpTo(end);
}

int32_t xVergoExportTEXT::Export(xVergoDocument& inDocument, VStream& ioStream, VCode inKind,
                                 const xVergoTextExport& inOptions) {
    enum Step : int32_t { kCollected = 1, kEncoded, kWritten };
    const auto progress = inDocument.GetWork().NewProgress(kWritingTextProgress, kWritten);
    const auto pass = [&](Step step) {
        if (progress) progress(step);
    };
    const xVergoEngine& engine = inOptions.selectionOnly ? inDocument.GetEngine() : inDocument.GetText(kBody);
    VText collected;
    if (inOptions.selectionOnly)
        WriteSelection(engine, collected);
    else
        WritePlainText(engine, collected, false, inKind == "ASCW"_code);
    pass(kCollected);

    const bool isUnicode = inKind == "ASCU"_code;
    std::u16string text = collected.CreateCFString();
    if (isUnicode && inOptions.withMark) text.insert(0, 1, u'\uFEFF');
    if (inOptions.withTerminator) text += u'\0';
    const std::string bytes = EncodeText(text, isUnicode               ? xVergoTextCharset::kUTF16
                                               : inKind == "ASCW"_code ? xVergoTextCharset::kWindows
                                                                       : xVergoTextCharset::kMacRoman);
    pass(kEncoded);
    ioStream.PutData(bytes.data(), uint32_t(bytes.size()));
    pass(kWritten);
    if (ioStream.GetLastError()) return kNotWritten;
    // Text that held one question mark of its own and yields two after encoding has lost a
    // character. UTF-16 is left out, as half of one of its units may have the same value as a
    // question mark.
    const bool isComplete = isUnicode || std::ranges::count(bytes, '?') <= std::ranges::count(text, u'?');
    return isComplete ? kDone : kContentLeft;
}
