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
    kBorderStyleNames = 18,
    kProgressTexts = 19,
    kBulletNames = 21,
    kErrorTexts = 22,
    kDayNames = 118,
    kMonthNames = 119,
    kPageTexts = 126,
};
void GetPlugInText(int16_t inList, int32_t inItem, oldpack::VString& outText);

// Of kLabelTexts.
enum xVergoLabel : int32_t {
    kCharacterSampleLabel = 1,
    kParagraphSampleLabel,
    kNotLabel,
    kNoBorderLabel,
    kColonLabel,
    kCommaLabel,
    kSmallCapitalsLabel,
    kAllCapitalsLabel,
    kSuperscriptLabel,
    kSubscriptLabel,
    kPageBreakLabel = 13,
    kColumnBreakLabel,
    kTabStopLabel,
    kLeaderLabel,
    kManyReplacedLabel, // behind their number
    kCharactersLabel,
    kParagraphsLabel,
    kTabStopsLabel,
    kUntitledLabel,
    kOpenInWindowLabel = 23,
    kReturnToFormLabel,
    kNoDateLabel,
    kNoTimeLabel,
    kPageNumberLabel,
    kCaptionLabel,
    kBeforeShortcutLabel = 30,
    kBehindShortcutLabel,
    kFreezeSelectedLabel = 33,
    kFreezeAllLabel,
    kTemplatesLabel,
    kOtherLabel,
    kAsTextLabel,
    kOneReplacedLabel,
};

// Of kProgressTexts: what takes long.
enum xVergoProgressText : int32_t {
    kLayoutProgress = 1,
    kSavingProgress = 3,
    kReadingPageProgress,
    kReadingRTFProgress = 6,
    kWritingRTFProgress,
    kReadingOldDocumentProgress,
    kReadingTextProgress,
    kWritingTextProgress,
    kConvertingProgress,
    kPrintingProgress,
    kReplacingProgress,
    kSpellingProgress,
};

// Of kAlertTexts.
enum xVergoAlert : int32_t {
    kNoMemoryAlert = 1,
    kHistoryLostAlert,
    kSpellingFinishedAlert,
    kNotOpenedAlert = 7,
    kDamagedAlert,
    kWrongKindAlert,
    kNoRecordsAlert,
    kTemplateNotSavedAlert,
    kColumnsTooWideAlert,
    kReplaceTemplateQuestion,
    kHostTooOldAlert,
    kAreasClosedAlert = 16,
    kResourcesTooNewAlert,
    kStackAlert,
    kPasswordAlert = 21,
    kObjectsLeftOutAlert = 24, // this one and the next three follow a number
    kPicturesNotFoundAlert,
    kPicturesNotStoredAlert,
    kMetafilesAlert,
    kUnknownVersionAlert,
    kNoDictionaryAlert,
    kNotLearnedAlert,
    kStyleSheetNameAlert,
    kInformationTooLongAlert,
    kNoSuchPagesAlert,
    kRecordChangedAlert,
    kFileChangedAlert,
    kRecordNotWrittenAlert,
    kNoFaultsAlert,
    kRecordNotReadAlert,
    kRecordKeptAlert,
};
void ShowPlugInAlert(xVergoAlert inAlert);
bool AskPlugInQuestion(xVergoAlert inQuestion);
void ShowPlugInError(int32_t inCode); // what a result code means
