// The marks of a ruler, read from the plug-in's resources when they are first drawn.
#pragma once

#include "graphics/VIcon.h"

#include <map>
#include <string>

namespace oldpack {
class VPainter;
}

class xVergoRulerIcons {
public:
    void Draw(oldpack::VPainter& ioPainter, const char* inName, double inX, int32_t inY);
    void DrawTab(oldpack::VPainter& ioPainter, uint8_t inKind, bool inIsGrey, double inX, int32_t inY);

private:
    std::map<std::string, oldpack::VIcon, std::less<>> fIcons;
};
