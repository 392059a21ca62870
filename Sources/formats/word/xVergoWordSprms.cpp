/*
 * Cuts a string of formatting changes into codes and operands, one at each call of Next. ReadCode
 * finds the code and how its operand is measured, ReadSize turns that into a length, and ReadNext
 * takes the bytes, a view that the getters then read. Old one-byte codes go through a table sorted
 * out into the newer ones. A change that points to the data stream is replaced by the changes
 * found there, after which the walk goes on behind it.
 */
#include "formats/word/xVergoWordSprms.h"

#include "formats/word/xVergoWordData.h"

#include <algorithm>

using platform::GetLE;

namespace {

// An entry without a new code is still needed for its size: the change comes out with code 0, and
// the walk can find the next one. A wrong size would make everything behind it be misread.
struct OldSprm {
    uint8_t code;
    int8_t size; // -1 and -2: the operand begins with its size, of one or two bytes
    uint16_t newCode = 0;
};

} // namespace

// In the order of their codes. Those without a new code are passed over.
static constexpr OldSprm kOldSprms[] = {
    {2, 2, kSprmParagraphStyle},
    {3, -1},
    {4, 1},
    {5, 1, kSprmAlignment},
    {6, 1},
    {7, 1},
    {8, 1},
    {9, 1, kSprmBreakBefore},
    {10, 1, kSprmBorderLine},
    {11, 1, kSprmBorderPlace},
    {12, -1, kSprmOldNumbering},
    {13, 1, kSprmOldNumberLevel},
    {14, 1},
    {15, -1, kSprmStyleTabs},
    {16, 2, kSprmRightIndent},
    {17, 2, kSprmLeftIndent},
    {18, 2, kSprmNest},
    {19, 2, kSprmFirstIndent},
    {20, 4, kSprmLineSpacing},
    {21, 2, kSprmSpaceBefore},
    {22, 2, kSprmSpaceAfter},
    {23, -1, kSprmTabs},
    {24, 1, kSprmInTable},
    {25, 1, kSprmRowEnd},
    {26, 2, kSprmFrameLeft},
    {27, 2},
    {28, 2, kSprmFrameWidth},
    {29, 1, kSprmFrameAnchor},
    {30, 2, kSprmOldTopBorder},
    {31, 2, kSprmOldLeftBorder},
    {32, 2, kSprmOldBottomBorder},
    {33, 2, kSprmOldRightBorder},
    {34, 2},
    {35, 2, kSprmOldBarBorder},
    {36, 2},
    {37, 1},
    {38, 2, kSprmTopBorder},
    {39, 2, kSprmLeftBorder},
    {40, 2, kSprmBottomBorder},
    {41, 2, kSprmRightBorder},
    {42, 2, kSprmBetweenBorder},
    {43, 2, kSprmBarBorder},
    {44, 1},
    {45, 2},
    {46, 2},
    {47, 2, kSprmShading},
    {48, 2},
    {49, 2},
    {50, 1},
    {51, 1},
    {52, -1},
    {65, 1, kSprmDeleted},
    {66, 1},
    {67, 1},
    {68, -1, kSprmPicture},
    {69, 2},
    {70, 4},
    {71, 1, kSprmData},
    {72, 2},
    {73, 3, kSprmCharset},
    {74, -1, kSprmSymbol},
    {75, 1, kSprmOle},
    {77, 1, kSprmHighlight},
    {80, 2, kSprmCharacterStyle},
    {81, -1},
    {82, -1, kSprmPlain},
    {83, 0, kSprmPlainButFont},
    {85, 1, kSprmBold},
    {86, 1, kSprmItalic},
    {87, 1, kSprmStrike},
    {88, 1, kSprmOutline},
    {89, 1, kSprmShadow},
    {90, 1, kSprmSmallCaps},
    {91, 1, kSprmCaps},
    {92, 1, kSprmHidden},
    {93, 2, kSprmFont},
    {94, 1, kSprmUnderline},
    {95, 3},
    {96, 2},
    {97, 2},
    {98, 1, kSprmColour},
    {99, 2, kSprmSize},
    {100, 1, kSprmSizeSteps},
    {101, 1, kSprmRaised},
    {102, 1},
    {103, -1},
    {104, 1, kSprmVertical},
    {105, -1, kSprmNewSize},
    {106, -1, kSprmSizeIncrement},
    {107, 2},
    {108, -1},
    {109, 2, kSprmSizePercent},
    {110, 2},
    {117, 1, kSprmSpecial},
    {118, 1, kSprmObject},
    {119, 1},
    {120, -1},
    {121, 2},
    {122, 2},
    {123, 2},
    {124, 2},
    {131, 1},
    {132, 1},
    {133, -1},
    {136, 3},
    {137, 3},
    {138, 1},
    {139, 1},
    {140, 2},
    {141, 2},
    {142, 1, kSprmSectionBreak},
    {143, 1, kSprmTitlePage},
    {144, 2, kSprmColumns},
    {145, 2, kSprmColumnSpacing},
    {146, 1},
    {147, 1, kSprmPageNumbering},
    {148, 2},
    {149, 2},
    {150, 1, kSprmRestartPages},
    {151, 1},
    {152, 1},
    {153, 1, kSprmHeaderKinds},
    {154, 2},
    {155, 2},
    {156, 2, kSprmHeaderTop},
    {157, 2, kSprmFooterBottom},
    {158, 1, kSprmColumnLine},
    {159, 1},
    {160, 2},
    {161, 2, kSprmFirstPageNumber},
    {162, 1, kSprmOrientation},
    {163, 0},
    {164, 2, kSprmPageWidth},
    {165, 2, kSprmPageHeight},
    {166, 2, kSprmLeftMargin},
    {167, 2, kSprmRightMargin},
    {168, 2, kSprmTopMargin},
    {169, 2, kSprmBottomMargin},
    {170, 2, kSprmGutter},
    {171, 2},
    {182, 2, kSprmRowAlignment},
    {183, 2, kSprmRowLeft},
    {184, 2, kSprmCellGap},
    {185, 1},
    {186, 1},
    {187, 12, kSprmTableBorders},
    {188, -2, kSprmOldTable},
    {189, 2, kSprmRowHeight},
    {190, -2, kSprmTable},
    {191, -1, kSprmCellShadings},
    {192, 4},
    {193, 5},
    {194, 4, kSprmInsertCells},
    {195, 2, kSprmDeleteCells},
    {196, 4, kSprmCellWidths},
    {197, 2, kSprmMergeCells},
    {198, 2},
    {199, 5},
    {200, 4, kSprmCellShading},
};

