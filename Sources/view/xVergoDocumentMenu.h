// The menu that pops up at the pointer in a document. On a word that is marked as wrong it offers other words, too.
#pragma once

#include "document/xVergoDocument.h"
#include "views/VFrame.h"

// At a point of the desktop. What the user chooses is done when it returns.
void PopUpDocumentMenu(oldpack::VFrame& inView, xVergoDocument& ioDocument, const oldpack::VPoint& inWhere,
                       bool inOnPicture);
