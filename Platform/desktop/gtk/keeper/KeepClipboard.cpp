// Offers what a program had on the clipboard when it ended, until somebody copies something else. The flavours come
// from the standard input: each has its type, its size and its data. GtkClipboard.cpp starts this program where the
// desktop has nobody who does the same; with "wayland" where the windows belong to a Wayland session.
#include "Platform/Bytes.h"
#include "Platform/desktop/gtk/GtkClipboard.h"
#include "Platform/desktop/gtk/keeper/WaylandKeeper.h"

#include <cstdio>
#include <unistd.h>

static platform::Flavours ReadFlavours() {
    platform::Flavours flavours;
    for (uint8_t head[8]; std::fread(head, sizeof head, 1, stdin);) {
        std::vector<uint8_t>& data = flavours[platform::GetU32(head)];
        data.resize(platform::GetU32(head + 4));
        if (std::fread(data.data(), 1, data.size(), stdin) < data.size()) return {}; // the program has broken off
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
