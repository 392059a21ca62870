/*
 * Carries out the commands of menus, bars and keys by number. RunMenuCommand closes the pending
 * undo step, looks the number up in a constant table and then, by the row's kind, either calls the
 * row's function or gives a property of the text or document a new value. Small adapters bring
 * functions of different shapes to the one signature that a row can hold, and they answer a code,
 * kDone where there is nothing to report. Who asks, a person or a program, changes how several
 * commands work, so the target is handed down whole to those. Cut, copy, paste and the ruler
 * commands share gClipScrap.
 */
#include "menus/xVergoMenuCommands.h"

#include "controls/VCommand.h"
#include "dialogs/xVergoConfirmations.h"
#include "dialogs/xVergoDialogCommands.h"
#include "document/xVergoDocumentFiles.h"
#include "document/xVergoDocumentProperties.h"
#include "document/xVergoGeometry.h"
#include "document/xVergoPictureEditing.h"
#include "document/xVergoPrinting.h"
#include "document/xVergoWriting.h"
#include "formats/xVergoScrapData.h"
#include "spelling/xVergoWordCheck.h"
#include "system/VSystem.h"
#include "text/xVergoObjects.h"
#include "text/xVergoTextCodec.h"
#include "text/xVergoTextExtraction.h"

using namespace oldpack;

using M = xVergoMenuCommand;
using N = xVergoCommandNumber;
using P = xVergoDocumentProperty;
using Target = xVergoMenuTarget;

// ---- What they do ----

static bool HasSelection(const xVergoDocument& inDocument) {
    // Pictures and text are selected separately, so both are asked. A bare caret counts as no
    // selection.
    return inDocument.GetPicturesInPage().HasSelection() || inDocument.GetEngine().HasRangeSelected();
}

// Without a selection, the clipboard keeps what it has.
static int32_t Copy(const Target& inTarget) {
    if (!HasSelection(inTarget.document)) return kDone;
    gClipScrap->Clear();
    CopyToScrap(inTarget.document, *gClipScrap);
    if (inTarget.asker == xVergoAsker::kPerson) MarkRecord(inTarget.document, *gClipScrap);
    return kDone;
}

// A program gets the code of DeleteSelection. What a person deletes goes through DeleteByHand, and
// the answer is kDone. Cut ends here too, so both ways hold for it as well.
static int32_t Clear(const Target& inTarget) {
    if (inTarget.asker == xVergoAsker::kProgram) return DeleteSelection(inTarget.document);
    DeleteByHand(inTarget.document);
    return kDone;
}

// A return that ends the selection in front of a row stays there, and isn't copied.
static int32_t Cut(const Target& inTarget) {
    if (!HasSelection(inTarget.document)) return kDone;
    xVergoEngine& text = inTarget.document.GetEngine();
    if (inTarget.asker == xVergoAsker::kPerson && KeepsLastReturn(text)) {
        // Takes the return out of the selection before anything is copied or deleted. A selection
        // from 10 to 25 becomes 10 to 24. If it held the return alone, 10 to 11, it becomes 10 to
        // 10, and Copy would then leave early with the old clipboard in place, which is why the
        // clipboard is emptied here first.
        text.Select(text.GetSelectionStart(), text.GetSelectionEnd() - 1);
        gClipScrap->Clear(); // there may be nothing else
    }
    // Copying has to come first, since it reads the selection that Clear then deletes.
    Copy(inTarget);
    return Clear(inTarget);
}

static int32_t Paste(const Target& inTarget) {
    const int32_t result = PasteFromScrap(inTarget.document, *gClipScrap, inTarget.asker);
    return result == kStopped ? int32_t(kDone) : result; // nobody wanted the picture
}

// Unlike Copy, this needs no selection and drops what the clipboard held in any case. The flavors
// are updated after the ruler is in the scrap, so that they can take it into account.
static void CopyRuler(xVergoDocument& ioDocument) {
    gClipScrap->Clear();
    CopyRulerToScrap(ioDocument, *gClipScrap);
    gClipScrap->UpdateFlavors();
    ioDocument.GetPresentation().Touch();
}

// Gives the six properties in one call. The 0 for PROP_VERTICAL ends superscript, which is 1, as
// well as subscript, which is 2. Capitals and colours aren't in the list.
static int32_t MakePlain(xVergoDocument& ioDocument) {
    return SetProperties(ioDocument, {{{PROP_BOLD, 0},
                                       {PROP_ITALIC, 0},
                                       {PROP_UNDERLINE, 0},
                                       {PROP_STRIKE, 0},
                                       {PROP_SHADOW, 0},
                                       {PROP_VERTICAL, 0}}});
}

