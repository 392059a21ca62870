// The lines of one text, in order; together they hold every unit of it. The table watches its text and knows what was
// changed: Update lays that out again, and no more than that.
#pragma once

#include "core/VProgressCallBack.h"
#include "layout/xVergoLineBreaker.h"
#include "layout/xVergoLineLayout.h"
#include "layout/xVergoSummedList.h"
#include "text/xVergoEngine.h"

class xVergoLines : public oldpack::VObject, private xVergoTextObserver {
public:
    using List = xVergoSummedList<xVergoLine, xVergoLineExtent>;
    using Place = List::Place; // a line with all that lies before it; ends with the next Update

    xVergoLines(const xVergoLayoutSettings& inSettings, xVergoEngine& ioText);
    ~xVergoLines() override;

    // Lays out what was changed since the last time, and answers which lines are new.
    struct Change {
        int32_t first = 0, removed = 0, inserted = 0;
        bool sameHeights = true; // what follows has not moved, and the new lines cover the old ones exactly
    };
    Change Update(const oldpack::VProgressCallBack& inProgress = {}); // in units
    // Everything: the page or the fonts are others. When the progress throws, all stays as it was.
    Change Rebuild(const oldpack::VProgressCallBack& inProgress = {});
    int32_t GetChangedSize() const { return fIsChanged ? fText.GetDataSize() - fSameBefore - fSameAfter : 0; }

    int32_t GetNbLines() const { return fLines.GetCount(); }
    int32_t GetTotalHeight() const { return fLines.GetTotal().height; }
    const List& GetList() const { return fLines; }
    int32_t GetLetterReach() const { return fBreaker.GetLetterReach(); }

    // A position at the end of a line belongs to the next one, when there is one.
    Place GetLine(int32_t inIndex) const { return fLines.At(inIndex); }
    Place FindLine(int32_t inPosition) const; // in the data
    Place FindLineOfCharacter(int32_t inCharacter) const;
    Place FindLineAtHeight(int32_t inY) const; // the last one below the end

    xVergoLineLayout Measure(const Place& inLine, const xVergoPageNumbers& inPages = {}) const {
        return {fSettings, fText, {*inLine, inLine.before.units, inLine.before.characters}, inPages};
    }

    void FitPicture(xVergoPictureObject& ioPicture, const xVergoFormat& inFormat) const; // as it is shown there

    bool CheckConsistency() const; // against the text

private:
    // The line from which on a paragraph is laid out again: its first, or in a long one, one somewhat before the
    // change.
    Place FindRestart(const Place& inParagraph, int32_t inChanged) const;
    // From which lines on, and up to where, those between two places don't have the order of the breaker's paragraph.
    struct Turned {
        int32_t start, end;
    };
    Turned FindTurned(int32_t inParagraph, int32_t inFrom, int32_t inTo) const;
    Change ReplaceLines(Place inFirst, int32_t inRemoved, std::span<xVergoLine> inLines);
    void TextChanged(int32_t inPosition, int32_t inRemoved, int32_t inInserted) override;

    xVergoLayoutSettings fSettings;
    xVergoEngine& fText;
    xVergoLineBreaker fBreaker;
    List fLines;
    bool fMayTurn; // there has been text of another direction

    // The text is as it was when it was laid out up to here, and again from here to its end.
    int32_t fSameBefore = 0, fSameAfter = 0;
    bool fIsChanged = true;
};
