/*
 * Reads and writes the untyped parameters and the result of one host call, partly in place and
 * partly through gEngine. The type an accessor asks for decides how the memory behind a parameter
 * is read, so it must match what the host passes for that command. Preset runs first, so that a
 * command that stops early leaves defined values behind; the setters then overwrite them.
 */
#include "commands/xVergoCall.h"

#include "core/VBlob.h"
#include "graphics/VPicture.h"
#include "host/VEngine.h"
#include "text/xVergoResults.h"

using namespace oldpack;

VText xVergoCall::GetText(int32_t inIndex) const {
    VText text;
    gEngine->GetParameterText(text, fParams, inIndex);
    return text;
}

std::unique_ptr<VImageData> xVergoCall::GetPicture(int32_t inIndex) const {
    auto picture = gEngine->GetPictureParameter(fParams, inIndex);
    // A picture without width or height is turned into null, so callers have one case to test.
    return picture && picture->GetWidth() > 0 && picture->GetHeight() > 0 ? std::move(picture) : nullptr;
}

platform::Buffer xVergoCall::GetData(int32_t inIndex) const {
    // The parameter is first taken as a reference to a picture that may carry bytes. If that
    // yields none, the parameter's own value is read as the data.
    platform::Buffer data = gEngine->GetBlobData(GetLong(inIndex));
    return data.Size() ? std::move(data) : gEngine->GetParameterData(fParams, inIndex);
}

std::span<const uint8_t> xVergoCall::GetHandleData(int32_t inIndex) const {
    // The span points into the handle's memory and owns nothing, so the handle must stay as it is
    // while the span is in use.
    return {platform::HandleData(GetLong(inIndex)), platform::HandleSize(GetLong(inIndex))};
}

void xVergoCall::SetText(int32_t inIndex, const VString& inText) const {
    gEngine->SetParameterText(inText, fParams, inIndex);
}

void xVergoCall::SetDate(int32_t inIndex, const VValue& inDate) const {
    const VDateRecord date = inDate.GetDate();
    Parameter<HostDate>(inIndex) = {int16_t(date.day), int16_t(date.month), int16_t(date.year)};
}

bool xVergoCall::SetPointer(int32_t inIndex, const VPointer& inPointer) const {
    HostValue& variable = Parameter<HostValue>(inIndex);
    if (variable.type != kHostPointer) return false;
    // The new handle is made and stored before the old one is disposed of, so the variable doesn't
    // hold a dead handle in between. From then on the new handle belongs to the variable.
    platform::DisposeHandle(std::exchange(variable.handle, inPointer.ToNewHandle()));
    return true;
}

void xVergoCall::SetValue(int32_t inIndex, const VValue& inValue) const {
    gEngine->ValueToHost(inValue, Parameter<HostValue>(inIndex));
}

// Elements count from 0, and that one is written, too.
std::span<int16_t> xVergoCall::GetGridRow(int32_t inIndex, int32_t inRow) const {
    // Arrays have an element 0 besides those counted, so 3 rows take 4 values and 10 columns take
    // 11 integers, or 22 bytes. Counts and handle sizes are both checked before the memory is
    // used. The span starts at element 0, so column n is at index n.
    constexpr int32_t rows = 3, columns = 10;
    const HostValue& grid = Parameter<HostValue>(inIndex);
    if (grid.type != kHostArrays || grid.size != rows) return {};
    if (platform::HandleSize(grid.handle) < (rows + 1) * sizeof(HostValue)) return {};
    const HostValue& row = reinterpret_cast<const HostValue*>(platform::HandleData(grid.handle))[inRow];
    if (row.type != kHostIntegerArray || row.size != columns) return {};
    if (platform::HandleSize(row.handle) < (columns + 1) * sizeof(int16_t)) return {};
    return {reinterpret_cast<int16_t*>(platform::HandleData(row.handle)), columns + 1};
}

void xVergoCall::AnswerText(const VString& inText) const { gEngine->SetTextResult(fResult, inText); }

// Each letter moves on by one parameter, also "-", which matches no case. "Iittl" sets parameter 1
// to -1, 2 to 0, 3 and 4 to empty and 5 to 0; "=L" touches no parameter and sets the result to -1.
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
