/*
 * Checks how plain text and Mac styled text are read and written. Bytes go in through a memory
 * stream, either in place of the whole document or at its selection, and come out through a stream
 * that fills a memory block. The cases cover line ends, byte orders and character sets, both for a
 * given kind and where the reader must find out for itself from a few words. Others show that a
 * file's content decides how it is opened and not its name, and that page numbers are right in
 * text that has just been changed.
 */
#include "formats/FormatDocuments.h"

#include "Platform/text/Unicode.h"
#include "document/xVergoDocumentFiles.h"
#include "formats/text/xVergoMacStyledText.h"
#include "formats/text/xVergoText.h"
#include "support/Folders.h"
#include "system/VFile.h"
#include "text/xVergoObjects.h"

#include <gtest/gtest.h>

using namespace oldpack;
using namespace std::string_literals;

// Returns the importer's result and leaves the check to the caller. Without inInsert the read runs
// inside ReadContents, as for opening a file; with it, the importer works directly on the
// selection.
static int32_t OpenText(xVergoDocument& ioDocument, std::string_view inData, VCode inKind, bool inInsert = false) {
    VPtrStream stream(inData.data(), uint32_t(inData.size()));
    stream.DoOpenReading();
    const auto read = [&] { return xVergoImportTEXT::Import(ioDocument, stream, inKind, inInsert); };
    return inInsert ? read() : ReadContents(ioDocument, read);
}

// What a writer puts into a stream.
template <typename Write>
static std::string Written(Write inWrite) {
    VBlockID block = 0;
    std::string data;
    {
        // The stream lives in a scope of its own, so it is closed and gone before the block that
        // it filled is locked and read.
        VHandleStream stream(&block);
        stream.DoOpenWriting();
        EXPECT_TRUE(inWrite(stream));
        stream.DoCloseWriting(true);
    }
    // If nothing was written the lock may have no bytes to give, and the result is then an empty
    // string.
    if (const VBlockLock bytes(block); bytes) data.assign(bytes.Data(), bytes.Data() + bytes.Size());
    // The handle belongs to this function and must be freed here, after the lock has ended with
    // the statement above.
    gMemory->DisposeHandle(block);
    return data;
}

// inResult is what the export should return: kDone as a rule, kContentLeft where characters had to
// be replaced.
static std::string SaveText(xVergoDocument& inDocument, VCode inKind, const xVergoTextExport& inOptions = {},
                            int32_t inResult = kDone) {
    return Written(
        [&](VStream& stream) { return xVergoExportTEXT::Export(inDocument, stream, inKind, inOptions) == inResult; });
}

TEST(Text, IsReadInTheSetOfItsKind) {
    // Each kind of line end, \r, \r\n or \n, counts as one break, also when mixed. Text of kind
    // ASCU is taken high byte first unless a mark says otherwise: \x30\x42 without one is あ.
    const struct {
        VCode kind;
        std::string data, text;
    } cases[] = {{"ASCM"_code, "\x8Et\x8E\ra\r\nb\nc\r\r", "été\na\nb\nc\n\n"},
                 {"ASCW"_code, "\xE9t\xE9\t\x80\r\n", "été\t€\n"},
                 {"ASCU"_code, "\xFE\xFF\0\xE9\x20\xAC"s, "é€"},
                 {"ASCU"_code, "\xFF\xFE\xE9\0\xAC\x20!"s, "é€"}, // and half a character
                 {"ASCU"_code, "\x30\x42"s, "あ"},
                 {"ASCM"_code, "", ""}};
    xVergoDocument document;
    for (const auto& [kind, data, text] : cases) {
        EXPECT_EQ(OpenText(document, data, kind), kDone);
        EXPECT_EQ(TextOf(document.GetEngine()), text);
    }
}

