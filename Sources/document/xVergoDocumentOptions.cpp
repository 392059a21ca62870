// The numbered options of a document, and the parameters of its printing.
#include "document/xVergoDocumentProperties.h"
#include "document/xVergoPrintSettings.h"
#include "document/xVergoSpelling.h"
#include "system/VPrinting.h"

#include <algorithm>
#include <cmath>

using namespace oldpack;

// ---- Options ----

using Options = xVergoDocumentOptions;

// Ties an option's number to the members that store it, so that reading and setting need no case
// for each flag.
struct FlagOption {
    int32_t number;
    bool Options::*flag;
    VStr<255> Options::*text = nullptr; // goes with it
};
// Numbers that are missing here are handled by the switches in GetOption and SetOption. A flag
// that needs no more than storing takes just a line in this table.
static constexpr FlagOption kFlagOptions[] = {
    {xVergoOption::kAskToSave, &Options::askToSave},
    {xVergoOption::kFirstPagePicture, &Options::firstPagePicture},
    {xVergoOption::kFixedHeight, &Options::fixedHeight},
    {xVergoOption::kLabel, &Options::hasLabel, &Options::label},
    {xVergoOption::kTitle, &Options::hasTitle, &Options::title},
    {xVergoOption::kSaveTemplateInHost, &Options::saveTemplateInHost},
    {xVergoOption::kOpenTemplateInHost, &Options::openTemplateInHost},
    {xVergoOption::kStartDrags, &Options::startDrags},
    {xVergoOption::kAcceptDrops, &Options::acceptDrops},
    {xVergoOption::kSpellAsTyped, &Options::spellAsTyped},
    {xVergoOption::kRestoreZoom, &Options::restoreZoom},
};

static const FlagOption* FindFlag(int32_t inNumber) {
    const auto* found = std::ranges::find(kFlagOptions, inNumber, &FlagOption::number);
    // The search answers the end of the array for an unknown number, which becomes null.
    return found == std::end(kFlagOptions) ? nullptr : found;
}

// Answers kBadOption for an unknown number and leaves both results alone then. The text is written
// for the label and the title only.
int32_t GetOption(const xVergoDocument& inDocument, int32_t inNumber, int16_t& outValue, VString& outText) {
    const xVergoDocumentOptions& options = inDocument.GetOptions();
    if (const FlagOption* option = FindFlag(inNumber)) {
        outValue = options.*option->flag;
        // The title comes from the filing, so there is an answer even while the option is off.
        if (inNumber == xVergoOption::kTitle)
            inDocument.GetFiling().GetTitle(outText); // its own or not
        else if (option->text)
            outText.FromString(options.*option->text);
        return kDone;
    }
    switch (inNumber) {
    case xVergoOption::kUndo: outValue = inDocument.GetUndo().IsRecording(); return kDone;
    case xVergoOption::kModified: outValue = inDocument.GetFiling().IsModified(); return kDone;
    case xVergoOption::kMinimumWidth: outValue = int16_t(options.minimumWidth); return kDone;
    case xVergoOption::kMinimumHeight: outValue = int16_t(options.minimumHeight); return kDone;
    // Rounded, because a product may fall just short: 0.29 * 100 is 28.999... in binary, and a
    // plain cast would make 28 of it.
    case xVergoOption::kZoom: outValue = int16_t(std::lround(inDocument.GetZoom() * 100)); return kDone;
    case xVergoOption::kIdleInterval: outValue = int16_t(options.idleInterval); return kDone;
    default: return kBadOption;
    }
}

static void SetFlag(xVergoDocument& ioDocument, const FlagOption& inOption, bool inOn, const VString& inText) {
    xVergoDocumentOptions& options = ioDocument.GetOptions();
    options.*inOption.flag = inOn;
    // Switching off clears the text, whatever was passed along.
    if (inOption.text) options.*inOption.text = inOn ? VStr<255>(inText) : VStr<255>();
    // The flag and its text are stored by now, so what is called here finds the new values. Other
    // flags need nothing further.
    switch (inOption.number) {
    case xVergoOption::kLabel: return ioDocument.GetPresentation().InvalidateViews();
    case xVergoOption::kTitle: return ioDocument.GetOwner().TitleChanged();
    case xVergoOption::kSpellAsTyped: return inOn ? CheckAllSpelling(ioDocument) : ClearAllSpellingMarks(ioDocument);
    }
}

static void SetRecording(xVergoDocument& ioDocument, bool inOn) {
    inOn ? ioDocument.GetUndo().Resume() : ioDocument.GetUndo().Suspend();
    ioDocument.GetPresentation().Touch();
}

// The owner takes both lengths at once, so a caller that changes one passes the other as it
// stands.
static void SetMinimumSize(xVergoDocument& ioDocument, int32_t inWidth, int32_t inHeight) {
    ioDocument.GetOptions().minimumWidth = inWidth;
    ioDocument.GetOptions().minimumHeight = inHeight;
    ioDocument.GetOwner().SetMinimumSize(inWidth, inHeight);
}

