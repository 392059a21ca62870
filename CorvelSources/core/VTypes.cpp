/*
 * Reports a failed check on stderr, then aborts if told to; otherwise it returns false, so a check
 * can serve as a condition.
 */
#include "core/VTypes.h"

#include <cstdio>
#include <cstdlib>

namespace oldpack {

static bool gStopAtFailedChecks = false;

void StopAtFailedChecks(bool inStop) { gStopAtFailedChecks = inStop; }

bool CheckFailed(const char* inFile, unsigned inLine, const char* inCondition) {
    std::fprintf(stderr, "%s:%u: failed assertion `%s'\n", inFile, inLine, inCondition);
    if (gStopAtFailedChecks) std::abort();
    return false;
}

} // namespace oldpack
