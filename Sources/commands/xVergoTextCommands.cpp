// Selecting, reading, changing and searching the text that is being edited.
#include "commands/xVergoCommandResults.h"
#include "commands/xVergoCommands.h"

#include "document/xVergoEditing.h"
#include "document/xVergoFindReplace.h"
#include "document/xVergoGeometry.h"
#include "text/xVergoTextExtraction.h"

using namespace oldpack;

// ---- Selecting ----

static int32_t GetSelection(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    inCall.SetLong(1, ioDocument.GetEngine().GetSelectionStart());
    inCall.SetLong(2, ioDocument.GetEngine().GetSelectionEnd());
    return kDone;
}

// The positions are clipped by the engine and its answer isn't used, so the command answers kDone
// whatever it is given. SelectByKind with kind 0 does the same but reports a failure.
static int32_t SetSelection(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    ioDocument.GetEngine().SelectClipped(inCall.GetLong(1), inCall.GetLong(2));
    return kDone;
}

// The end of a word can include the space behind it. HasTrailingSpace counts as 1 in the
// subtraction: a word from 5 to 10 with such a space is selected from 5 to 9.
static bool SelectWord(xVergoEngine& ioText) {
    return ioText.SelectClipped(ioText.GetWordStart(), ioText.GetWordEnd() - ioText.HasTrailingSpace());
}

// False, and nothing has changed, when there is no such thing in the text.
static bool Select(xVergoEngine& ioText, int32_t inKind, int32_t inFirst, int32_t inLast) {
    // Indexed by kind. The zeros at 0, 2, 3, 5 and 6 are kinds that the switch below treats
    // itself, so they are never looked up. A new object kind needs an entry here and a higher
    // lastKind in SelectByKind.
    static constexpr uint16_t objects[] = {
        0,
        kExpressionObject,
        0,
        0,
        kPictureObject,
        0,
        0,
        kPageBreakObject,
        kColumnBreakObject,
        kSoftHyphenObject,
        kPageNumberObject,
        kDateObject,
        kHyperlinkObject,
        kHTMLObject,
        kRTFObject,
    };
    // The kind isn't checked here: SelectByKind has already limited it to 0 to 14, and the default
    // branch relies on that for its index.
    switch (inKind) {
    case 0: return ioText.SelectClipped(inFirst, inLast);
    case 2: return ioText.SelectParagraphs(inFirst, inLast);
    case 3: return ioText.SelectParagraphRun(inFirst);
    case 5: return ioText.SelectCharacterRun(inFirst);
    case 6: return SelectWord(ioText);
    // For objects inFirst alone is passed on; inLast has a meaning only for kinds 0 and 2.
    default: return ioText.SelectObject(objects[inKind], inFirst);
    }
}

static int32_t SelectByKind(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    constexpr int32_t lastKind = 14;
    const int32_t kind = inCall.GetInteger(1);
    // This must agree with the table in Select, whose last index is 14.
    if (kind < 0 || kind > lastKind) return kOutOfRange;
    if (!Select(ioDocument.GetEngine(), kind, inCall.GetLong(2), inCall.GetLong(3))) return kNothingToSelect;
    return kDone;
}

// ---- Reading ----

static int32_t GetSelectedText(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    VText text;
    WritePlainText(ioDocument.GetEngine(), text, true, false);
    inCall.AnswerText(text);
    return kDone;
}

static int32_t GetTextRange(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoEngine& text = ioDocument.GetEngine();
    // Only the end is clipped. In a text of 10 characters, 4 to 99 reads 4 to 10, but a start of
    // 12 lies behind the clipped end and is a bad range. Equal ends are allowed.
    const int32_t start = inCall.GetLong(1), end = std::min(inCall.GetLong(2), text.GetNbChars());
    if (start < 0 || start > end) return kBadRange;
    VText answer;
    // The range is described, then passed through WidenToPairs before it is read, so the answer
    // may hold more than was asked for.
    WritePlainText(text, text.WidenToPairs(text.DescribeCharacters(start, end)), answer, false);
    inCall.AnswerText(answer);
    return kDone;
}

