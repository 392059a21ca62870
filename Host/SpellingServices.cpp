/*
 * Gives plug-ins a handle to look up the spelling functions, a session and the user's dictionary,
 * whose file is set before any service is offered.
 */
#include "Host/SpellingServices.h"

#include "Host/spelling/Library.h"
#include "Interface/QoSpelling.h"
#include "Platform/files/Files.h"

#include <dlfcn.h>

namespace host {

void OfferSpelling(Services& services) {
    spelling::SetUserDictionary(FindSystemFolder(platform::SystemFolder::kPreferences).Child(u"Words.txt").Path());
    services.Offer(kQoGetSpellingLibrary, [](QoCallExBlock& block) {
        // A null name opens the program itself, and one handle serves all calls.
        static void* const program = dlopen(nullptr, RTLD_LAZY); // with all that it was linked with
        block.pointer = program;
        block.param1 = spelling::OpenSession(block.param3);
        block.param2 = spelling::kUserDictionary;
    });
    services.Offer(kQoGetSpellingService,
                   [](QoCallExBlock& block) { *static_cast<QoSpellingService*>(block.pointer) = nullptr; });
}

} // namespace host
