// Shows pages of a document as they are printed, beside each other. The mouse moves them when they are larger than the
// frame.
#pragma once

#include "document/xVergoDocument.h"
#include "views/VScrolledView.h"

class xVergoPageDisplayer : public oldpack::VScrolledView {
public:
    static constexpr int32_t kWholePages = 0; // a zoom: as large as they fit into the frame

    xVergoPageDisplayer(oldpack::VView* inParent, xVergoDocument& ioDocument)
        : VScrolledView(inParent), fDocument(ioDocument) {}

    void ShowPages(int32_t inFirst, int32_t inCount);
    void SetZoom(int32_t inPercent);

    void Draw(oldpack::VPainter& ioPainter) override;
    void SetSize(int32_t inWidth, int32_t inHeight, oldpack::VRedraw inRedraw) override;
    bool MouseDown(oldpack::VClic& ioClick) override;
    KeyAnswer KeyDown(oldpack::VKeySwitch& ioKey) override;
    int32_t GetCursorID() const override;

private:
    void FitContent();
    oldpack::VRect GetPageRect(size_t inPage) const; // in the content

    xVergoDocument& fDocument;
    std::vector<std::unique_ptr<oldpack::VPicture>> fPages;
    int32_t fZoom = kWholePages;
    double fScale = 1;
};
