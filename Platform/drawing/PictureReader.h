// Replays a picture, opcode by opcode, with all that its drawing depends on.
#pragma once

#include "Platform/drawing/PictureData.h"

#include <cairo.h>

#include <map>
#include <string>

namespace platform {

class Font;

class PictureReader {
public:
    PictureReader(std::span<const uint8_t> inPicture, Port& ioPort, const Rect& inTo);
    PictureReader(const PictureReader&) = delete;
    PictureReader& operator=(const PictureReader&) = delete;
    ~PictureReader() { fPort.SetClip(fOldClip); }

    bool Replay(); // false when the data are damaged; what came before is drawn

private:
    // An opcode, or several that are alike: what runs it, or else how its data are skipped.
    struct Opcode {
        uint16_t first, last;
        void (PictureReader::*run)(uint16_t inOpcode);
        int16_t size; // of the data, or one of the two below
    };
    static constexpr int16_t kWordSized = -1, kLongSized = -2; // a count comes first
    static const Opcode kOpcodes[];

    // What shapes are filled with: a pattern of two colours, or an image of its own.
    struct Paint {
        Pattern pattern = kSolid;
        std::shared_ptr<cairo_surface_t> image;
        std::optional<Color> color; // in place of the foreground
    };

    // Where things of the picture come to lie in the port.
    int32_t MapX(double inX) const;
    int32_t MapY(double inY) const;
    Point Map(Point inPoint) const { return {MapX(inPoint.x), MapY(inPoint.y)}; }
    Rect Map(const Rect& inRect) const {
        return {MapX(inRect.left), MapY(inRect.top), MapX(inRect.right), MapY(inRect.bottom)};
    }
    Region Map(const Region& inRegion) const;
    void SetFrame(const Rect& inFrame);
    double PenWidth(int32_t inSize, double inScale) const;

    bool ReadHeader();
    void Run(uint16_t inOpcode);

    void SetExtendedHeader(uint16_t);
    void SetClip(uint16_t);
    void SetOrigin(uint16_t);
    Paint& PaintOf(uint16_t inOpcode);
    void SetPattern(uint16_t inOpcode);
    void SetPixelPattern(uint16_t inOpcode);
    void SetPen(uint16_t inOpcode);
    void SetColor(uint16_t inOpcode);
    void SetOvalSize(uint16_t) { fOvalSize = fData.GetPoint(); }
    void ReadComment(uint16_t inOpcode);

    void DrawLine(uint16_t inOpcode);
    void DrawShape(uint16_t inOpcode);
    void ReadPolygon();
    void FrameRect(Port& ioPort, const Rect& inRect, const Ink& inInk) const;
    template <typename F>
    void Fill(uint16_t inVerb, const Rect& inBounds, F inDraw);

    void SetText(uint16_t inOpcode);
    void SetFontName(uint16_t);
    void DrawText(uint16_t inOpcode);
    void DrawDescribedText(PictureInput& ioText);
    void ShowText(std::u16string_view inText, const Font& inFont);
    void ShowRun(const GlyphRun& inRun, double inX, double inY, double inScale, double inDegrees);

    void DrawPixels(uint16_t inOpcode);
    bool ShrinksTo(const Rect& inShown, const Rect& inPart) const; // on a screen
    // With a place where they are shown, as small as that.
    std::shared_ptr<cairo_surface_t> UnpackPixels(const PixelMap& inMap, bool inPacked, const Region* inMask,
                                                  const Rect* inShown);
    void SetBitColors(PixelMap& ioMap, Transfer& ioTransfer) const;
    void DrawPhoto(uint16_t inOpcode);
    void DrawPhotoFile(std::span<const uint8_t> inFile, const Rect& inPart, const cairo_matrix_t& inMatrix,
                       const CopyOptions& inOptions);
    static Transfer ToTransfer(uint16_t inMode);

    PictureInput fData;
    Port& fPort;
    const Region fOldClip;
    Rect fFrame, fTo;
    double fScaleX = 1, fScaleY = 1;
    bool fVersion2 = false;

    Color fFore = 0, fBack = 0xFFFFFF;
    uint8_t fBlend = 128;
    Paint fPenPaint, fFillPaint, fBackPaint;
    Point fPenSize{1, 1}, fPenPlace;
    double fPenRatio = 1;
    uint16_t fPenMode = kModePattern;

    // The shapes that opcodes may draw again.
    Rect fRects[4]; // rectangle, round one, oval, arc
    Point fOvalSize;
    std::vector<Point> fPolygon;
    Rect fPolygonBounds;
    Region fRegion;

    int16_t fFont = 0, fTextSize = 12;
    uint8_t fTextFace = 0;
    uint16_t fTextMode = 1;
    double fSpaceExtra = 0, fCharExtra = 0, fTextRatio = 1;
    Point fTextPlace;
    std::map<int16_t, std::u16string> fFontNames; // by their numbers in the picture
    bool fTextIsDrawn = false;                    // the next text was described before

    // Where the last photo went. What says or shows there that it can't be seen is left out.
    Rect fPhotoPlace;
};

} // namespace platform
