#include "menus/xVergoMenuCommands.h"

#include "controls/VCommand.h"
#include "dialogs/xVergoConfirmations.h"
#include "dialogs/xVergoFormatCommands.h"
#include "dialogs/xVergoInsertCommands.h"
#include "document/xVergoDocumentFiles.h"
#include "document/xVergoDocumentProperties.h"
#include "document/xVergoEditing.h"
#include "document/xVergoGeometry.h"
#include "document/xVergoPictureEditing.h"
#include "document/xVergoPrinting.h"
#include "formats/xVergoScrapData.h"
#include "spelling/xVergoWordCheck.h"
#include "system/VSystem.h"
#include "text/xVergoObjects.h"
#include "text/xVergoTextExtraction.h"

using namespace oldpack;

using M = xVergoMenuCommand;
using P = xVergoDocumentProperty;
using Target = xVergoMenuTarget;

// ---- What they do ----

static bool HasSelection(const xVergoDocument& inDocument) {
    return inDocument.GetPicturesInPage().HasSelection() || inDocument.GetEngine().HasRangeSelected();
}

// Without a selection, the clipboard keeps what it has.
static void Copy(xVergoDocument& ioDocument) {
    if (!HasSelection(ioDocument)) return;
    gClipScrap->Clear();
    CopyToScrap(ioDocument, *gClipScrap);
}

static int32_t Cut(xVergoDocument& ioDocument) {
    if (!HasSelection(ioDocument)) return kDone;
    Copy(ioDocument);
    return DeleteSelection(ioDocument);
}

static void CopyRuler(xVergoDocument& ioDocument) {
    gClipScrap->Clear();
    CopyRulerToScrap(ioDocument, *gClipScrap);
    gClipScrap->UpdateFlavors();
    ioDocument.GetPresentation().Touch();
}

static int32_t MakePlain(xVergoDocument& ioDocument) {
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
    FormatDateTime(date, time, inFormat, text);
    return InsertCharacters(ioDocument, TextToEngineData(text.CreateCFString()));
}

template <int32_t kMode>
static int32_t ChangeCase(xVergoDocument& ioDocument) {
    if (!ioDocument.GetEngine().HasRangeSelected()) return kDone;
    return Edit(ioDocument, [&](xVergoEngine& text) { return text.ChangeCase(kMode); });
}

static int32_t SwitchBullet(xVergoDocument& ioDocument) {
    constexpr int32_t disc = 108;
    const xVergoEngine& text = ioDocument.GetEngine();
    const bool isPlain = text.GetPropertyState(PROP_BULLET) && !text.GetCurrentProperty(PROP_BULLET);
    return ApplyProperty(ioDocument, PROP_BULLET, isPlain ? disc : 0);
}

static int32_t EditZone(xVergoDocument& ioDocument, bool inHeader) {
    const int32_t page = GetCaretPosition(ioDocument).page;
    const xVergoAreaNumber area = (inHeader ? ioDocument.GetHeaderArea(page) : ioDocument.GetFooterArea(page)).number;
    const int32_t result = ioDocument.SelectAreaByNumber(area);
    if (!result) ioDocument.SetCurrentArea(area, page);
    return result;
}

static void SwitchHeader(xVergoDocument& ioDocument) {
    ioDocument.ShowHeader(!ioDocument.GetParams().HasHeader(GetCaretPosition(ioDocument).page));
}

static void SwitchFooter(xVergoDocument& ioDocument) {
    ioDocument.ShowFooter(!ioDocument.GetParams().HasFooter(GetCaretPosition(ioDocument).page));
}

template <int32_t kBar>
static int32_t HideToolBar(xVergoDocument& ioDocument) {
    return SetDocumentProperty(ioDocument, P::kToolBar1 + kBar, 0);
}

template <uint8_t kKind>
static void MakeTabsOfKind(xVergoDocument& ioDocument) {
    ioDocument.GetPresentation().newTabKind = kKind;
    ioDocument.GetPresentation().Touch();
}

static int32_t CheckDocument(xVergoDocument& ioDocument) {
    if (!ioDocument.GetEngine().CheckConsistency()) return kWrongCharacterCount;
    return ioDocument.GetLines().CheckConsistency() ? int32_t(kDone) : kWrongLines;
}

