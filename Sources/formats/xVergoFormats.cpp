// The table of all file formats.
#include "document/xVergoDocument.h"
#include "document/xVergoFileFormats.h"
#include "document/xVergoNativeFile.h"
#include "formats/html/xVergoExportHTML.h"
#include "formats/html/xVergoExportHTML32.h"
#include "formats/html/xVergoHTMLElements.h"
#include "formats/html/xVergoHTMLScanner.h"
#include "formats/html/xVergoImportHTML.h"
#include "formats/rtf/xVergoExportRTF.h"
#include "formats/rtf/xVergoImportRTF.h"
#include "formats/text/xVergoText.h"
#include "formats/word/xVergoExportWord.h"
#include "formats/word/xVergoImportWord.h"
#include "system/VMemResFile.h"
#include "text/xVergoResults.h"

#include <algorithm>

using namespace oldpack;

static bool IsNativeStart(std::string_view inStart, VCode) {
    // The lengths are given because the bytes begin with zeros, at which a plain literal would
    // end.
    return inStart.starts_with({"\0\0\x8F\x8E", 4}) || inStart.starts_with({"\0\0\x8E\x8F", 4});
}
static int32_t ReadNative(xVergoDocument& ioDocument, VStream& ioStream, VFile*, VCode, VString&) {
    return ReadNativeDocument(ioDocument, ioStream);
}
static int32_t WriteNative(xVergoDocument& ioDocument, VStream& ioStream, VFile*, VCode) {
    // The native writer answers with a bool, which becomes a result code as the other writers
    // return it.
    return WriteNativeDocument(ioDocument, ioStream) ? kDone : kNotWritten;
}
static int32_t ReadOlder(xVergoDocument& ioDocument, VStream& ioStream, VFile*, VCode, VString&) {
    return xVergoV2import::Import(ioDocument, ioStream);
}

// The version behind the word isn't looked at, so that "{\rtf1" passes like any other.
static bool IsRTFStart(std::string_view inStart, VCode) { return inStart.starts_with("{\\rtf"); }
static int32_t ReadRTF(xVergoDocument& ioDocument, VStream& ioStream, VFile*, VCode, VString&) {
    return xVergoImportRTF::Import(ioDocument, ioStream);
}
static int32_t WriteRTF(xVergoDocument& ioDocument, VStream& ioStream, VFile*, VCode) {
    const int32_t result = xVergoExportRTF::Export(ioDocument, ioStream);
    // The infos go into the document's container and not into the stream. After an export that
    // failed, the container is left alone.
    if (!result) ioDocument.GetInfos().WriteChunk(ioDocument.GetContainer());
    return result;
}

static bool IsWordStart(std::string_view inStart, VCode) {
    return inStart.starts_with("\xD0\xCF\x11\xE0\xA1\xB1\x1A\xE1");
}
// Serves DOC8, DOC6 and DOC5. It is the only reader here that passes the warnings on.
static int32_t ReadWord(xVergoDocument& ioDocument, VStream& ioStream, VFile* inFile, VCode, VString& ioWarnings) {
    return xVergoImportWord::Import(ioDocument, ioStream, ioWarnings, inFile);
}
static int32_t WriteWord(xVergoDocument& ioDocument, VStream& ioStream, VFile*, VCode) {
    return xVergoExportWord::Export(ioDocument, ioStream);
}

// The mark counts in both byte orders. Unicode text without one isn't recognized here.
static bool IsUnicodeStart(std::string_view inStart, VCode) {
    return inStart.starts_with("\xFE\xFF") || inStart.starts_with("\xFF\xFE");
}
// The kind goes along, since this reader serves ASCU, ASCM, ASCN, ASCW and TEXT.
static int32_t ReadText(xVergoDocument& ioDocument, VStream& ioStream, VFile*, VCode inKind, VString&) {
    return xVergoImportTEXT::Import(ioDocument, ioStream, inKind);
}
static int32_t WriteText(xVergoDocument& ioDocument, VStream& ioStream, VFile*, VCode inKind) {
    return xVergoExportTEXT::Export(ioDocument, ioStream, inKind);
}

