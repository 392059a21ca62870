// What the dialogs for pictures share: their size, in lengths or in percent of the natural one, with or without its
// proportions, how they are drawn, and the pages on which one stands.
#pragma once

#include "dialogs/xVergoDocumentDialog.h"
#include "text/xVergoTextOwner.h"

// Those fields of a picture in a text or on a page.
struct xVergoPictureSize {
    int32_t &width, &height;
    int32_t naturalWidth, naturalHeight;
    int16_t& mode;
    bool& keeps; // an expression's next picture takes this size
};

class xVergoPictureDialog : public xVergoDocumentDialog {
protected:
    using xVergoDocumentDialog::xVergoDocumentDialog;

    void ShowSize(const xVergoPictureSize& inSize, int32_t inMaxWidth, int32_t inMaxHeight);
    void ChangeSize(std::string_view inName, const xVergoPictureSize& ioSize); // as the object of that name says

    // For a picture that the host gives; null for others. The user may choose another field or variable.
    void ShowExpression(const std::unique_ptr<xVergoExpression>& inExpression, const xVergoPictureSize& inSize);
    void EditExpression(std::unique_ptr<xVergoExpression>& ioExpression);

    // A page, or one of the codes of xVergoPictureInPage.
    void ShowPages(int32_t inPageCode, bool inEnabled);

private:
    bool fProportional = true, fRelative = false;
    int32_t fMaxWidth = 0, fMaxHeight = 0; // of a size in lengths
};