static void MakeNew(xVergoDocument& ioDocument) {
    if (ioDocument.GetOwner().GetQuestions().CanClose()) ioDocument.MakeEmpty(false);
}

static void ShowAboutDialog(xVergoDocument& ioDocument) {
    ioDocument.SetStatusVariable(xVergoAboutDialog(ioDocument.GetOwner().GetFrame()).DoModal());
}

// Templates bear the names of areas.
static int32_t StoreAsTemplate(xVergoDocument& ioDocument) {
    VText name;
    ioDocument.GetOwner().GetAreaName(name);
    if (name.IsEmpty()) return kDone;
    return SaveAsTemplate(ioDocument) ? kDone : kNotWritten;
}

static int32_t Found(bool inFound) {
    if (!inFound) gSystem->Beep();
    return kDone;
}

// ---- All of them ----

using Document = xVergoDocument;

// For what needs the document alone; it may answer a code.
template <auto kFunction>
static int32_t On(const Target& inTarget) {
    if constexpr (!std::is_void_v<decltype(kFunction(inTarget.document))>) return kFunction(inTarget.document);
    kFunction(inTarget.document);
    return kDone;
}

static constexpr M Run(M::Number inNumber, M::Lock inLock, int32_t (*inRun)(const Target&) = nullptr) {
    return {.number = inNumber, .lock = inLock, .run = inRun};
}
static constexpr M Switch(M::Number inNumber, int32_t inProperty, int32_t inValue = 1, bool inOffWhenMixed = false) {
    return {.number = inNumber,
            .lock = M::kEditingLock,
            .kind = M::kSwitches,
            .property = inProperty,
            .value = inValue,
            .offWhenMixed = inOffWhenMixed};
}
static constexpr M Choose(M::Number inFirst, M::Lock inLock, int32_t inProperty, std::span<const int32_t> inValues) {
    return {.number = inFirst, .lock = inLock, .kind = M::kChooses, .property = inProperty, .values = inValues};
}
static constexpr M Lead(M::Number inNumber, int32_t inProperty, M::Number inOther, int32_t inMixed = 2) {
    return {.number = inNumber,
            .lock = M::kEditingLock,
            .kind = M::kLeads,
            .property = inProperty,
            .other = inOther,
            .mixed = inMixed};
}
static constexpr M Pick(M::Number inNumber, int32_t inProperty) {
    return {.number = inNumber, .lock = M::kNoLock, .kind = M::kPicks, .property = inProperty};
}
static constexpr M Show(M::Number inNumber, int32_t inProperty) {
    return {.number = inNumber, .lock = M::kAreaLock, .kind = M::kShows, .property = inProperty};
}

static constexpr int32_t kNone[] = {-1};
static constexpr int32_t kInks[] = {0x000000, 0x0000FF, 0x0099FF, 0x00E6FF, 0x19CC00, 0xFF9933,
                                    0xFF00CC, 0xFFFFFF, 0xCCCCCC, 0x999999, 0x666666};
static constexpr int32_t kPapers[] = {0xFFFFFF, 0xB3B3FF, 0xA6D9FF, 0xCCFFFF, 0xB3FFB3, 0xFFE6B3,
                                      0xFFC0FF, 0xCCCCCC, 0x999999, 0x666666, 0x000000};
static constexpr int32_t kGreys[] = {0xCCCCCC, 0x999999, 0x666666};
static constexpr int32_t kUnderlines[] = {0, 1, 2, 3, 4};
static constexpr int32_t kAlignments[] = {0, 1, 2, 3};
static constexpr int32_t kSpacings[] = {10, 15, 20};
static constexpr int32_t kBulletCharacters[] = {0, 110, 111, 108, 109, 117, 118};

static void SelectAll(Document& ioDocument) {
    ioDocument.GetEngine().SelectAll();
    ioDocument.GetPresentation().KeepPlace();
}

