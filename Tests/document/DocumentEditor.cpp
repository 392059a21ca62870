/*
 * Edits a document at random, so that tests can check what long and unlikely sequences of changes
 * leave behind. Fill makes a first text and clears the undo history; after that, each Step draws
 * one operation from a weighted table, runs it and refreshes the view. The operations act on
 * whatever selection, area and formats earlier ones have left, which is how they come to meet in
 * odd combinations. Pick(n) serves as a number from 0 to n - 1 throughout. Some operations hold
 * back when the text or the number of pictures grows large.
 */
#include "DocumentEditor.h"

#include "document/xVergoDocumentProperties.h"
#include "document/xVergoExchange.h"
#include "document/xVergoFindReplace.h"
#include "document/xVergoWriting.h"
#include "graphics/VPainter.h"
#include "graphics/VPicture.h"
#include "text/xVergoObjects.h"
#include "text/xVergoTextExtraction.h"
#include "text/xVergoTextPictures.h"

using namespace oldpack;

// The number is a weight relative to the sum of them all, now 138: "select" comes up in 20 of 138
// steps. A new entry makes the others rarer and changes what a given seed does.
const DocumentEditor::Operation DocumentEditor::kOperations[] = {
    {"select", 20, &DocumentEditor::Select},
    {"choose a text", 3, &DocumentEditor::ChooseText},
    {"type", 20, &DocumentEditor::Type},
    {"delete", 10, &DocumentEditor::Delete},
    {"insert words", 10, &DocumentEditor::InsertWords},
    {"set a property", 20, &DocumentEditor::SetProperty},
    {"apply a style sheet", 4, &DocumentEditor::ApplyStyleSheet},
    {"change a style sheet", 1, &DocumentEditor::ChangeStyleSheet},
    {"set tab stops", 4, &DocumentEditor::SetTabs},
    {"insert an object", 8, &DocumentEditor::InsertObject},
    {"insert a picture", 2, &DocumentEditor::InsertPicture},
    {"resize a picture", 2, &DocumentEditor::ResizePicture},
    {"add a picture to a page", 2, &DocumentEditor::AddPictureToPage},
    {"change a picture on a page", 3, &DocumentEditor::ChangePagePicture},
    {"insert a break", 2, &DocumentEditor::InsertBreak},
    {"copy and paste", 3, &DocumentEditor::CopyAndPaste},
    {"replace", 2, &DocumentEditor::Replace},
    {"change case", 2, &DocumentEditor::ChangeCase},
    {"freeze", 1, &DocumentEditor::Freeze},
    {"show references", 1, &DocumentEditor::ShowReferences},
    {"undo", 8, &DocumentEditor::Undo},
    {"redo", 4, &DocumentEditor::Redo},
    {"change the page", 3, &DocumentEditor::ChangePage},
    {"change the view", 3, &DocumentEditor::ChangeView},
};

// With the history cleared, this text is the earliest state that Undo can return to; the driver
// test compares with it after undoing everything.
void DocumentEditor::Fill() {
    for (int32_t i = 0; i < 10; i++) InsertWords(), SetProperty();
    document.GetUndo().Clear();
}

void DocumentEditor::Step() {
    uint32_t weight = 0;
    for (const Operation& operation : kOperations) weight += operation.weight;
    uint32_t chosen = fRandom() % weight;
    const Operation* operation = kOperations;
    // Walks through the table, taking off weights until the rest falls within an entry. A draw of
    // 25 loses 20 for "select" and 3 for "choose a text"; the remaining 2 is below 20, so it
    // types. As the draw is less than the sum, the walk ends within the table.
    for (; chosen >= operation->weight; operation++) chosen -= operation->weight;
    // Set before the run, so that it already names the operation if something fails during it.
    fOperation = operation->name;
    (this->*operation->run)();
    document.GetPresentation().RefreshView();
}

// Makes 1 to inMost words, each followed by a space or, one time in twelve, by a return. The text
// thus ends with a separator.
std::u16string DocumentEditor::MakeWords(int32_t inMost) {
    // Besides plain words there are an accent both as a combining mark and as part of its letter,
    // a character of two UTF-16 units, right-to-left and Chinese text, and a hyphen where a line
    // may break.
    static constexpr std::u16string_view kWords[] = {u"the",          u"Document",
                                                     u"of",           u"several",
                                                     u"pages",        u"is",
                                                     u"justified",    u"e\u0301t\u00E9",
                                                     u"\U0001F600",   u"\u05E9\u05DC\u05D5\u05DD",
                                                     u"\u4E2D\u6587", u"well-known"};
    std::u16string text;
    for (int32_t i = Pick(inMost); i >= 0; i--) {
        text += kWords[Pick(int32_t(std::size(kWords)))];
        text += Pick(12) ? u' ' : kReturn;
    }
    return text;
}

