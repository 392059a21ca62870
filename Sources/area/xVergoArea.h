// What all areas with a document have in common, whatever base they have in the library. Commands find the document
// through it.
#pragma once

#include "area/xVergoMethod.h"

class xVergoDocument;

class xVergoArea {
public:
    virtual ~xVergoArea() = default;
    virtual xVergoDocument& GetDocument() = 0;

    xVergoMethods& GetMethods() { return fMethods; } // asked before those for all areas

private:
    xVergoMethods fMethods;
};
