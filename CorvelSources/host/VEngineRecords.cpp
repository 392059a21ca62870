// The host's tables, fields and records.
#include "HostCalls.h"

namespace oldpack {

static QoCallExBlock TableBlock(int32_t inTable, int32_t inField = 0, bool inAsShown = false) {
    return {.table = int16_t(inTable), .field = int16_t(inField), .flag1 = inAsShown};
}

static QoCallBlock FieldBlock(int32_t inTable, int32_t inField, bool inAsShown) {
    QoCallBlock block;
    block.table = int16_t(inTable);
    block.field = int16_t(inField);
    block.flag = inAsShown;
    return block;
}

// ---- Structure ----

int32_t VEngine::GetTableCount(bool inAsShown) { return Ask(kQoCountTables, TableBlock(0, 0, inAsShown)).param1; }

int32_t VEngine::GetFieldCount(int32_t inTable, bool inAsShown) {
    const QoCallExBlock answer = Ask(kQoCountFields, TableBlock(inTable, 0, inAsShown));
    return answer.error ? 0 : answer.param1;
}

bool VEngine::GetTableName(VString& outName, int32_t inTable, bool inAsShown) {
    const QoCallExBlock answer = Ask(kQoGetTableName, TableBlock(inTable, 0, inAsShown));
    outName.FromUniCString(answer.error ? u"" : answer.name);
    return !answer.error;
}

bool VEngine::GetFieldName(VString& outName, int32_t inTable, int32_t inField, bool inAsShown) {
    const QoCallBlock answer = Ask(kQoGetFieldName, FieldBlock(inTable, inField, inAsShown));
    outName.FromUniCString(answer.error ? u"" : answer.text);
    return !answer.error;
}

bool VEngine::GetFieldLabel(VString& outLabel, int32_t inTable, int32_t inField, bool inAsShown) {
    VStr<255> table, field;
    outLabel.Clear();
    if (!GetTableName(table, inTable, inAsShown) || !GetFieldName(field, inTable, inField, inAsShown)) return false;
    outLabel.AppendUniChar(u'[');
    outLabel.AppendString(table);
    outLabel.AppendUniChar(u']');
    outLabel.AppendString(field);
    return true;
}

int32_t VEngine::GetFieldType(int32_t inTable, int32_t inField, bool inAsShown) {
    const QoCallExBlock answer = Ask(kQoGetFieldProperties, TableBlock(inTable, inField, inAsShown));
    return answer.error ? -1 : int16_t(answer.param1);
}

bool VEngine::FindFieldByName(const VString& inName, int16_t& outTable, int16_t& outField, bool inAsShown) {
    QoCallExBlock block = NamedExBlock(inName);
    block.flag1 = inAsShown;
    block = Ask(kQoFindField, block);
    outTable = block.error ? 0 : block.table;
    outField = block.error ? 0 : block.field;
    return !block.error;
}

static bool Translate(QoCallExSelector inDirection, int16_t& ioTable, int16_t& ioField) {
    if (!Ask(kQoTranslatesNumbers).param1) return true;
    const QoCallExBlock answer = Ask(inDirection, TableBlock(ioTable, ioField));
    ioTable = answer.table;
    ioField = answer.field;
    return !answer.error;
}

bool VEngine::ResolveFieldNumbers(int16_t& ioTable, int16_t& ioField) {
    return Translate(kQoTranslateNumbersIn, ioTable, ioField);
}

bool VEngine::TranslateFieldNumbers(int16_t& ioTable, int16_t& ioField) {
    return Translate(kQoTranslateNumbersOut, ioTable, ioField);
}

// ---- Records ----

int32_t VEngine::GetRecordCount(int32_t inTable) {
    const QoCallExBlock answer = Ask(kQoCountRecords, TableBlock(inTable));
    return answer.error ? 0 : answer.param1;
}

bool VEngine::GoToRecord(int32_t inTable, int32_t inRecord, bool inForPrinting) {
    QoCallExBlock block = TableBlock(inTable);
    block.record = inRecord - 1;
    block.flag1 = block.flag2 = inForPrinting;
    return !Ask(kQoGoToRecord, block).error;
}

bool VEngine::KeepRecord(int32_t inTable) { return !Ask(kQoKeepRecord, TableBlock(inTable)).error; }
bool VEngine::ReturnToRecord(int32_t inTable) { return !Ask(kQoReturnToRecord, TableBlock(inTable)).error; }

void VEngine::GetRecordName(VString& outName, int32_t inTable) {
    outName.FromUniCString(Ask(kQoGetRecordName, TableBlock(inTable)).name);
}

void VEngine::QueryDialog(int32_t inTable) { Ask(kQoQueryDialog, TableBlock(inTable)); }
void VEngine::SortDialog(int32_t inTable) { Ask(kQoSortDialog, TableBlock(inTable)); }

std::unique_ptr<VValue> VEngine::GetFieldValue(int32_t inTable, int32_t inField, bool inAsShown) {
    QoCallBlock answer = Ask(kQoGetFieldValue, FieldBlock(inTable, inField, inAsShown));
    return answer.error ? nullptr : FieldToValue(answer);
}

// ---- Data in fields ----

std::optional<platform::Buffer> VEngine::GetFieldData(int32_t inTable, int32_t inField, bool inAsShown,
                                                      int64_t* outVersion) {
    const int32_t type = GetFieldType(inTable, inField, inAsShown);
    if (type != kQoBlobField && type != kQoPictureField) return platform::Buffer();
    const QoCallBlock answer = Ask(kQoGetFieldValue, FieldBlock(inTable, inField, inAsShown));
    if (outVersion) *outVersion = answer.error ? 0 : answer.version;
    if (answer.error && answer.error != kQoNoRecord) return std::nullopt;
    if (type == kQoBlobField) {
        platform::Buffer data = platform::TakeBuffer(answer.blobHandle);
        if (answer.blobSize >= 0 && size_t(answer.blobSize) < data.Size()) data.Resize(size_t(answer.blobSize));
        return data;
    }
    if (!answer.object) return platform::Buffer();
    platform::Buffer data = GetBlobData(answer.object);
    if (!data.Size()) data = platform::TakeBuffer(Ask(kQoGetObjectData, {.object = answer.object}).handle);
    ReleaseHostPicture(answer.object);
    return data;
}

VResult VEngine::SetFieldData(int32_t inTable, int32_t inField, bool inAsShown, platform::Buffer inData,
                              QoPicture inPicture, int64_t& ioVersion) {
    const int32_t type = GetFieldType(inTable, inField, inAsShown);
    if (type != kQoPictureField && type != kQoBlobField) return VE_CLOSE_FAILED;
    QoCallBlock block = FieldBlock(inTable, inField, inAsShown);
    block.version = ioVersion;
    const auto finish = [&](const QoCallBlock& answer) -> VResult {
        if (answer.error) return answer.error == kQoChangedMeanwhile ? VE_IN_USE : VE_CLOSE_FAILED;
        ioVersion = answer.version;
        return VE_OK;
    };
    if (!inData.Size()) // it has nothing then, unless it must have a value
        if (const VResult result = finish(Ask(kQoSetFieldValue, block)); result != VE_CLOSE_FAILED) return result;
    if (type == kQoPictureField) {
        const QoPicture picture = inPicture ? inPicture : NewHostPicture();
        SetBlobData(picture, inData.Data(), uint32_t(inData.Size()));
        block.object = picture;
        block = Ask(kQoSetFieldValue, block);
        if (!inPicture) ReleaseHostPicture(picture);
    } else {
        block.blobHandle = platform::AdoptBuffer(std::move(inData));
        block.blobSize = -1; // all of it
        block = Ask(kQoSetFieldValue, block);
        platform::DisposeHandle(block.blobHandle);
    }
    return finish(block);
}

} // namespace oldpack
