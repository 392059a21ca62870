// Everything that a host application and a plug-in say to each other.
//
// The host calls the plug-in through QoPackex: to start and end it, to deliver the events of its areas, and to run its
// commands. The plug-in calls the host through the two entries of the start block, naming a service by its selector and
// passing one block, which the caller owns and zeroes first. The host reads the fields that the service takes, writes
// those that it answers, and sets `error` to something other than 0 when it fails or does not know the selector.
//
// Both sides run in one process on one thread. References that programs of the host's language can hold are 32-bit ids;
// an id that has died is refused. Texts are UTF-16 throughout.
#pragma once

#include <cstdint>

using QoHandle = int32_t;    // a piece of memory that changes hands (Platform/Memory.h); 0 is none
using QoPicture = int32_t;   // a picture that the host keeps
using QoProcess = int32_t;   // one of the host's cooperative processes
using QoAreaRef = int32_t;   // an area of the plug-in, as the host's programs know it

// A text of the host. One that a service made for the plug-in is given back with kQoReleaseText.
struct HostText {
    int32_t length = 0; // below 1: the empty text, whatever stands in characters
    const char16_t* characters = nullptr;
    int32_t reference = 0; // the host's own
};

struct HostDate {
    int16_t day = 0, month = 0, year = 0;
};

enum HostType : uint8_t {
    kHostString = 0, // at most 255 characters
    kHostReal = 1,
    kHostOldText = 2, // Mac Roman characters in a handle
    kHostDate = 4,
    kHostUndefined = 5,
    kHostBoolean = 6,
    kHostInteger = 8,
    kHostLong = 9,
    kHostPicture = 10,
    kHostTime = 11,
    kHostRealArray = 14,
    kHostIntegerArray = 15,
    kHostLongArray = 16,
    kHostDateArray = 17,
    kHostOldTextArray = 18,
    kHostPictureArray = 19,
    kHostStringArray = 21,
    kHostBooleanArray = 22,
    kHostPointer = 23,
    kHostFixedString = 24,
    kHostField = 28, // a real
    kHostEmptyRealArray = 29,
    kHostBlob = 30,
    kHostTextValue = 33,
    kHostTextArray = 34,
};

// A value of the host: a variable, a method's parameter or result. Only the fields of its type count.
// The handle of an array holds size + 1 native elements, numbered from 0; element 0 is not one of its items.
struct HostValue {
    uint8_t type = kHostUndefined;
    int32_t number = 0;      // boolean, integer, long, time in seconds
    double real = 0;
    HostDate date;
    HostText text;           // every type of text but the old ones
    QoPicture picture = 0;
    QoHandle handle = 0;     // old text, array, BLOB, pointer record
    int32_t size = 0;        // of the old text, array or BLOB
    int16_t current = 0;     // an array's current element
};

struct QoPoint {
    int32_t x = 0, y = 0;
};

struct QoRect {
    int32_t left = 0, top = 0, right = 0, bottom = 0;
};

// An area's state as the host saved it with the form.
struct QoSavedState {
    int16_t version = 0;
    const void* data = nullptr;
    int32_t size = 0;
    bool runtime = false;  // the area lives on a form; otherwise it only draws
    bool printing = false; // it draws on paper
    int16_t page = 0;
    int16_t table = 0;
    int16_t look = 0; // its number plus one
};

struct QoDrag {
    int32_t drag = 0;
    int32_t value = 0;
    QoPoint point;       // global
    QoRect rect;
    int16_t phase = 0;   // 1: the drag leaves the area
    const void* record = nullptr;
    int32_t recordSize = 0;
};

// One event of an area. The area answers in `message` and `modifiers`, some events also in `when` and `where`.
struct QoEventRecord {
    uint16_t what = 0;
    int32_t message = 0;
    int32_t when = 0;
    QoPoint where;
    uint16_t modifiers = 0;
    QoSavedState* savedState = nullptr; // events 16 and 602
    QoDrag* drag = nullptr;             // events 80 to 83
};

// What an area routine is called with.
struct QoAreaBlock {
    QoEventRecord* event = nullptr;
    const QoRect* bounds = nullptr;     // on the form, in window coordinates
    const HostText* name = nullptr;     // of the area's object on the form
    QoAreaRef* area = nullptr;          // where the host keeps the area's reference; the plug-in writes it
};

// The host's display formats. Texts are replaced in place, within the capacity given in characters.
struct QoFormatters {
    bool available = false;
    void (*date)(const HostDate& date, char16_t* text, int32_t capacity, int16_t format) = nullptr;
    void (*time)(int32_t seconds, char16_t* text, int32_t capacity, int16_t format) = nullptr;
    void (*number)(char16_t* text, int32_t capacity, const char16_t* format) = nullptr;
    void (*text)(char16_t* text, int32_t capacity, const char16_t* format) = nullptr;
};

// Character-set tables that a host may lend, in the layout of conversion files.
struct QoConverterTables {
    bool newFormat = false;
    const void *macToUnicode = nullptr, *unicodeToMac = nullptr, *unicodeToWin = nullptr, *winToUnicode = nullptr;
};

using QoProcedure = void (*)(void* context);

struct QoCallExBlock {
    int16_t table = 0, field = 0;
    int32_t record = 0;
    bool flag1 = false, flag2 = false;
    char16_t name[256] = {}; // ends with 0
    HostText text;           // paths and other texts of any length
    QoHandle handle = 0;
    void* pointer = nullptr;
    int16_t error = 0;
    int32_t param1 = 0, param2 = 0, param3 = 0, param4 = 0;
    double real = 0;
    QoProcedure procedure = nullptr;
    int16_t option = 0, option2 = 0;
    char16_t objectName[256] = {};
};

