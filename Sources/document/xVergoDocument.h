// A document: its texts, pages, fonts, style sheets and pictures, and the text that is being edited.
//
// Whatever changes a text stands in an update. When that ends, the lines and pages that have changed are laid out:
//
//     const xVergoUpdate update(document);
//     document.GetEngine().InsertReturnWithUndo();
//
// Nobody asks for drawing: the document's presentation tells the views what has changed.
//
// This class holds the document together. What can be done with one stands in headers of their own: xVergoEditing.h,
// xVergoGeometry.h, xVergoPageDrawing.h, xVergoDocumentProperties.h, xVergoNativeFile.h and others.
#pragma once

#include "Platform/files/Files.h"
#include "core/VProgressCallBack.h"
#include "document/xVergoDocInfos.h"
#include "document/xVergoOwner.h"
#include "document/xVergoPicturesInPage.h"
#include "document/xVergoPresentation.h"
#include "document/xVergoProgramState.h"
#include "document/xVergoStyleSheets.h"
#include "document/xVergoTextArea.h"
#include "layout/xVergoPages.h"
#include "text/xVergoTextOwner.h"
#include "views/VCursor.h"

#include <array>

namespace oldpack {
class VFile;
class VMemResFile;
class VPrintSession;
} // namespace oldpack

// Areas give new documents those of the package. Host programs know them by the numbers of xVergoOption.
struct xVergoDocumentOptions {
    bool askToSave = true;
    bool firstPagePicture = false;
    bool fixedHeight = false;
    bool hasLabel = false, hasTitle = false;
    oldpack::VStr<255> label, title;
    int32_t minimumWidth = 0, minimumHeight = 0;
    bool saveTemplateInHost = false, openTemplateInHost = false;
    bool startDrags = true, acceptDrops = true;
    bool spellAsTyped = false;
    int32_t idleInterval = 3600; // in ticks
    bool restoreZoom = false;
    bool keepsReferenceData = false; // older documents name variables by data of the host
};

class xVergoDocument : public oldpack::VObject, public xVergoProgramState, private xVergoTextOwner {
public:
    // Without an owner nothing is recorded for undo, until GetUndo().Resume().
    explicit xVergoDocument(xVergoOwner* inOwner = nullptr);
    ~xVergoDocument() override;

    void MakeEmpty(bool inKeepFile); // untitled, unless it keeps its file
    // Empty and untitled, in place of what could not be read. Until something is written here, it isn't stored over
    // that.
    void MakeStandIn();
    bool IsStandIn() const { return fIsStandIn; }

    // Its parts.
    xVergoTextArea& GetArea(xVergoAreaNumber inNumber) const {
        if (inNumber == kBody) LayOutBody();
        return *fAreas[size_t(inNumber)];
    }
    // A text alone: a document that nobody sees is laid out when its lines or pages are asked for, and not before.
    xVergoEngine& GetText(xVergoAreaNumber inNumber) const { return fAreas[size_t(inNumber)]->engine; }
    const xVergoPages& GetPages() const { return LayOutBody(), fPages; }
    const xVergoDocParams& GetParams() const { return fParams; }
    // Lays out as much as the change asks for, which the user can stop: then it is as before. Answers whether there was
    // a change; where it is stored, the document is modified.
    template <typename Change>
    bool ChangeParams(Change inChange) { // void inChange(xVergoDocParams&)
        const xVergoDocParams before = fParams;
        inChange(fParams);
        return ParamsChanged(before);
    }
    xVergoDocInfos& GetInfos() { return fInfos; }
    xVergoDocumentOptions& GetOptions() { return fOptions; }
    const xVergoDocumentOptions& GetOptions() const { return fOptions; }
    xVergoFontTable& GetFonts() { return fFonts; }
    const xVergoFontTable& GetFonts() const { return fFonts; }
    xVergoStyleSheets& GetStyleSheets() { return fStyleSheets; }
    const xVergoStyleSheets& GetStyleSheets() const { return fStyleSheets; }
    xVergoPicturesInPage& GetPicturesInPage() { return fPicturesInPage; }
    const xVergoPicturesInPage& GetPicturesInPage() const { return fPicturesInPage; }
    xVergoPresentation& GetPresentation() { return fPresentation; }
    const xVergoPresentation& GetPresentation() const { return fPresentation; }
    xVergoUndo& GetUndo() { return fUndo; }
    const xVergoUndo& GetUndo() const { return fUndo; }
    oldpack::VPrintSession& GetPrintSession() const { return *fPrintSession; }
    oldpack::VRect& GetPrintableRect() { return fPrintableRect; } // in the paper
    const oldpack::VRect& GetPrintableRect() const { return fPrintableRect; }

