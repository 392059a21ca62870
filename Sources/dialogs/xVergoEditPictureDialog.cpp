/*
 * Lets the user change the size of a picture and, for one on a page, its place as well. Each event
 * first writes the changed value into the picture and then shows all values again through
 * LoadValues, so that fields which depend on each other agree. Sizes and expressions are left to
 * the base class, which both dialogs reach through GetSize.
 */
#include "dialogs/xVergoEditPictureDialog.h"

#include "document/xVergoGeometry.h"

using namespace oldpack;

// ---- In the text ----

bool xVergoEditPictureDialog::LoadValues() {
    const int32_t width = GetAreaTextWidth(fDocument, fDocument.GetCurrentAreaNumber());
    // The sizes to compare with are those of the text around the caret: the width of the current
    // area and the text height of the caret's page.
    ShowSize(GetSize(), width, fDocument.GetParams().GetTextHeight(GetCaretPosition(fDocument).page));
    ShowExpression(fExpression, GetSize());
    return true;
}

void xVergoEditPictureDialog::ObjectEvent(std::string_view inName, int32_t) {
    if (inName == "butEdit") EditExpression(fExpression);
    ChangeSize(inName, GetSize());
    LoadValues();
}

// ---- On a page ----

bool xVergoEditPictureInPageDialog::LoadValues() {
    const VRect& paper = fDocument.GetParams().paperRect;
    ShowPlace();
    ShowSize(GetSize(), paper.width, paper.height);
    ShowExpression(fExpression, GetSize());
    return true;
}

void xVergoEditPictureInPageDialog::ShowPlace() {
    const xVergoDocParams& params = fDocument.GetParams();
    // From 0 up, the code is the index of a single page; negative codes stand for the choices of
    // bpage2 and bpage3, which have no page number to show.
    const bool isOnOne = fPicture.pageCode >= 0;
    ShowPages(fPicture.pageCode, true);
    SetObjectEnabled("vPage", isOnOne);
    SetObjectMinValue("vPage", params.firstPageNumber);
    // With 3 pages counted from 5, the field takes 5 to 7; page code 2 shows as 7, and ObjectEvent
    // turns 7 back into 2.
    SetObjectMaxValue("vPage", params.firstPageNumber + fDocument.GetPages().GetPageCount() - 1);
    if (isOnOne)
        ShowCount("vPage", fPicture.pageCode + params.firstPageNumber);
    else
        ClearObjectText("vPage");
    SetObjectLong("cbBehind", fPicture.behind);
    ShowLength("vLeft", fPicture.left);
    ShowLength("vTop", fPicture.top);
    for (const char* name : {"vLeft", "vTop"}) SetObjectMinValue(name, 0);
    // The limits are in the document's unit, like the numbers in the fields, while the paper is
    // measured in points.
    SetObjectMaxValue("vLeft", params.FromPoints(params.paperRect.width));
    SetObjectMaxValue("vTop", params.FromPoints(params.paperRect.height));
}

void xVergoEditPictureInPageDialog::ObjectEvent(std::string_view inName, int32_t) {
    if (inName == "butEdit") EditExpression(fExpression);
    // Going back to a single page starts at the one with the caret, since a negative code
    // remembers no page.
    if (inName == "bpage1") fPicture.pageCode = GetCaretPosition(fDocument).page;
    if (inName == "bpage2") fPicture.pageCode = -1;
    if (inName == "bpage3") fPicture.pageCode = -2;
    if (inName == "vPage") fPicture.pageCode = GetObjectLong(inName) - fDocument.GetParams().firstPageNumber;
    if (inName == "cbBehind") fPicture.behind = GetObjectLong(inName) != 0;
    if (inName == "vLeft") fPicture.left = GetLength(inName);
    if (inName == "vTop") fPicture.top = GetLength(inName);
    ChangeSize(inName, GetSize());
    LoadValues();
}
