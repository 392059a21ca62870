-- The smallest host program: the plug-in is running, and its commands are functions.
local fonts = GetFontList()
print(("Hello from Vergo! There are %d fonts to write with, from %s to %s."):format(#fonts, fonts[1], fonts[#fonts]))

-- Commands that fail leave a code, and the plug-in knows what it means.
print(("If something goes wrong, it says so: %q"):format(GetErrorText(1022)))
