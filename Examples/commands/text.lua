-- Text: writing, selecting, finding and counting. Characters are counted from 0, and a selection ends before its end.
local area = NewOffscreenArea()
InsertText(area, "Dear Ms Wren,\rthe ferry leaves at nine. The ferry is never late.")

SetSelection(area, 0, 4)
InsertText(area, "Good morning,")                           -- takes the place of what is selected
assert(GetTextRange(area, 0, 21) == "Good morning, Ms Wren")

SetSelection(area, 0, 0)
assert(CmdFind(area, "ferry", 1, 0, 0) == 1)                -- a whole word, in any case, to the end of the text
assert(GetSelectedText(area) == "ferry")
assert(CmdReplace(area, "ferry", "boat", 1, 0, 1, 1) == 2)  -- all of them

SelectByKind(area, 2, 2, 2)                                 -- paragraphs, from the second to the second
assert(GetSelectedText(area) == "the boat leaves at nine. The boat is never late.")
assert(CmdCount(area, 1) == 14 and CmdCount(area, 2) == 2)  -- words and paragraphs
DeleteOffscreenArea(area)
