// Everything that a host application and a plug-in say to each other.
//
// The host calls the plug-in through QoPackex: to start and end it, to deliver the events of its areas, and to run its
// commands. The plug-in calls the host through the two entries of the start block, naming a service by its selector and
// passing one block, which the caller owns and zeroes first. The host reads the fields that the service takes, writes
// those that it answers, and sets `error` to something other than 0 when it fails or does not know the selector.
//
// Both sides run in one process on one thread. References that programs of the host's language can hold are 32-bit ids;
// an id that has died is refused. Texts are UTF-16 throughout, and paths have colons; a folder's ends with one.
#pragma once

#include <cstdint>

using QoHandle = int32_t;  // a piece of memory that changes hands (Platform/Memory.h); 0 is none
using QoPicture = int32_t; // a picture that the host keeps
using QoProcess = int32_t; // one of the host's cooperative processes; 0 is none, and as an argument the running one
using QoAreaRef = int32_t; // an area of the plug-in, as the host's programs know it

// ---- Values ----

// A text of the host. One that a service made for the plug-in is given back with kQoReleaseText; one that the plug-in
// passes for the time of a call may point to characters of its own, with no reference.
struct HostText {
    int32_t length = 0; // below 1: the empty text, whatever stands in characters
    const char16_t* characters = nullptr;
    int32_t reference = 0; // the host's own
};

struct HostDate {
    int16_t day = 0, month = 0, year = 0; // all 0: no date
};

enum HostType : uint8_t {
    kHostString = 0, // at most 255 characters
    kHostReal = 1,
    kHostOldText = 2, // Mac Roman characters in a handle
    kHostDate = 4,
    kHostUndefined = 5,
    kHostBoolean = 6,
    kHostInteger = 8, // 16 bits
    kHostLong = 9,
    kHostPicture = 10,
    kHostTime = 11,
    kHostArrays = 13,         // rows: the elements are HostValues of array types
    kHostRealArray = 14,      // double
    kHostIntegerArray = 15,   // int16_t
    kHostLongArray = 16,      // int32_t
    kHostDateArray = 17,      // HostDate
    kHostOldTextArray = 18,   // HostOldText
    kHostPictureArray = 19,   // QoPicture
    kHostStringArray = 21,    // an int16_t with the slots' size, then the slots: a count byte and Mac Roman characters
    kHostBooleanArray = 22,   // a bit each, beginning with the lowest of the first byte
    kHostPointer = 23,        // a QoPointerRecord in a handle
    kHostFixedString = 24,    // as kHostString
    kHostReal2 = 28,          // as kHostReal
    kHostEmptyRealArray = 29, // a size and no elements: all are 0
    kHostBlob = 30,
    kHostTextValue = 33,
    kHostTextArray = 34, // HostText
};

// A value of the host: a variable, a method's parameter or result. Only the fields of its type count. The handle of an
// array holds size + 1 elements of the type named above, numbered from 0; element 0 is not one of its items.
// Whoever had the value filled gives its contents back with kQoReleaseValue.
struct HostValue {
    uint8_t type = kHostUndefined;
    int32_t number = 0; // boolean, integer, long, time in seconds
    double real = 0;
    HostDate date{};
    HostText text{}; // every text but the old ones
    QoPicture picture = 0;
    QoHandle handle = 0; // old text, array, BLOB, pointer record
    int32_t size = 0;    // of the old text, array or BLOB
    int16_t current = 0; // an array's current element
};

struct HostOldText {
    int32_t size = 0;
    QoHandle handle = 0;
};

// What the handle of a kHostPointer holds: a variable by its name, or a field.
struct QoPointerRecord {
    uint8_t nameLength = 0; // in bytes
    uint8_t reserved = 0;
    int16_t field = 0, table = 0;
    char name[36] = {}; // UTF-8
};

// Fields of the host's tables have types of their own, and -1 is none.
enum QoFieldType : int16_t {
    kQoAlphaField = 0, // short texts
    kQoRealField = 1,
    kQoTextField = 2,
    kQoPictureField = 3,
    kQoDateField = 4,
    kQoBooleanField = 6,
    kQoIntegerField = 8, // 16 bits
    kQoLongField = 9,
    kQoTimeField = 11,
    kQoFixedTextField = 24,
    kQoBlobField = 30,
};

