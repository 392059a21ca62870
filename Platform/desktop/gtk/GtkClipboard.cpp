/*
 * Offers flavours to other programs through GTK and reads theirs, converting between flavour types
 * and GTK targets. Going out, Put and Promise fill fFlavours and Offer claims the clipboard; data
 * is converted once somebody asks. Coming in, Has and Get look for picture files first, then
 * IsThere checks the targets and Fetch requests them through Ask, which runs the main loop while
 * it waits. So other code can run in the middle of a read. Forget raises fOwner when the owner
 * changes, which ends such waits and drops what was learned of the old owner.
 */
#include "Platform/desktop/gtk/GtkClipboard.h"

#include "Platform/Bytes.h"
#include "Platform/drawing/Pictures.h"
#include "Platform/text/Unicode.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <dlfcn.h>
#include <filesystem>
#include <gdk/gdkx.h>

namespace platform {

// Packs four letters with the first one highest: "PNGf" gives 0x504E4766. The array of five counts
// the closing zero, so a literal of another length doesn't compile.
constexpr uint32_t Code(const char (&inText)[5]) {
    return uint32_t(uint8_t(inText[0])) << 24 | uint32_t(uint8_t(inText[1])) << 16 | uint32_t(uint8_t(inText[2])) << 8 |
           uint8_t(inText[3]);
}

// The order matters: Fetch asks from the top and takes the first usable answer, so the better
// targets of a type stand first.
static constexpr struct {
    uint32_t type;
    const char* target;
    bool isTakenOnly = false; // there are better ones to give
} kTargets[] = {{kUnicodeTextFlavour, "UTF8_STRING"},     {kUnicodeTextFlavour, "text/plain;charset=utf-8"},
                {kUnicodeTextFlavour, "text/plain"},      {kRichTextFlavour, "text/rtf"},
                {kRichTextFlavour, "application/rtf"},    {kRichTextFlavour, "text/richtext"},
                {kPictureFlavour, "image/png"},           {kPictureFlavour, "image/jpeg"},
                {kPictureFlavour, "image/tiff"},          {kPictureFlavour, "image/bmp"},
                {kPictureFlavour, "image/svg+xml", true}, {kPictureFlavour, "image/gif", true},
                {kPictureFlavour, "image/webp", true},    {kFilesFlavour, "text/uri-list"}};

// Types that nobody else knows are named by their code.
static constexpr std::string_view kPrivate = "application/x-vergo-";

// Besides the table's targets, a type gets a private one that passes its bytes on unchanged:
// 0x504E4766 adds the prefix with "504e4766". It comes last, behind the common formats. Text has
// none, as UTF-8 targets serve it.
std::vector<std::string> GetTargets(uint32_t inType, bool inToGive) {
    std::vector<std::string> targets;
    for (const auto& [type, target, isTakenOnly] : kTargets)
        if (type == inType && !(inToGive && isTakenOnly)) targets.emplace_back(target);
    if (inType == kUnicodeTextFlavour) return targets;
    // Eight hex digits and the closing zero.
    char name[9];
    std::snprintf(name, sizeof name, "%08x", inType);
    targets.push_back(std::string(kPrivate) + name);
    return targets;
}

// The way back from GetTargets. A name that is neither in the table nor private gives 0.
uint32_t FindFlavour(const std::string& inTarget) {
    for (const auto& [type, target, isTakenOnly] : kTargets)
        if (inTarget == target) return type;
    if (!inTarget.starts_with(kPrivate)) return 0;
    return uint32_t(std::strtoul(inTarget.c_str() + kPrivate.size(), nullptr, 16));
}

static bool IsPrivate(const std::string& inTarget) { return inTarget.starts_with(kPrivate); }

std::vector<uint8_t> ToTarget(uint32_t inType, std::span<const uint8_t> inData, const std::string& inTarget) {
    const auto bytes = [](const std::string& text) { return std::vector<uint8_t>(text.begin(), text.end()); };
    if (inType == kUnicodeTextFlavour) {
        std::u16string text;
        // Text flavours hold two bytes for each UTF-16 unit; an odd byte at the end is left out.
        for (size_t i = 0; i + 1 < inData.size(); i += 2) text += char16_t(GetU16(&inData[i]));
        // Paragraphs end in a carriage return inside, but in a line feed for other programs.
        std::ranges::replace(text, u'\r', u'\n');
        return bytes(ToUTF8(text));
    }
    if (inType == kPictureFlavour && !IsPrivate(inTarget)) {
        // PNG stands for any picture target that isn't named here.
        const uint32_t format = inTarget == "image/jpeg"   ? Code("JPEG")
                                : inTarget == "image/tiff" ? Code("TIFF")
                                : inTarget == "image/bmp"  ? Code("BMPf")
                                                           : Code("PNGf");
        // A picture that can't be exported gives no bytes.
        return bytes(ExportImage(inData, format).value_or(""));
    }
    return {inData.begin(), inData.end()};
}

std::vector<std::string> FindPictureFiles(std::span<const uint8_t> inAddresses) {
    const std::string list(inAddresses.begin(), inAddresses.end());
    const std::unique_ptr<gchar*, decltype(&g_strfreev)> addresses(g_uri_list_extract_uris(list.c_str()), g_strfreev);
    std::vector<std::string> paths;
    for (gchar** address = addresses.get(); *address; address++) {
        // The path is null for an address that isn't a local file, such as one on the web, and
        // gdk-pixbuf gives no info on a file that it doesn't know as a picture. Both are passed
        // over, so a mixed list still gives its pictures.
        const std::unique_ptr<gchar, decltype(&g_free)> path(g_filename_from_uri(*address, nullptr, nullptr), g_free);
        if (path && gdk_pixbuf_get_file_info(path.get(), nullptr, nullptr)) paths.emplace_back(path.get());
    }
    return paths;
}

Flavours ReadPictureFiles(const std::vector<std::string>& inPaths) {
    std::vector<PictureData> pictures;
    for (const std::string& path : inPaths) {
        gchar* bytes = nullptr;
        gsize size = 0;
        // A file that has gone or can't be read is skipped, and so is one that ImportImage
        // refuses; the others still count.
        if (!g_file_get_contents(path.c_str(), &bytes, &size, nullptr)) continue;
        const std::unique_ptr<gchar, decltype(&g_free)> owned(bytes, g_free);
        if (auto picture = ImportImage({reinterpret_cast<const uint8_t*>(bytes), size}))
            pictures.push_back(*std::move(picture));
    }
    return FlavoursOfPictures(std::move(pictures));
}

std::vector<uint8_t> FromTarget(uint32_t inType, std::span<const uint8_t> inData, const std::string& inTarget) {
    if (inType == kUnicodeTextFlavour) {
        std::vector<uint8_t> text;
        // Writes the high byte first: "A" becomes 0x00 0x41.
        for (const char16_t unit : ToUTF16({reinterpret_cast<const char*>(inData.data()), inData.size()})) {
            text.push_back(uint8_t(unit >> 8));
            text.push_back(uint8_t(unit));
        }
        return text;
    }
    if (inType == kPictureFlavour && !IsPrivate(inTarget)) return ImportImage(inData).value_or(PictureData());
    return {inData.begin(), inData.end()};
}

// The caller owns the list and must unref it. The type goes along as the info of each target, and
// GTK hands it back with a request, so that the name needn't be looked up again.
GtkTargetList* NewTargetList(const Flavours& inFlavours) {
    GtkTargetList* const list = gtk_target_list_new(nullptr, 0);
    for (const auto& [type, data] : inFlavours)
        for (const std::string& target : GetTargets(type, true))
            gtk_target_list_add(list, gdk_atom_intern(target.c_str(), false), 0, type);
    return list;
}

void GiveFlavour(uint32_t inType, std::span<const uint8_t> inData, GtkSelectionData& ioSelection) {
    const GdkAtom target = gtk_selection_data_get_target(&ioSelection);
    gchar* const name = gdk_atom_name(target);
    const std::vector<uint8_t> data = ToTarget(inType, inData, name);
    g_free(name);
    // 8 is the size of a unit in bits, so nobody swaps bytes. GTK copies the data, which may
    // therefore end with this function.
    gtk_selection_data_set(&ioSelection, target, 8, data.data(), gint(data.size()));
}

// ---- The clipboard ----

static GtkClipboard* System() { return gtk_clipboard_get(GDK_SELECTION_CLIPBOARD); }

// What another program was asked for. It may be busy, or gone, and its answer come late or never: nobody waits for
// long, and not at all once the clipboard is another one's.
struct GtkRequest {
    GtkSelectionData* answer = nullptr; // null as long as there is none
    bool isOver = false;

