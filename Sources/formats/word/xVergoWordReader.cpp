// Paragraphs, and rows of tables.
#include "formats/word/xVergoWordReader.h"

#include "formats/word/xVergoWordData.h"
#include "formats/xVergoLineSpace.h"

constexpr char16_t kCellEnd = 7, kPageEnd = 12, kColumnEnd = 14;

// The file, formatting, lists, pictures and layout are held by reference and must outlive the
// reader.
xVergoWordReader::xVergoWordReader(const xVergoWordFile& inFile, const xVergoWordFormatting& inFormatting,
                                   xVergoWordLists& ioLists, xVergoWordPictures& ioPictures,
                                   const xVergoLayoutSettings& inLayout)
    : fFile(inFile), fFormatting(inFormatting), fLists(ioLists), fPictures(ioPictures), fLayout(inLayout),
      fCharacterRuns(inFile, false), fParagraphRuns(inFile, true), fLockedFields(FindLockedFields(inFile)) {}

// Either paragraph gives up its own space only. Read calls this before the first one is written,
// since its space is used there together with that of the second.
static void DropSpaceBetween(xVergoWordParagraph& ioFirst, xVergoWordParagraph& ioSecond) {
    if (ioFirst.hasNoSpaceBetween) ioFirst.spaceAfter = 0;
    if (ioSecond.hasNoSpaceBetween) ioSecond.spaceBefore = 0;
}

// Goes through the range with one paragraph read ahead, because the space below a paragraph
// includes the space above the next. ReadParagraph sends paragraphs of tables to the open rows and
// others straight to fText. The lists and the counts of pictures are not reset here, so they go on
// from one text to the next.
std::u16string xVergoWordReader::Read(xVergoWordFile::Range inRange, xVergoWordFile::Story inStory) {
    fText = xVergoTextBuilder();
    fStory = inStory;
    fRange = inRange;
    fFields.clear();
    fLinkText.clear();
    fRows.clear();
    fHasShownText = false;
    fIsLineStart = true;
    fEndedWithBorder = false;
    fSlot = -1;
    // Tabs for cells are rationed by the length of the text. Where Take refuses, StartLine and
    // EndLine leave tabs out, so many cells in a short text can't blow it up.
    fCellTabs = xVergoCellTabs(size_t(inRange.end - inRange.start));
    constexpr int32_t step = 1 << 15;
    int32_t next = step;
    for (Paragraph paragraph = GetParagraph(inRange.start); paragraph.start < inRange.end;) {
        Paragraph following = GetParagraph(paragraph.end + 1);
        if (paragraph.style == following.style) DropSpaceBetween(paragraph.format, following.format);
        ReadParagraph(paragraph, following.format.spaceBefore);
        paragraph = std::move(following);
        // Progress is told once per step at most: after a call at 40000 the next comes from 72768
        // on.
        if (paragraph.start < next) continue;
        next = paragraph.start + step;
        if (settings.progress) settings.progress(paragraph.start);
    }
    EndLink();
    return fText.Finish(true);
}

// ---- Paragraphs ----

const xVergoWordReader::Settings::SectionEnd* xVergoWordReader::FindSectionEnd(int32_t inPlace) const {
    // The section ends must be sorted by place for this search.
    const auto found = std::ranges::lower_bound(settings.sectionEnds, inPlace, {}, &Settings::SectionEnd::place);
    return found != settings.sectionEnds.end() && found->place == inPlace ? &*found : nullptr;
}

// Some programs let breaks end paragraphs, as sections do.
bool xVergoWordReader::EndsRun(int32_t inPlace) const {
    const xVergoWordFile::Piece* piece = fFile.FindPiece(inPlace);
    return FindSectionEnd(inPlace) ||
           (piece && fParagraphRuns.Find(piece->GetPosition(inPlace)).end == piece->GetPosition(inPlace + 1));
}

