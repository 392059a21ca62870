// The clipboard that all programs of this machine share, and flavours as other programs know them.
#pragma once

#include "Platform/desktop/Clipboard.h"

#include <gtk/gtk.h>

namespace platform {

struct GtkRequest;

class GtkClipboardFlavours : public Clipboard {
public:
    GtkClipboardFlavours();
    ~GtkClipboardFlavours() override;
    void Clear() override;
    bool Put(uint32_t inType, std::span<const uint8_t> inData) override;
    void Promise(std::span<const uint32_t> inTypes, OfferedFlavours::Writer inWrite) override;
    void KeepPromises() override { fIsOffered ? fFlavours.KeepPromises() : fFlavours.Clear(); }
    bool Has(uint32_t inType) override;
    std::optional<std::vector<uint8_t>> Get(uint32_t inType) override;
    bool IsOffered() const { return fIsOffered; } // until another program copies something

private:
    void Offer();
    void Forget(); // what another program had
    bool IsThere(uint32_t inType);
    std::optional<std::vector<uint8_t>> Fetch(uint32_t inType);
    const std::vector<std::string>& GetPictureFiles();

    OfferedFlavours fFlavours;
    bool fIsOffered = false;
    int32_t fOwner = 0;                   // another one each time when another program has copied something
    std::shared_ptr<GtkRequest> fTargets; // of another program, once it was asked
    std::optional<std::vector<std::string>> fPictureFiles;
    gulong fOwnerSignal;
};

// Between flavours and the targets of other programs; several targets may stand for one flavour.
std::vector<std::string> GetTargets(uint32_t inType, bool inToGive);
std::vector<uint8_t> ToTarget(uint32_t inType, std::span<const uint8_t> inData, const std::string& inTarget);
std::vector<uint8_t> FromTarget(uint32_t inType, std::span<const uint8_t> inData, const std::string& inTarget);
uint32_t FindFlavour(const std::string& inTarget); // 0 for none

// Files come as the pictures in them, which then stand for all else that is known of them.
std::vector<std::string> FindPictureFiles(std::span<const uint8_t> inAddresses); // their paths
Flavours ReadPictureFiles(const std::vector<std::string>& inPaths);

// What another program is offered, and what it is given when it asks.
GtkTargetList* NewTargetList(const Flavours& inFlavours); // the caller's
void GiveFlavour(uint32_t inType, std::span<const uint8_t> inData, GtkSelectionData& ioSelection);

} // namespace platform