TEST(Text, WithoutAKindIsReadAsWhatItIs) {
    const std::string text = "“Schöne Grüße”, dit-il à l’été… Ça va? £5 – ¡Olé! Año, Ångström";
    const std::u16string units = platform::ToUTF16(text);
    std::string little = EncodeText(units, xVergoTextCharset::kUTF16);
    // Swapping the two bytes of each unit gives the other byte order. i + 1 stays in range, since
    // UTF-16 has an even number of bytes.
    for (size_t i = 0; i < little.size(); i += 2) std::swap(little[i], little[i + 1]);
    xVergoDocument document;
    for (const std::string& data :
         {EncodeText(units, xVergoTextCharset::kMacRoman), EncodeText(units, xVergoTextCharset::kWindows),
          EncodeText(units, xVergoTextCharset::kUTF16), little, text, "\xEF\xBB\xBF" + text}) {
        EXPECT_EQ(OpenText(document, data, "TEXT"_code), kDone);
        EXPECT_EQ(TextOf(document.GetEngine()), text);
    }

    // A few words have to do.
    const std::pair<std::string_view, std::string_view> cases[] = {{"d\x8Ej\x88 vu", "déjà vu"},
                                                                   {"d\xE9j\xE0 vu", "déjà vu"},
                                                                   {"sch\x9An", "schön"},
                                                                   {"sch\xF6n", "schön"},
                                                                   {{"a\0b", 3}, "ab"},
                                                                   {"Stra\xA7"
                                                                    "e",
                                                                    "Straße"},
                                                                   {"Stra\xDF"
                                                                    "e",
                                                                    "Straße"},
                                                                   {"don\xD5t", "don’t"},
                                                                   {"don\x92t", "don’t"},
                                                                   {"ma\x96"
                                                                    "ana",
                                                                    "mañana"},
                                                                   {"ma\xF1"
                                                                    "ana",
                                                                    "mañana"},
                                                                   {"\x93I don\x92t\x94 \xA3 5", "“I don’t” £ 5"},
                                                                   {"\x84so\x93 \x96 neu", "„so“ – neu"},
                                                                   {"\x94Kyll\x85\x94", "”Kyll…”"},
                                                                   {"\x91tis\x92", "‘tis’"},
                                                                   {"boys\x92 x\r\n", "boys’ x\n"},
                                                                   {"un po\x92\r\n", "un po’\n"},
                                                                   {"luned\x93\r\nBelgi\x91", "lunedì\nBelgië"},
                                                                   {"ma\x94tre l'\x94le", "maître l'île"},
                                                                   {"raz\x97n aqu\x92\r\n", "razón aquí\n"},
                                                                   {"S\x92, as\x92.\r\n", "Sí, así.\n"},
                                                                   {"PEQUE\x84O", "PEQUEÑO"},
                                                                   {"plain", "plain"}};
    // The same byte means different things in the Mac and Windows sets, so its neighbours have to
    // decide. \x92 is í in one and ’ in the other: "aqu\x92" becomes "aquí", but "don\x92t"
    // becomes "don’t". \x84 is Ñ within "PEQUE\x84O", while before "so\x93" it opens a quotation.
    // A zero byte is left out, so "a\0b", given with its length of 3, reads as "ab".
    for (const auto& [data, expected] : cases) {
        EXPECT_EQ(OpenText(document, data, "TEXT"_code), kDone);
        EXPECT_EQ(TextOf(document.GetEngine()), expected);
    }
}

TEST(Text, IsOpenedFromFilesOfOtherNames) {
    TemporaryFolder folder;
    // Every file must lead to the same two lines, whatever its name claims. Plain text under .doc
    // or .rtf stays plain, with its "<p>" as typed, while RTF and HTML are recognised by how they
    // begin, even behind spaces, a mark or empty lines, or in UTF-16.
    const std::pair<std::string, std::string> files[] = {
        {"notes.txt", "Größe\n<p>"},
        {"notes", "Gr\xF6\xDF"
                  "e\n<p>"},
        {"notes.doc", "Größe\n<p>"},
        {"notes.rtf", "Größe\n<p>"},
        {"utf16.doc", "\xFF\xFEG\0r\0\xF6\0\xDF\0e\0\n\0<\0p\0>\0"s},
        {"letter.txt", "{\\rtf1\\ansi Gr\\'f6\\'dfe\\par <p>}"},
        {"letter.doc", " {\\rtf1\\ansi Gr\\'f6\\'dfe\\par <p>}"},
        {"page.doc", "<html xmlns=x><body>Größe<br>&lt;p>"},
        {"page.rtf", "\xEF\xBB\xBF\r\n<TABLE border=1><tr><td>Größe<tr><td>&lt;p>"},
        {"page16.doc", "\xFF\xFE<\0b\0>\0G\0r\0\xF6\0\xDF\0e\0<\0b\0r\0>\0&\0l\0t\0;\0p\0>\0"s},
    };
    for (const auto& [name, data] : files) {
        WriteContents(folder.Path(name), data);
        xVergoDocument document;
        // kind and warnings are made anew for each file, so nothing carries over from one import
        // to the next.
        VCode kind = "WANY"_code;
        VText warnings;
        EXPECT_EQ(ImportDocumentFile(document, std::make_unique<VFile>(folder.File(name)), kind, warnings), kDone);
        EXPECT_EQ(TextOf(document.GetEngine()), "Größe\n<p>") << name;
    }

    std::string picture;
    // Cutting i * i >> 3 down to a byte gives a long mix of values that begins with three zeros
    // and is no text in any set.
    for (int i = 0; i < 999; i++) picture += char(i * i >> 3);
    WriteContents(folder.Path("picture"), picture);
    // No kind that a caller may name, not even a picture or document kind, may force these bytes
    // in as text.
    for (VCode kind : {"WANY"_code, "PNG "_code, "DOC8"_code, "RTF "_code}) {
        xVergoDocument document;
        VText warnings;
        EXPECT_EQ(ImportDocumentFile(document, std::make_unique<VFile>(folder.File("picture")), kind, warnings),
                  kWrongKind);
    }
}