// The end is the place of the last character, not the one behind it. Text that breaks off without
// an end mark ends at the last character of the range. At the end of the range the paragraph is
// empty and has no style.
xVergoWordReader::Paragraph xVergoWordReader::GetParagraph(int32_t inStart) const {
    const std::u16string_view text = fFile.GetText();
    Paragraph paragraph{inStart, inStart};
    if (inStart >= fRange.end) return paragraph;
    for (; paragraph.end < fRange.end - 1; paragraph.end++) {
        const char16_t c = text[size_t(paragraph.end)];
        if (c == kReturn || c == kCellEnd || ((c == kPageEnd || c == kColumnEnd) && EndsRun(paragraph.end))) break;
    }
    // The formatting is looked up at the last character, as that is where a paragraph's own is
    // kept.
    const xVergoWordFile::Piece* piece = fFile.FindPiece(paragraph.end);
    std::string_view changes = piece ? fParagraphRuns.Find(piece->GetPosition(paragraph.end)).data : "";
    // Taking the number of the style off the front leaves the changes alone.
    paragraph.style = &fFormatting.GetStyle(TakeWordNumber<uint16_t>(changes));
    // A piece can name another style, which has to be known before the format of the style is
    // copied below.
    if (piece && fFile.HasChanges())
        for (xVergoWordSprms sprms = fFile.GetChanges(*piece); sprms.Next();)
            if (sprms.GetCode() == kSprmParagraphStyle) paragraph.style = &fFormatting.GetStyle(sprms.GetUnsigned());
    paragraph.format = paragraph.style->paragraph;
    // GetChanges reads this field, so it is set before the changes are applied. Later ones win:
    // the style first, then the paragraph, then the piece.
    paragraph.changes = changes;
    fFormatting.ApplyPapSprms(GetChanges(paragraph), paragraph.format);
    if (piece && fFile.HasChanges()) fFormatting.ApplyPapSprms(fFile.GetChanges(*piece), paragraph.format);
    return paragraph;
}

void xVergoWordReader::ReadParagraph(const Paragraph& inParagraph, int32_t inSpaceBehind) {
    fSlot = -1; // its shade is behind the text
    fStyle = inParagraph.style;
    fIsComplex = inParagraph.format.isRightToLeft;
    // With rows still open, a paragraph outside of tables goes there too: it closes them, then is
    // read as usual.
    if (inParagraph.format.isInTable || !fRows.empty()) {
        ReadTableParagraph(inParagraph);
        if (inParagraph.format.isInTable) return;
    }
    const bool isBody = fStory == xVergoWordFile::kMain;
    if (inParagraph.format.breaksPage && isBody) fText.BreakBeforeParagraph(kPageBreakObject);
    fText.format.CopyParagraph(inParagraph.format.format);
    fText.isRightToLeft = inParagraph.format.isRightToLeft;
    if (fText.isRightToLeft) fText.format.properties.ExchangeIndents(); // they count from the sides of the page
    // Works on the indents that were just copied and exchanged, so it has to come after both.
    PlaceFrame(inParagraph.format);
    AddLabel(inParagraph);
    ReadCharacters(inParagraph.start, inParagraph.end);
    EndParagraph(inParagraph, inParagraph.format.spaceAfter + inSpaceBehind);
}

// Text in a frame stands where that begins, and some room is left for it.
void xVergoWordReader::PlaceFrame(const xVergoWordParagraph& inParagraph) {
    constexpr int32_t least = 72;
    xVergoProperties& properties = fText.format.properties;
    if (inParagraph.frameSide && inParagraph.frameWidth == 0) // it is as wide as its text
        return properties.SetProperty(PROP_ALIGNMENT, inParagraph.frameSide);
    if (inParagraph.frameSide) {
        // With a text width of 468 and a frame of 200, 268 are left: side 1 gets half, an indent
        // of 134, and the others get all 268.
        const int32_t room = std::max(fLayout.GetTextWidth() - inParagraph.frameWidth, 0);
        return properties.SetProperty(PROP_LEFT_INDENT, inParagraph.frameSide == 1 ? room / 2 : room);
    }
    if (inParagraph.frameAnchor == xVergoWordParagraph::kColumn || inParagraph.frameLeft <= 0) return;
    // A place on the page counts from its edge, while indents count from the margin.
    const int32_t margin = inParagraph.frameAnchor == xVergoWordParagraph::kPage ? fLayout.params.leftMargin : 0;
    const int32_t indent = properties.GetProperty(PROP_LEFT_INDENT);
    // Leaves at least 72 for the text: with a width of 468 and no right indent, a frame at 500 on
    // a page with a margin of 72 would start at 428 and is set to 396. An indent that is already
    // larger stays.
    const int32_t most = fLayout.GetTextWidth() - properties.GetProperty(PROP_RIGHT_INDENT) - least;
    const int32_t left = std::min(indent + inParagraph.frameLeft - margin, most);
    properties.SetProperty(PROP_LEFT_INDENT, std::max(left, indent));
}

