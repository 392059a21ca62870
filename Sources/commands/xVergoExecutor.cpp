/*
 * Runs a command on a document by its number. ExecuteCommand looks through four tables in turn:
 * functions, switches of text properties, switches of view properties, and choices of one value
 * among several; the first that knows the number wins. Changes of text properties end in Apply,
 * which wraps them in Edit, while functions that change the view or answer nothing redraw the
 * document themselves. A number in none of the tables gives kNotRun.
 */
#include "commands/xVergoExecutor.h"

#include "commands/xVergoCommandResults.h"
#include "commands/xVergoCommands.h"
#include "document/xVergoDocumentProperties.h"
#include "document/xVergoEditing.h"
#include "text/xVergoObjects.h"
#include "text/xVergoTextExtraction.h"

using namespace oldpack;

// ---- One of several values of a property ----

static constexpr int32_t kNone[] = {-1};
// The order matters here and in the arrays below: the place of a value, added to the first command
// of its row in kAllChoices, is its command number. The inks start at 602 for text, so 603 is
// 0x0000FF. A value put in the middle would shift all commands behind it.
static constexpr int32_t kInks[] = {0x000000, 0x0000FF, 0x0099FF, 0x00E6FF, 0x19CC00, 0xFF9933,
                                    0xFF00CC, 0xFFFFFF, 0xCCCCCC, 0x999999, 0x666666};
// Eleven values, so from 616 they reach up to 626. A longer list has to stay clear of the next
// row's first number, 628.
static constexpr int32_t kPapers[] = {0xFFFFFF, 0xB3B3FF, 0xA6D9FF, 0xCCFFFF, 0xB3FFB3, 0xFFE6B3,
                                      0xFFC0FF, 0xCCCCCC, 0x999999, 0x666666, 0x000000};
static constexpr int32_t kGreys[] = {0xCCCCCC, 0x999999, 0x666666};
// These start at 521, so the value 1 falls on 522. That number is also a switch, and switches are
// searched first, so 522 turns the underline on and off.
static constexpr int32_t kUnderlines[] = {0, 1, 2, 3, 4};
static constexpr int32_t kAlignments[] = {0, 1, 2, 3};
// 721, 722 and 723 set 10, 15 and 20.
static constexpr int32_t kSpacings[] = {10, 15, 20};
// 0 takes the bullet away. The 108 at 1024 is the same bullet that SwitchBullet sets.
static constexpr int32_t kBullets[] = {0, 110, 111, 108, 109, 117, 118};

static constexpr xVergoChoice kAllChoices[] = {
    {521, PROP_UNDERLINE, kUnderlines},   {602, PROP_TEXT_COLOR, kInks},       {616, PROP_BACK_COLOR, kPapers},
    {628, PROP_BACK_COLOR, kNone},        {632, PROP_STRIKE_COLOR, kNone},     {633, PROP_STRIKE_COLOR, kInks},
    {646, PROP_UNDERLINE_COLOR, kNone},   {647, PROP_UNDERLINE_COLOR, kInks},  {662, PROP_SHADOW_COLOR, kGreys},
    {672, PROP_PARA_BACK_COLOR, kPapers}, {684, PROP_PARA_BACK_COLOR, kNone},  {686, PROP_BORDER_COLOR, kInks},
    {711, PROP_ALIGNMENT, kAlignments},   {721, PROP_LINE_SPACING, kSpacings}, {1021, PROP_BULLET, kBullets},
};
constinit const std::span<const xVergoChoice> kChoices(kAllChoices);

// The common way for switches and choices to change a text property of the selection.
static int32_t Apply(xVergoDocument& ioDocument, int32_t inProperty, int32_t inValue) {
    return Edit(ioDocument, [&](xVergoEngine& text) { return text.ApplyProperty(inProperty, inValue); });
}

// ---- Switches ----

