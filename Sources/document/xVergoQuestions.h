// What a document asks its user. Without anybody to ask, nothing is changed and nothing is stopped.
#pragma once

#include "text/xVergoResources.h"

#include <cstdint>
#include <memory>

enum class xVergoAsker : uint8_t;
class xVergoExpression;
struct xVergoPictureInPage;
struct xVergoPictureObject;

class xVergoQuestions {
public:
    virtual ~xVergoQuestions() = default;

    // May the document be replaced? Asks for changes to be saved, and offers to cancel when it may stay.
    virtual bool CanClose(bool inMayStay) { return true; }
    // May another one take its place? A record keeps that, so people are asked about its letter, changed or not.
    virtual bool CanReplace(xVergoAsker inAsker) { return CanClose(true); }
    // The host's record doesn't take the document. True when its user has kept it elsewhere, or gives it up.
    virtual bool AskRefused(xVergoAlert inReason) { return ShowPlugInAlert(inReason), false; }
    virtual void AskRepair() {}                   // tells that the document was repaired
    virtual bool AskConversion() { return true; } // may a document of the older format be saved in the present one?

    // Answer whether the user confirmed, for a picture in the text or on a page. The expression is null for plain
    // pictures, and another one when the user has changed it.
    virtual bool EditPicture(xVergoPictureObject& ioPicture, std::unique_ptr<xVergoExpression>& ioExpression) {
        return false;
    }
    virtual bool EditPicture(xVergoPictureInPage& ioPicture, std::unique_ptr<xVergoExpression>& ioExpression) {
        return false;
    }

    // Where a picture goes that was pasted: into the text, unless the user wants it on a page. False: nowhere.
    virtual bool PlacePicture(xVergoPictureInPage& ioPlace, bool& ioInText) { return true; }

    // While it is printed.
    enum class PaperAnswer : uint8_t { kUse, kKeep, kCancel };
    virtual PaperAnswer AskPaperChange() { return PaperAnswer::kUse; } // it is other paper than the document's
    virtual int32_t ChooseMergeTable() { return 0; }                   // of the host; 0: cancelled
};
