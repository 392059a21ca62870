// The size of a picture in the text, or the size and the place of one on a page, and how it is drawn.
#pragma once

#include "dialogs/xVergoPictureDialog.h"
#include "text/xVergoBlocks.h"

// For a picture that stands in the text and moves with it, so it has a size but no place.
class xVergoEditPictureDialog : public xVergoPictureDialog {
public:
    xVergoEditPictureDialog(xVergoDocument& ioDocument, xVergoPictureObject& ioPicture,
                            std::unique_ptr<xVergoExpression>& ioExpression)
        : xVergoPictureDialog(ioDocument, "vgEditPicture"), fPicture(ioPicture), fExpression(ioExpression) {}

private:
    // Gathers the size in the form that the base class works with. The two kinds of pictures name
    // their last member differently, keep here and keepSize below, so each dialog needs its own
    // version.
    xVergoPictureSize GetSize() {
        return {fPicture.width,         fPicture.height, fPicture.naturalWidth,
                fPicture.naturalHeight, fPicture.mode,   fPicture.keep};
    }
    bool LoadValues() override;
    void ObjectEvent(std::string_view inName, int32_t inPage) override;

    // The caller's picture, changed while the dialog is open; it must outlive the dialog.
    xVergoPictureObject& fPicture;
    std::unique_ptr<xVergoExpression>& fExpression;
};

// For a picture fixed to the paper: it adds the page, the distances from the left and top, and
// whether it lies behind the text.
class xVergoEditPictureInPageDialog : public xVergoPictureDialog {
public:
    xVergoEditPictureInPageDialog(xVergoDocument& ioDocument, xVergoPictureInPage& ioPicture,
                                  std::unique_ptr<xVergoExpression>& ioExpression)
        : xVergoPictureDialog(ioDocument, "vgEditPictureInPage"), fPicture(ioPicture), fExpression(ioExpression) {}

private:
    xVergoPictureSize GetSize() {
        return {fPicture.width,         fPicture.height, fPicture.naturalWidth,
                fPicture.naturalHeight, fPicture.mode,   fPicture.keepSize};
    }
    bool LoadValues() override;
    void ObjectEvent(std::string_view inName, int32_t inPage) override;
    void ShowPlace();

    xVergoPictureInPage& fPicture;
    // A reference to the caller's pointer, so that editing can replace the expression or fill an
    // empty one.
    std::unique_ptr<xVergoExpression>& fExpression;
};