static constexpr xVergoSwitch kAllSwitches[] = {
    {502, PROP_BOLD, 1},           {503, PROP_ITALIC, 1},
    {504, PROP_SHADOW, 1, true},   {505, PROP_STRIKE, 1, true},
    {506, PROP_VERTICAL, 1, true}, {507, PROP_VERTICAL, 2, true},
    {508, PROP_CAPS, 1, true},     {509, PROP_CAPS, 2, true},
    {522, PROP_UNDERLINE, 1},      {530, PROP_UNDERLINE, 1},
    {1005, PROP_BORDER_LEFT, 1},   {1006, PROP_BORDER_EACH_TOP, 1},
    {1007, PROP_BORDER_RIGHT, 1},  {1008, PROP_BORDER_EACH_BOTTOM, 1},
    {1015, PROP_BORDER_TOP, 1},    {1016, PROP_BORDER_BOTTOM, 1},
};
// Several rows can share a property with different values: 506 and 507 both set PROP_VERTICAL, to
// 1 and 2, so turning one on replaces the other.
constinit const std::span<const xVergoSwitch> kSwitches(kAllSwitches);

static int32_t Flip(xVergoDocument& ioDocument, const xVergoSwitch& inSwitch) {
    const xVergoEngine& text = ioDocument.GetEngine();
    // The state is false when the selection has more than one value for the property.
    const bool isMixed = !text.GetPropertyState(inSwitch.property);
    // A switch that is on goes to 0, any other to its value. With 508 on, PROP_CAPS is 1: 508
    // makes it 0, but 509 sees that it isn't 2 and makes it 2. A mixed selection counts as on for
    // rows with offWhenMixed, so it is cleared first; for the others the current value decides.
    const bool isOn =
        (isMixed && inSwitch.offWhenMixed) || text.GetCurrentProperty(inSwitch.property) == inSwitch.value;
    return Apply(ioDocument, inSwitch.property, isOn ? 0 : inSwitch.value);
}

static int32_t SwitchBullet(xVergoDocument& ioDocument) {
    constexpr int32_t disc = 108;
    const xVergoEngine& text = ioDocument.GetEngine();
    // Bullets are added if the whole selection has none. If some or all paragraphs have one, they
    // are removed.
    const bool isPlain = text.GetPropertyState(PROP_BULLET) && !text.GetCurrentProperty(PROP_BULLET);
    return Apply(ioDocument, PROP_BULLET, isPlain ? disc : 0);
}

static constexpr xVergoViewSwitch kAllViewSwitches[] = {
    {304, 58}, {310, 10}, {311, 2}, {314, 16}, {315, 6},  {316, 15}, {317, 3},
    {318, 7},  {319, 8},  {320, 9}, {331, 11}, {332, 12}, {333, 13}, {334, 14},
};
// Pairs of a command and the number of a document property, which FlipInView turns over.
constinit const std::span<const xVergoViewSwitch> kViewSwitches(kAllViewSwitches);

static int32_t FlipInView(xVergoDocument& ioDocument, int32_t inProperty) {
    double value;
    GetDocumentProperty(ioDocument, inProperty, value);
    // Any value but 0 counts as on and becomes 0, and 0 becomes 1.
    const int32_t result = SetDocumentProperty(ioDocument, inProperty, value == 0);
    // A property may have shown or hidden a ruler, so rulers are updated before everything is
    // drawn.
    ioDocument.UpdateRulers();
    RedrawAll(ioDocument);
    return result;
}

static int32_t HideToolBar(xVergoDocument& ioDocument, int32_t inBar) {
    // Bars 0 to 3 are the document properties 11 to 14, the same that 331 to 334 flip. Here they
    // are just turned off, so hiding a hidden bar doesn't bring it back.
    constexpr int32_t firstBar = 11;
    return SetDocumentProperty(ioDocument, firstBar + inBar, 0);
}

// ---- Others ----

static int32_t MakePlain(xVergoDocument& ioDocument) {
    // Capitals, colors, font and size are not in the list and stay as they are.
    return SetProperties(ioDocument, {{{PROP_BOLD, 0},
                                       {PROP_ITALIC, 0},
                                       {PROP_UNDERLINE, 0},
                                       {PROP_STRIKE, 0},
                                       {PROP_SHADOW, 0},
                                       {PROP_VERTICAL, 0}}});
}

