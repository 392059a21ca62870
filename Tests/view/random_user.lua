-- Somebody at two forms who does anything at all. act(seed) does one thing, always the same for a seed, and answers it
-- as a line of Lua.

local random = math.random
local function pick(list) return list[random(#list)] end
local function point(form) return random(0, form.width) .. ", " .. random(0, form.height) end
local function modifiers()
    return pick{"''", "''", "''", "'shift'", "'command'", "'option'", "'command shift'", "'control'"}
end

local layouts = {
    {width = 700, height = 450, areas = {letter = {0, 0, 700, 450}}, fields = {letter = "Letters.Letter"}},
    {width = 600, height = 500, areas = {letter = {10, 10, 590, 240}, notes = {10, 250, 590, 490}},
     fields = {letter = "Letters.Letter", notes = "Letters.Notes"}},
    {width = 500, height = 300, areas = {letter = {0, 0, 500, 250}, notes = {10, 260, 60, 290}}},
}
forms = {}
function open(number, layout)
    local setup = layouts[layout]
    form = host.form(setup)
    form.width, form.height, form.names = setup.width, setup.height, setup.areas.notes and {"letter", "notes"} or {"letter"}
    forms[number] = form
end

-- ---- Dialogs ----

local values = {"", "0", "1", "-1", "3,5", "999999", "x", "Teh", 0, 1, 2, true, false}
function answer(dialog)
    local names = {}
    pcall(function() -- a press that came with the last one may have closed it already
        for name in pairs(dialog) do
            if name ~= "condition" and name ~= "order" then names[#names + 1] = name end -- host programs write these
        end
    end)
    table.sort(names)
    for _ = 1, random(0, 5) do
        local name = pick(names)
        if name then
            pcall(function()
                if random(3) == 1 then dialog:click(name) else dialog[name] = pick(values) end
            end)
        end
    end
    if random(4) == 1 then pcall(function() dialog:click(random(0, 400), random(0, 300)) end) end
    return random(2) == 1
end

-- ---- What the host's methods do in the middle of it ----

local rude = {
    function() form:close() end,
    function(area) SetSelection(area, 0, 1000) end,
    function(area) InsertText(area, "from a method") end,
    function(area) CmdExecuteMenuCommand(area, pick{1, 3, 5, 6, 7, 101, 302, 303, 20}) end,
    function() letters:select() letters:read(random(3)) end,
    function() host.idle(10) end,
}
function onEvent(area, shift, option, command, event)
    if random(event == 13 and 30 or 6) == 1 then pcall(pick(rude), area) end
    return random(5) == 1
end

-- ---- What there is to do ----

local keys = {"return", "tab", "backspace", "delete", "escape", "enter", "home", "end", "pageup", "pagedown", "left",
              "right", "up", "down", "f1", "f5", "space"}
local letterKeys = {"a", "b", "c", "f", "i", "n", "p", "u", "v", "x", "y", "z", "0", "1", "+", "-"}
local texts = {"a", "word ", "Two words. ", " ", "Teh ", "\\n", "é", "(1)", "\\t", "שלום ", "سلام (", "😀"}
commands = {20, 20, 302, 303, 49}
for _, range in ipairs{{1, 10}, {31, 33}, {101, 110}, {139, 140}, {208, 224}, {302, 338}, {401, 415}, {501, 530},
                       {601, 730}, {751, 757}, {801, 807}, {1000, 1035}} do
    for number = range[1], range[2] do commands[#commands + 1] = number end
end
local function area() return "form." .. pick(form.names) end

local actions = {
    {8, function() return "form:click(" .. point(form) .. ", " .. modifiers() .. ")" end},
    {4, function()
        local where = point(form)
        return ("clicks(form.letter, %s, %s%s)"):format(where, where, pick{"", ", " .. where})
    end},
    {8, function() return ("form:drag(%s, %s, %s)"):format(point(form), point(form), modifiers()) end},
    {4, function() return ("clicks(form.letter, %s, %s)"):format(point(form), point(form)) end},
    {4, function() -- on bars and rulers
        local x, y = random(0, form.width), random(0, 130)
        return ("clicks(form.letter, %d, %d, %d, %d)"):format(x, y, x + random(0, 60), y + random(10, 250))
    end},
    {4, function() return ("form:wheel(%s, %d)"):format(point(form), random(-5, 5)) end},
    {10, function() return "form:type('" .. pick(texts) .. "')" end},
    {10, function() return ("form:key('%s', %s)"):format(pick(keys), modifiers()) end},
    {10, function() return ("form:key('%s', 'command%s')"):format(pick(letterKeys), pick{"", "", " shift"}) end},
    {16, function() return ("CmdExecuteMenuCommand(%s, %d)"):format(area(), pick(commands)) end},
    {3, function() return ("CmdSetDocumentProperty(%s, %d, %d)"):format(area(), random(1, 30), random(0, 3)) end},
    {2, function() return ("CmdSetOption(%s, 13, %d, '')"):format(area(), pick{25, 50, 90, 100, 133, 200, 400}) end},
    {3, function() return ("SetSelection(%s, %d, %d)"):format(area(), random(0, 50), random(0, 2000)) end},
    {2, function() -- splits the view
        local right, bottom = form.width - 8, form.height - 8
        return random(2) == 1 and ("form:drag(%d, 2, %d, %d)"):format(right, right, random(0, bottom))
            or ("form:drag(2, %d, %d, %d)"):format(bottom, random(0, right), bottom)
    end},
    {3, function() return ("resize(form.letter, %d, %d)"):format(random(60, 900), random(60, 700)) end},
    {3, function() return ("letters:select() letters:read(%d)"):format(random(3)) end},
    {1, function() return "letters:add{}" end},
    {1, function() return "form:close()" end},
    {2, function() return ("host.idle(%d)"):format(pick{1, 30, 200, 4000}) end},
    {1, function() return ("SetEventMethod(%s, %d, '%s')"):format(area(), random(-1, 14), pick{"onEvent", ""}) end},
    {1, function() return ("OpenDocumentFile(%s, example, 'RTF ')"):format(area()) end},
}
local total = 0
for _, action in ipairs(actions) do total = total + action[1] end

local function choose()
    local left = random(total)
    for _, action in ipairs(actions) do
        left = left - action[1]
        if left <= 0 then return action[2]() end
    end
end

function forEachArea(action)
    for _, form in pairs(forms) do
        for _, name in ipairs(form.names) do action(form[name]) end
    end
end

function act(seed)
    math.randomseed(seed)
    local number = random(2)
    if not forms[number] or not isOpen(forms[number].letter) then
        did = ("open(%d, %d)"):format(number, random(#layouts))
    else
        form = forms[number]
        did = ("form = forms[%d] "):format(number) .. choose()
    end
    if log then log:write(seed, " ", did, "\n") log:flush() end
    local done, problem = pcall(load(did))
    if not done and tostring(problem):find("could not be stored") then -- two forms have changed one record
        return forEachArea(function(area) SaveDocumentFile(area, kept, "") end)
    end
    if not done and not tostring(problem):find("the form is closed") then error(problem, 0) end
end

host.answer(answer)
letters = host.table("Letters", {"Letter_ blob", "Notes_ blob"})
for _ = 1, 3 do letters:add{} end
form:close()
open(1, 1)
