// Pictures, icons and pixels on a painter, and pictures that are made of its drawing.
#include "graphics/VIcon.h"
#include "graphics/VPainter.h"
#include "graphics/VPicture.h"
#include "host/VEngine.h"
#include "views/VFrame.h"

#include <functional>

namespace oldpack {

using platform::Port;
using platform::Rect;
using platform::Region;
using platform::Transfer;

// OptionsFor translates these two codes itself, while codes 0 to 7 are cast straight to a
// Transfer.
constexpr int16_t kTransparentCode = 8, kBlendCode = 10;

// ---- Pictures ----

namespace {

// Puts a picture into rectangles of a port, with or without its white.
class PictureStamp {
public:
    // The picture must have data, which DrawPicture checks first. It must also outlive the stamp,
    // because the bytes of a VPictData are only viewed here, not copied.
    PictureStamp(const VPicture& inPicture, uint32_t inWhite)
        : fIsTransparent(inPicture.GetTransferMode() == kTransparentCode), fWhite(inWhite) {
        const VImageData& data = *inPicture.GetData();
        if (const auto* hosts = dynamic_cast<const CRVL_VPictureData*>(&data)) {
            fHostPicture = hosts->GetPicture();
        } else if (const auto* picture = dynamic_cast<const VPictData*>(&data)) {
            fBytes = picture->GetData();
        } else {
            // The converted picture is kept in a member because fBytes is only a view; a local
            // would be gone before Draw reads it.
            fConverted = data.ToPict();
            fBytes = fConverted;
        }
    }
    // A copy's fBytes would still point into the fConverted of the stamp it was copied from.
    PictureStamp(const PictureStamp&) = delete;

    // What is transparent is drawn beside first, as far as it will be seen. Paper gets finer pixels.
    void Draw(Port& ioPort, const Rect& inTo) const {
        // Only the part inside the clip's bounds gets an image, so a picture enlarged far beyond
        // the clip doesn't need a huge one.
        const Rect seen = Intersection(inTo, ioPort.Clip().Bounds());
        if (seen.IsEmpty()) return;
        // A port without an image of its own counts as paper here and gets four pixels for each
        // unit, both ways.
        const int32_t grain = ioPort.Image() ? 1 : 4;
        const auto image =
            fIsTransparent ? platform::NewImagePort(seen.Width() * grain, seen.Height() * grain, fWhite) : nullptr;
        // There is no image when the picture is opaque or when none could be made. The picture is
        // then replayed directly, with its white.
        if (!image) return Replay(ioPort, inTo);
        // The whole target is moved into the image's coordinates, so its edges may lie outside.
        // With inTo from 10 to 110 across and seen from 50 to 110, the picture runs from -40 to 60
        // at grain 1 and from -160 to 240 at grain 4.
        Replay(*image, {(inTo.left - seen.left) * grain, (inTo.top - seen.top) * grain,
                        (inTo.right - seen.left) * grain, (inTo.bottom - seen.top) * grain});
        // The colour left out must be the one the image was made with, or the untouched ground
        // would be copied too.
        ioPort.CopyImage(image->Image(), image->Bounds(), seen, {.transfer = Transfer::kTransparent, .back = fWhite});
    }

