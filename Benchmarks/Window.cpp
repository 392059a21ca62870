// Writing and reading in a window, as a person does: from a key or a page key to the changed pixels, with bars and
// rulers around the document. The desktop is the scripted one.
#include "Host/Forms.h"
#include "MeasuredDocument.h"
#include "Platform/desktop/scripted/ScriptedDesktop.h"
#include "Tests/support/Package.h"
#include "area/xVergoMain.h"
#include "area/xVergoPlugIn.h"
#include "document/xVergoEditing.h"

#include <benchmark/benchmark.h>

using oldpack::gPackage;
using platform::Desktop;
using platform::Event;

namespace {

class DocumentWindow {
public:
    explicit DocumentWindow(size_t inWords) {
        fHost.GetLanguage().Run("form = host.form{width=1100, height=820, areas={letter={0, 0, 1100, 820}}}");
        Sample sample(inWords);
        xVergoDocument& document = GetDocument();
        Edit(document, [&](xVergoEngine& text) {
            return text.Insert(sample.document.GetEngine().GetData(0, sample.document.GetEngine().GetDataSize()));
        });
        document.SetDisplayMode(xVergoDocParams::kPageView);
        const int32_t middle = document.GetEngine().GetNbChars() / 2;
        document.GetEngine().Select(middle, middle);
        Press(124); // right: brings the caret into sight
        fHost.GetLanguage().Run("host.idle(60)");
    }

    xVergoDocument& GetDocument() {
        const int32_t area = std::stoi(fHost.GetLanguage().Evaluate("form.letter"));
        return dynamic_cast<xVergoPlugIn&>(*gPackage->FindArea(area)).GetDocument();
    }

    void Press(uint8_t inKey, const char16_t* inText = u"") {
        auto& desktop = static_cast<platform::ScriptedDesktop&>(Desktop::Current());
        desktop.Post({.kind = Event::kKeyDown, .key = inKey, .text = inText});
        for (Event event; desktop.NextEvent(event, 0);) desktop.Dispatch(event);
    }

private:
    StartedLibrary fLibrary;
    host::StandInHost& fHost = *host::StandInHost::Current();
    host::PlugIn fPlugIn{fHost, EnterPackage};
    host::Forms fForms{fHost, fPlugIn};
};

// One word after the other, in the middle of the document.
void type_on_screen(benchmark::State& state) {
    DocumentWindow window{size_t(state.range(0))};
    int32_t typed = 0;
    for (auto _ : state) ++typed % 6 ? window.Press(14, u"e") : window.Press(49, u" ");
}
BENCHMARK(type_on_screen)->Arg(kWords / 100)->Arg(kWords)->Unit(benchmark::kMicrosecond);

void scroll_page(benchmark::State& state) {
    DocumentWindow window(kWords);
    constexpr uint8_t kPageUp = 116, kPageDown = 121;
    int32_t turned = 0;
    for (auto _ : state) window.Press(turned++ / 50 % 2 ? kPageUp : kPageDown);
}
BENCHMARK(scroll_page)->Unit(benchmark::kMicrosecond);

} // namespace