    GtkRequest() = default;
    GtkRequest(const GtkRequest&) = delete;
    GtkRequest& operator=(const GtkRequest&) = delete;
    ~GtkRequest() {
        if (answer) gtk_selection_data_free(answer);
    }
};

// Leaves one of three states: over with an answer; over without one, when the owner refused; or
// not over, when time ran out or the owner changed. inOwner is a reference on purpose: Forget
// changes the count behind it while the loop runs, and a copy would never show that.
static std::shared_ptr<GtkRequest> Ask(const std::string& inTarget, const int32_t& inOwner) {
    constexpr guint kMilliseconds = 5000;
    auto request = std::make_shared<GtkRequest>();
    const auto take = +[](GtkClipboard*, GtkSelectionData* answer, gpointer context) {
        // The callback owns a share of its own, made with new below, and deletes it here. An
        // answer that comes after Ask has returned thus still finds a living request.
        const std::unique_ptr<std::shared_ptr<GtkRequest>> asked(static_cast<std::shared_ptr<GtkRequest>*>(context));
        // A negative length means that the request failed. GTK frees the answer after the
        // callback, so it has to be copied.
        if (gtk_selection_data_get_length(answer) >= 0) (*asked)->answer = gtk_selection_data_copy(answer);
        (*asked)->isOver = true;
    };
    gtk_clipboard_request_contents(System(), gdk_atom_intern(inTarget.c_str(), false), take,
                                   new std::shared_ptr<GtkRequest>(request));
    bool isLate = false;
    // Returns true to keep the timer alive; had it ended by itself, g_source_remove below would
    // look for a source that is gone.
    const auto stop = +[](gpointer late) -> gboolean { return *static_cast<bool*>(late) = true; };
    const guint timer = g_timeout_add(kMilliseconds, stop, &isLate);
    // Each iteration may block until something happens; the timer makes sure that something does.
    // The count is remembered once, before the first iteration.
    for (const int32_t asked = inOwner; !request->isOver && !isLate && asked == inOwner;) gtk_main_iteration();
    g_source_remove(timer);
    return request;
}

GtkClipboardFlavours::GtkClipboardFlavours() {
    const auto forget =
        +[](GtkClipboard*, GdkEvent*, gpointer self) { static_cast<GtkClipboardFlavours*>(self)->Forget(); };
    fOwnerSignal = g_signal_connect(System(), "owner-change", G_CALLBACK(forget), this);
}

// Also where an X server is only a part of the session.
static bool IsInWaylandSession() {
    GdkDisplay* const display = gdk_display_get_default();
    // With true, XInternAtom doesn't make the atom but looks for it, so the answer is false where
    // no program has used that name on this server.
    return !GDK_IS_X11_DISPLAY(display) || XInternAtom(gdk_x11_display_get_xdisplay(display), "WL_SURFACE_ID", true);
}

// To a program that lies beside this library.
static void HandOver(const Flavours& inFlavours, bool inIsWayland) {
    Dl_info self;
    // Finds the path of the library that holds this very function; the program's name then
    // replaces the last part of it.
    if (!dladdr(reinterpret_cast<void*>(&HandOver), &self)) return;
    std::string program = std::filesystem::path(self.dli_fname).replace_filename("vergo-clipboard");
    char wayland[] = "wayland";
    // The list ends at its first null, so without Wayland the program gets no argument.
    gchar* arguments[] = {program.data(), inIsWayland ? wayland : nullptr, nullptr};
    constexpr auto kSilently = GSpawnFlags(G_SPAWN_STDOUT_TO_DEV_NULL | G_SPAWN_STDERR_TO_DEV_NULL);
    gint input;
    if (!g_spawn_async_with_pipes("/", arguments, nullptr, kSilently, nullptr, nullptr, nullptr, &input, nullptr,
                                  nullptr, nullptr))
        return;
    FILE* const out = fdopen(input, "wb");
    // Each flavour goes through the pipe as its type and its size, four bytes each, and then its
    // data: five bytes of data make 13. The sizes are what tells the reader where the next one
    // starts.
    for (const auto& [type, data] : inFlavours) {
        uint8_t head[8];
        PutU32(head, type);
        PutU32(head + 4, uint32_t(data.size()));
        fwrite(head, 1, sizeof head, out);
        fwrite(data.data(), 1, data.size(), out);
    }
    // Closes the pipe, too, which is how the program learns that no more flavours come.
    fclose(out);
}

// What was copied stays when this program has ended.
GtkClipboardFlavours::~GtkClipboardFlavours() {
    // Comes first, so that the changes of owner below don't call Forget on an object that is being
    // destroyed.
    g_signal_handler_disconnect(System(), fOwnerSignal);
    // When another program has taken the clipboard, there is nothing of ours to keep.
    if (!fIsOffered) return;
    GdkDisplay* const display = gdk_display_get_default();
    const bool hasKeeper = gdk_display_supports_clipboard_persistence(display), isWayland = IsInWaylandSession();
    if (hasKeeper) {
        // Null and 0 stand for all targets that are offered. Storing lets the keeper fetch them
        // through the callback in Offer, so fFlavours must still be whole.
        gtk_clipboard_set_can_store(System(), nullptr, 0);
        gtk_clipboard_store(System());
    }
    // Storing can have cost us the clipboard, hence the second look. GTK holds a pointer to this
    // object for its callbacks, and clearing makes it let go.
    if (fIsOffered) gtk_clipboard_clear(System());
    gdk_display_sync(display); // the clearing mustn't reach what is kept
    // Some Wayland sessions only claim to keep what X programs had.
    if (!hasKeeper || isWayland) HandOver(fFlavours.GetAll(), isWayland);
}

void GtkClipboardFlavours::Clear() {
    fFlavours.Clear();
    // GTK calls lose for an offer of ours, which resets fIsOffered.
    gtk_clipboard_clear(System());
}

bool GtkClipboardFlavours::Put(uint32_t inType, std::span<const uint8_t> inData) {
    fFlavours.Put(inType, inData);
    // Offers everything anew, since the targets of an offer are fixed when it is made and the new
    // type would be missing.
    Offer();
    return fIsOffered;
}

void GtkClipboardFlavours::Promise(std::span<const uint32_t> inTypes, OfferedFlavours::Writer inWrite) {
    fFlavours.Promise(inTypes, std::move(inWrite));
    Offer();
}

void GtkClipboardFlavours::Offer() {
    GtkTargetList* const list = NewTargetList(fFlavours.GetAll());
    gint count = 0;
    GtkTargetEntry* const targets = gtk_target_table_new_from_list(list, &count);
    // Runs whenever a program asks, maybe long after Offer. The flavours can have changed since,
    // so a type that is gone is left unanswered.
    const auto give = +[](GtkClipboard*, GtkSelectionData* selection, guint type, gpointer self) {
        OfferedFlavours& flavours = static_cast<GtkClipboardFlavours*>(self)->fFlavours;
        if (flavours.Has(type)) GiveFlavour(type, flavours.Find(type), *selection);
    };
    const auto lose =
        +[](GtkClipboard*, gpointer self) { static_cast<GtkClipboardFlavours*>(self)->fIsOffered = false; };
    // Replacing an earlier offer of ours calls its lose, which sets fIsOffered to false; the
    // result is stored after that and has the last word.
    fIsOffered = gtk_clipboard_set_with_data(System(), targets, guint(count), give, lose, this);
    gtk_target_table_free(targets, count);
    gtk_target_list_unref(list);
}

void GtkClipboardFlavours::Forget() {
    // Each Ask that is still waiting compares this count and gives up.
    fOwner++;
    fTargets.reset();
    fPictureFiles.reset();
}

// Where one ends while it is asked, the next one is. Some take the clipboard from each other without an end.
bool GtkClipboardFlavours::IsThere(uint32_t inType) {
    constexpr int32_t kMostOwners = 10;
    for (int32_t i = 0; i < kMostOwners && !fTargets; i++) {
        const int32_t asked = fOwner;
        const std::shared_ptr<GtkRequest> targets = Ask("TARGETS", fOwner);
        // Kept just when the owner is still the one that was asked. A request that ran out of time
        // is kept as well, so a busy program doesn't cost five seconds at each call, and a late
        // answer can still fill it.
        if (asked == fOwner) fTargets = targets;
    }
    GdkAtom* targets = nullptr;
    gint count = 0;
    if (!fTargets || !fTargets->answer || !gtk_selection_data_get_targets(fTargets->answer, &targets, &count))
        return false;
    const bool has = std::any_of(targets, targets + count, [=](GdkAtom target) {
        const std::unique_ptr<gchar, decltype(&g_free)> name(gdk_atom_name(target), g_free);
        return FindFlavour(name.get()) == inType;
    });
    g_free(targets);
    return has;
}

std::optional<std::vector<uint8_t>> GtkClipboardFlavours::Fetch(uint32_t inType) {
    for (const std::string& target : GetTargets(inType, false)) {
        const std::shared_ptr<GtkRequest> request = Ask(target, fOwner);
        // Not over means late or another owner, so further targets aren't tried: each could cost
        // the full wait again.
        if (!request->isOver) return std::nullopt;
        // A refusal, or data that converts to nothing, leads to the next target. When PNG fails,
        // JPEG is asked for.
        if (!request->answer) continue;
        const gint size = gtk_selection_data_get_length(request->answer);
        std::vector<uint8_t> data;
        if (size > 0) data = FromTarget(inType, {gtk_selection_data_get_data(request->answer), size_t(size)}, target);
        if (!data.empty()) return data;
    }
    return std::nullopt;
}

// An empty list is remembered as well, so that an owner without picture files is searched once.
// The reference lasts until Forget, which can run inside any later Ask.
const std::vector<std::string>& GtkClipboardFlavours::GetPictureFiles() {
    if (!fPictureFiles) {
        const auto addresses = IsThere(kFilesFlavour) ? Fetch(kFilesFlavour) : std::nullopt;
        fPictureFiles = addresses ? FindPictureFiles(*addresses) : std::vector<std::string>();
    }
    return *fPictureFiles;
}

bool GtkClipboardFlavours::Has(uint32_t inType) {
    if (fIsOffered) return fFlavours.Has(inType);
    const size_t files = GetPictureFiles().size();
    if (!files) return IsThere(inType);
    // Picture files hide whatever else the owner has. One file counts as a picture, two or more as
    // pictures, too.
    return inType == kPictureFlavour || (inType == kPicturesFlavour && files > 1);
}

std::optional<std::vector<uint8_t>> GtkClipboardFlavours::Get(uint32_t inType) {
    if (fIsOffered) return fFlavours.Get(inType);
    // Some programs answer with what they have, whatever they are asked for.
    if (GetPictureFiles().empty()) return IsThere(inType) ? Fetch(inType) : std::nullopt;
    // Reads the files at each call, not when they were found, so one that has gone since is
    // missing from the result.
    return Has(inType) ? OfferedFlavours(ReadPictureFiles(GetPictureFiles())).Get(inType) : std::nullopt;
}

} // namespace platform
