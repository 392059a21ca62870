/*
 * Decides which saved states and field types an area accepts, and finds the field that belongs to
 * the area by comparing names.
 */
#include "host/VPlugInDocMgr.h"

#include "host/VEngine.h"

#include "Platform/Bytes.h"

namespace oldpack {

bool VPlugInDocMgr::AcceptsField(int32_t inType) const {
    return (inType == kQoPictureField && AcceptsPictureField()) || (inType == kQoBlobField && AcceptsBlobField());
}

// The first eight bytes are creator and version. Both are tried as read and byte-swapped, so a
// state of either byte order passes, but no version above GetVersion() does.
bool VPlugInDocMgr::CanRead(std::span<const uint8_t> inState) const {
    if (!AcceptsSavedState() || inState.size() < 8) return false;
    const uint32_t creator = platform::GetU32(&inState[0]), version = platform::GetU32(&inState[4]);
    return (creator == GetCreator() && version <= GetVersion()) ||
           (__builtin_bswap32(creator) == GetCreator() && __builtin_bswap32(version) <= GetVersion());
}

void VPlugInDocMgr::Bind(int16_t inTable, const VString& inAreaName) {
    fTable = inTable;
    if (inTable < 1 || !(AcceptsBlobField() || AcceptsPictureField())) return;
    VText sought(inAreaName), name;
    sought.AppendUniChar(u'_');
    // An area named Plan looks for the field Plan_. Counting down, the match with the highest
    // number wins.
    for (int16_t field = int16_t(gEngine->GetFieldCount(inTable)); field > 0 && !fField; field--) {
        if (gEngine->GetFieldName(name, inTable, field) && name.CompareTo(sought) == 0) fField = field;
    }
    fBound = fField && AcceptsField(gEngine->GetFieldType(inTable, fField));
}

} // namespace oldpack