// The low byte of the format concerns the date and the high byte the time: 3 gives a date alone, 2
// << 8, which is 512, a time alone. The result goes in as plain characters, not as an object like
// the page number, so it stays what it was when inserted.
static int32_t InsertNow(xVergoDocument& ioDocument, uint16_t inFormat) {
    VDate date;
    VHour time;
    VText text;
    date.FromToday();
    time.FromNow();
    FormatDateTime(date, time, inFormat, text);
    return InsertCharacters(ioDocument, ConvertTextToData(text.CreateCFString()));
}

template <xVergoCase kCase>
static int32_t ChangeCase(xVergoDocument& ioDocument) {
    // Leaves before Edit is entered, so a bare caret causes no edit at all.
    if (!ioDocument.GetEngine().HasRangeSelected()) return kDone;
    return Edit(ioDocument, [&](xVergoEngine& text) { return text.ChangeCase(kCase); });
}

// Programs always give them.
static int32_t SwitchBullet(const Target& inTarget) {
    // Also one of kBulletCharacters, at index 3, so a bullet given here is one of the choices that
    // the kBullet row leads.
    constexpr int32_t disc = 108;
    const xVergoEngine& text = inTarget.document.GetEngine();
    // True only if the whole selection agrees on having no bullet. For a person, a selection
    // without bullets gets 108, while one with bullets throughout, or with bullets in some
    // paragraphs, gets 0.
    const bool isPlain = text.GetPropertyState(PROP_BULLET) && !text.GetCurrentProperty(PROP_BULLET);
    return ApplyProperty(inTarget.document, PROP_BULLET, isPlain || inTarget.asker == xVergoAsker::kProgram ? disc : 0);
}

// The current area follows only when the selection succeeded, which a code of 0 means. Otherwise
// the code goes back and the current area isn't set here.
static int32_t SelectArea(xVergoDocument& ioDocument, const xVergoTextArea& inArea, int32_t inPage) {
    const int32_t result = ioDocument.SelectAreaByNumber(inArea.number);
    if (!result) ioDocument.SetCurrentArea(inArea.number, inPage);
    return result;
}

// The page is read from the caret before the selection moves, so that someone writing on page 3
// comes to the header that page 3 uses.
static int32_t SelectHeaderArea(xVergoDocument& ioDocument) {
    const int32_t page = GetCaretPosition(ioDocument).page;
    return SelectArea(ioDocument, ioDocument.GetHeaderArea(page), page);
}

static int32_t SelectFooterArea(xVergoDocument& ioDocument) {
    const int32_t page = GetCaretPosition(ioDocument).page;
    return SelectArea(ioDocument, ioDocument.GetFooterArea(page), page);
}

// The page with the caret decides: if it has a header, headers are switched off, otherwise on.
// ShowHeader itself isn't told the page.
static void SwitchHeader(xVergoDocument& ioDocument) {
    ioDocument.ShowHeader(!ioDocument.GetParams().HasHeader(GetCaretPosition(ioDocument).page));
}

static void SwitchFooter(xVergoDocument& ioDocument) {
    ioDocument.ShowFooter(!ioDocument.GetParams().HasFooter(GetCaretPosition(ioDocument).page));
}

// Counts on the properties of the four tool bars following one another, so that kToolBar1 + 2 is
// the third. It sets 0 instead of switching, so hiding a bar that is already hidden changes
// nothing.
template <int32_t kBar>
static int32_t HideToolBar(xVergoDocument& ioDocument) {
    return SetDocumentProperty(ioDocument, P::kToolBar1 + kBar, 0);
}

// Changes no text. It stores the kind for new tab stops in the presentation, where it stays until
// another of these commands replaces it.
template <uint8_t kKind>
static void MakeTabsOfKind(xVergoDocument& ioDocument) {
    ioDocument.GetPresentation().newTabKind = kKind;
    ioDocument.GetPresentation().Touch();
}

