// Pictures in the text, and fields and variables of the host.
#include "commands/xVergoCommandResults.h"
#include "commands/xVergoCommands.h"

#include "document/xVergoEditing.h"
#include "document/xVergoGeometry.h"
#include "document/xVergoHostReference.h"
#include "graphics/VPicture.h"
#include "text/xVergoObjects.h"
#include "text/xVergoTextPictures.h"

using namespace oldpack;

// ---- The selected picture ----

static std::optional<xVergoPictureObject> GetSelectedPicture(const xVergoEngine& inText) {
    // Empty when no picture is selected, and also when the information about it cannot be had. The
    // callers turn both into kNoPicture.
    return inText.IsPictureSelected() ? GetSelectedTextPictureInfo(inText) : std::nullopt;
}

static int32_t GetPictureInfo(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoEngine& text = ioDocument.GetEngine();
    const auto picture = GetSelectedPicture(text);
    if (!picture) return kNoPicture;
    inCall.SetInteger(1, picture->width);
    inCall.SetInteger(2, picture->height);
    // The first line starts at the sum of both indents: a left indent of 30 with a first indent of
    // -10 gives 20. SetPictureIndent sets the first indent to 0, so the sum is then the value it
    // was given.
    inCall.SetInteger(3, text.GetCurrentProperty(PROP_LEFT_INDENT) + text.GetCurrentProperty(PROP_FIRST_INDENT));
    return kDone;
}

static int32_t SetPictureIndent(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const auto picture = GetSelectedPicture(ioDocument.GetEngine());
    if (!picture) return kNoPicture;
    const int32_t left = inCall.GetInteger(1);
    const int32_t width = GetAreaTextWidth(ioDocument, ioDocument.GetCurrentArea().number);
    // The upper bound is exclusive. With a text width of 400 and a picture width of 100, indents
    // from 0 to 299 are taken and 300 is refused.
    if (left < 0 || left >= width - picture->width) return kOutsidePage;
    // The first indent is cleared so that it cannot shift the picture away from the given place,
    // and all three properties go into one call.
    return SetProperties(ioDocument, {{{PROP_LEFT_INDENT, left}, {PROP_FIRST_INDENT, 0}, {PROP_RIGHT_INDENT, 0}}});
}

// Shared by the commands for whole points and for lengths in the document's unit. Sizes are in
// points here, and inTooLarge is the code that the calling command reports for a size outside the
// limits.
static int32_t SetPictureSize(xVergoDocument& ioDocument, int32_t inWidth, int32_t inHeight, int32_t inTooLarge) {
    constexpr int32_t roomBelow = 20;
    if (!GetSelectedPicture(ioDocument.GetEngine())) return kNoPicture;
    const int32_t mostWidth = GetAreaTextWidth(ioDocument, ioDocument.GetCurrentArea().number);
    // The limit depends on the page where the caret stands: a text height of 700 leaves 680 for
    // the picture.
    const int32_t mostHeight = ioDocument.GetParams().GetTextHeight(GetCaretPosition(ioDocument).page) - roomBelow;
    // Both limits are inclusive, and 0 passes. A refused size leaves the picture as it was, since
    // the edit comes after this check.
    if (inWidth < 0 || inWidth > mostWidth || inHeight < 0 || inHeight > mostHeight) return inTooLarge;
    return Edit(ioDocument, [&](xVergoEngine& text) { return SetSelectedTextPictureScale(text, inWidth, inHeight); });
}

// Takes the numbers as points without converting them, unlike SetPictureLengths.
static int32_t SetPictureSize(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    return SetPictureSize(ioDocument, inCall.GetInteger(1), inCall.GetInteger(2), kOutsidePage);
}

// The later commands have lengths in the document's unit.
static int32_t SetPictureLengths(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoDocParams& params = ioDocument.GetParams();
    // Converted before the shared check, because the limits there are in points too.
    return SetPictureSize(ioDocument, params.ConvertToPoints(inCall.GetReal(1)),
                          params.ConvertToPoints(inCall.GetReal(2)), kPictureTooLarge);
}

static int32_t GetPictureLengths(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const auto picture = GetSelectedPicture(ioDocument.GetEngine());
    if (!picture) return kNoPicture;
    // Counts up with the list, so its order decides which parameter gets what: 1 and 2 the present
    // size, 3 and 4 the natural one.
    int32_t parameter = 1;
    for (const int32_t length : {picture->width, picture->height, picture->naturalWidth, picture->naturalHeight})
        inCall.SetReal(parameter++, ioDocument.GetParams().FromPoints(length));
    return kDone;
}

