// How languages go with scripts, keyboards and encodings, and what the user's language is. Languages are Windows
// language identifiers; scripts, Mac languages and text encodings are the numbers that the Mac gave them.
#pragma once

#include "core/VTypes.h"

#include <span>
#include <string>
#include <string_view>

namespace oldpack {

constexpr int32_t kNoLanguage = -2;
constexpr int16_t kNoMacLanguage = -1;

// A country that has no entry of its own is taken as the language's default one.
bool ScriptForLanguage(int32_t inLanguage, int16_t& outScript);
int32_t LanguageForScript(int16_t inScript); // kNoLanguage when there is none
bool KeyboardForLanguage(int32_t inLanguage, int16_t& outLayoutNumber);
int16_t MacLanguageForLanguage(int32_t inLanguage);
int32_t TextEncodingForLanguage(int32_t inLanguage);

// Of this machine's user.
int32_t SystemLanguage();                    // one of those that the library knows
int32_t ResolveLanguage(int32_t inLanguage); // 0 and the numbers below it stand for the system's
int16_t SystemScript();

// By its English name, whatever its case; empty for a name that is not known.
std::string_view ISOCodeForLanguageName(std::string_view inName);

// The tables that come with the library; empty when there is no such one.
std::span<const uint8_t> FindLanguageResource(VCode inType, int32_t inID);

} // namespace oldpack
