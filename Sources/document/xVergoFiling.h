// Where a document is kept: its file, whether it is as it was saved, and the title that follows from that.
#pragma once

#include "Platform/files/Files.h"
#include "core/VString.h"

#include <memory>
#include <utility>

class xVergoDocument;
namespace oldpack {
class VFile;
}

class xVergoFiling {
public:
    explicit xVergoFiling(xVergoDocument& ioDocument);
    ~xVergoFiling();

    // A document that is tied to an open file is saved there without questions.
    oldpack::VFile* GetFile() const { return fFile.get(); }
    bool IsFileOpen() const { return fFileOpen; }
    void SetFile(std::unique_ptr<oldpack::VFile> inFile, bool inOpen); // the document is as it stands there
    bool HasFileChanged() const;                                       // by others, since it was read or written
    void KeepFileOpen(bool inOpen);                                    // while it is, nobody else writes to it

    // What was opened here is still there, all of it: in the file that it came from, not in a copy.
    void NoteOrigin(); // that file has the document now
    bool IsFrom(const platform::FileRef& inFile) const { return fOrigin.file == inFile; }
    bool IsInOrigin() const;

    // Of its window: the program's (xVergoDocumentOptions), else the open file's, else the area's. The area adds a mark
    // when the document is modified.
    void GetTitle(oldpack::VString& outTitle) const;

    // Other contents are another version. Undo comes back to older ones, unless something has changed since that it
    // doesn't take back.
    struct Version {
        int64_t text = 0, others = 0;
        bool operator==(const Version&) const = default;
    };
    Version GetVersion() const;
    bool IsModified() const { return fSaved != GetVersion(); }
    void SetModified(bool inModified);
    void VersionChanged(); // by undo

    // For contents that are exchanged. Answers the number of those before, to which they can return.
    int64_t BeginContents() { return std::exchange(fOtherChanges, ++fLastOtherChange); }
    void ReturnTo(int64_t inContents);

    // What is in place of a document that could not be read isn't stored over that, until something is written in it.
    void MarkStandIn() { fStandIn = GetVersion(); }
    bool IsStandIn() const { return fStandIn == GetVersion(); }

private:
    void UpdateTitle();

    xVergoDocument& fDocument;
    std::unique_ptr<oldpack::VFile> fFile;
    bool fFileOpen = false;
    platform::FileStamp fFileStamp; // as it was read or written
    struct {
        platform::FileRef file;
        platform::FileStamp stamp;
        Version version;
    } fOrigin;
    int64_t fOtherChanges = 0, fLastOtherChange = 0; // that undo doesn't take back
    Version fSaved;                                  // in the file, the record or wherever it belongs
    Version fStandIn{-1, -1};                        // none yet
    bool fIsShownModified = false;
};
