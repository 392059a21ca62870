// PDF files that grow: what a program prints job by job becomes one document.
#pragma once

#include <string>

namespace platform {

// Puts the pages of a file that Cairo wrote behind those of another. What the other has stays as it stands: the new
// pages are an update at its end, so that a job costs what it prints, however much is there. False, with nothing
// changed, for a file that is no PDF, and for one whose tables are compressed.
bool AddPages(std::string& ioFile, const std::string& inAdded);

} // namespace platform
