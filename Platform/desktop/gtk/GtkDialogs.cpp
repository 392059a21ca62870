// The system's dialogs for files and colours.
#include "Platform/desktop/gtk/GtkDesktop.h"
#include "Platform/text/Unicode.h"

#include <algorithm>
#include <cmath>

namespace platform {

static GtkWindow* ActiveWindow(const Desktop& inDesktop) {
    const Window* active = inDesktop.GetActiveWindow();
    return active ? GTK_WINDOW(static_cast<const GtkDesktopWindow*>(active)->GetWidget()) : nullptr;
}

std::optional<uint32_t> GtkDesktop::PickColor(uint32_t inStart) {
    GtkWidget* const dialog = gtk_color_chooser_dialog_new(nullptr, ActiveWindow(*this));
    GdkRGBA color{(inStart & 0xFF) / 255.0, (inStart >> 8 & 0xFF) / 255.0, (inStart >> 16 & 0xFF) / 255.0, 1};
    gtk_color_chooser_set_use_alpha(GTK_COLOR_CHOOSER(dialog), false);
    gtk_color_chooser_set_rgba(GTK_COLOR_CHOOSER(dialog), &color);
    const bool isChosen = gtk_dialog_run(GTK_DIALOG(dialog)) == GTK_RESPONSE_OK;
    gtk_color_chooser_get_rgba(GTK_COLOR_CHOOSER(dialog), &color);
    gtk_widget_destroy(dialog);
    if (!isChosen) return std::nullopt;
    const auto byte = [](double part) { return uint32_t(std::lround(part * 255)); };
    return byte(color.red) | byte(color.green) << 8 | byte(color.blue) << 16;
}

std::optional<FileAnswer> GtkDesktop::ChooseFile(const FileQuestion& inQuestion) {
    GtkFileChooserNative* const native = gtk_file_chooser_native_new(
        inQuestion.message.empty() ? nullptr : ToUTF8(inQuestion.message).c_str(), ActiveWindow(*this),
        inQuestion.saving ? GTK_FILE_CHOOSER_ACTION_SAVE : GTK_FILE_CHOOSER_ACTION_OPEN, nullptr, nullptr);
    GtkFileChooser* const chooser = GTK_FILE_CHOOSER(native);
    gtk_file_chooser_set_do_overwrite_confirmation(chooser, true);
    if (inQuestion.saving) gtk_file_chooser_set_current_name(chooser, ToUTF8(inQuestion.name).c_str());

    std::vector<GtkFileFilter*> filters;
    for (const FileQuestion::Type& type : inQuestion.types) {
        GtkFileFilter* const filter = filters.emplace_back(gtk_file_filter_new());
        gtk_file_filter_set_name(filter, ToUTF8(type.name).c_str());
        const auto shows = +[](const GtkFileFilterInfo* file, gpointer context) -> gboolean {
            const auto& wanted = *static_cast<const FileQuestion::Type*>(context);
            return !wanted.shows || !file->filename || wanted.shows(FileRef(file->filename));
        };
        gtk_file_filter_add_custom(filter, GTK_FILE_FILTER_FILENAME, shows, gpointer(&type), nullptr);
        gtk_file_chooser_add_filter(chooser, filter);
    }
    if (inQuestion.type < filters.size()) gtk_file_chooser_set_filter(chooser, filters[inQuestion.type]);

    std::optional<FileAnswer> answer;
    if (gtk_native_dialog_run(GTK_NATIVE_DIALOG(native)) == GTK_RESPONSE_ACCEPT) {
        gchar* const path = gtk_file_chooser_get_filename(chooser);
        const auto chosen = std::ranges::find(filters, gtk_file_chooser_get_filter(chooser));
        if (path) answer = FileAnswer{FileRef(path), chosen == filters.end() ? 0 : size_t(chosen - filters.begin())};
        g_free(path);
    }
    g_object_unref(native);
    return answer;
}

} // namespace platform
