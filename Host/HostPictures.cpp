/*
 * Serves the plug-in's requests about pictures: reading, making, measuring, drawing, exporting and
 * exchanging them with the clipboard. A picture is one run of bytes that may carry foreign data at
 * its end; AttachedData, OwnData and Attach take it apart and put it together, and whatever
 * decodes an image gets the own part alone. Conversions go through a small list of recent results,
 * which FrameOf and ToPict fill when first asked.
 */
#include "Host/HostPictures.h"

#include "Platform/Bytes.h"
#include "Platform/Memory.h"
#include "Platform/desktop/Clipboard.h"
#include "Platform/drawing/Pictures.h"

#include <algorithm>
#include <deque>
#include <optional>
#include <stdexcept>

namespace host {

// ---- Attached data: the data, their size in four bytes, a mark ----

constexpr std::string_view kMark = "QoAttached";
constexpr size_t kTailSize = 4 + kMark.size();

// Reads from the end backwards. With 100 bytes of picture and 20 attached, the whole has 134: the
// tail of 14 goes, the size says 20, and the answer is the 20 bytes from 100 on. The answer is a
// view into the caller's bytes and lives no longer than they do.
std::string_view AttachedData(std::string_view picture) {
    if (picture.size() < kTailSize || !picture.ends_with(kMark)) return {};
    picture.remove_suffix(kTailSize);
    // The view has just been shortened, so its end is where the four size bytes stand; they are
    // still there in the buffer.
    const size_t size = platform::GetU32(picture.data() + picture.size());
    // A size larger than what precedes the tail can't be true, and counts as nothing attached.
    return size > picture.size() ? std::string_view() : picture.substr(picture.size() - size);
}

std::string_view OwnData(std::string_view picture) {
    const std::string_view attached = AttachedData(picture);
    // Both views lie in the same buffer, so the distance of their starts is the length of the
    // picture itself.
    return attached.empty() ? picture : picture.substr(0, size_t(attached.data() - picture.data()));
}

std::string Attach(std::string_view picture, std::string_view data) {
    // What was attached before is dropped first, so data are replaced and never pile up. Empty
    // data thus just remove the old ones.
    std::string whole(OwnData(picture));
    if (data.empty()) return whole;
    char size[4];
    platform::PutU32(size, uint32_t(data.size()));
    whole.append(data).append(size, sizeof size).append(kMark);
    return whole;
}

// ---- Services ----

static std::span<const uint8_t> Bytes(std::string_view data) {
    return {reinterpret_cast<const uint8_t*>(data.data()), data.size()};
}

static std::string_view Given(const QoCallBlock& block) {
    // A negative size counts as 0; cast directly, it would become a huge one.
    return {static_cast<const char*>(block.pointer), size_t(std::max(block.param1, 0))};
}

static QoHandle NewHandle(std::string_view data) { return platform::NewHandle(data.data(), data.size()); }

// What was found out of a picture. The last ones are kept: a page that scrolls asks for them again.
struct Known {
    // Weak, so that the list doesn't keep a picture alive that nobody else holds.
    std::weak_ptr<const std::string> source;
    std::optional<platform::Rect> frame = {};
    // Unset means not tried yet, empty means that the import failed. So a picture that can't be
    // read isn't tried at each request.
    std::optional<platform::PictureData> data = {}; // as PICT
};

// Finds the entry by the identity of the picture, not by its bytes. When 16 are kept, the one
// added first goes, however recently it was used. A later call may drop the entry, so use the
// reference before asking for another picture.
static Known& Know(const Picture& picture) {
    constexpr size_t kMostKept = 16;
    static std::deque<Known> known;
    std::erase_if(known, [](const Known& entry) { return entry.source.expired(); });
    for (Known& entry : known)
        if (entry.source.lock() == picture) return entry;
    if (known.size() == kMostKept) known.pop_front();
    return known.emplace_back(Known{picture});
}

static const platform::PictureData& ToPict(const Picture& picture) {
    Known& known = Know(picture);
    if (!known.data) known.data = platform::ImportImage(Bytes(OwnData(*picture))).value_or(platform::PictureData());
    return *known.data;
}

static const platform::Rect& FrameOf(const Picture& picture) {
    Known& known = Know(picture);
    // Kept apart from the PICT, so that asking for the size doesn't convert the whole image.
    if (!known.frame) known.frame = platform::ImageFrame(Bytes(OwnData(*picture))).value_or(platform::Rect());
    return *known.frame;
}

// Metafiles, which we can't draw, but others can. RTF has them without the header that stands before some in files.
struct Metafile {
    std::string_view data;
    const char16_t* word = nullptr;
};
static Metafile FindMetafile(std::string_view data) {
    using namespace std::string_view_literals;
    constexpr size_t signaturePlace = 40, placeableHeader = 22;
    // The literals are string views because a plain one would end at its first zero. The minimum
    // keeps substr from throwing where the data are shorter than 40 bytes.
    if (data.starts_with("\1\0\0\0"sv) && data.substr(std::min(signaturePlace, data.size())).starts_with(" EMF"))
        return {data, u"emfblip"};
    // Goes on with what follows the header: of 100 bytes, 78 are left to be tested and handed out.
    if (data.starts_with("\xD7\xCD\xC6\x9A")) data.remove_prefix(std::min(placeableHeader, data.size()));
    if (data.starts_with("\1\0\x09\0"sv) || data.starts_with("\2\0\x09\0"sv)) return {data, u"wmetafile8"};
    return {};
}

// RTF names the format before the data. What it has no word for goes as a PNG. Photos go as they are shown: few readers
// turn them as the camera says.
static void Export(const Picture& picture, QoCallBlock& block) {
    const std::string_view data = OwnData(*picture);
    if (data.starts_with("\x89PNG")) {
        CopyName(u"pngblip", block.text);
        block.handle = NewHandle(data);
        return;
    }
    // Comes before the test for PICT, so that a PICT in which PhotoIn finds a photo goes as the
    // JPEG.
    if (const auto photo = platform::PhotoIn(ToPict(picture)); !photo.empty()) {
        CopyName(u"jpegblip", block.text);
        block.handle = platform::NewHandle(photo.data(), photo.size());
        return;
    }
    if (platform::PictureFrame(Bytes(data))) {
        CopyName(u"macpict", block.text);
        block.handle = NewHandle(data);
        return;
    }
    if (const Metafile metafile = FindMetafile(data); metafile.word) {
        CopyName(metafile.word, block.text);
        block.handle = NewHandle(metafile.data);
        return;
    }
    constexpr uint32_t kPng = 0x504E4766; // PNGf
    const auto png = platform::ExportImage(ToPict(picture), kPng);
    // On failure neither the word nor the handle is set.
    block.error = png ? 0 : -1;
    if (!png) return;
    CopyName(u"pngblip", block.text);
    block.handle = NewHandle(*png);
}

// The host's scrap is the clipboard that all programs share.
static void PutInScrap(const Picture& picture, QoCallBlock& block) {
    const platform::PictureData& data = ToPict(picture);
    // The conversion saw only the picture's own part, so the attached data have to be added again
    // to travel with it.
    const std::string whole = Attach({reinterpret_cast<const char*>(data.data()), data.size()}, AttachedData(*picture));
    // An empty conversion stops here, before the clipboard is touched.
    block.error = !data.empty() && platform::Clipboard::Current().Put(platform::kPictureFlavour, Bytes(whole)) ? 0 : -1;
}

static void OfferUsingPictures(Services& services, Values& values) {
    const auto offer = [&](QoCallSelector selector, void (*service)(const Picture&, QoCallBlock&)) {
        services.Offer(selector, [&values, service](QoCallBlock& block) {
            const Picture picture = values.FindPicture(block.object);
            // Thrown before the service runs, so the functions offered here can rely on a picture
            // that exists.
            if (!picture) throw std::invalid_argument("there is no picture " + std::to_string(block.object));
            service(picture, block);
        });
    };
    // The whole with its attached data, unlike the next two services, which each hand out one
    // part.
    offer(kQoGetPictureData, [](const Picture& picture, QoCallBlock& block) { block.handle = NewHandle(*picture); });
    offer(kQoGetObjectData,
          [](const Picture& picture, QoCallBlock& block) { block.handle = NewHandle(OwnData(*picture)); });
    offer(kQoGetAttachedData,
          [](const Picture& picture, QoCallBlock& block) { block.handle = NewHandle(AttachedData(*picture)); });
    offer(kQoExportPicture, Export);
    offer(kQoGetPictureSize, [](const Picture& picture, QoCallBlock& block) {
        const platform::Rect& frame = FrameOf(picture);
        block.param1 = frame.Width();
        block.param2 = frame.Height();
    });
    offer(kQoDrawPicture, [](const Picture& picture, QoCallBlock& block) {
        // The block gives a corner and an extent, the rectangle wants two corners: 10, 20, 100, 50
        // becomes 10, 20, 110, 70.
        const platform::Rect to{block.param1, block.param2, block.param1 + block.param3, block.param2 + block.param4};
        static_cast<platform::Port*>(block.pointer)->DrawPicture(ToPict(picture), to);
    });
    offer(kQoPutPictureInScrap, PutInScrap);
}

static void OfferMakingPictures(Services& services, Values& values) {
    services.Offer(kQoSetPictureData,
                   [&](QoCallBlock& block) { values.SetPicture(block.object, std::string(Given(block))); });
    services.Offer(kQoSetAttachedData, [&](QoCallBlock& block) {
        const Picture picture = values.FindPicture(block.object);
        // Keeps the picture's own part and exchanges what is attached. Without a picture under
        // that number, the data are attached to an empty one.
        values.SetPicture(block.object, Attach(picture ? *picture : "", Given(block)));
    });
    services.Offer(kQoMakePicture, [&](QoCallBlock& block) {
        const auto* data = reinterpret_cast<const char*>(platform::HandleData(block.handle));
        // The bytes are copied, and the handle isn't released here.
        block.object =
            values.NewPicture(std::make_shared<std::string>(data, data + platform::HandleSize(block.handle)));
    });
    services.Offer(kQoGetScrapPicture, [&](QoCallBlock& block) {
        const auto data = platform::Clipboard::Current().Get(platform::kPictureFlavour);
        // Taken over unchanged, so data that PutInScrap attached are found again. The answer is 0
        // if the clipboard has no picture of this kind.
        block.object = data ? values.NewPicture(std::make_shared<std::string>(data->begin(), data->end())) : 0;
    });
}

void OfferPictures(Services& services, Values& values) {
    OfferUsingPictures(services, values);
    OfferMakingPictures(services, values);
}

} // namespace host
