// The drawing context that all drawing and measuring goes through. A painter draws on a port (a window's, an offscreen
// image, a page, a picture that is being recorded) with the colours, patterns, font and modes that it keeps. Callers
// draw in their own coordinates: the painter's origin, moved with a push and moved back with a pop, places them in the
// port.
//
// Colours are 0x00BBGGRR; setters that take an index ask the painter's look for the colour. A painter without a port
// draws nothing, and measures as any other.
#pragma once

#include "Platform/drawing/Port.h"
#include "Platform/text/TextLayout.h"
#include "core/VStack.h"
#include "core/VString.h"
#include "graphics/VLook.h"
#include "graphics/VRegion.h"

#include <initializer_list>
#include <memory>

namespace platform {
class PictureRecorder;
}

namespace oldpack {

class VFrame;
class VIcon;
class VPictData;
class VPicture;
class VPolygon;

// How what is drawn meets what is there: 0 covers it, 1 and 8 draw the pattern's set bits only, 2 inverts it.
enum VDrawingMode : int16_t { kCoverMode = 0, kSetBitsMode = 1, kInvertMode = 2 };
// The black part is drawn in white, and so are the lines of icons on a selected row.
enum VIconMode : int32_t { kPlainIcon, kDarkenedIcon, kFadedIcon, kBlackPartIcon, kSelectedIcon };

// Patterns that lines and areas are drawn in, by number.
enum : uint8_t { kDottedPattern = 3, kWavyPattern = 4, kSolidPattern = 6 };

enum VBoxAlign : int32_t { kAtLeft, kCentered, kAtRight, kAtTop = kAtLeft, kAtBottom = kAtRight }; // of text

class VPainter : public VObject {
public:
    explicit VPainter(platform::Port* inPort = nullptr); // the port stays its owner's
    VPainter(const VPainter&) = delete;
    VPainter& operator=(const VPainter&) = delete;

    // Where it draws. Attaching brings the drawing state back to its defaults and the origin to 0.
    void AttachPort(platform::Port* inPort);
    platform::Port& GetPort() const { return fPort ? *fPort : *fNowhere; }
    bool HasPort() const { return fPort != nullptr; }
    virtual bool IsPictureRecorder() const { return false; }
    virtual bool IsPrinter() const { return false; }
    virtual int32_t GetOffscreenWidth() const { return 0; }
    virtual int32_t GetOffscreenHeight() const { return 0; }

    // Buffering: only a screen painter does it.
    virtual void BeginBuffering(const VFrame& inFrame) {}
    virtual void FlushBuffer(bool inKeep) {} // goes on buffering, or ends it
    virtual void FlushBufferRect(const VRect& inRect, bool inKeep) {}
    virtual void FlushBufferRegion(const VRegion& inRegion, bool inKeep) {}
    virtual void EndBuffering() {} // shows nothing of what was drawn since the last flush
    virtual bool IsBuffering() const { return false; }

    virtual void ResetPort(); // empties all stacks; the origin is 0, the text upright
    void ResetState();        // the look's colours, solid patterns, thin lines, the look's small font

    // Looks. Every kind from -1 up stands for one of two: 3 (Windows) or 5 (theme).
    void SetLook(int32_t inKind);
    int32_t GetLook() const { return fLookKind; }
    VLookHandler& GetLookHandler() const { return oldpack::GetLookHandler(fLookKind); }

    // Colours, patterns, modes.
    void SetLineColor(int32_t inIndex) { fLineColor = GetLookHandler().GetColor(inIndex); }
    void SetFillColor(int32_t inIndex) { fFillColor = GetLookHandler().GetColor(inIndex); }
    void SetBackColor(int32_t inIndex) { fBackColor = GetLookHandler().GetColor(inIndex); }
    void SetTextColor(int32_t inIndex) { fTextColor = GetLookHandler().GetColor(inIndex); }
    void SetLineColorDirect(uint32_t inColor) { fLineColor = inColor; }
    void SetFillColorDirect(uint32_t inColor) { fFillColor = inColor; }
    void SetBackColorDirect(uint32_t inColor) { fBackColor = inColor; }
    void SetTextColorDirect(uint32_t inColor) { fTextColor = inColor; }
    uint32_t GetLineColor() const { return fLineColor; }
    uint32_t GetFillColor() const { return fFillColor; }
    // 0 empty, 2 to 4 greys, 6 solid, 7 to 9 lines and grid, 10 to 12 diagonals; unknown numbers change nothing.
    void SetLinePattern(uint32_t inIndex) { MakePattern(inIndex, fLinePattern); }
    void SetFillPattern(uint32_t inIndex) { MakePattern(inIndex, fFillPattern); }
    void SetFillPatternDirect(const platform::Pattern& inPattern) { fFillPattern = inPattern; }
    void SetLineWidth(double inWidth) { fLineWidth = inWidth; }
    int16_t SetDrawingMode(int16_t inMode) { return std::exchange(fDrawingMode, inMode); } // answers the one before
    int16_t SetTextMode(int16_t inMode) { return std::exchange(fTextMode, inMode); }
    void SetTextAngle(double inDegrees);                                                  // counter-clockwise
    uint8_t SetDrawFlags(uint8_t inLevel) { return std::exchange(fBlendLevel, inLevel); } // for copies that blend

