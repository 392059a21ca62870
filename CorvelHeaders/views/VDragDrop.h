// Data that the host drags over an area's frames and drops into them. A frame that takes drops says which ones
// (GetDragDropProperties), or decides by itself (CanAcceptDrop). It is then told of a drag over it (DragOver) until
// that leaves (DragLeft) or is dropped (ReceiveDrop).
#pragma once

#include "Interface/QoHost.h"
#include "graphics/VRect.h"
#include "system/VScrap.h"
#include "views/VFrame.h"

#include <vector>

namespace oldpack {

enum VDragActions : uint8_t { kMoveAction = 1, kCopyAction = 2 };

class VDragDropDragger;

// What a frame takes.
struct VDragDropProperties {
    bool CanAccept(const VDragDropDragger& inDrag) const;

    uint8_t actions = 0;                              // VDragActions; 0 takes nothing
    std::vector<VText> flavours{};                    // one of them has to be there
    int32_t left = 0, top = 0, right = 0, bottom = 0; // how far around the frame it still takes them
};

// The data of a drag. Flavours have names; those of the system have four characters.
class VDragScrap : public VScrap {
public:
    explicit VDragScrap(int32_t inScrap) : fScrap(inScrap) {} // the host's

    bool HasFlavour(const VString& inName) const;
    VBlockID GetFlavourData(const VString& inName) const; // a new block; 0 for none
    bool PutFlavourData(const VString& inName, const void* inData, uint32_t inSize);

    int32_t UpdateFlavors() override { return 0; }
    bool HasFlavor(VCode inType) override;
    VBlockID GetFlavorData(VCode inType) override;
    uint32_t GetFlavorSize(VCode inType) override;
    bool PutFlavor(VCode inType, const void* inData, uint32_t inSize) override;
    bool PromiseFlavors(std::span<const VCode> inTypes, Writer inWrite) override;

private:
    int32_t fScrap;
};

class VDragDropDragger {
public:
    explicit VDragDropDragger(int32_t inDrag); // the host's
    explicit VDragDropDragger(const QoDrag& inDrag) : VDragDropDragger(inDrag.drag) { fOrigin = inDrag; }

    int32_t GetDragRef() const { return fDrag; }
    VDragScrap& GetDragScrap() { return fScrap; }
    const VDragScrap& GetDragScrap() const { return fScrap; }
    uint8_t GetActions() const { return fActions; } // those that are allowed
    void SetAction(VDragActions inAction);          // what a drop will do
    VDragActions ChooseAction(); // does that: it moves, when that is allowed, and copies with the option or command key
    const QoDrag& GetDragOrigin() const { return fOrigin; }
    void Refuse() { fIsRefused = true; } // what was dropped came to nothing
    bool IsRefused() const { return fIsRefused; }

private:
    int32_t fDrag;
    VDragScrap fScrap;
    uint8_t fActions;
    QoDrag fOrigin;
    bool fIsRefused = false;
};

// Tells the frames of a tree what the host reports of a drag. Points are the root's.
class VDropTracker {
public:
    bool Move(VFrame& ioRoot, VDragDropDragger& ioDrag, const VPoint& inPoint); // whether a frame takes it there
    void Leave();
    void Drop(VFrame& ioRoot, VDragDropDragger& ioDrag, const VPoint& inPoint);

private:
    VFrameRef fOver;
};

} // namespace oldpack
