// A document as it stands, kept in memory. What is computed in it keeps its values, whatever they depend on.
#pragma once

#include "document/xVergoDocument.h"

class xVergoSnapshot {
public:
    explicit xVergoSnapshot(xVergoDocument& inDocument);

    void Restore(xVergoDocument& ioDocument) const; // into any document; it keeps its file and loses its history

private:
    std::vector<uint8_t> fData;
    xVergoDocParams fParams;
    xVergoAreaNumber fArea; // being edited
    int32_t fAreaPage;
};
