// Outside checks: what another program says, such as a few lines of Python.
#pragma once

#include <cstdint>
#include <sstream>
#include <string>
#include <vector>

std::string RunCommand(const std::string& inCommand);
std::istringstream RunPython(const std::string& inProgram);
std::vector<uint8_t> GetBytesFromPython(const std::string& inProgram); // which prints them in hexadecimal digits
