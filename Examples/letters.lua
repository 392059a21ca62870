-- Writes a letter to every customer of a small database: the text comes from an RTF file, the facts from the records.

local customers = host.table("Customers", {
    "Name alpha", "Street alpha", "City alpha", "Since date", "Orders integer", "Balance real",
})
if customers:select() == 0 then
    customers:add{Name = "Ada Wren", Street = "4 Harbour Row", City = "Whitby YO21 3PU",
                  Since = {day = 12, month = 3, year = 2019}, Orders = 7, Balance = 128.5}
    customers:add{Name = "Joaquín Ferrer", Street = "Carrer de Mar 18", City = "08003 Barcelona",
                  Since = {day = 1, month = 9, year = 2022}, Orders = 2, Balance = 41.95}
    customers:add{Name = "Łucja Nowak", Street = "ul. Długa 7/3", City = "31-147 Kraków",
                  Since = {day = 30, month = 11, year = 2024}, Orders = 15, Balance = 1204}
    customers:select()
end

-- Open the letter, which lies beside this program, and put a reference to the database where it names a field in brackets.
local letter = NewOffscreenArea()
OpenDocumentFile(letter, "letter.rtf", "RTF ")
if GetLastError(letter) ~= 0 then error("letter.rtf: " .. GetErrorText(GetLastError(letter))) end
local texts, numbers = {Balance = "###,##0.00"}, {Since = 5}
for name, field in pairs(customers.fields) do
    SetSelection(letter, 0, 0)
    while FindText(letter, "[" .. name .. "]", 0, 1) == 1 do
        InsertField(letter, customers.number, field, texts[name] or "", numbers[name] or 0, 0)
    end
end

-- One letter for each selected record.
local path = arg[1] or "letters.pdf"
host.printTo(path)
PrintMergeRecords(letter, customers.number, 0)
if GetLastError(letter) ~= 0 then error(GetErrorText(GetLastError(letter))) end
DeleteOffscreenArea(letter)

print(("%d letters are in %s"):format(customers:select(), path))
