/*
 * Takes apart a file of nested chunks, each with a tag, a size and data, and sorts them into
 * paragraphs, fonts, style sheets, marks and the settings around them. FindForm finds where the
 * form begins and its byte order, ForEachChunk walks through one level, and ReadForm uses it for
 * the outer form and again for the forms within. Records are read through xVergoV2fields, which
 * gives zeros and empty texts once its bytes run out, so a short record fills its last fields with
 * nothing instead of failing.
 */
#include "formats/native/xVergoV2chunks.h"

#include "Platform/Bytes.h"
#include "Platform/text/Unicode.h"
#include "text/xVergoResults.h"

#include <algorithm>
#include <optional>

using namespace oldpack;

// ---- Fields ----

xVergoBytes xVergoV2fields::Get(size_t inCount) {
    // Near the end this gives fewer bytes than asked for, and later calls give none.
    const xVergoBytes bytes = fBytes.first(std::min(inCount, fBytes.size()));
    fBytes = fBytes.subspan(bytes.size());
    return bytes;
}

uint8_t xVergoV2fields::GetByte() {
    const xVergoBytes byte = Get(1);
    return byte.empty() ? 0 : byte[0];
}

int16_t xVergoV2fields::GetWord() {
    const xVergoBytes bytes = Get(2);
    // A single byte left over gives 0 and is used up.
    if (bytes.size() < 2) return 0;
    const uint16_t word = platform::GetU16(bytes.data());
    return int16_t(fSwapped ? __builtin_bswap16(word) : word);
}

int32_t xVergoV2fields::GetLong() {
    const xVergoBytes bytes = Get(4);
    if (bytes.size() < 4) return 0;
    const uint32_t number = platform::GetU32(bytes.data());
    return int32_t(fSwapped ? __builtin_bswap32(number) : number);
}

std::u16string ToText(xVergoBytes inBytes) {
    return platform::FromMacRoman({reinterpret_cast<const char*>(inBytes.data()), inBytes.size()});
}

std::u16string xVergoV2fields::GetText(size_t inSize) {
    xVergoBytes room = Get(inSize);
    if (room.empty()) return {};
    // The first byte of the room is the length, so a room of 33 holds up to 32 characters, and a
    // length of 40 is cut to 32. The fields move on by the whole room, however short the text.
    return ToText(room.subspan(1, std::min<size_t>(room[0], room.size() - 1)));
}

// ---- Chunks ----

namespace {
struct Chunk {
    VCode tag;
    xVergoBytes data;
};
} // namespace

// Calls inVisit for each chunk of a form. False when one doesn't fit into it, or is refused.
template <typename Visit>
static bool ForEachChunk(xVergoBytes inForm, bool inSwapped, Visit inVisit) {
    constexpr size_t head = 8;
    // Fewer than 8 bytes at the end can't be a chunk and are ignored.
    while (inForm.size() >= head) {
        xVergoV2fields fields(inForm, inSwapped);
        const auto tag = VCode(fields.GetLong());
        const auto size = uint32_t(fields.GetLong());
        // Compared with what is left behind the head, so a huge size can't overflow a sum.
        if (size > inForm.size() - head) return false;
        if (!inVisit(Chunk{tag, inForm.subspan(head, size)})) return false;
        // A chunk of odd size is followed by a filling byte: size 5 takes 8 + 5 + 1 = 14 bytes.
        // The last chunk may lack it, hence the limit.
        inForm = inForm.subspan(std::min<size_t>(inForm.size(), head + size + size % 2));
    }
    return true;
}

// Reads in the order of the file and leaves ioFields behind the face, where ReadMark goes on.
void xVergoV2face::Read(xVergoV2fields& ioFields) {
    font = ioFields.GetWord();
    size = ioFields.GetByte();
    style = ioFields.GetByte();
    ioFields.GetByte();
    for (uint8_t& part : color) part = ioFields.GetByte();
}

// Here the colour stands before size and style, so xVergoV2face::Read can't be used.
static xVergoV2styleSheet ReadStyleSheet(xVergoV2fields inFields) {
    xVergoV2styleSheet styleSheet;
    styleSheet.face.font = inFields.GetWord();
    inFields.GetByte();
    for (uint8_t& part : styleSheet.face.color) part = inFields.GetByte();
    styleSheet.face.size = inFields.GetByte();
    styleSheet.face.style = inFields.GetByte();
    inFields.GetByte();
    styleSheet.name = inFields.GetText(33);
    return styleSheet;
}

