/*
 * Packs a range of styled text, with the fonts and style sheets it refers to, into one block of
 * bytes, and puts such a block in place of a selection. Their numbers count in one document alone,
 * so NumberMapper translates them on arrival. The formatting in force at the start travels apart
 * from the text, and MakeStart turns it back into property blocks ahead of it. ExportNative and
 * ReadExchangeData must agree field by field, and so must ExportRuler and ImportRuler.
 */
#include "document/xVergoExchange.h"

#include "core/VMemoryMgr.h"
#include "system/VMemResFile.h"
#include "text/xVergoObjects.h"
#include "text/xVergoRow.h"
#include "text/xVergoTextCodec.h"

#include <algorithm>
#include <map>

using namespace oldpack;

constexpr VCode kTextTag = "xVg7"_code, kOldTag = "xVgo"_code; // the old form has no style sheets

// Style sheets on their way, in a container of their own.
class TravellingStyleSheets {
public:
    // Owns the image either way, be it a block handed in or, for 0, a new handle. Members are
    // built in the order of their declaration, and each of fImage, fFile and styleSheets needs the
    // one before.
    explicit TravellingStyleSheets(xVergoFontTable& ioFonts, VBlockID inImage = 0)
        : fImage(inImage ? inImage : gMemory->NewHandle()), fFile(std::make_unique<VMemResFile>(fImage, !inImage)),
          styleSheets(fFile, ioFonts) {}
    TravellingStyleSheets(const TravellingStyleSheets&) = delete;
    TravellingStyleSheets& operator=(const TravellingStyleSheets&) = delete;
    ~TravellingStyleSheets() {
        fFile = nullptr;
        gMemory->DisposeHandle(fImage);
    }

    void Write(VStream& ioStream) {
        fFile->Save();
        ioStream.PutBlock(fImage);
    }

private:
    VBlockID fImage;
    std::unique_ptr<VMemResFile> fFile;

public:
    xVergoStyleSheets styleSheets;
};

// ---- Copying ----

xVergoFormat GetFirstFormat(const xVergoEngine& inText, const xVergoTextRange& inRange) {
    xVergoFormat format = inRange.before;
    for (xVergoTextCursor cursor = inText.Walk(inRange.paragraphDataStart, inRange.dataStart);
         cursor.Next() && cursor.IsProperty() && !IsCharacterProperty(cursor.GetTag());)
        format.Apply(cursor.GetTag(), cursor.GetValue());
    format.properties.CopyCharacter(inText.GetFirstCharacterProperties(inRange));
    return format;
}

// Answers the place behind the last return or break, or 0 when there is neither: for "ab", a
// return and "cd" that is 3. Breaks are objects and not text, so they are looked for separately.
static size_t FindLastParagraph(std::u16string_view inText) {
    size_t start = 0;
    for (xVergoTextCursor cursor(inText); cursor.Next();) {
        if (cursor.IsObject() && IsBreakTag(cursor.GetTag())) start = size_t(cursor.GetEnd());
        const size_t found = cursor.IsText() ? cursor.GetText().rfind(kReturn) : std::u16string_view::npos;
        if (found != std::u16string_view::npos) start = size_t(cursor.GetPosition()) + found + 1;
    }
    return start;
}

namespace {

struct ExportedText {
    std::u16string text;
    xVergoFormat first, last; // in force at its ends
};

} // namespace

// Character formatting that stands before the first character is in force there; behind the last it says nothing. A
// paragraph of which only the beginning is exported keeps its formatting to itself.
static ExportedText GetExportedText(const xVergoEngine& inText, const xVergoTextRange& inRange) {
    const std::u16string data(inText.GetData(inRange.dataStart, inRange.dataEnd));
    // At the very end of the text the last paragraph is there to its end, so lastParagraph becomes
    // the size of the data and no paragraph property is held back. Otherwise those from
    // lastParagraph on are left out.
    const bool endsText = inRange.end == inText.GetNbChars() && !inRange.endsParagraph;
    const size_t lastParagraph = endsText ? data.size() : FindLastParagraph(data);

    ExportedText exported{{}, GetFirstFormat(inText, inRange), {}};
    exported.last = exported.first;
    // Properties wait here until a character or an object follows them. Those ahead of the first
    // one are dropped, because exported.first speaks for the start. exported.last takes in just
    // what is written, so it stays in step with the exported text.
    std::vector<std::pair<int32_t, int32_t>> pending;
    bool isFirst = true;
    for (xVergoTextCursor cursor(data); cursor.Next();) {
        const auto position = size_t(cursor.GetPosition());
        if (cursor.IsProperty()) {
            if (IsCharacterProperty(cursor.GetTag()) || position < lastParagraph)
                pending.emplace_back(cursor.GetTag(), cursor.GetValue());
            continue;
        }
        if (!std::exchange(isFirst, false))
            for (const auto& [id, value] : pending) {
                exported.last.Apply(id, value);
                AppendProperty(exported.text, id, value);
            }
        pending.clear();
        exported.text.append(data, position, size_t(cursor.GetEnd()) - position);
    }
    return exported;
}

