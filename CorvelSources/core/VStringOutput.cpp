// Copying characters out of a string. Nothing here fails: what does not fit is cut.
#include "VStringConversion.h"

#include "Platform/text/Unicode.h"
#include "core/VMemoryMgr.h"

#include <algorithm>
#include <cstring>

namespace oldpack {

// The other copying methods with a caller's buffer end here. The characters are held while they
// are read, and only the count is passed on, so a cut text looks like a complete one.
int32_t VString::CopyOut(void* outChars, int32_t inRoom, int32_t inKind, VIntlMgr* inIntl) const {
    const StStringChars chars(*this);
    const int32_t kind = inKind == kOwnChars ? GetCharKind() : inKind;
    return ConvertChars(chars.Bytes(), GetLength(), GetCharKind(), outChars, inRoom, kind, inIntl).count;
}

void VString::ToCString(char* outText, int32_t inSize, int32_t inKind, VIntlMgr* inIntl) const {
    // One place is kept back for the terminator, which goes right behind the last unit copied. A
    // size of 0 or less writes nothing.
    if (inSize > 0) outText[CopyOut(outText, inSize - 1, ToByteKind(inKind), inIntl)] = 0;
}

// The forms without a terminator leave one place unused when they convert.
void VString::ToPString(uint8_t* outText, int32_t inSize, int32_t inKind) const {
    const int32_t kind = ToByteKind(inKind);
    // The length byte can hold no more than 255. inSize does not include that byte, so outText
    // needs one byte more than inSize.
    const int32_t size = std::min(inSize, 255);
    outText[0] = uint8_t(CopyOut(outText + 1, kind == GetCharKind() ? size : size - 1, kind));
}

void VString::ToUniPString(UniChar* outText, int32_t inCapacity) const {
    // The length goes into the first unit and the characters start at offset 1; hence the limit of
    // 0xFFFF, and hence a buffer of inCapacity + 1 units.
    outText[0] = UniChar(GetUniChars(outText, 1, std::min(inCapacity, 0xFFFF)));
}

void VString::ToUniChars(UniChar* outText, int32_t inCapacity) const {
    if (inCapacity > 0) outText[CopyOut(outText, inCapacity - 1, kUniChars)] = 0;
}

int32_t VString::GetUniChars(UniChar* outChars, int32_t inOffset, int32_t inCapacity, VIntlMgr* inIntl) const {
    // inCapacity counts from inOffset, not from the start of outChars.
    return CopyOut(outChars + inOffset, IsUnicode() ? inCapacity : inCapacity - 1, kUniChars, inIntl);
}

int32_t VString::ToBytes(void* outBytes, int32_t inSize, int32_t inKind) const {
    return CopyOut(outBytes, inSize, inKind == kUTF8Chars ? kUTF8Chars : ToByteKind(inKind));
}

void VString::ToBlock(VBlockID inBlock, int32_t inKind, bool inTerminate) const {
    const int32_t kind = inKind == kOwnChars ? GetCharKind() : inKind;
    // Converted before the block is touched, so a text that cannot be converted leaves the block
    // as it was.
    const StCharsAs chars(*this, kind);
    const uint32_t unit = kind == kUniChars ? 2 : 1;
    const uint64_t size = uint64_t(chars.Count()) * unit;
    if (!chars || !gMemory->SetHandleSize(inBlock, uint32_t(size + (inTerminate ? unit : 0)))) return;
    // The lock comes after the resize, and the pointer is used only while it is held. Five
    // UniChars with a terminator make a block of 12 bytes.
    const VBlockLock block(inBlock);
    if (size) std::memcpy(block.Data(), chars.Data(), size);
    if (inTerminate) std::memset(block.Data() + size, 0, unit);
}

VBlockID VString::ToNewBlock(int32_t inKind, bool inTerminate) const {
    const VBlockID block = gMemory->NewHandle();
    // The handle is returned even if ToBlock wrote nothing into it.
    if (block) ToBlock(block, inKind, inTerminate);
    return block;
}

// The temporary StCharsAs lives until the copy is made; a failed conversion gives an empty text.
std::u16string VString::CreateCFString() const { return std::u16string(StCharsAs(*this, kUniChars).View()); }
std::string VString::ToUTF8() const { return platform::ToUTF8(StCharsAs(*this, kUniChars).View()); }

} // namespace oldpack