// About, and that is enough for space that is shared out.
int32_t xVergoWordReader::GetTextWidth(const Paragraph& inParagraph) const {
    // Takes a letter to be half as wide as it is high: 100 letters of size 12 make 600. The limit
    // is half of the largest number, so that two such widths can be added.
    const int64_t width = int64_t(inParagraph.end - inParagraph.start) * fLook.look.GetProperty(PROP_SIZE) / 2;
    return int32_t(std::min<int64_t>(width, INT32_MAX / 2));
}
int32_t xVergoWordReader::CountLines(int32_t inTextWidth) const {
    return 1 + inTextWidth / std::max(fLayout.GetTextWidth(), 1);
}

// The look of a paragraph's end counts where there is nothing else.
void xVergoWordReader::SetEndLook(int32_t inEnd) {
    if (!fText.IsAtParagraphStart()) return;
    TakeLook(inEnd);
    SetLook(GetLetters());
}

void xVergoWordReader::EndParagraph(const Paragraph& inParagraph, int32_t inSpace) {
    // Inside the instruction of a field, or one that is dropped, the paragraph doesn't end and its
    // text joins the next.
    if (TakesText()) {
        EndLink();
        // Before the line space is worked out, which needs the look.
        SetEndLook(inParagraph.end);
        AddLineSpace(fText.format.properties, fLook.look, inSpace, CountLines(GetTextWidth(inParagraph)));
        const Settings::SectionEnd* section = FindSectionEnd(inParagraph.end);
        const char16_t end = fFile.GetText()[size_t(inParagraph.end)];
        // A section decides before the character does, even with 0: a page end that closes such a
        // section makes a plain paragraph.
        const uint16_t breakObject = section             ? section->breakObject
                                     : end == kPageEnd   ? kPageBreakObject
                                     : end == kColumnEnd ? kColumnBreakObject
                                                         : 0;
        if (breakObject && fStory == xVergoWordFile::kMain)
            fText.EndParagraphWithBreak(breakObject);
        else
            fText.EndParagraph();
    }
    // With text in between, the next table draws its own top border.
    fEndedWithBorder = false;
}

// ---- Lists ----

void xVergoWordReader::AddLabel(const Paragraph& inParagraph) {
    const xVergoWordParagraph& format = inParagraph.format;
    const xVergoWordLists::Level* level = fLists.FindLevel(format.list, format.listLevel);
    xVergoWordLists::OldLabel old;
    if (!level && format.oldLevel && !format.oldNumbering.empty())
        old = fLists.MakeOldLabel(format.oldNumbering, format.oldLevel, format.IsHeading());
    else if (!level)
        return fLists.EndOldList();
    // The label is made before it is asked whether text is taken, so the lists hear of the
    // paragraph even where it isn't shown.
    std::u16string label = level ? fLists.MakeLabel(format.list, format.listLevel) : old.text;
    if (label.empty() || !TakesText()) return;

    TakeLook(inParagraph.end);
    // Kept to be put back behind the label, whose font and marks must not reach the text.
    const xVergoWordCharacters look = fLook;
    if (level) fFormatting.ApplyChpSprms(xVergoWordSprms(level->characters, true), fLook);
    if (old.font >= 0) fLook.fonts.fill(old.font);
    const int32_t font = fLook.fonts[0];
    // Numbers are text, whatever the paragraph ends with.
    const bool isBullet = level ? level->numbering == xVergoWordLists::Level::kBullet : old.font >= 0;
    if (isBullet && fFormatting.GetCodePage(font) == kSymbolCodePage)
        label = ReadSymbols(label, fFormatting.GetFontName(font));
    // A font of symbols is not set for the label; AppendSymbols gets its number instead, and the
    // fonts of the paragraph stay.
    if (fFormatting.HasSymbols(font))
        fLook.fonts = look.fonts;
    else if (isBullet)
        fLook.fonts.fill(font);
    fSlot = -1;
    SetLook(GetLetters());
    AppendSymbols(fText, label, [&] { return fFormatting.FontNumberOfFtc(font); });
    fLook = look;
    fSlot = -1;
    // Old labels have no follower of their own and get a tab.
    if (!level || level->follower == xVergoWordLists::Level::kTab)
        AddTab();
    else if (level->follower == xVergoWordLists::Level::kSpace)
        AddText(u" ");
}

// ---- Tables ----