// The place behind a return, counted from 1; 0 when there are fewer.
static size_t FindReturn(std::u16string_view inText, int32_t inNumber) {
    // A number of 0, from a range without paragraph ends, drops below 0 at the first return and
    // never meets the comparison, so the answer is 0 as well.
    for (xVergoTextCursor cursor(inText); cursor.Next();) {
        if (!cursor.IsText()) continue;
        const std::u16string_view text = cursor.GetText();
        for (size_t at = text.find(kReturn); at != text.npos; at = text.find(kReturn, at + 1))
            if (--inNumber == 0) return size_t(cursor.GetPosition()) + at + 1;
    }
    return 0;
}

std::vector<uint8_t> ExportNative(xVergoDocument& inDocument, const xVergoTextRange& inRange) {
    const ExportedText exported = GetExportedText(inDocument.GetEngine(), inRange);

    TravellingStyleSheets travelling(inDocument.GetFonts());
    // Adds a style sheet once and under the number it has in this document, so that the numbers in
    // the exported text still lead to it. The default isn't added, and one that can't be loaded is
    // passed over.
    const auto add = [&](int32_t inID) {
        const auto id = int16_t(inID);
        xVergoStyleSheet styleSheet;
        VText name;
        if (id == xVergoStyleSheets::kDefault || travelling.styleSheets.FindStyleSheetIndex(id) > 0) return;
        if (!inDocument.GetStyleSheets().LoadResource(id, styleSheet)) return;
        inDocument.GetStyleSheets().GetStyleSheetName(id, name, false);
        travelling.styleSheets.AddResource(styleSheet, name, id);
    };
    add(exported.first.properties.GetProperty(PROP_STYLE_SHEET));
    for (xVergoTextCursor cursor(exported.text); cursor.Next();)
        if (cursor.IsProperty() && cursor.GetTag() == PROP_STYLE_SHEET) add(cursor.GetValue());

    return WriteToMemory([&](VStream& stream) {
        const std::vector<uint8_t> data = EncodeExchangeText(exported.text);
        const int32_t paragraphEnds = inRange.paragraphEnds;
        stream.PutLong(int32_t(kTextTag));
        stream.PutLong(inRange.GetLength());
        stream.PutLong(paragraphEnds);
        // Two places in the text, behind its first return and behind the one numbered
        // paragraphEnds, measured in its encoded form and not in characters.
        for (const int32_t number : {1, paragraphEnds}) {
            const std::u16string_view text = exported.text;
            stream.PutLong(int32_t(EncodeExchangeText(text.substr(0, FindReturn(text, number))).size()));
        }
        inDocument.GetFonts().Write(stream);
        exported.first.properties.Write(stream);
        exported.last.properties.Write(stream);
        exported.first.tabs.Write(stream);
        exported.last.tabs.Write(stream);
        travelling.Write(stream);
        stream.PutLong(int32_t(data.size()));
        stream.PutData(data.data(), uint32_t(data.size()));
    });
}

// ---- Pasting ----

namespace {

struct ReceivedText {
    std::u16string text;
    xVergoFormat first;         // in force at its start
    bool hasParagraphs = false; // which bring their own formatting
    // End, itself not included, of the character properties that MakeStart puts ahead of the text.
    // Data of the old form stop at PROP_STYLE_SHEET.
    int32_t characterProperties = kCharacterProperties;
};

// Gives fonts and style sheets the numbers that they have in the receiving document, where they are added when they are
// new. What the data don't hold becomes the default.
class NumberMapper {
public:
    NumberMapper(xVergoDocument& ioDocument, const xVergoFontTable& inFonts, const xVergoStyleSheets& inStyleSheets)
        : fDocument(ioDocument), fFonts(inFonts), fStyleSheets(inStyleSheets) {}

