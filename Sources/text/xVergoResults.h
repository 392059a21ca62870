// How operations on texts and documents end. The message of a code is entry code - 999 of the list of error messages.
#pragma once

#include <cstdint>

enum xVergoResult : int32_t {
    kDone = 0,
    kNotPrinted = 1002,
    kNotWritten = 1012,
    kDamaged = 1015,
    kNoSuchArea = 1022,
    kNoRecords = 1023,
    kWrongKind = 1032,
    kNoPicture = 1034,
    kNoMemory = 1041,
    kNoSuchEvent = 1044,
    kNoExpression = 1073,
    kNotExchangeData = 1074,
    kBadProperty = 1075,
    kBadPropertyValue = 1076,
    kBadDocumentProperty = 1079,
    kBadDocumentValue = 1080,
    kRecordNotLoaded = 1081,
    kNoSuchPage = 1086,
    kBadOption = 1089,
    kNoSuchTextArea = 1091,
    kNotRun = 1092, // there is no such command
    kNotOpened = 1095,
    kFromWord = 1096, // reported by the reader of Word documents
    kRepaired = 1097, // read, with repairs
    kWrongCharacterCount = 1098,
    kWrongLines = 1099,
    kContentLeft = 1100, // read or written, with content left out
    kBadTextHeader = 1101,
    kStopped = 1102, // by its user
};
