/*
 * Holds a fixed table of paper sizes and hands it out whole, for lists to choose from, or one
 * entry at a time by number. Nothing here changes after the program is built, so both functions
 * can be called at any time and in any order.
 */
#include "Platform/desktop/Papers.h"

#include <algorithm>

namespace platform {

// Each entry has its number, width, height and name. Lengths are in hundredths of a millimetre: A4
// is 21000 by 29700, which is 210 by 297 mm, and an inch is 2540, so that 10 × 14 inches gives
// 25400 by 35560. Some sizes in inches are cut to tenths of a millimetre, so compare measured
// paper with some tolerance. The width can be the longer side: Ledger is Tabloid turned. Numbers
// have gaps and are no positions: A4 has number 9 but index 7, and index 8 is number 11.
static constexpr Paper kPapers[] = {{1, 21590, 27940, u"Letter"},
                                    {3, 27940, 43180, u"Tabloid"},
                                    {4, 43180, 27940, u"Ledger"},
                                    {5, 21590, 35560, u"Legal"},
                                    {6, 13970, 21590, u"Statement"},
                                    {7, 18415, 26670, u"Executive"},
                                    {8, 29700, 42000, u"A3"},
                                    {9, 21000, 29700, u"A4"},
                                    {11, 14800, 21000, u"A5"},
                                    {12, 25000, 35400, u"B4 JIS"},
                                    {13, 18200, 25700, u"B5 JIS"},
                                    {14, 21590, 33020, u"Folio"},
                                    {15, 21500, 27500, u"Quarto"},
                                    {16, 25400, 35560, u"10 × 14 inches"},
                                    {19, 9840, 22540, u"Envelope 9"},
                                    {20, 10470, 24130, u"Envelope 10"},
                                    {21, 11430, 26350, u"Envelope 11"},
                                    {22, 12060, 27940, u"Envelope 12"},
                                    {23, 12700, 29210, u"Envelope 14"},
                                    {27, 11000, 22000, u"Envelope DL"},
                                    {28, 16000, 22900, u"Envelope C5"},
                                    {29, 32400, 45800, u"Envelope C3"},
                                    {30, 22900, 32400, u"Envelope C4"},
                                    {31, 11400, 16200, u"Envelope C6"},
                                    {32, 11400, 22900, u"Envelope C65"},
                                    {33, 25000, 35300, u"Envelope B4"},
                                    {34, 17600, 25000, u"Envelope B5"},
                                    {35, 17600, 12500, u"Envelope B6"},
                                    {36, 11000, 23000, u"Envelope Italy"},
                                    {37, 9840, 19050, u"Envelope Monarch"},
                                    {38, 9200, 16510, u"Envelope 6¾"},
                                    {39, 37780, 27940, u"US Fanfold"},
                                    {40, 21590, 30480, u"German Fanfold"},
                                    {43, 10000, 14800, u"Postcard"},
                                    {44, 22860, 27940, u"9 × 11 inches"},
                                    {45, 25400, 27940, u"10 × 11 inches"},
                                    {46, 38100, 27940, u"15 × 11 inches"},
                                    {47, 22000, 22000, u"Envelope Invite"},
                                    {50, 23550, 30480, u"Letter Extra"},
                                    {51, 23550, 38100, u"Legal Extra"},
                                    {52, 29690, 45720, u"Tabloid Extra"},
                                    {53, 23540, 32230, u"A4 Extra"},
                                    {54, 21010, 27940, u"Letter Transverse"},
                                    {57, 22700, 35600, u"Super A"},
                                    {58, 30500, 48700, u"Super B"},
                                    {59, 21590, 32230, u"Letter Plus"},
                                    {60, 21000, 33000, u"A4 Plus"},
                                    {63, 32200, 44500, u"A3 Extra"},
                                    {64, 17400, 23500, u"A5 Extra"},
                                    {65, 20100, 27600, u"B5 Extra"},
                                    {66, 42000, 59400, u"A2"}};

// A view of the table itself, without a copy, valid as long as the program runs. The order is that
// of the numbers, not of size or name, so A2 comes last.
std::span<const Paper> Papers() { return kPapers; }

// Compares the numbers one after another, since the gaps rule out using one as an index. The
// caller gets a pointer into the table, which it must not delete.
const Paper* FindPaper(int16_t inNumber) {
    const auto found = std::ranges::find(kPapers, inNumber, &Paper::number);
    // Numbers in a gap, such as 2 or 10, and those that are 0 or negative give null, so check the
    // result before use.
    return found == std::end(kPapers) ? nullptr : found;
}

} // namespace platform
