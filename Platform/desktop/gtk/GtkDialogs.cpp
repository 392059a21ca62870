// The system's dialogs for files and colours.
#include "Platform/desktop/gtk/GtkDesktop.h"
#include "Platform/text/Unicode.h"

#include <algorithm>
#include <cmath>

namespace platform {

// The window that a dialog is laid over, or null when none is open, in which case GTK gives the
// dialog no parent.
static GtkWindow* FrontWindow(const Desktop& inDesktop) {
    const Window* front = inDesktop.FindFrontWindow();
    return front ? GTK_WINDOW(static_cast<const GtkDesktopWindow*>(front)->GetWidget()) : nullptr;
}

// What follows may take long: the dialog has to be gone from the screen before, with the frame that the window manager
// has given it.
static void CloseDialog(GtkDesktop& ioDesktop, GtkWidget* inDialog) {
    // The timer ends the loop below. gtk_main_iteration sleeps until something happens, so on a
    // quiet screen only the timer wakes it. In these 50 milliseconds the destruction and the
    // redrawing of what lay beneath are handled.
    constexpr guint milliseconds = 50;
    ioDesktop.HandKeysOn(inDialog);
    gtk_widget_destroy(inDialog);
    bool isGone = false;
    // It writes to a local variable, which works because the loop can't be left before the timer
    // has run, and the timer runs just once.
    const auto end = +[](gpointer gone) -> gboolean {
        *static_cast<bool*>(gone) = true;
        return G_SOURCE_REMOVE;
    };
    g_timeout_add(milliseconds, end, &isGone);
    while (!isGone) gtk_main_iteration();
    gdk_display_flush(gdk_display_get_default());
}

// Colours have red in the lowest byte. 0x336699 is shown as red 0x99 = 153/255 = 0.6, green 0x66 =
// 0.4 and blue 0x33 = 0.2, and if it is accepted as it stands, the same number comes back.
std::optional<uint32_t> GtkDesktop::PickColor(uint32_t inStart) {
    GtkWidget* const dialog = gtk_color_chooser_dialog_new("Colour", FrontWindow(*this));
    GdkRGBA color{(inStart & 0xFF) / 255.0, (inStart >> 8 & 0xFF) / 255.0, (inStart >> 16 & 0xFF) / 255.0, 1};
    gtk_color_chooser_set_use_alpha(GTK_COLOR_CHOOSER(dialog), false);
    gtk_color_chooser_set_rgba(GTK_COLOR_CHOOSER(dialog), &color);
    const bool isChosen = gtk_dialog_run(GTK_DIALOG(dialog)) == GTK_RESPONSE_OK;
    // Has to be read before CloseDialog, which destroys the chooser.
    gtk_color_chooser_get_rgba(GTK_COLOR_CHOOSER(dialog), &color);
    CloseDialog(*this, dialog);
    if (!isChosen) return std::nullopt;
    // Rounds rather than cuts, so that a part which comes back as 152.9999 is 153 again and a
    // colour nobody touched doesn't drift.
    const auto byte = [](double part) { return uint32_t(std::lround(part * 255)); };
    return byte(color.red) | byte(color.green) << 8 | byte(color.blue) << 16;
}

// A file that is saved ends as its type does, whatever its name ended with while another type was chosen. Endings that
// no type has are the person's own; "Dr. Wren" has none.
static void CompleteName(std::filesystem::path& ioPath, const FileQuestion& inQuestion, size_t inType) {
    // With the types txt and rtf, "letter.txt" becomes "letter.rtf" when rtf is chosen: the old
    // ending belongs to another type, so it is taken off before the new one is added. "LETTER.RTF"
    // stays as it is, since case doesn't count.
    const std::string extension = ioPath.extension();
    const auto isFor = [&](const FileQuestion::Type& type) {
        return g_ascii_strcasecmp(extension.c_str(), ("." + type.extension).c_str()) == 0;
    };
    // Also covers questions without types: the index is then past the end and the name is left
    // alone.
    if (inType >= inQuestion.types.size() || isFor(inQuestion.types[inType])) return;
    const bool isOfOther = std::ranges::any_of(inQuestion.types, isFor);
    if (isOfOther) ioPath.replace_extension();
    // Looked at after another type's ending has gone. A person's own ending keeps the type's from
    // being added, unless the question has a fixed ending.
    const bool isOwn = !inQuestion.fixedEnding && FindEnding(ioPath.filename().string()) != std::string::npos;
    // A type without an extension adds nothing, but the ending of another type has been removed
    // all the same.
    if (const std::string& ending = inQuestion.types[inType].extension; !ending.empty() && (isOfOther || !isOwn))
        ioPath += "." + ending;
}

// Who types "letter.doc" means that type, also in front of the ending that was proposed.
static size_t TakeTypedType(std::filesystem::path& ioPath, const FileQuestion& inQuestion) {
    // With txt proposed, "letter.doc.txt" is first cut to "letter.doc". If doc is one of the
    // types, the path becomes "letter.doc" and doc's index is the answer. Plain "letter.txt" is
    // cut to "letter", which names no type, so the path stays whole and the proposed type holds.
    // The proposed index must be valid; ChooseFile tests that before the call.
    std::filesystem::path name = ioPath;
    if (name.extension() == "." + inQuestion.types[inQuestion.type].extension) name.replace_extension();
    const auto typed = std::ranges::find(inQuestion.types, name.extension().string(),
                                         [](const FileQuestion::Type& type) { return "." + type.extension; });
    if (typed == inQuestion.types.end()) return inQuestion.type;
    ioPath = name;
    return size_t(typed - inQuestion.types.begin());
}

// The filters stand in the order of the types, so a filter's place is its type's index. A filter
// that isn't among them counts as the first type; where there are no types, CompleteName turns
// that 0 away.
static size_t GetChosenType(GtkFileChooser* inChooser, const std::vector<GtkFileFilter*>& inFilters) {
    const auto chosen = std::ranges::find(inFilters, gtk_file_chooser_get_filter(inChooser));
    return chosen == inFilters.end() ? 0 : size_t(chosen - inFilters.begin());
}

namespace {
// A name follows the type that is chosen for it.
struct NameFollower {
    // Both are borrowed from ChooseFile, whose locals live until the dialog has been destroyed, so
    // the signal can't come after them.
    const FileQuestion& question;
    const std::vector<GtkFileFilter*>& filters;

