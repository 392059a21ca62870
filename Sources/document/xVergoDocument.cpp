/*
 * Holds a document together: it owns the contents, replaces them as a whole, and keeps lines and
 * pages in step with text and parameters. Changes are bracketed by updates, and the outermost end
 * of one lays out what has changed; a change of parameters outside an update is laid out at once.
 * Lines come before pages, since pages are made from lines. Long layouts run as work that the user
 * may stop, in which case the change is taken back. A body without a view isn't laid out until it
 * is needed.
 */
#include "document/xVergoDocument.h"

#include "document/xVergoGeometry.h"
#include "document/xVergoHostReference.h"
#include "document/xVergoPrintSettings.h"
#include "system/VFile.h"
#include "system/VMemResFile.h"
#include "text/xVergoResources.h"

#include <algorithm>

using namespace oldpack;

// Shared by all documents made without an owner, so that fOwner refers to something in any case.
static xVergoOwner gNoOwner;

xVergoDocument::xVergoDocument(xVergoOwner* inOwner)
    : fOwner(inOwner ? *inOwner : gNoOwner), fPrintSession(std::make_unique<VPrintSession>()), fUndo(*this),
      fContents(std::make_unique<xVergoContents>(*this, static_cast<xVergoTextOwner&>(*this), fUndo, nullptr)),
      fWork(fOwner) {
    // Without an owner no undo is recorded.
    if (!inOwner) fUndo.Suspend();
    // The paper has to be known before the parameters are reset to it, and the parameters before
    // anything is measured.
    ApplyPrintSettings(*this, true, false);
    fContents->params.Reset(); // to that paper
    UpdateMeasuring();
}

xVergoDocument::~xVergoDocument() = default;

// ---- Its contents ----

std::unique_ptr<xVergoContents> xVergoDocument::RenewContents() {
    auto contents =
        std::make_unique<xVergoContents>(*this, static_cast<xVergoTextOwner&>(*this), fUndo, fContents.get());
    // From here on contents holds the old ones. What belongs to them but lives in the document,
    // such as undo history, print settings and version, is packed in with them, so that PutBack
    // can restore all of it.
    std::swap(contents, fContents);
    contents->history = fUndo.Take();
    contents->printSettings = *fPrintSession;
    contents->version = fFiling.BeginContents();
    UpdateMeasuring();
    return contents;
}

void xVergoDocument::PutBack(std::unique_ptr<xVergoContents> inContents) {
    // After the swap inContents holds the ones to be given up. They are retired rather than
    // deleted, as callers may still be working with them.
    std::swap(inContents, fContents);
    xVergoContents::Retire(std::move(inContents));
    static_cast<VPrintSession_Root&>(*fPrintSession) = fContents->printSettings;
    fUndo.PutBack(std::move(fContents->history));
    fFiling.ReturnTo(fContents->version);
    fPresentation.InvalidateViews();
}

void xVergoDocument::MakeEmpty() {
    // The old contents are retired at once, so this can't be undone with PutBack.
    xVergoContents::Retire(RenewContents());
    fFiling.SetFile(nullptr, false);
}

void xVergoDocument::MakeStandIn() {
    MakeEmpty();
    fFiling.MarkStandIn();
}

// ---- Its container ----

std::vector<uint8_t> xVergoDocument::SaveContainer() {
    // Any result but 0 from Save is a failure and gives an empty image. The bytes are copied while
    // the block is locked, so the caller's copy doesn't depend on it.
    if (fContents->container->Save()) return {};
    const VBlockLock image(fContents->containerBlock);
    return {image.Bytes().begin(), image.Bytes().end()};
}

bool xVergoDocument::LoadContainer(std::span<const uint8_t> inImage) {
    // The size is cut to 32 bits below, so a longer image is refused here.
    if (inImage.size() > UINT32_MAX) return false;
    const VBlockID block = gMemory->NewHandleFromData(inImage.data(), uint32_t(inImage.size()));
    if (!block) return false;
    auto container = std::make_unique<VMemResFile>(block, false);
    if (!container->IsOpen()) {
        // The file is closed before the block it lies over goes. Until SetContainer takes both,
        // the document keeps its present container.
        container = nullptr;
        gMemory->DisposeHandle(block);
        return false;
    }
    fContents->SetContainer(block, std::move(container));
    return true;
}

// ---- The current text ----

