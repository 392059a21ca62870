#include "text/xVergoEngine.h"

static bool IsSameParagraph(const xVergoFormat& inA, const xVergoFormat& inB) {
    std::u16string changes;
    AppendParagraphChanges(changes, inA, inB);
    return changes.empty();
}

// Text to be inserted, with the formatting at both its ends.
struct xVergoEngine::InsertedText {
    std::u16string_view text; // without the properties at its start
    xVergoFormat first, last;
    size_t lastParagraph = 0; // where its text begins

    // Text within a paragraph takes on the look of that.
    InsertedText(std::u16string_view inText, const xVergoFormat& inFormat, bool inWithinParagraph) : first(inFormat) {
        size_t start = 0;
        for (xVergoTextCursor cursor(inText); cursor.Next() && cursor.IsProperty(); start = size_t(cursor.GetEnd()))
            first.Apply(cursor.GetTag(), cursor.GetValue());
        text = inText.substr(start);
        last = first;
        for (xVergoTextCursor cursor(text); cursor.Next();) {
            const auto position = size_t(cursor.GetPosition()), end = size_t(cursor.GetEnd());
            if (cursor.IsProperty()) {
                last.Apply(cursor.GetTag(), cursor.GetValue());
                if (cursor.GetTag() >= kFirstParagraphProperty && position == lastParagraph) lastParagraph = end;
            } else if (cursor.IsObject()) {
                if (IsBreakTag(cursor.GetTag())) lastParagraph = end;
            } else if (const size_t found = cursor.GetText().rfind(kReturn); found != std::u16string_view::npos) {
                lastParagraph = position + found + 1;
            }
        }
        if (lastParagraph > 0 || !inWithinParagraph) return;
        first.CopyParagraph(inFormat);
        last.CopyParagraph(inFormat);
    }
};

// The paragraph at a position is about to look different, perhaps; the next one stays as it is.
int32_t xVergoEngine::KeepNextParagraph(int32_t inPosition, const xVergoFormat& inOld, const xVergoFormat& inNew) {
    if (IsSameParagraph(inOld, inNew)) return kDone;
    bool isLast;
    const int32_t next = FindParagraphEnd(inPosition, isLast);
    if (isLast) return kDone;
    xVergoFormat format = inOld;
    const int32_t end = CollectParagraphBlocksAt(next, format);
    std::u16string blocks;
    AppendParagraphChanges(blocks, inNew, format);
    return ReplaceData(next, end, blocks);
}

// The place at which text is replaced.
struct xVergoEngine::Seam {
    const xVergoTextRange& range;
    xVergoFormat paragraph; // the one that the range begins in
    int32_t paragraphBlocksEnd = 0;
    int32_t end;         // behind the formatting that follows the range
    bool isLast = false; // no text follows
    bool startsParagraph = false;

    // The paragraph that goes on behind the range.
    const xVergoFormat& GetRest() const { return range.endsParagraph ? range.after : range.typing; }
};

xVergoEngine::Seam xVergoEngine::FindSeam(const xVergoTextRange& inRange) const {
    Seam seam{.range = inRange, .paragraph = inRange.before, .end = inRange.dataEnd};
    seam.paragraphBlocksEnd = CollectParagraphBlocksAt(inRange.paragraphDataStart, seam.paragraph);
    xVergoFormat passed;
    if (inRange.IsEmpty()) seam.end = CollectProperties(seam.end, passed);
    seam.isLast = seam.end == GetDataSize();
    seam.startsParagraph = inRange.start == inRange.paragraphStart;
    return seam;
}

// The look of what is inserted, unless it says otherwise, and of the paragraph there. Two paragraphs that become one
// look like the first, unless nothing of that is left.
xVergoFormat xVergoEngine::GetLookAt(const Seam& inSeam, bool inIsDeleted) const {
    const xVergoTextRange& range = inSeam.range;
    xVergoFormat look = inSeam.startsParagraph ? inSeam.GetRest() : inSeam.paragraph;
    look.properties.CopyCharacter(inIsDeleted       ? (inSeam.isLast ? range.before : range.after).properties
                                  : range.IsEmpty() ? range.typing.properties
                                                    : GetFirstCharacterProperties(range));
    return look;
}

// Writes the text, and what the characters behind it and the rest of its last paragraph need to look as before.
int32_t xVergoEngine::ReplaceCharacters(const Seam& inSeam, const InsertedText& inInserted,
                                        const xVergoFormat& inLook) {
    const xVergoTextRange& range = inSeam.range;
    std::u16string text, behind;
    AppendCharacterChanges(text, range.before.properties, inInserted.first.properties);
    text += inInserted.text.substr(0, inInserted.lastParagraph);
    if (!inSeam.isLast) AppendParagraphChanges(text, inInserted.last, inLook);
    text += inInserted.text.substr(inInserted.lastParagraph);
    if (!inSeam.isLast) AppendCharacterChanges(behind, inInserted.last.properties, range.after.properties);
    // At an insertion point, the formatting that stands there may do.
    if (range.IsEmpty() && behind == GetData(range.dataEnd, inSeam.end))
        return ReplaceData(range.dataStart, range.dataEnd, text);
    return ReplaceData(range.dataStart, inSeam.end, text + behind);
}

// The paragraph in which text was replaced looks like the first one inserted.
int32_t xVergoEngine::WriteParagraphBlocks(const Seam& inSeam, const xVergoFormat& inFormat) {
    if (IsSameParagraph(inSeam.paragraph, inFormat)) return kDone;
    std::u16string blocks;
    AppendParagraphChanges(blocks, inSeam.range.before, inFormat);
    return ReplaceData(inSeam.range.paragraphDataStart, inSeam.paragraphBlocksEnd, blocks);
}

int32_t xVergoEngine::ReplaceRange(const xVergoTextRange& inRange, std::u16string_view inText) {
    if (inRange.IsEmpty() && inText.empty()) return kDone;
    const xVergoTextRange range = WidenToPairs(inRange);
    const Seam seam = FindSeam(range);
    const xVergoFormat look = GetLookAt(seam, inText.empty());
    const InsertedText inserted(inText, look, !(seam.isLast && seam.startsParagraph));

    // From back to front, so that positions hold.
    if (const int32_t error = KeepNextParagraph(seam.end, seam.GetRest(), look)) return error;
    if (const int32_t error = ReplaceCharacters(seam, inserted, look)) return error;
    return WriteParagraphBlocks(seam, inserted.first);
}

xVergoTextRange xVergoEngine::WidenToPairs(const xVergoTextRange& inRange) const {
    const auto isInPair = [&](int32_t position) {
        const std::u16string_view around = GetData(position - 1, position + 1);
        return around.size() == 2 && U16_IS_LEAD(around[0]) && U16_IS_TRAIL(around[1]);
    };
    const bool before = isInPair(inRange.dataStart), after = isInPair(inRange.dataEnd);
    if (!before && !after) return inRange;
    const int32_t start = inRange.start - before;
    return DescribeCharacters(start, inRange.IsEmpty() ? start : inRange.end + after);
}

int32_t xVergoEngine::RemoveCellMarks() {
    std::vector<int32_t> marks;
    int32_t character = 0;
    for (xVergoTextCursor cursor = Walk(0, GetDataSize()); cursor.Next(); character += cursor.IsObject()) {
        if (!cursor.IsText()) continue;
        for (const oldpack::UniChar c : cursor.GetText()) {
            if (c == kCellMark) marks.push_back(character);
            character++;
        }
    }
    for (; !marks.empty(); marks.pop_back())
        if (const int32_t error = Delete({marks.back(), marks.back() + 1})) return error;
    return kDone;
}