struct QoPoint {
    int32_t x = 0, y = 0;
};

struct QoRect {
    int32_t left = 0, top = 0, right = 0, bottom = 0;
};

// ---- Areas ----

// An area's state as the host saved it with the form.
struct QoSavedState {
    bool runtime = false;  // the area lives on a form; otherwise it only draws
    bool printing = false; // it draws on paper
    int16_t page = 0;
    int16_t table = 0;
    int16_t look = 0;  // its number plus one
    QoHandle data = 0; // what has been set for the area in the form editor; 0 for nothing
};

struct QoDrag {
    int32_t drag = 0;  // the number by which services know it
    QoPoint point{};   // global
    int16_t phase = 0; // 1: the drag leaves the area

    // Where it comes from: an area of the plug-in; or a variable or field of the host, which may have no flavours.
    QoAreaRef source = 0;
    int16_t table = 0, field = 0;
    const char16_t* variable = nullptr;
    QoHandle pointers[2] = {}; // the records of pointers that it carries, 0 for none
};

// What happens to an area. Where nothing else is said, it answers in `message`. Points are in its window.
enum QoAreaEvent : uint16_t {
    kQoIdle = 0,
    kQoMouseDown = 1, // `where`; `modifiers`, those of platform::Modifier in all events of mouse and keys
    kQoMouseUp = 2,
    kQoKeyDown = 3, // `key` and `text`
    kQoKeyUp = 4,
    kQoAutoKey = 5, // a key that is held
    kQoDraw = 6,    // `when`: 0; for 1 and 2 an area has nothing to do
    kQoCompose = 7, // an input method shows `text`, with its caret at `message`, until it has the final one
    kQoText = 8,    // that one
    // A new area. `when`: the table whose form it is on, below 1 for none; `where`: its page on the form, and not 0 for
    // an area that is tied to no field; `modifiers`: not 0 on a form that takes input. The answer is in `modifiers`.
    kQoInitArea = 16,
    kQoCloseArea = 17,  // `message`: a QoCloseRequest; the area may answer kQoStays
    kQoMouseMoved = 18, // over the area, or away from it
    // Answers kQoTakesFocus, 0, or kQoNotHandled while it has a window of its own.
    kQoCanTakeFocus = 20,
    kQoActivate = 21,   // `when`: 1 when its window was
    kQoDeactivate = 22, // the same; 2 when its form is about to be stored, and to close
    kQoResize = 25,     // the area's rectangle is another one
    kQoDrawDesign = 26, // `when` and `where` as for kQoInitArea, here and for kQoOpenDesign
    // A form is printed. An area that takes part is asked how much room it needs, then printed into what it was given,
    // until nothing is left.
    kQoBeginPrinting = 27,
    kQoGetPrintHeight = 28,
    kQoPrint = 29,
    // The edit commands of the host's menu, for the frame that has the focus.
    kQoUndo = 30,
    kQoCut = 31,
    kQoCopy = 32,
    kQoPaste = 33,
    kQoClear = 34,
    kQoSelectAll = 35,
    kQoRedo = 36,
    kQoFocusChange = 38,  // `modifiers`: 1 to take it
    kQoWheel = 39,        // `message`: its steps
    kQoGetEditState = 43, // answers in `when`: bits for undo, redo, cut, copy, paste, clear and select all
    kQoMarkModified = 44,
    kQoLoad = 69,       // the current record is another one; answers 1 in `modifiers`. `message`: 1 when only others
                        // have written in it; kQoStays: that can't be read, and the area is as it was
    kQoSave = 70,       // the record is about to be stored; kQoStays: it didn't take all, and can't be left.
                        // `message`: 1 when its user has only paused, and nothing may be asked; 2 when a program
                        // will read it: what has to be asked for that is asked, and nothing is stored yet
    kQoPageChange = 71, // `when`: the form's page that shows now
    kQoQuery = 72,      // `when` and `message`: a question that this area knows; answers 1 in `modifiers` for yes
    kQoCanDrop = 80,    // `drag`; answers kQoYes or kQoNo in `modifiers`
    kQoIgnored = 81,    // of some hosts; there is nothing to answer
    kQoDrop = 82,       // `drag`; answers kQoNo when nothing came of it
    kQoDragOver = 83,   // `drag`
    kQoFillDrag = 85,   // `drag`: the area puts in what its user drags
    // In the form editor, with a saved state. The user sets what the area begins with: the answer is in its `data`, a
    // new handle, and in `modifiers`, kQoReady or 0 for nothing. That handle is given back with kQoDisposeProperties.
    kQoEditProperties = 600,
    kQoDisposeProperties = 601,
    kQoRestoreArea = 602,   // kQoInitArea with a saved state
    kQoHasProperties = 603, // answers the same when there can be some
    kQoQueryRoutine = 604,  // answered with 604 in `message` and a number in `when`
    kQoOpenDesign = 605,
    kQoCloseDesign = 606,
    kQoReload = 607, // of a restored area
    // As 603, 600 and 601, of an area that kQoOpenDesign has opened.
    kQoHasOwnProperties = 608,
    kQoEditOwnProperties = 609,
    kQoDisposeOwnProperties = 610,
};

