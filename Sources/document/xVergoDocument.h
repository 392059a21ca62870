// A document: its texts, pages, fonts, style sheets and pictures, and the text that is being edited.
//
// Whatever changes a text stands in an update. When that ends, the lines and pages that have changed are laid out:
//
//     const xVergoUpdate update(document);
//     document.GetEngine().Insert(u"Dear Ada");
//
// Nobody asks for drawing: the document's presentation tells the views what has changed.
//
// This class holds the document together. What can be done with one stands in headers of their own: xVergoEditing.h,
// xVergoGeometry.h, xVergoPageDrawing.h, xVergoDocumentProperties.h, xVergoNativeFile.h and others.
#pragma once

#include "document/xVergoContents.h"
#include "document/xVergoFiling.h"
#include "document/xVergoLongWork.h"
#include "document/xVergoPresentation.h"
#include "document/xVergoProgramState.h"
#include "text/xVergoTextOwner.h"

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

    void MakeEmpty();   // and untitled
    void MakeStandIn(); // the same, in place of what could not be read

    // For ReadContents in xVergoReading.h: empty contents in place of these, which may come back.
    std::unique_ptr<xVergoContents> RenewContents();
    void PutBack(std::unique_ptr<xVergoContents> inContents);

    // Its parts.
    xVergoFiling& GetFiling() { return fFiling; }
    const xVergoFiling& GetFiling() const { return fFiling; }
    xVergoLongWork& GetWork() { return fWork; }
    xVergoTextArea& GetArea(xVergoAreaNumber inNumber) const {
        if (inNumber == kBody) LayOutBody();
        return *fContents->areas[size_t(inNumber)];
    }
    // A text alone: a document that nobody sees is laid out when its lines or pages are asked for, and not before.
    xVergoEngine& GetText(xVergoAreaNumber inNumber) const { return fContents->areas[size_t(inNumber)]->engine; }
    const xVergoPages& GetPages() const { return LayOutBody(), fContents->pages; }
    const xVergoDocParams& GetParams() const { return fContents->params; }
    // Lays out as much as the change asks for, which the user can stop: then it is as before. Answers whether there was
    // a change; where it is stored, the document is modified.
    template <typename Change>
    bool ChangeParams(Change inChange) { // void inChange(xVergoDocParams&)
        const xVergoDocParams before = GetParams();
        inChange(fContents->params);
        return ParamsChanged(before);
    }
    xVergoDocInfos& GetInfos() { return fContents->infos; }
    xVergoDocumentOptions& GetOptions() { return fOptions; }
    const xVergoDocumentOptions& GetOptions() const { return fOptions; }
    xVergoFontTable& GetFonts() { return fContents->fonts; }
    const xVergoFontTable& GetFonts() const { return fContents->fonts; }
    xVergoStyleSheets& GetStyleSheets() { return fContents->styleSheets; }
    const xVergoStyleSheets& GetStyleSheets() const { return fContents->styleSheets; }
    xVergoPicturesInPage& GetPicturesInPage() { return fContents->picturesInPage; }
    const xVergoPicturesInPage& GetPicturesInPage() const { return fContents->picturesInPage; }
    xVergoPresentation& GetPresentation() { return fPresentation; }
    const xVergoPresentation& GetPresentation() const { return fPresentation; }
    xVergoUndo& GetUndo() { return fUndo; }
    const xVergoUndo& GetUndo() const { return fUndo; }
    oldpack::VPrintSession& GetPrintSession() const { return *fPrintSession; }
    oldpack::VRect& GetPrintableRect() { return fContents->printableRect; } // in the paper
    const oldpack::VRect& GetPrintableRect() const { return fContents->printableRect; }

    // The chunks that are stored with it.
    oldpack::VMemResFile& GetContainer() { return *fContents->container; }
    std::vector<uint8_t> SaveContainer();                 // as one image; empty when there is no memory for it
    bool LoadContainer(std::span<const uint8_t> inImage); // false, and nothing has changed, for what is no image

    // The text that is edited. A header or footer is edited on a page: the one given, or the first that shows it.
    xVergoAreaNumber GetCurrentAreaNumber() const { return fContents->currentArea->number; }
    xVergoTextArea& GetCurrentArea() const { return GetArea(fContents->currentArea->number); }
    xVergoEngine& GetEngine() const { return fContents->currentArea->engine; }
    xVergoLines& GetLines() const { return GetCurrentArea().lines; }
    int32_t GetLetterReach() const; // of all texts: how far letters may stand out of their line, in points
    int32_t GetCurrentAreaPage() const { return fContents->currentAreaPage; }
    void SetCurrentArea(xVergoAreaNumber inNumber, int32_t inPage = -1);
    void SelectBodyArea() { SetCurrentArea(kBody); }
    bool IsBodyCurrent() const { return fContents->currentArea->number == kBody; }
    bool IsHeaderCurrent() const { return IsHeader(fContents->currentArea->number); }
    bool IsCurrentAreaShown() const;              // on any page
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
    double GetZoom() const { return GetParams().zoom; }
    void SetZoom(double inZoom); // 0.25 to 5

    xVergoOwner& GetOwner() const { return fOwner; }
    bool IsEditable() const { return fOwner.IsEnterable() && !fContents->infos.locked; } // by its user

    int64_t GetPictureCacheSize() const;
    void ClearPictureCaches();

private:
    // For its texts.
    std::unique_ptr<xVergoExpression> LoadExpression(std::span<const uint8_t> inSaved, bool inSwapped) override;
    int32_t GetPageNumber(const xVergoEngine& inText, int32_t inPosition, bool inCount) const override;
    void VersionChanged() override { fFiling.VersionChanged(); }
    void ShowAlert(xVergoAlert inAlert) override;
    xVergoEngine* GetCurrentText() override { return &GetEngine(); }
    void BeginUndo(xVergoEngine& ioPlace) override;
    void EndUndo(xVergoEngine& ioText) override;

    void LayOut(); // what has changed
    void LayOutBody() const {
        if (!std::exchange(fContents->bodyIsDue, false)) return;
        fContents->areas[kBody]->lines.Rebuild();
        fContents->pages.Paginate(0);
    }
    oldpack::VProgressCallBack NewLayoutProgress(const xVergoTextArea& inArea, int32_t inSize);

    int32_t PairFor(int32_t inPage) const; // 0, 2 or 4: for most pages, left pages, the first page
    int32_t GetFirstPageOf(xVergoAreaNumber inNumber) const;
    void SetZoneShown(bool inHeader, bool inFirstPage, bool inShow);
    void LayOutParams(const xVergoDocParams& inBefore); // which come back when it is stopped
    void UpdateAllAreas();
    bool ParamsChanged(const xVergoDocParams& inBefore);

    xVergoOwner& fOwner;

    xVergoDocumentOptions fOptions;
    std::unique_ptr<oldpack::VPrintSession> fPrintSession;
    xVergoUndo fUndo;
    std::unique_ptr<xVergoContents> fContents;

    int32_t fUpdates = 0;
    xVergoLongWork fWork;
    xVergoPresentation fPresentation{*this};
    xVergoFiling fFiling{*this};
};

template <typename Visit>
void xVergoDocument::ForEachArea(Visit inVisit) {
    const struct Current {
        ~Current() { document.SetCurrentArea(area, page); }
        xVergoDocument& document;
        xVergoAreaNumber area;
        int32_t page;
    } current{*this, fContents->currentArea->number, fContents->currentAreaPage};
    for (const xVergoAreaNumber number : kAreaOrder) {
        SetCurrentArea(number);
        inVisit(*fContents->areas[size_t(number)]); // not laid out for that
    }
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
