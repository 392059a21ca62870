// What a document asks of the area that shows it, and of the views in it. Documents without an owner do without all
// this: those that are printed, converted or tested.
#pragma once

#include "core/VString.h"
#include "graphics/VRect.h"
#include "text/xVergoHyperlink.h"

#include <functional>
#include <memory>
#include <optional>

namespace oldpack {
class VClic;
class VFile;
} // namespace oldpack

class xVergoDocument;
class xVergoExpression;
struct xVergoPictureInPage;
struct xVergoPictureObject;

enum class xVergoRedraw : uint8_t { kLater, kNow };

// A view of a document. Its content is the document times the zoom.
class xVergoView {
public:
    virtual ~xVergoView() = default;

    virtual void SetContentSize(int32_t inWidth, int32_t inHeight) = 0;
    virtual void Redraw(xVergoRedraw inWhen) = 0;
    virtual void RedrawBand(int32_t inTop, int32_t inBottom,
                            xVergoRedraw inWhen) = 0; // of its content, in all its width

    // The splitter around it.
    virtual void ShowRulers(bool inHorizontal, bool inVertical) = 0;
    virtual void ShowScrollBars(bool inHorizontal, bool inVertical) = 0;
    virtual void ShowSplitAreas(bool inHorizontal, bool inVertical) = 0;
    virtual void UpdateRulers(double inZoom, bool inPageChanged) = 0;
};

struct xVergoCaretPlace {
    double x, y, height; // in the views' content, x from where pages begin
    bool slanted;
};

// The plug-in area that a document belongs to.
class xVergoOwner {
public:
    virtual ~xVergoOwner() = default;

    virtual int32_t GetAreaRef() const { return 0; } // as the host knows it
    virtual bool IsOffscreen() const = 0;            // made by a command: nobody sees it
    virtual bool IsShown() const = 0;
    virtual bool IsBelowMinimumSize() const = 0;
    virtual bool IsEnterable() const = 0; // may its text be edited?
    // What of the views' content lies at a point of the area; nothing outside them.
    virtual std::optional<oldpack::VPoint> FindInViews(oldpack::VPoint inPoint) const { return std::nullopt; }

    // The document tells of changes.
    virtual void UpdateAllCommands() = 0; // their states, and the names of undo and redo
    virtual void UpdateEditingLock() {}   // the document is another one, or was locked or freed
    virtual void UpdatePopups() = 0;      // of formats at the selection
    virtual void StyleSheetsChanged() = 0;
    virtual void ZoomChanged(double inZoom) = 0;
    virtual void PageSetupChanged() = 0; // host programs are told
    virtual void TitleChanged() = 0;
    virtual void SetMinimumSize(int32_t inWidth, int32_t inHeight) = 0;
    virtual void Invalidate() = 0;                                   // all of it, not only the views
    virtual void ShowCaret(const xVergoCaretPlace* inPlace) = 0;     // null hides it
    virtual void ScrollToCaret(const xVergoCaretPlace& inPlace) = 0; // in the view that has the focus
    virtual void ScheduleSpellCheck() = 0;                           // something was typed: spelling waits for a pause

    // Its bars. Tool bars are counted from 0; -1 is the menu tool bar, -2 the status bar.
    static constexpr int32_t kMenuToolBar = -1, kStatusBar = -2;
    virtual void ShowBar(int32_t inBar, bool inShow, bool inArrange) = 0;
    virtual bool IsBarShown(int32_t inBar) const = 0;
    virtual void ArrangeBars() = 0;
    virtual bool HasBackground() const = 0;
    virtual void SetBackground(bool inOn) = 0;

    // Progress in the status bar: a message of the plug-in's list, and a total. The answer is told how much of that is
    // done; it is null without the bar.
    virtual std::function<void(int32_t)> NewProgress(int32_t inMessage, int32_t inTotal) = 0;

    // Questions, dialogs and drags.
    virtual bool CallEventMethod(int32_t inEvent, int32_t inArgument) = 0; // true: the host's method took it
    virtual bool CanClose() = 0;  // may the document be replaced? Asks for changes to be saved.
    virtual void AskRepair() = 0; // tells that the document was repaired
    virtual bool EditHyperlink(xVergoHyperlink& ioLink) = 0;
    virtual void FollowMethod(const xVergoHyperlink& inLink) = 0; // runs the host's method
    // For a picture in the text, or on a page. The expression is null for plain pictures, and another one when the user
    // has changed it.
    virtual bool EditPicture(xVergoPictureObject& ioPicture, std::unique_ptr<xVergoExpression>& ioExpression) = 0;
    virtual bool EditPicture(xVergoPictureInPage& ioPicture, std::unique_ptr<xVergoExpression>& ioExpression) = 0;
    virtual bool TrackPicture(const oldpack::VClic& inClick, int32_t inHorizontalEdge, int32_t inVerticalEdge,
                              oldpack::VRect& ioRect) = 0; // edges 0: moves it

    // While it is printed. Without its dialog the paper that was chosen is used, and no table is.
    enum class PaperAnswer : uint8_t { kUse, kKeep, kCancel };
    virtual PaperAnswer AskPaperChange() { return PaperAnswer::kUse; } // it is other paper than the document's
    virtual int32_t ChooseMergeTable() { return 0; }                   // of the host; 0: cancelled

    virtual void GetAreaName(oldpack::VString& outName) const = 0;
};
