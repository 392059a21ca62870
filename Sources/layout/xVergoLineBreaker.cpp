/*
 * Breaks a paragraph into lines and gives them their heights. BreakLines hands BreakStretch
 * growing pieces of the paragraph, so that a long one need not be worked through at once. For a
 * piece, the text is built into atoms and runs, FindEnd picks the atom where a line ends, and
 * Measure adds up what lies before it. Both rely on Work::run, which has to stand at the line's
 * first atom before they are called. The widths come from FitIndents and ComputeAvailableWidth,
 * which also limit the size of pictures.
 */
#include "layout/xVergoLineBreaker.h"

#include "layout/xVergoLineText.h"

#include <unicode/ubrk.h>
#include <unicode/uchar.h>

#include <algorithm>

// Makes indents smaller, in proportion, when they leave too little room for text; others come back
// unchanged. In a text 400 wide, indents of 300 and 80 exceed 350, so they become 300 * 350 / 380
// = 276 and 73. Indents wider than the text itself share half of it.
xVergoProperties FitIndents(const xVergoFormat& inFormat, int32_t inTextWidth) {
    xVergoProperties fitted = inFormat.properties;
    // A negative first indent takes no room from the other lines, so it doesn't count in the sum,
    // though it is scaled with the rest.
    const int32_t all = fitted.GetProperty(PROP_LEFT_INDENT) + std::max(fitted.GetProperty(PROP_FIRST_INDENT), 0) +
                        fitted.GetProperty(PROP_RIGHT_INDENT);
    const bool isRow = inFormat.tabs.GetTabsOfCell() && inFormat.tabs.GetCount();
    const int32_t row = isRow ? inFormat.tabs.GetTabs().back().position - fitted.GetProperty(PROP_LEFT_INDENT) : 0;
    const int32_t half = inTextWidth / 2, widest = std::max(inTextWidth - kLeastText, half);
    // A row of cells is content with half its width. The test for a sum of 0 or less also keeps
    // the division below from dividing by 0.
    if (all <= 0 || (isRow ? inTextWidth - all >= row / 2 : all <= widest)) return fitted;
    // 64 bits wide, so that the product with an indent doesn't overflow.
    const int64_t most = isRow ? std::max(inTextWidth - row, 0) : all > inTextWidth ? half : widest;
    for (const int32_t id : {PROP_LEFT_INDENT, PROP_FIRST_INDENT, PROP_RIGHT_INDENT})
        fitted.SetProperty(id, int32_t(fitted.GetProperty(id) * most / all));
    return fitted;
}

// May be 0 or less in a narrow text, so whoever divides by it has to set a least value, as
// GetPictureScale does. A negative first indent makes the first line wider.
int32_t ComputeAvailableWidth(const xVergoProperties& inProperties, int32_t inTextWidth, bool inFirstLine) {
    int32_t width =
        inTextWidth - inProperties.GetProperty(PROP_LEFT_INDENT) - inProperties.GetProperty(PROP_RIGHT_INDENT);
    if (inFirstLine) width -= inProperties.GetProperty(PROP_FIRST_INDENT);
    const int32_t border = inProperties.GetProperty(PROP_BORDER_SPACING) + inProperties.GetBorderWidth();
    if (inProperties.GetProperty(PROP_BORDER_LEFT)) width -= border;
    if (inProperties.GetProperty(PROP_BORDER_RIGHT)) width -= border;
    return width;
}

// Pictures are made smaller but not larger: one 600 wide in a line of 300 gets 0.5, unless its
// height asks for less. The least values of 1 keep the scale above 0 and the divisors from being
// 0.
double GetPictureScale(const xVergoPictureObject& inPicture, const xVergoFormat& inFormat,
                       const xVergoLayoutSettings& inSettings) {
    const int32_t descent = xVergoFont(inFormat.properties, inSettings.fonts).GetDescent();
    const int32_t room = inSettings.GetTextHeight() - descent; // text beside it is to be seen
    const int32_t width = inSettings.GetTextWidth();
    const xVergoProperties paragraph = FitIndents(inFormat, width);
    // The narrower kind of line counts, so that the picture fits wherever it stands: the first
    // line if its indent is positive, else the others.
    const int32_t line = ComputeAvailableWidth(paragraph, width, paragraph.GetProperty(PROP_FIRST_INDENT) > 0);
    return std::min({1.0, double(std::max(room, 1)) / std::max(inPicture.height, 1),
                     double(std::max(line, 1)) / std::max(inPicture.width, 1)});
}