int32_t xVergoDocument::PairFor(int32_t inPage) const {
    // The distance from the default pair to the pair for this page, to be added to a default
    // area's number. A special first page goes before left and right.
    if (GetParams().IsFirstPageSpecial(inPage)) return kFirstHeader - kDefaultHeader;
    return GetParams().UsesLeftPageArea(inPage) ? kLeftHeader - kDefaultHeader : 0;
}

int32_t xVergoDocument::GetFirstPageOf(xVergoAreaNumber inNumber) const {
    // Pages count from 0. Left pages begin at 1. The default areas begin at 0, or at 1 after a
    // special first page; if left and right differ as well, page 1 is a left one, and they begin
    // at 2.
    if (inNumber == kLeftHeader || inNumber == kLeftFooter) return 1;
    if (inNumber > kDefaultFooter || !GetParams().firstPageSpecial) return 0;
    return GetParams().leftRightDifferent ? 2 : 1;
}

void xVergoDocument::SetCurrentArea(xVergoAreaNumber inNumber, int32_t inPage) {
    fContents->currentArea = fContents->areas[size_t(inNumber)].get();
    // A negative page stands for the first one that shows the area. For the body the page is left
    // as it was.
    if (inNumber != kBody) fContents->currentAreaPage = inPage >= 0 ? inPage : GetFirstPageOf(inNumber);
}

bool xVergoDocument::IsCurrentAreaShown() const {
    if (IsBodyCurrent()) return true;
    // Areas from kFirstHeader on belong to the first page's zones. A header or footer is seen in
    // page view alone, and just while its zone is shown.
    const xVergoPageZones& zones = GetParams().GetZones(fContents->currentArea->number >= kFirstHeader);
    return GetParams().viewMode == xVergoDocParams::kPageView &&
           (IsHeaderCurrent() ? zones.hasHeader : zones.hasFooter);
}

// ---- Laying out ----

void xVergoDocument::EndUpdate() {
    const bool wasStoppable = fWork.SetStoppable(false); // what is done is done
    // Inner updates merely count down. The count drops after the layout, so that the document
    // still counts as being in an update meanwhile.
    if (fUpdates == 1) LayOut();
    fWork.SetStoppable(wasStoppable);
    fUpdates--;
}

// What a program does isn't for its user to take back.
int32_t xVergoDocument::LayOutOrUndo() {
    // Applies to the outermost update alone, outside a command and with something to take back.
    // Otherwise the layout is left to EndUpdate.
    if (fUpdates != 1 || IsInCommand() || !fUndo.CanUndo()) return kDone;
    const int32_t result = fWork.Run([this] { return LayOut(), kDone; });
    if (!result) return kDone;
    // The work was stopped, so the change that called for it is retracted, and the caller gets the
    // reason.
    fUndo.Retract();
    return result;
}

VProgressCallBack xVergoDocument::NewLayoutProgress(const xVergoTextArea& inArea, int32_t inSize) {
    constexpr int32_t shortest = 512, longest = 1 << 16;
    if (inArea.number != kBody) return nullptr;
    // More than 512 changed units show progress from the start. A smaller change begins silently,
    // and shows it if the layout runs on past 65536 units; the lambda is mutable because it keeps
    // the progress it has opened.
    if (inSize > shortest) return fWork.NewProgress(kLayoutProgress, inSize);
    return [this, size = inArea.engine.GetDataSize(), show = VProgressCallBack()](int32_t inDone) mutable {
        if (!show && inDone > longest)
            show = fWork.NewProgress(kLayoutProgress, size); // all that follows has changed its look
        if (show) show(inDone);
    };
}

void xVergoDocument::LayOut() {
    fPresentation.Touch();
    // New measures affect every line, so updating single changes would be wasted; this rebuilds
    // lines and pages together.
    if (fContents->dueLayout == xVergoDocParams::kOtherLines) return UpdateMeasuring();
    fPresentation.MarkShownSelection();
    // Remembered to find out below whether the changes have added or removed pages.
    const int32_t pages = fContents->pages.GetPageCount();
    for (const auto& area : fContents->areas) {
        if (area->number == kBody && fContents->bodyIsDue) continue;
        const xVergoLines::Change change = area->lines.Update(NewLayoutProgress(*area, area->lines.GetChangedSize()));
        if (!change.inserted && !change.removed) continue;
        if (area->number != kBody) {
            fPresentation.InvalidateViews(); // it stands on several pages
            continue;
        }
        // The pages take in the changed lines before the views are told, so that the change is
        // marked against the new pages.
        fContents->pages.Update(change);
        fPresentation.MarkChange(change);
    }
    if (fContents->pages.GetPageCount() != pages) {
        fPresentation.InvalidateViews(); // any page may show how many there are
        fContents->picturesInPage.DeselectUnseen();
    }
    // Paginating afresh comes last, when the lines are up to date.
    if (fContents->dueLayout == xVergoDocParams::kOtherPages) UpdatePages();
}