// Newer codes for the same.
static uint16_t GetUsualCode(uint16_t inCode) {
    switch (inCode) {
    case 0x465F: return kSprmNest;
    case 0x8460: return kSprmFirstIndent;
    default: return inCode;
    }
}

bool xVergoWordSprms::ReadCode() {
    if (!fIsWord97) {
        if (fData.empty()) return false;
        const auto* old = std::ranges::find(kOldSprms, uint8_t(fData[0]), &OldSprm::code);
        fData.remove_prefix(1);
        // Without its size, nothing behind an unknown code can be found, so the walk ends here.
        if (old == std::end(kOldSprms)) return false;
        fCode = old->newCode;
        fSize = old->size;
        return true;
    }
    if (fData.size() < 2) return false;
    static constexpr int8_t kSizes[] = {1, 1, 2, 4, 2, 2, kByteSize, 3}; // by the highest three bits
    const auto code = GetLE<uint16_t>(fData.data());
    fData.remove_prefix(2);
    fCode = GetUsualCode(code);
    // The size follows from the code as stored, not from its replacement: 0x8460 has 4 in its
    // highest bits and so 2 bytes. The two table definitions are exceptions, as their size takes a
    // word.
    fSize = code == kSprmTable || code == kSprmOldTable ? int32_t(kWordSize) : kSizes[code >> 13];
    return true;
}