static int32_t InsertNow(xVergoDocument& ioDocument, uint16_t inFormat) {
    VDate date;
    VHour time;
    VText text;
    date.FromToday();
    time.FromNow();
    // The format is packed as in InsertDateTime, the time in the high byte and the date in the low
    // one. What goes in here is plain characters, though, not an object that knows its format.
    FormatDateTime(date, time, inFormat, text);
    const int32_t result = InsertCharacters(ioDocument, TextToEngineData(text.CreateCFString()));
    ioDocument.Redraw();
    return result;
}

static int32_t Frame(xVergoDocument& ioDocument, bool inOn, bool inInside) {
    // The two flags tell whether there are borders and whether they also run inside: 1009 passes
    // true and false, 1010 passes true twice, and 1011 takes them away.
    const int32_t result = SetBorders(ioDocument, inOn, inInside);
    ioDocument.Redraw();
    return result;
}

static int32_t ChangeCase(xVergoDocument& ioDocument, int32_t inMode) {
    // A caret alone has no characters to change, so no edit is begun.
    if (!ioDocument.GetEngine().HasRangeSelected()) return kDone;
    return Edit(ioDocument, [&](xVergoEngine& text) { return text.ChangeCase(inMode); });
}

static int32_t EditZone(xVergoDocument& ioDocument, bool inHeader) {
    // Which header or footer is meant depends on the page with the caret, as pages may have
    // different ones.
    const int32_t page = PlaceCaret(ioDocument).page;
    const xVergoAreaNumber area = (inHeader ? ioDocument.GetHeaderArea(page) : ioDocument.GetFooterArea(page)).number;
    const int32_t result = ioDocument.SelectAreaByNumber(area);
    // The area becomes the current one, on this page, just when it could be selected. Everything
    // is drawn anew in either case.
    if (!result) ioDocument.SetCurrentArea(area, page);
    RedrawAll(ioDocument);
    return result;
}

static int32_t CheckDocument(xVergoDocument& ioDocument) {
    // The text is checked before the lines, so when both are wrong the answer is
    // kWrongCharacterCount.
    if (!ioDocument.GetEngine().CheckConsistency()) return kWrongCharacterCount;
    return ioDocument.GetLines().CheckConsistency() ? int32_t(kDone) : kWrongLines;
}

static int32_t MakeNew(xVergoDocument& ioDocument) {
    // The owner may refuse, and then the document stays as it is and the answer is still kDone. A
    // document without an owner is emptied without asking.
    if (ioDocument.GetOwner() && !ioDocument.GetOwner()->CanClose()) return kDone;
    ioDocument.MakeEmpty(false);
    ioDocument.ApplyViewOptions(false);
    return kDone;
}

static int32_t Undo(xVergoDocument& ioDocument) {
    ioDocument.GetUndo().Undo();
    ioDocument.Redraw();
    return kDone;
}

static int32_t Redo(xVergoDocument& ioDocument) {
    ioDocument.GetUndo().Redo();
    ioDocument.Redraw();
    return kDone;
}

static int32_t SelectAll(xVergoDocument& ioDocument) {
    ioDocument.GetEngine().SelectAll();
    ioDocument.Redraw();
    return kDone;
}

int32_t DeleteSelection(xVergoDocument& ioDocument) {
    // Pictures selected in the page go before selected text: if there are any, they are removed
    // and the text is left alone. This way doesn't pass through Edit, so the document is marked as
    // modified and redrawn here.
    if (ioDocument.GetPicturesInPage().HasSelection()) {
        ioDocument.GetPicturesInPage().Remove();
        ioDocument.SetModified(true);
        RedrawAll(ioDocument);
        return kDone;
    }
    if (!ioDocument.GetEngine().HasRangeSelected()) return kDone;
    return Edit(ioDocument, [](xVergoEngine& text) { return text.DeleteSelectionWithUndo(); });
}

// ---- All of them ----

using Document = xVergoDocument;

// Runs what answers nothing, and shows what it did.
template <typename Change>
static int32_t Do(Document& ioDocument, Change inChange) {
    // The change reports nothing, so the answer is kDone whatever came of it. Functions with a
    // code to give are called without this wrapper.
    inChange();
    RedrawAll(ioDocument);
    return kDone;
}

