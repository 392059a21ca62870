-- The smallest host program: the plug-in is running, and its commands are functions.
local fonts = GetFontList()
print(("Hello from Vergo! There are %d fonts to write with, from %s to %s."):format(#fonts, fonts[1], fonts[#fonts]))

-- A document needs no window. This one gets the date, and then keeps it as text.
local note = NewOffscreenArea()
CmdInsertDateTime(note, 3, 0)
CmdExecuteMenuCommand(note, 804)
print("Today it writes: " .. GetTextRange(note, 0, 100))
DeleteOffscreenArea(note)

-- Commands that fail leave a code, and the plug-in knows what it means.
print(("If something goes wrong, it says so: %q"):format(GetErrorText(1022)))
