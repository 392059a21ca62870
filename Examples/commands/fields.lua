-- Fields: dates, page numbers, links, and what the host knows. They are computed anew when the document
-- opens, for each letter of a merge, and by RecomputeExpressions.
local area = NewOffscreenArea()
variables.customer = "Ada Wren"
InsertText(area, "To ")
InsertVariable(area, "customer", "", 0, 0)
InsertText(area, ", on ")
CmdInsertDateTime(area, 5, 0)                               -- a long date, without the time
InsertText(area, ", see ")
CmdInsertHyperlink(area, 1, 1, "https://example.com", "our page", 0)

variables.customer = "Joaquín Ferrer"
RecomputeExpressions(area)
assert(GetTextRange(area, 0, 4):find("^To Joaquín Ferrer"))  -- a field counts as one character

CmdSelectArea(area, 2)                                      -- the footer
InsertText(area, "Page ")
CmdInsertPageNumber(area, 0, 0)
CmdExecuteMenuCommand(area, 804)                            -- makes text of all fields
CmdSelectArea(area, 0)
assert(CmdCount(area, 4) == 0 and CmdCount(area, 8) == 0)
DeleteOffscreenArea(area)
