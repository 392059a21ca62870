// What a document holds, in one piece: reading puts fresh contents in its place, and can put the old ones back.
//
// Printer, options, file and views stay with the document.
#pragma once

#include "document/xVergoDocInfos.h"
#include "document/xVergoPicturesInPage.h"
#include "document/xVergoStyleSheets.h"
#include "document/xVergoTextArea.h"
#include "layout/xVergoPages.h"
#include "system/VPrinting.h"

#include <array>

struct xVergoContents {
    // An empty document, not laid out yet. Paper and zoom are those of another one.
    xVergoContents(xVergoDocument& ioDocument, xVergoTextOwner& ioOwner, xVergoUndo& ioUndo,
                   const xVergoContents* inBefore);
    xVergoContents(const xVergoContents&) = delete;
    xVergoContents& operator=(const xVergoContents&) = delete;
    ~xVergoContents();

    // Instead of deleting them. Whoever works with them may have run the host program that opened something else: they
    // are empty from now on, and go when the outermost event or command is over.
    static void Retire(std::unique_ptr<xVergoContents> inContents);

    void SetContainer(oldpack::VBlockID inBlock, std::unique_ptr<oldpack::VMemResFile> inContainer);

    xVergoDocParams params;
    oldpack::VRect printableRect; // in the paper
    xVergoDocInfos infos;
    xVergoFontTable fonts;
    oldpack::VBlockID containerBlock = 0;
    std::unique_ptr<oldpack::VMemResFile> container; // over that block
    xVergoStyleSheets styleSheets{container, fonts};
    xVergoPicturesInPage picturesInPage;

    std::array<std::unique_ptr<xVergoTextArea>, kAreaCount> areas;
    xVergoPages pages;
    xVergoTextArea* currentArea;
    int32_t currentAreaPage = 0;

    bool bodyIsDue = false;                                           // its lines and pages are still to be laid out
    xVergoDocParams::Layout dueLayout = xVergoDocParams::kSameLayout; // of the parameters that have changed

    // What the document had with them, while they are put aside.
    xVergoUndo::History history;
    oldpack::VPrintSession_Root printSettings;
    int64_t version = 0;
};
