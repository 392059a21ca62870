// The pictures of a page. Nothing is fetched from a network, and no path leads out of the page's folder.
#include "Platform/text/Unicode.h"
#include "formats/html/xVergoImportHTML.h"
#include "formats/xVergoFormatData.h"
#include "formats/xVergoFormatPictures.h"
#include "text/xVergoTextPictures.h"

#include <algorithm>
#include <array>
#include <filesystem>

using namespace oldpack;

constexpr uint64_t kLargestPicture = 1 << 28;

static std::string DecodePercents(std::string_view inText) {
    std::string text;
    for (size_t i = 0; i < inText.size(); i++) {
        const auto digit = [&](size_t at) { return at < inText.size() ? GetHexDigit(uint8_t(inText[at])) : -1; };
        if (inText[i] != '%' || digit(i + 1) < 0 || digit(i + 2) < 0) {
            text += inText[i];
            continue;
        }
        text += char(digit(i + 1) << 4 | digit(i + 2));
        i += 2;
    }
    return text;
}

static std::string DecodeBase64(std::string_view inText) {
    constexpr std::string_view digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::array<uint8_t, 256> values;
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
        bytes += char(bits >> count);
    }
    return bytes;
}

static std::string ReadFileBelow(const std::string& inPath, const platform::FileRef& inFolder) {
    namespace fs = std::filesystem;
    std::error_code error;
    const fs::path folder = fs::canonical(inFolder.Path(), error);
    if (error || !inFolder.IsSet()) return {};
    const fs::path path = fs::canonical(folder / inPath, error); // without links that would lead elsewhere
    if (error || std::ranges::mismatch(folder, path).in1 != folder.end()) return {};
    if (!fs::is_regular_file(path, error) || fs::file_size(path, error) > kLargestPicture) return {};
    std::string bytes;
    return platform::ReadWholeFile(platform::FileRef(path.string()), bytes) ? std::string() : bytes;
}

std::string ReadHTMLPicture(std::u16string_view inAddress, const platform::FileRef& inFolder) {
    std::string address = platform::ToUTF8(inAddress);
    if (EqualsHTMLName(inAddress.substr(0, 5), "data:")) {
        const size_t comma = std::min(address.find(','), address.size() - 1);
        const std::string data = DecodePercents(std::string_view(address).substr(comma + 1));
        return address.substr(0, comma).ends_with(";base64") ? DecodeBase64(data) : data;
    }
    if (EqualsHTMLName(inAddress.substr(0, 7), "file://")) address.erase(0, 7);
    return ReadFileBelow(DecodePercents(std::string_view(address).substr(0, address.find_first_of("?#"))), inFolder);
}

void xVergoImportHTML::ParseImage() {
    const auto image = MakeFormatPicture(
        ReadHTMLPicture(fScanner.GetAttributeValue("src").value_or(u""), fSettings.folder), kHostImage);
    if (!image) return;
    const int32_t width = image->GetWidth(), height = image->GetHeight();
    if (width <= 0 || height <= 0) return; // nobody can draw it

    const auto getSize = [this](std::string_view attribute) {
        const bool isPart = fScanner.GetAttributeValue(attribute).value_or(u"").find(u'%') != std::u16string::npos;
        return isPart ? 0 : std::clamp<int32_t>(GetNumber(attribute).value_or(0), 0, INT16_MAX);
    };
    xVergoPictureInfo info{.width = getSize("width"), .height = getSize("height")};
    const auto scale = [](int32_t size, int32_t to, int32_t from) {
        return int32_t(std::clamp<int64_t>(int64_t(size) * to / from, 1, INT16_MAX));
    };
    if (!info.width) info.width = info.height ? scale(width, info.height, height) : width;
    if (!info.height) info.height = scale(height, info.width, width);
    if (const std::u16string block = StoreTextPicture(*image, info); !block.empty()) AppendBlock(block);
}
