-- Files: opening, saving in other formats, and documents as data that a program keeps.
local path = os.tmpname()
local area = NewOffscreenArea()
InsertText(area, "Grüße aus Kraków")

SaveDocumentFile(area, path, "RTF ")
assert(GetLastError(area) == 0, GetErrorText(GetLastError(area)))
assert(host.readFile(path):find("{\\rtf", 1, true))

local document = CmdSaveToHandle(area, 1)                   -- from now on it counts as saved
assert(CmdGetOption(area, 3) == 0)                          -- not changed
SetSelection(area, 0, 100)
CmdDeleteSelection(area)
CmdLoadFromHandle(area, document)
assert(GetTextRange(area, 0, 100) == "Grüße aus Kraków")

local other = NewOffscreenArea()
OpenDocumentFile(other, path, "")                           -- without a kind the plug-in looks what it is
assert(GetLastError(other) == 0, GetErrorText(GetLastError(other)))
assert(GetTextRange(other, 0, 100) == "Grüße aus Kraków")
DeleteOffscreenArea(other)
DeleteOffscreenArea(area)
os.remove(path)
