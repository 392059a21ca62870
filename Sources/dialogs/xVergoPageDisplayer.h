// Shows a page of a document as it is printed. The mouse moves it when it is larger than the frame. Keys and the wheel
// go on to other pages where it ends.
#pragma once

#include "document/xVergoDocument.h"
#include "views/VScrolledView.h"

#include <functional>

class xVergoPageDisplayer : public oldpack::VScrolledView {
public:
    static constexpr int32_t kWholePage = 0; // a zoom: as large as it fits into the frame

    using Turn = std::function<void(int32_t)>; // by that many pages, as far as there are any

    xVergoPageDisplayer(oldpack::VView* inParent, xVergoDocument& ioDocument, Turn inTurn)
        : VScrolledView(inParent), fDocument(ioDocument), fTurn(std::move(inTurn)) {}

    void ShowPage(int32_t inPage);
    void SetZoom(int32_t inPercent);

    void Draw(oldpack::VPainter& ioPainter) override;
    void SetSize(int32_t inWidth, int32_t inHeight, oldpack::VRedraw inRedraw) override;
    bool MouseDown(oldpack::VClic& ioClick) override;
    KeyAnswer KeyDown(oldpack::VKeySwitch& ioKey) override;
    void RequestScroll(int32_t inDX, int32_t inDY) override;
    int32_t GetCursorID() const override;

private:
    void FitContent();
    oldpack::VRect GetPageRect() const; // in the content

    xVergoDocument& fDocument;
    const Turn fTurn;
    int32_t fPage = 0;
    std::unique_ptr<oldpack::VPicture> fPicture;
    int32_t fZoom = kWholePage;
    double fScale = 1;
};