xVergoBorderExtents GetBorderExtents(const xVergoProperties& inProperties, uint16_t inFlags) {
    const auto isOn = [&](int32_t id) { return inProperties.GetProperty(id) != 0; };
    const int32_t border = inProperties.GetProperty(PROP_BORDER_SPACING) + inProperties.GetBorderWidth();
    // Either of the two borders makes room both above and below.
    const bool each = isOn(PROP_BORDER_EACH_TOP) || isOn(PROP_BORDER_EACH_BOTTOM);
    const bool isFirst = inFlags & kFirstOfParagraph, isLast = inFlags & (kLastOfParagraph | kLastOfText);
    return {isFirst && (each || isOn(PROP_BORDER_TOP)) ? border : 0,
            isLast && (each || isOn(PROP_BORDER_BOTTOM)) ? border : 0};
}

// Line spacing is in tenths of the font height: with a height of 12, a spacing of 15 adds 5 * 12 /
// 10 = 6, and one of 8 takes away 2. A tall picture raises the ascent but not this share.
int32_t ComputeLineHeight(const xVergoProperties& inProperties, uint16_t inFlags, int32_t inAscent, int32_t inDescent,
                          int32_t inFontHeight) {
    const xVergoBorderExtents border = GetBorderExtents(inProperties, inFlags);
    const int32_t spacing = inProperties.GetProperty(PROP_LINE_SPACING) - 10;
    return border.top + border.bottom + inAscent + inDescent + spacing * inFontHeight / 10;
}

struct xVergoLineBreaker::Work {
    explicit Work(const xVergoLayoutSettings& inSettings) : text(inSettings) {}

    // Where a line may end, and how.
    struct End {
        size_t atom = 0; // the first of the next line; 0: nowhere
        uint16_t flags = 0;
    };
    End FindEnd(xVergoLineBreaker& ioBreaker, int32_t inOrigin, const xVergoLine& inLine, size_t inFirst) const;
    const xVergoFormat& GetFormat(size_t inAtom) const;
    void Measure(xVergoLine& ioLine, size_t inFirst, size_t inEnd);

    xVergoLineText text;
    // BreakStretch moves it on before a line is searched and measured; GetFormat begins its search
    // here.
    size_t run = 0; // that of the line's first atom
    // How far letters may rise above the top of their line. It grows with the lines measured and
    // doesn't shrink again.
    int32_t reach = 8;
};

xVergoLineBreaker::xVergoLineBreaker(const xVergoLayoutSettings& inSettings)
    : fSettings(inSettings), fWork(std::make_unique<Work>(inSettings)) {}

xVergoLineBreaker::~xVergoLineBreaker() = default;

int32_t xVergoLineBreaker::GetLetterReach() const { return fWork->reach; }

static bool IsBlank(const xVergoAtom& inAtom) {
    return inAtom.kind == xVergoAtom::kSpace || inAtom.kind == xVergoAtom::kReturn;
}

// True when lines were added and the paragraph goes on, false when it is done. If a stretch was
// too short for even one line to be certain, the start stays where it was and a longer one is
// tried.
bool xVergoLineBreaker::BreakLines(xVergoLineStart& ioStart, std::vector<xVergoLine>& ioLines) {
    constexpr int32_t longest = 4096;
    const size_t count = ioLines.size();
    const int32_t rest = int32_t(fParagraph.size()) - ioStart.position;
    for (int32_t length = fStretch;; length *= 2) {
        // A rest shorter than the stretch is taken along, so no small piece is left over. With
        // 1000 units and a stretch of 256, the tries are 256, 512 would pass half, so 1000. The
        // whole rest is sure to succeed, which ends the loop.
        if (length > rest / 2) length = rest;
        if (BreakStretch(length, ioStart, ioLines)) return false;
        fStretch = std::min(fStretch * 2, longest);
        if (ioLines.size() > count) return true;
    }
}

// How much of an object is left at an atom that stands in it. Null: its end isn't here. The last atom that was found to
// be one's end may be that of the next lines, too.
static std::optional<int32_t> CountUnitsAfter(std::span<const xVergoAtom> inAtoms, size_t inAtom, int32_t inPosition,
                                              size_t& ioLast) {
    // Atoms that count close an object, or are characters of their own, so a line behind one
    // begins in no object. If an object ends at 30 and the line begins at 18, 12 are left.
    if (inAtoms[inAtom - 1].counts) return 0;
    ioLast = std::max(ioLast, inAtom);
    while (ioLast < inAtoms.size() && !inAtoms[ioLast].counts) ioLast++;
    if (ioLast == inAtoms.size()) return {};
    return inAtoms[ioLast].end - inPosition;
}

