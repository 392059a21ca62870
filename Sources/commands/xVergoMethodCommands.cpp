// Errors, and the host's methods that are called at errors, events and menu commands.
#include "commands/xVergoCommands.h"

#include "area/xVergoArea.h"
#include "area/xVergoMain.h"
#include "document/xVergoDocument.h"
#include "text/xVergoResults.h"

using namespace oldpack;

// ---- Errors ----

// The code is recorded again, so the error method hears of it once more.
static int32_t GetLastError(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    // Both the answer and the returned status are the code that the document holds, so a caller
    // that looks only at the status of this command sees the same number.
    inCall.AnswerLong(ioDocument.GetLastError());
    return ioDocument.GetLastError();
}

// Needs no area, so the code to describe is parameter 0, the place where the area commands have
// their area. The text goes through a local buffer before it is answered.
static void GetErrorText(const xVergoCall& inCall) {
    VStr<255> text;
    inCall.GetPackage().GetErrorText(inCall.GetInteger(0), text);
    inCall.AnswerText(text);
}

static void SetErrorMethod(const xVergoCall& inCall) {
    inCall.GetPackage().GetErrorMethod().SetName(inCall.GetText(0));
}

static void GetErrorMethod(const xVergoCall& inCall) {
    inCall.AnswerText(inCall.GetPackage().GetErrorMethod().GetName());
    inCall.GetPackage().SetError(kDone);
}

// ---- Menu and tool bar commands ----

// The area's, or those for all areas.
static xVergoMethods& GetMethods(const xVergoCall& inCall) {
    xVergoMain& package = inCall.GetPackage();
    // The cast gives null both when no object has this number and when the object found is not an
    // xVergoArea. In either case the methods of the package are used, and the caller cannot tell
    // from the result which set it got.
    auto* area = dynamic_cast<xVergoArea*>(package.FindArea(inCall.GetLong(0)));
    return area ? area->GetMethods() : package.GetMethods();
}

// Functions of this form return no code, so this one records kDone itself, where SetActionMethod
// returns it.
static void SetActionMethodOfAll(const xVergoCall& inCall) {
    GetMethods(inCall).action.SetName(inCall.GetText(1));
    inCall.GetPackage().SetError(kDone);
}

static int32_t SetActionMethod(const xVergoCall& inCall, xVergoDocument&) {
    GetMethods(inCall).action.SetName(inCall.GetText(1));
    return kDone;
}

// Also does the work for SetCommandMethod, which only adds the code. One body is enough because
// GetMethods picks the area's set or the common one from parameter 0.
static void SetCommandMethodOfAll(const xVergoCall& inCall) { GetMethods(inCall).command.SetName(inCall.GetText(1)); }

static int32_t SetCommandMethod(const xVergoCall& inCall, xVergoDocument&) {
    SetCommandMethodOfAll(inCall);
    return kDone;
}

static void GetCommandMethodOfAll(const xVergoCall& inCall) { inCall.AnswerText(GetMethods(inCall).command.GetName()); }

static int32_t GetCommandMethod(const xVergoCall& inCall, xVergoDocument&) {
    GetCommandMethodOfAll(inCall);
    return kDone;
}

// ---- Events ----

static bool SetEventMethodIn(xVergoEventMethods& ioMethods, const xVergoCall& inCall) {
    const int16_t event = inCall.GetInteger(1);
    // The number is checked before it is used as an index, and false tells the caller that nothing
    // was set.
    if (!xVergoEventMethods::HasEvent(event)) return false;
    ioMethods[event].SetName(inCall.GetText(2));
    return true;
}

// The methods of the latest events can be set but not asked for.
static bool GetEventMethodIn(xVergoEventMethods& inMethods, const xVergoCall& inCall) {
    constexpr int32_t kLastEvent = 10;
    const int16_t event = inCall.GetInteger(1);
    // Event 10 is still answered, while 11 is refused here even if HasEvent knows it.
    if (!xVergoEventMethods::HasEvent(event) || event > kLastEvent) return false;
    // A method that was never named gives no answer, but the event exists, so the result is still
    // true.
    if (const VString& name = inMethods[event].GetName(); !name.IsEmpty()) inCall.AnswerText(name);
    return true;
}

// Areas that only draw have no events.
template <bool (*kAccess)(xVergoEventMethods&, const xVergoCall&)>
static int32_t AccessEventMethod(const xVergoCall& inCall, xVergoDocument&) {
    const VAreaKind kind = inCall.GetPackage().GetObjectKind(inCall.GetLong(0));
    const bool onlyDraws = kind == kOutputArea || kind == kPrintingArea;
    // The condition of the choice is the whole "onlyDraws || kAccess(...)". For an area that only
    // draws, kAccess is therefore not called: nothing is set or answered, and the result is kDone
    // even for an unknown event.
    return onlyDraws || kAccess(GetMethods(inCall).events, inCall) ? kDone : kNoSuchEvent;
}

// Without an area the outcome of kAccess is dropped, so an unknown event changes nothing and no
// code is recorded here.
template <bool (*kAccess)(xVergoEventMethods&, const xVergoCall&)>
static void AccessEventMethodOfAll(const xVergoCall& inCall) {
    kAccess(GetMethods(inCall).events, inCall);
}

// Rows with kNoArea have no function for an area, and rows with kAreaOrAll need both. The template
// argument is all that tells setting (58) from asking (170), so both pass the same checks.
static constexpr xVergoCommand kMethodRows[] = {
    {28, "=A", xVergoCommand::kArea, GetLastError},
    {39, "", xVergoCommand::kNoArea, nullptr, GetErrorText},
    {52, "", xVergoCommand::kNoArea, nullptr, SetErrorMethod},
    {57, "", xVergoCommand::kAreaOrAll, SetActionMethod, SetActionMethodOfAll},
    {58, "", xVergoCommand::kAreaOrAll, AccessEventMethod<SetEventMethodIn>, AccessEventMethodOfAll<SetEventMethodIn>},
    {116, "", xVergoCommand::kAreaOrAll, SetCommandMethod, SetCommandMethodOfAll},
    {170, "", xVergoCommand::kAreaOrAll, AccessEventMethod<GetEventMethodIn>, AccessEventMethodOfAll<GetEventMethodIn>},
    {171, "", xVergoCommand::kAreaOrAll, GetCommandMethod, GetCommandMethodOfAll},
    {172, "", xVergoCommand::kNoArea, nullptr, GetErrorMethod},
};
constinit const std::span<const xVergoCommand> kMethodCommands(kMethodRows);