// Text that was pasted may hold what documents don't. It becomes what a reader would make of it.
static int32_t MendText(xVergoDocument& ioDocument) {
    const xVergoEngine& text = ioDocument.GetEngine();
    // Writes the whole text out as a document would hold it and reads it back. The reader is given
    // the number of fonts and the style sheets of this document, so it can judge references to
    // them, and it reports in repaired whether it had to change anything.
    xVergoDecodedText sound =
        DecodeDocumentText(EncodeDocumentText(text.GetData()), xVergoByteOrder::kBig, kTextVersion,
                           {ioDocument.GetFonts().CountFonts(), ioDocument.GetStyleSheets().GetStyleSheetList()});
    if (!sound.repaired) return kDone;
    // Done on the decoded copy, before it replaces the text, so that the objects are up to date
    // when they go in.
    RecomputeObjects(sound.text, text.GetOwner(), false);
    // Must be read before the replacement, which exchanges all the data and so can't be relied on
    // to keep the selection.
    const int32_t start = text.GetSelectionStart(), end = text.GetSelectionEnd();
    // One replacement from 0 to the full size, within one undo action, so that the repair can be
    // undone as a whole.
    const int32_t result = Edit(ioDocument, [&](xVergoEngine& engine) {
        return engine.WithUndo(kReplaceAction, 0,
                               [&] { return engine.ReplaceData(0, engine.GetDataSize(), sound.text); });
    });
    // The repaired text may be shorter than the old one, so the old positions are clipped to what
    // there is.
    ioDocument.GetEngine().SelectClipped(start, end);
    // A failed edit answers its own code. Success answers kRepaired, which isn't 0, so that
    // FindFaults reports it as something found.
    return result ? result : int32_t(kRepaired);
}

// The first finding ends the search. After a repair the lines are therefore not checked in the
// same run, and running the command again does that.
static int32_t FindFaults(xVergoDocument& ioDocument) {
    if (!ioDocument.GetEngine().CheckConsistency()) return kWrongCharacterCount;
    if (const int32_t result = MendText(ioDocument)) return result;
    return ioDocument.GetLines().CheckConsistency() ? int32_t(kDone) : kWrongLines;
}

// Programs ask for what was found, whoever wanted to know.
static int32_t CheckDocument(const Target& inTarget) {
    const int32_t found = FindFaults(inTarget.document);
    // Also stored when nothing was found, so that the code of an earlier failure doesn't remain.
    inTarget.document.SetLastError(found);
    if (inTarget.asker == xVergoAsker::kPerson) found ? ShowPlugInError(found) : ShowPlugInAlert(kNoFaultsAlert);
    return found;
}

static int32_t MakeNew(const Target& inTarget) {
    // The owner decides, knowing who asks, whether the present contents may go. A refusal leaves
    // the document as it is and still counts as done.
    if (inTarget.document.GetOwner().GetQuestions().CanReplace(inTarget.asker)) inTarget.document.MakeEmpty();
    return kDone;
}

static int32_t Open(const Target& inTarget) {
    OpenDocumentWithDialog(inTarget.document, inTarget.asker);
    return kDone;
}

// Only a failed save becomes an error. Every other outcome answers kDone.
static int32_t Code(xVergoSaved inSaved) { return inSaved == xVergoSaved::kFailed ? kNotWritten : kDone; }

static void ShowAboutDialog(xVergoDocument& ioDocument) {
    ioDocument.SetStatusVariable(xVergoAboutDialog(ioDocument.GetOwner().GetFrame()).DoModal());
}

// Templates bear the names of areas.
static int32_t StoreAsTemplate(xVergoDocument& ioDocument) {
    VText name;
    ioDocument.GetOwner().GetAreaName(name);
    // Without a name there is nothing to store the template under, so nothing is written, and that
    // is no error.
    if (name.IsEmpty()) return kDone;
    return SaveAsTemplate(ioDocument) ? kDone : kNotWritten;
}

// Finding nothing is told by the beep alone. The code is kDone either way.
static int32_t Found(bool inFound) {
    if (!inFound) gSystem->Beep();
    return kDone;
}

// Serves Replace and ReplaceAll, which take the same arguments. The count has no value beforehand,
// so kReplace must set it whenever it answers 0. With any other code it isn't looked at.
template <auto kReplace>
static int32_t ReplaceOrBeep(const Target& inTarget) {
    int32_t count;
    const int32_t result = kReplace(inTarget.document, inTarget.search.parameters, count);
    return result ? result : Found(count > 0);
}

// ---- All of them ----

using Document = xVergoDocument;

// For what needs the document alone; it may answer a code.
template <auto kFunction>
static int32_t On(const Target& inTarget) {
    // Decided when compiling, from what the function returns. A value is passed on as the code of
    // the command, so a function whose result means something else has to be wrapped, as
    // SaveDocument is with Code. A function that returns nothing answers kDone.
    if constexpr (!std::is_void_v<decltype(kFunction(inTarget.document))>) return kFunction(inTarget.document);
    kFunction(inTarget.document);
    return kDone;
}

