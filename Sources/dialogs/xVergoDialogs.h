// The dialogs of an area's document. What the document asks its user is answered here.
#pragma once

#include "document/xVergoQuestions.h"
#include "views/VFrame.h"

class xVergoDocument;

// Made for one area and its document, so that the document can ask through xVergoQuestions without
// knowing any dialog.
class xVergoDialogs : public xVergoQuestions {
public:
    xVergoDialogs(oldpack::VFrame& inArea, xVergoDocument& inDocument) : fArea(inArea), fDocument(inDocument) {}

    bool CanClose(bool inMayStay) override;
    bool CanReplace(xVergoAsker inAsker) override;
    bool AskRefused(xVergoAlert inReason) override;
    void AskRepair() override;
    bool AskConversion() override;
    bool EditPicture(xVergoPictureObject& ioPicture, std::unique_ptr<xVergoExpression>& ioExpression) override;
    bool EditPicture(xVergoPictureInPage& ioPicture, std::unique_ptr<xVergoExpression>& ioExpression) override;
    bool PlacePicture(xVergoPictureInPage& ioPlace, bool& ioInText) override;
    PaperAnswer AskPaperChange() override;
    int32_t ChooseMergeTable() override;

private:
    // Parent of the questions' dialogs, and the way to the window that has to come forward.
    // Neither this nor the document is owned: both must outlive this object.
    oldpack::VFrame& fArea;
    xVergoDocument& fDocument;
};