// False when the paragraph goes on behind the stretch. That may change the last two lines, which are left to the next.
// Nor does a stretch begin between letters that may be joined.
bool xVergoLineBreaker::BreakStretch(int32_t inLength, xVergoLineStart& ioStart, std::vector<xVergoLine>& ioLines) {
    Work& work = *fWork;
    // With the rest of the paragraph at hand, no line has to be given back.
    const bool isLast = ioStart.position + inLength == int32_t(fParagraph.size());
    const int32_t origin = ioStart.position;
    const auto order = fOrder ? fOrder->GetLine(origin, origin + inLength, origin + inLength) : nullptr;
    work.text.Build(fParagraph.substr(size_t(origin), size_t(inLength)), ioStart.format, order.get(),
                    ioStart.nbUnitsAfter);
    work.run = 0;
    const std::span<const xVergoAtom> atoms = work.text.GetAtoms();
    const std::span<const xVergoLineText::Run> runs = work.text.GetRuns();
    const int32_t textWidth = fSettings.GetTextWidth();

    const size_t count = ioLines.size();
    size_t first = 0, startRun = 0, objectEnd = 0;
    int32_t position = 0;
    xVergoLineStart start = ioStart;
    for (bool finished = false; !finished;) {
        while (startRun + 1 < runs.size() && runs[startRun + 1].position <= position) startRun++;
        while (work.run + 1 < runs.size() && runs[work.run + 1].firstAtom <= first) work.run++;
        // The first line may begin in an object that opened before this stretch, so its count
        // comes from the caller.
        const auto unitsAfter = first > 0 ? CountUnitsAfter(atoms, first, position, objectEnd) : start.nbUnitsAfter;
        start.format = runs[startRun].format;
        start.position = origin + position;
        start.nbUnitsAfter = unitsAfter.value_or(0);

        xVergoLine line{.start = start.format, .nbUnitsAfter = start.nbUnitsAfter, .flags = start.flags};
        line.availableWidth = ComputeAvailableWidth(FitIndents(*runs[work.run].format, textWidth), textWidth,
                                                    line.Has(kFirstOfParagraph));
        const Work::End end = work.FindEnd(*this, origin, line, first);
        // A line that reaches the end of the stretch might take more text, and an object that
        // doesn't end here can't be counted.
        if (!isLast && (end.atom == atoms.size() || !unitsAfter)) {
            // Takes back at least one finished line, and goes on while the one taken back may be
            // joined to the letter before it.
            for (bool isJoined = true; isJoined; ioLines.pop_back()) {
                // Nothing is left to keep: ioStart is still untouched, and BreakLines tries again
                // with more text.
                if (ioLines.size() == count) return false;
                position -= ioLines.back().nbUnits;
                start = xVergoLineStart(ioLines.back());
                isJoined = ioLines.back().MayBeJoined();
            }
            start.position = origin + position;
            ioStart = start;
            return false;
        }
        line.flags |= end.flags;

        // A return at the very end of the text is followed by one more, empty line: "a" and a
        // return give two lines, the second with 0 units and kLastOfText. The flags of the end
        // must be in the line by now.
        finished = end.atom == atoms.size() && !(fEndsText && line.Has(kLastOfParagraph));
        if (finished && fEndsText) line.flags |= kLastOfText;
        // The last line also takes the units behind its last atom, so that the lines together
        // cover the whole stretch.
        const int32_t next = finished ? inLength : atoms[end.atom - 1].end;
        line.nbUnits = next - position;
        if (order) {
            // Blanks at the end are told apart from the text before them; a line of nothing but
            // blanks has its text end where it begins.
            size_t textEnd = end.atom;
            while (textEnd > first && IsBlank(atoms[textEnd - 1])) textEnd--;
            line.order = order->GetLine(position, textEnd > first ? atoms[textEnd - 1].end : position, next);
        }
        work.Measure(line, first, end.atom);
        ioLines.push_back(std::move(line));

        start.flags = end.flags & kLastOfParagraph                          ? kFirstOfParagraph
                      : end.flags & (kBrokenAnywhere | kBrokenAtSoftHyphen) ? kBeginsInWord
                                                                            : 0;
        first = end.atom;
        position = next;
    }
    // The next paragraph goes on with the format that was in force at the end of this one.
    ioStart = xVergoLineStart(runs.back().format);
    return true;
}