    static void TypeChanged(GtkFileChooser* inChooser, GParamSpec*, gpointer inSelf) {
        const auto& [question, filters] = *static_cast<NameFollower*>(inSelf);
        gchar* const shown = gtk_file_chooser_get_current_name(inChooser);
        std::filesystem::path name = shown ? shown : "";
        g_free(shown);
        // An empty field stays empty, or it could be filled with a bare ending.
        if (name.empty()) return;
        CompleteName(name, question, GetChosenType(inChooser, filters));
        gtk_file_chooser_set_current_name(inChooser, name.c_str());
    }
};
} // namespace

// Asks over the file dialog itself. Only the Replace button agrees; closing the question or
// pressing Escape counts as a no.
static bool MayReplace(GtkWindow* inOver, const std::filesystem::path& inFile) {
    GtkWidget* const dialog =
        gtk_message_dialog_new(inOver, GTK_DIALOG_MODAL, GTK_MESSAGE_QUESTION, GTK_BUTTONS_NONE,
                               "There is a file “%s” already. Replace it?", inFile.filename().c_str());
    gtk_dialog_add_buttons(GTK_DIALOG(dialog), "_Cancel", GTK_RESPONSE_CANCEL, "_Replace", GTK_RESPONSE_ACCEPT,
                           nullptr);
    // Return on its own must not overwrite a file.
    gtk_dialog_set_default_response(GTK_DIALOG(dialog), GTK_RESPONSE_CANCEL);
    const bool agrees = gtk_dialog_run(GTK_DIALOG(dialog)) == GTK_RESPONSE_ACCEPT;
    gtk_widget_destroy(dialog);
    return agrees;
}

// One for each type, in their order.
static std::vector<GtkFileFilter*> AddFilters(GtkFileChooser* ioChooser, const FileQuestion& inQuestion) {
    std::vector<GtkFileFilter*> filters;
    for (const FileQuestion::Type& type : inQuestion.types) {
        // A filter is made even if the types aren't shown, so that the list keeps one for each
        // type and its indices stay valid.
        GtkFileFilter* const filter = filters.emplace_back(gtk_file_filter_new());
        gtk_file_filter_set_name(filter, ToUTF8(type.name).c_str());
        const auto shows = +[](const GtkFileFilterInfo* file, gpointer context) -> gboolean {
            const auto& wanted = *static_cast<const FileQuestion::Type*>(context);
            // Files without a local name can't be tested, so they are shown, as everything is for
            // a type without a test.
            return !wanted.shows || !file->filename || wanted.shows(FileRef(file->filename));
        };
        // The filter keeps a bare pointer to the type, so the question must outlive the dialog and
        // its types must not move meanwhile.
        gtk_file_filter_add_custom(filter, GTK_FILE_FILTER_FILENAME, shows, gpointer(&type), nullptr);
        if (inQuestion.showsTypes) gtk_file_chooser_add_filter(ioChooser, filter);
    }
    if (inQuestion.type < filters.size()) gtk_file_chooser_set_filter(ioChooser, filters[inQuestion.type]);
    return filters;
}

// Of pictures; other files have none.
static void AddPreview(GtkFileChooser* ioChooser) {
    gtk_file_chooser_set_preview_widget(ioChooser, gtk_image_new());
    const auto show = +[](GtkFileChooser* chooser, gpointer) {
        constexpr int size = 200;
        gchar* const name = gtk_file_chooser_get_preview_filename(chooser);
        // Folders and pipes are passed over; opening a pipe to look for a picture could wait
        // forever.
        const bool isFile = name && std::filesystem::is_regular_file(name);
        // Fits the picture into 200 by 200 and keeps its proportions. Null stands for a file that
        // isn't a picture, and then the preview is hidden below.
        GdkPixbuf* const picture = isFile ? gdk_pixbuf_new_from_file_at_size(name, size, size, nullptr) : nullptr;
        gtk_image_set_from_pixbuf(GTK_IMAGE(gtk_file_chooser_get_preview_widget(chooser)), picture);
        gtk_file_chooser_set_preview_widget_active(chooser, picture != nullptr);
        // The image widget holds a reference of its own.
        if (picture) g_object_unref(picture);
        g_free(name);
    };
    g_signal_connect(ioChooser, "update-preview", G_CALLBACK(show), nullptr);
}

// The selection without the file that the answer already names, so that none is listed twice.
static std::vector<FileRef> GetOtherFiles(GtkFileChooser* inChooser, const std::filesystem::path& inFirst) {
    std::vector<FileRef> others;
    GSList* const names = gtk_file_chooser_get_filenames(inChooser);
    for (const GSList* name = names; name; name = name->next)
        if (const auto* path = static_cast<const char*>(name->data); path != inFirst) others.emplace_back(path);
    // Both the list and the names in it belong to the caller.
    g_slist_free_full(names, g_free);
    return others;
}

std::optional<FileAnswer> GtkDesktop::ChooseFile(const FileQuestion& inQuestion) {
    GtkWidget* const dialog = gtk_file_chooser_dialog_new(
        inQuestion.message.empty() ? nullptr : ToUTF8(inQuestion.message).c_str(), FrontWindow(*this),
        inQuestion.saving ? GTK_FILE_CHOOSER_ACTION_SAVE : GTK_FILE_CHOOSER_ACTION_OPEN, "_Cancel", GTK_RESPONSE_CANCEL,
        inQuestion.saving ? "_Save" : "_Open", GTK_RESPONSE_ACCEPT, nullptr);
    gtk_dialog_set_default_response(GTK_DIALOG(dialog), GTK_RESPONSE_ACCEPT);
    GtkFileChooser* const chooser = GTK_FILE_CHOOSER(dialog);
    gtk_file_chooser_set_current_folder(chooser,
                                        inQuestion.folder.IsSet() ? inQuestion.folder.Path().c_str() : fFolder.c_str());
    gtk_file_chooser_set_select_multiple(chooser, inQuestion.several);
    if (inQuestion.previews) AddPreview(chooser);
    constexpr const char* stationery = "stationery";
    if (inQuestion.stationery) gtk_file_chooser_add_choice(chooser, stationery, "Stationery", nullptr, nullptr);

    const std::vector<GtkFileFilter*> filters = AddFilters(chooser, inQuestion);
    NameFollower follower{inQuestion, filters};
    if (inQuestion.saving) {
        std::filesystem::path name = ToUTF8(inQuestion.name);
        CompleteName(name, inQuestion, inQuestion.type);
        gtk_file_chooser_set_current_name(chooser, name.c_str());
        // Connected after the filter and the name have been set, so that only the person's choices
        // arrive there.
        g_signal_connect(chooser, "notify::filter", G_CALLBACK(NameFollower::TypeChanged), &follower);
    }

    std::optional<FileAnswer> answer;
    // Goes round again only when the person declines to replace a file; cancelling leaves the
    // answer empty.
    while (!answer && gtk_dialog_run(GTK_DIALOG(dialog)) == GTK_RESPONSE_ACCEPT) {
        gchar* const name = gtk_file_chooser_get_filename(chooser);
        if (!name) break;
        const std::filesystem::path typed(name);
        g_free(name);
        size_t type = GetChosenType(chooser, filters);
        std::filesystem::path path = typed;
        // A typed ending counts only while the proposed type is still chosen. Whoever picked
        // another type in the dialog gets that one.
        if (inQuestion.saving && type == inQuestion.type && type < filters.size())
            type = TakeTypedType(path, inQuestion);
        if (inQuestion.saving) CompleteName(path, inQuestion, type);
        // Asked about the completed path, since "letter" may be free while "letter.txt" exists.
        // After a no, the dialog goes on with the completed name in its field.
        if (inQuestion.saving && std::filesystem::exists(path) && !MayReplace(GTK_WINDOW(dialog), path))
            gtk_file_chooser_set_current_name(chooser, path.filename().c_str());
        else
            answer = FileAnswer{FileRef(path), type};
        if (answer && inQuestion.several) answer->others = GetOtherFiles(chooser, path);
        // A choice without options is a check box, whose state GTK gives as the text "true" or
        // "false".
        if (answer && inQuestion.stationery)
            answer->stationery = gtk_file_chooser_get_choice(chooser, stationery) == std::string_view("true");
        // The next question that names no folder of its own opens here.
        fFolder = path.parent_path();
    }
    CloseDialog(*this, dialog);
    return answer;
}

} // namespace platform
