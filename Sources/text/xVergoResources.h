// The plug-in's own texts and data, which its resources number from a base.
#pragma once

#include "core/VString.h"

int16_t GetResourceBase();

// Lists of strings, by their distance from the base. Their entries count from 1; a missing one is empty.
enum xVergoStringList : int16_t {
    kUndoTexts = 4,
    kStatusTexts = 5,
    kAlertTexts = 6,
    kUnderlineNames = 9,
    kLabelTexts = 10,
    kStyleSheetTexts = 12,
    kAlignmentNames = 13,
    kUnitTexts = 14,
    kObjectTexts = 16,
    kProgressTexts = 19,
    kBulletNames = 21,
    kErrorTexts = 22,
    kDayNames = 118,
    kMonthNames = 119,
    kPageTexts = 126,
};
void GetPlugInText(int16_t inList, int32_t inItem, oldpack::VString& outText);
void ShowPlugInAlert(int32_t inItem);
void ShowPlugInError(int32_t inCode);   // what a result code means
bool AskPlugInQuestion(int32_t inItem); // of the alerts
