// The square where the rulers of a document view meet: shows which kind of tab stop a click on the upper one makes, and
// offers the others.
#pragma once

#include "document/xVergoDocument.h"
#include "view/xVergoRulerIcons.h"
#include "views/VFrame.h"

class xVergoFrame;

class xVergoTabSelector : public oldpack::VFrame, private xVergoView {
public:
    xVergoTabSelector(oldpack::VView* inParent, xVergoFrame& ioView);
    ~xVergoTabSelector() override;

    void Draw(oldpack::VPainter& ioPainter) override;
    bool MouseDown(oldpack::VClic& ioClick) override;

private:
    void DocumentChanged(const xVergoDocumentChange& inChange) override;

    xVergoFrame& fView;
    xVergoDocument& fDocument;
    uint8_t fShown = 0;
    xVergoRulerIcons fIcons;
};
