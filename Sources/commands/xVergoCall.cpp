#include "commands/xVergoCall.h"

#include "host/VEngine.h"
#include "text/xVergoResults.h"

using namespace oldpack;

VText xVergoCall::GetText(int32_t inIndex) const {
    VText text;
    gEngine->GetParameterText(text, fParams, inIndex);
    return text;
}

void xVergoCall::SetText(int32_t inIndex, const VString& inText) const {
    gEngine->SetParameterText(inText, fParams, inIndex);
}

void xVergoCall::SetValue(int32_t inIndex, const VValue& inValue) const {
    gEngine->ValueToHost(inValue, Parameter<HostValue>(inIndex));
}

void xVergoCall::AnswerText(const VString& inText) const { gEngine->SetTextResult(fResult, inText); }

void xVergoCall::Preset(const char* inKinds) const {
    int32_t index = 1;
    for (; *inKinds && *inKinds != '='; index++) switch (*inKinds++) {
        case 'i': SetInteger(index, 0); break;
        case 'I': SetInteger(index, -1); break;
        case 'l': SetLong(index, 0); break;
        case 'L': SetLong(index, -1); break;
        case 'r': SetReal(index, 0); break;
        case 't': SetText(index, VStr<1>()); break;
        case 'd': Parameter<HostDate>(index) = {}; break;
        }
    if (*inKinds != '=') return;
    switch (inKinds[1]) {
    case 'l': AnswerLong(0); break;
    case 'L': AnswerLong(-1); break;
    case 'A': AnswerLong(kNoSuchArea); break;
    case 'r': AnswerReal(0); break;
    }
}