static int32_t InsertPicture(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const std::unique_ptr<VImageData> picture = inCall.GetPicture(1);
    if (!picture) return kPictureMissing;
    // What comes back are the characters that stand for the picture in the text. An empty string
    // means that it could not be stored, and then nothing is inserted.
    std::u16string text = StoreTextPicture(*picture);
    if (text.empty()) return kNoMemory;
    const xVergoEngine& engine = ioDocument.GetEngine();
    // Gives the picture a paragraph of its own. With a paragraph that starts at 10 and a selection
    // at 12, a return goes in before and after it; with the selection at 10 only the one after it
    // is needed.
    if (engine.GetSelectionStart() != engine.GetParagraphStart()) text.insert(0, 1, kReturn);
    return InsertCharacters(ioDocument, text + kReturn);
}

// ---- Fields and variables ----

// The formats of a reference follow each other: a text, then the numbers of a date and a time format. Other numbers
// leave it without.
static int32_t Insert(const xVergoCall& inCall, int32_t inFormats, xVergoDocument& ioDocument,
                      xVergoHostReference& ioReference) {
    constexpr int32_t mostDateFormats = 7, mostTimeFormats = 5;
    if (ioReference.object.IsEmpty()) return kNoMemory;
    // inFormats is the place of the text format, which differs by command: a field has its formats
    // in parameters 3, 4 and 5, a variable in 2, 3 and 4.
    const int32_t date = inCall.GetInteger(inFormats + 1), time = inCall.GetInteger(inFormats + 2);
    ioReference.object.SetFormatString(inCall.GetText(inFormats));
    if (date >= 1 && date <= mostDateFormats) ioReference.object.SetFormatNumber(date);
    if (time >= 1 && time <= mostTimeFormats) ioReference.object.SetFormatNumber2(time);
    return InsertObject(ioDocument, MakeExpression(ioReference));
}

static int32_t InsertField(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    constexpr int32_t subtableField = 7; // of older hosts
    const int16_t table = inCall.GetInteger(1), field = inCall.GetInteger(2);
    // A negative type means that the host has no such field. The types that cannot be shown are
    // sorted out next, each with its own code, before a reference is made.
    const int32_t type = gEngine->GetFieldType(table, field);
    if (type < 0) return kNoSuchField;
    if (type == subtableField) return kFieldNotShown;
    if (type == kQoBlobField) return kBlobNotShown;
    xVergoHostReference reference(table, field, false);
    return Insert(inCall, 3, ioDocument, reference);
}

static int32_t InsertVariable(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    xVergoHostReference reference(inCall.GetText(1));
    return Insert(inCall, 2, ioDocument, reference);
}

static int32_t GetSelectedExpression(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    // The single argument picks the overload that reads the engine, not this command.
    const auto expression = GetSelectedExpression(ioDocument.GetEngine());
    // Null when nothing suitable is selected and also when the expression is of another kind.
    // Neither is an error: the result is kDone and the parameters keep what they had.
    const auto* reference = dynamic_cast<const xVergoHostReference*>(expression.get());
    if (!reference) return kDone;
    const VEngineObject& object = reference->object;
    int16_t table, field;
    object.GetFieldNumbers(table, field);
    inCall.SetInteger(1, table);
    inCall.SetInteger(2, field);
    inCall.SetText(3, object.GetName());
    // Tells the caller how to read the rest: 1 for a field, 2 for anything else.
    inCall.SetInteger(4, object.IsField() ? 1 : 2);
    inCall.SetText(5, object.GetFormatString());
    inCall.SetInteger(6, object.GetFormatNumber());
    inCall.SetInteger(7, object.GetFormatNumber2());
    return kDone;
}

static int32_t RecomputeExpressions(const xVergoCall&, xVergoDocument& ioDocument) {
    // The overload with only the document does the work; this command merely gives it a status.
    RecomputeExpressions(ioDocument);
    return kDone;
}

// SetPictureSize has two overloads, and the type of the row's function member picks the one that
// takes the call. Changing that signature would break the row.
static constexpr xVergoCommand kObjectRows[] = {
    {22, "", xVergoCommand::kArea, InsertField},
    {24, "", xVergoCommand::kArea, InsertVariable},
    {60, "iititii", xVergoCommand::kArea, GetSelectedExpression},
    {68, "", xVergoCommand::kArea, SetPictureIndent},
    {69, "", xVergoCommand::kArea, SetPictureSize},
    {70, "iii", xVergoCommand::kArea, GetPictureInfo},
    {71, "", xVergoCommand::kArea, InsertPicture},
    {85, "", xVergoCommand::kArea, RecomputeExpressions},
    {125, "", xVergoCommand::kArea, SetPictureLengths},
    {126, "rrrr", xVergoCommand::kArea, GetPictureLengths},
};
constinit const std::span<const xVergoCommand> kObjectCommands(kObjectRows);
