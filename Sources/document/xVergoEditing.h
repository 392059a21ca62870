// What a user does to the text of a document, each in an update of its own, with undo.
#pragma once

#include "document/xVergoDocument.h"

// Changes the current text by an operation on it.
template <typename Operation>
int32_t Edit(xVergoDocument& ioDocument, Operation inOperation) {
    const xVergoUpdate update(ioDocument);
    const int32_t result = inOperation(ioDocument.GetEngine());
    return result ? result : ioDocument.LayOutOrUndo();
}

void TypeCharacter(xVergoDocument& ioDocument, oldpack::UniChar inChar);

// Replacing the selection.
int32_t InsertCharacters(xVergoDocument& ioDocument, std::u16string_view inText);  // styled text
int32_t InsertNative(xVergoDocument& ioDocument, std::span<const uint8_t> inData); // exchange data
void InsertBreak(xVergoDocument& ioDocument, uint16_t inTag);                      // in the body alone
int32_t DeleteSelection(xVergoDocument& ioDocument);                               // a picture on a page, or text

// As a person deletes text: rows of tables stay whole. False when nothing of it can go.
bool DeleteByHand(xVergoDocument& ioDocument, xVergoCharacterRange inRange);
bool DeleteByHand(xVergoDocument& ioDocument); // what DeleteSelection does

// Formatting it.
int32_t ApplyProperty(xVergoDocument& ioDocument, int32_t inProperty, int32_t inValue);
struct xVergoSetting {
    int32_t id, value; // of a property
};
int32_t SetProperties(xVergoDocument& ioDocument,
                      std::span<const xVergoSetting> inSettings);     // in one step, or not at all
std::optional<int32_t> ReadFontSize(const oldpack::VString& inTyped); // the nearest that there is; none for no size
int32_t ApplyStyleSheet(xVergoDocument& ioDocument, int16_t inID);
int32_t SetBorders(xVergoDocument& ioDocument, bool inOn, bool inInside);
int32_t ChangeTabs(xVergoDocument& ioDocument, const xVergoTabs& inFrom, const xVergoTabs& inTo);

// The style sheets themselves.
int16_t AddStyleSheet(xVergoDocument& ioDocument, xVergoStyleSheet inStyleSheet, const oldpack::VString& inName);
bool ChangeStyleSheet(xVergoDocument& ioDocument, int16_t inID, xVergoStyleSheet inStyleSheet,
                      const oldpack::VString& inName, bool inUpdatesUsers);
void RemoveStyleSheet(xVergoDocument& ioDocument, int16_t inID);      // and takes it away from its text
void UpdateStyleSheetUsers(xVergoDocument& ioDocument, int16_t inID); // gives it again to all text that has it
bool UsesPropertyValue(const xVergoDocument& inDocument, int32_t inID, int32_t inValue);

// Computed objects.
void FreezeObjects(xVergoDocument& ioDocument); // the selected ones, or all in all texts
void SetObjectDisplayModeAllAreas(xVergoDocument& ioDocument, bool inReferences);
void RecomputeExpressions(xVergoDocument& ioDocument);
void RefreshExpressions(xVergoDocument& ioDocument); // the same, but no method hears of it

// Links.
bool FollowHyperlink(xVergoDocument& ioDocument, const xVergoHyperlink& inLink); // true: it is marked as visited