// Any tag may be the first one, behind a mark and spaces, and in any character set.
static bool BeginsWithTag(std::string_view inStart) {
    std::string text;
    // Without zeros and bytes from 0x80 up, UTF-16 text and a mark in front of it leave plain
    // ASCII: the bytes FF FE 3C 00 70 00 3E 00 become "<p>".
    std::ranges::copy_if(inStart, std::back_inserter(text), [](char c) { return c && uint8_t(c) < 0x80; });
    // When there are only spaces, the search gives npos, all of the text is erased, and the tests
    // below fail.
    text.erase(0, text.find_first_not_of(" \t\r\n"));
    if (text.starts_with("<!") || text.starts_with("<?")) return true;
    if (!text.starts_with('<')) return false;
    // Up to the character that ends the name: "<body class" gives "body". Without such a
    // character, npos less 1 is a count that takes all the rest, so "<p" gives "p".
    std::string name = text.substr(1, text.find_first_of(" >\t\r\n/") - 1);
    std::ranges::transform(name, name.begin(), [](char c) { return char(ToHTMLLower(char16_t(c))); });
    return name == "html" || name == "head" || name == "meta" || FindHTMLElement(name);
}

// Programs on the web give their pages the names of other documents. The source of a page is a text, too.
static bool IsHTMLStart(std::string_view inStart, VCode inCalled) {
    constexpr std::string_view type = "<!doctype html";
    const std::u16string start(inStart.begin(), inStart.end());
    // These two starts are enough by themselves, whatever the file is called, except for TEXT.
    if (inStart.starts_with("<HTML>") || EqualsHTMLName(start.substr(0, type.size()), type))
        return inCalled != "TEXT"_code;
    const xVergoFileFormat* called = FindFileFormat(inCalled);
    // Any other tag is a weaker sign and needs a kind that has a row below without mayBeAnother. A
    // file called ASCU or TEXT that begins with "<p>" therefore stays a text, and so does not
    // count as HTML here.
    return called && !called->mayBeAnother && BeginsWithTag(inStart);
}
static int32_t ReadHTML(xVergoDocument& ioDocument, VStream& ioStream, VFile* inFile, VCode, VString&) {
    return xVergoImportHTML::Import(ioDocument, ioStream, inFile);
}
static int32_t WriteHTML(xVergoDocument& ioDocument, VStream& ioStream, VFile* inFile, VCode inKind) {
    // Two rows share this function, so the kind chooses the writer: HTM3 has its own, while HTML,
    // HTM and SHTM go to the other.
    return inKind == "HTM3"_code ? xVergoExportHTML32::Export(ioDocument, ioStream, inFile)
                                 : xVergoExportHTML::Export(ioDocument, ioStream, inFile);
}

// Kinds in one row share its functions, which get the kind as an argument where they must tell
// them apart. A row without read or write goes one way: older documents, DOC6, DOC5 and TEXT are
// only read, DICO is only written. The fields must be named in the order in which the struct
// declares them, or the table doesn't compile.
static constexpr xVergoFileFormat kRows[] = {
    {.kinds = {kDocumentKind, kTemplateKind},
     .recognizes = IsNativeStart,
     .otherwise = kOlderDocumentKind, // which has the same extension
     .read = ReadNative,
     .write = WriteNative},
    {.kinds = {kOlderDocumentKind}, .read = ReadOlder},
    {.kinds = {"RTF "_code}, .recognizes = IsRTFStart, .otherwise = "TEXT"_code, .read = ReadRTF, .write = WriteRTF},
    {.kinds = {"DOC8"_code},
     .creator = "MSWD"_code,
     .recognizes = IsWordStart,
     .otherwise = "RTF "_code, // often under a Word document's name
     .read = ReadWord,
     .write = WriteWord},
    {.kinds = {"DOC6"_code, "DOC5"_code}, .otherwise = "RTF "_code, .read = ReadWord},
    {.kinds = {"HTML"_code}, .creator = "MOSS"_code, .recognizes = IsHTMLStart, .read = ReadHTML, .write = WriteHTML},
    {.kinds = {"HTM "_code, "SHTM"_code, "HTM3"_code}, .read = ReadHTML, .write = WriteHTML},
    {.kinds = {"ASCU"_code}, .recognizes = IsUnicodeStart, .mayBeAnother = true, .read = ReadText, .write = WriteText},
    {.kinds = {"ASCM"_code, "ASCN"_code, "ASCW"_code}, .mayBeAnother = true, .read = ReadText, .write = WriteText},
    {.kinds = {"TEXT"_code}, .mayBeAnother = true, .read = ReadText}, // in whatever character set
    {.kinds = {"DICO"_code}, .write = WriteText},
};
// Set before any code runs, so that static objects of other files may use it as they are made. It
// points into kRows, which lives as long as the program.
constinit std::span<const xVergoFileFormat> gFileFormats(kRows);