// For what takes the place of the selection.
template <auto kFunction>
static int32_t Insert(const Target& inTarget) {
    // Declared outside the condition so that the room lasts until kFunction has finished. Programs
    // get none.
    std::optional<StRoomToWrite> room;
    if (inTarget.asker == xVergoAsker::kPerson) room.emplace(inTarget.document);
    return On<kFunction>(inTarget);
}

// Both functions take the same arguments, so the asker merely picks one: TypeBreak for a person,
// InsertBreak for a program.
template <uint16_t kTag>
static int32_t Break(const Target& inTarget) {
    (inTarget.asker == xVergoAsker::kPerson ? TypeBreak : InsertBreak)(inTarget.document, kTag);
    return kDone;
}

// A row without a function, such as kCase or kFont, still carries a number and a lock, but running
// it answers kNotRun.
static constexpr M Run(N::Value inNumber, M::Lock inLock, int32_t (*inRun)(const Target&) = nullptr) {
    return {.number = inNumber, .lock = inLock, .run = inRun};
}
// Off is 0 whatever the value for on is. Several switches may thus share one property, like
// kSuperscript with 1 and kSubscript with 2, and switching one on replaces the other.
static constexpr M Switch(N::Value inNumber, int32_t inProperty, int32_t inValue = 1, bool inOffWhenMixed = false) {
    return {.number = inNumber,
            .lock = M::kEditingLock,
            .kind = M::kSwitches,
            .property = inProperty,
            .value = inValue,
            .offWhenMixed = inOffWhenMixed};
}
// One row stands for as many consecutive numbers as there are values. The number less inFirst is
// the index, so the order of the values must be that of the command numbers. The row keeps a view,
// not a copy, so the array must be static.
static constexpr M Choose(N::Value inFirst, M::Lock inLock, int32_t inProperty, std::span<const int32_t> inValues) {
    return {.number = inFirst, .lock = inLock, .kind = M::kChooses, .property = inProperty, .values = inValues};
}
// Has no function, so running it answers kNotRun. It exists for what it shows, and its property
// ties it to the rows with the choices.
static constexpr M Lead(N::Value inNumber, int32_t inProperty, N::Value inOther, int32_t inMixed = 2) {
    return {.number = inNumber,
            .lock = M::kEditingLock,
            .kind = M::kLeads,
            .property = inProperty,
            .other = inOther,
            .mixed = inMixed};
}
// Bears no lock of its own. The editing lock stands on the Lead row for the same property.
static constexpr M Pick(N::Value inNumber, int32_t inProperty) {
    return {.number = inNumber, .lock = M::kNoLock, .kind = M::kPicks, .property = inProperty};
}
static constexpr M Show(N::Value inNumber, int32_t inProperty) {
    return {.number = inNumber, .lock = M::kAreaLock, .kind = M::kShows, .property = inProperty};
}

// A value that is no colour. It stands for no background, or for a line that takes the colour of
// the text. As the single value of its row, it covers just one command number.
static constexpr int32_t kNone[] = {-1};
// Shared by the choices for text, strikethrough, underline and border colours, so a change of
// order or length here shifts the meaning of command numbers in all four.
static constexpr int32_t kInks[] = {0x000000, 0x0000FF, 0x0099FF, 0x00E6FF, 0x19CC00, 0xFF9933,
                                    0xFF00CC, 0xFFFFFF, 0xCCCCCC, 0x999999, 0x666666};
// Serves the backgrounds of both text and paragraphs. Its order differs from that of kInks, with
// white first and black last.
static constexpr int32_t kPapers[] = {0xFFFFFF, 0xB3B3FF, 0xA6D9FF, 0xCCFFFF, 0xB3FFB3, 0xFFE6B3,
                                      0xFFC0FF, 0xCCCCCC, 0x999999, 0x666666, 0x000000};
static constexpr int32_t kGreys[] = {0xCCCCCC, 0x999999, 0x666666};
// Each value equals its distance from kNoUnderline. The value 1 is also what the kUnderlined
// switch sets.
static constexpr int32_t kUnderlines[] = {0, 1, 2, 3, 4};
static constexpr int32_t kAlignments[] = {0, 1, 2, 3};
// The first belongs to kSingleSpacing. For a value outside these, such as 12, the leading row
// shows kOtherSpacing.
static constexpr int32_t kSpacings[] = {10, 15, 20};
// Begins with 0 for kNoBullet, which removes the bullet.
static constexpr int32_t kBulletCharacters[] = {0, 110, 111, 108, 109, 117, 118};

static void SelectAll(Document& ioDocument) {
    ioDocument.GetEngine().SelectAll();
    ioDocument.GetPresentation().KeepPlace();
}

