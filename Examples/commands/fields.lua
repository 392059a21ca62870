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

-- What a letter shows may have to be found first. A method does that at event 9, for the current record.
local orders = host.table("Orders", {"Price real", "Pieces integer", "Letter_ blob"})
local form = host.form{areas = {letter = {0, 0, 600, 400}}, fields = {letter = "Orders.Letter"}}
function FindSum() variables.sum = orders:read().Price * orders:read().Pieces end
SetEventMethod(form.letter, 9, "FindSum")
for pieces = 2, 3 do
    orders:add{Price = 5, Pieces = pieces}
    InsertVariable(form.letter, "sum", "0", 0, 0)
end
for record, sum in ipairs{"10", "15"} do
    orders:read(record)
    RecomputeExpressions(form.letter)                       -- else it may show the sum of the order before
    assert(GetTextRange(form.letter, 0, 1) == sum)
end
form:close()
