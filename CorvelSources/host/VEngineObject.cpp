/*
 * Refers to a field of a table or to a variable or expression of the host, together with the
 * formats for showing its value. A field is kept as two numbers, a variable as a handle that this
 * object owns; setting one drops the other, and UpdateName then renews the name. GetValue fetches
 * the current value and turns it into formatted text where a format applies. The stream methods
 * save and restore the reference with its formats, and also accept an older layout.
 */
#include "host/VEngineObject.h"

#include "core/VScalars.h"
#include "core/VStream.h"

namespace oldpack {

VEngineObject::VEngineObject(std::span<const uint8_t> inSaved) {
    LoadFromMemory(inSaved.data(), uint32_t(inSaved.size()));
}

VEngineObject::VEngineObject(const VString& inVariable) { SetVariable(inVariable); }

// Takes the handle over: SetField, SetVariable and Clear dispose of it later. Swapping changes the
// data in place, and must come before the name is read from it.
VEngineObject::VEngineObject(QoHandle inVariableData, bool inSwapped) : fVariable(inVariableData) {
    if (inSwapped && fVariable) gEngine->SwapVariableData(fVariable);
    UpdateName();
}

VEngineObject::VEngineObject(int16_t inTable, int16_t inField, bool inAsShown) {
    SetField(inTable, inField, inAsShown);
}

void VEngineObject::SetField(int16_t inTable, int16_t inField, bool inAsShown) {
    platform::DisposeHandle(std::exchange(fVariable, 0));
    fTable = inTable, fField = inField;
    // Numbers as the user sees them are turned into the stored ones. UpdateName goes the opposite
    // way, so it must run after this.
    if (inAsShown) gEngine->ResolveFieldNumbers(fTable, fField);
    UpdateName();
}

void VEngineObject::SetVariable(const VString& inName) {
    // The new data is made before the old handle is given up. The formats are kept, here and in
    // SetField; only Clear resets them.
    platform::DisposeHandle(std::exchange(fVariable, gEngine->MakeVariableData(inName)));
    fTable = fField = 0;
    UpdateName();
}

void VEngineObject::Clear() {
    fTable = fField = 0;
    fDateFormat = fTimeFormat = 0;
    fName.Clear();
    fFormat.Clear();
    platform::DisposeHandle(std::exchange(fVariable, 0));
}

void VEngineObject::UpdateName() {
    fName.Clear();
    if (IsField()) {
        // Works on copies, because the translation changes its arguments and the stored numbers
        // must stay as they are. If it fails, the name remains empty.
        int16_t table = fTable, field = fField;
        if (gEngine->TranslateFieldNumbers(table, field)) gEngine->GetFieldLabel(fName, table, field, true);
    } else if (fVariable) {
        gEngine->GetVariableDataName(fName, fVariable);
    }
}

static void GetFormatName(int16_t inList, int32_t inFormat, VString& outName) {
    outName.Clear();
    // Format 0 means none and gives an empty name.
    if (inFormat) gEngine->GetHostResFile()->GetString(outName, inList, inFormat);
}

void VEngineObject::GetDateFormatName(VString& outName) const { GetFormatName(73, fDateFormat, outName); }
void VEngineObject::GetTimeFormatName(VString& outName) const { GetFormatName(148, fTimeFormat, outName); }

// ---- Its value ----

// "yes;no"
static void FormatBoolean(bool inValue, const VString& inFormat, VString& outText) {
    // With "on;off", true gives "on" and false gives "off". Without a semicolon, true gives the
    // whole format and false leaves the text as it was, which is empty when GetValue calls.
    const std::u16string format = inFormat.CreateCFString();
    const size_t semicolon = format.find(u';');
    if (inValue)
        outText.FromCFString(format.substr(0, semicolon));
    else if (semicolon != format.npos)
        outText.FromCFString(format.substr(semicolon + 1));
}

// Numbers and strings without a format come back as they are, while booleans, dates and times
// become text in any case. The result is null if there is neither field nor variable.
std::unique_ptr<VValue> VEngineObject::GetValue() const {
    std::unique_ptr<VValue> value = IsField()   ? gEngine->GetFieldValue(fTable, fField)
                                    : fVariable ? gEngine->GetVariableDataValue(fVariable)
                                                : nullptr;
    // Formats apply to single values, so an array is returned untouched.
    if (!value || value->IsArray()) return value;

    auto text = std::make_unique<VText>();
    switch (value->GetValueKind()) {
    case kBooleanValue:
        if (fFormat.IsEmpty())
            value->GetString(*text);
        else
            FormatBoolean(value->GetBoolean(), fFormat, *text);
        return text;
    case kWordValue:
    case kLongValue:
    case kBigLongValue:
    case kRealValue:
        if (fFormat.IsEmpty()) return value;
        value->GetString(*text);
        text->ApplyNumberFormat(fFormat);
        return text;
    case kStringValue:
        if (fFormat.IsEmpty()) return value;
        value->GetString(*text);
        text->ApplyTextFormat(fFormat);
        return text;
    case kHourValue: text->FromHourFormatted(*value, int16_t(fTimeFormat)); return text;
    case kDateValue: text->FromDateValue(*value, int16_t(fDateFormat)); return text;
    default: return value;
    }
}

// ---- Its stored form ----

constexpr VCode kTag = "5OBJ"_code, kOlderTag = "4OBJ"_code;

VResult VEngineObject::ReadFromStream(VStream& inStream, intptr_t) {
    Clear();
    VCode tag = VCode(inStream.GetLong());
    // The tag also tells the byte order. Data written the other way round reads as "JBO5" rather
    // than "5OBJ"; the stream is then switched before any number is read, and ReadVariable sees
    // the new setting through NeedsSwap.
    if (const VCode swapped = __builtin_bswap32(tag); swapped == kTag || swapped == kOlderTag) {
        inStream.SetByteOrders(inStream.NeedsSwap() ? kBigEndian : kLittleEndian, kBigEndian);
        tag = swapped;
    }
    // After any other tag nothing more is read, and the object stays cleared.
    if (tag != kTag && tag != kOlderTag) return inStream.GetLastError();
    fTable = inStream.GetWord();
    fField = inStream.GetWord();
    ReadFormats(inStream, tag == kOlderTag);
    fFormat.ReadFromStream(inStream);
    ReadVariable(inStream);
    // The reads above aren't checked one by one. An error found here clears the object, so a
    // half-read one is never kept.
    if (const VResult error = inStream.GetLastError()) {
        Clear();
        return error;
    }
    UpdateName();
    return VE_OK;
}

// They were one number once.
void VEngineObject::ReadFormats(VStream& inStream, bool inOlder) {
    if (!inOlder) {
        fDateFormat = int8_t(inStream.GetByte());
        fTimeFormat = int8_t(inStream.GetByte());
        return;
    }
    const int16_t format = inStream.GetWord();
    // The older layout holds either a date or a time format: 105 becomes date format 5, 203
    // becomes time format 3. Numbers outside both ranges leave the zeros set by Clear.
    if (format >= 100 && format <= 198) fDateFormat = format - 100;
    if (format >= 200 && format <= 298) fTimeFormat = format - 200;
}

void VEngineObject::ReadVariable(VStream& inStream) {
    uint32_t size = uint32_t(inStream.GetLong());
    // The length is compared with what is left in the stream before memory is taken for it. Zero
    // means that no variable was stored.
    if (!size || size > inStream.GetRemaining()) return;
    platform::Buffer data;
    if (!data.Resize(size)) return;
    inStream.GetData(data.Data(), size);
    // Ownership passes to fVariable, so Clear will dispose of the data if the read turns out to
    // have failed.
    fVariable = platform::AdoptBuffer(std::move(data));
    if (inStream.NeedsSwap()) gEngine->SwapVariableData(fVariable);
}

// Always writes the current layout, in the order ReadFromStream expects. Each format number gets a
// single byte that is read back with its sign, so only -128 to 127 survive the trip. The
// variable's size goes before its data to let the reader know how much to take.
VResult VEngineObject::WriteToStream(VStream& inStream, intptr_t) const {
    inStream.PutLong(kTag);
    inStream.PutWord(fTable);
    inStream.PutWord(fField);
    inStream.PutByte(uint8_t(fDateFormat));
    inStream.PutByte(uint8_t(fTimeFormat));
    fFormat.WriteToStream(inStream);
    const size_t size = platform::HandleSize(fVariable);
    inStream.PutLong(int32_t(size));
    inStream.PutData(platform::HandleData(fVariable), uint32_t(size));
    return inStream.GetLastError();
}

} // namespace oldpack
