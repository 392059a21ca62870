// Documents in files, and the host's variables that tell of them.
#include "commands/CommandFixture.h"

#include "Host/Areas.h"
#include "Platform/desktop/scripted/ScriptedDesktop.h"

// Scripts find the temporary folder in the global variable folder, and Choose decides beforehand
// what the file dialog will answer. An answer stays in force until the next call of Choose, so one
// call can serve several commands.
class FileCommandsTest : public CommandTest {
protected:
    FileCommandsTest() { Run("folder = [[" + preferences.folder.Ref().Path() + "]]"); }

    // What the user chooses next; nothing cancels.
    static void Choose(const platform::FileRef& inFile, const std::u16string& inType = {}) {
        auto& desktop = dynamic_cast<platform::ScriptedDesktop&>(platform::Desktop::Current());
        // The file and the type are captured by value, since the dialog asks long after Choose has
        // returned.
        desktop.AnswerFiles([=](const platform::FileQuestion& question) -> std::optional<platform::FileAnswer> {
            if (!inFile.IsSet()) return std::nullopt;
            // Types are found by the name the dialog shows. An empty or unknown name falls back to
            // the first type in the list.
            const auto type = std::ranges::find(question.types, inType, &platform::FileQuestion::Type::name);
            return platform::FileAnswer{inFile,
                                        type == question.types.end() ? 0 : size_t(type - question.types.begin())};
        });
    }
};

// A file is opened without naming its type, and the kind that comes back tells what was found:
// "QVR7" for a document saved with no type. The variable Document holds a path with colons, so for
// a.qvr its last six characters are ":a.qvr". It names the file even when opening fails; only OK
// drops to 0. A missing folder and an unknown type both give 1012 on saving.
TEST_F(FileCommandsTest, DocumentsAreWrittenAndRead) {
    Run(R"(
        InsertText(area, "Été\ttext")
        for _, case in ipairs{{"a.qvr", "", "QVR7"}, {"b.rtf", "RTF ", "RTF "}, {"c.txt", "ASCU", "ASCU"}} do
            local file = folder .. "/" .. case[1]
            SaveDocumentFile(area, file, case[2])
            expectCode(0)
            local other = NewOffscreenArea()
            local path, kind = OpenDocumentFile(other, file, "")
            expect(GetLastError(other), 0)
            expect(path, file)
            expect(kind, case[3])
            expect(variables.OK, 1)
            expect(variables.Document:sub(-#case[1] - 1), ":" .. case[1])
            expect(GetTextRange(other, 0, 99), "Été\ttext")
            DeleteOffscreenArea(other)
        end

        OpenDocumentFile(area, folder .. "/missing.qvr", "")
        expectCode(1051)
        expect(variables.OK, 0)
        expect(variables.Document:sub(-12), ":missing.qvr")
        for _, case in ipairs{{"/no/folder.qvr", ""}, {"/file", "XXXX"}} do
            SaveDocumentFile(area, folder .. case[1], case[2])
            expectCode(1012)
        end
        expect(GetTextRange(area, 0, 99), "Été\ttext")
    )");
}

TEST_F(FileCommandsTest, WithoutAPathTheUserChooses) {
    Choose(preferences.folder.File("chosen.rtf"), u"RTF Document");
    Run(R"(
        InsertText(area, "text")
        local path, kind = SaveDocumentFile(area, "", "")
        expectCode(0)
        expect(path:sub(-11), ":chosen.rtf")
        expect(host.readFile(folder .. "/chosen.rtf"):sub(1, 5), "{\\rtf")
        expect(kind, "RTF ")
    )");
    Choose(preferences.folder.File("chosen.rtf"));
    Run(R"(
        other = NewOffscreenArea()
        local path, kind = OpenDocumentFile(other, "", "")
        expect(kind, "RTF ")
        expect(path:sub(-11), ":chosen.rtf")
        expect(GetTextRange(other, 0, 99), "text")
    )");
    // Cancelling is no error: the path is empty, the code 0 and the text untouched. OK is set to 1
    // before each command, so a 0 afterwards was really written by it.
    Choose({});
    Run(R"(
        for _, command in ipairs{OpenDocumentFile, SaveDocumentFile} do
            variables.OK = 1
            expect(command(other, "", ""), "")
            expect(GetLastError(other), 0)
            expect(variables.OK, 0)
        end
        expect(GetTextRange(other, 0, 99), "text")
    )");
}

// Saving an area that lies in no field succeeds but stores nothing, so the document still counts
// as modified. An area called Body, on the other hand, stores into the field Body_ of its table,
// and that clears the flag.
TEST_F(FileCommandsTest, DocumentsAreStoredInTheFieldOfTheirArea) {
    Run(R"(
        letters = host.table("Stored Letters", {"Body_ blob"})
        letters:add{}
        InsertText(area, "text")
        SaveDocument(area) -- which lies in no field
        expectCode(0)
        expect(select(5, GetStatistics(area)), 1)
    )");
    const auto table = int16_t(std::stoi(host.GetLanguage().Evaluate("letters.number")));
    // The area has to outlive the scripts below, which know it only by its number.
    const host::Area bound(plugIn, host::Area::kForInput,
                           {.name = u"Body", .table = table, .bounds = {0, 0, 400, 300}});
    Run("area = " + std::to_string(bound.GetRef()));
    Run(R"(
        InsertText(area, "text")
        SaveDocument(area)
        expectCode(0)
        expect(select(5, GetStatistics(area)), 0)
        LoadDocumentData(area, letters:read().Body_.blob)
        expectCode(0)
        expect(GetTextRange(area, 0, 9), "text")
    )");
}
