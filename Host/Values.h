// What the host lends to its plug-in: texts, pictures, and the values that hold them. Each is counted until it comes
// back.
#pragma once

#include "Host/Services.h"
#include "Platform/Registry.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace host {

// The bytes of a picture, shared by everything that stands for it.
using Picture = std::shared_ptr<const std::string>;

class Values {
public:
    explicit Values(Services& services);

    HostText NewText(std::u16string_view characters);
    void Refill(HostText& text, std::u16string_view characters); // a text of nobody becomes a new one
    void Release(HostText& text);

    QoPicture NewPicture(Picture picture) { return fPictures.Add(std::move(picture)); }
    Picture FindPicture(QoPicture picture);
    void SetPicture(QoPicture picture, std::string data); // of an existing one
    void ReleasePicture(QoPicture& picture);

    void Release(HostValue& value); // with all that it holds

    size_t CountTexts() const { return fTexts.Count(); }
    size_t CountPictures() const { return fPictures.Count(); }

private:
    platform::Registry<std::unique_ptr<std::u16string>> fTexts;
    platform::Registry<Picture> fPictures;
};

inline std::u16string_view View(const HostText& text) {
    return text.length < 1 ? std::u16string_view() : std::u16string_view(text.characters, size_t(text.length));
}

std::vector<std::string> ReadTexts(std::string_view resource); // of a list of them, in their own character set

// Copies what fits into a text of a block, the ending 0 included.
void CopyName(std::u16string_view from, char16_t (&to)[256]);

} // namespace host
