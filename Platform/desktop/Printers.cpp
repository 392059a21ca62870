/*
 * Asks CUPS for printers, papers and duplex settings, and sends it documents. The work runs in
 * detached threads that own copies of what they need: AskBriefly waits a limited time for an
 * answer, while SendToPrinter watches a thread for as long as it makes progress. Both threads of a
 * print job share a Delivery, in which either the end of the document or the caller's giving up
 * wins. A Destination holds the connection, the printer and its abilities, and has to be there
 * before its other methods are used.
 */
#include "Platform/desktop/Printers.h"

#include "Platform/desktop/Events.h"
#include "Platform/text/Unicode.h"

#include <algorithm>
#include <atomic>
#include <cups/cups.h>
#include <cups/pwg.h>
#include <future>
#include <memory>
#include <thread>

namespace platform {

using namespace std::chrono_literals;

// The library waits for minutes, over connections that it makes itself. So it works in a thread of its own, which is
// left alone with a server that doesn't answer. It may use nothing of the caller's.
template <class Question>
static auto Ask(Question inQuestion) {
    std::packaged_task<decltype(inQuestion())()> task([question = std::move(inQuestion)]() mutable {
        // CUPS keeps this callback for each thread separately, so it has to be set in the new one.
        // A null password ends the attempt to log in.
        cupsSetPasswordCB2([](const char*, http_t*, const char*, const char*, void*) -> const char* { return nullptr; },
                           nullptr); // else it asks in the terminal
        return question();
    });
    auto answer = task.get_future();
    // The future of a packaged_task doesn't wait when it is destroyed, unlike one from std::async.
    // The caller can therefore drop it and leave the thread running.
    std::thread(std::move(task)).detach();
    return answer;
}

constexpr auto kPatience = 5s;

// Nothing when there is no answer in that time.
template <class Question>
static auto AskBriefly(Question inQuestion) {
    auto answer = Ask(std::move(inQuestion));
    // Silence gives a default value: no printers, no paper, or false. An answer that comes later
    // is dropped with the future's shared state.
    return answer.wait_for(kPatience) == std::future_status::ready ? answer.get() : decltype(answer.get())();
}

// A user may have a printer several times, each with its own options: "Office" and "Office/draft".
static std::string NameOf(const cups_dest_t& inPrinter) {
    return inPrinter.instance ? std::string(inPrinter.name) + "/" + inPrinter.instance : inPrinter.name;
}

static cups_dest_t* FindByName(http_t* inServer, const std::string& inName) {
    // Undoes NameOf: "Office/draft" becomes the printer "Office" and the instance "draft", and
    // "Office" has a null instance. An empty name asks for the default printer. The instance
    // points into inName, which outlives the call.
    const size_t slash = inName.find('/');
    const std::string printer = inName.substr(0, slash);
    const char* instance = slash == std::string::npos ? nullptr : inName.c_str() + slash + 1;
    return cupsGetNamedDest(inServer, printer.empty() ? nullptr : printer.c_str(), instance);
}

// Several printers of one model often have the same title.
static std::vector<Printer> WithOwnTitles(const std::vector<Printer>& inPrinters) {
    std::vector<Printer> printers = inPrinters;
    // Titles are counted in the unchanged list. If the copy were counted, renaming the first of
    // two equal titles would make the second look unique, and it would stay as it is.
    for (Printer& printer : printers)
        if (std::ranges::count(inPrinters, printer.title, &Printer::title) > 1)
            printer.title += u" (" + ToUTF16(printer.name) + u")";
    return printers;
}

std::vector<Printer> FindPrinters() {
    return AskBriefly([] {
        cups_dest_t* found = nullptr;
        const int count = cupsGetDests2(CUPS_HTTP_DEFAULT, &found);
        std::vector<Printer> printers;
        for (int i = 0; i < count; i++) {
            // A printer with a missing or empty description is shown by its name.
            const char* title = cupsGetOption("printer-info", found[i].num_options, found[i].options);
            const std::string name = NameOf(found[i]);
            printers.push_back({name, ToUTF16(title && *title ? title : name), found[i].is_default != 0});
        }
        cupsFreeDests(count, found);
        return WithOwnTitles(printers);
    });
}

// ---- Papers ----

namespace {

// A document on its way. Once the caller has given it up its end isn't sent, and once that is sent nobody gives it up.
class Delivery {
public:
    // Called before a step that may block. It reports progress and tells whether the work is still
    // wanted; a call that is already blocked isn't interrupted.
    bool GoOn() {
        fSteps++;
        return fState == kOnItsWay;
    }
    bool End() { return Settle(kWhole); }
    bool GiveUp() { return Settle(kGivenUp); }
    bool IsWhole() const { return fState == kWhole; }
    int64_t Steps() const { return fSteps; }

private:
    enum State { kOnItsWay, kWhole, kGivenUp };

