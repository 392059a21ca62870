// The desktop's own dialogs for files and colours, where a program is the user: host.answer gets a table that it
// changes.
//
//   {form="File", saving=, message=, name=, types={...}, type=1, path=nil}    path is the chosen file's
//   {form="Color", color=0x3366CC}                                            red, green and blue
//
// Answering false, or no path, cancels. On a real desktop a person answers them.
#pragma once

#include "Host/Language.h"

namespace host {

class SystemDialogs {
public:
    explicit SystemDialogs(Language& language);
    ~SystemDialogs();
    SystemDialogs(const SystemDialogs&) = delete;
    SystemDialogs& operator=(const SystemDialogs&) = delete;
};

} // namespace host
