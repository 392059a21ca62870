// The bridge to the host: the one object through which the program calls it. One operation a service; each fills a
// block of its own, calls, and answers from the block. What the host said of itself at start-up is kept here.
#pragma once

#include "Interface/QoHost.h"
#include "Platform/Geometry.h"
#include "Platform/Memory.h"
#include "Platform/desktop/Clipboard.h"
#include "core/VHostFormats.h"
#include "core/VListOf.h"
#include "core/VString.h"
#include "system/VResourceFile.h"

#include <initializer_list>
#include <memory>
#include <optional>

namespace platform {
class Port;
class PrintJob;
} // namespace platform

namespace oldpack {

class VFolder;
class VImageData;

// The host's two entries, from the library's start to its end.
extern QoCallEntry QoCall;
extern QoCallExEntry QoCallEx;

class VEngine : public VObject, public VHostFormats {
public:
    explicit VEngine(const QoStartBlock& inStart);
    ~VEngine() override;

    void Init(); // asks the host for its start-up information

    uint16_t GetHostVersion() const { return uint16_t(fHostVersion); }
    bool KeepsVariableNames() const { return fFlags & kQoKeepsVariableNames; }
    bool HasSharedFolders() const { return fFlags & kQoSharedFolders; }
    const VString& GetHostText1() const { return fHostText1; }
    VResourceFile* GetHostResFile() const { return fHostResFile.get(); }
    VResourceFile* GetDesignResFile() const { return fDesignResFile.get(); } // of the host's structure; may not be open
    VChainListPtrOf<VObject*>& GetOpenDialogs() { return fOpenDialogs; }

    // Alerts, dialogs and processes.
    void Alert(const VString& inText);
    void AlertFromResource(VResourceFile& inFile, int16_t inList, int32_t inIndex); // an empty entry shows nothing
    bool AskQuestion(const VString& inText);                                        // whether the user agrees
    bool AskQuestionFromResource(VResourceFile& inFile, int16_t inList, int32_t inIndex); // false for an empty entry
    void BeginTrackingLoop();
    void EndTrackingLoop();
    void BeginSystemDialog();
    void EndSystemDialog();
    int32_t GetFreeStack(int32_t inNeeded = 0);
    int32_t GetCurrentPort();           // the number of the host's look
    bool GetHostMode();                 // whether it takes the keys of commands that a program has disabled
    void DelayProcess(int32_t inCount); // lets others run: that many turns, or one for all below 1
    void PauseTicks(int32_t inTicks, QoProcess inProcess = 0);
    QoProcess CurrentProcessNumber();
    QoProcess NewProcess(const VString& inName, int32_t inStackSize, QoProcedure inRun, void* inArgument); // or 0

    // The printer belongs to one process at a time. Answers whether it is now the caller's; outHostJob tells that the
    // host's own print job is to be used.
    bool AcquireHostPrinter(bool inStartJob, bool& outHostJob);
    void ReleaseHostPrinter();
    platform::PrintJob* GetHostPrintJob(); // null while the host itself doesn't print
    // Where a job goes whose document asks for a destination (see VPrinting.h). An empty path is the printer; it
    // may add to a file's pages. False when there is no such way out.
    bool GetPrintFile(int32_t inDestination, const VString& inPath, VString& outPath, bool& outAdds);
    void BeginPrintDialog();

    // Folders and documents.
    std::unique_ptr<VFolder> GetHostFolder(); // of the preferences
    std::unique_ptr<VFolder> GetFolderByKind(int32_t inKind);
    void GetDefaultFolderPath(VString& outPath); // of the host's document
    void GetSharedFolderPath(VString& outPath);
    bool IsFullPathName(const VString& inPath) const { return inPath.FindUniChar(u':') > 0; }
    bool ReadHostDocument(const VString& inName, VCode inKind, VCode inCreator, VBlockID ioBlock);
    bool WriteHostDocument(const VString& inName, VCode inKind, VCode inCreator, VBlockID inBlock);
    bool HostDocumentExists(const VString& inName);
    void OpenURL(const VString& inTarget, bool inIsURL);

    // Times, dates and display formats.
    int32_t StringToTime(const VString& inText) override;
    int32_t GetTwoDigitYearSettings(int32_t& outPivot, int32_t& outCentury) override;
    const QoFormatters& GetFormatters() override;

    // Texts that cross the border.
    static void HostTextToString(const HostText& inText, VString& outText);
    void StringToHostText(const VValue* inText, HostText& outText); // released by who got it
    void StringToHostResult(const VString& inText, HostText& ioText);
    void ReleaseHostText(HostText& ioText);
    void GetParameterText(VString& outText, void* const* inParams, int32_t inIndex);
    void SetParameterText(const VString& inText, void* const* inParams, int32_t inIndex);
    void SetTextResult(void* outResult, const VString& inText);