    // The state leaves kOnItsWay once. When End and GiveUp meet, the exchange succeeds for one of
    // them and the other gets false, so both threads agree on the outcome.
    bool Settle(State inState) {
        fSteps++;
        State expected = kOnItsWay;
        return fState.compare_exchange_strong(expected, inState);
    }

    std::atomic<State> fState = kOnItsWay;
    std::atomic<int64_t> fSteps = 0;
};

// A printer and what it can do.
class Destination {
public:
    // Each handle needs the one before it, so the order of the fields matters. A failure leaves
    // the later ones null, and IsThere has to look at the last alone. The connection may take 30
    // seconds, longer than callers wait.
    explicit Destination(const std::string& inName)
        : fServer(httpConnect2(cupsServer(), ippPort(), nullptr, AF_UNSPEC, cupsEncryption(), 1, 30000, nullptr)),
          fPrinter(fServer ? FindByName(fServer, inName) : nullptr),
          fInfo(fPrinter ? cupsCopyDestInfo(fServer, fPrinter) : nullptr) {}
    Destination(const Destination&) = delete;
    Destination& operator=(const Destination&) = delete;
    ~Destination() {
        // These functions accept null, which is what a failed constructor leaves, and what Print
        // leaves in fServer when it breaks the connection.
        cupsFreeDestInfo(fInfo);
        cupsFreeDests(fPrinter ? 1 : 0, fPrinter);
        httpClose(fServer);
    }

    bool IsThere() const { return fInfo; }
    PrinterPaper FindPaper(int32_t inWidth, int32_t inHeight) const;
    bool PrintsOnBothSides() const;
    bool Print(const PrinterJob& inJob, std::FILE* inDocument, Delivery& ioDelivery);

private:
    bool TakesAnySize(int32_t inWidth, int32_t inHeight) const;
    bool FindUsualSize(cups_size_t& outSize) const;
    bool Send(std::FILE* inDocument, Delivery& ioDelivery);

