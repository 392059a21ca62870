/*
 * Holds the defaults of values: an empty text, and a kind number written before the data only when
 * the parameter is kTag.
 */
#include "core/VValue.h"

#include "core/VStream.h"
#include "core/VString.h"

namespace oldpack {

void VValue::GetString(VString& outText, const VValue*, int32_t) const { outText.Clear(); }

void VValue::PutKind(VStream& inStream, intptr_t inParam) const {
    if (VCode(inParam) == kTag) inStream.PutLong(GetValueKind());
}

// An empty value has no data to read.
VResult VEmpty::ReadFromStream(VStream& inStream, intptr_t) { return inStream.GetLastError(); }

VResult VEmpty::WriteToStream(VStream& inStream, intptr_t inParam) const {
    PutKind(inStream, inParam);
    return inStream.GetLastError();
}

} // namespace oldpack
