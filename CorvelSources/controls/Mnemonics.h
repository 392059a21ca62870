// The letters by which keys choose from a menu, underlined while they do.
#pragma once

#include "core/VString.h"

#include <vector>

namespace oldpack {

class VPainter;
class VRect;

UniChar FoldLetter(UniChar inLetter); // without its case

// For each text the place of its letter, from 0, or -1: all different, as far as there are letters. Short texts choose
// first, and the beginnings of words are liked best.
std::vector<int32_t> ChooseMnemonics(const std::vector<std::u16string>& inTexts);

// A letter of a text that DrawTextInBox has put into the middle of a box, at its left or centred.
void UnderlineLetter(VPainter& ioPainter, const VString& inText, int32_t inPlace, int32_t inColor, int32_t inAlign,
                     const VRect& inBox);

} // namespace oldpack