static int32_t GetStatistics(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoStatistics counts = CountStatistics(ioDocument.GetEngine());
    inCall.SetLong(1, counts.characters);
    inCall.SetInteger(2, counts.paragraphs);
    inCall.SetInteger(3, counts.expressions);
    // The numbering goes from 3 to 5: parameter 4 gets no value here, and those behind it must
    // keep their numbers.
    inCall.SetInteger(5, ioDocument.GetFiling().IsModified());
    inCall.SetInteger(6, ioDocument.GetPages().GetPageCount());
    return kDone;
}

static int32_t GetPageOfCharacter(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    // Characters have a page only in page view. In the other mode the answer is -1 and the pages
    // aren't asked.
    const bool hasPages = ioDocument.GetParams().viewMode == xVergoDocParams::kPageView;
    inCall.AnswerLong(hasPages ? ioDocument.GetPages().FindPageOfChar(inCall.GetLong(1)) : -1);
    return kDone;
}

// An object under the point is in the range; the result tells whether it is a picture.
static int32_t GetCharacterAtPoint(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const auto point = ioDocument.GetOwner().FindInViews({inCall.GetInteger(1), inCall.GetInteger(2)});
    // A point outside the views, or one that hits nothing, isn't an error: the command answers
    // kDone and sets neither the range nor the result.
    if (!point) return kDone;
    const double zoom = ioDocument.GetZoom();
    // The hit test works in unzoomed coordinates: at a zoom of 1.5 a point at 300 is looked up at
    // 200.
    const auto found = HitTestPoint(ioDocument, point->x / zoom, point->y / zoom, false);
    if (!found) return kDone;
    // The two flags count as 0 or 1 and widen the range to the object. For character 7, an object
    // before it gives 6 to 7, one after it 7 to 8, and none gives 7 to 7.
    inCall.SetLong(3, found->hit.character - found->hit.onObjectBefore);
    inCall.SetLong(4, found->hit.character + found->hit.onObjectAfter);
    inCall.AnswerLong(found->hit.isPicture);
    return kDone;
}

// ---- Changing ----

static int32_t InsertText(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const std::u16string text = ConvertTextToData(inCall.GetText(1).CreateCFString());
    return InsertCharacters(ioDocument, text);
}

static int32_t DeleteBackward(const xVergoCall&, xVergoDocument& ioDocument) {
    xVergoEngine& text = ioDocument.GetEngine();
    const int32_t start = text.GetSelectionStart();
    // Only a bare insertion point is widened, to the character before it: at 5 it selects 4 to 5.
    // A selected picture or range is deleted as it stands, and at the start of the text there is
    // nothing to widen to.
    if (!ioDocument.GetPicturesInPage().HasSelection() && !text.HasRangeSelected() && start > 0)
        text.Select(start - 1, start);
    return DeleteSelection(ioDocument);
}

// Calls the overload that takes the document alone; this one only gives it the form that the table
// needs.
static int32_t InsertSoftHyphen(const xVergoCall&, xVergoDocument& ioDocument) { return InsertSoftHyphen(ioDocument); }

// The character before the insertion point, or else the one behind it; -1 when neither is one.
static int32_t FindSoftHyphen(const xVergoEngine& inText) {
    const int32_t start = inText.GetSelectionStart();
    for (const int32_t character : {start - 1, start}) {
        // At the start of the text the first candidate is -1, and at its end the second equals the
        // number of characters. Neither exists, so they are passed over.
        if (character < 0 || character >= inText.GetNbChars()) continue;
        const xVergoTextRange range = inText.Describe(character, character + 1);
        xVergoTextCursor cursor = inText.Walk(range.dataStart, range.dataEnd);
        // Property entries can stand in the data before the character itself. The loop has no body
        // because Next does the stepping; it stops at the first entry that isn't a property, or at
        // the end of the range.
        while (cursor.Next() && cursor.IsProperty()) {
        }
        if (cursor.IsObject() && cursor.GetTag() == kSoftHyphenObject) return character;
    }
    return -1;
}