// A form asks all its areas before it closes the first one.
enum QoCloseRequest : int32_t {
    kQoClose = 0,
    kQoMayClose = 0x80,  // it only answers
    kQoHasAgreed = 0x81, // to that; nobody is asked again
    kQoMustClose = 0x82, // whatever it says
};

enum QoAreaAnswer : int32_t {
    kQoTakesFocus = 0x65,
    kQoTabLeaves = 0x6E, // a key that belongs to the form: Tab in the last frame
    kQoShiftTabLeaves = 0x6F,
    kQoConsumed = 0x12D, // the click or key
    kQoYes = 0x4F4B,
    kQoNo = 0x4E4F,
    kQoKeepsFocus = 0x67, // what was typed there won't do yet
    kQoDrawn = 102,
    kQoPrints = 104,
    kQoNotHandled = 0x70, // drawn and printed areas say it in `modifiers`
    kQoStays = 0x7A,
    kQoCantTakeFocus = 0x100,
    kQoReady = 0x600,
    kQoReadyToLoad = 0x900, // kQoReload has to follow
};

// One event of an area. The area answers in `message` and `modifiers`, some events also in `when` and `where`.
struct QoEventRecord {
    uint16_t what = 0; // QoAreaEvent
    int32_t message = 0;
    int32_t when = 0;
    QoPoint where;
    uint16_t modifiers = 0;
    uint8_t key = 0;                    // its place on the keyboard
    const char16_t* text = nullptr;     // what was typed; ends with 0
    bool secondary = false;             // the other mouse button
    int64_t time = 0;                   // of mouse and keys, in ticks
    QoSavedState* savedState = nullptr; // events 16, 26 and from 600 on
    QoDrag* drag = nullptr;             // events 80 to 85
};

// What an area routine is called with.
struct QoAreaBlock {
    QoEventRecord* event = nullptr;
    const QoRect* bounds = nullptr; // on the form, in window coordinates
    const HostText* name = nullptr; // of the area's object on the form
    int32_t window = 0;             // the platform::WindowRef of the form; 0 when it is only drawn
    void* port = nullptr;           // the platform::Port to draw on, for events that draw
    QoAreaRef* area = nullptr;      // where the host keeps the area's reference; the plug-in writes it
};

// ---- Blocks of the two entries ----

// The host's display formats; Host/dialogs/Formats.h lists their numbers. Texts end with 0 and are replaced in place,
// within the capacity given in characters, the 0 not counted.
struct QoFormatters {
    bool available = false;
    void (*date)(const HostDate& date, char16_t* text, int32_t capacity, int16_t format) = nullptr;
    void (*time)(int32_t seconds, char16_t* text, int32_t capacity, int16_t format) = nullptr;
    void (*number)(char16_t* text, int32_t capacity, const char16_t* format) = nullptr;
    void (*text)(char16_t* text, int32_t capacity, const char16_t* format) = nullptr;
};

// Character-set tables that a host may lend, each in the layout of conversion files or in the older one.
struct QoTable {
    const void* data = nullptr;
    int32_t size = 0;
};

