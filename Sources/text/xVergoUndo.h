// The history of a document, of all its texts together. Engines report each change of their text; operations bracket
// the changes as actions, and several actions may form a group that is undone as one.
//
// Typing goes on in one action for as long as each character follows the last.
//
// What a document has besides its texts is changed in actions, too, by whoever keeps it.
#pragma once

#include "core/VObject.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class xVergoEngine;
class xVergoTextOwner;

enum xVergoActionKind : int16_t {
    kPropertyAction = 0, // its subkind is the property
    kStyleAction = 1,    // style sheets, rulers, borders
    kTabsAction = 2,
    kObjectAction = 3, // its subkind is the tag
    kTypingAction = 4,
    kInsertAction = 5,
    kDeleteAction = 6,
    kCaseAction = 8,
    kFreezeAction = 9,
    kReplaceAction = 10, // by a search, or of a computed value
    kPictureAction = 11,

    kReplaceAllGroup = 14,
    kFreezeAllGroup = 15,
    kStyleSheetGroup = 16,
    kInsertGroup = 17,
    kDragGroup = 18,
    kUnnamedGroup = -1, // has the name of its last action, and typing goes on in it
};

// Knows one thing besides the texts as it was before a change, or as it is after one that was taken back.
class xVergoOtherChange {
public:
    virtual ~xVergoOtherChange() = default;
    virtual void Exchange() = 0; // puts that in place, and keeps what was there
    virtual int64_t GetSize() const = 0;
};

class xVergoUndo : public oldpack::VObject {
    struct Action;

public:
    explicit xVergoUndo(xVergoTextOwner& ioOwner) : fOwner(ioOwner) {}

    bool CanUndo() const { return fPosition > 0; }
    bool CanRedo() const { return fPosition < fActions.size(); }
    void Undo();
    void Redo();
    void Retract() { Undo(), DropRedo(); } // for good: nobody knows that it was there

    // What the next step is called: an entry of a list of the plug-in's strings.
    struct Name {
        int16_t list, item;
    };
    Name GetUndoText() const;
    Name GetRedoText() const;

    void BeginGroup(xVergoActionKind inKind); // within another, it is a part of that
    bool EndGroup();                          // whether there is anything in it
    void ClosePending() { fTyping = false; }  // typing from now on is an action of its own

    // All of it, to come back when the texts are as they were.
    class History {
        friend xVergoUndo;
        std::vector<Action> actions;
        size_t position = 0;
        int64_t bytesInUse = 0, stamp = 0;
    };
    History Take();
    void PutBack(History inHistory);

    void Clear(bool inShowAlert = false);
    void Suspend(); // forgets everything, and each action when it ends
    void Resume() { fSuspended = false; }
    bool IsRecording() const { return !fSuspended; }
    int64_t GetStamp() const { return fStamp; } // another one after each action; undo and redo come back to old ones
    int64_t GetBytesInUse() const { return fBytesInUse; }
    void SetMaxSize(int64_t inBytes) { fMaxSize = inBytes; } // beyond it, the history is lost

    // A change that is done already. One that goes on with the last is no step of its own.
    void SaveOther(std::unique_ptr<xVergoOtherChange> inChange, xVergoActionKind inKind, bool inGoesOn = false);

    // For engines. What is changed outside of an action is taken back with the one before. An abort takes back what was
    // changed since the action began: of typing, the last character alone. The owner hears each time that there is
    // another stamp.
    bool IsInAction() const { return fOpen.has_value(); }
    void BeginAction(xVergoEngine& inText, int32_t inKind, int32_t inSubkind);
    void EndAction();
    void AbortAction(bool inShowAlert = true);
    void SaveRange(xVergoEngine& inText, int32_t inPosition, std::u16string_view inRemoved,
                   std::u16string_view inInserted);

private:
    struct Change {
        int32_t position;
        std::u16string removed, inserted;
    };
    struct Action {
        xVergoEngine* text; // or null
        int32_t kind, subkind;
        int32_t start, end; // selected before
        int64_t stamp;      // the same
        int32_t startAfter = 0, endAfter = 0;
        int64_t stampAfter = 0;
        std::vector<Change> changes{};
        int32_t group = 0; // 0: none
        int32_t groupKind = 0;
        xVergoEngine* place = nullptr;              // the text in which the user was; null: the changed one
        std::unique_ptr<xVergoOtherChange> other{}; // in place of a text's

        bool IsSpelling() const;
        int64_t GetSize() const;
        Name MapActionText() const;
    };

    void Append(Action inAction);
    void AppendTyping(Action inAction);
    void DropRedo();
    void SetStamp(int64_t inStamp);
    void Replay(bool inBack);
    void Exchange(const Action& inAction);

    xVergoTextOwner& fOwner;
    std::vector<Action> fActions;
    size_t fPosition = 0; // actions from here on can be redone
    int64_t fStamp = 0, fLastStamp = 0;
    int64_t fBytesInUse = 0, fMaxSize = INT32_MAX;
    std::optional<Action> fOpen;        // being recorded
    bool fTyping = false;               // the last action may still grow
    int32_t fGroup = 0, fGroupKind = 0; // the open one
    xVergoEngine* fGroupPlace = nullptr;
    int32_t fLastGroup = 0, fOpenGroups = 0;
    bool fSuspended = false;
};

// For operations that must not be recorded: stops recording, and puts it back as it was.
class xVergoUndoPause {
public:
    explicit xVergoUndoPause(xVergoUndo& ioUndo) : fUndo(ioUndo), fWasRecording(ioUndo.IsRecording()) {
        fUndo.Suspend();
    }
    xVergoUndoPause(const xVergoUndoPause&) = delete;
    xVergoUndoPause& operator=(const xVergoUndoPause&) = delete;
    ~xVergoUndoPause() {
        if (fWasRecording) fUndo.Resume();
    }

private:
    xVergoUndo& fUndo;
    bool fWasRecording;
};