// A new command needs a row here to be found. The search takes the first row that covers a number,
// so the ranges of Choose rows must not reach into the numbers of others: kBlackText, with eleven
// inks, takes its own number and the ten after it. The functions written in place capture nothing,
// since a row holds a plain function pointer.
static constexpr M kRows[] = {
    Run(N::kAbout, M::kNoLock, On<ShowAboutDialog>),
    Run(N::kNothing, M::kNoLock, On<[](Document&) {}>),
    Run(N::kUndo, M::kNoLock, On<[](Document& d) { d.GetUndo().Undo(); }>),
    Run(N::kRedo, M::kNoLock, On<[](Document& d) { d.GetUndo().Redo(); }>),
    Run(N::kCut, M::kNoLock, Cut),
    Run(N::kCopy, M::kNoLock, Copy),
    Run(N::kPaste, M::kNoLock, Paste),
    Run(N::kClear, M::kNoLock, Clear),
    Run(N::kSelectAll, M::kNoLock, On<SelectAll>),
    Run(N::kCheckDocument, M::kNoLock, CheckDocument),

    Run(N::kNew, M::kAreaLock, MakeNew),
    Run(N::kOpen, M::kAreaLock, Open),
    Run(N::kSave, M::kNoLock, On<[](Document& d) { return Code(SaveDocument(d)); }>),
    Run(N::kSaveAs, M::kNoLock, On<[](Document& d) { return Code(SaveAsDialog(d)); }>),
    Run(N::kPreferences, M::kEditingLock, On<ShowPreferencesDialog>),
    Run(N::kPageSetup, M::kEditingLock, On<PageSetup>),
    Run(N::kPrintPreview, M::kNoLock, On<PrintPreview>),
    Run(N::kPrint, M::kNoLock, On<[](Document& d) { return Print(d, true); }>),
    Run(N::kPrintMerge, M::kNoLock, On<[](Document& d) { return PrintMerge(d, true, true, 0); }>),
    Run(N::kSaveAsTemplate, M::kAreaLock, On<StoreAsTemplate>),
    Run(N::kLayOutAgain, M::kNoLock,
        On<[](Document& d) { return d.GetWork().Run([&] { return d.UpdateMeasuring(), kDone; }); }>),

    Run(N::kFind, M::kNoLock, [](const Target& t) { return ShowFindDialog(t.document, t.search); }),
    Run(N::kFindNext, M::kNoLock, [](const Target& t) { return Found(FindNext(t.document, t.search.parameters)); }),
    Run(N::kReplace, M::kEditingLock, [](const Target& t) { return ShowReplaceDialog(t.document, t.search); }),
    Run(N::kReplaceNext, M::kEditingLock, ReplaceOrBeep<Replace>),
    Run(N::kReplaceAll, M::kEditingLock, ReplaceOrBeep<ReplaceAll>),
    Run(N::kCase, M::kEditingLock),
    Run(N::kLowerCase, M::kEditingLock, On<ChangeCase<xVergoCase::kLower>>),
    Run(N::kUpperCase, M::kEditingLock, On<ChangeCase<xVergoCase::kUpper>>),
    Run(N::kTitleCase, M::kEditingLock, On<ChangeCase<xVergoCase::kWordStarts>>),
    Run(N::kSwapCase, M::kEditingLock, On<ChangeCase<xVergoCase::kSwapped>>),

    Run(N::kView, M::kAreaLock),
    Run(N::kNormalView, M::kAreaLock, On<[](Document& d) { d.SetDisplayMode(xVergoDocParams::kNormalView); }>),
    Run(N::kPageView, M::kAreaLock, On<[](Document& d) { d.SetDisplayMode(xVergoDocParams::kPageView); }>),
    Show(N::kScreenMetrics, P::kScreenMetrics),
    Run(N::kShowCaret, M::kNoLock, On<[](Document& d) { d.GetPresentation().BringCaretIntoSight(); }>),
    Show(N::kMenuBar, P::kMenuToolBar),
    Show(N::kRulers, P::kRulers),
    Run(N::kHeader, M::kAreaLock, On<SwitchHeader>),
    Run(N::kFooter, M::kAreaLock, On<SwitchFooter>),
    Show(N::kReferences, P::kReferences),
    Show(N::kPictures, P::kPictures),
    Show(N::kInvisibles, P::kInvisibles),
    Show(N::kFrames, P::kFrames),
    Show(N::kHorizontalScrollBar, P::kHorizontalScrollBar),
    Show(N::kVerticalScrollBar, P::kVerticalScrollBar),
    Show(N::kStatusBar, P::kStatusBar),
    Run(N::kEditBody, M::kNoLock, On<[](Document& d) { d.SelectBodyArea(); }>),
    Run(N::kEditHeader, M::kNoLock, On<SelectHeaderArea>),
    Run(N::kEditFooter, M::kNoLock, On<SelectFooterArea>),
    Run(N::kToolBars, M::kAreaLock),
    Show(N::kToolBar1, P::kToolBar1),
    Show(N::kToolBar2, P::kToolBar2),
    Show(N::kToolBar3, P::kToolBar3),
    Show(N::kToolBar4, P::kToolBar4),
    Run(N::kHideToolBar1, M::kNoLock, On<HideToolBar<0>>),
    Run(N::kHideToolBar2, M::kNoLock, On<HideToolBar<1>>),
    Run(N::kHideToolBar3, M::kNoLock, On<HideToolBar<2>>),
    Run(N::kHideToolBar4, M::kNoLock, On<HideToolBar<3>>),

    Run(N::kInsertDateTime, M::kEditingLock, On<ShowDateTimeDialog>),
    Run(N::kInsertPageNumber, M::kEditingLock, On<ShowPageNumberDialog>),
    Run(N::kSoftHyphen, M::kEditingLock, Insert<InsertSoftHyphen>),
    Run(N::kNoBreakSpace, M::kEditingLock, Insert<[](Document& d) { TypeCharacter(d, kNoBreakSpace); }>),
    Run(N::kPageBreak, M::kEditingLock, Break<kPageBreakObject>),
    Run(N::kExpression, M::kEditingLock, On<InsertHostExpression>),
    Run(N::kTable, M::kEditingLock, On<ShowNewArrayDialog>),
    Run(N::kSpecialCharacter, M::kEditingLock, On<ShowSelectCharDialog>),
    Run(N::kColumnBreak, M::kEditingLock, Break<kColumnBreakObject>),
    Run(N::kCurrentTime, M::kEditingLock, Insert<[](Document& d) { return InsertNow(d, 2 << 8); }>), // a time alone
    Run(N::kCurrentDate, M::kEditingLock, Insert<[](Document& d) { return InsertNow(d, 3); }>),      // a date alone
    Run(N::kHyperlink, M::kEditingLock, On<EditHyperlink>),
    Run(N::kHTMLExpression, M::kEditingLock, On<ShowHTMLExpressionDialog>),
    Run(N::kPageNumber, M::kEditingLock, Insert<[](Document& d) { return InsertObject(d, MakePageNumber(0)); }>),

    Run(N::kPlain, M::kEditingLock, On<MakePlain>),
    Switch(N::kBold, PROP_BOLD),
    Switch(N::kItalic, PROP_ITALIC),
    Switch(N::kShadow, PROP_SHADOW, 1, true),
    Switch(N::kStrikethrough, PROP_STRIKE, 1, true),
    Switch(N::kSuperscript, PROP_VERTICAL, 1, true),
    Switch(N::kSubscript, PROP_VERTICAL, 2, true),
    Switch(N::kAllCapitals, PROP_CAPS, 1, true),
    Switch(N::kSmallCapitals, PROP_CAPS, 2, true),
    Lead(N::kUnderline, PROP_UNDERLINE, N::kNoUnderline),
    Choose(N::kNoUnderline, M::kEditingLock, PROP_UNDERLINE, kUnderlines),
    Switch(N::kUnderlined, PROP_UNDERLINE),

    Lead(N::kTextColour, PROP_TEXT_COLOR, N::kOtherTextColour),
    Pick(N::kOtherTextColour, PROP_TEXT_COLOR),
    Choose(N::kBlackText, M::kNoLock, PROP_TEXT_COLOR, kInks),
    Lead(N::kBackColour, PROP_BACK_COLOR, N::kOtherBackColour),
    Pick(N::kOtherBackColour, PROP_BACK_COLOR),
    Choose(N::kWhiteBack, M::kNoLock, PROP_BACK_COLOR, kPapers),
    Choose(N::kNoBackColour, M::kNoLock, PROP_BACK_COLOR, kNone),
    Lead(N::kStrikeColour, PROP_STRIKE_COLOR, N::kOtherStrikeColour),
    Pick(N::kOtherStrikeColour, PROP_STRIKE_COLOR),
    Choose(N::kStrikeAsText, M::kNoLock, PROP_STRIKE_COLOR, kNone),
    Choose(N::kBlackStrike, M::kNoLock, PROP_STRIKE_COLOR, kInks),
    Lead(N::kUnderlineColour, PROP_UNDERLINE_COLOR, N::kOtherUnderlineColour),
    Pick(N::kOtherUnderlineColour, PROP_UNDERLINE_COLOR),
    Choose(N::kUnderlineAsText, M::kNoLock, PROP_UNDERLINE_COLOR, kNone),
    Choose(N::kBlackUnderline, M::kNoLock, PROP_UNDERLINE_COLOR, kInks),
    Lead(N::kShadowColour, PROP_SHADOW_COLOR, N::kOtherShadowColour),
    Pick(N::kOtherShadowColour, PROP_SHADOW_COLOR),
    Choose(N::kLightShadow, M::kNoLock, PROP_SHADOW_COLOR, kGreys),
    Lead(N::kParagraphColour, PROP_PARA_BACK_COLOR, N::kOtherParagraphColour),
    Pick(N::kOtherParagraphColour, PROP_PARA_BACK_COLOR),
    Choose(N::kWhiteParagraph, M::kNoLock, PROP_PARA_BACK_COLOR, kPapers),
    Choose(N::kNoParagraphColour, M::kNoLock, PROP_PARA_BACK_COLOR, kNone),
    Lead(N::kBorderColour, PROP_BORDER_COLOR, N::kOtherBorderColour),
    Pick(N::kOtherBorderColour, PROP_BORDER_COLOR),
    Choose(N::kBlackBorder, M::kNoLock, PROP_BORDER_COLOR, kInks),

    Run(N::kCopyRuler, M::kNoLock, On<CopyRuler>),
    Run(N::kPasteRuler, M::kEditingLock, On<[](Document& d) { PasteRuler(d, *gClipScrap); }>),
    Lead(N::kAlignment, PROP_ALIGNMENT, N::kAlignLeft, VCommand::kMixed),
    Choose(N::kAlignLeft, M::kEditingLock, PROP_ALIGNMENT, kAlignments),
    Lead(N::kLineSpacing, PROP_LINE_SPACING, N::kOtherSpacing, VCommand::kMixed),
    Choose(N::kSingleSpacing, M::kEditingLock, PROP_LINE_SPACING, kSpacings),
    Run(N::kOtherSpacing, M::kEditingLock, On<ShowInterlineDialog>),
    Run(N::kFontDialog, M::kEditingLock, On<ShowFontDialog>),
    Run(N::kParagraphDialog, M::kEditingLock, On<ShowParagraphDialog>),
    Run(N::kTabDialog, M::kEditingLock, [](const Target& t) { return ShowTabulationsDialog(t.document, t.argument); }),
    Run(N::kBorderDialog, M::kEditingLock, On<ShowBorderDialog>),
    Run(N::kStyleSheetDialog, M::kEditingLock, On<ShowStyleSheetDialog>),
    Run(N::kColumnDialog, M::kEditingLock, On<ShowColumnsDialog>),
    Run(N::kPictureDialog, M::kEditingLock, On<EditSelectedPicture>),

    Run(N::kDocumentInformation, M::kAreaLock, On<ShowInformationsDialog>),
    Run(N::kStatistics, M::kNoLock, On<ShowStatisticsDialog>),
    Run(N::kRecompute, M::kEditingLock, On<RecomputeExpressions>),
    Run(N::kFreeze, M::kEditingLock, On<[](Document& d) { FreezeObjects(d); }>),
    Run(N::kSpelling, M::kEditingLock, On<CheckSpelling>),

    Run(N::kGoToPage, M::kNoLock, On<ShowGotoPageDialog>),

    Run(N::kStyleSheet, M::kEditingLock),
    Run(N::kSize, M::kEditingLock),
    Run(N::kFont, M::kEditingLock),
    Switch(N::kLeftBorder, PROP_BORDER_LEFT),
    Switch(N::kTopBorders, PROP_BORDER_EACH_TOP),
    Switch(N::kRightBorder, PROP_BORDER_RIGHT),
    Switch(N::kBottomBorders, PROP_BORDER_EACH_BOTTOM),
    Run(N::kOutsideBorders, M::kEditingLock, On<[](Document& d) { return SetBorders(d, true, false); }>),
    Run(N::kAllBorders, M::kEditingLock, On<[](Document& d) { return SetBorders(d, true, true); }>),
    Run(N::kNoBorders, M::kEditingLock, On<[](Document& d) { return SetBorders(d, false, false); }>),
    Run(N::kBullets, M::kEditingLock, SwitchBullet),
    Run(N::kIgnoreWord, M::kNoLock, On<IgnoreWord>),
    Run(N::kAddWord, M::kNoLock, On<LearnWord>),
    Switch(N::kBorderAbove, PROP_BORDER_TOP),
    Switch(N::kBorderBelow, PROP_BORDER_BOTTOM),
    Lead(N::kBullet, PROP_BULLET, N::kOtherBullet, VCommand::kMixed),
    Choose(N::kNoBullet, M::kEditingLock, PROP_BULLET, kBulletCharacters),
    Run(N::kOtherBullet, M::kEditingLock, On<ChooseBullet>),
    Run(N::kLeftTab, M::kEditingLock, On<MakeTabsOfKind<xVergoTab::kLeft>>),
    Run(N::kCentredTab, M::kEditingLock, On<MakeTabsOfKind<xVergoTab::kCentred>>),
    Run(N::kRightTab, M::kEditingLock, On<MakeTabsOfKind<xVergoTab::kRight>>),
    Run(N::kDecimalTab, M::kEditingLock, On<MakeTabsOfKind<xVergoTab::kDecimal>>),
    Run(N::kBarTab, M::kEditingLock, On<MakeTabsOfKind<xVergoTab::kBar>>),
};
// Set up when compiling, so the table can be used even while static objects elsewhere are being
// constructed.
constinit const std::span<const M> kAllMenuCommands(kRows);

