// The simple controls of bars: an icon that follows a value, a line of text, a key's light, a grip and a progress bar.
#pragma once

#include "controls/VControl.h"
#include "graphics/VIcon.h"

#include <map>

namespace oldpack {

// Shows the icon that is listed for the command's value; for a value that isn't, the one before.
class VIconControl : public VControl {
public:
    explicit VIconControl(VView* inParent, int32_t inCommand = 0) : VControl(inParent, inCommand) {}
    VIconControl(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand = 0); // an 'XICO'

    VFrame* Clone(VView& inParent, VPainter* inPainter) const override {
        return CloneAs<VIconControl>(inParent, inPainter);
    }
    void Draw(VPainter& ioPainter) override;

protected:
    void CopyFrom(const VFrame& inSource, VPainter* inPainter) override;

private:
    using Icons = std::map<int16_t, VIcon>; // by value

    const VIcon* GetIconForValue() const; // null for none

    std::shared_ptr<const Icons> fIcons;
    const VIcon* fIcon = nullptr; // one of these; null until a value is listed
};

// One line of text, in columns where it has tabs.
class VTextBox : public VControl {
public:
    explicit VTextBox(VView* inParent, int32_t inCommand = 0) : VControl(inParent, inCommand) {}
    VTextBox(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand = 0); // an 'XTXT'
    void SetHasFrame(bool inHas) { fHasFrame = inHas; }

    VFrame* Clone(VView& inParent, VPainter* inPainter) const override {
        return CloneAs<VTextBox>(inParent, inPainter);
    }
    void Draw(VPainter& ioPainter) override;

protected:
    void CopyFrom(const VFrame& inSource, VPainter* inPainter) override;

private:
    int32_t fColumnWidth = 0;
    bool fHasFrame = true;
};

// Its title is lit while a key is down or locked.
class VKeyListener : public VControl {
public:
    enum Watched : int32_t { kNoKey = 0, kCapsLock = -900, kClear = -899 };

    explicit VKeyListener(VView* inParent, Watched inKey = kNoKey) : VControl(inParent), fKey(inKey) {}
    VKeyListener(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand = 0); // an 'XKLI'

    VFrame* Clone(VView& inParent, VPainter* inPainter) const override {
        return CloneAs<VKeyListener>(inParent, inPainter);
    }
    void Draw(VPainter& ioPainter) override;
    void Idle(bool inPrepare) override;

protected:
    void CopyFrom(const VFrame& inSource, VPainter* inPainter) override;

private:
    bool IsKeyDown() const;

    int32_t fKey;
    bool fIsLit = false;
};

// A grip. A press on it is the business of the bar around it, which gets kGripPressed.
class VDragArea : public VControl {
public:
    explicit VDragArea(VView* inParent);

    VFrame* Clone(VView& inParent, VPainter* inPainter) const override {
        return CloneAs<VDragArea>(inParent, inPainter);
    }
    void Draw(VPainter& ioPainter) override;
    bool MouseDown(VClic& ioClick) override;
};

// A bar that fills, and what it is about. Its height is the caller's.
class VProgressIndicator : public VControl {
public:
    VProgressIndicator(VView* inParent, const VString& inLabel, int32_t inMaximum);

    void Advance(int32_t inBy); // drawn when it shows
    void Finish();
    VFrame* Clone(VView& inParent, VPainter* inPainter) const override;
    void Draw(VPainter& ioPainter) override;

private:
    void Fill(int32_t inWidth);

    VStr<255> fLabel;
    int32_t fMaximum;
    int32_t fCurrent = 0;
    int32_t fFilled = 0; // in pixels
};

} // namespace oldpack
