// Pictures that stand on pages of a document, at a place of the paper, before or behind its text. Their data are in the
// document's container: a picture, or a field or variable of the host that gives one.
//
// Whatever is done to them is a step of undo (xVergoPictureChanges.cpp).
#pragma once

#include "core/VString.h"
#include "graphics/VRect.h"
#include "layout/xVergoDocParams.h"
#include "text/xVergoUndo.h"

#include <functional>
#include <memory>
#include <vector>

class xVergoDocument;
class xVergoExpression;

namespace oldpack {
class VPainter;
class VPicture;
} // namespace oldpack

struct xVergoPictureInPage {
    int32_t left = 0, top = 0; // on the paper, in points
    int32_t naturalWidth = 0, naturalHeight = 0;
    int32_t width = 0, height = 0;
    bool oldCodes = false;       // as documents before "B103" have them: -1 every page, -2 right pages, -3 left pages
    int32_t pageCode = -1;       // a page, -1 pages with the default header, -2 pages with the left one
    bool notOnFirstPage = false; // for old codes
    bool behind = false;
    int16_t mode = 4;
    bool keepSize = false; // an expression's new picture takes the size of the old one
    bool isExpression = false;
    int16_t dataId = -1;                                  // in the container
    std::shared_ptr<oldpack::VPicture> picture = nullptr; // made from the data when it is first drawn

    bool operator==(const xVergoPictureInPage&) const = default;
    void NormalizeRecord();             // to the newer codes
    void TakeSize();                    // of its picture
    oldpack::VCode GetDataType() const; // in the container
    bool IsOnPage(const xVergoDocParams& inParams, int32_t inPage) const;
};

class xVergoPicturesInPage {
public:
    explicit xVergoPicturesInPage(xVergoDocument& ioDocument) : fDocument(ioDocument) {}

    int32_t GetCount() const { return int32_t(fPictures.size()); }
    const xVergoPictureInPage& GetPicture(int32_t inIndex) const { return fPictures[size_t(inIndex)]; }
    // Its place, size and look. What goes on with the last change, as keys do that are pressed again, is one with it.
    void ChangePicture(int32_t inIndex, const xVergoPictureInPage& inPicture, bool inGoesOn = false);

    // The selected one; -1 for none.
    void Select(int32_t inIndex) { fSelected = inIndex; }
    void Deselect() { fSelected = -1; }
    void DeselectUnseen(); // when its page has gone
    bool HasSelection() const { return fSelected >= 0; }
    int32_t GetSelection() const { return fSelected; }
    bool HitTest(int32_t inX, int32_t inY, bool inBehind, bool inSelect); // in points, as pages lie in views

    // Placement is taken from the record, the natural size from the picture, and so is the shown one if it has none.
    int32_t AddPicture(const oldpack::VValue& inPicture, xVergoPictureInPage inPlacement);
    int32_t AddExpression(const xVergoExpression& inExpression, xVergoPictureInPage inPlacement);
    void RemovePicture(int32_t inIndex = -1); // -1: the selected one
    void DeleteAll();

    std::unique_ptr<oldpack::VValue> ReadPictureData(const xVergoPictureInPage& inPicture) const;
    std::unique_ptr<xVergoExpression> LoadExpression(const xVergoPictureInPage& inPicture) const;
    void RefreshExpressions(); // their values have changed
    void FreezeExpressions();  // the selected one, or all, become plain pictures

    bool EditSelected(); // in its dialog; false when that was cancelled

    // Moving within the paper.
    void MoveSelected(int32_t inDX, int32_t inDY, bool inGoesOn = false);
    void ResizeSelected(int32_t inDX, int32_t inDY, int32_t inWidth, int32_t inHeight);
    void GrowSelected(int32_t inDWidth, int32_t inDHeight, bool inGoesOn = false);

    // One layer of a page. A listener is told where the selected picture stands, in pixels.
    struct PagePlace {
        int32_t page;
        int32_t left, top; // of its paper, in pixels
        double zoom;
    };
    void Draw(oldpack::VPainter& ioPainter, const PagePlace& inPlace, bool inBehind,
              const std::function<void(const oldpack::VRect&)>& inSelected = nullptr);

    bool Read();
    bool Write() const;
    int64_t GetStamp() const { return fStamp; } // another one after each change, and in each document

private:
    class Change;

    void NoteChange();
    bool IsSeen(const xVergoPictureInPage& inPicture) const;
    bool Do(Change inChange, xVergoActionKind inKind, bool inGoesOn = false);
    int32_t Add(xVergoPictureInPage inPicture, std::vector<uint8_t> inData, std::unique_ptr<oldpack::VValue> inValue);
    static std::shared_ptr<oldpack::VPicture> MakePicture(std::unique_ptr<oldpack::VValue> inValue);

    xVergoDocument& fDocument;
    std::vector<xVergoPictureInPage> fPictures;
    int32_t fSelected = -1;
    inline static int64_t gLastStamp = 0;
    int64_t fStamp = ++gLastStamp;
};