void DocumentEditor::Select() {
    // The 1 added makes the end of the text a possible start, and keeps the argument above zero
    // when the text is empty.
    const int32_t count = Text().GetNbChars(), start = Pick(count + 1);
    // The longest reach of the selection, one of five: two leave just a caret, and the last one is
    // 50 or, one time in ten, the whole text. With a start of 5 and a reach of 10, the end lies
    // from 5 to 15, but not beyond the text.
    const int32_t reach[] = {0, 0, 10, 300, Pick(10) ? 50 : count};
    Text().Select(start, std::min(count, start + Pick(reach[Pick(5)] + 1)));
}

// Two times in three it is area 0, otherwise one out of all areas.
void DocumentEditor::ChooseText() { document.SetCurrentArea(xVergoAreaNumber(Pick(3) ? 0 : Pick(kAreaCount))); }

void DocumentEditor::Type() {
    // Goes by UTF-16 units, so a character beyond the first plane arrives in two halves.
    for (const UniChar character : MakeWords(3)) TypeCharacter(document, character);
}

void DocumentEditor::Delete() {
    // Keeps one step from wiping out a long text: of a selection from 100 to 900, just 600 to 900
    // is deleted.
    if (Text().GetSelectionLength() > 500) Text().Select(Text().GetSelectionEnd() - 300, Text().GetSelectionEnd());
    // With a caret, the character before it goes, as with the backspace key. At the start of the
    // text there is none, and the selection stays empty.
    if (!Text().HasRangeSelected() && Text().GetSelectionStart() > 0)
        Text().Select(Text().GetSelectionStart() - 1, Text().GetSelectionStart());
    const xVergoUpdate update(document);
    Text().DeleteSelection();
}

void DocumentEditor::InsertWords() {
    std::u16string text = MakeWords(60);
    // The property applies to what follows it. In two of nine cases (1/3 × 2/3) no words are added
    // behind, and the data ends with a property that has no text of its own.
    if (Pick(3) == 0) AppendProperty(text, PROP_BOLD, 1);
    if (Pick(3) == 0) text += MakeWords(10);
    InsertCharacters(document, text);
}

// (Superscripts by themselves rise above their line, over what stands there.)
void DocumentEditor::SetProperty() {
    static constexpr struct {
        int32_t id;
        double min, max;
    } kValues[] = {{PROP_BOLD, 0, 1},           {PROP_ITALIC, 0, 1},         {PROP_SHADOW, 0, 1},
                   {PROP_STRIKE, 0, 1},         {PROP_UNDERLINE, 0, 4},      {PROP_VERTICAL, 2, 2},
                   {PROP_CAPS, 0, 2},           {PROP_FONT, 1, 4},           {PROP_SIZE, 6, 40},
                   {PROP_TEXT_COLOR, 0, 99999}, {PROP_BACK_COLOR, -1, 5},    {PROP_USER_VALUE, -9, 9},
                   {PROP_ALIGNMENT, 0, 3},      {PROP_LINE_SPACING, 1, 3},   {PROP_BULLET, 0, 120},
                   {PROP_LEFT_INDENT, 0, 3},    {PROP_FIRST_INDENT, -2, 2},  {PROP_RIGHT_INDENT, 0, 3},
                   {PROP_BORDER_STYLE, 0, 11},  {PROP_BORDER_LEFT, 0, 1},    {PROP_BORDER_EACH_TOP, 0, 1},
                   {PROP_BORDER_TOP, 0, 1},     {PROP_BORDER_SPACING, 0, 1}, {PROP_PARA_BACK_COLOR, -1, 5}};
    for (const char* name : {"Liberation Sans", "Liberation Mono", "Nowhere Sans"})
        document.GetFonts().GetFontNumber(VStr<31>(name));
    // Both limits are included: for the size, 6 + Pick(35) gives 6 to 40. Where they are equal, as
    // with PROP_VERTICAL, Pick(1) is 0 and the value is fixed.
    const auto& [id, min, max] = kValues[Pick(int32_t(std::size(kValues)))];
    SetSelectionProperty(document, id, min + Pick(int32_t(max - min) + 1));
    if (Pick(8) == 0) SetBorders(document, Pick(3), Pick(2));
}

void DocumentEditor::ApplyStyleSheet() {
    // The :: below is needed here and in other methods that share their name with a free function;
    // the plain name would find the method itself.
    const std::vector<int16_t> ids = document.GetStyleSheets().GetStyleSheetList();
    ::ApplyStyleSheet(document, ids[size_t(Pick(int32_t(ids.size())))]);
}

