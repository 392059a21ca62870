#include "document/xVergoDocument.h"

#include "Platform/desktop/Events.h"
#include "Platform/text/Fonts.h"
#include "document/xVergoGeometry.h"
#include "document/xVergoHostReference.h"
#include "document/xVergoPrintSettings.h"
#include "host/VEngine.h"
#include "system/VFile.h"
#include "system/VMemResFile.h"
#include "system/VPrinting.h"
#include "system/VSystem.h"
#include "text/xVergoResources.h"

#include <algorithm>

using namespace oldpack;

static VStr<63> GetDefaultFont() {
    VStr<63> name;
    gPlugInResFile->GetString(name, GetResourceBase(), 0);
    if (gSystem->GetFontNames().Find(name) < 1) gSystem->GetFontName(platform::kApplicationFont, name);
    return name;
}

xVergoDocument::Areas xVergoDocument::MakeAreas() {
    Areas areas;
    xVergoTextOwner& owner = *this;
    for (int32_t i = 0; i < kAreaCount; i++)
        areas[size_t(i)] = std::make_unique<xVergoTextArea>(
            xVergoAreaNumber(i), xVergoLayoutSettings{fParams, fFonts, i == kBody}, owner, fUndo);
    return areas;
}

static xVergoOwner gNoOwner;

xVergoDocument::xVergoDocument(xVergoOwner* inOwner)
    : fOwner(inOwner ? *inOwner : gNoOwner), fFonts(GetDefaultFont()), fStyleSheets(fContainer, fFonts),
      fPicturesInPage(*this), fUndo(*this), fAreas(MakeAreas()), fPages(fParams, fAreas[kBody]->lines),
      fCurArea(fAreas[kBody].get()) {
    fPrintSession = std::make_unique<VPrintSession>();
    if (!inOwner) fUndo.Suspend();
    ApplyPrintSettings(*this, true, false);
    Reset();
}

xVergoDocument::~xVergoDocument() { SetContainer(0, nullptr); }

void xVergoDocument::Reset() {
    fParams.Reset();
    fInfos.Reset();
    fPicturesInPage.DeleteAll();
    fFonts.ResetFontTable(GetDefaultFont());
    const VBlockID block = gMemory->NewHandle();
    SetContainer(block, std::make_unique<VMemResFile>(block, true));
    xVergoStyleSheet normal;
    normal.isDefault = true;
    normal.states.SetAll();
    VStr<31> name;
    GetPlugInText(kStyleSheetTexts, 1, name);
    fStyleSheets.AddResource(normal, name, xVergoStyleSheets::kDefault);
    fIsStandIn = false;
    ChangeVersion(IsModified());

    fUndo.Clear();
    for (const auto& area : fAreas) area->engine.MakeEmpty();
    SelectBodyArea();
    UpdateMeasuring();
}

void xVergoDocument::MakeEmpty(bool inKeepFile) {
    Reset();
    if (!inKeepFile) SetFile(nullptr, false);
}

void xVergoDocument::MakeStandIn() {
    MakeEmpty(false);
    fIsStandIn = true;
}

// ---- Its container ----

void xVergoDocument::SetContainer(VBlockID inBlock, std::unique_ptr<VMemResFile> inContainer) {
    fStyleSheets.SetLastRemoved(INT16_MIN);
    fContainer = std::move(inContainer);
    if (fContainerBlock) gMemory->DisposeHandle(fContainerBlock);
    fContainerBlock = inBlock;
    fStyleSheets.NoteChange();
}

std::vector<uint8_t> xVergoDocument::SaveContainer() {
    if (fContainer->Save()) return {};
    const VBlockLock image(fContainerBlock);
    return {image.Bytes().begin(), image.Bytes().end()};
}

bool xVergoDocument::LoadContainer(std::span<const uint8_t> inImage) {
    if (inImage.size() > UINT32_MAX) return false;
    const VBlockID block = gMemory->NewHandleFromData(inImage.data(), uint32_t(inImage.size()));
    if (!block) return false;
    auto container = std::make_unique<VMemResFile>(block, false);
    if (!container->IsOpen()) {
        container = nullptr;
        gMemory->DisposeHandle(block);
        return false;
    }
    SetContainer(block, std::move(container));
    return true;
}

