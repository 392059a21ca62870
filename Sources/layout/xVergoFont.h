// What text of given properties looks like: the font it is shaped in and how high it stands. All at zoom 1: views and
// printers enlarge what was measured here.
#pragma once

#include "Platform/text/TextLayout.h"
#include "text/xVergoFontTable.h"
#include "text/xVergoProperties.h"

class xVergoFont {
public:
    xVergoFont(const xVergoProperties& inProperties, const xVergoFontTable& inFonts);

    const platform::Font& GetFont(bool inSmallCapitals = false) const { return *(inSmallCapitals ? fSmall : fFont); }
    int32_t GetSize() const { return fSize; } // after the reduction of superscripts and subscripts

    double MeasureChar(char16_t inChar) const { return platform::MeasureText({&inChar, 1}, *fFont); }
    bool IsItalic() const { return fFont->Style() & platform::kItalic; }

    int32_t GetAscent() const { return fAscent; }   // with the leading
    int32_t GetDescent() const { return fDescent; } // with room for an underline
    int32_t GetAscentDescent() const { return fAscent + fDescent; }

    // The room that a bullet takes before text of these properties.
    static int32_t GetBulletWidth(const xVergoProperties& inProperties, const xVergoFontTable& inFonts);

    static const platform::Font&
    GetBulletFont(int32_t inSize); // of all bullets but 'l', which is U+2022 in the text's own

private:
    const platform::Font* fFont;
    const platform::Font* fSmall; // for what small capitals make of small letters
    int32_t fSize, fAscent, fDescent;
};
