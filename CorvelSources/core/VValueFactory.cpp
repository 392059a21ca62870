/*
 * Rebuilds a value from a stream: the kind number is read first and picks the class, then the new
 * object reads its own data. Image values come from a function that has to be set beforehand;
 * without it they give null, as unknown kinds do.
 */
#include "core/VScalars.h"
#include "core/VStream.h"
#include "core/VString.h"

namespace oldpack {

static VImageValueFactory gMakeImage = nullptr;

void SetImageValueFactory(VImageValueFactory inFactory) { gMakeImage = inFactory; }

// Strings and pictures say in a second number which class they are of.
static std::unique_ptr<VValue> NewValue(int32_t inKind, VStream& inStream) {
    switch (inKind) {
    case kEmptyValue: return std::make_unique<VEmpty>();
    case kBooleanValue: return std::make_unique<VBoolean>();
    case kWordValue: return std::make_unique<VWord>();
    case kLongValue: return std::make_unique<VLong>();
    case kRealValue: return std::make_unique<VReal>();
    case kHourValue: return std::make_unique<VHour>(-1);
    case kDateValue: return std::make_unique<VDate>();
    case kLong8Value: return std::make_unique<VLong8>();
    case kStringValue: return CreateString(inStream.GetLong());
    case kImageValue: {
        // Read before the factory is tested, so the stream moves past the number either way.
        const int32_t imageKind = inStream.GetLong();
        return gMakeImage ? gMakeImage(imageKind) : nullptr;
    }
    default: return nullptr;
    }
}

std::unique_ptr<VValue> VStream::GetValue() {
    const int32_t kind = GetLong();
    // An error in the stream makes the kind meaningless, so no object is made from it.
    std::unique_ptr<VValue> value = fLastError > 0 ? nullptr : NewValue(kind, *this);
    if (value) value->ReadFromStream(*this);
    return value;
}

} // namespace oldpack