    http_t* fServer;
    cups_dest_t* fPrinter;
    cups_dinfo_t* fInfo;
    int fJob = 0;
};

} // namespace

// This is one millimetre: a sheet 21000 wide still counts as held by paper that is 20900 wide.
constexpr int32_t kTolerance = 100; // printers round the sizes of their papers

// CUPS calls the height length. The fit stays kSame until FindPaper says otherwise.
static PrinterPaper ToPaper(const cups_size_t& inSize) {
    return {inSize.width, inSize.length, {inSize.left, inSize.top, inSize.right, inSize.bottom}};
}

// The smallest and the largest size stand among its papers.
bool Destination::TakesAnySize(int32_t inWidth, int32_t inHeight) const {
    ipp_attribute_t* papers = cupsFindDestSupported(fServer, fPrinter, fInfo, CUPS_MEDIA);
    bool isLargeEnough = false, isSmallEnough = false;
    // A printer that names no papers has a count of 0 here, so the answer is no. Both limits must
    // be found, and they are inclusive, without the tolerance.
    for (int i = 0; i < ippGetCount(papers); i++) {
        const std::string name = ippGetString(papers, i, nullptr);
        const pwg_media_t* size = name.starts_with("custom_m") ? pwgMediaForPWG(name.c_str()) : nullptr;
        if (!size) continue;
        if (name.starts_with("custom_min_")) isLargeEnough = inWidth >= size->width && inHeight >= size->length;
        if (name.starts_with("custom_max_")) isSmallEnough = inWidth <= size->width && inHeight <= size->length;
    }
    return isLargeEnough && isSmallEnough;
}

// What the user has chosen for the printer, else what it has by itself. The library's own answer is Letter for whoever
// has chosen nothing.
bool Destination::FindUsualSize(cups_size_t& outSize) const {
    const char* name = cupsGetOption(CUPS_MEDIA, fPrinter->num_options, fPrinter->options);
    if (!name) name = ippGetString(cupsFindDestDefault(fServer, fPrinter, fInfo, CUPS_MEDIA), 0, nullptr);
    return name && cupsGetDestMediaByName(fServer, fPrinter, fInfo, name, CUPS_MEDIA_FLAGS_DEFAULT, &outSize);
}

PrinterPaper Destination::FindPaper(int32_t inWidth, int32_t inHeight) const {
    // Papers stand upright here, so a sheet of 29700 x 21000 is looked up as 21000 x 29700.
    const int32_t width = std::min(inWidth, inHeight), height = std::max(inWidth, inHeight);
    const auto holds = [=](const PrinterPaper& paper) {
        return paper.width >= width - kTolerance && paper.height >= height - kTolerance;
    };
    const auto isSame = [&](const PrinterPaper& paper) {
        return holds(paper) && paper.width <= width + kTolerance && paper.height <= height + kTolerance;
    };
    cups_size_t size{};
    // The library may answer with a size that has nothing to do with the question.
    if (cupsGetDestMediaBySize(fServer, fPrinter, fInfo, width, height, CUPS_MEDIA_FLAGS_DEFAULT, &size))
        if (const PrinterPaper paper = ToPaper(size); isSame(paper)) return paper;

    // If the usual paper can't be told, the sheet's own size takes its place, without edges.
    PrinterPaper usual{width, height};
    if (FindUsualSize(size)) usual = ToPaper(size);
    // A custom size has no edges of its own to ask for, so it borrows those of the usual paper.
    if (TakesAnySize(width, height)) return {width, height, usual.edges};
    usual.fit = PrinterPaper::kLarger;
    if (holds(usual)) return usual; // which is in the printer

    // If no paper holds the sheet, the usual one remains and the sheet is shrunk onto it.
    PrinterPaper best = usual;
    best.fit = PrinterPaper::kSmaller;
    // In 64 bits, because a large sheet of 84100 x 118900 has an area of 9999490000, which int32_t
    // can't hold.
    const auto area = [](const PrinterPaper& paper) { return int64_t(paper.width) * paper.height; };
    const int count = cupsGetDestMediaCount(fServer, fPrinter, fInfo, CUPS_MEDIA_FLAGS_DEFAULT);
    for (int i = 0; i < count; i++) {
        if (!cupsGetDestMediaByIndex(fServer, fPrinter, fInfo, i, CUPS_MEDIA_FLAGS_DEFAULT, &size)) continue;
        PrinterPaper paper = ToPaper(size);
        paper.fit = PrinterPaper::kLarger;
        // The first paper that holds the sheet replaces the one that is too small, whatever its
        // area; later ones have to be smaller. For an A4 sheet, 29700 x 42000 is taken first and
        // then gives way to 25000 x 35300.
        if (holds(paper) && (best.fit == PrinterPaper::kSmaller || area(paper) < area(best))) best = paper;
    }
    return best;
}

std::optional<PrinterPaper> FindPrinterPaper(const std::string& inPrinter, int32_t inWidth, int32_t inHeight) {
    // The name is captured by value, as the thread may outlive the caller's string. No paper comes
    // back both for an unknown printer and for a silent one.
    return AskBriefly([=]() -> std::optional<PrinterPaper> {
        const Destination printer(inPrinter);
        if (!printer.IsThere()) return std::nullopt;
        return printer.FindPaper(inWidth, inHeight);
    });
}

// As its user has chosen, else as it does by itself.
bool Destination::PrintsOnBothSides() const {
    // The first source that has a value decides: "None" for Duplex means one side, even if the
    // next option says "two-sided-long-edge".
    const char* sides = cupsGetOption("Duplex", fPrinter->num_options, fPrinter->options); // counts more
    if (!sides) sides = cupsGetOption(CUPS_SIDES, fPrinter->num_options, fPrinter->options);
    if (!sides) sides = ippGetString(cupsFindDestDefault(fServer, fPrinter, fInfo, CUPS_SIDES), 0, nullptr);
    const std::string_view chosen = sides ? sides : "";
    return chosen.starts_with("Duplex") || chosen.starts_with("two-sided");
}

bool PrintsOnBothSides(const std::string& inPrinter) {
    return AskBriefly([=] {
        const Destination printer(inPrinter);
        return printer.IsThere() && printer.PrintsOnBothSides();
    });
}

// ---- Jobs ----

namespace {

// Owns a CUPS list of options, which is why it can't be copied: both copies would free it. Adding
// a name again replaces its value, and may move the list, so Get belongs after the last change.
class Options {
public:
    explicit Options(const cups_dest_t& inPrinter) { // the user's own for it
        for (int i = 0; i < inPrinter.num_options; i++) Add(inPrinter.options[i].name, inPrinter.options[i].value);
    }
    Options(const Options&) = delete;
    Options& operator=(const Options&) = delete;
    ~Options() { cupsFreeOptions(fCount, fOptions); }