// ---- The current text ----

int32_t xVergoDocument::PairFor(int32_t inPage) const {
    if (fParams.IsFirstPageSpecial(inPage)) return kFirstHeader - kDefaultHeader;
    return fParams.UsesLeftPageArea(inPage) ? kLeftHeader - kDefaultHeader : 0;
}

int32_t xVergoDocument::GetFirstPageOf(xVergoAreaNumber inNumber) const {
    if (inNumber == kLeftHeader || inNumber == kLeftFooter) return 1;
    if (inNumber > kDefaultFooter || !fParams.firstPageSpecial) return 0;
    return fParams.leftRightDifferent ? 2 : 1;
}

void xVergoDocument::SetCurrentArea(xVergoAreaNumber inNumber, int32_t inPage) {
    fCurArea = fAreas[size_t(inNumber)].get();
    if (inNumber != kBody) fCurAreaPage = inPage >= 0 ? inPage : GetFirstPageOf(inNumber);
}

bool xVergoDocument::IsCurrentAreaShown() const {
    if (IsBodyCurrent()) return true;
    const xVergoPageZones& zones = fParams.GetZones(fCurArea->number >= kFirstHeader);
    return fParams.viewMode == xVergoDocParams::kPageView && (IsHeaderCurrent() ? zones.hasHeader : zones.hasFooter);
}

// ---- Laying out ----

void xVergoDocument::EndUpdate() {
    const bool wasStoppable = std::exchange(fIsStoppable, false); // what is done is done
    if (fUpdates == 1) LayOut();
    fIsStoppable = wasStoppable;
    fUpdates--;
}

// What a program does isn't for its user to take back.
int32_t xVergoDocument::LayOutOrUndo() {
    if (fUpdates != 1 || IsInCommand() || !fUndo.CanUndo()) return kDone;
    const int32_t result = RunStoppable([this] { return LayOut(), kDone; });
    if (!result) return kDone;
    fUndo.Retract();
    return result;
}

VProgressCallBack xVergoDocument::NewLayoutProgress(const xVergoTextArea& inArea, int32_t inSize) {
    constexpr int32_t shortest = 512, longest = 1 << 16;
    if (inArea.number != kBody) return nullptr;
    if (inSize > shortest) return NewProgress(kLayoutProgress, inSize);
    return [this, size = inArea.engine.GetDataSize(), show = VProgressCallBack()](int32_t inDone) mutable {
        if (!show && inDone > longest)
            show = NewProgress(kLayoutProgress, size); // all that follows has changed its look
        if (show) show(inDone);
    };
}

void xVergoDocument::LayOut() {
    fPresentation.Touch();
    if (fDueLayout == xVergoDocParams::kOtherLines) return UpdateMeasuring();
    fPresentation.MarkShownSelection();
    const int32_t pages = fPages.GetPageCount();
    for (const auto& area : fAreas) {
        if (area->number == kBody && fBodyIsDue) continue;
        const xVergoLines::Change change = area->lines.Update(NewLayoutProgress(*area, area->lines.GetChangedSize()));
        if (!change.inserted && !change.removed) continue;
        if (area->number != kBody) {
            fPresentation.InvalidateViews(); // it stands on several pages
            continue;
        }
        fPages.Update(change);
        fPresentation.MarkChange(change);
    }
    if (fPages.GetPageCount() != pages) {
        fPresentation.InvalidateViews(); // any page may show how many there are
        fPicturesInPage.DeselectUnseen();
    }
    if (fDueLayout == xVergoDocParams::kOtherPages) UpdatePages();
}

void xVergoDocument::UpdateMeasuring() {
    UpdateAllAreas();
    UpdatePages();
}

// The body of a document that nobody sees waits until somebody asks for it.
void xVergoDocument::UpdateAllAreas() {
    fBodyIsDue = !fPresentation.HasViews();
    for (const auto& area : fAreas)
        if (area->number != kBody || !fBodyIsDue)
            area->lines.Rebuild(NewLayoutProgress(*area, area->engine.GetDataSize()));
}