    int32_t Map(int32_t inID, int32_t inValue) {
        if (inID != PROP_FONT && inID != PROP_STYLE_SHEET) return inValue;
        // Each pair of property and old number is worked out once, and later uses take the answer
        // from the map. The 1 only fills the place until then.
        const auto [known, isNew] = fNumbers.try_emplace({inID, inValue}, 1);
        if (isNew) known->second = inID == PROP_FONT ? MapFont(inValue) : MapStyleSheet(int16_t(inValue));
        return known->second;
    }

    std::u16string Map(std::u16string_view inText) {
        std::u16string text;
        text.reserve(inText.size());
        for (xVergoTextCursor cursor(inText); cursor.Next();)
            if (cursor.IsProperty())
                AppendProperty(text, cursor.GetTag(), Map(cursor.GetTag(), cursor.GetValue()));
            else
                text += inText.substr(size_t(cursor.GetPosition()), size_t(cursor.GetEnd() - cursor.GetPosition()));
        return text;
    }

private:
    int32_t MapFont(int32_t inNumber) {
        VText name;
        fFonts.GetFontName(inNumber, name);
        return name.IsEmpty() ? 1 : fDocument.GetFonts().GetFontNumber(name);
    }

    int32_t MapStyleSheet(int16_t inID) {
        xVergoStyleSheet styleSheet;
        VText name;
        if (!fStyleSheets.LoadResource(inID, styleSheet)) return xVergoStyleSheets::kDefault;
        fStyleSheets.GetStyleSheetName(inID, name, false);
        // What was the default where the text came from must not arrive here with that mark.
        styleSheet.isDefault = false;
        const int16_t id = fDocument.GetStyleSheets().FindOrAdd(styleSheet, name);
        return id == -1 ? xVergoStyleSheets::kDefault : id;
    }

    xVergoDocument& fDocument;
    const xVergoFontTable& fFonts;
    const xVergoStyleSheets& fStyleSheets;
    std::map<std::pair<int32_t, int32_t>, int32_t> fNumbers;
};

} // namespace

static bool ReadExchangeData(VStream& ioStream, xVergoDocument& ioDocument, ReceivedText& outReceived) {
    xVergoByteOrder order;
    const bool isNew = ReadTag(ioStream, kTextTag, order);
    if (!isNew) {
        ioStream.DoSetPos(0);
        if (!ReadTag(ioStream, kOldTag, order)) return false;
        outReceived.characterProperties = PROP_STYLE_SHEET;
    }
    // Counts and places aren't used here, except for whether there are paragraph ends, but they
    // must be read: only their order tells the fields apart. The same goes for lastProperties and
    // lastTabs.
    ioStream.GetLong(); // characters
    outReceived.hasParagraphs = ioStream.GetLong() > 0;
    ioStream.GetLong(); // places of returns
    ioStream.GetLong();

    xVergoFontTable fonts(VStr<1>{});
    xVergoProperties lastProperties;
    xVergoTabs lastTabs;
    xVergoFormat& first = outReceived.first;
    if (!fonts.Read(ioStream) || !first.properties.Read(ioStream) || !lastProperties.Read(ioStream) ||
        !first.tabs.Read(ioStream) || !lastTabs.Read(ioStream))
        return false;
    const TravellingStyleSheets travelling(ioDocument.GetFonts(), isNew ? ioStream.GetBlock() : 0);

    const auto size = uint32_t(ioStream.GetLong());
    // Checked before memory is taken for the data. A negative size becomes a huge unsigned number
    // and is caught the same way.
    if (ioStream.GetLastError() || size > ioStream.GetRemaining()) return false;
    std::vector<uint8_t> data(size);
    uint32_t count = size;
    ioStream.GetData(data.data(), count);
    const std::optional<std::u16string> text = DecodeExchangeText(data, order);
    if (!text) return false;

    // Mapping may add style sheets to the document, so it waits until the data can't be refused
    // any more.
    NumberMapper mapper(ioDocument, fonts, travelling.styleSheets);
    outReceived.text = mapper.Map(*text);
    for (const int32_t id : {PROP_FONT, PROP_STYLE_SHEET})
        first.properties.SetProperty(id, mapper.Map(id, first.properties.GetProperty(id)));
    return true;
}

