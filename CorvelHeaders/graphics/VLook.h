// Looks: how the interface's elements are drawn, and the colours, fonts and sizes that go with them. Views and controls
// name an element and a state and leave the rest to the look of their painter.
#pragma once

#include "core/VString.h"

namespace oldpack {

class VPainter;

enum VFontKind : int16_t {
    kMenuFont = 0,
    kSmallMenuFont,
    kControlFont,
    kSmallControlFont,
    kLabelFont,
    kSmallSystemFont,
    kApplicationFont,
    kSystemFont,
};

struct VLookFont {
    VStr<80> name;
    int16_t size = 9;
    bool bold = false, italic = false;
};

class VLookHandler : public VObject {
public:
    // False when the look leaves the element to the painter. The box is in the painter's coordinates; what inInfo means
    // depends on the element.
    virtual bool DrawElement(VPainter& ioPainter, int32_t inElement, int32_t inState, int32_t inLeft, int32_t inTop,
                             int32_t inWidth, int32_t inHeight, const VString* inLabel, intptr_t inInfo) = 0;
    virtual uint32_t GetColor(int32_t inIndex) const = 0;               // 0x00BBGGRR
    virtual bool GetFont(int16_t inKind, VLookFont& outFont) const = 0; // false when it has none of that kind
    virtual int32_t GetMetric(int32_t inCode) const = 0;
};

// The shared handlers, made when they are first asked for. Kinds outside 1 to 7 get the one of kind 6.
VLookHandler& GetLookHandler(int32_t inKind);
VLookHandler& GetHostLook();
void DeinitLooks();

} // namespace oldpack