void xVergoDocument::UpdatePages() {
    fDueLayout = xVergoDocParams::kSameLayout;
    if (!fBodyIsDue) fPages.Paginate(0);
    fPresentation.InvalidateViews();
}

// ---- The page ----

void xVergoDocument::LayOutParams(const xVergoDocParams& inBefore) {
    try {
        if (fDueLayout == xVergoDocParams::kOtherLines) UpdateMeasuring();
        if (fDueLayout == xVergoDocParams::kOtherPages) UpdatePages();
    } catch (const Stopped&) {
        fParams = inBefore;
        fDueLayout = xVergoDocParams::kSameLayout;
        throw;
    }
}

bool xVergoDocument::ParamsChanged(const xVergoDocParams& inBefore) {
    if (fParams == inBefore) return false;
    fDueLayout = std::max(fDueLayout, fParams.GetLayoutChange(inBefore));
    if (!IsInUpdate()) {
        if (IsInCommand() || fIsStoppable)
            LayOutParams(inBefore);
        else if (RunStoppable([&] { return LayOutParams(inBefore), kDone; }))
            return false;
    }
    const bool hasOtherZones = fParams.firstPageSpecial != inBefore.firstPageSpecial ||
                               fParams.leftRightDifferent != inBefore.leftRightDifferent;
    if (fParams.viewMode != inBefore.viewMode && fParams.viewMode == xVergoDocParams::kNormalView)
        fPicturesInPage.Deselect();
    if (hasOtherZones || !IsCurrentAreaShown()) SelectBodyArea();
    return true;
}

void xVergoDocument::SetDisplayMode(xVergoDocParams::ViewMode inMode) {
    if (ChangeParams([&](xVergoDocParams& p) { p.viewMode = inMode; })) SetModified(true);
}

void xVergoDocument::SetZoom(double inZoom) {
    if (VCHECK(inZoom >= 0.25 && inZoom <= 5)) ChangeParams([&](xVergoDocParams& p) { p.zoom = inZoom; });
}

void xVergoDocument::SetZoneShown(bool inHeader, bool inFirstPage, bool inShow) {
    const bool isNew = ChangeParams([&](xVergoDocParams& p) {
        xVergoPageZones& zones = p.GetZones(inFirstPage);
        int32_t& margin = inHeader ? zones.topMargin : zones.bottomMargin;
        (inHeader ? zones.hasHeader : zones.hasFooter) = inShow;
        if (inShow) margin = std::max(margin, inHeader ? zones.headerBodyTop : zones.footerBodyBottom);
    });
    if (isNew) SetModified(true);
}

void xVergoDocument::ShowHeader(bool inShow) { SetZoneShown(true, IsCaretOnSpecialPage(*this), inShow); }
void xVergoDocument::ShowFooter(bool inShow) { SetZoneShown(false, IsCaretOnSpecialPage(*this), inShow); }

int32_t xVergoDocument::GetLetterReach() const {
    int32_t reach = 0;
    for (const auto& area : fAreas) reach = std::max(reach, area->lines.GetLetterReach());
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
    if ((first && !fParams.firstPageSpecial) || (left && !fParams.leftRightDifferent) ||
        GetFirstPageOf(number) > GetPages().GetPageCount())
        return kNoSuchTextArea;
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
    if (inCount) return GetPages().GetPageCount();
    const auto area = std::ranges::find_if(fAreas, [&](const auto& a) { return &a->engine == &inText; });
    const int32_t page = area == fAreas.begin()    ? GetPages().FindPageOfLine(inPosition).page
                         : area->get() == fCurArea ? fCurAreaPage
                                                   : GetFirstPageOf((*area)->number);
    return page + fParams.firstPageNumber;
}

void xVergoDocument::ShowAlert(xVergoAlert inAlert) { ShowPlugInAlert(inAlert); }

void xVergoDocument::BeginUndo(xVergoEngine& ioText) {
    for (const auto& area : fAreas)
        if (&area->engine == &ioText && area.get() != fCurArea) SetCurrentArea(area->number);
    fPicturesInPage.Deselect(); // for the text to be seen
    BeginUpdate();
}

void xVergoDocument::EndUndo(xVergoEngine& ioText) {
    EndUpdate();
    if (!IsCurrentAreaShown()) SelectBodyArea();
}

