// One call of a command by a program of the host's language: its parameters and its result, counted from 0. The kinds
// are those of Resources/Commands.txt.
#pragma once

#include "Platform/Memory.h"
#include "core/VString.h"

#include <algorithm>
#include <span>

class xVergoMain;

namespace oldpack {
class VImageData;
class VPointer;
} // namespace oldpack

class xVergoCall {
public:
    xVergoCall(xVergoMain& inPackage, void* const* inParams, void* outResult)
        : fPackage(inPackage), fParams(inParams), fResult(outResult) {}

    xVergoMain& GetPackage() const { return fPackage; }

    // What goes in.
    int16_t GetInteger(int32_t inIndex) const { return Parameter<int16_t>(inIndex); }
    bool GetFlag(int32_t inIndex) const { return GetInteger(inIndex) != 0; }
    int32_t GetLong(int32_t inIndex) const { return Parameter<int32_t>(inIndex); } // also areas, pictures and handles
    double GetReal(int32_t inIndex) const { return Parameter<double>(inIndex); }
    oldpack::VText GetText(int32_t inIndex) const;
    std::unique_ptr<oldpack::VImageData> GetPicture(int32_t inIndex) const; // a copy; null for none that can be shown
    // Documents and other bytes: those that a picture carries, or the value itself; and those behind a handle.
    platform::Buffer GetData(int32_t inIndex) const;
    std::span<const uint8_t> GetHandleData(int32_t inIndex) const;

    // What comes out.
    void SetInteger(int32_t inIndex, int32_t inValue) const { // the nearest that there is
        Parameter<int16_t>(inIndex) = int16_t(std::clamp<int32_t>(inValue, INT16_MIN, INT16_MAX));
    }
    void SetLong(int32_t inIndex, int32_t inValue) const { Parameter<int32_t>(inIndex) = inValue; }
    void SetReal(int32_t inIndex, double inValue) const { Parameter<double>(inIndex) = inValue; }
    void SetText(int32_t inIndex, const oldpack::VString& inText) const;
    void SetDate(int32_t inIndex, const oldpack::VValue& inDate) const;
    bool SetPointer(int32_t inIndex, const oldpack::VPointer& inPointer) const; // false for a variable of another type
    std::span<int16_t> GetGridRow(int32_t inIndex, int32_t inRow) const;  // from 1; empty for what is no 3 by 10 grid
    void SetValue(int32_t inIndex, const oldpack::VValue& inValue) const; // an array

    // The result.
    void AnswerLong(int32_t inValue) const { *static_cast<int32_t*>(fResult) = inValue; }
    void AnswerReal(double inValue) const { *static_cast<double*>(fResult) = inValue; }
    void AnswerText(const oldpack::VString& inText) const;

    // Sets what comes out to its first value. A letter stands for each parameter from 1 on, and behind "=" one for the
    // result: "i", "l", "r", "t" and "d" are 0 or empty, "I" and "L" are -1, "A" is the code for a missing area, and
    // "-" leaves a parameter alone.
    void Preset(const char* inKinds) const;

private:
    template <typename T>
    T& Parameter(int32_t inIndex) const {
        return *static_cast<T*>(fParams[inIndex]);
    }

    xVergoMain& fPackage;
    void* const* fParams;
    void* fResult;
};
