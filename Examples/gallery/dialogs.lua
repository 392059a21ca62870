-- Snapshots of the dialogs as users have them, over a letter. First argument: the folder.

local folder = arg[1]
local letter = NewOffscreenArea()
OpenDocumentFile(letter, "Examples/letter.rtf", "RTF ")
SetSelection(letter, 0, 40)

-- Each by its command. What it is given shows it at work.
local dialogs = {
    {751, function(dialog)
        dialog.chkBold = true
        dialog.rbSuperScript = true
        dialog.popTextColor = "Blue"
    end},
    {752},
    {753, function(dialog)
        dialog:click("butAdd")
        dialog:click("butAdd")
        dialog:click("arbDecimal")
    end},
    {754, function(dialog) dialog.chkAll = true end},
    {756, function(dialog)
        dialog.droNbColumns = 3
        dialog.VerticalSeparator = true
    end},
    {755},
    {724},
    {801},
    {105, function(dialog) dialog.ckbOppositePages = true end},
}

for _, entry in ipairs(dialogs) do
    local command, use = table.unpack(entry)
    host.answer(function(dialog)
        if use then use(dialog) end
        dialog:snapshot(folder .. "/" .. dialog.form .. ".png")
        return false
    end)
    CmdExecuteMenuCommand(letter, command)
end