    // The chunks that are stored with it.
    oldpack::VMemResFile& GetContainer() { return *fContainer; }
    std::vector<uint8_t> SaveContainer();                 // as one image; empty when there is no memory for it
    bool LoadContainer(std::span<const uint8_t> inImage); // false, and nothing has changed, for what is no image

    // The text that is edited. A header or footer is edited on a page: the one given, or the first that shows it.
    xVergoAreaNumber GetCurrentAreaNumber() const { return fCurArea->number; }
    xVergoTextArea& GetCurrentArea() const { return GetArea(fCurArea->number); }
    xVergoEngine& GetEngine() const { return fCurArea->engine; }
    xVergoLines& GetLines() const { return GetCurrentArea().lines; }
    int32_t GetLetterReach() const; // of all texts: how far letters may stand out of their line, in points
    int32_t GetCurrentAreaPage() const { return fCurAreaPage; }
    void SetCurrentArea(xVergoAreaNumber inNumber, int32_t inPage = -1);
    void SelectBodyArea() { SetCurrentArea(kBody); }
    bool IsBodyCurrent() const { return fCurArea->number == kBody; }
    bool IsHeaderCurrent() const { return IsHeader(fCurArea->number); }
    int32_t SelectAreaByNumber(int32_t inNumber); // for host programs: shows it, too
    xVergoTextArea& GetHeaderArea(int32_t inPage) {
        return GetArea(xVergoAreaNumber(kDefaultHeader + PairFor(inPage)));
    }
    xVergoTextArea& GetFooterArea(int32_t inPage) {
        return GetArea(xVergoAreaNumber(kDefaultFooter + PairFor(inPage)));
    }
    template <typename Visit>
    void ForEachArea(Visit inVisit); // each is the current one meanwhile

    // Updates nest; the outermost lays out.
    void BeginUpdate() { fUpdates++; }
    void EndUpdate();
    bool IsInUpdate() const { return fUpdates > 0; } // then nothing may be drawn
    // At the end of an update that made a step of undo: lays it out already now, when its user can still stop that. The
    // step is taken back then, and the answer is kStopped.
    int32_t LayOutOrUndo();
    void UpdateMeasuring(); // lays out everything: fonts or whole texts have changed
    void UpdatePages();     // as the lines stand

    // On the page of the caret. The text makes room.
    void ShowHeader(bool inShow);
    void ShowFooter(bool inShow);
    void SetDisplayMode(xVergoDocParams::ViewMode inMode);
    double GetZoom() const { return fParams.zoom; }
    void SetZoom(double inZoom); // 0.25 to 5

    xVergoOwner& GetOwner() const { return fOwner; }
    bool IsEditable() const { return fOwner.IsEnterable() && !fInfos.locked; }          // by its user
    oldpack::VProgressCallBack NewProgress(xVergoProgressText inText, int32_t inTotal); // may be null
    // Work that its user can stop with Escape while it tells of its progress, which then throws. The answer is the
    // work's, or kStopped: what it did until then is for the caller to take back.
    template <typename Work>
    int32_t RunStoppable(Work inWork); // int32_t inWork()

    // Its file. A document that is tied to an open file is saved there without questions.
    oldpack::VFile* GetFile() const { return fFile.get(); }
    bool IsFileOpen() const { return fFileOpen; }
    void SetFile(std::unique_ptr<oldpack::VFile> inFile, bool inOpen);
    bool HasFileChanged() const;    // by others, since it was read or written
    void KeepFileOpen(bool inOpen); // while it is, nobody else writes to it
    bool IsModified() const { return fSaved != GetVersion(); }
    void SetModified(bool inModified);

    // Other contents are another version. Undo comes back to older ones, unless something has changed since that it
    // doesn't take back.
    struct Version {
        int64_t text = 0, others = 0;
        bool operator==(const Version&) const = default;
    };
    Version GetVersion() const { return {fUndo.GetStamp(), fOtherChanges}; }

    // Its tie to its file: for those who put other contents here, and may bring the old ones back.
    struct Filing {
        std::unique_ptr<oldpack::VFile> file;
        platform::FileStamp stamp;
        bool isOpen;
        int64_t otherChanges;
        Version saved;
    };
    Filing TakeFiling();
    void PutBack(Filing inFiling); // before the history
    void GetTitle(oldpack::VString& outTitle) const;

    // The host's variables that commands set.
    void SetStatusVariable(bool inStatus);
    void SetHostVariable(const oldpack::VValue& inValue);

