// PDF files that grow: what a program prints job by job becomes one document.
#pragma once

#include <string>
#include <string_view>

namespace platform {

// What puts the pages of a file that Cairo wrote behind those of another, once it stands at the other's end. The other
// stays as it is, and only the end of it is read, so that a job costs what it prints, however much is there. Empty for
// a file that is no PDF, and for one whose tables are compressed.
std::string AddPages(std::string_view inFile, std::string_view inAdded);

} // namespace platform
