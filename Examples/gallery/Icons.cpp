// The icons of tool bars and menus, in both sizes: as they are, and as those of commands that can't be used.
#include "Gallery.h"
#include "core/VArrays.h"
#include "graphics/VIcon.h"
#include "system/VResourceFile.h"

using namespace oldpack;

static void DrawIcons(VPainter& ioPainter) {
    constexpr int32_t firstSmall = 9400, firstLarge = 9600, columns = 20, cell = 38, rowHeight = 34;
    enum Drawing { kPlain, kDarkened, kFaded }; // those of VPainter::DrawIcon
    int32_t top = Page::kTop;
    const auto draw = [&](int32_t first, Drawing drawing) {
        int32_t index = 0;
        for (;; index++) {
            const VIcon icon(int16_t(first + index));
            if (icon.IsEmpty()) break;
            ioPainter.PushOrigin(Page::kMargin + index % columns * cell, top + index / columns * rowHeight);
            ioPainter.DrawIcon(icon, drawing);
            ioPainter.PopOrigin();
        }
        top += (index + columns - 1) / columns * rowHeight + 10;
    };
    draw(firstSmall, kPlain);
    draw(firstLarge, kPlain);
    draw(firstSmall, kFaded);
}
static const Page kIcons("Icons", DrawIcons);
