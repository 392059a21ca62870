// Changes of a document's text, each in an update of its own, with undo: what host programs ask for, and what is the
// same for everybody. What a person writes and deletes stands in xVergoWriting.h.
#pragma once

#include "document/xVergoDocument.h"

#include <functional>

// Changes the current text by an operation on it, and the keys go there.
template <typename Operation>
int32_t Edit(xVergoDocument& ioDocument, Operation inOperation) {
    const xVergoUpdate update(ioDocument);
    ioDocument.GetPicturesInPage().Deselect();
    const int32_t result = inOperation(ioDocument.GetEngine());
    return result ? result : ioDocument.LayOutOrUndo();
}

// Rows of tables stay rows when a person asks. A program means what it says.
enum class xVergoAsker : uint8_t { kPerson, kProgram };

// Replacing the selection. All that the operation of InsertBy puts there is one insertion.
int32_t InsertBy(xVergoDocument& ioDocument, const std::function<int32_t(xVergoEngine&)>& inOperation);
int32_t InsertCharacters(xVergoDocument& ioDocument, std::u16string_view inText); // styled text
int32_t InsertNative(xVergoDocument& ioDocument, std::span<const uint8_t> inData,
                     bool inComputed = false); // exchange data, see xVergoExchange.h
int32_t InsertObject(xVergoDocument& ioDocument, const xVergoComputedObject& inObject);
int32_t InsertSoftHyphen(xVergoDocument& ioDocument);
void InsertBreak(xVergoDocument& ioDocument, uint16_t inTag); // in the body alone
int32_t DeleteSelection(xVergoDocument& ioDocument);          // a picture on a page, or text

// Formatting it.
int32_t ApplyProperty(xVergoDocument& ioDocument, int32_t inProperty, int32_t inValue);
struct xVergoSetting {
    int32_t id, value; // of a property
};
// All of them in one step, or none.
int32_t SetProperties(xVergoDocument& ioDocument, std::span<const xVergoSetting> inSettings);
std::optional<int32_t> ReadFontSize(const oldpack::VString& inTyped); // the nearest that there is; none for no size
int32_t ApplyStyleSheet(xVergoDocument& ioDocument, int16_t inID, xVergoAsker inAsker = xVergoAsker::kProgram);
int32_t SetBorders(xVergoDocument& ioDocument, bool inOn, bool inInside);
int32_t ChangeTabs(xVergoDocument& ioDocument, const xVergoTabs& inFrom, const xVergoTabs& inTo);

// The style sheets themselves.
int16_t AddStyleSheet(xVergoDocument& ioDocument, xVergoStyleSheet inStyleSheet, const oldpack::VString& inName);
bool ChangeStyleSheet(xVergoDocument& ioDocument, int16_t inID, xVergoStyleSheet inStyleSheet,
                      const oldpack::VString& inName, bool inUpdatesUsers);
void RemoveStyleSheet(xVergoDocument& ioDocument, int16_t inID); // and takes it away from its text
// Gives it again to all text that has it.
void UpdateStyleSheetUsers(xVergoDocument& ioDocument, int16_t inID, xVergoAsker inAsker = xVergoAsker::kProgram);
bool UsesPropertyValue(const xVergoDocument& inDocument, int32_t inID, int32_t inValue);

// Computed objects.
void FreezeObjects(xVergoDocument& ioDocument); // the selected ones, or all dates and expressions in all texts
void SetObjectDisplayModeAllAreas(xVergoDocument& ioDocument, bool inReferences);
void RecomputeExpressions(xVergoDocument& ioDocument);
void RefreshExpressions(xVergoDocument& ioDocument); // the same, but no method hears of it

// Links.
bool FollowHyperlink(xVergoDocument& ioDocument, const xVergoHyperlink& inLink); // true: it is marked as visited
