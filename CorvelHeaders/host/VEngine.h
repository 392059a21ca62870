// The bridge to the host: the one object through which the program calls it. One operation a service; each fills a
// block of its own, calls, and answers from the block. What the host said of itself at start-up is kept here.
#pragma once

#include "Interface/QoHost.h"
#include "core/VString.h"
#include "system/VResourceFile.h"

#include <memory>
#include <optional>

namespace oldpack {

class VFolder;

// The host's two entries, from the library's start to its end.
extern QoCallEntry QoCall;
extern QoCallExEntry QoCallEx;

class VEngine : public VObject {
public:
    explicit VEngine(const QoStartBlock& inStart);
    ~VEngine() override;

    void Init(); // asks the host for its start-up information

    uint16_t GetHostVersion() const { return uint16_t(fHostVersion); }
    const VString& GetHostText1() const { return fHostText1; }
    const VString& GetHostText2() const { return fHostText2; }
    VResourceFile* GetHostResFile() const { return fHostResFile.get(); }
    VResourceFile* GetDesignResFile() const { return fDesignResFile.get(); } // of the host's structure; may be null

    // Alerts, dialogs and processes.
    void Alert(const VString& inText);
    void AlertFromResource(VResourceFile& inFile, int16_t inList, int32_t inIndex); // an empty entry shows nothing
    void BeginSystemDialog();
    void EndSystemDialog();
    int32_t GetFreeStack(int32_t inNeeded = 0);
    int32_t GetCurrentPort();           // the number of the host's look
    void DelayProcess(int32_t inCount); // lets others run: that many turns, or one for all below 1
    void PauseTicks(int32_t inTicks, QoProcess inProcess = 0);
    QoProcess CurrentProcessNumber();

    // Folders and documents.
    std::unique_ptr<VFolder> GetHostFolder(); // of the preferences
    std::unique_ptr<VFolder> GetFolderByKind(int32_t inKind);
    void GetDefaultFolderPath(VString& outPath);
    bool ReadHostDocument(const VString& inName, VCode inKind, VCode inCreator, VBlockID ioBlock);
    bool WriteHostDocument(const VString& inName, VCode inKind, VCode inCreator, VBlockID inBlock);
    bool HostDocumentExists(const VString& inName);
    bool CheckHostDocumentName(const VString& inName);
    void OpenURL(const VString& inTarget, bool inIsURL);

    // Times and dates.
    int32_t StringToTime(const VString& inText);
    int32_t GetTwoDigitYearSettings(int32_t& outPivot, int32_t& outCentury);
    const QoFormatters& GetFormatters(); // asked for once; the host may have none

    // Texts that cross the border.
    static void HostTextToString(const HostText& inText, VString& outText);
    void StringToHostText(const VValue* inText, HostText& outText); // released by who got it
    void StringToHostResult(const VString& inText, HostText& ioText);
    void ReleaseHostText(HostText& ioText);
    void GetParameterText(VString& outText, void* const* inParams, int32_t inIndex);
    void SetParameterText(const VString& inText, void* const* inParams, int32_t inIndex);
    void SetTextResult(void* outResult, const VString& inText);

    // Values: see HostValue. With inTake the value's handles pass to the new library value.
    void ValueToHost(const VValue& inValue, HostValue& ioValue);
    void ScalarToHost(const VValue& inValue, HostValue& outValue);
    std::unique_ptr<VValue> HostToValue(HostValue& ioValue, bool inTake);
    void ReleaseHostValue(HostValue& ioValue);

    // Variables by name: "<>name" is interprocess, "$name" local (and out of reach), any other belongs to the process.
    enum VariableKind : int32_t { kLocal = 0, kProcess = 1, kInterprocess = 2, kFromName = 10 };
    static int32_t ParseVariableName(VString& outName, const VString& inName, int32_t inKind);
    bool GetVariable(HostValue& outValue, const VString& inName, int32_t inKind = kFromName);
    bool SetVariable(const VValue& inValue, const VString& inName, int32_t inKind = kFromName, bool inFlag = false);
    std::unique_ptr<VValue> GetVariableValue(const VString& inName, int32_t inKind = kFromName);
    void SetVariableFromResource(int32_t inItem, const VValue& inValue);
    void SetStatusVariable(bool inStatus);

private:
    uint32_t fFlags = 0;
    int32_t fHostVersion = 0;
    VStr<255> fHostText1, fHostText2;
    std::optional<QoFormatters> fFormatters;
    std::unique_ptr<VResourceFile> fHostResFile, fDesignResFile;
};

extern VEngine* gEngine;

} // namespace oldpack
