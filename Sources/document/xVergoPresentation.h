// What the views of a document show, and what they are told when it changes.
//
// Nobody who changes a document asks for drawing. Its texts and pages leave marks here; selection and parameters are
// compared with those that were shown. When an event or a command is over, its area calls RefreshView, and every view
// hears once what has changed.
//
// What belongs to one view it keeps itself: its place in the document, the phase of its caret, where it drew the
// selected picture.
#pragma once

#include "layout/xVergoDocParams.h"
#include "layout/xVergoLines.h"
#include "text/xVergoTabs.h"

#include <optional>
#include <span>
#include <vector>

class xVergoDocument;
enum xVergoAreaNumber : int32_t;

// A part of a document, from top to bottom, in points as GetDocumentSize counts them.
struct xVergoBand {
    int32_t top = 0, bottom = INT32_MAX;
};

// What has changed since the last time.
struct xVergoDocumentChange {
    std::optional<xVergoBand> redraw; // show this anew, in all its width; letters reach out of it a little
    bool isLater = false;             // a program changes much: draw when there is time
    bool size = false;                // of the document
    bool parameters = false;          // zoom, page and margins; whether there are rulers, bars and splits
    bool styleSheets = false;         // their list
    bool selection = false;           // or the formatting there, or what can be undone
    bool caret = false;               // it has moved, and is to be brought into sight
    bool picture = false;             // the selected one on a page is to be brought there
};

// A view, a ruler: whatever draws a document.
class xVergoView {
public:
    virtual ~xVergoView() = default;
    virtual void DocumentChanged(const xVergoDocumentChange& inChange) = 0;
};

// In points; x is counted from where pages begin.
struct xVergoCaretPlace {
    double x, y, height;
    bool slanted;
    bool isBehindRightToLeft;
    bool isShown; // or the selection is a range, whose moving end this is
    bool operator==(const xVergoCaretPlace&) const = default;
};

class xVergoPresentation {
public:
    explicit xVergoPresentation(xVergoDocument& ioDocument) : fDocument(ioDocument) {}

    void AttachView(xVergoView& inView);
    void DetachView(xVergoView& inView) { std::erase(fViews, &inView); }
    bool HasViews() const { return !fViews.empty(); }

    void RefreshView();
    void BringCaretIntoSight() { fCaretIsDue = true; }     // with the next update, even when it has not moved
    void BringPictureIntoSight() { fPictureIsDue = true; } // the one that is selected on a page

    void KeepPlace(); // as long as the same range is selected, its end doesn't draw the views to it

    // Where the caret stands; nothing while it can't be seen.
    const std::optional<xVergoCaretPlace>& GetCaret() const { return fCaret; }
    bool AreRulersShown() const; // the vertical one in page view alone

    // Where dragged text would be dropped.
    struct Drop {
        xVergoAreaNumber area;
        int32_t position;
        int32_t page = 0; // on which it lies
        bool operator==(const Drop&) const = default;
    };
    std::optional<Drop> drop;
    std::optional<Drop> lastDrop; // that happened: host programs ask for it

    // The selection that the mouse is drawing, in place of the text's own.
    struct Range {
        int32_t start, end;
        bool operator==(const Range&) const = default;
    };
    std::optional<Range> trackedSelection;

    uint8_t newTabKind = xVergoTab::kLeft; // of the tab stops that clicks on rulers make

    // For those who change what can't be compared: the look of something, the formatting for typing.
    void Touch() { fIsTouched = true; }
    void InvalidateViews(const xVergoBand& inBand = {});
    void MarkChange(const xVergoLines::Change& inChange); // of the body
    void MarkShownSelection();                            // before the text changes

private:
    struct Shown {
        xVergoAreaNumber area{};
        int32_t start = 0, end = 0;
        bool isReversed = false; // the caret is at the start
        int32_t pictureInPage = -1;
        std::optional<Drop> drop = std::nullopt;
        bool operator==(const Shown&) const = default;
    };
    bool IsSeen() const;
    void RedrawViews(const xVergoDocumentChange& inChange);
    Shown GetShown() const;
    void MarkLines(int32_t inFirst, int32_t inLast);
    void MarkRange(int32_t inFrom, int32_t inTo);
    void MarkSelection(const Shown& inOld, const Shown& inNew);
    void MarkDrop(const std::optional<Drop>& inDrop);
    std::optional<xVergoCaretPlace> FindCaret() const;
    bool UpdateCaret(); // whether it has moved, and is to be followed
    Range GetRange() const;

    xVergoDocument& fDocument;
    std::vector<xVergoView*> fViews;
    std::optional<xVergoBand> fToRedraw;
    bool fIsTouched = false;

    // As the views know them.
    Shown fShown;
    xVergoDocParams fShownParams;
    bool fWasEnterable = false;
    uint32_t fShownStyleSheets = 0;
    uint32_t fShownSelections = 0;
    oldpack::VPoint fShownSize;
    std::optional<xVergoCaretPlace> fCaret;
    bool fCaretIsDue = false;
    bool fPictureIsDue = false;
    std::optional<Range> fKeptRange;
};
