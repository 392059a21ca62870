/*
 * Lets the user make a hyperlink or change the selected one. EditHyperlink reads the link from the
 * text, or starts a new one from the selected text, runs the dialog on it and writes the result
 * back. Meanwhile fLink holds the label, flag, parameter and kind, and fTargets an address for
 * each kind; events store into them and LoadValues shows them again. GetHyperlink joins the two,
 * so the target inside fLink is out of date until then.
 */
#include "dialogs/xVergoHyperlinkDialog.h"

#include "dialogs/xVergoDialogCommands.h"
#include "document/xVergoWriting.h"
#include "system/VFile.h"
#include "system/VResourceFile.h"
#include "system/VSystem.h"
#include "text/xVergoObjects.h"
#include "text/xVergoResources.h"
#include "text/xVergoTextExtraction.h"

#include <algorithm>

using namespace oldpack;

using Link = xVergoHyperlink;

static constexpr std::u16string_view kWebStart = u"http://www."; // of an address that is still to be typed

xVergoHyperlinkDialog::xVergoHyperlinkDialog(xVergoDocument& ioDocument, const Link& inLink)
    : xVergoDocumentDialog(ioDocument, "vgHyperLink"), fLink(inLink) {
    // The kind is settled first, since the next line uses it as an index into fTargets.
    if (fLink.GetKind() == Link::kNone) fLink.SetKind(Link::kMethod);
    fTargets[size_t(fLink.GetKind())] = fLink.GetTarget();
    if (fTargets[Link::kURL].IsEmpty()) fTargets[Link::kURL] = VText(kWebStart);
}

// An address that was copied has its own start, and is pasted behind the one that is there.
static std::u16string DropWebStart(std::u16string inAddress) {
    if (!inAddress.starts_with(kWebStart)) return inAddress;
    const std::u16string rest = inAddress.substr(kWebStart.size());
    const size_t scheme = rest.find(u"://");
    const bool isWhole = scheme != rest.npos && scheme == rest.find_first_of(u".:/?#");
    // With nothing typed behind the start the result is empty, and EditHyperlink takes the link as
    // one without an address.
    if (rest.empty() || isWhole || rest.starts_with(u"mailto:")) return rest;
    return rest.starts_with(u"www.") ? u"http://" + rest : inAddress;
}

Link xVergoHyperlinkDialog::GetHyperlink() const {
    Link link = fLink;
    link.SetTarget(VText(DropWebStart(fTargets[size_t(link.GetKind())].CreateCFString())));
    return link;
}

bool xVergoHyperlinkDialog::LoadValues() {
    const VText none;
    for (size_t kind = 0; kind < kKinds.size(); kind++) {
        const bool isChosen = kind == size_t(fLink.GetKind());
        SetObjectLong(kKinds[kind], isChosen);
        // Only the chosen kind shows its address. The others look empty but stay in fTargets, and
        // come back when their button is chosen.
        SetObjectText(kTargets[kind], isChosen ? fTargets[kind] : none);
        SetObjectEnabled(kTargets[kind], isChosen);
    }
    const bool isMethod = fLink.GetKind() == Link::kMethod;
    ShowCount("vRef", isMethod ? fLink.GetParameter() : 0);
    SetObjectEnabled("vRef", isMethod);
    SetObjectEnabled("butLocate", fLink.GetKind() == Link::kDocument);
    SetObjectText("vTitle", fLink.GetLabel());
    SetObjectLong("vURLstyle", fLink.GetFlag());
    return true;
}

void xVergoHyperlinkDialog::ObjectEvent(std::string_view inName, int32_t) {
    VText text;
    for (size_t kind = 0; kind < kKinds.size(); kind++) {
        if (inName == kTargets[kind]) GetObjectText(inName, fTargets[kind]);
        if (inName != kKinds[kind]) continue;
        fLink.SetKind(Link::Kind(kind));
        LoadValues();
    }
    if (inName == "vRef") fLink.SetParameter(GetObjectLong(inName));
    if (inName == "vURLstyle") fLink.SetFlag(GetObjectLong(inName) != 0);
    if (inName == "butLocate") Locate();
    if (inName != "vTitle") return;
    GetObjectText(inName, text);
    fLink.SetLabel(text);
}

void xVergoHyperlinkDialog::Locate() {
    VCode kind;
    const std::unique_ptr<VFile> file = gSystem->SelectFileToOpen(*gPlugInResFile, GetResourceBase(), kind);
    if (!file) return;
    fTargets[Link::kDocument] = file->GetPathText();
    fLink.SetFileType(kind);
    LoadValues();
}

// A new link takes the place of the selected text, and shows that. It stands in one paragraph, which doesn't end in it.
static void TakeSelectedText(xVergoEngine& ioText, Link& ioLink) {
    // The last character is the return, so a selection from 10 to 15 becomes 10 to 14 and the
    // paragraph keeps its end.
    if (ioText.HasRangeSelected() && ioText.SelectionEndsParagraph())
        ioText.Select(ioText.GetSelectionStart(), ioText.GetSelectionEnd() - 1);
    VText text;
    WritePlainText(ioText, text, true, false);
    std::u16string label = text.CreateCFString();
    std::ranges::replace(label, kReturn, u' ');
    ioLink.SetLabel(VText(label));
}

int32_t EditHyperlink(xVergoDocument& ioDocument) {
    Link link;
    xVergoEngine& engine = ioDocument.GetEngine();
    const bool isLink = GetSelectedHyperlink(engine, link);
    if (!isLink) TakeSelectedText(engine, link);
    xVergoHyperlinkDialog dialog(ioDocument, link);
    if (!dialog.RunCommand()) return kDone;
    link = dialog.GetHyperlink();
    const bool isPlain = link.GetTarget().IsBlank(); // without an address
    // An existing link whose address was emptied goes on, to become plain text with its label.
    if (isPlain && !isLink) return kDone;
    if (isLink)
        engine.Select(engine.GetSelectionStart(), engine.GetSelectionStart() + 1); // alone, or a caret before it
    const StRoomToWrite room(ioDocument);
    if (isPlain) return InsertCharacters(ioDocument, ConvertTextToData(link.GetLabel().CreateCFString()));
    return Edit(ioDocument, [&](xVergoEngine& text) { return InsertHyperlink(text, link); });
}