size_t xVergoWordSprms::ReadSize() {
    if (fSize >= 0) return size_t(fSize);
    const size_t sizeOfSize = fSize == kByteSize ? 1 : 2;
    // More than is left, which makes ReadNext fail.
    if (fData.size() < sizeOfSize) return fData.size() + 1;
    size_t size = fSize == kByteSize ? uint8_t(fData[0]) : GetLE<uint16_t>(fData.data());
    fData.remove_prefix(sizeOfSize);
    // The stored size is one more than the bytes that follow: 20 stands for 19.
    if (fSize == kWordSize) return size > 0 ? size - 1 : 0;
    constexpr size_t tooLong = 255;
    // For tabs, 255 means that the size must be worked out from the contents; for other codes it
    // is a plain size.
    if (fCode != kSprmTabs || size != tooLong || fData.empty()) return size;
    const size_t removed = uint8_t(fData[0]) * 4 + 1; // their places and tolerances
    // Each tab removed takes 4 bytes and each one added 3, with a count before either list. With 2
    // removed and 3 added, the second count is at 9 and the whole is 9 + 1 + 9 = 19 bytes. If the
    // second count is missing, all that is left is taken.
    return removed < fData.size() ? removed + 1 + uint8_t(fData[removed]) * 3 : fData.size();
}

// There are none within others.
void xVergoWordSprms::Enter(size_t inPlace) {
    // Emptying fStream makes Next hand out a further pointer as a plain change instead of
    // following it, so changes that point to themselves cannot go round forever.
    std::string_view stream = std::exchange(fStream, {});
    stream.remove_prefix(std::min(inPlace, stream.size()));
    const auto size = TakeWordNumber<uint16_t>(stream);
    // The rest of the present data waits in fBehind until those of the stream are used up.
    fBehind = std::exchange(fData, TakeWordBytes(stream, size));
}

bool xVergoWordSprms::Next() {
    // Damage within the data stream ends just that part; the changes waiting behind it still come.
    // With A, a pointer to X and Y, and then B, the caller sees A, X, Y, B.
    while (!ReadNext()) {
        if (fBehind.empty()) return false;
        fData = std::exchange(fBehind, {});
    }
    const bool isElsewhere = fCode == kSprmLongParagraph || fCode == kSprmOldLongParagraph || fCode == kSprmLongRow;
    if (!isElsewhere || fStream.empty()) return true;
    Enter(GetUnsigned());
    // The pointer itself is not handed out. This goes one call deep, as Enter has emptied fStream.
    return Next();
}

bool xVergoWordSprms::ReadNext() {
    if (!ReadCode()) return false;
    const size_t size = ReadSize();
    // An operand that is cut short is not handed out in part.
    if (size > fData.size()) return false;
    fOperand = fData.substr(0, size);
    fData.remove_prefix(size);
    return true;
}

uint32_t xVergoWordSprms::GetUnsigned(size_t inPlace, size_t inSize) const {
    uint32_t value = 0;
    // Goes from the highest byte down, as the lowest is stored first: 34 12 gives 0x1234. Bytes
    // missing from a short operand count as 0.
    for (size_t i = std::min(inPlace + inSize, fOperand.size()); i-- > inPlace;)
        value = value << 8 | uint8_t(fOperand[i]);
    return value;
}

int32_t xVergoWordSprms::GetNumber(size_t inPlace, size_t inSize) const {
    const size_t size = inPlace < fOperand.size() ? std::min(inSize, fOperand.size() - inPlace) : 0;
    // Also keeps the shift below 32 bits, which would be undefined.
    if (size == 0) return 0;
    const auto unused = uint32_t(4 - size) * 8;
    // Moves the highest byte present to the top and back, which spreads its sign. So the usual
    // size of 4 suits shorter operands too: the two bytes 9C FF give -100.
    return int32_t(GetUnsigned(inPlace, size) << unused) >> unused;
}
