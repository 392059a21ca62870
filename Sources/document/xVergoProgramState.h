// What the commands of the host's language leave on a document. One of them can run others, on the same document too.
#pragma once

#include <cstdint>

namespace oldpack {
class VValue;
}

class xVergoProgramState {
public:
    void BeginCommand() { fCommands++; }
    void EndCommand() { fCommands--; }
    bool IsInCommand() const { return fCommands > 0; }

    int32_t GetLastError() const { return fLastError; } // of the last command; 0 is success
    void SetLastError(int32_t inCode) { fLastError = inCode; }

    // The host's variables that commands set; nothing else does.
    void SetStatusVariable(bool inStatus) const;
    void SetHostVariable(const oldpack::VValue& inValue) const;

    // A program that changes much may have it all drawn when it is done.
    bool DrawsLater() const { return fDrawsLater; }
    void SetDrawsLater(bool inLater) { fDrawsLater = inLater; }

private:
    int32_t fCommands = 0;
    int32_t fLastError = 0;
    bool fDrawsLater = false;
};
