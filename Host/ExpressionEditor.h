// The dialog in which users write the expressions that documents show. It lists the variables, and shows what an
// expression comes to.
#pragma once

#include "Host/Dialogs.h"

namespace host {

void OfferExpressionEditor(Services& services, Values& values, Language& language, Dialogs& dialogs);

} // namespace host
