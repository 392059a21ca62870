// The numbered properties of the selected text and of the document.
#include "commands/xVergoCommandResults.h"
#include "commands/xVergoCommands.h"

#include "document/xVergoDocumentProperties.h"

using namespace oldpack;

static int32_t GetTextProperty(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoEngine& text = ioDocument.GetEngine();
    const int32_t id = inCall.GetInteger(1);
    // For tabs the number of them stands in for the property's value. GetSelectionProperty then
    // turns this into the value for the caller.
    const int32_t current = id == PROP_TAB ? text.GetCurrentTabCount() : text.GetCurrentProperty(id);
    double value;
    const int32_t result = GetSelectionProperty(ioDocument, id, current, value);
    // The state is asked for only when the property could be read; after an error the parameter is
    // 0.
    inCall.SetInteger(2, !result && text.GetPropertyState(id));
    // Answered even after an error, so GetSelectionProperty has to fill in the value on each of
    // its paths.
    inCall.AnswerReal(value);
    return result;
}

static int32_t SetTextProperty(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    return SetSelectionProperty(ioDocument, inCall.GetInteger(1), inCall.GetReal(2));
}

static int32_t GetTextFont(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    VStr<255> name;
    // The text holds only a font number, which the document's font list turns into the name.
    // SetTextFont goes the other way with FindFont.
    ioDocument.GetFonts().GetFontName(ioDocument.GetEngine().GetCurrentProperty(PROP_FONT), name);
    inCall.SetInteger(1, ioDocument.GetEngine().GetPropertyState(PROP_FONT));
    inCall.AnswerText(name);
    return kDone;
}

static int32_t SetTextFont(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    // 0 means that no font was found for the name. The command then ends before the edit, and the
    // text keeps its font.
    const int32_t font = FindFont(ioDocument, inCall.GetText(1));
    if (!font) return kFontNotInstalled;
    return Edit(ioDocument, [&](xVergoEngine& text) { return text.ApplyProperty(PROP_FONT, font); });
}

static int32_t GetDocumentProperty(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    double value;
    // With the document as first argument this calls the overload that does the reading, not this
    // command again.
    const int32_t result = GetDocumentProperty(ioDocument, inCall.GetInteger(1), value);
    inCall.AnswerReal(value);
    return result;
}

static int32_t SetDocumentProperty(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    // The value goes on as a real number, whatever the property is, and the code that comes back
    // becomes the status.
    const int32_t result = SetDocumentProperty(ioDocument, inCall.GetInteger(1), inCall.GetReal(2));
    if (result) return result;
    return kDone;
}

// Get and set stand in pairs, for properties, fonts and the document. All need an area, so no row
// has a second function.
static constexpr xVergoCommand kPropertyRows[] = {
    {102, "-i=r", xVergoCommand::kArea, GetTextProperty},   {103, "", xVergoCommand::kArea, SetTextProperty},
    {104, "i", xVergoCommand::kArea, GetTextFont},          {105, "", xVergoCommand::kArea, SetTextFont},
    {108, "=r", xVergoCommand::kArea, GetDocumentProperty}, {109, "", xVergoCommand::kArea, SetDocumentProperty},
};
constinit const std::span<const xVergoCommand> kPropertyCommands(kPropertyRows);
