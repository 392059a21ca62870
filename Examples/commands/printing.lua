-- Printing: parameters of page and printer, and one letter for each record of a table.
local path = os.tmpname()
local people = host.table("People", {"Name alpha"})
if people:select() == 0 then
    people:add{Name = "Ada Wren"}
    people:add{Name = "Joaquín Ferrer"}
    people:select()
end

local area = NewOffscreenArea()
CmdSetPrintParameter(area, 1, 842, 595, "")                 -- height and width of the paper, in points
CmdSetPrintParameter(area, 3, 90, 0, "")                    -- scale in percent
InsertText(area, "Dear ")
InsertField(area, people.number, people.fields.Name, "", 0, 0)

host.printTo(path)
PrintMergeRecords(area, people.number, 0)                   -- without a dialog
assert(GetLastError(area) == 0, GetErrorText(GetLastError(area)))
assert(host.readFile(path):find("^%%PDF"))
DeleteOffscreenArea(area)
os.remove(path)
