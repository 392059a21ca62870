/*
 * Replays a picture's bytes onto a port, scaled from the picture's own frame to a target
 * rectangle. The header is read first, since it settles the scale and whether opcodes take one
 * byte or two. Each opcode is then looked up in a table that names a method to run or the bytes to
 * skip. Settings stay in the reader for the drawing that follows. The methods share one input, so
 * one that took too much or too little would make the next opcode start in the wrong place.
 */
#include "Platform/drawing/PictureReader.h"

#include "Platform/drawing/Pictures.h"

namespace platform {

// In order. What no entry names is reserved and skipped by its range's rule.
const PictureReader::Opcode PictureReader::kOpcodes[] = {
    {0x0000, 0x0000, nullptr, 0},
    {kOpClip, kOpClip, &PictureReader::SetClip, 0},
    {0x0002, 0x0002, &PictureReader::SetPattern, 0},
    {kOpTextFont, 0x0006, &PictureReader::SetText, 0},
    {kOpPenSize, kOpPenMode, &PictureReader::SetPen, 0},
    {kOpPenPattern, 0x000A, &PictureReader::SetPattern, 0},
    {kOpOvalSize, kOpOvalSize, &PictureReader::SetOvalSize, 0},
    {0x000C, 0x000C, &PictureReader::SetOrigin, 0},
    {kOpTextSize, kOpTextSize, &PictureReader::SetText, 0},
    {0x000E, 0x000F, &PictureReader::SetColor, 0},
    {0x0010, 0x0010, &PictureReader::SetText, 0},
    {0x0011, 0x0011, nullptr, 1},
    {0x0012, 0x0014, &PictureReader::SetPixelPattern, 0},
    {0x0015, 0x0015, nullptr, 2},
    {0x0016, 0x0016, &PictureReader::SetText, 0},
    {0x0017, 0x0019, nullptr, 0},
    {kOpForeColor, kOpBackColor, &PictureReader::SetColor, 0},
    {0x001C, 0x001C, nullptr, 0},
    {0x001D, 0x001D, nullptr, 6},
    {0x001E, 0x001E, nullptr, 0},
    {kOpBlendColor, kOpBlendColor, &PictureReader::SetColor, 0},
    {kOpLine, 0x0023, &PictureReader::DrawLine, 0},
    {0x0024, 0x0027, nullptr, kWordSized},
    {kOpLongText, 0x002B, &PictureReader::DrawText, 0},
    {kOpFontName, kOpFontName, &PictureReader::SetFontName, 0},
    {0x002D, 0x002F, nullptr, kWordSized},
    {kOpRect, 0x008F, &PictureReader::DrawShape, 0},
    {0x0090, 0x0091, &PictureReader::DrawPixels, 0},
    {0x0092, 0x0097, nullptr, kWordSized},
    {0x0098, 0x009B, &PictureReader::DrawPixels, 0},
    {0x009C, 0x009F, nullptr, kWordSized},
    {0x00A0, kOpLongComment, &PictureReader::ReadComment, 0},
    {0x00A2, 0x00AF, nullptr, kWordSized},
    {0x00B0, 0x00CF, nullptr, 0},
    {0x00D0, 0x00FE, nullptr, kLongSized},
    {kOpHeader, kOpHeader, &PictureReader::SetExtendedHeader, 0},
    {0x8000, 0x80FF, nullptr, 0},
    {kOpPhoto, 0x8201, &PictureReader::DrawPhoto, 0},
    {0x8100, 0xFFFF, nullptr, kLongSized},
};

PictureReader::PictureReader(std::span<const uint8_t> inPicture, Port& ioPort, const Rect& inTo)
    : fData(inPicture), fPort(ioPort), fOldClip(ioPort.Clip()), fTo(inTo) {
    fBackPaint.pattern = {};
}

// ---- Places ----

void PictureReader::SetFrame(const Rect& inFrame) {
    // Width and height are divisors, so ReadHeader refuses an empty frame before it calls this. A
    // frame 200 wide shown 100 wide gives 0.5, and a point 50 from its left edge lands 25 from
    // fTo.left.
    fFrame = inFrame;
    fScaleX = double(fTo.Width()) / fFrame.Width();
    fScaleY = double(fTo.Height()) / fFrame.Height();
}

// Limited before the cast, because casting a double outside the range of int32_t is undefined. One
// billion also leaves room for the target's edge that MapX and MapY add.
static int32_t ToWhole(double inValue) { return int32_t(std::clamp(std::round(inValue), -1e9, 1e9)); }

int32_t PictureReader::MapX(double inX) const { return ToWhole((inX - fFrame.left) * fScaleX) + fTo.left; }
int32_t PictureReader::MapY(double inY) const { return ToWhole((inY - fFrame.top) * fScaleY) + fTo.top; }

Region PictureReader::Map(const Region& inRegion) const {
    Region region = inRegion;
    region.Map(fFrame, fTo);
    return region;
}

// Lines stay visible on an image; paper shows the thinnest.
double PictureReader::PenWidth(int32_t inSize, double inScale) const {
    // A size of 1 at scale 0.25 rounds to 0 on an image and is lifted to 1. Elsewhere it stays
    // 0.25, times the ratio that a line width comment last gave.
    if (inSize <= 0) return 0;
    if (fPort.Kind() == PortKind::kImage) return std::max(1.0, std::round(inSize * inScale));
    return inSize * fPenRatio * inScale;
}

// ---- Opcodes ----

// The size in front is only that of old pictures, and nobody's business.
bool PictureReader::ReadHeader() {
    fData.Take(2);
    const Rect frame = fData.GetRect();
    const uint16_t version = fData.Word();
    // The second word is read only after 0x0011. In an old picture the first opcode follows 0x1101
    // directly and must stay unread.
    fVersion2 = version == 0x0011 && fData.Word() == 0x02FF;
    if (fData.IsDamaged() || (!fVersion2 && version != 0x1101)) return false;
    if (frame.IsEmpty() || fTo.IsEmpty()) return false;
    SetFrame(frame);
    return true;
}

// True only when the end opcode is reached; data that run out before it give false. Two-byte
// opcodes start at even positions, so a byte of padding is skipped before them.
bool PictureReader::Replay() {
    if (!ReadHeader()) return false;
    while (fData.Left() && !fData.IsDamaged()) {
        if (fVersion2 && fData.Position() & 1) fData.Take(1);
        const uint16_t opcode = fVersion2 ? fData.Word() : fData.Byte();
        if (opcode == kOpEnd) return true;
        Run(opcode);
    }
    return false;
}

// The first entry that fits wins, so the photo's must stand before the wide range from 0x8100,
// which would skip it. An opcode that no entry covers, such as 0x0300, skips 3 * 2 = 6 bytes.
void PictureReader::Run(uint16_t inOpcode) {
    for (const Opcode& entry : kOpcodes) {
        if (inOpcode < entry.first || inOpcode > entry.last) continue;
        if (entry.run) return (this->*entry.run)(inOpcode);
        const size_t size = entry.size == kWordSized   ? fData.Word()
                            : entry.size == kLongSized ? fData.Long()
                                                       : entry.size;
        fData.Take(size);
        return;
    }
    fData.Take(size_t(inOpcode >> 8) * 2); // the rest has twice as many bytes as its high byte says
}

// ---- What things are drawn with ----

// Pictures of a finer resolution have coordinates of their own.
void PictureReader::SetExtendedHeader(uint16_t) {
    if (const auto fine = ReadFineFrame(fData)) SetFrame(fine->frame);
}

// Cut from fOldClip and not from the clip before it, so a later opcode can widen the area again,
// but not past what the port allowed at the start.
void PictureReader::SetClip(uint16_t) {
    Region clip = Map(fData.GetRegion());
    if (fData.IsDamaged()) return;
    clip.Intersect(fOldClip);
    fPort.SetClip(clip);
}

// Only the frame moves; its size, and so the scale, stays. After dx = 10 a point must lie 10
// further right to land where it did before.
void PictureReader::SetOrigin(uint16_t) {
    const int16_t dx = fData.Short(), dy = fData.Short();
    fFrame = {fFrame.left + dx, fFrame.top + dy, fFrame.right + dx, fFrame.bottom + dy};
}

PictureReader::Paint& PictureReader::PaintOf(uint16_t inOpcode) {
    switch (inOpcode) {
    case kOpPenPattern:
    case 0x13: return fPenPaint;
    case 0x0A:
    case 0x14: return fFillPaint;
    default: return fBackPaint;
    }
}

// Starting from a fresh Paint drops the image or colour that an earlier pixel pattern left.
void PictureReader::SetPattern(uint16_t inOpcode) {
    Paint paint;
    for (uint8_t& row : paint.pattern) row = fData.Byte();
    PaintOf(inOpcode) = paint;
}

void PictureReader::SetPixelPattern(uint16_t inOpcode) {
    constexpr uint16_t kImage = 1, kColor = 2;
    const uint16_t kind = fData.Word();
    // Reads the plain pattern that lies between the kind and the rest. It also replaces the whole
    // Paint, so image and colour can be set only after it.
    SetPattern(inOpcode);
    if (kind == kColor) {
        PaintOf(inOpcode).pattern = kSolid;
        PaintOf(inOpcode).color = fData.GetColor();
    } else if (kind == kImage) {
        const PixelMap map = ReadPixelMap(fData, false);
        PaintOf(inOpcode).image = ReadPixels(fData, map, true);
    } else {
        // The length of an unknown kind can't be told, so the next opcode can't be found and
        // Replay has to stop.
        fData.SetDamaged();
    }
}

void PictureReader::SetPen(uint16_t inOpcode) {
    if (inOpcode == kOpPenSize)
        fPenSize = fData.GetPoint();
    else
        fPenMode = fData.Word();
}

static Color OldColor(uint32_t inNumber) {
    static constexpr struct {
        uint32_t number;
        Color color;
    } kColors[] = {{33, 0x000000},  {30, 0xFFFFFF},  {205, 0x0608DD}, {341, 0x14B71F},
                   {409, 0xD40000}, {273, 0xEAAB02}, {137, 0x8408F2}, {69, 0x05F3FC}};
    for (const auto& entry : kColors)
        if (entry.number == inNumber) return entry.color;
    return 0;
}

void PictureReader::SetColor(uint16_t inOpcode) {
    switch (inOpcode) {
    case 0x0E: fFore = OldColor(fData.Long()); break;
    case 0x0F: fBack = OldColor(fData.Long()); break;
    case kOpForeColor: fFore = fData.GetColor(); break;
    case kOpBackColor: fBack = fData.GetColor(); break;
    default: fBlend = uint8_t(fData.GetColor());
    }
}

void PictureReader::ReadComment(uint16_t inOpcode) {
    const uint16_t kind = fData.Word();
    if (inOpcode != kOpLongComment) return;
    // Taking the comment out as an input of its own keeps fData in step, however much of it is
    // read. Short comments end after their kind.
    PictureInput comment(fData.Take(fData.Word()));
    if (kind == kCommentLineWidth) {
        const double part = comment.Short(), whole = comment.Short();
        if (part > 0 && whole > 0) fPenRatio = part / whole;
    } else if (kind == kCommentApplication && comment.Long() == kTextComment) {
        DrawDescribedText(comment);
    }
}

// ---- The whole ----

std::optional<Rect> PictureFrame(std::span<const uint8_t> inPicture) {
    PictureInput data(inPicture);
    data.Take(2);
    const Rect frame = data.GetRect();
    const uint16_t version = data.Word();
    if (version == 0x1101 || (version == 0x0011 && data.Word() == 0x02FF)) return frame;
    return {};
}

bool DrawPicture(std::span<const uint8_t> inPicture, Port& ioPort, const Rect& inTo) {
    // The temporary reader is destroyed before this returns, and its destructor gives the port its
    // old clip back.
    return PictureReader(inPicture, ioPort, inTo).Replay();
}

} // namespace platform
