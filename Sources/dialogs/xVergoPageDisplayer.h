// Shows pages of a document as they are printed, beside each other. The mouse moves them when they are larger than the
// frame. Keys and the wheel go on to other pages where these end.
#pragma once

#include "document/xVergoDocument.h"
#include "views/VScrolledView.h"

#include <functional>

class xVergoPageDisplayer : public oldpack::VScrolledView {
public:
    static constexpr int32_t kWholePages = 0; // a zoom: as large as they fit into the frame

    using Turn = std::function<void(int32_t)>; // by that many pages, as far as there are any

    xVergoPageDisplayer(oldpack::VView* inParent, xVergoDocument& ioDocument, Turn inTurn)
        : VScrolledView(inParent), fDocument(ioDocument), fTurn(std::move(inTurn)) {}

    void ShowPages(int32_t inFirst, int32_t inCount);
    void SetZoom(int32_t inPercent);

    void Draw(oldpack::VPainter& ioPainter) override;
    void SetSize(int32_t inWidth, int32_t inHeight, oldpack::VRedraw inRedraw) override;
    bool MouseDown(oldpack::VClic& ioClick) override;
    KeyAnswer KeyDown(oldpack::VKeySwitch& ioKey) override;
    void RequestScroll(int32_t inDX, int32_t inDY) override;
    int32_t GetCursorID() const override;

private:
    void FitContent();
    oldpack::VRect GetPageRect(size_t inPage) const; // in the content

    xVergoDocument& fDocument;
    const Turn fTurn;
    int32_t fFirst = 0;
    std::vector<std::unique_ptr<oldpack::VPicture>> fPages;
    int32_t fZoom = kWholePages;
    double fScale = 1;
};
