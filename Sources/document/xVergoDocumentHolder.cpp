/*
 * Finds an area's document through the package, by a cast that fails with null.
 */
#include "document/xVergoDocumentHolder.h"

#include "host/VPackage.h"

xVergoDocument* FindDocument(QoAreaRef inArea) {
    // Without a package, as before it is set up or after it has gone, there are no areas to ask.
    auto* holder =
        oldpack::gPackage ? dynamic_cast<xVergoDocumentHolder*>(oldpack::gPackage->FindArea(inArea)) : nullptr;
    return holder ? &holder->GetDocument() : nullptr;
}
