/*
 * Keeps lent texts and pictures in two registries and gives out references to them. The
 * constructor offers services whose handlers unpack a call block, call the class's own methods and
 * write the result back into the block. Releasing a HostValue first releases what it holds, then
 * its handle. Two helpers need no registry: one fills name buffers, the other reads packed lists
 * of texts.
 */
#include "Host/Values.h"

#include "Platform/Bytes.h"
#include "Platform/Memory.h"

#include <algorithm>
#include <span>
#include <stdexcept>

namespace host {

void CopyName(std::u16string_view from, char16_t (&to)[256]) {
    // Longer names are cut: 300 units become 255, with the ending 0 in to[255].
    const size_t length = std::min<size_t>(from.size(), 255);
    std::copy_n(from.begin(), length, to);
    to[length] = 0;
}

Values::Values(Services& services) {
    const auto characters = [](const QoCallBlock& block) {
        // param1 counts UTF-16 units here, bytes for a picture; a negative count is taken as 0.
        return std::u16string_view(static_cast<const char16_t*>(block.pointer), size_t(std::max(block.param1, 0)));
    };
    // The handlers hold a copy of the lambda, which is local to this constructor, and a plain
    // this, so they must not run once the object is gone.
    services.Offer(kQoMakeText, [=, this](QoCallBlock& block) { block.textValue = NewText(characters(block)); });
    services.Offer(kQoRefillText, [=, this](QoCallBlock& block) { Refill(block.textValue, characters(block)); });
    services.Offer(kQoReleaseText, [this](QoCallBlock& block) { Release(block.textValue); });
    services.Offer(kQoReleaseValue, [this](QoCallExBlock& block) { Release(*block.value); });

    services.Offer(kQoNewPicture, [this](QoCallBlock& block) {
        const auto* bytes = static_cast<const char*>(block.pointer);
        block.object = NewPicture(std::make_shared<std::string>(bytes, bytes + std::max(block.param1, 0)));
    });
    services.Offer(kQoReleasePicture, [this](QoCallBlock& block) { ReleasePicture(block.object); });
    services.Offer(kQoCopyPicture, [this](QoCallBlock& block) {
        const Picture picture = FindPicture(block.object);
        block.error = picture ? 0 : -1;
        // The new number shares the old one's bytes. An unknown picture gives error -1 and number
        // 0.
        block.object = picture ? NewPicture(picture) : 0;
    });
}

HostText Values::NewText(std::u16string_view characters) {
    HostText text;
    Refill(text, characters);
    return text;
}

void Values::Refill(HostText& text, std::u16string_view characters) {
    // The string sits behind a unique_ptr, so the pointer given out below doesn't depend on where
    // the registry keeps its entry.
    if (!fTexts.Find(text.reference)) text.reference = fTexts.Add(std::make_unique<std::u16string>());
    std::u16string& kept = **fTexts.Find(text.reference);
    kept = characters;
    // Renewed each time, because the assignment may have moved the characters.
    text.characters = kept.c_str();
    text.length = int32_t(kept.size());
}

void Values::Release(HostText& text) {
    fTexts.Remove(text.reference);
    text = {};
}

Picture Values::FindPicture(QoPicture picture) {
    const Picture* found = fPictures.Find(picture);
    return found ? *found : nullptr;
}

void Values::SetPicture(QoPicture picture, std::string data) {
    Picture* found = fPictures.Find(picture);
    // Only this number gets the new bytes; copies made earlier keep the old ones.
    if (!found) throw std::invalid_argument("there is no picture " + std::to_string(picture));
    *found = std::make_shared<std::string>(std::move(data));
}

void Values::ReleasePicture(QoPicture& picture) {
    fPictures.Remove(picture);
    picture = 0;
}

template <typename T>
static std::span<T> Elements(QoHandle handle) {
    return {reinterpret_cast<T*>(platform::HandleData(handle)), platform::HandleSize(handle) / sizeof(T)};
}

// Elements lie inside the handle, so they are released before it is disposed of. Two rows of three
// texts release six texts, then both row handles, then the outer one.
void Values::Release(HostValue& value) {
    switch (value.type) {
    case kHostString:
    case kHostFixedString:
    case kHostTextValue: Release(value.text); break;
    case kHostPicture: ReleasePicture(value.picture); break;
    case kHostTextArray:
        for (HostText& text : Elements<HostText>(value.handle)) Release(text);
        break;
    case kHostOldTextArray:
        for (HostOldText& text : Elements<HostOldText>(value.handle)) platform::DisposeHandle(text.handle);
        break;
    case kHostArrays:
        for (HostValue& row : Elements<HostValue>(value.handle)) Release(row);
        break;
    case kHostPictureArray:
        for (QoPicture& picture : Elements<QoPicture>(value.handle)) ReleasePicture(picture);
        break;
    default: break;
    }
    platform::DisposeHandle(value.handle);
    value = {};
}

// A list of texts as resources hold it: their number, then each after its length.
std::vector<std::string> ReadTexts(std::string_view data) {
    std::vector<std::string> texts;
    if (data.size() < 2) return texts;
    const size_t count = platform::GetU16(data.data());
    data.remove_prefix(2);
    while (texts.size() < count && !data.empty()) {
        // Through uint8_t, lengths above 127 stay positive. A length of 5 with 3 bytes left yields
        // those 3 and ends the list.
        const size_t length = uint8_t(data[0]);
        texts.emplace_back(data.substr(1, length));
        data.remove_prefix(std::min(length + 1, data.size()));
    }
    return texts;
}

} // namespace host
