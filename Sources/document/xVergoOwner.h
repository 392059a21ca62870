// What a document asks of the area that it belongs to, and what it tells that. The answers here are those for a
// document without an area: one that is printed, converted or tested.
#pragma once

#include "core/VString.h"
#include "document/xVergoBars.h"
#include "document/xVergoQuestions.h"
#include "document/xVergoRecord.h"
#include "graphics/VRect.h"
#include "text/xVergoHyperlink.h"

#include <optional>

struct xVergoDocumentChange;
namespace oldpack {
class VFrame;
}

// What the host's methods are told of, by the numbers that host programs know, and with which value.
enum class xVergoHostEvent : int16_t {
    kKey = 0,      // its Mac Roman character; 28 to 31 left, right, up and down, 1 home, 4 end, 11 and 12 a page up and
                   // down, 8 and 127 delete backward and forward, 3 enter
    kDoubleClick,  // 1 on an object
    kClick,        // 1 on an object; comes when the selection was made, before a link is followed, and not for a click
                   // that only activates the area
    kTripleClick,  // 0
    kContextClick, // 1 on an object; comes before the menu
    kActivation,   // 1 when it begins, 0 when it ends; what its method writes as a form closes is stored
    kPrinting = 7, // the number of the table that is merged, before each letter, or 0; what computed objects show is
                   // already settled then: event 9 comes before that
    kPageSetup,    // 0; the user has moved a margin, column, indent or tab stop in a ruler
    kRecomputing, // the number of a text; comes for each of them, before its computed objects change. A record's letter
                  // is shown without it, with what was found for another one: call RecomputeExpressions when you have
                  // read a record. That is no change of a letter in a BLOB field
    kClosing,     // 0; what its method writes is not stored any more
    kDrop = 12,   // 1
    kIdle,        // the idle interval, after which it comes again; once a minute at most while all windows are
                  // minimised
};

class xVergoOwner {
public:
    virtual ~xVergoOwner() = default;

    virtual int32_t GetAreaRef() const { return 0; }   // as the host knows it
    virtual bool IsOffscreen() const { return false; } // made by a command: nobody sees it
    virtual bool IsShown() const { return false; }
    virtual bool IsEnterable() const { return false; }                        // may its text be edited?
    virtual bool IsCommandDisabled(int32_t inCommand) const { return false; } // by a host program
    virtual void GetAreaName(oldpack::VString& outName) const {}
    // What of the views' content lies at a point of the area, from where pages begin; nothing outside them.
    virtual std::optional<oldpack::VPoint> FindInViews(oldpack::VPoint inPoint) { return std::nullopt; }

    // Brings the selection into sight, whoever has the keys, and answers where its end stands on the desktop.
    virtual std::optional<oldpack::VRect> ShowSelection() { return std::nullopt; }

    // The document tells of changes.
    virtual void DocumentChanged(const xVergoDocumentChange& inChange) {}
    virtual void TitleChanged() {}
    virtual void SetMinimumSize(int32_t inWidth, int32_t inHeight) {}
    virtual void ScheduleSpellCheck() {} // something was typed: spelling waits for a pause

    virtual bool HasBackground() const { return false; }
    virtual void SetBackground(bool inOn) {}
    virtual xVergoBars& GetAreaBars() { return fNoBars; }
    virtual oldpack::VFrame* GetFrame() { return nullptr; } // over which dialogs open
    virtual xVergoQuestions& GetQuestions() { return fNoQuestions; }
    virtual xVergoRecord& GetRecord() { return fNoRecord; }

    // The host's methods. True: the method took the event, and nothing further is done.
    virtual bool CallEventMethod(xVergoHostEvent inEvent, int32_t inArgument) { return false; }
    virtual void FollowMethod(const xVergoHyperlink& inLink) {} // runs the one that a link names

private:
    xVergoBars fNoBars;
    xVergoQuestions fNoQuestions;
    xVergoRecord fNoRecord;
};
