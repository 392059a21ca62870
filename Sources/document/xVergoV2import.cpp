/*
 * Refuses any document with kWrongKind and reads nothing from the stream.
 */
#include "document/xVergoNativeFile.h"

int32_t xVergoV2import::Import(xVergoDocument&, oldpack::VStream&, bool) { return kWrongKind; }
