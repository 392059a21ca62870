// The stored form of a session's settings: "XPRI", a version, and chunks, each a tag followed by its data.
#include "Platform/desktop/Settings.h"
#include "core/VStream.h"
#include "core/VTools.h"
#include "system/VPrinting.h"

#include <algorithm>

namespace oldpack {

constexpr int32_t kVersion = 3;
constexpr uint32_t kPageSize = 34;       // of the page's chunk, without its tag
constexpr VCode kColorTag = "COLR"_code; // stands last, as older readers end there

VResult VPrintSession_Root::WriteToStream(VStream& ioStream, intptr_t) const {
    ioStream.PutLong(int32_t("XPRI"_code));
    ioStream.PutLong(kVersion);
    SaveSettings(ioStream);
    return ioStream.GetLastError();
}

void VPrintSession_Root::SaveSettings(VStream& ioStream) const {
    ioStream.PutLong(int32_t("UPRI"_code));
    WritePage(ioStream);
    for (const ForeignSettings& settings : fForeign)
        if (!settings.parts.empty() && IsSamePaper(fPageSetup, fLoadedSetup)) WriteSettingsChunk(ioStream, settings);
    if (fColorMode == kColor) return;
    ioStream.PutLong(int32_t(kColorTag));
    ioStream.PutWord(fColorMode);
}

VResult VPrintSession_Root::ReadFromStream(VStream& ioStream, intptr_t) {
    ResetToDefaults();
    int16_t from = 0, to = 0;
    ioStream.GetByteOrders(from, to);
    const auto tag = VCode(ioStream.GetLong());
    if (tag == SwapBytes("XPRI"_code))
        ioStream.SetByteOrders(from == kLittleEndian ? kBigEndian : kLittleEndian, to);
    else if (tag != "XPRI"_code)
        return VE_BAD_PRINT_RECORD;
    ioStream.GetLong(); // the version tells nothing
    const VResult result = LoadSettings(ioStream);
    ioStream.SetByteOrders(from, to);
    if (result) ResetToDefaults();
    return result;
}

// The record ends with the data, or before a tag that is none of its own.
VResult VPrintSession_Root::LoadSettings(VStream& ioStream) {
    while (ioStream.GetRemaining() >= sizeof(VCode)) {
        const auto tag = VCode(ioStream.GetLong());
        const auto foreign = std::ranges::find(fForeign, tag, &ForeignSettings::tag);
        if (tag == "UPRI"_code) {
            if (const VResult error = ReadPage(ioStream)) return error;
        } else if (tag == kColorTag) {
            SetColorMode(ioStream.GetWord());
        } else if (foreign == fForeign.end()) {
            return ioStream.DoMovePos(-int64_t(sizeof tag));
        } else if (!ReadSettingsChunk(ioStream, *foreign)) {
            foreign->parts.clear();
            break; // the page is still good
        }
    }
    const VResult error = ioStream.GetLastError();
    return error == VE_STREAM_EOF ? VE_OK : error;
}

// ---- The page ----

void VPrintSession_Root::WritePage(VStream& ioStream) const {
    const auto& [code, landscape, scale, paper, minMargins, margins, horizontal, vertical] = fPageSetup;
    ioStream.PutWord(code);
    ioStream.PutWord(landscape);
    for (const int32_t length : {paper.width, paper.height, margins.left, margins.right, margins.top, margins.bottom})
        ioStream.PutLong(length);
    for (const int16_t number : {scale, horizontal, vertical}) ioStream.PutWord(number);
}

VResult VPrintSession_Root::ReadPage(VStream& ioStream) {
    if (ioStream.GetRemaining() < kPageSize) return VE_STREAM_EOF;
    auto& [code, landscape, scale, paper, minMargins, margins, horizontal, vertical] = fPageSetup;
    code = ioStream.GetWord();
    landscape = ioStream.GetWord() & 0xFF;
    for (int32_t* length : {&paper.width, &paper.height, &margins.left, &margins.right, &margins.top, &margins.bottom})
        *length = ioStream.GetLong();
    for (int16_t* number : {&scale, &horizontal, &vertical}) *number = ioStream.GetWord();

    if (scale < 1) scale = 100;
    if (paper.width < 1 || paper.height < 1) UsePaper(platform::CurrentSettings().paper);
    ResetMinMargins();
    ClampMargins();
    fLoadedSetup = fPageSetup;
    return ioStream.GetLastError();
}

// ---- Settings of other systems ----

static bool ReadPart(VStream& ioStream, std::vector<std::vector<uint8_t>>& ioParts) {
    const int32_t size = ioStream.GetLong();
    if (size < 0 || uint32_t(size) > ioStream.GetRemaining()) return false;
    auto count = uint32_t(size);
    return !ioStream.GetBytes(ioParts.emplace_back(count).data(), count);
}

static void WritePart(VStream& ioStream, const std::vector<uint8_t>& inPart) {
    ioStream.PutLong(int32_t(inPart.size()));
    ioStream.PutData(inPart.data(), uint32_t(inPart.size()));
}

// Those of one kind have two parts behind the size of both.
constexpr VCode kTwoParts = "CPRI"_code;

static int64_t SizeOfBoth(const std::vector<std::vector<uint8_t>>& inParts) {
    return int64_t(inParts[0].size() + inParts[1].size()) + 2 * int64_t(sizeof(int32_t));
}

bool VPrintSession_Root::ReadSettingsChunk(VStream& ioStream, ForeignSettings& outSettings) {
    auto& [tag, parts] = outSettings;
    parts.clear();
    if (tag != kTwoParts) return ReadPart(ioStream, parts);
    const int32_t size = ioStream.GetLong();
    if (size == 0) return true;
    return ReadPart(ioStream, parts) && ReadPart(ioStream, parts) && SizeOfBoth(parts) == size;
}

void VPrintSession_Root::WriteSettingsChunk(VStream& ioStream, const ForeignSettings& inSettings) {
    const auto& [tag, parts] = inSettings;
    ioStream.PutLong(int32_t(tag));
    if (tag == kTwoParts) ioStream.PutLong(int32_t(SizeOfBoth(parts)));
    for (const std::vector<uint8_t>& part : parts) WritePart(ioStream, part);
}

} // namespace oldpack
