/*
 * Works with a spelling service of the host through one function pointer. The constructor fetches
 * it and asks how it wants to be used, and CheckRange hands it a text with the places that belong
 * to it. While that call runs, the service can call DoAsAsked to select, replace or mark
 * something. An area is therefore named by its reference and looked up again when needed.
 */
#include "spelling/xVergoSpeller.h"

#include "document/xVergoDocumentHolder.h"
#include "document/xVergoEditing.h"
#include "host/VEngine.h"
#include "text/xVergoTextExtraction.h"

using namespace oldpack;

xVergoSpeller::xVergoSpeller() {
    QoCallExBlock block;
    block.pointer = &fService;
    QoCallEx(kQoGetSpellingService, &block);
    if (!fService) return;
    const int16_t answer = fService(kQoSpellOffer, nullptr);
    fChecksAsTyped = answer == kQoSpellsAsTyped;
    // An answer other than the two known ones drops the service, and IsAvailable is then false.
    if (!fChecksAsTyped && answer != kQoSpellsOnCommand) fService = nullptr;
}

// The update ends on return, before DoAsAsked refreshes the view.
static int16_t Mark(xVergoDocument& ioDocument, int32_t inMark) {
    const xVergoUpdate update(ioDocument);
    return int16_t(ioDocument.GetEngine().SetSpellingMark(inMark));
}

static int16_t DoAsAsked(const QoSpellingCall& inCall) {
    constexpr int16_t refused = -1;
    xVergoDocument* document = FindDocument(inCall.area);
    // The range is selected first because replacing and marking work on the selection; for kSelect
    // this is all there is to do.
    if (!document || !document->GetEngine().SelectClipped(inCall.start, inCall.end)) return refused;
    int16_t result = kDone;
    switch (inCall.action) {
    case QoSpellingCall::kSelect: break;
    case QoSpellingCall::kReplace: {
        VText text;
        text.AppendBytes(inCall.text, inCall.length, kMacChars);
        result = int16_t(InsertCharacters(*document, ConvertTextToData(text.CreateCFString())));
        break;
    }
    case QoSpellingCall::kMark: result = Mark(*document, 1); break;
    case QoSpellingCall::kMarkGreen: result = Mark(*document, 2); break;
    default: return refused;
    }
    document->GetPresentation().RefreshView();
    return result;
}

void xVergoSpeller::CheckRange(QoAreaRef inArea, QoSpellingOccasion inOccasion, QoPoint inClick) const {
    xVergoDocument* document = FindDocument(inArea);
    if (!fService || !document) return;
    xVergoEngine& engine = document->GetEngine();
    const bool isParagraph = inOccasion != kQoSpellCommand;
    const xVergoSpellingText text = GetSpellingText(engine, isParagraph);
    if (text.text.empty()) return;
    QoSpellingRequest request;
    request.area = inArea;
    request.callBack = DoAsAsked;
    // Tells where the text begins in the document: at the paragraph, at the selection, or at 0
    // when a command is given without a selection.
    request.start = isParagraph                 ? engine.GetParagraphStart()
                    : engine.HasRangeSelected() ? engine.GetSelectionStart()
                                                : 0;
    // These point into the local text, which has to last until the service returns.
    request.text = text.text.data();
    request.size = int32_t(text.text.size());
    request.objects = text.objects.data();
    request.objectCount = int32_t(text.objects.size());
    request.wordStart = text.wordStart;
    request.wordEnd = text.wordEnd;
    request.click = inClick;

    // Only a check during typing gives the selection back. On other occasions what the service
    // selected stays selected.
    if (inOccasion != kQoSpellTyping) return void(fService(inOccasion, &request));
    int32_t start, end;
    engine.GetSelection(start, end);
    fService(inOccasion, &request);
    document = FindDocument(inArea); // the service may have closed it
    // The places are from before the call and the text may be shorter now, so they are clipped.
    if (document) document->GetEngine().SelectClipped(start, end);
}
