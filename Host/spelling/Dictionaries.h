// Finds the Hunspell dictionaries that the machine has.
#pragma once

#include <cstdint>
#include <string>

namespace spelling {

// For a Windows language identifier: the language of its country, else of another one. Where documents of all countries
// have the same identifier, the user's own country goes first. The path has no .aff and .dic; empty when there is none.
std::string FindDictionary(int32_t language);

} // namespace spelling