TEST(Text, IsInsertedAtTheSelection) {
    xVergoDocument document;
    OpenText(document, "one two", "TEXT"_code);
    // 4 to 7 covers "two", which the inserted lines must replace.
    document.GetEngine().Select(4, 7);
    EXPECT_EQ(OpenText(document, "2\n3", "TEXT"_code, true), kDone);
    EXPECT_EQ(TextOf(document.GetEngine()), "one 2\n3");
}

TEST(Text, IsWrittenInTheSetOfItsKind) {
    xVergoDocument document;
    // The literal is split because "c" is a hexadecimal digit and would otherwise be read as part
    // of the escape before it.
    OpenText(document, "été\tœ\nb\xC2\xAD"s + "c", "TEXT"_code);
    // The soft hyphen has no place in the Mac set and is left out without changing the result from
    // kDone; the Windows set has it as \xAD.
    EXPECT_EQ(SaveText(document, "ASCM"_code), "\x8Et\x8E\t\xCF\rbc");
    EXPECT_EQ(SaveText(document, "ASCW"_code), "\xE9t\xE9\t\x9C\r\nb\xAD"s + "c");
    document.GetEngine().Select(0, 2);
    EXPECT_EQ(SaveText(document, "ASCU"_code, {.selectionOnly = true}), "\xFE\xFF\0\xE9\0t"s);
    // Without the mark the text starts at once, and the terminator is a whole UTF-16 unit, hence
    // two zero bytes.
    EXPECT_EQ(SaveText(document, "ASCU"_code, {.selectionOnly = true, .withMark = false, .withTerminator = true}),
              "\0\xE9\0t\0\0"s);
    OpenText(document, "12\u202Fk\u200Dg", "TEXT"_code); // as in French numbers, and a joiner
    // A narrow no-break space becomes the ordinary one of each set, \xCA or \xA0, and the joiner
    // is dropped. Neither counts as a loss, so the result is still kDone.
    EXPECT_EQ(SaveText(document, "ASCM"_code), "12\xCAkg");
    EXPECT_EQ(SaveText(document, "ASCW"_code), "12\xA0kg");
    OpenText(document, "é → ?", "TEXT"_code);
    // The arrow has no counterpart and becomes a question mark, which does count as a loss; the
    // one already in the text is simply kept.
    EXPECT_EQ(SaveText(document, "ASCW"_code, {}, kContentLeft), "\xE9 ? ?");
}

// Page numbers are known only when the text is laid out, which may move it.
TEST(Text, OfASelectionHasPageNumbersRightAfterAChange) {
    constexpr int32_t length = 4000;
    std::u16string letters;
    for (int32_t i = 0; i < length; i++) letters += char16_t('a' + i % 26);
    std::u16string text = letters + letters;
    MakePageNumber(0).AppendTo(text);
    text += letters + u'\r' + letters + letters + letters + letters;
    // The page number stands behind 8,000 letters, which puts it on page 3, and the "+" inserted
    // below comes right after it.
    const std::string expected = "3+" + platform::ToUTF8(letters);

    for (const bool isStyled : {false, true}) {
        xVergoDocument document;
        xVergoEngine& engine = document.GetEngine();
        engine.SetText(text);
        document.ChangeParams([](xVergoDocParams& params) { params.leftMargin += 10; }); // all lines are due
        engine.Select(2 * length + 1, 2 * length + 1);
        engine.Insert(u"+");
        // From the page number at 8,000 to 12,002: the number, the "+" and 4,000 letters. This
        // ends before the paragraph break, so none is written.
        engine.Select(2 * length, 3 * length + 2);
        std::string written;
        if (isStyled)
            Written([&](VStream& styles) {
                // The styled export fills two streams at once. The inner call collects the text
                // and the outer one the styles, which aren't needed here, so the latter just
                // reports success.
                written = Written(
                    [&](VStream& stream) { return xVergoExportMacStyledText::Export(document, stream, styles); });
                return true;
            });
        else
            written = SaveText(document, "ASCM"_code, {.selectionOnly = true});
        EXPECT_EQ(written, expected) << isStyled;
    }
}

