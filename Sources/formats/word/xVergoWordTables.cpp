/*
 * Builds the parts of a Word document that hold for all of it: page, section, pieces of text,
 * fonts, infos and general settings. Each function stands alone, shares no state with the others
 * and returns finished bytes. What depends on the layout of the file, such as where the text
 * starts, comes in as an argument, so these places must be known before.
 */
#include "formats/word/xVergoWordTables.h"

#include "Platform/text/FontFaces.h"
#include "document/xVergoPrintSettings.h"
#include "formats/word/xVergoWordBytes.h"
#include "formats/word/xVergoWordFormat.h"
#include "formats/xVergoHeaders.h"
#include "system/VPrinting.h"

#include <algorithm>

using namespace oldpack;

// ---- The page ----

std::string BuildSepGrpprl(xVergoDocument& inDocument) {
    const xVergoDocParams& params = inDocument.GetParams();
    const VPageSize paper = GetPaperInTwips(inDocument);
    // 22 inches are 31680 twips, which fits a signed 16-bit value; a negative one keeps its sign
    // in the word written below.
    const auto twips = [](int32_t points) { return std::clamp(points, -1584, 1584) * kTwips; }; // at most 22 inches
    constexpr int32_t landscape = 2, nextPage = 2, nextLeftPage = 3, nextRightPage = 4;
    const int32_t firstPage = params.firstPageRight ? nextRightPage : nextLeftPage;
    // Lists each setting beside the value Word assumes without it, so that only differences are
    // written. A left margin of 90 points is left out, one of 72 is written as 1440.
    const struct {
        xVergoWordSprm sprm;
        int32_t value, usual; // what holds when nothing is written
    } numbers[] = {
        {kSprmSectionBreak, params.firstPageSpecial ? firstPage : nextPage, nextPage},
        {kSprmTitlePage, params.firstPageSpecial, 0},
        {kSprmColumns, params.columnCount - 1, 0},
        {kSprmColumnSpacing, twips(params.columnSpacing), twips(36)},
        {kSprmHeaderTop, twips(params.headerTopMargin), twips(36)},
        {kSprmFooterBottom, twips(GetFooterDistance(inDocument)), twips(36)},
        {kSprmColumnLine, params.columnSeparator, 0},
        {kSprmRestartPages, params.firstPageNumber != 1, 0},
        {kSprmFirstPageNumber, params.firstPageNumber, 1},
        {kSprmOrientation, inDocument.GetPrintSession().IsLandscape() ? landscape : 0, 0},
        {kSprmPageWidth, std::min(paper.width, twips(1584)), twips(612)},
        {kSprmPageHeight, std::min(paper.height, twips(1584)), twips(792)},
        {kSprmLeftMargin, twips(params.leftMargin), twips(90)},
        {kSprmRightMargin, twips(params.rightMargin), twips(90)},
        {kSprmTopMargin, twips(params.topMargin), twips(72)},
        {kSprmBottomMargin, twips(params.bottomMargin), twips(72)},
        {kSprmGutter, twips(params.binding), 0},
    };
    xVergoWordBytes data;
    for (const auto& [sprm, value, usual] : numbers) {
        if (value == usual) continue;
        data.Word(sprm);
        // A sprm up to 0x3FFF takes one byte; the others listed here take two. One that takes four
        // would need a case of its own.
        constexpr uint32_t longest8Bits = 0x3FFF; // the highest bits tell the size
        if (sprm <= longest8Bits)
            data.Byte(uint32_t(value));
        else
            data.Word(uint32_t(value));
    }
    return data.Take();
}

// ---- Tables ----

// Strings of 16-bit characters, each with its length.
static std::string MakeStrings(std::initializer_list<const VString*> inTexts) { // null for an empty one
    xVergoWordBytes data;
    data.Word(0xFFFF);
    data.Word(uint32_t(inTexts.size()));
    data.Word(0);
    for (const VString* text : inTexts) {
        const std::u16string shortened = text ? VStr<255>(*text).CreateCFString() : std::u16string();
        data.Word(uint32_t(shortened.size()));
        data.Text(shortened);
    }
    return data.Take();
}

std::string MakeWordInfos(const xVergoDocInfos& inInfos) {
    // Word knows these texts by position: from 0, the title is 2, the subject 3, the notes 5 and
    // the author 6. Each null keeps the later ones in place.
    return MakeStrings({nullptr, nullptr, &inInfos.title, &inInfos.subject, nullptr, &inInfos.notes, &inInfos.author,
                        nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr,
                        nullptr});
}

std::string MakeWordSavers() {
    const VStr<63> program("QoVergo");
    return MakeStrings({&program, nullptr}); // and where
}

