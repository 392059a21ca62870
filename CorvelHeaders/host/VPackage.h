// The package: the one object that takes every call of the host and hands it on. It describes itself in the plug-in's
// resources, keeps the areas alive, and looks after the files that they share. The plug-in derives from it.
#pragma once

#include "Platform/Registry.h"
#include "core/VString.h"
#include "host/VArea.h"

#include <memory>
#include <vector>

namespace oldpack {

class VMacResFile;
class VResourceFile;

class VPackage : public VObject {
public:
    // What ends while there is one of these lives as long. There may be no package.
    class StDispatch {
    public:
        explicit StDispatch(VPackage* inPackage);
        ~StDispatch();
        StDispatch(const StDispatch&) = delete;
        StDispatch& operator=(const StDispatch&) = delete;

    private:
        VPackage* fPackage;
    };

    explicit VPackage(QoStartBlock& ioStart);
    ~VPackage() override;
    VPackage(const VPackage&) = delete;
    VPackage& operator=(const VPackage&) = delete;

    // One call of the host, as it came through QoPackex: a notice, an area's event or a command.
    void Dispatch(int32_t inSelector, void* inParams, void* ioExtra);

    const VString& GetName() const { return fName; }
    int16_t GetResourceBaseID() const { return fResourceBase; } // the plug-in's own resources are numbered from it

    // Areas. The package owns them; who holds a reference asks for the area anew after every call that can run a host
    // program. One that was deleted answers to nothing at once, and its object goes when the outermost Dispatch ends.
    QoAreaRef AddArea(std::unique_ptr<VArea> inArea);
    void DeleteArea(QoAreaRef inArea);
    VArea* FindArea(QoAreaRef inArea);
    VAreaKind GetObjectKind(QoAreaRef inArea);
    void DeleteLater(std::shared_ptr<void> inObject); // it may be at work: goes when the outermost Dispatch ends, too
    void DispatchAreaEvent(QoAreaBlock& ioBlock);     // to the area that the block refers to, if it lives
    QoAreaRef GetActiveArea() const { return fActiveArea; } // the one on a form that was activated last

    // The preferences, a resource file in the host's folder. It takes its first resources from the plug-in's file, and
    // takes them again when they have a new version. Null when it can't be opened.
    VResourceFile* GetPreferencesFile();

    // The resource file of an area's kind, in a folder of its own; null when it can't be opened. Give it back.
    VResourceFile* OpenPlugInResFile(int16_t inReference, const VString& inFolderName);
    void ReleasePlugInResFile(VResourceFile* inFile);

protected:
    virtual bool Init() { return true; } // the preferences are open
    virtual void DeInit() {}

    virtual void DoCommand(int32_t inNumber, void* const* inParams, void* outResult) = 0;

    // New areas for a routine; none when it has no such areas.
    virtual std::unique_ptr<VArea> CreatePlugIn(int32_t inRoutine, QoAreaBlock& ioBlock) { return nullptr; }
    virtual std::unique_ptr<VArea> CreateDesignPlugIn(int32_t inRoutine, QoAreaBlock& ioBlock) { return nullptr; }
    virtual std::unique_ptr<VArea> CreateOutputPlugIn(int32_t inRoutine, QoAreaBlock& ioBlock) { return nullptr; }
    virtual std::unique_ptr<VArea> CreatePrintingPlugIn(int32_t inRoutine, QoAreaBlock& ioBlock) { return nullptr; }
    virtual int32_t QueryAreaRoutine(int32_t inRoutine, QoAreaBlock& ioBlock) { return 0; }

    virtual void AreasClosed(int32_t inCount) {} // the host asked for the end of all that commands had made

    // Notices that only some hosts send. What they mean is between such a host and a package that knows it.
    virtual void HostNotice3(const QoNotice& inNotice) {}
    virtual void HostNotice4(const QoNotice& inNotice) {}
    virtual void NestingEntered() {}
    virtual void NestingLeft() {}
    virtual bool HostQuery205(QoNotice& ioNotice) { return false; } // true: it answered in the last two numbers
    virtual void HostNotice206(const QoNotice& inNotice) {}
    virtual void HostNotice207(const QoNotice& inNotice) {}

    // Turns a resource of a type that only the plug-in knows; see FlipResource.
    virtual bool SwapResource(int32_t inDirection, VCode inType, uint32_t inSize, void* ioData) { return false; }

private:
    struct PlugInResFileRec {
        int16_t reference;
        uint16_t uses;
        std::unique_ptr<VMacResFile> file;
    };

    void ReadDescription();
    bool IsAreaRoutine(int32_t inSelector) const;
    void HandleSystemEvent(int32_t inSelector, QoNotice* ioNotice);
    void HandleAreaEvent(int32_t inRoutine, QoAreaBlock& ioBlock);
    void HandleDesignEvent(int32_t inRoutine, QoAreaBlock& ioBlock);
    std::unique_ptr<VArea> CreateArea(int32_t inRoutine, QoAreaBlock& ioBlock);
    void FollowActivation(VArea& inArea, const QoAreaBlock& inBlock);
    void DeactivateArea(const QoAreaBlock& inBlock);
    void SendOwnEvent(QoAreaEvent inEvent, QoAreaRef inArea, QoAreaBlock ioBlock);
    int32_t CloseAreas(bool inAll);
    void OpenPreferences();

    VStr<255> fName;
    int16_t fResourceBase = -1;
    std::vector<int16_t> fAreaRoutines;
    platform::Registry<std::unique_ptr<VArea>> fAreas;
    std::vector<std::shared_ptr<void>> fDeleted;
    int32_t fDispatches = 0; // that are running
    QoAreaRef fActiveArea = 0;
    std::unique_ptr<VMacResFile> fPreferences;
    std::vector<PlugInResFileRec> fPlugInResFiles;
};

extern VPackage* gPackage; // from the host's start call to its end call

} // namespace oldpack