void xVergoDocument::UpdateMeasuring() {
    UpdateAllAreas();
    UpdatePages();
}

// The body of a document that nobody sees waits until somebody asks for it.
void xVergoDocument::UpdateAllAreas() {
    // While the body is due, layout and pagination pass it over; headers and footers are rebuilt
    // in any case.
    fContents->bodyIsDue = !fPresentation.HasViews();
    for (const auto& area : fContents->areas)
        if (area->number != kBody || !fContents->bodyIsDue)
            area->lines.Rebuild(NewLayoutProgress(*area, area->engine.GetDataSize()));
}

void xVergoDocument::UpdatePages() {
    // Nothing is due any more. This is reached after the lines are done, so work stopped in them
    // leaves the mark standing.
    fContents->dueLayout = xVergoDocParams::kSameLayout;
    if (!fContents->bodyIsDue) fContents->pages.Paginate(0);
    fPresentation.InvalidateViews();
}

// ---- The page ----

void xVergoDocument::LayOutParams(const xVergoDocParams& inBefore) {
    try {
        // UpdateMeasuring does the pages too and clears the mark, so the second test then fails.
        if (fContents->dueLayout == xVergoDocParams::kOtherLines) UpdateMeasuring();
        if (fContents->dueLayout == xVergoDocParams::kOtherPages) UpdatePages();
    } catch (const xVergoLongWork::Stopped&) {
        // Stopped work brings the old parameters back, and the exception goes on to whoever
        // started the work.
        fContents->params = inBefore;
        fContents->dueLayout = xVergoDocParams::kSameLayout;
        throw;
    }
}

bool xVergoDocument::ParamsChanged(const xVergoDocParams& inBefore) {
    if (GetParams() == inBefore) return false;
    // The larger of the two is kept, so several changes in one update end in the most thorough
    // layout that any of them needs. This relies on the order of the Layout values.
    fContents->dueLayout = std::max(fContents->dueLayout, GetParams().GetLayoutChange(inBefore));
    // Within an update the layout waits for its end. In a command, or in work that can already be
    // stopped, a stop passes to the outer level; otherwise the work is run here, and a stop gives
    // false, as if nothing had changed.
    if (!IsInUpdate()) {
        if (IsInCommand() || fWork.IsStoppable())
            LayOutParams(inBefore);
        else if (fWork.Run([&] { return LayOutParams(inBefore), kDone; }))
            return false;
    }
    const bool hasOtherZones = GetParams().firstPageSpecial != inBefore.firstPageSpecial ||
                               GetParams().leftRightDifferent != inBefore.leftRightDifferent;
    if (GetParams().viewMode != inBefore.viewMode && GetParams().viewMode == xVergoDocParams::kNormalView)
        fContents->picturesInPage.Deselect();
    // The current area may have lost its place on the page, and typing must not go into something
    // unseen.
    if (hasOtherZones || !IsCurrentAreaShown()) SelectBodyArea();
    return true;
}

void xVergoDocument::SetDisplayMode(xVergoDocParams::ViewMode inMode) {
    if (ChangeParams([&](xVergoDocParams& p) { p.viewMode = inMode; })) fFiling.SetModified(true);
}

void xVergoDocument::SetZoom(double inZoom) {
    // Unlike the view mode, the zoom doesn't mark the document as modified.
    if (VCHECK(inZoom >= 0.25 && inZoom <= 5)) ChangeParams([&](xVergoDocParams& p) { p.zoom = inZoom; });
}