    // The origin.
    void PushOrigin(int32_t inDX, int32_t inDY);
    void PopOrigin();
    VPoint GetOrigin() const;                                  // in the window, also while buffering
    VPoint GetOriginStackTop() const { return fBufferOrigin; } // of the buffered frame in its window, else 0
    platform::Rect ToPort(int32_t inLeft, int32_t inTop, int32_t inWidth, int32_t inHeight) const;
    platform::Rect ToPort(const VShape& inBox) const {
        return ToPort(inBox.left, inBox.top, inBox.width, inBox.height);
    }

    // The pen, from which text is drawn.
    void MoveTo(double inX, double inY) { fPen = {inX, inY}; }
    void MoveBy(double inDX, double inDY); // whole steps across
    void AdvancePen(double inDX) { fPen.x += inDX; }
    void GetPenPosition(double& outX, double& outY) const { outX = fPen.x, outY = fPen.y; }
    void PushPenPosition() { fPenStack.Push(fPen); }
    void PopPenPosition() { fPen = fPenStack.Pop(); }

    // The clip. A clip is replaced, or narrowed to what lies in both.
    void PushClip(bool inToBounds); // saves it, and may open it to the whole port
    void PopClip();
    void SetClipRect(const VRect& inRect, bool inIntersect);
    void ClipToRect(const VFrame& inFrame, const VRect* inRect, bool inIntersect); // a frame, or a part of it
    void ClipToRegion(const VRegion& inRegion, bool inIntersect);                  // in the port's coordinates
    VRect GetClipBounds() const;                                                   // in the caller's coordinates
    bool IsRectObjectVisible(const VRect& inRect) const;
    bool IsFrameVisible(const VFrame& inFrame) const;

    // Shapes. A thick line is centred on its points.
    void DrawLine(int32_t inX1, int32_t inY1, int32_t inX2, int32_t inY2);
    void DrawLines(int32_t inX, int32_t inY, std::initializer_list<VPoint> inSteps); // each from the end of the last
    void DrawLineObject(const VLine& inLine);
    void FillRect(int32_t inLeft, int32_t inTop, int32_t inWidth, int32_t inHeight);
    void FrameRect(int32_t inLeft, int32_t inTop, int32_t inWidth, int32_t inHeight);
    void EraseRect(int32_t inLeft, int32_t inTop, int32_t inWidth, int32_t inHeight);
    void FillAndFrameRect(int32_t inLeft, int32_t inTop, int32_t inWidth, int32_t inHeight);
    void FillRect(const VShape& inBox) { FillRect(inBox.left, inBox.top, inBox.width, inBox.height); }
    void FrameRect(const VShape& inBox) { FrameRect(inBox.left, inBox.top, inBox.width, inBox.height); }
    void EraseRect(const VShape& inBox) { EraseRect(inBox.left, inBox.top, inBox.width, inBox.height); }
    void FillAndFrameRect(const VShape& inBox) { FillAndFrameRect(inBox.left, inBox.top, inBox.width, inBox.height); }
    void FillRectChecked(const VRect& inRect); // in a checkerboard, which means "no value"
    void FillPolygon(const VPolygon& inPolygon);
    void FrameRegion(const VRegion& inRegion);
    void EraseRegion(const VRegion& inRegion);
    void SetPixel(int32_t inX, int32_t inY, uint32_t inColor);
    void ScrollRect(const VRect& inRect, int32_t inDX, int32_t inDY); // what it uncovers is left to be drawn anew