TEST(MacStyledText, GoesOutAndComesBack) {
    xVergoDocument document;
    OpenRTF(document, "{\\rtf1\\ansi{\\fonttbl{\\f0 Times;}}{\\colortbl;\\red18\\green52\\blue86;}"
                      "{\\b\\fs48\\cf1 r\\'e9d}{\\super\\tab 2}\\par plain}");
    std::string text;
    const std::string styles = Written([&](VStream& styleStream) {
        // This export writes the selection, so the whole text has to be selected first.
        document.GetEngine().SelectAll();
        text =
            Written([&](VStream& stream) { return xVergoExportMacStyledText::Export(document, stream, styleStream); });
        return true;
    });
    EXPECT_EQ(text, "r\x8E"
                    "d\t2\rplain");
    // The styles are a count of 2 bytes and then 20 bytes for each run: "réd", the superscript and
    // the plain rest.
    ASSERT_EQ(styles.size(), 2 + 3 * 20u);
    // The count is 3, and the first run starts at character 0, in 4 bytes with the highest first.
    EXPECT_EQ(styles.substr(0, 6), "\0\3\0\0\0\0"s);
    EXPECT_EQ(styles.substr(12, 10), "\1\0\0\x18\x12\0\x34\0\x56\0"s); // bold, 24 points, the colour
    // The second run begins at 2 + 20 = 22 with its start, character 3, right behind "réd".
    EXPECT_EQ(styles.substr(22, 4), "\0\0\0\3"s);
    // The style byte is the eleventh of a run, so 22 + 10 = 32 is that of the second; superscript
    // is written there as 0x20, which reading turns back into PROP_VERTICAL 1.
    EXPECT_EQ(styles[32], 0x20);

    const auto paste = [&](std::string_view inStyles) {
        VPtrStream textStream(text.data(), uint32_t(text.size())),
            styleStream(inStyles.data(), uint32_t(inStyles.size()));
        textStream.DoOpenReading();
        styleStream.DoOpenReading();
        return xVergoImportMacStyledText::Import(document, textStream, styleStream);
    };
    xVergoEngine& engine = document.GetEngine();
    engine.SetText(u"[]");
    // Between the brackets, so that text on both sides shows whether the paste reaches beyond its
    // place.
    engine.Select(1, 1);
    ASSERT_EQ(paste(styles), kDone);
    EXPECT_EQ(TextOf(engine), "[réd\t2\nplain]");
    // Eleven characters were pasted at 1, so the selection has to stand at 12, before the closing
    // bracket.
    EXPECT_EQ(engine.GetSelectionStart(), 12);
    EXPECT_EQ(PropertyAt(engine, 1, PROP_SIZE), 24);
    EXPECT_EQ(PropertyAt(engine, 1, PROP_TEXT_COLOR), 0x563412);
    EXPECT_EQ(PropertyAt(engine, 5, PROP_VERTICAL), 1);
    EXPECT_EQ(PropertyAt(engine, 7, PROP_VERTICAL), 0);
    EXPECT_EQ(PropertyAt(engine, 12, PROP_BOLD), 0);

    // Places that go backwards or beyond the text lose none of it; without styles there is none.
    std::string damaged = styles;
    // The low byte of the second run's start, which turns 3 into 90. That is far beyond the 11
    // characters of the text, and the third run then starts before the second.
    damaged[25] = 90;
    engine.SetText(u"");
    engine.Select(0, 0);
    ASSERT_EQ(paste(damaged), kDone);
    EXPECT_EQ(TextOf(engine), "réd\t2\nplain");
    engine.SelectAll();
    // A count of zero runs leaves nothing to paste, yet the call succeeds and the selected text is
    // gone.
    ASSERT_EQ(paste("\0\0"s), kDone);
    EXPECT_EQ(TextOf(engine), "");
}