static constexpr M kRows[] = {
    Run(M::kAbout, M::kNoLock, On<ShowAboutDialog>),
    Run(M::kUndo, M::kNoLock, On<[](Document& d) { d.GetUndo().Undo(); }>),
    Run(M::kRedo, M::kNoLock, On<[](Document& d) { d.GetUndo().Redo(); }>),
    Run(M::kCut, M::kNoLock, On<Cut>),
    Run(M::kCopy, M::kNoLock, On<Copy>),
    Run(M::kPaste, M::kNoLock, On<[](Document& d) { PasteFromScrap(d, *gClipScrap); }>),
    Run(M::kClear, M::kNoLock, On<DeleteSelection>),
    Run(M::kSelectAll, M::kNoLock, On<SelectAll>),
    Run(M::kCheckDocument, M::kNoLock, On<CheckDocument>),

    Run(M::kNew, M::kAreaLock, On<MakeNew>),
    Run(M::kOpen, M::kAreaLock, On<OpenDocumentWithDialog>),
    Run(M::kSave, M::kNoLock, On<[](Document& d) { return SaveDocument(d) ? kDone : kNotWritten; }>),
    Run(M::kSaveAs, M::kNoLock, On<[](Document& d) { return SaveAsDialog(d) ? kDone : kNotWritten; }>),
    Run(M::kPreferences, M::kEditingLock, On<ShowPreferencesDialog>),
    Run(M::kPageSetup, M::kNoLock, On<PageSetup>),
    Run(M::kPrintPreview, M::kNoLock, On<PrintPreview>),
    Run(M::kPrint, M::kNoLock, On<[](Document& d) { return Print(d, true); }>),
    Run(M::kPrintMerge, M::kNoLock, On<[](Document& d) { return PrintMerge(d, true, true, 0); }>),
    Run(M::kSaveAsTemplate, M::kAreaLock, On<StoreAsTemplate>),
    Run(M::kLayOutAgain, M::kNoLock, On<[](Document& d) { d.UpdateMeasuring(); }>),

    Run(M::kFind, M::kNoLock, [](const Target& t) { return ShowFindDialog(t.document, t.search); }),
    Run(M::kFindNext, M::kNoLock, [](const Target& t) { return Found(FindNext(t.document, t.search.parameters)); }),
    Run(M::kReplace, M::kEditingLock, [](const Target& t) { return ShowReplaceDialog(t.document, t.search); }),
    Run(M::kReplaceNext, M::kEditingLock,
        [](const Target& t) { return Found(Replace(t.document, t.search.parameters)); }),
    Run(M::kReplaceAll, M::kEditingLock,
        [](const Target& t) { return Found(ReplaceAll(t.document, t.search.parameters) > 0); }),
    Run(M::kCase, M::kEditingLock),
    Run(M::kLowerCase, M::kEditingLock, On<ChangeCase<0>>),
    Run(M::kUpperCase, M::kEditingLock, On<ChangeCase<1>>),
    Run(M::kTitleCase, M::kEditingLock, On<ChangeCase<2>>),
    Run(M::kSwapCase, M::kEditingLock, On<ChangeCase<3>>),

    Run(M::kView, M::kAreaLock),
    Run(M::kNormalView, M::kAreaLock, On<[](Document& d) { d.SetDisplayMode(xVergoDocParams::kNormalView); }>),
    Run(M::kPageView, M::kAreaLock, On<[](Document& d) { d.SetDisplayMode(xVergoDocParams::kPageView); }>),
    Show(M::kScreenMetrics, P::kScreenMetrics),
    Run(M::kShowCaret, M::kNoLock, On<[](Document& d) { d.GetPresentation().BringCaretIntoSight(); }>),
    Show(M::kMenuBar, P::kMenuToolBar),
    Show(M::kRulers, P::kRulers),
    Run(M::kHeader, M::kAreaLock, On<SwitchHeader>),
    Run(M::kFooter, M::kAreaLock, On<SwitchFooter>),
    Show(M::kReferences, P::kReferences),
    Show(M::kPictures, P::kPictures),
    Show(M::kInvisibles, P::kInvisibles),
    Show(M::kFrames, P::kFrames),
    Show(M::kHorizontalScrollBar, P::kHorizontalScrollBar),
    Show(M::kVerticalScrollBar, P::kVerticalScrollBar),
    Show(M::kStatusBar, P::kStatusBar),
    Run(M::kEditBody, M::kNoLock, On<[](Document& d) { d.SelectBodyArea(); }>),
    Run(M::kEditHeader, M::kNoLock, On<[](Document& d) { return EditZone(d, true); }>),
    Run(M::kEditFooter, M::kNoLock, On<[](Document& d) { return EditZone(d, false); }>),
    Run(M::kToolBars, M::kAreaLock),
    Show(M::kToolBar1, P::kToolBar1),
    Show(M::kToolBar2, P::kToolBar2),
    Show(M::kToolBar3, P::kToolBar3),
    Show(M::kToolBar4, P::kToolBar4),
    Run(M::kHideToolBar1, M::kNoLock, On<HideToolBar<0>>),
    Run(M::kHideToolBar2, M::kNoLock, On<HideToolBar<1>>),
    Run(M::kHideToolBar3, M::kNoLock, On<HideToolBar<2>>),
    Run(M::kHideToolBar4, M::kNoLock, On<HideToolBar<3>>),

    Run(M::kInsertDateTime, M::kEditingLock, On<ShowDateTimeDialog>),
    Run(M::kInsertPageNumber, M::kEditingLock, On<ShowPageNumberDialog>),
    Run(M::kSoftHyphen, M::kEditingLock,
        On<[](Document& d) { return Edit(d, [](xVergoEngine& text) { return text.InsertSoftHyphenWithUndo(); }); }>),
    Run(M::kNoBreakSpace, M::kEditingLock, On<[](Document& d) { TypeCharacter(d, 0xA0); }>),
    Run(M::kPageBreak, M::kEditingLock, On<[](Document& d) { InsertBreak(d, kPageBreakObject); }>),
    Run(M::kExpression, M::kEditingLock, On<InsertHostExpression>),
    Run(M::kTable, M::kEditingLock, On<ShowNewArrayDialog>),
    Run(M::kSpecialCharacter, M::kEditingLock, On<ShowSelectCharDialog>),
    Run(M::kColumnBreak, M::kEditingLock, On<[](Document& d) { InsertBreak(d, kColumnBreakObject); }>),
    Run(M::kCurrentTime, M::kEditingLock, On<[](Document& d) { return InsertNow(d, 2 << 8); }>), // a time alone
    Run(M::kCurrentDate, M::kEditingLock, On<[](Document& d) { return InsertNow(d, 3); }>),      // a date alone
    Run(M::kHyperlink, M::kEditingLock, On<EditHyperlink>),
    Run(M::kHTMLExpression, M::kEditingLock, On<ShowHTMLExpressionDialog>),
    Run(M::kPageNumber, M::kEditingLock,
        On<[](Document& d) { return Edit(d, [](xVergoEngine& text) { return InsertPageNumber(text, 0); }); }>),

    Run(M::kPlain, M::kEditingLock, On<MakePlain>),
    Switch(M::kBold, PROP_BOLD),
    Switch(M::kItalic, PROP_ITALIC),
    Switch(M::kShadow, PROP_SHADOW, 1, true),
    Switch(M::kStrikethrough, PROP_STRIKE, 1, true),
    Switch(M::kSuperscript, PROP_VERTICAL, 1, true),
    Switch(M::kSubscript, PROP_VERTICAL, 2, true),
    Switch(M::kAllCapitals, PROP_CAPS, 1, true),
    Switch(M::kSmallCapitals, PROP_CAPS, 2, true),
    Lead(M::kUnderline, PROP_UNDERLINE, M::kNoUnderline),
    Choose(M::kNoUnderline, M::kEditingLock, PROP_UNDERLINE, kUnderlines),
    Switch(M::kUnderlined, PROP_UNDERLINE),

    Lead(M::kTextColour, PROP_TEXT_COLOR, M::kOtherTextColour),
    Pick(M::kOtherTextColour, PROP_TEXT_COLOR),
    Choose(M::kBlackText, M::kNoLock, PROP_TEXT_COLOR, kInks),
    Lead(M::kBackColour, PROP_BACK_COLOR, M::kOtherBackColour),
    Pick(M::kOtherBackColour, PROP_BACK_COLOR),
    Choose(M::kWhiteBack, M::kNoLock, PROP_BACK_COLOR, kPapers),
    Choose(M::kNoBackColour, M::kNoLock, PROP_BACK_COLOR, kNone),
    Lead(M::kStrikeColour, PROP_STRIKE_COLOR, M::kOtherStrikeColour),
    Pick(M::kOtherStrikeColour, PROP_STRIKE_COLOR),
    Choose(M::kStrikeAsText, M::kNoLock, PROP_STRIKE_COLOR, kNone),
    Choose(M::kBlackStrike, M::kNoLock, PROP_STRIKE_COLOR, kInks),
    Lead(M::kUnderlineColour, PROP_UNDERLINE_COLOR, M::kOtherUnderlineColour),
    Pick(M::kOtherUnderlineColour, PROP_UNDERLINE_COLOR),
    Choose(M::kUnderlineAsText, M::kNoLock, PROP_UNDERLINE_COLOR, kNone),
    Choose(M::kBlackUnderline, M::kNoLock, PROP_UNDERLINE_COLOR, kInks),
    Lead(M::kShadowColour, PROP_SHADOW_COLOR, M::kOtherShadowColour),
    Pick(M::kOtherShadowColour, PROP_SHADOW_COLOR),
    Choose(M::kLightShadow, M::kNoLock, PROP_SHADOW_COLOR, kGreys),
    Lead(M::kParagraphColour, PROP_PARA_BACK_COLOR, M::kOtherParagraphColour),
    Pick(M::kOtherParagraphColour, PROP_PARA_BACK_COLOR),
    Choose(M::kWhiteParagraph, M::kNoLock, PROP_PARA_BACK_COLOR, kPapers),
    Choose(M::kNoParagraphColour, M::kNoLock, PROP_PARA_BACK_COLOR, kNone),
    Lead(M::kBorderColour, PROP_BORDER_COLOR, M::kOtherBorderColour),
    Pick(M::kOtherBorderColour, PROP_BORDER_COLOR),
    Choose(M::kBlackBorder, M::kNoLock, PROP_BORDER_COLOR, kInks),

    Run(M::kCopyRuler, M::kNoLock, On<CopyRuler>),
    Run(M::kPasteRuler, M::kEditingLock, On<[](Document& d) { PasteRuler(d, *gClipScrap); }>),
    Lead(M::kAlignment, PROP_ALIGNMENT, M::kAlignLeft, VCommand::kMixed),
    Choose(M::kAlignLeft, M::kEditingLock, PROP_ALIGNMENT, kAlignments),
    Lead(M::kLineSpacing, PROP_LINE_SPACING, M::kOtherSpacing, VCommand::kMixed),
    Choose(M::kSingleSpacing, M::kEditingLock, PROP_LINE_SPACING, kSpacings),
    Run(M::kOtherSpacing, M::kEditingLock, On<ShowInterlineDialog>),
    Run(M::kFontDialog, M::kEditingLock, On<ShowFontDialog>),
    Run(M::kParagraphDialog, M::kEditingLock, On<ShowParagraphDialog>),
    Run(M::kTabDialog, M::kEditingLock, [](const Target& t) { return ShowTabulationsDialog(t.document, t.argument); }),
    Run(M::kBorderDialog, M::kEditingLock, On<ShowBorderDialog>),
    Run(M::kStyleSheetDialog, M::kEditingLock, On<ShowStyleSheetDialog>),
    Run(M::kColumnDialog, M::kEditingLock, On<ShowColumnsDialog>),
    Run(M::kPictureDialog, M::kEditingLock, On<EditSelectedPicture>),

    Run(M::kDocumentInformation, M::kAreaLock, On<ShowInformationsDialog>),
    Run(M::kStatistics, M::kNoLock, On<ShowStatisticsDialog>),
    Run(M::kRecompute, M::kEditingLock, On<RecomputeExpressions>),
    Run(M::kFreeze, M::kEditingLock, On<[](Document& d) { FreezeObjects(d); }>),
    Run(M::kSpelling, M::kEditingLock, On<CheckSpelling>),

    Run(M::kGoToPage, M::kNoLock, On<ShowGotoPageDialog>),

    Run(M::kStyleSheet, M::kEditingLock),
    Run(M::kSize, M::kEditingLock),
    Run(M::kFont, M::kEditingLock),
    Switch(M::kLeftBorder, PROP_BORDER_LEFT),
    Switch(M::kTopBorders, PROP_BORDER_EACH_TOP),
    Switch(M::kRightBorder, PROP_BORDER_RIGHT),
    Switch(M::kBottomBorders, PROP_BORDER_EACH_BOTTOM),
    Run(M::kOutsideBorders, M::kEditingLock, On<[](Document& d) { return SetBorders(d, true, false); }>),
    Run(M::kAllBorders, M::kEditingLock, On<[](Document& d) { return SetBorders(d, true, true); }>),
    Run(M::kNoBorders, M::kEditingLock, On<[](Document& d) { return SetBorders(d, false, false); }>),
    Run(M::kBullets, M::kEditingLock, On<SwitchBullet>),
    Run(M::kIgnoreWord, M::kNoLock, On<IgnoreWord>),
    Run(M::kAddWord, M::kNoLock, On<LearnWord>),
    Switch(M::kBorderAbove, PROP_BORDER_TOP),
    Switch(M::kBorderBelow, PROP_BORDER_BOTTOM),
    Lead(M::kBullet, PROP_BULLET, M::kOtherBullet, VCommand::kMixed),
    Choose(M::kNoBullet, M::kEditingLock, PROP_BULLET, kBulletCharacters),
    Run(M::kOtherBullet, M::kEditingLock, On<ChooseBullet>),
    Run(M::kLeftTab, M::kEditingLock, On<MakeTabsOfKind<xVergoTab::kLeft>>),
    Run(M::kCentredTab, M::kEditingLock, On<MakeTabsOfKind<xVergoTab::kCentred>>),
    Run(M::kRightTab, M::kEditingLock, On<MakeTabsOfKind<xVergoTab::kRight>>),
    Run(M::kDecimalTab, M::kEditingLock, On<MakeTabsOfKind<xVergoTab::kDecimal>>),
    Run(M::kBarTab, M::kEditingLock, On<MakeTabsOfKind<xVergoTab::kBar>>),
};
constinit const std::span<const M> kAllMenuCommands(kRows);

