/*
 * Builds three streams that describe a Word document, each returned as a string of bytes. The two
 * summaries take the same path: a list of properties goes through MakeSection, which writes the
 * values behind a table of their offsets, and MakePropertyStream puts the sections behind a common
 * head. Offsets count from the start of the section in the first and from that of the stream in
 * the second. WriteCompObj takes nothing from the document.
 */
#include "formats/word/xVergoWordSummary.h"

#include "formats/word/xVergoWordBytes.h"

using namespace oldpack;

// ---- Texts ----

static std::string ToMacRoman(const VString& inText) {
    const VMacStr<254> text(inText);
    const StStringChars chars(text);
    return {reinterpret_cast<const char*>(chars.Bytes()), size_t(text.GetLength())};
}

static void WriteText(xVergoWordBytes& ioData, std::string_view inText) { // with its length and a zero behind it
    // The zero is counted: "Title" has a length of 6.
    ioData.Long(uint32_t(inText.size() + 1));
    ioData.Data(inText);
    ioData.Byte(0);
}

// ---- Properties ----

enum PropertyType : uint32_t {
    kInteger16 = 2,
    kInteger32 = 3,
    kBoolean = 11,
    kText = 30,
    kFileTime = 64,
    kBlob = 65,
    kTexts = 0x101E,
    kVariants = 0x100C,
    kDictionary = 0, // has no type
};

struct SummaryProperty {
    uint32_t id;
    PropertyType type;
    uint32_t number = 0;
    std::string text = {}; // or what stands in place of a number
};

static void WriteValue(xVergoWordBytes& ioData, const SummaryProperty& inProperty) {
    if (inProperty.type != kDictionary) ioData.Long(inProperty.type);
    switch (inProperty.type) {
    case kText:
        WriteText(ioData, inProperty.text);
        // The zeros bring the value to a multiple of 4 and are not in its length. The text "1"
        // takes 2 bytes with its own zero and gets 2 more.
        ioData.Data(std::string(4 - (inProperty.text.size() + 1) % 4, '\0'));
        break;
    case kFileTime: ioData.Long8(inProperty.number); break;
    case kBlob:
    case kTexts:
    case kVariants:
    case kDictionary: ioData.Data(inProperty.text); break;
    // Short integers and booleans take 4 bytes too, which spares them padding.
    default: ioData.Long(inProperty.number); break;
    }
}

static std::string MakeSection(std::span<const SummaryProperty> inProperties) {
    constexpr uint32_t head = 8, entry = 8;
    xVergoWordBytes data;
    data.Long(0); // its size
    data.Long(uint32_t(inProperties.size()));
    // Room for the table is kept first, as an offset is known only when the values before it are
    // written. With two numbers, the table ends at 24 and the values lie at 24 and 32.
    data.FillTo(head + entry * inProperties.size());
    for (uint32_t i = 0; i < inProperties.size(); i++) {
        data.PutLong(head + entry * i, inProperties[i].id);
        data.PutLong(head + entry * i + 4, data.GetSize());
        WriteValue(data, inProperties[i]);
    }
    data.Align(4);
    // Set after aligning, so that the padding counts and the next section starts at a multiple of
    // 4.
    data.PutLong(0, data.GetSize());
    return data.Take();
}

struct SummarySection {
    std::string_view format; // 16 bytes
    std::string data;
};

static std::string MakePropertyStream(std::span<const SummarySection> inSections) {
    constexpr uint32_t macOS = 0x00010A03, longStream = 4096;
    xVergoWordBytes data;
    data.Word(0xFFFE);
    data.Word(0);
    data.Long(macOS);
    data.FillTo(24);
    data.Long(uint32_t(inSections.size()));
    // The head has 28 bytes so far and each section adds an entry of 20, 16 for the format and 4
    // for the offset. A single section starts at 48, the first of two at 68.
    auto place = uint32_t(data.GetSize() + 20 * inSections.size());
    for (const auto& [format, section] : inSections) {
        data.Data(format);
        data.Long(place);
        place += uint32_t(section.size());
    }
    for (const SummarySection& section : inSections) data.Data(section.data);
    // Compound files store streams below 4096 bytes apart, in small sectors; this length keeps the
    // stream out of there.
    data.FillTo(longStream);
    return data.Take();
}

constexpr uint32_t kMacRoman = 10000; // as a code page

// ---- The streams ----