// ---- Its file and the host ----

void xVergoDocument::SetFile(std::unique_ptr<VFile> inFile, bool inOpen) {
    KeepFileOpen(false);
    fFile = std::move(inFile);
    fFileStamp = fFile ? platform::GetFileStamp(fFile->GetRef()) : platform::FileStamp();
    fSaved = GetVersion();
    KeepFileOpen(inOpen);
    UpdateTitle();
}

bool xVergoDocument::HasFileChanged() const {
    const platform::FileStamp now = fFile ? platform::GetFileStamp(fFile->GetRef()) : platform::FileStamp();
    return now.file && now != fFileStamp;
}

xVergoDocument::Filing xVergoDocument::TakeFiling() {
    const bool wasOpen = fFileOpen;
    KeepFileOpen(false); // what is read next may be the same file
    return {std::move(fFile), fFileStamp, wasOpen, fOtherChanges, fSaved};
}

void xVergoDocument::PutBack(Filing inFiling) {
    fFile = std::move(inFiling.file);
    fFileStamp = inFiling.stamp;
    fOtherChanges = inFiling.otherChanges;
    fSaved = inFiling.saved;
    if (inFiling.isOpen) KeepFileOpen(true);
    UpdateTitle();
}

void xVergoDocument::ChangeVersion(bool inModified) {
    fOtherChanges = ++fLastOtherChange;
    if (!inModified) fSaved = GetVersion();
}

void xVergoDocument::SetModified(bool inModified) {
    if (inModified)
        ChangeVersion(true);
    else
        fSaved = GetVersion();
    VersionChanged();
}

void xVergoDocument::VersionChanged() {
    fIsStandIn = fIsStandIn && !IsModified();
    if (fIsShownModified != IsModified()) UpdateTitle();
}

void xVergoDocument::UpdateTitle() {
    fIsShownModified = IsModified();
    fOwner.TitleChanged();
}

void xVergoDocument::KeepFileOpen(bool inOpen) {
    constexpr int32_t reading = 1, both = 3;
    if (inOpen && !fFile->IsOpen() && fFile->Open(both)) fFile->Open(reading);
    if (!inOpen && fFile) fFile->Close(false);
    fFileOpen = fFile && fFile->IsOpen();
}

void xVergoDocument::GetTitle(VString& outTitle) const {
    outTitle.ClearText(false);
    if (fOptions.hasTitle) return outTitle.AppendString(fOptions.title);
    if (fFileOpen) return fFile->GetFullName(outTitle);
    fOwner.GetAreaName(outTitle);
    if (outTitle.IsEmpty()) GetPlugInText(kLabelTexts, kUntitledLabel, outTitle);
}

void xVergoDocument::SetStatusVariable(bool inStatus) {
    if (IsInCommand()) gEngine->SetStatusVariable(inStatus);
}

void xVergoDocument::SetHostVariable(const VValue& inValue) {
    constexpr int32_t documentVariable = 4;
    if (IsInCommand()) gEngine->SetVariableFromResource(documentVariable, inValue);
}

VProgressCallBack xVergoDocument::NewProgress(xVergoProgressText inText, int32_t inTotal) {
    constexpr int64_t patience = 15, round = 6; // ticks: nobody stops what is over in a moment
    if (fOwner.IsOffscreen()) return nullptr;
    const auto show = fOwner.GetAreaBars().NewProgress(inText, inTotal);
    if (!fIsStoppable || !fOwner.IsShown()) return show;
    return [this, show, next = gSystem->GetTicks() + patience](int32_t inDone) mutable {
        if (show) show(inDone);
        const int64_t now = gSystem->GetTicks();
        if (now < next || !fIsStoppable) return;
        next = now + round;
        gCursor->Set(VCursor::kWatch);
        if (platform::Desktop::Current().TakeEscape()) throw Stopped();
    };
}

int64_t xVergoDocument::GetPictureCacheSize() const {
    int64_t size = 0;
    for (const auto& area : fAreas) size += area->engine.GetPictureCacheSize();
    return size;
}

void xVergoDocument::ClearPictureCaches() {
    for (const auto& area : fAreas) area->engine.ClearPictureCache();
}