    // Beginning at a first rectangle, all over an area. Many small ones are drawn in blocks.
    void Tile(Port& ioPort, const Rect& inFirst, const Rect& inArea) const {
        // Tiles that are smaller than this both ways are gathered into one block, which saves
        // replaying the picture for each of them.
        constexpr int32_t kBlock = 128;
        const int32_t width = inFirst.Width(), height = inFirst.Height();
        if (width >= kBlock || height >= kBlock || !ioPort.Image())
            return Repeat(inFirst, inArea, [&](const Rect& to) { Draw(ioPort, to); });
        // The block holds whole tiles only, so that blocks join without a seam: a width of 30
        // gives 128 / 30 * 30 = 120. The width and height must not be zero; DrawPicture has turned
        // empty rectangles away.
        const auto block = platform::NewImagePort(kBlock / width * width, kBlock / height * height, fWhite);
        if (!block) return;
        const Rect tile{0, 0, width, height};
        Replay(*block, tile);
        // The picture is replayed once, and that first tile is then copied over the rest of the
        // block.
        Repeat(tile, block->Bounds(), [&](const Rect& to) { block->CopyImage(block->Image(), tile, to, {}); });
        // White stays in the block and is left out only here, when the block goes to the port.
        const Transfer transfer = fIsTransparent ? Transfer::kTransparent : Transfer::kCopy;
        // The first block starts where the first tile does, so steps of a whole block keep the
        // tiles in line with inFirst.
        const Rect first{inFirst.left, inFirst.top, inFirst.left + block->Bounds().right,
                         inFirst.top + block->Bounds().bottom};
        Repeat(first, inArea, [&](const Rect& to) {
            ioPort.CopyImage(block->Image(), block->Bounds(), to, {.transfer = transfer, .back = fWhite});
        });
    }

private:
    // A host picture is drawn by the engine from its handle; in that case fBytes is empty.
    void Replay(Port& ioPort, const Rect& inTo) const {
        if (fHostPicture)
            gEngine->DrawHostPicture(fHostPicture, ioPort, inTo);
        else
            ioPort.DrawPicture(fBytes, inTo);
    }

    // The area must not begin left of or above the first rectangle, because the divisions round
    // towards zero and would leave a gap there. It is then covered completely, and the outer
    // rectangles may reach past its edges.
    static void Repeat(const Rect& inFirst, const Rect& inArea, const std::function<void(const Rect&)>& inDraw) {
        const int32_t width = inFirst.Width(), height = inFirst.Height();
        // Skips the whole steps before the area. With a first left of 10, a width of 30 and an
        // area from 95, 85 / 30 * 30 = 60, so drawing starts at 70 and covers 95.
        const int32_t left = inFirst.left + (inArea.left - inFirst.left) / width * width;
        const int32_t top = inFirst.top + (inArea.top - inFirst.top) / height * height;
        for (int32_t x = left; x < inArea.right; x += width)
            for (int32_t y = top; y < inArea.bottom; y += height) inDraw({x, y, x + width, y + height});
    }

