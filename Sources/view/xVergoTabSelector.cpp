/*
 * Shows the kind of tab stop that new ones get and opens a menu to change it. The kind lives in
 * the document's presentation, not here: Draw notes the one it has drawn, and DocumentChanged
 * compares that with the present one to decide on a redraw. The square is attached to the
 * presentation on construction and detached on destruction, so that it isn't called once it is
 * gone.
 */
#include "view/xVergoTabSelector.h"

#include "controls/VFocusMgr.h"
#include "controls/VTextMenu.h"
#include "graphics/VPainter.h"
#include "system/VResourceFile.h"
#include "text/xVergoResources.h"
#include "view/xVergoFrame.h"

using namespace oldpack;

constexpr VRect kButton(4, 4, 16, 16);

xVergoTabSelector::xVergoTabSelector(VView* inParent, xVergoFrame& ioView)
    : VFrame(inParent, {0, 0, 24, 24}), fView(ioView), fDocument(ioView.GetDocument()) {
    fDocument.GetPresentation().AttachView(*this);
}

xVergoTabSelector::~xVergoTabSelector() { fDocument.GetPresentation().DetachView(*this); }

void xVergoTabSelector::DocumentChanged(const xVergoDocumentChange&) {
    if (IsShown() && fShown != fDocument.GetPresentation().newTabKind) Redraw(kRedrawLater);
}

void xVergoTabSelector::Draw(VPainter& ioPainter) {
    fShown = fDocument.GetPresentation().newTabKind;
    const int32_t right = GetWidth() - 1, bottom = GetHeight() - 1;
    DrawFramedTextBox(ioPainter, kBackgroundElement, kNormalState);
    ioPainter.SetFillColor(kFieldColor);
    ioPainter.SetLineColor(kEdgeColor);
    ioPainter.FillAndFrameRect(kButton);
    fIcons.DrawTab(ioPainter, fShown, false, 8, 8);
    ioPainter.DrawLine(0, bottom, right, bottom);
    ioPainter.DrawLine(right, 0, right, bottom);
}

bool xVergoTabSelector::MouseDown(VClic& ioClick) {
    constexpr int16_t kMenu = 126;
    // Before the test of the place, so a click beside the square gives the focus back too.
    GetFocusManager()->ReturnFocus();
    if (!kButton.Contains(ioClick)) return true;
    // The menu opens over the square, in coordinates of the screen.
    const VPoint origin = GetScreenOrigin();
    VTextMenu(fView, *gPlugInResFile, int16_t(GetResourceBase() + kMenu))
        .PopUpSelect(VRect(origin.x + kButton.left, origin.y + kButton.top, kButton.width, kButton.height));
    return true;
}
