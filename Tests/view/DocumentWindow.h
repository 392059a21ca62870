// A form with one document, in a window of the scripted desktop. Host programs use it as a person would:
//
//     DocumentWindow window;
//     window.Run("form:type('Dear Ada')");
//     EXPECT_EQ(window.GetText(), "Dear Ada");
//
// Whatever happens, the window has to show what it would show if all of it were drawn anew: ghosts of a caret, and what
// somebody forgot to draw, fail the test.
#pragma once

#include "Host/Forms.h"
#include "area/xVergoMain.h"
#include "area/xVergoPlugIn.h"
#include "support/Pixels.h"
#include "support/Preferences.h"

// The window is as if all of it had been drawn anew; else the test fails, says after what, and leaves both pictures,
// shown.png and drawn.png, beside the tests.
void CheckPixels(platform::Window& inWindow, const std::string& inAfter);

std::string ReadPixels(const platform::Port& inPort); // all of them, to compare

class DocumentWindow {
public:
    explicit DocumentWindow(const std::string& inForm = "{width=600, height=400, areas={letter={0, 0, 600, 400}}}");

    void Run(const std::string& inProgram); // each line is looked at
    std::string Evaluate(const std::string& inExpression) { return host.GetLanguage().Evaluate(inExpression); }

    xVergoPlugIn* FindArea(const char* inName = "letter"); // null when it is closed
    xVergoDocument& GetDocument(const char* inName = "letter") { return FindArea(inName)->GetDocument(); }
    std::string GetText(const char* inName = "letter");

    platform::Window& GetWindow();
    void Resize(int32_t inWidth, int32_t inHeight); // by its user: the form hears of it with the next events
    std::string GetPixels();                        // all of them

    host::StandInHost& host = *host::StandInHost::Current();

private:
    Preferences fPreferences;
    host::PlugIn fPlugIn;
    host::Forms fForms{host, fPlugIn};
};
