// Font families and the numbers by which they are known. Every name that was ever asked for has a number of its own for
// as long as the process lives, whether such a font is installed or not: no name is lost on its way through a number.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

constexpr int16_t kSystemFont = 0;      // what menus and dialogs are written in
constexpr int16_t kApplicationFont = 1; // what new text is written in

struct FontFamily {
    std::u16string name;
    std::u16string displayName; // in the user's language
};

// Each family once, in no order. Names that begin with "." are not meant for users.
std::vector<FontFamily> InstalledFonts();

// Also uses the fonts that came with the application, in the folder "Fonts" beside the program.
void ActivateApplicationFonts();

int16_t FontNumber(std::u16string_view inName);
std::u16string FontName(int16_t inNumber); // empty for a number that nobody was given

} // namespace platform
