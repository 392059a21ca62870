// Pixels and photos of a picture.
#include "Platform/drawing/CairoPort.h"
#include "Platform/drawing/ImageCache.h"
#include "Platform/drawing/PictureReader.h"
#include "Platform/drawing/Pictures.h"

#include <cairo.h>

namespace platform {

// The black and the white of a bit map take part in the drawing by turns: what doesn't is transparent.
void PictureReader::SetBitColors(PixelMap& ioMap, Transfer& ioTransfer) const {
    // The inverted modes are handled as their plain counterparts with the two colours swapped at
    // the end. This relies on Transfer listing both groups in the same order, the plain ones from
    // 0 on.
    const bool inverted = ioTransfer >= Transfer::kNotCopy && ioTransfer <= Transfer::kNotClear;
    if (inverted) ioTransfer = Transfer(int(ioTransfer) - int(Transfer::kNotCopy));
    // A pixel of 0 is transparent. Copying and blending paint the background too, exclusive-or
    // needs plain white and black, and the remaining modes become a copy in which the clear bits
    // leave alone what is below.
    uint32_t clear = 0, set = ToPixel(fFore);
    switch (ioTransfer) {
    case Transfer::kXor: clear = ToPixel(0xFFFFFF), set = ToPixel(0); break;
    case Transfer::kCopy:
    case Transfer::kBlend: clear = ToPixel(fBack); break;
    case Transfer::kClear: set = ToPixel(fBack); [[fallthrough]];
    default: ioTransfer = Transfer::kCopy;
    }
    ioMap.colors = inverted ? std::vector{set, clear} : std::vector{clear, set};
}

// What lies outside of a mask becomes transparent, so that the image is one and has its own shape wherever it goes.
static ImagePtr MaskImage(cairo_surface_t* inImage, const Region& inMask) {
    const int32_t width = cairo_image_surface_get_width(inImage), height = cairo_image_surface_get_height(inImage);
    ImagePtr masked(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
    cairo_t* context = cairo_create(masked.get());
    // The mask is in the image's own pixels. An empty one clips everything away and leaves the new
    // image transparent.
    for (const Rect& rect : inMask.Rects()) cairo_rectangle(context, rect.left, rect.top, rect.Width(), rect.Height());
    cairo_clip(context);
    cairo_set_source_surface(context, inImage, 0, 0);
    cairo_paint(context);
    cairo_destroy(context);
    return masked;
}

// True when the image has more pixels than its place in both directions, counted in the port's
// pixels: at scale 2, a place 100 wide needs an image wider than 200. The 64-bit scale keeps the
// products from overflowing.
bool PictureReader::ShrinksTo(const Rect& inShown, const Rect& inPart) const {
    const int64_t scale = fPort.Scale();
    return fPort.Image() && !inShown.IsEmpty() && inPart.Area() <= kMostPixels &&
           inShown.Width() * scale < inPart.Width() && inShown.Height() * scale < inPart.Height();
}

std::shared_ptr<cairo_surface_t> PictureReader::UnpackPixels(const PixelMap& inMap, bool inPacked, const Region* inMask,
                                                             const Rect* inShown) {
    const std::span<const uint8_t> rest = fData.Rest();
    // How long the packed pixels are shows only once they are unpacked, so all that remains of the
    // data goes into the name. Whatever else changes the result must go in as well: the map, its
    // colours and the mask.
    ContentHash name(rest);
    name.AddNumber(inMap.bounds);
    for (const uint32_t number : {inMap.rowBytes, uint32_t(inMap.packing), uint32_t(inMap.depth),
                                  uint32_t(inMap.components), uint32_t(inPacked), uint32_t(inMap.hasAlpha)})
        name.AddNumber(number);
    for (const uint32_t color : inMap.colors) name.AddNumber(color);
    if (inMask)
        for (const Rect& rect : inMask->Rects()) name.AddNumber(rect);
    const auto find = [&] {
        return FindImage(name, [&] {
            PictureInput data(rest);
            ImagePtr image = ReadPixels(data, inMap, inPacked);
            if (image && inMask) image = MaskImage(image.get(), *inMask);
            // The size is kept with the image, so that a cached one can still move the data on.
            // For damaged pixels it is one more than there is, which makes the Take below fail and
            // marks fData as damaged too.
            return UnpackedImage{std::move(image), data.IsDamaged() ? rest.size() + 1 : data.Position()};
        });
    };
    const Rect whole{0, 0, inMap.bounds.Width(), inMap.bounds.Height()};
    const UnpackedImage found = inShown ? FindShrunkImage(name, whole, *inShown, fPort.Scale(), find) : find();
    // Unpacking read from a copy of the input; this step brings fData behind the pixels.
    fData.Take(found.size);
    return found.image;
}

// The opcode tells the layout: an odd one has a region, those from 0x98 on are packed, those from
// 0x9A on are direct. So 0x99 means packed, indexed pixels with a region. The fields must be read
// in this order, with the pixels last.
void PictureReader::DrawPixels(uint16_t inOpcode) {
    constexpr uint16_t kHasRegion = 1, kPacked = 0x98, kDirect = kOpDirectBits;
    PixelMap map = ReadPixelMap(fData, inOpcode >= kDirect);
    const Rect from = fData.GetRect(), to = fData.GetRect();
    Transfer transfer = ToTransfer(fData.Word());
    std::optional<Region> mask;
    if (inOpcode & kHasRegion) mask = fData.GetRegion();
    if (map.hasAlpha && transfer == Transfer::kCopy) mask.reset(); // which says less
    if (!map.IsDirect() && map.colors.empty()) SetBitColors(map, transfer);
    if (fData.IsDamaged()) return;

    // The image starts at 0, 0 while the map's bounds need not: with bounds from 10 on, a source
    // of 10 to 60 is the part 0 to 50.
    const Rect part{from.left - map.bounds.left, from.top - map.bounds.top, from.right - map.bounds.left,
                    from.bottom - map.bounds.top};
    const Rect whole{0, 0, map.bounds.Width(), map.bounds.Height()};
    const bool isEnlarged = to.Width() > whole.Width() || to.Height() > whole.Height(); // its edges would be soft
    // The mask can become part of the image when all of it is copied and not enlarged; it is then
    // mapped from the destination to the image's pixels. Otherwise it is mapped like any shape and
    // passed on to the port.
    const bool takesMask = mask && part == whole && transfer == Transfer::kCopy && !to.IsEmpty() && !isEnlarged;
    if (takesMask)
        mask->Map(to, whole);
    else if (mask)
        mask = Map(*mask);
    const Rect shown = Map(to);
    const bool shrinks = part == whole && transfer == Transfer::kCopy && ShrinksTo(shown, whole);
    // Comes before the test below, since even pixels that aren't drawn must be passed over in the
    // data.
    const auto image = UnpackPixels(map, inOpcode >= kPacked, takesMask ? &*mask : nullptr, shrinks ? &shown : nullptr);
    // Pixels meant for exactly the place of the last photo are left out, as the photo is there
    // already.
    if (!image || shown == fPhotoPlace) return;
    fPort.CopyImage(
        image.get(), shrinks ? Rect{0, 0, shown.Width(), shown.Height()} : part, shown,
        {.transfer = transfer, .back = fBack, .blend = fBlend, .mask = mask && !takesMask ? &*mask : nullptr});
}

// The place of an image's point, as a photo's matrix has it.
static Rect Transformed(const cairo_matrix_t& inMatrix, const Rect& inRect) {
    // Finds the box around the four corners, since a turned rectangle has others at its extremes.
    // A quarter turn that takes (x, y) to (-y, x) makes 0, 0, 40, 30 into -30, 0, 0, 40.
    double left = 1e9, top = 1e9, right = -1e9, bottom = -1e9;
    for (double x : {double(inRect.left), double(inRect.right)}) {
        for (double y : {double(inRect.top), double(inRect.bottom)}) {
            double toX = x, toY = y;
            cairo_matrix_transform_point(&inMatrix, &toX, &toY);
            left = std::min(left, toX), right = std::max(right, toX);
            top = std::min(top, toY), bottom = std::max(bottom, toY);
        }
    }
    const auto whole = [](double value) { return int32_t(std::lround(value)); };
    return {whole(left), whole(top), whole(right), whole(bottom)};
}

// Draws the image as the matrix turns it.
static ImagePtr Turn(cairo_surface_t* inImage, cairo_matrix_t inMatrix, const Rect& inTo) {
    // inTo is the box that Transformed gives for the same matrix. Null when it is empty or too
    // large.
    if (inTo.IsEmpty() || inTo.Area() > kMostPixels) return nullptr;
    ImagePtr turned(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, inTo.Width(), inTo.Height()));
    cairo_t* context = cairo_create(turned.get());
    // Cairo applies the later call first: a point goes through the matrix, then moves so that the
    // box begins at 0, 0.
    cairo_translate(context, -inTo.left, -inTo.top);
    cairo_transform(context, &inMatrix);
    cairo_set_source_surface(context, inImage, 0, 0);
    cairo_paint(context);
    cairo_destroy(context);
    return turned;
}

void PictureReader::DrawPhoto(uint16_t inOpcode) {
    // The photo gets an input of its own, so fData stands behind it whichever way this method
    // returns.
    PictureInput photo(fData.Take(fData.Long()));
    photo.Take(2);
    double numbers[9];
    for (double& number : numbers) number = photo.Fixed();
    // The nine numbers are a matrix in rows of three, whose third column isn't used. Cairo wants
    // xx, yx, xy, yy and then the offset, which comes from the last row.
    const cairo_matrix_t matrix{numbers[0], numbers[1], numbers[3], numbers[4], numbers[6], numbers[7]};
    const uint32_t matteSize = photo.Long();
    photo.Take(8);
    if (inOpcode != kOpPhoto) { // pixels as another opcode has them
        photo.Take(matteSize);
        const uint16_t opcode = photo.Word();
        if (opcode < 0x90 || opcode > 0x9B) return;
        // DrawPixels reads from fData, so the photo's bytes take its place for the call and are
        // put back afterwards.
        std::swap(fData, photo);
        DrawPixels(opcode);
        std::swap(fData, photo);
        return;
    }
    const Transfer transfer = ToTransfer(photo.Word());
    const Rect part = photo.GetRect();
    photo.Take(4);
    const uint32_t maskSize = photo.Long();
    photo.Take(matteSize);
    std::optional<Region> mask;
    if (maskSize) mask = Map(PictureInput(photo.Take(maskSize)).GetRegion());

    const uint32_t descriptionSize = photo.Long();
    // The description's size includes its own four bytes; a smaller one would wrap around in the
    // subtraction below.
    if (photo.IsDamaged() || descriptionSize < 4) return;
    photo.Take(descriptionSize - 4);
    DrawPhotoFile(photo.Take(photo.Left()), part, matrix,
                  {.transfer = transfer, .back = fBack, .blend = fBlend, .mask = mask ? &*mask : nullptr});
}

// Tries three ways in turn: a shrunken image for a port that shows fewer pixels, the file itself
// for a printer, and otherwise the decoded image, turned if need be. Images are cached under a
// hash of the file, so decoding happens inside the lookup. fPhotoPlace tells DrawPixels where the
// photo went.
void PictureReader::DrawPhotoFile(std::span<const uint8_t> inFile, const Rect& inPart, const cairo_matrix_t& inMatrix,
                                  const CopyOptions& inOptions) {
    const ContentHash name(inFile);
    const auto find = [&] { return FindImage(name, [&] { return UnpackedImage{DecodeImage(inFile)}; }); };
    // Anything but a plain scaling and shift counts as turned, mirroring included.
    const bool isTurned = inMatrix.xy || inMatrix.yx || inMatrix.xx < 0 || inMatrix.yy < 0;
    const Rect shown = Map(Transformed(inMatrix, inPart));
    if (!isTurned && inOptions.transfer == Transfer::kCopy && ShrinksTo(shown, inPart)) {
        const auto small = FindShrunkImage(name, inPart, shown, fPort.Scale(), find).image;
        // Without an image fPhotoPlace isn't set here, so pixels that follow for the same place
        // can still be drawn.
        if (!small) return;
        fPhotoPlace = shown;
        return fPort.CopyImage(small.get(), {0, 0, shown.Width(), shown.Height()}, shown, inOptions);
    }
    // A page takes the file as it is. To find out that it can't takes long, too: then a pixel without a file is kept.
    if (!isTurned && inOptions.transfer == Transfer::kCopy && fPort.Kind() == PortKind::kPrinter) {
        // The pixel that carries the file and the decoded image come from the same file, so the
        // added number keeps their names apart.
        ContentHash nameOfFile = name;
        nameOfFile.AddNumber(1);
        const auto findFile = [&] {
            ImagePtr pixel = StandForPhoto(inFile);
            return UnpackedImage{pixel ? std::move(pixel) : NewImage(1, std::array{Color()})};
        };
        const auto photo = FindImage(nameOfFile, findFile).image;
        const Rect whole = PhotoBounds(photo.get());
        // The file can stand in just for the whole photo; a part of it has to be cut from decoded
        // pixels. An empty part means the whole.
        if (!JpegBytes(photo.get()).empty() && (inPart.IsEmpty() || Intersection(inPart, whole) == whole)) {
            fPhotoPlace = Map(Transformed(inMatrix, whole));
            return fPort.CopyImage(photo.get(), ImageBounds(photo.get()), fPhotoPlace, inOptions);
        }
    }
    const auto image = find().image;
    if (!image) return;
    const Rect bounds = ImageBounds(image.get());
    const Rect from = inPart.IsEmpty() ? bounds : Intersection(inPart, bounds);
    const Rect to = Transformed(inMatrix, from);
    fPhotoPlace = Map(to);
    // The turned image already has the matrix in it and is as large as the box, so it is copied
    // from 0, 0.
    if (isTurned) {
        if (const ImagePtr turned = Turn(image.get(), inMatrix, to))
            fPort.CopyImage(turned.get(), {0, 0, to.Width(), to.Height()}, fPhotoPlace, inOptions);
    } else {
        fPort.CopyImage(image.get(), from, fPhotoPlace, inOptions);
    }
}

// At its natural size and with nothing around it, as an imported photo is recorded.
std::span<const uint8_t> PhotoIn(std::span<const uint8_t> inPicture) {
    // Walks through the picture in the order of its bytes and gives up with an empty span at the
    // first thing that differs from a lone photo. The result points into inPicture and is valid as
    // long as those bytes are.
    PictureInput data(inPicture);
    data.Take(2);
    Rect frame = data.GetRect();
    if (data.Long() != kSecondVersion) return {};
    uint16_t opcode = data.Word();
    if (opcode == kOpHeader) {
        // The fine frame replaces the first one, and what follows is compared with it.
        if (const auto fine = ReadFineFrame(data)) frame = fine->frame;
        opcode = data.Word();
    }
    if (opcode == kOpClip) {
        // A clip is accepted if it cuts off nothing of the frame.
        if (!(data.GetRegion() == Region(frame))) return {};
        opcode = data.Word();
    }
    if (opcode != kOpPhoto) return {};
    PictureInput photo(data.Take(data.Long()));
    // Opcodes begin at even positions, so a photo of odd length has one byte behind it.
    if (data.Position() & 1) data.Take(1);
    if (data.Word() != kOpEnd || photo.Left() < kPhotoHeaderSize + kPhotoDescriptionSize) return {};

    photo.Take(2);
    // The matrix must neither scale nor turn, and must shift to the frame's corner. Comparing for
    // equality is exact here, as whole numbers and 65536ths fit a double.
    for (const double natural : {1.0, 0.0, 0.0, 0.0, 1.0, 0.0, double(frame.left), double(frame.top)})
        if (photo.Fixed() != natural) return {};
    // The ninth number, the matte's size, eight more bytes and the transfer mode, in the order in
    // which DrawPhoto reads them.
    photo.Take(18);
    const Rect part = photo.GetRect();
    photo.Take(4);
    // Each Long moves on, so the order of the tests matters: first the mask's size, which must be
    // zero, then the description's size, then its type.
    if (part != Rect{0, 0, frame.Width(), frame.Height()} || photo.Long() || photo.Long() != kPhotoDescriptionSize ||
        photo.Long() != "jpeg"_type)
        return {};
    // The size and the type, four bytes each, have been read already; the file begins behind the
    // rest.
    photo.Take(kPhotoDescriptionSize - 8);
    return photo.Take(photo.Left());
}

} // namespace platform
