/*
 * Cairo draws the pages into a PDF document, whose bytes come back through Write, gather in
 * fUnwritten and go on with Flush. A new file gets them directly; a job for the printer, or one
 * that adds to a file, collects them in fSpool, which Finish then reads again. NewPage ends the
 * page before it, and Finish ends the last one before it completes the document. The first failure
 * stays in fError, and from then on Write drops what it gets and NewPage gives no port.
 */
#include "Platform/desktop/PrintJob.h"

#include "Platform/desktop/Events.h"
#include "Platform/desktop/PageFiles.h"
#include "Platform/drawing/PagePort.h"
#include "Platform/text/Unicode.h"

#include <cairo-pdf.h>

#include <cmath>
#include <spawn.h>
#include <string>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

namespace platform {

constexpr double kLargestSide = 14400; // that readers of PDF files must know

PrintJob::PrintJob(const FileRef& inFile, const PageFormat& inFormat, const PrintOptions& inOptions)
    : fFormat(inFormat), fOptions(inOptions), fTarget(inFile) {
    fFormat.width = std::clamp(inFormat.width, 1.0, kLargestSide);
    fFormat.height = std::clamp(inFormat.height, 1.0, kLargestSide);
    fOptions.copies = std::clamp(inOptions.copies, 1, 9999);
    if (inFile.IsSet()) fError = inOptions.adds ? fFile.Open(inFile, Access::kReadWrite) : fFile.Replace(inFile);
    const bool isRead = !inFile.IsSet() || inOptions.adds;
    if (isRead && !(fSpool = std::tmpfile()) && !fError) fError = kIOError;

    const auto write = [](void* job, const unsigned char* bytes, unsigned count) {
        return static_cast<PrintJob*>(job)->Write(bytes, count) ? CAIRO_STATUS_WRITE_ERROR : CAIRO_STATUS_SUCCESS;
    };
    fDocument = cairo_pdf_surface_create_for_stream(write, this, fFormat.width, fFormat.height);
    const std::string title = ToUTF8(fOptions.title);
    cairo_pdf_surface_set_metadata(fDocument, CAIRO_PDF_METADATA_TITLE, title.c_str());
}

PrintJob::~PrintJob() {
    fPage.reset();
    // Destroying an unfinished document finishes it, which calls Write again. The error makes
    // Write refuse these bytes, so neither fFile nor fSpool gets them.
    if (!fError) fError = kUserCancelled; // the document is still written, to nowhere
    for (cairo_surface_t* page : fRecorded) cairo_surface_destroy(page);
    cairo_surface_destroy(fDocument);
    if (fSpool) std::fclose(fSpool);
}

// Cairo hands out a few bytes at a time.
FileError PrintJob::Write(const uint8_t* inBytes, size_t inCount) {
    constexpr size_t kBlock = 1 << 16;
    if (fError) return fError;
    // A block goes out once it has 65536 bytes or more: with 65530 waiting, 10 more make 65540,
    // which are flushed together.
    fUnwritten.insert(fUnwritten.end(), inBytes, inBytes + inCount);
    return fUnwritten.size() < kBlock ? kNoError : Flush();
}

FileError PrintJob::Flush() {
    // The buffer is emptied before the attempt, so bytes that fail to be written aren't tried
    // again.
    const std::vector<uint8_t> bytes = std::exchange(fUnwritten, {});
    if (fError || bytes.empty()) return fError;
    if (fSpool)
        return fError = std::fwrite(bytes.data(), 1, bytes.size(), fSpool) == bytes.size() ? kNoError : kDiskFull;
    return fError = fFile.Write(bytes.data(), bytes.size());
}

Port* PrintJob::NewPage() {
    EndPage();
    if (fError) return nullptr;
    cairo_surface_t* page = fDocument;
    // A printer is told the number of copies. For a file the pages are recorded, so that Finish
    // can play them again.
    if (fTarget.IsSet() && fOptions.copies > 1) {
        const cairo_rectangle_t sheet = {0, 0, fFormat.width, fFormat.height};
        page = fRecorded.emplace_back(cairo_recording_surface_create(CAIRO_CONTENT_COLOR_ALPHA, &sheet));
    }
    // In units of the drawing, rounded up to cover the sheet's edge: 595 points at a scale of 2
    // are 297.5 units, which become 298.
    const Rect bounds = {0, 0, int32_t(std::ceil(fFormat.width / fFormat.scale)),
                         int32_t(std::ceil(fFormat.height / fFormat.scale))};
    fPage = std::make_unique<PagePort>(page, bounds, 0, 0, fFormat.scale);
    fPageCount++;
    return fPage.get();
}

void PrintJob::EndPage() {
    if (!fPage) return;
    // The port goes before anything else is painted on its surface.
    fPage.reset();
    if (!fOptions.colored && fTarget.IsSet()) TakeColors(fRecorded.empty() ? fDocument : fRecorded.back());
    if (fRecorded.empty())
        cairo_surface_show_page(fDocument);
    else
        Show(fRecorded.back());
    if (!fError && Desktop::Current().TakeEscape()) fError = kUserCancelled;
}

void PrintJob::EndSheet() {
    EndPage();
    // A blank page fills the back: after page 3, on a printer that uses both sides, it becomes
    // page 4, and what follows starts a new sheet. After page 4 nothing is needed. The printer is
    // asked once at most, as its answer may take seconds.
    if (fTarget.IsSet() || fPageCount % 2 == 0) return;
    if (!fHasBacks) fHasBacks = PrintsOnBothSides(fOptions.printer);
    if (!*fHasBacks) return;
    NewPage();
    EndPage();
}

// Printers know best how to do without colours. A file is told by one more layer, so that its text stays text.
void PrintJob::TakeColors(cairo_surface_t* ioPage) {
    cairo_t* context = cairo_create(ioPage);
    // This operator takes hue and saturation from the source and keeps the page's luminosity.
    // White has no saturation, so greys remain.
    cairo_set_operator(context, CAIRO_OPERATOR_HSL_COLOR);
    cairo_set_source_rgb(context, 1, 1, 1);
    cairo_paint(context);
    cairo_destroy(context);
}

void PrintJob::Show(cairo_surface_t* inPage) {
    cairo_t* context = cairo_create(fDocument);
    cairo_set_source_surface(context, inPage, 0, 0);
    cairo_paint(context);
    cairo_destroy(context);
    cairo_surface_show_page(fDocument);
}

FileError PrintJob::Finish() {
    EndPage();
    // EndPage has already written the first copy, so pages A and B in three copies come as A B A B
    // A B. For a printer fRecorded is empty and nothing is repeated.
    for (int32_t copy = 1; copy < fOptions.copies && !fError; copy++)
        for (cairo_surface_t* page : fRecorded) Show(page);
    // AddPages can read that version's tables. The pages are written: in it, emoji would have lost their text.
    cairo_pdf_surface_restrict_to_version(fDocument, CAIRO_PDF_VERSION_1_4);
    // Finishing sends the rest of the document through Write, so the last Flush has to come after
    // it.
    cairo_surface_finish(fDocument);
    if (!fError && cairo_surface_status(fDocument)) fError = kOutOfMemory;
    Flush();
    if (!fError && fSpool) fError = fTarget.IsSet() ? AddToFile() : SendToPrinter();
    if (!fError && fTarget.IsSet()) fError = fFile.Close();
    return fError;
}

// Puts what was printed behind what the file has, which isn't touched: what doesn't fit onto the disk is taken back.
FileError PrintJob::AddToFile() {
    if (std::fflush(fSpool)) return kDiskFull;
    std::string added;
    if (const FileError error = ReadWholeFile(FileRef("/dev/fd/" + std::to_string(fileno(fSpool))), added))
        return error;
    const int64_t size = fFile.Size();
    void* const file = mmap(nullptr, size_t(size), PROT_READ, MAP_SHARED, fFile.Descriptor(), 0);
    if (file == MAP_FAILED) return kIOError;
    const std::string update = AddPages({static_cast<const char*>(file), size_t(size)}, added);
    munmap(file, size_t(size));
    // Without an update nothing has been written to the file yet, and the slower way can start
    // from it.
    if (update.empty()) return UniteFiles();

    fFile.SetPosition(size);
    FileError error = fFile.Write(update.data(), update.size());
    if (!error) error = fFile.Flush();
    // A failed Flush counts like a failed Write: the file is cut back to the length that it had.
    if (error) fFile.SetSize(size);
    return error;
}

// The same for PDF files of any kind, at the cost of all that they hold.
FileError PrintJob::UniteFiles() {
    fFile.Discard();
    if (const FileError error = fFile.Replace(fTarget)) return error;
    // Writing has left the spool's descriptor at its end, and the child shares that position.
    if (lseek(fileno(fSpool), 0, SEEK_SET)) return kIOError;
    const std::string file = fTarget.Path();
    const char* const arguments[] = {"pdfunite", file.c_str(), "/dev/fd/0", "/dev/fd/1", nullptr};
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    // The child reads the old file by its name and the new pages from its standard input; what it
    // writes to its standard output lands in the replacement.
    posix_spawn_file_actions_adddup2(&actions, fileno(fSpool), STDIN_FILENO);
    posix_spawn_file_actions_adddup2(&actions, fFile.Descriptor(), STDOUT_FILENO);
    pid_t process = 0;
    const int failed = posix_spawnp(&process, arguments[0], &actions, nullptr, const_cast<char**>(arguments), environ);
    posix_spawn_file_actions_destroy(&actions);
    int status = 0;
    return !failed && waitpid(process, &status, 0) == process && status == 0 ? kNoError : kIOError;
}

FileError PrintJob::SendToPrinter() {
    if (std::fflush(fSpool)) return kDiskFull;
    std::rewind(fSpool);
    // To hundredths of a millimetre: 595 points are 595 * 2540 / 72 = 20990.3, so 20990.
    const auto length = [](double points) { return int32_t(std::lround(points * 2540 / 72)); };
    // The function outside the class closes the file, so fSpool is cleared to keep the destructor
    // from closing it again.
    return platform::SendToPrinter({fOptions.printer, ToUTF8(fOptions.title), fOptions.copies, fOptions.colored,
                                    length(fFormat.width), length(fFormat.height)},
                                   std::exchange(fSpool, nullptr));
}

static std::function<bool(PrintDialog, PrintChoices&)> gAnswer;

bool RunPrintDialog(PrintDialog inDialog, PrintChoices& ioChoices) { return !gAnswer || gAnswer(inDialog, ioChoices); }
void AnswerPrintDialogs(std::function<bool(PrintDialog, PrintChoices&)> inAnswer) { gAnswer = std::move(inAnswer); }

} // namespace platform
