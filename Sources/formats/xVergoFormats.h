// The formats of other programs that documents are read from and written to.
#pragma once

void AddFormats(); // once, before documents are opened and saved
