/*
 * Builds the font list for menus and translates between font names and numbers. ActivateFonts
 * fills three parallel arrays, of names, display names and numbers, in which one index means one
 * family. The two lookups search them and turn to the platform for fonts that aren't listed.
 */
#include "Platform/text/Fonts.h"
#include "core/VArrays.h"
#include "system/VSystem.h"

namespace oldpack {

void VSystem::ActivateFonts() {
    platform::ActivateApplicationFonts();
    for (const platform::FontFamily& family : platform::InstalledFonts()) {
        if (family.name.front() == u'.' || family.name.front() == u'%') continue; // not for menus
        fFontNames.AppendString(VText(family.name));
        fFontDisplayNames.AppendString(VText(family.displayName));
        fFontNumbers.AppendWord(platform::FontNumber(family.name));
    }
    // Tied before the sort, so that the names take their display names and numbers along.
    fFontDisplayNames.SynchronizeWith(&fFontNames);
    fFontNumbers.SynchronizeWith(&fFontNames);
    fFontNames.Sort();
    // After the sort equal names are neighbours. Going backwards, a deletion moves only entries
    // already dealt with.
    for (int32_t i = fFontNames.GetCount(); i > 1; i--) {
        if (fFontNames.GetStringRef(i)->CompareText(*fFontNames.GetStringRef(i - 1)) != 0) continue;
        fFontNames.Delete(i, 1);
        fFontDisplayNames.Delete(i, 1);
        fFontNumbers.Delete(i, 1);
    }
}

int16_t VSystem::GetFontNumber(const VString& inName) {
    const int32_t index = fFontNames.Find(inName);
    return index > 0 ? fFontNumbers.GetWord(index) : platform::FontNumber(inName.CreateCFString());
}

void VSystem::GetFontName(int16_t inNumber, VString& outName) const {
    // Numbers up to kApplicationFont are not looked up in the list; the platform names them.
    const int32_t index = inNumber > platform::kApplicationFont ? fFontNumbers.Find(inNumber) : 0;
    if (index > 0)
        outName.FromString(*fFontNames.GetStringRef(index));
    else
        outName.FromCFString(platform::FontName(inNumber));
}

} // namespace oldpack