// For atoms from the line's first on, since the search goes forward from run. Where several runs
// begin at one atom, the last holds.
const xVergoFormat& xVergoLineBreaker::Work::GetFormat(size_t inAtom) const {
    size_t found = run;
    while (found + 1 < text.GetRuns().size() && text.GetRuns()[found + 1].firstAtom <= inAtom) found++;
    return *text.GetRuns()[found].format;
}

// Characters that are written as one have their width in the last.
static bool BeginsCluster(const xVergoAtom& inAtom) {
    return inAtom.width == 0 && (inAtom.kind == xVergoAtom::kPlain || inAtom.kind == xVergoAtom::kHyphen);
}

// Closing marks and small syllables stay with what stands before them, opening ones with what follows.
static bool KeepsTogether(char16_t inBefore, char16_t inAfter) {
    if (u_getIntPropertyValue(inBefore, UCHAR_LINE_BREAK) == U_LB_OPEN_PUNCTUATION) return true;
    // Opening and closing quotes share one line break class, so the character's type has to tell
    // them apart.
    if (u_charType(inAfter) == U_FINAL_PUNCTUATION) return true; // a closing quote
    switch (u_getIntPropertyValue(inAfter, UCHAR_LINE_BREAK)) {
    case U_LB_CLOSE_PUNCTUATION:
    case U_LB_CLOSE_PARENTHESIS:
    case U_LB_EXCLAMATION:
    case U_LB_INFIX_NUMERIC:
    case U_LB_NONSTARTER:
    case U_LB_CONDITIONAL_JAPANESE_STARTER: return true;
    default: return false;
    }
}

// Finds where ICU lets a line end, as positions in the paragraph. Its text is put together from
// the shown parts alone, so ends keeps, for the characters given to ICU, where they end in the
// paragraph.
static std::vector<int32_t> FindWordEnds(std::u16string_view inParagraph) {
    std::u16string shown;
    std::vector<int32_t> ends; // of each of its characters
    for (xVergoTextCursor cursor(inParagraph, xVergoTextCursor::kShownText); cursor.Next();) {
        if (!cursor.IsText()) continue;
        shown += cursor.GetText();
        for (int32_t end = cursor.GetPosition() + 1; end <= cursor.GetEnd(); end++) ends.push_back(end);
    }
    static UErrorCode error = U_ZERO_ERROR;
    // Opened at the first call and kept for later ones; it holds the text of the latest call.
    static UBreakIterator* const words = ubrk_open(UBRK_LINE, "", nullptr, 0, &error);
    std::vector<int32_t> found;
    if (U_FAILURE(error)) return found;
    // ICU refers to the string without copying it, so shown must stay unchanged until the loop
    // below is done.
    ubrk_setText(words, shown.data(), int32_t(shown.size()), &error);
    // A boundary lies behind a character, whose index is therefore one less. They come in
    // ascending order, which the binary search in EndsWord needs.
    for (int32_t end; (end = ubrk_next(words)) != UBRK_DONE;) found.push_back(ends[size_t(end) - 1]);
    return found;
}

// The ends are found when first asked for, from the whole paragraph rather than a stretch, so
// positions must be counted from the paragraph's start.
bool xVergoLineBreaker::EndsWord(int32_t inPosition) {
    if (!fWordEnds) fWordEnds = FindWordEnds(fParagraph);
    return std::ranges::binary_search(*fWordEnds, inPosition);
}

