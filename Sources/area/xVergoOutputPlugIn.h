// Areas that draw their document without pages: its lines one below the other, on the form or in slices on paper. And
// the area in the host's form editor, which has no document.
#pragma once

#include "area/xVergoArea.h"
#include "document/xVergoDocument.h"
#include "host/VDesignPlugIn.h"
#include "host/VOutputPlugIn.h"

class xVergoOutputPlugIn : public oldpack::VOutputPlugIn, public xVergoArea {
public:
    explicit xVergoOutputPlugIn(const QoAreaBlock& inBlock);

    xVergoDocument& GetDocument() override { return fDocument; }

protected:
    std::unique_ptr<oldpack::VPlugInDocMgr> CreateDocMgr() override;
    void Draw(oldpack::VPainter& ioPainter) override;

private:
    xVergoDocument fDocument;
};

class xVergoPrintingPlugIn : public oldpack::VPrintingPlugIn, public xVergoArea {
public:
    explicit xVergoPrintingPlugIn(const QoAreaBlock& inBlock);

    xVergoDocument& GetDocument() override { return fDocument; }

protected:
    std::unique_ptr<oldpack::VPlugInDocMgr> CreateDocMgr() override;
    bool BeginPrintArea() override;
    int32_t GetPrintHeight(bool inFirst) override;
    void Print(oldpack::VPainter& ioPainter, int32_t inHeight) override;

private:
    xVergoDocument fDocument;
    int32_t fNextLine = 0;
    int32_t fSlice = 0; // passes for the page in page numbers
};

class xVergoDesignPlugIn : public oldpack::VDesignPlugIn {
public:
    explicit xVergoDesignPlugIn(const QoAreaBlock& inBlock);

protected:
    std::unique_ptr<oldpack::VPlugInDocMgr> CreateDocMgr() override;
};
