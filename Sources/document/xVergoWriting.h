// What a person does to the text of a document. Rows of tables stay whole: one writes in their cells, and deletes what
// these hold. Programs use xVergoEditing.h, which knows nothing of rows: they mean what they say.
//
// Whatever replaces the selection needs no more than room for it:
//
//     const StRoomToWrite room(document);
//     InsertCharacters(document, text);
#pragma once

#include "document/xVergoEditing.h"
#include "document/xVergoScopes.h"
#include "text/xVergoRow.h"

// Goes to where a person writes, and deletes of the selection what can't be replaced as one. What happens in this scope
// is one step of undo then.
class StRoomToWrite {
public:
    explicit StRoomToWrite(xVergoDocument& ioDocument);

private:
    std::optional<StUndoGroup> fGroup;
};

// What lies between the two ends. In different cells of a row, these are whole; from a row to what is beyond it, all of
// the row is selected.
void SelectByHand(xVergoEngine& ioText, int32_t inAnchor, int32_t inFree);

void TypeCharacter(xVergoDocument& ioDocument, oldpack::UniChar inChar);
void TypeTab(xVergoDocument& ioDocument);                   // in a row: to the next cell
void TypeReturn(xVergoDocument& ioDocument);                // in a row: to the cell below, which the last row gets
void TypeBreak(xVergoDocument& ioDocument, uint16_t inTag); // in a row: above it

// Text is selected from within a line up to a row, which it may not run into.
bool KeepsLastReturn(const xVergoEngine& inText);
// False when nothing of it can go.
bool DeleteByHand(xVergoDocument& ioDocument, xVergoCharacterRange inRange);
// The selection, or the picture that is selected on a page. The caret stays where it was, in front of a row, too: whole
// lines that are pasted there return to their place.
bool DeleteByHand(xVergoDocument& ioDocument);

// All of another document's text in place of the selection. In a cell, it goes there, and on into the next ones when
// these are free; lines that don't fit become rows above. Between paragraphs, and where rows are selected, rows stay
// rows, and lines of cells without a look, as spreadsheets give them, become such as they replace. Behind a line's
// text, text goes on, and its other lines go below. What has no rows, and goes to none, is inserted by the operation.
int32_t InsertCopied(xVergoDocument& ioDocument, xVergoDocument& ioCopied, bool inHasLook,
                     const std::function<int32_t()>& inInsert);

// Of the paragraphs that are selected, and in rows, of the cells.
int32_t Align(xVergoEngine& ioText, int32_t inAlignment);              // without undo
std::optional<int32_t> GetAlignment(const xVergoDocument& inDocument); // none: there are several

// The place, unless a person wouldn't write there: then the one in the cell before or behind.
int32_t FindPlaceToWrite(const xVergoEngine& inText, int32_t inPlace, bool inBefore);
int32_t FindPlaceToWrite(const xVergoEngine& inText, const xVergoLineLayout::Hit& inHit); // in the cell pointed at