    // Values: see HostValue. ValueToHost keeps to the type that the record has and chooses one for an undefined record;
    // ScalarToHost always chooses. Both, and whatever else fills a record, are followed by one ReleaseHostValue.
    void ValueToHost(const VValue& inValue, HostValue& ioValue);
    void ScalarToHost(const VValue& inValue, HostValue& outValue);
    std::unique_ptr<VValue> HostToValue(const HostValue& inValue); // a copy; null for a type without a value
    std::unique_ptr<VValue> FieldToValue(QoCallBlock& ioBlock);    // and gives the field's data back
    void ReleaseHostValue(HostValue& ioValue);

    // Pictures that the host keeps, in whatever form it knows. Who has one made or copied releases it.
    QoPicture NewHostPicture(const void* inData = nullptr, uint32_t inSize = 0);
    QoPicture CopyHostPicture(QoPicture inPicture);
    void ReleaseHostPicture(QoPicture inPicture);
    platform::Buffer GetHostPictureData(QoPicture inPicture);
    void SetHostPictureData(QoPicture inPicture, const void* inData, uint32_t inSize);
    int32_t GetHostPictureWidth(QoPicture inPicture); // in points
    int32_t GetHostPictureHeight(QoPicture inPicture);
    void DrawHostPicture(QoPicture inPicture, platform::Port& ioPort, const platform::Rect& inTo);
    platform::Buffer ExportHostPicture(QoPicture inPicture, VString& outFormat); // as RTF has it, with its control word

    QoPicture PictureToHost(const VValue* inPicture); // 0 for what is no picture, or none that can be shown
    QoPicture MakeHostPicture(VImageData& ioPicture); // a host picture gives up its own
    std::unique_ptr<VImageData> GetPictureParameter(void* const* inParams, int32_t inIndex); // a copy; null for none
    std::unique_ptr<VImageData> GetHostScrapPicture();
    bool PutPictureInHostScrap(const VImageData& inPicture); // only one of the host's

    // Data that a host picture carries beside its own, and the data of whatever was passed as a parameter.
    void SetBlobData(QoPicture inObject, const void* inData, uint32_t inSize);
    platform::Buffer GetBlobData(QoPicture inObject);
    platform::Buffer GetParameterData(void* const* inParams, int32_t inIndex);

    // The host's tables, their fields and their records. Tables and fields are numbered from 1; inAsShown stands for
    // the numbers and names that users see, where they differ from those that documents keep.
    int32_t GetTableCount(bool inAsShown = false);
    int32_t GetFieldCount(int32_t inTable, bool inAsShown = false);
    bool GetTableName(VString& outName, int32_t inTable, bool inAsShown = false);
    bool GetFieldName(VString& outName, int32_t inTable, int32_t inField, bool inAsShown = false);
    bool GetFieldLabel(VString& outLabel, int32_t inTable, int32_t inField, bool inAsShown = false); // [table]field
    int32_t GetFieldType(int32_t inTable, int32_t inField, bool inAsShown = false); // QoFieldType, or -1
    bool FindFieldByName(const VString& inName, int16_t& outTable, int16_t& outField,
                         bool inAsShown = false);                   // or 0, 0
    bool ResolveFieldNumbers(int16_t& ioTable, int16_t& ioField);   // from those that users see
    bool TranslateFieldNumbers(int16_t& ioTable, int16_t& ioField); // to them

    // A table has a selection of records, from 1, and a current record.
    int32_t GetRecordCount(int32_t inTable);
    bool GoToRecord(int32_t inTable, int32_t inRecord, bool inForPrinting);
    bool KeepRecord(int32_t inTable); // false: the host can't return to it
    bool ReturnToRecord(int32_t inTable);
    void GetRecordName(VString& outName, int32_t inTable); // that only its current record has; empty without one
    void QueryDialog(int32_t inTable);
    void SortDialog(int32_t inTable);
    std::unique_ptr<VValue> GetFieldValue(int32_t inTable, int32_t inField, bool inAsShown = false);

    // Data of any kind in a BLOB or picture field of the current record. A picture carries them beside its own, and
    // shows what it did; empty data are none, and nothing is answered where the host could not read them. Writing takes
    // the data. Given the version that reading told, it replaces no other, and tells the new one; VE_IN_USE: others
    // have written there since.
    std::optional<platform::Buffer> GetFieldData(int32_t inTable, int32_t inField, bool inAsShown = false,
                                                 int64_t* outVersion = nullptr);
    VResult SetFieldData(int32_t inTable, int32_t inField, bool inAsShown, platform::Buffer inData, QoPicture inPicture,
                         int64_t& ioVersion);

