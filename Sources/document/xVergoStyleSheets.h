// The style sheets of a document. Text knows them by number, host programs by their place in the list, people by name.
#pragma once

#include "core/VArrays.h"
#include "text/xVergoFontTable.h"
#include "text/xVergoStyleSheet.h"

#include <optional>

namespace oldpack {
class VMemResFile;
}

class xVergoStyleSheets {
public:
    static constexpr int16_t kDefault = 1;

    // The container may be another one each time a document is read.
    xVergoStyleSheets(std::unique_ptr<oldpack::VMemResFile>& inContainer, xVergoFontTable& ioFonts)
        : fContainer(inContainer), fFonts(ioFonts) {}

    // The list, from 1.
    int32_t CountStyleSheets() const;
    std::vector<int16_t> GetStyleSheetList() const; // their numbers
    bool GetStyleSheetId(int32_t inIndex, int16_t& outID) const;
    int32_t FindStyleSheetIndex(int16_t inID) const; // -1 when there is none
    bool GetStyleSheetName(int16_t inID, oldpack::VString& outName, bool inWithShortcut) const;
    void GetStyleSheetNames(oldpack::VArrayString& outNames, bool inWithShortcut) const; // same ones with numbers
    bool HasName(const oldpack::VString& inName) const; // a style sheet, in either case
    // Each needs a name of its own; without a number, for a new one.
    bool CanBeNamed(const oldpack::VString& inName, int16_t inID = -1) const;
    void MakeNewStyleSheetName(uint32_t& ioCounter, oldpack::VString& outName) const;

    // Style sheets. Their fonts are those of the document when they are loaded.
    bool LoadResource(int16_t inID, xVergoStyleSheet& outStyleSheet) const;
    std::optional<xVergoStyleSheet> Find(int16_t inID) const; // with its full name
    bool LoadNamedResource(const oldpack::VString& inName, xVergoStyleSheet& outStyleSheet) const;
    int16_t AddResource(xVergoStyleSheet& inStyleSheet, const oldpack::VString& inName,
                        int16_t inID = -1); // -1: failed
    bool UpdateResource(xVergoStyleSheet& inStyleSheet, int16_t inID, const oldpack::VString* inNewName = nullptr);
    int16_t FindOrAdd(xVergoStyleSheet& inStyleSheet, const oldpack::VString& inName);
    // Text that uses it is the caller's matter. It may come back: nothing else gets its number meanwhile.
    bool RemoveStyleSheet(int16_t inID);
    void Exchange(int16_t inID, std::optional<xVergoStyleSheet>& ioOther); // none on either side: it isn't there
    int16_t GetLastRemoved() const { return fLastRemoved; }
    void SetLastRemoved(int16_t inID) { fLastRemoved = inID; }

    uint32_t GetLastChange() const { return fLastChange; } // another number after each, in all documents
    void NoteChange() { fLastChange = ++gChanges; }        // the container is another one

private:
    int16_t FindName(const oldpack::VString& inName) const; // -1: none
    int16_t MakeNumber() const;

    std::unique_ptr<oldpack::VMemResFile>& fContainer;
    xVergoFontTable& fFonts;
    inline static uint32_t gChanges = 0;
    uint32_t fLastChange = ++gChanges;
    int16_t fLastRemoved = INT16_MIN; // the highest number
};
