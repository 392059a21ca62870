#include "Platform/desktop/PrintJob.h"

#include "Platform/desktop/Events.h"
#include "Platform/drawing/PagePort.h"
#include "Platform/text/Unicode.h"

#include <cairo-pdf.h>

#include <chrono>
#include <cmath>
#include <csignal>
#include <spawn.h>
#include <string>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <utility>

namespace platform {

constexpr double kLargestSide = 14400; // that readers of PDF files must know

PrintJob::PrintJob(const FileRef& inFile, const PageFormat& inFormat, const PrintOptions& inOptions)
    : fFormat(inFormat), fOptions(inOptions), fTarget(inFile) {
    fFormat.width = std::clamp(inFormat.width, 1.0, kLargestSide);
    fFormat.height = std::clamp(inFormat.height, 1.0, kLargestSide);
    fOptions.copies = std::clamp(inOptions.copies, 1, 9999);
    if (inFile.IsSet()) fError = fFile.Replace(inFile);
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
    if (!fError) fError = kUserCancelled; // the document is still written, to nowhere
    for (cairo_surface_t* page : fRecorded) cairo_surface_destroy(page);
    cairo_surface_destroy(fDocument);
    if (fSpool) std::fclose(fSpool);
}

// Cairo hands out a few bytes at a time.
FileError PrintJob::Write(const uint8_t* inBytes, size_t inCount) {
    constexpr size_t kBlock = 1 << 16;
    if (fError) return fError;
    fUnwritten.insert(fUnwritten.end(), inBytes, inBytes + inCount);
    return fUnwritten.size() < kBlock ? kNoError : Flush();
}

FileError PrintJob::Flush() {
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
    if (fTarget.IsSet() && fOptions.copies > 1) {
        const cairo_rectangle_t sheet = {0, 0, fFormat.width, fFormat.height};
        page = fRecorded.emplace_back(cairo_recording_surface_create(CAIRO_CONTENT_COLOR_ALPHA, &sheet));
    }
    const Rect bounds = {0, 0, int32_t(std::ceil(fFormat.width / fFormat.scale)),
                         int32_t(std::ceil(fFormat.height / fFormat.scale))};
    fPage = std::make_unique<PagePort>(page, bounds, 0, 0, fFormat.scale);
    return fPage.get();
}

void PrintJob::EndPage() {
    if (!fPage) return;
    fPage.reset();
    if (!fOptions.colored && !fSpool) TakeColors(fRecorded.empty() ? fDocument : fRecorded.back());
    if (fRecorded.empty())
        cairo_surface_show_page(fDocument);
    else
        Show(fRecorded.back());
    if (!fError && Desktop::Current().TakeEscape()) fError = kUserCancelled;
}

// Printers know best how to do without colours. A file is told by one more layer, so that its text stays text.
void PrintJob::TakeColors(cairo_surface_t* ioPage) {
    cairo_t* context = cairo_create(ioPage);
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
    for (int32_t copy = 1; copy < fOptions.copies && !fError; copy++)
        for (cairo_surface_t* page : fRecorded) Show(page);
    cairo_surface_finish(fDocument);
    Flush();
    if (!fError && cairo_surface_status(fDocument)) fError = kOutOfMemory;
    if (!fError && fSpool) fError = fTarget.IsSet() ? AddToFile() : SendToPrinter();
    if (!fError && fTarget.IsSet()) fError = fFile.Close();
    return fError;
}

// Answers whether it succeeded. One that reads nothing more for so long is ended.
static bool WaitFor(pid_t inProcess, int inInput, std::chrono::seconds inPatience) {
    using Clock = std::chrono::steady_clock;
    int status = 0;
    pid_t ended = 0;
    off_t position = 0; // shared with the process
    Clock::time_point lastRead = Clock::now();
    while (!(ended = waitpid(inProcess, &status, WNOHANG))) {
        if (const off_t now = lseek(inInput, 0, SEEK_CUR); now != position) {
            position = now;
            lastRead = Clock::now();
        } else if (Clock::now() - lastRead > inPatience) {
            kill(inProcess, SIGKILL);
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    return ended == inProcess && status == 0;
}

// Another program, which reads what was printed.
static FileError RunFilter(std::vector<const char*> inArguments, std::FILE* inInput, int inOutput,
                           std::chrono::seconds inPatience = std::chrono::hours(1)) {
    if (std::fflush(inInput) || lseek(fileno(inInput), 0, SEEK_SET)) return kDiskFull;
    inArguments.push_back(nullptr);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, fileno(inInput), STDIN_FILENO);
    posix_spawn_file_actions_adddup2(&actions, inOutput, STDOUT_FILENO);
    pid_t process = 0;
    const int failed =
        posix_spawnp(&process, inArguments[0], &actions, nullptr, const_cast<char**>(inArguments.data()), environ);
    posix_spawn_file_actions_destroy(&actions);
    return !failed && WaitFor(process, fileno(inInput), inPatience) ? kNoError : kIOError;
}

FileError PrintJob::AddToFile() {
    return RunFilter({"pdfunite", fTarget.Path().c_str(), "/dev/fd/0", "/dev/fd/1"}, fSpool, fFile.Descriptor());
}

FileError PrintJob::SendToPrinter() {
    const std::string title = ToUTF8(fOptions.title), copies = std::to_string(fOptions.copies);
    const auto [width, height] = std::minmax({std::lround(fFormat.width), std::lround(fFormat.height)});
    const std::string paper = "media=Custom." + std::to_string(width) + "x" + std::to_string(height); // upright
    std::vector<const char*> arguments = {"lp",          "-s", "-n",          copies.c_str(), "-t",
                                          title.c_str(), "-o", paper.c_str(), "-o",           "collate=true"};
    if (!fOptions.printer.empty()) arguments.insert(arguments.end(), {"-d", fOptions.printer.c_str()});
    if (!fOptions.colored) arguments.insert(arguments.end(), {"-o", "print-color-mode=monochrome"});
    return RunFilter(arguments, fSpool, STDOUT_FILENO, std::chrono::seconds(5)); // a print server may be silent
}

static std::function<bool(PrintDialog, PrintChoices&)> gAnswer;

bool RunPrintDialog(PrintDialog inDialog, PrintChoices& ioChoices) { return !gAnswer || gAnswer(inDialog, ioChoices); }
void AnswerPrintDialogs(std::function<bool(PrintDialog, PrintChoices&)> inAnswer) { gAnswer = std::move(inAnswer); }

} // namespace platform