void xVergoWordReader::ReadTableParagraph(const Paragraph& inParagraph) {
    // The depth is the number of rows that should be open, one within the other. Deeper ones are
    // closed, missing ones opened; depth 0 closes them all and leaves the paragraph to
    // ReadParagraph.
    const auto depth = size_t(inParagraph.format.GetDepth());
    while (fRows.size() > depth) EndLine(true); // without its own end
    if (depth == 0) return;
    while (fRows.size() < depth) OpenRow(inParagraph);
    if (inParagraph.format.endsRow) return EndLine(true);

    if (fIsLineStart) {
        Row& row = fRows.back();
        const xVergoProperties& properties = inParagraph.format.format.properties;
        // The first paragraph of a line sets the spacing for the whole line, since cells side by
        // side share one paragraph of ours.
        row.format.properties.SetProperty(PROP_LINE_SPACING, properties.GetProperty(PROP_LINE_SPACING));
        if (row.row.GetShade() == -1)
            row.format.properties.SetProperty(PROP_PARA_BACK_COLOR, properties.GetProperty(PROP_PARA_BACK_COLOR));
        StartLine();
    }
    int32_t& space = fRows.back().state.space;
    // The cell that wants the most space decides for the line.
    space = std::max(space, inParagraph.format.spaceBefore + inParagraph.format.spaceAfter);
    AddLabel(inParagraph);
    ReadCharacters(inParagraph.start, inParagraph.end);
    fRows.back().lineWidth = std::min(fRows.back().lineWidth + GetTextWidth(inParagraph), INT32_MAX / 2);
    // Only outer cells end with a character of their own; inner ones are told by the format.
    const bool endsCell =
        depth > 1 ? inParagraph.format.endsInnerCell : fFile.GetText()[size_t(inParagraph.end)] == kCellEnd;
    // The cell goes on, so the next paragraph begins a new line with tabs that lead to the same
    // cell.
    if (!endsCell) return EndLine(false);
    Row& row = fRows.back();
    if (row.returns.MayGoBack(row.row, row.cell)) {
        EndLink();
        FormatLine();
        row.returns.GoBack(fText, row.state, row.row, fLayout);
    }
    // A row that knows no count of cells gets a tab behind whatever cell ends. Otherwise tabs stop
    // once the place behind the last cell is reached.
    if (row.row.CountCells() == 0 || row.cell < row.row.CountCells()) AddCellTabs(++row.cell);
    fSlot = -1;
}

// For cell 2 this adds the tabs of cells 0, 1 and 2. The line counts as begun even when there are
// no tabs left to take.
void xVergoWordReader::StartLine() {
    const size_t cell = fRows.back().cell;
    fIsLineStart = false;
    if (!fCellTabs.Take(cell)) return;
    for (size_t i = 0; i <= cell; i++) AddCellTabs(i);
}

void xVergoWordReader::GoOnBelow() {
    EndLine(false);
    StartLine();
}

// Its formatting stands at its end, behind that of its cells.
void xVergoWordReader::OpenRow(const Paragraph& inFirst) {
    // Reads ahead to the end of the row, because borders and widths are needed before its first
    // cell is written. The same paragraphs are read again later for their text.
    const auto depth = int32_t(fRows.size()) + 1;
    // An inner row can't share a line with the text before it in the outer cell.
    if (!fIsLineStart && depth > 1) EndLine(false);
    if (depth > 1) fRows.back().returns.HoldTable();
    std::vector<int32_t> alignments;
    bool isCellStart = true;
    Paragraph paragraph = inFirst;
    while (paragraph.start < fRange.end && paragraph.format.GetDepth() >= depth) {
        if (paragraph.format.GetDepth() == depth) {
            if (paragraph.format.endsRow) break;
            // The first paragraph of a cell gives its alignment; deeper rows inside are passed
            // over.
            if (isCellStart) alignments.push_back(paragraph.format.format.properties.GetProperty(PROP_ALIGNMENT));
            isCellStart =
                depth > 1 ? paragraph.format.endsInnerCell : fFile.GetText()[size_t(paragraph.end)] == kCellEnd;
        }
        paragraph = GetParagraph(paragraph.end + 1);
    }
    // The search can stop at this depth only at the end of a row. If it ran out or came to a
    // lesser depth, the row is made without changes of its own.
    const bool isComplete = paragraph.start < fRange.end && paragraph.format.GetDepth() == depth;
    xVergoWordRow row(isComplete ? GetChanges(paragraph) : xVergoWordSprms({}, true));
    if (depth > 1)
        row.MoveInto(fRows.back().row, fRows.back().cell);
    else
        row.Align(fLayout.GetTextWidth());
    xVergoFormat format = inFirst.format.format;
    // Uses the alignments, so it comes before they are moved into the state.
    row.Format(alignments, fLayout.GetTextWidth(), format);
    fRows.push_back({std::move(row), std::move(format), {std::move(alignments), fEndedWithBorder}});
    fIsLineStart = true;
}

