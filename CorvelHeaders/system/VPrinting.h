// Printing. Every document has a print session: VPrintSession_Root keeps what is set for its printing, which travels
// with the document, and VPrintSession prints.
//
//     VPrinterPainter* painter = session.BeginDocument();
//     for (bool more = painter != nullptr; more; more = session.NextPage()) Draw(*painter);
//     const VResult result = session.EndDocument();
//
// Lengths are hundredths of a millimetre. Those of the page are measured in what is drawn: at a scale of 50 percent a
// page is twice as wide as the sheet. The operations named Scaled tell the sheet's.
#pragma once

#include "core/VString.h"

#include <array>
#include <memory>
#include <vector>

namespace platform {
class PrintJob;
enum class PrintDialog;
} // namespace platform

namespace oldpack {

class VPrinterPainter;

constexpr VResult VE_BAD_PRINT_RECORD = 301; // the data are something else

struct VPageSize {
    int32_t width = 0, height = 0;
    bool operator==(const VPageSize&) const = default;
};

struct VPageMargins {
    int32_t left = 0, top = 0, right = 0, bottom = 0;
    bool operator==(const VPageMargins&) const = default;
};

struct PageSetupRecord {
    int16_t paperCode = 0; // its number in Platform/desktop/Papers.h, also when it lies across; 0 for other sizes
    bool landscape = false;
    int16_t scale = 100;     // in percent
    VPageSize paper;         // as it is read: a landscape page is wider than high
    VPageMargins minMargins; // the least that the printer allows
    VPageMargins margins;
    int16_t horizontalResolution = 72, verticalResolution = 72; // dots an inch
    bool operator==(const PageSetupRecord&) const = default;
};

class VPrintSession_Root : public VObject {
public:
    VPrintSession_Root() { ResetToDefaults(); }

    // The page.
    const PageSetupRecord& GetPageSetup() const { return fPageSetup; }
    void SetPageSetup(const PageSetupRecord& inSetup);
    static bool IsSamePageSetup(const PageSetupRecord& inA, const PageSetupRecord& inB); // margins to the millimetre
    int16_t GetPaperCode() const { return fPageSetup.paperCode; }
    void SetPaperSizeInPoints(int32_t inWidth, int32_t inHeight);
    static int16_t PaperCodeFromSize(int32_t inWidth, int32_t inHeight); // the nearest
    bool IsLandscape() const { return fPageSetup.landscape; }
    void SetOrientation(bool inLandscape);
    int16_t GetScale() const { return fPageSetup.scale; }
    void SetScale(int32_t inPercent); // the sheet stays as it is
    VPageSize GetPaperSize() const { return fPageSetup.paper; }
    VPageSize GetPrintableSize() const;
    VPageSize GetScaledPaperSize() const { return Scaled(GetPaperSize()); }
    VPageSize GetScaledPrintableSize() const { return Scaled(GetPrintableSize()); }

    // Its margins.
    VPageMargins GetMargins() const { return fPageSetup.margins; }
    void SetMargins(const VPageMargins& inMargins) { fPageSetup.margins = inMargins; } // also too small ones
    VPageMargins GetMinMargins() const { return fPageSetup.minMargins; }
    VPageMargins GetScaledMargins() const { return Scaled(GetMargins()); }
    void SetScaledMargins(const VPageMargins& inMargins);
    VPageMargins GetScaledMinMargins() const { return Scaled(GetMinMargins()); }
    bool AreMarginsValid() const;
    void ClampMargins();
    void SetUnprintable(const VPageMargins& inEdges); // of the sheet when it stands upright

