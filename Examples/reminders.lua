-- Reminds the readers of a small library of their books. A letter goes to each record of one table; what it lists and
-- reckons comes from another, computed anew for each letter.

local readers = host.table("Readers", {"Name alpha"})
local loans = host.table("Loans", {"Reader alpha", "Book alpha", "Weeks integer"}) -- over time
if readers:select() == 0 then
    for _, name in ipairs{"Ada Wren", "Joaquín Ferrer", "Łucja Nowak"} do readers:add{Name = name} end
    loans:add{Reader = "Ada Wren", Book = "Tides and Currents", Weeks = 3}
    loans:add{Reader = "Łucja Nowak", Book = "The Lighthouse Keepers", Weeks = 1}
    loans:add{Reader = "Ada Wren", Book = "Knots for Everyone", Weeks = 5}
end
local count = readers:select("Name IN (SELECT Reader FROM Loans)")

-- The letter refers to a field, a variable and an expression.
local letter = NewOffscreenArea()
InsertText(letter, "Dear ")
InsertField(letter, readers.number, readers.fields.Name, "", 0, 0)
InsertText(letter, ",\r\rwe miss these books:\r\r")
InsertVariable(letter, "books", "", 0, 0)
InsertText(letter, "\rPlease bring them back soon, and £")
InsertVariable(letter, "weeks * 0.20", "0.00", 0, 0)
InsertText(letter, " with them.\r\rYour library")

-- Is called before they are computed, when the letter's reader is the current one: for the body of the letter, text 0,
-- and for each header and footer.
local RECOMPUTING = 9
function FindBooks(area, shift, option, command, event, text)
    if text ~= 0 then return end
    variables.books, variables.weeks = "", 0
    for i = 1, loans:select("Reader = ?", readers:read().Name) do
        local loan = loans:read(i)
        variables.books = variables.books .. loan.Book .. "\r"
        variables.weeks = variables.weeks + loan.Weeks
    end
end
SetEventMethod(letter, RECOMPUTING, "FindBooks")

local path = arg[1] or "reminders.pdf"
host.printTo(path)
PrintMergeRecords(letter, readers.number, 0)
if GetLastError(letter) ~= 0 then error(GetErrorText(GetLastError(letter))) end
DeleteOffscreenArea(letter)
print(("%d reminders are in %s"):format(count, path))