    // The font.
    void SetFont(int16_t inKind); // the look's font of that kind
    void SetFontName(const VString& inName) { fFont.name.FromString(inName), InvalidateFont(); }
    void GetFontName(VString& outName) const { outName.FromString(fFont.name); }
    void SetFontSize(double inSize) { fFont.size = inSize, InvalidateFont(); }
    double GetFontSize() const { return fFont.size; }
    void SetFontBold(bool inOn) { SetFontStyle(platform::kBold, inOn); }
    void SetFontItalic(bool inOn) { SetFontStyle(platform::kItalic, inOn); }
    void SetFontUnderline(bool inOn) { SetFontStyle(platform::kUnderline, inOn); }
    bool IsFontBold() const { return fFont.style & platform::kBold; }
    bool IsFontItalic() const { return fFont.style & platform::kItalic; }
    bool IsFontUnderline() const { return fFont.style & platform::kUnderline; }
    void PushFont() { fFontStack.Push(fFont); }
    void PopFont() { fFont = fFontStack.Pop(); }
    const platform::Font& GetFont();
    int16_t GetFontAscent(); // whole pixels, enough for every letter
    int16_t GetFontDescent();
    int16_t GetFontLeading();
    int16_t GetFontLineHeight();

    // Measuring text. Widths are those of the shaped run, unrounded, and grow with the scale: a run is as wide on every
    // port and at every zoom, and moves the pen by just that.
    double MeasureTextRun(std::u16string_view inText, double inScale = 1);
    double GetStringWidth(const VString& inText);
    double GetCharWidth(UniChar inChar, double inScale = 1) { return MeasureTextRun({&inChar, 1}, inScale); }
    // Where the caret stands before each character and after the last; from right to left the places descend.
    std::vector<double> MeasureCharPositions(std::u16string_view inText);

    // Drawing text. Runs begin at the pen and move it, unless they are turned. Boxes align their text, by VBoxAlign,
    // and leave the pen alone.
    void DrawTextRun(std::u16string_view inText, double inScale = 1);
    void DrawTextAt(const VString& inText);
    // Wrapped, or in one line cut to fit, as the system's own controls have it.
    void DrawTextInBox(const VString& inText, int32_t inHorizontal, int32_t inVertical, int32_t inLeft, int32_t inTop,
                       int32_t inWidth, int32_t inHeight, bool inOneLine);
    void DrawTextInRect(const VString& inText, int32_t inHorizontal, int32_t inVertical, const VShape& inBox,
                        bool inOneLine) {
        DrawTextInBox(inText, inHorizontal, inVertical, inBox.left, inBox.top, inBox.width, inBox.height, inOneLine);
    }
    // An element of the interface, or a plain framed box when the look has none.
    void DrawFramedTextBox(int32_t inElement, int32_t inState, int32_t inLeft, int32_t inTop, int32_t inWidth,
                           int32_t inHeight, const VString* inLabel = nullptr, intptr_t inInfo = 0);

    // Pictures and pixels.
    struct PictureRects {
        platform::Rect picture, frame; // where the whole picture lands, and its box
    };
    // In the port. Modes: 1 top left, 2 centred, 3 tiled, 4 fitted at the top left, 5 stretched, 6 fitted and centred.
    PictureRects ComputePictureRects(const VShape& inBox, int32_t inWidth, int32_t inHeight, int32_t inMode,
                                     double inScale) const;
    void DrawPicture(const VPicture& inPicture, double inScale);
    std::unique_ptr<VPictData> MakePictureFromOffscreen();
    void DrawIcon(const VIcon& inIcon, int32_t inMode); // a VIconMode
    // Codes: 0 copy, 1 or, 2 xor, 3 clear, 4 to 7 the same of inverted pixels, 8 transparent, 10 blend.
    void CopyBitsToPainter(const VRect& inFrom, VPainter& ioPainter, const VRect& inTo, int32_t inCode);
    void CopyBitsToFrame(const VFrame& inFrame, const VRect& inFrom, const VRect& inTo, int32_t inCode);
    void DrawGrowIcon(); // in the window's corner; while buffering, at the next flush

protected:
    void PaintGrowIcon();

    platform::Port* fPort = nullptr; // null: fNowhere takes its place
    VPoint fOrigin;
    VPoint fBufferOrigin;
    bool fGrowIconPending = false;

private:
    struct Pen {
        double x = 0, y = 0;
    };
    struct FontSettings {
        VStr<80> name;
        double size = 9;
        uint8_t style = 0;                    // as in platform::TextStyle
        const platform::Font* font = nullptr; // all that, once it was asked for
    };

