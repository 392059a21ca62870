// What went wrong with a file, in the system's number and the library's, newest last.
#pragma once

#include "core/VObject.h"

#include <memory>
#include <string>
#include <vector>

namespace oldpack {

class VFileError : public VObject {
public:
    VFileError() = default;
    VFileError(int32_t inOSError, VResult inCode); // with the message "OSErr = " and the number

    void SetOSError(int32_t inError) { fOSError = inError; }
    void SetCode(VResult inCode) { fCode = int32_t(inCode); }
    void SetMessage(std::u16string inMessage) { fMessage = std::move(inMessage); }

    int32_t GetOSError() const { return fOSError; }
    int32_t GetCode() const { return fCode; }
    const std::u16string& GetMessage() const { return fMessage; }

private:
    std::u16string fContext, fMessage;
    int32_t fOSError = 0;
    int32_t fCode = 0;
};

class VFileErrorStack : public VObject {
public:
    int32_t GetCount() const { return int32_t(fErrors.size()); }
    const VFileError* GetNth(int32_t inIndex) const; // 1-based; null outside
    void Push(std::unique_ptr<VFileError> inError) { fErrors.push_back(std::move(inError)); }
    void PushCopy(const VFileError& inError) { fErrors.push_back(std::make_unique<VFileError>(inError)); }
    void Clear() { fErrors.clear(); }

private:
    std::vector<std::unique_ptr<VFileError>> fErrors;
};

} // namespace oldpack