    void Add(const char* inName, const std::string& inValue) {
        fCount = cupsAddOption(inName, inValue.c_str(), fCount, &fOptions);
    }
    void Remove(const char* inName) { fCount = cupsRemoveOption(inName, fCount, &fOptions); }
    int Count() const { return fCount; }
    cups_option_t* Get() const { return fOptions; }

private:
    int fCount = 0;
    cups_option_t* fOptions = nullptr;
};

} // namespace

bool Destination::Print(const PrinterJob& inJob, std::FILE* inDocument, Delivery& ioDelivery) {
    const PrinterPaper paper = FindPaper(inJob.width, inJob.height);
    // Rounds to the nearest point: 21000 gives (1512000 + 1270) / 2540 = 595 and 29700 gives 842,
    // so A4 is asked for as "Custom.595x842".
    const auto points = [](int32_t length) { return std::to_string((length * 72 + 1270) / 2540); };
    Options options(*fPrinter);
    options.Remove("PageSize"); // would count more
    options.Add(CUPS_MEDIA, "Custom." + points(paper.width) + "x" + points(paper.height));
    options.Add(CUPS_COPIES, std::to_string(inJob.copies));
    // Two copies of three pages come as 1 2 3 1 2 3.
    options.Add("collate", "true");
    if (paper.fit == PrinterPaper::kSmaller) options.Add("print-scaling", "fit");
    if (!inJob.colored) options.Add(CUPS_PRINT_COLOR_MODE, CUPS_PRINT_COLOR_MODE_MONOCHROME);

    // Statuses up to this one are successes, some of them with remarks; the errors lie above it.
    if (!ioDelivery.GoOn() || cupsCreateDestJob(fServer, fPrinter, fInfo, &fJob, inJob.title.c_str(), options.Count(),
                                                options.Get()) > IPP_STATUS_OK_EVENTS_COMPLETE)
        return false;
    // Send has already settled the delivery as whole, so the caller can't give it up while the
    // server confirms it.
    if (Send(inDocument, ioDelivery))
        return cupsFinishDestDocument(fServer, fPrinter, fInfo) <= IPP_STATUS_OK_EVENTS_COMPLETE;
    // Without the mark of its end the server can't take the document for complete. The job is then
    // cancelled over another connection, as this one is gone; the null keeps the destructor from
    // closing it twice.
    httpClose(std::exchange(fServer, nullptr)); // in the middle of the document
    cupsCancelDestJob(CUPS_HTTP_DEFAULT, fPrinter, fJob);
    return false;
}

// All but the mark of its end.
bool Destination::Send(std::FILE* inDocument, Delivery& ioDelivery) {
    if (!ioDelivery.GoOn() || cupsStartDestDocument(fServer, fPrinter, fInfo, fJob, "", CUPS_FORMAT_PDF, 0, nullptr,
                                                    1) != HTTP_STATUS_CONTINUE)
        return false;
    std::vector<char> bytes(1 << 16);
    while (const size_t count = std::fread(bytes.data(), 1, bytes.size(), inDocument))
        if (!ioDelivery.GoOn() || cupsWriteRequestData(fServer, bytes.data(), count) != HTTP_STATUS_CONTINUE)
            return false;
    // A count of 0 means the end of the file or a failed read, which ferror tells apart. End comes
    // last because it can't be undone: by then the bytes have been flushed to the server.
    return !std::ferror(inDocument) && httpFlushWrite(fServer) >= 0 && ioDelivery.End();
}

FileError SendToPrinter(const PrinterJob& inJob, std::FILE* inDocument) {
    using Clock = std::chrono::steady_clock;
    const auto delivery = std::make_shared<Delivery>();
    // The thread gets the file and closes it with the last reference, even if the caller has long
    // returned. The delivery is shared for the same reason.
    auto answer = Ask([=, document = std::shared_ptr<std::FILE>(inDocument, std::fclose)] {
        Destination printer(inJob.printer);
        return printer.IsThere() && printer.Print(inJob, document.get(), *delivery);
    });
    int64_t steps = 0;
    Clock::time_point lastStep = Clock::now();
    while (answer.wait_for(20ms) != std::future_status::ready) {
        // Any change of the count restarts the clock. Connecting and finding the paper report no
        // steps, so together they have to fit into kPatience.
        if (const int64_t now = delivery->Steps(); now != steps) {
            steps = now;
            lastStep = Clock::now();
        }
        const bool isSilent = Clock::now() - lastStep > kPatience;
        // A server that has the whole document but doesn't confirm it counts as a success.
        if (isSilent && delivery->IsWhole()) return kNoError;
        const bool isStopped = !delivery->IsWhole() && Desktop::Current().TakeEscape();
        // GiveUp fails if the thread has reached the end since the check above. The loop then goes
        // on and waits for the confirmation instead. If it succeeds, the next GoOn or End in the
        // thread returns false.
        if ((isSilent || isStopped) && delivery->GiveUp()) return isStopped ? kUserCancelled : kIOError;
    }
    return answer.get() ? kNoError : kIOError;
}

} // namespace platform
