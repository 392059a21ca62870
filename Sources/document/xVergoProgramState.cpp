/*
 * Passes values on to the host's variables, but only while a command runs; at other times both
 * calls do nothing.
 */
#include "document/xVergoProgramState.h"

#include "host/VEngine.h"

using namespace oldpack;

void xVergoProgramState::SetStatusVariable(bool inStatus) const {
    if (IsInCommand()) gEngine->SetStatusVariable(inStatus);
}

void xVergoProgramState::SetHostVariable(const VValue& inValue) const {
    constexpr int32_t documentVariable = 4;
    if (IsInCommand()) gEngine->SetVariableFromResource(documentVariable, inValue);
}