std::string WriteFontTable(const xVergoFontTable& inFonts) {
    constexpr uint32_t sizeWithoutName = 42, trueTypeOfAnyKind = 0x06, usualWeight = 400;
    constexpr uint32_t anyCharset = 1, ofSymbols = 2;
    xVergoWordBytes data;
    data.Word(uint32_t(inFonts.CountFonts()));
    data.Word(0);
    // Word finds a font by its position from 0, so the order here must be that of the document's
    // numbers, each less one.
    for (int32_t number = 1; number <= inFonts.CountFonts(); number++) {
        VStr<80> font;
        inFonts.GetFontName(number, font);
        const std::u16string name = font.CreateCFString();
        // The 42 bytes include the length itself and the zero behind the name. A name of 6
        // characters takes 54, and its length byte says 53, as it doesn't count itself.
        const size_t end = data.GetSize() + sizeWithoutName + 2 * name.size();
        data.Byte(uint32_t(end - data.GetSize() - 1));
        data.Byte(trueTypeOfAnyKind);
        data.Word(usualWeight);
        data.Byte(platform::SymbolsOf(name) ? ofSymbols : anyCharset);
        // Skips the fields between, so that the name starts 40 bytes into the entry.
        data.FillTo(end - 2 - 2 * name.size());
        data.Text(name);
        data.Word(0);
    }
    return data.Take();
}

std::string MakeWordPieces(uint32_t inTextStart, uint32_t inCharacters) {
    constexpr uint32_t pieceTable = 2, size = 16, noParagraphEnds = 0x0040;
    xVergoWordBytes data;
    data.Byte(pieceTable);
    // Two bounds of 4 bytes and one descriptor of 8 make 16.
    data.Long(size);
    data.Long(0);
    data.Long(inCharacters);
    data.Word(noParagraphEnds);
    // A plain offset means 16-bit characters; 8-bit ones would need a flag in it.
    data.Long(inTextStart);
    data.Word(0);
    return data.Take();
}

std::string WritePlcfsed(uint32_t inSection, uint32_t inCharacters) {
    xVergoWordBytes data;
    data.Long(0);
    data.Long(inCharacters);
    data.Word(4);
    data.Long(inSection);
    data.Word(0);
    data.Long(0xFFFFFFFF);
    return data.Take();
}

static uint32_t PackDttm(const VDateRecord& inDate, int32_t inSeconds) {
    // Minutes take 6 bits, hours 5, the day 5 and the month 4, and the years since 1900 follow. A
    // time of 13:05 is 47100 seconds and gives 5 | 13 << 6, which is 837.
    return uint32_t(inSeconds / 60 % 60 | inSeconds / 3600 % 24 << 6 | inDate.day << 11 | inDate.month << 16 |
                    (inDate.year - 1900) << 20);
}

std::string WriteDop(xVergoDocument& inDocument) {
    const xVergoDocParams& params = inDocument.GetParams();
    const xVergoDocInfos& infos = inDocument.GetInfos();
    const auto flag = [](bool on, uint32_t bit) { return on ? bit : 0; };
    const struct {
        uint16_t place;
        uint32_t value;
    } words[] = {
        {0x00, 0x20 | flag(params.leftRightDifferent, 0x01) | flag(params.widowControl, 0x02)},
        {0x02, 0x0004},
        {0x04, 0x0841},
        {0x06, 0x008C | flag(params.facingPages, 0x0020) | flag(infos.locked, 0x0240)},
        {0x0A, uint32_t(params.defaultTab * kTwips)},
        {0x0E, 360},
        {0x20, 1},
        {0x22, 1},
        {0x2E, 1},
        {0x30, 1},
        {0x34, 0x0004},
        {0x36, 0x1003},
        {0x38, 1},
        {0x44, 1},
        {0x46, 1},
        {0x4A, 1},
        {0x52, params.viewMode == xVergoDocParams::kPageView ? 0x0321u : 0x0324u},
        {0x190, 1701}, // the grid
        {0x192, 1984},
        {0x194, 180},
        {0x196, 180},
        {0x198, 0x0080},
        {0x19A, 0x3012},
        {0x1DC, 1},
        {0x1EE, 2},
        {0x1F2, 582},
    };
    xVergoWordBytes data;
    // The words are put into their places afterwards. The last, at 0x1F2, ends just at 500, so one
    // further behind would need a longer block.
    data.FillTo(500);
    for (const auto& [place, value] : words) data.PutWord(place, value);
    data.PutLong(0x14, PackDttm(infos.creationDate.GetDate(), infos.creationTime.GetLong()));
    data.PutLong(0x18, PackDttm(infos.modificationDate.GetDate(), infos.modificationTime.GetLong()));
    return data.Take();
}
