/*
 * Copies the state of a document into memory and puts it into an empty one later. The constructor
 * takes the container, the settings and one Text for each area; Restore loads the container first,
 * since the pictures are read from it, and then fills the texts. Both go through the areas in
 * kAreaOrder, so that entry i belongs to the same area each time.
 */
#include "document/xVergoSnapshot.h"

using namespace oldpack;

xVergoSnapshot::Text::Text(const xVergoEngine& inText)
    : data(inText.GetData()), selected{inText.GetSelectionStart(), inText.GetSelectionEnd()},
      unchecked(inText.GetUnchecked()), showsReferences(inText.ShowsReferences()) {
    // With a range selected there is no typing look to keep, and Restore sets none.
    if (!inText.HasRangeSelected()) typing = inText.GetTypingProperties();
}

void xVergoSnapshot::Text::Restore(xVergoEngine& ioText) const {
    ioText.SetText(data);
    ioText.SetShowsReferences(showsReferences);
    ioText.Select(selected.start, selected.end);
    if (typing) ioText.SetTypingProperties(*typing);
    // Comes last: the calls above change the text, and a text notes where it was changed.
    ioText.SetUnchecked(unchecked);
}

static std::vector<uint8_t> SaveContainer(xVergoDocument& inDocument) {
    // Pictures on pages must be in the container before it is saved, or Restore would read older
    // ones.
    inDocument.GetPicturesInPage().Write();
    return inDocument.SaveContainer();
}

xVergoSnapshot::xVergoSnapshot(xVergoDocument& inDocument)
    : fContainer(SaveContainer(inDocument)), fLastRemovedStyleSheet(inDocument.GetStyleSheets().GetLastRemoved()),
      fParams(inDocument.GetParams()), fInfos(inDocument.GetInfos()), fFonts(inDocument.GetFonts()),
      fPrintSettings(inDocument.GetPrintSession()), fPrintableRect(inDocument.GetPrintableRect()),
      fArea(inDocument.GetCurrentAreaNumber()), fAreaPage(inDocument.GetCurrentAreaPage()),
      fSelectedPicture(inDocument.GetPicturesInPage().GetSelection()) {
    for (const xVergoAreaNumber number : kAreaOrder) fTexts.emplace_back(inDocument.GetText(number));
}

void xVergoSnapshot::Restore(xVergoDocument& ioDocument) const {
    ioDocument.LoadContainer(fContainer);
    ioDocument.GetStyleSheets().SetLastRemoved(fLastRemovedStyleSheet);
    ioDocument.GetInfos() = fInfos;
    ioDocument.GetFonts() = fFonts;
    static_cast<VPrintSession_Root&>(ioDocument.GetPrintSession()) = fPrintSettings;
    ioDocument.ChangeParams([&](xVergoDocParams& params) { params = fParams; });
    ioDocument.GetPrintableRect() = fPrintableRect;
    ioDocument.GetPicturesInPage().Read();
    ioDocument.GetPicturesInPage().Select(fSelectedPicture);
    for (size_t i = 0; i < fTexts.size(); i++) fTexts[i].Restore(ioDocument.GetText(kAreaOrder[i]));
    ioDocument.UpdateMeasuring();
    ioDocument.SetCurrentArea(fArea, fAreaPage);
}
