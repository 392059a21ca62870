// The view in which an area's document is shown and edited. An area can show several, side by side: each has a scroll
// position and a caret of its own.
//
// The content is the document at its zoom. Where the view is wider than a page, pages stand in its middle.
#pragma once

#include "document/xVergoPageDrawing.h"
#include "view/xVergoCaret.h"
#include "view/xVergoFrameOwner.h"
#include "views/VScrolledView.h"
#include "views/VViewSplitter.h"

#include <optional>

class xVergoFrame : public oldpack::VScrolledView, private xVergoView {
public:
    xVergoFrame(oldpack::VView* inParent, xVergoDocument& ioDocument, xVergoFrameOwner& ioArea);
    ~xVergoFrame() override;

    xVergoDocument& GetDocument() const { return fDocument; }
    std::optional<oldpack::VRect> ShowSelection(); // scrolls to its end, and answers where that is on the desktop

    // Between the document's points and the content.
    int32_t GetPageOffset() const; // where pages begin in the content
    oldpack::VPoint ToContent(double inX, double inY) const;
    struct DocumentPoint {
        double x, y;
    };
    DocumentPoint ToDocument(const oldpack::VPoint& inContent) const;

    // As a frame.
    oldpack::VCode GetKindCode() const override;
    void SetSize(int32_t inWidth, int32_t inHeight, oldpack::VRedraw inRedraw) override;
    void Draw(oldpack::VPainter& ioPainter) override;
    void Idle(bool inPrepare) override;
    bool MouseDown(oldpack::VClic& ioClick) override;
    bool ContextClick(oldpack::VClic& ioClick) override;
    void WheelStep(oldpack::VClic& ioClick) override;
    void AdjustCursor(const oldpack::VPoint& inPoint) override;
    KeyAnswer KeyDown(oldpack::VKeySwitch& ioKey) override;
    void ComposeText(const oldpack::VString& inText, int32_t inCaret) override;
    void GainFocus() override;
    void LoseFocus(VFrame* inNext) override;
    void Activate(bool inActive) override;
    uint32_t GetEditCommandsMask() const override { return fArea.GetEditCommandsMask(); }
    bool HandlesUndo() const override { return true; }
    bool AcceptsScrapFlavour(oldpack::VCode inType) const override { return fArea.AcceptsScrapFlavour(inType); }
    intptr_t ReceiveMessage(VFrame* inSender, int32_t inCode, intptr_t inArgument) override;
    const oldpack::VDragDropProperties* GetDragDropProperties() const override;
    bool CanAcceptDrop(oldpack::VDragDropDragger& ioDrag, const oldpack::VPoint& inPoint) override;
    void DragOver(oldpack::VDragDropDragger& ioDrag, const oldpack::VPoint& inPoint) override;
    void DragLeft() override;
    void ReceiveDrop(oldpack::VDragDropDragger& ioDrag, const oldpack::VPoint& inPoint) override;
    VFrame* Clone(VView& inParent, oldpack::VPainter* inPainter) const override;

private:
    void DocumentChanged(const xVergoDocumentChange& inChange) override;

    bool TellHostOfIdleTime();

    void ShowCaret();                    // where there is one, and the view has the keys
    oldpack::VRect GetCaretRect() const; // in the content; empty without a caret
    void ScrollToCaret();
    void ScrollToPicture(); // the one that is selected on a page
    std::optional<int32_t> FindTopAboveCaret() const;
    oldpack::VRect GetCaretOnScreen() const;
    void PlaceTextInput() const;
    void FitContent(oldpack::VRedraw inRedraw);

    oldpack::VViewSplitter* GetPane() const; // in which it lies; null without one
    void MakeRulers();
    void ShowRulers(oldpack::VViewSplitter& ioPane);
    void ApplyViewOptions();
    void FollowZoom(const oldpack::VPoint& inScrolled);

    // Clicks, when no host program takes them.
    struct Click;
    bool TakeFocus(const oldpack::VClic& inClick, std::optional<xVergoLineLayout::Hit>& outMoved);
    void HandleMouseDown(oldpack::VClic& ioClick, bool inContext);
    bool ClickPicture(const oldpack::VClic& inClick);
    bool SelectPictureInPage(const oldpack::VClic& inClick);
    void PopUpMenu(const oldpack::VPoint& inWhere, bool inOnPicture);
    void ClickForMenu(const oldpack::VClic& inClick, const xVergoLineLayout::Hit& inHit);
    void ClickTwice(const Click& inClick);
    void OpenSelectedObject();
    bool DragSelection(const oldpack::VClic& inClick); // false: it was only a click
    void ScrollUnderDrag(const oldpack::VPoint& inPoint);
    void SelectByClick(const oldpack::VClic& inClick, const Click& inHit);

    xVergoDocument& fDocument;
    xVergoFrameOwner& fArea;
    std::optional<xVergoPictureFrame> fPicture; // as it was drawn last
    xVergoCaret fCaret{*this};
    double fShownZoom = fDocument.GetZoom();
    int64_t fNextDragScroll = 0; // 0 while no drag rests at an edge
    bool fWasActive = false;
    bool fGetsKeysBack = false; // a dialog or another window has them meanwhile
    struct Composed {
        int64_t stamp;           // of the history
        xVergoProperties typing; // chosen before
    };
    std::optional<Composed> fComposed; // when an input method shows something in the text
};