    static void MakePattern(uint32_t inIndex, platform::Pattern& outPattern);
    void InvalidateFont() { fFont.font = nullptr; }
    void SetFontStyle(uint8_t inStyle, bool inOn) {
        fFont.style = uint8_t(inOn ? fFont.style | inStyle : fFont.style & ~inStyle);
        InvalidateFont();
    }
    void DrawRun(const platform::GlyphRun& inRun, double inX, double inY, double inScale = 1, double inDegrees = 0);
    void DrawTextLine(std::u16string_view inText, int32_t inHorizontal, int32_t inVertical, const VShape& inBox);
    void DrawWrappedText(std::u16string_view inText, int32_t inHorizontal, int32_t inVertical, const VShape& inBox);
    platform::Ink LineInk() const;
    platform::Ink FillInk() const;
    platform::Rect PlaceInPort(const VFrame& inFrame, const VRect* inRect) const;
    void Clip(const platform::Region& inRegion, bool inIntersect);
    void DrawPortLine(platform::Point inFrom, platform::Point inTo);

    std::unique_ptr<platform::Port> fNowhere = platform::NewMeasuringPort();
    int32_t fLookKind = 5;
    uint32_t fLineColor = 0, fFillColor = 0, fBackColor = 0xFFFFFF, fTextColor = 0;
    platform::Pattern fLinePattern = platform::kSolid, fFillPattern = platform::kSolid;
    double fLineWidth = 1;
    int16_t fDrawingMode = 0, fTextMode = 1;
    uint8_t fBlendLevel = 0;
    double fTextAngle = 0;
    FontSettings fFont;
    Pen fPen;
    VStack<VPoint> fOriginStack;
    VStack<Pen> fPenStack;
    VStack<platform::Region> fClipStack;
    VStack<FontSettings> fFontStack;
};

// A window's painter. It can draw a frame into an image first, and show the result in one piece.
class VScreenPainter : public VPainter {
public:
    explicit VScreenPainter(platform::Port* inWindow) : VPainter(inWindow) {}

    void BeginBuffering(const VFrame& inFrame) override; // does nothing while another frame is buffered
    void FlushBuffer(bool inKeep) override { Flush(nullptr, nullptr, inKeep); }
    void FlushBufferRect(const VRect& inRect, bool inKeep) override { Flush(&inRect, nullptr, inKeep); }
    void FlushBufferRegion(const VRegion& inRegion, bool inKeep) override { Flush(nullptr, &inRegion, inKeep); }
    void EndBuffering() override;
    bool IsBuffering() const override { return fBuffer != nullptr; }
    void ResetPort() override;

private:
    void Flush(const VRect* inRect, const VRegion* inRegion, bool inKeep);

    std::unique_ptr<platform::Port> fBuffer;
    platform::Port* fWindow = nullptr; // while buffering
    const VFrame* fFrame = nullptr;
};

// Draws into an image of its own.
class VOffscreenPainter : public VPainter {
public:
    VOffscreenPainter(int32_t inWidth, int32_t inHeight);

    int32_t GetOffscreenWidth() const override { return fWidth; } // as asked for: the image is never empty
    int32_t GetOffscreenHeight() const override { return fHeight; }

private:
    int32_t fWidth, fHeight;
    std::unique_ptr<platform::Port> fImage;
};

// Measures text, and shows nothing.
class VComputingPainter : public VPainter {
public:
    VComputingPainter() { PushOrigin(20000, 20000); }
};

// Draws on a page of a print job.
class VPrinterPainter : public VPainter {
public:
    using VPainter::VPainter;
    bool IsPrinter() const override { return true; }
};

// Records what is drawn as a picture.
class VPictureRecorder : public VPainter {
public:
    VPictureRecorder(int32_t inLeft, int32_t inTop, int32_t inWidth, int32_t inHeight);
    explicit VPictureRecorder(platform::Port* inPort); // on which others record already
    ~VPictureRecorder() override;

    bool IsPictureRecorder() const override { return true; }
    std::unique_ptr<VPictData> GetPictData(); // ends the recording; null when there is none any more
    std::unique_ptr<VPicture> GetPicture();

private:
    std::unique_ptr<platform::PictureRecorder> fRecording;
    bool fIsFinished = false;
};

} // namespace oldpack
