// Colours as pages name them, in place of the numbers that properties have.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

std::optional<int32_t> FindNamedColor(std::u16string_view inText); // none for what names no colour
std::string FormatColor(int32_t inColour);                         // "#" and six digits
