/*
 * Turns texts and pictures into flavours and back, holds the current clipboard, and puts off the
 * writing of promised data. A promised type stands in fFlavours as an empty entry and also in
 * fPromised, so Has sees it at once while Find calls the writer at the first request. GetAll
 * doesn't call the writer; KeepPromises must run first if the promised bytes are wanted there.
 */
#include "Platform/desktop/Clipboard.h"

#include "Platform/Bytes.h"
#include "Platform/text/Unicode.h"

namespace platform {

Flavours FlavoursOfText(std::u16string_view inText) {
    std::vector<uint8_t> units(inText.size() * 2);
    for (size_t i = 0; i < inText.size(); i++) PutU16(&units[i * 2], inText[i]);
    std::string bytes;
    // The answer may be ignored: what Mac Roman lacks becomes "?" here, and the UTF-16 flavour
    // still has it.
    ToMacRoman(inText, bytes);
    return {{kUnicodeTextFlavour, std::move(units)}, {kMacTextFlavour, {bytes.begin(), bytes.end()}}};
}

std::optional<std::u16string>
TextOfFlavours(const std::function<std::optional<std::vector<uint8_t>>(uint32_t)>& inGet) {
    if (const auto units = inGet(kUnicodeTextFlavour)) {
        // An odd last byte is dropped: 5 bytes give 2 units.
        std::u16string text(units->size() / 2, u'\0');
        for (size_t i = 0; i < text.size(); i++) text[i] = GetU16(&(*units)[i * 2]);
        return text;
    }
    const auto bytes = inGet(kMacTextFlavour);
    if (!bytes) return std::nullopt;
    return FromMacRoman({reinterpret_cast<const char*>(bytes->data()), bytes->size()});
}

Flavours FlavoursOfPictures(std::vector<std::vector<uint8_t>> inPictures) {
    if (inPictures.empty()) return {};
    Flavours flavours;
    if (inPictures.size() > 1) {
        std::vector<uint8_t>& all = flavours[kPicturesFlavour];
        for (const std::vector<uint8_t>& picture : inPictures) {
            all.resize(all.size() + 4);
            PutU32(&all[all.size() - 4], uint32_t(picture.size()));
            all.insert(all.end(), picture.begin(), picture.end());
        }
    }
    flavours[kPictureFlavour] = std::move(inPictures.front());
    return flavours;
}

std::vector<std::vector<uint8_t>>
PicturesOfFlavours(const std::function<std::optional<std::vector<uint8_t>>(uint32_t)>& inGet) {
    std::vector<std::vector<uint8_t>> pictures;
    if (const auto all = inGet(kPicturesFlavour))
        for (std::span<const uint8_t> rest = *all; rest.size() >= 4;) {
            // A size that claims too much is cut to what is there: with 12 bytes left, a size of
            // 100 gives 8.
            const size_t size = std::min<size_t>(GetU32(rest.data()), rest.size() - 4);
            pictures.emplace_back(rest.begin() + 4, rest.begin() + 4 + ptrdiff_t(size));
            rest = rest.subspan(4 + size);
        }
    if (!pictures.empty()) return pictures;
    if (auto picture = inGet(kPictureFlavour)) pictures.push_back(*std::move(picture));
    return pictures;
}

static std::unique_ptr<Clipboard>& CurrentClipboard() {
    static std::unique_ptr<Clipboard> clipboard = std::make_unique<ScriptedClipboard>();
    return clipboard;
}

Clipboard& Clipboard::Current() { return *CurrentClipboard(); }
void Clipboard::SetCurrent(std::unique_ptr<Clipboard> inClipboard) { CurrentClipboard() = std::move(inClipboard); }

void OfferedFlavours::Clear() {
    fFlavours.clear();
    fPromised.clear();
    fWrite = nullptr;
}

void OfferedFlavours::Put(uint32_t inType, std::span<const uint8_t> inData) {
    fFlavours[inType].assign(inData.begin(), inData.end());
    fPromised.erase(inType);
}

void OfferedFlavours::Promise(std::span<const uint32_t> inTypes, Writer inWrite) {
    // The old promises need the old writer, which is replaced below.
    KeepPromises();
    for (const uint32_t type : inTypes) fFlavours[type].clear();
    fPromised = {inTypes.begin(), inTypes.end()};
    fWrite = std::move(inWrite);
}

void OfferedFlavours::KeepPromises() {
    while (!fPromised.empty()) Find(*fPromised.begin());
    fWrite = nullptr;
}

const std::vector<uint8_t>& OfferedFlavours::Find(uint32_t inType) {
    std::vector<uint8_t>& data = fFlavours.at(inType);
    // The promise is struck off before the writer runs, so it is called once for each promised
    // type, and a nested request for the same type gets the empty entry instead of recursing.
    if (fPromised.erase(inType)) data = fWrite(inType);
    return data;
}

} // namespace platform
