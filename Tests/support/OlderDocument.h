// Documents of the older format, as Python packs them: MakeOlderDocument("document(para('text'))").
#pragma once

#include "support/RunCommand.h"

#include <cstdint>
#include <string>
#include <vector>

// A chunk is a tag, a length and its data, and odd data gets a zero byte that the length leaves
// out: 'abc' under TEXT gives length 3 and 12 bytes in all. A form is a chunk whose data starts
// with a second tag. Tags are packed as integers, so the order '<' turns FORM into MROF.
inline constexpr char kOlderFormat[] = R"(
from struct import pack
def word(*n): return pack(o + str(len(n)) + 'h', *n)
def text(s, room): return bytes([len(s)]) + s.encode('mac_roman').ljust(room - 1, b'\0')
def chunk(tag, data): return pack(o + 'II', int.from_bytes(tag.encode(), 'big'), len(data)) + data + bytes(len(data) % 2)
def form(tag, *chunks): return chunk('FORM', pack(o + 'I', int.from_bytes(tag.encode(), 'big')) + b''.join(chunks))
def run(font, size, face, color, start): return word(font) + bytes([size, face, 0, *color]) + word(start)
def para(s, *runs): return form('PARA', chunk('PARA', bytes(4)), chunk('TEXT', s.encode('mac_roman')), chunk('STYL', b''.join(runs)))
def ruler(left, first, right, alignment, spacing, *tabs):
    return form('PARA', chunk('PARA', b'\0\0\0\2' + word(left, first, right) + bytes([alignment, spacing, len(tabs), 0]) + word(*tabs)))
def picture(number, width=0, height=0): return form('PARA', chunk('PARA', b'\0\0\0\1' + word(0, 0, height, width, 20) + bytes(6) + pack(o + 'i', number)))
def mark(paragraph, start, end, name, stays=0):
    return chunk('MARK', word(paragraph, start, 0, end) + text(name, 129) + text('', 65) + word(0, 0) + pack(o + 'ii', stays, 0) + run(21, 9, 2, (0, 0, 0), 0))
fonts = form('FNTS', chunk('FNTS', word(21) + text('Nowhere Sans', 13)))
styles = form('STLS', chunk('STLS', word(21) + bytes([0, 1, 2, 3, 14, 1, 0]) + text('Title', 33)))
settings = chunk('DOCU', bytes(29) + bytes(docu))
paper = chunk('PRNT', bytes(8) + word(0, 0, 700, 500) + word(-40, -30, 760, 570))
def document(*parts): return form('QVRT', settings, paper, fonts, styles, *parts)
)";

// inContent is a Python expression over the functions above; inSettings is a list of byte values,
// such as "1, 0", that follow the 29 zero bytes in DOCU.
inline std::vector<uint8_t> MakeOlderDocument(const std::string& inContent, char inOrder = '>',
                                              const std::string& inSettings = "") {
    // o and docu have to come before the script, which uses both as it builds settings.
    return GetBytesFromPython("o, docu = '" + std::string(1, inOrder) + "', [" + inSettings + "]" + kOlderFormat +
                              "\nprint((" + inContent + ").hex())");
}