// As high as it is by itself.
void xVergoWordReader::FormatLine() {
    fText.format.CopyParagraph(fRows.back().format);
    AddLineSpace(fText.format.properties, fLook.look, fRows.back().state.space, 1);
}

// Below its text.
void xVergoWordReader::AddEmptyLines() {
    // The reference stays good throughout, as ending a line without its row removes nothing from
    // fRows.
    Row& row = fRows.back();
    for (const xVergoProperties& look : row.returns.TakeEmptyLines()) {
        EndLine(false);
        row.format.properties.SetProperty(PROP_LINE_SPACING, look.GetProperty(PROP_LINE_SPACING));
        fLook.look.SetProperty(PROP_SIZE, look.GetProperty(PROP_SIZE));
        fLookStyle = nullptr; // what follows has its own
        StartLine();
    }
}

// Writes the line as a paragraph, if it was begun, and with inEndsRow removes the row as well.
// Text that belongs below is added first, while the row is still open.
void xVergoWordReader::EndLine(bool inEndsRow) {
    Row& row = fRows.back();
    if (inEndsRow && !fIsLineStart) AddEmptyLines();
    if (!inEndsRow && !fIsLineStart && TakesText()) {
        EndLink();
        FormatLine();
        row.returns.EndLine(fText, row.state);
    }
    // Fills the line up to its last cell, so that shades and borders reach the side: in cell 1 of
    // 4, the tabs for 2, 3 and 4 follow. The row's own cell stays, since the text may go on there.
    for (size_t cell = row.cell; !fIsLineStart && cell < row.row.CountCells() && fCellTabs.Take(1);)
        AddCellTabs(++cell);
    if (TakesText() && !fIsLineStart) {
        EndLink();
        // A copy, because the borders taken off below concern this line alone.
        xVergoFormat format = row.format;
        const int32_t lines = CountLines(std::exchange(row.lineWidth, 0));
        row.state.height += lines * GetUsualLineHeight(fLook.look);
        // A row of height 60 whose lines take 24 has 36 left, which become space in the last line.
        const int32_t rest =
            inEndsRow ? std::max(row.row.GetHeight() - row.state.height, 0) : 0; // which the last line fills
        AddLineSpace(format.properties, fLook.look, std::max(row.state.space, rest * kTwips), lines);
        // Lines of a row are separate paragraphs. The top border stays on the first, unless a row
        // with a bottom border is right above, and the bottom border on the last.
        if (row.state.isBelowBorder) format.properties.SetProperty(PROP_BORDER_TOP, 0);
        if (!inEndsRow) format.properties.SetProperty(PROP_BORDER_BOTTOM, 0);
        fText.format.CopyParagraph(format);
        fText.isRightToLeft = row.row.IsRightToLeft();
        fText.EndParagraph();
        row.state.isBelowBorder = true;
        row.state.space = 0;
    }
    fIsLineStart = true;
    if (!inEndsRow) return;
    // Read before the row is removed, for the next row to know whether it has a border above.
    fEndedWithBorder = row.row.HasBottomBorder();
    fRows.pop_back();
}

void xVergoWordReader::AddCellTabs(size_t inCell) {
    // Stands before the first tab, so that a line that begins with tabs still runs from the right.
    if (inCell == 0 && fRows.back().row.IsRightToLeft() && TakesText()) fText.Append(kRightToLeftMark);
    fRows.back().row.AddTabs(inCell, [this](size_t shaded) { AddRowTab(shaded); });
}

void xVergoWordReader::AddRowTab(size_t inCell) {
    // The row is put into the other cell while its tab is added, so that the tab gets that cell's
    // shade; the cell and the look are put back afterwards.
    const size_t cell = std::exchange(fRows.back().cell, inCell);
    const xVergoProperties look = fLook.look;
    ClearTextMarks(fLook.look);
    fSlot = -1;
    std::u16string tab;
    AppendTab(tab);
    AddBlock(tab);
    fLook.look = look;
    fRows.back().cell = cell;
    // The tab has changed the look of the text, so the next letters have to set theirs again.
    fSlot = -1;
}
