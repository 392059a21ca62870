// Ownership and texts of fontconfig's objects, for the files here that speak to it.
#pragma once

#include <fontconfig/fontconfig.h>

#include <memory>
#include <string>

namespace platform {

// One deleter serves all three kinds: the pointer's type picks the overload that frees it.
struct FontconfigDeleter {
    void operator()(FcPattern* inPattern) const { FcPatternDestroy(inPattern); }
    void operator()(FcObjectSet* inSet) const { FcObjectSetDestroy(inSet); }
    void operator()(FcFontSet* inSet) const { FcFontSetDestroy(inSet); }
};
template <typename T>
using Owned = std::unique_ptr<T, FontconfigDeleter>;

// The text belongs to the pattern, so it is copied. An absent property, or an index past its last
// value, gives an empty text.
inline std::string PatternText(const FcPattern* inFont, const char* inProperty, int inIndex = 0) {
    FcChar8* text = nullptr;
    const bool found = FcPatternGetString(inFont, inProperty, inIndex, &text) == FcResultMatch;
    return found ? reinterpret_cast<const char*>(text) : "";
}

// The default stays when the property is absent or no number.
inline int PatternNumber(const FcPattern* inFont, const char* inProperty, int inDefault) {
    int number = inDefault;
    FcPatternGetInteger(inFont, inProperty, 0, &number);
    return number;
}

} // namespace platform
