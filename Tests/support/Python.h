// What Python has to say: the output of a short program.
#pragma once

#include <sstream>
#include <string>

std::istringstream RunPython(const std::string& inProgram);
