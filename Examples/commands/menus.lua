-- Menus: running what they offer, and taking part in what the user does.
local area = NewOffscreenArea()
InsertText(area, "bold")
SetSelection(area, 0, 4)
CmdExecuteMenuCommand(area, 502)                            -- Bold
assert(CmdGetMenuCommandInfo(area, 502) == 1)               -- is on
ExecuteAction(area, 402)                                    -- the same command, by its action number
assert(CmdGetTextProperty(area, 0) == 0)

CmdEnableMenuCommand(area, 108, 1)                          -- nobody prints
assert(select(4, CmdGetMenuCommandInfo(area, 108)) == 0)

-- Methods are functions of the program. This one hears of every event of the area.
local events = {}
function OnEvent(area, shift, option, command, event, value)
    events[#events + 1] = event
    return 0                                                -- 1 would keep the plug-in from acting on it
end
SetEventMethod(area, -1, "OnEvent")
RecomputeExpressions(area)
assert(events[1] == 9)

-- And this one of every error.
function OnError(area, code, text) message = text end
SetErrorMethod("OnError")
CmdSetTextProperty(area, 8, 1000)
assert(message == GetErrorText(1076))
DeleteOffscreenArea(area)
