// One styled text: a document's body, or one of its headers and footers. An engine keeps the text, and changes any
// place of it:
//
//     engine.SetProperty(engine.Describe(0, 5), PROP_BOLD, 1);
//
// The selection belongs to the person who writes. It follows all changes by itself, and what can be done to it is there
// once more under its own name:
//
//     engine.Select(0, 5);
//     engine.Insert(u"Dear");
//
// Characters are counted from 0, an object as one. Positions in the data are counted in units (xVergoBlocks.h). An
// operation answers kDone or why it failed; those with undo leave the text as it was then.
#pragma once

#include "text/xVergoFormat.h"
#include "text/xVergoResults.h"
#include "text/xVergoTextCursor.h"
#include "text/xVergoTextRange.h"
#include "text/xVergoTextStore.h"
#include "text/xVergoUndo.h"

#include <functional>
#include <map>
#include <utility>

class xVergoStyleSheet;
class xVergoTextOwner;

namespace oldpack {
class VPicture;
}

// Is told of each change: those units of the text were replaced by that many others.
class xVergoTextObserver {
public:
    virtual ~xVergoTextObserver() = default;
    virtual void TextChanged(int32_t inPosition, int32_t inRemoved, int32_t inInserted) = 0;
};

// What letters become: each the other one, or capitals where words start and small ones elsewhere.
enum class xVergoCase : uint8_t { kLower, kUpper, kWordStarts, kSwapped };

class xVergoEngine : public oldpack::VObject {
public:
    explicit xVergoEngine(xVergoTextOwner& ioOwner, xVergoUndo* ioUndo = nullptr);
    ~xVergoEngine() override;

    // The text. A view of it holds until the next call that reads or changes the data.
    int32_t GetDataSize() const { return fStore.GetSize(); }
    int32_t GetNbChars() const { return fNbChars; }
    std::u16string_view GetData(int32_t inFrom, int32_t inTo) const { return fStore.Get(inFrom, inTo); }
    std::u16string_view GetData() const { return GetData(0, GetDataSize()); }
    xVergoTextCursor Walk(int32_t inFrom, int32_t inTo,
                          xVergoTextCursor::Walk inWalk = xVergoTextCursor::kWholeObjects) const {
        return xVergoTextCursor(GetData(inFrom, inTo), inWalk, inFrom);
    }
    xVergoTextCursor WalkFrom(int32_t inFrom) const { // perhaps not to the end: takes no time for what isn't reached
        xVergoTextCursor cursor = Walk(inFrom, GetDataSize());
        cursor.LimitText(1024);
        return cursor;
    }
    // Behind the next return or break; with none left, the end of the data.
    int32_t FindParagraphEnd(int32_t inPosition, bool& outIsLast) const;
    xVergoTextOwner& GetOwner() const { return fOwner; }
    int32_t CountCharactersBefore(int32_t inPosition) const;
    bool CheckConsistency() const; // the count of characters against the data

    void Retire();                            // empty, and what is still done to it can't be undone
    bool SetText(std::u16string_view inText); // all of it, as it was read: not recorded; its start is selected
    void SetObserver(xVergoTextObserver* inObserver) { fObserver = inObserver; }

    // What has changed since its spelling was checked: the data that lie between these at the start and at the end.
    struct Unchecked {
        int32_t before = 0, behind = 0;
    };
    const std::optional<Unchecked>& GetUnchecked() const { return fUnchecked; }
    void SetUnchecked(std::optional<Unchecked> inUnchecked) { fUnchecked = inUnchecked; }

    // Computed objects show their values, or their references. Objects in the text follow when ApplyObjectDisplayMode
    // (xVergoObjects.h) runs.
    bool ShowsReferences() const { return fShowsReferences; }
    void SetShowsReferences(bool inShow) { fShowsReferences = inShow; }

    // Any place. A description holds until the text changes.
    xVergoTextRange Describe(int32_t inStart, int32_t inEnd) const; // within the text
    // Without what follows in its paragraph: enough to replace characters or change their look, and as fast in a long
    // paragraph as in a short one.
    xVergoTextRange DescribeCharacters(int32_t inStart, int32_t inEnd) const;
    // With both halves of characters outside the basic plane, as all that selects or changes text takes it. An
    // insertion point between two halves goes before them.
    xVergoTextRange WidenToPairs(const xVergoTextRange& inRange) const;
    xVergoProperties GetFirstCharacterProperties(const xVergoTextRange& inRange) const;

    // The first object between two places of the data: its character, or -1. Beside tags, some stand for several.
    static constexpr uint16_t kDatesAndExpressions = 24009, kExpressionsAndDates = 24010, kComputedObjects = 24011;
    int32_t FindObject(uint16_t inTag, int32_t inFrom, int32_t inTo) const;