const M* FindMenuCommand(int32_t inNumber) {
    // A row without values ends where it begins and matches its own number alone. One with four
    // values, like kAlignLeft, matches up to its number plus 3.
    const auto found = std::ranges::find_if(
        kAllMenuCommands, [&](const M& row) { return inNumber >= row.number && inNumber <= row.GetLast(); });
    // Points into the constant table, so it stays valid and nobody has to free it.
    return found == kAllMenuCommands.end() ? nullptr : &*found;
}

// ---- Running them ----

static int32_t Flip(xVergoDocument& ioDocument, const M& inCommand) {
    const xVergoEngine& text = ioDocument.GetEngine();
    // The state is false when the selection holds several values. The current value is then the
    // one it begins with.
    const bool isMixed = !text.GetPropertyState(inCommand.property);
    // With bold in part of the selection, the beginning decides: if it is bold, 1 equals 1 and all
    // becomes 0, otherwise all becomes 1. Shadow in part of it goes off either way, because of
    // offWhenMixed. With subscript throughout, kSuperscript compares 2 with 1, counts as off and
    // sets 1.
    const bool isOn =
        (isMixed && inCommand.offWhenMixed) || text.GetCurrentProperty(inCommand.property) == inCommand.value;
    return ApplyProperty(ioDocument, inCommand.property, isOn ? 0 : inCommand.value);
}