    int64_t GetPictureCacheSize() const;
    void ClearPictureCaches();

private:
    // For its texts.
    std::unique_ptr<xVergoExpression> LoadExpression(std::span<const uint8_t> inSaved, bool inSwapped) override;
    int32_t GetPageNumber(const xVergoEngine& inText, int32_t inPosition, bool inCount) const override;
    void VersionChanged() override;
    void ShowAlert(xVergoAlert inAlert) override;
    void BeginUndo(xVergoEngine& ioText) override;
    void EndUndo(xVergoEngine& ioText) override;

    using Areas = std::array<std::unique_ptr<xVergoTextArea>, kAreaCount>;
    Areas MakeAreas();
    void Reset();
    void LayOut(); // what has changed
    void LayOutBody() const {
        if (!std::exchange(fBodyIsDue, false)) return;
        fAreas[kBody]->lines.Rebuild();
        fPages.Paginate(0);
    }
    oldpack::VProgressCallBack NewLayoutProgress(const xVergoTextArea& inArea, int32_t inSize);

    struct Stopped {};

    void SetContainer(oldpack::VBlockID inBlock, std::unique_ptr<oldpack::VMemResFile> inContainer);

    void ChangeVersion(bool inModified);
    void UpdateTitle();
    bool IsCurrentAreaShown() const;
    int32_t PairFor(int32_t inPage) const; // 0, 2 or 4: for most pages, left pages, the first page
    int32_t GetFirstPageOf(xVergoAreaNumber inNumber) const;
    void SetZoneShown(bool inHeader, bool inFirstPage, bool inShow);
    void LayOutParams(const xVergoDocParams& inBefore); // which come back when it is stopped
    void UpdateAllAreas();
    bool ParamsChanged(const xVergoDocParams& inBefore);

    xVergoOwner& fOwner;

    xVergoDocParams fParams;
    xVergoDocInfos fInfos;
    xVergoDocumentOptions fOptions;
    xVergoFontTable fFonts;
    oldpack::VRect fPrintableRect;
    std::unique_ptr<oldpack::VPrintSession> fPrintSession;
    oldpack::VBlockID fContainerBlock = 0;
    std::unique_ptr<oldpack::VMemResFile> fContainer; // over that block
    xVergoStyleSheets fStyleSheets;
    xVergoPicturesInPage fPicturesInPage;

    xVergoUndo fUndo;
    Areas fAreas;
    mutable xVergoPages fPages;
    xVergoTextArea* fCurArea;
    int32_t fCurAreaPage = 0;

    int32_t fUpdates = 0;
    bool fIsStoppable = false;
    mutable bool fBodyIsDue = false;                                   // its lines and pages are still to be laid out
    xVergoDocParams::Layout fDueLayout = xVergoDocParams::kSameLayout; // of the parameters that have changed
    xVergoPresentation fPresentation{*this};

    std::unique_ptr<oldpack::VFile> fFile;
    bool fFileOpen = false;
    platform::FileStamp fFileStamp;                  // as it was read or written
    int64_t fOtherChanges = 0, fLastOtherChange = 0; // that undo doesn't take back
    Version fSaved;                                  // in the file, the record or wherever it belongs
    bool fIsShownModified = false, fIsStandIn = false;
};

template <typename Visit>
void xVergoDocument::ForEachArea(Visit inVisit) {
    const struct Current {
        ~Current() { document.SetCurrentArea(area, page); }
        xVergoDocument& document;
        xVergoAreaNumber area;
        int32_t page;
    } current{*this, fCurArea->number, fCurAreaPage};
    for (const xVergoAreaNumber number : kAreaOrder) {
        SetCurrentArea(number);
        inVisit(*fAreas[size_t(number)]); // not laid out for that
    }
}

template <typename Work>
int32_t xVergoDocument::RunStoppable(Work inWork) {
    const bool wasStoppable = std::exchange(fIsStoppable, true);
    const int32_t pointer = oldpack::gCursor->GetCurrentID();
    int32_t result;
    try {
        result = inWork();
    } catch (const Stopped&) {
        result = kStopped;
    }
    oldpack::gCursor->Set(pointer);
    fIsStoppable = wasStoppable;
    return result;
}

// An update for a scope.
class xVergoUpdate {
public:
    explicit xVergoUpdate(xVergoDocument& ioDocument) : fDocument(ioDocument) { fDocument.BeginUpdate(); }
    xVergoUpdate(const xVergoUpdate&) = delete;
    xVergoUpdate& operator=(const xVergoUpdate&) = delete;
    ~xVergoUpdate() { fDocument.EndUpdate(); }

private:
    xVergoDocument& fDocument;
};