static xVergoV2mark ReadMark(xVergoV2fields inFields) {
    xVergoV2mark mark;
    // Positions have no sign in the file: 40000 arrives as -25536 and is turned back.
    mark.paragraph = uint16_t(inFields.GetWord());
    mark.start = uint16_t(inFields.GetWord());
    inFields.GetWord();
    mark.end = uint16_t(inFields.GetWord());
    mark.name = inFields.GetText(129);
    // These 65 bytes have two meanings. With a length above 0 they are a text; with 0 the byte
    // behind it is a number, so 0 and 3 give an empty format and numberedFormat 3.
    const xVergoBytes format = inFields.Get(65);
    mark.format = xVergoV2fields(format, false).GetText(format.size());
    mark.numberedFormat = mark.format.empty() && format.size() > 1 ? format[1] : 0;
    mark.table = inFields.GetWord();
    mark.field = inFields.GetWord();
    mark.stays = inFields.GetLong() != 0;
    inFields.GetLong();
    mark.face.Read(inFields);
    inFields.GetWord(); // where the face begins
    // All that is behind the fixed fields, so this has to be read last.
    mark.reference = inFields.GetRest();
    return mark;
}

// ---- Documents ----

constexpr VCode kForm = "FORM"_code;

// It may stand behind other data, whose length is their first word.
static std::optional<xVergoBytes> FindForm(xVergoBytes inData, bool& ioSwapped) {
    for (size_t start = 0; start < inData.size();) {
        xVergoV2fields fields(inData.subspan(start), ioSwapped);
        const auto tag = VCode(fields.GetLong());
        if (tag == kForm || tag == __builtin_bswap32(kForm)) {
            // Turns the caller's assumption round when the tag reads backwards; all later fields
            // depend on it.
            ioSwapped ^= tag != kForm;
            // Begins behind the tag, with the size of the form.
            return inData.subspan(start + sizeof tag);
        }
        // Read from the start of the data each time, though only the first step uses it. A lead-in
        // of 0x12345 bytes is found by way of 0x2345, then steps of 0x10000.
        const auto leadIn = uint16_t(xVergoV2fields(inData, ioSwapped).GetWord());
        start += start == 0 && leadIn ? leadIn : 0x10000;
    }
    return std::nullopt;
}

int32_t xVergoV2document::Read(xVergoBytes inData, bool& ioSwapped) {
    const std::optional<xVergoBytes> form = FindForm(inData, ioSwapped);
    if (!form) return kWrongKind;
    xVergoV2fields fields(*form, ioSwapped);
    const auto size = uint32_t(fields.GetLong());
    if (VCode(fields.GetLong()) != "QVRT"_code) return kWrongKind;
    constexpr uint32_t type = 4;
    const xVergoBytes chunks = fields.Get(size - type);
    // The size includes the 4 bytes of the type, so 100 needs 96 bytes of chunks. Below 4 the
    // difference wraps round, but Get gives no more than there is and the first test refuses it.
    // What was read before a damaged chunk stays in the members.
    return size >= type && chunks.size() == size - type && ReadForm(chunks, ioSwapped) ? kDone : kDamaged;
}

bool xVergoV2document::ReadForm(xVergoBytes inForm, bool inSwapped) {
    const auto readPart = [&](const Chunk& part) {
        const auto type = VCode(xVergoV2fields(part.data, inSwapped).GetLong());
        // Added before its chunks are read, so a paragraph without any still counts, and the parts
        // below go to the last one.
        if (type == "PARA"_code) paragraphs.emplace_back();
        // The chunks follow the 4 bytes of the type; a shorter part has none.
        return ForEachChunk(part.data.subspan(std::min<size_t>(part.data.size(), 4)), inSwapped,
                            [&](const Chunk& chunk) {
                                xVergoV2fields fields(chunk.data, inSwapped);
                                if (type == "PARA"_code) {
                                    xVergoV2paragraph& paragraph = paragraphs.back();
                                    if (chunk.tag == "PARA"_code) paragraph.record = chunk.data;
                                    if (chunk.tag == "TEXT"_code) paragraph.text = chunk.data;
                                    if (chunk.tag == "STYL"_code) paragraph.runs = chunk.data;
                                    if (chunk.tag == "PICT"_code) paragraph.picture = chunk.data;
                                } else if (type != chunk.tag) {
                                    // Outside paragraphs only the chunk named like its form is
                                    // used, and others are passed over.
                                    return true;
                                } else if (type == "FNTS"_code) {
                                    const int16_t number = fields.GetWord();
                                    fonts.push_back({number, fields.GetText(256)});
                                } else if (type == "STLS"_code) {
                                    styleSheets.push_back(ReadStyleSheet(fields));
                                } else if (type == "MARK"_code) {
                                    marks.push_back(ReadMark(fields));
                                }
                                return true;
                            });
    };
    return ForEachChunk(inForm, inSwapped, [&](const Chunk& chunk) {
        // A damaged inner form ends the outer walk too.
        if (chunk.tag == kForm) return readPart(chunk);
        // A second chunk of one of these tags replaces the first, while fonts, style sheets and
        // marks add up. Unknown tags are accepted.
        if (chunk.tag == "DOCU"_code) settings = chunk.data;
        if (chunk.tag == "PRNT"_code) print = chunk.data;
        if (chunk.tag == "HIDR"_code) header = chunk.data;
        if (chunk.tag == "FUTR"_code) footer = chunk.data;
        return true;
    });
}
