-- Letters to friends, each kept in its friend's record. On the left stand the names: click one to see the letter, or
-- type how it begins to look it up; Backspace takes a character back. Who comes from writing clicks once more, since the
-- first click into an area only gives it the keys. With --window it is a real form.

local friends = host.table("Friends", {"Name alpha", "Letter_ blob"}) -- the form's letter is kept in Letter_
local form = host.form{title = "Friends", width = 1000, height = 600,
                       areas = {names = {0, 0, 200, 600}, letter = {200, 0, 1000, 600}},
                       fields = {letter = "Friends.Letter"}}

if friends:select() == 0 then
    for _, name in ipairs{"Ada", "Grete", "Gustav", "Łucja"} do
        friends:add{Name = name} -- stores what the form shows of the record before
        InsertText(form.letter, "Dear " .. name .. ",\r\r")
    end
end

local KEY, METHOD, BACKSPACE, END = 0, 0, 8, 0x7FFFFFFF
local LISTED = 30 -- whoever looks for others types more of their name
local sought = ""

-- Lists the first friends whose names begin so, as links to a method, and shows the first one's letter.
local function list()
    SetSelection(form.names, 0, END)
    DeleteBackward(form.names)
    local count = friends:select("Name LIKE ?", sought .. "%")
    for record = 1, math.min(count, LISTED) do
        CmdInsertHyperlink(form.names, METHOD, 1, "ShowLetter", friends:read(record).Name, record)
        InsertText(form.names, "\r")
    end
    InsertText(form.names, "\r" .. sought)
    if count > 0 then friends:read(1) end
end

-- Somebody may have looked for other friends meanwhile, as in Print Merge, and others may have added some.
function ShowLetter(area, name, record)
    friends:select("Name LIKE ?", sought .. "%")
    if friends:read(record).Name ~= name then list() end
end

function LookUp(area, shift, option, command, event, key)
    if command == 1 then return utf8.char(key):find("^[QWqw]$") and 0 or 1 end -- Ctrl+Q and Ctrl+W close the form
    if key == BACKSPACE then
        sought = sought:sub(1, -2)
    elseif key >= 32 and key < 127 then
        sought = sought .. string.char(key)
    end
    list()
    return 1 -- the names themselves stay as they are
end

LockInterface(form.names, 1) -- no menus, bars and rulers
CmdSetOption(form.names, 0, 0, "") -- nothing that would have to be saved
SetEventMethod(form.names, KEY, "LookUp")
list()
if arg[1] then form:snapshot(arg[1]) end
