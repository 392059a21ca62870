// Text of a picture, in the character set and with the fonts of its time.
#include "Platform/drawing/PictureReader.h"
#include "Platform/text/Fonts.h"
#include "Platform/text/TextLayout.h"
#include "Platform/text/Unicode.h"

#include <utility>

namespace platform {

// Each case reads just the operands of its opcode and changes the state that later text is drawn
// with.
void PictureReader::SetText(uint16_t inOpcode) {
    switch (inOpcode) {
    case kOpTextFont: fFont = fData.Short(); break;
    case kOpTextFace: fTextFace = fData.Byte(); break;
    case kOpTextMode: fTextMode = fData.Word(); break;
    case kOpTextSize:
        fTextSize = fData.Short();
        if (fTextSize == 0) fTextSize = 12; // the system's own
        break;
    case 0x06: fSpaceExtra = fData.Fixed(); break;
    // In 4096ths of the text size in force now: 2048 at size 12 gives 6. A size set later doesn't
    // change it.
    case 0x16: fCharExtra = fData.Short() / 4096.0 * fTextSize; break;
    default: {
        const Point part = fData.GetPoint(), whole = fData.GetPoint();
        // The heights alone count: 3 over 2 shows size 12 as 18. Without two positive heights the
        // size stays as it is.
        fTextRatio = part.y > 0 && whole.y > 0 ? double(part.y) / whole.y : 1;
    }
    }
}

// A number, and the name of the font that has it in this picture.
void PictureReader::SetFontName(uint16_t) {
    // The block is taken whole, so reading goes on behind it whatever length the name inside
    // claims.
    PictureInput data(fData.Take(fData.Word()));
    const int16_t number = data.Short();
    const auto name = data.Take(data.Byte());
    if (!name.empty()) fFontNames[number] = FromMacRoman({reinterpret_cast<const char*>(name.data()), name.size()});
}

// Fonts had fixed numbers before pictures named them.
static int16_t OldFont(int16_t inNumber) {
    static constexpr const char16_t* kNames[] = {
        nullptr,          nullptr,          u"New York",      u"Geneva",
        u"Monaco",        u"Venice",        u"London",        u"Athens",
        u"San Francisco", u"Toronto",       nullptr,          u"Cairo",
        u"Los Angeles",   u"Zapf Dingbats", u"Bookman",       u"N Helvetica Narrow",
        u"Palatino",      nullptr,          u"Zapf Chancery", nullptr,
        u"Times",         u"Helvetica",     u"Courier",       u"Symbol"};
    if (inNumber < 0 || size_t(inNumber) >= std::size(kNames)) return kApplicationFont;
    if (const char16_t* name = kNames[inNumber]) return FontNumber(name);
    // Reached by the gaps in the table: 0 is the system font, the others, such as 1 or 10, the
    // application font.
    return inNumber == 0 ? kSystemFont : kApplicationFont;
}

// Fonts of other scripts than the Roman one have numbers of their own, 512 for each.
static std::u16string Decode(std::string_view inBytes, int16_t inFont) {
    static constexpr const char* kSets[] = {"Shift_JIS", "Big5",        "EUC-KR",        nullptr,
                                            nullptr,     "x-mac-greek", "x-mac-cyrillic"};
    constexpr int16_t kFirst = 16384, kScript = 512;
    // Font 17000 gives (17000 - 16384) / 512 = 1, so Big5. Roman fonts get an index past the
    // table, and like sets without an entry or bytes that can't be converted, they end at Mac
    // Roman.
    const size_t script = inFont < kFirst ? std::size(kSets) : size_t((inFont - kFirst) / kScript);
    if (script < std::size(kSets) && kSets[script])
        if (auto text = FromCharset(inBytes, kSets[script])) return *text;
    return FromMacRoman(inBytes);
}

// Offsets count from where the last text began, not from where it ended: ShowText advances a copy
// of its own. They are applied even if the text is then left out, since the next text builds on
// them.
void PictureReader::DrawText(uint16_t inOpcode) {
    constexpr uint16_t kAcross = 1, kDown = 2;
    if (inOpcode == kOpLongText) {
        fTextPlace = fData.GetPoint();
    } else {
        if (inOpcode & kAcross) fTextPlace.x += fData.Byte();
        if (inOpcode & kDown) fTextPlace.y += fData.Byte();
    }
    const auto bytes = fData.Take(fData.Byte());
    // The flag is taken back first, even when the text is empty, so a described text replaces one
    // plain text and no more.
    if (std::exchange(fTextIsDrawn, false) || bytes.empty()) return;
    const std::u16string text = Decode({reinterpret_cast<const char*>(bytes.data()), bytes.size()}, fFont);

    // Once a photo has its place, the notice for readers that can't show it is left out.
    if (!fPhotoPlace.IsEmpty())
        for (const char16_t* apology : {u"QuickTime", u" decompressor", u"are needed to see this picture"})
            if (text.find(apology) != text.npos) return;

    // A name given in the picture goes before the fixed numbers.
    const auto name = fFontNames.find(fFont);
    const int16_t family = name == fFontNames.end() ? OldFont(fFont) : FontNumber(name->second);
    ShowText(text, Font::Get(family, fTextSize * fTextRatio, fTextFace));
}

// Text that is spread goes in pieces: each character, or each word with the space behind it.
void PictureReader::ShowText(std::u16string_view inText, const Font& inFont) {
    const double scale = std::min(fScaleX, fScaleY);
    double x = MapX(fTextPlace.x);
    const double y = MapY(fTextPlace.y);
    GlyphRun run;
    while (!inText.empty()) {
        size_t length = inText.size();
        if (fCharExtra)
            length = 1;
        else if (fSpaceExtra)
            length = std::min(length, inText.find(u' ') + 1);
        // Without a further space, find gives npos, and adding 1 makes that 0: the rest goes as
        // one piece. "a bc" is split into "a " and "bc".
        if (!length) length = inText.size();
        run.Shape(inText.substr(0, length), inFont);
        ShowRun(run, x, y, scale, 0);
        // The extras are in picture units and so are scaled with the width: 10 wide and 1 extra at
        // scale 2 advances by 22.
        x += (run.Width() + fCharExtra + (inText[length - 1] == u' ' ? fSpaceExtra : 0)) * scale;
        inText.remove_prefix(length);
    }
}

void PictureReader::ShowRun(const GlyphRun& inRun, double inX, double inY, double inScale, double inDegrees) {
    const Transfer transfer = ToTransfer(fTextMode);
    // Clearing paints the glyphs in the background colour.
    const bool inBack = transfer == Transfer::kClear;
    fPort.DrawGlyphs(inRun, inX, inY, inBack ? fBack : fFore, inBack ? Transfer::kOr : transfer, inScale, inDegrees);
}

void PictureReader::DrawDescribedText(PictureInput& ioText) {
    const double x = ioText.Fixed(), y = ioText.Fixed(), size = ioText.Fixed(), degrees = ioText.Fixed();
    std::u16string font, text;
    // The count of the font name's characters is also bounded by the data; what is left after the
    // name is the text.
    for (size_t left = ioText.Word(); left && ioText.Left(); left--) font += char16_t(ioText.Word());
    while (ioText.Left() > 1) text += char16_t(ioText.Word());
    // Returning before the flag is set lets DrawText show the plain text instead.
    if (ioText.IsDamaged() || !(size > 0)) return;
    fTextIsDrawn = true;
    GlyphRun run;
    run.Shape(text, Font::Get(FontNumber(font), size, fTextFace));
    // Fractions are kept: x 110.5 in a frame from 100, at scale 2 into a rectangle from 20, lands
    // at 41.
    ShowRun(run, (x - fFrame.left) * fScaleX + fTo.left, (y - fFrame.top) * fScaleY + fTo.top,
            std::min(fScaleX, fScaleY), degrees);
}

} // namespace platform
