// The history of a document, of all its texts together. Engines report each change of their text; operations bracket
// the changes as actions, and several actions may form a group that is undone as one.
//
// Typing goes on in one action for as long as each character follows the last.
#pragma once

#include "core/VObject.h"

#include <memory>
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
    kDragGroup = 18,
};

class xVergoUndo : public oldpack::VObject {
public:
    explicit xVergoUndo(xVergoTextOwner& ioOwner) : fOwner(ioOwner) {}

    bool CanUndo() const { return fPosition > 0; }
    bool CanRedo() const { return fPosition < fActions.size(); }
    void Undo();
    void Redo();

    // What the next step is called: an entry of a list of the plug-in's strings.
    struct Name {
        int16_t list, item;
    };
    Name GetUndoText() const;
    Name GetRedoText() const;

    void BeginGroup(xVergoActionKind inKind);
    void EndGroup();
    void ClosePending() { // typing from now on is an action of its own
        if (fState == kPending) fState = kIdle;
    }

    void Clear(bool inShowAlert = false);
    void Suspend(); // forgets everything and records nothing
    void Resume() { fSuspended = false; }
    bool IsRecording() const { return !fSuspended; }
    int64_t GetBytesInUse() const;

    // For engines. An abort takes back what was changed since the action began, or since the last character typed.
    void BeginAction(xVergoEngine& inText, int32_t inKind, int32_t inSubkind);
    void EndAction();
    void AbortAction();
    void SaveChange(xVergoEngine& inText, int32_t inPosition, std::u16string_view inRemoved,
                    std::u16string_view inInserted);

private:
    struct Change {
        int32_t position;
        std::u16string removed, inserted;
    };
    struct Selection {
        int32_t start = 0, end = 0;
        bool operator==(const Selection&) const = default;
    };
    struct Action {
        xVergoEngine* text;
        int32_t kind, subkind;
        Selection before, after;
        std::vector<Change> changes;
        int32_t group; // 0: none
        int32_t groupKind;
    };
    enum State : uint8_t {
        kIdle,
        kRecording, // between BeginAction and EndAction
        kPending,   // the last action is typing that may go on
    };

    static Name MapActionText(const Action& inAction);
    static Selection GetSelection(const xVergoEngine& inText);

    xVergoTextOwner& fOwner;
    std::vector<Action> fActions;
    size_t fPosition = 0;               // actions from here on can be redone
    int32_t fGroup = 0, fGroupKind = 0; // the open one
    int32_t fLastGroup = 0;
    State fState = kIdle;
    bool fSuspended = false;
    bool fReplaying = false; // what undo itself changes is not recorded

    // What an abort goes back to: the last action as it was when the operation began.
    struct {
        size_t changes = 0, typed = 0; // the length of its last insertion
        Selection selection;
    } fMark;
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
