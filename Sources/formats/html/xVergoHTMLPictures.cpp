// The pictures of a page. Nothing is fetched from a network.
#include "Platform/text/Unicode.h"
#include "formats/html/xVergoImportHTML.h"
#include "formats/xVergoFormatData.h"
#include "formats/xVergoFormatPictures.h"
#include "text/xVergoTextPictures.h"

#include <algorithm>
#include <array>

using namespace oldpack;

static std::string DecodeBase64(std::string_view inText) {
    constexpr std::string_view digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::array<uint8_t, 256> values;
    // 64 marks what is no digit, as digits have the values 0 to 63.
    values.fill(64);
    for (size_t i = 0; i < digits.size(); i++) values[uint8_t(digits[i])] = uint8_t(i);
    std::string bytes;
    uint32_t bits = 0;
    int32_t count = 0;
    for (const char c : inText) {
        if (c == '=') break;
        if (values[uint8_t(c)] == 64) continue; // white space
        bits = bits << 6 | values[uint8_t(c)];
        count += 6;
        if (count < 8) continue;
        count -= 8;
        // Bits written before are still above these eight, and the cast cuts them off. "TW" gives
        // 19 and 22, so bits is 1238 with a count of 12; shifted by the 4 that are left it is 77,
        // an "M". Fewer than eight bits at the end are dropped.
        bytes += char(bits >> count);
    }
    return bytes;
}

// A picture that a page names: within the address itself, or the path of a file.
static std::shared_ptr<VImageData> ReadPicture(std::u16string_view inAddress, xVergoLinkedPictures& ioLinked) {
    const std::string address = platform::ToUTF8(inAddress);
    if (!EqualsHTMLName(inAddress.substr(0, 5), "data:"))
        return ioLinked.Read(std::string_view(address).substr(0, address.find_first_of("?#")));
    // Without a comma the last character takes its place, which leaves the data empty. The address
    // has at least the five characters compared above.
    const size_t comma = std::min(address.find(','), address.size() - 1);
    const std::string data = DecodePercents(std::string_view(address).substr(comma + 1));
    return MakeFormatPicture(address.substr(0, comma).ends_with(";base64") ? DecodeBase64(data) : data, kHostImage);
}

void xVergoImportHTML::ParseImage() {
    const auto image = ReadPicture(fScanner.GetAttributeValue("src").value_or(u""), fLinkedPictures);
    if (!image) return;
    const int32_t width = image->GetWidth(), height = image->GetHeight();
    if (width <= 0 || height <= 0) return; // nobody can draw it

    const auto getSize = [this](std::string_view attribute) {
        // A percentage counts as not given, since 0 is filled in below.
        const bool isPart = fScanner.GetAttributeValue(attribute).value_or(u"").find(u'%') != std::u16string::npos;
        return isPart ? 0 : std::clamp<int32_t>(GetNumber(attribute).value_or(0), 0, INT16_MAX);
    };
    xVergoPictureInfo info{.width = getSize("width"), .height = getSize("height")};
    const auto scale = [](int32_t size, int32_t to, int32_t from) {
        return int32_t(std::clamp<int64_t>(int64_t(size) * to / from, 1, INT16_MAX));
    };
    // A side that is not given follows the other in proportion: 400 by 300 with a height of 150
    // gets a width of 400 * 150 / 300 = 200. With neither, the picture keeps its own size. The
    // divisions rely on the check for sizes of 0 above.
    if (!info.width) info.width = info.height ? scale(width, info.height, height) : width;
    if (!info.height) info.height = scale(height, info.width, width);
    if (const std::u16string block = StoreTextPicture(*image, info); !block.empty()) AppendBlock(block);
}
