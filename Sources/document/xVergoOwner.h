// What a document asks of the area that it belongs to, and what it tells that. The answers here are those for a
// document without an area: one that is printed, converted or tested.
#pragma once

#include "core/VString.h"
#include "document/xVergoBars.h"
#include "document/xVergoQuestions.h"
#include "graphics/VRect.h"
#include "text/xVergoHyperlink.h"

#include <optional>

struct xVergoDocumentChange;
namespace oldpack {
class VFrame;
}

// What the host's methods are told of, by the numbers that host programs know.
enum class xVergoHostEvent : int16_t {
    kKey = 0, // with its Mac Roman character; a method that answers 1 keeps the area from acting on it, here and below
    kDoubleClick, // with 1 on an object
    kClick,       // when the selection was made; with 1 on a picture
    kTripleClick,
    kContextClick, // before the menu appears
    kActivation,   // with 1 when it begins and 0 when it ends; the answer counts for nothing
    kPrinting = 7, // with the number of the table that is merged, or 0
    kPageSetup,    // the page has changed
    kRecomputing,  // of computed objects, with the number of each text
    kClosing,
    kDrop = 12, // a method that answers 1 refuses it
    kIdle,      // as often as the idle interval says
};

class xVergoOwner {
public:
    virtual ~xVergoOwner() = default;

    virtual int32_t GetAreaRef() const { return 0; }   // as the host knows it
    virtual bool IsOffscreen() const { return false; } // made by a command: nobody sees it
    virtual bool IsShown() const { return false; }
    virtual bool IsEnterable() const { return false; } // may its text be edited?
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

    // The host's methods. True: the method took the event, and nothing further is done.
    virtual bool CallEventMethod(xVergoHostEvent inEvent, int32_t inArgument) { return false; }
    virtual void FollowMethod(const xVergoHyperlink& inLink) {} // runs the one that a link names

private:
    xVergoBars fNoBars;
    xVergoQuestions fNoQuestions;
};
