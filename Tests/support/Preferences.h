// A folder that the stand-in host names as that of the preferences, as long as the object lives.
#pragma once

#include "Host/StandInHost.h"
#include "support/Folders.h"

struct Preferences {
    Preferences() {
        host::StandInHost& host = *host::StandInHost::Current();
        host.GetServices().Offer(kQoGetFolder, [this, &host](QoCallExBlock& block) {
            block.text = host.GetValues().NewText(platform::ToColonPath(folder.Ref()));
        });
    }

    TemporaryFolder folder;
};
