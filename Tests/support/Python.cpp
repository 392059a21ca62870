/*
 * Runs a Python program and returns what it prints as a stream to read values from; the program
 * goes through a temporary file, so its text needs no quoting.
 */
#include "support/Python.h"

#include "support/Folders.h"

#include <cstdio>
#include <memory>

std::istringstream RunPython(const std::string& inProgram) {
    const TemporaryFolder folder;
    WriteContents(folder.Path("program.py"), inProgram);
    const std::string command = "python3 '" + folder.Path("program.py") + "'";
    const std::unique_ptr<FILE, decltype(&pclose)> pipe(popen(command.c_str(), "r"), pclose);
    std::string output;
    char buffer[65536];
    while (const size_t read = fread(buffer, 1, sizeof buffer, pipe.get())) output.append(buffer, read);
    return std::istringstream(output);
}
