// Outside checks: what another program says, such as a few lines of Python.
#pragma once

#include <sstream>
#include <string>

std::string RunCommand(const std::string& inCommand);
std::istringstream RunPython(const std::string& inProgram);
