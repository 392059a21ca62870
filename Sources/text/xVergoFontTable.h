// The fonts of a document. Text has font numbers: places in this table, from 1, which stay valid for as long as the
// document lives. The first is the document's default font. Fonts that are not installed keep their names, and the
// platform finds something like them to draw with.
#pragma once

#include "core/VString.h"

#include <map>
#include <string>
#include <vector>

namespace oldpack {
class VResourceFile;
}

class xVergoFontTable {
public:
    explicit xVergoFontTable(const oldpack::VString& inDefaultFont) { ResetFontTable(inDefaultFont); }
    void ResetFontTable(const oldpack::VString& inDefaultFont);

    int32_t CountFonts() const { return int32_t(fFonts.size()); }
    int32_t GetFontNumber(const oldpack::VString& inName);               // adds a name that is new
    bool GetFontName(int32_t inNumber, oldpack::VString& outName) const; // whether it is installed

    // The family of a font number, as the platform numbers it; the default one for a number that is none.
    int16_t GetFamily(int32_t inNumber) const;

    bool WriteFontTable(oldpack::VResourceFile& ioContainer) const;
    bool ReadFontTable(oldpack::VResourceFile& inContainer); // false, and nothing has changed: none, or damaged

    // The stored form; reading answers as above.
    bool Write(oldpack::VStream& ioStream) const;
    bool Read(oldpack::VStream& ioStream);

private:
    struct Entry {
        std::u16string name;
        int16_t family;
        bool installed;
    };
    struct NameOrder { // without regard to case and marks
        using is_transparent = void;
        bool operator()(std::u16string_view inA, std::u16string_view inB) const;
    };
    void AddFont(std::u16string_view inName);

    std::vector<Entry> fFonts;
    std::map<std::u16string, int32_t, NameOrder> fNumbers;
    int16_t fDefaultFamily = 0;
};
