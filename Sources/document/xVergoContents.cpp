/*
 * Builds the contents of a document and takes them out of use. The areas refer to the parameters
 * and fonts of the same object, and the pages to the lines of the body, so each is made after what
 * it needs. The style sheets work in a resource file over a memory block, and the two are replaced
 * together.
 */
#include "document/xVergoContents.h"

#include "Platform/text/Fonts.h"
#include "host/VPackage.h"
#include "system/VMemResFile.h"
#include "system/VSystem.h"
#include "text/xVergoResources.h"

using namespace oldpack;

static VStr<63> GetDefaultFont() {
    VStr<63> name;
    gPlugInResFile->GetString(name, GetResourceBase(), 0);
    // The list counts from 1, so a result below 1 means the font isn't installed.
    if (gSystem->GetFontNames().Find(name) < 1) gSystem->GetFontName(platform::kApplicationFont, name);
    return name;
}

static auto MakeAreas(const xVergoContents& inContents, xVergoTextOwner& ioOwner, xVergoUndo& ioUndo) {
    std::array<std::unique_ptr<xVergoTextArea>, kAreaCount> areas;
    for (int32_t i = 0; i < kAreaCount; i++) {
        const xVergoLayoutSettings settings{inContents.params, inContents.fonts, i == kBody};
        areas[size_t(i)] = std::make_unique<xVergoTextArea>(xVergoAreaNumber(i), settings, ioOwner, ioUndo);
    }
    return areas;
}

xVergoContents::xVergoContents(xVergoDocument& ioDocument, xVergoTextOwner& ioOwner, xVergoUndo& ioUndo,
                               const xVergoContents* inBefore)
    : fonts(GetDefaultFont()), picturesInPage(ioDocument), areas(MakeAreas(*this, ioOwner, ioUndo)),
      pages(params, areas[kBody]->lines), currentArea(areas[kBody].get()) {
    if (inBefore) {
        params = inBefore->params;
        // Reset comes after the copy, so that it starts from the other document's parameters.
        params.Reset();
        printableRect = inBefore->printableRect;
    }
    const VBlockID block = gMemory->NewHandle();
    SetContainer(block, std::make_unique<VMemResFile>(block, true));
    xVergoStyleSheet normal;
    normal.isDefault = true;
    normal.states.SetAll();
    VStr<31> name;
    GetPlugInText(kStyleSheetTexts, 1, name);
    styleSheets.AddResource(normal, name, xVergoStyleSheets::kDefault);
}

xVergoContents::~xVergoContents() { SetContainer(0, nullptr); }

void xVergoContents::Retire(std::unique_ptr<xVergoContents> inContents) {
    inContents->history = {};
    inContents->picturesInPage.DeleteAll();
    for (const auto& area : inContents->areas) {
        area->engine.Retire();
        area->lines.Rebuild();
    }
    inContents->pages.Paginate(0);
    // Without a package nobody takes them over, and they are deleted on return.
    if (gPackage) gPackage->DeleteLater(std::move(inContents));
}

void xVergoContents::SetContainer(VBlockID inBlock, std::unique_ptr<VMemResFile> inContainer) {
    styleSheets.SetLastRemoved(INT16_MIN);
    // The old file goes first, since it lies over the block that is disposed of next. The
    // destructor passes 0 and null, which just clears both.
    container = std::move(inContainer);
    if (containerBlock) gMemory->DisposeHandle(containerBlock);
    containerBlock = inBlock;
    styleSheets.NoteChange();
}
