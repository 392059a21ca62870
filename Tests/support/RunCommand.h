// Outside checks: what another program says, such as a few lines of Python.
#pragma once

#include <cstdio>
#include <memory>
#include <string>

inline std::string RunCommand(const std::string& inCommand) {
    std::unique_ptr<FILE, int (*)(FILE*)> pipe(popen(inCommand.c_str(), "r"), pclose);
    std::string output;
    for (int c; (c = std::fgetc(pipe.get())) != EOF;) output += char(c);
    return output;
}

// The script must not contain a single quote.
inline std::string RunPython(const std::string& inScript) { return RunCommand("python3 -c '" + inScript + "'"); }