struct QoConverterTables {
    bool newFormat = false;
    QoTable macToUnicode, unicodeToMac, unicodeToWin, winToUnicode;
};

// The keyboards that the host's user has chosen, one for each language.
struct QoKeyboard {
    const char16_t* layout = nullptr; // texts end with 0
    int32_t layoutNumber = 0;
    int32_t language = 0;
    const char16_t* name = nullptr;
    int16_t lookUp = 0; // the layout: 0 has none, 1 by name, 2 by number
};

struct QoKeyboards {
    int32_t version = 0; // -1: the plug-in's own list stands for this one
    int32_t enabled = 0;
    int32_t selectedLanguage = 0;
    int32_t count = 0;
    const QoKeyboard* keyboards = nullptr;
};

using QoProcedure = void (*)(void* context);

// What each service reads and writes of these two is said beside its selector, as "read -> written".
struct QoCallExBlock {
    int16_t table = 0, field = 0; // numbers of the host's structure, from 1
    int32_t record = 0;           // from 0
    bool flag1 = false, flag2 = false;
    char16_t name[256] = {}; // ends with 0
    HostText text{};         // what may be longer than a name
    HostValue* value = nullptr;
    QoHandle handle = 0;
    void* pointer = nullptr; // a record that the service's comment names
    int16_t error = 0;
    int32_t param1 = 0, param2 = 0, param3 = 0, param4 = 0;
    double real = 0;
    QoProcedure procedure = nullptr;
    int16_t option = 0, option2 = 0;
    char16_t objectName[256] = {}; // of an object on a form
};

struct QoCallBlock {
    char16_t text[256] = {};  // a name, or a short text; ends with 0
    char16_t name2[256] = {}; // ends with 0
    HostText textValue{};
    int32_t object = 0;  // a host picture, or a parameter that the host passed
    int32_t object2 = 0; // a scrap or a drag
    int32_t object3 = 0, object4 = 0;
    int16_t table = 0, field = 0;
    bool flag = false, flag2 = false;
    HostValue* value = nullptr; // one value, or the first of several in a row
    void* pointer = nullptr;    // data, or the context of the procedure
    QoHandle handle = 0;
    int16_t error = 0;
    int32_t param1 = 0, param2 = 0, param3 = 0, param4 = 0;
    double real = 0; // this and what follows: a field's value
    HostDate date{};
    int32_t number = 0; // long, time, integer, boolean
    int32_t blobSize = 0;
    QoHandle blobHandle = 0;
    QoProcedure procedure = nullptr;
    int64_t version = 0; // of a field's value, as it was read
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

// The flags of kQoStartupInfo.
enum QoStartupFlag : uint32_t {
    kQoKeepsVariableNames = 1u << 27, // names in documents pass through the host; undefined values stay undefined
    kQoSharedFolders = 1u << 26,      // templates lie in shared folders
};

// Services of QoCall.
enum QoCallSelector : int16_t {
    kQoStartupInfo = -56, // -> text: file name of shared resources; name2; param1: QoStartupFlag; param2: the host's
                          //    version; number: its resource file

    // Texts.
    kQoMakeText = -612,    // pointer, param1: characters and their count -> textValue: a new text with them
    kQoRefillText = -613,  // textValue; pointer; param1 -> textValue: the same text with them
    kQoReleaseText = -614, // textValue

    // Variables: of the process, and between processes.
    kQoGetVariable = -19,              // text: name; value -> value, filled
    kQoGetInterprocessVariable = -125, // the same
    kQoSetVariable = -20,              // text: name; value; flag2
    kQoSetInterprocessVariable = -126, // the same
    kQoMakeVariableData = -82,         // textValue: name -> handle: describes the variable in documents; 0 when none
    kQoCheckVariableName = -248,       // textValue: name; table: expected kind -> param1: not 0 when it will do
    kQoEditExpression = -248,          // textValue: refilled with what the user wrote -> param1: 0 when cancelled
    kQoGetVariableDataName = -185,     // handle -> textValue: a new text

    // Methods. The first value is the result's place; `param2` parameters follow.
    kQoFindMethod = -117, // text: name -> param1: its number, 0 for none
    kQoRunMethod = -118,  // param1; param2; value -> value[0]

