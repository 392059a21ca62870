// How the texts of forms look, and the distances between objects.
#pragma once

#include "Platform/drawing/Theme.h"
#include "Platform/text/TextLayout.h"

#include <string>
#include <string_view>
#include <vector>

namespace host {

struct Size {
    int32_t width = 0, height = 0;
};

constexpr int32_t kMargin = 20;        // between a form and the edges of its window
constexpr int32_t kGap = 10;           // between two objects
constexpr int32_t kLabelGap = 8;       // between a label and its object
constexpr int32_t kGroupGap = 20;      // before a heading, between columns, before the buttons
constexpr int32_t kControlHeight = 26; // of buttons, menus and fields of one line
constexpr int32_t kCheckHeight = 20;   // of check boxes and radio buttons
constexpr int32_t kTextWidth = 380;    // of texts that are longer

const platform::Font& FormFont(bool bold = false, bool small = false);
int32_t LineHeight(const platform::Font& font);
int32_t TextWidth(std::u16string_view text, const platform::Font& font = FormFont());
std::vector<std::u16string> WrapText(std::u16string_view text, const platform::Font& font, int32_t width);

// A text with a mark before the letter that reaches its object, as descriptions have it.
struct Title {
    std::u16string text;
    size_t mnemonic = std::u16string::npos; // where its letter stands

    Title() = default;
    explicit Title(std::u16string_view marked);
    char16_t Letter() const; // in lower case; 0 for none
};

enum class Align { kLeft, kCenter, kRight };

// One line, in the middle of the box's height; what doesn't fit ends with an ellipsis.
void DrawLine(platform::Port& port, std::u16string_view text, const platform::Rect& box, platform::Color color,
              Align align = Align::kLeft, const platform::Font& font = FormFont(), size_t underlined = -1);
inline void DrawTitle(platform::Port& port, const Title& title, const platform::Rect& box, platform::Color color,
                      Align align = Align::kLeft) {
    DrawLine(port, title.text, box, color, align, FormFont(), title.mnemonic);
}

// Mnemonics show while their key is down.
bool ShowsMnemonics();

} // namespace host