const M* FindMenuCommand(int32_t inNumber) {
    const auto found = std::ranges::find_if(
        kAllMenuCommands, [&](const M& row) { return inNumber >= row.number && inNumber <= row.GetLast(); });
    return found == kAllMenuCommands.end() ? nullptr : &*found;
}

// ---- Running them ----

static int32_t Flip(xVergoDocument& ioDocument, const M& inCommand) {
    const xVergoEngine& text = ioDocument.GetEngine();
    const bool isMixed = !text.GetPropertyState(inCommand.property);
    const bool isOn =
        (isMixed && inCommand.offWhenMixed) || text.GetCurrentProperty(inCommand.property) == inCommand.value;
    return ApplyProperty(ioDocument, inCommand.property, isOn ? 0 : inCommand.value);
}

static int32_t FlipInView(xVergoDocument& ioDocument, int32_t inProperty) {
    double value;
    GetDocumentProperty(ioDocument, inProperty, value);
    return SetDocumentProperty(ioDocument, inProperty, value == 0);
}

int32_t RunMenuCommand(const Target& inTarget, int32_t inNumber) {
    inTarget.document.GetUndo().ClosePending();
    const M* command = FindMenuCommand(inNumber);
    if (!command) return kNotRun;
    switch (command->kind) {
    case M::kSwitches: return Flip(inTarget.document, *command);
    case M::kShows: return FlipInView(inTarget.document, command->property);
    case M::kChooses:
        return ApplyProperty(inTarget.document, command->property, command->values[size_t(inNumber - command->number)]);
    case M::kPicks: return ChooseColor(inTarget.document, command->property);
    default: return command->run ? command->run(inTarget) : int32_t(kNotRun);
    }
}
