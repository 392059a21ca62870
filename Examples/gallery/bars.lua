-- The bars around a document, as pictures in a folder: bars.lua FOLDER. They stay as they are left here; the Makefile
-- lends settings of their own.
local folder = arg[1]

local function show(name, width, height, change)
    local form = host.form{title = name, width = width, height = height, areas = {letter = {0, 0, width, height}}}
    host.idle(10)
    InsertText(form.letter, "Dear Ada, this is how the bars look.")
    SetSelection(form.letter, 0, 8)
    if change then change(form) end
    host.idle(10)
    form:snapshot(folder .. "/" .. name .. ".png")
    form:close()
end

show("bars", 860, 300)
show("bars in a narrow window", 400, 300)
show("bars, locked", 860, 300, function(form) CmdSetLocked(form.letter, 1) end)
show("bars, all", 860, 300, function(form)
    for _, bar in ipairs{333, 334} do CmdExecuteMenuCommand(form.letter, bar) end
end)
show("bars on the sides", 860, 500, function(form)
    form:drag(6, 72, 3, 300)
    form:drag(6, 42, 858, 200)
end)
show("menus on the side", 860, 500, function(form) form:drag(6, 12, 3, 150) end)
