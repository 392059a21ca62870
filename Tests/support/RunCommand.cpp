/*
 * Runs shell commands and returns what they write to standard output. Python programs go through a
 * temporary file, which spares quoting them for the shell.
 */
#include "support/RunCommand.h"

#include "support/Folders.h"

#include <cstdio>
#include <memory>

std::string RunCommand(const std::string& inCommand) {
    const std::unique_ptr<FILE, int (*)(FILE*)> pipe(popen(inCommand.c_str(), "r"), pclose);
    std::string output;
    char buffer[65536];
    while (const size_t read = fread(buffer, 1, sizeof buffer, pipe.get())) output.append(buffer, read);
    return output;
}

std::istringstream RunPython(const std::string& inProgram) {
    const TemporaryFolder folder;
    WriteContents(folder.Path("program.py"), inProgram);
    // The system's own, which has the modules that packages.sh installs.
    return std::istringstream(RunCommand("/usr/bin/python3 '" + folder.Path("program.py") + "'"));
}

std::vector<uint8_t> GetBytesFromPython(const std::string& inProgram) {
    std::string digits;
    // Reads up to the first white space, so the digits must come in one piece.
    RunPython(inProgram) >> digits;
    std::vector<uint8_t> bytes;
    // Two digits make a byte: 0aff gives 10 and 255. An odd digit at the end is dropped.
    for (size_t i = 0; i + 1 < digits.size(); i += 2)
        bytes.push_back(uint8_t(std::stoi(digits.substr(i, 2), nullptr, 16)));
    return bytes;
}
