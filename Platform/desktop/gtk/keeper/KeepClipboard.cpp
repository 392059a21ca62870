// Offers what a program had on the clipboard when it ended, until somebody copies something else. The flavours come
// from the standard input: each has its type, its size and its data. GtkClipboard.cpp starts this program where the
// desktop has nobody who does the same.
#include "Platform/Bytes.h"
#include "Platform/desktop/gtk/GtkClipboard.h"

#include <iostream>
#include <iterator>

int main() {
    gdk_set_allowed_backends("x11,*");
    if (!gtk_init_check(nullptr, nullptr)) return 1;
    const std::string input(std::istreambuf_iterator<char>(std::cin), {});
    const auto* data = reinterpret_cast<const uint8_t*>(input.data());
    platform::GtkClipboardFlavours clipboard;
    for (size_t at = 0; at + 8 <= input.size();) {
        const uint32_t type = platform::GetU32(data + at), size = platform::GetU32(data + at + 4);
        at += 8;
        if (size > input.size() - at) return 1;
        clipboard.Put(type, {data + at, size});
        at += size;
    }
    while (clipboard.IsOffered()) gtk_main_iteration();
}
