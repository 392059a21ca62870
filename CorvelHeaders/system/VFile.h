// A file: found, created, read and written. Failures of the system are kept on the file's error stack.
//
//     VFile file(path, kind, creator);
//     if (const VResult error = file.Create(true)) return error;
//     ... // write, most easily through a VFileStream
//     return file.Close(true);
//
// What stands there stays as it was until Close has answered 0, also when that is nothing; deleting the VFile without
// closing it leaves it so.
#pragma once

#include "system/VPath.h"

namespace oldpack {

class VFileStream;

// Finishes a file after it was written and closed.
class VFileTranslator {
public:
    virtual ~VFileTranslator() = default;
    virtual VCode GetKind() const = 0;
    virtual bool Complete() { return false; }
};

class VFile : public VPath {
public:
    // The kind is one of the kind table (VSystem) or a system file type, and counts when the file is created. Without a
    // kind both codes are read from the existing file.
    explicit VFile(const VString& inPath, VCode inKind = 0, VCode inCreator = 0);
    VFile(const VFolder& inFolder, const VString& inName, VCode inKind = 0, VCode inCreator = 0);
    explicit VFile(const platform::FileRef& inRef, VCode inKind = 0, VCode inCreator = 0);
    ~VFile() override;

    bool IsFolderObject() const override { return false; }
    void GetFullName(VString& outName) const; // with the extension, when one was set
    void SetExtension(const VString& inExtension) { fExtension.FromString(inExtension); }
    VCode GetKind() const { return fKind; }
    void SetKind(VCode inKind) { fKind = inKind; }
    VCode GetCreator() const { return fCreator; }
    bool IsStationery() const; // by its kind, or because it was asked for
    void SetStationery(bool inIsStationery) { fIsStationery = inIsStationery; }
    VResult GetFileInfo(VCode& outKind, VCode& outCreator) const; // of the file on disk
    void SetFromSpec(const platform::FileRef& inRef);             // points to another file from now on

    // Modes: 1 reading, 2 writing, 3 both, 4 both, shared with others that say so; 0 the most that is possible.
    VResult Open(int32_t inMode);
    VResult Create(bool inReplace);      // and opens it for reading and writing
    VResult Close(bool inReport = true); // of a file that is not open: VE_NOT_OPEN, or 0 when nobody wants to know
    VResult Delete();
    bool IsOpen() const { return fStatus >= FS_OPEN_R; }

    virtual VResult Read(void* outBytes, uint32_t& ioCount); // VE_STREAM_EOF when there was less
    virtual VResult Write(const void* inBytes, uint32_t inCount);
    virtual VResult ReadAt(void* outBytes, uint32_t& ioCount, int64_t inPosition);
    virtual VResult WriteAt(const void* inBytes, uint32_t inCount, int64_t inPosition);
    int64_t GetPos() const;
    VResult SetPos(int64_t inPosition);
    VResult SetSize(int64_t inSize);
    int64_t GetSize(); // with what a stream is still to write; -1 for a missing file

    // One stream at a time may write.
    VResult SetWriter(VFileStream* inWriter);
    VFileStream* GetWriter() const { return fWriter; }
    void SetTranslator(std::unique_ptr<VFileTranslator> inTranslator) { fTranslator = std::move(inTranslator); }
    const VFileErrorStack& GetErrorStack() const { return fErrors; }

private:
    VResult Try(platform::FileError inError) { return MakeError(inError, &fErrors); }
    VResult OpenAs(int32_t inMode);

    VCode fKind;
    VCode fCreator;
    bool fIsStationery = false;
    VText fExtension;
    std::unique_ptr<VFileTranslator> fTranslator;
    VFileStream* fWriter = nullptr;
    VFileErrorStack fErrors;
    platform::OpenFile fOpenFile;
};

} // namespace oldpack
