// The document of half a million words as a PDF file, from its lines on; and the same glyphs, with the text that they
// stand for, through bare Cairo. Then photos, and a page in a window.
#include "MeasuredDocument.h"
#include "Platform/desktop/PrintJob.h"
#include "Platform/drawing/Pictures.h"
#include "Platform/text/FontFaces.h"
#include "Platform/text/TextLayout.h"
#include "Platform/text/Unicode.h"
#include "document/xVergoPageDrawing.h"
#include "formats/xVergoFormatPictures.h"
#include "graphics/VPainter.h"
#include "text/xVergoTextPictures.h"

#include <benchmark/benchmark.h>
#include <cairo-pdf.h>

namespace {

// Compares printing through the document with what Cairo alone needs for the same text, and times
// photos and drawing on a screen besides. For print_floor, PrintPage draws into a TextPort, which
// stores the glyphs of a page as a list of Calls; the loop then replays these lists into a PDF
// surface, without the document. print_pdf takes the whole way through PrintPDF with as many
// words, so the difference between the two is the cost of the program's own drawing.
constexpr double kWidth = 595, kHeight = 842;

void print_pdf(benchmark::State& state) {
    Sample sample(kWords);
    // print_floor and print_photos write to the same path. They run one after the other, and each
    // deletes the file when it is done.
    const platform::FileRef file("/tmp/vergo-bench.pdf");
    state.counters["pages"] = sample.document.GetPages().GetPageCount(); // which breaks the lines
    for (auto _ : state)
        if (!PrintPDF(sample.document, file)) state.SkipWithError("not printed");
    platform::DeleteFile(file);
}
BENCHMARK(print_pdf)->Unit(benchmark::kMillisecond);

// What Cairo is given at once: text that goes on in one face and size.
struct Call {
    // Not owned. It has to stay valid until the last replay, which in print_floor comes after the
    // Sample has gone.
    cairo_font_face_t* face;
    double size;
    // In UTF-8. The clusters divide it among the glyphs: their byte counts add up to its size and
    // their glyph counts to the number of glyphs, as Cairo requires.
    std::string text;
    std::vector<cairo_glyph_t> glyphs;
    std::vector<cairo_text_cluster_t> clusters;
};

// Keeps the text that is drawn, and nothing else.
class TextPort : public platform::Port {
public:
    std::vector<Call> calls;

    // The clip is the whole page, so that no text falls outside it.
    TextPort() { fClip = platform::Region(Bounds()); }
    platform::PortKind Kind() const override { return platform::PortKind::kPrinter; }
    platform::Rect Bounds() const override { return {0, 0, int32_t(kWidth), int32_t(kHeight)}; }
    // Adds the run to the last Call if face and size are the same, and begins a new Call
    // otherwise. Colour, transfer mode and the last two values are not kept, so a change of colour
    // does not split a Call.
    void DrawGlyphs(const platform::GlyphRun& inRun, double inX, double inY, platform::Color, platform::Transfer,
                    double, double) override {
        const auto glyphs = inRun.Glyphs();
        if (glyphs.empty()) return;
        cairo_font_face_t* face = inRun.Parts().front().face->drawing;
        const double size = inRun.GetFont().Size();
        if (calls.empty() || calls.back().face != face || calls.back().size != size)
            calls.push_back({face, size, {}, {}, {}});
        Call& call = calls.back();
        for (size_t i = 0; i < glyphs.size(); i++) {
            const size_t begin = glyphs[i].character;
            // A glyph stands for the text from its character up to that of the next glyph, or to
            // the end of the run. If "office" is drawn with a ligature, its glyphs are at 0, 1, 4
            // and 5, and the second gets the 3 characters "ffi". This counts on characters that do
            // not go down within a run.
            const size_t end = i + 1 < glyphs.size() ? glyphs[i + 1].character : inRun.Length();
            const std::string text = platform::ToUTF8(inRun.Text().substr(begin, end - begin));
            call.text += text;
            // Cairo counts bytes here, not characters: "é" makes a cluster of 2 bytes and 1 glyph.
            // Where two glyphs share a character, the first gets 0 bytes, which Cairo allows.
            call.clusters.push_back({int(text.size()), 1});
            // Stored with the place of the run added, so the glyphs of several runs can go out in
            // one call.
            call.glyphs.push_back({glyphs[i].index, inX + glyphs[i].x, inY + glyphs[i].y});
        }
    }