// The entries that capture nothing turn into plain function pointers, which lets the table be
// constant. The inner functions passed to Do do capture the document, so Do takes them as a
// template parameter.
static constexpr struct {
    int32_t command;
    int32_t (*run)(Document& ioDocument);
} kActions[] = {
    {1, Undo},
    {2, Redo},
    {6, DeleteSelection},
    {7, SelectAll},
    {49, CheckDocument},
    {101, MakeNew},
    {140, [](Document& d) { return Do(d, [&] { d.UpdateMeasuring(); }); }},
    {221, [](Document& d) { return ChangeCase(d, 0); }},
    {222, [](Document& d) { return ChangeCase(d, 1); }},
    {223, [](Document& d) { return ChangeCase(d, 2); }},
    {224, [](Document& d) { return ChangeCase(d, 3); }},
    {302, [](Document& d) { return Do(d, [&] { d.SetDisplayMode(xVergoDocParams::kNormalView); }); }},
    {303, [](Document& d) { return Do(d, [&] { d.SetDisplayMode(xVergoDocParams::kPageView); }); }},
    {309, [](Document& d) { return Do(d, [&] { d.UpdateCaret(); }); }},
    {312, [](Document& d) { return Do(d, [&] { d.ShowHeader(!d.GetParams().HasHeader(PlaceCaret(d).page)); }); }},
    {313, [](Document& d) { return Do(d, [&] { d.ShowFooter(!d.GetParams().HasFooter(PlaceCaret(d).page)); }); }},
    {321, [](Document& d) { return Do(d, [&] { d.SelectBodyArea(); }); }},
    {322, [](Document& d) { return EditZone(d, true); }},
    {323, [](Document& d) { return EditZone(d, false); }},
    {335, [](Document& d) { return HideToolBar(d, 0); }},
    {336, [](Document& d) { return HideToolBar(d, 1); }},
    {337, [](Document& d) { return HideToolBar(d, 2); }},
    {338, [](Document& d) { return HideToolBar(d, 3); }},
    {404, [](Document& d) { return Edit(d, [](xVergoEngine& text) { return text.InsertSoftHyphenWithUndo(); }); }},
    {405, [](Document& d) { return Do(d, [&] { TypeCharacter(d, 0xA0); }); }},
    {406, [](Document& d) { return Do(d, [&] { InsertBreak(d, kPageBreakObject); }); }},
    {410, [](Document& d) { return Do(d, [&] { InsertBreak(d, kColumnBreakObject); }); }},
    {411, [](Document& d) { return InsertNow(d, 2 << 8); }}, // a time alone
    {412, [](Document& d) { return InsertNow(d, 3); }},      // a date alone
    {415, [](Document& d) { return Edit(d, [](xVergoEngine& text) { return InsertPageNumber(text, 0); }); }},
    {501, MakePlain},
    {803, [](Document& d) { return Do(d, [&] { RecomputeExpressions(d); }); }},
    {804, [](Document& d) { return Do(d, [&] { FreezeObjects(d); }); }},
    {1009, [](Document& d) { return Frame(d, true, false); }},
    {1010, [](Document& d) { return Frame(d, true, true); }},
    {1011, [](Document& d) { return Frame(d, false, false); }},
    {1012, SwitchBullet},
};

int32_t ExecuteCommand(Document& ioDocument, int32_t inCommand) {
    // This comes before the search, so an undo step that is still open is closed ahead of any
    // command, Undo and Redo among them.
    ioDocument.GetUndo().ClosePending();
    for (const auto& [command, run] : kActions)
        if (command == inCommand) return run(ioDocument);
    // Switches have to be searched before choices, because 522 is in both tables.
    for (const xVergoSwitch& flip : kSwitches)
        if (flip.command == inCommand) return Flip(ioDocument, flip);
    for (const auto& [command, property] : kViewSwitches)
        if (command == inCommand) return FlipInView(ioDocument, property);
    // A row covers as many numbers as it has values. For 604, the row from 602 matches and place 2
    // gives 0x0099FF.
    for (const auto& [first, property, values] : kChoices)
        if (inCommand >= first && inCommand < first + int32_t(values.size()))
            return Apply(ioDocument, property, values[size_t(inCommand - first)]);
    // Different from kDone, so the caller can tell a number that is unknown here from a command
    // that ran and had nothing to do.
    return kNotRun;
}
