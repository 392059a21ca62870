// Offers what a program had on the clipboard when it ended, until somebody copies something else. The flavours come
// from the standard input: each has its type, its size and its data. GtkClipboard.cpp starts this program where the
// desktop has nobody who does the same; with "wayland" where the windows belong to a Wayland session.
#include "Platform/Bytes.h"
#include "Platform/desktop/gtk/GtkClipboard.h"
#include "Platform/desktop/gtk/keeper/WaylandKeeper.h"

#include <iostream>
#include <iterator>
#include <unistd.h>

static platform::Flavours ReadFlavours() {
    const std::string input(std::istreambuf_iterator<char>(std::cin), {});
    const auto* data = reinterpret_cast<const uint8_t*>(input.data());
    platform::Flavours flavours;
    for (size_t at = 0; at + 8 <= input.size();) {
        const uint32_t type = platform::GetU32(data + at), size = platform::GetU32(data + at + 4);
        at += 8;
        if (size > input.size() - at) return {};
        flavours[type].assign(data + at, data + at + size);
        at += size;
    }
    return flavours;
}

int main(int count, char**) {
    setsid(); // it outlives the terminal, too
    const platform::Flavours flavours = ReadFlavours();
    if (flavours.empty()) return 1;
    if (count > 1 && platform::KeepOnWayland(flavours)) return 0;
    gdk_set_allowed_backends("x11");
    if (!gtk_init_check(nullptr, nullptr)) return 1;
    if (gdk_display_supports_clipboard_persistence(gdk_display_get_default())) return 0; // it was kept there
    platform::GtkClipboardFlavours clipboard;
    for (const auto& [type, data] : flavours) clipboard.Put(type, data);
    while (clipboard.IsOffered()) gtk_main_iteration();
}
