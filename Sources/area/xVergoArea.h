// What all areas with a document have in common, whatever base they have in the library.
#pragma once

#include "area/xVergoMethod.h"
#include "document/xVergoDocumentHolder.h"

class xVergoArea : public xVergoDocumentHolder {
public:
    xVergoMethods& GetMethods() { return fMethods; } // asked before those for all areas

private:
    xVergoMethods fMethods;
};