    // Documents that the host keeps by name.
    kQoReadDocument = -100,   // text: name; param3: type; param4: creator -> handle: the data, the caller's
    kQoWriteDocument = -101,  // text: name; pointer: data; param2: size; param3: type; param4: creator
    kQoDocumentExists = -127, // text: name -> param1: above 0 when it does

    // A new process begins with the current resource file of its maker.
    kQoNewProcess = -158,  // procedure; pointer: its context; param3: stack size; name2 -> param1: the process
    kQoAskQuestion = -250, // text -> param2: 1 when the user agrees
    kQoOpenURL = -264,     // textValue: target; param1: 'URL ' for a URL, 0 for a document

    // Pictures.
    kQoNewPicture = -617,        // pointer: data; param1: size -> object
    kQoReleasePicture = -620,    // object
    kQoCopyPicture = -645,       // object -> object: the copy
    kQoGetScrapPicture = -638,   // -> object, 0 for none
    kQoPutPictureInScrap = -646, // object
    kQoGetPictureData = -639,    // object -> handle: the caller's
    kQoSetPictureData = -640,    // object; pointer: data; param1: size
    kQoGetPictureSize = -641,    // object -> param1: width; param2: height
    kQoDrawPicture = -642,       // object; pointer: platform::Port; param1 to 4: left, top, width, height to fill
    kQoMakePicture = -644,       // handle: PICT data -> object
    kQoExportPicture = -649,     // object -> text: RTF's word for the format; handle: the data in it, the caller's

    // Data of its own that a picture carries, or those of a BLOB.
    kQoGetObjectData = -643,   // object -> handle: the caller's
    kQoSetAttachedData = -647, // object; pointer: data; param1: size
    kQoGetAttachedData = -648, // object -> handle: the caller's, maybe empty

    // Drags, and the scraps that they carry. A flavour has a name; those of the system have four characters.
    kQoHasFlavour = -621,     // object2: scrap; text: flavour -> param2: above 0 when it has
    kQoGetFlavourData = -622, // object2; text -> handle: the caller's, 0 for none
    kQoGetFlavourSize = -623, // object2; text -> param2
    kQoPutFlavourData = -624, // object2; text; pointer: data; param2: size
    kQoPromiseFlavour = -625, // object2; text; pointer: a platform::OfferedFlavours::Writer, for when somebody asks
    kQoGetDragScrap = -631,   // object2: drag -> object3: its scrap
    kQoGetDragActions = -633, // object2 -> param2: 1 moving, 2 copying, 3 both
    kQoSetDragAction = -634,  // object2; param2

    // Fields, and their values in the current record. flag is that of kQoGetFieldProperties.
    kQoGetFieldName = -12,  // table; field; flag -> text: the name
    kQoGetFieldValue = -17, // table; field; flag -> param1: QoFieldType; the value: textValue, object, or from `real`
                            //    on; a blobSize of -1 is the handle's; its version. All of it is the caller's. error:
                            //    kQoNoRecord, or it could not be read
    kQoSetFieldValue = -18, // table; field; flag; the value, as it is read; it stays the caller's; the version that it
                            //    replaces, or 0 for any -> its own version; error: kQoChangedMeanwhile, and another
                            //    value is still there, or none of that record
};

constexpr int16_t kQoChangedMeanwhile = -2;
constexpr int16_t kQoNoRecord = -3; // there is no current one

// Services of QoCallEx.
enum QoCallExSelector : int16_t {
    kQoLibraryNotice = -433, // flag1: the library starts (true) or has stopped

    // Folders and paths. The texts are new ones.
    kQoGetFolder = -115,       // -> text: the folder of the preferences
    kQoGetPathA = -335,        // -> text: the host's document, when kQoSharedFolders is set
    kQoGetPathB = -411,        // -> text: the same, when it is not
    kQoGetPathC = -427,        // -> text: the folder that all users share
    kQoGetFolderByKind = -551, // param1: 3 for the base of relative links -> text

    kQoAlert = -249,             // name: the text; returns when it is closed
    kQoFreeStack = -255,         // -> param2: bytes
    kQoGetLook = -164,           // -> param1: the number of the host's look
    kQoGetMode = 535,            // -> param1: 2 when keys of commands that a program has disabled are the host's
    kQoBeginTrackingLoop = -143, // the plug-in takes all events, as long as a list is open
    kQoEndTrackingLoop = -144,
    kQoBeginSystemDialog = -147, // a dialog of the system opens
    kQoEndSystemDialog = -148,