// The blocks that give a text's start the formatting it had.
static std::u16string MakeStart(const ReceivedText& inReceived, const xVergoTabs& inTabsBefore) {
    std::u16string blocks;
    const auto append = [&](int32_t inFirstID, int32_t inEndID) {
        for (int32_t id = inFirstID; id < inEndID; id++)
            AppendProperty(blocks, id, inReceived.first.properties.GetProperty(id));
    };
    if (inReceived.hasParagraphs) {
        append(kFirstParagraphProperty, kEndOfParagraphProperties);
        // The text would otherwise inherit the tabs of the place where it lands. Removals must
        // come before the received tabs, since both may have the same position: with 100 and 200
        // before, and 200 and 300 received, 100 goes while 200 and 300 stay.
        for (const xVergoTab& tab : inTabsBefore.GetStored())
            AppendProperty(blocks, PROP_TAB, xVergoTab{tab.position, 0, xVergoTab::kRemoved}.ToValue());
        for (const xVergoTab& tab : inReceived.first.tabs.GetStored()) AppendProperty(blocks, PROP_TAB, tab.ToValue());
    }
    append(0, inReceived.characterProperties);
    return blocks;
}

// The typing format is noted before the insertion can change it. When the selection then ends in
// an empty last paragraph right below a table row, that paragraph is given the noted format.
int32_t InsertReceived(xVergoEngine& ioText, std::u16string_view inText) {
    const xVergoFormat before = ioText.GetSelectedCharacters().typing;
    if (const int32_t error = ioText.Insert(inText)) return error;
    const int32_t end = ioText.GetNbChars();
    const bool isBelow = ioText.GetSelectionEnd() == end && ioText.DescribeCharacters(end, end).paragraphStart == end;
    return isBelow && xVergoRow::FindAt(ioText, end - 1) ? ioText.FormatParagraph(end, before) : int32_t(kDone);
}

// The data are read to the end before the text is touched, so unreadable data delete nothing.
// Deletion, paragraph formatting and insertion are one undo action. MakeStart comes after the
// first two, as it needs the tabs in force at the place by then.
int32_t ImportNative(xVergoDocument& ioDocument, std::span<const uint8_t> inData, bool inWithParagraph,
                     bool inComputed) {
    ReceivedText received;
    const auto read = [&](VStream& stream) { return ReadExchangeData(stream, ioDocument, received); };
    if (!ReadFromMemory(inData, read)) return kNotExchangeData;

    xVergoEngine& engine = ioDocument.GetEngine();
    if (inComputed) RecomputeObjects(received.text, engine.GetOwner(), false);
    return engine.WithUndo(kInsertAction, 0, [&] {
        const int32_t error = engine.DeleteSelection();
        if (!error && inWithParagraph) engine.FormatParagraph(engine.GetSelectionStart(), received.first);
        return error ? error : InsertReceived(engine, MakeStart(received, engine.GetCurrentTabs()) + received.text);
    });
}

// ---- Rulers ----

std::vector<uint8_t> ExportRuler(const xVergoEngine& inText) {
    return WriteToMemory([&](VStream& stream) {
        inText.GetTypingProperties().Write(stream);
        inText.GetCurrentTabs().Write(stream);
    });
}

int32_t ImportRuler(xVergoEngine& ioText, std::span<const uint8_t> inData) {
    xVergoFormat ruler;
    const auto read = [&](VStream& stream) { return ruler.properties.Read(stream) && ruler.tabs.Read(stream); };
    if (!ReadFromMemory(inData, read)) return kNotExchangeData;
    return ioText.WithUndo(kStyleAction, 0, [&] {
        int32_t error = kDone;
        // The character properties that came along are passed over. The first error ends the loop,
        // and the tabs are then left alone.
        for (int32_t id = kFirstParagraphProperty; id < kEndOfParagraphProperties && !error; id++)
            error = ioText.SetProperty(id, ruler.properties.GetProperty(id));
        return error ? error : ioText.SetTabs(ruler.tabs);
    });
}