void xVergoDocument::SetZoneShown(bool inHeader, bool inFirstPage, bool inShow) {
    const bool isNew = ChangeParams([&](xVergoDocParams& p) {
        xVergoPageZones& zones = p.GetZones(inFirstPage);
        int32_t& margin = inHeader ? zones.topMargin : zones.bottomMargin;
        (inHeader ? zones.hasHeader : zones.hasFooter) = inShow;
        // Makes room for the zone but never narrows the margin: with a body top of 72, a margin of
        // 50 becomes 72 and one of 90 stays. Hiding the zone leaves the margin alone.
        if (inShow) margin = std::max(margin, inHeader ? zones.headerBodyTop : zones.footerBodyBottom);
    });
    if (isNew) fFiling.SetModified(true);
}

// The page with the caret decides whether the first page's zone or the usual one is meant.
void xVergoDocument::ShowHeader(bool inShow) { SetZoneShown(true, IsCaretOnSpecialPage(*this), inShow); }
void xVergoDocument::ShowFooter(bool inShow) { SetZoneShown(false, IsCaretOnSpecialPage(*this), inShow); }

int32_t xVergoDocument::GetLetterReach() const {
    int32_t reach = 0;
    for (const auto& area : fContents->areas) reach = std::max(reach, area->lines.GetLetterReach());
    return reach;
}

int32_t xVergoDocument::SelectAreaByNumber(int32_t inNumber) {
    if (inNumber == kBody) {
        SelectBodyArea();
        return kDone;
    }
    if (inNumber < kBody || inNumber >= kAreaCount) return kNoSuchTextArea;
    const auto number = xVergoAreaNumber(inNumber);
    const bool first = number == kFirstHeader || number == kFirstFooter;
    const bool left = number == kLeftHeader || number == kLeftFooter;
    // First and left areas can be selected just while the parameters use them.
    if ((first && !GetParams().firstPageSpecial) || (left && !GetParams().leftRightDifferent) ||
        GetFirstPageOf(number) > GetPages().GetPageCount())
        return kNoSuchTextArea;
    // View and zone come first, since changing them may select the body; the area wanted is
    // therefore set last.
    SetDisplayMode(xVergoDocParams::kPageView);
    SetZoneShown(IsHeader(number), first, true);
    SetCurrentArea(number);
    return kDone;
}

// ---- What its texts ask ----

std::unique_ptr<xVergoExpression> xVergoDocument::LoadExpression(std::span<const uint8_t> inSaved, bool) {
    auto reference = std::make_unique<xVergoHostReference>(inSaved); // which tells its order itself
    if (reference->object.IsEmpty()) return nullptr;
    return reference;
}

int32_t xVergoDocument::GetPageNumber(const xVergoEngine& inText, int32_t inPosition, bool inCount) const {
    // The count of pages is told as it is, without the number of the first page.
    if (inCount) return GetPages().GetPageCount();
    // inText has to be the engine of one of the areas. The body is the first of them and finds the
    // page from the position; the current header or footer uses the page it is edited on, and
    // others the first page that shows them.
    const auto area = std::ranges::find_if(fContents->areas, [&](const auto& a) { return &a->engine == &inText; });
    const int32_t page = area == fContents->areas.begin()        ? GetPages().FindPageOfLine(inPosition).page
                         : area->get() == fContents->currentArea ? fContents->currentAreaPage
                                                                 : GetFirstPageOf((*area)->number);
    // Pages count from 0 inside: page 2 is told as 3 if the first one has number 1.
    return page + GetParams().firstPageNumber;
}

void xVergoDocument::ShowAlert(xVergoAlert inAlert) { ShowPlugInAlert(inAlert); }

void xVergoDocument::BeginUndo(xVergoEngine& ioPlace) {
    // An area that is already current is left alone, as selecting it again would send it back to
    // its first page.
    for (const auto& area : fContents->areas)
        if (&area->engine == &ioPlace && area.get() != fContents->currentArea) SetCurrentArea(area->number);
    fContents->picturesInPage.Deselect(); // for the text to be seen
    BeginUpdate();
}

void xVergoDocument::EndUndo(xVergoEngine& ioText) {
    // Closes the update that BeginUndo has opened. The layout comes first, then the check whether
    // the area can still be seen.
    EndUpdate();
    if (!IsCurrentAreaShown()) SelectBodyArea();
}

// ---- Pictures ----

int64_t xVergoDocument::GetPictureCacheSize() const {
    int64_t size = 0;
    for (const auto& area : fContents->areas) size += area->engine.GetPictureCacheSize();
    return size;
}

void xVergoDocument::ClearPictureCaches() {
    for (const auto& area : fContents->areas) area->engine.ClearPictureCache();
}
