// What files and folders have in common: a path text and the place it names, where something may stand or not.
//
// Path texts have colons and begin with the volume: "Disk:Letters:May" is a file, "Disk:Letters:" a folder.
#pragma once

#include "Platform/files/Files.h"
#include "core/VFileError.h"
#include "core/VString.h"

#include <memory>

namespace oldpack {

class VFolder;

// What was last found at a path. The order counts: from FS_OPEN_R on a file is open, from FS_OPEN_W on for writing.
enum VPathStatus : uint32_t {
    FS_UNCHECKED = 0,
    FS_NOT_FOUND = 1,
    FS_OTHER_KIND = 2, // a folder where a file is meant, or the other way round
    FS_EXISTS = 3,
    FS_OPEN_R = 4,
    FS_OPEN_W = 5,
    FS_OPEN_RW = 6,
    FS_OPEN_RW_SHARED = 7,
};

class VPath : public VObject {
public:
    // Both look once and keep what they found; for a fresh answer make a new object.
    bool Exists();
    bool IsOtherKind();
    VPathStatus GetStatus();
    virtual bool IsFolderObject() const = 0;

    const VText& GetPathText() const { return fPath; }
    void GetPath(VString& outPath) const { outPath.FromString(fPath); }
    void GetPOSIXPath(VString& outPath) const;
    virtual VResult GetName(VString& outName) const; // the text's last part
    std::unique_ptr<VFolder> GetParentFolder() const;
    const platform::FileRef& GetRef() const { return fRef; } // not set when the text names nothing possible

    VResult Rename(const VString& inNewName);
    VResult MakeWritable(); // for the owner
    bool IsWritable() const;

protected:
    explicit VPath(const VString& inPath);
    explicit VPath(const platform::FileRef& inRef);
    VPath(const VFolder& inFolder, const VString& inName);
    VPath(const VPath&) = default;

    void SetRef(const platform::FileRef& inRef); // and the text with it

    VPathStatus fStatus = FS_UNCHECKED;
    VText fPath;
    platform::FileRef fRef;
};

// The path up to its last separator, one at the end not counted; the whole path when there is none.
enum VPathStyle : int32_t { kColonPath = 1, kSlashPath = 2, kBackslashPath = 3 };
void GetParentPathText(const VString& inPath, VString& outParent, VPathStyle inStyle);

// The library's result code for an error of the file system, which is also recorded when there is a stack.
VResult MakeError(platform::FileError inError, VFileErrorStack* ioErrors = nullptr);

} // namespace oldpack
