#include "area/xVergoOutputPlugIn.h"

#include "area/xVergoDocMgr.h"
#include "area/xVergoMain.h"
#include "area/xVergoPlugIn.h"
#include "document/xVergoEditing.h"
#include "document/xVergoGeometry.h"
#include "layout/xVergoLinePainter.h"

#include "graphics/VPainter.h"

using namespace oldpack;

// Draws lines of the body from the top on, for as long as inFits takes the next one: its top and its bottom. Answers
// the line behind the last.
template <typename Fits>
static int32_t DrawLines(xVergoDocument& ioDocument, VPainter& ioPainter, int32_t inFirst, int32_t inPage,
                         Fits inFits) {
    xVergoTextArea& body = ioDocument.GetArea(kBody);
    xVergoLineStyle style;
    style.printing = true;
    const xVergoLayoutSettings settings{ioDocument.GetParams(), ioDocument.GetFonts(), true};
    xVergoLinePainter painter(ioPainter, settings, style);
    const xVergoPageNumbers pages = GetPageNumbers(ioDocument, inPage);
    xVergoLines::Place line = body.lines.GetLine(inFirst);
    const int32_t start = line ? line.before.height : 0;
    int32_t next = inFirst;
    for (; line; body.lines.GetList().Next(line), next++) {
        const int32_t top = line.before.height - start;
        if (!inFits(top, top + line->height)) break;
        painter.DrawLine(body.engine, {*line, line.before.units, line.before.characters}, pages, 0, top);
    }
    return next;
}

// ---- On a form ----

xVergoOutputPlugIn::xVergoOutputPlugIn(const QoAreaBlock& inBlock) : VOutputPlugIn(xVergoPlugIn::kRoutine, inBlock) {
    xVergoMain::Current().GiveOptions(fDocument, GetKind());
}

std::unique_ptr<VPlugInDocMgr> xVergoOutputPlugIn::CreateDocMgr() { return std::make_unique<xVergoDocMgr>(&fDocument); }

void xVergoOutputPlugIn::Draw(VPainter& ioPainter) {
    DrawLines(fDocument, ioPainter, 0, 0, [this](int32_t top, int32_t) { return top <= fBounds.height; });
}

// ---- On paper ----

xVergoPrintingPlugIn::xVergoPrintingPlugIn(const QoAreaBlock& inBlock)
    : VPrintingPlugIn(xVergoPlugIn::kRoutine, inBlock) {
    xVergoMain::Current().GiveOptions(fDocument, GetKind());
}

std::unique_ptr<VPlugInDocMgr> xVergoPrintingPlugIn::CreateDocMgr() {
    return std::make_unique<xVergoDocMgr>(&fDocument);
}

bool xVergoPrintingPlugIn::BeginPrintArea() {
    SetObjectDisplayModeAllAreas(fDocument, false); // values, whatever was shown on screen
    return !fDocument.GetOptions().fixedHeight;
}

int32_t xVergoPrintingPlugIn::GetPrintHeight(bool inFirst) {
    if (inFirst) fNextLine = fSlice = 0;
    if (fDocument.GetOptions().fixedHeight) return fBounds.height;
    const xVergoTextArea& body = fDocument.GetArea(kBody);
    const xVergoLines::Place next = body.lines.GetLine(fNextLine);
    return next && body.engine.GetNbChars() ? body.lines.GetTotalHeight() - next.before.height : 0;
}

// A line that is higher than the whole slice is cut off, so that those behind it are printed.
void xVergoPrintingPlugIn::Print(VPainter& ioPainter, int32_t inHeight) {
    ioPainter.PushClip(false);
    ioPainter.SetClipRect({0, 0, fBounds.width, inHeight}, true);
    fNextLine = DrawLines(fDocument, ioPainter, fNextLine, fSlice++,
                          [&](int32_t top, int32_t bottom) { return top == 0 || bottom <= inHeight; });
    ioPainter.PopClip();
}

// ---- In the form editor ----

xVergoDesignPlugIn::xVergoDesignPlugIn(const QoAreaBlock& inBlock) : VDesignPlugIn(xVergoPlugIn::kRoutine, inBlock) {}

std::unique_ptr<VPlugInDocMgr> xVergoDesignPlugIn::CreateDocMgr() { return std::make_unique<xVergoDocMgr>(); }