std::string WriteSummary(xVergoDocument& inDocument) {
    const xVergoDocInfos& infos = inDocument.GetInfos();
    VStr<255> styleName;
    inDocument.GetStyleSheets().GetStyleSheetName(xVergoStyleSheets::kDefault, styleName, false);
    // Each entry carries its id, so they need no order by number. Those without a value get an
    // empty text or 0.
    const SummaryProperty properties[] = {
        {1, kInteger16, kMacRoman},
        {2, kText, 0, ToMacRoman(infos.title)},
        {3, kText, 0, ToMacRoman(infos.subject)},
        {4, kText, 0, ToMacRoman(infos.author)},
        {5, kText}, // keywords
        {6, kText, 0, ToMacRoman(infos.notes)},
        {7, kText, 0, ToMacRoman(styleName)},
        {8, kText, 0, "Vergo"}, // who saved it last
        {9, kText, 0, "1"},     // the revision
        {18, kText, 0, "Microsoft Word 8.0"},
        {10, kFileTime, 1}, // edited, created, saved
        {12, kFileTime, 1},
        {13, kFileTime, 1},
        {14, kInteger32, 1}, // pages, words, characters
        {15, kInteger32, 0},
        {16, kInteger32, 0},
        {19, kInteger32, 0}, // protection
    };
    // The length is given because the bytes include a zero, at which a view made from the bare
    // literal would end.
    const SummarySection section = {{"\xE0\x85\x9F\xF2\xF9\x4F\x68\x10\xAB\x91\x08\x00\x2B\x27\xB3\xD9", 16},
                                    MakeSection(properties)};
    return MakePropertyStream({&section, 1});
}

static std::string MakeTitleList(std::string_view inTitle) {
    xVergoWordBytes data;
    data.Long(1);
    WriteText(data, inTitle);
    return data.Take();
}

static std::string MakeHeadings() {
    xVergoWordBytes data;
    // Two values make one pair: a heading and how many titles in MakeTitleList belong to it.
    data.Long(2);
    data.Long(kText);
    WriteText(data, "Title");
    data.Long(kInteger32);
    data.Long(1);
    return data.Take();
}

static std::string MakeDictionary() {
    xVergoWordBytes data;
    data.Long(1);
    // The name belongs to the property with id 2 in the same section, so the two must change
    // together.
    data.Long(2);
    WriteText(data, "_PID_GUID");
    return data.Take();
}

static std::string MakeNoGUID() {
    constexpr std::u16string_view guid = u"{00000000-0000-0000-0000-000000000000}";
    xVergoWordBytes data;
    data.Long(uint32_t(2 * guid.size() + 2));
    data.Text(guid);
    data.Word(0);
    return data.Take();
}

std::string WriteDocumentSummary(xVergoDocument& inDocument) {
    const xVergoDocInfos& infos = inDocument.GetInfos();
    constexpr uint32_t version = 0x00081405;
    const SummaryProperty properties[] = {
        {1, kInteger16, kMacRoman},
        {15, kText, 0, ToMacRoman(infos.company)},
        {5, kInteger32, 1}, // lines, paragraphs, characters
        {6, kInteger32, 1},
        {17, kInteger32, 0},
        {23, kInteger32, version},
        {11, kBoolean}, // scaled, with old links, shared, with changed links
        {16, kBoolean},
        {19, kBoolean},
        {22, kBoolean},
        {13, kTexts, 0, MakeTitleList(ToMacRoman(infos.title))},
        {12, kVariants, 0, MakeHeadings()},
    };
    const SummaryProperty usersOwn[] = {
        {0, kDictionary, 0, MakeDictionary()}, {1, kInteger16, kMacRoman}, {2, kBlob, 0, MakeNoGUID()}};
    const SummarySection sections[] = {
        {{"\x02\xD5\xCD\xD5\x9C\x2E\x1B\x10\x93\x97\x08\x00\x2B\x2C\xF9\xAE", 16}, MakeSection(properties)},
        {{"\x05\xD5\xCD\xD5\x9C\x2E\x1B\x10\x93\x97\x08\x00\x2B\x2C\xF9\xAE", 16}, MakeSection(usersOwn)}};
    return MakePropertyStream(sections);
}

std::string WriteCompObj() {
    constexpr uint32_t macFormatFollows = 0xFFFFFFFE, wordFormat = 0x5736424E;
    xVergoWordBytes data;
    data.Word(1);
    data.Word(0xFFFE);
    data.Word(2);
    data.Word(1);
    data.Long(0xFFFFFFFF);
    data.Data(kWordClassID);
    WriteText(data, "Microsoft Word Document");
    // This value stands where a text would have its length and says that a format code of 4 bytes
    // follows.
    data.Long(macFormatFollows);
    data.Long(wordFormat);
    WriteText(data, "Word.Document.8");
    data.Long(0);
    return data.Take();
}