    const bool fIsTransparent;
    const uint32_t fWhite;
    QoPicture fHostPicture = 0;
    platform::PictureData fConverted;
    // Views either the picture's own bytes or fConverted.
    std::span<const uint8_t> fBytes;
};

} // namespace

// Does nothing without data or when the data has no size. The rectangles come from
// ComputePictureRects, and PictureStamp does the drawing between PushClip and PopClip.
void VPainter::DrawPicture(const VPicture& inPicture, double inScale) {
    constexpr int16_t kTiled = 3;
    const VImageData* data = inPicture.GetData();
    const int32_t width = data ? data->GetWidth() : 0, height = data ? data->GetHeight() : 0;
    if (width < 1 || height < 1) return; // none, or one that can't be drawn
    const int16_t mode = inPicture.GetDisplayMode();
    const auto [picture, frame] = ComputePictureRects(inPicture, width, height, mode, inScale);
    if (picture.IsEmpty()) return;

    PushClip(false);
    // Modes 1 to 3 keep the picture's own size, which may be larger than the frame. In the higher
    // modes it is fitted or stretched to the frame and needs no clip.
    if (mode <= kTiled) Clip(Region(frame), true);
    const PictureStamp stamp(inPicture, GetLookHandler().GetColor(kWhiteColor));
    // The area is cut to the clip, so tiles that lie wholly outside its bounds are not drawn.
    if (mode == kTiled)
        stamp.Tile(GetPort(), picture, Intersection(frame, GetPort().Clip().Bounds()));
    else
        stamp.Draw(GetPort(), picture);
    PopClip();
}

// Returns null when the port has no image or the offscreen size is empty. Otherwise the pixels are
// recorded one to one as a single copy.
std::unique_ptr<VPictData> VPainter::MakePictureFromOffscreen() {
    const Rect bounds{0, 0, GetOffscreenWidth(), GetOffscreenHeight()};
    if (!GetPort().Image() || bounds.IsEmpty()) return nullptr;
    const auto recorder = platform::RecordPicture(bounds);
    recorder->GetPort().CopyImage(GetPort().Image(), bounds, bounds, {});
    return std::make_unique<VPictData>(recorder->EndRecording());
}

// ---- Icons ----

static uint32_t DarkenedColor(uint32_t inColor) {
    // The differences are taken between halved components, so 100, 102 and 104 become 50, 51 and
    // 52 and count as grey.
    constexpr int32_t kNear = 2; // of 255: such components count as equal
    const int32_t colors[] = {int32_t(inColor & 0xFF), int32_t(inColor >> 8 & 0xFF), int32_t(inColor >> 16 & 0xFF)};
    // The braces matter: minmax of a list returns copies, whereas its form for two arguments
    // returns references.
    const auto [least, most] = std::minmax({colors[0] / 2, colors[1] / 2, colors[2] / 2});
    // Green wins a near tie with red, and blue must exceed the winner clearly to replace it.
    size_t strongest = colors[0] / 2 > colors[1] / 2 + kNear ? 0 : 1;
    if (colors[2] / 2 > colors[strongest] / 2 + kNear) strongest = 2;
    uint32_t color = 0;
    // Halving only the strongest component keeps the hue while it darkens: 200, 100, 50 becomes
    // 100, 25, 12. Near greys are halved evenly, so they stay grey.
    for (size_t i = 0; i < 3; i++)
        color |= uint32_t(colors[i] / (most - least <= kNear || i == strongest ? 2 : 4)) << i * 8;
    return color;
}

// Half way to the ground.
static uint32_t FadedColor(uint32_t inColor, uint32_t inGround) {
    // The mask removes the bit that each shift brings in from the neighbouring component. Two
    // halves add up to 254 at most, so nothing carries over into the next one.
    return (inGround >> 1 & 0x7F7F7F) + (inColor >> 1 & 0x7F7F7F);
}

// Dark means that the components average less than 128. The top byte must be zero, as the last
// component is not masked.
static bool IsDark(uint32_t inColor) { return (inColor & 0xFF) + (inColor >> 8 & 0xFF) + (inColor >> 16) < 3 * 128; }

// Prefers the icon's soft image and returns once that is drawn. Without one, the icon is built
// pixel by pixel with the colours changed for the mode.
void VPainter::DrawIcon(const VIcon& inIcon, int32_t inMode) {
    constexpr uint32_t kWhite = 0xFFFFFF;
    const bool isFine = GetPort().Scale() > 1 || GetPort().Kind() == platform::PortKind::kPrinter;
    const uint32_t ground = GetLookHandler().GetColor(17);
    const bool isOnDark = IsDark(ground);
    // Selection takes precedence over the ground's brightness.
    const VIcon::Ground under = inMode == kSelectedIcon ? VIcon::kOnSelection
                                : isOnDark              ? VIcon::kOnDark
                                                        : VIcon::kOnLight;
    // The black part is made from the pixels' own marks, so it skips the soft image. Of the other
    // modes, only fading changes how a soft image is copied; darkening has no effect on it.
    if (cairo_surface_t* soft = inMode == kBlackPartIcon ? nullptr : inIcon.GetSoftImage(isFine, under)) {
        constexpr uint8_t faded = 90;
        const int32_t scale = isFine ? 2 : 1;
        const auto transfer = inMode == kFadedIcon ? Transfer::kBlend : Transfer::kCopy;
        return GetPort().CopyImage(soft, {0, 0, scale * inIcon.width, scale * inIcon.height}, ToPort(inIcon),
                                   {.transfer = transfer, .blend = faded});
    }
    const std::vector<VIcon::Pixel>& pixels = inIcon.GetPixels();
    // An unknown mode draws nothing here, although a soft image would have been drawn for it
    // above.
    if (inMode < kPlainIcon || inMode > kSelectedIcon || pixels.empty() || inIcon.IsEmpty()) return;
    std::vector<platform::Color> colors;
    for (const VIcon::Pixel& pixel : pixels) {
        switch (inMode) {
        case kDarkenedIcon: colors.push_back(DarkenedColor(pixel.color)); break;
        // On a dark ground the icon fades towards that ground, otherwise towards plain white, even
        // if the ground is a light grey.
        case kFadedIcon: colors.push_back(FadedColor(pixel.color, isOnDark ? ground : kWhite)); break;
        default: colors.push_back(inMode == kBlackPartIcon ? kWhite : pixel.color);
        }
        // The black part shows the set pixels, in white. In the other modes a white pixel shows
        // only if it is covered, so white around the icon stays clear.
        const bool isShown = inMode == kBlackPartIcon ? pixel.set : pixel.covered || pixel.color != kWhite;
        if (!isShown) colors.back() = platform::kNoColor;
    }
    const Rect to = ToPort(inIcon);
    // The new image is a temporary that lives until the end of this statement, long enough for the
    // copy.
    GetPort().CopyImage(platform::NewImage(inIcon.width, colors).get(), {0, 0, to.Width(), to.Height()}, to, {});
}

// ---- Pixels ----

static platform::CopyOptions OptionsFor(int32_t inCode, uint8_t inBlend) {
    if (inCode == kTransparentCode) return {.transfer = Transfer::kTransparent};
    if (inCode == kBlendCode) return {.transfer = Transfer::kBlend, .blend = inBlend};
    // Codes outside 0 to 7 that were not handled above fall back to a plain copy.
    return {.transfer = inCode >= 0 && inCode < kTransparentCode ? Transfer(inCode) : Transfer::kCopy};
}

// The blend level is taken from this painter, the source, and not from the one drawn on. Without
// an image to copy from, nothing happens.
void VPainter::CopyBitsToPainter(const VRect& inFrom, VPainter& ioPainter, const VRect& inTo, int32_t inCode) {
    if (!GetPort().Image()) return;
    ioPainter.GetPort().CopyImage(GetPort().Image(), ToPort(inFrom), ioPainter.ToPort(inTo),
                                  OptionsFor(inCode, fBlendLevel));
}

void VPainter::CopyBitsToFrame(const VFrame& inFrame, const VRect& inFrom, const VRect& inTo, int32_t inCode) {
    const Region visible = inFrame.GetVisibleRegion().ToPlatform();
    Port* window = inFrame.GetWindowPort();
    if (!window || !GetPort().Image() || visible.IsEmpty()) return;
    VRect to = inTo;
    const VPoint origin = inFrame.GetOrigin(), scrolled = inFrame.GetScrollOffset();
    // Goes from the frame's coordinates to the window's. With an origin of 100 and 30 scrolled, a
    // left of 50 becomes 120.
    to.Offset(origin.x - scrolled.x, origin.y - scrolled.y);
    // The window's port stays in use after this call, so its clip is kept and put back after the
    // copy.
    const Region clip = window->Clip();
    window->SetClip(visible);
    // Blending is not carried out on a window; its code is replaced by 0.
    window->CopyImage(GetPort().Image(), ToPort(inFrom), to.ToPlatform(),
                      OptionsFor(inCode == kBlendCode ? 0 : inCode, 0));
    window->SetClip(clip);
}

// ---- Recording ----

VPictureRecorder::VPictureRecorder(int32_t inLeft, int32_t inTop, int32_t inWidth, int32_t inHeight)
    : fRecording(
          platform::RecordPicture(VRect(inLeft, inTop, std::max(inWidth, 1), std::max(inHeight, 1)).ToPlatform())) {
    // Drawing goes into the recording from here on. Sides below 1 were raised to 1, so its frame
    // is not empty.
    AttachPort(&fRecording->GetPort());
}

// Draws on a given port and starts no recording, so there is no picture to get from it.
VPictureRecorder::VPictureRecorder(Port* inPort) : VPainter(inPort) {}

VPictureRecorder::~VPictureRecorder() = default;

// Ends the recording, which can be done only once. Later calls return null, as do calls on a
// recorder without a recording.
std::unique_ptr<VPictData> VPictureRecorder::GetPictData() {
    if (!fRecording || fIsFinished) return nullptr;
    fIsFinished = true;
    return std::make_unique<VPictData>(fRecording->EndRecording());
}

// Uses up the same single result as GetPictData, so a caller gets a picture from one of the two,
// not both.
std::unique_ptr<VPicture> VPictureRecorder::GetPicture() {
    auto data = GetPictData();
    return data ? std::make_unique<VPicture>(std::move(data)) : nullptr;
}

} // namespace oldpack