static int32_t DeleteSoftHyphen(const xVergoCall&, xVergoDocument& ioDocument) {
    const int32_t hyphen = FindSoftHyphen(ioDocument.GetEngine());
    if (hyphen < 0) return kNoSoftHyphen;
    // Deletes by position, so the hyphen needn't be selected first. Its range is one character
    // long, from hyphen to hyphen + 1.
    return Edit(ioDocument, [&](xVergoEngine& text) { return text.Delete({hyphen, hyphen + 1}); });
}

static int32_t HasSoftHyphen(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    inCall.AnswerLong(FindSoftHyphen(ioDocument.GetEngine()) >= 0);
    return kDone;
}

// ---- Searching ----

static xVergoFindReplaceParameters GetSearch(const xVergoCall& inCall, int32_t inOptions, bool inWrap) {
    xVergoFindReplaceParameters search;
    // inOptions is the number of the first of two flags, whole word and then match case. FindText
    // passes 2; ReplaceText passes 3, since its parameter 2 is the replacement.
    search.searchText = inCall.GetText(1);
    search.wholeWord = inCall.GetFlag(inOptions);
    search.matchCase = inCall.GetFlag(inOptions + 1);
    search.wrap = inWrap;
    return search;
}

// The later commands can begin again at the start of the text.
template <bool kCanWrap>
static int32_t FindText(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    // When kCanWrap is false, parameter 4 isn't read at all, because the && stops before it. The
    // answer is 1 or 0, and finding nothing isn't an error.
    const bool found = FindNext(ioDocument, GetSearch(inCall, 2, kCanWrap && inCall.GetFlag(4)));
    inCall.AnswerLong(found);
    return kDone;
}

// Parameters 3 and 4 are the flags that GetSearch reads, 5 chooses between all and one, and 6 is
// the wrap, read only if kCanWrap is true.
template <bool kCanWrap>
static int32_t ReplaceText(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    xVergoFindReplaceParameters search = GetSearch(inCall, 3, kCanWrap && inCall.GetFlag(6));
    search.replacementText = inCall.GetText(2);
    int32_t count;
    // ReplaceAll and Replace have the same signature, so one call serves both. They must set count
    // even when they fail, since it has no value before and is answered along with any result.
    const int32_t result = (inCall.GetFlag(5) ? ReplaceAll : Replace)(ioDocument, search, count);
    inCall.AnswerLong(count);
    return result;
}

// FindText and ReplaceText stand here twice: 34 and 35 without the wrap, 111 and 112 with it. A
// change to either template reaches both of its commands.
static constexpr xVergoCommand kTextRows[] = {
    {2, "", xVergoCommand::kArea, GetSelection},
    {3, "", xVergoCommand::kArea, SetSelection},
    {19, "", xVergoCommand::kArea, InsertText},
    {20, "", xVergoCommand::kArea, GetTextRange},
    {21, "", xVergoCommand::kArea, GetSelectedText},
    {34, "=l", xVergoCommand::kArea, FindText<false>},
    {35, "=l", xVergoCommand::kArea, ReplaceText<false>},
    {40, "", xVergoCommand::kArea, DeleteBackward},
    {41, "liiiii", xVergoCommand::kArea, GetStatistics},
    {59, "", xVergoCommand::kArea, SelectByKind},
    {62, "=l", xVergoCommand::kAreaOrAll, GetPageOfCharacter},
    {84, "--ll=l", xVergoCommand::kArea, GetCharacterAtPoint},
    {88, "", xVergoCommand::kArea, InsertSoftHyphen},
    {89, "", xVergoCommand::kArea, DeleteSoftHyphen},
    {90, "=l", xVergoCommand::kArea, HasSoftHyphen},
    {111, "=L", xVergoCommand::kArea, FindText<true>},
    {112, "=L", xVergoCommand::kArea, ReplaceText<true>},
};
constinit const std::span<const xVergoCommand> kTextCommands(kTextRows);
