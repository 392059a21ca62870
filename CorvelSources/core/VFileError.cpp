#include "core/VFileError.h"

namespace oldpack {

VFileError::VFileError(int32_t inOSError, VResult inCode) : fOSError(inOSError), fCode(int32_t(inCode)) {
    const std::string message = "OSErr = " + std::to_string(inOSError);
    fMessage.assign(message.begin(), message.end());
}

const VFileError* VFileErrorStack::GetNth(int32_t inIndex) const {
    return inIndex >= 1 && inIndex <= GetCount() ? fErrors[size_t(inIndex - 1)].get() : nullptr;
}

} // namespace oldpack
