// A reference to a field or a variable of the host, kept in documents with the way in which its value is shown. Reading
// it asks the host each time: the current record's value, the variable's present one.
#pragma once

#include "core/VString.h"
#include "host/VEngine.h"

#include <span>

namespace oldpack {

class VEngineObject : public VObject {
public:
    VEngineObject() = default;
    explicit VEngineObject(std::span<const uint8_t> inSaved); // empty when they are something else
    explicit VEngineObject(const VString& inVariable);
    VEngineObject(QoHandle inVariableData, bool inSwapped); // takes the data
    VEngineObject(int16_t inTable, int16_t inField, bool inAsShown);
    VEngineObject(const VEngineObject&) = delete;
    VEngineObject& operator=(const VEngineObject&) = delete;
    ~VEngineObject() override { platform::DisposeHandle(fVariable); }

    // What it refers to from now on. The formats stay.
    void SetField(int16_t inTable, int16_t inField, bool inAsShown);
    void SetVariable(const VString& inName);

    bool IsEmpty() const { return !IsField() && !fVariable; }
    bool IsField() const { return fTable > 0 && fField > 0; }
    void GetFieldNumbers(int16_t& outTable, int16_t& outField) const { outTable = fTable, outField = fField; }
    const VString& GetName() const { return fName; } // [table]field, or the variable's
    void UpdateName();                               // when the host's names have changed
    std::unique_ptr<VValue> GetValue() const;        // as it is shown, mostly a text; null when there is none

    // How it is shown. The text is one of the host's formats for numbers and texts, or "yes;no" for a boolean. Dates
    // and times have numbers; 0 is none.
    const VString& GetFormatString() const { return fFormat; }
    void SetFormatString(const VString& inFormat) { fFormat.FromString(inFormat); }
    int32_t GetFormatNumber() const { return fDateFormat; }
    void SetFormatNumber(int32_t inFormat) { fDateFormat = inFormat; }
    int32_t GetFormatNumber2() const { return fTimeFormat; }
    void SetFormatNumber2(int32_t inFormat) { fTimeFormat = inFormat; }
    void GetDateFormatName(VString& outName) const;
    void GetTimeFormatName(VString& outName) const;

    VResult ReadFromStream(VStream& inStream, intptr_t inParam = 0) override;
    VResult WriteToStream(VStream& inStream, intptr_t inParam = 0) const override;

private:
    void Clear();
    void ReadFormats(VStream& inStream, bool inOlder);
    void ReadVariable(VStream& inStream);

    int16_t fTable = 0, fField = 0;
    VText fName;
    VStr<255> fFormat;
    QoHandle fVariable = 0;
    int32_t fDateFormat = 0, fTimeFormat = 0;
};

} // namespace oldpack
