// Which characters make up words, for searching, selecting and spelling. The table comes with the plug-in's resources;
// before it was loaded, there are no words.
#pragma once

#include "core/VTypes.h"

#include <span>

bool IsWordCharacter(oldpack::UniChar inChar);
void SetWordCharacters(std::span<const uint8_t> inBits); // a bit for each character, the lowest of a byte first
