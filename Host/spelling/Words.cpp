#include "Host/spelling/Words.h"

#include <unicode/uchar.h>

namespace spelling {

constexpr char16_t kSoftHyphen = 0xAD;

// Ideographs stand for themselves: no dictionary has them.
static bool IsLetter(char16_t c) {
    return (u_isalpha(c) || (U_GET_GC_MASK(c) & U_GC_M_MASK)) && !u_hasBinaryProperty(c, UCHAR_IDEOGRAPHIC);
}

WordCharacters::WordCharacters(std::u16string_view others)
    : fHasApostrophe(others.find(kApostrophe) != others.npos || others.find(kCurlyApostrophe) != others.npos) {
    for (size_t c = 0; c < fCharacters.size(); c++) fCharacters[c] = IsLetter(char16_t(c));
    for (const char16_t c : others) fCharacters[c] = true;
    fCharacters[kApostrophe] = fCharacters[kCurlyApostrophe] = false; // only between others
    fCharacters[kSoftHyphen] = true;
}

static bool IsLetterOrDigit(char16_t c) { return U_GET_GC_MASK(c) & (U_GC_L_MASK | U_GC_M_MASK | U_GC_ND_MASK); }

static bool IsInAddresses(char16_t c) {
    return std::u16string_view(u"-_\\.:/~%*$[]?!@").find(c) != std::u16string_view::npos;
}

// The piece that the place lies in holds words: it is no address.
Words::Words(const WordCharacters& characters, std::u16string_view text, size_t from)
    : fCharacters(characters), fText(text), fEnd(from), fPieceEnd(from) {
    if (from > 0) fPieceEnd = FindPieceEnd(from);
}

size_t Words::FindPieceEnd(size_t position) const {
    while (position < fText.size() && (IsWord(position) || IsInAddresses(fText[position]))) position++;
    return position;
}

// Looks at what goes on without a gap from the start of a word or path.
bool Words::IsAddress() {
    fPieceEnd = FindPieceEnd(fStart + 1);
    const std::u16string_view piece = fText.substr(fStart, fPieceEnd - fStart);
    return piece[0] == '/' || piece.find('@') != piece.npos || piece.find(u"://") != piece.npos ||
           piece.find(u":\\") != piece.npos;
}

bool Words::Next() {
    for (fStart = fEnd; fStart < fText.size(); fStart++) {
        if (!IsWord(fStart) && fText[fStart] != '/') continue;
        if (fStart >= fPieceEnd && IsAddress()) {
            fStart = fPieceEnd - 1;
            continue;
        }
        if (IsWord(fStart) && IsLetterOrDigit(fText[fStart])) break;
    }
    fEnd = fStart;
    while (IsWord(fEnd)) fEnd++;
    while (fEnd > fStart && !IsLetterOrDigit(fText[fEnd - 1])) fEnd--;
    return fEnd > fStart;
}

} // namespace spelling
