// Opening and saving documents: by the kind of a file, through dialogs, and as templates of areas.
//
// Saving never costs the old file: it is replaced when the new one is complete. What is left when a document could not
// be read says xVergoReading.h.
#pragma once

#include "document/xVergoEditing.h"

// Takes the file when that is read or written. The kind may be known by the file's content alone, and is answered.
int32_t ImportDocumentFile(xVergoDocument& ioDocument, std::unique_ptr<oldpack::VFile> inFile, oldpack::VCode& ioKind,
                           oldpack::VString& ioWarnings);
int32_t SaveDocumentAs(xVergoDocument& ioDocument, std::unique_ptr<oldpack::VFile> inFile, oldpack::VCode inKind);

// Writes a file, which takes the place of an old one when all went well. Answers kDone, what the function answered, or
// kNotWritten.
int32_t WriteFile(oldpack::VFile& ioFile, const std::function<int32_t(oldpack::VStream&)>& inWrite);

// For the area that shows the document: these ask the user, and tell what went wrong.
void OpenDocumentFile(xVergoDocument& ioDocument, std::unique_ptr<oldpack::VFile> inFile, oldpack::VCode inKind,
                      xVergoAsker inAsker = xVergoAsker::kProgram);
void OpenDocumentWithDialog(xVergoDocument& ioDocument, xVergoAsker inAsker = xVergoAsker::kProgram);
void ReportOpening(xVergoDocument& ioDocument, int32_t inResult, const oldpack::VString& inWarnings = oldpack::VText());
enum class xVergoSaved : uint8_t { kYes, kCancelled, kFailed };
xVergoSaved SaveDocument(xVergoDocument& ioDocument);
std::unique_ptr<oldpack::VFile> ChooseFileToSave(const xVergoDocument& inDocument, oldpack::VCode& outKind);
xVergoSaved SaveAsDialog(xVergoDocument& ioDocument);
int32_t OpenTemplate(xVergoDocument& ioDocument);
bool SaveAsTemplate(xVergoDocument& ioDocument);

// The style sheets of another document.
int32_t ImportStyleSheets(xVergoDocument& ioDocument, oldpack::VStream& ioStream);
void ImportStyleSheetsFromFile(xVergoDocument& ioDocument);

// The first page, or blank paper.
std::unique_ptr<oldpack::VValue> MakeFirstPagePicture(xVergoDocument& ioDocument, bool inDrawFirstPage);
