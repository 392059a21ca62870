// What users decide in dialogs for all documents. The plug-in's package keeps it.
#pragma once

#include "host/VPackage.h"

class xVergoPreferences {
public:
    virtual ~xVergoPreferences() = default;
    static xVergoPreferences& Current() { return dynamic_cast<xVergoPreferences&>(*oldpack::gPackage); }

    virtual bool AsksBeforeConverting() = 0;                   // documents of the older format
    virtual void StopAskingBeforeConverting() = 0;             // for good
    virtual void SaveSpellPreference(bool inSpellAsTyped) = 0; // for new documents, now and after the next start

    bool tellsOfRepairs = true; // of documents that were damaged, until a user has heard enough of it
};
