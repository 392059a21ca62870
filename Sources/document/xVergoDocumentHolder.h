// What has a document, as all areas but that of the form editor do.
#pragma once

#include "Interface/QoHost.h"

class xVergoDocument;

class xVergoDocumentHolder {
public:
    virtual ~xVergoDocumentHolder() = default;
    virtual xVergoDocument& GetDocument() = 0;
};

xVergoDocument* FindDocument(QoAreaRef inArea); // null: the area has gone, or has none
