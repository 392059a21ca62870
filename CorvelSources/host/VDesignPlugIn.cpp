/*
 * Stands in for a plug-in area while a form is being designed: it answers the host's events, runs
 * the properties dialog and draws a labelled box. HandleAreaEvent takes in the saved data and
 * writes its answers back into the event record. GetState compares the fields that the plug-in
 * accepts with the one the area is bound to, and the result decides the wording and the colour of
 * the label.
 */
#include "host/VDesignPlugIn.h"

#include "graphics/VIcon.h"
#include "graphics/VPainter.h"
#include "host/VEngine.h"

namespace oldpack {

constexpr int16_t kStateMessages = 11000;

void VPlugInProperties::Run() {
    VText text;
    gPlugInResFile->GetNamedString(text, VStr<15>("NoProperties"), 0);
    gEngine->Alert(text);
}

void VDesignPlugIn::HandleAreaEvent(QoAreaBlock& ioBlock) {
    QoEventRecord& event = *ioBlock.event;
    switch (event.what) {
    case kQoOpenDesign: return InitArea(GetSavedData(event));
    // A draw event brings saved data along, so the area is set up anew before it is drawn; a
    // reload draws with what is there.
    case kQoDrawDesign: InitArea(GetSavedData(event)); [[fallthrough]];
    case kQoReload:
        Draw(ioBlock);
        event.message = kQoDrawn;
        return;
    case kQoHasProperties:
    case kQoHasOwnProperties:
        // Without support for a saved state the message stays unchanged, which leaves the question
        // unanswered.
        if (GetDocMgr().AcceptsSavedState()) event.message = kQoHasProperties;
        return;
    case kQoEditProperties:
    case kQoEditOwnProperties: return EditProperties(event);
    case kQoDisposeProperties:
    case kQoDisposeOwnProperties:
        if (event.savedState && GetDocMgr().AcceptsSavedState())
            platform::DisposeHandle(std::exchange(event.savedState->data, 0));
        return;
    }
}

void VDesignPlugIn::EditProperties(QoEventRecord& ioEvent) {
    if (!ioEvent.savedState || !GetDocMgr().AcceptsSavedState()) return;
    const std::unique_ptr<VPlugInProperties> properties = CreateProperties();
    properties->Run();
    platform::Buffer result = properties->TakeResult();
    // The host gets the result as a handle of its own. An empty result gives 0, and then modifiers
    // doesn't say kQoReady.
    ioEvent.savedState->data = result.Size() ? platform::AdoptBuffer(std::move(result)) : 0;
    ioEvent.modifiers = ioEvent.savedState->data ? kQoReady : 0;
}

// The order of the State values counts: BuildLabel tests for kUnbound and above, Draw for kBound
// and below, and the value also selects the message in the string list kStateMessages.
VDesignPlugIn::State VDesignPlugIn::GetState() {
    const VPlugInDocMgr& manager = GetDocMgr();
    const bool pictures = manager.AcceptsPictureField(), blobs = manager.AcceptsBlobField();
    if (!pictures && !blobs) return kNoFields;
    // No field is bound yet; the state tells which kinds would do.
    if (!manager.GetField()) return pictures && blobs ? kUnbound : pictures ? kUnboundPicture : kUnboundBlob;
    if (manager.AcceptsField(gEngine->GetFieldType(fTable, manager.GetField()))) return kBound;
    return pictures && blobs ? kNeedsAnyField : pictures ? kNeedsPictureField : kNeedsBlobField;
}

// Puts together the object's name, the kind of area and the state's message, whose "$" gives way
// to the field's name. An unbound area has no field, so its object name with "_" stands there:
// "Area" gives "Area_".
void VDesignPlugIn::BuildLabel(VString& outLabel) {
    outLabel.ClearText(false);
    if (!fIsTiedToField) outLabel.AppendUniChar(u'◊');
    outLabel.AppendString(fObjectName);
    const State state = GetState();
    if (state == kNoFields) return;

    VText part, field;
    GetAreaKindName(part);
    outLabel.AppendUniChars(u": ", 2);
    outLabel.AppendString(part);
    gPlugInResFile->GetString(part, kStateMessages, state);
    outLabel.AppendString(part);
    if (state >= kUnbound) {
        field.FromString(fObjectName);
        field.AppendUniChar(u'_');
    } else {
        gEngine->GetFieldName(field, fTable, GetDocMgr().GetField());
    }
    outLabel.ReplaceAll(VStr<1>("$"), field, 1, 1);
}

void VDesignPlugIn::Draw(const QoAreaBlock& inBlock) {
    const std::unique_ptr<VPainter> painter = NewPainter(inBlock);
    if (!painter) return;
    constexpr int32_t margin = 3;
    const VRect bounds = BoundsIn(inBlock);
    painter->DrawFramedTextBox(kEditFieldElement, kNormalState, 0, 0, bounds.width, bounds.height);
    // Held at 0, as an area narrower than both margins would give a negative size.
    VRect text(margin, margin, std::max(bounds.width - 2 * margin, 0), std::max(bounds.height - 2 * margin, 0));
    VIcon icon(GetInterfaceID());
    icon.SetPosition(margin, margin);
    painter->DrawIcon(icon, kPlainIcon);
    // The text starts a margin after the icon: an icon 16 wide ends at 19, so used is 19 and the
    // text begins at 22. The limit keeps the remaining width from going below 0.
    const int32_t used = std::min(icon.GetRight() + margin - text.left, text.width);
    text.SetBounds(text.left + used, text.top, text.width - used, text.height);

    VText label;
    BuildLabel(label);
    painter->SetFont(kMenuFont);
    // States above kBound, where a field is missing or of the wrong kind, stand out in another
    // colour.
    painter->SetTextColor(GetState() <= kBound ? kTextColor : 11);
    painter->DrawTextInRect(label, kAtLeft, kAtTop, text, false);
}

} // namespace oldpack