void DocumentEditor::ChangeStyleSheet() {
    xVergoStyleSheets& styleSheets = document.GetStyleSheets();
    xVergoStyleSheet changed;
    changed.isParagraph = Pick(3);
    // States are drawn apart from the values below, so a value may be set that the style sheet
    // doesn't decide.
    for (const int32_t id : {PROP_BOLD, PROP_SIZE, PROP_ALIGNMENT, PROP_LEFT_INDENT, PROP_TAB})
        changed.states[id] = Pick(2);
    changed.format.properties.SetProperty(PROP_BOLD, Pick(2));
    changed.format.properties.SetProperty(PROP_SIZE, 9 + Pick(9));
    changed.format.properties.SetProperty(PROP_ALIGNMENT, Pick(4));
    changed.format.tabs.AddTab({int16_t(Pick(300)), '.', xVergoTab::kRight});
    const int32_t count = styleSheets.CountStyleSheets();
    // Adds style sheets until there are five. From then on existing ones are changed or, one time
    // in four, removed, which makes room for a new one.
    if (count < 5) {
        VStr<31> name;
        name.FromLong(count);
        AddStyleSheet(document, changed, name);
        return;
    }
    // Leaves out the first of the list: with five style sheets, the index runs from 1 to 4.
    const int16_t id = styleSheets.GetStyleSheetList()[size_t(1 + Pick(count - 1))];
    VText name;
    styleSheets.GetStyleSheetName(id, name, false);
    if (Pick(4) == 0)
        RemoveStyleSheet(document, id);
    else
        ::ChangeStyleSheet(document, id, changed, name, true);
}

void DocumentEditor::SetTabs() {
    xVergoTabs tabs = Text().GetCurrentTabs();
    // Adds one to three tabs at multiples of 10 from 0 to 390. So few places make it likely that a
    // new tab meets an old one.
    for (int32_t i = Pick(3); i >= 0; i--)
        tabs.AddTab({int16_t(Pick(40) * 10), uint8_t(Pick(2) * '.'), uint8_t(xVergoTab::kLeft + Pick(5))});
    if (Pick(2)) tabs.RemoveTabAt(Pick(tabs.GetCount()));
    ChangeTabs(document, document.GetEngine().GetSharedTabs(), tabs);
}

void DocumentEditor::InsertObject() {
    const xVergoUpdate update(document);
    VDate date;
    date.FromToday(); // which it becomes when the document is read
    VHour time;
    time.FromNow();
    xVergoHyperlink link;
    link.SetKind(xVergoHyperlink::Kind(Pick(3)));
    link.SetTarget(VText(u"target"));
    link.SetLabel(VText(std::u16string_view(MakeWords(2))));
    // 5 and 6 have no case of their own, so a tab is inserted two times in seven.
    switch (Pick(7)) {
    case 0: ::InsertObject(Text(), MakePageNumber(uint32_t(Pick(5)) | (Pick(2) ? kPageCountFlag : 0))); break;
    // Packs two numbers into one: 0 to 5 in the low byte and 0 to 3 in the one above. For example,
    // 3 and 2 give 3 + 2 × 256 = 515.
    case 1: ::InsertObject(Text(), MakeDateTime(date, time, uint16_t(Pick(6) | Pick(4) << 8))); break;
    case 2: InsertHyperlink(Text(), link); break;
    case 3:
        ::InsertObject(Text(), MakeObjectExpression(Pick(2) ? kHTMLObject : kRTFObject, VText(u"<b>bold</b>")));
        break;
    case 4: ::InsertSoftHyphen(document); break;
    default: Text().Insert(ConvertTextToData(u"\t"));
    }
}

// The caller owns the result. Those below use it as a temporary, which lives until the end of
// their statement.
static std::unique_ptr<VPictData> DrawPicture(int32_t inWidth, int32_t inHeight) {
    VPictureRecorder recorder(0, 0, inWidth, inHeight);
    recorder.FrameRect(0, 0, inWidth, inHeight);
    return recorder.GetPictData();
}

void DocumentEditor::InsertPicture() {
    const xVergoUpdate update(document);
    Text().Insert(StoreTextPicture(*DrawPicture(10 + Pick(300), 10 + Pick(90)), {.mode = Pick(6)}));
}

void DocumentEditor::ResizePicture() {
    // Asks for one of the first three pictures; where there is no such picture, the step changes
    // nothing.
    if (!Text().SelectObject(kPictureObject, 1 + Pick(3))) return;
    const xVergoUpdate update(document);
    SetSelectedTextPictureScale(Text(), 5 + Pick(200), 5 + Pick(200));
}

void DocumentEditor::AddPictureToPage() {
    xVergoPicturesInPage& pictures = document.GetPicturesInPage();
    // This method brings the number to four at most, then removes one at random before it adds
    // again.
    if (pictures.GetCount() > 3)
        pictures.RemovePicture(Pick(pictures.GetCount()));
    else
        pictures.AddPicture(*DrawPicture(50 + Pick(50), 40),
                            {.left = Pick(400), .top = Pick(700), .pageCode = Pick(4) - 2, .behind = Pick(2) == 0});
}

