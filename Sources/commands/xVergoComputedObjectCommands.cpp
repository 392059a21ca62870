// Page numbers, dates, links and expressions in the text. What is read is the object that the selection begins with.
#include "commands/xVergoCommandResults.h"
#include "commands/xVergoCommands.h"

#include "text/xVergoObjects.h"

using namespace oldpack;

// ---- Dates and page numbers ----

static int32_t InsertDateTime(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    constexpr uint8_t dateFormats = 8, timeFormats = 6;
    // The narrowing makes negative numbers large, so one comparison refuses them as well: -1
    // becomes 255, which is past both limits.
    const auto dateFormat = uint8_t(inCall.GetInteger(1)), timeFormat = uint8_t(inCall.GetInteger(2));
    if (dateFormat >= dateFormats) return kBadDateFormat;
    if (timeFormat >= timeFormats) return kOutOfRange;
    VDate date;
    VHour time;
    date.FromToday();
    time.FromNow();
    // Both formats travel in one number, the time in the high byte and the date in the low one:
    // time 2 and date 3 give 0x0203. GetDateTimeFormat takes them apart in the same way.
    return InsertObject(ioDocument, MakeDateTime(date, time, uint16_t(timeFormat << 8 | dateFormat)));
}

static int32_t GetDateTimeFormat(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    uint16_t format;
    // When no date is selected, both parameters keep the -1 from Preset, which is how the program
    // can tell; the code is still kDone.
    if (!GetSelectedDateFormat(ioDocument.GetEngine(), format)) return kDone;
    inCall.SetInteger(1, format & 0xFF);
    inCall.SetInteger(2, format >> 8);
    return kDone;
}

constexpr uint32_t kPageNumberStyle = 15;

static int32_t InsertPageNumber(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    constexpr uint32_t lastStyle = 4;
    // The low four bits are the style, the same mask that GetPageNumberFormat reads with. They can
    // hold up to 15 but styles end at 4, so -1 becomes 15 and is refused.
    const uint32_t style = uint32_t(inCall.GetInteger(1)) & kPageNumberStyle;
    if (style > lastStyle) return kNoSuchPageNumber;
    // The page count flag shares the number with the style, so it must lie outside the style's
    // bits for the two to be read back apart.
    const uint32_t format = style | (inCall.GetFlag(2) ? kPageCountFlag : 0);
    return InsertObject(ioDocument, MakePageNumber(format));
}

static int32_t GetPageNumberFormat(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    uint32_t format;
    if (!GetSelectedPageNumberFormat(ioDocument.GetEngine(), format)) return kDone;
    inCall.SetInteger(1, int32_t(format & kPageNumberStyle));
    inCall.SetInteger(2, (format & kPageCountFlag) != 0);
    return kDone;
}

// ---- Links ----

static int32_t InsertHyperlink(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    xVergoHyperlink link;
    const int32_t kind = inCall.GetInteger(1);
    // A number outside the known kinds is no error: the link keeps the kind it was constructed
    // with, and the rest is filled in as usual.
    if (kind >= xVergoHyperlink::kMethod && kind <= xVergoHyperlink::kDocument)
        link.SetKind(xVergoHyperlink::Kind(kind));
    link.SetFlag(inCall.GetFlag(2));
    link.SetTarget(inCall.GetText(3));
    link.SetLabel(inCall.GetText(4));
    link.SetParameter(inCall.GetLong(5));
    // The arguments pick the function that takes an engine and a link, not this one again.
    return Edit(ioDocument, [&](xVergoEngine& text) { return ::InsertHyperlink(text, link); });
}

static int32_t GetHyperlink(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    xVergoHyperlink link;
    // The parameters then keep their presets from "Iittl": kind -1, flag 0, two empty texts and 0.
    if (!GetSelectedHyperlink(ioDocument.GetEngine(), link)) return kNoMemory; // which stands for "none" here
    inCall.SetInteger(1, link.GetKind());
    inCall.SetInteger(2, link.GetFlag());
    inCall.SetText(3, link.GetTarget());
    inCall.SetText(4, link.GetLabel());
    inCall.SetLong(5, link.GetParameter());
    return kDone;
}

// ---- Expressions ----

template <uint16_t kTag>
static int32_t InsertExpression(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    // The tag is fixed when the template is instantiated, so the table can hold HTML and RTF as
    // two plain functions with the same body.
    return InsertObject(ioDocument, MakeObjectExpression(kTag, inCall.GetText(1)));
}

template <uint16_t kTag>
static int32_t GetExpression(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    VText expression;
    // The result of the search is not looked at. The text starts empty and is answered in either
    // case, and the code is kDone.
    GetSelectedObjectExpression(ioDocument.GetEngine(), kTag, expression);
    inCall.AnswerText(expression);
    return kDone;
}

static constexpr xVergoCommand kComputedObjectRows[] = {
    {117, "", xVergoCommand::kArea, GetExpression<kRTFObject>},
    {118, "", xVergoCommand::kArea, GetExpression<kHTMLObject>},
    {120, "", xVergoCommand::kArea, InsertDateTime},
    {135, "", xVergoCommand::kArea, InsertPageNumber},
    {147, "", xVergoCommand::kArea, InsertHyperlink},
    {156, "", xVergoCommand::kArea, InsertExpression<kHTMLObject>},
    {166, "II", xVergoCommand::kArea, GetDateTimeFormat},
    {167, "II", xVergoCommand::kArea, GetPageNumberFormat},
    {168, "", xVergoCommand::kArea, InsertExpression<kRTFObject>},
    {169, "Iittl", xVergoCommand::kArea, GetHyperlink},
};
constinit const std::span<const xVergoCommand> kComputedObjectCommands(kComputedObjectRows);
