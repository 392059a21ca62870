/*
 * Turns each .txt form of a folder into a PNG image of the same name, by opening and drawing its
 * dialog and saving the window's pixels.
 */
#include "Gallery.h"
#include "Host/dialogs/FormWindow.h"
#include "Platform/files/Files.h"

#include <cstdio>
#include <fstream>
#include <sstream>

// Every form as its dialog first has it, before anything was put into it.
bool DrawForms(const std::filesystem::path& inForms, const std::filesystem::path& inFolder) {
    std::filesystem::create_directories(inFolder);
    bool done = true;
    for (const auto& file : std::filesystem::directory_iterator(inForms)) {
        if (file.path().extension() != ".txt") continue;
        std::ostringstream text;
        text << std::ifstream(file.path()).rdbuf();
        try {
            host::FormWindow form(host::ReadForm(text.str()));
            form.Open({});
            form.Show();
            form.DrawNow();
            WritePNG(form.GetWindow()->GetPort(), inFolder / file.path().stem().concat(".png"));
        } catch (const std::exception& error) {
            // One bad form doesn't stop the others: it is named here, and the false result tells
            // the caller that some image may be lacking.
            std::fprintf(stderr, "%s: %s\n", file.path().c_str(), error.what());
            done = false;
        }
    }
    return done;
}
