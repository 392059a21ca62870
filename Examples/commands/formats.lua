-- Formats: fonts, colours, paragraphs and tab stops of what is selected.
local BOLD, SIZE, COLOUR, ALIGNMENT, LINE_SPACING, LEFT_INDENT = 0, 8, 9, 32, 33, 35

local area = NewOffscreenArea()
CmdSetDocumentProperty(area, 21, 0)                         -- lengths are centimetres from now on
InsertText(area, "Prices\rBread\t2.50\rOranges\t12.00")

SelectByKind(area, 2, 1, 1)
CmdSetTextFont(area, "Liberation Sans")
CmdSetTextProperty(area, BOLD, 1)
CmdSetTextProperty(area, SIZE, 18)
CmdSetTextProperty(area, COLOUR, 0x2A60B0)
CmdSetTextProperty(area, ALIGNMENT, 1)

SelectByKind(area, 2, 2, 3)
CmdSetTextProperty(area, LINE_SPACING, 1.5)
CmdSetTextProperty(area, LEFT_INDENT, 1)
CmdAddTab(area, 6, 4, ".")                                  -- a decimal stop, with dots on the way to it

SetSelection(area, 0, 100)
local size, same = CmdGetTextProperty(area, SIZE)
assert(same == 0)                                           -- there are two sizes
assert(GetLastError(area) == 0)
DeleteOffscreenArea(area)
