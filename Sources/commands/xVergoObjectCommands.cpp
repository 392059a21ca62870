// Pictures in the text, and fields and variables of the host.
#include "commands/xVergoCommandResults.h"
#include "commands/xVergoCommands.h"

#include "document/xVergoEditing.h"
#include "document/xVergoGeometry.h"
#include "graphics/VPicture.h"
#include "host/VEngine.h"
#include "text/xVergoTextPictures.h"

using namespace oldpack;

// ---- The selected picture ----

static std::optional<xVergoPictureObject> GetSelectedPicture(const xVergoEngine& inText) {
    return inText.IsPictureSelected() ? GetSelectedTextPictureInfo(inText) : std::nullopt;
}

static int32_t GetPictureInfo(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoEngine& text = ioDocument.GetEngine();
    const auto picture = GetSelectedPicture(text);
    if (!picture) return kNoPicture;
    inCall.SetInteger(1, picture->width);
    inCall.SetInteger(2, picture->height);
    inCall.SetInteger(3, text.GetCurrentProperty(PROP_LEFT_INDENT) + text.GetCurrentProperty(PROP_FIRST_INDENT));
    return kDone;
}

static int32_t SetPictureIndent(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const auto picture = GetSelectedPicture(ioDocument.GetEngine());
    if (!picture) return kNoPicture;
    const int32_t left = inCall.GetInteger(1);
    const int32_t width = GetAreaTextWidth(ioDocument, ioDocument.GetCurrentArea().number);
    if (left < 0 || left >= width - picture->width) return kOutsidePage;
    return SetProperties(ioDocument, {{{PROP_LEFT_INDENT, left}, {PROP_FIRST_INDENT, 0}, {PROP_RIGHT_INDENT, 0}}});
}

static int32_t SetPictureSize(xVergoDocument& ioDocument, int32_t inWidth, int32_t inHeight, int32_t inTooLarge) {
    constexpr int32_t roomBelow = 20;
    if (!GetSelectedPicture(ioDocument.GetEngine())) return kNoPicture;
    const int32_t mostWidth = GetAreaTextWidth(ioDocument, ioDocument.GetCurrentArea().number);
    const int32_t mostHeight = ioDocument.GetParams().GetTextHeight(PlaceCaret(ioDocument).page) - roomBelow;
    if (inWidth < 0 || inWidth > mostWidth || inHeight < 0 || inHeight > mostHeight) return inTooLarge;
    return Edit(ioDocument, [&](xVergoEngine& text) { return SetSelectedTextPictureScale(text, inWidth, inHeight); });
}

static int32_t SetPictureSize(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    return SetPictureSize(ioDocument, inCall.GetInteger(1), inCall.GetInteger(2), kOutsidePage);
}

// The later commands have lengths in the document's unit.
static int32_t SetPictureLengths(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoDocParams& params = ioDocument.GetParams();
    return SetPictureSize(ioDocument, params.ConvertToPoints(inCall.GetReal(1)),
                          params.ConvertToPoints(inCall.GetReal(2)), kPictureTooLarge);
}

static int32_t GetPictureLengths(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const auto picture = GetSelectedPicture(ioDocument.GetEngine());
    if (!picture) return kNoPicture;
    int32_t parameter = 1;
    for (const int32_t length : {picture->width, picture->height, picture->naturalWidth, picture->naturalHeight})
        inCall.SetReal(parameter++, ioDocument.GetParams().FromPoints(length));
    return kDone;
}

static int32_t InsertPicture(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const std::unique_ptr<VImageData> picture = inCall.GetPicture(1);
    if (!picture) return kPictureMissing;
    std::u16string text = StoreTextPicture(*picture);
    if (text.empty()) return kNoMemory;
    const xVergoEngine& engine = ioDocument.GetEngine();
    if (engine.GetSelectionStart() != engine.GetParagraphStart()) text.insert(0, 1, kReturn);
    const int32_t result = InsertCharacters(ioDocument, text + kReturn);
    ioDocument.Redraw();
    return result;
}

// ---- Fields and variables ----

static int32_t RecomputeExpressions(const xVergoCall&, xVergoDocument& ioDocument) {
    RecomputeExpressions(ioDocument);
    ioDocument.InvalidateViews(); // pictures on pages may be others, too
    ioDocument.Redraw();
    return kDone;
}

static constexpr xVergoCommand kCommands[] = {
    {68, "", xVergoCommand::kArea, SetPictureIndent},       {69, "", xVergoCommand::kArea, SetPictureSize},
    {70, "iii", xVergoCommand::kArea, GetPictureInfo},      {71, "", xVergoCommand::kArea, InsertPicture},
    {85, "", xVergoCommand::kArea, RecomputeExpressions},   {125, "", xVergoCommand::kArea, SetPictureLengths},
    {126, "rrrr", xVergoCommand::kArea, GetPictureLengths},
};
constinit const std::span<const xVergoCommand> kObjectCommands(kCommands);