void DocumentEditor::ChangePagePicture() {
    xVergoPicturesInPage& pictures = document.GetPicturesInPage();
    if (!pictures.GetCount()) return;
    pictures.Select(Pick(pictures.GetCount()));
    switch (Pick(4)) {
    case 0: pictures.GrowSelected(Pick(20) - 10, Pick(20) - 10); break;
    case 1: DeleteSelection(document); break;
    default:
        // One to three small moves in a row, from 10 to the left to 9 to the right.
        for (int32_t i = Pick(3); i >= 0; i--) pictures.MoveSelected(Pick(20) - 10, 0, true);
    }
    // Ends a step that the moves may have left open, so that what comes next isn't joined to it.
    document.GetUndo().ClosePending();
    // Half the time the picture stays selected, and the next operations have to cope with that.
    if (Pick(2)) pictures.Deselect();
}

void DocumentEditor::InsertBreak() { ::InsertBreak(document, Pick(2) ? kPageBreakObject : kColumnBreakObject); }

void DocumentEditor::CopyAndPaste() {
    // Taken before the selection moves. It may be empty, in which case there is nothing much to
    // paste.
    const std::vector<uint8_t> data = ExportNative(document, document.GetEngine().GetSelectedRange());
    // Reaches from the start over a third of the text at most: for 30 characters, the end is 0 to
    // 10.
    Text().Select(0, Pick(Text().GetNbChars() + 1) / 3);
    // Half the time the selection shrinks to a caret, so that pasting inserts instead of
    // replacing.
    if (Pick(2)) Text().Select(Text().GetSelectionEnd(), Text().GetSelectionEnd());
    // Pasting can double the text, so it stops at 20000 characters to keep long runs quick.
    if (Text().GetNbChars() < 20000) InsertNative(document, data);
}

void DocumentEditor::Replace() {
    // "s" also stands within words, and "Pages" differs from the word in the text by its capital.
    static constexpr std::u16string_view kTexts[] = {u"the", u"of", u"s", u"Pages"};
    xVergoFindReplaceParameters parameters;
    parameters.searchText = VText(kTexts[Pick(4)]);
    // One time in three the replacement is empty, so that matches are deleted.
    parameters.replacementText = VText(Pick(3) ? kTexts[Pick(4)] : u"");
    parameters.replacementStates[PROP_ITALIC] = Pick(2);
    parameters.replacementProperties.SetProperty(PROP_ITALIC, Pick(2));
    int32_t count;
    (Pick(2) ? ::Replace : ReplaceAll)(document, parameters, count);
}

void DocumentEditor::ChangeCase() {
    const xVergoUpdate update(document);
    Text().ChangeCase(xVergoCase(Pick(4)));
}

void DocumentEditor::Freeze() { ::FreezeObjects(document); }

void DocumentEditor::ShowReferences() { SetDocumentProperty(document, 16, Pick(2)); }

void DocumentEditor::Undo() {
    // One to four steps, without asking CanUndo first: the beginning of the history is reached and
    // tried again. Redo does the same at its other end.
    for (int32_t i = Pick(4); i >= 0; i--) document.GetUndo().Undo();
}

void DocumentEditor::Redo() {
    for (int32_t i = Pick(4); i >= 0; i--) document.GetUndo().Redo();
}

// Refused values are part of the game.
void DocumentEditor::ChangePage() {
    static constexpr struct {
        int32_t id;
        double min, max;
    } kValues[] = {{0, 1, 9},   {18, 0, 1}, {19, 0, 1}, {20, 0, 1}, {22, 1, 5}, {24, 1, 3}, {25, 0, 3}, {26, 0, 2},
                   {27, 0, 1},  {29, 1, 5}, {30, 1, 5}, {31, 2, 8}, {32, 2, 8}, {34, 2, 4}, {35, 2, 4}, {37, 15, 30},
                   {38, 9, 40}, {52, 2, 8}, {53, 2, 8}, {4, 0, 1},  {5, 0, 1},  {50, 0, 1}, {51, 0, 1}};
    const auto& [id, min, max] = kValues[Pick(int32_t(std::size(kValues)))];
    // Limits are included as in SetProperty: {37, 15, 30} gives 15 + Pick(16), that is 15 to 30.
    SetDocumentProperty(document, id, min + Pick(int32_t(max - min) + 1));
}

void DocumentEditor::ChangeView() {
    // Zooms go from 0.25 to 3.25 in steps of a third. Most of them have no exact binary form,
    // which puts the rounding of positions to the test.
    if (Pick(2))
        document.SetZoom(0.25 + Pick(10) / 3.0);
    else
        document.SetDisplayMode(xVergoDocParams::ViewMode(Pick(2)));
}