static int32_t FlipInView(xVergoDocument& ioDocument, int32_t inProperty) {
    double value;
    GetDocumentProperty(ioDocument, inProperty, value);
    // Anything but 0 counts as on: 0 becomes 1, while 1 or 2 becomes 0.
    return SetDocumentProperty(ioDocument, inProperty, value == 0);
}

int32_t RunMenuCommand(const Target& inTarget, int32_t inNumber) {
    // Comes before the command looks at or changes anything, so that its change doesn't join a
    // step still open, and so that kUndo finds that step closed. It happens even if the number
    // turns out to be unknown.
    inTarget.document.GetUndo().ClosePending();
    // As one of the choices it would set the same value again. As a switch with the value 1, a
    // single underline becomes 0, and an underline of kind 2 becomes 1.
    if (inNumber == N::kSingleUnderline) inNumber = N::kUnderlined; // chosen again, it ends
    const M* command = FindMenuCommand(inNumber);
    if (!command) return kNotRun;
    switch (command->kind) {
    case M::kSwitches: return Flip(inTarget.document, *command);
    case M::kShows: return FlipInView(inTarget.document, command->property);
    case M::kChooses:
        // A person's choice of alignment goes through Align, with an undo action for the property,
        // while a program's goes through ApplyProperty like other choices. Both take the value in
        // the same way: kAlignLeft plus 2 gives index 2. The index can't leave the values, since
        // FindMenuCommand matched the number against their count.
        if (inTarget.asker == xVergoAsker::kPerson && command->property == PROP_ALIGNMENT)
            return Edit(inTarget.document, [&](xVergoEngine& text) {
                return text.WithUndo(kPropertyAction, PROP_ALIGNMENT,
                                     [&] { return Align(text, command->values[size_t(inNumber - command->number)]); });
            });
        return ApplyProperty(inTarget.document, command->property, command->values[size_t(inNumber - command->number)]);
    case M::kPicks: return ChooseColor(inTarget.document, command->property);
    // Reached by rows that run a function and by those that lead. The latter have none, so they
    // answer kNotRun, just like an unknown number.
    default: return command->run ? command->run(inTarget) : int32_t(kNotRun);
    }
}
