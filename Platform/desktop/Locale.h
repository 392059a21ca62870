// Which language this machine's user speaks.
#pragma once

#include <cstdint>
#include <string>

namespace platform {

// What the environment says for a category ("LC_TIME"); empty when it says nothing.
std::string LocaleFor(const char* inCategory);

// The Windows language identifier of a locale ("de_AT.UTF-8"); 0 for a neutral or unknown one.
int32_t LanguageOfLocale(const std::string& inLocale);

// The locale of the user's language. A program may set another one.
const std::string& UserLocale();
void SetUserLocale(const std::string& inLocale);

} // namespace platform
