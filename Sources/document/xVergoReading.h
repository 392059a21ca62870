// Reading another document in place of the one that is open. All do it through here, whatever they read: files, records
// of the host, templates, data of host programs.
//
//     const int32_t result = ReadContents(document, [&] { return reader.Read(document); });
//
// The reader finds an empty document. What is there afterwards follows from its result: when the user stopped it, or
// the data are of another kind, the document is as it was before; when they are damaged, an empty one stands in for
// them.
#pragma once

#include "document/xVergoDocument.h"

#include <functional>

enum class xVergoRemains : uint8_t {
    kWhatWasRead,
    kDocumentBefore, // untouched, with its file and history
    kStandIn,        // an empty one, tied to no file; see xVergoFiling
};
xVergoRemains GetRemains(int32_t inResult);

int32_t ReadContents(xVergoDocument& ioDocument, const std::function<int32_t()>& inRead,
                     xVergoRemains inOfDamaged = xVergoRemains::kStandIn); // kDocumentBefore keeps that, too