    // Styled text in place of some characters, as an action: a deletion, the object that is inserted, or an insertion.
    // Properties at its start hold from its first character on, and when it ends a paragraph, also for the one that it
    // begins in. What follows keeps its own.
    int32_t Replace(const xVergoCharacterRange& inRange, std::u16string_view inText);
    int32_t Insert(int32_t inAt, std::u16string_view inText) { return Replace({inAt, inAt}, inText); }
    int32_t Delete(const xVergoCharacterRange& inRange) { return Replace(inRange, {}); }

    // Changing the look of any place, without undo.
    int32_t SetProperty(const xVergoTextRange& inRange, int32_t inID, int32_t inValue);
    int32_t SetProperties(const xVergoTextRange& inRange, const xVergoProperties& inProperties,
                          const xVergoPropertiesStates& inStates); // those marked
    int32_t SetTabs(const xVergoTextRange& inRange, const xVergoTabs& inTabs);
    int32_t FormatParagraph(int32_t inAt, const xVergoFormat& inFormat); // but for its characters
    int32_t SetStyleSheet(const xVergoTextRange& inRange, int16_t inID, const xVergoStyleSheet& inStyleSheet);
    int32_t ApplyBorderProperties(const xVergoTextRange& inRange, const xVergoProperties& inProperties,
                                  const xVergoPropertiesStates& inStates, bool inWithInside, bool inInside);
    int32_t ChangeCase(const xVergoTextRange& inRange, xVergoCase inCase);
    void ConvertCharset(const xVergoTextRange& inRange, int32_t inFrom, int32_t inTo); // 0 Mac, 1 Windows
    int32_t RemoveCellMarks();

    // Selecting. What answers false has selected nothing.
    void Select(int32_t inStart, int32_t inEnd); // within the text
    // By somebody who moves one end. There may be more selected than lies between the two.
    void SelectFromTo(int32_t inAnchor, int32_t inFree, xVergoCharacterRange inSelected);
    bool SelectClipped(int32_t inStart, int32_t inEnd);
    uint32_t GetSelections() const { return fSelections; } // how often somebody has selected something
    void SelectStart() { Select(0, 0); }
    void SelectAll() { Select(0, fNbChars); }
    bool SelectParagraphs(int32_t inFirst, int32_t inLast); // from 1
    bool SelectObject(uint16_t inTag, int32_t inNumber);    // from 1
    bool SelectCharacterRun(int32_t inNumber);              // from 1: text between changes of character properties
    bool SelectParagraphRun(int32_t inNumber);
    bool SelectPropertyRuns(int32_t inFirst, int32_t inLast);

    // What is selected.
    const xVergoTextRange& GetSelectedRange() const {
        if (!GetSelectedCharacters().KnowsParagraphs()) DescribeParagraphs(fSelected);
        return fSelected;
    }
    const xVergoTextRange& GetSelectedCharacters() const { // as DescribeCharacters has them
        if (!fIsDescribed) DescribeSelection();
        return fSelected;
    }
    void GetSelection(int32_t& outStart, int32_t& outEnd) const {
        outStart = GetSelectionStart(), outEnd = GetSelectionEnd();
    }
    int32_t GetSelectionStart() const { return fStart.character; }
    int32_t GetSelectionEnd() const { return fEnd.character; }
    bool IsSelectionReversed() const { return fIsReversed; } // its start is the free end
    int32_t GetAnchor() const {
        return fMoved ? fMoved->anchor : fIsReversed ? GetSelectionEnd() : GetSelectionStart();
    }
    int32_t GetFreeEnd() const { return fMoved ? fMoved->free : fIsReversed ? GetSelectionStart() : GetSelectionEnd(); }
    // How far from the left it would stand in a longer line. Lasts until something else is selected.
    std::optional<double> GetColumn() const { return fColumn; }
    void SetColumn(double inX) { fColumn = inX; }
    int32_t GetSelectionLength() const { return GetSelectionEnd() - GetSelectionStart(); }
    bool HasRangeSelected() const { return GetSelectionLength() != 0; }
    int32_t GetSelectionDataStart() const { return GetSelectedCharacters().dataStart; }
    int32_t GetSelectionDataEnd() const { return GetSelectedCharacters().dataEnd; }
    bool SelectionEndsParagraph() const { return GetSelectedCharacters().endsParagraph; }
    bool SelectionEndsWithBreak() const { return GetSelectedCharacters().endsWithBreak; }
    bool IsPictureSelected() const { return GetSelectedCharacters().isPicture; }
    bool HasObjectInSelection(uint16_t inTag) const;

    // Another range that goes with its characters when the text changes, as the selection does.
    std::shared_ptr<const xVergoCharacterRange> Keep(int32_t inStart, int32_t inEnd);

