/*
 * Takes what is left of a stream into a string, and turns percent signs with two hex digits in an
 * address back into bytes.
 */
#include "formats/xVergoFormatData.h"

std::optional<std::string> ReadRest(oldpack::VStream& ioStream) {
    if (ioStream.GetLastError()) return {};
    std::string data(ioStream.GetRemaining(), '\0');
    auto size = uint32_t(data.size());
    if (size > 0 && ioStream.GetData(data.data(), size)) return {};
    data.resize(size);
    return data;
}

std::string DecodePercents(std::string_view inAddress) {
    std::string text;
    for (size_t i = 0; i < inAddress.size(); i++) {
        const auto digit = [&](size_t at) { return at < inAddress.size() ? GetHexDigit(uint8_t(inAddress[at])) : -1; };
        // A percent sign without two hex digits behind it stays as it stands: "5%" is kept, "%41"
        // gives "A".
        if (inAddress[i] != '%' || digit(i + 1) < 0 || digit(i + 2) < 0) {
            text += inAddress[i];
            continue;
        }
        text += char(digit(i + 1) << 4 | digit(i + 2));
        i += 2;
    }
    return text;
}
