-- Snapshots of the dialogs as users have them, over a letter. First argument: the folder.

local folder = arg[1]
local letter = NewOffscreenArea()
OpenDocumentFile(letter, "Examples/letter.rtf", "RTF ")
SetSelection(letter, 0, 40)

-- Each by its command. What it is given shows it at work; dialogs that it opens are drawn, too.
local dialogs = {
    {751, function(dialog)
        dialog.chkBold = true
        dialog.popTextColor = "Blue"
    end},
    {752, function(dialog)
        dialog.droBullet = "Square"
        dialog.vLeftIndent = 1
    end},
    {753, function(dialog)
        dialog:click("butAdd")
        dialog:click("butAdd")
        dialog.arbDecimal = true
    end},
    {754, function(dialog) dialog.chkAll = true end},
    {755, function(dialog)
        dialog:click("butNew")
        dialog.ListStyles = 2
        dialog:click("butEdit")
    end},
    {756, function(dialog)
        dialog.droNbColumns = 3
        dialog.VerticalSeparator = true
    end},
    {724},
    {801, function(dialog) dialog.vTitle = "Letter to a Customer" end},
    {105, function(dialog) dialog.ckbOppositePages = true end},
}
local nested = {
    vgNewStyle = function(dialog) dialog.rbChoice3 = true end,
    vgEditStyle = function(dialog)
        dialog.vStyleName = "Quotation"
        dialog.ckbUseTabulations = true
    end,
}

for _, entry in ipairs(dialogs) do
    local command, use = table.unpack(entry)
    local first
    host.answer(function(dialog)
        first = first or dialog.form
        if dialog.form == first then
            if use then use(dialog) end
        elseif nested[dialog.form] then
            nested[dialog.form](dialog)
        end
        dialog:snapshot(folder .. "/" .. dialog.form .. ".png")
        return dialog.form ~= first
    end)
    CmdExecuteMenuCommand(letter, command)
end
