// The host's variables and methods.
#include "HostCalls.h"
#include "core/VScalars.h"

#include <vector>

namespace oldpack {

// A kind other than kFromName is returned as it stands, and the name keeps its prefix. With
// kFromName the prefix decides and is cut from outName: "<>total" gives "total" and kInterprocess,
// "$i" gives "i" and kLocal, and a plain "total" gives kProcess.
int32_t VEngine::ParseVariableName(VString& outName, const VString& inName, int32_t inKind) {
    outName.FromString(inName);
    if (inKind != kFromName) return inKind;
    const auto begins = [&](UniChar inFirst) { return inName.GetUniCharAt(1) == inFirst; };
    if (begins(u'◊')) return outName.Remove(1, 1), kInterprocess;
    if (begins(u'<') && inName.GetUniCharAt(2) == u'>') return outName.Remove(1, 2), kInterprocess;
    if (begins(u'$')) return outName.Remove(1, 1), kLocal;
    return kProcess;
}

bool VEngine::GetVariable(HostValue& outValue, const VString& inName, int32_t inKind) {
    VStr<255> name;
    const int32_t kind = ParseVariableName(name, inName, inKind);
    // A local variable is refused here, before the host is asked.
    if (kind != kProcess && kind != kInterprocess) return false;
    QoCallBlock block = NamedBlock(name);
    block.value = &outValue;
    return Ask(kind == kProcess ? kQoGetVariable : kQoGetInterprocessVariable, block).error == 0;
}

bool VEngine::SetVariable(const VValue& inValue, const VString& inName, int32_t inKind, bool inFlag) {
    VStr<255> name;
    const int32_t kind = ParseVariableName(name, inName, inKind);
    if (kind != kProcess && kind != kInterprocess) return false;
    HostValue value;
    ScalarToHost(inValue, value);
    QoCallBlock block = NamedBlock(name);
    block.value = &value;
    block.flag2 = inFlag;
    const bool done = Ask(kind == kProcess ? kQoSetVariable : kQoSetInterprocessVariable, block).error == 0;
    // The host value is released whether or not the call succeeded, so nothing may return between
    // ScalarToHost and this line.
    ReleaseHostValue(value);
    return done;
}

std::unique_ptr<VValue> VEngine::GetVariableValue(const VString& inName, int32_t inKind) {
    HostValue value;
    auto result = GetVariable(value, inName, inKind) ? HostToValue(value) : nullptr;
    // HostToValue must have read the value before it goes. It is released after a failed
    // GetVariable, too.
    ReleaseHostValue(value);
    return result;
}

// The host's names of the variables that a plug-in keeps up to date: "name:explanation".
constexpr int16_t kVariableNames = 3;

void VEngine::SetVariableFromResource(int32_t inItem, const VValue& inValue) {
    VStr<255> name;
    fHostResFile->GetString(name, kVariableNames, inItem);
    // Positions count from 1: in "Total:sum of all" the colon is at 6 and the length becomes 5.
    // Without a colon the whole entry is the name. An entry that is empty or begins with a colon
    // sets nothing.
    if (const int32_t colon = name.FindUniChar(u':')) name.SetLength(colon - 1);
    if (!name.IsEmpty()) SetVariable(inValue, name, kFromName, true);
}

void VEngine::SetStatusVariable(bool inStatus) { SetVariableFromResource(1, VLong(inStatus)); }

bool VEngine::TranslateVariableName(VString& ioName) {
    VStr<255> name;
    const bool interprocess = ParseVariableName(name, ioName, kFromName) == kInterprocess;
    QoCallExBlock block = NamedExBlock(name);
    block.flag1 = interprocess;
    block = Ask(kQoTranslateVariableName, block);
    if (!block.error) ioName.FromUniCString(block.name);
    // Zero has replaced ioName. A negative error leaves it as it was and still counts as success;
    // only a positive one answers false.
    return block.error <= 0;
}

void VEngine::TranslatePointer(QoPointerRecord& ioPointer) {
    if (!KeepsVariableNames() || !ioPointer.nameLength) return;
    VText name;
    // The length comes with the record, so it is held to the size of the name's buffer before
    // anything is read.
    name.FromUTF8({ioPointer.name, std::min<size_t>(ioPointer.nameLength, sizeof ioPointer.name)});
    if (!TranslateVariableName(name)) return;
    // A fresh record keeps just the field and the table, so no tail of a longer old name is left
    // behind the new one.
    ioPointer = {.field = ioPointer.field, .table = ioPointer.table};
    ioPointer.nameLength = uint8_t(name.ToUTF8().copy(ioPointer.name, sizeof ioPointer.name));
}

void VEngine::PassAreaVariable(const VString& inName) {
    VStr<255> name;
    const bool interprocess = ParseVariableName(name, inName, kFromName) == kInterprocess;
    QoCallExBlock block = NamedExBlock(name);
    block.param1 = interprocess;
    Ask(kQoPassAreaVariable, block);
}

void VEngine::SetAreaTitle(QoAreaRef inArea, const VString& inTitle) {
    QoCallExBlock block = NamedExBlock(inTitle);
    block.param1 = inArea;
    Ask(kQoSetAreaTitle, block);
}

QoHandle VEngine::MakeVariableData(const VString& inName) {
    QoCallBlock block;
    StringToHostText(&inName, block.textValue);
    // The answer overwrites the block, so the text released below is the one that the answer
    // holds.
    block = Ask(kQoMakeVariableData, block);
    ReleaseHostText(block.textValue);
    return block.handle;
}

QoHandle VEngine::CheckVariableName(VString& ioName, int32_t inKind) {
    QoCallBlock block;
    StringToHostText(&ioName, block.textValue);
    block.table = int16_t(inKind);
    block = Ask(kQoCheckVariableName, block);
    // This has to be read before the second call overwrites the block. That call takes the first
    // answer as its request. A refused name leaves ioName unchanged and answers 0.
    const bool accepted = block.param1 != 0;
    if (accepted) {
        block = Ask(kQoMakeVariableData, block);
        HostTextToString(block.textValue, ioName);
    }
    ReleaseHostText(block.textValue);
    return accepted ? block.handle : 0;
}

bool VEngine::EditExpression(VString& ioText) {
    QoCallBlock block;
    StringToHostText(&ioText, block.textValue);
    block = Ask(kQoEditExpression, block);
    const bool accepted = block.param1 != 0;
    // The caller's text changes only when the answer's param1 isn't zero, but the answer's text is
    // released either way.
    if (accepted) HostTextToString(block.textValue, ioText);
    ReleaseHostText(block.textValue);
    return accepted;
}

bool VEngine::GetVariableDataName(VString& outName, QoHandle inData) {
    const QoCallBlock answer = Ask(kQoGetVariableDataName, {.handle = inData});
    if (answer.error) return false;
    TakeText(answer.textValue, outName);
    return true;
}

std::unique_ptr<VValue> VEngine::GetVariableDataValue(QoHandle inData) {
    HostValue value;
    if (Ask(kQoGetVariableDataValue, {.value = &value, .handle = inData}).error) {
        // This is the same count that Execute raises when a method can't be found or run.
        VEngineCallback::fFailed++;
        return nullptr;
    }
    auto result = HostToValue(value);
    // The value has to be converted first. It goes back through a host call of its own, not
    // through ReleaseHostValue.
    Ask(kQoReleaseVariableDataValue, {.value = &value});
    return result;
}

void VEngine::SwapVariableData(QoHandle inData) { Ask(kQoSwapVariableData, {.handle = inData}); }

void VEngineCallback::Execute(std::initializer_list<const VValue*> inParameters, std::unique_ptr<VValue>* outResult) {
    // The number is looked up once and then kept. Zero stands for a method that wasn't found, so
    // the next call looks again.
    if (!fNumber) fNumber = Ask(kQoFindMethod, NamedBlock(fName)).param1;
    if (!fNumber) {
        fFailed++;
        return;
    }

    std::vector<HostValue> values(1); // the first is the result's
    for (const VValue* parameter : inParameters) {
        // A null ends the list: of {a, b, null, c} only a and b are sent, values has 3 entries and
        // param2 is 2.
        if (!parameter) break;
        gEngine->ScalarToHost(*parameter, values.emplace_back());
    }
    if (Ask(kQoRunMethod, {.value = values.data(), .param1 = fNumber, .param2 = int32_t(values.size()) - 1}).error)
        fFailed++;
    // The result is converted even when the run failed. When no method was found, outResult isn't
    // touched, so CallFunction answers null.
    if (outResult) *outResult = gEngine->HostToValue(values[0]);
    for (HostValue& value : values) gEngine->ReleaseHostValue(value);
}

std::unique_ptr<VValue> VEngineCallback::CallFunction(std::initializer_list<const VValue*> inParameters) {
    std::unique_ptr<VValue> result;
    Execute(inParameters, &result);
    return result;
}

} // namespace oldpack
