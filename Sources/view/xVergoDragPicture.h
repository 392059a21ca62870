// What the mouse carries while selected text is dragged: as much of it as is easily seen past.
#pragma once

#include "Platform/drawing/Port.h"

class xVergoFrame;

std::unique_ptr<platform::Port> MakeDragPicture(const xVergoFrame& inView); // null without memory
