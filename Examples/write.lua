-- Opens a letter in a window, ready to be written in. With --window it is a real one.

local form = host.form{title = "A letter", width = 1100, height = 820, areas = {letter = {0, 0, 1100, 820}}}
local letter = form.letter
OpenDocumentFile(letter, "letter.rtf", "RTF ")
CmdSetDocumentProperty(letter, 1, 0) -- pages, as they will be printed

local facts = {Name = "Ada Wren", Street = "4 Harbour Row", City = "Whitby YO21 3PU",
               Since = "12 March 2019", Orders = "7", Balance = "128.50"}
for name, fact in pairs(facts) do
    SetSelection(letter, 0, 0)
    while FindText(letter, "[" .. name .. "]", 0, 1) == 1 do InsertText(letter, fact) end
end
SetSelection(letter, 0, 0)
FindText(letter, "thank", 0, 1)

if arg[1] then form:snapshot(arg[1]) end
