-- Tables: a row is a paragraph. A tab leads to each cell, and one more to the rule behind it.
local area = NewOffscreenArea()
host.answer(function(dialog)                                -- accepts the dialog with these values
    dialog.vNumColumn, dialog.vNumLine = 3, 2
end)
CmdExecuteMenuCommand(area, 408)                            -- Table
host.answer(nil)
assert(GetTextRange(area, 0, 7) == ("\t"):rep(6) .. "\r")
for line, cells in ipairs{{"Month", "Ships", "Tonnes"}, {"July", "148", "12840.5"}} do
    SelectByKind(area, 2, line, line)
    local first, last = GetSelection(area)
    SetSelection(area, first, last - 1)                     -- without its return, which keeps the row's looks
    InsertText(area, "\t" .. table.concat(cells, "\t\t") .. "\t")
end
assert(GetTextRange(area, 0, 23) == "\tMonth\t\tShips\t\tTonnes\t\r")
DeleteOffscreenArea(area)
