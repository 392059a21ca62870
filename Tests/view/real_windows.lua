-- Two letters in real windows, whose user is xdotool. It also gives the keys to what is clicked, as a window manager does.
local function open(name)
    local records = host.table(name, {"Letter_ blob"})
    records:add{}
    return host.form{title = name, width = 400, height = 300, areas = {letter = {0, 0, 400, 300}},
                     fields = {letter = name .. ".Letter"}}.letter
end
if arg[1] then -- the other program, which tells there what it still has
    local letter = open "Other"
    InsertText(letter, "taken")
    SetSelection(letter, 0, 5)
    while true do host.writeFile(arg[1], GetTextRange(letter, 0, 99)) host.idle(1) end
end
local first, second = open "First", open "Second"

local function texts() return GetTextRange(first, 0, 99) .. "|" .. GetTextRange(second, 0, 99) end

-- What somebody does, one thing after the other, and what the letters hold then.
local function expect(done, wanted)
    os.execute("(for each in " .. done .. "; do xdotool $each; done) >/dev/null &")
    for _ = 1, 3000 do
        if texts() == wanted then return end
        host.idle(1)
    end
    error("after " .. done .. ": " .. texts())
end

expect([["search --name ^First$ windowfocus --sync mousemove --window %1 10 200" "click 1" "type one"]], "one|")
expect([["key ctrl+f" "search --sync --onlyvisible --name ^Find$" "key Escape" "type two"]], "onetwo|") -- a dialog

os.execute("setxkbmap il,fr") -- Ctrl+A lies where the French keyboard has it
expect([["keydown 37 key 24 keyup 37 key 38"]], "ש|")
os.execute("setxkbmap us")

-- Text that is dragged from another program is copied.
local told, process = os.tmpname(), "/proc/" .. io.open("/proc/self/stat"):read("n") .. "/exe"
os.execute(process .. " --window '" .. arg[0] .. "' " .. told .. " &")
while host.readFile(told) ~= "taken" do host.idle(1) end
expect([["search --name ^First$ windowmove --sync %1 500 0" ]] ..
       [["search --sync --onlyvisible --name ^Other$ windowmove --sync %1 0 0 mousemove 40 120 mousedown 1" ]] ..
       [["sleep .5 mousemove 60 130" "sleep .5 mousemove 600 200" "sleep .5 mousemove 600 199" "sleep .5 mouseup 1"]],
       "takenש|")
host.idle(30)
assert(host.readFile(told) == "taken")

-- Documents that no record keeps. Whoever is asked about them may stay.
local form = host.form{title = "Third", width = 400, height = 300, areas = {letter = {0, 0, 400, 300}}}
local asked = 0
host.answer(function(dialog)
    asked = asked + 1
    if asked < 3 then return false end
    dialog:click("butNo")
end)
os.execute("xdotool search --name ^Third$ windowfocus --sync mousemove --window %1 10 200 click 1 type x")
while GetTextRange(form.letter, 0, 99) == "" do host.idle(1) end
os.exit(1)
assert(asked == 1)
os.execute("kill " .. io.open("/proc/self/stat"):read("n"))
host.idle(1)
assert(asked == 2)
os.exit()