// Adds atoms to a ruler until one has no room, and then returns to the last good place to break,
// kept in best. If in "ab-cd" the d doesn't fit, best is {3, kBrokenAfterHyphen}, and c begins the
// next line.
xVergoLineBreaker::Work::End xVergoLineBreaker::Work::FindEnd(xVergoLineBreaker& ioBreaker, int32_t inOrigin,
                                                              const xVergoLine& inLine, size_t inFirst) const {
    const std::span<const xVergoAtom> atoms = text.GetAtoms();
    const double available = inLine.availableWidth;
    xVergoTabRuler ruler(ioBreaker.fSettings, inLine.Has(kFirstOfParagraph), text.IsRightToLeft());
    End best;
    int32_t tabs = 0;
    for (size_t i = inFirst; i < atoms.size(); i++) {
        const xVergoAtom& atom = atoms[i];
        // A return ends the line even where there is no room left.
        if (atom.kind == xVergoAtom::kReturn) {
            const int32_t breaks = atom.character == kPageBreakObject     ? kEndsWithPageBreak
                                   : atom.character == kColumnBreakObject ? kEndsWithColumnBreak
                                                                          : 0;
            return {i + 1, uint16_t(kLastOfParagraph | breaks)};
        }
        if (atom.kind == xVergoAtom::kTab) {
            const auto& tab = ruler.AddTab(GetFormat(i));
            // A tab without a stop of its own goes to the next line once it passes the margin, but
            // not from the start of a line, which would then stay empty and be tried forever.
            if (tab.isDefault && ruler.GetX() > available && i > inFirst) return {i, kBrokenAnywhere};
            // A tab that begins the line is no place to break, so that what follows stays beside
            // it.
            if (++tabs > 1 || i > inFirst) best = {i + 1, kBrokenAfterTab};
            continue;
        }
        if (atom.kind == xVergoAtom::kSoftHyphen) {
            // The hyphen shows just where the line is broken, so its width is tested but not
            // added. Without room for it, an earlier place stays the best.
            if (ruler.Fits(atom.character, atom.width, available)) best = {i + 1, kBrokenAtSoftHyphen};
            continue;
        }
        // The space behind a dash stays with it, even where it has no room.
        const bool isBehindDash = best.atom == i && best.flags == kBrokenAfterHyphen && atom.kind == xVergoAtom::kSpace;
        if (!isBehindDash && !ruler.Fits(atom.character, atom.width, available)) {
            if (best.atom) return best;
            // It stays in the line without its width being added.
            if (atom.kind == xVergoAtom::kPageNumber) continue;
            // A cluster stays whole, even one that is wider than the line.
            size_t end = i;
            while (end > inFirst && BeginsCluster(atoms[end - 1])) end--;
            // Nor is the word beside a picture torn.
            for (size_t next = i; next > inFirst && atom.kind != xVergoAtom::kPicture; next--)
                if (atoms[next - 1].kind == xVergoAtom::kPicture) return {next, kBrokenAnywhere};
            // The line takes at least one atom, so that BreakStretch moves on.
            if (end == inFirst) end = i + 1;
            // Behind the last atom nothing was broken, so no flag is set.
            return end < atoms.size() ? End{end, kBrokenAnywhere} : End{end};
        }
        ruler.AddChar(atom.character, atom.width);
        // Behind a hyphen or the like, a line may end if the cluster is complete and the next
        // character may begin a line; in scripts without spaces, a word must end there as well.
        if (atom.kind == xVergoAtom::kSpace)
            best = {i + 1, kBrokenAfterSpace};
        else if (atom.kind == xVergoAtom::kHyphen && !BeginsCluster(atom) &&
                 (i + 1 == atoms.size() || !KeepsTogether(atom.character, atoms[i + 1].character)) &&
                 (!IsInWordWithoutSpaces(atom.character) || ioBreaker.EndsWord(inOrigin + atom.end)))
            best = {i + 1, kBrokenAfterHyphen};
    }
    // Everything fits. BreakStretch takes this for the end of the text or asks for a longer
    // stretch.
    return {atoms.size()};
}

// The line's characters and its height.
void xVergoLineBreaker::Work::Measure(xVergoLine& ioLine, size_t inFirst, size_t inEnd) {
    const std::span<const xVergoLineText::Run> runs = text.GetRuns();
    int32_t descent = 0, height = 0;
    // The first run counts even if the line has no atom, which gives an empty line its height.
    for (size_t i = run; i < runs.size() && (i == run || runs[i].firstAtom < inEnd); i++) {
        ioLine.ascent = std::max(ioLine.ascent, runs[i].font.GetAscent());
        descent = std::max(descent, runs[i].font.GetDescent());
        height = std::max(height, runs[i].font.GetAscentDescent());
    }
    // Kept before pictures raise the ascent, because reach wants the letters alone.
    const int32_t letters = ioLine.ascent;
    const std::span<const xVergoLineText::Object> objects = text.GetObjects();
    for (auto object = std::ranges::lower_bound(objects, inFirst, {}, &xVergoLineText::Object::firstAtom);
         object != objects.end() && object->firstAtom < inEnd; ++object)
        ioLine.ascent = std::max(ioLine.ascent, object->pictureHeight);
    for (const xVergoAtom& atom : text.GetAtoms().subspan(inFirst, inEnd - inFirst)) {
        ioLine.nbChars += atom.counts;
        if (atom.kind == xVergoAtom::kPageNumber) ioLine.flags |= kHasPageNumber;
    }
    // Spacing and borders are those of the line's first run.
    ioLine.height = ComputeLineHeight(runs[run].format->properties, ioLine.flags, ioLine.ascent, descent, height);
    reach = std::max({reach, letters * 3 / 2 - ioLine.height, ioLine.ascent - ioLine.height});
}