struct QoCallBlock {
    char16_t text[256] = {};  // ends with 0
    char16_t name2[256] = {}; // ends with 0
    HostText textValue;
    int32_t object = 0, object2 = 0, object3 = 0, object4 = 0;
    int16_t table = 0, field = 0;
    bool flag = false, flag2 = false;
    HostValue* value = nullptr; // variables are read into it and written from it
    void* pointer = nullptr;
    QoHandle handle = 0;
    int16_t error = 0;
    int32_t param1 = 0, param2 = 0, param3 = 0, param4 = 0;
    double real = 0;
    HostDate date;
    int32_t number = 0; // the value of a long, time, integer or boolean field
    int32_t blobSize = 0;
    QoHandle blobHandle = 0;
    QoProcedure procedure = nullptr;
};

using QoCallEntry = int32_t (*)(int16_t selector, QoCallBlock* block);
using QoCallExEntry = int32_t (*)(int16_t selector, QoCallExBlock* block);

// What the host hands over with the start call.
struct QoStartBlock {
    int16_t version = 0;
    int32_t packageMark = 0; // the package writes it for hosts above version 1535
    QoCallExEntry callEx = nullptr;
    QoCallEntry call = nullptr;
};

// Services of QoCall.
enum QoCallSelector : int16_t {
    kQoStartupInfo = -56, // text: file name of shared resources; param1: flags; param2: host version; number: resource file
    kQoGetFieldName = -12,
    kQoGetFieldValue = -17,
    kQoSetFieldValue = -18,
    kQoGetVariable = -19,
    kQoGetInterprocessVariable = -125,
    kQoSetVariable = -20,
    kQoSetInterprocessVariable = -126,
    kQoMakeVariableData = -82,
    kQoCheckVariableName = -248,
    kQoGetVariableDataName = -185,
    kQoReadDocument = -100,
    kQoWriteDocument = -101,
    kQoDocumentExists = -127,
    kQoCheckDocumentName = -250,
    kQoFindMethod = -117,
    kQoRunMethod = -118,
    kQoNewProcess = -158,
    kQoOpenURL = -264,
    kQoMakeText = -612,
    kQoRefillText = -613,
    kQoReleaseText = -614,
    kQoNewPicture = -617,
    kQoReleasePicture = -620,
    kQoGetScrapPicture = -638,
    kQoGetPictureData = -639,
    kQoSetPictureData = -640,
    kQoGetPictureSize = -641,
    kQoDrawPicture = -642,
    kQoCopyPicture = -645,
    kQoPutPictureInScrap = -646,
};

// Services of QoCallEx.
enum QoCallExSelector : int16_t {
    kQoLibraryNotice = -433, // flag1: the library starts (true) or has stopped
    kQoGetFolder = -115,     // text: the folder of the preferences
    kQoGetPathA = -335,
    kQoGetPathB = -411,
    kQoGetPathC = -427,
    kQoGetFolderByKind = -551,
    kQoAlert = -249,
    kQoFreeStack = -255,
    kQoGetLook = -164,
    kQoBeginSystemDialog = -147,
    kQoEndSystemDialog = -148,
    kQoTranslateVariableName = 532,
    kQoPassAreaVariable = -306,
    kQoSwapVariableData = -162,
    kQoGetVariableDataValue = -84,
    kQoReleaseVariableDataValue = -410,
    kQoReleaseValue = 410,
    kQoGetFormatters = 401,
    kQoParseValue = 61,
    kQoGetCentury = 531,
    kQoGetConverterTables = 595,
    kQoReleaseConverterTables = 596,
    kQoGetSpellingService = 184,
    kQoGetSpellingLibrary = -565,
    kQoGetKeyboards = -598,
    kQoGetKeyboardsObject = -591,
    kQoSetKeyboards = -592,
    kQoReleaseKeyboards = -599,
    kQoGetPrintSession = -608,
    kQoGetPrinting = 130,
    kQoEndPrinting = -557,
    kQoBeforePrintDialog = 554,
    kQoSetPrintDestination = 583,
    kQoClaimPrinter = -556,
    kQoGetPrinterOwner = -558,
    kQoEndProcess = -86,
    kQoCurrentProcess = -91,
    kQoYield = -93,
    kQoYieldToAll = -122,
    kQoSuspendProcess = -87,
    kQoWakeProcess = -88,
    kQoDelayProcess = -89,
    kQoSetWindowProcess = -92,
    kQoWaitProcessEvent = -361,
    kQoGetProcessEvent = -360,
    kQoIsProcessAborted = -414,
};

// What the host calls the plug-in with, beside the numbers of its routines.
enum QoPackageSelector : int32_t {
    kQoStart = -1,       // may show alerts
    kQoStartQuietly = -200,
    kQoEnd = -2,
    kQoEndQuietly = -220,
};

// The plug-in's one exported function. `params` is the start block, an area block, or the array of pointers to a
// command's parameters; `slot` is where the host keeps the package between calls; `extra` points to the storage of a
// command's result.
using QoPackexEntry = void (*)(int32_t selector, void* params, void** slot, void* extra);
extern "C" void QoPackex(int32_t selector, void* params, void** slot, void* extra);
