-- Pages: paper, margins, columns, headers, and where the caret stands.
local UNIT, COLUMNS, LEFT_MARGIN, WIDTH, HEIGHT = 21, 24, 29, 37, 38

local area = NewOffscreenArea()
CmdSetDocumentProperty(area, 1, 0)                          -- shows pages
for property, value in pairs{[UNIT] = 2, [WIDTH] = 595, [HEIGHT] = 842, [LEFT_MARGIN] = 60, [COLUMNS] = 2} do
    CmdSetDocumentProperty(area, property, value)
end
InsertText(area, ("The quick brown fox jumps over the lazy dog. "):rep(400))

CmdSelectPagePosition(area, 2, 1, 3, 1)                     -- page 2, first column, third line
local page, column, line = CmdGetCaretPosition(area)
assert(page == 2 and column == 1 and line == 3)
assert(CmdCount(area, 11) > 1)                              -- pages

CmdSelectArea(area, 1)                                      -- the header of all pages
InsertText(area, "Foxes and dogs")
CmdSelectArea(area, 0)
DeleteOffscreenArea(area)