    // The paragraphs that hold it, and the word.
    int32_t GetParagraphStart() const { return GetSelectedCharacters().paragraphStart; }
    int32_t GetParagraphEnd() const { return GetSelectedRange().paragraphEnd; }
    int32_t GetParagraphDataStart() const { return GetSelectedCharacters().paragraphDataStart; }
    int32_t GetParagraphDataEnd() const { return GetSelectedRange().paragraphDataEnd; } // see xVergoTextRange
    int32_t GetSelectedParagraphCount() const { return GetSelectedRange().paragraphEnds; }
    int32_t GetWordStart() const { return GetSelectedRange().wordStart; }
    int32_t GetWordEnd() const { return GetSelectedRange().wordEnd; }
    bool HasTrailingSpace() const { return GetSelectedRange().trailingSpace; } // the word's end includes it

    // The formatting there.
    const xVergoProperties& GetTypingProperties() const { return GetSelectedCharacters().typing.properties; }
    const xVergoProperties& GetSelectionStartProperties() const { return GetSelectedCharacters().before.properties; }
    const xVergoTabs& GetSelectionStartTabs() const { return GetSelectedCharacters().before.tabs; }
    const xVergoPropertiesStates& GetSelectionStates() const { return GetSelectedCharacters().states; }
    bool GetPropertyState(int32_t inID) const { return GetSelectedCharacters().states[inID]; } // one value throughout
    int32_t GetCurrentProperty(int32_t inID) const {
        return GetSelectedCharacters().typing.properties.GetProperty(inID);
    }
    const xVergoTabs& GetCurrentTabs() const { return GetSelectedCharacters().typing.tabs; }
    xVergoTabs GetSharedTabs() const; // that all selected paragraphs have
    int32_t GetCurrentTabCount() const { return GetSelectedCharacters().typing.tabs.GetCount(); }
    const xVergoTab& GetCurrentTab(int32_t inIndex) const {
        return GetSelectedCharacters().typing.tabs.GetTab(inIndex);
    }
    int32_t GetPlainState() const; // 1: plain, 2: mixed, 0: neither
    // For what is typed at an insertion point, until something else is selected.
    void SetTypingProperties(const xVergoProperties& inProperties);

    // Formatting the selection. Character properties of an insertion point hold for what is typed next.
    int32_t SetProperty(int32_t inID, int32_t inValue);
    int32_t SetTabs(const xVergoTabs& inTabs) { return SetTabs(GetSelectedRange(), inTabs); }
    int32_t ApplyProperty(int32_t inID, int32_t inValue); // these with undo
    int32_t SetSpellingMark(int32_t inValue) { return ApplyProperty(PROP_SPELL_MARK, inValue); }
    int32_t ChangeTabs(const xVergoTabs& inFrom, const xVergoTabs& inTo); // others stay
    int32_t SetBorders(bool inOn, bool inInside);
    int32_t ApplyStyleSheet(int16_t inID, const xVergoStyleSheet& inStyleSheet);

    // Replacing it, as Replace does. The insertion point stands behind what was inserted.
    int32_t Insert(std::u16string_view inText);
    int32_t Type(std::u16string_view inText); // may go on with what was typed before
    int32_t DeleteSelection();
    void ConvertSelectionCharset(int32_t inFrom, int32_t inTo) { ConvertCharset(GetSelectedRange(), inFrom, inTo); }
    int32_t ChangeCase(xVergoCase inCase); // with undo

    // Makes one undo action of several operations, or a part of the one in which this happens. kDone keeps what was
    // done, anything else takes it back.
    template <typename Operation>
    int32_t WithUndo(int32_t inKind, int32_t inSubkind, Operation inOperation) {
        return BeginUndo(inKind, inSubkind) ? EndUndo(inOperation()) : inOperation();
    }

    // The one way in which the data change: whole blocks for whole blocks. The text is not this engine's own.
    int32_t ReplaceData(int32_t inFrom, int32_t inTo, std::u16string_view inText);
    void RestoreData(int32_t inFrom, int32_t inTo, std::u16string_view inText); // for undo: not recorded

    // Decoded pictures, by the number that their block carries.
    std::shared_ptr<oldpack::VPicture> GetCachedPicture(uint32_t inID);
    void CachePicture(uint32_t inID, std::shared_ptr<oldpack::VPicture> inPicture);
    void ClearPictureCache() { fPictures.clear(), fOlderPictures.clear(); }
    void DropUnusedPictures() { fOlderPictures = std::exchange(fPictures, {}); } // since it was last called
    int64_t GetPictureCacheSize() const;

    void SetMaxSize(int32_t inUnits) { fStore.SetMaxSize(inUnits); }

private:
    // What a walk from the start of the text knows when it has passed some characters. One that is kept every so often
    // saves later walks the way to its place.
    struct Checkpoint {
        static constexpr int32_t kDistance = 4096, kShortDistance = 256; // in characters

