// Fields and variables of the host in the text; a picture that one gives may go onto a page instead.
#include "dialogs/xVergoDialogCommands.h"
#include "document/xVergoHostReference.h"
#include "document/xVergoSpelling.h"
#include "document/xVergoWriting.h"
#include "host/VEngineObjectDialog.h"
#include "text/xVergoObjects.h"
#include "text/xVergoResources.h"

using namespace oldpack;

static int32_t InsertIntoText(xVergoDocument& ioDocument, const xVergoHostReference& inReference,
                              const VValue* inValue) {
    // Lives until the return, so it covers both the insertion and the spelling check.
    const StRoomToWrite room(ioDocument);
    const int32_t result = InsertObject(ioDocument, MakeExpression(inReference, inValue));
    CheckParagraphSpelling(ioDocument);
    return result;
}

static int32_t PutOntoPage(xVergoDocument& ioDocument, const xVergoHostReference& inReference,
                           const xVergoPictureInPage& inPlace) {
    ioDocument.SetDisplayMode(xVergoDocParams::kPageView); // or it wouldn't show
    const int32_t result = ioDocument.GetPicturesInPage().AddExpression(inReference, inPlace);
    // Any code but zero is told as a lack of memory, and still goes back to the caller.
    if (result) ShowPlugInAlert(kNoMemoryAlert);
    return result;
}

// With an expression selected, its saved bytes are what the editor starts from; otherwise it
// starts from an empty reference. The status variable is set before the early return, so that a
// cancelled editor is recorded as well.
int32_t InsertHostExpression(xVergoDocument& ioDocument) {
    const std::unique_ptr<xVergoExpression> selected = GetSelectedExpression(ioDocument.GetEngine());
    xVergoHostReference reference(selected ? selected->Save() : std::vector<uint8_t>());
    const bool isChosen = EditEngineObject(ioDocument.GetOwner().GetFrame(), reference.object);
    ioDocument.SetStatusVariable(isChosen);
    if (!isChosen) return kDone;

    const std::unique_ptr<VValue> value = reference.GetValue();
    // Only a new expression may go onto a page: one that was selected is in the text already and
    // is written there again. The value can be null, and is then passed on as null.
    if (!selected && value && value->GetValueKind() == kImageValue) {
        xVergoPictureInPage place;
        bool inText = true;
        if (!ioDocument.GetOwner().GetQuestions().PlacePicture(place, inText)) return kDone;
        if (!inText) return PutOntoPage(ioDocument, reference, place);
    }
    return InsertIntoText(ioDocument, reference, value.get());
}