    using Ink = platform::Ink;
    using Rect = platform::Rect;
    using Point = platform::Point;
    using Points = std::span<const Point>;
    // From here on the drawing is dropped, which leaves print_floor with text alone.
    void FillRect(const Rect&, const Ink&) override {}
    void FrameRect(const Rect&, double, const Ink&) override {}
    void DrawLine(Point, Point, double, const Ink&) override {}
    void FillPolygon(Points, const Ink&) override {}
    void FramePolygon(Points, double, const Ink&) override {}
    void FillRegion(const platform::Region&, const Ink&) override {}
    void FrameRegion(const platform::Region&, double, const Ink&) override {}
    void FillArc(const Rect&, double, double, const Ink&) override {}
    void FrameArc(const Rect&, double, double, double, const Ink&) override {}
    void FillRoundRect(const Rect&, int32_t, int32_t, const Ink&) override {}
    void FrameRoundRect(const Rect&, int32_t, int32_t, double, const Ink&) override {}
    void CopyImage(cairo_surface_t*, const Rect&, const Rect&, const platform::CopyOptions&) override {}
};

void print_floor(benchmark::State& state) {
    std::vector<std::vector<Call>> pages;
    {
        Sample sample(kWords);
        for (int32_t page = 0; page < sample.document.GetPages().GetPageCount(); page++) {
            TextPort port;
            oldpack::VPrinterPainter painter(&port);
            PrintPage(sample.document, painter, page);
            // The port lives for one page only, so its calls are moved out before it goes.
            pages.push_back(std::move(port.calls));
        }
    }
    for (auto _ : state) {
        cairo_surface_t* surface = cairo_pdf_surface_create("/tmp/vergo-bench.pdf", kWidth, kHeight);
        cairo_t* context = cairo_create(surface);
        cairo_font_options_t* options = cairo_font_options_create();
        // Without hinting, widths and outlines are not fitted to a pixel grid, which a PDF does
        // not have.
        cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
        cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
        cairo_set_font_options(context, options);
        for (const std::vector<Call>& page : pages) {
            for (const Call& call : page) {
                cairo_set_font_face(context, call.face);
                cairo_set_font_size(context, call.size);
                // No flags means that the clusters follow the glyphs forwards, the order in which
                // DrawGlyphs stored them.
                cairo_show_text_glyphs(context, call.text.data(), int(call.text.size()), call.glyphs.data(),
                                       int(call.glyphs.size()), call.clusters.data(), int(call.clusters.size()),
                                       cairo_text_cluster_flags_t(0));
            }
            cairo_show_page(context);
        }
        cairo_font_options_destroy(options);
        cairo_destroy(context);
        // The context held a reference to the surface, so this drops the last one. Cairo then
        // completes the file, which is thus part of the time.
        cairo_surface_destroy(surface);
    }
    state.counters["pages"] = double(pages.size());
    platform::DeleteFile(platform::FileRef("/tmp/vergo-bench.pdf"));
}
BENCHMARK(print_floor)->Unit(benchmark::kMillisecond);

// As large as those of phones.
std::vector<platform::PictureData> MakePhotos() {
    constexpr int32_t count = 6, jpeg = 0x4A504547;
    const auto drawn = platform::NewImagePort(4000, 3000);
    std::vector<platform::PictureData> photos;
    for (int32_t i = 0; i < count; i++) {
        // Squares of 20 by 20 pixels, 30,000 to a photo, in colours mixed from their place. i
        // makes the photos differ: the first square is 0 in photo 0 and 0x009E37, which is 40503,
        // in photo 1.
        for (int32_t y = 0; y < 3000; y += 20)
            for (int32_t x = 0; x < 4000; x += 20)
                drawn->FillRect({x, y, x + 20, y + 20},
                                {.fore = platform::Color((x + i) * 40503 ^ y * 60493) & 0xFFFFFF});
        const auto recorder = platform::RecordPicture(drawn->Bounds());
        // The pixels go through a recorded picture, as ExportImage takes a picture and not a port.
        // Its bytes are read back with ImportImage, and value() throws if either step gave
        // nothing.
        recorder->GetPort().CopyImage(drawn->Image(), drawn->Bounds(), drawn->Bounds(), {});
        const std::string file = platform::ExportImage(recorder->EndRecording(), jpeg).value();
        photos.push_back(platform::ImportImage({reinterpret_cast<const uint8_t*>(file.data()), file.size()}).value());
    }
    return photos;
}

void print_photos(benchmark::State& state) {
    // Needed before the Sample below, which starts the library only after the photos have been
    // made and stored as text.
    const StartedLibrary library;
    std::u16string text;
    for (const platform::PictureData& photo : MakePhotos()) {
        const std::string_view data(reinterpret_cast<const char*>(photo.data()), photo.size());
        // Shown at 400 by 300 with 4000 by 3000 pixels behind it, so ten pixels fall on a unit of
        // length in each direction.
        text += StoreTextPicture(*MakeFormatPicture(data, oldpack::kPictImage), {.width = 400, .height = 300});
        text += kReturn;
    }
    Sample sample(0, text);
    const platform::FileRef file("/tmp/vergo-bench.pdf");
    for (auto _ : state)
        if (!PrintPDF(sample.document, file)) state.SkipWithError("not printed");
    platform::DeleteFile(file);
}
BENCHMARK(print_photos)->Unit(benchmark::kMillisecond);

void unpack_photos(benchmark::State& state) {
    // Made once outside the loop. A round decodes all six, so the time is that of six photos.
    const std::vector<platform::PictureData> photos = MakePhotos();
    for (auto _ : state)
        for (const platform::PictureData& photo : photos)
            benchmark::DoNotOptimize(platform::DecodeImage(platform::PhotoIn(photo)));
}
BENCHMARK(unpack_photos)->Unit(benchmark::kMillisecond);

// One of its pages on a screen with as many pixels a point.
void draw_page(benchmark::State& state) {
    Sample sample(2000);
    const auto scale = int32_t(state.range(0));
    sample.document.ChangeParams([&](auto& params) { params.zoom = scale; });
    // Grows with the zoom: 595 by 842 at 1, and 1190 by 1684 at 2, four times the pixels.
    const oldpack::VRect page(0, 0, int32_t(kWidth) * scale, int32_t(kHeight) * scale);
    oldpack::VOffscreenPainter painter(page.width, page.height);
    painter.SetFillColorDirect(0xFFFFFF);
    for (auto _ : state) {
        painter.FillRect(page);
        DrawPage(sample.document, painter, {.update = page});
        // Drawing the page can leave another fill colour behind, and the next round begins by
        // filling the paper with the current one.
        painter.SetFillColorDirect(0xFFFFFF);
    }
}
BENCHMARK(draw_page)->Arg(1)->Arg(2)->Unit(benchmark::kMicrosecond);

} // namespace