        int32_t position = 0, character = 0;
        int32_t paragraphPosition = 0, paragraphStart = 0, wordStart = 0;
        xVergoFormat start;   // as xVergoTextRange::before
        xVergoFormat running; // the paragraph part of the paragraph it stands in

        void PassText(std::u16string_view inText);
        void PassObject(uint16_t inTag, int32_t inEnd);
        void EndParagraph();
    };

    bool ChangeData(int32_t inFrom, int32_t inTo, std::u16string_view inText);

    // The paragraph end that was found last, which saves a search while somebody writes before it: none lies between
    // these.
    struct KnownEnd {
        int32_t from, behind; // data before and behind
        bool isLast;
    };
    int32_t SearchParagraphEnd(int32_t inPosition, bool& outIsLast) const;
    // Describing.
    void WalkTo(int32_t inCharacter, xVergoTextRange& ioRange) const;
    void WalkRange(xVergoTextRange& ioRange) const;
    void DescribeParagraphs(xVergoTextRange& ioRange) const; // adds what characters alone don't tell
    void ScanAfter(xVergoTextRange& ioRange) const;
    // The properties that stand directly at a place; answers where they end.
    int32_t CollectProperties(int32_t inPosition, xVergoFormat& ioFormat, int32_t inFirstID = 0) const;
    int32_t CollectParagraphBlocksAt(int32_t inPosition, xVergoFormat& ioFormat) const {
        return CollectProperties(inPosition, ioFormat, kFirstParagraphProperty);
    }

    // Changing.
    bool BeginUndo(int32_t inKind, int32_t inSubkind); // false: there is nothing to end
    int32_t EndUndo(int32_t inResult);
    template <typename Operation>
    int32_t WithUndo(std::u16string_view inInserted, Operation inOperation);
    int32_t ReplaceRange(const xVergoTextRange& inRange, std::u16string_view inText);
    struct Seam;
    struct InsertedText;
    Seam FindSeam(const xVergoTextRange& inRange) const;
    xVergoFormat GetLookAt(const Seam& inSeam, bool inIsDeleted) const;
    int32_t ReplaceCharacters(const Seam& inSeam, const InsertedText& inInserted, const xVergoFormat& inLook);
    int32_t WriteParagraphBlocks(const Seam& inSeam, const xVergoFormat& inFormat);
    int32_t KeepNextParagraph(int32_t inPosition, const xVergoFormat& inOld, const xVergoFormat& inNew);
    int32_t InsertData(int32_t inPosition, std::u16string_view inText) { // perhaps nothing
        return inText.empty() ? int32_t(kDone) : ReplaceData(inPosition, inPosition, inText);
    }
    void RemoveBlocks(int32_t inID, const xVergoTab* inTab, int32_t inFrom, int32_t inTo);
    int32_t ReplaceBlocks(int32_t inID, const xVergoTab* inTab, int32_t inFrom, int32_t inTo,
                          std::u16string_view inAtStart, std::u16string_view inAtEnd);

    // An end of the selection: a character, and a place of the data before which there are as many.
    struct Place {
        int32_t character = 0, position = 0;
    };
    struct Change {
        int32_t from, to;
        std::u16string_view text;
        int32_t removed, inserted; // characters
    };
    Place Follow(Place inPlace, const Change& inChange, bool inIsEnd) const; // before the change is made
    void DescribeSelection() const;
    struct KeptRange {
        std::weak_ptr<xVergoCharacterRange> range; // as long as somebody wants it
        Place start, end;
    };
    bool SelectRuns(int32_t inFirst, int32_t inLast, int32_t inFirstID, int32_t inLastID);

    xVergoTextOwner& fOwner;
    xVergoUndo* fUndo;
    xVergoTextObserver* fObserver = nullptr;
    xVergoTextStore fStore;
    int32_t fNbChars = 0;
    std::optional<Unchecked> fUnchecked;
    bool fShowsReferences = false;

    Place fStart, fEnd; // of the selection
    bool fIsReversed = false;
    uint32_t fSelections = 0;
    struct Ends {
        int32_t anchor, free;
    };
    std::optional<Ends> fMoved; // by hand, until characters or the selection change
    std::vector<KeptRange> fKept;
    std::optional<double> fColumn;
    std::optional<xVergoProperties> fTyping; // chosen for what is typed there
    mutable xVergoTextRange fSelected;       // what holds there, as it was last asked for
    mutable bool fIsDescribed = false;       // and still does

    mutable std::vector<Checkpoint> fCheckpoints;
    mutable std::vector<Checkpoint> fNearby; // between two of those, where the last walk went
    mutable std::optional<KnownEnd> fKnownEnd;

    std::map<uint32_t, std::shared_ptr<oldpack::VPicture>> fPictures, fOlderPictures;
};