    // What is printed of the document, and how. Pages count from 1; a last page of -1 is the end.
    int32_t GetFirstPage() const { return fFirstPage; }
    int32_t GetLastPage() const { return fLastPage; }
    void SetFirstPage(int32_t inPage) { fFirstPage = inPage; }
    void SetLastPage(int32_t inPage) { fLastPage = inPage; }
    int32_t GetPageCount() const { return fPageCount; }
    void SetPageCount(int32_t inCount); // what there is to choose from; -1 leaves it open
    int32_t GetCopies() const { return fCopies; }
    void SetCopies(int32_t inCopies) { fCopies = inCopies; }
    const VString& GetJobName() const { return fJobName; }
    void SetJobName(const VString& inName) { fJobName.FromString(inName); }
    enum ColorMode : int16_t { kBlackAndWhite = 1, kColor = 2, kGray = 5 }; // 3 and 4 are colours, too
    int16_t GetColorMode() const { return fColorMode; }
    void SetColorMode(int16_t inMode);
    enum Destination : int32_t { kToPrinter = 1, kToFile, kToFax, kToPreview };
    int32_t GetDestination(VString& outPath) const;
    void SetDestination(int32_t inKind, const VString& inPath);

    void ResetToDefaults();

    // The print record. Settings in it that belong to other systems' printers are written again as long as the page is
    // the one that they came with.
    VResult ReadFromStream(VStream& ioStream, intptr_t inParam = 0) override; // after an error: the defaults
    VResult WriteToStream(VStream& ioStream, intptr_t inParam = 0) const override;

protected:
    void UsePaper(int16_t inCode); // one that has a size

private:
    struct ForeignSettings {
        VCode tag;
        std::vector<std::vector<uint8_t>> parts; // empty: there are none
    };

    static bool IsSamePaper(const PageSetupRecord& inA, const PageSetupRecord& inB);
    void ResetMinMargins();
    VPageSize Scaled(const VPageSize& inSize) const;
    VPageMargins Scaled(const VPageMargins& inMargins) const;
    VResult LoadSettings(VStream& ioStream);
    void SaveSettings(VStream& ioStream) const;
    VResult ReadPage(VStream& ioStream);
    void WritePage(VStream& ioStream) const;
    static bool ReadSettingsChunk(VStream& ioStream, ForeignSettings& outSettings);
    static void WriteSettingsChunk(VStream& ioStream, const ForeignSettings& inSettings);

    PageSetupRecord fPageSetup;
    PageSetupRecord fLoadedSetup; // with which these came
    std::array<ForeignSettings, 3> fForeign{{{"MPRI"_code, {}}, {"WPRI"_code, {}}, {"CPRI"_code, {}}}};
    int32_t fFirstPage = 1, fLastPage = -1, fPageCount = -1, fCopies = 1;
    int16_t fColorMode = kColor;
    VStr<255> fJobName;
    int32_t fDestinationKind = kToPrinter;
    VText fDestinationPath;
};

class VPrintSession : public VPrintSession_Root {
public:
    explicit VPrintSession(bool inAcquire = false);
    VPrintSession(const VPrintSession&) = delete;
    VPrintSession& operator=(const VPrintSession&) = delete;
    ~VPrintSession() override;

    // Holds the printer, which belongs to one session at a time, over several of the following operations. They take it
    // by themselves where they need it; settings never do. They nest, and a release too many does nothing.
    bool AcquirePrinter();
    void ReleasePrinter();

    // True when the user accepts; the settings are then the user's.
    bool DoPageSetupDialog();
    bool DoPrintDialog();

    // Prints. The painter is at the corner of the first page's paper, and stays the session's. While the host itself
    // prints, the pages become its job's.
    VPrinterPainter* BeginDocument(const VString* inJobName = nullptr); // null when it can't
    // False after the last page that is wanted, and when the job has failed. On paper, a new sheet begins on its front.
    bool NextPage(bool inOnNewSheet = false);
    VResult EndDocument();
    void CancelDocument(); // leaves nothing of one that was not ended

private:
    bool RunDialog(platform::PrintDialog inDialog);
    std::unique_ptr<platform::PrintJob> NewJob();
    bool ShowPage();
    void CloseJob();

    int32_t fOwned = 0;   // how often the printer was acquired
    std::string fPrinter; // that the user chose; empty for the usual one
    bool fAcquiredAtCreation = false;
    std::unique_ptr<platform::PrintJob> fOwnJob;
    platform::PrintJob* fJob = nullptr;        // its own or the host's
    std::unique_ptr<VPrinterPainter> fPainter; // while it prints
    int64_t fPagesLeft = 0;
};

} // namespace oldpack