    // Drags that pass through the host, and the scraps that they carry: data by the names of their flavours. RunDrag
    // follows the mouse with what the area gives, and answers what became of it: a VDragActions, 0 for nothing.
    int32_t RunDrag(QoAreaRef inArea, int32_t inActions, platform::Port* inPicture);
    int32_t GetDragScrap(int32_t inDrag);   // 0 when there is none
    int32_t GetDragActions(int32_t inDrag); // what is allowed: 1 moving, 2 copying, 3 both
    bool SetDragAction(int32_t inDrag, int32_t inAction);
    bool HasScrapFlavour(int32_t inScrap, const VString& inFlavour);
    VBlockID GetScrapFlavourData(int32_t inScrap, const VString& inFlavour); // a new block; 0 for none
    uint32_t GetScrapFlavourSize(int32_t inScrap, const VString& inFlavour);
    bool CanAreaAcceptDrag(QoAreaRef inArea, int32_t inDrag); // the host has a value for it, in place of flavours
    bool SetAreaMarkers(QoAreaRef inArea, int32_t inList, const VArrayString& inMarkers); // of drags that it takes
    bool SetAreaOption(QoAreaRef inArea, int32_t inOption);
    bool PutScrapFlavourData(int32_t inScrap, const VString& inFlavour, const void* inData, uint32_t inSize);
    bool PromiseScrapFlavour(int32_t inScrap, const VString& inFlavour, platform::OfferedFlavours::Writer inWrite);

    // Variables by name: "<>name" is interprocess, "$name" local (and out of reach), any other belongs to the process.
    enum VariableKind : int32_t { kLocal = 0, kProcess = 1, kInterprocess = 2, kFromName = 10 };
    static int32_t ParseVariableName(VString& outName, const VString& inName, int32_t inKind);
    bool GetVariable(HostValue& outValue, const VString& inName, int32_t inKind = kFromName);
    bool SetVariable(const VValue& inValue, const VString& inName, int32_t inKind = kFromName, bool inFlag = false);
    std::unique_ptr<VValue> GetVariableValue(const VString& inName, int32_t inKind = kFromName);
    void SetVariableFromResource(int32_t inItem, const VValue& inValue); // named by the host's resources
    void SetStatusVariable(bool inStatus);
    bool TranslateVariableName(VString& ioName);                 // as the host stores it; false when it refuses
    void TranslatePointer(QoPointerRecord& ioPointer);           // to a variable, where names pass through the host
    void PassAreaVariable(const VString& inName);                // asks for the focus
    void SetAreaTitle(QoAreaRef inArea, const VString& inTitle); // of its window, perhaps

    // Variable data describe a variable inside documents, in the host's own form. The handle is the caller's.
    QoHandle MakeVariableData(const VString& inName);            // 0 when the host can't
    QoHandle CheckVariableName(VString& ioName, int32_t inKind); // the same, for a name that a user gave
    bool EditExpression(VString& ioText);                        // by the user, in the host's editor; false: cancelled
    bool GetVariableDataName(VString& outName, QoHandle inData);
    std::unique_ptr<VValue> GetVariableDataValue(QoHandle inData);
    void SwapVariableData(QoHandle inData); // read in the other byte order

private:
    uint32_t fFlags = 0;
    int32_t fHostVersion = 0;
    VStr<255> fHostText1;
    std::optional<QoFormatters> fFormatters;
    std::unique_ptr<VResourceFile> fHostResFile, fDesignResFile, fPlugInResFile;
    VChainListPtrOf<VObject*> fOpenDialogs;
};

extern VEngine* gEngine;

// Calls a method of the host's language by its name. One that the host doesn't know counts as failed.
class VEngineCallback : public VObject {
public:
    explicit VEngineCallback(const VString& inName) : fName(inName) {}

    // The parameters end before the first null.
    void Call(std::initializer_list<const VValue*> inParameters) { Execute(inParameters, nullptr); }
    std::unique_ptr<VValue> CallFunction(std::initializer_list<const VValue*> inParameters);

    static int32_t CountFailed() { return fFailed; } // whoever called them; with expressions that have no value

private:
    friend class VEngine;
    void Execute(std::initializer_list<const VValue*> inParameters, std::unique_ptr<VValue>* outResult);

    static inline int32_t fFailed = 0;
    VStr<31> fName;
    int32_t fNumber = 0; // the host's, once it was found
};

} // namespace oldpack
