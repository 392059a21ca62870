// Printing: a job makes a PDF file of its pages, or hands them to the system's printer. Each page is a port.
//
//     PrintJob job(file, {.width = 595, .height = 842});
//     while (Port* page = job.NewPage()) ...
//     if (const FileError error = job.Finish()) ...
#pragma once

#include "Platform/desktop/Printers.h"
#include "Platform/drawing/Port.h"
#include "Platform/files/Files.h"

#include <cstdio>
#include <functional>
#include <vector>

namespace platform {

class PagePort;

struct PageFormat {
    double width = 612, height = 792; // of the sheet, in points
    double scale = 1;                 // enlarges what is drawn
};

struct PrintOptions {
    std::u16string title;
    int32_t copies = 1;
    bool colored = true;
    std::string printer{}; // empty: the user's usual one
    bool adds = false;     // to the pages that the file has
};

class PrintJob {
public:
    // Without a file the job is for the printer. A file that was there stays until the job is finished, and when it
    // fails.
    PrintJob(const FileRef& inFile, const PageFormat& inFormat, const PrintOptions& inOptions = {});
    PrintJob(const PrintJob&) = delete;
    PrintJob& operator=(const PrintJob&) = delete;
    ~PrintJob(); // leaves nothing of a job that was not finished

    // Begins a page, whose port is alive until the next one or the end. Null once anything has failed.
    Port* NewPage();
    void EndPage();
    void EndSheet(); // the next page isn't printed on the back of the last one; files have no backs

    FileError Finish(); // the first failure; the user may press Escape

private:
    void Show(cairo_surface_t* inPage);
    void TakeColors(cairo_surface_t* ioPage);
    FileError Write(const uint8_t* inBytes, size_t inCount);
    FileError Flush();
    FileError SendToPrinter();
    FileError AddToFile();
    FileError UniteFiles();

    PageFormat fFormat;
    PrintOptions fOptions;
    FileRef fTarget;
    OpenFile fFile;
    std::FILE* fSpool = nullptr; // what is read again
    FileError fError = kNoError;
    std::vector<uint8_t> fUnwritten;
    cairo_surface_t* fDocument = nullptr;
    std::unique_ptr<PagePort> fPage;
    int64_t fPageCount = 0;
    std::optional<bool> fHasBacks;           // of its sheets, once somebody has to know
    std::vector<cairo_surface_t*> fRecorded; // the pages, when a file has several copies of them
};

// What the two dialogs of printing let the user change.
struct PrintChoices {
    int16_t paper = 0;             // its number; 0 for a size without one
    int32_t width = 0, height = 0; // of the sheet, as in PrinterPaper
    bool landscape = false;
    int32_t scale = 100;                  // in percent
    int32_t firstPage = 1, lastPage = -1; // -1: to the end
    int32_t pageCount = -1;               // what there is; -1 when it can't be told
    int32_t copies = 1;
    std::string printer{};                   // as in PrintOptions
    std::optional<UnprintableEdges> edges{}; // its own, when they can be told
};

enum class PrintDialog { kPageSetup, kPrint };

// False when the user cancels. A program may answer in the user's place; without one every dialog is accepted as it
// stands.
bool RunPrintDialog(PrintDialog inDialog, PrintChoices& ioChoices);
void AnswerPrintDialogs(std::function<bool(PrintDialog, PrintChoices&)> inAnswer);

} // namespace platform
