/*
 * Counts what a text holds and measures the formatting in it. The counts come from one pass over
 * the data. The indents and extremes share a walk that keeps a running set of properties and shows
 * it to a visitor whenever text follows a change. That walk calls its visitor at least once, even
 * where there is no text, and the callers rely on this for their result.
 */
#include "text/xVergoTextExtraction.h"

#include <algorithm>

using namespace oldpack;

// A tab counts as a character. Null stands for tags that have no count.
static int32_t* GetObjectCount(xVergoStatistics& ioCounts, uint16_t inTag) {
    switch (inTag) {
    case kTabObject: return &ioCounts.characters;
    case kPictureObject: return &ioCounts.pictures;
    case kPageNumberObject: return &ioCounts.pageNumbers;
    case kExpressionObject: return &ioCounts.expressions;
    case kSoftHyphenObject: return &ioCounts.softHyphens;
    case kColumnBreakObject: return &ioCounts.columnBreaks;
    case kPageBreakObject: return &ioCounts.pageBreaks;
    case kDateObject: return &ioCounts.dates;
    case kHyperlinkObject: return &ioCounts.hyperlinks;
    case kHTMLObject: return &ioCounts.htmlExpressions;
    case kRTFObject: return &ioCounts.rtfExpressions;
    default: return nullptr;
    }
}

xVergoStatistics CountStatistics(const xVergoEngine& inText) {
    xVergoStatistics counts;
    // Kept from one piece of text to the next, so formatting inside a word does not split it. Tabs
    // and breaks end a word; other objects leave it open.
    bool inWord = false;
    for (auto cursor = inText.Walk(0, inText.GetDataSize()); cursor.Next();) {
        if (cursor.IsObject()) {
            if (int32_t* count = GetObjectCount(counts, cursor.GetTag())) ++*count;
            if (cursor.GetTag() == kTabObject || IsBreakTag(cursor.GetTag())) inWord = false;
        }
        if (!cursor.IsText()) continue;
        counts.characters += int32_t(cursor.GetText().size());
        for (const UniChar c : cursor.GetText()) {
            // A word is counted at its first character: "one two\rthree" adds 3 words, 1 to the
            // paragraphs and 13 characters, as spaces and the return count too.
            const bool wasInWord = std::exchange(inWord, !IsSpace(c) && c != kReturn);
            counts.words += inWord && !wasInWord;
            counts.paragraphs += c == kReturn;
        }
    }
    return counts;
}

// Visits the formatting of all text between two places, beginning with what holds before the first of them. Where no
// text is, it visits what text there would look like.
template <typename Visit>
static void ForEachFormat(const xVergoEngine& inText, int32_t inFrom, int32_t inTo, xVergoProperties inStart,
                          Visit inVisit) {
    // Blocks in a row lead to one visit. Bold, a size, "ab", another size, "c" and a last block
    // give two visits, at "ab" and at "c"; the last block is not shown, since no text follows it.
    bool isNew = true, isEmpty = true;
    for (auto cursor = inText.Walk(inFrom, inTo); cursor.Next();) {
        if (cursor.IsProperty()) {
            inStart.SetProperty(cursor.GetTag(), cursor.GetValue());
            isNew = true;
        } else if (isNew) {
            inVisit(inStart);
            isNew = isEmpty = false;
        }
    }
    // Without text, the one visit gets the starting properties with the blocks of the stretch
    // applied.
    if (isEmpty) inVisit(inStart);
}

template <typename Visit>
static void ForEachSelectedParagraph(const xVergoEngine& inText, Visit inVisit) {
    ForEachFormat(inText, inText.GetParagraphDataStart(), inText.GetParagraphDataEnd(),
                  inText.GetSelectionStartProperties(), inVisit);
}

static int32_t GetFirstIndent(const xVergoProperties& inFormat) {
    // A first line that hangs out to the left takes no room beyond the left indent. With left 36,
    // first -18 and right 10, the sum in GetMaxIndentation is 46.
    return std::max(inFormat.GetProperty(PROP_FIRST_INDENT), 0);
}

int32_t GetMaxIndentation(const xVergoEngine& inText) {
    int32_t largest = 0;
    ForEachFormat(inText, 0, inText.GetDataSize(), {}, [&](const xVergoProperties& format) {
        largest = std::max(largest, format.GetProperty(PROP_LEFT_INDENT) + GetFirstIndent(format) +
                                        format.GetProperty(PROP_RIGHT_INDENT));
    });
    return largest;
}

int32_t GetSelectedIndentation(const xVergoEngine& inText, xVergoIndents inWhich) {
    // Replaced by the first visit, so a negative sum can come out here, whereas GetMaxIndentation
    // never goes below 0.
    int32_t largest = INT32_MIN;
    ForEachSelectedParagraph(inText, [&](const xVergoProperties& format) {
        const int32_t first = GetFirstIndent(format), left = format.GetProperty(PROP_LEFT_INDENT),
                      right = format.GetProperty(PROP_RIGHT_INDENT);
        largest = std::max(largest, inWhich == xVergoIndents::kFirstAndLeft    ? first + left
                                    : inWhich == xVergoIndents::kFirstAndRight ? first + right
                                                                               : left + right);
    });
    return largest;
}

int32_t GetPropertyExtreme(const xVergoEngine& inText, int32_t inID, bool inSelection, bool inLargest) {
    std::optional<int32_t> extreme;
    const auto visit = [&](const xVergoProperties& format) {
        const int32_t value = format.GetProperty(inID);
        extreme = !extreme ? value : inLargest ? std::max(*extreme, value) : std::min(*extreme, value);
    };
    // Paragraph properties are read over the whole paragraphs, even if only a part of them is
    // selected. Other properties are read from the selected text or, at an insertion point, from
    // what typing would get.
    if (!inSelection)
        ForEachFormat(inText, 0, inText.GetDataSize(), {}, visit);
    else if (IsParagraphProperty(inID))
        ForEachSelectedParagraph(inText, visit);
    else if (inText.HasRangeSelected())
        ForEachFormat(inText, inText.GetSelectionDataStart(), inText.GetSelectionDataEnd(),
                      inText.GetSelectionStartProperties(), visit);
    else
        visit(inText.GetTypingProperties());
    // Has a value on each path, because the walk visits at least once.
    return *extreme;
}

bool UsesPropertyValue(const xVergoEngine& inText, int32_t inID, int32_t inValue) {
    // The default counts as used without a look at the text, as it needs no block. Further down a
    // block counts even if no text follows it.
    if (xVergoProperties().GetProperty(inID) == inValue) return true;
    for (auto cursor = inText.Walk(0, inText.GetDataSize(), xVergoTextCursor::kShownText); cursor.Next();)
        if (cursor.IsProperty() && cursor.GetTag() == inID && cursor.GetValue() == inValue) return true;
    return false;
}
