-- The smallest host program: the plug-in is running, and its commands are functions.
local fonts = GetFontList()
print(("Hello from Vergo! There are %d fonts to write with, from %s to %s."):format(#fonts, fonts[1], fonts[#fonts]))
