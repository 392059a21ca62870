-- Spelling: an option checks it, and marks what is wrong.
local area = NewOffscreenArea()
CmdSetOption(area, 7, 1, "Minutes")                         -- a title, with its text
assert(select(2, CmdGetOption(area, 7)) == "Minutes")

CmdSetDocumentProperty(area, 23, 1033)                      -- the text is American English
InsertText(area, "We recieved your letter.")
CmdSetOption(area, 16, 1, "")                               -- checks the spelling
SetSelection(area, 3, 11)
assert(CmdGetTextProperty(area, 17) == 1)                   -- "recieved" is marked
CmdExecuteMenuCommand(area, 1013)                           -- ignores it
assert(CmdGetTextProperty(area, 17) == 0)
DeleteOffscreenArea(area)