    // Variables and values.
    kQoTranslateVariableName = 532, // name; flag1: interprocess -> error: 0 when name was replaced, above 0 to refuse
    kQoPassAreaVariable = -306,     // name; param1: 1 for interprocess; the area asks for the focus with it
    kQoSwapVariableData = -162,     // handle, in the other byte order
    kQoGetVariableDataValue = -84,  // handle; value -> value, filled
    kQoReleaseVariableDataValue = -410, // value
    kQoReleaseValue = 410,              // value -> value: undefined

    // Tables, their fields and their records. flag1: numbers and names are those that users see.
    kQoCountTables = -9,           // flag1 -> param1: the highest number; some below it may have gone
    kQoCountFields = -10,          // table; flag1 -> param1: likewise
    kQoGetTableName = -11,         // table; flag1 -> name
    kQoGetFieldProperties = -12,   // table; field; flag1 -> name; param1: QoFieldType
    kQoFindField = -50,            // name: "[table]field", "[table]" or "field"; flag1 -> table; field
    kQoTranslatesNumbers = -301,   // -> param1: not 0 when users see other numbers than documents keep
    kQoTranslateNumbersIn = -303,  // table; field, as users see them -> as documents keep them
    kQoTranslateNumbersOut = -383, // table; field -> the other way round
    kQoGoToRecord = -5,            // table; record: in its selection; flag1; flag2: for printing
    kQoKeepRecord = 710,           // table: its current record is one to return to
    kQoReturnToRecord = 711,       // table: the last one that was kept is the current record again
    kQoGetRecordName = 712,        // table -> name: what no other record is called than its current one; empty: none is
    kQoCountRecords = -6,          // table -> param1: in its selection
    kQoQueryDialog = -13,          // table; the user selects records
    kQoSortDialog = -14,           // table; the user sorts the selection

    kQoSetAreaTitle = 66, // param1: the area; name: what it shows now, for a window that has no title of its own

    // The user drags something out of an area, which is asked for it (kQoFillDrag). Returns when it was dropped.
    kQoRunDrag = 180, // param1: the area; param2: 1 moving, 2 copying, 3 both; pointer: a platform::Port with what the
                      //    mouse carries, or null -> param3: 0 when nobody took it, 1 or 2

    // What may be dropped on an area, by the marks of those who offer it. An area that has told nothing takes all.
    kQoSetAreaMarkers = 540, // param1: the area; param2: 1 its own kind, 2 all kinds; value: a string array
    kQoSetAreaOption = 542,  // param1: the area; param2: a number
    kQoCanAcceptDrag = 544,  // param1: an area; param2: a drag -> param3: above 0 when the host has a value for it

    // Resources of the host's structure. table is the reference that opening answers, and in all that follow param1 the
    // type and param2 the number. A "resource" is named by its handle; without one by its name; without that by number.
    kQoOpenStructureResources = -347,      // -> table: the host's reference, -1 for none
    kQoUseStructureResources = -384,       // -> table: the one that was current; takes it back, too
    kQoAddStructureResource = -310,        // flag1: any free number; name; pointer: data; param3: size -> param2
    kQoRemoveStructureResource = -311,     // resource
    kQoGetStructureResource = -312,        // resource -> handle; flag1: false when it was loaded for this call, which
                                           //    takes a kQoReleaseLoadedHandle before it is released
    kQoGetIndexedStructureResource = -313, // param2: index, from 1 -> the same
    kQoReleaseLoadedHandle = -439,         // handle
    kQoReleaseStructureResource = -314,    // handle, or type and number
    kQoDetachStructureResource = -315,     // handle -> handle: a copy, the caller's
    kQoWriteStructureResource = -316,      // handle
    kQoLoadStructureResource = -322,       // handle; flag1: true keeps its data in memory until false follows
    kQoSetStructureResourceLoading = -323, // flag1 -> flag1: the setting before; without loading, only handles that are
                                           //    in memory are answered, and need no release
    kQoCountStructureResources = -317,     // -> param3
    kQoGetStructureResourceInfo = -318,    // resource -> param2; name; param3: size
    kQoSetStructureResourceInfo = -319,    // name
    kQoGetStructureResourceIDs = -324,     // value -> value: an array, as in the next two
    kQoGetStructureResourceNames = -325,
    kQoGetStructureResourceTypes = -326,
    kQoSaveStructureResources = -348,
    kQoGetUniqueStructureResourceID = -392, // -> param2