int32_t SetOption(xVergoDocument& ioDocument, int32_t inNumber, int16_t inValue, const VString& inText) {
    xVergoDocumentOptions& options = ioDocument.GetOptions();
    if (const FlagOption* option = FindFlag(inNumber)) {
        SetFlag(ioDocument, *option, inValue != 0, inText);
        return kDone;
    }
    switch (inNumber) {
    case xVergoOption::kUndo: SetRecording(ioDocument, inValue != 0); return kDone;
    case xVergoOption::kModified: ioDocument.GetFiling().SetModified(inValue != 0); return kDone;
    case xVergoOption::kMinimumWidth: SetMinimumSize(ioDocument, inValue, options.minimumHeight); return kDone;
    case xVergoOption::kMinimumHeight: SetMinimumSize(ioDocument, options.minimumWidth, inValue); return kDone;
    case xVergoOption::kZoom:
        // The limits are those of SetZoom in percent: 150 becomes 1.5, while 24 or 501 leaves the
        // zoom alone and still answers kDone.
        if (inValue >= 25 && inValue <= 500) ioDocument.SetZoom(inValue / 100.0);
        return kDone;
    case xVergoOption::kIdleInterval: options.idleInterval = inValue; return kDone;
    default: return kBadOption;
    }
}

// ---- Page parameters ----

enum PageParameter : int32_t {
    // The entries count on from 1, which makes kDestination 9. One put in between would shift the
    // numbers by which callers ask.
    kPaperSize = 1, // height and width, in points; read, up to a point more
    kOrientation,   // 1 upright, 2 across
    kScale,         // in percent
    kCopies,        // how many
    kIgnored,       // kept for older programs
    kFirstPage,     // to be printed; behind the end it prints the last page
    kLastPage,      // to be printed; 0, -1 and what lies behind the end print to it
    kColorMode,     // 1 black and white, 2 colour, 5 grey
    kDestination,   // 1 printer, 2 file, whose path is the text
    kChoice = 11,   // kept for older programs
};

// Lengths come in hundredths of a millimetre, 2540 to the inch. The height of A4, 29700, gives
// 841.9, cut to 841, and so 842; an exact 792 becomes 793.
static double ToWholePoints(int32_t inLength) { return int32_t(inLength * 72.0 / 2540) + 1; }

bool GetPageParameter(const xVergoDocument& inDocument, int32_t inNumber, double& outFirst, double& outSecond,
                      VString& outText) {
    const VPrintSession& session = inDocument.GetPrintSession();
    // For parameters with a single number: the second is set to 0. The cases that do without this
    // leave the second as the caller had it.
    const auto answer = [&](double first) {
        outFirst = first;
        outSecond = 0;
        return true;
    };
    switch (inNumber) {
    case kPaperSize:
        outFirst = ToWholePoints(session.GetPaperSize().height);
        outSecond = ToWholePoints(session.GetPaperSize().width);
        return true;
    case kOrientation: return answer(session.IsLandscape() ? 2 : 1);
    case kScale: return answer(session.GetScale());
    case kCopies: return answer(session.GetCopies());
    case kIgnored: return answer(0);
    case kFirstPage: return answer(session.GetFirstPage());
    // A last page of 99 in a document of 12 pages answers 12. GetPages lays out a body that is
    // due, so this question may take a while.
    case kLastPage: return answer(std::min(session.GetLastPage(), inDocument.GetPages().GetPageCount()));
    case kColorMode: outFirst = session.GetColorMode(); return true;
    case kDestination: outFirst = session.GetDestination(outText); return true;
    case kChoice: outFirst = 1; return true;
    default: return false;
    }
}

// The second half of a change to the sheet. SetPrintPage comes before the session is changed, this
// after it, and the cases below keep that order.
static void TakePage(xVergoDocument& ioDocument) {
    ApplyPrintSettings(ioDocument, true, true);
    ioDocument.GetOwner().GetRecord().PaperWasGiven();
}

// Cuts off the fraction, so 2.9 gives 2. What does not fit, such as 3e9, gives 0, and so does NaN,
// which fails both comparisons; casting those would be undefined.
static int32_t ToInteger(double inValue) { return inValue >= INT32_MIN && inValue <= INT32_MAX ? int32_t(inValue) : 0; }

bool SetPageParameter(xVergoDocument& ioDocument, int32_t inNumber, double inFirst, double inSecond,
                      const VString& inText) {
    VPrintSession& session = ioDocument.GetPrintSession();
    const int32_t value = ToInteger(inFirst);
    switch (inNumber) {
    case kPaperSize:
        SetPrintPage(ioDocument);
        // The first number is the height, the second the width. If either is not positive the size
        // stays, though the page is still taken.
        if (const int32_t width = ToInteger(inSecond); width > 0 && value > 0) {
            // The orientation follows from the size: 842 wide and 595 high is across, a square is
            // upright.
            session.SetOrientation(width > value);
            session.SetPaperSizeInPoints(width, value);
        }
        TakePage(ioDocument);
        break;
    case kOrientation:
        SetPrintPage(ioDocument);
        // Anything but 2 means upright.
        session.SetOrientation(value == 2);
        TakePage(ioDocument);
        break;
    case kScale: // the sheet stays as it is, so that the page grows
        SetPrintPage(ioDocument);
        session.SetScale(value);
        TakePage(ioDocument);
        break;
    case kCopies: session.SetCopies(std::max(1, value)); break;
    case kFirstPage: session.SetFirstPage(std::max(1, value)); break;
    // Zero and all negative numbers are stored as -1, which stands for the end of the document.
    case kLastPage: session.SetLastPage(value > 0 ? value : -1); break;
    case kColorMode: session.SetColorMode(int16_t(value)); break;
    case kDestination: session.SetDestination(value, inText); break;
    // The two numbers kept for older programs are accepted without effect. Returning here also
    // keeps the document from being marked as modified, as for unknown numbers.
    default: return inNumber == kIgnored || inNumber == kChoice;
    }
    // Every case that ends in break comes here, even if the value was the same as before.
    ioDocument.GetFiling().SetModified(true);
    return true;
}
