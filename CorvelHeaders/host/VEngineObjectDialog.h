// Lets the user choose what a reference stands for, a field or a variable of the host, and how its value is shown.
#pragma once

namespace oldpack {

class VEngineObject;
class VFrame;

bool EditEngineObject(VFrame* inOwner, VEngineObject& ioObject); // false: cancelled, and nothing has changed

} // namespace oldpack