    // Formats.
    kQoGetFormatters = 401, // pointer: QoFormatters -> filled
    kQoParseValue = 61,     // name: the text; param1: HostType -> param2: the value
    kQoGetCentury = 531, // -> param1: two-digit years below it belong to the century after param2; 0: today's century

    // Languages.
    kQoGetConverterTables = 595,     // param1: encoding; pointer: QoConverterTables -> filled
    kQoReleaseConverterTables = 596, // param1
    kQoGetSpellingService = 184,     // pointer: QoSpellingService -> filled; null for none
    kQoGetSpellingLibrary = -565, // param3: a Windows language identifier -> pointer: the module, as dlopen answers it,
                                  //    null for none; param1: a session for that language, 0 without a dictionary;
                                  //    param2: the number of the user's own dictionary, 0 for none
    kQoGetKeyboards = -598,       // -> pointer: QoKeyboards, null for none; given back with kQoReleaseKeyboards
    kQoGetKeyboardsObject = -591, // the same, of older hosts
    kQoSetKeyboards = -592,       // pointer: QoKeyboards: the plug-in's own
    kQoReleaseKeyboards = -599,   // pointer

    // Printing.
    kQoGetPrintSession = -608,    // -> pointer: platform::PrintJob of the host itself, null while it doesn't print
    kQoSetPrintDestination = 583, // param1: where the next job goes: 2 to a file; text: its path
    // -> text: the file that a job which now begins writes; empty: it goes to the printer; param1: 1 when it adds to
    // the file's pages
    kQoGetPrinting = 130,
    kQoEndPrinting = -557,      // the printer is free again
    kQoBeforePrintDialog = 554, // the print dialog opens
    kQoClaimPrinter = -556, // -> param1: whose it was, 0 for nobody's; param4: 'PJOB' when the host itself is printing
    kQoGetPrinterOwner = -558, // -> param1

    // Processes. They switch only inside host calls.
    kQoCurrentProcess = -91,    // -> param1
    kQoYield = -93,             // a turn for the next one
    kQoYieldToAll = -122,       // a turn for each
    kQoSuspendProcess = -87,    // param1
    kQoWakeProcess = -88,       // param1
    kQoDelayProcess = -89,      // param1; param2: ticks
    kQoIsProcessAborted = -414, // -> flag1: the process should end
    kQoEndProcess = -86,        // the process ends when its procedure returns
    kQoSetWindowProcess = -92,  // handle: the window; param1: the process it belongs to
    kQoWaitProcessEvent = -361, // param2: ticks to wait at most
    kQoGetProcessEvent = -360,  // pointer: QoEventRecord -> filled; param2: 0 when there is one
};

// ---- The plug-in's entry ----

// What the host calls the plug-in with, beside the numbers of its routines.
enum QoPackageSelector : int32_t {
    kQoStart = -1, // may show alerts
    kQoStartQuietly = -200,
    kQoEnd = -2,
    kQoEndQuietly = -220,
    kQoCloseAreas = -4, // those that commands made
};

// What a notice carries: any call below 0 that neither starts nor ends. The first number of kQoCloseAreas is 1.
struct QoNotice {
    uint32_t number1 = 0;
    int16_t number2 = 0;
    uint32_t number3 = 0, number4 = 0;
};

// The plug-in's one exported function. `params` is the start block, an area block, the array of pointers to a command's
// parameters, or a QoNotice; `slot` is where the host keeps the package between calls; `extra` points to the storage of
// a command's result. Resources/Commands.txt lists the commands, and what the parameters of each kind point to.
using QoPackexEntry = void (*)(int32_t selector, void* params, void** slot, void* extra);
extern "C" void QoPackex(int32_t selector, void* params, void** slot, void* extra);
